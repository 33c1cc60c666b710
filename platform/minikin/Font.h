#pragma once

#include <memory>
#include <unordered_set>

#include "platform/minikin/FontFakery.h"
#include "platform/minikin/FontStyle.h"
#include "platform/minikin/FontVariation.h"
#include "platform/minikin/MinikinFont.h"

struct hb_font_t;

namespace minikin {

/// A font face with its style, for shaping. Cheap to copy: copies share the face, which lives as
/// long as any of them.
class Font {
public:
    class Builder {
    public:
        /// `typeface` is not null.
        explicit Builder(std::shared_ptr<MinikinFont> typeface);

        /// Sets the style. If this is not called, the font file determines the style.
        Builder& setStyle(FontStyle style);

        Font build() const;

    private:
        std::shared_ptr<MinikinFont> typeface_;
        FontStyle style_;
        bool hasStyle_ = false;
    };

    const std::shared_ptr<MinikinFont>& typeface() const { return typeface_; }
    FontStyle style() const { return style_; }

    /// Returns whether the font file has a glyph for the character.
    bool hasGlyph(uint32_t codePoint) const;

    /// Returns the variation axes of the font file, whether they are set or not.
    std::unordered_set<AxisTag> getSupportedAxes() const;

    /// Returns the unscaled HarfBuzz font, from which those of all sizes are derived. It is
    /// immutable. The first call opens the file. Any thread may call this.
    hb_font_t* hbFont() const;

private:
    struct LazyHbFont;

    explicit Font(std::shared_ptr<MinikinFont> typeface);

    // Declared before hbFont_, which reads the typeface's bytes and has to be destroyed first.
    std::shared_ptr<MinikinFont> typeface_;
    FontStyle style_;
    std::shared_ptr<LazyHbFont> hbFont_;
};

/// The font that was chosen for a style, and what has to be faked because the font lacks it. The
/// font belongs to its family; `font` is null if there was none to choose from.
struct FakedFont {
    const Font* font = nullptr;
    FontFakery fakery;

    bool operator==(const FakedFont&) const = default;
};

}  // namespace minikin
