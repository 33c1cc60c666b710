#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "platform/minikin/LineBreaker.h"
#include "platform/minikin/MeasuredText.h"
#include "qor/text/layout_strategies.h"
#include "qor/text/paragraph/styles.h"
#include "qorcoreui_adapter/paint/qor_paint.h"

namespace KIVO::QOR {

constexpr float LARGEST_UNSEEN_GAP = 0.05f;  // pixels

enum class HorizontalAlignment : uint8_t { LEFT = 0, CENTER = 1, RIGHT = 2, START = 3, END = 4 };

/// `flags` are the text alignment of a paint or a style. Any other value is START.
HorizontalAlignment ToHorizontalAlignment(uint32_t flags);

/// Replaces a range of the text by one visible character. Invisible ones fill the rest of the
/// range, so that all offsets stay valid.
void ReplaceKeepingLength(std::u16string& text, uint32_t start, uint32_t end, char16_t shown);

/// What a text is laid out by. All of it stays with the caller.
struct LayoutInput {
    const QORPaint& paint;
    const QORPaint::FontMetrics& font;  // the paint's
    const LayoutStrategies& strategies;
    float width;
};

/// The units [start, end) of a text, which are drawn in one go.
struct TextRunInfo {
    enum class RunType : uint8_t { TEXT = 0, REPLACEMENT = 1, TAB = 2 };

    bool IsRtl() const { return level % 2 == 1; }
    /// Where its first letter begins, from the line's start x.
    float GetStartX() const { return IsRtl() ? left + width : left; }

    uint32_t start = 0;
    uint32_t end = 0;
    /// The letters around the run's ends that look like its own, in size and font, and are shaped
    /// along with them: they are kerned, and may have become one glyph.
    uint32_t shapedStart = 0;
    uint32_t shapedEnd = 0;
    float left = 0;   // of a line's runs: from the line's start x
    float width = 0;  // of a paragraph's runs, only replacements have one
    RunType type = RunType::TEXT;
    uint8_t level = 0;  // of embedding, as a BidiAnalyzer::BidiRun has it
    QORPaint::FontMetrics metrics;
    std::shared_ptr<const Styles> styles;
};

/// The text up to and with a line feed, measured but not broken.
struct ParagraphInfo {
    uint32_t start = 0;
    uint32_t contentEnd = 0;  // before the line feed, and the carriage return that it may have
    uint32_t end = 0;
    float width = 0;  // with the first indent
    bool isRtl = false;
    HorizontalAlignment alignment = HorizontalAlignment::START;
    std::vector<TextRunInfo> runs;
    /// The indent of each line; the last one holds for all further lines. Never empty.
    std::vector<uint32_t> indents;
    minikin::TabStops tabStops{nullptr, 0, 0};
    /// The styles that change its lines, not their letters.
    std::shared_ptr<const Styles> styles;
    /// Null for a paragraph without content.
    std::unique_ptr<minikin::MeasuredText> measuredText;
};

/// A text in measured paragraphs.
struct MeasuredParagraphs {
    std::u16string text;  // where an image is U+FFFC, filled up with U+FEFF
    std::vector<ParagraphInfo> paragraphs;
    float longestWidth = 0;
};

/// The units [start, end) of a text on one line. What ends a paragraph belongs to no line.
struct LineInfo {
    float GetHeight() const { return metrics.bottom - metrics.top + metrics.leading; }
    /// What x changes by for each pixel along the line.
    float GetSign() const { return isRtl ? -1.0f : 1.0f; }
    uint8_t GetLevel() const { return isRtl ? 1 : 0; }
    /// The line's edits, for a run whose letters are shaped at that end of it.
    uint8_t GetStartHyphenEdit(const TextRunInfo& run) const {
        return run.shapedStart == start ? startHyphenEdit : 0;
    }
    uint8_t GetEndHyphenEdit(const TextRunInfo& run) const {
        return run.shapedEnd == end ? endHyphenEdit : 0;
    }

    uint32_t start = 0;
    uint32_t end = 0;
    uint32_t visibleEnd = 0;  // before the trailing spaces
    uint32_t paragraphIndex = 0;
    bool containsTab = false;
    bool isRtl = false;
    HorizontalAlignment alignment = HorizontalAlignment::START;
    uint8_t startHyphenEdit = 0;  // minikin's values
    uint8_t endHyphenEdit = 0;
    uint32_t indent = 0;
    float startX = 0;        // the right edge of a right-to-left line
    float y = 0;             // the heights of the lines before
    float heightAsLast = 0;  // what it would take at the end of the text
    float visibleWidth = 0;
    float fullWidth = 0;
    float justifySpacing = 0;  // added to each space; negative in a squeezed line
    QORPaint::FontMetrics metrics;
    /// In the order of the text.
    std::vector<TextRunInfo> runs;
    /// From `startX`, for each offset from `start` to `end`. Empty until they are asked for.
    mutable std::vector<float> cursorPositions;
};

/// A text in lines.
struct LaidOutLines {
    /// Whether a cursor may stand there: true for every offset outside the line.
    bool IsClusterEdge(const LineInfo& line, uint32_t offset) const;
    uint32_t GetClusterStart(const LineInfo& line, uint32_t offset) const;
    const uint16_t* GetUnits() const { return reinterpret_cast<const uint16_t*>(text.data()); }

    /// Where what was cut off is U+2026, filled up with U+FEFF.
    std::u16string text;
    std::vector<float> advances;  // one for each unit
    std::vector<LineInfo> lines;
    float fullWidth = 0;
    float visibleWidth = 0;
    float height = 0;
    float topPadding = 0;
    float bottomPadding = 0;
    bool truncated = false;  // also when nothing is hidden but further paragraphs
    uint32_t ellipsisStart = 0;
    uint32_t ellipsisCount = 0;
};

}  // namespace KIVO::QOR
