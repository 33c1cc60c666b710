#include "qorcoreui_adapter/thread/thread_looper.h"

#include <chrono>
#include <future>
#include <limits>
#include <string>
#include <thread>

#include "base/clock.h"
#include "gmock/gmock.h"
#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

using std::chrono::milliseconds;

constexpr long long MS = 1'000'000;

class ThreadLooperTest : public testing::Test {
protected:
    ThreadLooperTest() { SteadyClock::Set(0); }
    ~ThreadLooperTest() override {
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

    /// Moves the clock and runs all tasks that are due. Returns the letters that they have written.
    std::string ProcessUntil(long long timeNs) {
        SteadyClock::Set(timeNs);
        handler_->PostTask([] {});  // or the loop would wait for a first task
        looper_->ProcessAllMessages(-1);
        return std::exchange(written_, "");
    }

    std::unique_ptr<ThreadLooper> looper_ = ThreadLooper::Create();
    std::unique_ptr<ThreadHandler> handler_ = looper_->GetHandler();
    std::vector<std::shared_ptr<ThreadLooperMessage>> messages_;
    std::string written_;
};

TEST_F(ThreadLooperTest, ImmediateTasksRunInOrderBeforeDueTasks) {
    handler_->PostTask(5 * MS, Writes('c'), 0);
    handler_->PostTask(3 * MS, Writes('b'), 0);
    handler_->PostTask(std::numeric_limits<long long>::max(), Writes('x'), 0);
    handler_->PostTask(Writes('1'), 0);
    handler_->PostTask(Writes('2'), 0);
    EXPECT_EQ(ProcessUntil(2 * MS), "12");

    SteadyClock::Set(4 * MS);
    handler_->PostTask(Writes('a'), 0);
    EXPECT_EQ(ProcessUntil(4 * MS), "ab");
    EXPECT_EQ(ProcessUntil(5 * MS), "c");
}

TEST_F(ThreadLooperTest, MessagePostedTwiceForSameTimeRunsOnce) {
    const auto message = Writes('a');
    handler_->PostTask(MS, message, 0);
    handler_->PostTask(MS, message, 0);
    handler_->PostTask(2 * MS, message, 0);
    EXPECT_EQ(ProcessUntil(3 * MS), "aa");  // once for each of the two times
}

TEST_F(ThreadLooperTest, CancelTaskRemovesAllPostsOfMessage) {
    const auto cancelled = Writes('x');
    handler_->PostTask(cancelled, 0);
    handler_->PostTask(Writes('a'), 0);
    handler_->PostTask(cancelled, 0);
    handler_->PostTask(MS, cancelled, 0);
    handler_->PostTask(MS, Writes('b'), 0);
    handler_->CancelTask(cancelled);
    EXPECT_EQ(ProcessUntil(MS), "ab");
}

TEST_F(ThreadLooperTest, TaskReceivesParameter) {
    int received = 0;
    handler_->PostTask(handler_->CreateTask([&](int param) { received = param; }), 7);
    handler_->PostTask(handler_->CreateTask(std::function<void(int)>()), 7);  // does nothing
    ProcessUntil(0);
    EXPECT_EQ(received, 7);
}

TEST_F(ThreadLooperTest, ZeroTimeoutDoesNotWait) {
    handler_->PostTask(Writes('a'), 0);
    looper_->ProcessAllMessages(0);  // runs no task, not even one that is due
    EXPECT_EQ(written_, "");
    looper_->ProcessOneMessage(0);
    EXPECT_EQ(written_, "a");
    handler_->PostTask(MS, Writes('b'), 0);
    looper_->ProcessOneMessage(0);
    EXPECT_EQ(written_, "a");
}

TEST_F(ThreadLooperTest, ProcessAllMessagesRunsUntilTimeout) {
    handler_->PostTask([] {});
    const auto before = std::chrono::steady_clock::now();
    looper_->ProcessAllMessages(20);
    // It ends when less than 1 ms is left.
    EXPECT_GE(std::chrono::steady_clock::now() - before, milliseconds(19));
}

TEST_F(ThreadLooperTest, FinishedTaskIsReleased) {
    const std::weak_ptr<ThreadLooperMessage> message = handler_->PostTask([] {});
    looper_->ProcessAllMessages(20);
    EXPECT_TRUE(message.expired());
}

TEST_F(ThreadLooperTest, WakeUpDuringTaskEndsNextWait) {
    handler_->PostTask([this] { looper_->WakeUp(); });
    looper_->ProcessOneMessage(-1);
    looper_->ProcessOneMessage(-1);  // would hang without the wake-up
    const auto before = std::chrono::steady_clock::now();
    looper_->ProcessOneMessage(20);  // the first wait has used the wake-up
    EXPECT_GE(std::chrono::steady_clock::now() - before, milliseconds(20));
}

TEST_F(ThreadLooperTest, DelayedTaskPostedDuringWaitRunsInTime) {
    SteadyClock::Release();
    handler_->PostTask(60'000 * MS, Writes('x'), 0);
    const auto before = std::chrono::steady_clock::now();
    std::thread poster([this] {
        std::this_thread::sleep_for(milliseconds(10));
        handler_->PostTask(10 * MS, Writes('a'), 0);
    });
    looper_->ProcessOneMessage(-1);
    // 10 ms until the post, and 10 ms of delay.
    EXPECT_GE(std::chrono::steady_clock::now() - before, milliseconds(20));
    EXPECT_EQ(written_, "a");
    poster.join();
}

TEST_F(ThreadLooperTest, HandlerOnlyLogsAfterItsLoopHasEnded) {
    std::unique_ptr<ThreadHandler> handler;
    std::unique_ptr<ThreadHandler> handlerWithoutLoop;
    auto capture = std::make_shared<int>();
    const std::weak_ptr<int> weakCapture = capture;
    std::thread([&, capture = std::move(capture)]() mutable {
        handlerWithoutLoop = ThreadHandler::Create();  // the thread has no loop yet
        handler = ThreadLooper::Create()->GetHandler();
        EXPECT_TRUE(handler->IsValid());
        handler->PostTask([capture = std::move(capture)] {});
    }).join();
    EXPECT_TRUE(weakCapture.expired());  // the loop has destroyed the task
    for (const auto& invalidHandler : {std::ref(handlerWithoutLoop), std::ref(handler)}) {
        EXPECT_FALSE(invalidHandler.get()->IsValid());
        testing::internal::CaptureStdout();
        const auto message = invalidHandler.get()->PostTask([] { FAIL(); });
        invalidHandler.get()->CancelTask(message);
        // One line for PostTask, and one for CancelTask.
        EXPECT_EQ(testing::internal::GetCapturedStdout(),
                  "[ERROR][QOR](Output)(60)ThreadHandlerGeneric:looper_ is null.\n"
                  "[ERROR][QOR](Output)(60)ThreadHandlerGeneric:looper_ is null.\n");
    }
}

}  // namespace
}  // namespace KIVO::QOR
