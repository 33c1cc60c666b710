#pragma once

#include <jni.h>

#include "qor/component/ui_margin_layout_config.h"
#include "qorcoreui_adapter/host/jni_arrays.h"

namespace KIVO::QOR {

/// Reads a layout configuration from an array of the host. It holds the width, the height, the four
/// margins and, if `Config` has one, the alignment. The margins are left, top, right and bottom, or
/// start, top, end and bottom if `relative`. If the array is null or too short, returns false and
/// leaves `config` as it is.
template <typename Config>
bool ReadLayoutConfig(JNIEnv* env, jintArray array, bool relative, Config& config) {
    enum : size_t { WIDTH, HEIGHT, LEFT, TOP, RIGHT, BOTTOM, ALIGNMENT };
    constexpr bool HAS_ALIGNMENT = requires {
        config.alignment;
    };
    jint values[HAS_ALIGNMENT ? ALIGNMENT + 1 : BOTTOM + 1];
    if (!ReadFirstElements(env, array, values)) {
        return false;
    }
    config.width = values[WIDTH];
    config.height = values[HEIGHT];
    if (relative) {
        config.SetMarginsRelative(values[LEFT], values[TOP], values[RIGHT], values[BOTTOM]);
    } else {
        config.SetMargins(values[LEFT], values[TOP], values[RIGHT], values[BOTTOM]);
    }
    if constexpr (HAS_ALIGNMENT) {
        config.alignment = values[ALIGNMENT];  // -1 becomes the 64-bit NO_ALIGNMENT
    }
    return true;
}

}  // namespace KIVO::QOR
