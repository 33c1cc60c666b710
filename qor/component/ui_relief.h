#pragma once

#include <array>
#include <optional>

#include "base/shared_data_pointer.h"
#include "qor/component/ui_component.h"
#include "qor/element/ui_outline.h"

namespace KIVO::QOR {

/// How a component stands out from what lies behind it: by its outline, which it may be clipped to,
/// by its depth, and by the shadow that the outline casts. All of it follows the component.
class UIRelief {
public:
    explicit UIRelief(UIComponent& owner) : owner_(owner) {}

    // The outline. --------------------------------------------------------------------------------

    /// Fills the emptied outline whenever size, padding or background have changed. The background
    /// has the component's size by then. Without it the outline, the clip and the shadow stay as
    /// they were set.
    void SetOnContourRefreshCallBack(UIComponent::Callback callback);
    const UIOutLine& GetOutLine() const { return outline_; }
    // The next three setters are for that callback. Null leaves the outline alone.
    void SetOutLine(const UIOutLine& outline) { outline_.Set(outline); }
    void UpdateOutLineFromElement(Element* element);
    /// Despite its name, sets only the alpha of the outline: 1 to 4 make it opaque, 0 makes it
    /// transparent. Other types are logged and refused.
    void SetDefaultContour(int type);
    /// Asks the callback, and draws the component again.
    void InvalidateOutline();
    /// The part of UIComponent::SetElementBounds that comes after the background.
    void RebuildOutLine();

    /// Cuts all but the shadow to the outline, unless that is empty.
    void SetClipToOutLine(bool clip);
    bool GetClipToOutLine() const { return clipToOutline_; }
    /// For the contour callback to read. Both turn the clip on; a negative radius and any count but
    /// 8 are refused.
    void SetCornerRadius(float radius);
    void SetCornerRadii(const float* radii, int count);
    float GetCornerRadius() const { return cornerRadius_; }
    const float* GetCornerRadii() const { return cornerRadii_.data(); }

    // Depth, and the shadow of the outline, or else of the component's rectangle. -----------------

    /// Their sum is the height of the shadow, and the order of drawing among siblings.
    void SetTranslationZ(float z);
    void SetAltitude(float altitude);
    float GetTranslationZ() const { return translationZ_; }
    float GetAltitude() const { return altitude_; }
    void SetShadowColor(const Colors::RgbColor& color);
    const Colors::RgbColor& GetShadowColor() const { return shadowColor_; }
    /// A shadow element, which gives altitude, alphas and offset for as long as it lives.
    void SetShadowStyle(Element* element);
    /// For the next update of the shadow alone; the elevation stays as the altitude. Refused when
    /// it is negative, or an alpha lies outside 0..1.
    void SetShadowEffectParams(float elevation, float ambientAlpha, float spotAlpha, float offsetY);
    void UpdateShadow();

private:
    struct ShadowEffect {
        float elevation;
        float ambientAlpha;
        float spotAlpha;
        float offsetY;

        bool operator==(const ShadowEffect&) const = default;
    };
    /// What clip and shadow were last made for, besides the outline.
    struct Frame {
        int width = 0;
        int height = 0;
        float density = 0;
        std::optional<ShadowEffect> style;

        bool operator==(const Frame&) const = default;
    };

    void ShowClip();
    /// With the first frame in a scene, when there is none yet.
    void ShowShadow();
    void ApplyDepth();
    std::optional<ShadowEffect> GetShadowStyleEffect() const;

    UIComponent& owner_;
    UIOutLine outline_;
    UIComponent::Callback contourRefreshCallback_;
    bool refreshing_ = false;  // that callback runs
    UIOutLine shownOutline_;
    Frame shownFrame_;
    /// Set while clip or shadow are not shown yet, because they were set outside a scene, without a
    /// size, or by that callback.
    bool pending_ = false;
    bool clipToOutline_ = false;
    float cornerRadius_ = 0;
    std::array<float, UIComponent::CORNER_RADII_COUNT> cornerRadii_{};
    float translationZ_ = 0;
    float altitude_ = 0;
    Colors::RgbColor shadowColor_{0x80, 0x80, 0x80, 49};
    SharedDataPointer<Element> shadowStyle_;
    std::optional<ShadowEffect> shadowEffect_;
};

}  // namespace KIVO::QOR
