#pragma once

namespace KIVO::QOR {

class UIComponent;

/// Makes the ticks of the crown: the device vibrates for a moment while the crown scrolls a
/// component. A weak tick comes after every 30 vp, and a strong one when the component can't scroll
/// any further.
class CrownTicks {
public:
    void StartRotation();
    void EndRotation() { rotating_ = false; }
    bool IsRotating() const { return rotating_; }

    /// Adds `step` to the scrolled distance, in pixels, and ticks if that is due. `atStart` and
    /// `atEnd` tell whether the component is at the start or the end of its content.
    void Count(UIComponent& component, int step, bool atStart, bool atEnd);

private:
    bool rotating_ = false;
    /// While this is set, there is no strong tick. It is set at first and after each strong tick,
    /// until the component scrolls away from the start or the end of its content.
    bool borderTicked_ = true;
    int distance_ = 0;  // scrolled since the last weak tick, in pixels
};

}  // namespace KIVO::QOR
