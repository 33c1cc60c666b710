#include <jni.h>

#include <utility>

#include "gtest/gtest.h"
#include "qorcoreui_adapter/host/cur_java_vm.h"
#include "qorcoreui_adapter/host/jobj_holder.h"

extern "C" jint JNI_OnLoad(JavaVM* vm, void* reserved);

namespace KIVO::QOR {
namespace {

JNIEnv* g_env = nullptr;

/// A virtual machine that finds no class. Its GetEnv returns g_env, and fails while that is null.
class BareHost {
public:
    BareHost() {
        envFunctions_.FindClass = [](JNIEnv*, const char*) { return jclass(); };
        envFunctions_.ExceptionDescribe = [](JNIEnv*) {};
        env.functions = &envFunctions_;
        vmFunctions_.GetEnv = [](JavaVM*, void** env, jint) {
            *env = g_env;
            return g_env != nullptr ? JNI_OK : JNI_EVERSION;
        };
        vm.functions = &vmFunctions_;
        CurJavaVM::GetInstance()->SetJavaVM(nullptr);
    }
    ~BareHost() {
        CurJavaVM::GetInstance()->SetJavaVM(realVm_);
        JobjHolder::sJavaHelperClass_ = realHelper_;
    }

    JNIEnv env;
    JavaVM vm;

private:
    // Earlier tests in this process may have set these. The destructor restores them.
    JavaVM* realVm_ = CurJavaVM::GetInstance()->GetJavaVM();
    jclass realHelper_ = std::exchange(JobjHolder::sJavaHelperClass_, nullptr);
    JNINativeInterface_ envFunctions_{};
    JNIInvokeInterface_ vmFunctions_{};
};

TEST(LoadHook, FailsWithoutJniEnvironment) {
    BareHost host;
    g_env = nullptr;
    EXPECT_EQ(JNI_OnLoad(&host.vm, /*reserved=*/nullptr), JNI_ERR);
    EXPECT_EQ(CurJavaVM::GetInstance()->GetJavaVM(), nullptr);
}

TEST(LoadHook, FailsAndLogsWithoutHostClasses) {
    BareHost host;
    g_env = &host.env;
    testing::internal::CaptureStdout();
    EXPECT_EQ(JNI_OnLoad(&host.vm, /*reserved=*/nullptr), JNI_ERR);
    // The fields (Output)(60) are in every line.
    EXPECT_EQ(testing::internal::GetCapturedStdout(),
              "[ERROR][QOR](Output)(60)VsyncSchedulerAdapter:can not find class.\n"
              "[ERROR][QOR](Output)(60)JobjHolder: the host class CallbackHelper is missing or not "
              "complete.\n");
}

}  // namespace
}  // namespace KIVO::QOR
