#include "qor/list/layout/grid/ui_lane_info_helper.h"

#include <algorithm>
#include <cstdint>
#include <iterator>

#include "base/logger.h"

namespace KIVO::QOR {
namespace {

/// Puts items into groups. `lane` and `group` say where the next item can begin.
struct Packer {
    bool Fits(int size) const { return lane + size <= laneCount; }

    void OpenGroupUnlessFits(int size) {
        if (!Fits(size)) {
            OpenGroup();
        }
    }
    void SetNextLane(int64_t nextLane) {
        lane = nextLane;
        if (lane == laneCount) {
            OpenGroup();
        }
    }
    void OpenGroup() {
        lane = 0;
        ++group;
    }

    int laneCount;
    int64_t lane = 0;  // 64 bits, because the application may return a huge lane size
    int group = 0;
};

/// Packs the items from `first` up to, but not including, `end`. If there is a cache, stores
/// `getCachedValue()` for each item that begins a group, so that a later call can start there.
void PackItems(UILaneInfoHelper& helper, Packer& packer, int first, int end,
               std::map<int, int>* cache, const auto& getCachedValue) {
    for (int position = first; position < end; ++position) {
        const int size = GetOccupiedLaneCount(helper.GetLaneSize(position));
        packer.OpenGroupUnlessFits(size);
        if (packer.lane == 0 && cache != nullptr) {
            cache->emplace(position, getCachedValue());
        }
        packer.SetNextLane(packer.lane + size);
    }
}

/// Returns the cached value, or else computes it, and caches it if `isCacheEnabled` is still true
/// afterwards. The flag is a reference, because the application may turn the cache off during
/// `compute`.
template <typename Compute>
int GetOrCompute(std::map<int, int>& cache, const bool& isCacheEnabled, int position,
                 Compute compute) {
    if (const auto found = cache.find(position); found != cache.end()) {
        return found->second;
    }
    const int value = compute();
    if (isCacheEnabled) {
        cache.emplace(position, value);
    }
    return value;
}

}  // namespace

int UILaneInfoHelper::GetLaneIndex(int position, int laneCount) {
    const int laneSize = GetOccupiedLaneCount(GetLaneSize(position));
    LogInfo("UILaneInfoHelper:%s IN:%d, %d", __func__, position, laneSize);
    if (laneSize == laneCount) {
        return 0;  // an item across all lanes needs no search
    }
    // Go on behind the last cached item, or begin with the first item.
    Packer packer{laneCount};
    const int cachedPosition = FindFirstKeyLessThan(laneIndexCache_, position);
    if (cachedPosition >= 0) {
        const int64_t lane = laneIndexCache_.at(cachedPosition);
        packer.SetNextLane(lane + GetOccupiedLaneCount(GetLaneSize(cachedPosition)));
    }
    // An item that begins a group lies in lane 0, which is its cached value.
    PackItems(*this, packer, std::max(0, cachedPosition + 1), position,
              laneIndexCacheEnabled_ ? &laneIndexCache_ : nullptr, [] { return 0; });
    return packer.Fits(laneSize) ? static_cast<int>(packer.lane) : 0;
}

int UILaneInfoHelper::GetLaneGroupIndex(int position, int laneCount) {
    // As in GetLaneIndex, go on behind the last cached item, or begin with the first item.
    Packer packer{laneCount};
    const int cachedPosition = FindFirstKeyLessThan(laneGroupIndexCache_, position);
    if (cachedPosition >= 0) {
        packer.group = laneGroupIndexCache_.at(cachedPosition);
        const int64_t lane = GetCachedLaneIndex(cachedPosition, laneCount);
        packer.SetNextLane(lane + GetOccupiedLaneCount(GetLaneSize(cachedPosition)));
    }
    const int laneSize = GetOccupiedLaneCount(GetLaneSize(position));
    PackItems(*this, packer, std::max(0, cachedPosition + 1), position,
              laneGroupIndexCacheEnabled_ ? &laneGroupIndexCache_ : nullptr,
              [&] { return packer.group; });
    return packer.Fits(laneSize) ? packer.group : packer.group + 1;
}

int UILaneInfoHelper::GetCachedLaneIndex(int position, int laneCount) {
    LogInfo("UILaneInfoHelper:%s IN:%d, %d", __func__, position, laneCount);
    return GetOrCompute(laneIndexCache_, laneIndexCacheEnabled_, position,
                        [&] { return GetLaneIndex(position, laneCount); });
}

int UILaneInfoHelper::GetCachedLaneGroupIndex(int position, int laneCount) {
    return GetOrCompute(laneGroupIndexCache_, laneGroupIndexCacheEnabled_, position,
                        [&] { return GetLaneGroupIndex(position, laneCount); });
}

void UILaneInfoHelper::SetLaneIndexCacheEnabled(bool enabled) {
    if (!enabled) {
        InvalidateLaneIndexCache();
    }
    laneIndexCacheEnabled_ = enabled;
}

void UILaneInfoHelper::SetLaneGroupIndexCacheEnabled(bool enabled) {
    if (!enabled) {
        InvalidateLaneGroupIndexCache();
    }
    laneGroupIndexCacheEnabled_ = enabled;
}

int UILaneInfoHelper::FindFirstKeyLessThan(const std::map<int, int>& cache, int position) {
    const auto notLess = cache.lower_bound(position);
    return notLess == cache.begin() ? -1 : std::prev(notLess)->first;
}

}  // namespace KIVO::QOR
