#pragma once

#include <memory>

#include "qor/list/recycle/ui_list_layout_config.h"

namespace KIVO::QOR {

class UILaneInfo;

/// What a child of a staggered grid carries: its lane, and whether it spans all of them.
class UIListStaggeredGridLayoutConfig : public UIListLayoutConfig {
    QOR_TYPE(UIListStaggeredGridLayoutConfig, UIListLayoutConfig)

public:
    static constexpr int INVALID_LANE_ID = -1;

    UIListStaggeredGridLayoutConfig(int width, int height) : UIListLayoutConfig(width, height) {}
    explicit UIListStaggeredGridLayoutConfig(const UILayoutConfig& other)
        : UIListLayoutConfig(other.width, other.height) {}
    explicit UIListStaggeredGridLayoutConfig(const UIMarginLayoutConfig& other)
        : UIListLayoutConfig(other) {}
    explicit UIListStaggeredGridLayoutConfig(const UIListLayoutConfig& other)
        : UIListLayoutConfig(other) {}
    /// A copy is in the same lane, but never spans all. A component copies what it is given.
    UIListStaggeredGridLayoutConfig(const UIListStaggeredGridLayoutConfig& other)
        : UIListLayoutConfig(other), lane_(other.lane_) {}

    /// Null for null, and for a component whose configuration is of another kind.
    static UIListStaggeredGridLayoutConfig* Of(const UIComponent* component);

    std::unique_ptr<UILayoutConfig> clone() const override;

    /// Lane 0 for a child that spans all. Null for none, also once the lanes have been replaced.
    UILaneInfo* GetLaneInfo() const { return lane_.Get(); }
    void SetLaneInfo(UILaneInfo* lane);
    /// INVALID_LANE_ID without a lane.
    int GetLaneIndex() const;

    bool IsFullLane() const { return fullLane_; }
    void SetFullLane(bool fullLane) { fullLane_ = fullLane; }

private:
    SharedDataPointer<UILaneInfo> lane_;
    bool fullLane_ = false;
};

}  // namespace KIVO::QOR
