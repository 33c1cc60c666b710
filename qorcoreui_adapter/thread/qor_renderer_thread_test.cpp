#include "qorcoreui_adapter/thread/qor_renderer_thread.h"

#include <future>
#include <latch>
#include <string>

#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

class QORRendererThreadTest : public testing::Test {
protected:
    ~QORRendererThreadTest() override { thread_.Stop(); }

    std::shared_ptr<ThreadLooperMessage> PostWriting(char letter, bool append) {
        return thread_.PostDrawTask([this, letter] { written_ += letter; }, append);
    }

    /// Holds the thread in a task until the answer is destroyed or set.
    std::promise<void> Hold() {
        std::promise<void> release;
        std::promise<void> held;
        thread_.PostDrawTask(
            [&held, released = release.get_future().share()] {
                held.set_value();
                released.wait();
            },
            true);
        held.get_future().wait();
        return release;
    }

    std::string Finish() {
        std::promise<void> done;
        thread_.PostDrawTask([&] { done.set_value(); }, true);
        done.get_future().wait();
        return written_;
    }

    QORRendererThread thread_;
    std::string written_;
};

TEST_F(QORRendererThreadTest, RunsTasksInTheOrderOfTheirList) {
    thread_.Start({});
    std::promise<void> release = Hold();
    PostWriting('a', true);
    PostWriting('b', true);
    const auto cancelled = PostWriting('x', true);
    PostWriting('1', false);
    thread_.CancelDrawTask(cancelled);
    release.set_value();
    EXPECT_EQ(Finish(), "1ab");
}

TEST_F(QORRendererThreadTest, KeepsItsTasksWhileItDoesNotRun) {
    thread_.Stop();
    PostWriting('a', true);
    thread_.Start([this] { written_ += 's'; });
    thread_.Start([this] { written_ += 'x'; });
    EXPECT_EQ(Finish(), "sa");
    thread_.Stop();

    thread_.CancelDrawTask(PostWriting('x', true));
    PostWriting('b', true);
    thread_.Start([this] { written_ += 't'; });
    EXPECT_EQ(Finish(), "satb");
}

TEST_F(QORRendererThreadTest, ThreadsThatStartItAtOnceStartOne) {
    for (int round = 0; round < 200; ++round) {
        std::latch together(2);
        const auto start = [&] {
            together.arrive_and_wait();
            thread_.Start([this] { written_ += 's'; });
        };
        std::thread other(start);
        start();
        other.join();
        thread_.Stop();
        ASSERT_EQ(std::exchange(written_, ""), "s");
    }
}

TEST_F(QORRendererThreadTest, CancellingATaskThatWasHandedOverDoesNotStallTheRest) {
    thread_.Start({});
    for (int i = 0; i < 20000; ++i) {
        const auto cancelled = thread_.PostDrawTask([] {}, true);
        std::promise<void> done;
        thread_.PostDrawTask([&] { done.set_value(); }, true);
        // The thread hands the task over some microseconds later: one of the rounds meets it.
        const auto moment =
            std::chrono::steady_clock::now() + std::chrono::nanoseconds(i % 150 * 100);
        while (std::chrono::steady_clock::now() < moment) {
        }
        thread_.CancelDrawTask(cancelled);
        ASSERT_EQ(done.get_future().wait_for(std::chrono::seconds(10)), std::future_status::ready);
    }
}

}  // namespace
}  // namespace KIVO::QOR
