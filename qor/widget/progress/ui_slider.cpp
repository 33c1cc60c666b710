#include "qor/widget/progress/ui_slider.h"

#include <cmath>

#include "base/call_if_set.h"
#include "qor/component/own_coordinates.h"

namespace KIVO::QOR {

namespace {

/// Returns the pixel of a point. The slider finds its buttons by whole pixels.
template <typename T>
Vector2<double> Truncated(const Vector2<T>& point) {
    return {std::trunc(point.x), std::trunc(point.y)};
}

}  // namespace

void UISlider::OnProgressRefresh(float /*scale*/, bool fromUser, int progress) {
    CallIfSet(valueChanged_, this, progress, fromUser);
}

// The step buttons. -------------------------------------------------------------------------------

UISlider::NestedButton::NestedButton(Element* element, Callback callback)
    : callback(std::move(callback)) {
    const SizeT<int> size = GetBoundsSize(element, 0);
    SetRect({0, 0, size.width, size.height});
}

void UISlider::SetIncreaseButton(Element* element, Callback callback) {
    SetButton(increaseButton_, element, std::move(callback), /*direction=*/1);
}

void UISlider::SetDecreaseButton(Element* element, Callback callback) {
    SetButton(decreaseButton_, element, std::move(callback), /*direction=*/-1);
}

Element* UISlider::GetIncreaseButtonElement() const {
    return increaseButton_ != nullptr ? increaseButton_->GetElement() : nullptr;
}

Element* UISlider::GetDecreaseButtonElement() const {
    return decreaseButton_ != nullptr ? decreaseButton_->GetElement() : nullptr;
}

void UISlider::SetButton(std::unique_ptr<NestedButton>& button, Element* element, Callback callback,
                         int direction) {
    DropLayer(button);
    if (element != nullptr) {
        if (!callback) {
            callback = [this, direction](UIComponent*) {
                SetProgress(SaturatedInt(GetProgress() + int64_t{direction} * GetStep()));
            };
        }
        button = std::make_unique<NestedButton>(element, std::move(callback));
        ShowElement(*button, element);
        AddLayer(*button);
    }
    RequestInvalidate();
    // During a long press on a button, each motion of the finger calls the button's callback.
    SetTakesLongClicks(FOR_CONTENT, HasButtons());
}

void UISlider::UpdateLayerAttribute() {
    UIAbsSlider::UpdateLayerAttribute();
    // The far end is the right or the bottom one. The increase button is at the top of a vertical
    // slider.
    const bool growsToFarEnd = !IsVertical() && !IsLayoutRtl();
    PlaceButton(increaseButton_.get(), growsToFarEnd);
    PlaceButton(decreaseButton_.get(), !growsToFarEnd);
}

void UISlider::PlaceButton(NestedButton* button, bool atFarEnd) {
    if (button == nullptr || button->GetElement() == nullptr) {
        return;
    }
    // Oriented exchanges the axes of a vertical slider, so that x always runs along the bar.
    const RectT<int> content = Oriented(contentRect_);
    const SizeT<int> size = GetBoundsSize(button->GetElement(), 0);
    RectT<int> rect = Oriented({0, 0, size.width, size.height});
    rect.x = atFarEnd ? SaturatingSubtract(content.width, rect.width, endInset_) : endInset_;
    rect.y = SaturatedInt((int64_t{content.height} - rect.height) / 2);
    button->SetRect(Oriented(rect));
}

const UISlider::NestedButton* UISlider::FindButtonAt(const Vector2<double>& point) const {
    const Vector2<double> inContent = point - Vector2<double>(GetContentLeft(), GetContentTop());
    for (const NestedButton* button : {increaseButton_.get(), decreaseButton_.get()}) {
        if (button != nullptr && IsInside(button->GetRect(), inContent)) {
            return button;
        }
    }
    return nullptr;
}

bool UISlider::PressButtonAt(const Vector2<double>& point) {
    const NestedButton* button = FindButtonAt(point);
    if (button != nullptr) {
        CallIfSet(button->callback, this);
    }
    return button != nullptr;
}

// Touches. ----------------------------------------------------------------------------------------

// When the finger goes down, HandleScrollDown and HandleTapDown are called, because the touch may
// become a drag or a tap. Once it is one of them, the other gesture is cancelled.

void UISlider::HandleTapDown(const TapUpDownInfo& info) {
    UIAbsSlider::HandleTapDown(info);
    // HandleScrollDown comes first, and has begun the touch unless the finger is on a button.
    if (gestures_ != 0) {
        gestures_ |= TAP;
    }
}

void UISlider::HandleTapUp(const TapUpDownInfo& info) {
    const Vector2<double> point = Truncated(ToLocalPoint(*this, info.localPoint));
    ResetPressedState();
    if (PressButtonAt(point)) {
        CancelGesture(TAP);  // the finger may have gone down beside the button
        return;
    }
    // A tap counts as a short drag. It has begun with the down, unless that was on a button.
    BeginGesture(DRAG);
    if (IsInside(contentRect_, point)) {
        SetProgressAt(point);
    }
    HandleScrollEnd(/*info=*/{});
}

void UISlider::HandleTapCancel() {
    UIAbsSlider::HandleTapCancel();
    CancelGesture(TAP);
}

bool UISlider::CanLongPressAt(const Vector2<float>& point) const {
    return !HasButtons() || HasLongClickCallback() ||
           FindButtonAt(Truncated(ToLocalPoint(*this, point))) != nullptr;
}

void UISlider::HandleLongPressMotion(const LongPressInfo& info) {
    if (!PressButtonAt(Truncated(ToLocalPoint(*this, info.localPoint)))) {
        UIAbsSlider::HandleLongPressMotion(info);
    }
}

void UISlider::HandleScrollDown(const DragInfo& info) {
    gestures_ = 0;
    if (FindButtonAt(Truncated(info.downPoint)) == nullptr) {
        BeginGesture(DRAG);
    }
}

void UISlider::HandleScrollStart(const DragInfo& /*info*/) {
    BeginGesture(DRAG);
}

void UISlider::HandleScrollEnd(const DragInfo& /*info*/) {
    EndTouch();
}

void UISlider::HandleScrollCancel(const DragInfo& /*info*/) {
    CancelGesture(DRAG);
}

}  // namespace KIVO::QOR
