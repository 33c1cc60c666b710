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
    if (op.cmd == UIUpdateAc::MOVE) {
        std::swap(op.positionStart, op.itemCount);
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
/// `position` after all of them. HasInPreLayout explains the word.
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

/// Returns the distance from `position`, which is that after the operation, to the next break
/// behind it. At a break, the operation has parted two neighbours, or the items that it covers
/// begin or end.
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
        return distanceToNext({std::min(start, to), to, to + 1, std::max(start, to) + 1});
    }
    if (op.cmd == UIUpdateAc::REMOVE) {
        return distanceToNext({start});
    }
    return distanceToNext({start, start + op.itemCount});
}

/// Returns how many of the `count` items from `position` on have been neighbours all the time.
/// `position` is that after all operations.
int CountTogether(const std::vector<UIUpdateAc>& ops, int position, int count) {
    for (const UIUpdateAc& op : ops | std::views::reverse) {
        count = static_cast<int>(std::min<int64_t>(count, GetDistanceToBreak(position, op)));
        if (op.cmd == UIUpdateAc::ADD && IsInRange(position, op)) {
            break;  // the items were inserted together, and did not exist before
        }
        position = PositionBefore(position, op);
    }
    return count;
}

/// Rewrites an operation for the case that `count` items are removed before it. The operation keeps
/// them together and does not cover them. `positionBefore` and `positionAfter` are the positions of
/// the first of them before and after the operation.
void CloseGap(UIUpdateAc& op, int positionBefore, int positionAfter, int count) {
    if (op.cmd == UIUpdateAc::MOVE) {
        op.positionStart -= positionBefore < op.positionStart ? count : 0;
        op.itemCount -= positionAfter < op.MoveTarget() ? count : 0;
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

bool UIProviderUpdateManager::OnItemRangeChanged(int start, int count, int64_t crabId) {
    if (start < 0 && count > 0) {
        count += std::exchange(start, 0);  // drops the part below 0
    }
    return IsValidRange(start, count) && Enqueue({UIUpdateAc::UPDATE, start, count, crabId});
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
    pendingAcs_.push_back(op);
    existingUpdateTypes_ |= op.cmd;
    const bool beginsBatch = pendingAcs_.size() == 1;
    CallIfSet(callback_.onReported, op);
    return beginsBatch;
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
    return IsCoveredBy(postponedAcs_, ~0u, position);
}

// Processing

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
        CallIfSet(callback_.onForwarded, op, SECOND_PASS);
    }
    existingUpdateTypes_ = 0;
}

void UIProviderUpdateManager::ConsumePendingUpdates() {
    ConsumePostponedUpdates();
    while (HasPendingUpdates()) {
        const UIUpdateAc op = TakePending();
        CallIfSet(callback_.onForwarded, op, SECOND_PASS);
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

// An item that has only closed up behind a removal does not count as visible. If it is removed too,
// the pre-layout must not ask for it: it could not be created any more, and the layout would stop.
bool UIProviderUpdateManager::IsVisible(int position) const {
    return CallIfSet(callback_.findComponentOwner, position) != nullptr ||
           IsCoveredBy(postponedAcs_, ~uint32_t{UIUpdateAc::REMOVE}, position);
}

int UIProviderUpdateManager::GetUniformPartLength(int position, int count) const {
    if (CallIfSet(callback_.findComponentOwner, position) != nullptr) {
        return 1;
    }
    const int next = CallIfSet(callback_.findNextOwnerPosition, position);
    return CountTogether(postponedAcs_, position,
                         next > position ? std::min(count, next - position) : count);
}

// Cuts the range of a removal or an update into runs of items that are visible, and runs of items
// that are not. Postpones the operation for the visible runs, and forwards it for the others.
void UIProviderUpdateManager::ProcessRange(const UIUpdateAc& op) {
    UIUpdateAc run{op.cmd, op.positionStart, 0, op.crabId};
    bool runIsVisible = false;
    const auto finishRun = [&] {
        if (runIsVisible) {
            PostponeAndUpdateComponentOwners(run);
        } else {
            ForwardAndUpdateComponentOwners(run);
        }
    };
    const auto runEnd = [&] { return SaturatingAdd(run.positionStart, run.itemCount); };

    for (int remaining = op.itemCount; remaining > 0;) {
        const bool visible = IsVisible(runEnd());
        const int partLength = GetUniformPartLength(runEnd(), remaining);
        if (run.itemCount > 0 && visible != runIsVisible) {
            finishRun();
            if (op.cmd == UIUpdateAc::UPDATE) {  // after a removal, the next item is at the start
                run.positionStart = runEnd();
            }
            run.itemCount = 0;
        }
        runIsVisible = visible;
        run.itemCount += partLength;
        remaining -= partLength;
    }
    finishRun();
}

void UIProviderUpdateManager::PostponeAndUpdateComponentOwners(const UIUpdateAc& op) {
    postponedAcs_.push_back(op);
    UpdateComponentOwners(op, /*postponed=*/true);
}

// The owners have the positions after the postponed operations, and the layout manager has the
// positions before these operations. So the owners and the layout manager each get the range in
// their own positions. For the layout manager, the range may consist of several parts.
void UIProviderUpdateManager::ForwardAndUpdateComponentOwners(const UIUpdateAc& op) {
    // The distance from one item of the range to the next. After a removal it is 0, because the
    // next item is at the same position then.
    const int positionStep = op.cmd == UIUpdateAc::UPDATE ? 1 : 0;
    UIUpdateAc forManager{op.cmd, 0, 0, op.crabId};
    int ownersStart = op.positionStart;
    const auto forward = [&] {
        CallIfSet(callback_.onForwarded, forManager, FIRST_PASS);
        UpdateComponentOwners({op.cmd, ownersStart, forManager.itemCount, op.crabId},
                              /*postponed=*/false);
    };

    for (int done = 0; done < op.itemCount;) {
        const int start = SaturatingAdd(op.positionStart, positionStep * done);
        const int count = CountTogether(postponedAcs_, start, op.itemCount - done);
        const int position = UpdatePositionWithPostponedUpdateAc(start, count, op.cmd);
        if (done > 0 &&
            position != int64_t{forManager.positionStart} + positionStep * forManager.itemCount) {
            forward();
            ownersStart = SaturatingAdd(ownersStart, positionStep * forManager.itemCount);
            forManager.itemCount = 0;
        }
        if (forManager.itemCount == 0) {
            forManager.positionStart = position;
        }
        forManager.itemCount += count;
        done += count;
    }
    forward();
}

int UIProviderUpdateManager::UpdatePositionWithPostponedUpdateAc(int position, int count,
                                                                 UIUpdateAc::Cmd cmd) {
    for (UIUpdateAc& op : postponedAcs_ | std::views::reverse) {
        const int before = PositionBefore(position, op);
        if (cmd == UIUpdateAc::REMOVE) {
            CloseGap(op, before, position, count);
        }
        position = before;
    }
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
                             op.crabId);
        case UIUpdateAc::MOVE:
            return CallIfSet(callback_.offsetPositionsForMove, op.positionStart, op.MoveTarget());
    }
}

}  // namespace KIVO::QOR
