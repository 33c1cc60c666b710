#pragma once

#include "qor/component/sides.h"
#include "qor/component/ui_layout_config.h"

namespace KIVO::QOR {

/// A size, and the margins around it. Margins may be set for the start and the end of the layout
/// direction. To resolve them is to compute the left and the right margin for a direction.
class UIMarginLayoutConfig : public UILayoutConfig {
    QOR_TYPE(UIMarginLayoutConfig, UILayoutConfig)

public:
    UIMarginLayoutConfig(int width, int height) : UILayoutConfig(width, height) {}
    /// The copy begins with the direction left to right, and resolves its margins for that: it is
    /// meant for another component, which then resolves it for its own direction. An assignment
    /// copies the direction too.
    UIMarginLayoutConfig(const UIMarginLayoutConfig& other);
    UIMarginLayoutConfig& operator=(const UIMarginLayoutConfig&) = default;

    std::unique_ptr<UILayoutConfig> clone() const override;

    /// Sets margins that are the same in both layout directions.
    void SetMargins(int left, int top, int right, int bottom);
    /// Sets margins that follow the layout direction.
    void SetMarginsRelative(int start, int top, int end, int bottom);
    /// Changes the resolved margins. Left and right are lost when the margins are next resolved.
    void InternalSetMargins(int left, int top, int right, int bottom);

    /// Returns the resolved margins.
    const RelativeSides& GetMargins() const { return margins_; }
    int GetMarginStart() const;
    int GetMarginEnd() const;

    /// Resolves the margins if the direction has changed.
    void ResolveLayoutDirection(int direction) override;
    void ResolveMargins();
    int GetLayoutDirection() const { return layoutDirection_; }

private:
    bool IsRtl() const;

    RelativeSides margins_;
    int layoutDirection_ = 0;  // left to right
};

}  // namespace KIVO::QOR
