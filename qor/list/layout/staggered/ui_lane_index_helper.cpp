/*
 * Stores lanes in a table indexed by position, and full-lane items in a separate list of records
 * sorted by position. Lookups outside the table answer NO_LANE, while SetLane first grows the
 * table to fit. Invalidation overwrites entries and leaves the table's size as it is; only
 * additions and removals shift entries, and they shift the records behind them too. Searches for
 * records go through the binary search in FirstRecordFrom, so each change has to keep the records
 * sorted.
 */
#include "qor/list/layout/staggered/ui_lane_index_helper.h"

#include <algorithm>
#include <utility>

#include "base/numbers.h"
#include "qor/list/layout/staggered/ui_list_staggered_grid_layout_config.h"

namespace KIVO::QOR {
namespace {

constexpr int NO_LANE = UIListStaggeredGridLayoutConfig::INVALID_LANE_ID;
/// A new table has entries at least up to this position.
constexpr int LEAST_LAST_POSITION = 10;

}  // namespace

int FullLaneItem::GetGapForLane(int lane) const {
    return lane >= 0 && lane < std::ssize(gapPerLane_) ? gapPerLane_[lane] : 0;
}

// The lanes. --------------------------------------------------------------------------------------

bool UILaneIndexHelper::IsInTable(int position) const {
    return position >= 0 && position < std::ssize(lanes_);
}

int UILaneIndexHelper::GetLane(int position) const {
    return IsInTable(position) ? lanes_[position] : NO_LANE;
}

void UILaneIndexHelper::SetLane(int position, int lane) {
    if (position >= 0) {
        EnsureSize(position);
        lanes_[position] = lane;
    }
}

// An empty table gets at least 11 entries. A table of 11 entries that needs position 25 grows to
// 22 and then to 44. The size has 64 bits, so the doubling cannot overflow for a large position.
void UILaneIndexHelper::EnsureSize(int position) {
    int64_t size =
        lanes_.empty() ? std::max<int64_t>(position, LEAST_LAST_POSITION) + 1 : std::ssize(lanes_);
    while (size <= position) {
        size *= 2;
    }
    lanes_.resize(size, NO_LANE);
}

void UILaneIndexHelper::Clear() {
    std::ranges::fill(lanes_, NO_LANE);
    fullLaneItems_.clear();
}

// With records at 4 and 9, a call for position 4 removes both records, clears the entries 4 to 9
// and returns 10.
int UILaneIndexHelper::InvalidateAfter(int position) {
    if (!IsInTable(position)) {
        return -1;
    }
    // Only up to the next full-lane item: behind that item, all lanes begin at the same line.
    const int nextFullLane = RemoveNextFullLane(position);
    // Without a next full-lane item the position is -1, and a record can also lie behind the
    // table. Both fail the check, so everything up to the end of the table is cleared.
    const int64_t end = IsInTable(nextFullLane) ? int64_t{nextFullLane} + 1 : std::ssize(lanes_);
    std::fill(lanes_.begin() + position, lanes_.begin() + end, NO_LANE);
    return SaturatedInt(end);
}

void UILaneIndexHelper::InvalidateRange(int start, int end) {
    const auto at = [this](int position) {
        return lanes_.begin() + std::clamp<int64_t>(position, 0, std::ssize(lanes_));
    };
    // The end is raised to at least `start`, so a reversed range is empty instead of giving
    // std::fill iterators in the wrong order.
    std::fill(at(start), at(std::max(start, end)), NO_LANE);
}

int UILaneIndexHelper::ForceInvalidateAfter(int position) {
    // A negative position leaves the records alone. A position behind the table still drops its
    // records, although the result is then -1.
    if (position >= 0) {
        fullLaneItems_.erase(FirstRecordFrom(position), fullLaneItems_.end());
    }
    return InvalidateAfter(position);  // no record is left at which this would stop
}

void UILaneIndexHelper::OffsetForAddition(int start, int count) {
    if (!IsInTable(start) || count <= 0) {
        return;
    }
    // The new items get entries without a lane. Adding two items at 1 turns the lanes 0, 1, 0 into
    // 0, none, none, 1, 0. A record at `start` itself also moves, since its item is pushed back.
    lanes_.insert(lanes_.begin() + start, count, NO_LANE);
    OffsetFullLanesFrom(FirstRecordFrom(start), count);
}

void UILaneIndexHelper::OffsetForRemoval(int start, int count) {
    if (!IsInTable(start) || count <= 0) {
        return;
    }
    const auto first = lanes_.begin() + start;
    lanes_.erase(first, first + std::min<ptrdiff_t>(count, lanes_.end() - first));
    // Removing 3 items at 5 erases the records at 5 to 7 and moves a record at 8 to 5. The
    // saturating sum keeps a huge count from wrapping to a negative end.
    const auto removedEnd = FirstRecordFrom(SaturatingAdd(start, count));
    const auto firstBehind = fullLaneItems_.erase(FirstRecordFrom(start), removedEnd);
    OffsetFullLanesFrom(firstBehind, -count);
}

// The records of the full-lane items. -------------------------------------------------------------

UILaneIndexHelper::Records::iterator UILaneIndexHelper::FirstRecordFrom(int position) {
    return std::ranges::lower_bound(fullLaneItems_, position, {}, &FullLaneItem::position_);
}

void UILaneIndexHelper::AddFullLaneItem(FullLaneItem item) {
    const auto place = FirstRecordFrom(item.position_);
    // Replacing in place keeps at most one record per position, which GetFullLaneItem relies on
    // when it looks only at the first match.
    if (place != fullLaneItems_.end() && place->position_ == item.position_) {
        *place = std::move(item);
    } else {
        fullLaneItems_.insert(place, std::move(item));
    }
}

FullLaneItem* UILaneIndexHelper::GetFullLaneItem(int position) {
    const auto item = FirstRecordFrom(position);
    return item != fullLaneItems_.end() && item->position_ == position ? &*item : nullptr;
}

const FullLaneItem* UILaneIndexHelper::GetFirstFullLaneItemInRange(int minPos, int maxPos,
                                                                   int gapDir,
                                                                   bool acceptUnwantedGap) {
    for (auto item = FirstRecordFrom(minPos);
         item != fullLaneItems_.end() && item->position_ < maxPos; ++item) {
        // `acceptUnwantedGap` matters only with a nonzero `gapDir`, because 0 already accepts the
        // first record in the range.
        if (gapDir == 0 || item->gapDir_ == gapDir ||
            (acceptUnwantedGap && item->hasUnwantedGapAfter_)) {
            return &*item;
        }
    }
    return nullptr;
}

int UILaneIndexHelper::RemoveNextFullLane(int position) {
    // Removes the record of `position`, if there is one, and the next record behind it.
    auto next = FirstRecordFrom(position);
    if (next != fullLaneItems_.end() && next->position_ == position) {
        next = fullLaneItems_.erase(next);
    }
    if (next == fullLaneItems_.end()) {
        return -1;
    }
    // The position is copied first, because erasing the record invalidates the iterator.
    const int found = next->position_;
    fullLaneItems_.erase(next);
    return found;
}

// Runs to the end of the list, since moving the whole tail by one offset keeps it in order.
void UILaneIndexHelper::OffsetFullLanesFrom(Records::iterator first, int offset) {
    for (; first != fullLaneItems_.end(); ++first) {
        first->position_ = SaturatingAdd(first->position_, offset);
    }
}

}  // namespace KIVO::QOR
