#pragma once

#include <functional>
#include <utility>

#include "base/call_if_set.h"
#include "qoranimation/interpolator.h"

namespace KIVO::QOR {

/// An interpolator that calls a function. Its results are not clamped. An empty function stands for
/// a linear curve.
class FunctionInterpolator : public Interpolator {
public:
    explicit FunctionInterpolator(std::function<float(float)> curve) : curve_(std::move(curve)) {}

    float Interpolate(float fraction) const override {
        // CallIfSet calls a copy: the function may destroy this interpolator.
        return curve_ ? CallIfSet(curve_, fraction) : fraction;
    }

private:
    std::function<float(float)> curve_;
};

}  // namespace KIVO::QOR
