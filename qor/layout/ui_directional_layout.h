#pragma once

#include <cstdint>
#include <string>

#include "qor/layout/managed_layout.h"
#include "qor/layout/ui_directional_layout_config.h"
#include "qor/layout/ui_directional_layout_manager.h"

namespace KIVO::QOR {

/// Shows its children in a column or a row. UIDirectionalLayoutManager explains the settings.
class UIDirectionalLayout : public ManagedLayout<UIDirectionalLayoutManager> {
    QOR_TYPE(UIDirectionalLayout, UIComponentContainer)

    using Manager = UIDirectionalLayoutManager;

public:
    UIDirectionalLayout() { SetClassName("UIDirectionalLayout"); }

    std::string GetClassName() const override { return "UIDirectionalLayout"; }
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;
    /// Returns null, and logs an error, if there is no manager of this class.
    UIDirectionalLayoutManager* GetDirectionalLayoutManager() const;

    /// Takes UILayoutManager::HORIZONTAL or VERTICAL, which is the default.
    virtual void SetOrientation(int orientation);
    int GetOrientation() const {
        return CallGetter(&Manager::GetOrientation, int{UILayoutManager::VERTICAL});
    }
    /// Returns false if there is no UIDirectionalLayoutManager.
    bool IsVertical() const { return CallGetter(&Manager::IsVertical, false); }
    void SetWeightSum(float sum);
    float GetWeightSum() const { return CallGetter(&Manager::GetWeightSum, 0.0f); }
    void SetMeasureWithLargestChildEnabled(bool enabled);
    bool GetMeasureWithLargestChildEnabled() const {
        return CallGetter(&Manager::GetMeasureWithLargestChildEnabled, false);
    }
    void SetGravity(uint64_t gravity);
    uint64_t GetGravity() const;
    /// Sets whether a row moves the children that have a baseline onto a common one, which is the
    /// default. This only concerns children that are aligned to the top or the bottom.
    void SetLayoutBaselined(bool baselined);
    bool IsLayoutBaselined() const;
};

}  // namespace KIVO::QOR
