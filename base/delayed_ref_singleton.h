#pragma once

#include <atomic>
#include <mutex>

namespace KIVO::QOR {

/// Holds one object of type T for the whole process. The first GetInstance creates it. It is never
/// destroyed, since other threads may still use it while the process ends.
template <typename T>
class DelayedRefSingleton {
public:
    static T* GetInstance() {
        T* instance = instance_.load(std::memory_order_acquire);
        if (instance == nullptr) {
            std::lock_guard<std::mutex> lock(mutex_);
            instance = instance_.load(std::memory_order_relaxed);
            if (instance == nullptr) {
                instance = new T();
                instance_.store(instance, std::memory_order_release);
            }
        }
        return instance;
    }

private:
    inline static std::atomic<T*> instance_{nullptr};
    inline static std::mutex mutex_;
};

}  // namespace KIVO::QOR
