#pragma once

#include <cstdint>

namespace KIVO::QOR {

/// One step of a drag and drop.
struct DragEvent {
    enum Action : int32_t {
        STARTED = 1,
        LOCATION = 2,  ///< The finger has moved.
        ENTERED = 3,   ///< The finger has come onto the component.
        EXITED = 4,    ///< The finger has left the component.
        ENDED = 5,     ///< The drag is over, with or without a drop.
        DROPPED = 6,   ///< The finger was lifted over the component.
    };

    /// Returns whether all components get the event, and not only those under the finger.
    bool IsForAll() const { return action == STARTED || action == LOCATION || action == ENDED; }

    Action action = STARTED;
    // Where the finger is, in the coordinates of the root.
    float x = 0;
    float y = 0;
};

}  // namespace KIVO::QOR
