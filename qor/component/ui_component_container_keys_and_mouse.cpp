// How a container passes keys, mouse and rotation on.

#include <algorithm>
#include <cmath>
#include <optional>

#include "base/call_if_set.h"
#include "base/logger.h"
#include "qor/component/input_state.h"
#include "qor/component/part_to_show.h"
#include "qor/component/ui_component_container.h"
#include "qor/component/window_scene_manager.h"
#include "qor/device/audio_manager.h"
#include "qor/event/key_codes.h"
#include "qor/event/key_event.h"
#include "qor/event/mouse_event.h"
#include "qor/event/unified_event.h"

namespace KIVO::QOR {
namespace {

/// A key that moves the focus.
struct Navigation {
    int32_t keyCode;
    bool shift;
    UIComponent::FocusSide side;
    std::optional<Audio::SOUND_TYPE> sound;
};

constexpr Navigation NAVIGATIONS[] = {
    {KeyCode::DPAD_UP, false, UIComponent::FOCUS_UP, Audio::SOUND_NAVIGATION_UP},
    {KeyCode::DPAD_DOWN, false, UIComponent::FOCUS_DOWN, Audio::SOUND_NAVIGATION_DOWN},
    {KeyCode::DPAD_LEFT, false, UIComponent::FOCUS_LEFT, Audio::SOUND_NAVIGATION_LEFT},
    {KeyCode::DPAD_RIGHT, false, UIComponent::FOCUS_RIGHT, Audio::SOUND_NAVIGATION_RIGHT},
    {KeyCode::TAB, false, UIComponent::FOCUS_NEXT, Audio::SOUND_NAVIGATION_DOWN},
    {KeyCode::TAB, true, UIComponent::FOCUS_PREVIOUS, Audio::SOUND_NAVIGATION_UP},
    {KeyCode::DPAD_CENTER, false, UIComponent::FOCUS_IN, Audio::SOUND_CLICK},
    {KeyCode::ENTER, false, UIComponent::FOCUS_IN, std::nullopt},
    {KeyCode::BACK, false, UIComponent::FOCUS_OUT, std::nullopt},
    {KeyCode::ESCAPE, false, UIComponent::FOCUS_OUT, std::nullopt},
};

/// Returns null if the key does not move the focus with the modifiers that are pressed.
const Navigation* FindNavigation(const KeyEvent& event) {
    for (const Navigation& navigation : NAVIGATIONS) {
        if (navigation.keyCode == event.keyCode &&
            UnifiedEvent::MatchCtrlAltShift(/*ctrl=*/false, /*alt=*/false, navigation.shift)) {
            return &navigation;
        }
    }
    return nullptr;
}

/// The key that went down last. All windows share it, because a held key may open or close a
/// window.
struct LastKey {
    enum class UsedBy {
        FOCUSED,  ///< The component with the focus.
        OTHERS,   ///< A component without the focus. Also set until the user of the key is known.
        NOBODY,   ///< The key may move the focus.
        DROPPED,  ///< Ignored: the key would have clicked a component that no frame has shown yet.
    };

