#pragma once

#include <memory>

#include "qor/list/recycle/ui_list_layout_config.h"

namespace KIVO::QOR {

class UILaneInfo;

/// The layout configuration of a staggered grid's child: its lane, and whether it spans all lanes.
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
    /// A copy has the same lane, but never spans all lanes. UIComponent::SetLayoutConfig makes such
    /// a copy, so call SetFullLane on the component's own configuration.
    UIListStaggeredGridLayoutConfig(const UIListStaggeredGridLayoutConfig& other)
        : UIListLayoutConfig(other), lane_(other.lane_) {}

    /// Returns null if `component` is null, or if its configuration is of another kind.
    static UIListStaggeredGridLayoutConfig* Of(const UIComponent* component);

    std::unique_ptr<UILayoutConfig> clone() const override;

    /// Returns the child's lane, or the first lane if the child spans all. Null if the child has no
    /// lane, or if the manager has replaced its lanes since.
    UILaneInfo* GetLaneInfo() const { return lane_.Get(); }
    void SetLaneInfo(UILaneInfo* lane);
    /// Returns INVALID_LANE_ID if the child has no lane.
    int GetLaneIndex() const;

    /// Returns whether the child spans all lanes.
    bool IsFullLane() const { return fullLane_; }
    void SetFullLane(bool fullLane) { fullLane_ = fullLane; }

private:
    SharedDataPointer<UILaneInfo> lane_;
    bool fullLane_ = false;
};

}  // namespace KIVO::QOR
