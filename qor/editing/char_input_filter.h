#pragma once

#include <memory>
#include <string>

#include "qor/editing/input_filter.h"

namespace KIVO::QOR {

/// Keeps only the valid UTF-16 units of a text. Each is checked on its own. Filter returns false
/// for an empty source.
class CharInputFilter : public InputFilter {
public:
    /// A unit is valid if it matches the whole pattern, an ECMAScript regular expression.
    /// Surrogates are checked as U+FFFD, so that a pair is never split.
    ///
    /// If the pattern is invalid, no unit is valid. The same holds if an alternative has more than
    /// 500 groups or some 5000 letters: to match it could overflow the stack. A set in brackets may
    /// have any length, and there may be any number of alternatives outside groups.
    explicit CharInputFilter(const std::u16string& pattern);
    ~CharInputFilter() override;

    bool Filter(std::u16string& source, const StringIndex& sourceRange, const std::u16string& dest,
                const StringIndex& destRange) override;
    bool Filter(RichText& source, const StringIndex& sourceRange, const RichText& dest,
                const StringIndex& destRange) override;

    virtual bool IsValidChar(char16_t unit) const;
    /// Called for each unit that is dropped.
    virtual void HandleInvalidChar(char16_t) {}

protected:
    /// For subclasses that override IsValidChar.
    CharInputFilter();

private:
    struct Expressions;

    /// Returns whether the unit is valid. If not, calls HandleInvalidChar.
    bool AcceptUnit(char16_t unit);

    std::unique_ptr<const Expressions> expressions_;  // null if the pattern is invalid
};

}  // namespace KIVO::QOR
