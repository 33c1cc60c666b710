#pragma once

#include <jni.h>

#include <memory>

#include "qorcoreui_adapter/thread/vsync_scheduler.h"

namespace KIVO::QOR {

/// Asks the host class VsyncSchedulerNativeAdapter for the ticks.
class VsyncSchedulerAdapter : public VsyncScheduler,
                              public std::enable_shared_from_this<VsyncSchedulerAdapter> {
public:
    /// Finds the host class and registers its native method. Logs an error and returns false if
    /// that fails.
    static bool Register(JNIEnv* env);

    void PostRenderThreadInfo(int firstId, int secondId) override;

protected:
    bool RequestVsyncPlatform() override;

private:
    /// Called by the host when a tick has come. `token` is the one that the host got with the
    /// request. This deletes it, so the host must pass each token only once.
    static void NativeOnVsync(JNIEnv* env, jclass clazz, jlong token, jlong timestampNs);
};

}  // namespace KIVO::QOR
