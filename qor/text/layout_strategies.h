#pragma once

#include <cstdint>

#include "qor/text/bidi/bidi_analyzer.h"

namespace KIVO::QOR {

/// Tells which lines have font padding: the space of a font above its ascent and below its descent.
enum class FontPaddingStrategy : uint8_t {
    OUTER_LINES = 0,  // above the first line and below the last
    EVERY_LINE = 1,
    NONE = 2,
};

/// How a paragraph is broken into lines. The values are those of minikin's BreakStrategy.
enum class LineBreakStrategy : uint8_t {
    GREEDY = 0,        // fills one line after the other
    HIGH_QUALITY = 1,  // leaves little space at the ends of all lines but the last
    BALANCED = 2,      // makes all lines equally long, if possible
};

/// How readily words are hyphenated. Greedy lines are never hyphenated. The values are those of
/// minikin's HyphenationFrequency.
enum class HyphenationStrategy : uint8_t { NONE = 0, NORMAL = 1, FULL = 2 };

/// Any value but NONE widens the spaces in all lines except the last line of a paragraph.
enum class JustifyStrategy : uint8_t { NONE = 0, INTER_WORD = 1 };

/// The settings of a text layout that the paint does not have.
struct LayoutStrategies {
    bool fallbackFontMetrics = true;  // whether fallback fonts may make a line higher
    BidiAnalyzer::BidiStrategy bidi = BidiAnalyzer::BidiStrategy::FIRST_STRONG_LTR;
    FontPaddingStrategy fontPadding = FontPaddingStrategy::OUTER_LINES;
    LineBreakStrategy lineBreak = LineBreakStrategy::GREEDY;
    HyphenationStrategy hyphenation = HyphenationStrategy::NONE;
    JustifyStrategy justify = JustifyStrategy::NONE;
};

}  // namespace KIVO::QOR
