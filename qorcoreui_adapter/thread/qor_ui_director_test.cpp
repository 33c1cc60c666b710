/*
 * Checks when the director asks for a tick, and which callbacks a tick reaches while they add and
 * remove each other. Most tests register callbacks that append a letter to written_, cause a tick,
 * and compare the string, which shows both the calls and their order. Ticks come either from
 * Dispatch, which calls the director directly, or through ScheduleDoFrame and the display of the
 * fixture. The director outlives a test, so the fixture removes what the test has registered.
 */
#include "qorcoreui_adapter/thread/qor_ui_director.h"

#include <functional>
#include <string>
#include <thread>
#include <utility>

#include "testing/engine_fixture.h"

namespace KIVO::QOR {
namespace {

// A director that exists is returned on any thread, so the refusal can be seen only while the
// process has none.
TEST(QORUIDirector, IsNotCreatedOnThreadWithoutMessageLoop) {
    if (QORUIDirector::GetExistingInstance() != nullptr) {
        GTEST_SKIP() << "an earlier test has made a director for the whole process";
    }
    // A new std::thread has no message loop. As the creation fails, this thread does not become
    // the UI thread for the tests that follow.
    std::thread([] {
        testing::internal::CaptureStdout();
        EXPECT_EQ(QORUIDirector::InstanceForThread(), nullptr);
        // Each line of the log has (Output)(60) before its text.
        EXPECT_EQ(testing::internal::GetCapturedStdout(),
                  "[ERROR][QOR](Output)(60)No looper prepared for main thread.\n");
    }).join();
}

using Type = VsyncCallback::CallbackType;

class Callback : public VsyncCallback {
public:
    explicit Callback(std::function<void()> onVsync) : onVsync_(std::move(onVsync)) {}
    void OnVsync(long long) override { onVsync_(); }

private:
    std::function<void()> onVsync_;
};

class QORUIDirectorTest : public EngineFixture {
protected:
    // The callbacks refer to this object and to local variables of the test. If one stayed
    // registered, a tick in a later test would call it with dangling references. Removing a
    // callback that is already gone has no effect.
    ~QORUIDirectorTest() override {
        for (const auto& [type, callback] : registered_) {
            Director().UnRegisterVsyncCallback(type, callback);
        }
    }

    // The entry in registered_ also keeps the callback alive until the test ends, even after the
    // director has let go of it.
    std::shared_ptr<VsyncCallback> Register(Type type, std::function<void()> onVsync) {
        auto callback = std::make_shared<Callback>(std::move(onVsync));
        Director().RegisterVsyncCallback(type, callback);
        registered_.emplace_back(type, callback);
        return callback;
    }

    /// Registers a callback that writes `letter`.
    std::shared_ptr<VsyncCallback> RegisterWriting(Type type, char letter) {
        return Register(type, [this, letter] { written_ += letter; });
    }

    /// Dispatches a tick. Returns the letters that the callbacks have written.
    std::string Dispatch() {
        Director().DispatchVsync(/*timestampNs=*/1);
        // Empties written_, so that the next call returns the letters of its own tick alone.
        return std::exchange(written_, "");
    }

