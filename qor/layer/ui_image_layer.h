#pragma once

#include <cstdint>
#include <iosfwd>
#include <memory>
#include <optional>

#include "base/destroy_notificator.h"
#include "base/shared_data_pointer.h"
#include "qor/layer/image_cache.h"
#include "qor/layer/ui_layer_with_task.h"
#include "qorcoreui/task/render_task_image_layer.h"
#include "qorcoreui/task/scale_mode_calculater.h"
#include "qorcoreui_adapter/image/platform_bitmap.h"

namespace KIVO::QOR {

/// Shows a picture: a bitmap of the caller, encoded bytes, or a resource of the ImageCache.
///
/// Encoded pictures are decoded on another thread, for the size and the part that the layer shows.
/// At each Update, ChoosePicture looks for a decoded picture that suits. If there is none, it
/// starts a decode, and the layer shows the last decoded picture until OnPictureDecoded.
class UIImageLayer : public UILayerWithTask<RenderTaskImageLayer>,
                     private OnDestroyListener<PlatformBitmap> {
public:
    UIImageLayer() = default;
    ~UIImageLayer() override;

    const SelfReference<UIImageLayer>& GetSelfReference() const { return self_; }

    // The picture. --------------------------------------------------------------------------------

    // Each of the three setters replaces the previous picture, even if that is still being decoded.

    /// Shows a bitmap, or nothing for null. The caller keeps owning the bitmap, and may destroy it
    /// before the layer.
    void SetImage(PlatformBitmap* image);
    /// Shows an encoded picture, whose bytes are copied. They are decoded at the first update at
    /// which the layer has a size. Null is ignored.
    void SetStream(const std::stringstream* stream);
    /// Shows a resource of the ImageCache. Null, or a handle without data, is ignored.
    void SetResourceCache(const ImageCache::CacheHandle* handle);
    /// Returns the bitmap that is shown, or null. For an encoded picture, it belongs to the layer
    /// and has the decoded part.
    PlatformBitmap* GetImage() const { return image_; }
    /// Returns the size of the whole picture, even if only a part of it is decoded.
    SizeT<int> GetPictureSize() const;
    /// Called when a picture was decoded from the resource that the layer shows.
    void OnPictureDecoded();

    // The place of the picture. -------------------------------------------------------------------

    // Despite their names, the clip gravity and the clip direction do not clip. They place a
    // picture that has no scale mode. The gravity, flags of ImageGravity, is the side of the layer
    // at which the picture lies. The direction, flags of RenderTaskImageLayer::GravityAxis, has the
    // axes on which the gravity counts. On the other axes, the picture is centred.

    void SetClipDirection(int directions) { Change(placementRules_.clipDirection, directions); }
    int GetClipDirection() const { return placementRules_.clipDirection; }
    void SetClipGravity(int gravity) { Change(placementRules_.clipGravity, gravity); }
    int GetClipGravity() const { return placementRules_.clipGravity; }
    void SetScaleMode(int mode) { Change(placementRules_.scaleMode, mode); }
    int GetScaleMode() const { return placementRules_.scaleMode; }
    void SetLayoutRtlFlag(bool rtl) { Change(placementRules_.layoutRtl, rtl); }
    ImageCache::PlacementRules GetPlacementRules() const;
    /// Sets all corners. A negative radius is ignored.
    void SetCornerRadius(float radius);
    /// Sets the horizontal and the vertical radius of each corner, clockwise from the upper left.
    /// Ignored unless `count` is 8.
    void SetCornerRadii(const float* radii, int count);

    bool Update(bool force, const RectT<int>* clip) override;

private:
    void FillTask(RenderTaskImageLayer& task) override;
    void OnDestroy(const PlatformBitmap* image) override;

    /// Removes the picture, and stops waiting for a decode. Does not update the render task.
    void DropImage();
    void ShowResource(std::shared_ptr<ImageResource> resource);
    /// Sets picture_ to a decoded picture that suits the layer's place, or starts a decode if there
    /// is none. Returns whether picture_ has changed.
    bool ChoosePicture();

    SelfReference<UIImageLayer> self_{this};
    ImageCache::PlacementRules placementRules_;  // without the area, which is the size of the layer
    Border border_;

    PlatformBitmap* image_ = nullptr;           // the caller's bitmap, or ownImage_
    std::shared_ptr<ImageResource> resource_;   // null for a bitmap of the caller
    ImageResource::PicturePtr picture_;         // the decoded picture of resource_ that is shown
    std::unique_ptr<PlatformBitmap> ownImage_;  // has the pixels of picture_
    std::optional<int64_t> lastDecodeNs_;       // when this layer last started a decode
};

}  // namespace KIVO::QOR
