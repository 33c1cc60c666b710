#include "qor/gesture/velocity_detector.h"

#include <climits>
#include <optional>
#include <vector>

#include "testing/engine_fixture.h"

namespace KIVO::QOR {
namespace {

using namespace std::chrono_literals;
using VelocityDetectorTest = EngineFixture;

TEST_F(VelocityDetectorTest, AveragesVelocitiesToNewestSample) {
    struct Sample {
        int x;
        std::chrono::nanoseconds time;
    };
    const struct {
        const char* what;
        std::vector<Sample> samples;
        int velocity;
        std::optional<int> flingVelocity = std::nullopt;  // if it differs
    } cases[] = {
        {"no sample", {}, 0},
        {"one sample", {{5, 0ms}}, 0},
        {"two samples", {{0, 0ms}, {32, 16ms}}, 2000},
        {"too little time between them", {{0, 0ms}, {32, 5ms}}, 0},
        {"times in reverse", {{0, 50ms}, {32, 0ms}}, 0},
        {"times rounded down to microseconds", {{0, 999ns}, {10, 10ms}}, 1000},
        // The velocities to the newest sample are 1000 over 10 ms, 2000 over 20 and 1000 over 40.
        // Each is averaged with the result so far, which weighs as much as the last interval:
        // (1000 x 10 + 2000 x 20) / 30 = 1667, and then (1000 x 40 + 1667 x 20) / 60 = 1222.
        {"average of several", {{0, 0ms}, {0, 20ms}, {30, 30ms}, {40, 40ms}}, 1222},
        // Samples of more than 200 ms ago count only if the others give no velocity.
        {"old sample and newer ones", {{-9000, 0ms}, {0, 300ms}, {20, 320ms}}, 1000},
        {"only an old sample besides the newest", {{0, 0ms}, {250, 250ms}}, 1000},
        // The velocities are 0 over 300 ms and 273 over 330: (0 x 300 + 273 x 330) / 630 = 142.
        // A fling ignores the move before the rest.
        {"rest at the end", {{0, 0ms}, {90, 30ms}, {90, 330ms}}, 142, 0},
        // During the rest, the finger moves by 3 pixels: 10 over 300 ms and 282 over 330 make
        // (10 x 300 + 282 x 330) / 630 = 152. The last sample comes from lifting the finger.
        {"slow move at the end", {{0, 0ms}, {90, 30ms}, {93, 330ms}, {93, 330ms}}, 152, 10},
        {"largest distance", {{INT_MIN, 0ms}, {INT_MAX, 10ms}}, INT_MAX},
    };
    for (const auto& [what, samples, velocity, flingVelocity] : cases) {
        VelocityDetector detector;
        for (const Sample& sample : samples) {
            detector.Add(sample.x, /*y=*/7, sample.time.count());
        }
        EXPECT_EQ(detector.Get(), Vector2(velocity, 0)) << what;
        EXPECT_EQ(detector.GetFlingVelocity(), Vector2(flingVelocity.value_or(velocity), 0))
            << what;
    }
}

TEST_F(VelocityDetectorTest, KeepsNewestTwentySamplesUntilCleared) {
    VelocityDetector detector;
    detector.Add(0, -1000);
    for (int i = 0; i < 19; i++) {
        Advance(10ms);
        detector.Add(0, 0);
    }
    EXPECT_GT(detector.Get().y, 0);
    // Only the first of the 20 samples was elsewhere. The next sample pushes it out.
    Advance(10ms);
    detector.Add(0, 0);
    EXPECT_EQ(detector.Get().y, 0);

    detector.Clear();
    Advance(10ms);
    detector.Add(0, 500);
    EXPECT_EQ(detector.Get().y, 0);
}

TEST_F(VelocityDetectorTest, HostDetectorScalesAndClampsOnCompute) {
    VelocityDetectorState state(VelocityDetector::STRATEGY_DEFAULT);
    const auto stored = [&state] {
        Vector2<float> velocity;
        state.GetVelocity(velocity.x, velocity.y);
        return velocity;
    };
    state.AddMovement(0, 0);
    Advance(10ms);
    state.AddMovement(-20, 3);
    EXPECT_EQ(stored(), Vector2(0.0f, 0.0f));
    // In pixels per 1000 ms, with at most 500 on each axis.
    state.ComputeCurrentVelocity(1000, 500, 500);
    EXPECT_EQ(stored(), Vector2(-500.0f, 300.0f));
    // In pixels per 10 ms.
    state.ComputeCurrentVelocity(10, 500, 2);
    EXPECT_EQ(stored(), Vector2(-20.0f, 2.0f));
    state.Clear();
    EXPECT_EQ(stored(), Vector2(0.0f, 0.0f));
}

}  // namespace
}  // namespace KIVO::QOR
