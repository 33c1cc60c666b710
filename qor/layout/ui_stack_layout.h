#pragma once

#include <string>

#include "qor/layout/managed_layout.h"
#include "qor/layout/ui_stack_layout_config.h"
#include "qor/layout/ui_stack_layout_manager.h"

namespace KIVO::QOR {

/// A container whose children lie on top of each other, the last child in front.
/// UIStackLayoutManager explains the settings.
class UIStackLayout : public ManagedLayout<UIStackLayoutManager> {
    QOR_TYPE(UIStackLayout, UIComponentContainer)

    using Manager = UIStackLayoutManager;

public:
    UIStackLayout() { SetClassName("UIStackLayout"); }

    std::string GetClassName() const override { return "UIStackLayout"; }
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;

    /// Sets whether hidden children count for the size of the layout.
    void SetMeasureAllChildren(bool all) { CallSetter(&Manager::SetMeasureAllChildren, all); }
    bool GetMeasureAllChildren() const {
        return CallGetter(&Manager::GetMeasureAllChildren, false);
    }

    void OnRtlPropertiesChanged(int /*direction*/) override { RequestLayout(); }
};

}  // namespace KIVO::QOR
