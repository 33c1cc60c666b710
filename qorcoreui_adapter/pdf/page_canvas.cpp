#include "qorcoreui_adapter/pdf/page_canvas.h"

#include <cmath>
#include <utility>

#include "include/core/SkMaskFilter.h"
#include "include/core/SkPathEffect.h"
#include "include/core/SkRRect.h"
#include "include/core/SkRegion.h"
#include "include/core/SkTextBlob.h"
#include "include/core/SkVertices.h"
#include "qorcoreui_adapter/text/glyph_text.h"

namespace KIVO::QOR::Pdf {
namespace {

/// Returns a copy of `given` that always fills, or a default paint for null.
SkPaint ToFill(const SkPaint* given) {
    SkPaint paint = given != nullptr ? *given : SkPaint();
    paint.setStyle(SkPaint::kFill_Style);
    paint.setPathEffect(nullptr);
    return paint;
}

/// Returns the part of `limit` that `rect` touches, rounded outwards to whole points.
SkIRect Within(const SkIRect& limit, SkRect rect) {
    return rect.intersect(SkRect::Make(limit)) ? rect.roundOut() : SkIRect::MakeEmpty();
}

SkPath MakeArc(const SkRect& oval, float start, float sweep, bool useCenter) {
    SkPath path;
    if (useCenter) {
        path.moveTo(oval.centerX(), oval.centerY());
    }
    // SkPath::arcTo can only add less than a full turn.
    if (std::abs(sweep) >= 360) {
        const float half = std::copysign(180.0f, sweep);
        path.arcTo(oval, start, half, /*forceMoveTo=*/false);
        path.arcTo(oval, start + half, half, /*forceMoveTo=*/false);
    }
    path.arcTo(oval, start, std::fmod(sweep, 360.0f), /*forceMoveTo=*/false);
    if (useCenter) {
        path.close();
    }
    return path;
}

SkRect GetExtent(const Drawing::Glyphs& glyphs) {
    std::vector<SkRect> boxes(glyphs.ids.size());
    glyphs.font.getBounds(glyphs.ids.data(), static_cast<int>(boxes.size()), boxes.data(),
                          /*paint=*/nullptr);
    // Includes the positions of all glyphs: a space has no box, but it belongs to the text.
    // Without the margins, SkRect::join would ignore a rectangle without width or height.
    SkRect extent;
    extent.setBounds(glyphs.positions.data(), static_cast<int>(glyphs.positions.size()));
    extent.outset(1, 1);
    for (size_t i = 0; i < boxes.size(); ++i) {
        extent.join(boxes[i].makeOffset(glyphs.positions[i]).makeOutset(1, 1));
    }
    return extent;
}

}  // namespace

std::vector<Drawing> PageCanvas::Read(const SkPicture& picture, SkISize size) {
    PageCanvas canvas(size);
    picture.playback(&canvas);
    canvas.restoreToCount(1);  // ends the saves and layers that the picture has left open
    return std::move(canvas.GetDrawings());
}

PageCanvas::PageCanvas(SkISize size) : SkNoDrawCanvas(size.width(), size.height()) {
    states_.push_back({{}, SkIRect::MakeSize(size)});
    layers_.emplace_back().drawing.content = Drawing::Layer();  // the page itself
}

std::vector<Drawing>& PageCanvas::GetDrawings() {
    return std::get<Drawing::Layer>(layers_.back().drawing.content).drawings;
}

void PageCanvas::Add(Drawing::Content content, const SkPaint& paint, std::optional<SkRect> extent) {
    const SkMatrix matrix = getTotalMatrix();
    if (paint.nothingToDraw() || !matrix.invert(nullptr) || (extent && !extent->isFinite())) {
        return;
    }
    SkIRect bounds = states_.back().bounds;
    if (extent && paint.canComputeFastBounds()) {
        SkRect storage;
        const SkRect covered = matrix.mapRect(paint.computeFastBounds(*extent, &storage));
        bounds = Within(bounds, covered.makeOutset(1, 1));  // for hairlines and soft edges
    }
    if (!bounds.isEmpty()) {
        GetDrawings().push_back({std::move(content), paint, matrix, states_.back().clips, bounds});
    }
}

// Saves and clips. -------------------------------------------------------------------------------

void PageCanvas::willSave() {
    states_.push_back({states_.back().clips, states_.back().bounds});
}

SkCanvas::SaveLayerStrategy PageCanvas::getSaveLayerStrategy(const SaveLayerRec& layer) {
    // Skia ignores the mask filter and the shader of a layer.
    SkPaint paint = ToFill(layer.fPaint);
    paint.setMaskFilter(nullptr);
    paint.setShader(nullptr);

    willSave();  // for a layer, Skia calls only getSaveLayerStrategy
    Drawing::Layer content;
    if (layer.fBounds != nullptr) {
        content.bounds = *layer.fBounds;
        // A filter may draw outside the bounds of the layer.
        if (paint.getColorFilter() == nullptr && paint.getImageFilter() == nullptr) {
            const SkIRect area =
                Within(states_.back().bounds, getTotalMatrix().mapRect(*layer.fBounds));
            Clip(SkPath::Rect(SkRect::Make(area)), SkClipOp::kIntersect);
        }
    }
    State& state = states_.back();
    state.beginsLayer = true;
    // The present clips are applied to the layer as a whole, and not to the drawings in it.
    layers_.emplace_back().drawing = {std::move(content), paint, getTotalMatrix(),
                                      std::exchange(state.clips, {}), state.bounds};
    return kNoLayer_SaveLayerStrategy;
}

void PageCanvas::willRestore() {
    if (states_.back().beginsLayer) {
        Drawing layer = std::move(layers_.back().drawing);
        layers_.pop_back();
        if (!layer.bounds.isEmpty() && !layer.paint.nothingToDraw()) {
            GetDrawings().push_back(std::move(layer));
        }
    }
    states_.pop_back();
}

void PageCanvas::Clip(SkPath path, SkClipOp op) {
    if (!path.isFinite()) {
        path.reset();  // counts as an empty path
    }
    if (op == SkClipOp::kDifference) {
        path.toggleInverseFillType();
    }
    State& state = states_.back();
    if (!path.isInverseFillType()) {
        state.bounds = Within(state.bounds, path.getBounds());
    }
    state.clips.push_back(std::move(path));
}

void PageCanvas::onClipRect(const SkRect& rect, SkClipOp op, ClipEdgeStyle edge) {
    onClipPath(SkPath::Rect(rect), op, edge);
}

void PageCanvas::onClipRRect(const SkRRect& rect, SkClipOp op, ClipEdgeStyle edge) {
    onClipPath(SkPath::RRect(rect), op, edge);
}

void PageCanvas::onClipPath(const SkPath& path, SkClipOp op, ClipEdgeStyle) {
    Clip(path.makeTransform(getTotalMatrix()), op);
}

void PageCanvas::onClipRegion(const SkRegion& region, SkClipOp op) {
    SkPath path;
    region.getBoundaryPath(&path);
    Clip(path, op);
}

// Shapes. ----------------------------------------------------------------------------------------

void PageCanvas::onDrawPaint(const SkPaint& paint) {
    SkPaint fill = ToFill(&paint);
    fill.setMaskFilter(nullptr);  // Skia ignores it here
    SkPath everything;
    everything.toggleInverseFillType();
    onDrawPath(everything, fill);
}

void PageCanvas::onDrawPoints(PointMode mode, size_t count, const SkPoint points[],
                              const SkPaint& paint) {
    SkPaint pen = paint;
    pen.setStyle(SkPaint::kStroke_Style);
    if (mode != kPoints_PointMode) {
        for (size_t i = 0; i + 1 < count; i += mode == kLines_PointMode ? 2 : 1) {
            onDrawPath(SkPath::Line(points[i], points[i + 1]), pen);
        }
        return;
    }
    // A point is drawn as a line of length 0, of which only the caps are visible.
    pen.setPathEffect(nullptr);
    if (pen.getStrokeCap() == SkPaint::kButt_Cap) {
        pen.setStrokeCap(SkPaint::kSquare_Cap);
    }
    for (size_t i = 0; i < count; ++i) {
        onDrawPath(SkPath::Line(points[i], points[i]), pen);
    }
}

void PageCanvas::onDrawRect(const SkRect& rect, const SkPaint& paint) {
    onDrawPath(SkPath::Rect(rect), paint);
}

void PageCanvas::onDrawRRect(const SkRRect& rect, const SkPaint& paint) {
    onDrawPath(SkPath::RRect(rect), paint);
}

void PageCanvas::onDrawOval(const SkRect& oval, const SkPaint& paint) {
    onDrawPath(SkPath::Oval(oval), paint);
}

void PageCanvas::onDrawArc(const SkRect& oval, SkScalar start, SkScalar sweep, bool useCenter,
                           const SkPaint& paint) {
    onDrawPath(MakeArc(oval, start, sweep, useCenter), paint);
}

void PageCanvas::onDrawRegion(const SkRegion& region, const SkPaint& paint) {
    SkPath path;
    region.getBoundaryPath(&path);
    onDrawPath(path, paint);
}

void PageCanvas::onDrawPath(const SkPath& path, const SkPaint& paint) {
    if (path.isFinite()) {
        Add(path, paint, path.isInverseFillType() ? std::nullopt : std::optional(path.getBounds()));
    }
}

// Text. ------------------------------------------------------------------------------------------

void PageCanvas::onDrawTextBlob(const SkTextBlob* blob, SkScalar x, SkScalar y,
                                const SkPaint& paint) {
    const size_t firstRun = GetDrawings().size();
    SkTextBlob::Iter runs(*blob);
    SkTextBlob::Iter::ExperimentalRun run;
    while (runs.experimentalNext(&run)) {
        Drawing::Glyphs glyphs{
            run.font, {run.glyphs, run.glyphs + run.count}, /*positions=*/{}, /*letters=*/{}};
        glyphs.font.setHinting(SkFontHinting::kNone);  // hinting is only for pixels
        glyphs.font.setSubpixel(true);
        for (int i = 0; i < run.count; ++i) {
            glyphs.positions.push_back(run.positions[i] + SkVector{x, y});
        }
        const SkRect extent = GetExtent(glyphs);
        Add(std::move(glyphs), paint, extent);
    }
    const bool isVisible = GetDrawings().size() > firstRun;
    if (isVisible) {
        layers_.back().firstDrawingOfBlob[blob->uniqueID()] = firstRun;
    } else {
        // The same blob may have been drawn before, as the shadow of this text. The shadow must not
        // get the letters.
        layers_.back().firstDrawingOfBlob.erase(blob->uniqueID());
    }
}

void PageCanvas::onDrawAnnotation(const SkRect&, const char key[], SkData* value) {
    std::optional<GlyphText::Note> note = GlyphText::Read(key, value);
    if (!note) {
        return;
    }
    if (const auto blob = layers_.back().firstDrawingOfBlob.extract(note->blobId)) {
        std::get<Drawing::Glyphs>(GetDrawings()[blob.mapped()].content).letters =
            std::move(note->letters);
    }
}

// Images and vertices. ---------------------------------------------------------------------------

void PageCanvas::onDrawImage2(const SkImage* image, SkScalar x, SkScalar y,
                              const SkSamplingOptions& sampling, const SkPaint* paint) {
    const SkRect all = SkRect::Make(image->bounds());
    onDrawImageRect2(image, all, all.makeOffset(x, y), sampling, paint, kFast_SrcRectConstraint);
}

void PageCanvas::onDrawImageRect2(const SkImage* image, const SkRect& source,
                                  const SkRect& destination, const SkSamplingOptions& sampling,
                                  const SkPaint* paint, SrcRectConstraint) {
    Add(Drawing::Image{sk_ref_sp(image), source, destination, sampling}, ToFill(paint),
        destination);
}

void PageCanvas::onDrawVerticesObject(const SkVertices* vertices, SkBlendMode mode,
                                      const SkPaint& paint) {
    const Drawing::Call draw = [shared = sk_ref_sp(vertices), mode](SkCanvas& canvas,
                                                                    const SkPaint& fill) {
        canvas.drawVertices(shared, mode, fill);
    };
    Add(draw, ToFill(&paint), vertices->bounds());
}

}  // namespace KIVO::QOR::Pdf
