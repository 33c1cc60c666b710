#pragma once

#include <cstdint>
#include <string>

#include "qor/component/ui_component_container.h"
#include "qor/layout/ui_dependent_layout_config.h"
#include "qor/layout/ui_dependent_layout_manager.h"

namespace KIVO::QOR {

/// Children that stand where their rules tie them; its manager tells what the settings mean. While
/// the container has no manager, or one of another kind, the setters do nothing and the getters
/// answer 0.
class UIDependentLayout : public UIComponentContainer {
    QOR_TYPE(UIDependentLayout, UIComponentContainer)

public:
    UIDependentLayout();

    std::string GetClassName() const override { return "UIDependentLayout"; }
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;
    UIDependentLayoutManager* GetDependentLayoutManager() const;

    void SetGravity(uint64_t gravity);
    uint64_t GetGravity() const;
    void SetHorizontalGravity(uint64_t gravity);
    void SetVerticalGravity(uint64_t gravity);
    void SetIgnoreGravity(int id);
    int GetIgnoreGravity() const;

    /// Has the children sorted again. Without any manager the request is dropped.
    void RequestLayout() override;

private:
    UIDependentLayoutManager manager_;
};

}  // namespace KIVO::QOR
