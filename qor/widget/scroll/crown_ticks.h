#pragma once

namespace KIVO::QOR {

class UIComponent;

/// Lets the device vibrate while the crown scrolls a component: weakly after every 30 vp, and
/// strongly once when the component can't scroll any further.
class CrownTicks {
public:
    void StartRotation();
    void EndRotation() { rotating_ = false; }
    bool IsRotating() const { return rotating_; }

    /// Call it each time the component is scrolled by `step`. `atStart` and `atEnd` tell whether it
    /// is at the start or the end of its content.
    void Count(UIComponent& component, int step, bool atStart, bool atEnd);

private:
    bool rotating_ = false;
    /// Set after a strong tick, and at first, until the component scrolls away from the start or
    /// the end of its content.
    bool borderTicked_ = true;
    int accumulated_ = 0;  // the distance since the last weak tick, in pixels
};

}  // namespace KIVO::QOR
