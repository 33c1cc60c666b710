#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <thread>

#include "qor/device/barrierfree_records.h"

namespace KIVO::QOR {

/// Delivers events in their order on a thread of its own, which starts with the first.
class AccessibilityDispatcher {
public:
    explicit AccessibilityDispatcher(std::function<void(const BarrierfreeEvent&)> deliver)
        : deliver_(std::move(deliver)) {}
    /// Waits for the event that is being delivered.
    ~AccessibilityDispatcher();

    /// False, and the event is dropped, after ShutDown.
    bool SendBarrierfreeEvent(std::unique_ptr<BarrierfreeEvent> event);
    /// The events that wait are not delivered.
    void ShutDown();
    bool IsShutDown() const;

private:
    void RunExecutor();

    const std::function<void(const BarrierfreeEvent&)> deliver_;
    mutable std::mutex mutex_;
    std::condition_variable changed_;
    bool shutDown_ = false;
    std::deque<std::unique_ptr<BarrierfreeEvent>> queue_;
    std::thread worker_;
};

}  // namespace KIVO::QOR
