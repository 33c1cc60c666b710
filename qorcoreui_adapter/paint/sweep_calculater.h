#pragma once

#include <cstdint>
#include <vector>

namespace KIVO::QOR {

/// A stop of a sweep gradient: an ARGB colour, and its angle as a fraction of a full turn, from 0
/// to 1. Comparisons of stops only compare the angles.
class ColorAndAngle {
public:
    ColorAndAngle(uint32_t color, float angle) : color_(color), angle_(AngleCorrection(angle)) {}

    uint32_t GetColor() const { return color_; }
    float GetAngle() const { return angle_; }
    void SetAngle(float angle) { angle_ = AngleCorrection(angle); }
    /// Despite its name, turns the stop by `delta`.
    void Route(float delta) { SetAngle(angle_ + delta); }

    /// Corrects the angle. Callers need not do this: the constructor and SetAngle have done it.
    void AngleCorrection() { angle_ = AngleCorrection(angle_); }
    /// Converts an angle to the range from 0 to 1 by adding or removing full turns. An angle that
    /// is already in this range is kept at least a millionth away from its ends.
    static float AngleCorrection(float angle);

    bool operator<(const ColorAndAngle& other) const { return angle_ < other.angle_; }
    bool operator>(const ColorAndAngle& other) const { return angle_ > other.angle_; }
    bool operator==(const ColorAndAngle& other) const { return angle_ == other.angle_; }

private:
    uint32_t color_;
    float angle_;
};

/// Prepares the stops of a sweep gradient, so that there is no edge where the circle closes.
class SweepCalculater {
public:
    /// Spreads the colours evenly over the turn.
    explicit SweepCalculater(const std::vector<uint32_t>& colors);
    /// Spreads the colours evenly, unless there are as many positions as colours.
    SweepCalculater(const std::vector<uint32_t>& colors, const std::vector<float>& positions);

    void Add(uint32_t color, float angle) { stops_.emplace_back(color, angle); }
    /// Despite its name, turns all stops by `delta`.
    void RouteAll(float delta);
    /// Sorts the stops by their angles, in ascending order.
    void Sort();

    std::vector<ColorAndAngle> GetColorAndAngle() const { return stops_; }
    /// Sorts the stops, and appends their colours and angles to the two lists. Adds a stop before
    /// and one after them, both with the colour at which the circle closes: a mix of the first and
    /// the last colour. Appends nothing if there are no stops.
    void OutColorAngle(std::vector<uint32_t>& colors, std::vector<float>& positions);

    /// Returns the colour at a place between two colours. The nearer colour counts more.
    static uint32_t MixColor(uint32_t color1, uint32_t color2, float distance1, float distance2);

private:
    void InitColorAngle(const std::vector<uint32_t>& colors, const std::vector<float>& positions);

    std::vector<ColorAndAngle> stops_;
};

}  // namespace KIVO::QOR
