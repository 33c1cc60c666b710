#include "qor/gesture/velocity_detector_strategy.h"

#include <limits>

#include "base/numbers.h"

namespace KIVO::QOR {

namespace {

constexpr int64_t MIN_DELTA_US = 10'000;  // closer samples are mostly noise
constexpr int64_t RECENT_DELTA_US = 200'000;

}  // namespace

Vector2<int> SimpleVelocityDetectorStrategy::Get() const {
    return GetWithin(std::numeric_limits<int32_t>::max());  // 36 minutes: in effect, no limit
}

Vector2<int> SimpleVelocityDetectorStrategy::GetFlingVelocity() const {
    // After a rest of 200 ms, only the last sample before it counts.
    return GetWithin(GetDeltaToPreviousUs());
}

Vector2<int> SimpleVelocityDetectorStrategy::GetWithin(int64_t maxDeltaUs) const {
    Vector2<float> velocity = Calc(MIN_DELTA_US, RECENT_DELTA_US);
    if (velocity == Vector2<float>()) {
        velocity = Calc(MIN_DELTA_US, maxDeltaUs);
    }
    return {TruncToInt(velocity.x), TruncToInt(velocity.y)};
}

int64_t SimpleVelocityDetectorStrategy::GetDeltaUs(int age) const {
    return movements_.GetByAge(0).timeNs / 1000 - movements_.GetByAge(age).timeNs / 1000;
}

int64_t SimpleVelocityDetectorStrategy::GetDeltaToPreviousUs() const {
    for (int age = 1; age < movements_.GetCount(); age++) {
        if (GetDeltaUs(age) >= MIN_DELTA_US) {
            return GetDeltaUs(age);
        }
    }
    return 0;
}

Vector2<float> SimpleVelocityDetectorStrategy::Calc(int64_t minDeltaUs, int64_t maxDeltaUs) const {
    const Movement& newest = movements_.GetByAge(0);
    Vector2<float> velocity;
    // The weight is the interval of the sample that was merged last, not the sum of all intervals.
    // A true average would change the speed of all flings.
    float weight = 0;
    for (int age = 1; age < movements_.GetCount(); age++) {
        const Movement& sample = movements_.GetByAge(age);
        const int64_t deltaUs = GetDeltaUs(age);
        if (deltaUs < minDeltaUs || deltaUs > maxDeltaUs) {
            continue;
        }
        const auto interval = static_cast<float>(deltaUs);
        const float perSecond = 1'000'000.0f / interval;
        const auto merge = [&](int64_t distance, float average) {
            const float speed = static_cast<float>(distance) * perSecond;
            return (speed * interval + average * weight) / (weight + interval);
        };
        velocity = {merge(int64_t{newest.x} - sample.x, velocity.x),
                    merge(int64_t{newest.y} - sample.y, velocity.y)};
        weight = interval;
    }
    return velocity;
}

}  // namespace KIVO::QOR
