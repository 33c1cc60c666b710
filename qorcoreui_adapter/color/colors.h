#pragma once

#include <cstdint>

namespace KIVO::QOR::Colors {

/// Base of the colour kinds: which kind it is, and how opaque.
class Color {
public:
    enum Spec : int { RGB = 1, CMYK = 2, HSV = 3, HSL = 4, USER_DEFINED = 5 };

    virtual ~Color() = default;

    /// Whether kind, alpha and components are equal.
    bool operator==(const Color& other) const { return Equals(other); }

    int GetSpec() const { return spec_; }
    uint8_t GetAlpha() const { return alpha_; }
    void SetAlpha(uint8_t alpha) { alpha_ = alpha; }

    /// Multiplies the alpha by `alpha` / 255, rounded down, and returns it.
    uint8_t ApplyAlpha(uint8_t alpha);
    /// Multiplies the alpha by a factor between 0 and 1; any other factor changes nothing.
    void ApplyAlpha(float factor);
    /// The product of two alphas, rounded down.
    static uint8_t ModulateAlpha(uint8_t a, uint8_t b);

protected:
    explicit Color(int spec, uint8_t alpha = 255) : spec_(spec), alpha_(alpha) {}
    Color(const Color&) = default;
    Color& operator=(const Color&) = default;

    /// For this base: the same spec and alpha. Kinds also compare their components.
    virtual bool Equals(const Color& other) const;

private:
    int spec_;
    uint8_t alpha_;
};

class RgbColor : public Color {
public:
    /// Opaque white.
    RgbColor() : Color(RGB), rgb_(0xFFFFFF) {}
    /// `rgba` has red in its top byte and alpha in its low one.
    explicit RgbColor(uint32_t rgba) : Color(RGB, static_cast<uint8_t>(rgba)), rgb_(rgba >> 8) {}
    RgbColor(uint8_t red, uint8_t green, uint8_t blue, uint8_t alpha = 255);

    uint8_t GetRed() const { return static_cast<uint8_t>(rgb_ >> 16); }
    uint8_t GetGreen() const { return static_cast<uint8_t>(rgb_ >> 8); }
    uint8_t GetBlue() const { return static_cast<uint8_t>(rgb_); }
    void SetRed(uint8_t red) { rgb_ = (rgb_ & 0x00FFFF) | static_cast<uint32_t>(red) << 16; }
    void SetGreen(uint8_t green) { rgb_ = (rgb_ & 0xFF00FF) | static_cast<uint32_t>(green) << 8; }
    void SetBlue(uint8_t blue) { rgb_ = (rgb_ & 0xFFFF00) | blue; }

    /// 0xRRGGBBAA.
    uint32_t AsRgbaInt() const { return rgb_ << 8 | GetAlpha(); }
    [[nodiscard]] static RgbColor FromRgbaInt(uint32_t rgba) { return RgbColor(rgba); }

    /// 0xAARRGGBB, the form of the host.
    uint32_t AsArgbInt() const { return static_cast<uint32_t>(GetAlpha()) << 24 | rgb_; }
    [[nodiscard]] static RgbColor FromArgbInt(uint32_t argb) {
        return RgbColor(argb << 8 | argb >> 24);
    }

    /// As AsArgbInt and FromArgbInt: in memory the bytes of these are blue, green, red, alpha.
    uint32_t AsBgraInt() const { return AsArgbInt(); }
    [[nodiscard]] static RgbColor FromBgraInt(uint32_t argb) { return FromArgbInt(argb); }

protected:
    bool Equals(const Color& other) const override;

private:
    uint32_t rgb_;  // 0x00RRGGBB
};

/// Components run from 0 to 100; values beyond are moved to the nearer end.
class CmykColor : public Color {
public:
    CmykColor(float cyan, float magenta, float yellow, float black, uint8_t alpha = 255);

    float GetCyan() const { return cyan_; }
    float GetMagenta() const { return magenta_; }
    float GetYellow() const { return yellow_; }
    float GetBlack() const { return black_; }
    void SetCyan(float cyan);
    void SetMagenta(float magenta);
    void SetYellow(float yellow);
    void SetBlack(float black);

protected:
    bool Equals(const Color& other) const override;

private:
    float cyan_;
    float magenta_;
    float yellow_;
    float black_;
};

/// The hue runs from 0 to 360, the others from 0 to 100.
class HsvColor : public Color {
public:
    HsvColor(float hue, float saturation, float value, uint8_t alpha = 255);

    float GetHue() const { return hue_; }
    float GetSaturation() const { return saturation_; }
    float GetValue() const { return value_; }
    void SetHue(float hue);
    void SetSaturation(float saturation);
    void SetValue(float value);

protected:
    bool Equals(const Color& other) const override;

private:
    float hue_;
    float saturation_;
    float value_;
};

/// The hue runs from 0 to 360, the others from 0 to 100.
class HslColor : public Color {
public:
    HslColor(float hue, float saturation, float lightness, uint8_t alpha = 255);

    float GetHue() const { return hue_; }
    float GetSaturation() const { return saturation_; }
    float GetLightness() const { return lightness_; }
    void SetHue(float hue);
    void SetSaturation(float saturation);
    void SetLightness(float lightness);

protected:
    bool Equals(const Color& other) const override;

private:
    float hue_;
    float saturation_;
    float lightness_;
};

/// A colour model of the application's own, reached through RGB.
class UserDefinedColor : public Color {
public:
    UserDefinedColor() : Color(USER_DEFINED) {}
    UserDefinedColor(const UserDefinedColor&) = default;
    UserDefinedColor& operator=(const UserDefinedColor& other);

    virtual RgbColor ToRgbColor() const = 0;
    virtual void FromRgbColor(const RgbColor& color) = 0;

protected:
    /// Whether both are the same in RGB.
    bool Equals(const Color& other) const override;
};

/// Named colours.
class RgbPalette {
public:
    static const RgbColor& Black();
    static const RgbColor& White();
    static const RgbColor& Transparent();
    static const RgbColor& Red();
    static const RgbColor& Green();
    static const RgbColor& Blue();
    static const RgbColor& Cyan();
    static const RgbColor& Gray();
    static const RgbColor& LightGray();
};

/// Conversions between the kinds. An unknown spec gives white, or zero components, fully opaque.
class ColorConverter {
public:
    static RgbColor ToRgb(const Color& color);
    static CmykColor ToCmyk(const Color& color);
    static HsvColor ToHsv(const Color& color);
    static HslColor ToHsl(const Color& color);

    static CmykColor RgbToCmyk(const RgbColor& color);
    static RgbColor CmykToRgb(const CmykColor& color);
    static HsvColor RgbToHsv(const RgbColor& color);
    static RgbColor HsvToRgb(const HsvColor& color);
    static HslColor RgbToHsl(const RgbColor& color);
    static RgbColor HslToRgb(const HslColor& color);

    /// Degrees, from components between 0 and 1 of which `max` is the largest.
    static float GetHue(float r, float g, float b, float delta, float max);
    /// `c` is the chroma, `h` the hue, `x` the second component, `m` is added to all three.
    static RgbColor HsToRgb(float c, float h, float m, float x, uint8_t alpha);
};

}  // namespace KIVO::QOR::Colors
