#pragma once

#include <condition_variable>
#include <cstdint>
#include <list>
#include <map>
#include <memory>
#include <mutex>

#include "qorcoreui_adapter/thread/thread_looper.h"

namespace KIVO::QOR {

/// The message loop of one thread, with its queues. It is destroyed when the thread ends.
class ThreadLooperImpl {
public:
    /// Returns the loop of the calling thread. Creates it if there is none.
    static std::shared_ptr<ThreadLooperImpl> CreateThreadInstance();
    /// Returns the loop of the calling thread, or null if there is none.
    static std::shared_ptr<ThreadLooperImpl> GetThreadInstance();

    void PostMessage(const std::shared_ptr<ThreadLooperMessage>& message, int param);
    /// Queues the message for later, unless it is already queued for the same nanosecond.
    void PostMessage(long long delayNs, const std::shared_ptr<ThreadLooperMessage>& message,
                     int param);
    void RemoveMessages(const std::shared_ptr<ThreadLooperMessage>& message);
    void WakeUp();

    // See the functions of the same name in ThreadLooper. Only the thread of the loop may call
    // them.
    void ProcessOneMessage(int timeoutMs);
    void ProcessAllMessages(int timeoutMs);

private:
    struct Entry {
        std::shared_ptr<ThreadLooperMessage> message;
        int param;
    };
    bool HaveDelayedMessageToProcess() const;
    /// Waits until there is a message to process, WakeUp is called or the timeout is over. Unlocks
    /// `lock` while it waits.
    void WaitForMessage(int timeoutMs, std::unique_lock<std::mutex>& lock);
    /// Unlocks `lock` and runs the next message. Returns false, with `lock` still locked, if there
    /// is none.
    bool ProcessOneMessageInternal(std::unique_lock<std::mutex>& lock);
    /// Waits for a message, and then runs messages until none is due.
    void ProcessUntilNoneIsDue();
    /// Waits for messages and runs them until the timeout is over.
    void ProcessUntilTimeout(int timeoutMs);

    std::mutex mutex_;  // guards the fields below
    std::condition_variable changed_;
    std::multimap<int64_t, Entry> delayed_;  // by deadline, equal ones in the order of posting
    std::list<Entry> immediate_;
    bool wake_ = false;  // set by WakeUp, until a wait ends
};

}  // namespace KIVO::QOR
