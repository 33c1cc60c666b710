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

    /// Whether all components hear of the event, and not only the one under the finger.
    bool IsForAll() const { return action == STARTED || action == LOCATION || action == ENDED; }

    Action action = STARTED;
    // The finger's point on the root.
    float x = 0;
    float y = 0;
};

}  // namespace KIVO::QOR
