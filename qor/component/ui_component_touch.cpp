// How components and containers take part in the dispatch of touches, and what their gesture
// recognizers learn about them.

#include <algorithm>
#include <cmath>

#include "base/call_if_set.h"
#include "base/clock.h"
#include "base/util.h"
#include "qor/component/input_state.h"
#include "qor/component/item_gestures.h"
#include "qor/component/own_coordinates.h"
#include "qor/component/ui_component_container.h"
#include "qor/component/ui_scene_manager.h"
#include "qor/device/device_type.h"
#include "qor/event/scene_event_manager.h"
#include "qor/event/touch_event.h"
#include "qor/gesture/gesture_detector.h"
#include "qor/gesture/gesture_owner.h"
#include "qorcoreui/geometry2d/qor_shapes.h"
#include "qorcoreui/timer/app_config.h"

namespace KIVO::QOR {

namespace {

/// A part of the content can't be tapped while the content scrolls by itself faster than this.
constexpr float FASTEST_TAPPABLE_VP_PER_SECOND = 30;

/// Returns null outside a scene.
TouchEventDispatcher* FindDispatcher(const UIComponent& component) {
    UISceneManager* scene = component.GetSceneManager();
    SceneEventManager* manager = scene != nullptr ? scene->GetEventManager() : nullptr;
    return manager != nullptr ? &manager->GetTouchEventDispatcher() : nullptr;
}

}  // namespace

class UIComponent::OwnerOfGestures : public GestureOwner {
public:
    explicit OwnerOfGestures(UIComponent& component) : component_(component) {}

    UIComponent* GetComponent() const override { return &component_; }
    const char* GetDescription() const override { return component_.GetDescription(); }
    float GetDensity() const override { return component_.GetDensity(); }
    bool IsInWindow() const override;
    bool IsVisible() const override { return component_.GetRenderFlag(); }
    bool IsTooUnsettledToTap() const override { return component_.IsTooUnsettledToTap(); }
    bool IsEnabled() const override { return component_.IsEnabled(); }
    bool HasShortDragSlop() const override {
        return component_.GetDeviceType() == DeviceType::WATCH;
    }
    int GetGestureResponsePriority(GestureType type) const override {
        return component_.GetGestureResponsePriority(static_cast<int>(type));
    }

    Vector2<int> GetLocationOnScreen() const override { return component_.GetLocationOnScreen(); }
    RectT<int> GetClipRect() const override { return component_.GetLayerGroup().GetClipRect(); }
    Vector2<float> UndoRotation(const Vector2<float>& point) const override {
        return ToUprightPoint(component_, point);
    }

    SeenTouch GetLastSeenTouch() const override {
        return {component_.lastForwardedAction_, component_.lastForwardedTime_};
    }
    bool TryInterceptTouch() override { return component_.TryInterceptTouch(); }

private:
    UIComponent& component_;
};

/// Looks for the root among the ancestors, because a removed component still belongs to its scene
/// while its removal is animated. The source of a drag and drop keeps its gestures even if it has
/// been removed.
bool UIComponent::OwnerOfGestures::IsInWindow() const {
    if (component_.GetRootOfRunningDrag() != nullptr) {
        return true;
    }
    const UIComponent* top = &component_;
    while (const UIComponentContainer* parent = top->GetParent()) {
        if (!parent->IsChildTouchable(*top)) {
            return false;
        }
        top = parent;
    }
    return top == component_.GetSceneRoot();
}

bool UIComponent::IsTooUnsettledToTap() const {
    if (GetScrollState() != ScrollState::SETTLING) {
        return false;
    }
    const InputState::Step& step = GetInputState().lastStep;
    // Without a further step, the time grows and the speed falls.
    const int64_t time = std::max(step.end - step.begin, SteadyClock::NowNs() - step.end);
    const double speed = std::hypot(step.offset.x, step.offset.y) * 1e9 / static_cast<double>(time);
    return speed > Util::vp2px(FASTEST_TAPPABLE_VP_PER_SECOND, GetDensity());
}

GestureOwner* UIComponent::GetGestureOwner() {
    if (gestureOwner_ == nullptr) {
        gestureOwner_ = std::make_shared<OwnerOfGestures>(*this);
    }
    return gestureOwner_.get();
}

bool UIComponent::CallTouchCallback(const TouchCallback& callback, const TouchEvent& event) {
    const RectT<int> clip = layerGroup_.GetClipRect();
    return CallIfSet(callback, this, event, clip.x, clip.y, static_cast<int>(event.action),
                     static_cast<int>(event.trackedPointerMask));
}

bool UIComponent::ForwardTouch(const TouchEvent& event) {
    // This action counts only the fingers on this component: a second finger on the screen may be
    // the first one here. The recognizers get an event with the same time and the action for all
    // fingers, and use this action instead. The time of a cancel is not stored: the next event may
    // have the same time, but is no cancel.
    lastForwardedAction_ = event.action;
    lastForwardedTime_ = event.action != TouchAction::CANCEL ? event.time : -1;
    return !*touchForwardCallback_ || CallTouchCallback(*touchForwardCallback_, event);
}

bool UIComponent::OnTouchEvent(const TouchEvent& event) {
    // By default, isTouchGestureBound_ is set: any component with recognizers consumes its touches.
    return CallTouchCallback(*touchCallback_, event) ||
           (AppConfig::isTouchGestureBound_ && !gestureDetector_->GetRecognizers().empty());
}

void UIComponent::RequestForceForwardTouchEvent(bool force) {
    if (TouchEventDispatcher* dispatcher = FindDispatcher(*this)) {
        dispatcher->RequestForceForward(*this, force);
    }
}

bool UIComponent::IsDragged() const {
    // `dragRecognizer` is that of the drag callback. A finger that scrolls content does not count.
    return AnyUnderFinger(*this, [](const GestureRecognizer& recognizer, const UIComponent& owner) {
        const auto& drag = owner.GetInputState().dragRecognizer;
        return drag.get() == &recognizer && drag->IsUnderWay();
    });
}

bool UIComponent::TryInterceptTouch() {
    TouchEventDispatcher* dispatcher = FindDispatcher(*this);
    return dispatcher == nullptr || dispatcher->TryInterceptTouch(*this);
}

bool UIComponentContainer::ForwardTouch(const TouchEvent& event) {
    return UIComponent::ForwardTouch(event) && IsChildGestureAllowed();
}

UIComponent* UIComponentContainer::GetTopVisibleChild(int x, int y) {
    const QorVec2 point(static_cast<float>(x), static_cast<float>(y));
    for (UIComponent* child : GetVirtualChildrenByZOrder()) {
        if (child->IsHotZoneHit(point) && child->IsShown() && child->WasVisibleInLastFrame() &&
            IsChildTouchable(*child)) {
            return child;
        }
    }
    return nullptr;
}

}  // namespace KIVO::QOR
