#pragma once

#include <climits>
#include <memory>

#include "qor/layout/ui_directional_layout_config.h"

namespace KIVO::QOR {

/// The least and the most that a size may be.
struct SizeLimits {
    int min = 0;
    int max = INT_MAX;

    /// Each refuses a value that is negative or crosses the other limit.
    bool SetMin(int value);
    bool SetMax(int value);
    bool Contains(int size) const { return min <= size && size <= max; }
};

/// What a child asks of a tresk layout. Each field counts in one of its modes.
class UITreskLayoutConfig : public UIDirectionalLayoutConfig {
    QOR_TYPE(UITreskLayoutConfig, UIDirectionalLayoutConfig)

public:
    static constexpr int NO_REFERENCE_SIZE = -1;
    static constexpr float NO_RATIO = -1;

    explicit UITreskLayoutConfig(int width = MATCH_CONTENT, int height = MATCH_CONTENT)
        : UIDirectionalLayoutConfig(width, height) {}
    explicit UITreskLayoutConfig(const UIDirectionalLayoutConfig& config)
        : UIDirectionalLayoutConfig(config) {}

    std::unique_ptr<UILayoutConfig> clone() const override;

    /// Folding: the width that the child counts for, in place of its own with the margins.
    void SetReferenceSize(int size);
    int GetReferenceSize() const { return referenceSize_; }

    /// Scaling: the limits of a child that has both ratios. A value that is negative or crosses the
    /// other limit is logged and refused.
    void SetMaxScaleWidth(int width);
    void SetMinScaleWidth(int width);
    void SetMaxScaleHeight(int height);
    void SetMinScaleHeight(int height);
    const SizeLimits& GetScaleWidthLimits() const { return scaleWidth_; }
    const SizeLimits& GetScaleHeightLimits() const { return scaleHeight_; }
    bool HasScaleRatios() const;

    /// Scaling: the part of the layout that the child may take, with its margins.
    float widthScaleRatio = NO_RATIO;
    float heightScaleRatio = NO_RATIO;
    /// Weights: its part of the length. Those with a negative one share the rest equally.
    float weightRatio = NO_RATIO;
    /// Hiding: the greatest goes first.
    int hidePriority = 0;

private:
    int referenceSize_ = NO_REFERENCE_SIZE;
    SizeLimits scaleWidth_;
    SizeLimits scaleHeight_;
};

}  // namespace KIVO::QOR
