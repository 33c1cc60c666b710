#pragma once

#include <cstdint>

#include "platform/font/font.h"
#include "qor/text/rich/rich_style.h"
#include "qor/text/rich/rich_style_capabilities.h"

// The styles that change one thing in the paint of their characters. Colours are ARGB.

namespace KIVO::QOR {

/// The base class of the styles that change the paint.
class PaintRichStyle : public RichStyle, public UpdatePaintCapability {
protected:
    PaintRichStyle(TypeID type, uint32_t capability) : RichStyle(type, capability | UPDATE_PAINT) {}
};

class BackgroundColorRichStyle : public PaintRichStyle {
public:
    explicit BackgroundColorRichStyle(uint32_t color)
        : PaintRichStyle(TypeID::BACKGROUND_COLOR, DECORATION), color_(color) {}

    void UpdatePaint(QORPaint& paint) const override;
    uint32_t GetColor() const { return color_; }

private:
    uint32_t color_;
};

class FontRichStyle : public PaintRichStyle {
public:
    explicit FontRichStyle(const Font& font)
        : PaintRichStyle(TypeID::FONT, AFFECT_METRICS), font_(font) {}

    void UpdatePaint(QORPaint& paint) const override;
    /// Returns the style's own copy of the font.
    const Font* GetFont() const { return &font_; }

private:
    Font font_;
};

class FontSizeRichStyle : public PaintRichStyle {
public:
    /// The unit of an absolute size. An fp is as large as a vp. Any other value counts as pixels.
    enum SizeType : uint8_t { VP, FP, PX };

    /// Multiplies the text size of the paint. A ratio of 0 or less changes nothing.
    explicit FontSizeRichStyle(float ratio)
        : PaintRichStyle(TypeID::FONT_SIZE, AFFECT_METRICS), ratio_(ratio) {}
    /// Sets the text size. `sizeType` is a SizeType. A size of 0 changes nothing.
    FontSizeRichStyle(uint32_t size, uint8_t sizeType)
        : PaintRichStyle(TypeID::FONT_SIZE, AFFECT_METRICS), size_(size), sizeType_(sizeType) {}

    void UpdatePaint(QORPaint& paint) const override;
    float GetRatio() const { return ratio_; }
    uint32_t GetSize() const { return size_; }
    uint8_t GetSizeType() const { return sizeType_; }

private:
    float ratio_ = 0;
    uint32_t size_ = 0;
    uint8_t sizeType_ = VP;
};

class ForegroundColorRichStyle : public PaintRichStyle {
public:
    /// A colour changes no metrics. The style has AFFECT_METRICS because a host can search for
    /// styles with that bit.
    explicit ForegroundColorRichStyle(uint32_t color)
        : PaintRichStyle(TypeID::FOREGROUND_COLOR, AFFECT_METRICS), color_(color) {}

    void UpdatePaint(QORPaint& paint) const override;
    uint32_t GetColor() const { return color_; }

private:
    uint32_t color_;
};

class HorizontalScaleRichStyle : public PaintRichStyle {
public:
    explicit HorizontalScaleRichStyle(float scale)
        : PaintRichStyle(TypeID::HORIZONTAL_SCALE, AFFECT_METRICS), scale_(scale) {}

    void UpdatePaint(QORPaint& paint) const override;
    float GetScale() const { return scale_; }

private:
    float scale_;
};

class StrikeThroughRichStyle : public PaintRichStyle {
public:
    StrikeThroughRichStyle() : PaintRichStyle(TypeID::STRIKE_THROUGH, DECORATION) {}

    void UpdatePaint(QORPaint& paint) const override;
};

/// Shrinks text to two thirds, and lowers it so that it reaches as far down as before.
class SubscriptRichStyle : public PaintRichStyle {
public:
    SubscriptRichStyle() : PaintRichStyle(TypeID::SUBSCRIPT, AFFECT_METRICS) {}

    void UpdatePaint(QORPaint& paint) const override;
};

/// Shrinks text to two thirds, and raises it so that it reaches as far up as before.
class SuperscriptRichStyle : public PaintRichStyle {
public:
    SuperscriptRichStyle() : PaintRichStyle(TypeID::SUPERSCRIPT, AFFECT_METRICS) {}

    void UpdatePaint(QORPaint& paint) const override;
};

class UnderlineRichStyle : public PaintRichStyle {
public:
    /// Leaves the paint's decoration colour as it is.
    UnderlineRichStyle() : PaintRichStyle(TypeID::UNDERLINE, DECORATION) {}
    explicit UnderlineRichStyle(uint32_t color)
        : PaintRichStyle(TypeID::UNDERLINE, DECORATION), color_(color), hasColor_(true) {}

    void UpdatePaint(QORPaint& paint) const override;
    uint32_t GetColor() const { return color_; }
    bool HasColor() const { return hasColor_; }

private:
    uint32_t color_ = 0;
    bool hasColor_ = false;
};

}  // namespace KIVO::QOR
