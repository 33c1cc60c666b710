#pragma once

#include <cstddef>
#include <functional>
#include <memory>
#include <mutex>
#include <vector>

namespace KIVO::QOR {

/// Keeps objects for later use instead of deleting them. All threads may take and return objects.
template <typename T>
class ObjectPool {
public:
    /// Creates `preallocate` objects, which live as long as the pool. GetObject creates further
    /// ones when none is free. Such a further object is deleted when it is returned, if
    /// `cacheLimit` objects are free already.
    ObjectPool(size_t cacheLimit, int preallocate) : cacheLimit_(cacheLimit) {
        if (preallocate <= 0) {
            return;
        }
        blockSize_ = static_cast<size_t>(preallocate);
        block_ = std::make_unique<T[]>(blockSize_);
        free_.reserve(blockSize_);
        for (size_t i = blockSize_; i > 0; --i) {  // GetObject takes the last free object first
            free_.push_back(&block_[i - 1]);
        }
    }
    ~ObjectPool() {
        for (T* object : free_) {
            if (!IsInBlock(object)) {
                delete object;
            }
        }
    }
    ObjectPool(const ObjectPool&) = delete;
    ObjectPool& operator=(const ObjectPool&) = delete;

    /// Returns a free object in the state in which it was returned, or a new object.
    T* GetObject() {
        const std::lock_guard lock(mutex_);
        if (free_.empty()) {
            return new T();
        }
        T* object = free_.back();
        free_.pop_back();
        return object;
    }

    void ReleaseObject(T* object) {
        const std::lock_guard lock(mutex_);
        if (free_.size() < cacheLimit_ || IsInBlock(object)) {
            free_.push_back(object);
            return;
        }
        delete object;
    }

    size_t GetFreeCount() const {
        const std::lock_guard lock(mutex_);
        return free_.size();
    }

private:
    bool IsInBlock(const T* object) const {
        const std::less<const T*> before;  // `<` is unspecified for objects outside the block
        return !before(object, block_.get()) && before(object, block_.get() + blockSize_);
    }

    mutable std::mutex mutex_;
    std::vector<T*> free_;
    size_t cacheLimit_;
    std::unique_ptr<T[]> block_;  // the preallocated objects
    size_t blockSize_ = 0;
};

}  // namespace KIVO::QOR
