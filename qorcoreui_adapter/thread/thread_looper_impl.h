#pragma once

#include <condition_variable>
#include <cstdint>
#include <list>
#include <map>
#include <memory>
#include <mutex>

#include "qorcoreui_adapter/thread/thread_looper.h"

namespace KIVO::QOR {

/// The queues of one thread's message loop. It lives as long as its thread.
class ThreadLooperImpl {
public:
    /// The calling thread's loop, made when there is none.
    static std::shared_ptr<ThreadLooperImpl> CreateThreadInstance();
    /// Null when the calling thread has no loop.
    static std::shared_ptr<ThreadLooperImpl> GetThreadInstance();

    void PostMessage(const std::shared_ptr<ThreadLooperMessage>& message, int param);
    /// Queues a message once for each moment.
    void PostMessage(long long delayNs, const std::shared_ptr<ThreadLooperMessage>& message,
                     int param);
    void RemoveMessages(const std::shared_ptr<ThreadLooperMessage>& message);
    void WakeUp();

    // For the owning thread, as ThreadLooper has them.
    void ProcessOneMessage(int timeoutMs);
    void ProcessAllMessages(int timeoutMs);

private:
    struct Entry {
        std::shared_ptr<ThreadLooperMessage> message;
        int param;
    };
    bool HaveDelayedMessageToProcess() const;
    /// Ends when there is a message to process, after a WakeUp, or when the time is over.
    void WaitForMessage(int timeoutMs, std::unique_lock<std::mutex>& lock);
    /// False when there was none. Gives the lock back before the message runs.
    bool ProcessOneMessageInternal(std::unique_lock<std::mutex>& lock);

    std::mutex mutex_;  // guards all that follows
    std::condition_variable changed_;
    std::multimap<int64_t, Entry> delayed_;  // by their deadlines, equal ones as they came
    std::list<Entry> immediate_;
    bool wake_ = false;
};

}  // namespace KIVO::QOR
