/*
 * Maps each pointer id to the stage where its members compete, and drives that stage from its
 * first member to its decision. Members are added while the stage is open, Close ends that, and
 * from then on a claim or the pointer's up can pick the winner. Holders put off the decision at
 * the up until they release the stage. A stage leaves stages_ before its members hear the result,
 * and is listed in deciding_ meanwhile. Callbacks may change these containers, so loops that call
 * members run over copies.
 */
#include "qor/gesture/gesture_stage_manager.h"

#include <algorithm>

#include "base/logger.h"

namespace KIVO::QOR {

void GestureStageEntry::Resolve(GestureIntention intention) const {
    // The entry does not keep its member alive. Once the member is destroyed, resolving has no
    // effect.
    if (const auto member = member_.lock()) {
        GestureStageManager::Instance().Resolve(pointerId_, member, intention);
    }
}

GestureStageManager& GestureStageManager::Instance() {
    static GestureStageManager instance;
    return instance;
}

void GestureStageManager::ReleaseAllExcept(const std::vector<const GestureStageMember*>& waiting) {
    const auto isWaiting = [&waiting](const GestureStageMember* holder) {
        return std::ranges::find(waiting, holder) != waiting.end();
    };
    for (const auto& [heldPointerId, stage] : std::map(stages_)) {
        const std::vector<const GestureStageMember*> holders = stage->GetHolders();
        if (!holders.empty() && std::ranges::none_of(holders, isWaiting)) {
            // Has to come before the rejections, since rejecting the last holder of a lifted stage
            // decides it at once. Take a double tap that holds the stage and a tap behind it: the
            // double tap is rejected, Release calls Clear, and the tap wins without taking over
            // the touch that has just begun.
            stage->MarkOutdated();
        }
        for (const GestureStageMember* holder : holders) {
            if (!isWaiting(holder)) {
                Reject(heldPointerId, stage, holder);
            }
        }
    }
}

std::shared_ptr<GestureStageEntry> GestureStageManager::AddPointerToStage(int pointerId,
                                                                          const Member& member) {
    Stage& stage = stages_[pointerId];
    if (stage == nullptr) {
        stage = std::make_shared<GestureStage>();
    }
    stage->AddStageMember(member);
    return std::make_shared<GestureStageEntry>(pointerId, member);
}

void GestureStageManager::Close(int pointerId) {
    if (const Stage stage = FindStage(pointerId)) {
        stage->Close();
        TryToResolveStage(pointerId, stage);
    }
}

void GestureStageManager::Resolve(int pointerId, const Member& member, GestureIntention intention) {
    const Stage stage = FindStage(pointerId);
    if (stage == nullptr) {
        return;
    }
    if (intention == GestureIntention::REJECT) {
        Reject(pointerId, stage, member.get());
        return;
    }
    // An accept that arrives before Close is dropped and not remembered, so the member has to
    // claim again later.
    if (stage->IsOpen()) {
        return;
    }
    // Asked here, before the stage is decided, so that a refusal costs only this member its place.
    // If the check were left to AcceptForMatchedStageMember, the others would be rejected too.
    if (!stage->CanAccept(*member)) {
        LogDebug("Resolve reject instead of accept in %s for touch not preemptable",
                 member->GetDescription());
        Reject(pointerId, stage, member.get());
        return;
    }
    ResolveInFavorOf(pointerId, stage, member);
}

void GestureStageManager::Clear(int pointerId) {
    const Stage stage = FindStage(pointerId);
    if (stage == nullptr) {
        return;
    }
    // Set even if the stage can't be decided yet: Release looks at this mark to find out whether
    // the up has already passed and the decision is due.
    stage->MarkLifted();
    if (!stage->IsOpen() && !stage->IsHeld() && !stage->GetMembers().empty()) {
        ResolveInFavorOf(pointerId, stage, stage->GetMembers().front());
    }
}

void GestureStageManager::Abandon(int pointerId) {
    const Stage stage = FindStage(pointerId);
    if (stage != nullptr && !stage->IsHeld()) {
        ResolveInFavorOf(pointerId, stage, nullptr);
    }
}

void GestureStageManager::RemoveMember(const GestureStageMember* member) {
    // A stage that is being decided is no longer in stages_, so its remaining members have to be
    // looked for here.
    for (const auto& [pointerId, stage] : std::vector(deciding_)) {
        stage->RejectForMatchedStageMember(pointerId, member);
    }
    for (const auto& [pointerId, stage] : std::map(stages_)) {
        Reject(pointerId, stage, member);
    }
}

std::vector<GestureStageManager::Member> GestureStageManager::GetMembers(int pointerId) const {
    const Stage stage = FindStage(pointerId);
    return stage != nullptr ? stage->GetMembers() : std::vector<Member>();
}

bool GestureStageManager::Acquire(int pointerId, const GestureStageMember* member) {
    const Stage stage = FindStage(pointerId);
    if (stage == nullptr || !stage->HasMember(member)) {
        return false;
    }
    stage->AddHolder(member);
    return true;
}

void GestureStageManager::Release(int pointerId, const GestureStageMember* member) {
    const Stage stage = FindStage(pointerId);
    if (stage != nullptr && stage->RemoveHolder(member) && stage->IsLifted()) {
        // Clear checks again for holders. With holders A and B, releasing A decides nothing, and
        // releasing B lets the first member win.
        Clear(pointerId);
    }
}

GestureStageManager::Stage GestureStageManager::FindStage(int pointerId) const {
    const auto found = stages_.find(pointerId);
    return found != stages_.end() ? found->second : nullptr;
}

void GestureStageManager::Reject(int pointerId, const Stage& stage,
                                 const GestureStageMember* member) {
    // The member has to be gone before Release, which may decide the stage in favor of the first
    // member left.
    stage->RejectForMatchedStageMember(pointerId, member);
    Release(pointerId, member);
    TryToResolveStage(pointerId, stage);
}

/// Only an empty arena ends by itself: the last member still waits for its claim, or for the up.
void GestureStageManager::TryToResolveStage(int pointerId, const Stage& stage) {
    // The comparison matters because the calls before may have decided this stage already, and a
    // new one may be stored under the same id.
    if (!stage->IsOpen() && stage->GetMembers().empty() && FindStage(pointerId) == stage) {
        stages_.erase(pointerId);
    }
}

/// Null lets all lose.
void GestureStageManager::ResolveInFavorOf(int pointerId, const Stage& stage, Member member) {
    // Frees the id first, so that a claim made from a callback finds no stage to decide a second
    // time. The caller must own a link to the stage, as this drops the one in the map. `member` is
    // a copy because Clear passes an element of the list that is about to shrink.
    stages_.erase(pointerId);
    deciding_.emplace_back(pointerId, stage);
    if (member != nullptr) {
        decidedPointers_.insert(pointerId);
        stage->AcceptForMatchedStageMember(pointerId, member);
    } else {
        stage->RejectAll(pointerId);
    }
    // Decisions can nest when a callback triggers another one. The inner one has removed its own
    // entry by then, so the last entry is ours.
    deciding_.pop_back();
}

}  // namespace KIVO::QOR
