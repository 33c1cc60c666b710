#pragma once

#include <jni.h>

#include <cstdint>

#include "include/core/SkStream.h"

namespace KIVO::QOR {

/// Writes a PDF document to a java.io.OutputStream, through a byte array of the host. Prints and
/// clears the exceptions that the stream throws. Must be destroyed before the native that has
/// created it returns, because it uses that native's local references.
class OutputStream : public SkWStream {
public:
    /// `stream` and `buffer` may not be null.
    OutputStream(JNIEnv* env, jobject stream, jbyteArray buffer);
    ~OutputStream() override;

    /// Returns false if the host has thrown an exception, or if the buffer has no elements.
    bool write(const void* data, size_t size) override;
    void flush() override;
    size_t bytesWritten() const override { return bytesWritten_; }

private:
    /// Looks up the method if `method` is still null. If it is missing, logs `message` and returns
    /// false.
    bool FindMethod(jmethodID& method, const char* name, const char* signature,
                    const char* message);
    /// Prints and clears the pending exception. Returns false if there is none. Unlike
    /// ClearHostException, always prints a StackOverflowError at once.
    bool ClearException() const;

    JNIEnv* env_;
    jobject stream_;
    jbyteArray buffer_;
    size_t bufferLength_;
    uint64_t bytesWritten_ = 0;
    jclass streamClass_ = nullptr;
    jmethodID writeMethod_ = nullptr;
    jmethodID flushMethod_ = nullptr;
};

}  // namespace KIVO::QOR
