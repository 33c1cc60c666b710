#pragma once

#include "qoranimation/interpolator.h"

namespace KIVO::QOR {

/// The curve of a list's smooth scrolls: a steep start that eases out with the fifth power.
class UIInterpolator : public Interpolator {
public:
    float Interpolate(float fraction) const override {
        const float t = fraction - 1;
        return t * t * t * t * t + 1;
    }
};

}  // namespace KIVO::QOR
