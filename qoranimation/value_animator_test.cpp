#include "qoranimation/value_animator.h"

#include <functional>
#include <limits>
#include <string>
#include <vector>

#include "gmock/gmock.h"
#include "qoranimation/animator_manager.h"
#include "qoranimation/interpolator_factory.h"
#include "testing/engine_fixture.h"
#include "testing/host_owned.h"

namespace KIVO::QOR {
namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::FloatEq;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Pointwise;

/// A linear interpolator that runs `call` first, as an interpolator of the host may do. Then it
/// reads a member, so that the address sanitizer notices if the call has destroyed the
/// interpolator.
class CallingInterpolator : public Interpolator {
public:
    explicit CallingInterpolator(std::function<void()> call) : call_(std::move(call)) {}

    float Interpolate(float fraction) const override {
        call_();
        return fraction * slope_;
    }

private:
    std::function<void()> call_;
    float slope_ = 1;
};

class ValueAnimatorTest : public EngineFixture {
protected:
    ValueAnimatorTest() {
        animator_->SetDuration(100);
        RecordCallbacksAndListener(*animator_);
    }

    void RecordCallbacksAndListener(ValueAnimator& animator) {
        const auto event = [this](const char* name) {
            return [this, name] { events_.push_back(name); };
        };
        animator.SetUpdateCallback([this](float value) { values_.push_back(value); });
        animator.SetStartCallback(event("start"));
        animator.SetStopCallback(event("stop"));
        stopListener_ = animator.AddStopListener(event("listener"));
        animator.SetCancelCallback(event("cancel"));
        animator.SetEndCallback(event("end"));
        animator.SetPauseCallback(event("pause"));
        animator.SetResumeCallback(event("resume"));
        animator.SetRepeatCallback(event("repeat"));
    }

    /// Starts the animator and runs the first frame, which only sets the start time.
    void StartClock() {
        animator_->Start();
        EXPECT_TRUE(Tick());
        EXPECT_THAT(values_, IsEmpty());
    }

    /// Runs frames until the animator stops, and returns the values that it reported.
    std::vector<float> RunToEnd(std::chrono::milliseconds frame) {
        while (animator_->IsRunning() && Tick(frame)) {
        }
        return std::exchange(values_, {});
    }

