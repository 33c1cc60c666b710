#pragma once

#include <cstdint>
#include <vector>

namespace KIVO::QOR {

/// A colour of a sweep gradient (ARGB) and where it sits: a part of a full turn, from 0 to 1.
/// Stops compare by their angles.
class ColorAndAngle {
public:
    ColorAndAngle(uint32_t color, float angle) : color_(color), angle_(AngleCorrection(angle)) {}

    uint32_t GetColor() const { return color_; }
    float GetAngle() const { return angle_; }
    void SetAngle(float angle) { angle_ = AngleCorrection(angle); }
    /// Despite its name, turns the stop by `delta`.
    void Route(float delta) { SetAngle(angle_ + delta); }

    void AngleCorrection() { angle_ = AngleCorrection(angle_); }
    /// Brings an angle within one turn. At its very ends it is moved a little inwards.
    static float AngleCorrection(float angle);

    bool operator<(const ColorAndAngle& other) const { return angle_ < other.angle_; }
    bool operator>(const ColorAndAngle& other) const { return angle_ > other.angle_; }
    bool operator==(const ColorAndAngle& other) const { return angle_ == other.angle_; }

private:
    uint32_t color_;
    float angle_;
};

/// Prepares the stops of a sweep gradient, so that its colours also flow into each other where the
/// circle closes.
class SweepCalculater {
public:
    /// Spreads the colours evenly over the turn.
    explicit SweepCalculater(const std::vector<uint32_t>& colors);
    /// Spreads the colours evenly, unless there are as many positions as colours.
    SweepCalculater(const std::vector<uint32_t>& colors, const std::vector<float>& positions);

    void Add(uint32_t color, float angle) { stops_.emplace_back(color, angle); }
    /// Despite its name, turns all stops by `delta`.
    void RouteAll(float delta);
    /// By angle, ascending.
    void Sort();

    std::vector<ColorAndAngle> GetColorAndAngle() const { return stops_; }
    /// Sorts the stops and appends them to both lists, between two of the colour in which the
    /// circle closes. Appends nothing when there are none.
    void OutColorAngle(std::vector<uint32_t>& colors, std::vector<float>& positions);

    /// The colour at the distance `w1` from `c1` and `w2` from `c2`.
    static uint32_t MixColor(uint32_t c1, uint32_t c2, float w1, float w2);

private:
    void InitColorAngle(const std::vector<uint32_t>& colors, const std::vector<float>& positions);

    std::vector<ColorAndAngle> stops_;
};

}  // namespace KIVO::QOR
