#include <jni.h>

#include <utility>

#include "gtest/gtest.h"
#include "qorcoreui_adapter/host/cur_java_vm.h"
#include "qorcoreui_adapter/host/jobj_holder.h"

extern "C" jint JNI_OnLoad(JavaVM* vm, void* reserved);

namespace KIVO::QOR {
namespace {

JNIEnv* g_env = nullptr;

/// A host without any class. Its environment can be had when g_env is set.
class BareHost {
public:
    BareHost() {
        classes_.FindClass = [](JNIEnv*, const char*) { return jclass(); };
        classes_.ExceptionDescribe = [](JNIEnv*) {};
        env.functions = &classes_;
        machine_.GetEnv = [](JavaVM*, void** env, jint) {
            *env = g_env;
            return g_env != nullptr ? JNI_OK : JNI_EVERSION;
        };
        vm.functions = &machine_;
        CurJavaVM::GetInstance()->SetJavaVM(nullptr);
    }
    ~BareHost() {
        CurJavaVM::GetInstance()->SetJavaVM(realVm_);
        JobjHolder::sJavaHelperClass_ = realHelper_;
    }

    JNIEnv env;
    JavaVM vm;

private:
    // Earlier tests in this process may have set it.
    JavaVM* realVm_ = CurJavaVM::GetInstance()->GetJavaVM();
    jclass realHelper_ = std::exchange(JobjHolder::sJavaHelperClass_, nullptr);
    JNINativeInterface_ classes_{};
    JNIInvokeInterface_ machine_{};
};

TEST(LoadHook, RefusesAHostThatItCannotWorkWith) {
    BareHost host;
    g_env = nullptr;
    EXPECT_EQ(JNI_OnLoad(&host.vm, nullptr), JNI_ERR);
    EXPECT_EQ(CurJavaVM::GetInstance()->GetJavaVM(), nullptr);

    g_env = &host.env;
    testing::internal::CaptureStdout();
    EXPECT_EQ(JNI_OnLoad(&host.vm, nullptr), JNI_ERR);
    EXPECT_EQ(testing::internal::GetCapturedStdout(),
              "[ERROR][QOR](Output)(60)VsyncSchedulerAdapter:can not find class.\n"
              "[ERROR][QOR](Output)(60)JobjHolder: the host class CallbackHelper is missing or not "
              "complete.\n");
}

}  // namespace
}  // namespace KIVO::QOR
