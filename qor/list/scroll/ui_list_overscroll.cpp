#include "qor/list/scroll/ui_list_overscroll.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "base/logger.h"
#include "base/numbers.h"
#include "qor/list/layout/ui_list_layout_manager.h"
#include "qor/list/recycle/ui_child_manager.h"
#include "qor/list/ui_list_component.h"

namespace KIVO::QOR {
namespace {

/// Returns what is left of an overscroll when the layout manager has scrolled by `consumed`.
int OverscrollAfter(int over, int consumed) {
    // In the direction of the pull, the list can only scroll if new items have filled the gap.
    const bool isGapFilled = int64_t{over} * consumed > 0;
    const bool isScrolledBack = std::abs(int64_t{consumed}) >= std::abs(int64_t{over});
    return isGapFilled || isScrolledBack ? 0 : over + consumed;
}

}  // namespace

int UIListOverscroll::Pull(LayoutAxis axis, int delta, int consumed, int64_t limit) {
    int& over = axis.IsVertical() ? distance_.y : distance_.x;
    over = OverscrollAfter(over, consumed);
    // Items that are beyond the limit already can stay there or move back, but not further out.
    const int64_t from = over;
    over = SaturatedInt(
        std::clamp(from + delta - consumed, std::min(from, -limit), std::max(from, limit)));
    const int pulled = SaturatedInt(over - from);
    MoveItems(-axis.Join(pulled, 0));
    return SaturatingAdd(consumed, pulled);
}

void UIListOverscroll::LayOutAtRest(const std::function<void()>& layOut) {
    // Undo the overscroll for the layout, and restore it at the end.
    MoveItems(distance_);
    const bool wasEmpty = list_.GetChildManager()->GetShownChildCount() == 0;
    areItemsAtRest_ = true;
    layOut();

    // A list may lose all its items while it is overscrolled, and get others later. If it can still
    // scroll in the direction of the overscroll, it is not at an end any more. The overscroll would
    // then show a gap where items belong, so drop it.
    const UIListLayoutManager* layout = list_.GetListLayoutManager();
    if (wasEmpty && layout != nullptr &&
        ((distance_.x != 0 && layout->CanScrollHorizontally(distance_.x)) ||
         (distance_.y != 0 && layout->CanScrollVertically(distance_.y)))) {
        ReduceBy(distance_);
    }
    areItemsAtRest_ = false;

    // The list may scroll along another axis by now.
    distance_ = list_.GetScrolling().AlongScrollingAxes(distance_);
    MoveItems(-distance_);
}

void UIListOverscroll::ReduceBy(Vector2<int> part) {
    // While a layout pass or a scroll step places the items, they must not be moved from here.
    if (part == Vector2<int>() || (list_.IsCalculatingLayout() && !areItemsAtRest_)) {
        return;
    }
    distance_ -= part;
    if (!areItemsAtRest_) {
        MoveItems(part);
        // The pull may have moved items out of view at the other end, where they were recycled.
        list_.RequestLayout();
    }
    const Vector2<int> back = -part;
    list_.GetScrolling().ForwardListOnScrolled(back.x, back.y);
    NotifyListeners();
}

Vector2<int> UIListOverscroll::Reset() {
    MoveItems(distance_);
    return std::exchange(distance_, {});
}

void UIListOverscroll::MoveItems(Vector2<int> offset) {
    // The layout manager moves the items, because it may store positions besides their frames.
    if (UIListLayoutManager* layout = list_.GetListLayoutManager()) {
        if (offset.x != 0) {
            layout->OffsetChildrenHorizontal(offset.x);
        }
        if (offset.y != 0) {
            layout->OffsetChildrenVertical(offset.y);
        }
    }
    list_.OffsetHiddenChildren(offset);
}

// The listeners. ----------------------------------------------------------------------------------

void UIListOverscroll::NotifyListeners() {
    const Vector2<int> last = std::exchange(notifiedDistance_, distance_);
    const auto [x, y] = distance_;
    if (distance_ == last) {
        return;
    }
    LogInfo("UIListComponent:%s xOverscrolled=%d, yOverscrolled=%d", "ForwardBounceBack", x, y);
    if (last == Vector2<int>()) {
        list_.OnBounceBackStart(&list_, x, y);
        start_.Call(&list_, x, y);
    } else if (distance_ != Vector2<int>()) {
        list_.OnBounceBackChange(&list_, x, y);
        change_.Call(&list_, x, y);
    } else {
        list_.OnBounceBackEnd(&list_, x, y);
        end_.Call(&list_, x, y);
    }
}

void UIListOverscroll::AddCallbacks(const OnBounceBackStartCallbacks& callbacks) {
    start_.AddCallBack(callbacks.onStart, callbacks.id);
    change_.AddCallBack(callbacks.onChange, callbacks.id);
    end_.AddCallBack(callbacks.onEnd, callbacks.id);
}

void UIListOverscroll::RemoveCallbacks(uint64_t id) {
    for (Listeners* listeners : {&start_, &change_, &end_}) {
        listeners->RemoveCallBack(id);
    }
}

void UIListOverscroll::ClearCallbacks() {
    for (Listeners* listeners : {&start_, &change_, &end_}) {
        listeners->Clear();
    }
}

}  // namespace KIVO::QOR
