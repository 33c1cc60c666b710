#include "qor/widget/button/ui_checkbox.h"

namespace KIVO::QOR {

namespace {

constexpr char CHECKED_KEY[] = "UICheckbox_isChecked";

}  // namespace

void UICheckbox::SetTextColor(UIStateColor* colors) {
    if (colors == nullptr) {
        return;
    }
    // Replaces the colours for disabled and enabled by those that `colors` has for `checkedState`.
    const auto copyColors = [colors](UIStateColor& target, UIComponentState checkedState) {
        UIStateColor copy;
        for (const UIComponentState disabled : {STATE_DISABLED, 0u}) {
            copy.AddState(
                {.required = disabled},
                colors->GetColorOfState(checkedState | disabled, target.GetColorOfState(disabled)));
        }
        target = copy;
    };
    copyColors(textColorOn_, STATE_CHECKED);
    copyColors(textColorOff_, 0);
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
