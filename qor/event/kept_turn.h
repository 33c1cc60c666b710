#pragma once

#include <chrono>
#include <cstdint>

#include "base/shared_data_pointer.h"
#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

class UIComponent;

/// What wheel or crown have begun to turn in a window keeps their steps, also at its end, until
/// they have rested, the pointer has moved away, or a key, a button or a finger has gone down. So
/// nothing is turned only because it comes under the pointer, or gets the focus, on the way.
class KeptTurn {
public:
    /// After the last step.
    static constexpr std::chrono::milliseconds REST{600};
    /// How far the pointer may move from one step to the next.
    static constexpr float SLOP_VP = 16;

    struct Source {
        bool wheel = false;      // or else the crown
        bool ctrl = false;       // which makes another thing of the wheel
        Vector2<float> pointer;  // of the wheel
    };

    /// For each step, before it is dispatched. Whether it belongs to the keeper.
    bool GoesOn(const Source& source, float density);
    /// Null when it has gone. Then its steps are lost.
    UIComponent* GetKeeper() const { return keeper_.Get(); }
    /// The component has taken a step. The first one becomes the keeper.
    void Keep(UIComponent& component);
    void End() { kept_ = false; }

private:
    Source source_;
    int64_t lastStepNs_ = 0;
    bool kept_ = false;
    SharedDataPointer<UIComponent> keeper_;
};

}  // namespace KIVO::QOR
