#pragma once

#include <memory>

#include "qor/list/recycle/ui_list_layout_config.h"

namespace KIVO::QOR {

/// What every child of a grid carries: the lanes in which it was last laid out. They are 0 before
/// that, and in a copy.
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
    /// Whether the child has the length of its group, and not its own.
    void SetStretched(bool stretched) { stretched_ = stretched; }
    bool IsStretched() const { return stretched_; }

private:
    int laneIndex_ = 0;
    int laneSize_ = 0;
    bool stretched_ = false;
};

}  // namespace KIVO::QOR
