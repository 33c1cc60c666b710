/*
 * Replaces the pattern check of the base class by a lookup in a string, while the inherited Filter
 * still drops each unit that fails.
 */
#pragma once

#include <string>
#include <utility>

#include "qor/editing/char_input_filter.h"

namespace KIVO::QOR {

/// Keeps the units that occur in a set.
class CharSetInputFilter : public CharInputFilter {
public:
    explicit CharSetInputFilter(std::u16string chars) : chars_(std::move(chars)) {}

    // Surrogates are looked up unchanged, so a pair in the set also admits either half alone.
    bool IsValidChar(char16_t unit) const override {
        return chars_.find(unit) != std::u16string::npos;
    }

private:
    std::u16string chars_;
};

// Checks units, not syntax: "1-2..3" passes whole, and "1e5" becomes "15".
class NumberInputFilter : public CharSetInputFilter {
public:
    static constexpr char16_t defaultNumberArray_[] = u"+-.0123456789";

    explicit NumberInputFilter(const std::u16string& chars = defaultNumberArray_)
        : CharSetInputFilter(chars) {}
};

class AlphabetInputFilter : public CharSetInputFilter {
public:
    static constexpr char16_t defaultCharArray_[] =
        u"._@abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ";

    // An argument replaces the default set instead of extending it.
    explicit AlphabetInputFilter(const std::u16string& chars = defaultCharArray_)
        : CharSetInputFilter(chars) {}
};

}  // namespace KIVO::QOR
