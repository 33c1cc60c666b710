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

/// Gaps up to this size, in pixels, can't be seen.
constexpr float LARGEST_UNSEEN_GAP = 0.05f;

/// A flag of a text alignment that turns left into start, and right into end.
constexpr uint32_t TEXT_RELATIVE = 0x200;

enum class HorizontalAlignment : uint8_t { LEFT = 0, CENTER = 1, RIGHT = 2, START = 3, END = 4 };

/// Converts the text alignment of a paint or a style. Unknown combinations of flags mean START.
HorizontalAlignment ToHorizontalAlignment(uint32_t flags);

/// Replaces a range of the text by one visible character. Invisible ones fill the rest of the
/// range, so that all offsets stay valid.
void ReplaceKeepingLength(std::u16string& text, uint32_t start, uint32_t end, char16_t shown);

/// The inputs of a layout. The caller keeps the paint, the font metrics and the strategies.
struct LayoutInput {
    const QORPaint& paint;
    const QORPaint::FontMetrics& font;  // the paint's
    const LayoutStrategies& strategies;
    float width;
};

/// A run: the units [start, end) of a text, which are drawn together. A ParagraphInfo has runs that
/// are not placed yet, and a LineInfo those that are.
struct TextRunInfo {
    /// REPLACEMENT stands for an image that replaces the text.
    enum class RunType : uint8_t { TEXT = 0, REPLACEMENT = 1, TAB = 2 };

    bool IsRtl() const { return level % 2 == 1; }
    /// Returns where the first letter begins, relative to the start x of the line.
    float GetStartX() const { return IsRtl() ? left + width : left; }

    uint32_t start = 0;
    uint32_t end = 0;
    /// [shapedStart, shapedEnd) contains the run and neighbouring letters of the same size and
    /// font. They are shaped together, so that kerning and ligatures work across the ends of the
    /// run.
    uint32_t shapedStart = 0;
    uint32_t shapedEnd = 0;
    float left = 0;   // relative to the start x of the line; not set in a paragraph
    float width = 0;  // in a paragraph, set only for images
    RunType type = RunType::TEXT;
    uint8_t level = 0;  // bidi level; odd levels run right to left
    QORPaint::FontMetrics metrics;
    std::shared_ptr<const Styles> styles;
};

/// A paragraph: the text up to and including a line feed. It is measured, but not broken into
/// lines.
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
    minikin::TabStops tabStops{nullptr, 0, 0};  // set only if the paragraph contains a tab
    /// The styles that change whole lines, not letters.
    std::shared_ptr<const Styles> styles;
    /// Null for a paragraph without content.
    std::unique_ptr<minikin::MeasuredText> measuredText;
};

/// The result of a ParagraphMeasurer.
struct MeasuredParagraphs {
    /// Where an image replaces text, this has U+FFFC, and U+FEFF for the rest of the replaced text.
    std::u16string text;
    std::vector<ParagraphInfo> paragraphs;
    float longestWidth = 0;
};

/// A line: the units [start, end) of a text. The line feed at the end of a paragraph belongs to no
/// line.
struct LineInfo {
    float GetHeight() const { return metrics.bottom - metrics.top + metrics.leading; }
    /// Returns 1 if x grows along the line, and -1 if it falls.
    float GetSign() const { return isRtl ? -1.0f : 1.0f; }
    uint8_t GetLevel() const { return isRtl ? 1 : 0; }
    /// Returns what the line shows before the shaped letters of the run, such as a hyphen.
    uint8_t GetStartHyphenEdit(const TextRunInfo& run) const {
        return run.shapedStart == start ? startHyphenEdit : 0;
    }
    /// Returns what the line shows after them.
    uint8_t GetEndHyphenEdit(const TextRunInfo& run) const {
        return run.shapedEnd == end ? endHyphenEdit : 0;
    }

    uint32_t start = 0;
    uint32_t end = 0;
    uint32_t visibleEnd = 0;      // before the trailing spaces
    uint32_t paragraphIndex = 0;  // of a final blank line: the number of paragraphs
    bool containsTab = false;
    bool isRtl = false;
    HorizontalAlignment alignment = HorizontalAlignment::START;
    uint8_t startHyphenEdit = 0;  // a minikin::StartHyphenEdit
    uint8_t endHyphenEdit = 0;    // a minikin::EndHyphenEdit
    uint32_t indent = 0;
    float startX = 0;        // where the text begins: the right edge in a right-to-left line
    float y = 0;             // the height of all lines before it
    float heightAsLast = 0;  // its height as the last line, which has no leading
    float visibleWidth = 0;  // up to `visibleEnd`
    float fullWidth = 0;
    float justifySpacing = 0;  // added to each space; negative in a squeezed line
    QORPaint::FontMetrics metrics;
    /// In the order of the text.
    std::vector<TextRunInfo> runs;
    /// The x of the cursor at each offset from `start` to `end`, relative to `startX`. Empty until
    /// it is needed.
    mutable std::vector<float> cursorPositions;
};

/// The result of a LineMaker.
struct LaidOutLines {
    /// Returns whether a cursor may stand at `offset`. It may not inside a cluster, which readers
    /// see as one letter. Returns true for every offset outside the line.
    bool IsClusterEdge(const LineInfo& line, uint32_t offset) const;
    uint32_t GetLastEdgeUpTo(const LineInfo& line, uint32_t offset) const;
    const uint16_t* GetUnits() const { return reinterpret_cast<const uint16_t*>(text.data()); }

    /// The text of the measured paragraphs. Where an ellipsis replaces text, this has U+2026, and
    /// U+FEFF for the rest of the replaced text.
    std::u16string text;
    std::vector<float> advances;  // one for each unit
    std::vector<LineInfo> lines;
    float fullWidth = 0;     // the largest of all lines
    float visibleWidth = 0;  // the largest of all lines
    float height = 0;
    /// The font padding above the first line, as a negative number, and that below the last line.
    /// Both are 0 unless the strategy is FontPaddingStrategy::OUTER_LINES.
    float topPadding = 0;
    float bottomPadding = 0;
    bool truncated = false;  // also true if only further paragraphs are hidden
    uint32_t ellipsisStart = 0;
    uint32_t ellipsisCount = 0;
};

}  // namespace KIVO::QOR
