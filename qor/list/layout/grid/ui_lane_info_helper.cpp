#include "qor/list/layout/grid/ui_lane_info_helper.h"

#include <algorithm>
#include <cstdint>
#include <iterator>

#include "base/logger.h"

namespace KIVO::QOR {
namespace {

/// Packs items into groups, and stands behind the last one.
struct Packer {
    bool Fits(int size) const { return lane + size <= laneCount; }

    void MakeRoomFor(int size) {
        if (!Fits(size)) {
            OpenGroup();
        }
    }
    void StandAt(int64_t nextLane) {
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
    int64_t lane = 0;
    int group = 0;
};

/// Passes the items from `first` up to, and without, `end`. With the cache on, it remembers
/// `answer` of each that opens a group, so that no later walk is longer than a group.
void Walk(UILaneInfoHelper& helper, Packer& packer, int first, int end, std::map<int, int>* cache,
          const auto& answer) {
    for (int position = first; position < end; ++position) {
        const int size = GetOccupiedLaneCount(helper.GetLaneSize(position));
        packer.MakeRoomFor(size);
        if (packer.lane == 0 && cache != nullptr) {
            cache->emplace(position, answer());
        }
        packer.StandAt(packer.lane + size);
    }
}

template <typename Compute>
int Remembered(std::map<int, int>& cache, const bool& enabled, int position, Compute compute) {
    if (const auto found = cache.find(position); found != cache.end()) {
        return found->second;
    }
    const int answer = compute();
    if (enabled) {
        cache.emplace(position, answer);
    }
    return answer;
}

}  // namespace

int UILaneInfoHelper::GetLaneIndex(int position, int laneCount) {
    const int laneSize = GetOccupiedLaneCount(GetLaneSize(position));
    LogInfo("UILaneInfoHelper:%s IN:%d, %d", __func__, position, laneSize);
    if (laneSize == laneCount) {
        return 0;
    }
    Packer packer{laneCount};
    const int known = FindFirstKeyLessThan(laneIndexCache_, position);
    if (known >= 0) {
        const int64_t lane = laneIndexCache_.at(known);
        packer.StandAt(lane + GetOccupiedLaneCount(GetLaneSize(known)));
    }
    Walk(*this, packer, std::max(known, -1) + 1, position,
         laneIndexCacheEnabled_ ? &laneIndexCache_ : nullptr, [] { return 0; });
    return packer.Fits(laneSize) ? static_cast<int>(packer.lane) : 0;
}

int UILaneInfoHelper::GetLaneGroupIndex(int position, int laneCount) {
    Packer packer{laneCount};
    const int known = FindFirstKeyLessThan(laneGroupIndexCache_, position);
    if (known >= 0) {
        packer.group = laneGroupIndexCache_.at(known);
        const int64_t lane = GetCachedLaneIndex(known, laneCount);
        packer.StandAt(lane + GetOccupiedLaneCount(GetLaneSize(known)));
    }
    const int laneSize = GetOccupiedLaneCount(GetLaneSize(position));
    Walk(*this, packer, std::max(known, -1) + 1, position,
         laneGroupIndexCacheEnabled_ ? &laneGroupIndexCache_ : nullptr,
         [&] { return packer.group; });
    return packer.Fits(laneSize) ? packer.group : packer.group + 1;
}

int UILaneInfoHelper::GetCachedLaneIndex(int position, int laneCount) {
    LogInfo("UILaneInfoHelper:%s IN:%d, %d", __func__, position, laneCount);
    return Remembered(laneIndexCache_, laneIndexCacheEnabled_, position,
                      [&] { return GetLaneIndex(position, laneCount); });
}

int UILaneInfoHelper::GetCachedLaneGroupIndex(int position, int laneCount) {
    return Remembered(laneGroupIndexCache_, laneGroupIndexCacheEnabled_, position,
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
