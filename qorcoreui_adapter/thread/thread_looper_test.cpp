#include "qorcoreui_adapter/thread/thread_looper.h"

#include <chrono>
#include <future>
#include <limits>
#include <string>
#include <thread>
#include <utility>
#include <vector>

#include "base/clock.h"
#include "gmock/gmock.h"
#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

using std::chrono::milliseconds;

constexpr long long MS = 1'000'000;  // in nanoseconds

class ThreadLooperTest : public testing::Test {
protected:
    ThreadLooperTest() { SteadyClock::Set(0); }
    ~ThreadLooperTest() override {
        // All tests use the loop of this thread, so none may leave a task there.
        for (const auto& message : messages_) {
            handler_->CancelTask(message);
        }
        SteadyClock::Release();
    }

    /// Returns a message that writes `letter`.
    std::shared_ptr<ThreadLooperMessage> Writes(char letter) {
        messages_.push_back(handler_->CreateTask([this, letter] { written_ += letter; }));
        return messages_.back();
    }

    void Post(const std::shared_ptr<ThreadLooperMessage>& message) {
        handler_->PostTask(message, /*param=*/0);
    }

    void PostDelayed(long long delayNs, const std::shared_ptr<ThreadLooperMessage>& message) {
        handler_->PostTask(delayNs, message, /*param=*/0);
    }

    /// Moves the clock and runs all tasks that are due. Returns the letters that they have written.
    std::string ProcessUntil(long long timeNs) {
        SteadyClock::Set(timeNs);
        handler_->PostTask([] {});  // or the loop would wait for a first task
        looper_->ProcessAllMessages(/*timeoutMs=*/-1);
        return std::exchange(written_, "");
    }

    std::unique_ptr<ThreadLooper> looper_ = ThreadLooper::Create();
    std::unique_ptr<ThreadHandler> handler_ = looper_->GetHandler();
    std::vector<std::shared_ptr<ThreadLooperMessage>> messages_;
    std::string written_;
};

TEST_F(ThreadLooperTest, ImmediateTasksRunInOrderBeforeDueTasks) {
    PostDelayed(5 * MS, Writes('c'));
    PostDelayed(3 * MS, Writes('b'));
    PostDelayed(std::numeric_limits<long long>::max(), Writes('x'));
    Post(Writes('1'));
    Post(Writes('2'));
    EXPECT_EQ(ProcessUntil(2 * MS), "12");

    SteadyClock::Set(4 * MS);
    Post(Writes('a'));
    EXPECT_EQ(ProcessUntil(4 * MS), "ab");
    EXPECT_EQ(ProcessUntil(5 * MS), "c");
}

TEST_F(ThreadLooperTest, MessagePostedTwiceForSameTimeRunsOnce) {
    const auto message = Writes('a');
    PostDelayed(MS, message);
    PostDelayed(MS, message);
    PostDelayed(2 * MS, message);
    EXPECT_EQ(ProcessUntil(3 * MS), "aa");  // once for each of the two times
}

TEST_F(ThreadLooperTest, CancelTaskRemovesAllPostsOfMessage) {
    const auto cancelled = Writes('x');
    Post(cancelled);
    Post(Writes('a'));
    Post(cancelled);
    PostDelayed(MS, cancelled);
    PostDelayed(MS, Writes('b'));
    handler_->CancelTask(cancelled);
    EXPECT_EQ(ProcessUntil(MS), "ab");
}

TEST_F(ThreadLooperTest, TaskReceivesParameter) {
    int received = 0;
    handler_->PostTask(handler_->CreateTask([&](int param) { received = param; }), /*param=*/7);
    ProcessUntil(0);
    EXPECT_EQ(received, 7);
}

TEST_F(ThreadLooperTest, MessageWithoutFunctionDoesNothing) {
    handler_->PostTask(handler_->CreateTask(std::function<void(int)>()), /*param=*/7);
    EXPECT_EQ(ProcessUntil(0), "");
}

