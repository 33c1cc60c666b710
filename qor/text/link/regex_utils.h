#pragma once

#include <cstdint>
#include <string>

struct URegularExpression;

namespace KIVO::QOR {

/// A regular expression, which ignores case, bound to one text. Failures are logged.
///
/// Compiling takes milliseconds: an expression that is used again is compiled once, and each search
/// has a copy of it, on any thread.
///
/// An expression may backtrack for minutes on a short text. So all searches of one object share a
/// deadline, 100 ms for each 100,000 units of text begun; after it they fail.
class RegexUtils {
public:
    /// Compiles the expression, to be bound to texts.
    explicit RegexUtils(const std::u16string& pattern);
    /// The text is not copied, and outlives the object.
    RegexUtils(const RegexUtils& compiled, const std::u16string& text);
    RegexUtils(const RegexUtils& compiled, std::u16string&& text) = delete;
    ~RegexUtils();
    RegexUtils(const RegexUtils&) = delete;
    RegexUtils& operator=(const RegexUtils&) = delete;

    /// Null when the expression did not compile.
    URegularExpression* GetObject() const { return regex_; }
    /// Whether there is a match that starts at or after `from`.
    bool Find(int from);
    /// Where the last match starts and ends.
    bool GetStartAndEnd(int& start, int& end) const;

private:
    void SetDeadline(size_t textLength);

    URegularExpression* regex_ = nullptr;
    int64_t deadlineNs_ = 0;
};

}  // namespace KIVO::QOR
