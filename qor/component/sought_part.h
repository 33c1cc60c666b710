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
///     for (SoughtPart part(button); part.Rise();) {
///         part.GetContainer().ScrollAtOnce(part.GetMoveDistance());
///     }
class SoughtPart {
public:
    /// All of the component.
    explicit SoughtPart(UIComponent& component);
    /// From the component's corner.
    SoughtPart(UIComponent& component, const RectT<int>& part);
    /// Where that fits, this is to be seen too. It counts like the part, which lies in it.
    void ShowAround(const RectT<int>& around) { around_ = around; }

    /// Goes on to the next container around. False when there is none.
    bool Rise();
    /// Goes on to this container. False when it is not around the component.
    bool RiseTo(const UIComponentContainer& container);

    UIComponentContainer& GetContainer() const { return *container_; }
    /// What the container shows of its children when it has come to rest. Empty for one that does
    /// not scroll this one.
    const RectT<int>& GetWindow() const { return window_; }
    /// What is sought, among the children of the container.
    const RectT<int>& GetPart() const { return part_; }
    /// Whether any of the part shows then.
    bool IsInView() const { return window_.IsEmpty() || window_.Overlaps(part_); }
    /// The shortest scroll that brings the part into the window. For a part that does not fit, any
    /// piece of it in the window will do. But if a key moves the focus, the scroll leads to the
    /// start of the part, unless the part fills the window already.
    Vector2<int> GetMoveDistance() const;
    /// What that scroll shows of the part and of what is around it, among the container's children.
    RectT<int> GetShown() const;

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
/// How far an arrow scrolls a view of items that take no focus, to read them: what its edge cuts
/// comes whole. Negative towards the start.
int GetWayToNextView(LayoutAxis axis, const RectT<int>& view, const std::vector<RectT<int>>& items,
                     bool towardsEnd);

}  // namespace KIVO::QOR
