#pragma once

#include <array>
#include <vector>

#include "qor/element/element.h"
#include "qoranimation/value_animator.h"
#include "qorcoreui_adapter/color/colors.h"

namespace KIVO::QOR {

/// The outline around a component that has the focus: a bright band runs around it, and the rest
/// pulses. Nothing of it shows until the animation is started.
class FocusElement : public ElementWithPlugin {
    QOR_TYPE(FocusElement, ElementWithPlugin)

public:
    /// Where the band begins, is at its brightest and ends, across the outline's width.
    static constexpr std::array<float, 6> DEFAULT_GLOW_ARRAY{0, 0.25f, 0.41f, 0.59f, 0.75f, 1};

    FocusElement();

    int GetType() const override { return TYPE_FOCUS; }

    /// After a short delay the outline fades in and the band begins to turn.
    void StartAnimation();
    /// Back to an outline that does not show.
    void StopAnimation();

    // No setter invalidates the element; each step of the band does. ------------------------------

    /// Turns the band, in degrees.
    void SetRotation(float degrees) { rotation_ = degrees; }
    float GetRotation() const { return rotation_; }
    /// The band's alpha.
    void SetFadeInAlpha(int alpha) { fadeInAlpha_ = alpha; }
    int GetFadeInAlpha() const { return fadeInAlpha_; }
    /// The alpha of the outline beside the band.
    void SetBoundaryAlpha(int alpha) { boundaryAlpha_ = alpha; }
    int GetBoundaryAlpha() const { return boundaryAlpha_; }
    /// Pixels. A width below 1 is ignored.
    void SetStrokeWidth(int width);
    int GetStrokeWidth() const { return strokeWidth_; }
    /// x and y of each corner, clockwise from the upper left. Anything but 8 values is ignored.
    void SetCornerRadii(const std::vector<float>& radii);
    /// Empty for square corners.
    const std::vector<float>& GetCornerRadii() const { return cornerRadii_; }
    const Colors::RgbColor& GetColor() const { return color_; }
    std::vector<float> GetGlowStops() const;

private:
    void InitAnimators();
    void OnFadeIn(float value);

    float rotation_ = 0;
    int boundaryAlpha_ = 0;
    int fadeInAlpha_ = 0;
    int strokeWidth_ = 6;
    std::vector<float> cornerRadii_;
    Colors::RgbColor color_ = Colors::RgbPalette::White();
    ValueAnimator rotationAnimator_;
    ValueAnimator boundaryAnimator_;
    ValueAnimator fadeInAnimator_;
};

}  // namespace KIVO::QOR
