/*
 * Tests the colour classes and the conversions between their models. The first tests cover
 * packing, alpha, clamping and comparison, and the later ones build on these, since they compare
 * converted colours with ==. Expected values are mostly worked out by hand, while the round trip
 * checks conversions against each other. Two small classes at the end stand for a model that the
 * converter doesn't know and for one that an application defines.
 */
#include "qorcoreui_adapter/color/colors.h"

#include <cmath>

#include "gtest/gtest.h"

namespace KIVO::QOR::Colors {
namespace {

TEST(RgbColor, ConvertsToPackedIntegers) {
    const RgbColor color(0x11223344u);  // red first, alpha last
    EXPECT_EQ(color, RgbColor(0x11, 0x22, 0x33, 0x44));
    EXPECT_EQ(color.AsRgbaInt(), 0x11223344u);
    EXPECT_EQ(color.AsArgbInt(), 0x44112233u);
    EXPECT_EQ(color.AsBgraInt(), 0x44112233u);  // in memory, blue is the first byte
}

TEST(RgbColor, FromArgbIntTakesAlphaFirst) {
    // Shifting left by 8 gives 0x11223300 and shifting right by 24 gives 0x44, together 0x11223344
    // with the alpha last.
    EXPECT_EQ(RgbColor::FromArgbInt(0x44112233), RgbColor(0x11, 0x22, 0x33, /*alpha=*/0x44));
}

TEST(RgbColor, NewColorIsOpaqueWhite) {
    EXPECT_EQ(RgbColor().AsArgbInt(), 0xFFFFFFFFu);
}

TEST(RgbColor, SettersKeepAlpha) {
    RgbColor color(0x11, 0x22, 0x33, /*alpha=*/0x44);
    color.SetRed(0xAA);
    color.SetGreen(0xBB);
    color.SetBlue(0xCC);
    EXPECT_EQ(color.AsRgbaInt(), 0xAABBCC44u);
}

TEST(Color, ApplyAlphaMultipliesAndRoundsDown) {
    RgbColor color(1, 2, 3);
    // The braces pick the overload: a plain int would be ambiguous between uint8_t and float. The
    // new colour is opaque, so the result is the argument itself.
    EXPECT_EQ(color.ApplyAlpha(uint8_t{128}), 128);
    color.SetAlpha(200);
    EXPECT_EQ(color.ApplyAlpha(uint8_t{128}), 100);  // 200 * 128 / 255 = 100.4
    EXPECT_EQ(Color::ModulateAlpha(255, 254), 254);
}

TEST(Color, ApplyAlphaIgnoresFactorsOutsideZeroToOne) {
    RgbColor color(1, 2, 3, /*alpha=*/100);
    color.ApplyAlpha(0.255f);
    EXPECT_EQ(color.GetAlpha(), 25);  // 100 * 0.255 = 25.5
    // NAN is in the list because it fails every comparison, so a check written as "below 0 or
    // above 1" would let it through.
    for (float outside : {-0.1f, 1.1f, NAN}) {
        color.ApplyAlpha(outside);
        EXPECT_EQ(color.GetAlpha(), 25);
    }
}

TEST(Color, ClampsComponents) {
    EXPECT_EQ(HslColor(400, -5, 50), HslColor(360, 0, 50));
    EXPECT_EQ(HsvColor(-1, 101, 50), HsvColor(0, 100, 50));
    EXPECT_EQ(CmykColor(-1, 101, 50, 1000), CmykColor(0, 100, 50, 100));
    HslColor color(10, 20, 30);
    // Setters must clamp like the constructors.
    color.SetHue(-1);
    EXPECT_EQ(color.GetHue(), 0);
}

TEST(Color, KeepsHueOfNaN) {
    HslColor color(10, 20, 30);
    color.SetHue(NAN);
    EXPECT_TRUE(std::isnan(color.GetHue()));
    // Only the alpha is checked, as the test doesn't fix which red, green and blue come out of
    // such a hue.
    EXPECT_EQ(ColorConverter::ToRgb(color).GetAlpha(), 255) << "a hue of NaN can be converted";
}

TEST(Color, DiffersIfModelAlphaOrComponentsDiffer) {
    // The numbers are the same, so only the model can make these differ.
    EXPECT_FALSE(HslColor(10, 20, 30) == HsvColor(10, 20, 30));
    EXPECT_FALSE(HslColor(10, 20, 30) == HslColor(10, 20, 30, 254));
    EXPECT_FALSE(CmykColor(1, 2, 3, 4) == CmykColor(1, 2, 3, 5));
}

TEST(ColorConverter, ConvertsFromRgb) {
    // One RGB colour with its expected values in the other models; HSV and HSL share the hue. For
    // 51, 102, 153 (0.2, 0.4, 0.6), black is 1 - 0.6 = 40 %, cyan is 0.4 / 0.6, given as 67 %, and
    // the hue is 60 * (4 - 0.5) = 210.
    struct Case {
        RgbColor rgb;
        CmykColor cmyk;
        float hue, hsvSaturation, value, hslSaturation, lightness;
    };
    // In CMYK, black has all inks in full.
    const Case cases[] = {
        {{255, 0, 128}, {0, 100, 50, 0}, 329.88f, 100, 100, 100, 50},
        {{255, 128, 0}, {0, 50, 100, 0}, 30.12f, 100, 100, 100, 50},
        {{0, 0, 0}, {100, 100, 100, 100}, 0, 0, 0, 0, 0},
        {{255, 255, 255}, {0, 0, 0, 0}, 0, 0, 100, 0, 100},
        {{51, 102, 153}, {67, 33, 0, 40}, 210, 66.667f, 60, 50, 40},
    };
    for (const Case& c : cases) {
        // Names the failing colour in the message, as a decimal number.
        SCOPED_TRACE(c.rgb.AsRgbaInt());
        EXPECT_EQ(ColorConverter::ToCmyk(c.rgb), c.cmyk);
        const HsvColor hsv = ColorConverter::ToHsv(c.rgb);
        EXPECT_NEAR(hsv.GetHue(), c.hue, 0.01);
        EXPECT_NEAR(hsv.GetSaturation(), c.hsvSaturation, 0.01);
        EXPECT_NEAR(hsv.GetValue(), c.value, 0.01);
        const HslColor hsl = ColorConverter::ToHsl(c.rgb);
        EXPECT_NEAR(hsl.GetHue(), c.hue, 0.01);
        EXPECT_NEAR(hsl.GetSaturation(), c.hslSaturation, 0.01);
        EXPECT_NEAR(hsl.GetLightness(), c.lightness, 0.01);
    }
}

TEST(ColorConverter, RgbSurvivesRoundTripThroughHsvAndHsl) {
    // Steps of 51 reach both 0 and 255, which gives six levels per channel and 216 colours, all
    // greys among them.
    for (int red = 0; red < 256; red += 51) {
        for (int green = 0; green < 256; green += 51) {
            for (int blue = 0; blue < 256; blue += 51) {
                const RgbColor color(red, green, blue);
                EXPECT_EQ(ColorConverter::HsvToRgb(ColorConverter::RgbToHsv(color)), color);
                EXPECT_EQ(ColorConverter::HslToRgb(ColorConverter::RgbToHsl(color)), color);
                EXPECT_EQ(
                    ColorConverter::ToRgb(ColorConverter::ToHsl(ColorConverter::ToHsv(color))),
                    color);
            }
        }
    }
}

TEST(ColorConverter, ConvertsFromCmyk) {
    // Black leaves 60 % of the light: red is 255 * 0.6 = 153, and green is half of that, 76.5,
    // which must be rounded up to 77.
    EXPECT_EQ(ColorConverter::CmykToRgb(CmykColor(0, 50, 100, 40)), RgbColor(153, 77, 0));
}

// Callers may rely on which conversions keep the alpha, and which return an opaque colour.
TEST(ColorConverter, OnlySomeConversionsKeepAlpha) {
    const RgbColor rgb(10, 20, 30, 100);
    EXPECT_EQ(ColorConverter::ToCmyk(rgb).GetAlpha(), 100);
    EXPECT_EQ(ColorConverter::ToHsv(rgb).GetAlpha(), 255);
    EXPECT_EQ(ColorConverter::ToHsl(rgb).GetAlpha(), 255);

    // White with an alpha of 100.
    EXPECT_EQ(ColorConverter::ToRgb(CmykColor(0, 0, 0, 0, 100)), RgbColor(255, 255, 255, 255));
    EXPECT_EQ(ColorConverter::ToRgb(HsvColor(0, 0, 100, 100)), RgbColor(255, 255, 255, 100));
    EXPECT_EQ(ColorConverter::ToRgb(HslColor(0, 0, 100, 100)), RgbColor(255, 255, 255, 100));
}

// Its model is outside Spec, and its alpha of 9 would show up in the results if a conversion kept
// it.
class Unknown : public Color {
public:
    Unknown() : Color(/*spec=*/7, /*alpha=*/9) {}
};

TEST(ColorConverter, UnknownModelBecomesWhiteOrZero) {
    EXPECT_EQ(ColorConverter::ToRgb(Unknown()), RgbColor(255, 255, 255));
    EXPECT_EQ(ColorConverter::ToCmyk(Unknown()), CmykColor(0, 0, 0, 0));
    EXPECT_EQ(ColorConverter::ToHsv(Unknown()), HsvColor(0, 0, 0));
    EXPECT_EQ(ColorConverter::ToHsl(Unknown()), HslColor(0, 0, 0));
}

// Stores one level for all three channels, so reading back green alone is enough for a grey. The
// alpha isn't passed on: ToRgbColor returns an opaque colour.
class Grey : public UserDefinedColor {
public:
    explicit Grey(uint8_t level) : level_(level) {}
    RgbColor ToRgbColor() const override { return RgbColor(level_, level_, level_); }
    void FromRgbColor(const RgbColor& color) override { level_ = color.GetGreen(); }

private:
    uint8_t level_;
};

TEST(UserDefinedColor, ComparesAndConvertsThroughRgb) {
    Grey grey(255);
    // The grey must be on the left, since the left operand decides which Equals runs.
    EXPECT_TRUE(grey == RgbPalette::White());
    EXPECT_EQ(ColorConverter::ToHsv(grey), HsvColor(0, 0, 100));
    // Through this reference the assignment can't copy level_ directly, as it would between two
    // Grey objects.
    UserDefinedColor& base = grey;
    base = Grey(51);  // the assignment of the base class, which goes through RGB
    EXPECT_TRUE(grey == Grey(51));
}

}  // namespace
}  // namespace KIVO::QOR::Colors