    std::vector<std::pair<Type, std::shared_ptr<VsyncCallback>>> registered_;
    std::string written_;
};

TEST_F(QORUIDirectorTest, RequestsNoTickWhileDisabled) {
    Director().SetFrameEnabled(false);
    Director().ScheduleDoFrame(/*force=*/false);
    EXPECT_FALSE(IsFrameRequested());
}

TEST_F(QORUIDirectorTest, RequestsNoTickFromOtherThreads) {
    // `force` overrides the wait for a due tick, but not the check of the thread.
    std::thread([this] { Director().ScheduleDoFrame(/*force=*/true); }).join();
    EXPECT_FALSE(IsFrameRequested());
}

TEST_F(QORUIDirectorTest, TimestampIsSetOnlyDuringDispatch) {
    long long timestamp = 0;
    // The time has to be read inside a callback, as DispatchVsync sets it back to 0 before it
    // returns.
    Register(Type::PERSISTENT, [&] { timestamp = Director().GetVsyncTimestamp(); });
    Director().ScheduleDoFrame(/*force=*/false);
    EXPECT_TRUE(Tick());
    EXPECT_GT(timestamp, 0);
    EXPECT_EQ(Director().GetVsyncTimestamp(), 0);
}

TEST_F(QORUIDirectorTest, SendsSingleRequestForEachTick) {
    Director().ScheduleDoFrame(/*force=*/false);
    // Being forced, this call gets past awaitsDispatch_ and reaches the scheduler a second time.
    Director().ScheduleDoFrame(/*force=*/true);
    EXPECT_TRUE(Tick());
    EXPECT_FALSE(Tick()) << "both calls have led to the same tick";

    // The tick has cleared awaitsDispatch_, so a call without force is enough again.
    Director().ScheduleDoFrame(/*force=*/false);
    EXPECT_TRUE(IsFrameRequested());
}

TEST_F(QORUIDirectorTest, RequestsAgainAfterRefusal) {
    RegisterWriting(Type::PERSISTENT, 't');
    SetDisplay(Display::REFUSES);
    Director().ScheduleDoFrame(/*force=*/false);

    SetDisplay(Display::ANSWERS_AT_ONCE);
    // This call is not forced, so it gets through only if the refusal has set awaitsDispatch_ back
    // to false. Otherwise written_ would stay empty.
    Director().ScheduleDoFrame(/*force=*/false);
    EXPECT_EQ(written_, "t");
}

// Here the tick is dispatched before RequestNextVsync returns. If awaitsDispatch_ were set after
// the request, it would stay true and the second call would be dropped, leaving "t".
TEST_F(QORUIDirectorTest, RequestsAgainAfterImmediateTick) {
    RegisterWriting(Type::PERSISTENT, 't');
    SetDisplay(Display::ANSWERS_AT_ONCE);
    Director().ScheduleDoFrame(/*force=*/false);
    EXPECT_EQ(written_, "t");
    Director().ScheduleDoFrame(/*force=*/false);
    EXPECT_EQ(written_, "tt");
}

TEST_F(QORUIDirectorTest, TickDuringDispatchIsDispatchedAfterwards) {
    int ticks = 0;
    Register(Type::ANIMATION, [&] {
        // The first two ticks ask for the next one. The second call has no effect.
        if (++ticks < 3) {
            Director().ScheduleDoFrame(/*force=*/false);
            Director().ScheduleDoFrame(/*force=*/false);
        }
        written_ += 'a';
    });
    RegisterWriting(Type::FRAME, 'f');
    RegisterWriting(Type::ONE_SHOT, '0');
    SetDisplay(Display::ANSWERS_AT_ONCE);

    Director().ScheduleDoFrame(/*force=*/false);
    EXPECT_EQ(written_, "0af");
    // The first tick wrote "0af" and left one posted tick. That one writes "af" and posts another,
    // which writes "af" and asks for no more, as `ticks` is then 3. The one-shot callback is gone
    // after the first tick.
    RunTasks();  // the next two ticks, which the callback has asked for
    EXPECT_EQ(written_, "0afafaf");
}

// The callbacks are registered in reverse, so "0123" can come only from the order of the types.
TEST_F(QORUIDirectorTest, CallsInOrderOfTypesAndOneShotsOnlyOnce) {
    RegisterWriting(Type::FRAME, '3');
    RegisterWriting(Type::PERSISTENT, '2');
    RegisterWriting(Type::ANIMATION, '1');
    RegisterWriting(Type::ONE_SHOT, '0');
    EXPECT_EQ(Dispatch(), "0123");
    EXPECT_EQ(Dispatch(), "123");
}

TEST_F(QORUIDirectorTest, CallbackRegisteredTwiceIsCalledOnce) {
    RegisterWriting(Type::ANIMATION, 'a');
    const auto callback = RegisterWriting(Type::ANIMATION, 'b');
    Director().RegisterVsyncCallback(Type::ANIMATION, callback);
    // The count is 2 and not 3, because the same pointer was registered again.
    EXPECT_EQ(Director().GetVsyncCallbackCount(Type::ANIMATION), 2u);
    EXPECT_EQ(Dispatch(), "ab");
}

// FRAME is dispatched after ANIMATION, so 'f' would be called in the same tick if it went straight
// into its list.
TEST_F(QORUIDirectorTest, CallbackAddedDuringDispatchWaitsForNextTick) {
    std::shared_ptr<VsyncCallback> adder;
    adder = Register(Type::ANIMATION, [&] {
        RegisterWriting(Type::FRAME, 'f');
        const auto withdrawn = RegisterWriting(Type::FRAME, 'x');
        // 'x' is still in toAdd_ at this point, and has to be removed from there.
        Director().UnRegisterVsyncCallback(Type::FRAME, withdrawn);
        Director().UnRegisterVsyncCallback(Type::ANIMATION, adder);  // so that it adds only once
        written_ += 'a';
    });
    EXPECT_EQ(Dispatch(), "a");
    EXPECT_EQ(Dispatch(), "f");
}

TEST_F(QORUIDirectorTest, CallbackRemovedDuringDispatchIsNotCalled) {
    std::shared_ptr<VsyncCallback> removed;
    // Takes `removed` by reference, because it is assigned only after this callback has been
    // registered.
    Register(Type::ANIMATION, [&] { Director().UnRegisterVsyncCallback(Type::FRAME, removed); });
    removed = RegisterWriting(Type::FRAME, 'x');
    RegisterWriting(Type::FRAME, 'f');
    testing::internal::CaptureStdout();
    EXPECT_EQ(Dispatch(), "f");
    // The message ends with a newline of its own and the log adds another. The line shows that the
    // dispatch met the null which the removal had left.
    EXPECT_EQ(testing::internal::GetCapturedStdout(),
              "[ERROR][QOR](Output)(60)QORUIDirector: There is a null callback\n\n");
    // The null is erased at the end of the dispatch, or else the count would be 2.
    EXPECT_EQ(Director().GetVsyncCallbackCount(Type::FRAME), 1u);
}

TEST_F(QORUIDirectorTest, PostsTasksToRenderThreadAndUIThread) {
    std::thread::id renderThread;
    bool ranOnUIThread = false;
    Director().ScheduleDraw(
        [&] {
            renderThread = std::this_thread::get_id();
            Director().PostUIThread([&] { ranOnUIThread = Director().IsUIThread(); });
            // The UI thread runs its tasks in RunTasks below, so this one is cancelled while it
            // still waits.
            const auto cancelled = Director().PostUIThread([] { FAIL(); });
            Director().RemoveFromUIThread(cancelled);
        },
        /*append=*/true);
    // Must come before RunTasks, as the drawing task is what posts to the UI thread. It also makes
    // sure that renderThread has been written before it is read.
    FinishDrawing();
    EXPECT_NE(renderThread, std::this_thread::get_id());
    RunTasks();
    EXPECT_TRUE(ranOnUIThread);
}

}  // namespace
}  // namespace KIVO::QOR
