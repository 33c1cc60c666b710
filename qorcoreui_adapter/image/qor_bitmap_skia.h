#pragma once

#include <mutex>

#include "qorcoreui_adapter/image/bitmap_data.h"

namespace KIVO::QOR {

class RenderEngine;

/// BitmapData whose image uses the memory of the pixel map. One thread may get the image while
/// another replaces it.
class QORBitmapSkia : public BitmapData {
public:
    explicit QORBitmapSkia(Media::PixelMap* pixelMap);
    /// Creates data without an image: this backend has no GPU textures.
    QORBitmapSkia(const RenderEngine*, unsigned /*textureId*/) {}

    void Copy(const BitmapData& other) override;
    void SetImageFromDecoder(const std::unique_ptr<ImageDecoder>& decoder) override;
    bool IsReady() const override { return GetSkImage() != nullptr; }
    std::shared_ptr<const MipmappedImage> GetImage() const override;

    /// Returns 0 if there is no image. So does GetImageHeight.
    int GetImageWidth() const;
    int GetImageHeight() const;

    /// Converts the format and the alpha type of the pixel map to those of Skia.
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
