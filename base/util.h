#pragma once

#include "base/numbers.h"

namespace KIVO::QOR::Util {

/// Converts vp to pixels. A density of 0 stands for the default of 3.
inline float vp2px(float vp, float density) {
    return vp * (NearlyEqual(density, 0.0f) ? 3.0f : density);
}

}  // namespace KIVO::QOR::Util
