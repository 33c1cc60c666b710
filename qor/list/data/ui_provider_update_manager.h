#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <vector>

#include "qor/list/data/ui_update_ac.h"

namespace KIVO::QOR {

class UIComponentOwner;

/// Keeps a provider's reports until the list lays out, and translates positions across them.
///
/// A report is *pending* until it is processed. Without a pre-layout, all are consumed in one go.
/// With one, they are sorted first: what touches no item that the pre-layout can show is
/// forwarded to the layout manager at once, and the rest is *postponed*: the owners are renumbered
/// now, but the layout manager is notified only after the pre-layout.
class UIProviderUpdateManager {
public:
    /// When the layout manager is notified of an operation: before the pre-layout, or after it.
    enum Pass : int { FIRST_PASS = 1, SECOND_PASS = 2 };

    /// All that the manager does to its list. One that is empty is skipped. Reports that are made
    /// from one of them join the queue.
    struct Callback {
        /// Not null when an item is laid out at the position.
        std::function<UIComponentOwner*(int position)> findComponentOwner;
        /// Each report, as soon as it has joined the queue.
        std::function<void(const UIUpdateAc& op)> onReported;
        /// The first position behind this one with such an item. Any other result stands for none.
        std::function<int(int position)> findNextOwnerPosition;
        /// A removal that holds for the pre-layout too.
        std::function<void(int start, int count)> removeInvisibleOffsetPositions;
        /// A postponed removal.
        std::function<void(int start, int count)> removeLaidOutOrNewViewPositions;
        std::function<void(int start, int count, int64_t crabId)> markComponentOwnersUpdated;
        /// For the layout manager. In this order, the operations turn the old data into the new.
        std::function<void(const UIUpdateAc& op, Pass pass)> onForwarded;
        std::function<void(int start, int count)> offsetPositionsForAdd;
        std::function<void(int from, int to)> offsetPositionsForMove;
    };

    void RegisterCallback(Callback callback);
    /// Drops all operations, pending and postponed.
    void Reset();

    // Reports. True when this one begins a batch: the caller sees to it that it is processed.
    // Ignored are empty ranges, those whose end does not fit an int, and those at a negative
    // position; of a change, only the part below 0.

    bool OnItemRangeChanged(int start, int count, int64_t crabId);
    bool OnItemRangeInserted(int start, int count);
    bool OnItemRangeRemoved(int start, int count);
    /// Any count but 1 is logged and refused.
    bool OnItemRangeMoved(int from, int to, int count);

    // Queries

    bool HasPendingUpdates() const { return !pendingAcs_.empty(); }
    /// Whether the batch holds one of these UIUpdateAc::Cmd bits.
    bool HasAnyUpdatesForTypes(uint32_t mask) const { return (existingUpdateTypes_ & mask) != 0; }
    /// Despite its name, returns true only while there are both postponed and pending operations.
    bool HasUpdates() const { return !postponedAcs_.empty() && !pendingAcs_.empty(); }
    /// Where the item is after the operation, or the one that follows it when that removes it.
    static int GetPositionAfter(int position, const UIUpdateAc& op);
    /// Where the item is after the pending operations; -1 when they remove it.
    int GetPositionByPendingUpdates(int position) const;
    /// Where the item is after the postponed operations: from a position of the pre-layout to that
    /// of the layout.
    int GetPositionOffsetByPostponed(int position) const;
    /// Despite its name, returns whether a postponed operation names the item that is at `position`
    /// after them all.
    bool HasInPreLayout(int position) const;

    // Processing

    /// Postpones or forwards all pending operations.
    void PreProcess();
    /// Tells the layout manager of the postponed operations.
    void ConsumePostponedUpdates();
    /// Consumes the postponed operations, and then applies and forwards all pending ones.
    void ConsumePendingUpdates();

private:
    bool Enqueue(const UIUpdateAc& op);
    UIUpdateAc TakePending();

    bool IsVisible(int position) const;
    /// Returns how many of `count` items, from `position` on, are sure to be as visible as the
    /// first; 1 if that is laid out.
    int GetUniformPartLength(int position, int count) const;
    void ProcessRange(const UIUpdateAc& op);
    void PostponeAndUpdateComponentOwners(const UIUpdateAc& op);
    void ForwardAndUpdateComponentOwners(const UIUpdateAc& op);
    int UpdatePositionWithPostponedUpdateAc(int position, int count, UIUpdateAc::Cmd cmd);
    void UpdateComponentOwners(const UIUpdateAc& op, bool postponed);

    std::deque<UIUpdateAc> pendingAcs_;
    std::vector<UIUpdateAc> postponedAcs_;
    Callback callback_;
    uint32_t existingUpdateTypes_ = 0;
};

}  // namespace KIVO::QOR
