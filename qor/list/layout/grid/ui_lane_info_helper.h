#pragma once

#include <map>

#include "base/shared_data_pointer.h"

namespace KIVO::QOR {

/// Tells a grid how many lanes each item spans, and from that where it stands. Items are packed in
/// their order into groups, the lines of the grid: one that does not fit opens the next group.
///
/// The application owns it, and may end it at any time. An answer walks over all earlier items.
/// With its cache on, no item is passed twice: the next walk goes over a single group. The caches
/// know only positions: grids that share a helper with caches need the same lane count.
class UILaneInfoHelper {
public:
    using HandleType = UILaneInfoHelper;

    virtual ~UILaneInfoHelper() = default;

    const SelfReference<UILaneInfoHelper>& GetSelfReference() const { return self_; }

    /// From 1 to the lane count. Less counts as 1; a grid shows nothing beyond an item with more.
    virtual int GetLaneSize(int position) = 0;
    /// The item's first lane. An override may know it without the walk.
    virtual int GetLaneIndex(int position, int laneCount);
    int GetLaneGroupIndex(int position, int laneCount);

    // Lane and group index, remembered if their cache is on.
    int GetCachedLaneIndex(int position, int laneCount);
    int GetCachedLaneGroupIndex(int position, int laneCount);

    // The caches. They are off at first, and empty while they are off. ----------------------------

    void SetLaneIndexCacheEnabled(bool enabled);
    bool IsLaneIndexCacheEnabled() const { return laneIndexCacheEnabled_; }
    /// It saves the walk only together with the other, or with an override of GetLaneIndex.
    void SetLaneGroupIndexCacheEnabled(bool enabled);
    bool IsLaneGroupIndexCacheEnabled() const { return laneGroupIndexCacheEnabled_; }
    void InvalidateLaneIndexCache() { laneIndexCache_.clear(); }
    void InvalidateLaneGroupIndexCache() { laneGroupIndexCache_.clear(); }

    /// Despite its name, returns the last such key: the greatest below `position`, or -1.
    static int FindFirstKeyLessThan(const std::map<int, int>& cache, int position);

private:
    SelfReference<UILaneInfoHelper> self_{this};
    std::map<int, int> laneIndexCache_;  // both by position
    std::map<int, int> laneGroupIndexCache_;
    bool laneIndexCacheEnabled_ = false;
    bool laneGroupIndexCacheEnabled_ = false;
};

/// Returns how many lanes an item of this lane size takes: at least 1.
constexpr int GetOccupiedLaneCount(int laneSize) {
    return laneSize < 1 ? 1 : laneSize;
}

}  // namespace KIVO::QOR
