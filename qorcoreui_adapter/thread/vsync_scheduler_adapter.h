#pragma once

#include <jni.h>

#include <memory>

#include "qorcoreui_adapter/thread/vsync_scheduler.h"

namespace KIVO::QOR {

/// Asks the host class VsyncSchedulerNativeAdapter for ticks.
class VsyncSchedulerAdapter : public VsyncScheduler,
                              public std::enable_shared_from_this<VsyncSchedulerAdapter> {
public:
    /// Binds the host class and its native method. False, with a log line, when it lacks one.
    static bool Register(JNIEnv* env);

    void PostRenderThreadInfo(int first, int second) override;

protected:
    bool RequestVsyncPlatform() override;

private:
    /// The host's answer. `token` is what the request carried, and is answered once.
    static void NativeOnVsync(JNIEnv* env, jclass clazz, jlong token, jlong timestampNs);
};

}  // namespace KIVO::QOR
