#pragma once

#include <cstdint>

namespace KIVO::QOR::Colors {

/// The base class of all colours. Holds the alpha and the colour model.
class Color {
public:
    /// The colour models.
    enum Spec : int { RGB = 1, CMYK = 2, HSV = 3, HSL = 4, USER_DEFINED = 5 };

    virtual ~Color() = default;

    /// Returns whether model, alpha and components are equal. A UserDefinedColor compares its RGB
    /// colour instead.
    bool operator==(const Color& other) const { return Equals(other); }

    int GetSpec() const { return spec_; }
    uint8_t GetAlpha() const { return alpha_; }
    void SetAlpha(uint8_t alpha) { alpha_ = alpha; }

    /// Multiplies the alpha by `alpha` / 255, rounds it down, and returns it.
    uint8_t ApplyAlpha(uint8_t alpha);
    /// Multiplies the alpha by `factor`. Does nothing unless `factor` is between 0 and 1.
    void ApplyAlpha(float factor);
    /// Returns `a` * `b` / 255, rounded down.
    static uint8_t ModulateAlpha(uint8_t a, uint8_t b);

protected:
    explicit Color(int spec, uint8_t alpha = 255) : spec_(spec), alpha_(alpha) {}
    Color(const Color&) = default;
    Color& operator=(const Color&) = default;

    /// Compares model and alpha. Derived classes also compare their components.
    virtual bool Equals(const Color& other) const;

private:
    int spec_;
    uint8_t alpha_;
};

class RgbColor : public Color {
public:
    /// Creates opaque white.
    RgbColor() : Color(RGB), rgb_(0xFFFFFF) {}
    /// `rgba` is 0xRRGGBBAA.
    explicit RgbColor(uint32_t rgba) : Color(RGB, static_cast<uint8_t>(rgba)), rgb_(rgba >> 8) {}
    RgbColor(uint8_t red, uint8_t green, uint8_t blue, uint8_t alpha = 255);

    uint8_t GetRed() const { return static_cast<uint8_t>(rgb_ >> 16); }
    uint8_t GetGreen() const { return static_cast<uint8_t>(rgb_ >> 8); }
    uint8_t GetBlue() const { return static_cast<uint8_t>(rgb_); }
    void SetRed(uint8_t red) { rgb_ = (rgb_ & 0x00FFFF) | static_cast<uint32_t>(red) << 16; }
    void SetGreen(uint8_t green) { rgb_ = (rgb_ & 0xFF00FF) | static_cast<uint32_t>(green) << 8; }
    void SetBlue(uint8_t blue) { rgb_ = (rgb_ & 0xFFFF00) | blue; }

    /// Returns 0xRRGGBBAA.
    uint32_t AsRgbaInt() const { return rgb_ << 8 | GetAlpha(); }
    [[nodiscard]] static RgbColor FromRgbaInt(uint32_t rgba) { return RgbColor(rgba); }

    /// Returns 0xAARRGGBB, the form that host classes use.
    uint32_t AsArgbInt() const { return static_cast<uint32_t>(GetAlpha()) << 24 | rgb_; }
    [[nodiscard]] static RgbColor FromArgbInt(uint32_t argb) {
        return RgbColor(argb << 8 | argb >> 24);
    }

    /// Despite its name, returns 0xAARRGGBB, like AsArgbInt. The name tells the order of the bytes
    /// in memory: blue, green, red, alpha.
    uint32_t AsBgraInt() const { return AsArgbInt(); }
    [[nodiscard]] static RgbColor FromBgraInt(uint32_t argb) { return FromArgbInt(argb); }

protected:
    bool Equals(const Color& other) const override;

private:
    uint32_t rgb_;  // 0x00RRGGBB
};

/// A colour of cyan, magenta, yellow and black, each clamped to the range from 0 to 100.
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

/// A colour of hue, saturation and value. The hue is clamped to the range from 0 to 360, the others
/// to that from 0 to 100.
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

/// A colour of hue, saturation and lightness. The hue is clamped to the range from 0 to 360, the
/// others to that from 0 to 100.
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

/// The base class for a colour model that the application defines. The engine converts such a
/// colour to RGB to compare it or to convert it further.
class UserDefinedColor : public Color {
public:
    UserDefinedColor() : Color(USER_DEFINED) {}
    UserDefinedColor(const UserDefinedColor&) = default;
    /// Takes the RGB colour of `other`, which may belong to another class.
    UserDefinedColor& operator=(const UserDefinedColor& other);

    virtual RgbColor ToRgbColor() const = 0;
    virtual void FromRgbColor(const RgbColor& color) = 0;

protected:
    /// Returns whether both colours are equal after conversion to RGB.
    bool Equals(const Color& other) const override;
};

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

/// Converts colours between the models. A colour with an unknown model becomes opaque white in RGB,
/// and opaque with all components 0 in the other models.
class ColorConverter {
public:
    static RgbColor ToRgb(const Color& color);
    static CmykColor ToCmyk(const Color& color);
    static HsvColor ToHsv(const Color& color);
    static HslColor ToHsl(const Color& color);

    // RgbToCmyk, HsvToRgb and HslToRgb keep the alpha. CmykToRgb, RgbToHsv and RgbToHsl return
    // opaque colours: callers may rely on it.
    static CmykColor RgbToCmyk(const RgbColor& color);
    static RgbColor CmykToRgb(const CmykColor& color);
    static HsvColor RgbToHsv(const RgbColor& color);
    static RgbColor HsvToRgb(const HsvColor& color);
    static HslColor RgbToHsl(const RgbColor& color);
    static RgbColor HslToRgb(const HslColor& color);

    /// Returns the hue in degrees. `r`, `g` and `b` are between 0 and 1, `max` is the largest of
    /// them, and `chroma` is the difference between the largest and the smallest.
    static float GetHue(float r, float g, float b, float chroma, float max);
    /// Returns a colour with the components `smallest`, `smallest` + `second` and `smallest` +
    /// `chroma`, where 1 is the full intensity. `hue` tells which of them is red, green and blue.
    static RgbColor HsToRgb(float chroma, float hue, float smallest, float second, uint8_t alpha);
};

}  // namespace KIVO::QOR::Colors
