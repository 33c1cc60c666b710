#pragma once

#include <map>
#include <memory>
#include <set>
#include <vector>

#include "qor/gesture/gesture_stage.h"

namespace KIVO::QOR {

/// A member's place in the arena of one pointer.
class GestureStageEntry {
public:
    GestureStageEntry(int pointerId, std::weak_ptr<GestureStageMember> member)
        : member_(std::move(member)), pointerId_(pointerId) {}

    /// Claims the pointer, or gives it up.
    void Resolve(GestureIntention intention) const;

private:
    std::weak_ptr<GestureStageMember> member_;  // which owns the entry
    int pointerId_;
};

/// Keeps the undecided arena of each pointer. The first member to claim a pointer wins it; when
/// nobody has by its up, the first that remains. One for all scenes; for the UI thread.
class GestureStageManager {
public:
    using Member = GestureStage::Member;

    static GestureStageManager& Instance();

    // ---- A pointer goes down

    /// Whoever holds the arena of an earlier touch loses it, so that a waiting tap comes at once;
    /// except for those in `waiting`, who take this down as theirs.
    void ReleaseAllExcept(const std::vector<const GestureStageMember*>& waiting);
    /// The pointer has no winner yet.
    void Init(int pointerId) { decidedPointers_.erase(pointerId); }
    /// Opens an arena when the pointer has none. Who comes to a closed one can claim the pointer,
    /// but does not become a member.
    std::shared_ptr<GestureStageEntry> AddPointerToStage(int pointerId, const Member& member);
    /// All have joined.
    void Close(int pointerId);

    // ---- Decisions

    /// A claim counts only once the arena is closed. Who gives the pointer up, also lets go of the
    /// arena.
    void Resolve(int pointerId, const Member& member, GestureIntention intention);
    /// The pointer is up: the first member wins, unless the arena is held.
    void Clear(int pointerId);
    /// The pointer will not come up: all members lose, unless the arena is held.
    void Abandon(int pointerId);
    /// The member loses all arenas that it is in.
    void RemoveMember(const GestureStageMember* member);
    /// Who still competes for the pointer, in the order of its arena.
    std::vector<Member> GetMembers(int pointerId) const;
    /// Whether the pointer's arena was decided since its last down.
    bool HasWinner(int pointerId) const { return decidedPointers_.contains(pointerId); }

    /// Keeps the arena undecided beyond the up. False when the caller is no member of one.
    bool Acquire(int pointerId, const GestureStageMember* member);
    /// When the last holder lets go after the up, the first member wins.
    void Release(int pointerId, const GestureStageMember* member);

private:
    using Stage = std::shared_ptr<GestureStage>;

    GestureStageManager() = default;

    /// Null when the pointer has none.
    Stage FindStage(int pointerId) const;
    void Reject(int pointerId, const Stage& stage, const GestureStageMember* member);
    void TryToResolveStage(int pointerId, const Stage& stage);
    void ResolveInFavorOf(int pointerId, const Stage& stage, Member member);

    std::map<int, Stage> stages_;
    std::vector<std::pair<int, Stage>> deciding_;  // taken out, and still telling their members
    std::set<int> decidedPointers_;
};

}  // namespace KIVO::QOR
