#pragma once

namespace KIVO::QOR {

class UIComponent;

/// The haptic ticks of a component that the crown scrolls: a weak one for every 30 vp, and a strong
/// one on reaching a border.
class CrownTicks {
public:
    void StartRotation();
    void EndRotation() { rotating_ = false; }
    bool IsRotating() const { return rotating_; }

    /// The component is about to be scrolled by `step`, from a place that may be at its borders.
    void Count(UIComponent& component, int step, bool atStart, bool atEnd);

private:
    bool rotating_ = false;
    bool borderTicked_ = true;
    int accumulated_ = 0;
};

}  // namespace KIVO::QOR
