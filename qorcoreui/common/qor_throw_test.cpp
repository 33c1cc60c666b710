/*
 * Lets QorThrow end the child process of a death test, then checks the exit status and the text
 * that the child wrote.
 */
#include "qorcoreui/common/qor_throw.h"

#include <unistd.h>

#include <cstdio>
#include <string>

#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

// A death test checks only the standard error output. The log goes to standard output.
void ThrowWithLogOnStandardError() {
    // From here on, both streams write to the same place, so one pattern can check the log and the
    // host's output.
    dup2(STDERR_FILENO, STDOUT_FILENO);
    QorThrow("java/lang/IllegalStateException", "no surface");
}

// A regular expression: the brackets and the final dot are escaped, and `.*` skips what the logger
// puts before the message.
constexpr char LOG_LINE[] =
    "\\[ERROR\\]\\[QOR\\].*There is a case for an exception with message 'no surface' here\\.\n";

TEST(QorThrowDeathTest, LogsAndEndsTheProcess) {
    EXPECT_EXIT(ThrowWithLogOnStandardError(), testing::ExitedWithCode(1), LOG_LINE);
}

TEST(QorThrowDeathTest, CallsTheHostBeforeTheProcessEnds) {
    SetJavaExceptionCallBack([](const char* exceptionClass, const char* message) {
        std::fprintf(stderr, "host: %s: %s", exceptionClass, message);
    });
    // The joined pattern also checks the order: the log line has to come right before the text of
    // the callback.
    EXPECT_EXIT(ThrowWithLogOnStandardError(), testing::ExitedWithCode(1),
                std::string(LOG_LINE) + "host: java/lang/IllegalStateException: no surface");
}

}  // namespace
}  // namespace KIVO::QOR
