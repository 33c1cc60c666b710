#include "qor/event/touch_event_manager.h"

#include <algorithm>

#include "qor/component/ui_component.h"
#include "qor/event/touch_event_dispatcher.h"
#include "qor/gesture/gesture_event_router.h"
#include "qor/gesture/gesture_recognizer.h"
#include "qor/gesture/gesture_stage_manager.h"

namespace KIVO::QOR {

namespace {

/// A cancel names one pointer, and ends them all. A bit for each id.
uint32_t GetCancelledPointers(const TouchEvent& event, const TouchEventDispatcher& dispatcher) {
    if (event.action != TouchAction::CANCEL) {
        return 0;
    }
    uint32_t pointers = dispatcher.GetTrackedPointers();
    for (const TouchPointer& pointer : event.GetPointers()) {
        pointers |= TouchEvent::IsValidPointerId(pointer.id) ? 1u << pointer.id : 0;
    }
    return pointers;
}

TouchPointerEvent AsSeenBy(const GestureRecognizer& recognizer, const TouchPointerEvent& event) {
    return GestureEventRouter::Convert2Relative(event, recognizer.GetOwner());
}

}  // namespace

TouchEventManager& TouchEventManager::Instance() {
    static TouchEventManager instance;
    return instance;
}

std::vector<TouchPointerEvent> TouchEventManager::SplitTouchEvent(const TouchEvent& event) {
    std::vector<TouchPointerEvent> pointerEvents;
    const auto add = [&](const TouchPointer* pointer) {
        if (pointer != nullptr && TouchEvent::IsValidPointerId(pointer->id)) {
            pointerEvents.push_back({pointer->id, pointer->position, {}, event.action, event.time});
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
    const uint32_t cancelled = GetCancelledPointers(event, dispatcher);
    for (const TouchPointerEvent& pointerEvent : SplitTouchEvent(event)) {
        if (IsDown(event.action)) {
            HandleTouchDown(pointerEvent, dispatcher.CollectRecognizers(pointerEvent.pointerId));
        } else if (IsUp(event.action)) {
            HandleTouchUp(pointerEvent);
        } else {
            GestureEventRouter::Instance().Route(pointerEvent);
        }
    }
    for (int pointerId = 0; cancelled >> pointerId != 0; pointerId++) {
        if ((cancelled >> pointerId & 1) != 0) {
            AbortPointer(pointerId);
        }
    }
}

void TouchEventManager::HandleTouchDown(const TouchPointerEvent& down, Recognizers recognizers) {
    GestureStageManager& stages = GestureStageManager::Instance();
    SettleOlderTouches(down, recognizers);
    std::ranges::stable_sort(recognizers, [](const auto& a, const auto& b) { return *a < *b; });

    stages.Init(down.pointerId);
    for (const auto& recognizer : recognizers) {
        if (stages.HasWinner(down.pointerId)) {  // a double tap, at its second down
            break;
        }
        if (!recognizer->IsWithdrawn()) {  // by a listener that has heard of this down
            recognizer->AddTouchPointer(AsSeenBy(*recognizer, down));
        }
    }
    UIComponent::allowPressOnTouchDown_ = true;  // used up by the first tap; now for the next down

    std::erase_if(recognizers, [](const auto& recognizer) { return recognizer->IsWithdrawn(); });
    GestureEventRouter::Instance().SelectCandidates(down.pointerId, std::move(recognizers));
    stages.Close(down.pointerId);
}

void TouchEventManager::SettleOlderTouches(const TouchPointerEvent& down,
                                           const Recognizers& recognizers) {
    AbortPointer(down.pointerId);  // in case its last up never came
    std::vector<const GestureStageMember*> waiting;
    for (const auto& recognizer : recognizers) {
        if (recognizer->IsWaitingFor(AsSeenBy(*recognizer, down))) {
            waiting.push_back(recognizer.get());
        }
    }
    GestureStageManager::Instance().ReleaseAllExcept(waiting);
}

void TouchEventManager::HandleTouchUp(const TouchPointerEvent& up) {
    GestureEventRouter::Instance().Route(up);
    GestureStageManager::Instance().Clear(up.pointerId);
    GestureEventRouter::Instance().Clear(up.pointerId);
}

void TouchEventManager::AbortPointer(int pointerId) {
    GestureStageManager::Instance().Abandon(pointerId);
    GestureEventRouter::Instance().Abort(pointerId);
}

}  // namespace KIVO::QOR
