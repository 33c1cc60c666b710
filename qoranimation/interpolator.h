#pragma once

namespace KIVO::QOR {

/// An easing curve: maps the elapsed part of an animation's time to the animated value.
class Interpolator {
public:
    virtual ~Interpolator() = default;

    /// Returns the value at `fraction`, which is 0 at the start of an iteration and 1 at its end.
    /// In between, the value may be below 0 or above 1.
    virtual float Interpolate(float fraction) const = 0;
};

}  // namespace KIVO::QOR
