#pragma once

#include <vector>

#include "qor/component/layout_axis.h"
#include "qorcoreui_adapter/geometry/rect.h"
#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

class UIComponent;
class UIComponentContainer;

/// Works out how the containers around a component have to scroll to show a part of it, from the
/// innermost outwards. Each step assumes that the containers below have scrolled already.
///
///     for (SoughtPart part(button); part.GoToParent();) {
///         part.GetContainer().ScrollAtOnce(part.GetMoveDistance());
///     }
class SoughtPart {
public:
    /// All of the component.
    explicit SoughtPart(UIComponent& component);
    /// From the component's corner.
    SoughtPart(UIComponent& component, const RectT<int>& part);
    /// `around` is a rectangle that contains the part, in the same coordinates. Where it fits into
    /// a container's viewport, the scroll shows all of it, and not only the part.
    void SetSurroundings(const RectT<int>& around) { around_ = around; }

    /// Goes on to the parent, assuming that the present container has scrolled. Returns false if
    /// there is no parent.
    bool GoToParent();
    /// Goes on to this container. Returns false if it is not around the component.
    bool GoUpTo(const UIComponentContainer& container);
    /// Like `GoUpTo`, or up to the root if `container` is null. Returns false if a container on the
    /// way has to scroll to show the part.
    bool GoUpWithoutScrolling(const UIComponentContainer* container);

    UIComponentContainer& GetContainer() const { return *container_; }
    /// What the container shows of its children when it has come to rest. Empty for one that does
    /// not scroll this one.
    const RectT<int>& GetWindow() const { return window_; }
    /// What is sought, among the children of the container.
    const RectT<int>& GetPart() const { return part_; }
    /// Returns whether the window shows any of the part. True for a container that does not scroll.
    bool IsInView() const { return window_.IsEmpty() || window_.Overlaps(part_); }
    /// The shortest scroll that brings the part into the window. For a part that does not fit, any
    /// piece of it in the window will do. But if a key moves the focus, the scroll leads to the
    /// start of the part, unless the part fills the window already.
    Vector2<int> GetMoveDistance() const;
    /// Returns what is shown of the part and its surroundings after a scroll by GetMoveDistance, in
    /// the coordinates of the container's children.
    RectT<int> GetRectShownAfterMove() const;

private:
    UIComponent* inner_;
    UIComponentContainer* container_ = nullptr;
    // Among the children of the container; at first from the component's corner.
    RectT<int> part_;
    RectT<int> around_;
    RectT<int> window_;
    bool byKey_;
};

/// Whether a key that comes from the whole view may lead to this part of it: more than half shows.
bool IsMostlyInView(const RectT<int>& view, const RectT<int>& part);
/// Returns how far an arrow key scrolls a view of items that take no focus: at most by the length
/// of the view, and no further than to the first item that the edge cuts. Negative towards the
/// start.
int GetDistanceToNextView(LayoutAxis axis, const RectT<int>& view,
                          const std::vector<RectT<int>>& items, bool towardsEnd);

}  // namespace KIVO::QOR
