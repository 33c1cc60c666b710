#pragma once

#include <utility>
#include <vector>

#include "qor/list/layout/grid/ui_lane_info_helper.h"

namespace KIVO::QOR {

/// Tells a grid how many lanes each item spans. The numbers repeat: with {2, 1, 1}, the items span
/// 2, 1, 1, 2, 1, 1 lanes and so on.
struct LanePattern : UILaneInfoHelper {
    explicit LanePattern(std::vector<int> pattern = {1}) : sizes(std::move(pattern)) {}

    int GetLaneSize(int position) override { return sizes[position % sizes.size()]; }

    void SetCachesEnabled(bool enabled) {
        SetLaneIndexCacheEnabled(enabled);
        SetLaneGroupIndexCacheEnabled(enabled);
    }

    std::vector<int> sizes;
};

}  // namespace KIVO::QOR
