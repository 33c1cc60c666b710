#include "qor/list/data/ui_update_reordering.h"

#include <algorithm>
#include <optional>
#include <ranges>
#include <utility>

#include "base/numbers.h"

namespace KIVO::QOR {
namespace {

using Ops = std::deque<UIUpdateAc>;

struct Move {
    int from;
    int to;
};

/// The items in the range of an operation that follows a move, at the positions that they had
/// before the move.
struct RangeBeforeMove {
    RangeBeforeMove(const Move& move, const UIUpdateAc& op) {
        // Take the moved item out of its new place, and put it back into its old one.
        holdsMovedItem = move.to >= op.positionStart && move.to - op.positionStart < op.itemCount;
        const int start = op.positionStart - (move.to < op.positionStart ? 1 : 0);
        const int count = op.itemCount - (holdsMovedItem ? 1 : 0);
        const int countBelow = std::clamp(move.from - start, 0, count);
        below = {op.cmd, start, countBelow, op.payload};
        above = {op.cmd, SaturatingAdd(start, countBelow, 1), count - countBelow, op.payload};
    }

    bool holdsMovedItem;
    // The operation for the other items, below and above the old place of the moved item. The range
    // of each may be empty.
    UIUpdateAc below;
    UIUpdateAc above;
};

void AppendUnlessEmpty(Ops& ops, const UIUpdateAc& op) {
    if (op.itemCount > 0) {
        ops.push_back(op);
    }
}

/// Swaps a move with the insertion that follows it. Appends the rewritten insertion to `ahead`, and
/// returns the rewritten move.
Move SwapMoveAddAc(const Move& move, const UIUpdateAc& add, Ops& ahead) {
    const int start = add.positionStart;
    const int offset = (move.from < start ? 1 : 0) - (move.to < start ? 1 : 0);
    ahead.push_back({UIUpdateAc::ADD, SaturatingAdd(start, offset), add.itemCount});
    const auto shifted = [&](int position) {
        return start <= position ? SaturatingAdd(position, add.itemCount) : position;
    };
    return {shifted(move.from), shifted(move.to)};
}

/// Swaps a move with the removal that follows it. Appends the rewritten removal to `ahead`, in one
/// or two parts. Returns the rewritten move, or null if it is no longer needed.
std::optional<Move> SwapMoveRemoveAc(const Move& move, const UIUpdateAc& remove, Ops& ahead) {
    const RangeBeforeMove range(move, remove);
    if (range.holdsMovedItem) {
        // Once the moved item is removed, the others are where the removal expects them.
        ahead.push_back({UIUpdateAc::REMOVE, move.from, 1});
        AppendUnlessEmpty(ahead, {UIUpdateAc::REMOVE, remove.positionStart, remove.itemCount - 1});
        return std::nullopt;
    }
    AppendUnlessEmpty(ahead, range.above);  // first, so that it does not shift the lower range
    AppendUnlessEmpty(ahead, range.below);
    const Move result{move.from - range.below.itemCount,
                      move.to < remove.positionStart ? move.to : move.to - remove.itemCount};
    return result.from != result.to ? std::optional(result) : std::nullopt;
}

/// Swaps a move with the change that follows it. Appends the rewritten change to `ahead`, in up to
/// three parts. Returns the move, which stays as it is.
Move SwapMoveUpdateAc(const Move& move, const UIUpdateAc& update, Ops& ahead) {
    const RangeBeforeMove range(move, update);
    // Changes shift no items, so any order would be right. Callers may rely on this one: the items
    // above the old place of the moved item, that item, and the items below. If there are none
    // below, the moved item comes first.
    const bool liesAbove = range.below.itemCount == 0;
    if (!liesAbove) {
        AppendUnlessEmpty(ahead, range.above);
    }
    if (range.holdsMovedItem) {
        ahead.push_back({UIUpdateAc::UPDATE, move.from, 1, update.payload});
    }
    AppendUnlessEmpty(ahead, liesAbove ? range.above : range.below);
    return move;
}

/// Swaps a move with each of `others`, which follow it and contain no move. Returns the rewritten
/// move, or null if it is no longer needed.
std::optional<Move> PutBehind(std::optional<Move> move, Ops& others) {
    for (const UIUpdateAc& op : std::exchange(others, {})) {
        if (!move) {
            others.push_back(op);
        } else if (op.cmd == UIUpdateAc::ADD) {
            move = SwapMoveAddAc(*move, op, others);
        } else if (op.cmd == UIUpdateAc::REMOVE) {
            move = SwapMoveRemoveAc(*move, op, others);
        } else {
            move = SwapMoveUpdateAc(*move, op, others);
        }
    }
    return move;
}

}  // namespace

void ReorderAcs(Ops& ops) {
    // Go from the last operation to the first, and put each move behind the others that follow it.
    Ops others;
    Ops moves;
    for (const UIUpdateAc& op : ops | std::views::reverse) {
        if (op.cmd != UIUpdateAc::MOVE) {
            others.push_front(op);
        } else if (const auto move = PutBehind(Move{op.positionStart, op.MoveTarget()}, others)) {
            moves.push_front({UIUpdateAc::MOVE, move->from, move->to});
        }
    }
    ops = std::move(others);
    ops.insert(ops.end(), moves.begin(), moves.end());
}

}  // namespace KIVO::QOR
