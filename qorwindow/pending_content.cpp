/*
 * Guards two independent states with one mutex: the content slot, which Take empties, and the
 * ready flag, which ends the wait.
 */
#include "qorwindow/pending_content.h"

#include <utility>

#include "qor/component/ui_component.h"

namespace KIVO::QOR {

void PendingContent::Set(UIComponent* content) {
    const std::lock_guard lock(mutex_);
    content_.emplace(content);
}

std::optional<PendingContent::Link> PendingContent::Take() {
    const std::lock_guard lock(mutex_);
    return std::exchange(content_, std::nullopt);
}

void PendingContent::NotifyReady() {
    const std::lock_guard lock(mutex_);
    isReady_ = true;
    ready_.notify_all();
}

void PendingContent::WaitUntilReady(std::chrono::milliseconds timeout) {
    std::unique_lock lock(mutex_);
    // The predicate covers a NotifyReady that came before the wait, and spurious wake-ups.
    ready_.wait_for(lock, timeout, [this] { return isReady_; });
    isReady_ = true;  // so that later calls do not wait
}

}  // namespace KIVO::QOR
