#pragma once

#include <functional>
#include <memory>
#include <utility>

#include "qor/widget/progress/ui_abs_slider.h"

namespace KIVO::QOR {

/// A slider that the user taps or drags. It can have a step button at each end.
///
/// The value does not change when the finger goes down, but with the tap or the drag that follows.
/// The touch listeners are not called for a press on a step button, unless the finger leaves the
/// button.
class UISlider : public UIAbsSlider {
    QOR_TYPE(UISlider, UIAbsSlider)

public:
    using ValueCallback = std::function<void(UISlider*, int progress, bool fromUser)>;

    /// A step button. It has the width and the height of its element's bounds, or 0 for those that
    /// are not set.
    class NestedButton : public UIElementLayer {
    public:
        NestedButton(Element* element, Callback callback);

        const Callback callback;
    };

    std::string GetClassName() const override { return "UISlider"; }

    /// Sets a listener that is called when the user or the application has set the progress. That
    /// may be the same as before.
    void SetValueChangedListener(ValueCallback listener) { valueChanged_ = std::move(listener); }

    /// Sets a step button. `callback` is called for a tap on it, and for each motion of a long
    /// press. An empty callback is replaced by one that changes the progress by a step. A null
    /// element removes the button.
    void SetIncreaseButton(Element* element, Callback callback);
    void SetDecreaseButton(Element* element, Callback callback);
    Element* GetIncreaseButtonElement() const;
    Element* GetDecreaseButtonElement() const;

    void HandleTapDown(const TapUpDownInfo& info) override;
    void HandleTapUp(const TapUpDownInfo& info) override;
    void HandleTapCancel() override;
    /// In a slider with step buttons, a finger that is held beside them makes no long press, unless
    /// there is a callback for long clicks. So it can still drag the thumb.
    bool CanLongPressAt(const Vector2<float>& point) const override;
    void HandleLongPressMotion(const LongPressInfo& info) override;
    void HandleScrollDown(const DragInfo& info) override;
    void HandleScrollStart(const DragInfo& info) override;
    void HandleScrollEnd(const DragInfo& info) override;
    void HandleScrollCancel(const DragInfo& info) override;

protected:
    void UpdateLayerAttribute() override;
    void OnProgressRefresh(float scale, bool fromUser, int progress) override;

private:
    void SetButton(std::unique_ptr<NestedButton>& button, Element* element, Callback callback,
                   int direction);
    /// Places the button at the right or the bottom end of the bar if `atFarEnd` is set, and else
    /// at the left or the top end.
    void PlaceButton(NestedButton* button, bool atFarEnd);
    /// Returns the button at a point in local coordinates, or null.
    const NestedButton* FindButtonAt(const Vector2<double>& point) const;
    bool HasButtons() const { return increaseButton_ != nullptr || decreaseButton_ != nullptr; }
    /// Calls the callback of the button at this point. Returns false if there is no button.
    bool PressButtonAt(const Vector2<double>& point);

    ValueCallback valueChanged_;
    std::unique_ptr<NestedButton> increaseButton_;
    std::unique_ptr<NestedButton> decreaseButton_;
};

}  // namespace KIVO::QOR