    std::vector<float> values_;
    std::vector<std::string> events_;
    Animator::StopListener stopListener_;
    HostOwned<ValueAnimator> animator_ = MakeHostOwned<ValueAnimator>();
};

TEST_F(ValueAnimatorTest, ReportsValueAtEachFrameAndEndsAtOne) {
    StartClock();
    EXPECT_THAT(RunToEnd(16ms),
                Pointwise(FloatEq(), {0.16f, 0.32f, 0.48f, 0.64f, 0.80f, 0.96f, 1.0f}));
    EXPECT_THAT(events_, ElementsAre("start", "stop", "listener", "end"));

    // Each frame first requests the next one. So one more comes after the end, and then none.
    EXPECT_TRUE(Tick());
    EXPECT_FALSE(Tick());
    EXPECT_EQ(AnimatorManager::GetInstance().GetActivatedAnimatorCount(), 0u);
    EXPECT_EQ(Director().GetVsyncCallbackCount(VsyncCallback::CallbackType::ANIMATION), 0u);
}

TEST_F(ValueAnimatorTest, AppliesEachInterpolatorType) {
    animator_->SetDuration(160);
    for (int type = 0; type <= InterpolatorFactory::LAST_BEZIER; type++) {
        animator_->SetInterpolatorType(type);
        std::vector<float> expected;
        for (int frame = 1; frame <= 10; frame++) {
            expected.push_back(animator_->GetInterpolator()->Interpolate(frame / 10.0f));
        }
        StartClock();
        EXPECT_THAT(RunToEnd(16ms), Pointwise(FloatEq(), expected)) << type;
    }
}

TEST_F(ValueAnimatorTest, WaitsForItsDelay) {
    animator_->SetDelay(50);
    StartClock();
    // The first value comes after two frames, when the delay is over.
    EXPECT_THAT(RunToEnd(25ms), Pointwise(FloatEq(), {0.0f, 0.25f, 0.5f, 0.75f, 1.0f}));
}

TEST_F(ValueAnimatorTest, ReverseModeRunsEverySecondIterationBackwards) {
    animator_->SetRepeatCount(2);
    animator_->SetRepeatMode(Animator::REVERSE);
    StartClock();
    // An iteration takes 100 ms: forwards until 80 ms, backwards from 120 to 200 ms, then forwards.
    EXPECT_THAT(RunToEnd(40ms),
                Pointwise(FloatEq(), {0.4f, 0.8f, 0.8f, 0.4f, 0.0f, 0.4f, 0.8f, 1.0f}));
    EXPECT_THAT(events_, ElementsAre("start", "repeat", "repeat", "stop", "listener", "end"));
}

TEST_F(ValueAnimatorTest, LongFrameMayPassSeveralIterations) {
    animator_->SetRepeatCount(Animator::FOREVER);
    StartClock();
    Tick(250ms);  // two and a half iterations
    Tick(40ms);
    EXPECT_THAT(values_, Pointwise(FloatEq(), {0.5f, 0.9f}));
    EXPECT_THAT(events_, ElementsAre("start", "repeat")) << "one report for both new iterations";
}

TEST_F(ValueAnimatorTest, ZeroDurationEndsAtFirstFrameAfterDelay) {
    animator_->SetDuration(0);
    animator_->SetDelay(20);
    StartClock();
    Tick(16ms);
    EXPECT_THAT(values_, IsEmpty());
    Tick(16ms);
    EXPECT_THAT(values_, ElementsAre(1.0f));
    EXPECT_FALSE(animator_->IsRunning());
}

TEST_F(ValueAnimatorTest, TimeStandsStillDuringAPause) {
    StartClock();
    Tick(40ms);
    animator_->Pause();
    Tick(40ms);
    animator_->Resume();
    Tick(40ms);
    EXPECT_THAT(values_, Pointwise(FloatEq(), {0.4f, 0.8f}));
    EXPECT_THAT(events_, ElementsAre("start", "pause", "resume"));
}

TEST_F(ValueAnimatorTest, StartCancelsThePausedRunFirst) {
    StartClock();
    Tick(40ms);
    animator_->Pause();
    animator_->Start();
    EXPECT_THAT(events_, ElementsAre("start", "pause", "stop", "listener", "cancel", "start"));
    Tick(40ms);  // only sets the start time
    Tick(40ms);
    EXPECT_THAT(values_, Pointwise(FloatEq(), {0.4f, 0.0f, 0.4f})) << "the cancel reports 0";
}

TEST_F(ValueAnimatorTest, UpdateCallbackMayEndTheAnimator) {
    animator_->SetUpdateCallback([this](float value) {
        values_.push_back(value);
        if (value >= 0.5f) {
            animator_->End();
        }
    });
    StartClock();
    EXPECT_THAT(RunToEnd(40ms), Pointwise(FloatEq(), {0.4f, 0.8f, 1.0f}));
    EXPECT_THAT(events_, ElementsAre("start", "stop", "listener", "end"));
}

TEST_F(ValueAnimatorTest, CancelInRepeatCallbackReportsOnlyTheStartValue) {
    animator_->SetRepeatCount(1);
    animator_->SetRepeatCallback([this] { animator_->Cancel(); });
    StartClock();
    EXPECT_THAT(RunToEnd(80ms), Pointwise(FloatEq(), {0.8f, 0.0f}));
}

TEST_F(ValueAnimatorTest, PauseInRepeatCallbackStillReportsTheNewIteration) {
    animator_->SetRepeatCount(1);
    animator_->SetRepeatCallback([this] { animator_->Pause(); });
    StartClock();
    // The second frame, at 160 ms, is 60 ms into the new iteration.
    EXPECT_THAT(RunToEnd(80ms), Pointwise(FloatEq(), {0.8f, 0.6f}));
}

TEST_F(ValueAnimatorTest, RestartInRepeatCallbackDropsTheOldRun) {
    animator_->SetRepeatCount(1);
    animator_->SetRepeatCallback([this] {
        animator_->Stop();
        animator_->Start();
    });
    StartClock();
    Tick(160ms);
    EXPECT_THAT(values_, IsEmpty());
    EXPECT_TRUE(animator_->IsRunning());
}

TEST_F(ValueAnimatorTest, InterpolatorMayReplaceItself) {
    // Only the animator owns the interpolator, and yet it lives until its call returns.
    animator_->SetInterpolator(std::make_shared<CallingInterpolator>([this] {
        const std::weak_ptr<Interpolator> running = animator_->GetInterpolator();
        animator_->Stop();
        animator_->SetInterpolatorType(InterpolatorFactory::LINEAR);
        EXPECT_FALSE(running.expired());
    }));
    StartClock();
    EXPECT_THAT(RunToEnd(40ms), Pointwise(FloatEq(), {0.4f}));
}

TEST_F(ValueAnimatorTest, EachCallbackMayReleaseTheAnimator) {
    const auto release = [this] { animator_.reset(); };
    const struct {
        const char* name;
        std::function<void()> install;
    } callbacks[] = {
        {"start", [&] { animator_->SetStartCallback(release); }},
        {"update", [&] { animator_->SetUpdateCallback([=](float) { release(); }); }},
        {"interpolator",
         [&] { animator_->SetInterpolator(std::make_shared<CallingInterpolator>(release)); }},
        {"repeat", [&] { animator_->SetRepeatCallback(release); }},
        {"pause", [&] { animator_->SetPauseCallback(release); }},
        {"resume", [&] { animator_->SetResumeCallback(release); }},
        {"stop", [&] { animator_->SetStopCallback(release); }},
        {"stop listener", [&] { stopListener_ = animator_->AddStopListener(release); }},
        {"cancel", [&] { animator_->SetCancelCallback(release); }},
        {"end", [&] { animator_->SetEndCallback(release); }},
    };
    // Together, these steps call each of the callbacks. The animator repeats once, after 100 ms.
    // The second Start cancels the paused run.
    const std::function<void()> life[] = {
        [&] { animator_->Start(); },  [&] { Tick(); },
        [&] { Tick(150ms); },         [&] { animator_->Pause(); },
        [&] { animator_->Resume(); }, [&] { animator_->Pause(); },
        [&] { animator_->Start(); },  [&] { animator_->End(); },
    };
    for (const auto& [name, install] : callbacks) {
        animator_ = MakeHostOwned<ValueAnimator>();
        animator_->SetDuration(100);
        animator_->SetRepeatCount(1);
        install();
        for (const auto& step : life) {
            if (animator_ != nullptr) {
                step();
            }
        }
        EXPECT_EQ(animator_, nullptr) << name;
        RunTasks();  // destroys the released animator
        EXPECT_EQ(AnimatorManager::GetInstance().GetActivatedAnimatorCount(), 0u);
    }
}

TEST_F(ValueAnimatorTest, UpdateCallbackMayDestroyTheNextAnimator) {
    ValueAnimator first;
    auto second = std::make_unique<ValueAnimator>();
    RecordCallbacksAndListener(*second);
    first.SetUpdateCallback([&](float) { second.reset(); });
    first.Start();
    second->Start();
    // Gives `second` two entries in the manager. Its destructor has to remove both.
    AnimatorManager::GetInstance().AddAnimator(second.get());
    Tick();  // only sets the start time
    Tick();
    EXPECT_THAT(values_, IsEmpty()) << "the destroyed animator reports nothing";
    EXPECT_EQ(AnimatorManager::GetInstance().GetActivatedAnimatorCount(), 1u);  // `first`
}

// In milliseconds. 2^58 ms are a multiple of 2^64 ns, so 64 bits would wrap around to 0.
constexpr long HUGE_TIMES[] = {1L << 58, std::numeric_limits<long>::max()};

TEST_F(ValueAnimatorTest, HugeDurationDoesNotOverflow) {
    for (const long ms : HUGE_TIMES) {
        animator_->SetDuration(ms);
        StartClock();
        Tick(1s);
        ASSERT_EQ(values_.size(), 1u);
        EXPECT_NEAR(std::exchange(values_, {})[0], 0, 1e-9f);
        animator_->Stop();
    }
}

TEST_F(ValueAnimatorTest, HugeDelayDoesNotOverflow) {
    for (const long ms : HUGE_TIMES) {
        animator_->SetDuration(ms);
        animator_->SetDelay(ms);
        StartClock();
        Tick(1s);
        EXPECT_THAT(values_, IsEmpty());
        animator_->Stop();
    }
}

TEST_F(ValueAnimatorTest, FrameWithEarlierTimestampMovesNothing) {
    animator_->Start();
    Director().DispatchVsync(5'000'000);
    testing::internal::CaptureStdout();
    Director().DispatchVsync(4'000'000);
    const std::string log = testing::internal::GetCapturedStdout();
    EXPECT_THAT(log, HasSubstr("AnimatorManager::Process, deltaNano = -1000000\n"));
    EXPECT_THAT(log, HasSubstr("VsyncCallbackForAnimator::OnVsync,nanoTimestamp <= timestamp_, "
                               "nanoTimestamp=4000000, timestamp_=5000000\n"));
    // 40 ms after the first frame, 0.4 of the duration is over.
    Director().DispatchVsync(45'000'000);
    EXPECT_THAT(values_, Pointwise(FloatEq(), {0.4f}));
}

}  // namespace
}  // namespace KIVO::QOR
