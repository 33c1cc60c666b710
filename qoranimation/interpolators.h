#pragma once

#include "qoranimation/interpolator.h"

// Interpolators that compute a short formula. Those with a tension also return values below 0 or
// above 1. A higher tension takes them further out.

namespace KIVO::QOR {

class LinearInterpolator : public Interpolator {
public:
    float Interpolate(float fraction) const override { return fraction; }
};

/// Starts slowly. A higher factor makes the start slower.
class AccelerateInterpolator : public Interpolator {
public:
    explicit AccelerateInterpolator(float factor = 1.0f) : factor_(factor) {}
    float Interpolate(float fraction) const override;

private:
    float factor_;
};

/// Ends slowly. A higher factor makes the end slower.
class DecelerateInterpolator : public Interpolator {
public:
    explicit DecelerateInterpolator(float factor = 1.0f) : factor_(factor) {}
    float Interpolate(float fraction) const override;

private:
    float factor_;
};

/// Starts and ends slowly.
class AccelerateDecelerateInterpolator : public Interpolator {
public:
    float Interpolate(float fraction) const override;
};

/// Moves backwards first, and then to the end.
class AnticipateInterpolator : public Interpolator {
public:
    explicit AnticipateInterpolator(float tension = 2.0f) : tension_(tension) {}
    float Interpolate(float fraction) const override;

private:
    float tension_;
};

/// Moves beyond the end and comes back.
class OvershootInterpolator : public Interpolator {
public:
    explicit OvershootInterpolator(float tension = 2.0f) : tension_(tension) {}
    float Interpolate(float fraction) const override;

private:
    float tension_;
};

/// Moves backwards first, then beyond the end, and comes back.
class AnticipateOvershootInterpolator : public Interpolator {
public:
    explicit AnticipateOvershootInterpolator(float tension = 3.0f) : tension_(tension) {}
    float Interpolate(float fraction) const override;

private:
    float tension_;
};

/// Bounces off the end like a dropped ball.
class BounceInterpolator : public Interpolator {
public:
    float Interpolate(float fraction) const override;
};

/// Moves along a cubic curve with the given slopes at its start and end.
class CubicHermiteInterpolator : public Interpolator {
public:
    explicit CubicHermiteInterpolator(float startTangent = 4.0f, float endTangent = 4.0f)
        : startTangent_(startTangent), endTangent_(endTangent) {}
    float Interpolate(float fraction) const override;

private:
    float startTangent_;
    float endTangent_;
};

/// Swings around 0 as a sine wave, and ends at 0.
class CycleInterpolator : public Interpolator {
public:
    explicit CycleInterpolator(float cycles = 1.0f) : cycles_(cycles) {}
    float Interpolate(float fraction) const override;

private:
    float cycles_;
};

/// Starts and ends slowly, almost like AccelerateDecelerateInterpolator.
class SmoothStepInterpolator : public Interpolator {
public:
    float Interpolate(float fraction) const override;
};

/// Swings around the end value and comes to rest there. A lower factor makes it swing faster.
class SpringInterpolator : public Interpolator {
public:
    explicit SpringInterpolator(float factor = 0.4f) : factor_(factor) {}
    float Interpolate(float fraction) const override;

private:
    float factor_;
};

/// The curve from (0, 0) to (1, 1) with the control points (x1, y1) and (x2, y2).
class CubicBezierInterpolator : public Interpolator {
public:
    CubicBezierInterpolator(float x1, float y1, float x2, float y2)
        : x1_(x1), y1_(y1), x2_(x2), y2_(y2) {}
    float Interpolate(float fraction) const override;

private:
    float x1_;
    float y1_;
    float x2_;
    float y2_;
};

}  // namespace KIVO::QOR
