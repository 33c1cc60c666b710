#pragma once

#include <memory>

#include "base/ref_base.h"
#include "include/core/SkImage.h"
#include "platform/image/pixel_map.h"
#include "qorcoreui_adapter/image/mipmapped_image.h"

namespace KIVO::QOR {

class ImageDecoder;

/// Decoded pixels that several bitmaps can share. It keeps a strong reference to its pixel map.
class BitmapData {
public:
    /// A null pixel map gives data without an image, to be filled later.
    static std::shared_ptr<BitmapData> Create(Media::PixelMap* pixelMap);

    virtual ~BitmapData() = default;

    void ResetPixelMap(Media::PixelMap* pixelMap);
    /// Null when there is none, also for an image that came from a decoder.
    Media::PixelMap* GetPixelMap() const { return pixelMap_.Get(); }

    /// Shares the other's pixels.
    virtual void Copy(const BitmapData& other) { pixelMap_ = other.pixelMap_; }
    virtual void UploadTexture() {}
    /// Takes over the decoder's image and lets the pixel map go.
    virtual void SetImageFromDecoder(const std::unique_ptr<ImageDecoder>& decoder) = 0;
    /// Whether there is an image to draw.
    virtual bool IsReady() const = 0;
    /// Null when there is none, and for GetSkImage too.
    virtual std::shared_ptr<const MipmappedImage> GetImage() const = 0;
    sk_sp<SkImage> GetSkImage() const;

protected:
    virtual void OnResetPixelMap() = 0;

    StrongPtr<Media::PixelMap> pixelMap_;
};

}  // namespace KIVO::QOR
