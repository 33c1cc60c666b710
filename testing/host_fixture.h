#pragma once

#include <jni.h>

#include <type_traits>

#include "gtest/gtest.h"

namespace KIVO::QOR {

/// Tests with a host: a virtual machine in the test's process that knows the host classes and
/// checks every call. The test's own thread belongs to it.
class HostFixture : public testing::Test {
protected:
    HostFixture();
    /// Drops a host exception that the test left.
    ~HostFixture() override;

    /// Whether an exception of this class is under way. Ends it.
    bool Threw(const char* className);

    /// A call that fails as the host's do when it has no memory: calls_.NewString = Fail<jstring>;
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
    /// What the test's thread calls through `env_`. A test may replace entries.
    JNINativeInterface_ calls_;

private:
    static void ThrowOutOfMemory(JNIEnv* env);
};

}  // namespace KIVO::QOR
