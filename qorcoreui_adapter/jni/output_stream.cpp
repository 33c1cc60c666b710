/*
 * Passes the bytes that Skia writes to a Java stream in pieces that fit the host's byte array.
 * Each piece is copied into the array and then handed to the stream's write method. The class and
 * the method IDs are looked up on first use and kept in the object. An exception after either step
 * is cleared and ends the write with false.
 */
#include "qorcoreui_adapter/jni/output_stream.h"

#include <algorithm>

#include "base/logger.h"

namespace KIVO::QOR {

OutputStream::OutputStream(JNIEnv* env, jobject stream, jbyteArray buffer)
    : env_(env), stream_(stream), buffer_(buffer), bufferLength_(env->GetArrayLength(buffer)) {}

OutputStream::~OutputStream() {
    if (streamClass_ != nullptr) {
        env_->DeleteLocalRef(streamClass_);
    }
}

bool OutputStream::write(const void* data, size_t size) {
    // Without elements in the buffer each chunk would be empty and the loop below would not end.
    // Writing zero bytes is still a success.
    if (!FindMethod(writeMethod_, "write", "([BII)V",
                    "PdfGenerator jni: Get outputStream write method failed") ||
        (size > 0 && bufferLength_ == 0)) {
        return false;
    }
    for (size_t done = 0; done < size;) {
        // With a buffer of 4096 elements, 10000 bytes go out as 4096, 4096 and 1808.
        const auto chunk = static_cast<jsize>(std::min(size - done, bufferLength_));
        env_->SetByteArrayRegion(buffer_, 0, chunk, static_cast<const jbyte*>(data) + done);
        if (ClearException()) {
            LogError("PdfGenerator jni: set array elements occoured Exception");
            return false;
        }
        env_->CallVoidMethod(stream_, writeMethod_, buffer_, 0, chunk);
        if (ClearException()) {
            LogError("PdfGenerator jni: write to outputStream occoured Exception");
            return false;
        }
        done += chunk;
        // Counted per chunk, so after a failed write the total still includes the chunks that the
        // stream accepted.
        bytesWritten_ += chunk;
    }
    return true;
}

void OutputStream::flush() {
    if (FindMethod(flushMethod_, "flush", "()V",
                   "PdfGenerator jni: Get outputStream flush method failed")) {
        env_->CallVoidMethod(stream_, flushMethod_);
        ClearException();
    }
}

bool OutputStream::FindMethod(jmethodID& method, const char* name, const char* signature,
                              const char* message) {
    if (streamClass_ == nullptr) {
        streamClass_ = env_->FindClass("java/io/OutputStream");
    }
    if (streamClass_ == nullptr) {
        LogError("PdfGenerator jni: Get outputStream java class failed");
        return false;
    }
    if (method == nullptr) {
        method = env_->GetMethodID(streamClass_, name, signature);
    }
    if (method == nullptr) {
        LogError("%s", message);
    }
    return method != nullptr;
}

bool OutputStream::ClearException() const {
    if (!env_->ExceptionCheck()) {
        return false;
    }
    // Describing comes before clearing, because it prints the pending exception.
    env_->ExceptionDescribe();
    env_->ExceptionClear();
    return true;
}

}  // namespace KIVO::QOR
