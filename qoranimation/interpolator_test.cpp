#include <cmath>

#include "gmock/gmock.h"
#include "gtest/gtest.h"
#include "qoranimation/interpolator_factory.h"
#include "qoranimation/interpolators.h"
#include "qoranimation/physical_fling_interpolator.h"
#include "qoranimation/physical_spring_interpolator.h"

namespace KIVO::QOR {
namespace {

using testing::HasSubstr;

TEST(InterpolatorFactory, EachTypeCreatesItsInterpolator) {
    struct Case {
        int type;
        float at15;  // the expected value at 0.15
        float at45;
        float at85;
    };
    // The values follow from the formula of each curve. ACCELERATE, for example, squares the
    // fraction: 0.15 * 0.15 is 0.0225.
    const Case cases[] = {
        {InterpolatorFactory::ACCELERATE, 0.02250f, 0.20250f, 0.72250f},
        {InterpolatorFactory::ACCELERATE_DECELERATE, 0.05450f, 0.42178f, 0.94550f},
        {InterpolatorFactory::ANTICIPATE, -0.03487f, -0.13162f, 0.39737f},
        {InterpolatorFactory::ANTICIPATE_OVERSHOOT, -0.08100f, 0.24300f, 1.08100f},
        {InterpolatorFactory::BOUNCE, 0.22684f, 0.71413f, 0.98260f},
        {InterpolatorFactory::CUBIC_HERMITE, 0.41775f, 0.52425f, 0.58225f},
        {InterpolatorFactory::CYCLE, 0.80902f, 0.30902f, -0.80902f},
        {InterpolatorFactory::DECELERATE, 0.27750f, 0.69750f, 0.97750f},
        {InterpolatorFactory::LINEAR, 0.15000f, 0.45000f, 0.85000f},
        {InterpolatorFactory::OVERSHOOT, 0.60263f, 1.10587f, 1.03487f},
        {InterpolatorFactory::SMOOTH_STEP, 0.06075f, 0.42525f, 0.93925f},
        {InterpolatorFactory::SPRING, 1.25000f, 0.96875f, 0.99805f},
        {InterpolatorFactory::PHYSICAL_SPRING, 0.39286f, 0.91497f, 0.99638f},
        {InterpolatorFactory::PHYSICAL_FLING, 0.44084f, 0.83487f, 0.98186f},
        {InterpolatorFactory::FIRST_BEZIER, 0.06601f, 0.70451f, 0.98676f},
        {InterpolatorFactory::FIRST_BEZIER + 1, 0.41006f, 0.80017f, 0.98769f},
        {InterpolatorFactory::FIRST_BEZIER + 2, 0.03927f, 0.27258f, 0.77032f},
        {InterpolatorFactory::FIRST_BEZIER + 3, 0.20880f, 0.76419f, 0.98723f},
        {InterpolatorFactory::FIRST_BEZIER + 4, 0.54719f, 0.86190f, 0.99202f},
        {InterpolatorFactory::FIRST_BEZIER + 5, 0.06152f, 0.42562f, 0.93868f},
        {InterpolatorFactory::FIRST_BEZIER + 6, 0.01930f, 0.44983f, 0.98599f},
        {InterpolatorFactory::FIRST_BEZIER + 7, 0.05568f, 0.54943f, 0.97666f},
    };
    for (const Case& c : cases) {
        const std::shared_ptr<Interpolator> interpolator =
            InterpolatorFactory::CreateInterpolate(c.type);
        ASSERT_NE(interpolator, nullptr) << c.type;
        EXPECT_NEAR(interpolator->Interpolate(0.15f), c.at15, 2e-5f) << c.type;
        EXPECT_NEAR(interpolator->Interpolate(0.45f), c.at45, 2e-5f) << c.type;
        EXPECT_NEAR(interpolator->Interpolate(0.85f), c.at85, 2e-5f) << c.type;
    }
}

TEST(InterpolatorFactory, CreateBizerCurveCreatesOnlyBezierCurves) {
    for (int type = 0; type <= InterpolatorFactory::LAST_BEZIER; type++) {
        const bool isBezier = type >= InterpolatorFactory::FIRST_BEZIER;
        EXPECT_EQ(InterpolatorFactory::CreateBizerCurve(type) != nullptr, isBezier) << type;
    }
}

TEST(InterpolatorFactory, UnknownTypesCreateNothing) {
    for (int unknown : {-1, InterpolatorFactory::LAST_BEZIER + 1}) {
        EXPECT_EQ(InterpolatorFactory::CreateInterpolate(unknown), nullptr);
        EXPECT_EQ(InterpolatorFactory::CreateBizerCurve(unknown), nullptr);
    }
}

TEST(InterpolatorFactory, EachCurveStartsAtZeroAndReachesItsEnd) {
    for (int type = 0; type <= InterpolatorFactory::LAST_BEZIER; type++) {
        const auto interpolator = InterpolatorFactory::CreateInterpolate(type);
        const float end = type == InterpolatorFactory::CYCLE ? 0 : 1;
        // Animated positions are truncated to whole pixels. An end value just below 1 would stop
        // them one pixel short, so only two curves may be less exact.
        const bool isInexact =
            type == InterpolatorFactory::BOUNCE || type == InterpolatorFactory::SPRING;
        EXPECT_NEAR(interpolator->Interpolate(0), 0, 1e-9f) << type;
        EXPECT_NEAR(interpolator->Interpolate(1), end, isInexact ? 1e-3f : 1e-9f) << type;
    }
}

TEST(Interpolators, DecelerateClampsFractionsOutsideZeroToOne) {
    EXPECT_EQ(DecelerateInterpolator().Interpolate(-0.5f), 0);
    EXPECT_EQ(DecelerateInterpolator().Interpolate(1.5f), 1);
}

TEST(Interpolators, BounceFollowsItsLastTwoArcs) {
    EXPECT_NEAR(BounceInterpolator().Interpolate(0.75f), 0.90091f, 2e-5f);  // in the third arc
    EXPECT_NEAR(BounceInterpolator().Interpolate(1.0f), 1.0f, 1e-4f);  // at the end of the fourth
}

/// A spring of each kind, with a mass of 1.
class DampedSpringTest : public testing::TestWithParam<float> {
protected:
    static constexpr float DAMPING = 30;
    static constexpr float VELOCITY = 4;
    static constexpr float DISTANCE = 2;

