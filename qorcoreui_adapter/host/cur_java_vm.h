#pragma once

#include <jni.h>

namespace KIVO::QOR {

/// The host's virtual machine. The load hook stores it before anything else runs.
class CurJavaVM {
public:
    static CurJavaVM* GetInstance();

    void SetJavaVM(JavaVM* vm) { vm_ = vm; }
    /// Null in a process without a host.
    JavaVM* GetJavaVM() const { return vm_; }

private:
    JavaVM* vm_ = nullptr;
};

}  // namespace KIVO::QOR
