#pragma once

#include <memory>

namespace KIVO::QOR {

/// A member that few objects ever set. Until the first `Edit`, it reads as a default value and
/// takes no more memory than a pointer.
template <typename T>
class RarelySet {
public:
    const T& operator*() const { return own_ != nullptr ? *own_ : GetDefault(); }
    const T* operator->() const { return &**this; }

    /// Returns the object's own value, which the first call creates.
    T& Edit() {
        if (own_ == nullptr) {
            own_ = std::make_unique<T>();
        }
        return *own_;
    }
    void Reset() { own_.reset(); }

private:
    static const T& GetDefault() {
        // Never destroyed: it may be read while the process ends.
        static const T* const DEFAULT = new T();
        return *DEFAULT;
    }

    std::unique_ptr<T> own_;
};

}  // namespace KIVO::QOR
