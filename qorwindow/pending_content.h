#pragma once

#include <chrono>
#include <condition_variable>
#include <mutex>
#include <optional>

#include "base/shared_data_pointer.h"

namespace KIVO::QOR {

class UIComponent;

/// Hands the content of a window over to the UI thread, and makes that thread wait for it. Any
/// thread may call these functions.
class PendingContent {
public:
    using Link = SharedDataPointer<UIComponent>;

    /// Stores the content until the UI thread takes it. Replaces pending content. Null is pending
    /// too: it stands for a window without content.
    void Set(UIComponent* content);
    /// Returns the pending content, which is not pending any more. Returns nullopt if there is
    /// none.
    std::optional<Link> Take();

    /// Ends the wait for content.
    void NotifyReady();
    /// Waits for NotifyReady, for at most `timeout`. Only the first call waits.
    void WaitUntilReady(std::chrono::milliseconds timeout);

private:
    std::mutex mutex_;  // guards all members
    std::condition_variable ready_;
    std::optional<Link> content_;
    bool isReady_ = false;
};

}  // namespace KIVO::QOR
