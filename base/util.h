#pragma once

#include "base/numbers.h"

namespace KIVO::QOR::Util {

/// Virtual pixels to pixels. Without a density (0) the screen's default of 3 counts.
inline float vp2px(float vp, float density) {
    return vp * (NearlyEqual(density, 0.0f) ? 3.0f : density);
}

}  // namespace KIVO::QOR::Util
