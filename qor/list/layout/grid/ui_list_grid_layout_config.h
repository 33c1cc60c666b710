#pragma once

#include <memory>

#include "qor/list/recycle/ui_list_layout_config.h"

namespace KIVO::QOR {

/// The layout configuration of a grid's child. It holds the lanes in which the child was last laid
/// out: the index of the first one, and their number, the lane size. Both are 0 before the first
/// layout, and in a copy, until the grid lays out the child that has got the copy.
class UIListGridLayoutConfig : public UIListLayoutConfig {
    QOR_TYPE(UIListGridLayoutConfig, UIListLayoutConfig)

public:
    UIListGridLayoutConfig(int width, int height) : UIListLayoutConfig(width, height) {}
    explicit UIListGridLayoutConfig(const UILayoutConfig& other)
        : UIListLayoutConfig(other.width, other.height) {}
    explicit UIListGridLayoutConfig(const UIMarginLayoutConfig& other)
        : UIListLayoutConfig(other) {}
    explicit UIListGridLayoutConfig(const UIListLayoutConfig& other) : UIListLayoutConfig(other) {}
    UIListGridLayoutConfig(const UIListGridLayoutConfig& other) : UIListLayoutConfig(other) {}

    std::unique_ptr<UILayoutConfig> clone() const override {
        return std::make_unique<UIListGridLayoutConfig>(*this);
    }

    void SetLaneIndex(int index) { laneIndex_ = index; }
    int GetLaneIndex() const { return laneIndex_; }
    void SetLaneSize(int size) { laneSize_ = size; }
    int GetLaneSize() const { return laneSize_; }
    void SetStretched(bool stretched) { stretched_ = stretched; }
    /// Returns whether the child was stretched to the length of its group.
    bool IsStretched() const { return stretched_; }

private:
    int laneIndex_ = 0;
    int laneSize_ = 0;
    bool stretched_ = false;
};

}  // namespace KIVO::QOR
