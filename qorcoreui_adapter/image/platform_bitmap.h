#pragma once

#include <functional>
#include <memory>

#include "base/destroy_notificator.h"
#include "include/core/SkImage.h"
#include "platform/image/pixel_map.h"
#include "qorcoreui_adapter/geometry/rect.h"

namespace KIVO::QOR {

class BitmapData;
class ImageDecoder;
class MipmappedImage;
class RenderEngine;

/// The image handle of elements, layers and the host: a share of decoded pixels and the size to
/// report until there are any. The pixels themselves are never copied.
class PlatformBitmap {
public:
    PlatformBitmap() = default;
    explicit PlatformBitmap(Media::PixelMap* pixelMap);
    /// For a texture of a graphics processor. This backend has none: the bitmap has data without
    /// an image.
    PlatformBitmap(const RenderEngine* engine, unsigned textureId);
    /// Copies share the pixels; the change callback stays with its owner.
    PlatformBitmap(const PlatformBitmap& other);
    PlatformBitmap& operator=(const PlatformBitmap& other);
    ~PlatformBitmap() = default;

    /// Null changes nothing.
    void CreateBitmapData(Media::PixelMap* pixelMap);
    /// Replaces the pixels, null removing them, and runs the change callback.
    void SetPixelMap(Media::PixelMap* pixelMap);
    /// Takes over what the decoder has decoded. There is no pixel map then.
    void SetImageFromDecoder(const std::unique_ptr<ImageDecoder>& decoder);

    SizeT<int> GetSize() const;
    int GetWidth() const { return GetSize().width; }
    int GetHeight() const { return GetSize().height; }
    /// Null when there is none.
    Media::PixelMap* GetPixelMap() const;
    /// What the canvas draws; null while there is no image.
    std::shared_ptr<const MipmappedImage> GetImage() const;
    sk_sp<SkImage> GetSkImage() const;

    const std::shared_ptr<BitmapData>& GetBitmapData() const { return data_; }
    void SetBitmapData(const std::shared_ptr<BitmapData>& data) { data_ = data; }
    /// Takes the other's size and, when it has pixels, a share of them.
    void Copy(const PlatformBitmap& other);

    /// The size to report while there is no image.
    void SetFakeSize(int width, int height);
    /// Despite its name, does nothing: this backend has no textures of a graphics processor.
    void UploadTexture();
    void ClearBitmapData() { data_.reset(); }
    /// Runs after every SetPixelMap.
    void SetCallBack(const std::function<void()>& callback) { changed_ = callback; }
    /// For those who show the bitmap without owning it. The listeners are not copied either.
    DestroyNotificator<PlatformBitmap>& GetDestroyNotificator() { return notificator_; }

private:
    std::shared_ptr<BitmapData> data_;
    int width_ = 0;
    int height_ = 0;
    std::function<void()> changed_;
    DestroyNotificator<PlatformBitmap> notificator_{this};
};

}  // namespace KIVO::QOR
