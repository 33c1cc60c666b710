#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/shared_data_pointer.h"
#include "qor/text/abstract_layout.h"
#include "qor/text/paragraph/layout_records.h"

namespace minikin {
class TabStops;
}  // namespace minikin

namespace KIVO::QOR {

class ILayoutRenderPlugin;

/// The layout of labels and text fields. It splits a text into paragraphs and measures them; then
/// it breaks them into lines and places those. Its result is never edited, only made anew.
class ConstLayout : public AbstractLayout {
public:
    /// No paint, no text and a width of 0.
    ConstLayout() = default;
    explicit ConstLayout(UITextLayer* layer);
    ConstLayout(const QORPaint* paint, float widthLimit, const std::u16string* text);
    ConstLayout(const QORPaint* paint, float widthLimit, const RichText* richText);

    const SelfReference<ConstLayout>& GetSelfReference() const { return self_; }

    void DoLayout(bool paragraphs, bool lines) override;
    void ClearLayout() override;
    /// Always the same one. It stays blank when the layout had no paint at the first call, and
    /// draws nothing once the layout is gone.
    virtual std::shared_ptr<ILayoutRenderPlugin> CreateLayoutRenderPlugin();

    const std::vector<LineInfo>& GetLineInfos() const { return lines_; }
    /// As long as the text. An image is U+FFFC, what was cut off U+2026, each filled up with
    /// U+FEFF.
    const std::u16string& GetDisplayText() const { return displayText_; }
    /// Where the paint, which is not null, puts the first line in an area of that height.
    float GetTopIn(float areaHeight) const;
    /// Whether the paint's truncation mode applies to a text of as many lines as it allows.
    bool CheckIfNeedTruncation() const;

    float GetWidth(bool trailing) const override;
    float GetHeight() const override { return totals_.height; }
    float GetWidthOfLongestParagraph() const override { return longestParagraphWidth_; }
    uint32_t GetLineCount() const override { return static_cast<uint32_t>(lines_.size()); }
    uint32_t GetDefaultTextLineHeight() const override;
    float GetTopPadding() const override { return totals_.topPadding; }
    float GetBottomPadding() const override { return totals_.bottomPadding; }
    void GetTruncationResult(uint32_t& start, uint32_t& count) const override;

    float GetLineWidth(uint32_t line, bool indent, bool trailing) const override;
    uint32_t GetLineIndent(uint32_t line) const override;
    float GetLineHeight(uint32_t line) const override;
    QORPaint::FontMetrics GetLineHeightMetrics(uint32_t line) const override;
    uint32_t GetLineFirstCharIndex(uint32_t line) const override;
    uint32_t GetLineLastCharIndex(uint32_t line, bool trailing) const override;
    bool IsLineMainDirectionRTL(uint32_t line) const override;
    bool IsLineContainsTab(uint32_t line) const override;
    float GetLineStartX(uint32_t line, bool indent) const override;
    float GetLineEndX(uint32_t line, bool trailing) const override;
    float GetLineLeftX(uint32_t line, bool extras) const override;
    float GetLineRightX(uint32_t line, bool extras) const override;
    float GetLineStartY(uint32_t line) const override;
    float GetLineBaseLine(uint32_t line) const override;
    Rect GetLineBounds(uint32_t line) const override;

    uint32_t GetLineIndexByCharIndex(uint32_t offset) const override;
    uint32_t GetLineIndexByYPos(float y) const override;
    bool IsRtlChar(uint32_t offset) const override;
    float GetCursorXPosByOffset(uint32_t offset) const override;
    Vector2<float> GetCursorCoordsByOffset(uint32_t offset) const override;
    uint32_t GetCursorOffsetByXPos(uint32_t line, float x) const override;
    uint32_t GetCursorOffsetByCoords(float x, float y) const override;
    uint32_t GetOffsetByMoveDirection(uint32_t offset,
                                      CursorMoveDirection direction) const override;

private:
    /// What a pass over the lines finds out about all of them.
    struct Totals {
        float fullWidth = 0;
        float visibleWidth = 0;
        float height = 0;
        float topPadding = 0;
        float bottomPadding = 0;
        bool truncated = false;  // also when nothing is hidden but further paragraphs
        uint32_t ellipsisStart = 0;
        uint32_t ellipsisCount = 0;
    };

