#pragma once

#include <cstdint>

namespace KIVO::QOR {

/// One step of a drag and drop.
struct DragEvent {
    enum Action : int32_t {
        STARTED = 1,
        LOCATION = 2,
        ENTERED = 3,
        EXITED = 4,
        ENDED = 5,
        DROPPED = 6,
    };

    /// Returns whether all components get the event, and not only those under the finger.
    bool IsForAll() const { return action == STARTED || action == LOCATION || action == ENDED; }

    Action action = STARTED;
    // Where the finger is, in the coordinates of the root.
    float x = 0;
    float y = 0;
};

}  // namespace KIVO::QOR
