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

/// An image, as elements, layers and the host use it. It has a BitmapData with the pixels, and a
/// size that it reports while there are no pixels.
///
/// A copy of a bitmap shares the pixels, and keeps them if the original gets others later. Bitmaps
/// that share a BitmapData, after SetBitmapData, always show the same image. The pixels themselves
/// are never copied.
class PlatformBitmap {
public:
    PlatformBitmap() = default;
    explicit PlatformBitmap(Media::PixelMap* pixelMap);
    /// Creates a bitmap whose data has no image yet. The arguments are ignored: this backend has no
    /// GPU textures.
    PlatformBitmap(const RenderEngine* engine, unsigned textureId);
    /// Copies neither the callback nor the destroy listeners.
    PlatformBitmap(const PlatformBitmap& other);
    /// Like the constructor. Unlike Copy, never changes the image of another bitmap.
    PlatformBitmap& operator=(const PlatformBitmap& other);
    ~PlatformBitmap() = default;

    /// Shows the pixel map, in a new BitmapData: bitmaps that shared the old one keep their image.
    /// Does nothing if `pixelMap` is null.
    void CreateBitmapData(Media::PixelMap* pixelMap);
    /// Shows the pixel map instead of the present image, also in all bitmaps that share the
    /// BitmapData. If `pixelMap` is null, they show nothing. Calls the callback.
    void SetPixelMap(Media::PixelMap* pixelMap);
    /// Shows the image that the decoder has decoded, also in all bitmaps that share the BitmapData.
    /// GetPixelMap returns null then. Does nothing if `decoder` is null.
    void SetImageFromDecoder(const std::unique_ptr<ImageDecoder>& decoder);

    SizeT<int> GetSize() const;
    int GetWidth() const { return GetSize().width; }
    int GetHeight() const { return GetSize().height; }
    /// Returns null if the image came from a decoder, or if there is none.
    Media::PixelMap* GetPixelMap() const;
    /// Returns what the canvas draws, or null if there is no image.
    std::shared_ptr<const MipmappedImage> GetImage() const;
    sk_sp<SkImage> GetSkImage() const;

    const std::shared_ptr<BitmapData>& GetBitmapData() const { return data_; }
    void SetBitmapData(const std::shared_ptr<BitmapData>& data) { data_ = data; }
    /// Shows the image of `other`, also in all bitmaps that share the BitmapData of this one. If
    /// `other` has no BitmapData, takes only its fake size.
    void Copy(const PlatformBitmap& other);

    /// Sets the size that GetSize returns while there is no image.
    void SetFakeSize(int width, int height);
    /// Despite its name, does nothing: this backend has no GPU textures.
    void UploadTexture();
    void ClearBitmapData() { data_.reset(); }
    /// Sets a function that is called after every SetPixelMap.
    void SetCallBack(const std::function<void()>& callback) { callback_ = callback; }
    /// For layers that show the bitmap without owning it.
    DestroyNotificator<PlatformBitmap>& GetDestroyNotificator() { return notificator_; }

private:
    std::shared_ptr<BitmapData> data_;
    int fakeWidth_ = 0;
    int fakeHeight_ = 0;
    std::function<void()> callback_;
    DestroyNotificator<PlatformBitmap> notificator_{this};
};

}  // namespace KIVO::QOR
