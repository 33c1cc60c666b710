#pragma once

#include <jni.h>

#include <cstdint>

#include "include/core/SkStream.h"

namespace KIVO::QOR {

/// Passes bytes on to a stream of the host, through an array of the host. What the stream throws is
/// described and cleared. Lives within one native call.
class OutputStream : public SkWStream {
public:
    /// Neither may be null.
    OutputStream(JNIEnv* env, jobject stream, jbyteArray buffer);
    ~OutputStream() override;

    /// False when the host threw, or when the array has no room for a byte.
    bool write(const void* data, size_t size) override;
    void flush() override;
    size_t bytesWritten() const override { return written_; }

private:
    /// Looks it up the first time. False, with a log line, when it is missing.
    bool FindMethod(jmethodID& method, const char* name, const char* signature,
                    const char* message);
    bool ClearException() const;

    JNIEnv* env_;
    jobject stream_;
    jbyteArray buffer_;
    size_t bufferLength_;
    uint64_t written_ = 0;
    jclass class_ = nullptr;
    jmethodID write_ = nullptr;
    jmethodID flush_ = nullptr;
};

}  // namespace KIVO::QOR
