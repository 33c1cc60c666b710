#pragma once

#include <cstdint>
#include <vector>

#include "platform/minikin/HyphenEdit.h"
#include "platform/minikin/Locale.h"
#include "platform/minikin/U16StringPiece.h"

namespace minikin {

/// Returns whether the character is a hyphen, or a soft hyphen. A line ends after it only if
/// hyphenation is on.
bool isHyphen(uint32_t c);

/// A place inside a word where a line may end, and what that line then shows at its end.
struct HyphenBreak {
    uint32_t offset;
    EndHyphenEdit edit;
};

/// Returns the places where `word` may be broken; it may have punctuation around it. A word that
/// contains hyphens breaks only after them. Other words break by the patterns of their language, if
/// a dictionary with them is installed.
std::vector<HyphenBreak> hyphenate(const U16StringPiece& word, const LocaleList& locales);

}  // namespace minikin
