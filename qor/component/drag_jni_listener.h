#pragma once

#include <functional>

#include "qor/gesture/gesture_info.h"

namespace KIVO::QOR {

/// What the host wants to hear of a component's drags, as an OnDragListener does.
struct DragJniListener {
    using Callback = std::function<void(UIComponent*, const DragInfo&)>;

    Callback onDown;
    Callback onStart;
    Callback onUpdate;
    Callback onEnd;
    Callback onCancel;
    std::function<bool(UIComponent*, DragDirection)> onPreAccept;  ///< Empty means yes.
};

}  // namespace KIVO::QOR
