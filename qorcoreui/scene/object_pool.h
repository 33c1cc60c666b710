#pragma once

#include <cstddef>
#include <functional>
#include <memory>
#include <mutex>
#include <vector>

namespace KIVO::QOR {

/// Keeps objects for later use instead of deleting them. Any thread may take and return.
template <typename T>
class ObjectPool {
public:
    /// Beyond `cacheLimit` free objects a returned one is deleted, unless it is among the
    /// `preallocate` first ones, which are made together.
    ObjectPool(size_t cacheLimit, int preallocate) : cacheLimit_(cacheLimit) {
        if (preallocate <= 0) {
            return;
        }
        blockSize_ = static_cast<size_t>(preallocate);
        block_ = std::make_unique<T[]>(blockSize_);
        free_.reserve(blockSize_);
        for (size_t i = blockSize_; i > 0; --i) {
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

    /// A free object as it was returned, or a new one.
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
        const std::less<const T*> before;
        return !before(object, block_.get()) && before(object, block_.get() + blockSize_);
    }

    mutable std::mutex mutex_;
    std::vector<T*> free_;
    size_t cacheLimit_;
    std::unique_ptr<T[]> block_;
    size_t blockSize_ = 0;
};

}  // namespace KIVO::QOR
