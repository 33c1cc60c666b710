#include "testing/host_fixture.h"

#include <dlfcn.h>

#include <stdexcept>
#include <string>

#include "qorcoreui_adapter/host/cur_java_vm.h"
#include "qorcoreui_adapter/host/jobj_holder.h"

/// Called by the leak sanitizer when the process ends. Turns it off if there is a virtual machine,
/// because it can't examine the threads of one.
extern "C" int __lsan_is_turned_off() {
    return KIVO::QOR::CurJavaVM::GetInstance()->GetJavaVM() != nullptr;
}

/// Called by the thread sanitizer when the process starts. Makes it ignore data races inside the
/// virtual machine.
extern "C" const char* __tsan_default_suppressions() {
    return "race:libjvm.so\n";
}

namespace KIVO::QOR {
namespace {

/// The JNI functions of the virtual machine, without the replacements of a test. Set when the
/// virtual machine starts.
const JNINativeInterface_* g_hostCalls = nullptr;

/// Starts the virtual machine and returns the environment of this thread. A process can do so only
/// once: the virtual machine stays until the process ends. QOR_JVM and QOR_HOST_CLASSES are paths
/// that cmake/targets.cmake defines.
JNIEnv* StartVirtualMachine() {
    void* library = dlopen(QOR_JVM, RTLD_NOW);
    if (library == nullptr) {
        throw std::runtime_error(dlerror());
    }
    const auto create =
        reinterpret_cast<decltype(&JNI_CreateJavaVM)>(dlsym(library, "JNI_CreateJavaVM"));
    std::string classPath = "-Djava.class.path=" QOR_HOST_CLASSES;
    std::string check = "-Xcheck:jni";
    JavaVMOption options[] = {{classPath.data(), nullptr}, {check.data(), nullptr}};
    JavaVMInitArgs arguments{JNI_VERSION_1_6, /*nOptions=*/2, options,
                             /*ignoreUnrecognized=*/JNI_FALSE};
    JavaVM* vm = nullptr;
    JNIEnv* env = nullptr;
    if (create(&vm, reinterpret_cast<void**>(&env), &arguments) != JNI_OK) {
        throw std::runtime_error("no virtual machine");
    }
    CurJavaVM::GetInstance()->SetJavaVM(vm);
    JobjHolder::Initialize(env);
    g_hostCalls = env->functions;
    return env;
}

}  // namespace

HostFixture::HostFixture()
    : env_([] {
          static JNIEnv* const env = StartVirtualMachine();
          return env;
      }()),
      calls_(*g_hostCalls) {
    // The end of this frame releases the test's local references.
    env_->PushLocalFrame(/*capacity=*/32);
    env_->functions = &calls_;
}

HostFixture::~HostFixture() {
    env_->functions = g_hostCalls;
    env_->ExceptionClear();
    env_->PopLocalFrame(/*result=*/nullptr);
}

void HostFixture::ThrowOutOfMemory(JNIEnv* env) {
    env->ThrowNew(g_hostCalls->FindClass(env, "java/lang/OutOfMemoryError"), "thrown by a test");
}

bool HostFixture::Threw(const char* className) {
    jthrowable exception = env_->ExceptionOccurred();
    env_->ExceptionClear();
    return exception != nullptr && env_->IsInstanceOf(exception, env_->FindClass(className));
}

}  // namespace KIVO::QOR
