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
/// out. Indexes count all children; ids are the unique ones.
class UIRadioContainer : public UIDirectionalLayout {
    QOR_TYPE(UIRadioContainer, UIDirectionalLayout)

public:
    static constexpr size_t NO_INDEX = SIZE_MAX;

    UIRadioContainer();

    std::string GetClassName() const override { return "UIRadioContainer"; }

    using UIDirectionalLayout::AddComponent;
    /// A button that comes checked takes the check from the others.
    bool AddComponent(UIComponent* child, int index, UILayoutConfig* config) override;

    /// NO_INDEX clears the selection. If no radio button is at `index`, nothing changes, but the
    /// first such index is remembered: a button added there later is checked, unless another one
    /// is.
    void SetCheckedButtonByIndex(size_t index);
    /// An id that no child has clears the selection.
    void SetCheckedButtonById(long id) { SetCheckedButtonByIndex(GetChildIndexByID(id)); }
    void Clear();
    /// Is given the index of the newly checked button, or -1 for a cleared group. It does not hear
    /// of the checked button moving or leaving.
    void SetOnCheckedChangedCallback(std::function<void(UIRadioContainer*, long)> callback) {
        checkedChangedCallback_ = std::move(callback);
    }

    /// Null for any other child.
    UIRadioButton* GetButtonByIndex(size_t index) const;
    UIRadioButton* GetButtonById(long id) const;
    /// The one that was checked last, even if it has been unchecked directly since. Null or -1 when
    /// there is none, or it has left.
    UIRadioButton* GetCheckedButton() const;
    long GetCheckedButtonID() const;
    int GetCheckedIndex() const;

private:
    using Link = SharedDataPointer<UIComponent>;

    void OnButtonChanged(uint64_t id);
    /// Unchecks the checked button. Returns whether `next` may be checked: a listener may have
    /// checked another button meanwhile, or have removed `next`.
    bool UncheckPreviousFor(UIRadioButton& next);

    Link checked_;
    size_t rememberedIndex_ = NO_INDEX;
    std::function<void(UIRadioContainer*, long)> checkedChangedCallback_;
};

}  // namespace KIVO::QOR