    int32_t code = -1;
    SharedDataPointer<UIComponent> root, focused;  // at the time when the key went down
    UsedBy usedBy = UsedBy::OTHERS;
};

LastKey& GetLastKey() {
    // Never destroyed: it may be read while the process ends.
    static LastKey* const KEY = new LastKey();
    return *KEY;
}

bool IsTabOrArrow(const KeyEvent& event) {
    const auto* found = std::ranges::find(NAVIGATIONS, event.keyCode, &Navigation::keyCode);
    // FocusSide begins with the sides of the arrows and of Tab.
    return found != std::end(NAVIGATIONS) && found->side <= UIComponent::FOCUS_PREVIOUS;
}

/// Returns whether a pending layout must come before this key. That is so for a typed letter, which
/// has to reach the field that is about to get the focus, and for any key while nothing or a text
/// field has the focus. Other keys act on what is on the screen now.
bool NeedsLayoutFirst(const KeyEvent& event, UIComponent* focused) {
    return event.character > ' ' || focused == nullptr || focused->isCurrentViewEditable();
}

/// Returns whether the key has to be dropped, because it would click a component that no frame has
/// shown yet. A text field gets the key all the same if it is Space, which only types, or if the
/// field also got the previous key: then the user is typing there.
bool MustDropKey(const KeyEvent& event, UIComponent& focused, const LastKey& last) {
    if (focused.WasVisibleInLastFrame() || !UnifiedEvent::IsTapKey(event)) {
        return false;
    }
    return !focused.isCurrentViewEditable() ||
           (event.keyCode != KeyCode::SPACE && last.focused != &focused);
}

/// A step of wheel or crown. The first component that a step scrolls gets all further steps: the
/// window's WheelLock is locked to it. The constructor tells the lock that the root handles a step,
/// and the destructor that the step is over. In a container that is not the root, does nothing.
class WheelStep {
public:
    WheelStep(const UIComponentContainer& container, WheelLock::Source source,
              const Vector2<float>& pointer) {
        WindowSceneManager* const window =
            container.IsRoot() ? container.GetWindowSceneManager().get() : nullptr;
        if (window != nullptr) {
            lock_ = &window->GetWheelLock();
            lock_->BeginStep(source, pointer, container.GetDensity());
        }
    }
    ~WheelStep() {
        if (lock_ != nullptr) {
            lock_->EndStep();
        }
    }
    WheelStep(const WheelStep&) = delete;
    WheelStep& operator=(const WheelStep&) = delete;

