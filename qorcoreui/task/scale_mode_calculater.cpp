/*
 * Places a source rectangle in a destination according to a scale mode. Calculate resets both
 * results with DstInit and then lets one mode function change them. The fit functions get the size
 * from ScaleToFit and add the position and the clip themselves. Each mode function changes only
 * some fields and relies on DstInit for the rest, so running one without that reset would keep
 * values of an earlier calculation.
 */
#include "qorcoreui/task/scale_mode_calculater.h"

#include <cmath>

#include "base/logger.h"

namespace KIVO::QOR {

ScaleModeCalculater::ScaleModeCalculater(const Rect& source, const Rect& destination, int mode,
                                         bool layoutRtl)
    : source_(source), destination_(destination), mode_(mode), layoutRtl_(layoutRtl) {
    Calculate();
}

Rect ScaleModeCalculater::AtWholeUnit(Rect rect) {
    // Floor also moves negative positions down: -0.5 becomes -1, where truncating would give 0.
    rect.x = std::floor(rect.x);
    rect.y = std::floor(rect.y);
    return rect;
}

void ScaleModeCalculater::DstInit() {
    content_ = source_;
    clip_ = destination_;
}

void ScaleModeCalculater::Calculate() {
    DstInit();
    // An empty area ends here with the results of DstInit, whatever the mode.
    if (destination_.width == 0 || destination_.height == 0) {
        return;
    }
    switch (mode_) {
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
    // Multiply before dividing: a rounded aspect ratio would cost a pixel where content fits
    // exactly.
    double width = destination_.width;
    double height = destination_.height;
    // A source narrower than one unit counts as having no width: 0.5 becomes 0, and the content
    // fills the area.
    const double sourceWidth = std::trunc(source_.width);
    const double sourceHeight = std::trunc(source_.height);
    // Content without a width has no aspect ratio to keep, so it fills the area.
    if (sourceWidth != 0) {
        // Compares the aspect ratios without a division. For 200 by 100 in 100 by 100, 10000 <=
        // 20000 holds, so the width is filled and the height becomes 100 * 100 / 200 = 50.
        const bool fillsWidth = sourceHeight * width <= height * sourceWidth;
        if (fillsWidth) {
            height = sourceHeight * width / sourceWidth;
        } else if (sourceHeight != 0) {
            width = sourceWidth * height / sourceHeight;
        }
    }
    // Rounding down keeps the content from growing past the area.
    content_.width = static_cast<float>(std::trunc(width));
    content_.height = static_cast<float>(std::trunc(height));
}

void ScaleModeCalculater::ScaleToFitCenter() {
    ScaleToFit();
    content_.x = (destination_.width - content_.width) * 0.5f;
    content_.y = (destination_.height - content_.height) * 0.5f;
    clip_ = content_;
}

void ScaleModeCalculater::ScaleToStart() {
    ScaleToFit();
    // Left to right, x and y keep the source's position from DstInit.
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
    // An offset is negative where the content is larger: 50 by 200 in 100 by 100 gets x = 25 and y
    // = -50. The clip then narrows in x only.
    content_.x = (destination_.width - content_.width) * 0.5f;
    content_.y = (destination_.height - content_.height) * 0.5f;
    // Smaller content narrows the clip. Larger content is cut off at the destination's edges.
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
    // Both source sizes are divisors below.
    if (source_.width == 0 || source_.height == 0) {
        return;
    }
    // The width of the content when it is as high as the destination.
    const float coveringWidth = destination_.height * source_.width / source_.height;
    // For 200 by 100 in 100 by 100 the covering width is 200, so the height fits and x becomes
    // -50. The clip stays the whole area, which cuts off 50 on each side.
    if (destination_.width <= coveringWidth) {
        content_.width = coveringWidth;
        content_.height = destination_.height;
    } else {
        content_.width = destination_.width;
        content_.height = source_.height * destination_.width / source_.width;
    }
    content_.x = (destination_.width - content_.width) * 0.5f;
    content_.y = (destination_.height - content_.height) * 0.5f;
}

}  // namespace KIVO::QOR
