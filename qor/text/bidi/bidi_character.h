#pragma once

#include <unicode/utf16.h>

#include <cstdint>
#include <string_view>

/// Functions for code points in UTF-16. An unpaired surrogate counts as a code point.
namespace KIVO::QOR::BidiCharacter {

inline uint32_t CodePoint(char16_t high, char16_t low) {
    return U16_GET_SUPPLEMENTARY(high, low);
}

/// Returns how many UTF-16 units the code point takes.
inline uint32_t CharCount(uint32_t codePoint) {
    return U16_LENGTH(codePoint);
}

/// Returns the code point that starts at `index`, which must be inside the text.
inline uint32_t CodePointAt(std::u16string_view text, uint32_t index) {
    const bool isPair =
        U16_IS_LEAD(text[index]) && index + 1 < text.size() && U16_IS_TRAIL(text[index + 1]);
    return isPair ? CodePoint(text[index], text[index + 1]) : text[index];
}

/// Returns the code point that ends before `index`, which must be above 0.
inline uint32_t CodePointBefore(std::u16string_view text, uint32_t index) {
    const bool isPair = index >= 2 && U16_IS_TRAIL(text[index - 1]) && U16_IS_LEAD(text[index - 2]);
    return isPair ? CodePoint(text[index - 2], text[index - 1]) : text[index - 1];
}

}  // namespace KIVO::QOR::BidiCharacter
