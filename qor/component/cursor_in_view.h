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
    /// With each frame, after the layout of the scene.
    void Keep(UIComponentContainer& root);
    /// The field has got the focus, and the scrollers around it are on their way to it. They may
    /// have another size by the next frame, as when a keyboard opens for it. Of a field that is
    /// larger than they are, they show any part: the cursor follows with the next frame.
    void Begin(UIComponent& field);
    /// Call it when the application scrolls `scroller`. The scroller then does not follow the
    /// cursor until the next frame or, if it scrolls smoothly, until it rests or somebody types.
    /// Other scrollers around the field still follow.
    static void Forget(UIComponentContainer& scroller);
    /// Whether the application has scrolled it since the last frame, or such a scroll still runs.
    bool IsSentAway(const UIComponentContainer& scroller) const;

private:
    // As the last frame has shown it, or as it got the focus since.
    SharedDataPointer<UIComponent> field_;
    std::vector<SizeT<int>> rooms_;  // of the scrollers around it, from the inside out
    bool inSight_ = false;
    int framesToReturn_ = 0;  // that are left for an item that has to come back first
    std::vector<const UIComponentContainer*> sentAway_;  // and not there yet
};

}  // namespace KIVO::QOR
