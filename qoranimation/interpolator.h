#pragma once

namespace KIVO::QOR {

/// Maps the share of an animation's time that has passed to the share of its way that is done.
class Interpolator {
public:
    virtual ~Interpolator() = default;

    /// 0 is the start of an iteration, 1 its end. The result may leave that range on the way.
    virtual float Interpolate(float fraction) const = 0;
};

}  // namespace KIVO::QOR
