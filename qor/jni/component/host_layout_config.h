#pragma once

#include <jni.h>

#include "qor/component/ui_margin_layout_config.h"
#include "qorcoreui_adapter/host/jni_arrays.h"

namespace KIVO::QOR {

/// Reads the host's array of a configuration: width, height; the margins left, top, right, bottom,
/// or start, top, end, bottom when they are relative; and the alignment, for a kind that has one.
/// False, with nothing read, when the array is null or too short.
template <typename Config>
bool ReadLayoutConfig(JNIEnv* env, jintArray array, bool relative, Config& config) {
    enum : size_t { WIDTH, HEIGHT, LEFT, TOP, RIGHT, BOTTOM, ALIGNMENT };
    constexpr bool HAS_ALIGNMENT = requires {
        config.alignment;
    };
    jint values[HAS_ALIGNMENT ? ALIGNMENT + 1 : BOTTOM + 1];
    if (!ReadArray(env, array, values)) {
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
        config.alignment = values[ALIGNMENT];  // with its sign: -1 stands for none
    }
    return true;
}

}  // namespace KIVO::QOR
