#pragma once

#include <cstdint>

#include "qor/text/bidi/bidi_analyzer.h"

namespace KIVO::QOR {

/// Which lines keep the room between their font's top and ascent, and its descent and bottom.
enum class FontPaddingStrategy : uint8_t {
    OUTER_LINES = 0,  // above the first line and below the last
    EVERY_LINE = 1,
    NONE = 2,
};

/// The values of minikin's BreakStrategy.
enum class LineBreakStrategy : uint8_t { GREEDY = 0, HIGH_QUALITY = 1, BALANCED = 2 };

/// The values of minikin's HyphenationFrequency. Greedy lines are never hyphenated.
enum class HyphenationStrategy : uint8_t { NONE = 0, NORMAL = 1, FULL = 2 };

/// Any value but NONE widens the spaces of all lines but a paragraph's last.
enum class JustifyStrategy : uint8_t { NONE = 0, INTER_WORD = 1 };

/// How a text is laid out, beside what its paint says.
struct LayoutStrategies {
    bool fallbackFontMetrics = true;  // whether a line grows with the fonts that stand in
    BidiAnalyzer::BidiStrategy bidi = BidiAnalyzer::BidiStrategy::FIRST_STRONG_LTR;
    FontPaddingStrategy fontPadding = FontPaddingStrategy::OUTER_LINES;
    LineBreakStrategy lineBreak = LineBreakStrategy::GREEDY;
    HyphenationStrategy hyphenation = HyphenationStrategy::NONE;
    JustifyStrategy justify = JustifyStrategy::NONE;
};

}  // namespace KIVO::QOR
