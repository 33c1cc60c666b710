#pragma once

#include <cstdint>
#include <string>

#include "qor/layout/managed_layout.h"
#include "qor/layout/ui_dependent_layout_config.h"
#include "qor/layout/ui_dependent_layout_manager.h"

namespace KIVO::QOR {

/// Places its children relative to each other and to its own edges, by the rules in their
/// UIDependentLayoutConfig. UIDependentLayoutManager explains the settings.
class UIDependentLayout : public ManagedLayout<UIDependentLayoutManager> {
    QOR_TYPE(UIDependentLayout, UIComponentContainer)

    using Manager = UIDependentLayoutManager;

public:
    UIDependentLayout() { SetClassName("UIDependentLayout"); }

    std::string GetClassName() const override { return "UIDependentLayout"; }
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;
    UIDependentLayoutManager* GetDependentLayoutManager() const { return FindManager(); }

    void SetGravity(uint64_t gravity) { CallSetter(&Manager::SetGravity, gravity); }
    uint64_t GetGravity() const { return CallGetter(&Manager::GetGravity, uint64_t{0}); }
    void SetHorizontalGravity(uint64_t gravity) {
        CallSetter(&Manager::SetHorizontalGravity, gravity);
    }
    void SetVerticalGravity(uint64_t gravity) { CallSetter(&Manager::SetVerticalGravity, gravity); }
    void SetIgnoreGravity(int id) { CallSetter(&Manager::SetIgnoreGravity, id); }
    int GetIgnoreGravity() const { return CallGetter(&Manager::GetIgnoreGravity, 0); }

    /// Requests a layout, for which the children are sorted by their rules again. Does nothing if
    /// there is no layout manager.
    void RequestLayout() override;
};

}  // namespace KIVO::QOR
