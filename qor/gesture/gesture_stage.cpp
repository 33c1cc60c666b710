/*
 * Keeps the ordered competitors for one pointer, together with the holders that delay its
 * decision. To tell a member its result, the stage first takes it out of the list and then calls
 * it, so a callback that comes back here no longer finds it.
 */
#include "qor/gesture/gesture_stage.h"

#include <algorithm>

#include "base/logger.h"
#include "qorcoreui/timer/app_config.h"

namespace KIVO::QOR {

void GestureStage::AddStageMember(const Member& member) {
    if (open_ && !HasMember(member.get())) {
        members_.push_back(member);
    }
}

bool GestureStage::HasMember(const GestureStageMember* member) const {
    return std::ranges::find(members_, member, &Member::get) != members_.end();
}

void GestureStage::AddHolder(const GestureStageMember* member) {
    // Keeps a holder from being listed twice, so that a single RemoveHolder is enough to free it.
    RemoveHolder(member);
    holders_.push_back(member);
}

bool GestureStage::RemoveHolder(const GestureStageMember* member) {
    return std::erase(holders_, member) != 0;
}

bool GestureStage::CanAccept(GestureStageMember& member) const {
    // The order matters: the last call takes the touch, so it must not be reached for an outdated
    // stage.
    return !AppConfig::isTouchGestureBound_ || outdated_ || member.TryInterceptTouchBeforeAccept();
}

void GestureStage::AcceptForMatchedStageMember(int pointerId, const Member& member) {
    TakeMember(member.get());
    const bool canConsume = CanAccept(*member);
    LogDebug("Resolve(Accept) %s, AcceptForMatchedStageMember. canConsume=%d",
             member->GetDescription(), canConsume);
    if (canConsume) {
        member->AcceptGesture(pointerId);
    } else {
        member->RejectGesture(pointerId);
    }
    RejectAll(pointerId);
}

void GestureStage::RejectForMatchedStageMember(int pointerId, const GestureStageMember* member) {
    if (const Member taken = TakeMember(member)) {
        taken->RejectGesture(pointerId);
    }
}

void GestureStage::RejectAll(int pointerId) {
    // Starts from the front each time, because a rejected member's callback may remove others and
    // would invalidate an iterator.
    while (!members_.empty()) {
        RejectForMatchedStageMember(pointerId, members_.front().get());
    }
}

GestureStage::Member GestureStage::TakeMember(const GestureStageMember* member) {
    const auto found = std::ranges::find(members_, member, &Member::get);
    if (found == members_.end()) {
        return nullptr;
    }
    Member taken = std::move(*found);
    members_.erase(found);
    return taken;
}

}  // namespace KIVO::QOR
