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

/// Writes drawings onto the pages of one document: as paths, text, gradients and images where PDF
/// can express them, else as pixels. Leaves cairo nothing that it would make pixels of itself.
class PageWriter {
public:
    /// The context's coordinates are those on the page.
    void WritePage(cairo_t* context, std::span<const Drawing> drawings);

private:
    /// `underPixels` is where the layers around this one are replaced by pixels later on.
    void WriteLayer(std::span<const Drawing> drawings, const SkRegion& underPixels);
    /// Writes the last of the drawings outside the `later` holes. `own` is the hole that it cuts
    /// itself, or null.
    void WriteOutsideHoles(std::span<const Drawing> drawings, const Hole* own,
                           std::span<const Hole> later, SkRegion underPixels);
    void Write(const Drawing& drawing, const SkRegion& underPixels);

    void WriteShape(const Drawing& drawing, const SkPath& path);
    void Stroke(const Drawing& drawing, const SkPath& path);
    void Fill(const Drawing& drawing, const SkPath& outline);
    void WriteGlyphs(const Drawing& drawing, const SkRegion& underPixels);
    /// The whole pixels `part` of the image; `matrix` leads from the image to the page. False, with
    /// nothing written, when cairo cannot take it.
    bool WriteImage(const SkImage& image, const SkIRect& part, const SkMatrix& matrix,
                    bool isSmooth, const SkPaint& paint);
    void WriteImage(const Drawing& drawing, const Drawing::Image& image);
    void WriteAsPixels(const Drawing& drawing, float perPoint = Pixels::PER_POINT);
    void WritePixels(const Pixels& pixels);

    void Clip(const SkPath& path, const SkIRect& area);
    void Paint(cairo_surface_t* surface, const SkMatrix& matrix, bool isSmooth, float alpha);
    /// For glyphs that are written as shapes or pixels.
    void RepeatTextInvisibly(const Drawing& drawing);

    cairo_t* context_ = nullptr;
    int depth_ = 0;  // of layers
    TextWriter text_;
    /// Glyphs written as shapes or pixels. Their text is written once more outside all clips,
    /// invisibly, so that it can be found and copied.
    std::vector<const Drawing*> invisibleText_;
    /// By the id of the image and its part: cairo embeds each surface once.
    std::map<std::array<int64_t, 5>, Owned<cairo_surface_t>> images_;
};

}  // namespace KIVO::QOR::Pdf
