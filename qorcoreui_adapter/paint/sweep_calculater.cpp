#include "qorcoreui_adapter/paint/sweep_calculater.h"

#include <algorithm>
#include <cmath>

#include "base/numbers.h"

namespace KIVO::QOR {

namespace {

// Angles are fractions of a full turn, from 0 to 1.
constexpr float MARGIN = 0.000001f;  // between the stops and the ends of the turn
constexpr float FIRST_ANGLE = MARGIN;
constexpr float LAST_ANGLE = 0.999999f;

}  // namespace

float ColorAndAngle::AngleCorrection(float angle) {
    if (angle > 1 + MARGIN) {
        return angle - std::trunc(angle);
    }
    if (angle < -MARGIN) {
        return angle - std::trunc(angle) + 1;
    }
    return std::clamp(angle, FIRST_ANGLE, LAST_ANGLE);
}

SweepCalculater::SweepCalculater(const std::vector<uint32_t>& colors) {
    InitColorAngle(colors, {});
}

SweepCalculater::SweepCalculater(const std::vector<uint32_t>& colors,
                                 const std::vector<float>& positions) {
    InitColorAngle(colors, positions);
}

void SweepCalculater::InitColorAngle(const std::vector<uint32_t>& colors,
                                     const std::vector<float>& positions) {
    const size_t count = colors.size();
    const float step = count > 1 ? LAST_ANGLE / static_cast<float>(count - 1) : 0;
    for (size_t i = 0; i < count; ++i) {
        Add(colors[i], positions.size() == count ? positions[i] : static_cast<float>(i) * step);
    }
    Sort();
}

void SweepCalculater::RouteAll(float delta) {
    if (delta == 0) {
        return;
    }
    for (ColorAndAngle& stop : stops_) {
        stop.Route(delta);
    }
}

void SweepCalculater::Sort() {
    // Two stops with the same angle make a hard edge. So they must keep their order.
    std::stable_sort(stops_.begin(), stops_.end());
}

void SweepCalculater::OutColorAngle(std::vector<uint32_t>& colors, std::vector<float>& positions) {
    if (stops_.empty()) {
        return;
    }
    Sort();
    const ColorAndAngle& first = stops_.front();
    const ColorAndAngle& last = stops_.back();
    // The turn begins and ends with the same colour, a mix of the last stop and the first.
    const uint32_t closingColor =
        MixColor(first.GetColor(), last.GetColor(), first.GetAngle(), 1 - last.GetAngle());

    positions.push_back(FIRST_ANGLE);
    colors.push_back(closingColor);
    for (const ColorAndAngle& stop : stops_) {
        positions.push_back(stop.GetAngle());
        colors.push_back(stop.GetColor());
    }
    positions.push_back(LAST_ANGLE);
    colors.push_back(closingColor);
}

uint32_t SweepCalculater::MixColor(uint32_t color1, uint32_t color2, float distance1,
                                   float distance2) {
    if (distance1 < MARGIN) {
        return color1;
    }
    if (distance2 < MARGIN) {
        return color2;
    }
    uint32_t mixed = 0;
    for (int shift = 0; shift < 32; shift += 8) {
        // The weight of each colour is the distance of the other one. In double precision, a
        // channel that is equal in both colours does not change.
        const double sum = static_cast<double>(color1 >> shift & 0xFF) * distance2 +
                           static_cast<double>(color2 >> shift & 0xFF) * distance1;
        mixed |=
            static_cast<uint32_t>(TruncToInt(sum / (static_cast<double>(distance1) + distance2)))
            << shift;
    }
    return mixed;
}

}  // namespace KIVO::QOR
