#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "base/shared_data_pointer.h"
#include "qor/text/abstract_layout.h"
#include "qor/text/paragraph/layout_records.h"

namespace KIVO::QOR {

class ILayoutRenderPlugin;

/// The layout of labels and text fields: its inputs, what a ParagraphMeasurer and a LineMaker have
/// made of them, and the answers to questions about that. The result is never edited, only made
/// anew.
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

    const std::vector<LineInfo>& GetLineInfos() const { return made_.lines; }
    const ParagraphInfo& GetParagraphOf(const LineInfo& line) const {
        return measured_.paragraphs[line.paragraphIndex];
    }
    /// As long as the text. An image is U+FFFC, what was cut off U+2026, each filled up with
    /// U+FEFF.
    const std::u16string& GetDisplayText() const { return made_.text; }
    /// Where the paint, which is not null, puts the first line in an area of that height.
    float GetTopIn(float areaHeight) const;

    float GetWidth(bool trailing) const override;
    float GetHeight() const override { return made_.height; }
    float GetWidthOfLongestParagraph() const override { return measured_.longestWidth; }
    uint32_t GetLineCount() const override { return static_cast<uint32_t>(made_.lines.size()); }
    uint32_t GetDefaultTextLineHeight() const override;
    float GetTopPadding() const override { return made_.topPadding; }
    float GetBottomPadding() const override { return made_.bottomPadding; }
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
    // const_layout_cursor.cpp
    /// From the line's start x. An offset outside the line counts as its nearer end.
    float GetCursorPosition(const LineInfo& line, uint32_t offset) const;
    void ComputeCursorInfos(const LineInfo& line) const;
    bool IsSamePlace(const LineInfo& line, uint32_t a, uint32_t b) const;
    /// The end of a line that breaks a paragraph is where the next one starts: its own last place
    /// is the one before.
    uint32_t GetLastPlace(uint32_t line) const;
    uint32_t Move(uint32_t offset, CursorMoveDirection direction) const;
    uint32_t MoveVertically(uint32_t offset, bool up) const;
    uint32_t StepAfter(uint32_t offset) const;
    uint32_t StepBefore(uint32_t offset) const;
    uint32_t StepBeforeInLine(const LineInfo& line, uint32_t offset) const;

    /// An empty one when there is none.
    const LineInfo& GetLine(uint32_t line) const;
    uint32_t GetLength() const { return static_cast<uint32_t>(measured_.text.size()); }

    MeasuredParagraphs measured_;
    LaidOutLines made_;
    std::shared_ptr<ILayoutRenderPlugin> renderer_;
    SelfReference<ConstLayout> self_{this};
};

}  // namespace KIVO::QOR