    /// Returns the component that gets all further steps, or null.
    UIComponent* GetLockedComponent() const {
        return lock_ != nullptr ? lock_->GetLockedComponent() : nullptr;
    }
    /// Call it for a step that no component has consumed: the pointer or the focus may have left
    /// the locked component. Scrolls that one, if it is shown.
    template <typename Event>
    bool ScrollLockedComponent(const Event& event) const {
        UIComponent* const locked = GetLockedComponent();
        return locked != nullptr && locked->IsShown() && locked->ScrollByWheelOrCrown(event);
    }

private:
    WheelLock* lock_ = nullptr;
};

/// Called for a key or a press of the mouse, which end a scroll by wheel or crown.
void EndWheelLock(const UIComponentContainer& root) {
    if (WindowSceneManager* window = root.GetWindowSceneManager().get()) {
        window->GetWheelLock().UnlockAndEndScrolls();
    }
}

/// Called when a key goes down. Runs a pending layout if the key needs it, and gives a lost focus
/// back. Both may change which component gets the key.
void SettleFocusForKey(UIComponentContainer& root, const KeyEvent& event) {
    if (root.FindPendingFocus() != nullptr || NeedsLayoutFirst(event, root.FindFocus())) {
        root.LayOutForKey();
    }
    if (WindowFocus* focus = WindowFocus::Of(root)) {
        focus->Settle(root, /*mayGiveBack=*/!UnifiedEvent::IsTapKey(event));
    }
}

/// Returns whether the focus has moved since the key went down, in this window or to another one.
bool HasFocusMovedSince(const LastKey& key, UIComponentContainer& root) {
    return key.root != &root || key.focused != root.FindFocus();
}

/// Stores the key that goes down now as the last key.
void BeginKey(UIComponentContainer& root, const KeyEvent& event) {
    EndWheelLock(root);
    LastKey& key = GetLastKey();
    UIComponent* const focused = root.FindFocus();
    const bool isDropped = focused != nullptr && MustDropKey(event, *focused, key);
    // A dropped key has reached no component, so none is stored as the focused one.
    key = {event.keyCode, &root, isDropped ? nullptr : focused,
           isDropped ? LastKey::UsedBy::DROPPED : LastKey::UsedBy::OTHERS};
    UnifiedEvent::NoteKeyDown(event);
}

/// If the focus was lost, passes the event to the containers around its place, so that the crown
/// goes on scrolling them. Returns whether one of them has taken it.
bool DispatchAroundLostFocus(const UIComponentContainer& root, const RotationEvent& event) {
    const WindowFocus* window = WindowFocus::Of(root);
    const WindowFocus::Place* place = window != nullptr ? window->FindPlace() : nullptr;
    UIComponent* around = place != nullptr ? place->container.Get() : nullptr;
    for (; around != nullptr && around != &root; around = around->GetParent()) {
        if (around->IsShown() && around->UIComponent::DispatchRotationEvent(event)) {
            return true;
        }
    }
    return false;
}

MouseEvent WithAction(MouseEvent event, MouseAction action) {
    event.action = action;
    return event;
}

bool IsHoverInside(const MouseEvent& event) {
    return event.action == MouseAction::HOVER_ENTER || event.action == MouseAction::HOVER_MOVE;
}

}  // namespace

template <typename Question>
bool UIComponentContainer::AnyChildFromTop(const Question& ask) {
    const std::vector<UIComponent*> children = GetVirtualChildrenByZOrder();
    // `ask` may remove or destroy other children.
    for (const auto& child : Links(children.begin(), children.end())) {
        if (child && child->GetParent() == this && ask(*child)) {
            return true;
        }
    }
    return false;
}

// Keys. -------------------------------------------------------------------------------------------

bool UIComponentContainer::DispatchKeyEvent(const KeyEvent& event) {
    return IsRoot() ? DispatchKeyEventAsRoot(event) : PassKeyToFocused(event);
}

bool UIComponentContainer::PassKeyToFocused(const KeyEvent& event) {
    if (IsFocused()) {
        return UIComponent::DispatchKeyEvent(event);
    }
    UIComponent* child = GetFocusedChild();
    return child != nullptr && child->DispatchKeyEvent(event);
}

bool UIComponentContainer::DispatchKeyEventAsRoot(const KeyEvent& event) {
    // 1. Decide which component has the focus.
    if (event.IsKeyDown()) {
        SettleFocusForKey(*this, event);
    }

    // 2. Store a new key. If it has to be dropped, its repeats and its release are dropped too.
    using UsedBy = LastKey::UsedBy;
    LastKey& lastKey = GetLastKey();
    const bool held = event.IsRepeat() && lastKey.code == event.keyCode;
    const bool isNewKey = event.IsKeyDown() && !held;
    if (isNewKey) {
        BeginKey(*this, event);
    }
    if (lastKey.usedBy == UsedBy::DROPPED && lastKey.code == event.keyCode) {
        return true;
    }

    // 3. If the focus moves while a key is held, the newly focused component does not get the
    // repeats. Only Tab and the arrows go on.
    if (held && !IsTabOrArrow(event) && HasFocusMovedSince(lastKey, *this)) {
        const bool isUsedElsewhere = lastKey.root != this || lastKey.usedBy == UsedBy::FOCUSED;
        return isUsedElsewhere || DispatchUnhandledKeyEvent(event) != nullptr;
    }

    // 4. The focused component gets the key first, and then all others. If none of them uses it,
    // the key moves the focus.
    if (PassKeyToFocused(event)) {
        if (isNewKey) {
            lastKey.usedBy = UsedBy::FOCUSED;
        }
        return true;
    }
    // If a component has used the key at first, its repeats do not begin to move the focus.
    if (DispatchUnhandledKeyEvent(event) != nullptr || (held && lastKey.usedBy != UsedBy::NOBODY)) {
        return true;
    }
    if (event.IsKeyDown()) {
        lastKey.usedBy = UsedBy::NOBODY;
    }
    return HandleFocusMovement(event);
}

UIComponent* UIComponentContainer::DispatchUnhandledKeyEvent(const KeyEvent& event) {
    UIComponent* consumer = nullptr;
    AnyChildFromTop([&](UIComponent& child) {
        consumer = child.DispatchUnhandledKeyEvent(event);
        return consumer != nullptr;
    });
    return consumer != nullptr ? consumer : UIComponent::DispatchUnhandledKeyEvent(event);
}

bool UIComponentContainer::HandleFocusMovement(const KeyEvent& event) {
    if (!event.IsKeyDown()) {
        return false;
    }
    LogDebug("HandleFocusMovement key=%d", event.keyCode);
    const Navigation* navigation = FindNavigation(event);
    // Only a smart window (WindowSceneManager::IsSmartWindow) has the sides FOCUS_IN and FOCUS_OUT.
    if (navigation == nullptr ||
        ((navigation->side == FOCUS_IN || navigation->side == FOCUS_OUT) && !IsInSmartWindow())) {
        return false;
    }
    if (windowSceneManager_ != nullptr) {
        windowSceneManager_->RecordTick();  // stores the time of a key that moves the focus
    }
    LayOutForKey();
    const FocusMove move(*this, FocusCause::KEY);
    UIComponent* const focused = FindFocus();
    if (focused != nullptr && focused != this) {
        if (focused->FindRequestNextFocus(navigation->side)) {
            return true;
        }
        // Tab leads from the only control of a page back to it, so show that again. An arrow does
        // not: it may just have scrolled a list on, to items that take no focus.
        const bool isTab = navigation->side == FOCUS_NEXT || navigation->side == FOCUS_PREVIOUS;
        if (isTab && focused->IsFocused() && focused->IsEnabled() && IsScrolledAway(*focused)) {
            focused->GetParent()->RequestChildFocus(*focused, focused);
            return true;
        }
        return false;
    }
    // No component but the root has the focus. Search from the place where the focus was lost,
    // and then from the root. If both searches find nothing, an arrow moves the focus like Tab.
    WindowFocus* const window = WindowFocus::Of(*this);
    return (window != nullptr && window->MoveFromPlace(navigation->side)) ||
           FindRequestNextFocus(navigation->side) ||
           (IsArrow(navigation->side) && FindRequestNextFocus(FOCUS_NEXT));
}

void UIComponentContainer::PlaySoundByEvent(const KeyEvent& event) const {
    if (const Navigation* navigation = FindNavigation(event); navigation && navigation->sound) {
        PlaySound(*navigation->sound);
    }
}

// Rotation. ---------------------------------------------------------------------------------------

bool UIComponentContainer::DispatchRotationEvent(const RotationEvent& event) {
    const WheelStep step(*this, WheelLock::CROWN, /*pointer=*/{});
    const bool hasFocus = HasFocus();  // read first: a listener that gets the event may move it
    UIComponent* const child = IsFocused() ? nullptr : GetFocusedChild();
    // The component with the focus gets the event first, and then each container around it.
    const bool isConsumedBelow = child != nullptr
                                     ? child->DispatchRotationEvent(event)
                                     : IsRoot() && DispatchAroundLostFocus(*this, event);
    return isConsumedBelow || (hasFocus && UIComponent::DispatchRotationEvent(event)) ||
           step.ScrollLockedComponent(event);
}

// The mouse. --------------------------------------------------------------------------------------

bool UIComponentContainer::DispatchMouseEvent(const MouseEvent& event) {
    if (IsRoot()) {
        Update();  // the previous event may have moved components since the last frame
    }
    const bool handled = DispatchMouseEventInner(event);
    UpdateMousePointerStyle(event);
    return handled;
}

bool UIComponentContainer::DispatchMouseEventInner(const MouseEvent& event) {
    if (IsHoverInside(event) || event.action == MouseAction::HOVER_EXIT) {
        return DispatchHoverEvent(event);
    }
    if (event.IsWheel()) {
        return DispatchWheelEvent(event);
    }
    if (event.action == MouseAction::PRESS) {
        EndWheelLock(*this);
    }
    return AnyChildFromTop([&](UIComponent& child) {
               return child.CanHandleMouseEvent(event) && child.DispatchMouseEvent(event);
           }) ||
           UIComponent::DispatchMouseEvent(event);
}

bool UIComponentContainer::DispatchWheelEvent(const MouseEvent& event) {
    const bool sideways = std::fabs(event.scrollX) > std::fabs(event.scrollY);
    const WheelStep step(*this, sideways ? WheelLock::WHEEL_SIDEWAYS : WheelLock::WHEEL,
                         event.position);
    // Only the topmost child scrolls, as under a finger: a dialog covers the page below it.
    UIComponent* const top =
        GetTopVisibleChild(TruncToInt(event.position.x), TruncToInt(event.position.y));
    if ((top != nullptr && top->DispatchMouseEvent(event)) ||
        UIComponent::DispatchMouseEvent(event)) {
        return true;
    }
    const auto* topContainer = QorDynamicCast<UIComponentContainer>(top);
    const bool isLockedInTop =
        topContainer != nullptr && topContainer->HasChild(step.GetLockedComponent());
    return isLockedInTop && step.ScrollLockedComponent(event);
}

std::pair<UIComponent*, int> UIComponentContainer::OnUpdatePointerStyle(const MouseEvent& event) {
    std::pair<UIComponent*, int> result(nullptr, POINTER_STYLE_UNDECIDED);
    const bool isDecided = AnyChildFromTop([&](UIComponent& child) {
        if (child.CanHandleMouseEvent(event)) {
            result = child.OnUpdatePointerStyle(event);
        }
        return result.second != POINTER_STYLE_UNDECIDED;
    });
    return isDecided ? result : UIComponent::OnUpdatePointerStyle(event);
}

void UIComponentContainer::UpdateMousePointerStyle(const MouseEvent& event) {
    const auto [component, style] = OnUpdatePointerStyle(event);
    if (windowSceneManager_ != nullptr) {
        windowSceneManager_->UpdateMousePointerStyle(
            component, style == POINTER_STYLE_UNDECIDED ? POINTER_STYLE_DEFAULT : style);
    }
}

// Hovering. ---------------------------------------------------------------------------------------

bool UIComponentContainer::OnForwardHoverEvent(const MouseEvent& event) {
    const MouseCallback& callback = GetInputState().onForwardHover;
    return !callback || CallIfSet(callback, this, event);
}

bool UIComponentContainer::DispatchHoverEvent(const MouseEvent& event) {
    const bool forwards = OnForwardHoverEvent(event);
    // 1. The children under the pointer.
    Links formerlyHovered(hoveredChildren_.begin(), hoveredChildren_.end());
    bool handled =
        forwards && IsHoverInside(event) && DispatchHoverEventToChildren(event, formerlyHovered);
    // 2. The children that the pointer has left.
    for (const auto& child : formerlyHovered) {
        if (child && std::erase(hoveredChildren_, child.Get()) != 0) {
            // The child may have handled its own exit. That counts for `event` only if it is an
            // exit too.
            handled |= child->DispatchHoverEvent(WithAction(event, MouseAction::HOVER_EXIT)) &&
                       event.action == MouseAction::HOVER_EXIT;
        }
    }
    // 3. The container itself.
    return HandleHoverEventSelf(event, handled);
}

bool UIComponentContainer::DispatchHoverEventToChildren(const MouseEvent& event,
                                                        Links& formerlyHovered) {
    const bool moves = event.action == MouseAction::HOVER_MOVE;
    return AnyChildFromTop([&](UIComponent& child) {
        if (!child.CanHandleMouseEvent(event)) {
            return false;
        }
        if (std::ranges::find(hoveredChildren_, &child) != hoveredChildren_.end()) {
            std::erase(formerlyHovered, &child);
            return moves && child.DispatchHoverEvent(event);
        }
        // The pointer has just reached the child, which gets an ENTER before the move.
        hoveredChildren_.push_back(&child);
        const bool entered = child.DispatchHoverEvent(WithAction(event, MouseAction::HOVER_ENTER));
        return (moves && child.DispatchHoverEvent(event)) || entered;
    });
}

bool UIComponentContainer::HandleHoverEventSelf(const MouseEvent& event, bool handled) {
    const bool hovered = !handled && IsHoverInside(event);
    const bool wasHovered = std::exchange(selfHovered_, hovered);
    if (!hovered) {
        const bool left = wasHovered && UIComponent::DispatchHoverEvent(
                                            WithAction(event, MouseAction::HOVER_EXIT));
        return handled || left;
    }
    const bool entered =
        !wasHovered && event.action == MouseAction::HOVER_MOVE &&
        UIComponent::DispatchHoverEvent(WithAction(event, MouseAction::HOVER_ENTER));
    return UIComponent::DispatchHoverEvent(event) || entered;
}

void UIComponentContainer::ForgetHoveredChild(UIComponent* child) {
    if (std::erase(hoveredChildren_, child) == 0 || child->IsBeingDestroyed()) {
        return;
    }
    if (auto* container = QorDynamicCast<UIComponentContainer>(child)) {
        container->selfHovered_ = false;
        const auto& hovered = container->hoveredChildren_;
        for (const auto& each : Links(hovered.begin(), hovered.end())) {
            if (each) {
                container->ForgetHoveredChild(each.Get());
            }
        }
    }
    child->SetHovered(false);
}

}  // namespace KIVO::QOR
