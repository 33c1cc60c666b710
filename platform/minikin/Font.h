#pragma once

#include <memory>
#include <unordered_set>

#include "platform/minikin/FontFakery.h"
#include "platform/minikin/FontStyle.h"
#include "platform/minikin/FontVariation.h"
#include "platform/minikin/MinikinFont.h"

struct hb_font_t;

namespace minikin {

/// A face with its style, ready for shaping. A small value: copies share the face, and each keeps
/// it alive on its own.
class Font {
public:
    class Builder {
    public:
        /// `typeface` is not null.
        explicit Builder(std::shared_ptr<MinikinFont> typeface);

        /// Without it, the style is what the font file says of itself.
        Builder& setStyle(FontStyle style);

        Font build() const;

    private:
        std::shared_ptr<MinikinFont> typeface_;
        FontStyle style_;
        bool hasStyle_ = false;
    };

    const std::shared_ptr<MinikinFont>& typeface() const { return typeface_; }
    FontStyle style() const { return style_; }

    /// Whether the font file maps the character.
    bool hasGlyph(uint32_t codePoint) const;

    /// The axes that the font file has, whether they were set or not.
    std::unordered_set<AxisTag> getSupportedAxes() const;

    /// The unscaled font that all sizes are derived from; read only. The file is opened at the
    /// first call. Any thread.
    hb_font_t* hbFont() const;

private:
    struct LazyHbFont;

    explicit Font(std::shared_ptr<MinikinFont> typeface);

    // The HarfBuzz font reads the typeface's bytes: it goes first.
    std::shared_ptr<MinikinFont> typeface_;
    FontStyle style_;
    std::shared_ptr<LazyHbFont> hbFont_;
};

/// A font and what it lacks of the style asked for. `font` is null when there was none to choose
/// from; else it lives as long as the family it came from.
struct FakedFont {
    const Font* font = nullptr;
    FontFakery fakery;

    bool operator==(const FakedFont&) const = default;
};

}  // namespace minikin
