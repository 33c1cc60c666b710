#pragma once

#include <string>

#include "qor/component/ui_component_container.h"
#include "qor/layout/ui_stack_layout_config.h"
#include "qor/layout/ui_stack_layout_manager.h"

namespace KIVO::QOR {

/// Children on top of each other, the last one in front.
class UIStackLayout : public UIComponentContainer {
    QOR_TYPE(UIStackLayout, UIComponentContainer)

public:
    UIStackLayout();

    std::string GetClassName() const override { return "UIStackLayout"; }
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;

    /// The manager's. Without one of its kind they do nothing and answer false.
    void SetMeasureAllChildren(bool all);
    bool GetMeasureAllChildren() const;

    void OnRtlPropertiesChanged(int /*direction*/) override { RequestLayout(); }

private:
    UIStackLayoutManager manager_;
};

}  // namespace KIVO::QOR
