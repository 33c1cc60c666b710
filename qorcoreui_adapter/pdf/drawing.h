#pragma once

#include <functional>
#include <optional>
#include <span>
#include <string>
#include <variant>
#include <vector>

#include "include/core/SkBitmap.h"
#include "include/core/SkCanvas.h"
#include "include/core/SkFont.h"
#include "include/core/SkImage.h"
#include "include/core/SkPath.h"

namespace KIVO::QOR::Pdf {

/// One thing on a page, with all that it takes to draw it on its own: as PDF where that can express
/// it, else by Skia into pixels. "On the page" means in points from the corner of the content.
struct Drawing {
    struct Glyphs {
        /// All outlines as one path.
        SkPath GetPath() const;

        SkFont font;
        std::vector<SkGlyphID> ids;
        std::vector<SkPoint> positions;
        /// As in GlyphText::Note. None when they were not told, as for a shadow.
        std::vector<std::string> letters;
    };
    struct Image {
        sk_sp<SkImage> image;
        SkRect source;
        SkRect destination;
        SkSamplingOptions sampling;
    };
    struct Layer {
        std::optional<SkRect> bounds;
        std::vector<Drawing> drawings;
    };
    /// What only Skia can draw.
    using Call = std::function<void(SkCanvas&, const SkPaint&)>;
    using Content = std::variant<SkPath, Glyphs, Image, Layer, Call>;

    /// `bounds` before the matrix.
    SkRect GetLocalBounds() const;
    /// What the paint covers of the path, on the page: strokes and path effects become a fill.
    SkPath GetOutline(const SkPath& path) const;

    Content content;
    SkPaint paint;
    SkMatrix matrix;
    /// On the page; those of the layers around it are not among them.
    std::vector<SkPath> clips;
    /// On the page. Nothing outside them changes.
    SkIRect bounds;
};

/// Transparent pixels that stand for an area of the page, and a canvas that draws on them.
class Pixels {
public:
    /// Enough for what is soft, which most is that ends up as pixels.
    static constexpr float PER_POINT = 2;

    /// A huge area gets fewer pixels than asked for.
    explicit Pixels(const SkIRect& area, float perPoint = PER_POINT);

    /// Draws with the drawings' own clips and blend modes.
    void Draw(std::span<const Drawing> drawings);
    /// Also ignores the blend mode: the caller applies it and the clips when it puts the pixels on
    /// the page.
    void DrawWithoutClips(const Drawing& drawing);

    const SkIRect& GetArea() const { return area_; }
    /// Has no pixels when there was no memory for them.
    const SkBitmap& GetBitmap() const { return bitmap_; }

private:
    void DrawContent(const Drawing& drawing, SkPaint paint);

    SkIRect area_;
    SkBitmap bitmap_;
    SkCanvas canvas_;
    SkMatrix pageToPixels_;
};

}  // namespace KIVO::QOR::Pdf
