#pragma once

#include <functional>
#include <memory>
#include <utility>

#include "qor/widget/progress/ui_abs_slider.h"

namespace KIVO::QOR {

/// A slider that is tapped and dragged and tells of it, with a step button at each end if it is
/// given one. The value does not move when the finger goes down. A press on a step button is no
/// touch of the slider, unless it leaves the button.
class UISlider : public UIAbsSlider {
    QOR_TYPE(UISlider, UIAbsSlider)

public:
    using ValueCallback = std::function<void(UISlider*, int progress, bool fromUser)>;

    /// As large as the bounds of its element; without a size where those are not set.
    class NestedButton : public UIElementLayer {
    public:
        NestedButton(Element* element, Callback callback);

        const Callback callback;
    };

    std::string GetClassName() const override { return "UISlider"; }

    /// Hears each progress that is accepted, also by call, and also the same one again.
    void SetValueChangedListener(ValueCallback listener) { valueChanged_ = std::move(listener); }

    /// The callback runs for a tap on the element, and for each motion of a long press; an empty
    /// one moves the progress by a step. Null removes the button, and the long press of both. A
    /// press beside the buttons is long only for a long click callback, or else may become a drag.
    void SetIncreaseButton(Element* element, Callback callback);
    void SetDecreaseButton(Element* element, Callback callback);
    Element* GetIncreaseButtonElement() const;
    Element* GetDecreaseButtonElement() const;

    void HandleTapDown(const TapUpDownInfo& info) override;
    void HandleTapUp(const TapUpDownInfo& info) override;
    void HandleTapCancel() override;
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
    /// The far end is the right or the bottom one.
    void PlaceButton(NestedButton* button, bool atFarEnd);
    /// Under a local point, or null.
    const NestedButton* FindButtonAt(const Vector2<double>& point) const;
    bool HasButtons() const { return increaseButton_ != nullptr || decreaseButton_ != nullptr; }
    /// Whether there is one; it was called then.
    bool PressButtonAt(const Vector2<double>& point);

    ValueCallback valueChanged_;
    std::unique_ptr<NestedButton> increaseButton_;
    std::unique_ptr<NestedButton> decreaseButton_;
};

}  // namespace KIVO::QOR
