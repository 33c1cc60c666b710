#pragma once

#include <functional>

#include "qor/gesture/gesture_info.h"

namespace KIVO::QOR {

/// Despite its name, knows nothing of JNI. Contains the callbacks for the drags of a component: see
/// UIComponent::SetOnDragCallback.
struct DragJniListener {
    using Callback = std::function<void(UIComponent*, const DragInfo&)>;

    Callback onDown;
    Callback onStart;
    Callback onUpdate;
    Callback onEnd;
    /// Called in place of `onEnd` if the drag has not started.
    Callback onCancel;
    /// Returns whether a drag in this direction may start. If empty, it may.
    std::function<bool(UIComponent*, DragDirection)> onPreAccept;
};

}  // namespace KIVO::QOR
