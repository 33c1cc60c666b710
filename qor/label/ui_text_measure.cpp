// Measures a text component. The first %s of a TEXT_TRACE stands for the name of the function.
#include <algorithm>

#include "base/numbers.h"
#include "qor/editing/editing.h"
#include "qor/label/text_log.h"
#include "qor/label/ui_text.h"
#include "qor/text/paragraph/const_layout.h"
#include "qor/text/ui_text_layer.h"

namespace KIVO::QOR {

using MeasureSpec::AT_MOST;
using MeasureSpec::EXACTLY;

void UIText::OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) {
    TEXT_TRACE("Start width: 0x%x height: 0x%x", widthSpec, heightSpec);
    measuredExactly_ =
        MeasureSpec::GetMode(widthSpec) == EXACTLY && MeasureSpec::GetMode(heightSpec) == EXACTLY;
    // A new font or size, or a keyboard, may move the cursor out of view. The layout then scrolls
    // to it, but not if it was out of view already.
    scrollsToCursorAfterLayout_ =
        scrollsToCursorAfterLayout_ || (IsFocused() && IsEditable() && IsScrolledToCursor());
    if (IsCursorValid()) {
        // The width depends on the density, which a text only knows in a scene.
        editing_->cursor.UpdateWidth();
    }
    ArrangeAutoFont(widthSpec, heightSpec);

    // The width decides where the lines break, and the lines decide the height.
    int width = MeasureWidth(MeasureSpec::GetMode(widthSpec), MeasureSpec::GetSize(widthSpec));
    MakeLayoutFor(SaturatingSubtract(width, GetNonTextWidth()));
    int height = MeasureHeight(MeasureSpec::GetMode(heightSpec), MeasureSpec::GetSize(heightSpec));

    // SetContentMeasuredDimension adds only the paddings above 0. The negative ones, which make the
    // component smaller, are added here.
    const Sides negative = GetNegativePadding();
    width = std::max(SaturatingAdd(width, negative.left, negative.right), GetCursorWidth());
    height = std::max(SaturatingAdd(height, negative.top, negative.bottom), 0);
    TEXT_TRACE("[%s] result: [%d][%d] size: %d", GetDescription(), width, height, GetTextSize());
    SetContentMeasuredDimension(width, height);
}

// The width. -------------------------------------------------------------------------------------

int UIText::MeasureWidth(uint32_t mode, int size) {
    if (mode == EXACTLY) {
        return size;
    }
    const auto emsToPixels = [this](int ems) {
        return CeilToInt(static_cast<float>(ems) * GetTextEMSWidth());
    };
    int width = SaturatingAdd(std::max(SaturatingAdd(MeasureLongestParagraph(), GetCursorWidth()),
                                       GetMinimumTextWidthByElements()),
                              GetNonTextWidth());
    TEXT_TRACE("Basic width: %d element width: %d EMS width: %f", width, GetNonTextWidth(),
               GetTextEMSWidth());
    width = std::min(width, maxWidthInPixels_ ? maxTextWidth_ : emsToPixels(maxWidthInEms_));
    width = std::max(width, minWidthInPixels_ ? minTextWidth_ : emsToPixels(minWidthInEms_));
    width = std::max(width, GetSuggestedMinimumWidth());
    TEXT_TRACE("[%s] widthMode: 0x%x witdh: %d measureWidth: %d", GetDescription(), mode, size,
               width);
    return mode == AT_MOST ? std::min(width, size) : width;
}

int UIText::MeasureLongestParagraph() {
    layout_ = textLayer_->CreateAndCalcuParagraphInfos();
    return CeilToInt(layout_->GetWidthOfLongestParagraph());
}

int UIText::MeasureWidthLimit(int width) {
    // A single line that gets no ellipsis is never broken.
    return singleLine_ && !IsEllipsized() ? std::max(MeasureLongestParagraph(), width) : width;
}

void UIText::MakeLayout(float widthLimit) {
    textLayer_->SetWidthLimit(widthLimit);
    layout_ = textLayer_->CreateOrUpdateLayout();
}

bool UIText::IsEllipsized() const {
    const TruncateAt mode = textLayer_->GetEllipsize();
    return mode != QORPaint::TRUNCATE_NONE && mode != QORPaint::MARQUEE;
}

void UIText::SetTextWidth(int width) {
    maxTextWidth_ = minTextWidth_ = width;
    maxWidthInPixels_ = minWidthInPixels_ = true;
    LayoutAndRedraw();
}

int UIText::GetTextWidth() const {
    if (layout_ == nullptr) {
        return 0;
    }
    const float widestLine = layout_->GetWidth(/*trailing=*/true);
    if (GetLineCount() != 1) {
        // GetWidth leaves out the indents, but that of the first line counts.
        const float firstLine = layout_->GetLineWidth(0, /*indent=*/true, /*trailing=*/true);
        return CeilToInt(std::max(firstLine, widestLine));
    }
    // Without an ellipsis, a single line is as wide as the whole paragraph, with its indent.
    return CeilToInt(IsEllipsized() ? widestLine : layout_->GetWidthOfLongestParagraph());
}

