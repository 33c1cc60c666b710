#pragma once

#include <array>
#include <vector>

#include "qor/element/element.h"
#include "qoranimation/value_animator.h"
#include "qorcoreui_adapter/color/colors.h"

namespace KIVO::QOR {

/// Draws the outline around a component that has the focus: a bright band turns around it, and the
/// rest pulses. The outline is transparent until StartAnimation.
class FocusElement : public ElementWithPlugin {
    QOR_TYPE(FocusElement, ElementWithPlugin)

public:
    /// The stops of the gradient across the outline: dim from 0 to 0.25, bright from 0.41 to 0.59
    /// (the band), and dim from 0.75 to 1.
    static constexpr std::array<float, 6> DEFAULT_GLOW_ARRAY{0, 0.25f, 0.41f, 0.59f, 0.75f, 1};

    FocusElement();

    int GetType() const override { return TYPE_FOCUS; }

    /// After a short delay, the outline fades in, and the band begins to turn.
    void StartAnimation();
    /// Makes the outline transparent. Does not invalidate the element.
    void StopAnimation();

    // Appearance. ---------------------------------------------------------------------------------

    // The setters do not invalidate the element. The animation does, each time it turns the band.

    /// Sets the angle of the band in degrees.
    void SetRotation(float degrees) { rotation_ = degrees; }
    float GetRotation() const { return rotation_; }
    /// Sets the alpha of the band.
    void SetFadeInAlpha(int alpha) { fadeInAlpha_ = alpha; }
    int GetFadeInAlpha() const { return fadeInAlpha_; }
    /// Sets the alpha of the outline outside the band.
    void SetBoundaryAlpha(int alpha) { boundaryAlpha_ = alpha; }
    int GetBoundaryAlpha() const { return boundaryAlpha_; }
    /// Sets the width of the outline in pixels. A width below 1 is ignored.
    void SetStrokeWidth(int width);
    int GetStrokeWidth() const { return strokeWidth_; }
    /// Sets the x and y radius of each corner, clockwise from the upper left. Ignored unless there
    /// are 8 values.
    void SetCornerRadii(const std::vector<float>& radii);
    /// Returns an empty vector until radii are set. The corners are square then.
    const std::vector<float>& GetCornerRadii() const { return cornerRadii_; }
    const Colors::RgbColor& GetColor() const { return color_; }
    /// Returns DEFAULT_GLOW_ARRAY.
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
    ValueAnimator pulseAnimator_;
    ValueAnimator fadeInAnimator_;
};

}  // namespace KIVO::QOR
