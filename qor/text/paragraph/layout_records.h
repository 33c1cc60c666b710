#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "platform/minikin/MeasuredText.h"
#include "qorcoreui_adapter/paint/qor_paint.h"

namespace KIVO::QOR {

enum class HorizontalAlignment : uint8_t { LEFT = 0, CENTER = 1, RIGHT = 2, START = 3, END = 4 };

/// Of the text alignment of a paint or a style. What is none of the other four is START.
HorizontalAlignment ToHorizontalAlignment(uint32_t flags);

/// The units [start, end) of a text, which are measured and drawn in one go.
struct TextRunInfo {
    enum class RunType : uint8_t { TEXT = 0, REPLACEMENT = 1, TAB = 2 };

    uint32_t start = 0;
    uint32_t end = 0;
    float width = 0;  // of a paragraph's runs, only replacements have one
    RunType type = RunType::TEXT;
    bool isRtl = false;
    QORPaint::FontMetrics metrics;
};

/// The text up to and with a line feed, measured but not broken.
struct ParagraphInfo {
    /// Without the line feed.
    uint32_t GetContentEnd() const { return endsWithLineFeed ? end - 1 : end; }

    uint32_t start = 0;
    uint32_t end = 0;
    float width = 0;  // with the first indent
    bool endsWithLineFeed = false;
    bool isRtl = false;
    HorizontalAlignment alignment = HorizontalAlignment::START;
    std::vector<TextRunInfo> runs;
    /// One for each line, the last one for all further lines. Never empty.
    std::vector<uint32_t> indents;
    /// Null for a paragraph that is only a line feed.
    std::unique_ptr<minikin::MeasuredText> measuredText;
};

/// The units [start, end) of a text on one line. A line feed belongs to no line.
struct LineInfo {
    float GetHeight() const { return metrics.bottom - metrics.top + metrics.leading; }
    /// What x changes by for each pixel along the line.
    float GetSign() const { return isRtl ? -1.0f : 1.0f; }
    /// The line's edits, for the run that stands at that end of it.
    uint8_t GetStartHyphenEdit(const TextRunInfo& run) const {
        return run.start == start ? startHyphenEdit : 0;
    }
    uint8_t GetEndHyphenEdit(const TextRunInfo& run) const {
        return run.end == end ? endHyphenEdit : 0;
    }

    uint32_t start = 0;
    uint32_t end = 0;
    uint32_t visibleEnd = 0;  // before the trailing spaces
    uint32_t paragraphIndex = 0;
    bool isLastOfParagraph = false;  // or the last one that the paint allows
    bool containsTab = false;
    bool isRtl = false;
    HorizontalAlignment alignment = HorizontalAlignment::START;
    uint8_t startHyphenEdit = 0;  // minikin's values
    uint8_t endHyphenEdit = 0;
    uint32_t indent = 0;
    float startX = 0;  // the right edge of a right-to-left line
    float y = 0;       // the heights of the lines before
    float visibleWidth = 0;
    float fullWidth = 0;
    float justifySpacing = 0;  // added to each space; negative in a squeezed line
    QORPaint::FontMetrics metrics;
    /// In the order of the text, in which they also stand along the line's direction.
    std::vector<TextRunInfo> runs;
    /// From `startX`, for each offset from `start` to `end`. Empty until they are asked for.
    mutable std::vector<float> cursorPositions;
};

}  // namespace KIVO::QOR
