#include "qor/element/focus_element.h"

#include "base/numbers.h"
#include "qoranimation/interpolator_factory.h"

namespace KIVO::QOR {

namespace {

constexpr long START_DELAY_MS = 100;
constexpr long TURN_MS = 6000;
constexpr long PULSE_MS = 3000;  // from the lowest to the highest alpha; the way back is as long
constexpr long FADE_IN_MS = 1000;
constexpr int PULSE_MIN_ALPHA = 25;
constexpr int PULSE_MAX_ALPHA = 150;

}  // namespace

FocusElement::FocusElement() {
    InitAnimators();
}

void FocusElement::InitAnimators() {
    rotationAnimator_.SetDelay(START_DELAY_MS);
    rotationAnimator_.SetDuration(TURN_MS);
    rotationAnimator_.SetRepeatCount(Animator::FOREVER);
    rotationAnimator_.SetUpdateCallback([this](float value) {
        rotation_ = value * 360;
        Invalidate();  // also shows the alphas that the other two animators set
    });

    pulseAnimator_.SetDuration(PULSE_MS);
    pulseAnimator_.SetRepeatCount(Animator::FOREVER);
    pulseAnimator_.SetRepeatMode(Animator::REVERSE);
    pulseAnimator_.SetUpdateCallback([this](float value) {
        boundaryAlpha_ = TruncToInt(value * (PULSE_MAX_ALPHA - PULSE_MIN_ALPHA) + PULSE_MIN_ALPHA);
    });

    fadeInAnimator_.SetDelay(START_DELAY_MS);
    fadeInAnimator_.SetDuration(FADE_IN_MS);
    fadeInAnimator_.SetInterpolatorType(InterpolatorFactory::ACCELERATE);
    fadeInAnimator_.SetUpdateCallback([this](float value) { OnFadeIn(value); });
}

void FocusElement::OnFadeIn(float value) {
    // The whole outline fades in, up to the lowest alpha of the pulse. From then on, only the
    // bright band that turns around the component fades in further. The rest of the outline pulses:
    // its alpha is boundaryAlpha_.
    fadeInAlpha_ = TruncToInt(value * MAX_ALPHA);
    if (fadeInAlpha_ <= PULSE_MIN_ALPHA) {
        boundaryAlpha_ = fadeInAlpha_;
    } else if (!pulseAnimator_.IsRunning()) {
        pulseAnimator_.Start();
    }
}

void FocusElement::StartAnimation() {
    rotationAnimator_.Start();
    fadeInAnimator_.Start();
}

void FocusElement::StopAnimation() {
    rotationAnimator_.Stop();
    fadeInAnimator_.Stop();
    pulseAnimator_.Stop();
    rotation_ = 0;
    boundaryAlpha_ = 0;
    fadeInAlpha_ = 0;
}

void FocusElement::SetStrokeWidth(int width) {
    if (width > 0) {
        strokeWidth_ = width;
    }
}

void FocusElement::SetCornerRadii(const std::vector<float>& radii) {
    if (radii.size() == 8) {  // two for each corner
        cornerRadii_ = radii;
    }
}

std::vector<float> FocusElement::GetGlowStops() const {
    return {DEFAULT_GLOW_ARRAY.begin(), DEFAULT_GLOW_ARRAY.end()};
}

}  // namespace KIVO::QOR