    const float stiffness_ = GetParam();
    const PhysicalSpringInterpolator spring_{/*mass=*/1, stiffness_, DAMPING, VELOCITY, DISTANCE};
    const SpringModel& model_ = spring_.GetModel();
};

TEST_P(DampedSpringTest, IsReleasedAtGivenDistanceAndVelocity) {
    EXPECT_NEAR(model_.Position(0), -DISTANCE, 1e-5f);
    EXPECT_NEAR(model_.Velocity(0), VELOCITY, 1e-4f);
}

TEST_P(DampedSpringTest, ObeysTheEquationOfADampedSpring) {
    // Velocity is the derivative of Position, and its own derivative obeys the equation:
    // mass * acceleration = -damping * velocity - stiffness * position.
    for (const float t : {0.05f, 0.1f, 0.2f}) {
        constexpr float HALF_STEP = 0.005f;
        const float speed =
            (model_.Position(t + HALF_STEP) - model_.Position(t - HALF_STEP)) / (2 * HALF_STEP);
        const float acceleration =
            (model_.Velocity(t + HALF_STEP) - model_.Velocity(t - HALF_STEP)) / (2 * HALF_STEP);
        EXPECT_NEAR(model_.Velocity(t), speed, 0.03f);
        EXPECT_NEAR(acceleration, -DAMPING * model_.Velocity(t) - stiffness_ * model_.Position(t),
                    1.0f);
    }
}

TEST_P(DampedSpringTest, SettlesWithin5MsAfterItsDuration) {
    constexpr float THRESHOLD = PhysicalSpringInterpolator::VALUE_THRESHOLD;
    EXPECT_GE(std::fabs(model_.Position(spring_.GetDuration())), THRESHOLD);
    EXPECT_LT(std::fabs(model_.Position(spring_.GetDuration() + 0.005f)), THRESHOLD);
}

// The critical stiffness is the square of half the damping: 15 * 15.
INSTANTIATE_TEST_SUITE_P(UnderDamped, DampedSpringTest, testing::Values(300.0f));
INSTANTIATE_TEST_SUITE_P(Critical, DampedSpringTest, testing::Values(225.0f));
INSTANTIATE_TEST_SUITE_P(OverDamped, DampedSpringTest, testing::Values(100.0f));

TEST(PhysicalSpring, ScalingMassStiffnessAndDampingKeepsMotion) {
    const PhysicalSpringInterpolator light(/*mass=*/1, /*stiffness=*/100, /*damping=*/30,
                                           /*velocity=*/0, /*distance=*/1);
    const PhysicalSpringInterpolator heavy(/*mass=*/1e4f, /*stiffness=*/100e4f, /*damping=*/30e4f,
                                           /*velocity=*/0, /*distance=*/1);
    EXPECT_NEAR(heavy.GetModel().Position(0.3f), light.GetModel().Position(0.3f), 1e-5f);
}

TEST(PhysicalSpring, LogsItsDurationOnce) {
    testing::internal::CaptureStdout();
    const PhysicalSpringInterpolator spring(/*mass=*/1, /*stiffness=*/228, /*damping=*/30,
                                            /*velocity=*/0, /*distance=*/1);
    spring.Interpolate(0.5f);  // logs nothing
    // The search for the duration goes in steps of 0.2 s, and halves the third one six times.
    EXPECT_FLOAT_EQ(spring.GetDuration(), 0.596875f);  // 0.6 - 0.2 / 64
    // The fields (Output)(60) are in every line of the log.
    EXPECT_EQ(testing::internal::GetCapturedStdout(),
              "[ERROR][QOR](Output)(60)PhysicalSpringInterpolator: duration 0.596875\n");
}

TEST(PhysicalSpring, SearchForDurationEndsWithoutStiffness) {
    // The spring never moves. The search ends after 100,000 steps of 0.2 s.
    const PhysicalSpringInterpolator spring(/*mass=*/1, /*stiffness=*/0, /*damping=*/30,
                                            /*velocity=*/0, /*distance=*/1);
    EXPECT_NEAR(spring.GetDuration(), 20'000, 200);
}

TEST(PhysicalSpring, SearchForDurationEndsWithNegativeDamping) {
    // The swings grow until the position is infinite.
    const PhysicalSpringInterpolator spring(/*mass=*/1, /*stiffness=*/228, /*damping=*/-30,
                                            /*velocity=*/0, /*distance=*/1);
    EXPECT_LT(spring.GetDuration(), 10);
}

TEST(PhysicalSpring, SearchForDurationEndsWithoutMass) {
    // The position is not a number. The search ends after one step.
    const PhysicalSpringInterpolator spring(/*mass=*/0, /*stiffness=*/228, /*damping=*/30,
                                            /*velocity=*/0, /*distance=*/1);
    EXPECT_FLOAT_EQ(spring.GetDuration(), 0.2f);
}

TEST(PhysicalFling, SlowsDownToEndSpeed) {
    const PhysicalFlingInterpolator fling(/*velocity=*/-2000, /*endScale=*/1, /*friction=*/0.5f,
                                          /*gain=*/1.5f);
    // The speed is 2000 * gain, the decay rate -4.2 * friction, and the end speed 46.875.
    EXPECT_EQ(fling.GetInitialVelocity(), -2000);
    EXPECT_EQ(fling.GetDirection(), -1);
    EXPECT_EQ(fling.GetSpeed(), 3000);
    EXPECT_FLOAT_EQ(fling.GetDecayRate(), -2.1f);
    EXPECT_FLOAT_EQ(fling.GetSpeed() * std::exp(fling.GetDecayRate() * fling.GetDuration()),
                    46.875f);
    EXPECT_FLOAT_EQ(fling.GetDistance(), (3000 - 46.875f) / 2.1f);
    EXPECT_EQ(fling.Interpolate(0), 0);
    EXPECT_EQ(fling.Interpolate(1), 1);
}

TEST(PhysicalFling, ReplacesParametersNearZero) {
    testing::internal::CaptureStdout();
    const PhysicalFlingInterpolator fling(/*velocity=*/2000, /*endScale=*/0, /*friction=*/0,
                                          /*gain=*/0);
    EXPECT_THAT(
        testing::internal::GetCapturedStdout(),
        HasSubstr("velocity_gain cannot be less or equal to zero! It is now reset to 1.0f"));
    const PhysicalFlingInterpolator expected(/*velocity=*/2000, /*endScale=*/1, /*friction=*/0.5f,
                                             /*gain=*/1);
    EXPECT_EQ(fling.GetDuration(), expected.GetDuration());
    EXPECT_EQ(fling.GetDistance(), expected.GetDistance());
}

TEST(PhysicalFling, DoesNotMoveUnlessFasterThanEndSpeed) {
    for (float velocity : {0.0f, 10.0f, 46.875f, -46.0f}) {  // the end speed is 46.875
        const PhysicalFlingInterpolator fling(velocity, /*endScale=*/1, /*friction=*/0.5f,
                                              /*gain=*/1);
        EXPECT_EQ(fling.GetDuration(), 0);
        EXPECT_EQ(fling.GetDistance(), 0);
        EXPECT_TRUE(std::isfinite(fling.Interpolate(0.5f)));
    }
}

}  // namespace
}  // namespace KIVO::QOR
