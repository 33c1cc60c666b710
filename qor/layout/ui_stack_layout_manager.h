#pragma once

#include <cstdint>

#include "qor/component/layout_axis.h"
#include "qor/component/ui_layout_manager.h"

namespace KIVO::QOR {

/// Puts the children on top of each other. The alignment and the margins of each child say where it
/// lies; the container's scroll offset moves all of them.
class UIStackLayoutManager : public UILayoutManager {
    QOR_TYPE(UIStackLayoutManager, UILayoutManager)

public:
    /// Sets whether hidden children count for the size of the stack. They are never placed.
    void SetMeasureAllChildren(bool all);
    bool GetMeasureAllChildren() const { return measureAllChildren_; }

    void VerifyLayoutConfig(UIComponent& child, UILayoutConfig& config) const override;
    /// Makes the stack as large as its largest children. Unless both specs are exact, children that
    /// match the parent are then measured again with the size of the stack. That size includes the
    /// paddings, so such a child can be larger than the space between them. Callers rely on this.
    void OnMeasure(uint32_t widthSpec, uint32_t heightSpec) override;
    /// A child that is too wide is placed at the left, whatever its alignment says. One that is too
    /// high keeps its alignment.
    void OnLayout(const RectT<int>& rect) override;
    using UILayoutManager::OnLayout;

private:
    bool measureAllChildren_ = false;
};

}  // namespace KIVO::QOR
