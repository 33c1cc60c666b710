#pragma once

#include "base/shared_data_pointer.h"

namespace KIVO::QOR {

/// A listener for vsync ticks, which the QORUIDirector calls on the UI thread.
class VsyncCallback {
public:
    /// At each tick, callbacks are called in the order of their types.
    enum class CallbackType : int {
        ONE_SHOT = 0,    // called at one tick only
        ANIMATION = 1,   // for animators, timers and tasks that wait for the next frame
        PERSISTENT = 2,  // not used by the engine
        FRAME = 3,       // for the windows, which draw
    };

    VsyncCallback() = default;
    virtual ~VsyncCallback() = default;

    virtual void OnVsync(long long timestampNs) = 0;

    const SelfReference<VsyncCallback>& GetSelfReference() const { return self_; }

private:
    SelfReference<VsyncCallback> self_{this};
};

}  // namespace KIVO::QOR
