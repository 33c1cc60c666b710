#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <thread>

#include "qor/device/barrierfree_records.h"

namespace KIVO::QOR {

/// Delivers the events of AccessibilityClient in their order on its own thread, so that the UI
/// thread need not wait for the accessibility service. The first event starts the thread.
class AccessibilityDispatcher {
public:
    explicit AccessibilityDispatcher(std::function<void(const BarrierfreeEvent&)> deliver)
        : deliver_(std::move(deliver)) {}
    /// Shuts down, and waits until the event that is being delivered is done.
    ~AccessibilityDispatcher();

    /// Adds the event to the queue. After ShutDown, drops it and returns false.
    bool SendBarrierfreeEvent(std::unique_ptr<BarrierfreeEvent> event);
    /// Ends the thread. The events in the queue are not delivered.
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
