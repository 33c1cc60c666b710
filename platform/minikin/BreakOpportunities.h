#pragma once

#include <cstdint>
#include <vector>

#include "platform/minikin/MeasuredText.h"

namespace minikin {

/// Whether the character may hang over the end of a line without being measured.
bool isLineEndSpace(uint16_t c);

/// The web and e-mail addresses of a text, without the punctuation behind them.
std::vector<Range> findAddresses(const U16StringPiece& text);

/// A place between words where a line may end.
struct BreakOpportunity {
    uint32_t offset;
    bool inAddress;  ///< Inside a web or e-mail address: only when nothing better is near.
};

/// The places in a paragraph, the last one at its end. Behind a hyphen there is none: that is for
/// hyphenation to decide. The runs may reach beyond the text.
std::vector<BreakOpportunity> findBreakOpportunities(const U16StringPiece& text,
                                                     const std::vector<MeasuredText::Run>& runs);

}  // namespace minikin
