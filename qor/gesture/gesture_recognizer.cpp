/*
 * Implements what the recognizers share: their links to the owner and the fingers, and the muting
 * of the listener. Join, Leave and Claim look up the remembered pointers that still exist and pass
 * the request on to them. So RememberPointer has to come before Begin or Join, because a request
 * for an unknown finger has no effect. Begin sets the muted state anew for a gesture, while Cancel
 * mutes the listener first and leaves the fingers afterwards.
 */
#include "qor/gesture/gesture_recognizer.h"

#include <algorithm>
#include <array>

#include "base/util.h"
#include "qor/gesture/gesture_pointer.h"

namespace KIVO::QOR {

// The slop is worked out once, so a later change of density does not alter it. vp2px reads owner_,
// which therefore has to be declared before touchSlop_. Without an owner, 8 vp become 8 * 3 = 24
// pixels.
GestureRecognizer::GestureRecognizer(GestureOwner* owner)
    : owner_(owner), touchSlop_(vp2px(TOUCH_SLOP_VP)) {}

float GestureRecognizer::vp2px(float vp) const {
    return Util::vp2px(vp, owner_ ? owner_->GetDensity() : 0);  // 0 stands for a density of 3
}

UIComponent* GestureRecognizer::GetComponent() const {
    return owner_ ? owner_->GetComponent() : nullptr;
}

bool GestureRecognizer::TryInterceptTouchBeforeAccept() {
    return !owner_ || owner_->TryInterceptTouch();
}

const char* GestureRecognizer::GetGestureName() const {
    // Indexed by the value of GestureType, so the names must keep the order of the enum.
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

bool GestureRecognizer::operator<(const GestureRecognizer& other) const {
    const GestureType type = GetTypeOnScreen();
    const GestureType otherType = other.GetTypeOnScreen();
    if (type != otherType) {
        return type > otherType;
    }
    // Drags of the same type keep their order: GesturePointer::ChooseDrag compares priorities.
    return !IsDrag(type) && GetPriority() > other.GetPriority();
}

// Fingers. ----------------------------------------------------------------------------------------

void GestureRecognizer::RememberPointer(const std::shared_ptr<GesturePointer>& pointer) {
    std::erase_if(pointers_, [](const auto& each) { return each.expired(); });
    if (pointers_.empty()) {
        Cancel();  // a gesture has not ended yet if its window was closed with the finger down
    }
    pointers_.push_back(pointer);
}

std::vector<std::shared_ptr<GesturePointer>> GestureRecognizer::GetPointers() const {
    // Callers loop over these strong links, so a listener that runs meanwhile can neither destroy
    // a pointer in use nor upset the loop by changing pointers_.
    std::vector<std::shared_ptr<GesturePointer>> pointers;
    for (const auto& each : pointers_) {
        if (auto pointer = each.lock()) {
            pointers.push_back(std::move(pointer));
        }
    }
    return pointers;
}

std::shared_ptr<GesturePointer> GestureRecognizer::FindPointer(int id) const {
    // An id is used again when its finger is up. The newest pointer is the one that counts.
    const auto pointers = GetPointers();
    // Searches from the back: if the remembered ids are 0, 1, 0, then id 0 yields the third
    // pointer.
    const auto found =
        std::ranges::find(pointers.rbegin(), pointers.rend(), id, &GesturePointer::GetId);
    return found != pointers.rend() ? *found : nullptr;
}

void GestureRecognizer::Begin(int pointerId) {
    // This also lifts the mute that an earlier Cancel left behind. Without an owner the gesture is
    // not muted.
    muted_ = owner_ && !owner_->IsEnabled();
    Join(pointerId);
}

void GestureRecognizer::Join(int pointerId) {
    if (const auto pointer = FindPointer(pointerId)) {
        pointer->Join(*this);
    }
}

void GestureRecognizer::Leave(int pointerId) {
    if (const auto pointer = FindPointer(pointerId)) {
        pointer->Leave(*this);
    }
}

void GestureRecognizer::Claim() {
    for (const auto& pointer : GetPointers()) {
        pointer->Claim(*this);
    }
}

void GestureRecognizer::Mute() {
    // Has to run before the flag is set: CallListener does nothing once muted_ is true, so the
    // cancel would not be reported.
    HandleCancel();
    muted_ = true;
}

void GestureRecognizer::Cancel() {
    Mute();
    for (const auto& pointer : GetPointers()) {
        pointer->Leave(*this);
    }
}

}  // namespace KIVO::QOR
