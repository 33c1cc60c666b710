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

/// A shape, a text, an image or a layer on a page, with everything that is needed to draw it.
/// PageWriter writes it as PDF if PDF can express it. Otherwise Skia draws it into pixels.
///
/// Page coordinates are in points, from the top left corner of the page's content.
struct Drawing {
    struct Glyphs {
        /// Returns the outlines of all glyphs as one path.
        SkPath GetPath() const;

        SkFont font;
        std::vector<SkGlyphID> ids;
        std::vector<SkPoint> positions;
        /// For each glyph the letters that it stands for, in UTF-8, so that readers can search the
        /// page. Empty if they are unknown, as for a shadow.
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
    /// Draws something that only Skia can draw.
    using Call = std::function<void(SkCanvas&, const SkPaint&)>;
    using Content = std::variant<SkPath, Glyphs, Image, Layer, Call>;

    /// Returns `bounds` in the coordinates of the content, to which the matrix is not yet applied.
    /// Empty if the matrix has no inverse.
    SkRect GetLocalBounds() const;
    /// Returns the area that the paint covers when it draws `path`, in page coordinates. A stroke
    /// and a path effect become part of the outline.
    SkPath GetOutline(const SkPath& path) const;

    Content content;
    SkPaint paint;
    SkMatrix matrix;  // from the coordinates of the content to page coordinates
    /// In page coordinates. Does not include the clips of the layers around the drawing.
    std::vector<SkPath> clips;
    /// In page coordinates. The drawing changes nothing outside.
    SkIRect bounds;
};

/// Draws into a bitmap that shows an area of the page. The bitmap is transparent at first.
class Pixels {
public:
    /// The default number of pixels per point. Most of what has to be drawn as pixels is blurred,
    /// so more would not show.
    static constexpr float PER_POINT = 2;

    /// The bitmap of a very large area has fewer pixels per point.
    explicit Pixels(const SkIRect& area, float pixelsPerPoint = PER_POINT);

    /// Draws with the clips and blend modes of the drawings.
    void Draw(std::span<const Drawing> drawings);
    /// Ignores the clips and the blend mode of the drawing. The caller has to apply them when it
    /// writes the pixels to the page.
    void DrawWithoutClips(const Drawing& drawing);

    const SkIRect& GetArea() const { return area_; }
    /// Returns a bitmap without pixels if there was not enough memory.
    const SkBitmap& GetBitmap() const { return bitmap_; }

private:
    void DrawContent(const Drawing& drawing, SkPaint paint);

    SkIRect area_;
    SkBitmap bitmap_;
    SkCanvas canvas_;
    SkMatrix pageToPixels_;
};

}  // namespace KIVO::QOR::Pdf
