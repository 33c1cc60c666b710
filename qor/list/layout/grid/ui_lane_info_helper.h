#pragma once

#include <map>

#include "base/shared_data_pointer.h"

namespace KIVO::QOR {

/// Tells a grid how many lanes each item spans, and computes from that in which lane and in which
/// group an item lies. A group is one line of the grid. Items are put into it in their order; the
/// first one that does not fit begins the next group.
///
/// The application derives a class from this one and owns the helper. It may destroy the helper at
/// any time.
///
/// Without a cache, each call goes through all earlier items. A cache remembers the first item of
/// each group that a call has passed, and the next call begins at the last remembered item before
/// its position. Cached values hold for one lane count only: grids with different lane counts can't
/// share a helper with caches.
class UILaneInfoHelper {
public:
    using HandleType = UILaneInfoHelper;  // the host's handles point to this base class

    virtual ~UILaneInfoHelper() = default;

    const SelfReference<UILaneInfoHelper>& GetSelfReference() const { return self_; }

    /// Returns how many lanes the item spans. Values below 1 count as 1. If an item spans more
    /// lanes than the grid has, the grid shows neither that item nor those beyond it.
    virtual int GetLaneSize(int position) = 0;
    /// Returns the first lane that the item spans. An override may compute the lane directly,
    /// without going through earlier items.
    virtual int GetLaneIndex(int position, int laneCount);
    int GetLaneGroupIndex(int position, int laneCount);

    /// Like GetLaneIndex, but returns the cached value if there is one. If the cache is on, adds a
    /// new value to it.
    int GetCachedLaneIndex(int position, int laneCount);
    /// Does for GetLaneGroupIndex what GetCachedLaneIndex does for GetLaneIndex.
    int GetCachedLaneGroupIndex(int position, int laneCount);

    // The caches. ---------------------------------------------------------------------------------
    //
    // Both caches are off at first. Turning a cache off clears it.

    void SetLaneIndexCacheEnabled(bool enabled);
    bool IsLaneIndexCacheEnabled() const { return laneIndexCacheEnabled_; }
    /// Turn on the lane index cache too, unless GetLaneIndex is overridden: to compute a new group
    /// index from a cached one, the helper needs the lane of the cached item.
    void SetLaneGroupIndexCacheEnabled(bool enabled);
    bool IsLaneGroupIndexCacheEnabled() const { return laneGroupIndexCacheEnabled_; }
    void InvalidateLaneIndexCache() { laneIndexCache_.clear(); }
    void InvalidateLaneGroupIndexCache() { laneGroupIndexCache_.clear(); }

    /// Despite its name, returns the greatest key below `position`, or -1.
    static int FindFirstKeyLessThan(const std::map<int, int>& cache, int position);

private:
    SelfReference<UILaneInfoHelper> self_{this};
    std::map<int, int> laneIndexCache_;       // by position
    std::map<int, int> laneGroupIndexCache_;  // by position
    bool laneIndexCacheEnabled_ = false;
    bool laneGroupIndexCacheEnabled_ = false;
};

/// Returns how many lanes an item with this lane size spans: at least 1.
constexpr int GetOccupiedLaneCount(int laneSize) {
    return laneSize < 1 ? 1 : laneSize;
}

}  // namespace KIVO::QOR
