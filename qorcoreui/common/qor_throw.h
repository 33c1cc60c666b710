#pragma once

#include <functional>

namespace KIVO::QOR {

/// What tells the host of a fatal error: it takes the name of a host exception class and a message.
/// Replaces the earlier one. Set it while the libraries load, before other threads run.
void SetJavaExceptionCallBack(const std::function<void(const char*, const char*)>& cb);

/// For an error after which the engine can't go on: logs it, tells the host and ends the process
/// with exit status 1.
[[noreturn]] void QorThrow(const char* exceptionClass, const char* message);

}  // namespace KIVO::QOR
