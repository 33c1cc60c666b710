#pragma once

#include <cstdint>
#include <string>

struct URegularExpression;

namespace KIVO::QOR {

/// A regular expression that ignores case. Logs an error when something fails.
///
/// Compiling takes milliseconds. So compile an expression once, and make a copy of it for each text
/// that you search. Copies can be made and used on any thread.
///
/// An expression can backtrack for minutes, even in a short text. So a copy can search only for a
/// limited time after it was made: 100 ms for each 100,000 units of text or part of them. After
/// that, Find fails.
class RegexUtils {
public:
    /// Compiles the expression, for copies to search with.
    explicit RegexUtils(const std::u16string& pattern);
    /// Copies the expression for searches in `text`. The text is not copied and has to outlive this
    /// object.
    RegexUtils(const RegexUtils& compiled, const std::u16string& text);
    RegexUtils(const RegexUtils& compiled, std::u16string&& text) = delete;
    ~RegexUtils();
    RegexUtils(const RegexUtils&) = delete;
    RegexUtils& operator=(const RegexUtils&) = delete;

    /// Null when the expression did not compile.
    URegularExpression* GetObject() const { return regex_; }
    /// Finds the first match that starts at or after `from`. Returns false if there is none, or on
    /// failure.
    bool Find(int from);
    /// Writes the start and the end of the match that Find has found. Returns false on failure.
    bool GetStartAndEnd(int& start, int& end) const;

private:
    void SetDeadline(size_t textLength);

    URegularExpression* regex_ = nullptr;
    int64_t deadlineNs_ = 0;
};

}  // namespace KIVO::QOR
