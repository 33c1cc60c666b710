// Scrolling the text of a text component inside its layer.
#include <algorithm>
#include <utility>

#include "base/numbers.h"
#include "qor/label/ui_text.h"
#include "qor/scroll/scroller.h"
#include "qor/text/paragraph/const_layout.h"
#include "qor/text/ui_text_layer.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

namespace KIVO::QOR {

void UIText::SetScrollable(bool scrollable) {
    if (!scrollable) {
        SetScroller(nullptr);
    } else if (scroller_ == nullptr) {
        scroller_ = std::make_unique<Scroller>(*this);
    }
    if (scrollable != scrollable_) {
        scrollable_ = scrollable;
        if (!scrollable && (scrollX_ != 0 || scrollY_ != 0)) {
            ScrollTo(0, 0);
        }
        OnLayoutForTextAlignment();
    }
    UpdateDragMode();
}

void UIText::ScrollTo(int x, int y) {
    const Sides range = GetScrollRangeRect();
    x = std::clamp(x, range.left, range.right);
    y = std::clamp(y, range.top, range.bottom);
    if (x == scrollX_ && y == scrollY_) {
        return;
    }
    textLayer_->SetTextPosition({-x, -y});
    UIComponent::ScrollTo(x, y);
    OnScroll();
}

void UIText::UpdateDragMode() {
    if (!textScrollGesture_) {
        return;
    }
    DragMode mode = DragMode::NONE;
    if (scrollable_ && CanDoTextScroll()) {
        mode = IsMultipleLine() ? DragMode::VERTICAL : DragMode::HORIZONTAL;
    }
    if (mode != GetDragMode()) {
        SetDragMode(mode);
    }
}

bool UIText::ShouldAcceptCurrentGesture(DragDirection direction) const {
    if (!textScrollGesture_) {
        return UIComponent::ShouldAcceptCurrentGesture(direction);
    }
    const Sides range = GetScrollRangeRect();
    switch (direction) {
        case DragDirection::UP:
            return scrollY_ < range.bottom;
        case DragDirection::DOWN:
            return scrollY_ > range.top;
        case DragDirection::LEFT:
            return scrollX_ < range.right;
        case DragDirection::RIGHT:
            return scrollX_ > range.left;
    }
    return false;
}

void UIText::SetScroller(Scroller* scroller) {
    if (scroller == scroller_.get()) {
        return;
    }
    std::unique_ptr<Scroller> old = std::exchange(scroller_, std::unique_ptr<Scroller>(scroller));
    if (old != nullptr) {
        old->StopScroll();
        ReleaseOnUiThread(std::move(old));
    }
}

// The ranges. ------------------------------------------------------------------------------------

Sides UIText::GetScrollRangeRect() const {
    if (IsMultipleLine()) {
        return {.bottom = ComputeVerticalScrollRange()};
    }
    const int range = ComputeHorizontalScrollRange();
    return IsScrollRTL() ? Sides{.left = -range} : Sides{.right = range};
}

bool UIText::IsScrollRTL() const {
    return !IsMultipleLine() && layout_ != nullptr && layout_->IsLineMainDirectionRTL(0);
}

int UIText::ComputeHorizontalScrollRange() const {
    const int width = GetTextWidth();
    return width < 1 ? 0
                     : std::max(RestOf(SumOf(width, GetCursorWidth()), textLayer_->GetWidth()), 0);
}

int UIText::ComputeVerticalScrollRange() const {
    return std::max(RestOf(GetLayoutHeight(), textLayer_->GetHeight()), 0);
}

bool UIText::CanDoTextScroll() const {
    return (IsMultipleLine() ? ComputeVerticalScrollRange() : ComputeHorizontalScrollRange()) > 0;
}

int UIText::GetScrollContentWidth() const {
    return IsMultipleLine() || layout_ == nullptr ? 0 : CeilToInt(layout_->GetWidth(true));
}

int UIText::GetScrollContentHeight() const {
    return IsMultipleLine() ? GetLayoutHeight() : 0;
}

int UIText::GetScrollContentShowWidth() const {
    return textLayer_->GetWidth();
}

int UIText::GetScrollContentShowHeight() const {
    return textLayer_->GetHeight();
}

}  // namespace KIVO::QOR
