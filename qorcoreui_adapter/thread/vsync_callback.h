#pragma once

#include "base/shared_data_pointer.h"

namespace KIVO::QOR {

/// Something that runs with the frames of the UI thread.
class VsyncCallback {
public:
    /// Callbacks run in this order within a tick.
    enum class CallbackType : int {
        ONE_SHOT = 0,   // forgotten after one tick
        ANIMATION = 1,  // animators, timers and tasks of one frame
        PERSISTENT = 2,
        FRAME = 3,  // the windows draw
    };

    VsyncCallback() = default;
    virtual ~VsyncCallback() = default;

    virtual void OnVsync(long long timestampNs) = 0;

    const SelfReference<VsyncCallback>& GetSelfReference() const { return self_; }

private:
    SelfReference<VsyncCallback> self_{this};
};

}  // namespace KIVO::QOR
