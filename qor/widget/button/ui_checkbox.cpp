#include "qor/widget/button/ui_checkbox.h"

namespace KIVO::QOR {

namespace {

constexpr char CHECKED_KEY[] = "UICheckbox_isChecked";

}  // namespace

void UICheckbox::SetTextColor(UIStateColor* colors) {
    if (colors == nullptr) {
        return;
    }
    const auto take = [colors](UIStateColor& own, UIComponentState state) {
        UIStateColor taken;
        for (const UIComponentState disabled : {STATE_DISABLED, 0u}) {
            taken.AddState(
                {.required = disabled},
                colors->GetColorOfState(state | disabled, own.GetColorOfState(disabled)));
        }
        own = taken;
    };
    take(textColorOn_, STATE_CHECKED);
    take(textColorOff_, 0);
    Update(IsChecked());
}

void UICheckbox::OnSaveState(SaveStateMap& state) {
    UIComponent::OnSaveState(state);
    state.emplace(CHECKED_KEY, SaveStateValue(IsChecked()));
}

void UICheckbox::OnRestoreState(const SaveStateMap& state) {
    UIComponent::OnRestoreState(state);
    const auto entry = state.find(CHECKED_KEY);
    if (entry != state.end() && entry->second.IsBool()) {
        SetChecked(*entry->second.Get<bool>());
    }
}

}  // namespace KIVO::QOR
