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
/// before the move. For example, after the move of item 1 to position 3, the range from 0 to 2
/// holds the items that were at 0, 2 and 3.
struct RangeBeforeMove {
    RangeBeforeMove(const Move& move, const UIUpdateAc& op) {
        // Take the moved item out of its new place, and put it back into its old one.
        holdsMovedItem = move.to >= op.positionStart && move.to - op.positionStart < op.itemCount;
        const int start = op.positionStart - (move.to < op.positionStart ? 1 : 0);
        const int count = op.itemCount - (holdsMovedItem ? 1 : 0);
        const int lowerCount = std::clamp(move.from - start, 0, count);
        lower = {op.cmd, start, lowerCount, op.payload};
        higher = {op.cmd, SaturatingAdd(start, lowerCount, 1), count - lowerCount, op.payload};
    }

    bool holdsMovedItem;
    // The operation for the items at lower and at higher positions than the old one of the moved
    // item. The range of each may be empty.
    UIUpdateAc lower;
    UIUpdateAc higher;
};

void AppendUnlessEmpty(Ops& ops, const UIUpdateAc& op) {
    if (op.itemCount > 0) {
        ops.push_back(op);
    }
}

/// Swaps a move with the insertion that follows it. Appends the rewritten insertion to `ahead`, and
/// returns the rewritten move.
Move SwapMoveAddAc(const Move& move, const UIUpdateAc& add, Ops& ahead) {
    const int startAfterMove = add.positionStart;
    const int startBeforeMove = SaturatingAdd(
        startAfterMove, (move.from < startAfterMove ? 1 : 0) - (move.to < startAfterMove ? 1 : 0));
    ahead.push_back({UIUpdateAc::ADD, startBeforeMove, add.itemCount});
    const auto shifted = [&](int position, int start) {
        return start <= position ? SaturatingAdd(position, add.itemCount) : position;
    };
    return {shifted(move.from, startBeforeMove), shifted(move.to, startAfterMove)};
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
    AppendUnlessEmpty(ahead, range.higher);  // first, so that it does not shift the lower range
    AppendUnlessEmpty(ahead, range.lower);
    const Move result{move.from - range.lower.itemCount,
                      move.to < remove.positionStart ? move.to : move.to - remove.itemCount};
    return result.from != result.to ? std::optional(result) : std::nullopt;
}

/// Swaps a move with the change that follows it. Appends the rewritten change to `ahead`, in up to
/// three parts. Returns the move, which stays as it is.
Move SwapMoveUpdateAc(const Move& move, const UIUpdateAc& update, Ops& ahead) {
    const RangeBeforeMove range(move, update);
    // Changes shift no items, so any order would be right. Callers may rely on this one.
    const bool hasLower = range.lower.itemCount > 0;
    if (hasLower) {
        AppendUnlessEmpty(ahead, range.higher);
    }
    if (range.holdsMovedItem) {
        ahead.push_back({UIUpdateAc::UPDATE, move.from, 1, update.payload});
    }
    AppendUnlessEmpty(ahead, hasLower ? range.lower : range.higher);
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
