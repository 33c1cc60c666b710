#pragma once

#include <vector>

#include "base/shared_data_pointer.h"
#include "qorcoreui_adapter/geometry/rect.h"

namespace KIVO::QOR {

class UIComponent;
class UIComponentContainer;

/// Keeps the cursor of the focused text field in view: the scrollers around it follow when somebody
/// types or moves it, and when they have another size. A cursor that was scrolled out of sight
/// stays there until then, whatever the application writes. A list may need some frames to bring
/// its item back.
class CursorInView {
public:
    /// Called with each frame, after the layout of the scene. Scrolls to the cursor if it has
    /// moved, or if it was in view and the scrollers around it have another size.
    void FollowCursor(UIComponentContainer& root);
    /// The field has got the focus, and the scrollers around it are on their way to it. They may
    /// have another size by the next frame, as when a keyboard opens for it. Of a field that is
    /// larger than they are, they show any part: the cursor follows with the next frame.
    void Begin(UIComponent& field);
    /// Call it when the application scrolls `scroller`. The scroller then does not follow the
    /// cursor until the next frame or, if it scrolls smoothly, until it rests or somebody types.
    /// Other scrollers around the field still follow.
    static void Forget(UIComponentContainer& scroller);
    /// Whether the scroller does not follow the cursor for now: see Forget.
    bool IsSuspended(const UIComponentContainer& scroller) const;

private:
    // The state after the last frame, or after Begin if that came later.
    SharedDataPointer<UIComponent> field_;
    /// The viewports of the containers around the field, from the inside out. 0 x 0 for a container
    /// that does not scroll.
    std::vector<SizeT<int>> viewportSizes_;
    bool isCursorInView_ = false;
    int framesToReturn_ = 0;  // left for a list to show the field's item again
    /// The scrollers that the application scrolls, and that do not follow the cursor for now.
    std::vector<const UIComponentContainer*> suspended_;
};

}  // namespace KIVO::QOR
