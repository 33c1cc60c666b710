#pragma once

#include <jni.h>

namespace KIVO::QOR {

/// Holds the host's Java virtual machine. JNI_OnLoad stores it before any other function of the
/// engine is called.
class CurJavaVM {
public:
    static CurJavaVM* GetInstance();

    void SetJavaVM(JavaVM* vm) { vm_ = vm; }
    /// Returns null in a process without a host.
    JavaVM* GetJavaVM() const { return vm_; }

private:
    JavaVM* vm_ = nullptr;
};

}  // namespace KIVO::QOR
