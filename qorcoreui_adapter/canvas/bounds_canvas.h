#pragma once

#include "include/core/SkPaint.h"
#include "include/utils/SkNoDrawCanvas.h"

namespace KIVO::QOR {

/// Draws nothing, but collects the bounds of the pixels that a drawing would touch. Text and blurs
/// may get larger bounds than they need. Leaves out the shadows of components: these have layers of
/// their own, which know how far they reach.
class BoundsCanvas : public SkNoDrawCanvas {
public:
    BoundsCanvas();

    const SkIRect& GetDrawnBounds() const { return drawnBounds_; }

protected:
    SaveLayerStrategy getSaveLayerStrategy(const SaveLayerRec& layer) override;
    void onDrawPaint(const SkPaint& paint) override;
    void onDrawPoints(PointMode mode, size_t count, const SkPoint points[],
                      const SkPaint& paint) override;
    void onDrawRect(const SkRect& rect, const SkPaint& paint) override;
    void onDrawRegion(const SkRegion& region, const SkPaint& paint) override;
    void onDrawOval(const SkRect& oval, const SkPaint& paint) override;
    void onDrawArc(const SkRect& oval, float start, float sweep, bool useCenter,
                   const SkPaint& paint) override;
    void onDrawRRect(const SkRRect& rect, const SkPaint& paint) override;
    void onDrawDRRect(const SkRRect& outer, const SkRRect& inner, const SkPaint& paint) override;
    void onDrawPath(const SkPath& path, const SkPaint& paint) override;
    void onDrawTextBlob(const SkTextBlob* blob, float x, float y, const SkPaint& paint) override;
    void onDrawImage2(const SkImage* image, float x, float y, const SkSamplingOptions& sampling,
                      const SkPaint* paint) override;
    void onDrawImageRect2(const SkImage* image, const SkRect& source, const SkRect& destination,
                          const SkSamplingOptions& sampling, const SkPaint* paint,
                          SrcRectConstraint constraint) override;
    void onDrawImageLattice2(const SkImage* image, const Lattice& lattice,
                             const SkRect& destination, SkFilterMode filter,
                             const SkPaint* paint) override;
    void onDrawVerticesObject(const SkVertices* vertices, SkBlendMode mode,
                              const SkPaint& paint) override;
    void onDrawPicture(const SkPicture* picture, const SkMatrix* matrix,
                       const SkPaint* paint) override;

private:
    /// Adds the area that a drawing within `bounds` touches with this paint, which may have a
    /// stroke or a path effect.
    void Add(const SkRect& bounds, const SkPaint& paint);
    /// Like Add(), but ignores the paint's stroke and path effect. Call it for an image, which has
    /// none, or if `bounds` already include them. Adds `sparePixels` on each side.
    void AddFilled(const SkRect& bounds, const SkPaint* paint, float sparePixels = 0);
    /// Adds all that the clip lets through. Call it for a drawing whose bounds are unknown or
    /// endless.
    void AddClip() { drawnBounds_.join(getDeviceClipBounds()); }

    SkIRect drawnBounds_ = SkIRect::MakeEmpty();
};

}  // namespace KIVO::QOR
