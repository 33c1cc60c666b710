#include "qor/layout/tresk/scale_ratio.h"

#include <algorithm>
#include <climits>
#include <optional>

#include "base/logger.h"

namespace KIVO::QOR {

namespace {

/// The most rounds of FilterByMinMax. If the limits of width and height barely agree, rounding can
/// make each round undo the last one for ever.
constexpr int MAX_FILTER_ROUNDS = 8;

/// A scale factor and the resulting size. The side for which the factor was computed is exact.
struct Fit {
    float ratio;
    int width;
    int height;
};

float Quotient(int dividend, int divisor) {
    return static_cast<float>(dividend) / static_cast<float>(divisor);
}

// FitWidth and FitHeight scale the box to a given width or height. They return nothing if the box
// has none.

std::optional<Fit> FitWidth(const ScaleChildInfo& box, int width) {
    if (box.width == 0) {
        return std::nullopt;
    }
    const float ratio = Quotient(width, box.width);
    return Fit{ratio, width, Scaled(box.height, ratio)};
}

std::optional<Fit> FitHeight(const ScaleChildInfo& box, int height) {
    if (box.height == 0) {
        return std::nullopt;
    }
    const float ratio = Quotient(height, box.height);
    return Fit{ratio, Scaled(box.width, ratio), height};
}

/// Scales the box so that it just fits into `target`. Returns nothing for a box without a size.
std::optional<Fit> FitInto(const ScaleChildInfo& box, const Vector2<int>& target) {
    const float aspect = box.GetAspect();
    const Vector2<float> targetSize(static_cast<float>(target.x), static_cast<float>(target.y));
    // With the height of the target, the box would be too wide.
    if (aspect * targetSize.y > targetSize.x) {
        return FitWidth(box, target.x);
    }
    // With the width of the target, the box would be too high.
    if (aspect > 0 && targetSize.x / aspect > targetSize.y) {
        return FitHeight(box, target.y);
    }
    // The box has the shape of the target, or no area.
    if (box.width == 0 || box.height == 0) {
        return std::nullopt;
    }
    const float ratio = std::min(Quotient(target.x, box.width), Quotient(target.y, box.height));
    return Fit{ratio, Scaled(box.width, ratio), Scaled(box.height, ratio)};
}

/// Scales the box until its size is within the limits, adjusting width and height in turn. Returns
/// the factor.
float FilterByMinMax(Fit fit, const ScaleChildInfo& box, const ScaleMinMaxInfo& limits) {
    box.Dump();
    limits.Dump();
    // Brings one side of `fit` within its limits. Returns false if the box has no length there.
    const auto adjustSide = [&](int size, const SizeLimits& allowed, const auto& fitSide) {
        if (allowed.Contains(size)) {
            return true;
        }
        const std::optional<Fit> adjusted =
            fitSide(box, std::clamp(size, allowed.min, allowed.max));
        fit = adjusted.value_or(fit);
        return adjusted.has_value();
    };
    // Adjusting the height may bring the width out of its limits again. Then another round follows.
    for (int round = 0; round < MAX_FILTER_ROUNDS; ++round) {
        if (!adjustSide(fit.width, limits.horizontal, FitWidth) ||
            !adjustSide(fit.height, limits.vertical, FitHeight) ||
            limits.horizontal.Contains(fit.width)) {
            break;
        }
    }
    return fit.ratio;
}

}  // namespace

void ScaleMinMaxInfo::DropContradictions(float aspect) {
    if (aspect <= 0) {
        return;
    }
    const auto isBelow = [](float most, int least) { return most < static_cast<float>(least); };
    if (vertical.max != INT_MAX &&
        isBelow(static_cast<float>(vertical.max) * aspect, horizontal.min)) {
        LogWarn(
            "Scale horizontal min value is bigger than calculated horizontal max value by aspect");
        horizontal.min = 0;
    }
    if (horizontal.max != INT_MAX &&
        isBelow(static_cast<float>(horizontal.max) / aspect, vertical.min)) {
        LogWarn("Scale vertical min value is bigger than calculated vertical max value by aspect");
        vertical.min = 0;
    }
}

void ScaleMinMaxInfo::Dump() const {
    // Despite the text, the first value is the greatest width, and no id.
    LogDebug("scaleMinmaxinfo-id:%d,horizontalMax:horizontalMin:%d,verticalMax:%d.verticalMin:%d",
             horizontal.max, horizontal.min, vertical.max, vertical.min);
}

float ScaleChildInfo::GetAspect() const {
    return height != 0 ? Quotient(width, height) : 0;
}

float ScaleChildInfo::CalcScaleRatio(const Vector2<int>& target,
                                     const ScaleMinMaxInfo& limits) const {
    const std::optional<Fit> fit = FitInto(*this, target);
    return fit ? FilterByMinMax(*fit, *this, limits) : 0;
}

void ScaleChildInfo::Dump() const {
    LogDebug("scalechildinfo-id:%d,width:%d,height:%d,aspect:%f", id, width, height, GetAspect());
}

}  // namespace KIVO::QOR
