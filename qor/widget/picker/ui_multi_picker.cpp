/*
 * Joins several wheels in one row into a single control. Settings are passed on to each wheel,
 * while touch, focus, keys and the crown all lead to ChooseWheel, which moves the current index
 * and the highlight together. Keys and the crown first go through OperateCurrentWheel, which looks
 * for a usable wheel if the current one is not. New values travel the other way, from the wheel
 * through onValueChanged_ to OnValueChangedListener, where a derived class can react. A derived
 * class also has to put the wheels in row_, as UIDatePicker does.
 */
#include "qor/widget/picker/ui_multi_picker.h"

#include <algorithm>
#include <utility>

#include "qor/component/part_limit.h"
#include "qor/event/key_codes.h"
#include "qor/event/key_event.h"

namespace KIVO::QOR {

namespace {

bool IsUsable(const UIPicker& wheel) {
    return wheel.IsEnabled() && wheel.GetVisibility() == UIComponent::VISIBLE;
}

}  // namespace

UIMultiPicker::UIMultiPicker(int wheelCount) {
    // No width of their own and equal weights: the wheels share the width of the row evenly.
    UIDirectionalLayoutConfig share(0, MATCH_PARENT);
    share.weight = 1;
    for (int i = 0; i < wheelCount; ++i) {
        // The vector holds pointers, so the address of a wheel stays the same while more are
        // added.
        UIPicker& wheel = *wheels_.emplace_back(std::make_unique<UIPicker>());
        wheel.SetLayoutConfig(&share);
        wheel.SetOnTapCallbacks(
            /*tap=*/nullptr, /*down=*/[this, i](const TapUpDownInfo&) { ChooseWheel(i); },
            /*up=*/nullptr, /*cancel=*/nullptr);
        // OnValueChangedListener is virtual, so this reaches the override of the derived class.
        wheel.onValueChanged_ = [this](UIPicker* changed, size_t oldValue, size_t newValue) {
            OnValueChangedListener(changed, oldValue, newValue);
        };
    }
    // Start from the number the wheels really have, because SetSelectorWheelItemNum skips a number
    // equal to itemNum_.
    itemNum_ = First().GetSelectorWheelItemNum();

    UIStackLayoutConfig fill(MATCH_PARENT, MATCH_PARENT);
    fill.alignment = GRAVITY_CENTER;
    row_.SetOrientation(UILayoutManager::HORIZONTAL);
    AddComponent(&row_, &fill);

    // Takes the value over from the wheels. The override in this class would needlessly write it
    // back to all of them.
    UIStackLayout::SetRotationSensitivity(First().GetRotationSensitivity());
    SetRotationDeadZoneEnabled(true);
    SetupUnifiedNonTouchScroller();
}

UIMultiPicker::~UIMultiPicker() {
    // Remove the row before the wheels are destroyed, because one of them may have the focus.
    RemoveComponent(&row_);
}

// Settings of all wheels. -------------------------------------------------------------------------

template <typename Setter, typename Value>
void UIMultiPicker::SetForAllWheels(Setter setter, const Value& value) {
    // Hidden wheels get the value too, so they match the others when they are shown later.
    for (const auto& wheel : wheels_) {
        std::invoke(setter, *wheel, value);
    }
}

void UIMultiPicker::SetNormalTextSize(uint32_t size) {
    if (size != GetNormalTextSize()) {
        SetForAllWheels(&UIPicker::SetNormalTextSize, size);
    }
}

void UIMultiPicker::SetSelectedTextSize(uint32_t size) {
    if (size != GetSelectedTextSize()) {
        SetForAllWheels(&UIPicker::SetSelectedTextSize, size);
    }
}

void UIMultiPicker::SetNormalTextColor(const Colors::RgbColor& color) {
    if (color != GetNormalTextColor()) {
        SetForAllWheels(&UIPicker::SetNormalTextColor, color);
    }
}

void UIMultiPicker::SetSelectedTextColor(const Colors::RgbColor& color) {
    // Compares with the stored colour and not with that of a wheel, because the operated wheel may
    // have a colour of its own.
    if (color == selectedTextColor_) {
        return;
    }
    selectedTextColor_ = color;
    // This also recolours the operated wheel. Its own colour returns with the next
    // SetOperatedTextColor, or when it becomes the operated wheel anew.
    SetForAllWheels(&UIPicker::SetSelectedTextColor, color);
}

void UIMultiPicker::SetShaderColor(const Colors::RgbColor& color) {
    SetForAllWheels(&UIPicker::SetShaderColor, color);
}

void UIMultiPicker::SetNormalTextFont(const Font* font) {
    SetForAllWheels(&UIPicker::SetNormalTextFont, font);
}

void UIMultiPicker::SetSelectedTextFont(const Font* font) {
    SetForAllWheels(&UIPicker::SetSelectedTextFont, font);
}

// Unlike the text colour, a background of the operated wheel survives this call. The new element
// is stored, and that wheel gets it when it loses its special background or stops being the
// operated one.
void UIMultiPicker::SetSelectedTextBackground(Element* element) {
    selectedBackground_ = element;
    for (const auto& wheel : wheels_) {
        if (wheel.get() != operated_ || !operatedBackground_) {
            wheel->SetSelectedTextBackground(element);
        }
    }
}

void UIMultiPicker::SetSelectedNormalTextMarginRatio(float ratio) {
    SetForAllWheels(&UIPicker::SetSelectedNormalTextMarginRatio, ratio);
}

void UIMultiPicker::SetSelectorWheelItemNum(size_t wanted) {
    // With a 64-bit size_t, -1 arrives as 2^64 - 1 and would be cut to PART_LIMIT here. So the
    // check for negative numbers below has to look at `wanted`, not at `count`.
    const size_t count = std::min<size_t>(wanted, PART_LIMIT);
    // A negative number of the host is a huge one here.
    if (count == itemNum_ || static_cast<int64_t>(wanted) < 0) {
        return;
    }
    itemNum_ = count;
    SetForAllWheels(&UIPicker::SetSelectorWheelItemNum, count);
}

// What a wheel does can differ from the setting: a month wheel with only two months allowed does
// not wrap, even if `wrap` is true, but starts to once its range has grown enough. The result
// tells only what the last wheel does.
bool UIMultiPicker::SetWrapSelectorWheel(bool wrap) {
    wrap_ = wrap;
    SetForAllWheels(&UIPicker::SetWrapWhenAllowed, wrap);
    return wheels_.back()->GetWrapSelectorWheel();
}

void UIMultiPicker::SetOnPlaySoundCallback(const std::function<void()>& callback) {
    SetForAllWheels(&UIPicker::SetOnPlaySoundCallback, callback);
}

void UIMultiPicker::SetRotationSensitivity(float sensitivity) {
    UIStackLayout::SetRotationSensitivity(sensitivity);
    SetForAllWheels(&UIPicker::SetRotationSensitivity, sensitivity);
}

void UIMultiPicker::SetVibrationEffectEnabled(bool enabled) {
    UIStackLayout::SetVibrationEffectEnabled(enabled);
    SetForAllWheels(&UIPicker::SetVibrationEffectEnabled, enabled);
}

void UIMultiPicker::CommitTargetValues() {
    for (const auto& wheel : wheels_) {
        wheel->CommitTargetValue();
    }
}

// The current and the operated wheel. -------------------------------------------------------------
//
// The keys and the crown turn the current wheel. The operated wheel is the one that was used last.
// It can have its own text colour and background. In a new picker, no wheel is the operated one.

void UIMultiPicker::SetOperatedTextColor(const Colors::RgbColor& color) {
    // Set the colour even if it is not new: SetSelectedTextColor may have replaced it in the wheel.
    if (operated_ != nullptr) {
        operated_->SetSelectedTextColor(color);
    }
    // The flag is needed because the initial value of operatedTextColor_ could also be a colour
    // that is set on purpose. Without it, setting that colour first would look like no change.
    if (hasOperatedTextColor_ && color == operatedTextColor_) {
        return;
    }
    operatedTextColor_ = color;
    hasOperatedTextColor_ = true;
    Invalidate();
}

void UIMultiPicker::SetOperatedTextBackground(Element* element) {
    // Unregister before the pointer is replaced. Afterwards the old element is out of reach here,
    // and would still report its destruction to this picker.
    if (operatedBackground_) {
        operatedBackground_->GetDestroyNotificator().RemoveDestroyListener(this);
    }
    operatedBackground_ = element;
    if (element != nullptr) {
        element->GetDestroyNotificator().AddDestroyListener(this);
    }
    // Null removes the special background, so the operated wheel falls back to the common one.
    if (operated_ != nullptr) {
        operated_->SetSelectedTextBackground(element != nullptr ? element
                                                                : selectedBackground_.Get());
    }
}

void UIMultiPicker::SetOperatedWheel(UIPicker* wheel) {
    if (wheel == nullptr || wheel == operated_) {
        return;
    }
    operated_ = wheel;
    // One pass both highlights the new wheel and resets the old one. The setters are called only
    // for values that differ, so wheels that are not involved are left alone.
    for (const auto& each : wheels_) {
        const bool operated = each.get() == wheel;
        const Colors::RgbColor& color = operated ? operatedTextColor_ : selectedTextColor_;
        // Until an operated colour has been set, the wheels keep the colours they have. The
        // background needs no such flag, because an empty operatedBackground_ already means that
        // there is none.
        if (hasOperatedTextColor_ && each->GetSelectedTextColor() != color) {
            each->SetSelectedTextColor(color);
        }
        Element* background =
            (operated && operatedBackground_ ? operatedBackground_ : selectedBackground_).Get();
        if (each->GetSelectedTextBackground() != background) {
            each->SetSelectedTextBackground(background);
        }
    }
}

void UIMultiPicker::ChooseWheel(int index) {
    currentIndex_ = index;
    SetOperatedWheel(&Wheel(index));
}

void UIMultiPicker::RequestChildFocus(UIComponent& child, UIComponent* focused) {
    UIStackLayout::RequestChildFocus(child, focused);
    // The wheels are children of the row and not of this container, so `child` does not tell which
    // wheel is meant. Look for the one with the focus instead.
    for (int i = 0; i < GetWheelCount(); ++i) {
        if (Wheel(i).HasFocus()) {
            ChooseWheel(i);
        }
    }
}

UIPicker* UIMultiPicker::OperateCurrentWheel() {
    const int index = GetCurrentPickerIndex();
    if (index == NO_WHEEL) {
        return nullptr;
    }
    ChooseWheel(index);
    // This is the wheel at `index` even if SetOperatedWheel returned early, because it does so
    // when that wheel is already the operated one.
    return operated_;
}

bool UIMultiPicker::IsReachableByKey(const UIPicker& wheel) const {
    return IsUsable(wheel);
}

// Looks for the next wheel a key can reach, with `side` 1 for right and -1 for left. In a
// right-to-left row, column 0 is at the right edge: from there, side 1 gives column -1, so the
// loop does not run and the result is NO_WHEEL. The search does not continue at the other end.
int UIMultiPicker::FindNeighbour(int side) const {
    // The order in the row may differ from that of wheels_.
    const int step = row_.IsLayoutRtl() ? -side : side;
    int column = row_.IndexOfChild(&Wheel(currentIndex_)) + step;
    for (; column >= 0 && column < GetWheelCount(); column += step) {
        const auto wheel = std::ranges::find_if(
            wheels_, [&](const auto& each) { return each.get() == row_.GetChildAt(column); });
        if (wheel != wheels_.end() && IsReachableByKey(**wheel)) {
            // The callers need the index in wheels_, which may differ from the column.
            return static_cast<int>(wheel - wheels_.begin());
        }
    }
    return NO_WHEEL;
}

// Not a plain getter: it moves currentIndex_ to the wheel it finds. It searches from the current
// wheel to the end, then back to the start. With wheel 1 current and the wheels 1 and 2 disabled,
// it tries 1, 2 and 1 again, and settles on 0. If no wheel is usable, currentIndex_ stays as it
// is.
int UIMultiPicker::GetCurrentPickerIndex() {
    for (const int step : {1, -1}) {
        for (int i = currentIndex_; i >= 0 && i < GetWheelCount(); i += step) {
            if (IsUsable(Wheel(i))) {
                return currentIndex_ = i;
            }
        }
    }
    return NO_WHEEL;
}

// Keys, mouse wheel and crown. --------------------------------------------------------------------

bool UIMultiPicker::DispatchKeyEvent(const KeyEvent& event) {
    bool handled = false;
    // Any key, even one that is not handled below, makes the current wheel the operated one.
    // Without a usable wheel, the key goes straight to the container.
    if (UIPicker* wheel = OperateCurrentWheel()) {
        switch (event.keyCode) {
            case KeyCode::DPAD_LEFT:
            case KeyCode::DPAD_RIGHT:
            case KeyCode::TAB:
                handled = ProcessChoosingKey(event);
                break;
            case KeyCode::DPAD_UP:
            case KeyCode::DPAD_DOWN:
                handled = ProcessTurningKey(*wheel, event);
                break;
            default:
                break;
        }
    }
    return handled || UIStackLayout::DispatchKeyEvent(event);
}

bool UIMultiPicker::ProcessChoosingKey(const KeyEvent& event) {
    // Consumes the release only of a key whose press has chosen a wheel. Other releases go on to
    // the container, as their presses did.
    if (event.IsKeyUp() && event.keyCode == heldKey_) {
        heldKey_ = NO_KEY;
        return true;
    }
    if (!event.IsKeyDown()) {
        return false;
    }
    // Shift reverses the direction of the tab key: if it normally leads to the right, it leads to
    // the left with shift, and the other way round.
    const bool toTheRight = event.keyCode == KeyCode::TAB ? IsTabLeadingRight() != event.shift
                                                          : event.keyCode == KeyCode::DPAD_RIGHT;
    const int index = toTheRight ? GetRightPickerIndex() : GetLeftPickerIndex();
    // There is no wheel left on this side, so the container gets the key.
    if (index == NO_WHEEL) {
        return false;
    }
    heldKey_ = event.keyCode;
    // Choose the wheel before asking for the focus, so that the choice does not depend on whether
    // the wheel accepts it.
    ChooseWheel(index);
    Wheel(index).RequestFocus();
    OnWheelChosenByKey(event);
    return true;
}

bool UIMultiPicker::ProcessTurningKey(UIPicker& wheel, const KeyEvent& event) {
    // The current wheel gets the key first, whether it has the focus or not.
    if (wheel.DispatchKeyEvent(event)) {
        return true;
    }
    // The container will pass the key on to the wheel with the focus. Make sure that this is the
    // current wheel.
    if (event.IsKeyDown() && row_.GetFocusedChild() != nullptr && !wheel.HasFocus()) {
        wheel.RequestFocus();
    }
    return false;
}

// crownWheel_ is kept from the start of a scroll to its end, so the whole scroll goes to one wheel
// even if another becomes the current one meanwhile.
bool UIMultiPicker::OnNonTouchScrollStart(const MultimodalEventImpl& event) {
    // The wheel under the mouse pointer has already had this event. A mouse turns no other wheel.
    crownWheel_ = event.sourceDevice == SourceDevice::MOUSE ? nullptr : OperateCurrentWheel();
    return crownWheel_ != nullptr && crownWheel_->OnNonTouchScrollStart(event);
}

bool UIMultiPicker::OnNonTouchScrollUpdate(const MultimodalEventImpl& event, float dx, float dy) {
    return crownWheel_ != nullptr && crownWheel_->OnNonTouchScrollUpdate(event, dx, dy);
}

bool UIMultiPicker::OnNonTouchScrollEnd() {
    // Cleared before the call, so that a scroll started during it would not lose its wheel.
    UIPicker* const wheel = std::exchange(crownWheel_, nullptr);
    return wheel != nullptr && wheel->OnNonTouchScrollEnd();
}

// Geometry. ---------------------------------------------------------------------------------------

void UIMultiPicker::OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) {
    const bool wrapsWidth = GetLayoutConfig()->width == MATCH_CONTENT;
    const bool wrapsHeight = GetLayoutConfig()->height == MATCH_CONTENT;
    // The sum of several widths may not fit in an int, so it is added up in 64 bits and limited at
    // the end.
    int64_t width = 0;
    int height = 0;
    for (const auto& wheel : wheels_) {
        if (wheel->GetVisibility() != VISIBLE) {
            continue;
        }
        // The layout width of the wheels is 0, so the width they need must be asked for here.
        // Three visible wheels of 100 by 200 give 300 by 200; with one of them hidden, it is 200
        // by 200.
        width += wrapsWidth ? wheel->GetPickerWidth() : 0;
        height = std::max(height, wrapsHeight ? wheel->GetPickerHeight() : 0);
    }
    // Handing the result down as an exact size makes the row, which fills the picker, share out
    // just this space.
    UIStackLayout::OnMeasureContent(
        wrapsWidth ? MeasureSpec::Make(SaturatedInt(width), MeasureSpec::EXACTLY) : widthSpec,
        wrapsHeight ? MeasureSpec::Make(height, MeasureSpec::EXACTLY) : heightSpec);
}

void UIMultiPicker::OnLayout(const RectT<int>& rect) {
    // The parent may give the picker another size than it has measured.
    row_.Measure(MeasureSpec::Make(std::max(rect.width, 0), MeasureSpec::EXACTLY),
                 MeasureSpec::Make(std::max(rect.height, 0), MeasureSpec::EXACTLY));
    UIStackLayout::OnLayout(rect);
    if (First().GetVisibility() == HIDDEN) {
        // The first wheel decides where the lines are, but a hidden wheel is not measured.
        First().UpdateItemHeight(GetContentHeight());
    }
    // Comes last, because the lines depend on the size and the item height that the first wheel
    // has got above.
    lines_.Place(First());
}

void UIMultiPicker::OnWidthChanged(int width) {
    UIStackLayout::OnWidthChanged(width);
    lines_.Place(First());
}

void UIMultiPicker::OnHeightChanged(int height) {
    UIStackLayout::OnHeightChanged(height);
    lines_.Place(First());
}

void UIMultiPicker::SetDisplayedLinesElements(Element* top, Element* bottom) {
    // New elements have no place yet, so they are placed at once instead of at the next layout.
    lines_.SetElements(top, bottom);
    lines_.Place(First());
}

}  // namespace KIVO::QOR
