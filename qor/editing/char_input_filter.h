#pragma once

#include <memory>
#include <string>

#include "qor/editing/input_filter.h"

namespace KIVO::QOR {

/// Keeps the UTF-16 units that are valid, each judged alone. An empty source is refused.
class CharInputFilter : public InputFilter {
public:
    /// A unit is valid when it matches the whole pattern, an ECMAScript regular expression. A
    /// surrogate counts as U+FFFD, so a pair stays or goes whole. An invalid pattern accepts
    /// nothing, and so does one with more than 500 groups, some 1200 alternatives or 5000 letters.
    /// A set in brackets may have any length.
    explicit CharInputFilter(const std::u16string& pattern);
    ~CharInputFilter() override;

    bool Filter(std::u16string& source, const StringIndex& sourceRange, const std::u16string& dest,
                const StringIndex& destRange) override;
    bool Filter(RichText& source, const StringIndex& sourceRange, const RichText& dest,
                const StringIndex& destRange) override;

    virtual bool IsValidChar(char16_t unit) const;
    /// Hears of each unit that is dropped.
    virtual void HandleInvalidChar(char16_t) {}

protected:
    /// For a subclass that judges by itself.
    CharInputFilter();

private:
    struct Expression;

    bool Keeps(char16_t unit);

    std::unique_ptr<const Expression> expression_;  // null without a valid pattern
};

}  // namespace KIVO::QOR
