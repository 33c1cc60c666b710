#pragma once

#include "qor/component/sides.h"
#include "qor/component/ui_layout_config.h"

namespace KIVO::QOR {

/// A size, and the room to leave around it.
class UIMarginLayoutConfig : public UILayoutConfig {
    QOR_TYPE(UIMarginLayoutConfig, UILayoutConfig)

public:
    UIMarginLayoutConfig(int width, int height) : UILayoutConfig(width, height) {}
    /// The copy is resolved for left to right.
    UIMarginLayoutConfig(const UIMarginLayoutConfig& other);
    UIMarginLayoutConfig& operator=(const UIMarginLayoutConfig&) = default;

    std::unique_ptr<UILayoutConfig> clone() const override;

    /// Forgets start and end.
    void SetMargins(int left, int top, int right, int bottom);
    /// Left and right follow the layout direction from now on.
    void SetMarginsRelative(int start, int top, int end, int bottom);
    /// Writes the four alone: left and right hold until the margins are next resolved.
    void InternalSetMargins(int left, int top, int right, int bottom);

    /// What layouts use: left, top, right and bottom.
    const RelativeSides& GetMargins() const { return margins_; }
    int GetMarginStart() const;
    int GetMarginEnd() const;

    /// Resolves the margins when the direction is a new one.
    void ResolveLayoutDirection(int direction) override;
    void ResolveMargins();
    int GetLayoutDirection() const { return layoutDirection_; }

private:
    bool IsRtl() const;

    RelativeSides margins_;
    int layoutDirection_ = 0;
};

}  // namespace KIVO::QOR
