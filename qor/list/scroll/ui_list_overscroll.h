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

/// How far the items of a list are pulled beyond its ends. It is negative at the start of an axis,
/// and part of the scroll position. The layout manager knows nothing of it: it lays the items out
/// as they will rest.
class UIListOverscroll {
public:
    static constexpr int64_t NO_LIMIT = int64_t{INT_MAX} + 1;

    /// The distance itself is kept in `distance`, where the list's component has it.
    UIListOverscroll(UIListComponent& list, Vector2<int>& distance)
        : list_(list), distance_(distance) {}

    /// After the layout manager has scrolled by `consumed` of a step of `delta`: moves the items on
    /// by the rest, up to `limit` beyond the end, and returns what was consumed in all. Back to the
    /// end they go from anywhere.
    int Pull(LayoutAxis axis, int delta, int consumed, int64_t limit);
    /// Runs `layOut` while the items are at their rest position.
    void LayOutAtRest(const std::function<void()>& layOut);
    /// Takes `part` off the over-scroll, and moves the items back by it. Does nothing during a
    /// layout pass or a scroll step, except within LayOutAtRest.
    void ReduceBy(Vector2<int> part);
    /// Moves the items back to their rest position and clears the over-scroll, without notifying
    /// the listeners. Returns it, so that the caller can pull them out again.
    Vector2<int> Reset();

    /// Calls the hooks of the list and the listeners if the over-scroll has changed since the last
    /// call.
    void NotifyListeners();
    void AddCallbacks(const OnBounceBackStartCallbacks& callbacks);
    void RemoveCallbacks(uint64_t id);
    void ClearCallbacks();

private:
    void MoveItems(Vector2<int> offset);

    using Listeners = UICallbackManager<OnBounceBackStartCallbacks::Function>;

    UIListComponent& list_;
    Vector2<int>& distance_;
    Vector2<int> notifiedDistance_;
    bool areItemsAtRest_ = false;  // during LayOutAtRest
    Listeners start_, change_, end_;
};

}  // namespace KIVO::QOR
