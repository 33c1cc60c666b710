#pragma once

#include <cstdint>
#include <optional>
#include <unordered_map>
#include <vector>

#include "include/core/SkPicture.h"
#include "include/utils/SkNoDrawCanvas.h"
#include "qorcoreui_adapter/pdf/drawing.h"

namespace KIVO::QOR::Pdf {

/// Converts a picture to a list of drawings. PageWriter needs the whole list, because a later
/// drawing may erase earlier ones or need their pixels. Only the Skia calls that a host's canvas
/// can make are supported: image lattices and Skia's elevation shadows are left out.
class PageCanvas : private SkNoDrawCanvas {
public:
    /// Plays the picture on a PageCanvas. Returns the drawings that are visible within `size`, the
    /// lowest one first.
    static std::vector<Drawing> Read(const SkPicture& picture, SkISize size);

private:
    /// What a save of the canvas stores and a restore brings back.
    struct State {
        std::vector<SkPath> clips;  // in the innermost layer
        SkIRect bounds;             // of what is visible, in page coordinates
        bool beginsLayer = false;
    };
    /// A layer to which drawings are still added.
    struct OpenLayer {
        Drawing drawing;
        /// Indices of drawings by the ids of text blobs. The letters of a blob come only after its
        /// glyphs, in an annotation, and are stored in this drawing.
        std::unordered_map<uint32_t, size_t> firstDrawingOfBlob;
    };

    explicit PageCanvas(SkISize size);

    void willSave() override;
    SaveLayerStrategy getSaveLayerStrategy(const SaveLayerRec& layer) override;
    void willRestore() override;

    void onClipRect(const SkRect& rect, SkClipOp op, ClipEdgeStyle) override;
    void onClipRRect(const SkRRect& rect, SkClipOp op, ClipEdgeStyle) override;
    void onClipPath(const SkPath& path, SkClipOp op, ClipEdgeStyle) override;
    void onClipRegion(const SkRegion& region, SkClipOp op) override;

    void onDrawPaint(const SkPaint& paint) override;
    void onDrawPoints(PointMode mode, size_t count, const SkPoint points[],
                      const SkPaint& paint) override;
    void onDrawRect(const SkRect& rect, const SkPaint& paint) override;
    void onDrawRRect(const SkRRect& rect, const SkPaint& paint) override;
    void onDrawOval(const SkRect& oval, const SkPaint& paint) override;
    void onDrawArc(const SkRect& oval, SkScalar start, SkScalar sweep, bool useCenter,
                   const SkPaint& paint) override;
    void onDrawRegion(const SkRegion& region, const SkPaint& paint) override;
    void onDrawPath(const SkPath& path, const SkPaint& paint) override;
    void onDrawTextBlob(const SkTextBlob* blob, SkScalar x, SkScalar y,
                        const SkPaint& paint) override;
    void onDrawAnnotation(const SkRect&, const char key[], SkData* value) override;
    void onDrawImage2(const SkImage* image, SkScalar x, SkScalar y,
                      const SkSamplingOptions& sampling, const SkPaint* paint) override;
    void onDrawImageRect2(const SkImage* image, const SkRect& source, const SkRect& destination,
                          const SkSamplingOptions& sampling, const SkPaint* paint,
                          SrcRectConstraint) override;
    void onDrawVerticesObject(const SkVertices* vertices, SkBlendMode mode,
                              const SkPaint& paint) override;

    /// `path` is in page coordinates.
    void Clip(SkPath path, SkClipOp op);
    /// Adds a drawing to the innermost layer if it can be visible. `extent` is the area of the
    /// content without what the paint adds, such as a stroke, or nullopt if that area is infinite.
    void Add(Drawing::Content content, const SkPaint& paint, std::optional<SkRect> extent);
    /// Returns the drawings of the innermost layer.
    std::vector<Drawing>& GetDrawings();

    std::vector<State> states_;
    std::vector<OpenLayer> layers_;  // the first one is the page itself
};

}  // namespace KIVO::QOR::Pdf
