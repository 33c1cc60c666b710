/*
 * Converts colours between RGB, CMYK, HSV and HSL, with RGB as the hub. ToCmyk, ToHsv and ToHsl
 * return a colour that is already in the target model as it is, and send other known models
 * through ToRgb. HSV and HSL share GetHue on the way from RGB and HsToRgb on the way back. Hues
 * are in degrees, the other HSV, HSL and CMYK components in percent, and the arithmetic between
 * them runs from 0 to 1.
 */
#include <algorithm>
#include <cmath>

#include "base/numbers.h"
#include "qorcoreui_adapter/color/colors.h"

namespace KIVO::QOR::Colors {

namespace {

constexpr float SECTOR = 60;  // degrees from red to yellow, from yellow to green, and so on

/// The red, green and blue of a colour, from 0 to 1.
struct UnitRgb {
    explicit UnitRgb(const RgbColor& color)
        : r(color.GetRed() / 255.0f), g(color.GetGreen() / 255.0f), b(color.GetBlue() / 255.0f) {}

    float Max() const { return std::max({r, g, b}); }
    float Min() const { return std::min({r, g, b}); }

    float r;
    float g;
    float b;
};

// Tests a range of enumerators, so a model declared after USER_DEFINED counts as unknown until
// this bound moves.
bool IsKnownModel(const Color& color) {
    return color.GetSpec() >= Color::RGB && color.GetSpec() <= Color::USER_DEFINED;
}

uint8_t ToByte(float value) {
    // Rounding comes first because truncation alone would turn 254.9 into 254. The value must lie
    // within 0 to 255: nothing is clamped here.
    return static_cast<uint8_t>(TruncToInt(std::round(value)));
}

/// Returns the second largest of red, green and blue, less the smallest. `chroma` is the largest,
/// less the smallest.
float SecondComponent(float chroma, float hue) {
    // Rises from 0 to `chroma` over one sector and falls back over the next. With a chroma of 1,
    // hue 60 gives 1, hue 90 gives 1 - |1.5 - 1| = 0.5, and hue 120 gives 0.
    return chroma * (1 - std::fabs(std::fmod(hue / SECTOR, 2.0f) - 1));
}

}  // namespace

RgbColor ColorConverter::ToRgb(const Color& color) {
    // The casts are unchecked, so GetSpec must name the real class of the object.
    switch (color.GetSpec()) {
        case Color::RGB:
            return static_cast<const RgbColor&>(color);
        case Color::CMYK:
            return CmykToRgb(static_cast<const CmykColor&>(color));
        case Color::HSV:
            return HsvToRgb(static_cast<const HsvColor&>(color));
        case Color::HSL:
            return HslToRgb(static_cast<const HslColor&>(color));
        case Color::USER_DEFINED:
            return static_cast<const UserDefinedColor&>(color).ToRgbColor();
        default:
            return RgbColor();
    }
}

CmykColor ColorConverter::ToCmyk(const Color& color) {
    if (color.GetSpec() == Color::CMYK) {
        return static_cast<const CmykColor&>(color);
    }
    // Without this, an unknown model would get the conversion of ToRgb's default colour instead of
    // zeros.
    if (!IsKnownModel(color)) {
        return CmykColor(0, 0, 0, 0);
    }
    return RgbToCmyk(ToRgb(color));
}

HsvColor ColorConverter::ToHsv(const Color& color) {
    if (color.GetSpec() == Color::HSV) {
        return static_cast<const HsvColor&>(color);
    }
    if (!IsKnownModel(color)) {
        return HsvColor(0, 0, 0);
    }
    return RgbToHsv(ToRgb(color));
}

HslColor ColorConverter::ToHsl(const Color& color) {
    if (color.GetSpec() == Color::HSL) {
        return static_cast<const HslColor&>(color);
    }
    if (!IsKnownModel(color)) {
        return HslColor(0, 0, 0);
    }
    return RgbToHsl(ToRgb(color));
}

CmykColor ColorConverter::RgbToCmyk(const RgbColor& color) {
    const UnitRgb unit(color);
    const float black = 1 - unit.Max();
    const bool isBlack = NearlyEqual(black, 1);
    // Black gets all inks in full: the formula for other colours would divide by 0.
    const auto toPercent = [&](float primary) {
        // Takes out the part that black ink already covers and scales the rest. For RGB 102, 51, 0
        // black is 0.6, so magenta is (1 - 0.2 - 0.6) / 0.4 = 50 percent.
        const float ink = isBlack ? 1 - primary : (1 - primary - black) / (1 - black);
        return std::round(ink * 100);
    };
    return CmykColor(toPercent(unit.r), toPercent(unit.g), toPercent(unit.b),
                     std::round(black * 100), color.GetAlpha());
}

RgbColor ColorConverter::CmykToRgb(const CmykColor& color) {
    const float light = 1 - color.GetBlack() / 100;
    // Black dims all three components alike: 50 percent magenta under 60 percent black gives 255 *
    // 0.5 * 0.4 = 51.
    const auto toByte = [light](float ink) { return ToByte(255 * (1 - ink / 100) * light); };
    // Opaque, whatever the alpha of `color`: callers may rely on it.
    return RgbColor(toByte(color.GetCyan()), toByte(color.GetMagenta()), toByte(color.GetYellow()));
}

HsvColor ColorConverter::RgbToHsv(const RgbColor& color) {
    const UnitRgb unit(color);
    const float max = unit.Max();
    const float chroma = max - unit.Min();
    // Black has a maximum of 0, which must not become the divisor.
    const float saturation = max > EPSILON ? chroma / max : 0;
    // Opaque, whatever the alpha of `color`: callers may rely on it.
    return HsvColor(GetHue(unit.r, unit.g, unit.b, chroma, max), saturation * 100, max * 100);
}

RgbColor ColorConverter::HsvToRgb(const HsvColor& color) {
    const float value = color.GetValue() / 100;
    const float chroma = value * (color.GetSaturation() / 100);
    // In HSV the value is the largest component, so the smallest lies a whole chroma below it. Hue
    // 90, saturation 50 and value 80 give chroma 0.4, smallest 0.4 and second 0.2, hence RGB 153,
    // 204, 102.
    return HsToRgb(chroma, color.GetHue(), value - chroma, SecondComponent(chroma, color.GetHue()),
                   color.GetAlpha());
}

HslColor ColorConverter::RgbToHsl(const RgbColor& color) {
    const UnitRgb unit(color);
    const float max = unit.Max();
    const float chroma = max - unit.Min();
    const float lightness = (max + unit.Min()) * 0.5f;
    // Divides by the largest chroma possible at this lightness. That is 0 for white and black,
    // whose own chroma of 0 takes the other branch.
    const float saturation =
        NearlyEqual(chroma, 0) ? 0 : chroma / (1 - std::fabs(2 * lightness - 1));
    // Opaque, whatever the alpha of `color`: callers may rely on it.
    return HslColor(GetHue(unit.r, unit.g, unit.b, chroma, max), saturation * 100, lightness * 100);
}

RgbColor ColorConverter::HslToRgb(const HslColor& color) {
    const float lightness = color.GetLightness() / 100;
    const float chroma = (1 - std::fabs(2 * lightness - 1)) * (color.GetSaturation() / 100);
    // Lightness is midway between the largest and smallest components, so the smallest lies only
    // half a chroma below it.
    return HsToRgb(chroma, color.GetHue(), lightness - chroma / 2,
                   SecondComponent(chroma, color.GetHue()), color.GetAlpha());
}

float ColorConverter::GetHue(float r, float g, float b, float chroma, float max) {
    // Greys have no hue, and the divisions below need a chroma other than 0.
    if (NearlyEqual(chroma, 0)) {
        return 0;
    }
    if (NearlyEqual(max, r)) {
        // Hues on the magenta side of red come out negative and are moved up a full turn: 1, 0,
        // 0.5 gives -0.5, then 5.5, which is 330 degrees.
        const float sector = std::fmod((g - b) / chroma, 6.0f);
        return SECTOR * (sector < 0 ? sector + 6 : sector);
    }
    if (NearlyEqual(max, g)) {
        return SECTOR * ((b - r) / chroma + 2);
    }
    if (NearlyEqual(max, b)) {
        return SECTOR * ((r - g) / chroma + 4);
    }
    return 0;
}

RgbColor ColorConverter::HsToRgb(float chroma, float hue, float smallest, float second,
                                 uint8_t alpha) {
    // Adding the smallest component to all three restores the grey part that chroma leaves out.
    const auto make = [smallest, alpha](float r, float g, float b) {
        return RgbColor(ToByte((r + smallest) * 255), ToByte((g + smallest) * 255),
                        ToByte((b + smallest) * 255), alpha);
    };
    if (hue >= 0 && hue < 60) {
        return make(chroma, second, 0);
    }
    if (hue >= 60 && hue < 120) {
        return make(second, chroma, 0);
    }
    if (hue >= 120 && hue < 180) {
        return make(0, chroma, second);
    }
    if (hue >= 180 && hue < 240) {
        return make(0, second, chroma);
    }
    if (hue >= 240 && hue < 300) {
        return make(second, 0, chroma);
    }
    // A hue of 360 also ends here and gives the same red as 0, as `second` is then 0.
    return make(chroma, 0, second);  // from 300 degrees, and for a hue of NaN
}

}  // namespace KIVO::QOR::Colors
