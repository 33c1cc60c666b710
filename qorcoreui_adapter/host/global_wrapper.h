#pragma once

#include <jni.h>

#include <utility>

namespace KIVO::QOR {

/// Keeps a host object alive. It may be copied and destroyed on any thread.
class GlobalWrapper {
public:
    /// `object` may be a local reference, or null.
    explicit GlobalWrapper(jobject object);
    GlobalWrapper(const GlobalWrapper& other) : GlobalWrapper(other.object_) {}
    GlobalWrapper(GlobalWrapper&& other) noexcept
        : object_(std::exchange(other.object_, nullptr)) {}
    ~GlobalWrapper();
    GlobalWrapper& operator=(const GlobalWrapper&) = delete;

    jobject Get() const { return object_; }

private:
    jobject object_ = nullptr;
};

}  // namespace KIVO::QOR
