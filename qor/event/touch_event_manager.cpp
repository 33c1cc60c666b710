#include "qor/event/touch_event_manager.h"

#include "qor/component/ui_component.h"
#include "qor/event/touch_event_dispatcher.h"
#include "qor/gesture/gesture_pointer.h"

namespace KIVO::QOR {

namespace {

/// Returns the pointers that a cancel ends: bit n stands for the id n. These are all pointers of
/// the touch, even if the event has only one of them.
uint32_t GetCancelledPointers(const TouchEvent& event, const TouchEventDispatcher& dispatcher) {
    uint32_t pointers = dispatcher.GetTrackedPointers();
    for (const TouchPointer& pointer : event.GetPointers()) {
        pointers |= TouchEvent::IsValidPointerId(pointer.id) ? 1u << pointer.id : 0;
    }
    return pointers;
}

}  // namespace

std::vector<TouchPointerEvent> TouchEventManager::SplitTouchEvent(const TouchEvent& event) {
    std::vector<TouchPointerEvent> pointerEvents;
    const auto add = [&](const TouchPointer* pointer) {
        if (pointer != nullptr && TouchEvent::IsValidPointerId(pointer->id)) {
            pointerEvents.push_back(
                {pointer->id, pointer->position, /*localPosition=*/{}, event.action, event.time});
        }
    };
    if (event.action != TouchAction::MOVE) {
        add(event.GetChangedPointer());
        return pointerEvents;
    }
    for (const TouchPointer& pointer : event.GetPointers()) {
        add(&pointer);
    }
    return pointerEvents;
}

void TouchEventManager::CompeteForGesture(const TouchEvent& event,
                                          const TouchEventDispatcher& dispatcher) {
    if (event.action == TouchAction::CANCEL) {
        CancelPointers(event, dispatcher);
    }
    for (const TouchPointerEvent& pointerEvent : SplitTouchEvent(event)) {
        if (IsDown(event.action)) {
            HandleTouchDown(pointerEvent, dispatcher.CollectRecognizers(pointerEvent.pointerId));
            continue;
        }
        const std::shared_ptr<GesturePointer> pointer = FindPointer(pointerEvent.pointerId);
        if (pointer == nullptr || pointer->IsUp()) {
            continue;  // a cancelled finger counts as up
        }
        if (IsUp(event.action)) {
            pointer->Up(pointerEvent);
        } else {
            pointer->Move(pointerEvent);
        }
    }
    DropFinished();
}

void TouchEventManager::CancelPointers(const TouchEvent& cancel,
                                       const TouchEventDispatcher& dispatcher) {
    const uint32_t cancelled = GetCancelledPointers(cancel, dispatcher);
    for (const auto& pointer : GetPointers()) {
        if (!pointer->IsUp() && (cancelled >> pointer->GetId() & 1) != 0) {
            pointer->Cancel();
        }
    }
}

void TouchEventManager::HandleTouchDown(const TouchPointerEvent& down,
                                        const Recognizers& recognizers) {
    const bool isSecondTap = FinishOlderPointers(down, recognizers);
    if (!isSecondTap) {
        const auto pointer = std::make_shared<GesturePointer>(down.pointerId, recognizers);
        pointers_[down.pointerId] = pointer;
        pointer->Down(down);
    }
    // The first clickable component that gets a down clears this flag, so that the down presses no
    // other component. Set it again for the next down.
    UIComponent::allowPressOnTouchDown_ = true;
}

bool TouchEventManager::FinishOlderPointers(const TouchPointerEvent& down,
                                            const Recognizers& recognizers) {
    bool isSecondTap = false;
    for (const auto& pointer : GetPointers()) {
        if (pointer->IsUp()) {
            isSecondTap |= pointer->FinishTap(down, recognizers);
            continue;
        }
        // A finger that is down can neither come down again nor be followed by a first finger. So
        // its up has been lost.
        if (pointer->GetId() == down.pointerId || down.action == TouchAction::FIRST_DOWN) {
            pointer->Cancel();
        }
    }
    DropFinished();
    return isSecondTap;
}

void TouchEventManager::DropFinished() {
    std::erase_if(pointers_, [](const auto& item) { return item.second->IsOver(); });
}

std::shared_ptr<GesturePointer> TouchEventManager::FindPointer(int id) const {
    const auto found = pointers_.find(id);
    return found != pointers_.end() ? found->second : nullptr;
}

std::vector<std::shared_ptr<GesturePointer>> TouchEventManager::GetPointers() const {
    std::vector<std::shared_ptr<GesturePointer>> pointers;
    for (const auto& [id, pointer] : pointers_) {
        pointers.push_back(pointer);
    }
    return pointers;
}

}  // namespace KIVO::QOR
