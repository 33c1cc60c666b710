#pragma once

#include <iosfwd>
#include <memory>
#include <mutex>
#include <optional>

#include "base/destroy_notificator.h"
#include "base/shared_data_pointer.h"
#include "qor/layer/image_cache.h"
#include "qor/layer/ui_layer_with_task.h"
#include "qorcoreui/task/render_task_image_layer.h"
#include "qorcoreui/task/scale_mode_calculater.h"
#include "qorcoreui_adapter/image/platform_bitmap.h"
#include "qorcoreui_adapter/thread/qor_ui_director.h"

namespace KIVO::QOR {

/// Shows a picture: a bitmap of the caller's, encoded bytes, or a resource of the ImageCache.
/// Pictures are decoded off the UI thread, for the size and crop that the layer has then.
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
    /// Null when there is none. Until it is decoded, a picture has the size of its encoded form.
    PlatformBitmap* GetImage() const { return image_; }

    // Its place; the values are those of RenderTaskImageLayer. ------------------------------------

    void SetClipDirection(int directions) { Change(clipDirection_, directions); }
    int GetClipDirection() const { return clipDirection_; }
    void SetClipGravity(int gravity) { Change(clipGravity_, gravity); }
    int GetClipGravity() const { return clipGravity_; }
    void SetScaleMode(int mode) { Change(scaleMode_, mode); }
    int GetScaleMode() const { return scaleMode_; }
    void SetLayoutRtlFlag(bool rtl) { Change(layoutRtl_, rtl); }
    /// Of all corners. A negative one is ignored.
    void SetCornerRadius(float radius);
    /// x and y of each corner, clockwise from the upper left. Anything but 8 values is ignored.
    void SetCornerRadii(const float* radii, int count);

    bool Update(bool force, const RectT<int>* clip) override;

private:
    void FillTask(RenderTaskImageLayer& task) override;
    void OnDestroy(const PlatformBitmap* image) override;

    /// Leaves the layer without a picture, waiting for none. The task still has to be told.
    void DropImage();
    /// Makes a bitmap of the layer's own the image, as yet without pixels.
    void MakeOwnImage(const SizeT<int>& rawSize);

    void StartImageDecode();
    void CancelImageDecode();
    /// On the decoding thread.
    void DecodeFinish(std::unique_ptr<ImageDecoder>& decoder);
    void SetDecodeResult(const std::unique_ptr<ImageDecoder>& decoder);
    /// Forgets the message that brings the result, and answers it.
    std::shared_ptr<ThreadLooperMessage> ResetMessageHandler();

    SelfReference<UIImageLayer> self_{this};
    int clipDirection_ =
        RenderTaskImageLayer::CLIP_HORIZONTAL | RenderTaskImageLayer::CLIP_VERTICAL;
    int clipGravity_ = RenderTaskImageLayer::GRAVITY_CENTER;
    int scaleMode_ = ScaleModeCalculater::NONE;
    bool layoutRtl_ = false;
    Border border_;

    PlatformBitmap* image_ = nullptr;  // the caller's, or ownImage_
    std::unique_ptr<PlatformBitmap> ownImage_;
    std::optional<int> resId_;
    std::unique_ptr<ImageDecoder> pendingDecoder_;  // of a stream, until its decode starts
    bool decodeWanted_ = false;                     // as soon as the layer has a size
    bool decoding_ = false;                         // a stream

    QORUIDirector* const director_ = QORUIDirector::InstanceForThread();
    std::mutex mutex_;  // for the message, which the decoding thread posts
    std::shared_ptr<ThreadLooperMessage> postedMessage_;
};

}  // namespace KIVO::QOR
