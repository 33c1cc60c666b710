#pragma once

#include "qoranimation/interpolator.h"

namespace KIVO::QOR {

/// Like something pushed through a thick fluid: it gathers speed briefly, then creeps to its end.
class ViscousFluidInterpolator : public Interpolator {
public:
    float Interpolate(float fraction) const override;
};

}  // namespace KIVO::QOR
