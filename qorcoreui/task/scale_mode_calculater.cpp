#include "qorcoreui/task/scale_mode_calculater.h"

#include <cmath>

#include "base/logger.h"
#include "base/numbers.h"

namespace KIVO::QOR {

ScaleModeCalculater::ScaleModeCalculater(const Rect& source, const Rect& destination, int mode,
                                         bool layoutRtl)
    : source_(source),
      destination_(destination),
      layoutRtl_(layoutRtl),
      content_(source),
      clip_(destination) {
    if (destination.width != 0 && destination.height != 0) {
        Calculate(mode);
    }
}

void ScaleModeCalculater::Calculate(int mode) {
    switch (mode) {
        case FIT_CENTER:
            return ScaleToFitCenter();
        case FIT_START:
            return ScaleToStart();
        case FIT_END:
            return ScaleToEnd();
        case FULL:
            return ScaleToFull();
        case CENTER:
            return ScaleToCenter();
        case CENTER_INSIDE:
            return ScaleToCenterinside();
        case CENTER_CROP:
            return ScaleToCenterCrop();
        default:
            LogError("Unsupport element scale type.");
    }
}

void ScaleModeCalculater::ScaleToFit() {
    float width = destination_.width;
    float height = destination_.height;
    const float sourceWidth = std::trunc(source_.width);
    if (sourceWidth != 0) {
        const float sourceAspect = std::trunc(source_.height) / sourceWidth;
        const float aspect = height / width;
        if (sourceAspect < aspect) {
            height = sourceAspect * width;
        } else if (sourceAspect > aspect && sourceAspect > EPSILON) {
            width = height / sourceAspect;
        }
    }
    content_.width = std::trunc(width);
    content_.height = std::trunc(height);
}

void ScaleModeCalculater::ScaleToFitCenter() {
    ScaleToFit();
    content_.x = (destination_.width - content_.width) * 0.5f;
    content_.y = (destination_.height - content_.height) * 0.5f;
    clip_ = content_;
}

void ScaleModeCalculater::ScaleToStart() {
    ScaleToFit();
    if (layoutRtl_) {
        content_.x = destination_.width - content_.width;
    }
    clip_ = content_;
}

void ScaleModeCalculater::ScaleToEnd() {
    ScaleToFit();
    if (!layoutRtl_) {
        content_.x = destination_.width - content_.width;
    }
    content_.y = destination_.height - content_.height;
    clip_ = content_;
}

void ScaleModeCalculater::ScaleToFull() {
    content_.width = destination_.width;
    content_.height = destination_.height;
}

void ScaleModeCalculater::ScaleToCenter() {
    content_.x = (destination_.width - content_.width) * 0.5f;
    content_.y = (destination_.height - content_.height) * 0.5f;
    if (content_.x > 0) {
        clip_.x = content_.x;
        clip_.width = content_.width;
    }
    if (content_.y > 0) {
        clip_.y = content_.y;
        clip_.height = content_.height;
    }
}

void ScaleModeCalculater::ScaleToCenterinside() {
    const bool smaller = std::trunc(source_.width) < destination_.width &&
                         std::trunc(source_.height) < destination_.height;
    if (smaller) {
        ScaleToCenter();
    } else {
        ScaleToFitCenter();
    }
}

void ScaleModeCalculater::ScaleToCenterCrop() {
    if (source_.width == 0 || source_.height == 0) {
        return;
    }
    const float covering = destination_.height * source_.width / source_.height;
    if (destination_.width <= covering) {
        content_.width = covering;
        content_.height = destination_.height;
    } else {
        content_.width = destination_.width;
        content_.height = source_.height * destination_.width / source_.width;
    }
    content_.x = (destination_.width - content_.width) * 0.5f;
    content_.y = (destination_.height - content_.height) * 0.5f;
}

}  // namespace KIVO::QOR
