#include "qor/transition/transition_change_bounds.h"

#include "base/logger.h"
#include "qor/animation/view_property_animator.h"
#include "qor/component/ui_component_container.h"

namespace KIVO::QOR {

namespace {

constexpr char TAG[] = "Transition_changebounds:";

Vector2<int> ContentSizeOf(const UIComponent& component) {
    return {component.GetContentWidth(), component.GetContentHeight()};
}

/// An old component without a size counts as large as the parent of the new one.
float ScaleOf(int size, int oldSize, int parentSize) {
    const int base = oldSize >= 1 ? oldSize : parentSize;
    return base >= 1 ? static_cast<float>(size) / static_cast<float>(base) : 1;
}

}  // namespace

void TransitionChangeBounds::SaveProperties(UIComponent* component, bool isStart) {
    if (component == nullptr) {
        LogError("component is empty when saving properties in transition");
        return;
    }
    const UIComponent* const old = FindCounterpart(*component);
    if (old != nullptr && !Pair(*component, *old)) {
        return;
    }
    const int id = component->GetId();
    const Vector2<int> position = component->GetContentPosition();
    const Vector2<int> size = ContentSizeOf(*component);
    SavePosition(*component, isStart, old != nullptr ? old->GetId() : id);  // the one that moves
    if (isStart) {
        startBounds_.try_emplace(id, size);
    }
    LogInfo(
        "%s: id animator move save startPos_ properties,id is:%d,startX=%d,startY=%d,"
        "boundsWidth=%d,boundsHeight=%d",
        TAG, id, position.x, position.y, size.x, size.y);

    if (old != nullptr) {
        Share(*component);
    } else {
        Capture(*component);
    }
}

bool TransitionChangeBounds::Pair(const UIComponent& component, const UIComponent& old) {
    const auto bounds = startBounds_.find(old.GetId());
    if (bounds == startBounds_.end()) {
        LogError("Component id:%d not exist at startBounds_", old.GetId());
        return false;
    }
    const Vector2<int> size = ContentSizeOf(component);
    const UIComponent* const parent = component.GetParent();
    const Vector2<int> parentSize = parent != nullptr ? ContentSizeOf(*parent) : Vector2(0, 0);
    const Vector2<float> scale(ScaleOf(size.x, bounds->second.x, parentSize.x),
                               ScaleOf(size.y, bounds->second.y, parentSize.y));
    scales_.push_back(scale);
    LogInfo("%s: SaveProperties shared sharedView, ScaleX_ is :%f, ScaleY_ is :%f", TAG, scale.x,
            scale.y);

    startPos_[old.GetId()].y = old.GetContentPosition().y;
    const auto [x, y] = component.GetContentPosition();
    LogInfo(
        "%s: SaveProperties shared capturedViews_, id is :%d, GetContentPosition posx :%d, "
        "posy :%d",
        TAG, component.GetId(), x, y);
    return true;
}

Transition::AnimatorPointer TransitionChangeBounds::CreateAnimator(UIComponent* component) {
    if (component == nullptr) {
        LogError("%s: fail to create animator , component is empty", TAG);
        return nullptr;
    }
    const int id = component->GetId();
    component->SetPivotX(static_cast<float>(component->GetWidth() / 2));
    component->SetPivotY(static_cast<float>(component->GetHeight() / 2));
    AnimatorPointer animator = MakeAnimator(component);
    ApplyCurve(*animator);

    const int pair = IsSharedElement(component->GetTransitionSymbol());
    if (pair >= 0) {
        LogInfo("%s: shared id is :%d", TAG, id);
        animator->ScaleX(scales_[pair].x);
        animator->ScaleY(scales_[pair].y);
    }
    const Way way = GetWay(id);
    Move(*animator, way, pair >= 0);
    LogInfo("%s: %sshared animator move, id is :%d, startX=%d, startY=%d, endX=%d, endY=%d", TAG,
            pair >= 0 ? "" : "not ", id, way.start.x, way.start.y, way.end.x, way.end.y);
    return animator;
}

void TransitionChangeBounds::LogCreation(int id, bool made) const {
    if (made) {
        LogInfo("%s: create animator on component: %d", TAG, id);
    } else {
        LogError("%s: fail to create animator on component: %d", TAG, id);
    }
}

void TransitionChangeBounds::ClearRun() {
    Transition::ClearRun();
    startBounds_.clear();
    scales_.clear();
}

}  // namespace KIVO::QOR
