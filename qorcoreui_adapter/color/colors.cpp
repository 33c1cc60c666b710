/*
 * Limits, stores and compares the values of the colour classes, and supplies a set of fixed RGB
 * colours. In the float models, constructors and setters share two clamping helpers, so a
 * component stays in its range however it was set, NaN aside. Comparison starts in the base class
 * with model and alpha, and only if both match do these models cast the other colour and look at
 * its components. User-defined colours skip that path: they are compared and assigned as RGB.
 */
#include "qorcoreui_adapter/color/colors.h"

#include <algorithm>

#include "base/numbers.h"

namespace KIVO::QOR::Colors {

namespace {

constexpr float MAX_HUE = 360;
constexpr float MAX_PERCENT = 100;

/// Limits the value to the range from 0 to 100, but keeps NaN.
float ClampPercent(float value) {
    return std::clamp(value, 0.0f, MAX_PERCENT);
}

/// Limits the value to the range from 0 to 360, but keeps NaN.
float ClampHue(float value) {
    // The hue doesn't wrap around the circle: 400 becomes 360, not 40.
    return std::clamp(value, 0.0f, MAX_HUE);
}

}  // namespace

bool Color::Equals(const Color& other) const {
    return spec_ == other.spec_ && alpha_ == other.alpha_;
}

uint8_t Color::ApplyAlpha(uint8_t alpha) {
    alpha_ = ModulateAlpha(alpha_, alpha);
    return alpha_;
}

void Color::ApplyAlpha(float factor) {
    // NaN fails both comparisons, so it leaves the alpha alone. The bounds also keep the product
    // within 0 to 255, so that the cast fits.
    if (factor >= 0 && factor <= 1) {
        alpha_ = static_cast<uint8_t>(alpha_ * factor);
    }
}

uint8_t Color::ModulateAlpha(uint8_t a, uint8_t b) {
    // The operands are promoted to int, so even 255 * 255 = 65025 can't overflow before the
    // division. 128 with 128 gives 16384 / 255, cut to 64.
    return static_cast<uint8_t>(a * b / 255);
}

RgbColor::RgbColor(uint8_t red, uint8_t green, uint8_t blue, uint8_t alpha)
    : Color(RGB, alpha), rgb_(static_cast<uint32_t>(red) << 16 | green << 8 | blue) {}

bool RgbColor::Equals(const Color& other) const {
    // The cast relies on the model check to its left, and && skips it if that check fails.
    return Color::Equals(other) && rgb_ == static_cast<const RgbColor&>(other).rgb_;
}

CmykColor::CmykColor(float cyan, float magenta, float yellow, float black, uint8_t alpha)
    : Color(CMYK, alpha),
      cyan_(ClampPercent(cyan)),
      magenta_(ClampPercent(magenta)),
      yellow_(ClampPercent(yellow)),
      black_(ClampPercent(black)) {}

bool CmykColor::Equals(const Color& other) const {
    if (!Color::Equals(other)) {
        return false;
    }
    const auto& cmyk = static_cast<const CmykColor&>(other);
    // NearlyEqual is used because computed components may differ by a rounding error.
    return NearlyEqual(cyan_, cmyk.cyan_) && NearlyEqual(magenta_, cmyk.magenta_) &&
           NearlyEqual(yellow_, cmyk.yellow_) && NearlyEqual(black_, cmyk.black_);
}

void CmykColor::SetCyan(float cyan) {
    cyan_ = ClampPercent(cyan);
}

void CmykColor::SetMagenta(float magenta) {
    magenta_ = ClampPercent(magenta);
}

void CmykColor::SetYellow(float yellow) {
    yellow_ = ClampPercent(yellow);
}

void CmykColor::SetBlack(float black) {
    black_ = ClampPercent(black);
}

HsvColor::HsvColor(float hue, float saturation, float value, uint8_t alpha)
    : Color(HSV, alpha),
      hue_(ClampHue(hue)),
      saturation_(ClampPercent(saturation)),
      value_(ClampPercent(value)) {}

bool HsvColor::Equals(const Color& other) const {
    if (!Color::Equals(other)) {
        return false;
    }
    const auto& hsv = static_cast<const HsvColor&>(other);
    return NearlyEqual(hue_, hsv.hue_) && NearlyEqual(saturation_, hsv.saturation_) &&
           NearlyEqual(value_, hsv.value_);
}

void HsvColor::SetHue(float hue) {
    hue_ = ClampHue(hue);
}

void HsvColor::SetSaturation(float saturation) {
    saturation_ = ClampPercent(saturation);
}

void HsvColor::SetValue(float value) {
    value_ = ClampPercent(value);
}

HslColor::HslColor(float hue, float saturation, float lightness, uint8_t alpha)
    : Color(HSL, alpha),
      hue_(ClampHue(hue)),
      saturation_(ClampPercent(saturation)),
      lightness_(ClampPercent(lightness)) {}

bool HslColor::Equals(const Color& other) const {
    if (!Color::Equals(other)) {
        return false;
    }
    const auto& hsl = static_cast<const HslColor&>(other);
    return NearlyEqual(hue_, hsl.hue_) && NearlyEqual(saturation_, hsl.saturation_) &&
           NearlyEqual(lightness_, hsl.lightness_);
}

void HslColor::SetHue(float hue) {
    hue_ = ClampHue(hue);
}

void HslColor::SetSaturation(float saturation) {
    saturation_ = ClampPercent(saturation);
}

void HslColor::SetLightness(float lightness) {
    lightness_ = ClampPercent(lightness);
}

UserDefinedColor& UserDefinedColor::operator=(const UserDefinedColor& other) {
    // Goes through the virtual methods because the two objects may have different classes. The
    // alpha of the base class isn't copied here, so FromRgbColor decides what happens to it.
    FromRgbColor(other.ToRgbColor());
    return *this;
}

bool UserDefinedColor::Equals(const Color& other) const {
    // The model isn't compared, so a user-defined colour on the left can equal a colour of another
    // model. Both sides are RgbColor here, so this calls RgbColor::Equals and doesn't recurse.
    return ToRgbColor() == ColorConverter::ToRgb(other);
}

// Each palette colour is built on the first call and then shared, so callers that want to change
// one must copy it.
const RgbColor& RgbPalette::Black() {
    static const RgbColor color(0, 0, 0);
    return color;
}

const RgbColor& RgbPalette::White() {
    static const RgbColor color(255, 255, 255);
    return color;
}

// Has the components of Black, but differs from it in comparisons because the alpha is 0.
const RgbColor& RgbPalette::Transparent() {
    static const RgbColor color(0, 0, 0, 0);
    return color;
}

const RgbColor& RgbPalette::Red() {
    static const RgbColor color(255, 0, 0);
    return color;
}

const RgbColor& RgbPalette::Green() {
    static const RgbColor color(0, 255, 0);
    return color;
}

const RgbColor& RgbPalette::Blue() {
    static const RgbColor color(0, 0, 255);
    return color;
}

const RgbColor& RgbPalette::Cyan() {
    static const RgbColor color(0, 255, 255);
    return color;
}

const RgbColor& RgbPalette::Gray() {
    static const RgbColor color(136, 136, 136);
    return color;
}

const RgbColor& RgbPalette::LightGray() {
    static const RgbColor color(204, 204, 204);
    return color;
}

}  // namespace KIVO::QOR::Colors
