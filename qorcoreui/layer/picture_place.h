#pragma once

#include "qorcoreui/layer/ui_layer.h"

namespace KIVO::QOR {

/// The position, clip and alpha of a layer in a picture. A picture is a tree of layers that
/// UILayerGroup::RenderToCanvas draws without a scene graph.
class PicturePlace {
public:
    /// Makes the place of the group that is drawn. It is at the origin of the picture, without its
    /// own transform and alpha.
    explicit PicturePlace(const UILayerGroup& root);
    /// Makes the place of a layer. `parent` is the place of its parent, and must outlive this one.
    PicturePlace(const UILayer& layer, const PicturePlace& parent);

    /// Returns the matrix from the layer's own coordinates to the picture.
    const SkMatrix& GetMatrix() const { return geometry_.absMatrix; }
    /// Returns whether the layer has CLIP_NEVER and is scrolled out of view. It is not drawn then,
    /// although no scroller clips it.
    bool IsUnclippedAndOutOfView() const;
    /// Sets the matrix, clip and alpha for the drawing of the layer. The caller has to save the
    /// canvas before, and to restore it after the drawing.
    void PrepareCanvas(CanvasHolder& holder) const;

private:
    void ClipByScrollers(CanvasHolder& holder) const;

    ObjAbsGeometry geometry_;
    UILayer::ClipMode clipMode_;
    /// The part of the picture that lies in all layers with CLIP_ALWAYS, from the root down to this
    /// layer. Its use depends on the layer's own mode:
    ///
    /// - CLIP_ALWAYS: it clips the drawing.
    /// - CLIP_NEVER: it only tells whether the layer is out of view.
    /// - CLIP_BY_SCROLLERS: only the layers below use it.
    RectT<int> clip_;
    /// The product of the alphas of the layer and its ancestors in the picture.
    float alpha_ = 1;
    /// The nearest ancestor in which the layer scrolls, or null.
    const PicturePlace* scroller_ = nullptr;
};

}  // namespace KIVO::QOR
