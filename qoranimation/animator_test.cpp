/*
 * Tests the setters, callbacks and stop listeners that Animator provides, through a ValueAnimator
 * because Animator is abstract. The tests move the animator between idle, running and paused by
 * Start, Pause and End, without advancing frames themselves. A refused call shows in values that
 * stay the same, in the captured log, or in a callback with FAIL that must not run.
 */
#include "qoranimation/animator.h"

#include <utility>

#include "gmock/gmock.h"
#include "qoranimation/interpolator_factory.h"
#include "qoranimation/value_animator.h"
#include "testing/capture_log.h"
#include "testing/engine_fixture.h"

namespace KIVO::QOR {
namespace {

using testing::HasSubstr;

// The test framework builds a new fixture for each test, so animator_ begins idle and with its
// default values.
class AnimatorTest : public EngineFixture {
protected:
    ValueAnimator animator_;
};

TEST_F(AnimatorTest, IgnoresInvalidValues) {
    animator_.SetDuration(-1);
    animator_.SetDelay(-1);
    // -1 would be valid, as it is FOREVER, so -2 is the first invalid count.
    animator_.SetRepeatCount(-2);
    animator_.SetRepeatMode(3);
    animator_.SetInterpolatorType(99);
    animator_.SetInterpolator(nullptr);
    // All values are still the defaults.
    EXPECT_EQ(animator_.GetDuration(), 500);
    EXPECT_EQ(animator_.GetDelay(), 0);
    EXPECT_EQ(animator_.GetRepeatCount(), 0);
    EXPECT_EQ(animator_.GetInterpolatorType(), InterpolatorFactory::LINEAR);
    // The linear curve returns the fraction itself. ACCELERATE, for example, would give 0.09 here.
    EXPECT_EQ(animator_.GetInterpolator()->Interpolate(0.3f), 0.3f);
}

TEST_F(AnimatorTest, SetInterpolatorTypeReplacesInterpolator) {
    animator_.SetInterpolatorType(InterpolatorFactory::ACCELERATE);
    EXPECT_EQ(animator_.GetInterpolatorType(), InterpolatorFactory::ACCELERATE);
    // ACCELERATE squares the fraction, so 0.5 becomes 0.25. The default linear curve would give
    // 0.5.
    EXPECT_EQ(animator_.GetInterpolator()->Interpolate(0.5f), 0.25f);
}

TEST_F(AnimatorTest, SetInterpolatorKeepsInterpolatorType) {
    animator_.SetInterpolatorType(InterpolatorFactory::ACCELERATE);
    const auto linear = InterpolatorFactory::CreateInterpolate(InterpolatorFactory::LINEAR);
    animator_.SetInterpolator(linear);
    // Compares pointers: the animator must share the object it was given. Another linear
    // interpolator would not pass, since the factory makes a new one at each call.
    EXPECT_EQ(animator_.GetInterpolator(), linear);
    EXPECT_EQ(animator_.GetInterpolatorType(), InterpolatorFactory::ACCELERATE);
}

TEST_F(AnimatorTest, TimingAndInterpolatorChangeOnlyWhileIdle) {
    // The arguments are valid and differ from the defaults, so the state of the animator is the
    // sole reason to refuse them, and a setter that worked would show in the getters below. The
    // repeat mode has no getter, so its log line alone is checked.
    const std::pair<std::string, std::function<void()>> setters[] = {
        {"SetDuration", [this] { animator_.SetDuration(1); }},
        {"SetDelay", [this] { animator_.SetDelay(1); }},
        {"SetRepeatCount", [this] { animator_.SetRepeatCount(1); }},
        {"SetRepeatMode", [this] { animator_.SetRepeatMode(Animator::REVERSE); }},
        {"SetInterpolatorType",
         [this] { animator_.SetInterpolatorType(InterpolatorFactory::ACCELERATE_DECELERATE); }},
        {"SetInterpolator",
         [this] {
             animator_.SetInterpolator(
                 InterpolatorFactory::CreateInterpolate(InterpolatorFactory::CYCLE));
         }},
    };
    // Taken before any setter runs, so that the last check can tell whether the object was
    // replaced.
    const auto interpolator = animator_.GetInterpolator();
    const auto expectAllSettersFail = [&](const char* state) {
        for (const auto& [name, set] : setters) {
            // The fields (Output)(60) are in every line of the log.
            EXPECT_EQ(CaptureLog(set), "[DEBUG][QOR](Output)(60)Animator::" + name +
                                           " fail: animator is running or pausing\n")
                << state;
        }
    };

    animator_.Start();
    expectAllSettersFail("running");
    animator_.Pause();
    expectAllSettersFail("paused");
    // All values are still the defaults.
    EXPECT_EQ(animator_.GetDuration(), 500);
    EXPECT_EQ(animator_.GetDelay(), 0);
    EXPECT_EQ(animator_.GetRepeatCount(), 0);
    EXPECT_EQ(animator_.GetInterpolatorType(), InterpolatorFactory::LINEAR);
    EXPECT_EQ(animator_.GetInterpolator(), interpolator);
}

TEST_F(AnimatorTest, CallbacksCannotChangeWhileRunning) {
    using Setter = void (Animator::*)(const Animator::Callback&);
    // The setters share one signature, so a loop can call them through member pointers. Each name
    // must equal the one that the setter passes to SetCallback, because it is part of the expected
    // log line.
    const std::pair<std::string, Setter> setters[] = {
        {"SetStartCallback", &Animator::SetStartCallback},
        {"SetStopCallback", &Animator::SetStopCallback},
        {"SetCancelCallback", &Animator::SetCancelCallback},
        {"SetEndCallback", &Animator::SetEndCallback},
        {"SetPauseCallback", &Animator::SetPauseCallback},
        {"SetResumeCallback", &Animator::SetResumeCallback},
        {"SetRepeatCallback", &Animator::SetRepeatCallback},
    };
    animator_.Start();
    for (const auto& [name, set] : setters) {
        // The copy of set gives the lambda a variable of its own, because a structured binding
        // can't be captured directly before C++20.
        EXPECT_EQ(
            CaptureLog([&, set = set] { (animator_.*set)([] { FAIL(); }); }),
            "[ERROR][QOR](Output)(60)" + name + ": animator is running, can't set callback\n");
    }
    // Stands apart from the table because its callback takes a float, which does not fit the
    // Setter type.
    EXPECT_THAT(CaptureLog([this] { animator_.SetUpdateCallback([](float) { FAIL(); }); }),
                HasSubstr("ValueAnimator::SetUpdateCallback: animator is running\n"));

    // If a setter had worked, these calls would run its failing callback.
    animator_.Pause();
    animator_.End();
}

TEST_F(AnimatorTest, CallbacksCanChangeWhilePaused) {
    int ends = 0;
    animator_.Start();
    animator_.Pause();
    // SetCallback looks at running_ alone, so it accepts this call, while SetDuration would refuse
    // it in the same state.
    animator_.SetEndCallback([&ends] { ends++; });
    animator_.End();
    EXPECT_EQ(ends, 1);
}

TEST_F(AnimatorTest, StopListenersCanBeAddedWhileRunning) {
    int stops = 0;
    animator_.Start();
    // The pointer is kept until the end of the test, because the animator holds just a weak link
    // to the listener.
    const Animator::StopListener listener = animator_.AddStopListener([&stops] { stops++; });
    // Destroying the returned pointer removes the listener.
    animator_.AddStopListener([] { FAIL(); }).reset();
    // Must reach the first listener once. The second one was removed at once and would fail the
    // test if it were called.
    animator_.End();
    EXPECT_EQ(stops, 1);
}

TEST_F(AnimatorTest, NotifiesDestroyListenersWhenDestroyed) {
    struct Listener : OnDestroyListener<Animator> {
        void OnDestroy(const Animator* target) override { destroyed = target; }
        const Animator* destroyed = nullptr;
    } listener;
    // On the heap, so that the test can destroy it before its last check. The fixture's animator_
    // lives until the test is over.
    auto animator = std::make_unique<ValueAnimator>();
    // Taken now, because get() returns null after the reset.
    const Animator* address = animator.get();
    animator->AddDestroyListener(&listener);
    animator.reset();
    // Compares the addresses without following them, since the animator no longer exists.
    EXPECT_EQ(listener.destroyed, address);
}

}  // namespace
}  // namespace KIVO::QOR
