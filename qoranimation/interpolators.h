#pragma once

#include "qoranimation/interpolator.h"

// The curves that need no more than a formula. A curve with a tension goes beyond its ends, the
// further the higher the tension is.

namespace KIVO::QOR {

class LinearInterpolator : public Interpolator {
public:
    float Interpolate(float fraction) const override { return fraction; }
};

/// Starts slowly, the more so the higher the factor.
class AccelerateInterpolator : public Interpolator {
public:
    explicit AccelerateInterpolator(float factor = 1.0f) : factor_(factor) {}
    float Interpolate(float fraction) const override;

private:
    float factor_;
};

/// Ends slowly, the more so the higher the factor.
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

/// Goes back before it sets off.
class AnticipateInterpolator : public Interpolator {
public:
    explicit AnticipateInterpolator(float tension = 2.0f) : tension_(tension) {}
    float Interpolate(float fraction) const override;

private:
    float tension_;
};

/// Goes too far and comes back.
class OvershootInterpolator : public Interpolator {
public:
    explicit OvershootInterpolator(float tension = 2.0f) : tension_(tension) {}
    float Interpolate(float fraction) const override;

private:
    float tension_;
};

/// Does both.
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

/// A cubic with the given slopes at its start and end.
class CubicHermiteInterpolator : public Interpolator {
public:
    explicit CubicHermiteInterpolator(float startTangent = 4.0f, float endTangent = 4.0f)
        : startTangent_(startTangent), endTangent_(endTangent) {}
    float Interpolate(float fraction) const override;

private:
    float startTangent_;
    float endTangent_;
};

/// Swings about 0 and ends there.
class CycleInterpolator : public Interpolator {
public:
    explicit CycleInterpolator(float cycles = 1.0f) : cycles_(cycles) {}
    float Interpolate(float fraction) const override;

private:
    float cycles_;
};

class SmoothStepInterpolator : public Interpolator {
public:
    float Interpolate(float fraction) const override;
};

/// Swings about the end, faster the lower the factor, and comes to rest there.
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
