#pragma once

#include <array>
#include <optional>

#include "base/shared_data_pointer.h"
#include "qor/component/ui_component.h"
#include "qor/element/ui_outline.h"

namespace KIVO::QOR {

/// What lifts a component from its background: its outline, its depth and its shadow. The component
/// may also be clipped to the outline.
///
/// When the size, the padding or the background of the component has changed, RebuildOutLine calls
/// the contour callback, which sets a new outline. Then clip and shadow are updated if they have to
/// change. Without a callback they do not follow the component: they stay as they were set.
class UIRelief {
public:
    explicit UIRelief(UIComponent& owner) : owner_(owner) {}

    // The outline. --------------------------------------------------------------------------------

    /// Sets the callback that sets the outline, and calls it. The outline is empty and opaque
    /// before each call, and the background already has the size of the component.
    void SetOnContourRefreshCallBack(UIComponent::Callback callback);
    const UIOutLine& GetOutLine() const { return outline_; }
    /// Changes only the outline, for the callback. Clip and shadow follow with their next update.
    void SetOutLine(const UIOutLine& outline) { outline_.Set(outline); }
    /// Like SetOutLine, with the outline of the element. Does nothing for null.
    void UpdateOutLineFromElement(Element* element);
    /// Despite its name, sets only the alpha of the outline: 1 to 4 make it opaque, 0 makes it
    /// transparent. Logs and ignores other types.
    void SetDefaultContour(int type);
    /// Calls the callback, and draws the component again.
    void InvalidateOutline();
    /// Called by UIComponent::SetElementBounds, after that has resized the background.
    void RebuildOutLine();

    /// Sets whether the component, without its shadow, is clipped to the outline. An empty outline
    /// clips nothing.
    void SetClipToOutLine(bool clip);
    bool GetClipToOutLine() const { return clipToOutline_; }
    /// Stores a radius for the callback to read, and turns the clip on. Logs and ignores a negative
    /// radius.
    void SetCornerRadius(float radius);
    /// Stores radii for the callback to read, and turns the clip on. Ignores any count but 8.
    void SetCornerRadii(const float* radii, int count);
    float GetCornerRadius() const { return cornerRadius_; }
    const float* GetCornerRadii() const { return cornerRadii_.data(); }

    // Depth and shadow. ---------------------------------------------------------------------------

    // The depth is the sum of altitude and translation. A component is drawn above siblings with
    // less depth. It casts a shadow if its depth is greater than 0. The shadow has the shape of the
    // outline, or that of the component's rectangle if the outline is empty.

    void SetTranslationZ(float z);
    void SetAltitude(float altitude);
    float GetTranslationZ() const { return translationZ_; }
    float GetAltitude() const { return altitude_; }
    void SetShadowColor(const Colors::RgbColor& color);
    const Colors::RgbColor& GetShadowColor() const { return shadowColor_; }
    /// Takes a ShadowElement. While the element exists, it determines the altitude, and the alphas
    /// and the offset of the shadow. Any other element only turns the shadow on.
    void SetShadowStyle(Element* element);
    /// Sets the altitude to `elevation`, and updates the shadow with the other values. The altitude
    /// stays, but later updates no longer use the other values. Callers rely on both. Logs and
    /// ignores a negative elevation, and alphas outside 0..1.
    void SetShadowEffectParams(float elevation, float ambientAlpha, float spotAlpha, float offsetY);
    /// Shows the shadow with the present values, or removes it if there is no depth.
    void UpdateShadow();

private:
    /// Values that replace the altitude and the default alphas of a shadow.
    struct ShadowEffect {
        float elevation;
        float ambientAlpha;
        float spotAlpha;
        float offsetY;

        bool operator==(const ShadowEffect&) const = default;
    };
    /// The values, besides the outline, on which clip and shadow depend.
    struct Inputs {
        int width = 0;
        int height = 0;
        float density = 0;
        std::optional<ShadowEffect> elementEffect;

        bool operator==(const Inputs&) const = default;
    };

    /// Clears the outline, and lets the callback set it again.
    void CallContourCallback();
    void UpdateClip();
    /// Turns the shadow on. Outside a scene, it shows with the first frame in one.
    void ShowShadow();
    /// Sorts the component among its siblings by its depth.
    void ApplyDepth();
    /// Returns the values of the shadow element, or none without one.
    std::optional<ShadowEffect> GetElementEffect() const;
    /// Returns the values for one update of the shadow: those of SetShadowEffectParams, which are
    /// used up with that, or else those of the shadow element.
    std::optional<ShadowEffect> TakeShadowEffect();

    UIComponent& owner_;
    UIOutLine outline_;
    UIComponent::Callback contourRefreshCallback_;
    bool callbackRunning_ = false;
    // The values at the last update of clip and shadow.
    UIOutLine shownOutline_;
    Inputs shownInputs_;
    /// Set while clip or shadow wait for an update, because they were set outside a scene, without
    /// a size, or by the callback.
    bool updatePending_ = false;
    bool clipToOutline_ = false;
    float cornerRadius_ = 0;
    std::array<float, UIComponent::CORNER_RADII_COUNT> cornerRadii_{};
    float translationZ_ = 0;
    float altitude_ = 0;
    Colors::RgbColor shadowColor_{0x80, 0x80, 0x80, 49};
    SharedDataPointer<Element> shadowElement_;
    std::optional<ShadowEffect> nextShadowEffect_;  // of SetShadowEffectParams, for one update
};

}  // namespace KIVO::QOR
