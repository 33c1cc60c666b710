#pragma once

#include "base/shared_data_pointer.h"
#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

class UIComponent;

/// A temporary change that an animation makes to how a component is drawn. The component's own
/// properties stay as they are, and may change at any time. Offsets and rotations of several
/// effects add up; alphas and scales multiply.
///
/// An effect lasts until it is removed or destroyed, or the component leaves its scene.
class AnimationEffect {
public:
    struct Values {
        /// Returns `from` for a share of 0, and `to` for a share of 1.
        static Values Between(const Values& from, const Values& to, float share);

        float alpha = 1;
        Vector2<float> scale{1, 1};
        Vector2<int> offset{0, 0};  // in pixels
        float rotation = 0;         // in degrees
    };

    AnimationEffect(UIComponent& component, const Values& values);
    ~AnimationEffect() { Remove(); }
    AnimationEffect(const AnimationEffect&) = delete;

    /// Changes the values. Has no visible result after Remove.
    void Show(const Values& values);
    const Values& GetValues() const { return values_; }
    /// Removes the offset along x, along y or along both. Later values do not bring it back.
    void StopMoving(bool x, bool y);
    void Remove();
    /// Removes all effects on the component, whoever made them.
    static void RemoveAll(UIComponent& component);
    /// Returns null after Remove.
    UIComponent* GetComponent() const { return component_.Get(); }

private:
    friend class UIComponent;

    SharedDataPointer<UIComponent> component_;
    Values values_;
    Vector2<int> offsetFactor_{1, 1};  // for each axis: 1, or 0 after StopMoving
};

}  // namespace KIVO::QOR
