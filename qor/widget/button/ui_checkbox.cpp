/*
 * Keeps separate text colours for the checked and the unchecked state, and carries the checked
 * state through saving and restoring under one key. New colours go into textColorOn_ and
 * textColorOff_, and Update then shows those of the present state.
 */
#include "qor/widget/button/ui_checkbox.h"

namespace KIVO::QOR {

namespace {

constexpr char CHECKED_KEY[] = "UICheckbox_isChecked";

}  // namespace

void UICheckbox::SetTextColor(UIStateColor* colors) {
    if (colors == nullptr) {
        return;
    }
    // Sets the disabled and the enabled colour of `target` to those of `colors` for `checkedState`.
    const auto copyColors = [colors](UIStateColor& target, UIComponentState checkedState) {
        // Built apart from target, which still supplies the fallback colours while the loop runs.
        UIStateColor result;
        for (const UIComponentState disabled : {STATE_DISABLED, 0u}) {
            result.AddState(
                {.required = disabled},
                colors->GetColorOfState(checkedState | disabled, target.GetColorOfState(disabled)));
        }
        target = result;
    };
    copyColors(textColorOn_, STATE_CHECKED);
    copyColors(textColorOff_, /*checkedState=*/0);
    Update(IsChecked());
}

void UICheckbox::OnSaveState(SaveStateMap& state) {
    UIComponent::OnSaveState(state);
    state.emplace(CHECKED_KEY, SaveStateValue(IsChecked()));
}

void UICheckbox::OnRestoreState(const SaveStateMap& state) {
    UIComponent::OnRestoreState(state);
    const auto entry = state.find(CHECKED_KEY);
    // A missing entry, or one that is no bool, leaves the present state alone.
    if (entry != state.end() && entry->second.IsBool()) {
        SetChecked(*entry->second.Get<bool>());
    }
}

}  // namespace KIVO::QOR
