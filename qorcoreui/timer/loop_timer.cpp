/*
 * Posts a delayed message whose lambda captures the timer, so Start and the destructor first
 * cancel a pending one through Stop.
 */
#include "qorcoreui/timer/loop_timer.h"

#include <utility>

#include "qorcoreui_adapter/thread/thread_looper.h"

namespace KIVO::QOR {

LoopTimer::LoopTimer() = default;

LoopTimer::~LoopTimer() {
    Stop();
}

void LoopTimer::Start(std::chrono::nanoseconds delay, std::function<void()> task) {
    Stop();
    handler_ = ThreadHandler::Create();
    message_ = ThreadHandler::StaticCreateTask([this, task = std::move(task)] {
        // Must come before the task, which may destroy the timer or set a new message by calling
        // Start.
        message_ = nullptr;  // the loop keeps the message alive while it runs
        task();
    });
    handler_->PostTask(delay.count(), message_, /*param=*/0);
}

void LoopTimer::Stop() {
    if (message_ != nullptr) {
        handler_->CancelTask(std::exchange(message_, nullptr));
    }
}

}  // namespace KIVO::QOR
