#include "qoranimation/animator.h"

#include "gmock/gmock.h"
#include "qoranimation/interpolator_factory.h"
#include "qoranimation/value_animator.h"
#include "testing/capture_log.h"
#include "testing/engine_fixture.h"

namespace KIVO::QOR {
namespace {

using testing::HasSubstr;

class AnimatorTest : public EngineFixture {
protected:
    ValueAnimator animator_;
};

TEST_F(AnimatorTest, IgnoresInvalidValues) {
    animator_.SetDuration(-1);
    animator_.SetDelay(-1);
    animator_.SetRepeatCount(-2);
    animator_.SetRepeatMode(3);
    animator_.SetInterpolatorType(99);
    animator_.SetInterpolator(nullptr);
    // All values are still the defaults.
    EXPECT_EQ(animator_.GetDuration(), 500);
    EXPECT_EQ(animator_.GetDelay(), 0);
    EXPECT_EQ(animator_.GetRepeatCount(), 0);
    EXPECT_EQ(animator_.GetInterpolatorType(), InterpolatorFactory::LINEAR);
    EXPECT_EQ(animator_.GetInterpolator()->Interpolate(0.3f), 0.3f);
}

TEST_F(AnimatorTest, TypeSetsInterpolatorButInterpolatorKeepsType) {
    animator_.SetInterpolatorType(InterpolatorFactory::ACCELERATE);
    EXPECT_EQ(animator_.GetInterpolatorType(), InterpolatorFactory::ACCELERATE);
    EXPECT_EQ(animator_.GetInterpolator()->Interpolate(0.5f), 0.25f);

    const auto linear = InterpolatorFactory::CreateInterpolate(InterpolatorFactory::LINEAR);
    animator_.SetInterpolator(linear);
    EXPECT_EQ(animator_.GetInterpolator(), linear);
    EXPECT_EQ(animator_.GetInterpolatorType(), InterpolatorFactory::ACCELERATE);
}

TEST_F(AnimatorTest, TimingAndInterpolatorChangeOnlyWhileIdle) {
    const std::pair<std::function<void()>, std::string> setters[] = {
        {[this] { animator_.SetDuration(1); },
         "Animator::SetDuration fail: animator is running or pausing"},
        {[this] { animator_.SetDelay(1); },
         "Animator::SetDelay fail: animator is running or pausing"},
        {[this] { animator_.SetRepeatCount(1); },
         "Animator::SetRepeatCount fail: animator is running or pausing"},
        {[this] { animator_.SetRepeatMode(2); },
         "Animator::SetRepeatMode fail: animator is running or pausing"},
        {[this] { animator_.SetInterpolatorType(1); },
         "Animator::SetInterpolatorType fail: animator is running or pausing"},
        {[this] { animator_.SetInterpolator(InterpolatorFactory::CreateInterpolate(1)); },
         "Animator::SetInterpolator fail: animator is running or pausing"},
    };
    const auto interpolator = animator_.GetInterpolator();
    const auto expectAllSettersFail = [&](const char* state) {
        for (const auto& [set, message] : setters) {
            // The fields (Output)(60) are in every line of the log.
            EXPECT_EQ(CaptureLog(set), "[DEBUG][QOR](Output)(60)" + message + "\n") << state;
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
    const std::pair<Setter, std::string> setters[] = {
        {&Animator::SetStartCallback, "SetStartCallback: animator is running, can't set callback"},
        {&Animator::SetStopCallback, "SetStopCallback: animator is running, can't set callback"},
        {&Animator::SetCancelCallback,
         "SetCancelCallback: animator is running, can't set callback"},
        {&Animator::SetEndCallback, "SetEndCallback: animator is running, can't set callback"},
        {&Animator::SetPauseCallback, "SetPauseCallback: animator is running, can't set callback"},
        {&Animator::SetResumeCallback,
         "SetResumeCallback: animator is running, can't set callback"},
        {&Animator::SetRepeatCallback,
         "SetRepeatCallback: animator is running, can't set callback"},
    };
    animator_.Start();
    for (const auto& [set, message] : setters) {
        EXPECT_EQ(CaptureLog([&, set = set] { (animator_.*set)([] { FAIL(); }); }),
                  "[ERROR][QOR](Output)(60)" + message + "\n");
    }
    EXPECT_THAT(CaptureLog([this] { animator_.SetUpdateCallback([](float) { FAIL(); }); }),
                HasSubstr("ValueAnimator::SetUpdateCallback: animator is running\n"));

    // These would call the callbacks that fail.
    animator_.Pause();
    animator_.End();
}

TEST_F(AnimatorTest, CallbacksCanChangeWhilePaused) {
    int ends = 0;
    animator_.Start();
    animator_.Pause();
    animator_.SetEndCallback([&ends] { ends++; });
    animator_.End();
    EXPECT_EQ(ends, 1);
}

TEST_F(AnimatorTest, StopListenersCanBeAddedWhileRunning) {
    int stops = 0;
    animator_.Start();
    const Animator::StopListener listener = animator_.AddStopListener([&stops] { stops++; });
    // Destroying the returned pointer removes the listener.
    animator_.AddStopListener([] { FAIL(); }).reset();
    animator_.End();
    EXPECT_EQ(stops, 1);
}

TEST_F(AnimatorTest, NotifiesDestroyListenersWhenDestroyed) {
    struct Listener : OnDestroyListener<Animator> {
        void OnDestroy(const Animator* target) override { destroyed = target; }
        const Animator* destroyed = nullptr;
    } listener;
    auto animator = std::make_unique<ValueAnimator>();
    const Animator* address = animator.get();
    animator->AddDestroyListener(&listener);
    animator.reset();
    EXPECT_EQ(listener.destroyed, address);
}

}  // namespace
}  // namespace KIVO::QOR
