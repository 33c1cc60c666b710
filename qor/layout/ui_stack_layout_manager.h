#pragma once

#include <cstdint>

#include "qor/component/layout_axis.h"
#include "qor/component/ui_layout_manager.h"

namespace KIVO::QOR {

/// Puts the children on top of each other, each where its alignment and margins say, less the
/// container's scroll offset.
class UIStackLayoutManager : public UILayoutManager {
    QOR_TYPE(UIStackLayoutManager, UILayoutManager)

public:
    /// Whether hidden children count for the size; they are never placed.
    void SetMeasureAllChildren(bool all);
    bool GetMeasureAllChildren() const { return measureAllChildren_; }

    void VerifyLayoutConfig(UIComponent& child, UILayoutConfig& config) const override;
    /// Unless both specs are exact, children that match the parent are measured again, to the size
    /// that the stack has found, paddings included.
    void OnMeasure(uint32_t widthSpec, uint32_t heightSpec) override;
    /// A child that is too wide goes left whatever its alignment; one that is too high keeps it.
    void OnLayout(const RectT<int>& rect) override;
    using UILayoutManager::OnLayout;

private:
    bool measureAllChildren_ = false;
};

}  // namespace KIVO::QOR
