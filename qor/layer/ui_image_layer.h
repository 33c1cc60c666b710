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

/// Shows a picture: a bitmap of the caller's, encoded bytes, or a resource of the ImageCache.
/// Encoded pictures are decoded off the UI thread, and anew when the layer shows more of them than
/// was decoded; until then it shows what there is.
class UIImageLayer : public UILayerWithTask<RenderTaskImageLayer>,
                     private OnDestroyListener<PlatformBitmap> {
public:
    UIImageLayer() = default;
    ~UIImageLayer() override;

    const SelfReference<UIImageLayer>& GetSelfReference() const { return self_; }

    // The picture. Each of the three replaces what the layer showed or waited for. ----------------

    /// The bitmap stays with the caller, and either may end first. Null shows nothing.
    void SetImage(PlatformBitmap* image);
    /// Copies the bytes, to decode them at the first update at which the layer has a size. Null is
    /// ignored.
    void SetStream(const std::stringstream* stream);
    /// Null, or a handle without data, is ignored.
    void SetResourceCache(const ImageCache::CacheHandle* handle);
    /// Null when there is none. That of an encoded picture has what is decoded of it.
    PlatformBitmap* GetImage() const { return image_; }
    /// How large the picture is, however much of it is decoded.
    SizeT<int> GetPictureSize() const;
    /// At each picture decoded of the resource that the layer shows.
    void OnPictureDecoded();

    // Its place; the values are those of RenderTaskImageLayer. ------------------------------------

    void SetClipDirection(int directions) { Change(placement_.clipDirection, directions); }
    int GetClipDirection() const { return placement_.clipDirection; }
    void SetClipGravity(int gravity) { Change(placement_.clipGravity, gravity); }
    int GetClipGravity() const { return placement_.clipGravity; }
    void SetScaleMode(int mode) { Change(placement_.scaleMode, mode); }
    int GetScaleMode() const { return placement_.scaleMode; }
    void SetLayoutRtlFlag(bool rtl) { Change(placement_.layoutRtl, rtl); }
    ImageCache::Placement GetPlacement() const;
    /// Sets all corners. A negative radius is ignored.
    void SetCornerRadius(float radius);
    /// x and y of each corner, clockwise from the upper left. Anything but 8 values is ignored.
    void SetCornerRadii(const float* radii, int count);

    bool Update(bool force, const RectT<int>* clip) override;

private:
    void FillTask(RenderTaskImageLayer& task) override;
    void OnDestroy(const PlatformBitmap* image) override;

    /// Leaves the layer without a picture, waiting for none. The task still has to be told.
    void DropImage();
    void ShowResource(std::shared_ptr<ImageResource> resource);
    /// Takes the decoded picture that suits the layer's place, or has one decoded. Whether the
    /// layer shows another picture now.
    bool ChoosePicture();

    SelfReference<UIImageLayer> self_{this};
    ImageCache::Placement placement_;  // but for the area
    Border border_;

    PlatformBitmap* image_ = nullptr;           // the caller's, or ownImage_
    std::shared_ptr<ImageResource> resource_;   // null for a bitmap of the caller's
    ImageResource::PicturePtr picture_;         // of the resource
    std::unique_ptr<PlatformBitmap> ownImage_;  // with the picture
    std::optional<int64_t> lastDecodeNs_;       // that this layer has asked for
};

}  // namespace KIVO::QOR
