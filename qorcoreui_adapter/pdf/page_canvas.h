#pragma once

#include <cstdint>
#include <optional>
#include <unordered_map>
#include <vector>

#include "include/core/SkPicture.h"
#include "include/utils/SkNoDrawCanvas.h"
#include "qorcoreui_adapter/pdf/drawing.h"

namespace KIVO::QOR::Pdf {

/// Takes a picture apart into drawings. They are not written as they come, because a later one may
/// erase them or need their pixels. Knows the calls that a host's canvas leads to: lattices and
/// the shadows of elevation are not among them.
class PageCanvas : private SkNoDrawCanvas {
public:
    /// What can be seen of the picture within `size`, from the bottom up.
    static std::vector<Drawing> Read(const SkPicture& picture, SkISize size);

private:
    /// What a save keeps.
    struct State {
        std::vector<SkPath> clips;
        SkIRect bounds;
        bool beginsLayer = false;
    };
    struct OpenLayer {
        Drawing drawing;
        /// For the id of a blob, where its first run went when it was last drawn.
        std::unordered_map<uint32_t, size_t> blobs;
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

    /// `path` is on the page.
    void Clip(SkPath path, SkClipOp op);
    /// `extent` is that of the content without its paint; none when it has no end.
    void Add(Drawing::Content content, const SkPaint& paint, std::optional<SkRect> extent);
    /// The drawings of the innermost layer.
    std::vector<Drawing>& GetDrawings();

    std::vector<State> states_;
    std::vector<OpenLayer> layers_;  // the first is the page
};

}  // namespace KIVO::QOR::Pdf
