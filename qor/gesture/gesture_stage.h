#pragma once

#include <memory>
#include <vector>

#include "qor/gesture/gesture_stage_member.h"

namespace KIVO::QOR {

/// The arena of one pointer: those who compete for it, in the order in which they would win. Each
/// member is told once, and has left the arena when it is.
class GestureStage {
public:
    using Member = std::shared_ptr<GestureStageMember>;

    /// Only while it is open, and each one once.
    void AddStageMember(const Member& member);
    /// It takes no more members, and can be decided.
    void Close() { open_ = false; }
    bool IsOpen() const { return open_; }
    const std::vector<Member>& GetMembers() const { return members_; }
    bool HasMember(const GestureStageMember* member) const;

    /// While a member holds it, the pointer's up does not decide it.
    void AddHolder(const GestureStageMember* member);
    /// False when it was none.
    bool RemoveHolder(const GestureStageMember* member);
    const std::vector<const GestureStageMember*>& GetHolders() const { return holders_; }
    bool IsHeld() const { return !holders_.empty(); }

    /// All members have heard of the pointer's up.
    void MarkLifted() { lifted_ = true; }
    bool IsLifted() const { return lifted_; }

    /// Another touch has begun, which this arena's winner must not take over.
    void MarkOutdated() { outdated_ = true; }
    /// Whether the member may win. While gestures are bound to touches, asking this takes the touch
    /// over.
    bool CanAccept(GestureStageMember& member) const;

    /// The member wins if it may; all others lose.
    void AcceptForMatchedStageMember(int pointerId, const Member& member);
    /// Does nothing for one that is no member.
    void RejectForMatchedStageMember(int pointerId, const GestureStageMember* member);
    void RejectAll(int pointerId);

private:
    /// Null for one that is no member.
    Member TakeMember(const GestureStageMember* member);

    bool open_ = true;
    bool lifted_ = false;
    bool outdated_ = false;
    std::vector<const GestureStageMember*> holders_;
    std::vector<Member> members_;
};

}  // namespace KIVO::QOR
