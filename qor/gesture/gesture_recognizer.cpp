#include "qor/gesture/gesture_recognizer.h"

#include <array>
#include <utility>

#include "base/util.h"
#include "qor/gesture/gesture_event_router.h"
#include "qor/gesture/gesture_stage_manager.h"

namespace KIVO::QOR {

GestureRecognizer::GestureRecognizer(GestureOwner* owner)
    : owner_(owner), touchSlop_(vp2px(TOUCH_SLOP_VP)) {}

float GestureRecognizer::vp2px(float vp) const {
    return Util::vp2px(vp, owner_ ? owner_->GetDensity() : 0);
}

UIComponent* GestureRecognizer::GetComponent() const {
    return owner_ ? owner_->GetComponent() : nullptr;
}

bool GestureRecognizer::TryInterceptTouchBeforeAccept() {
    return !owner_ || owner_->TryInterceptTouch();
}

const char* GestureRecognizer::GetGestureName() const {
    static constexpr std::array<const char*, GESTURE_TYPE_COUNT> NAMES = {
        "GestureType::TAP",
        "GestureType::LONG_PRESS",
        "GestureType::HORZ_VERT_DRAG",
        "GestureType::HORIZONTAL_DRAG",
        "GestureType::VERTICAL_DRAG",
        "GestureType::SCALE",
        "GestureType::DOUBLE_TAP",
    };
    return NAMES[static_cast<int>(GetGestureType())];
}

int GestureRecognizer::GetPriority() const {
    return owner_ ? owner_->GetGestureResponsePriority(GetGestureType()) : 0;
}

const char* GestureRecognizer::GetDescription() const {
    if (description_.empty()) {
        description_ =
            std::string(GetGestureName()) + " in " + (owner_ ? owner_->GetDescription() : "[NULL]");
    }
    return description_.c_str();
}

bool GestureRecognizer::IsWaitingFor(const TouchPointerEvent&) const {
    return false;
}

void GestureRecognizer::StartHandlePointer(int pointerId) {
    GestureEventRouter::Instance().AddRoute(pointerId, shared_from_this());
    handledPointers_.insert(pointerId);
    if (!stageEntries_.contains(pointerId)) {
        stageEntries_[pointerId] =
            GestureStageManager::Instance().AddPointerToStage(pointerId, shared_from_this());
    }
}

void GestureRecognizer::StopHandlePointer(int pointerId) {
    if (handledPointers_.erase(pointerId) == 0) {
        return;
    }
    GestureEventRouter::Instance().RemoveRoute(pointerId, this);
    stageEntries_.erase(pointerId);
    if (handledPointers_.empty()) {
        StopHandleFinalPointer(pointerId);
    }
}

void GestureRecognizer::Resolve(GestureIntention intention) {
    for (const auto& [pointerId, entry] : std::exchange(stageEntries_, {})) {
        if (intention == GestureIntention::REJECT || !withdrawn_) {  // by its first win's listener
            entry->Resolve(intention);
        }
    }
}

void GestureRecognizer::Dispose() {
    if (handledPointers_.empty()) {
        return;
    }
    Resolve(GestureIntention::REJECT);
    while (!handledPointers_.empty()) {  // those that it had won
        StopHandlePointer(*handledPointers_.begin());
    }
}

void GestureRecognizer::Withdraw() {
    withdrawn_ = true;
    GestureEventRouter::Instance().RemoveCandidate(this);
    // First the arenas, which know it also where it can no longer ask them: in one that is held
    // beyond the up, and in one that is telling its members.
    GestureStageManager::Instance().RemoveMember(this);
    Dispose();
}

}  // namespace KIVO::QOR
