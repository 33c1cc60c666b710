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

    std::shared_ptr<ThreadLooperMessage> Writes(char letter) {
        messages_.push_back(handler_->CreateTask([this, letter] { written_ += letter; }));
        return messages_.back();
    }

    std::string ProcessUntil(long long timeNs) {
        SteadyClock::Set(timeNs);
        handler_->PostTask([] {});
        looper_->ProcessAllMessages(-1);
        return std::exchange(written_, "");
    }

    std::unique_ptr<ThreadLooper> looper_ = ThreadLooper::Create();
    std::unique_ptr<ThreadHandler> handler_ = looper_->GetHandler();
    std::vector<std::shared_ptr<ThreadLooperMessage>> messages_;
    std::string written_;
};

TEST_F(ThreadLooperTest, RunsWhatIsImmediateInOrderAndBeforeWhatIsDue) {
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

TEST_F(ThreadLooperTest, QueuesAMessageOnceForOneMoment) {
    const auto message = Writes('a');
    handler_->PostTask(MS, message, 0);
    handler_->PostTask(MS, message, 0);
    handler_->PostTask(2 * MS, message, 0);
    EXPECT_EQ(ProcessUntil(3 * MS), "aa");
}

TEST_F(ThreadLooperTest, CancellingTakesBackEveryOccurrenceOfOneMessage) {
    const auto cancelled = Writes('x');
    handler_->PostTask(cancelled, 0);
    handler_->PostTask(Writes('a'), 0);
    handler_->PostTask(cancelled, 0);
    handler_->PostTask(MS, cancelled, 0);
    handler_->PostTask(MS, Writes('b'), 0);
    handler_->CancelTask(cancelled);
    EXPECT_EQ(ProcessUntil(MS), "ab");
}

TEST_F(ThreadLooperTest, HandsTheParameterToTheTask) {
    int received = 0;
    handler_->PostTask(handler_->CreateTask([&](int param) { received = param; }), 7);
    handler_->PostTask(handler_->CreateTask(std::function<void(int)>()), 7);
    ProcessUntil(0);
    EXPECT_EQ(received, 7);
}

TEST_F(ThreadLooperTest, WithoutTimeProcessesNothing) {
    handler_->PostTask(Writes('a'), 0);
    looper_->ProcessAllMessages(0);
    EXPECT_EQ(written_, "");
    looper_->ProcessOneMessage(0);
    EXPECT_EQ(written_, "a");
    handler_->PostTask(MS, Writes('b'), 0);
    looper_->ProcessOneMessage(0);
    EXPECT_EQ(written_, "a");
}

TEST_F(ThreadLooperTest, ProcessAllMessagesRunsForItsWholeTimeoutAndKeepsNoFinishedTask) {
    const std::weak_ptr<ThreadLooperMessage> first = handler_->PostTask([] {});
    const auto before = std::chrono::steady_clock::now();
    looper_->ProcessAllMessages(20);
    EXPECT_GE(std::chrono::steady_clock::now() - before, milliseconds(19));
    EXPECT_TRUE(first.expired());
}

TEST_F(ThreadLooperTest, AWakeUpDuringATaskEndsTheNextWait) {
    handler_->PostTask([this] { looper_->WakeUp(); });
    looper_->ProcessOneMessage(-1);
    looper_->ProcessOneMessage(-1);  // would hang
    const auto before = std::chrono::steady_clock::now();
    looper_->ProcessOneMessage(20);  // the first wait has used the wake-up
    EXPECT_GE(std::chrono::steady_clock::now() - before, milliseconds(20));
}

TEST_F(ThreadLooperTest, ADelayedMessageEndsAWaitThatWasUnderWayBeforeIt) {
    SteadyClock::Release();
    handler_->PostTask(60'000 * MS, Writes('x'), 0);
    const auto before = std::chrono::steady_clock::now();
    std::thread poster([this] {
        std::this_thread::sleep_for(milliseconds(10));
        handler_->PostTask(10 * MS, Writes('a'), 0);
    });
    looper_->ProcessOneMessage(-1);
    EXPECT_GE(std::chrono::steady_clock::now() - before, milliseconds(20));
    EXPECT_EQ(written_, "a");
    poster.join();
}

TEST_F(ThreadLooperTest, AHandlerOutlivesItsThreadsLoop) {
    std::unique_ptr<ThreadHandler> handler;
    std::unique_ptr<ThreadHandler> before;
    auto queued = std::make_shared<int>();
    const std::weak_ptr<int> watch = queued;
    std::thread([&, queued = std::move(queued)]() mutable {
        before = ThreadHandler::Create();
        handler = ThreadLooper::Create()->GetHandler();
        EXPECT_TRUE(handler->IsValid());
        handler->PostTask([queued = std::move(queued)] {});
    }).join();
    EXPECT_TRUE(watch.expired());
    for (const auto& orphan : {std::ref(before), std::ref(handler)}) {
        EXPECT_FALSE(orphan.get()->IsValid());
        testing::internal::CaptureStdout();
        const auto message = orphan.get()->PostTask([] { FAIL(); });
        orphan.get()->CancelTask(message);
        EXPECT_EQ(testing::internal::GetCapturedStdout(),
                  "[ERROR][QOR](Output)(60)ThreadHandlerGeneric:looper_ is null.\n"
                  "[ERROR][QOR](Output)(60)ThreadHandlerGeneric:looper_ is null.\n");
    }
}

}  // namespace
}  // namespace KIVO::QOR
