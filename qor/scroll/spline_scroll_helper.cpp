#include "qor/scroll/spline_scroll_helper.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "base/clock.h"
#include "base/numbers.h"

namespace KIVO::QOR {
namespace {

// A fling of speed v goes DISTANCE_FACTOR x v² - friction x v pixels. Without friction, it takes
// 2 x v x DURATION_SCALE / GRAVITY milliseconds. Do not reorder the operations below or change
// their precision: the result could differ by a pixel.
constexpr float SQUARE_DIVISOR = 9978.905f;
constexpr double SQUARE_SCALE = 0.8939966636005579;
constexpr double DISTANCE_FACTOR = 8.958865117000924e-05;  // SQUARE_SCALE / SQUARE_DIVISOR
constexpr double DURATION_SCALE = 0.8509035245341184;
constexpr float GRAVITY = 9.80665f;

constexpr int SPLINE_STEPS = 100;

/// Returns the part of the distance that is covered after `step` hundredths of the duration.
float SplinePosition(int step) {
    // Three parabolas make up the spline: linear x step - square x step² + constant.
    struct Parabola {
        int lastStep;
        double linear;
        double square;
        double constant;
    };
    static constexpr Parabola PIECES[] = {{50, 0.0286133, 0.000232667, 0.001},
                                          {90, 0.013, 6.66667e-5, 0.366667},
                                          {99, 0.0116408, 5.91813e-5, 0.427495}};
    for (const Parabola& piece : PIECES) {
        if (step >= 0 && step <= piece.lastStep) {
            return static_cast<float>(piece.linear * step - piece.square * step * step +
                                      piece.constant);
        }
    }
    return 1;
}

struct SplinePoint {
    float share;  // the part of the distance that is covered
    float slope;
};

/// Returns the point of the spline at `time`, a part of the duration. Between two steps, the spline
/// is a straight line.
SplinePoint SplineAt(float time) {
    const int step = TruncToInt(SPLINE_STEPS * time);
    if (step >= SPLINE_STEPS) {
        return {1, 0};
    }
    const float stepStart = static_cast<float>(step) / SPLINE_STEPS;
    const float stepEnd = static_cast<float>(step + 1) / SPLINE_STEPS;
    const float share = SplinePosition(step);
    const float slope = (SplinePosition(step + 1) - share) / (stepEnd - stepStart);
    return {share + (time - stepStart) * slope, slope};
}

int AddRounded(int start, float distance) {
    return SaturatingAdd(start, TruncToInt(std::round(distance)));
}

}  // namespace

double SplineScrollHelper::GetFlingDistance(int velocity) const {
    const int64_t speed = std::abs(int64_t{velocity});
    const float square = static_cast<float>(speed * speed) / SQUARE_DIVISOR;
    const float lostDistance = static_cast<float>(speed) * friction_;
    return std::max(0.0, square * SQUARE_SCALE - lostDistance);
}

int SplineScrollHelper::GetFlingDurationInMs(int velocity) const {
    const int64_t speed = std::abs(int64_t{velocity});
    // Friction takes the same part from the duration as from the distance.
    const auto freeDuration = static_cast<float>(2.0 * speed * DURATION_SCALE / GRAVITY);
    const float lostDistance = static_cast<float>(speed) * friction_;
    const auto freeDistance = static_cast<float>(GetFlingDistance(velocity) + lostDistance);
    return TruncToInt(freeDistance > 0 ? freeDuration - lostDistance * freeDuration / freeDistance
                                       : freeDuration);
}

double SplineScrollHelper::GetFlingVelocity(double distance) const {
    const double friction = friction_;
    return (std::sqrt(distance * 4 * DISTANCE_FACTOR + friction * friction) + friction) * 0.5 /
           DISTANCE_FACTOR;
}

void SplineScrollHelper::Fling(int start, int velocity, int min, int max) {
    finished_ = false;
    initialVelocity_ = currentVelocity_ = velocity;
    startTime_ = TimeUtils::CurrentTimeMillis();
    start_ = current_ = start;
    duration_ = splineDuration_ = GetFlingDurationInMs(velocity);
    splineDistance_ = TruncToInt(std::copysign(GetFlingDistance(velocity), velocity));
    final_ = std::min(std::max(SaturatingAdd(start, splineDistance_), min), max);
}

bool SplineScrollHelper::Update() {
    const int64_t elapsed = GetElapsed();
    if (elapsed > duration_) {
        return false;
    }
    if (splineDuration_ == 0) {
        // The fling is too slow to move. If it has a velocity, it ends only with the next update.
        return std::exchange(currentVelocity_, 0) != 0;
    }
    const SplinePoint point = SplineAt(static_cast<float>(elapsed) / splineDuration_);
    currentVelocity_ = TruncToInt(point.slope * splineDistance_ / splineDuration_ * 1000);
    current_ = AddRounded(start_, point.share * splineDistance_);
    return true;
}

void SplineScrollHelper::StartScroll(int start, int distance, int duration) {
    finished_ = false;
    start_ = current_ = start;
    final_ = SaturatingAdd(start, distance);
    startTime_ = TimeUtils::CurrentTimeMillis();
    duration_ = duration;
    initialVelocity_ = currentVelocity_ = 0;
}

void SplineScrollHelper::UpdateScroll(float fraction) {
    if (duration_ <= 0 || GetElapsed() >= duration_) {
        Finish();
        return;
    }
    current_ = AddRounded(start_, GetDistance() * fraction);
}

void SplineScrollHelper::Finish() {
    current_ = final_;
    finished_ = true;
}

void SplineScrollHelper::Shift(int offset) {
    for (int* position : {&start_, &current_, &final_}) {
        *position = SaturatingAdd(*position, offset);
    }
}

void SplineScrollHelper::FlingPhysical(int duration, float finalPosition) {
    duration_ = duration;
    final_ = TruncToInt(finalPosition);
}

void SplineScrollHelper::UpdatePhysical(float position, float velocity) {
    current_ = TruncToInt(position);
    currentVelocity_ = TruncToInt(velocity);
}

void SplineScrollHelper::FinishAt(float position) {
    final_ = TruncToInt(position);
    Finish();
}

int SplineScrollHelper::GetDistance() const {
    return SaturatingSubtract(final_, start_);
}

int64_t SplineScrollHelper::GetElapsed() const {
    return TimeUtils::CurrentTimeMillis() - startTime_;
}

float SplineScrollHelper::GetElapsedShare() const {
    return static_cast<float>(GetElapsed()) / duration_;
}

}  // namespace KIVO::QOR
