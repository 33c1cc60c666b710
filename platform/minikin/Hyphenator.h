#pragma once

#include <cstdint>
#include <vector>

#include "platform/minikin/HyphenEdit.h"
#include "platform/minikin/Locale.h"
#include "platform/minikin/U16StringPiece.h"

namespace minikin {

/// Whether a word may be parted behind the character only if hyphenation is wanted. True for the
/// soft hyphen too.
bool isHyphen(uint16_t c);

struct HyphenBreak {
    uint32_t offset;
    EndHyphenEdit edit;
};

/// Where a word may be parted, punctuation around it allowed. A word with hyphens is parted behind
/// them only, any other by the patterns of its language; there are none for most languages.
std::vector<HyphenBreak> hyphenate(const U16StringPiece& word, const LocaleList& locales);

}  // namespace minikin
