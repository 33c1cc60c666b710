#pragma once

#include "qor/component/layout_axis.h"
#include "qorcoreui_adapter/geometry/rect.h"
#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

class UIComponent;
class UIComponentContainer;

/// Works out how the containers around a component have to scroll to show a part of it, from the
/// innermost outwards. Each step assumes that the containers further in have scrolled already.
///
///     for (PartToShow part(button); part.GoToParent();) {
///         part.GetContainer().ScrollAtOnce(part.GetMoveDistance());
///     }
class PartToShow {
public:
    /// Seeks the whole component.
    explicit PartToShow(UIComponent& component);
    /// Seeks only a part of the component, in its own coordinates.
    PartToShow(UIComponent& component, const RectT<int>& part);
    /// `around` is a rectangle that contains the part, in the same coordinates. Where it fits into
    /// a container's viewport, the scroll shows all of it, and not only the part.
    void SetSurroundings(const RectT<int>& around) { around_ = around; }

    /// Goes on to the parent, assuming that the present container has scrolled. Returns false if
    /// there is no parent.
    bool GoToParent();
    /// Goes on to this container. Returns false if it is not around the component.
    bool GoUpTo(const UIComponentContainer& container);
    /// Goes on to this container, which has to be around the component. Returns false if the
    /// container, or one on the way, has to scroll to show the part.
    bool GoUpWithoutScrolling(const UIComponentContainer& container);
    /// Goes on to the root. Returns false if any container has to scroll to show the part.
    bool GoToRootWithoutScrolling();

    // The present container. Requires a successful GoToParent. Rectangles are in the coordinates of
    // the container's children.

    UIComponentContainer& GetContainer() const { return *container_; }
    /// Returns the viewport: the area that the container shows after its running scroll. Empty if
    /// the container does not scroll the part.
    const RectT<int>& GetViewport() const { return viewport_; }
    const RectT<int>& GetPart() const { return part_; }
    /// Returns whether any of the part is in the viewport. True for a container that does not
    /// scroll it.
    bool IsInView() const { return viewport_.IsEmpty() || viewport_.Overlaps(part_); }
    /// Returns the shortest scroll that brings the part into the viewport. A part that is larger
    /// than the viewport stays where it is while any of it shows. But if a key moves the focus, the
    /// scroll leads to the start of such a part, unless the part fills the viewport.
    Vector2<int> GetMoveDistance() const;
    /// Returns what is shown of the part and its surroundings after a scroll by GetMoveDistance.
    RectT<int> GetRectShownAfterMove() const;

private:
    /// Assumes that the present container has scrolled, and converts the rectangles from the
    /// coordinates of its children to its own. What the container does not show is cut off.
    void LeaveContainer();
    int GetMoveDistanceAlong(LayoutAxis axis) const;

    UIComponent* inner_;  // the child of container_ that holds the part; at first the component
    UIComponentContainer* container_ = nullptr;
    // In the coordinates of the container's children. At first in those of the component.
    RectT<int> part_;
    RectT<int> around_;    // see SetSurroundings
    RectT<int> viewport_;  // see GetViewport
    bool isKeyMovingFocus_;
};

/// Returns whether a container has scrolled the component out of view, or is about to.
bool IsScrolledAway(UIComponent& component);

}  // namespace KIVO::QOR
