// Places the text of a text component, and the elements around the text.
#include <algorithm>
#include <bit>

#include "base/numbers.h"
#include "qor/editing/editing.h"
#include "qor/label/text_log.h"
#include "qor/label/ui_text.h"
#include "qor/layer/ui_element_layer.h"
#include "qor/text/paragraph/const_layout.h"
#include "qor/text/ui_text_layer.h"

namespace KIVO::QOR {

namespace {

/// Returns the position that centres an element of that size between two edges, but at least 0.
int Centered(int from, int to, int size) {
    return std::max(SaturatingAdd(from, SaturatingSubtract(to, from, size) / 2), 0);
}

/// Returns how much of the spare height the vertical alignment leaves above the text.
int GetSpaceAbove(int spare, uint32_t alignment) {
    if ((alignment & UIText::ALIGN_BOTTOM) != 0) {
        return spare;
    }
    return (alignment & UIText::ALIGN_VERTICAL_CENTER) != 0 ? spare / 2 : 0;
}

}  // namespace

void UIText::OnLayout(const RectT<int>& rect) {
    UIComponent::OnLayout(rect);
    SetTextLayerRect();
    SetAroundElementsRect();
    OnLayoutForTextAlignment();
    OnLayoutForScrollCheck();
    OnLayoutForCursorPosition();
    if (std::exchange(autoScrollPending_, false)) {
        textLayer_->StartAutoScroll(layout_ && layout_->IsLineMainDirectionRTL(0), GetDensity());
    }
    textLayer_->UpdateAutoScrollSuspension();  // the marquee also pauses while the text has no size
    UpdateDragMode();
}

void UIText::SetVisibility(unsigned visibility) {
    UIComponent::SetVisibility(visibility);
    textLayer_->UpdateAutoScrollSuspension();
}

void UIText::SetVisibilityOfTree(bool shown) {
    UIComponent::SetVisibilityOfTree(shown);
    textLayer_->UpdateAutoScrollSuspension();
}

void UIText::ReLayoutText() {
    SetTextLayerRect();
    SetAroundElementsRect();
    layout_ = textLayer_->CreateOrUpdateLayout();
}

// The layers. ------------------------------------------------------------------------------------

Sides UIText::GetNegativePadding() {
    // UIText::SetPadding stores no negative padding, but a direct call of UIComponent::SetPadding
    // does.
    return {std::min(GetPaddingLeft(), 0), std::min(GetPaddingTop(), 0),
            std::min(GetPaddingRight(), 0), std::min(GetPaddingBottom(), 0)};
}

Sides UIText::GetContentBox() {
    const Sides negative = GetNegativePadding();
    return {negative.left, negative.top, SaturatingSubtract(GetContentWidth(), negative.right),
            SaturatingSubtract(GetContentHeight(), negative.bottom)};
}

void UIText::SetTextLayerRect() {
    if (layout_ == nullptr) {
        TEXT_TRACE("layout is NULL.");
        return;
    }
    const Sides box = GetContentBox();
    const int x = SaturatingAdd(box.left, GetElementLeftWidth(), GetAdditivePaddingLeft());
    const int top = SaturatingAdd(box.top, GetElementTopHeight(), GetAdditivePaddingTop());
    const int width = std::max(
        SaturatingSubtract(box.right, x, GetElementRightWidth(), GetAdditivePaddingRight()), 0);
    int height = std::max(
        SaturatingSubtract(box.bottom, top, GetElementBottomHeight(), GetAdditivePaddingBottom()),
        0);

    // The automatic font size was chosen for the measured size of the component. Logs a layout with
    // another size.
    const int extraWidth = SaturatingSubtract(GetWidth(), GetMeasuredWidth());
    const int extraHeight = SaturatingSubtract(GetHeight(), GetMeasuredHeight());
    if (autoFontSize_ && (extraWidth != 0 || extraHeight != 0)) {
        TEXT_ERROR(
            "[%s] text layer size not same width auto font size. auto size: %d %d <> layer "
            "size: %d %d",
            GetDescription(), SaturatingSubtract(width, extraWidth),
            SaturatingSubtract(height, extraHeight), width, height);
    }

    // If there are too many lines, the layer is only as high as the allowed ones, so that its edge
    // hides the others. The vertical alignment then moves the layer.
    textTopOffset_ = 0;
    const int allowedHeight = HasTooManyLines() ? GetHeightOfAllowedLines() : height;
    if (allowedHeight < height) {
        TEXT_TRACE("Fix text layer height by line: %d >> %d", height, allowedHeight);
        textTopOffset_ = GetSpaceAbove(SaturatingSubtract(height, allowedHeight), textAlignment_);
        height = allowedHeight;
    }
    textLayer_->SetRect({x, SaturatingAdd(top, textTopOffset_), width, height});
}

void UIText::SetAroundElementsRect() {
    if (layout_ != nullptr) {
        LayoutAroundElements(GetContentBox());
    }
}

void UIText::LayoutAroundElements(const Sides& box) {
    TEXT_TRACE("[%s] padding: %d %d %d %d %d %d", GetDescription(), box.left, box.top, box.right,
               box.bottom, textLayer_->GetWidth(), textLayer_->GetHeight());
    for (const ElementSide side : {ELEMENT_LEFT, ELEMENT_TOP, ELEMENT_RIGHT, ELEMENT_BOTTOM}) {
        if (!IsTargetElementValid(side)) {
            continue;
        }
        UIElementLayer& layer = *GetTargetElementLayer(side);
        const int x = side == ELEMENT_LEFT    ? box.left
                      : side == ELEMENT_RIGHT ? SaturatingSubtract(box.right, layer.GetWidth())
                                              : Centered(box.left, box.right, layer.GetWidth());
        const int y = side == ELEMENT_TOP      ? box.top
                      : side == ELEMENT_BOTTOM ? SaturatingSubtract(box.bottom, layer.GetHeight())
                                               : Centered(box.top, box.bottom, layer.GetHeight());
        layer.SetPosition(x, y);
    }
}

// Alignment, scroll offset and cursor after a layout. --------------------------------------------

void UIText::OnLayoutForTextAlignment() {
    ResoloveTextAlignment();
    const bool overflows = HasTooManyLines() || (scrollable_ && CanDoTextScroll());
    const bool wasOverridden = std::exchange(alignmentOverridden_, overflows);
    if (!wasOverridden && !overflows) {
        return;  // the layer already has the alignment that the application has set
    }

    // A text that overflows shows its beginning: several lines are aligned to the top, and a single
    // line to the side of its first letter.
    uint32_t wanted = GetTextAlignmentResolved();
    if (overflows && IsMultipleLine()) {
        wanted = (wanted & (ALIGN_HORIZONTAL_MASK | ALIGN_TEXT_RELATIVE)) | ALIGN_TOP;
    } else if (overflows) {
        wanted = (wanted & ALIGN_VERTICAL_MASK) | (IsScrollRTL() ? ALIGN_RIGHT : ALIGN_LEFT);
    }
    if (wanted != textLayer_->GetTextAlignment()) {
        textLayer_->SetTextAlignment(wanted);
        ReLayoutText();
    }
}

void UIText::OnLayoutForScrollCheck() {
    // A shorter text or a larger layer can leave the offset outside its range. A text scrolls in
    // one direction only, so one call is enough.
    const Sides range = GetScrollRangeRect();
    const int x = std::clamp(scrollX_, range.left, range.right);
    if (x != scrollX_) {
        ScrollTo(x, scrollY_);
    } else if (scrollY_ > range.bottom) {
        ScrollTo(scrollX_, range.bottom);
    }
}

void UIText::OnLayoutForCursorPosition() {
    const bool mayScroll = (scrollable_ && CanDoTextScroll()) || IsCursorVisible();
    const bool isBubbleDragged = editing_ != nullptr && editing_->bubbles.IsDragged();
    if (std::exchange(scrollsToCursorAfterLayout_, false) && mayScroll && !isBubbleDragged) {
        if (IsTextSelected() && !IsEditable()) {
            MoveToPosition(editing_->selection.GetRange().start);  // the user reads from there
        } else {
            CheckCursorPositionAndTryScroll();
        }
    }
    if (editing_ != nullptr) {
        editing_->bubbles.FollowText();
    }
}

// The alignment. ---------------------------------------------------------------------------------

bool UIText::ValidateTextAlignment(unsigned alignment) {
    constexpr uint32_t KNOWN =
        ALIGN_HORIZONTAL_MASK | ALIGN_VERTICAL_MASK | ALIGN_LAYOUT_RELATIVE | ALIGN_TEXT_RELATIVE;
    return (alignment & ~KNOWN) == 0 && std::popcount(alignment & ALIGN_HORIZONTAL_MASK) <= 1 &&
           std::popcount(alignment & ALIGN_VERTICAL_MASK) <= 1;
}

bool UIText::SetTextAlignment(unsigned alignment) {
    if (!ValidateTextAlignment(alignment)) {
        TEXT_ERROR("TextAlignment value is invalid");
        return false;
    }
    if (alignment != textAlignment_) {
        textAlignment_ = alignment;
        ApplyResolvedTextAlignment();
        RequestLayout();
    }
    return true;
}

uint32_t UIText::GetTextAlignmentResolved() const {
    if (!IsTextAlignmentRelative()) {
        return textAlignment_;
    }
    // Relative to the layout, ALIGN_RIGHT stands for the end, and anything else for the start.
    const bool atEnd = (textAlignment_ & ALIGN_RIGHT) != 0;
    return (textAlignment_ & ALIGN_VERTICAL_MASK) |
           (atEnd != IsLayoutRtl() ? ALIGN_RIGHT : ALIGN_LEFT);
}

void UIText::ResoloveTextAlignment() {
    if (GetTextAlignmentResolved() != resolvedTextAlignment_) {
        ApplyResolvedTextAlignment();
    }
}

void UIText::ApplyResolvedTextAlignment() {
    resolvedTextAlignment_ = GetTextAlignmentResolved();
    textLayer_->SetTextAlignment(resolvedTextAlignment_);
}

// Single line or several lines. ------------------------------------------------------------------

void UIText::SetMultipleLine(bool multiple, bool updateConversion) {
    TEXT_TRACE("[%s] set multi: %d", GetDescription(), multiple);
    const ConversionType conversion = !updateConversion ? conversionType_
                                      : multiple        ? ConversionType::NONE
                                                        : ConversionType::SINGLE_LINE;
    // IsMultipleLine asks the paint, which may belong to the caller and have changed since.
    const bool isSetAlready = singleLine_ == !multiple && IsMultipleLine() == multiple;
    if (isSetAlready && conversion == conversionType_) {
        return;
    }
    singleLine_ = !multiple;
    SetHorizontallyScrollable(singleLine_);
    StoreConversion(conversion);
    UpdateSingleLineForEditor(singleLine_);
    textLayer_->SetMaxLines(multiple ? maxLines_ : 1);
    textLayer_->SetMultipleLine(multiple);
    OnTextUpdateInternal();
}

bool UIText::IsMultipleLine() const {
    return textLayer_->GetMultipleLine();
}

void UIText::SetHorizontallyScrollable(bool scrollable) {
    if (scrollable == horizontallyScrollable_) {
        return;
    }
    horizontallyScrollable_ = scrollable;
    LayoutAndRedraw();
}

void UIText::UpdateSingleLineForEditor(bool singleLine) {
    if ((textInputType_ & INPUT_CLASS_MASK) != INPUT_CLASS_TEXT) {
        return;
    }
    textInputType_ = singleLine ? textInputType_ & ~INPUT_FLAG_MULTI_LINE
                                : textInputType_ | INPUT_FLAG_MULTI_LINE;
}

}  // namespace KIVO::QOR
