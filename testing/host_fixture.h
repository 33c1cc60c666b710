#pragma once

#include <jni.h>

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

    JNIEnv* const env_;
};

}  // namespace KIVO::QOR
