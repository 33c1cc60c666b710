#include "qor/widget/button/ui_abs_button.h"

#include <algorithm>

#include "base/call_if_set.h"
#include "base/numbers.h"
#include "qor/device/barrierfree_records.h"
#include "qor/layer/ui_element_layer.h"

namespace KIVO::QOR {

namespace {

using Colors::RgbColor;

RgbColor EnabledColorOf(const UIStateColor& colors) {
    return RgbColor::FromArgbInt(colors.GetColorOfState(/*state=*/0));
}

/// Sets the colour for all states. Does nothing if the enabled button has it already: then the
/// disabled one keeps a colour of its own.
void SetColor(UIStateColor& colors, const RgbColor& color) {
    if (color != EnabledColorOf(colors)) {
        colors = {};
        colors.AddState(UIComponentStateMask::ANY_STATE, static_cast<int>(color.AsArgbInt()));
    }
}

}  // namespace

UIAbsButton::UIAbsButton() : boxLayer_(new UIElementLayer()) {
    boxLayer_->SetElement(defaultElement_.Get(), GetComponentState(), GetLayoutDirection());
    AddLayer(*boxLayer_);
    SetClassName("UIAbsButton");
}

// The state. --------------------------------------------------------------------------------------

void UIAbsButton::SetChecked(bool checked) {
    if (checked == IsChecked()) {
        return;
    }
    WriteState(STATE_CHECKED, checked);

    NotifyComponentStateChanged();
    RefreshElementState();
    CallIfSet(checkedStateChangedCallback_, this, checked);
    CallIfSet(groupCallback_, GetUniqueId());
    Update(IsChecked());  // a listener may have set the state back
}

void UIAbsButton::HandleTap() {
    UIText::HandleTap();
    Toggle();
}

// Appearance. -------------------------------------------------------------------------------------

void UIAbsButton::SetButtonElement(Element* element) {
    ShowElement(*boxLayer_, element);
}

Element* UIAbsButton::GetButtonElement() const {
    return boxLayer_->GetElement();
}

void UIAbsButton::ShowElement(UIElementLayer& layer, Element* element) {
    layer.SetElement(element, GetComponentState(), GetLayoutDirection());
    RequestLayout();
}

void UIAbsButton::SetTextColorOn(const RgbColor& color) {
    SetColor(textColorOn_, color);
    Update(IsChecked());
}

void UIAbsButton::SetTextColorOff(const RgbColor& color) {
    SetColor(textColorOff_, color);
    Update(IsChecked());
}

RgbColor UIAbsButton::GetTextColorOn() const {
    return EnabledColorOf(textColorOn_);
}

RgbColor UIAbsButton::GetTextColorOff() const {
    return EnabledColorOf(textColorOff_);
}

void UIAbsButton::Update(bool checked) {
    UIStateColor& colors = checked ? textColorOn_ : textColorOff_;
    const auto hasRightColorFor = [&](UIComponentState state) {
        return GetTextStateColor()->GetColorOfState(state) == colors.GetColorOfState(state);
    };
    // If the text has the right colours for the enabled and the disabled button already, it keeps
    // its UIStateColor: the host may hold it.
    const UIComponentState state = GetComponentState();
    if (!hasRightColorFor(state & ~STATE_DISABLED) || !hasRightColorFor(state | STATE_DISABLED)) {
        UIText::SetTextColor(&colors);
    }
}

// Layout. -----------------------------------------------------------------------------------------

void UIAbsButton::OnLayout(const RectT<int>& rect) {
    UIText::OnLayout(rect);
    UpdateSublayerAttribute();
}

void UIAbsButton::UpdateSublayerAttribute() {
    const RectT<int> text = GetTextContentRect();
    const Vector2<int> box = GetBoxLayerSize();
    const int freeWidth = SaturatingSubtract(GetContentWidth(), box.x);
    const int gap = box.x / 2;  // the text leaves as much free on both sides of the box
    const int start = IsLayoutRtl() ? SaturatingSubtract(freeWidth, gap) : gap;
    const int x = GetText().empty() ? freeWidth / 2 : start;
    int y = SaturatingAdd(SaturatingSubtract(text.height, box.y) / 2, text.y);
    // After lines were cut off, the text may be less high than the box, and lie at the top or the
    // bottom. A box that is centred on the text would then stick out.
    if (const int freeHeight = SaturatingSubtract(GetTextSpaceHeight(), box.y); freeHeight >= 0) {
        const int top = GetElementTopHeight();
        y = std::clamp(y, top, SaturatingAdd(top, freeHeight));
    }
    PlaceLayer(*boxLayer_, {x, y, box.x, box.y});
}

void UIAbsButton::PlaceLayer(UIElementLayer& layer, const RectT<int>& rect) {
    layer.SetRect(rect);
    layer.AdjustToContainer(/*adjust=*/true);
}

std::optional<Vector2<int>> UIAbsButton::SizeOfBounds(const Element* element) {
    const RectT<int> bounds =
        element != nullptr ? element->GetBounds() : Element::DEFAULT_BOUNDS_RECT;
    if (bounds == Element::DEFAULT_BOUNDS_RECT) {
        return std::nullopt;
    }
    return Vector2<int>{bounds.width, bounds.height};
}

Vector2<int> UIAbsButton::GetBoxLayerSize() const {
    const int half = GetTextSize() / 2;
    const Element* element = GetButtonElement();
    return SizeOfBounds(element).value_or(Vector2<int>{element != nullptr ? half : 0, half});
}

int UIAbsButton::GetBoxSize() const {
    const int width = GetBoxLayerSize().x;
    return SaturatingAdd(width, width);
}

int UIAbsButton::GetCompoundElementStartHeight() const {
    const std::optional<Vector2<int>> box = SizeOfBounds(GetButtonElement());
    return box ? std::max(GetAroundElementStartHeight(), box->y) : GetAroundElementStartHeight();
}

// Accessibility. ----------------------------------------------------------------------------------

void UIAbsButton::InitBarrierfreeEventImpl(BarrierfreeEvent& event) {
    UIText::InitBarrierfreeEventImpl(event);
    event.checked = IsChecked();
}

void UIAbsButton::InitBarrierfreeNodeInfoImpl(BarrierfreeNodeInfo& info) {
    UIText::InitBarrierfreeNodeInfoImpl(info);
    info.checked = IsChecked();
    info.checkable = true;
}

}  // namespace KIVO::QOR
