#include "qor/list/data/ui_provider_update_manager.h"

#include <algorithm>
#include <initializer_list>
#include <limits>
#include <ranges>
#include <utility>

#include "base/call_if_set.h"
#include "base/logger.h"
#include "base/numbers.h"
#include "qor/list/data/ui_update_reordering.h"

namespace KIVO::QOR {
namespace {

constexpr int REMOVED = -1;
constexpr uint32_t ANY_CMD = ~0u;  // a mask with all UIUpdateAc::Cmd bits

bool IsValidRange(int start, int count) {
    return start >= 0 && count > 0 && count <= std::numeric_limits<int>::max() - start;
}

bool IsInRange(int position, const UIUpdateAc& op) {
    return position >= op.positionStart && int64_t{position} - op.positionStart < op.itemCount;
}

/// Returns the position after the operation of an item that the operation does not remove.
int PositionAfter(int position, const UIUpdateAc& op) {
    if (op.cmd == UIUpdateAc::MOVE) {
        if (position == op.positionStart) {
            return op.MoveTarget();
        }
        const int withoutMoved = position - (op.positionStart < position ? 1 : 0);
        return SaturatingAdd(withoutMoved, op.MoveTarget() <= withoutMoved ? 1 : 0);
    }
    if (op.cmd == UIUpdateAc::UPDATE || position < op.positionStart) {
        return position;
    }
    return SaturatingAdd(position, op.cmd == UIUpdateAc::ADD ? op.itemCount : -op.itemCount);
}

/// Returns the position before the operation of an item that the operation has not inserted.
int PositionBefore(int position, UIUpdateAc op) {
    // Reverse the operation.
    if (op.cmd == UIUpdateAc::MOVE) {
        std::swap(op.positionStart, op.itemCount);  // itemCount has the target of a MOVE
    } else if (op.cmd != UIUpdateAc::UPDATE) {
        op.cmd = op.cmd == UIUpdateAc::ADD ? UIUpdateAc::REMOVE : UIUpdateAc::ADD;
    }
    return PositionAfter(position, op);
}

template <typename Ops>
int PositionAfterAll(int position, const Ops& ops) {
    for (const UIUpdateAc& op : ops) {
        if (op.cmd == UIUpdateAc::REMOVE && IsInRange(position, op)) {
            return REMOVED;
        }
        position = PositionAfter(position, op);
    }
    return position;
}

/// Returns whether an operation with one of these commands has covered the item that is at
/// `position` after all operations.
bool IsCoveredBy(const std::vector<UIUpdateAc>& ops, uint32_t cmds, int position) {
    for (const UIUpdateAc& op : ops | std::views::reverse) {
        if ((op.cmd & cmds) != 0 &&
            (op.cmd == UIUpdateAc::MOVE ? position == op.MoveTarget() : IsInRange(position, op))) {
            return true;
        }
        position = PositionBefore(position, op);
    }
    return false;
}

/// Returns the distance from `position`, a position after the operation, to the next break behind
/// it. A break lies between two items that were not neighbours before the operation, or of which it
/// has changed only one. When a b c d becomes c a b d, the breaks lie before a and before d.
int64_t GetDistanceToBreak(int position, const UIUpdateAc& op) {
    const auto distanceToNext = [position](std::initializer_list<int64_t> breaks) {
        int64_t distance = std::numeric_limits<int64_t>::max();
        for (const int64_t next : breaks) {
            distance = next > position ? std::min(distance, next - position) : distance;
        }
        return distance;
    };
    const int64_t start = op.positionStart;
    if (op.cmd == UIUpdateAc::MOVE) {
        const int64_t to = op.MoveTarget();
        // Where the moved item was, its old neighbours have closed up.
        const int64_t closedGap = start < to ? start : start + 1;
        return distanceToNext({closedGap, to, to + 1});
    }
    if (op.cmd == UIUpdateAc::REMOVE) {
        return distanceToNext({start});
    }
    return distanceToNext({start, start + op.itemCount});
}

/// Returns how many of the `count` items from `position` on have no break of any operation between
/// them. `position` is that after all operations.
int CountUnbroken(const std::vector<UIUpdateAc>& ops, int position, int count) {
    for (const UIUpdateAc& op : ops | std::views::reverse) {
        count = static_cast<int>(std::min<int64_t>(count, GetDistanceToBreak(position, op)));
        if (op.cmd == UIUpdateAc::ADD && IsInRange(position, op)) {
            break;  // the items were inserted together, and did not exist before
        }
        position = PositionBefore(position, op);
    }
    return count;
}

/// Rewrites an operation as if `count` items had been removed before it. The operation must not
/// have a break between these items, nor insert, change or move them. `positionBefore` and
/// `positionAfter` are the positions of the first of them before and after the operation.
void RemoveItemsBefore(UIUpdateAc& op, int positionBefore, int positionAfter, int count) {
    if (op.cmd == UIUpdateAc::MOVE) {
        op.positionStart -= positionBefore < op.positionStart ? count : 0;
        op.itemCount -= positionAfter < op.MoveTarget() ? count : 0;  // the target
    } else if (positionAfter < op.positionStart) {
        op.positionStart -= count;
    }
}

}  // namespace

void UIProviderUpdateManager::RegisterCallback(Callback callback) {
    callback_ = std::move(callback);
}

void UIProviderUpdateManager::Reset() {
    pendingAcs_.clear();
    postponedAcs_.clear();
    existingUpdateTypes_ = 0;
}

// Reports

bool UIProviderUpdateManager::OnItemRangeChanged(int start, int count, int64_t payload) {
    if (start < 0 && count > 0) {
        count += std::exchange(start, 0);  // drops the part below 0
    }
    return IsValidRange(start, count) && Enqueue({UIUpdateAc::UPDATE, start, count, payload});
}

bool UIProviderUpdateManager::OnItemRangeInserted(int start, int count) {
    return IsValidRange(start, count) && Enqueue({UIUpdateAc::ADD, start, count});
}

bool UIProviderUpdateManager::OnItemRangeRemoved(int start, int count) {
    return IsValidRange(start, count) && Enqueue({UIUpdateAc::REMOVE, start, count});
}

bool UIProviderUpdateManager::OnItemRangeMoved(int from, int to, int count) {
    if (from == to) {
        return false;
    }
    if (count != 1) {
        LogInfo("Moving more than 1 item is not supported yet");
        return false;
    }
    return IsValidRange(from, 1) && IsValidRange(to, 1) && Enqueue({UIUpdateAc::MOVE, from, to});
}

bool UIProviderUpdateManager::Enqueue(const UIUpdateAc& op) {
    const bool wasEmpty = pendingAcs_.empty();
    pendingAcs_.push_back(op);
    existingUpdateTypes_ |= op.cmd;
    CallIfSet(callback_.onReported, op);
    return wasEmpty;
}

// Queries

int UIProviderUpdateManager::GetPositionAfter(int position, const UIUpdateAc& op) {
    const bool removed = op.cmd == UIUpdateAc::REMOVE && IsInRange(position, op);
    return removed ? op.positionStart : PositionAfter(position, op);
}

int UIProviderUpdateManager::GetPositionByPendingUpdates(int position) const {
    return PositionAfterAll(position, pendingAcs_);
}

int UIProviderUpdateManager::GetPositionOffsetByPostponed(int position) const {
    return PositionAfterAll(position, postponedAcs_);
}

bool UIProviderUpdateManager::HasInPreLayout(int position) const {
    return IsCoveredBy(postponedAcs_, ANY_CMD, position);
}

// Processing
//
// A pass takes the pending operations out of the queue, applies them to the owners, and forwards
// them to the layout manager. If it has a pre-layout, it postpones some until after that.

void UIProviderUpdateManager::PreProcess() {
    ReorderAcs(pendingAcs_);
    while (HasPendingUpdates()) {
        const UIUpdateAc op = TakePending();
        if (op.cmd == UIUpdateAc::ADD || op.cmd == UIUpdateAc::MOVE) {
            PostponeAndUpdateComponentOwners(op);
        } else {
            ProcessRange(op);
        }
    }
}

void UIProviderUpdateManager::ConsumePostponedUpdates() {
    for (const UIUpdateAc& op : std::exchange(postponedAcs_, {})) {
        CallIfSet(callback_.onForwarded, op, CONSUME);
    }
    existingUpdateTypes_ = 0;
}

void UIProviderUpdateManager::ConsumePendingUpdates() {
    ConsumePostponedUpdates();
    while (HasPendingUpdates()) {
        const UIUpdateAc op = TakePending();
        CallIfSet(callback_.onForwarded, op, CONSUME);
        UpdateComponentOwners(op, /*postponed=*/false);
    }
    existingUpdateTypes_ = 0;
}

// An operation leaves the queue before it is applied. Applying it may call the application, which
// may ask for a position. The owners already have their new positions then, and the operation must
// not change them a second time as a pending one.
UIUpdateAc UIProviderUpdateManager::TakePending() {
    const UIUpdateAc op = pendingAcs_.front();
    pendingAcs_.pop_front();
    return op;
}

// The pre-layout can show items that have a component, and those that a postponed operation has
// inserted, changed or moved. It can't show items that have only closed up behind a removal. If
// their own removal were postponed too, the pre-layout would ask the provider for items that it no
// longer has.
bool UIProviderUpdateManager::MustPostpone(int position) const {
    return CallIfSet(callback_.findComponentOwner, position) != nullptr ||
           IsCoveredBy(postponedAcs_, ANY_CMD & ~uint32_t{UIUpdateAc::REMOVE}, position);
}

int UIProviderUpdateManager::GetUniformPartLength(int position, int count) const {
    if (CallIfSet(callback_.findComponentOwner, position) != nullptr) {
        return 1;
    }
    const int nextLaidOut = CallIfSet(callback_.findNextOwnerPosition, position);
    return CountUnbroken(postponedAcs_, position,
                         nextLaidOut > position ? std::min(count, nextLaidOut - position) : count);
}

// For example, three items have changed, of which only the second is laid out. If no operation is
// postponed yet, the range has three parts: the first and the last are forwarded, and the middle
// one is postponed.
void UIProviderUpdateManager::ProcessRange(const UIUpdateAc& op) {
    // The part of the range that is processed next. It grows while MustPostpone stays the same.
    UIUpdateAc part{op.cmd, op.positionStart, 0, op.payload};
    bool postponePart = false;
    const auto partEnd = [&] { return SaturatingAdd(part.positionStart, part.itemCount); };
    const auto processPart = [&] {
        if (postponePart) {
            PostponeAndUpdateComponentOwners(part);
        } else {
            ForwardAndUpdateComponentOwners(part);
        }
        if (op.cmd == UIUpdateAc::UPDATE) {  // after a removal, the next item is at the start
            part.positionStart = partEnd();
        }
        part.itemCount = 0;
    };

    for (int remaining = op.itemCount; remaining > 0;) {
        // Ask before the part is processed: processing it can drop a postponed move, and so change
        // the answer.
        const bool postpone = MustPostpone(partEnd());
        const int count = GetUniformPartLength(partEnd(), remaining);
        if (part.itemCount > 0 && postpone != postponePart) {
            processPart();
        }
        postponePart = postpone;
        part.itemCount += count;
        remaining -= count;
    }
    processPart();
}

void UIProviderUpdateManager::PostponeAndUpdateComponentOwners(const UIUpdateAc& op) {
    postponedAcs_.push_back(op);
    UpdateComponentOwners(op, /*postponed=*/true);
}

// The positions of `op` are those after the postponed operations. The owners have these positions
// too, but the layout manager still has those before the postponed operations. There the range may
// consist of several parts, which are forwarded one by one.
void UIProviderUpdateManager::ForwardAndUpdateComponentOwners(const UIUpdateAc& op) {
    // The distance from one item of the range to the next. After a removal it is 0, because the
    // next item is at the same position then.
    const int positionStep = op.cmd == UIUpdateAc::UPDATE ? 1 : 0;
    UIUpdateAc part{op.cmd, 0, 0, op.payload};  // in the positions of the layout manager
    int ownersStart = op.positionStart;         // where the part begins for the owners
    const auto forwardPart = [&] {
        CallIfSet(callback_.onForwarded, part, PRE_PROCESS);
        UpdateComponentOwners({op.cmd, ownersStart, part.itemCount, op.payload},
                              /*postponed=*/false);
        ownersStart = SaturatingAdd(ownersStart, positionStep * part.itemCount);
        part.itemCount = 0;
    };

    for (int done = 0; done < op.itemCount;) {
        const int start = SaturatingAdd(op.positionStart, positionStep * done);
        const int count = CountUnbroken(postponedAcs_, start, op.itemCount - done);
        const int position = MoveBeforePostponedAcs(start, count, op.cmd);
        const int64_t partEnd = int64_t{part.positionStart} + positionStep * part.itemCount;
        if (part.itemCount > 0 && position != partEnd) {
            forwardPart();
        }
        if (part.itemCount == 0) {
            part.positionStart = position;
        }
        part.itemCount += count;
        done += count;
    }
    forwardPart();
}

int UIProviderUpdateManager::MoveBeforePostponedAcs(int position, int count, UIUpdateAc::Cmd cmd) {
    for (UIUpdateAc& op : postponedAcs_ | std::views::reverse) {
        const int before = PositionBefore(position, op);
        if (cmd == UIUpdateAc::REMOVE) {
            RemoveItemsBefore(op, before, position, count);
        }
        position = before;
    }
    // If all items between the start and the target of a move are removed, it moves nothing.
    std::erase_if(postponedAcs_, [](const UIUpdateAc& op) {
        return op.cmd == UIUpdateAc::MOVE && op.positionStart == op.MoveTarget();
    });
    return position;
}

void UIProviderUpdateManager::UpdateComponentOwners(const UIUpdateAc& op, bool postponed) {
    switch (op.cmd) {
        case UIUpdateAc::ADD:
            return CallIfSet(callback_.offsetPositionsForAdd, op.positionStart, op.itemCount);
        case UIUpdateAc::REMOVE:
            return CallIfSet(postponed ? callback_.removeLaidOutOrNewViewPositions
                                       : callback_.removeInvisibleOffsetPositions,
                             op.positionStart, op.itemCount);
        case UIUpdateAc::UPDATE:
            return CallIfSet(callback_.markComponentOwnersUpdated, op.positionStart, op.itemCount,
                             op.payload);
        case UIUpdateAc::MOVE:
            return CallIfSet(callback_.offsetPositionsForMove, op.positionStart, op.MoveTarget());
    }
}

}  // namespace KIVO::QOR
