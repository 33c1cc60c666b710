#pragma once

#include <cstdint>
#include <string>

#include "qor/component/ui_component_container.h"
#include "qor/layout/ui_directional_layout_config.h"
#include "qor/layout/ui_directional_layout_manager.h"

namespace KIVO::QOR {

/// A column or a row; its manager tells what the settings mean. While the container has no manager,
/// or one of another kind, the setters do nothing and the getters answer the defaults.
class UIDirectionalLayout : public UIComponentContainer {
    QOR_TYPE(UIDirectionalLayout, UIComponentContainer)

public:
    UIDirectionalLayout();

    std::string GetClassName() const override { return "UIDirectionalLayout"; }
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;
    /// Null, which is logged, without one of this kind.
    UIDirectionalLayoutManager* GetDirectionalLayoutManager() const;

    /// UILayoutManager::HORIZONTAL or, as at first, VERTICAL.
    virtual void SetOrientation(int orientation);
    int GetOrientation() const;
    /// False without a manager.
    bool IsVertical() const;
    void SetWeightSum(float sum);
    float GetWeightSum() const;
    void SetMeasureWithLargestChildEnabled(bool enabled);
    bool GetMeasureWithLargestChildEnabled() const;
    void SetGravity(uint64_t gravity);
    uint64_t GetGravity() const;
    void SetLayoutBaselined(bool baselined);
    bool IsLayoutBaselined() const;

private:
    UIDirectionalLayoutManager* FindManager() const;

    UIDirectionalLayoutManager manager_;
};

}  // namespace KIVO::QOR
