#pragma once

#include <jni.h>

#include <type_traits>

#include "gtest/gtest.h"

namespace KIVO::QOR {

/// Starts a Java virtual machine in the test's process, with the host classes. It checks every JNI
/// call. The test's own thread is attached to it.
class HostFixture : public testing::Test {
protected:
    HostFixture();
    /// Clears a pending host exception.
    ~HostFixture() override;

    /// Returns whether an exception of this class is pending. Clears any pending exception.
    bool Threw(const char* className);

    /// A replacement for a JNI function, which fails as if the host had no memory left:
    /// calls_.NewString = Fail<jstring>;
    template <typename Result, typename... Parameters>
    static Result Fail(JNIEnv* env, Parameters...) {
        ThrowOutOfMemory(env);
        if constexpr (std::is_pointer_v<Result>) {
            return nullptr;
        } else {
            return JNI_ERR;
        }
    }

    JNIEnv* const env_;
    /// The JNI functions that `env_` calls. A test may replace them.
    JNINativeInterface_ calls_;

private:
    static void ThrowOutOfMemory(JNIEnv* env);
};

}  // namespace KIVO::QOR