TEST_F(ThreadLooperTest, ProcessOneMessageWithZeroTimeoutRunsOnlyDueTask) {
    Post(Writes('a'));
    looper_->ProcessOneMessage(/*timeoutMs=*/0);
    EXPECT_EQ(written_, "a");
    PostDelayed(MS, Writes('b'));
    looper_->ProcessOneMessage(/*timeoutMs=*/0);
    EXPECT_EQ(written_, "a");
}

TEST_F(ThreadLooperTest, ProcessAllMessagesWithZeroTimeoutRunsNoTask) {
    Post(Writes('a'));
    looper_->ProcessAllMessages(/*timeoutMs=*/0);
    EXPECT_EQ(written_, "");
}

TEST_F(ThreadLooperTest, ProcessAllMessagesRunsUntilTimeout) {
    handler_->PostTask([] {});
    const auto before = std::chrono::steady_clock::now();
    looper_->ProcessAllMessages(/*timeoutMs=*/20);
    // It ends when less than 1 ms is left.
    EXPECT_GE(std::chrono::steady_clock::now() - before, milliseconds(19));
}

TEST_F(ThreadLooperTest, FinishedTaskIsReleased) {
    const std::weak_ptr<ThreadLooperMessage> message = handler_->PostTask([] {});
    looper_->ProcessAllMessages(/*timeoutMs=*/20);
    EXPECT_TRUE(message.expired());
}

TEST_F(ThreadLooperTest, WakeUpDuringTaskEndsNextWait) {
    handler_->PostTask([this] { looper_->WakeUp(); });
    looper_->ProcessOneMessage(/*timeoutMs=*/-1);
    looper_->ProcessOneMessage(/*timeoutMs=*/-1);  // would hang without the wake-up
    const auto before = std::chrono::steady_clock::now();
    looper_->ProcessOneMessage(/*timeoutMs=*/20);  // the first wait has used the wake-up
    EXPECT_GE(std::chrono::steady_clock::now() - before, milliseconds(20));
}

TEST_F(ThreadLooperTest, DelayedTaskPostedDuringWaitRunsInTime) {
    SteadyClock::Release();
    PostDelayed(60'000 * MS, Writes('x'));
    const auto before = std::chrono::steady_clock::now();
    std::thread poster([this] {
        std::this_thread::sleep_for(milliseconds(10));
        PostDelayed(10 * MS, Writes('a'));
    });
    looper_->ProcessOneMessage(/*timeoutMs=*/-1);
    // 10 ms until the post, and 10 ms of delay.
    EXPECT_GE(std::chrono::steady_clock::now() - before, milliseconds(20));
    EXPECT_EQ(written_, "a");
    poster.join();
}

TEST_F(ThreadLooperTest, EndOfThreadDestroysWaitingTasks) {
    std::weak_ptr<ThreadLooperMessage> message;
    std::thread([&] {
        message = ThreadLooper::Create()->GetHandler()->PostTask([] {});
        EXPECT_FALSE(message.expired());
    }).join();
    EXPECT_TRUE(message.expired());
}

TEST_F(ThreadLooperTest, HandlerWithoutLoopOnlyLogs) {
    std::unique_ptr<ThreadHandler> neverValid;
    std::unique_ptr<ThreadHandler> noLongerValid;
    std::thread([&] {
        neverValid = ThreadHandler::Create();  // the thread has no loop yet
        noLongerValid = ThreadLooper::Create()->GetHandler();
        EXPECT_TRUE(noLongerValid->IsValid());
    }).join();  // the loop ends with the thread
    for (ThreadHandler* handler : {neverValid.get(), noLongerValid.get()}) {
        EXPECT_FALSE(handler->IsValid());
        testing::internal::CaptureStdout();
        const auto message = handler->PostTask([] { FAIL(); });
        handler->CancelTask(message);
        // One line for PostTask, and one for CancelTask.
        EXPECT_EQ(testing::internal::GetCapturedStdout(),
                  "[ERROR][QOR](Output)(60)ThreadHandlerGeneric:looper_ is null.\n"
                  "[ERROR][QOR](Output)(60)ThreadHandlerGeneric:looper_ is null.\n");
    }
}

}  // namespace
}  // namespace KIVO::QOR
