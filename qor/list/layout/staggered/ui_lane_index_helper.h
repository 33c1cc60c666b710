#pragma once

#include <cstddef>
#include <vector>

namespace KIVO::QOR {

/// The record of a full-lane item, which spans all lanes. Where it is placed, the lanes may have
/// different lengths, so that there are gaps between the shorter ones and the item. Such gaps are
/// wanted before the item, but not behind it.
struct FullLaneItem {
    /// Returns the gap in pixels, or 0 if there is no record for the lane.
    int GetGapForLane(int lane) const;

    int position_ = 0;
    int gapDir_ = 0;  // the side of the item on which the gaps lie: -1 the start, 1 the end
    /// Set if there are also gaps behind the item, because it was placed again later.
    bool hasUnwantedGapAfter_ = false;
    std::vector<int> gapPerLane_;  // on the side `gapDir_`, in pixels
};

/// Remembers the lanes of a staggered grid's items, so that an item that scrolls back into view
/// gets the lane that it had before. Also keeps a record of each full-lane item.
///
/// Lanes are stored in a table with an entry for each position. Negative positions have no lane.
class UILaneIndexHelper {
public:
    // The lanes. ----------------------------------------------------------------------------------

    /// Returns -1 if no lane is known.
    int GetLane(int position) const;
    void SetLane(int position, int lane);
    /// Enlarges the table so that it has an entry for `position`. Doubles its size each time.
    void EnsureSize(int position);
    size_t GetSize() const { return lanes_.size(); }
    /// Forgets all lanes and records.
    void Clear();

    /// Forgets the lanes and records from `position` up to the next full-lane item after it, and
    /// that item too. Behind that item all lanes have the same length again, so later items keep
    /// their lanes. Returns the end of the forgotten range, or -1 if `position` is not in the
    /// table.
    int InvalidateAfter(int position);
    /// Forgets the lanes from `start` up to, but not including, `end`. Keeps the records.
    void InvalidateRange(int start, int end);
    /// Forgets all lanes and records from `position` on. Returns the size of the table, or -1 if
    /// `position` is not in it.
    int ForceInvalidateAfter(int position);
    // Called when `count` items are added or removed at `start`. Lanes and records move along with
    // the items behind them.
    void OffsetForAddition(int start, int count);
    void OffsetForRemoval(int start, int count);

    // The records of the full-lane items. ---------------------------------------------------------
    //
    // A pointer to a record is valid until the records change.

    /// Replaces a record with the same position.
    void AddFullLaneItem(FullLaneItem item);
    /// Returns null if there is no record for the position.
    FullLaneItem* GetFullLaneItem(int position);
    /// Returns the first record from `minPos` up to, but not including, `maxPos`, or null. With a
    /// side as `gapDir`, the gaps have to lie on that side. With `acceptUnwantedGap`, an unwanted
    /// gap is enough.
    const FullLaneItem* GetFirstFullLaneItemInRange(int minPos, int maxPos, int gapDir = 0,
                                                    bool acceptUnwantedGap = false);

private:
    using Records = std::vector<FullLaneItem>;

    bool IsInTable(int position) const;
    /// Returns the first record whose item lies at `position` or behind it, or the end.
    Records::iterator FirstRecordFrom(int position);
    /// Removes the record of `position`, if there is one, and the next one behind it. Returns the
    /// position of that next one, or -1 if there is none.
    int RemoveNextFullLane(int position);
    void OffsetFullLanesFrom(Records::iterator first, int offset);

    std::vector<int> lanes_;
    Records fullLaneItems_;  // by rising position
};

}  // namespace KIVO::QOR
