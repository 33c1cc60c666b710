#pragma once

#include <mutex>

#include "qorcoreui_adapter/image/bitmap_data.h"

namespace KIVO::QOR {

class RenderEngine;

/// An image over the pixel map's own memory. It may be read while another thread replaces it.
class QORBitmapSkia : public BitmapData {
public:
    explicit QORBitmapSkia(Media::PixelMap* pixelMap);
    /// Without an image: this backend has no textures of a graphics processor.
    QORBitmapSkia(const RenderEngine*, unsigned /*textureId*/) {}

    void Copy(const BitmapData& other) override;
    void SetImageFromDecoder(const std::unique_ptr<ImageDecoder>& decoder) override;
    bool IsReady() const override { return GetSkImage() != nullptr; }
    std::shared_ptr<const MipmappedImage> GetImage() const override;

    /// 0 without an image.
    int GetImageWidth() const;
    int GetImageHeight() const;

    /// How Skia calls the pixel map's format and alpha type.
    static void MakeSkBitmapInfo(const Media::PixelMap& pixelMap, SkColorType& colorType,
                                 SkAlphaType& alphaType);

protected:
    void OnResetPixelMap() override;

private:
    static std::shared_ptr<const MipmappedImage> MakeImage(Media::PixelMap* pixelMap);
    void SetImage(std::shared_ptr<const MipmappedImage> image);

    mutable std::mutex mutex_;
    std::shared_ptr<const MipmappedImage> image_;
};

}  // namespace KIVO::QOR
