#pragma once

#include <functional>

namespace KIVO::QOR {

/// Sets the callback by which QorThrow reports a fatal error to the host. Its arguments are the
/// name of a host exception class and a message. The callback replaces the previous one. Not
/// thread-safe: call this while the libraries load, before other threads run.
void SetJavaExceptionCallBack(const std::function<void(const char*, const char*)>& callback);

/// Despite its name, throws nothing: logs the error, calls the callback for the host if there is
/// one, and ends the process with exit status 1. For errors after which the engine can't go on.
[[noreturn]] void QorThrow(const char* exceptionClass, const char* message);

}  // namespace KIVO::QOR
