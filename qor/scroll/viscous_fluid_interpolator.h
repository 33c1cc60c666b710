#pragma once

#include "qoranimation/interpolator.h"

namespace KIVO::QOR {

/// A curve that speeds up briefly and then slows down for a long time, like something that is
/// pushed through a thick fluid.
class ViscousFluidInterpolator : public Interpolator {
public:
    float Interpolate(float fraction) const override;
};

}  // namespace KIVO::QOR
