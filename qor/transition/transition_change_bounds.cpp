#include "qor/transition/transition_change_bounds.h"

#include "base/logger.h"
#include "base/numbers.h"
#include "qor/animation/view_property_animator.h"
#include "qor/component/ui_component_container.h"

namespace KIVO::QOR {

namespace {

constexpr char TAG[] = "Transition_changebounds:";

/// Returns the scale that leads from the old size to the new one. If the old component has no size,
/// uses that of the new component's parent instead: callers may rely on it.
float GetScale(int newSize, int oldSize, int parentSize) {
    const int base = oldSize >= 1 ? oldSize : parentSize;
    return base >= 1 ? static_cast<float>(newSize) / static_cast<float>(base) : 1;
}

/// Returns the factor that leads from the old component's own scale to that of the new one. An old
/// component of scale 0 remains invisible with any factor.
float GetScaleChange(float newScale, float oldScale) {
    return oldScale != 0 ? newScale / oldScale : 1;
}

}  // namespace

void TransitionChangeBounds::Animate(const Movement& movement, const Endpoints& positions,
                                     ViewPropertyAnimator& /*animator*/,
                                     AnimationEffect::Values& arrival) const {
    const int id = movement.moved->id;
    if (movement.newElement == nullptr || !movement.newElement->component) {
        // Only shared elements are scaled: pairs of components with the same transition symbol.
        LogInfo("%s: not shared animator move, id is :%d, startX=%d, startY=%d, endX=%d, endY=%d",
                TAG, id, positions.start.x, positions.start.y, positions.end.x, positions.end.y);
        return;
    }
    LogInfo("%s: shared id is :%d", TAG, id);
    LogInfo("%s: shared animator move, id is :%d, startX=%d, startY=%d, endX=%d, endY=%d", TAG, id,
            positions.start.x, positions.start.y, positions.end.x, positions.end.y);

    // 1. Find the scale that gives the old component the size of the new one.
    const Vector2<int> newSize = movement.newElement->size;
    const Vector2<int> oldSize = movement.moved->size;
    const UIComponent& component = *movement.moved->component;
    const UIComponent& newComponent = *movement.newElement->component;
    const UIComponentContainer* const parent = newComponent.GetParent();
    const Vector2<float> scale(
        GetScale(newSize.x, oldSize.x, parent != nullptr ? parent->GetContentWidth() : 0) *
            GetScaleChange(newComponent.GetScaleX(), component.GetScaleX()),
        GetScale(newSize.y, oldSize.y, parent != nullptr ? parent->GetContentHeight() : 0) *
            GetScaleChange(newComponent.GetScaleY(), component.GetScaleY()));
    LogInfo("%s: SaveProperties shared sharedView, ScaleX_ is :%f, ScaleY_ is :%f", TAG, scale.x,
            scale.y);

    // 2. The component is scaled about its pivot, which also moves its corner. Change the offset so
    // that the corner arrives where it would without this scale.
    const Vector2<float> shownScale(component.GetScaleX() * arrival.scale.x,
                                    component.GetScaleY() * arrival.scale.y);
    arrival.offset += {TruncToInt(component.GetPivotX() * shownScale.x * (scale.x - 1)),
                       TruncToInt(component.GetPivotY() * shownScale.y * (scale.y - 1))};
    arrival.scale = {arrival.scale.x * scale.x, arrival.scale.y * scale.y};
}

void TransitionChangeBounds::LogSaved(const SavedComponent& saved, bool isStart,
                                      bool isShared) const {
    const auto [x, y] = saved.position;
    if (isShared && !isStart) {
        LogInfo(
            "%s: SaveProperties shared capturedViews_, id is :%d, GetContentPosition posx :%d, "
            "posy :%d",
            TAG, saved.id, x, y);
    }
    LogInfo(
        "%s: id animator move save startPos_ properties,id is:%d,startX=%d,startY=%d,"
        "boundsWidth=%d,boundsHeight=%d",
        TAG, saved.id, x, y, saved.component->GetContentWidth(),
        saved.component->GetContentHeight());
}

void TransitionChangeBounds::LogCreation(int id, bool made) const {
    if (made) {
        LogInfo("%s: create animator on component: %d", TAG, id);
    } else {
        LogError("%s: fail to create animator , component is empty", TAG);
        LogError("%s: fail to create animator on component: %d", TAG, id);
    }
}

}  // namespace KIVO::QOR
