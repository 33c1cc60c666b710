#include "qorcoreui_adapter/pdf/page_writer.h"

#include <algorithm>

#include "include/core/SkColorFilter.h"

namespace KIVO::QOR::Pdf {
namespace {

/// For glyphs without outlines, such as emoji. They are small and have fine details.
constexpr float GLYPH_PIXELS_PER_POINT = 4;
/// In pixels. Cairo does not support larger images.
constexpr int MAX_IMAGE_SIDE = 32767;

/// In the order of SkPaint::Join.
constexpr cairo_line_join_t JOINS[] = {CAIRO_LINE_JOIN_MITER, CAIRO_LINE_JOIN_ROUND,
                                       CAIRO_LINE_JOIN_BEVEL};

void SetColor(cairo_t* context, const SkPaint& paint) {
    SkColor4f color = paint.getColor4f();
    if (const SkColorFilter* filter = paint.getColorFilter()) {
        color = filter->filterColor4f(color, /*srcColorSpace=*/nullptr, /*dstColorSpace=*/nullptr);
    }
    cairo_set_source_rgba(context, color.fR, color.fG, color.fB, color.fA);
}

/// Makes cairo write the operator, which is the blend mode, of the next drawing. Cairo leaves it
/// out if the last drawing had the same operator. But a new clip resets the operator in the
/// document, which cairo does not notice. This draws a dot with the normal operator, so that the
/// next one differs. The dot is too small and faint to be seen.
void MakeCairoWriteNextOperator(cairo_t* context) {
    constexpr double SIZE = 0.01;
    constexpr double ALPHA = 0.005;
    double left, top, right, bottom;
    cairo_clip_extents(context, &left, &top, &right, &bottom);
    cairo_set_source_rgba(context, 0, 0, 0, ALPHA);
    cairo_rectangle(context, (left + right) / 2, (top + bottom) / 2, SIZE, SIZE);
    cairo_fill(context);
}

void Transform(cairo_t* context, const SkMatrix& matrix) {
    const cairo_matrix_t converted = ToCairo(matrix);
    cairo_transform(context, &converted);
}

/// Returns whether a stroke of PDF looks like the stroke of Skia. With square caps it may not: PDF
/// draws no such caps for a line of length 0.
bool IsPlainStroke(const Drawing& drawing, const SkPath& path) {
    const SkPaint& paint = drawing.paint;
    SkRect storage;
    return paint.getStyle() == SkPaint::kStroke_Style && paint.getPathEffect() == nullptr &&
           paint.getShader() == nullptr && paint.getStrokeCap() != SkPaint::kSquare_Cap &&
           !path.isInverseFillType() &&
           IsInCairoRange(
               drawing.matrix.mapRect(paint.computeFastBounds(path.getBounds(), &storage)));
}

/// Returns the image of the drawing's shader if it covers `outline` without repeating, or else
/// null. Sets `matrix` to the matrix from the pixels of the image to page coordinates.
const SkImage* GetCoveringImage(const Drawing& drawing, const SkPath& outline, SkMatrix& matrix) {
    const SkImage* image = drawing.paint.getShader()->isAImage(&matrix, /*tileModes=*/nullptr);
    if (image == nullptr || outline.isInverseFillType()) {
        return nullptr;
    }
    matrix.postConcat(drawing.matrix);
    SkMatrix inverse;
    constexpr float SLACK = 0.01f;  // for rounding errors, in pixels of the image
    const bool covers = matrix.invert(&inverse) &&
                        SkRect::Make(image->bounds())
                            .makeOutset(SLACK, SLACK)
                            .contains(outline.makeTransform(inverse).computeTightBounds());
    return covers ? image : nullptr;
}

/// Copies the pixels in `part` of the image. Draws them with `paint` if it is not null.
Owned<cairo_surface_t> CopyImage(const SkImage& image, const SkIRect& part, const SkPaint* paint) {
    SkBitmap bitmap;
    if (!bitmap.tryAllocN32Pixels(part.width(), part.height())) {
        return nullptr;
    }
    bitmap.eraseColor(SK_ColorTRANSPARENT);
    SkCanvas(bitmap).drawImage(&image, static_cast<float>(-part.x()), static_cast<float>(-part.y()),
                               SkSamplingOptions(), paint);
    return MakeSurface(bitmap);
}

}  // namespace

void PageWriter::WritePage(cairo_t* context, std::span<const Drawing> drawings) {
    context_ = context;
    WriteLayer(drawings, SkRegion());
}

// Where a drawing has a blend mode that PDF lacks, the drawings below it are written with a hole.
// The hole is then filled with the drawing or with pixels, or stays empty.

void PageWriter::WriteLayer(std::span<const Drawing> drawings, const SkRegion& underPixels) {
    const std::vector<Hole> holes = FindHoles(drawings);
    std::span<const Hole> laterHoles = holes;  // of the drawings after the present one
    for (size_t i = 0; i < drawings.size(); ++i) {
        const Hole* ownHole = nullptr;
        if (!laterHoles.empty() && laterHoles.front().index == i) {
            ownHole = &laterHoles.front();
            laterHoles = laterHoles.subspan(1);
        }
        WriteOutsideHoles(drawings.first(i + 1), ownHole, laterHoles, underPixels);
        if (depth_ == 0) {  // a drawing of the page itself is complete
            for (const Drawing* glyphs : invisibleText_) {
                text_.ShowInvisibly(context_, *glyphs);
            }
            invisibleText_.clear();
        }
    }
}

void PageWriter::WriteOutsideHoles(std::span<const Drawing> upToDrawing, const Hole* ownHole,
                                   std::span<const Hole> laterHoles, SkRegion underPixels) {
    if (ownHole != nullptr && ownHole->filling == Hole::Filling::NOTHING) {
        return;
    }
    const Drawing& drawing = upToDrawing.back();
    const bool asPixels = ownHole != nullptr && ownHole->filling == Hole::Filling::PIXELS;
    // A hole that several drawings share is larger than this drawing.
    const SkIRect bounds = asPixels ? ownHole->path.getBounds().round() : drawing.bounds;

    const Saved saved(context_);
    for (const Hole& hole : laterHoles) {
        if (!ExcludeHole(hole, drawing, bounds, underPixels)) {
            return;
        }
    }

    if (asPixels) {
        Pixels pixels(bounds);
        pixels.Draw(upToDrawing);  // with those below, which were written with a hole here
        WritePixels(pixels);
        AddInvisibleText(drawing);
    } else {
        Write(drawing, underPixels);
    }
}

bool PageWriter::ExcludeHole(const Hole& hole, const Drawing& drawing, const SkIRect& bounds,
                             SkRegion& underPixels) {
    const SkIRect area = hole.path.getBounds().roundOut();
    if (!SkIRect::Intersects(area, bounds)) {
        return true;
    }
    // If the hole is filled with pixels, they also show this drawing, which lies below.
    const bool showsDrawing = hole.filling == Hole::Filling::PIXELS;
    if (hole.path.conservativelyContainsRect(SkRect::Make(bounds))) {
        if (showsDrawing) {
            AddInvisibleText(drawing);
        }
        return false;
    }
    if (showsDrawing) {
        underPixels.op(area, SkRegion::kUnion_Op);
    }
    SkPath outside = hole.path;
    outside.toggleInverseFillType();
    Clip(outside, bounds);
    return true;
}

void PageWriter::Write(const Drawing& drawing, const SkRegion& underPixels) {
    for (const SkPath& clip : drawing.clips) {
        Clip(clip, drawing.bounds);
    }
    // A drawing that replaces what is below has a hole there, so it can be drawn with OVER.
    const auto blending = ToCairo(GetBlendMode(drawing)).value_or(CAIRO_OPERATOR_OVER);
    if (blending != CAIRO_OPERATOR_OVER) {
        MakeCairoWriteNextOperator(context_);
        cairo_set_operator(context_, blending);
    }

    if (NeedsPixels(drawing)) {
        WriteAsPixels(drawing);
    } else if (const auto* path = std::get_if<SkPath>(&drawing.content)) {
        WriteShape(drawing, *path);
    } else if (const auto* image = std::get_if<Drawing::Image>(&drawing.content)) {
        WriteImage(drawing, *image);
    } else if (const auto* layer = std::get_if<Drawing::Layer>(&drawing.content)) {
        cairo_push_group(context_);
        cairo_set_operator(context_, CAIRO_OPERATOR_OVER);
        ++depth_;
        WriteLayer(layer->drawings, underPixels);
        --depth_;
        cairo_pop_group_to_source(context_);
        cairo_paint_with_alpha(context_, drawing.paint.getAlphaf());
    } else {
        WriteGlyphs(drawing, underPixels);
    }
}

// Shapes and text. -------------------------------------------------------------------------------

void PageWriter::WriteShape(const Drawing& drawing, const SkPath& path) {
    if (IsPlainStroke(drawing, path)) {
        Stroke(drawing, path);
    } else {
        Fill(drawing, drawing.GetOutline(path));
    }
}

void PageWriter::Stroke(const Drawing& drawing, const SkPath& path) {
    const SkPaint& paint = drawing.paint;
    const SkPath lines = path.makeTransform(drawing.matrix);
    SetPath(context_, lines, lines.getBounds(), /*closed=*/false);
    if (paint.getStrokeWidth() > 0) {
        Transform(context_, drawing.matrix);
        cairo_set_line_width(context_, paint.getStrokeWidth());
    } else {
        cairo_set_line_width(context_, 1);  // a hairline is 1 point wide, whatever the matrix
    }
    cairo_set_line_cap(context_, paint.getStrokeCap() == SkPaint::kRound_Cap ? CAIRO_LINE_CAP_ROUND
                                                                             : CAIRO_LINE_CAP_BUTT);
    cairo_set_line_join(context_, JOINS[paint.getStrokeJoin()]);
    cairo_set_miter_limit(context_, std::max(paint.getStrokeMiter(), 1.0f));
    SetColor(context_, paint);
    cairo_stroke(context_);
}

void PageWriter::Fill(const Drawing& drawing, const SkPath& outline) {
    const SkPaint& paint = drawing.paint;
    SetFillPath(context_, outline, drawing.bounds);
    if (paint.getShader() == nullptr) {
        SetColor(context_, paint);
        cairo_fill(context_);
        return;
    }
    if (paint.getColorFilter() == nullptr) {
        if (const auto gradient =
                MakeGradient(*paint.getShader(), paint.getAlphaf(), drawing.GetLocalBounds())) {
            Transform(context_, drawing.matrix);
            cairo_set_source(context_, gradient.get());
            cairo_fill(context_);
            return;
        }
    }

    // An image shader is written as an image, clipped by the outline.
    cairo_clip(context_);
    SkMatrix matrix;
    const SkImage* image = GetCoveringImage(drawing, outline, matrix);
    if (image != nullptr &&
        TryWriteImage(*image, image->bounds(), matrix, /*isSmooth=*/true, paint)) {
        return;
    }
    // The colours of any other shader are written as pixels, clipped by the same outline.
    Drawing colors = drawing;
    colors.content = [](SkCanvas& canvas, const SkPaint& fill) { canvas.drawPaint(fill); };
    WriteAsPixels(colors);
}

void PageWriter::WriteGlyphs(const Drawing& drawing, const SkRegion& underPixels) {
    const auto& glyphs = std::get<Drawing::Glyphs>(drawing.content);
    if (!text_.HasOutlines(glyphs.font)) {
        WriteAsPixels(drawing, GLYPH_PIXELS_PER_POINT);
    } else if (text_.CanWriteAsText(drawing) && !underPixels.intersects(drawing.bounds)) {
        SetColor(context_, drawing.paint);
        text_.Show(context_, drawing);
    } else {
        WriteShape(drawing, glyphs.GetPath());
        AddInvisibleText(drawing);
    }
}

void PageWriter::AddInvisibleText(const Drawing& drawing) {
    if (std::holds_alternative<Drawing::Glyphs>(drawing.content)) {
        invisibleText_.push_back(&drawing);
    } else if (const auto* layer = std::get_if<Drawing::Layer>(&drawing.content)) {
        for (const Drawing& inner : layer->drawings) {
            AddInvisibleText(inner);
        }
    }
}

// Images and pixels. -----------------------------------------------------------------------------

void PageWriter::WriteImage(const Drawing& drawing, const Drawing::Image& image) {
    SkRect source = image.source;
    if (!source.intersect(SkRect::Make(image.image->bounds()))) {
        return;
    }
    // Only whole pixels of the image can be written. If the source begins or ends within a pixel,
    // a clip cuts off the rest of that pixel.
    const SkIRect part = source.roundOut();
    if (SkRect::Make(part) != source) {
        Clip(SkPath::Rect(image.destination).makeTransform(drawing.matrix), drawing.bounds);
    }
    const SkMatrix matrix = drawing.matrix * SkMatrix::RectToRect(image.source, image.destination);
    const bool isSmooth = image.sampling != SkSamplingOptions();  // the default is not smooth
    const bool isMaskOfShader = image.image->isAlphaOnly() && drawing.paint.getShader();
    if (isMaskOfShader || !TryWriteImage(*image.image, part, matrix, isSmooth, drawing.paint)) {
        WriteAsPixels(drawing);
    }
}

bool PageWriter::TryWriteImage(const SkImage& image, const SkIRect& part, const SkMatrix& matrix,
                               bool isSmooth, const SkPaint& paint) {
    if (std::max(part.width(), part.height()) > MAX_IMAGE_SIDE || matrix.hasPerspective() ||
        !matrix.invert(nullptr) || !IsInCairoRange(matrix.mapRect(SkRect::Make(part)))) {
        return false;
    }
    const SkMatrix placed =
        matrix * SkMatrix::Translate(static_cast<float>(part.x()), static_cast<float>(part.y()));
    if (paint.getColorFilter() != nullptr || image.isAlphaOnly()) {
        SkPaint tint(paint.getColor4f());
        tint.setColorFilter(paint.refColorFilter());
        PaintSurface(CopyImage(image, part, &tint).get(), placed, isSmooth, /*alpha=*/1);
        return true;
    }
    auto& surface = images_[{image.uniqueID(), part.fLeft, part.fTop, part.fRight, part.fBottom}];
    if (surface == nullptr) {
        surface = CopyImage(image, part, /*paint=*/nullptr);
    }
    PaintSurface(surface.get(), placed, isSmooth, paint.getAlphaf());
    return true;
}

void PageWriter::WriteAsPixels(const Drawing& drawing, float pixelsPerPoint) {
    Pixels pixels(drawing.bounds, pixelsPerPoint);
    pixels.DrawWithoutClips(drawing);
    WritePixels(pixels);
    AddInvisibleText(drawing);
}

void PageWriter::WritePixels(const Pixels& pixels) {
    const SkBitmap& bitmap = pixels.GetBitmap();
    PaintSurface(
        MakeSurface(bitmap).get(),
        SkMatrix::RectToRect(SkRect::Make(bitmap.bounds()), SkRect::Make(pixels.GetArea())),
        /*isSmooth=*/true, /*alpha=*/1);
}

void PageWriter::PaintSurface(cairo_surface_t* surface, const SkMatrix& matrix, bool isSmooth,
                              float alpha) {
    if (surface == nullptr) {
        return;
    }
    Transform(context_, matrix);
    cairo_set_source_surface(context_, surface, 0, 0);
    cairo_pattern_set_filter(cairo_get_source(context_),
                             isSmooth ? CAIRO_FILTER_GOOD : CAIRO_FILTER_NEAREST);
    cairo_paint_with_alpha(context_, alpha);
}

void PageWriter::Clip(const SkPath& path, const SkIRect& area) {
    SetFillPath(context_, path, area);
    cairo_clip(context_);
}

}  // namespace KIVO::QOR::Pdf
