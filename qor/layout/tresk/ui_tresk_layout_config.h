#pragma once

#include <climits>
#include <memory>

#include "qor/layout/ui_directional_layout_config.h"

namespace KIVO::QOR {

/// The least and the greatest value that a size may have.
struct SizeLimits {
    int min = 0;
    int max = INT_MAX;

    // SetMin and SetMax return false, and change nothing, if the value is negative or crosses the
    // other limit.
    bool SetMin(int value);
    bool SetMax(int value);
    bool Contains(int size) const { return min <= size && size <= max; }
};

/// The configuration of a child in a tresk layout. Each field applies to one mode of the layout.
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

    /// Folding: the width that is used to decide whether the child fits into a line, instead of its
    /// real width with the margins.
    void SetReferenceSize(int size);
    int GetReferenceSize() const { return referenceSize_; }

    // Scaling: the limits for the size of a child that has both scale ratios. A setter logs and
    // ignores a value that is negative or crosses the other limit.
    void SetMaxScaleWidth(int width);
    void SetMinScaleWidth(int width);
    void SetMaxScaleHeight(int height);
    void SetMinScaleHeight(int height);
    const SizeLimits& GetScaleWidthLimits() const { return scaleWidth_; }
    const SizeLimits& GetScaleHeightLimits() const { return scaleHeight_; }
    bool HasScaleRatios() const;

    // Scaling: the parts of the layout's width and height that the child may take with its margins.
    float widthScaleRatio = NO_RATIO;
    float heightScaleRatio = NO_RATIO;
    /// Weights: the child's part of the length. Children with a negative ratio share the rest
    /// equally.
    float weightRatio = NO_RATIO;
    /// Hiding: children with the greatest priority are hidden first.
    int hidePriority = 0;

private:
    int referenceSize_ = NO_REFERENCE_SIZE;
    SizeLimits scaleWidth_;
    SizeLimits scaleHeight_;
};

}  // namespace KIVO::QOR
