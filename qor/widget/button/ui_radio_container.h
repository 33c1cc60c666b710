#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <string>
#include <utility>

#include "qor/layout/ui_directional_layout.h"

namespace KIVO::QOR {

class UIRadioButton;

/// A column or a row in which at most one radio button is checked. Other children are only laid
/// out. An index counts all children. An id is the unique id of a component.
class UIRadioContainer : public UIDirectionalLayout {
    QOR_TYPE(UIRadioContainer, UIDirectionalLayout)

public:
    static constexpr size_t NO_INDEX = SIZE_MAX;

    UIRadioContainer();

    std::string GetClassName() const override { return "UIRadioContainer"; }

    using UIDirectionalLayout::AddComponent;
    /// If `child` is a checked radio button, unchecks the others.
    bool AddComponent(UIComponent* child, int index, UILayoutConfig* config) override;

    /// Checks the radio button at `index`. NO_INDEX clears the selection. If there is no radio
    /// button at `index`, nothing changes.
    ///
    /// The first call can come before the button is added: a radio button that AddComponent later
    /// gets with this `index` is checked, unless another one is.
    void SetCheckedButtonByIndex(size_t index);
    /// Checks the radio button with this id. If no child has it, clears the selection.
    void SetCheckedButtonById(long id) { SetCheckedButtonByIndex(GetChildIndexByID(id)); }
    /// Unchecks all radio buttons.
    void Clear();
    /// The callback gets the index of the newly checked button, or -1 if the selection was cleared.
    /// It is not called when the checked button gets another index or is removed.
    void SetOnCheckedChangedCallback(std::function<void(UIRadioContainer*, long)> callback) {
        checkedChangedCallback_ = std::move(callback);
    }

    // Both return null if the child is no radio button, or does not exist.
    UIRadioButton* GetButtonByIndex(size_t index) const;
    UIRadioButton* GetButtonById(long id) const;
    // The checked button is the one that was checked last, even if its own SetChecked has unchecked
    // it since. The functions return null or -1 if there is none, or if it was removed.
    UIRadioButton* GetCheckedButton() const;
    long GetCheckedButtonID() const;
    int GetCheckedIndex() const;

private:
    using Link = SharedDataPointer<UIComponent>;

    /// Called when a radio button was checked or unchecked.
    void OnButtonChanged(uint64_t id);
    /// Unchecks the checked button, so that `next` can be checked. Returns false if a listener has
    /// removed `next` meanwhile, or has checked a button: that one stays the checked one.
    bool UncheckPrevious(UIRadioButton& next);

    Link checked_;
    size_t rememberedIndex_ = NO_INDEX;  // see SetCheckedButtonByIndex
    std::function<void(UIRadioContainer*, long)> checkedChangedCallback_;
};

}  // namespace KIVO::QOR
