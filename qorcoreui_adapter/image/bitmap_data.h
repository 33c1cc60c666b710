#pragma once

#include <memory>

#include "base/ref_base.h"
#include "include/core/SkImage.h"
#include "platform/image/pixel_map.h"
#include "qorcoreui_adapter/image/mipmapped_image.h"

namespace KIVO::QOR {

class ImageDecoder;

/// The image of a PlatformBitmap. The pixels come from a pixel map, to which this object holds a
/// strong reference, or from a decoder. Several bitmaps can share the object.
class BitmapData {
public:
    /// If `pixelMap` is null, the new object has no image yet.
    static std::shared_ptr<BitmapData> Create(Media::PixelMap* pixelMap);

    virtual ~BitmapData() = default;

    /// Shows the pixel map instead of the present image, or nothing if `pixelMap` is null.
    void ResetPixelMap(Media::PixelMap* pixelMap);
    /// Returns null if the image came from a decoder, or if there is none.
    Media::PixelMap* GetPixelMap() const { return pixelMap_.Get(); }

    /// Replaces the image by that of `other`, without copying the pixels.
    virtual void Copy(const BitmapData& other) { pixelMap_ = other.pixelMap_; }
    /// Does nothing: this backend has no GPU textures.
    virtual void UploadTexture() {}
    /// Replaces the image by the one that the decoder has decoded, and releases the pixel map. Does
    /// nothing if `decoder` is null.
    virtual void SetImageFromDecoder(const std::unique_ptr<ImageDecoder>& decoder) = 0;
    /// Returns whether there is an image to draw.
    virtual bool IsReady() const = 0;
    /// Returns null if there is no image. So does GetSkImage.
    virtual std::shared_ptr<const MipmappedImage> GetImage() const = 0;
    sk_sp<SkImage> GetSkImage() const;

protected:
    /// Called when ResetPixelMap has replaced `pixelMap_`.
    virtual void OnResetPixelMap() = 0;

    StrongPtr<Media::PixelMap> pixelMap_;
};

}  // namespace KIVO::QOR