    // const_layout_paragraphs.cpp
    void ComputeParagraphs();
    ParagraphInfo MeasureParagraph(uint32_t start, uint32_t end);
    void AddTextRuns(ParagraphInfo& paragraph, uint32_t start, uint32_t end,
                     const std::vector<BidiAnalyzer::BidiRun>& bidiRuns,
                     minikin::MeasuredTextBuilder& builder) const;
    /// The end of the image that starts there, or `start` when none does.
    uint32_t AddReplacementRun(ParagraphInfo& paragraph, uint32_t start, uint32_t end,
                               minikin::MeasuredTextBuilder& builder);
    /// Shows one character in place of a range of the display text, which keeps its length.
    void Overwrite(uint32_t start, uint32_t end, char16_t shown);
    /// The paint with the styles over a range.
    QORPaint GetStyledPaint(uint32_t start, uint32_t end) const;

    // const_layout_lines.cpp
    void ComputeLines();
    void AddBlankLine(uint32_t paragraphIndex);
    void AddFinalBlankLine();
    void AddBrokenLines(uint32_t paragraphIndex);
    /// Also gives it its padding and spacing.
    void AddLine(LineInfo&& line);
    /// `number` counts the lines of the paragraph.
    LineInfo BeginLine(uint32_t paragraphIndex, uint32_t start, uint32_t end, size_t number) const;
    minikin::TabStops GetTabStops(const ParagraphInfo& paragraph) const;
    /// A line that is `filled` takes all the room there is.
    float GetStartX(const LineInfo& line, bool filled) const;

    // const_layout_runs.cpp
    /// Those of the paragraph's runs that lie in the range, cut to it and at tabs.
    void AppendRuns(LineInfo& line, uint32_t start, uint32_t end) const;
    /// The advances and widths of the line and its runs.
    void MeasureLine(LineInfo& line, const minikin::TabStops& tabStops);
    bool NeedsReshaping(const LineInfo& line, const TextRunInfo& run) const;
    void Reshape(const LineInfo& line, const TextRunInfo& run);
    void SumUpWidths(LineInfo& line) const;
    float SumOfAdvances(uint32_t start, uint32_t end) const;
    void Justify(LineInfo& line);

    // const_layout_metrics.cpp
    /// `ascent` and `descent` are those of the fonts that the line really uses.
    void FitMetricsToRuns(LineInfo& line, float ascent, float descent) const;
    void ApplyLineHeightStyles(LineInfo& line) const;
    void ApplyPaddingAndSpacing(LineInfo& line);
    bool IsLastLine(const LineInfo& line) const;

    // const_layout_truncation.cpp
    uint32_t GetMaxLineCount() const;
    /// Of the line that is being made.
    bool IsLastAllowedLine() const;
    bool MayBeShortened() const;
    bool HasTextAfter(uint32_t offset) const;
    void Truncate(LineInfo& line, const minikin::TabStops& tabStops);
    void TruncateBlankLine(const LineInfo& line);
    void ExtendToParagraphEnd(LineInfo& line, const minikin::TabStops& tabStops);
    void ChooseHiddenRange(const LineInfo& line);
    void ShowEllipsis(LineInfo& line, const minikin::TabStops& tabStops);

    // const_layout_cursor.cpp
    /// From the line's start x. An offset outside the line counts as its nearer end.
    float GetCursorPosition(const LineInfo& line, uint32_t offset) const;
    void ComputeCursorInfos(const LineInfo& line) const;
    bool IsSamePlace(const LineInfo& line, uint32_t a, uint32_t b) const;
    /// True for every offset outside the line.
    bool IsClusterEdge(const LineInfo& line, uint32_t offset) const;
    uint32_t Move(uint32_t offset, CursorMoveDirection direction) const;
    uint32_t MoveVertically(uint32_t offset, bool up) const;
    uint32_t StepAfter(uint32_t offset) const;
    uint32_t StepBefore(uint32_t offset) const;
    uint32_t StepBeforeInLine(const LineInfo& line, uint32_t offset) const;
    uint32_t GetClusterStart(const LineInfo& line, uint32_t offset) const;

    /// An empty one when there is none.
    const LineInfo& GetLine(uint32_t line) const;
    uint32_t GetLength() const { return static_cast<uint32_t>(displayText_.size()); }
    std::u16string_view GetDisplayText(uint32_t start, uint32_t end) const {
        return std::u16string_view(displayText_).substr(start, end - start);
    }
    const uint16_t* GetUnits() const {
        return reinterpret_cast<const uint16_t*>(displayText_.data());
    }

    // Measuring the paragraphs makes these,
    std::vector<ParagraphInfo> paragraphs_;
    std::u16string unshortenedText_;
    float longestParagraphWidth_ = 0;

    // and each pass over the lines starts from them to make these.
    std::u16string displayText_;
    std::vector<float> advances_;  // one for each unit
    std::vector<LineInfo> lines_;
    Totals totals_;

    std::shared_ptr<ILayoutRenderPlugin> renderer_;
    SelfReference<ConstLayout> self_{this};
};

}  // namespace KIVO::QOR
