#include "qor/text/util/emoji.h"

#include <unicode/uchar.h>

#include <algorithm>
#include <span>

namespace KIVO::QOR::Emoji {
namespace {

struct CodePoints {
    uint32_t first;
    uint32_t last;

    bool Contains(uint32_t c) const { return first <= c && c <= last; }
};

/// The emoji that Unicode 12 has added. Older versions of ICU do not know them.
constexpr CodePoints NEW_EMOJI[] = {
    {0x1F6D5, 0x1F6D5}, {0x1F6FA, 0x1F6FA}, {0x1F7E0, 0x1F7EB}, {0x1F90D, 0x1F90F},
    {0x1F93F, 0x1F93F}, {0x1F971, 0x1F971}, {0x1F97B, 0x1F97B}, {0x1F9A5, 0x1F9AA},
    {0x1F9AE, 0x1F9AF}, {0x1F9BA, 0x1F9BF}, {0x1F9C3, 0x1F9CA}, {0x1F9CD, 0x1F9CF},
    {0x1FA70, 0x1FA73}, {0x1FA78, 0x1FA7A}, {0x1FA80, 0x1FA82}, {0x1FA90, 0x1FA95},
};
/// Emoji that may have a skin tone, whatever the version of ICU says about them.
constexpr CodePoints KNOWN_BASES[] = {
    {0x1F91D, 0x1F91D}, {0x1F93C, 0x1F93C}, {0x1F9B5, 0x1F9B6}, {0x1F9B8, 0x1F9B9}};
constexpr CodePoints REGIONAL_INDICATORS = {0x1F1E6, 0x1F1FF};
constexpr CodePoints TAGS = {0xE0020, 0xE007E};
constexpr CodePoints DIGITS = {'0', '9'};

bool IsAmong(std::span<const CodePoints> ascending, uint32_t c) {
    // For most characters, the first comparison is enough.
    return c >= ascending.front().first &&
           std::ranges::any_of(ascending, [c](CodePoints range) { return range.Contains(c); });
}

bool Has(uint32_t c, UProperty property) {
    return u_hasBinaryProperty(static_cast<UChar32>(c), property) != 0;
}

}  // namespace

bool IsNewEmoji(uint32_t c) {
    return IsAmong(NEW_EMOJI, c);
}

bool IsEmoji(uint32_t c) {
    return IsNewEmoji(c) || Has(c, UCHAR_EMOJI);
}

bool IsEmojiBase(uint32_t c) {
    return IsAmong(KNOWN_BASES, c) || Has(c, UCHAR_EMOJI_MODIFIER_BASE);
}

bool IsEmojiModifier(uint32_t c) {
    return Has(c, UCHAR_EMOJI_MODIFIER);
}

bool IsRegionalIndicatorSymbol(uint32_t c) {
    return REGIONAL_INDICATORS.Contains(c);
}

bool IsKeycapBase(uint32_t c) {
    return c == '#' || c == '*' || DIGITS.Contains(c);
}

bool IsTagSpecChar(uint32_t c) {
    return TAGS.Contains(c);
}

}  // namespace KIVO::QOR::Emoji
