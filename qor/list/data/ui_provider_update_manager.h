#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <vector>

#include "qor/list/data/ui_update_ac.h"

namespace KIVO::QOR {

class UIComponentOwner;

/// Queues the reports of a list's provider until the next layout pass, and converts positions
/// between the data before and after them.
///
/// - *pending* operation: a report that is still in the queue;
/// - *postponed* operation: one that was applied to the owners of the items, but of which the
///   layout manager has not been notified yet;
/// - an operation *covers* the items that it inserts, changes or moves. A removal covers the items
///   that take the positions of the removed ones.
///
/// The course of events:
///
/// 1. The data observer of the list queues each report, with OnItemRangeInserted and the like.
/// 2. A pass without a pre-layout calls ConsumePendingUpdates, which applies all operations to the
///    owners and notifies the layout manager of them.
/// 3. A pass that can have a pre-layout calls PreProcess instead. This forwards the removals and
///    changes of items that the pre-layout can't show: it applies them at once, as in step 2. All
///    other operations are postponed.
/// 4. After the pre-layout, ConsumePendingUpdates notifies the layout manager of the postponed
///    operations, and applies reports that have come meanwhile.
class UIProviderUpdateManager {
public:
    /// The functions that notify the layout manager: PreProcess, and those called Consume.
    enum Notifier : int { PRE_PROCESS = 1, CONSUME = 2 };

    /// The functions of the list that this class calls. Empty functions are skipped. Reports that
    /// are made during such a call are queued.
    struct Callback {
        /// Returns the owner of the item at the position, or null if the item is not laid out.
        std::function<UIComponentOwner*(int position)> findComponentOwner;
        /// Called for each report, as soon as it is in the queue.
        std::function<void(const UIUpdateAc& op)> onReported;
        /// Returns the next higher position whose item is laid out. A result that is not higher
        /// means that there is none.
        std::function<int(int position)> findNextOwnerPosition;
        /// Applies a removal to the owners. The pre-layout does not show the removed items.
        std::function<void(int start, int count)> removeInvisibleOffsetPositions;
        /// Applies a postponed removal to the owners. The pre-layout still shows the removed items.
        std::function<void(int start, int count)> removeLaidOutOrNewViewPositions;
        std::function<void(int start, int count, int64_t payload)> markComponentOwnersUpdated;
        /// Notifies the layout manager. Applied in the order of these calls, the operations turn
        /// the old data into the new.
        std::function<void(const UIUpdateAc& op, Notifier by)> onForwarded;
        std::function<void(int start, int count)> offsetPositionsForAdd;
        std::function<void(int from, int to)> offsetPositionsForMove;
    };

    void RegisterCallback(Callback callback);
    /// Drops all pending and postponed operations.
    void Reset();

    // Reports
    //
    // These functions queue a report. They return true if the queue was empty before: the caller
    // then has to arrange that it is processed. They ignore a report with an empty range, with a
    // negative position, or with a range whose end does not fit an int, and return false.

    /// If the range begins below 0, only the part from 0 on counts.
    bool OnItemRangeChanged(int start, int count, int64_t payload);
    bool OnItemRangeInserted(int start, int count);
    bool OnItemRangeRemoved(int start, int count);
    /// Moves one item. Any other count than 1 is written to the log and ignored.
    bool OnItemRangeMoved(int from, int to, int count);

    // Queries

    bool HasPendingUpdates() const { return !pendingAcs_.empty(); }
    /// Returns whether a report since the last consumption has one of these UIUpdateAc::Cmd bits.
    bool HasAnyUpdatesForTypes(uint32_t mask) const { return (existingUpdateTypes_ & mask) != 0; }
    /// Despite its name, returns true only while there are both postponed and pending operations.
    bool HasUpdates() const { return !postponedAcs_.empty() && !pendingAcs_.empty(); }
    /// Returns the position of the item after the operation. If the operation removes the item,
    /// returns the position of the item that follows the removed ones.
    static int GetPositionAfter(int position, const UIUpdateAc& op);
    /// Returns the position of the item after the pending operations, or -1 if they remove it.
    int GetPositionByPendingUpdates(int position) const;
    /// Converts a position in the pre-layout into the position after the postponed operations.
    /// Returns -1 if they remove the item.
    int GetPositionOffsetByPostponed(int position) const;
    /// Despite its name, returns whether a postponed operation covers an item. `position` is where
    /// the item is after all postponed operations.
    bool HasInPreLayout(int position) const;

    // Processing

    /// Call this before a pre-layout. Forwards or postpones each pending operation.
    void PreProcess();
    /// Notifies the layout manager of the postponed operations.
    void ConsumePostponedUpdates();
    /// Calls ConsumePostponedUpdates. Then applies all pending operations to the owners, and
    /// notifies the layout manager of them.
    void ConsumePendingUpdates();

private:
    /// Returns whether the queue was empty before.
    bool Enqueue(const UIUpdateAc& op);
    /// Takes the first operation out of the queue.
    UIUpdateAc TakePending();

    /// Returns whether a removal or a change of the item has to be postponed, because the
    /// pre-layout can show the item: it is laid out, or a postponed operation has inserted, changed
    /// or moved it.
    bool MustPostpone(int position) const;
    /// Returns how many of the `count` items from `position` on are sure to have the same result of
    /// MustPostpone. ProcessRange calls that function only for the first of them.
    int GetUniformPartLength(int position, int count) const;
    /// Postpones or forwards a removal or a change, for each part of its range.
    void ProcessRange(const UIUpdateAc& op);
    void PostponeAndUpdateComponentOwners(const UIUpdateAc& op);
    void ForwardAndUpdateComponentOwners(const UIUpdateAc& op);
    /// Returns where a range of items began before the postponed operations, which must have kept
    /// the items together. If `cmd` is REMOVE, also rewrites these operations as if the items had
    /// been removed before them.
    int MoveBeforePostponedAcs(int position, int count, UIUpdateAc::Cmd cmd);
    void UpdateComponentOwners(const UIUpdateAc& op, bool postponed);

    std::deque<UIUpdateAc> pendingAcs_;
    std::vector<UIUpdateAc> postponedAcs_;
    Callback callback_;
    uint32_t existingUpdateTypes_ = 0;  // UIUpdateAc::Cmd bits, see HasAnyUpdatesForTypes
};

}  // namespace KIVO::QOR
