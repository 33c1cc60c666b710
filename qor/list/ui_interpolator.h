#pragma once

#include "qoranimation/interpolator.h"

namespace KIVO::QOR {

/// The default curve of a list's smooth scrolls. It starts fast and slows down towards the end.
class UIInterpolator : public Interpolator {
public:
    float Interpolate(float fraction) const override {
        const float t = fraction - 1;
        return t * t * t * t * t + 1;
    }
};

}  // namespace KIVO::QOR
