#include "qorcoreui_adapter/thread/qor_renderer_thread.h"

#include <chrono>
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

    /// Keeps the thread busy with a task until the returned promise is set or destroyed.
    std::promise<void> Hold() {
        std::promise<void> release;
        std::promise<void> held;
        thread_.PostDrawTask(
            [&held, released = release.get_future().share()] {
                held.set_value();
                released.wait();
            },
            /*append=*/true);
        held.get_future().wait();
        return release;
    }

    /// Waits until all tasks have run. Returns the letters that they have written.
    std::string Finish() {
        std::promise<void> done;
        thread_.PostDrawTask([&] { done.set_value(); }, /*append=*/true);
        done.get_future().wait();
        return written_;
    }

    QORRendererThread thread_;
    std::string written_;
};

TEST_F(QORRendererThreadTest, RunsWaitingTasksInListOrder) {
    thread_.Start({});
    std::promise<void> release = Hold();

    PostWriting('a', /*append=*/true);
    PostWriting('b', /*append=*/true);
    const auto cancelled = PostWriting('x', /*append=*/true);
    PostWriting('1', /*append=*/false);
    thread_.CancelDrawTask(cancelled);

    release.set_value();
    EXPECT_EQ(Finish(), "1ab");
}

TEST_F(QORRendererThreadTest, TasksWaitForFirstStart) {
    thread_.Stop();  // does nothing: the thread has not started yet
    PostWriting('a', /*append=*/true);
    thread_.Start([this] { written_ += 's'; });
    thread_.Start([this] { written_ += 'x'; });  // does nothing: the thread runs already
    EXPECT_EQ(Finish(), "sa");
}

TEST_F(QORRendererThreadTest, StoppedThreadKeepsTasksForNextStart) {
    thread_.Start({});
    Finish();
    thread_.Stop();

    thread_.CancelDrawTask(PostWriting('x', /*append=*/true));
    PostWriting('a', /*append=*/true);
    thread_.Start([this] { written_ += 's'; });
    EXPECT_EQ(Finish(), "sa");
}

TEST_F(QORRendererThreadTest, SimultaneousStartsCreateSingleThread) {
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

TEST_F(QORRendererThreadTest, CancellingTaskInMessageLoopDoesNotBlockOthers) {
    thread_.Start({});
    for (int i = 0; i < 20000; ++i) {
        const auto cancelled = thread_.PostDrawTask([] {}, /*append=*/true);
        std::promise<void> done;
        thread_.PostDrawTask([&] { done.set_value(); }, /*append=*/true);
        // Some microseconds after the post, the thread moves the task from its list to its message
        // loop, and soon runs it. The delay varies, so that some rounds cancel the task in between.
        const auto cancelTime =
            std::chrono::steady_clock::now() + std::chrono::nanoseconds(i % 150 * 100);
        while (std::chrono::steady_clock::now() < cancelTime) {
        }
        thread_.CancelDrawTask(cancelled);
        ASSERT_EQ(done.get_future().wait_for(std::chrono::seconds(10)), std::future_status::ready);
    }
}

}  // namespace
}  // namespace KIVO::QOR
