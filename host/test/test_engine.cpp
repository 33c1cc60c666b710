// Natives of the class TestEngine. Their names are written out, as the build makes no headers for
// the classes of tests.

#include <jni.h>

#include <memory>

#include "base/clock.h"
#include "base/system_clock.h"
#include "qorcoreui_adapter/host/global_wrapper.h"
#include "qorcoreui_adapter/host/host_call.h"
#include "qorcoreui_adapter/thread/qor_ui_director.h"

using namespace KIVO::QOR;

namespace {

/// Calls `run` of a Java object at the next tick.
class RunTask : public VsyncCallback {
public:
    explicit RunTask(jobject task) : task_(task) {}

    void OnVsync(long long) override {
        const HostCall host;
        jmethodID run = host->GetMethodID(host->GetObjectClass(task_.Get()), "run", "()V");
        host->CallVoidMethod(task_.Get(), run);
    }

private:
    GlobalWrapper task_;
};

}  // namespace

extern "C" JNIEXPORT void JNICALL Java_kivo_qor_testkit_TestEngine_start(JNIEnv*, jclass) {
    QORUIDirector::InstanceForThread()->SetFrameEnabled(true);
    // Clocks and pickers look the same whenever the tests run.
    SystemClock::Set(std::chrono::sys_days(std::chrono::year(2024) / 5 / 15));
}

extern "C" JNIEXPORT void JNICALL Java_kivo_qor_testkit_TestEngine_runWithNextFrame(JNIEnv*, jclass,
                                                                                    jobject task) {
    QORUIDirector* director = QORUIDirector::InstanceForThread();
    director->RegisterVsyncCallback(VsyncCallback::CallbackType::ONE_SHOT,
                                    std::make_shared<RunTask>(task));
    director->ScheduleDoFrame(/*force=*/false);
}

extern "C" JNIEXPORT void JNICALL Java_kivo_qor_testkit_TestEngine_setClock(JNIEnv*, jclass,
                                                                            jlong nanoseconds) {
    SteadyClock::Set(nanoseconds);
}
