#pragma once

#include "qor/component/sides.h"

namespace KIVO::QOR {

/// The space that adornments take on each side of an item, in pixels.
using UIAround = Sides;

}  // namespace KIVO::QOR
