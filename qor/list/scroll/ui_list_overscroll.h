#pragma once

#include <climits>
#include <cstdint>
#include <functional>
#include <memory>

#include "base/ui_callback_manager.h"
#include "qor/component/layout_axis.h"
#include "qor/list/ui_list_callbacks.h"
#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

class UIListComponent;

/// The overscroll of a list: how far its items are pulled beyond its ends, in pixels. It is
/// negative at the left end and at the top, and is part of the scroll position.
///
/// The layout manager does not know of the overscroll. It lays out the items at their rest
/// position, to which they will return.
class UIListOverscroll {
public:
    /// A limit for Pull that even an overscroll of INT_MIN does not exceed.
    static constexpr int64_t NO_LIMIT = int64_t{INT_MAX} + 1;

    /// The overscroll is stored in `distance`, which is a member of the list.
    UIListOverscroll(UIListComponent& list, Vector2<int>& distance)
        : list_(list), distance_(distance) {}

    /// Called after a scroll step by `delta`, of which the layout manager has done only `consumed`.
    /// Moves the items by the difference, but at most to `limit` beyond the end. Items that are
    /// further out can still move back. Returns how far the list has scrolled in all.
    int Pull(LayoutAxis axis, int delta, int consumed, int64_t limit);
    /// Moves the items to their rest position, calls `layOut`, and pulls them out again.
    void LayOutAtRest(const std::function<void()>& layOut);
    /// Reduces the overscroll by `part`, and moves the items back. Does nothing during a layout
    /// pass or a scroll step, except within LayOutAtRest.
    void ReduceBy(Vector2<int> part);
    /// Moves the items back to their rest position and clears the overscroll, without notifying the
    /// listeners. Returns the previous overscroll, so that the caller can restore it.
    Vector2<int> Reset();

    /// Calls the hooks of the list and the listeners if the overscroll has changed since the last
    /// call.
    void NotifyListeners();
    /// Returns the overscroll that the listeners know. While a layout or a scroll step changes the
    /// overscroll, this is still the previous one.
    const Vector2<int>& GetNotifiedDistance() const { return notifiedDistance_; }
    void AddCallbacks(const OnBounceBackStartCallbacks& callbacks);
    void RemoveCallbacks(uint64_t id);
    void ClearCallbacks();

private:
    /// With `-distance_`, pulls the items out of their rest position; with `distance_`, moves them
    /// back to it.
    void MoveItems(Vector2<int> offset);

    using Listeners = UICallbackManager<OnBounceBackStartCallbacks::Function>;

    UIListComponent& list_;
    Vector2<int>& distance_;
    Vector2<int> notifiedDistance_;
    bool areItemsAtRest_ = false;  // set within LayOutAtRest
    Listeners start_, change_, end_;
};

}  // namespace KIVO::QOR
