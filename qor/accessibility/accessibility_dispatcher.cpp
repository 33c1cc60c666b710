/*
 * Passes events from their senders to one worker thread. SendBarrierfreeEvent appends to the queue
 * under the mutex, and RunExecutor takes from its front. ShutDown sets a flag that is never reset,
 * which ends the loop and refuses later events.
 */
#include "qor/accessibility/accessibility_dispatcher.h"

#include "base/logger.h"

namespace KIVO::QOR {

AccessibilityDispatcher::~AccessibilityDispatcher() {
    ShutDown();
    // Without any event, no thread was started, and joining would throw.
    if (worker_.joinable()) {
        worker_.join();
    }
    LogDebug("BF:~Dispatcher");
}

bool AccessibilityDispatcher::SendBarrierfreeEvent(std::unique_ptr<BarrierfreeEvent> event) {
    const std::lock_guard lock(mutex_);
    if (shutDown_) {
        return false;
    }
    if (!worker_.joinable()) {
        LogDebug("BF:Dispatcher::SendEvent");
        worker_ = std::thread(&AccessibilityDispatcher::RunExecutor, this);
    }
    queue_.push_back(std::move(event));
    changed_.notify_one();
    return true;
}

void AccessibilityDispatcher::ShutDown() {
    const std::lock_guard lock(mutex_);
    shutDown_ = true;
    changed_.notify_one();
}

bool AccessibilityDispatcher::IsShutDown() const {
    const std::lock_guard lock(mutex_);
    return shutDown_;
}

void AccessibilityDispatcher::RunExecutor() {
    while (true) {
        std::unique_lock lock(mutex_);
        changed_.wait(lock, [this] { return shutDown_ || !queue_.empty(); });
        if (shutDown_) {
            break;
        }
        const std::unique_ptr<BarrierfreeEvent> event = std::move(queue_.front());
        queue_.pop_front();
        // Delivery may take long. With the mutex released, senders can go on adding events and
        // ShutDown can set its flag meanwhile.
        lock.unlock();
        if (event == nullptr) {
            LogError("BF:Dispatcher event is nullptr");
        } else {
            deliver_(*event);
        }
    }
    LogDebug("Execute thread exit");
}

}  // namespace KIVO::QOR
