/*
 * Keeps a single selection among radio buttons by listening to each of them. A button reports a
 * change through its group callback to OnButtonChanged, which either tells the listener or hands a
 * newly checked button to SetCheckedButtonByIndex. That method unchecks the previous button,
 * records the new one in checked_ and checks it if necessary. Since SetChecked can run listeners
 * that change the group, the code reads parent and selection again after such calls.
 */
#include "qor/widget/button/ui_radio_container.h"

#include "base/call_if_set.h"
#include "qor/widget/button/ui_radio_button.h"

namespace KIVO::QOR {

UIRadioContainer::UIRadioContainer() {
    SetClassName("UIRadioContainer");
}

bool UIRadioContainer::AddComponent(UIComponent* child, int index, UILayoutConfig* config) {
    if (GetCheckedButton() == nullptr) {
        checked_ = nullptr;  // or a removed button would be the checked one when it is added again
    }
    if (!UIDirectionalLayout::AddComponent(child, index, config)) {
        return false;
    }
    auto* button = QorDynamicCast<UIRadioButton>(child);
    if (button == nullptr || button->GetParent() != this) {
        return true;
    }

    button->SetGroupCallback([container = Link(this)](uint64_t id) {
        if (auto* group = QorDynamicCast<UIRadioContainer>(container.Get())) {
            group->OnButtonChanged(id);
        }
    });
    const bool hasRememberedIndex =
        rememberedIndex_ != NO_INDEX && static_cast<int>(rememberedIndex_) == index;
    // The remembered index is compared with the requested index, not with the resulting position.
    // After SetCheckedButtonByIndex(2) on an empty container, a button added with index 2 is
    // checked, but one added with index -1 is not.
    if (button->IsChecked() || (GetCheckedButton() == nullptr && hasRememberedIndex)) {
        SetCheckedButtonByIndex(IndexOfChild(button));
    }
    return true;
}

void UIRadioContainer::OnButtonChanged(uint64_t id) {
    const UIRadioButton* button = GetButtonById(static_cast<long>(id));
    if (button == nullptr || !button->IsChecked()) {
        return;
    }
    if (button == GetCheckedButton()) {
        // SetCheckedButtonByIndex has checked it, or it was unchecked directly and is checked
        // again.
        CallIfSet(checkedChangedCallback_, this, GetCheckedIndex());
    } else {
        SetCheckedButtonByIndex(IndexOfChild(button));
    }
}

void UIRadioContainer::SetCheckedButtonByIndex(size_t index) {
    if (index == NO_INDEX) {
        Clear();
        return;
    }
    if (rememberedIndex_ == NO_INDEX) {
        rememberedIndex_ = index;  // only the first one, for a button that is added later
    }
    UIRadioButton* button = GetButtonByIndex(index);
    // A recorded button that was unchecked directly passes this test, so it can be checked again.
    if (button == nullptr || (button == GetCheckedButton() && button->IsChecked())) {
        return;
    }
    if (!UncheckPrevious(*button)) {
        return;
    }
    // Must be set before SetChecked: OnButtonChanged then finds the button recorded and calls the
    // listener, instead of coming back here.
    checked_ = button;
    if (button->IsChecked()) {  // by a tap, by its own SetChecked, or before it was added
        CallIfSet(checkedChangedCallback_, this, GetCheckedIndex());
    } else {
        button->SetChecked(true);  // calls OnButtonChanged, which calls the listener
    }
}

bool UIRadioContainer::UncheckPrevious(UIRadioButton& next) {
    if (UIRadioButton* previous = GetCheckedButton()) {
        previous->SetChecked(false);
    }
    if (next.GetParent() != this) {
        return false;
    }
    const UIRadioButton* present = GetCheckedButton();
    const bool hasListenerChecked = present != nullptr && present->IsChecked();
    if (!hasListenerChecked) {
        return true;
    }
    // The choice of the listener wins. If A is checked, B is tapped and a listener of A checks C,
    // then C stays and B is unchecked again.
    if (present != &next) {
        next.SetChecked(false);
    }
    return false;
}

void UIRadioContainer::Clear() {
    ForEachChild([](UIComponent& child) {
        if (auto* button = QorDynamicCast<UIRadioButton>(&child)) {
            button->SetChecked(false);
        }
    });
    // A button that a listener has checked meanwhile stays the checked one.
    const UIRadioButton* checkedButton = GetCheckedButton();
    // OnButtonChanged ignores unchecked buttons, so the loop itself reports nothing and the
    // listener gets a single -1. Without a recorded button it gets none.
    if (checkedButton != nullptr && !checkedButton->IsChecked()) {
        checked_ = nullptr;
        CallIfSet(checkedChangedCallback_, this, /*index=*/-1);
    }
}

UIRadioButton* UIRadioContainer::GetButtonByIndex(size_t index) const {
    return QorDynamicCast<UIRadioButton>(GetChildAt(index));
}

UIRadioButton* UIRadioContainer::GetButtonById(long id) const {
    return QorDynamicCast<UIRadioButton>(GetChildById(id));
}

UIRadioButton* UIRadioContainer::GetCheckedButton() const {
    auto* button = QorDynamicCast<UIRadioButton>(checked_.Get());
    // A removed button can remain in checked_ until the next AddComponent, so the parent decides
    // whether it still counts.
    return button != nullptr && button->GetParent() == this ? button : nullptr;
}

long UIRadioContainer::GetCheckedButtonID() const {
    const UIRadioButton* button = GetCheckedButton();
    return button != nullptr ? static_cast<long>(button->GetUniqueId()) : -1;
}

int UIRadioContainer::GetCheckedIndex() const {
    const UIRadioButton* button = GetCheckedButton();
    return button != nullptr ? IndexOfChild(button) : -1;
}

}  // namespace KIVO::QOR
