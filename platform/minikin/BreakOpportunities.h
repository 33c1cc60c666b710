#pragma once

#include <cstdint>
#include <vector>

#include "platform/minikin/MeasuredText.h"

namespace minikin {

/// Returns whether the character is a space or line feed that takes no width at the end of a line.
bool isLineEndSpace(uint16_t c);

/// Returns the web and e-mail addresses in a text, without the punctuation after them.
std::vector<Range> findAddresses(const U16StringPiece& text);

/// A place between words where a line may end.
struct BreakOpportunity {
    uint32_t offset;
    bool inAddress;  ///< Set inside a web or e-mail address. Other places are preferred.
};

/// Returns the break opportunities of a paragraph in their order; the last one is its end. Those
/// after hyphens are left out, because hyphenation finds them. `runs` tells the locale of each part
/// of the text, and may reach beyond it.
std::vector<BreakOpportunity> findBreakOpportunities(const U16StringPiece& text,
                                                     const std::vector<MeasuredText::Run>& runs);

}  // namespace minikin
