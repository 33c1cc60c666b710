#pragma once

#include <cstdint>
#include <string>

#include "qor/layout/managed_layout.h"
#include "qor/layout/ui_directional_layout_config.h"
#include "qor/layout/ui_directional_layout_manager.h"

namespace KIVO::QOR {

/// A column or a row; its manager tells what the settings mean.
class UIDirectionalLayout : public ManagedLayout<UIDirectionalLayoutManager> {
    QOR_TYPE(UIDirectionalLayout, UIComponentContainer)

    using Manager = UIDirectionalLayoutManager;

public:
    UIDirectionalLayout() { SetClassName("UIDirectionalLayout"); }

    std::string GetClassName() const override { return "UIDirectionalLayout"; }
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;
    /// Null, which is logged, without one of this kind.
    UIDirectionalLayoutManager* GetDirectionalLayoutManager() const;

    /// UILayoutManager::HORIZONTAL or, as at first, VERTICAL.
    virtual void SetOrientation(int orientation);
    int GetOrientation() const {
        return Ask(&Manager::GetOrientation, int{UILayoutManager::VERTICAL});
    }
    /// False without a manager.
    bool IsVertical() const { return Ask(&Manager::IsVertical, false); }
    void SetWeightSum(float sum);
    float GetWeightSum() const { return Ask(&Manager::GetWeightSum, 0.0f); }
    void SetMeasureWithLargestChildEnabled(bool enabled);
    bool GetMeasureWithLargestChildEnabled() const {
        return Ask(&Manager::GetMeasureWithLargestChildEnabled, false);
    }
    void SetGravity(uint64_t gravity);
    uint64_t GetGravity() const;
    /// On at first: in a row that is aligned to its top or its bottom, the children that have a
    /// baseline stand on a common one, and only the largest touches the edge.
    void SetLayoutBaselined(bool baselined);
    bool IsLayoutBaselined() const;
};

}  // namespace KIVO::QOR
