#pragma once

#include <vector>

#include "base/shared_data_pointer.h"
#include "qorcoreui_adapter/geometry/rect.h"

namespace KIVO::QOR {

class UIComponent;
class UIComponentContainer;

/// Keeps the cursor of the focused text field in view. The containers around the field that can
/// scroll, its scrollers, follow the cursor when the user types or moves it with a key, and when
/// their own size changes. A cursor that was scrolled out of view stays there until the next key,
/// even if the application sets another text.
///
/// If the field lies in a list item that has left the view, the list has to lay out that item
/// before anything can scroll to the cursor. That may take some frames.
class CursorInView {
public:
    /// Called in each frame, after the layout of the scene. Scrolls to the cursor if the cursor has
    /// moved, or if it was in view and the size of a scroller has changed.
    void FollowCursor(UIComponentContainer& root);
    /// Called when the field has got the focus, and the scrollers have begun to scroll to it.
    /// Stores their sizes, which may change before the next frame, for example because a keyboard
    /// opens. If a scroller is smaller than the field, its scroll may show a part without the
    /// cursor. Then the next frame scrolls to the cursor.
    void OnFocused(UIComponent& field);
    /// Call it when the application scrolls `scroller`. The scroller then does not follow the
    /// cursor until the next frame or, if it scrolls smoothly, until it rests or somebody types.
    /// Other scrollers around the field still follow. Static: it finds the CursorInView of the
    /// scroller's window itself.
    static void Suspend(UIComponentContainer& scroller);
    /// Returns whether the scroller does not follow the cursor at the moment. See Suspend.
    bool IsSuspended(const UIComponentContainer& scroller) const;

private:
    // The state after the last frame, or after OnFocused if that came later.
    SharedDataPointer<UIComponent> field_;
    /// The viewports of the containers around the field, from the inside out. 0 x 0 for a container
    /// that does not scroll.
    std::vector<SizeT<int>> viewportSizes_;
    bool isCursorInView_ = false;
    /// The number of further frames that may try to scroll to the cursor. 0 if no scroll is needed.
    int framesToShowCursor_ = 0;
    /// The scrollers for which Suspend was called. They do not follow the cursor for now.
    std::vector<const UIComponentContainer*> suspended_;
};

}  // namespace KIVO::QOR
