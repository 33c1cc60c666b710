/*
 * Checks the limits and sizes set for one child: SizeLimits tests a new limit against the opposite
 * one, and the scale setters turn its refusal into a warning.
 */
#include "qor/layout/tresk/ui_tresk_layout_config.h"

#include <algorithm>
#include <cmath>

#include "base/logger.h"
#include "base/numbers.h"

namespace KIVO::QOR {

// The order of calls matters: to go from 0..100 to 200..300, call SetMax(300) first, since
// SetMin(200) fails while max is 100.
bool SizeLimits::SetMin(int value) {
    if (value < 0 || value > max) {
        return false;
    }
    min = value;
    return true;
}

bool SizeLimits::SetMax(int value) {
    if (value < min) {
        return false;
    }
    max = value;
    return true;
}

std::unique_ptr<UILayoutConfig> UITreskLayoutConfig::clone() const {
    return std::make_unique<UITreskLayoutConfig>(*this);
}

void UITreskLayoutConfig::SetReferenceSize(int size) {
    // Sizes below -1 become NO_REFERENCE_SIZE, while 0 stays a reference size of its own.
    referenceSize_ = std::max(size, NO_REFERENCE_SIZE);
}

void UITreskLayoutConfig::SetMaxScaleWidth(int width) {
    if (!scaleWidth_.SetMax(width)) {
        LogWarn("Invalid max value: smaller than horizontal min value");
    }
}

void UITreskLayoutConfig::SetMinScaleWidth(int width) {
    if (!scaleWidth_.SetMin(width)) {
        LogWarn("Invalid min value: bigger than horizontal max value");
    }
}

void UITreskLayoutConfig::SetMaxScaleHeight(int height) {
    if (!scaleHeight_.SetMax(height)) {
        LogWarn("Invalid max value: smaller than vertical min value");
    }
}

void UITreskLayoutConfig::SetMinScaleHeight(int height) {
    if (!scaleHeight_.SetMin(height)) {
        LogWarn("Invalid min value: bigger than vertical max value");
    }
}

bool UITreskLayoutConfig::HasScaleRatios() const {
    // A ratio of 0 counts as set. NAN does not, because a comparison with it is false.
    const auto isSet = [](float ratio) { return std::fabs(ratio - NO_RATIO) > EPSILON; };
    return isSet(widthScaleRatio) && isSet(heightScaleRatio);
}

}  // namespace KIVO::QOR