// The height. ------------------------------------------------------------------------------------

int UIText::MeasureHeight(uint32_t mode, int size) const {
    if (mode == EXACTLY) {
        return size;
    }
    const int elementHeight = GetMinimumTextHeightByElements();
    int lines = GetLineCount();
    int height = SaturatingAdd(std::max(GetLayoutHeight(), elementHeight), GetNonTextHeight());

    // 1. The maximum. It never cuts off the elements at the start and the end.
    if (maxHeightInPixels_) {
        height = std::min(height, maxTextHeight_);
    } else if (HasTooManyLines()) {
        TEXT_TRACE("max line mode: %d < %d", maxLines_, lines);
        height =
            SaturatingAdd(std::max(GetHeightOfAllowedLines(), elementHeight), GetNonTextHeight());
        TEXT_TRACE("Displayed lines exceeds: %d>%d max height: %d", lines, maxLines_, height);
        lines = maxLines_;
    }
    height = std::max(height, elementHeight);

    // 2. The minimum. Each missing line adds the default line height.
    if (minHeightInPixels_) {
        height = std::max(height, minTextHeight_);
    } else if (lines < minLines_) {
        height = SaturatedInt(height + (int64_t{minLines_} - lines) * GetLineHeight());
    }
    height = std::max(height, GetSuggestedMinimumHeight());
    TEXT_TRACE("[%s] heightMode: 0x%x height: %d measure height: %d", GetDescription(), mode, size,
               height);
    return mode == AT_MOST ? std::min(height, size) : height;
}

int UIText::GetLayoutHeight() const {
    return layout_ != nullptr ? CeilToInt(layout_->GetHeight()) : 0;
}

int UIText::GetHeightOfAllowedLines() const {
    if (scrollable_) {
        // As high as a text that ends with the last allowed line. So the height stays the same when
        // the user types another line.
        return CeilToInt(layout_->GetHeightUpTo(static_cast<uint32_t>(maxLines_) - 1));
    }
    float height = 0;
    for (int line = 0; line < maxLines_; ++line) {
        height += layout_->GetLineHeight(line);
    }
    return CeilToInt(height);
}

int UIText::GetLineCount() const {
    return layout_ != nullptr ? SaturatedInt(layout_->GetLineCount()) : 0;
}

int UIText::GetLineHeight() const {
    return layout_ != nullptr ? SaturatedInt(layout_->GetDefaultTextLineHeight()) : 0;
}

void UIText::SetMaxLines(int lines) {
    if (lines < 1) {
        TEXT_ERROR("Illegal param: %d", lines);
        return;
    }
    if (lines == maxLines_ && !maxHeightInPixels_) {
        return;
    }
    maxHeightInPixels_ = false;
    maxLines_ = lines;
    textLayer_->SetMaxLines(lines);
    RequestLayout();
}

void UIText::SetMinTextLines(int lines) {
    if (lines == minLines_ && !minHeightInPixels_) {
        return;
    }
    minHeightInPixels_ = false;
    minLines_ = lines;
    RequestLayout();
}

// The space beside the text. ---------------------------------------------------------------------

int UIText::ContentWidthAdditive() const {
    return SaturatingAdd(GetAdditivePaddingLeft(), GetAdditivePaddingRight());
}

int UIText::ContentHeightAdditive() const {
    return SaturatingAdd(GetAdditivePaddingTop(), GetAdditivePaddingBottom());
}

int UIText::GetNonTextWidth() const {
    return SaturatingAdd(GetElementStartWidth(), GetElementEndWidth(), ContentWidthAdditive());
}

int UIText::GetNonTextHeight() const {
    return SaturatingAdd(GetElementTopHeight(), GetElementBottomHeight(), ContentHeightAdditive());
}

int UIText::GetTextSpaceWidth() const {
    return SaturatingSubtract(GetContentWidth(), GetNonTextWidth());
}

int UIText::GetTextSpaceHeight() const {
    return SaturatingSubtract(GetContentHeight(), GetNonTextHeight());
}

int UIText::GetMinimumTextWidthByElements() const {
    return std::max(
        {0, GetTargetElementData(ELEMENT_TOP, /*height=*/false, /*withPadding=*/false),
         GetTargetElementData(ELEMENT_BOTTOM, /*height=*/false, /*withPadding=*/false)});
}

int UIText::GetMinimumTextHeightByElements() const {
    const int startHeight = GetCompoundElementStartHeight();  // may be that of a button's box
    return std::max({0, startHeight,
                     GetTargetElementData(ELEMENT_END, /*height=*/true, /*withPadding=*/false)});
}

}  // namespace KIVO::QOR
