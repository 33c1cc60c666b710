#pragma once

#include <array>
#include <map>
#include <span>
#include <vector>

#include "include/core/SkRegion.h"
#include "qorcoreui_adapter/pdf/drawing.h"
#include "qorcoreui_adapter/pdf/holes.h"
#include "qorcoreui_adapter/pdf/text_writer.h"
#include "qorcoreui_adapter/pdf/to_cairo.h"

namespace KIVO::QOR::Pdf {

/// Writes drawings onto the pages of one document: as paths, text, gradients and images if PDF can
/// express them, and otherwise as pixels. Cairo gets only what it can write without turning it into
/// pixels itself.
///
/// PDF lacks some blend modes, such as one that erases. If a drawing has such a mode, everything
/// below it in its layer is written with a hole in its place. The hole is then filled with the
/// drawing or with pixels, or stays empty.
///
/// WritePage calls WriteLayer, which looks for the holes of the layer and writes its drawings from
/// the lowest to the highest. For each drawing, WriteOutsideHoles excludes the holes of later
/// drawings. Then it writes the layer up to this drawing as pixels, if the drawing has a hole that
/// needs this. Otherwise it calls Write, which sets the clips and the blend mode and calls the
/// function for the kind of content. For a layer, this is WriteLayer again.
///
/// Text that is written as outlines or pixels can't be searched. So it is written a second time as
/// invisible text, after the drawing of the page that contains it.
class PageWriter {
public:
    /// `context` has to use page coordinates.
    void WritePage(cairo_t* context, std::span<const Drawing> drawings);

private:
    /// `underPixels` is the area that the layers around this one write as pixels later. Text is cut
    /// off there, and could be searched only in part. So text that touches the area is written as
    /// outlines, and again as invisible text.
    void WriteLayer(std::span<const Drawing> drawings, const SkRegion& underPixels);
    /// Writes the last drawing of `upToDrawing`, outside the holes of later drawings. `ownHole` is
    /// the hole of the drawing itself, or null. The drawings before it lie below, and are needed
    /// only if its hole is filled with pixels.
    void WriteOutsideHoles(std::span<const Drawing> upToDrawing, const Hole* ownHole,
                           std::span<const Hole> laterHoles, SkRegion underPixels);
    /// Called before `drawing` is written within `bounds`. Clips away the hole of a later drawing,
    /// and adds it to `underPixels` if it will be filled with pixels. Returns false if nothing of
    /// `drawing` lies outside the hole.
    bool ExcludeHole(const Hole& hole, const Drawing& drawing, const SkIRect& bounds,
                     SkRegion& underPixels);
    void Write(const Drawing& drawing, const SkRegion& underPixels);

    void WriteShape(const Drawing& drawing, const SkPath& path);
    void Stroke(const Drawing& drawing, const SkPath& path);
    void Fill(const Drawing& drawing, const SkPath& outline);
    void WriteGlyphs(const Drawing& drawing, const SkRegion& underPixels);
    /// Writes the pixels in `part` of the image. `matrix` converts from the pixels of the image to
    /// page coordinates. Returns false, and writes nothing, if cairo can't draw the image.
    bool TryWriteImage(const SkImage& image, const SkIRect& part, const SkMatrix& matrix,
                       bool isSmooth, const SkPaint& paint);
    void WriteImage(const Drawing& drawing, const Drawing::Image& image);
    void WriteAsPixels(const Drawing& drawing, float pixelsPerPoint = Pixels::PER_POINT);
    void WritePixels(const Pixels& pixels);

    void Clip(const SkPath& path, const SkIRect& area);
    /// Draws the surface with a matrix from its pixels to page coordinates. Ignores null.
    void PaintSurface(cairo_surface_t* surface, const SkMatrix& matrix, bool isSmooth, float alpha);
    /// Adds the glyphs in the drawing to `invisibleText_`.
    void AddInvisibleText(const Drawing& drawing);

    cairo_t* context_ = nullptr;
    int depth_ = 0;  // number of layers around the present drawing
    TextWriter text_;
    /// Glyphs that were written as outlines or pixels. WriteLayer writes them again as invisible
    /// text, outside all clips, so that this text can be searched and copied.
    std::vector<const Drawing*> invisibleText_;
    /// A surface for each part of an image that has been written, by the image's id and the edges
    /// of the part. Cairo embeds each surface only once.
    std::map<std::array<int64_t, 5>, Owned<cairo_surface_t>> images_;
};

}  // namespace KIVO::QOR::Pdf
