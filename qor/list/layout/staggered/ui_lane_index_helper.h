#pragma once

#include <cstddef>
#include <vector>

namespace KIVO::QOR {

/// The gaps that an item across all lanes has left in each of them when it was first placed.
struct FullLaneItem {
    /// 0 for a lane of which nothing is known.
    int GetGapForLane(int lane) const;

    int position_ = 0;
    int gapDir_ = 0;  // the side of the item on which the gaps lie: -1 the start, 1 the end
    bool hasUnwantedGapAfter_ = false;
    std::vector<int> gapPerLane_;
};

/// The memory of a staggered grid, by position: the lane of each item that has been laid out, so
/// that it comes back to the same one, and a record for each full-lane item. Negative positions and
/// counts change nothing.
class UILaneIndexHelper {
public:
    // The lanes. ----------------------------------------------------------------------------------

    /// -1 when none is known.
    int GetLane(int position) const;
    void SetLane(int position, int lane);
    /// Makes room for the position, by doubling the table.
    void EnsureSize(int position);
    size_t GetSize() const { return lanes_.size(); }
    /// Forgets all lanes and records.
    void Clear();

    /// Forgets from the position up to and with the next full-lane item after it, behind which the
    /// lanes start level anyway. Returns where the forgotten range ends; -1 beyond the table.
    int InvalidateAfter(int position);
    /// Forgets the lanes from `start` up to, and without, `end`, and keeps the records.
    void InvalidateRange(int start, int end);
    /// Forgets everything from the position on.
    int ForceInvalidateAfter(int position);
    /// What is known moves with the items.
    void OffsetForAddition(int start, int count);
    void OffsetForRemoval(int start, int count);

    // The records. A pointer to one holds until they are next changed. ----------------------------

    /// Replaces one of the same position.
    void AddFullLaneItem(FullLaneItem item);
    FullLaneItem* GetFullLaneItem(int position);
    /// The first from `minPos` up to, and without, `maxPos` that has this gap direction (0 for
    /// any), or, if that is asked for, an unwanted gap.
    const FullLaneItem* GetFirstFullLaneItemInRange(int minPos, int maxPos, int gapDir,
                                                    bool hasUnwantedGapAfter);

private:
    using Records = std::vector<FullLaneItem>;

    bool IsInTable(int position) const;
    Records::iterator FirstRecordFrom(int position);
    /// Drops the record of the position and the next one. Returns the position of that, or -1.
    int InvalidateFullLanesAfter(int position);
    void OffsetFullLanesFrom(Records::iterator first, int by);

    std::vector<int> lanes_;
    Records fullLaneItems_;  // by rising position
};

}  // namespace KIVO::QOR
