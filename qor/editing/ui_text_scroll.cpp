// Scrolls the text of a text component inside its layer, and keeps the cursor in view.
#include <algorithm>
#include <utility>

#include "base/numbers.h"
#include "qor/editing/editing.h"
#include "qor/event/mouse_event.h"
#include "qor/event/unified_non_touch_scroller.h"
#include "qor/label/text_log.h"
#include "qor/label/ui_text.h"
#include "qor/scroll/scroller.h"
#include "qor/text/paragraph/const_layout.h"
#include "qor/text/ui_text_layer.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

namespace KIVO::QOR {

namespace {

const Vector2<int> NO_SCROLL;

/// Returns how far the text has to scroll to bring a cursor into view. Returns NO_SCROLL if the
/// cursor is in view, or if the text can't scroll to it.
Vector2<int> CheckTextScroll(UIText& text, uint32_t offset) {
    if (text.GetLayout() == nullptr) {
        TEXT_TRACE("layout is null");
        return NO_SCROLL;
    }
    const RectT<int> box = text.GetTextLayer()->GetRect();
    const Vector2<int> point = text.GetCursorPositionByOffset(offset);
    const int x = SaturatingSubtract(point.x, box.x);
    const int y = SaturatingSubtract(point.y, box.y);

    // 1. Scroll a single line sideways. Behind its last letter, there has to be room for the
    //    cursor.
    if (!text.IsMultipleLine()) {
        const int room = offset == text.Length() ? text.GetCursorWidth() : 0;
        const int left = text.IsScrollRTL() ? room : 0;
        const int right = text.IsScrollRTL() ? box.width : box.width - room;
        if (x < left) {
            const bool canScroll = text.GetScrollX() > text.GetScrollRangeRect().left;
            return canScroll ? Vector2<int>(x - left, 0) : NO_SCROLL;
        }
        if (x > right) {
            const bool canScroll = text.GetScrollX() < text.GetScrollRangeRect().right;
            return canScroll ? Vector2<int>(x - right, 0) : NO_SCROLL;
        }
    }

    // 2. Scroll up or down. If the line is higher than the box, scroll only to its top: the box may
    //    get higher soon.
    if (y < 0) {
        return text.GetScrollY() > 0 ? Vector2<int>(0, y) : NO_SCROLL;
    }
    const int hiddenHeight = SaturatingAdd(y, text.GetLineHeightByOffset(offset)) - box.height;
    const int step = std::min(hiddenHeight, y);
    return text.IsScrollable() && step > 0 ? Vector2<int>(0, step) : NO_SCROLL;
}

}  // namespace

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
        OnLayoutForTextAlignment();  // a text that scrolls is not centred in its layer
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
    if (editing_ != nullptr) {
        editing_->bubbles.FollowText();
    }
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

bool UIText::OnMouseEvent(const MouseEvent& event) {
    const bool scrolls = UnifiedNonTouchScroller::ScrollByWheel(*this, event);
    if (scrolls && scroller_ != nullptr) {
        scroller_->StopScroll();  // a running fling would undo this step
    }
    return scrolls;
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

// The scroll range. ------------------------------------------------------------------------------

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
    if (width < 1) {
        return 0;
    }
    const int widthWithCursor = SaturatingAdd(width, GetCursorWidth());
    return std::max(SaturatingSubtract(widthWithCursor, textLayer_->GetWidth()), 0);
}

int UIText::ComputeVerticalScrollRange() const {
    return std::max(SaturatingSubtract(GetLayoutHeight(), textLayer_->GetHeight()), 0);
}

bool UIText::CanDoTextScroll() const {
    return (IsMultipleLine() ? ComputeVerticalScrollRange() : ComputeHorizontalScrollRange()) > 0;
}

int UIText::GetScrollContentWidth() const {
    return IsMultipleLine() || layout_ == nullptr ? 0
                                                  : CeilToInt(layout_->GetWidth(/*trailing=*/true));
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

// Keeping the cursor in view. -------------------------------------------------------------------

bool UIText::MoveToPosition(uint32_t offset) {
    if (scrollsToCursorAfterLayout_) {
        return false;  // the layout is still that of the old text
    }
    const Vector2<int> distance = CheckTextScroll(*this, offset);
    // A text that is not scrollable does not move to the right: callers may rely on it.
    const bool hasToStay = distance.x > 0 && !scrollable_;
    if (distance == NO_SCROLL || hasToStay) {
        return false;
    }
    ScrollBy(distance.x, distance.y);
    return true;
}

void UIText::ShowTargetCursorOffset(uint32_t offset) {
    const Vector2<int> distance = CheckTextScroll(*this, offset);
    if (distance != NO_SCROLL) {
        ScrollBy(distance.x, distance.y);
    }
}

bool UIText::IsScrolledToCursor() {
    return GetCursorPosition() != NO_CURSOR &&
           CheckTextScroll(*this, GetCursorPosition()) == NO_SCROLL;
}

void UIText::CheckCursorPositionAndTryScroll() {
    if (GetCursorPosition() != NO_CURSOR) {
        MoveToPosition(GetCursorPosition());
    }
}

RectT<int> UIText::GetCursorRect() {
    if (!IsFocused() || !(IsEditable() || IsTextSelectable()) || layout_ == nullptr) {
        return {};
    }
    const int end = GetSelectionEnd();
    RectT<int> rect = GetCursorRectByOffset(end >= 0 ? end : GetCursorPosition());
    rect.x = SaturatingAdd(rect.x, GetContentLeft());
    rect.y = SaturatingAdd(rect.y, GetContentTop());
    // In a text that is not editable, the cursor has no width. But an empty rectangle would mean
    // that there is no cursor.
    rect.width = std::max(rect.width, 1);
    return rect;
}

void UIText::MarkCursorMoved() {
    if (editing_ != nullptr && IsFocused()) {
        editing_->cursorMoved = true;
        RequestInvalidate();
    }
}

bool UIText::TakeCursorMove() {
    return editing_ != nullptr && std::exchange(editing_->cursorMoved, false);
}

bool UIText::AdjustCursorPosition() {
    if (scrollsToCursorAfterLayout_) {
        return false;  // the next layout scrolls to the cursor instead
    }
    const int offset = GetSelectionStart();
    const bool hasCursor = offset >= 0 && offset == GetSelectionEnd();
    const RectT<int>& clip = GetLayerGroup().GetClipRect();
    const bool isClippedAway = clip.width < 1 && clip.height < 1;
    if (!hasCursor || isClippedAway || !IsTargetCursorOffsetOutOfRange(offset)) {
        return false;
    }
    const uint32_t nearest = FindNearestCursor(offset);
    return SetSelectText(nearest, nearest);
}

}  // namespace KIVO::QOR
