#include "qor/widget/button/ui_checkbox.h"

#include "qor/element/ui_state_color.h"

namespace KIVO::QOR {

namespace {

constexpr char CHECKED_KEY[] = "UICheckbox_isChecked";

}  // namespace

void UICheckbox::SetTextColor(UIStateColor* colors) {
    if (colors != nullptr) {
        SetTextColorsOfSome(*colors);
    }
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
