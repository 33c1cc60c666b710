/*
 * Converts alignment flags, overwrites text without moving offsets, and finds where a cursor may
 * stand in a laid-out line. The backward search repeats the test for a single offset until it
 * succeeds.
 */
#include "qor/text/paragraph/layout_records.h"

#include <algorithm>

#include "platform/minikin/GraphemeBreak.h"

namespace KIVO::QOR {

HorizontalAlignment ToHorizontalAlignment(uint32_t flags) {
    constexpr uint32_t HORIZONTAL = TEXT_RELATIVE | QORPaint::ALIGN_LEFT |
                                    QORPaint::ALIGN_HORIZONTAL_CENTER | QORPaint::ALIGN_RIGHT;
    switch (flags & HORIZONTAL) {
        case QORPaint::ALIGN_LEFT:
            return HorizontalAlignment::LEFT;
        case QORPaint::ALIGN_HORIZONTAL_CENTER:
            return HorizontalAlignment::CENTER;
        case QORPaint::ALIGN_RIGHT:
            return HorizontalAlignment::RIGHT;
        case TEXT_RELATIVE | QORPaint::ALIGN_RIGHT:
            return HorizontalAlignment::END;
        // TEXT_RELATIVE with ALIGN_LEFT also ends up here, as does a value with none of these
        // flags.
        default:
            return HorizontalAlignment::START;
    }
}

void ReplaceKeepingLength(std::u16string& text, uint32_t start, uint32_t end, char16_t shown) {
    constexpr char16_t ZERO_WIDTH_NO_BREAK_SPACE = 0xFEFF;
    std::fill(text.begin() + start, text.begin() + end, ZERO_WIDTH_NO_BREAK_SPACE);
    // Written even for an empty range, so `start` must be a valid index. Replacing [2, 5) leaves
    // the visible character at 2 and fillers at 3 and 4.
    text[start] = shown;
}

bool LaidOutLines::IsClusterEdge(const LineInfo& line, uint32_t offset) const {
    // The advances are passed from the line start on, but the text from its beginning.
    return minikin::GraphemeBreak::isGraphemeBreak(advances.data() + line.start, GetUnits(),
                                                   line.start, line.end - line.start, offset);
}

uint32_t LaidOutLines::GetLastEdgeUpTo(const LineInfo& line, uint32_t offset) const {
    // Ends at the line start at the latest, which is always an edge.
    while (!IsClusterEdge(line, offset)) {
        --offset;
    }
    return offset;
}

}  // namespace KIVO::QOR
