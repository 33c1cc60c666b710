#pragma once

#include "base/shared_data_pointer.h"
#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

class UIComponent;

/// What an animation shows of a component besides what that is. The component's own values are left
/// alone, and may change at any time; several looks at once add up.
///
/// It is lent until it is taken back, its object ends, or the component leaves its scene.
class LentLook {
public:
    struct Values {
        static Values Between(const Values& from, const Values& to, float share);

        float alpha = 1;             // to multiply by
        Vector2<float> scale{1, 1};  // to multiply by
        Vector2<int> way{0, 0};      // to add to the place
        float rotation = 0;          // degrees to add
    };

    LentLook(UIComponent& component, const Values& values);
    ~LentLook() { TakeBack(); }
    LentLook(const LentLook&) = delete;

    /// Once it has been taken back, it shows nothing any more.
    void Show(const Values& values);
    const Values& GetValues() const { return values_; }
    /// Somebody else moves the component along these axes from now on.
    void StayOut(bool x, bool y);
    void TakeBack();
    /// All that is lent to the component, by whomever.
    static void TakeBackAll(UIComponent& component);
    /// Null once it has been taken back.
    UIComponent* GetComponent() const { return component_.Get(); }

private:
    friend class UIComponent;

    SharedDataPointer<UIComponent> component_;
    Values values_;
    Vector2<int> mayMove_{1, 1};  // along each axis
};

}  // namespace KIVO::QOR
