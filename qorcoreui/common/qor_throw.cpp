/*
 * Keeps one process-wide callback for the host, and ends the process after a fatal error has gone
 * to the log and then to that callback.
 */
#include "qorcoreui/common/qor_throw.h"

#include <cstdlib>

#include "base/call_if_set.h"
#include "base/logger.h"

namespace KIVO::QOR {
namespace {

std::function<void(const char*, const char*)> g_exceptionCallback;

}  // namespace

void SetJavaExceptionCallBack(const std::function<void(const char*, const char*)>& callback) {
    g_exceptionCallback = callback;
}

void QorThrow(const char* exceptionClass, const char* message) {
    LogError("There is a case for an exception with message '%s' here.", message);
    CallIfSet(g_exceptionCallback, exceptionClass, message);
    // Reached when the callback returns. Unlike abort, this flushes the C streams, so buffered
    // output is still written.
    std::exit(1);
}

}  // namespace KIVO::QOR
