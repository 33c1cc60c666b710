/*
 * Checks which of two exceptions thrown in a row stays pending, and that a thread without an
 * environment gets log lines instead.
 */
#include "qorcoreui_adapter/host/jni_exceptions.h"

#include <thread>

#include "testing/host_fixture.h"

namespace KIVO::QOR {
namespace {

using JniExceptions = HostFixture;

TEST_F(JniExceptions, FurtherExceptionDoesNotReplacePendingOne) {
    JniThrowQorException("java/lang/IllegalArgumentException", "first");
    // Returns at its ExceptionCheck: JNI does not allow a class lookup while an exception is
    // pending.
    JniThrowQorException("java/lang/ArithmeticException", "second");
    EXPECT_TRUE(Threw("java/lang/IllegalArgumentException"));
}

TEST_F(JniExceptions, UIThreadExceptionReplacesPendingOne) {
    JniThrowQorException("java/lang/IllegalArgumentException", "first");
    JniThrowUIThreadException();
    EXPECT_TRUE(Threw("java/lang/IllegalStateException"));
}

TEST_F(JniExceptions, AreOnlyLoggedOnUnattachedThread) {
    testing::internal::CaptureStdout();
    // A new native thread starts unattached, so GetEnv fails before the made-up class a/B is
    // looked up. The join makes the output complete before it is read.
    std::thread([] {
        JniThrowQorException("a/B", "text");
        JniThrowUIThreadException();
    }).join();
    // The fields (Output)(60) are in every line.
    EXPECT_EQ(testing::internal::GetCapturedStdout(),
              "[ERROR][QOR](Output)(60)JniThrowQorException GetEnv fails with class=a/B and "
              "message=text\n"
              "[ERROR][QOR](Output)(60)JniThrowUIThreadException GetEnv fail.\n");
}

}  // namespace
}  // namespace KIVO::QOR
