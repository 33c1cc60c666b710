/*
 * Turns a pixel map or the result of a decoder into an image that Skia can draw, without copying
 * the pixels. MakeImage wraps a pixel map, and SetImage puts the new image in place under the
 * mutex. GetImage hands out a shared pointer, so whoever is drawing can finish with the old image
 * after it has been replaced.
 */
#include "qorcoreui_adapter/image/qor_bitmap_skia.h"

#include "include/core/SkData.h"
#include "qorcoreui_adapter/image/image_decoder.h"

namespace KIVO::QOR {

namespace {

// A format without a counterpart becomes the unknown type. Skia makes no image of that, so
// MakeImage returns null.
SkColorType ToSkColorType(Media::PixelFormat format) {
    switch (format) {
        case Media::PixelFormat::RGB_565:
            return kRGB_565_SkColorType;
        case Media::PixelFormat::RGBA_8888:
            return kRGBA_8888_SkColorType;
        case Media::PixelFormat::BGRA_8888:
            return kBGRA_8888_SkColorType;
        case Media::PixelFormat::ALPHA_8:
            return kAlpha_8_SkColorType;
        default:
            return kUnknown_SkColorType;
    }
}

SkAlphaType ToSkAlphaType(Media::AlphaType alphaType) {
    switch (alphaType) {
        case Media::AlphaType::OPAQUE:
            return kOpaque_SkAlphaType;
        case Media::AlphaType::PREMULTIPLIED:
            return kPremul_SkAlphaType;
        case Media::AlphaType::UNPREMULTIPLIED:
            return kUnpremul_SkAlphaType;
        default:
            return kUnknown_SkAlphaType;
    }
}

}  // namespace

// BitmapData. -------------------------------------------------------------------------------------

std::shared_ptr<BitmapData> BitmapData::Create(Media::PixelMap* pixelMap) {
    return std::make_shared<QORBitmapSkia>(pixelMap);
}

sk_sp<SkImage> BitmapData::GetSkImage() const {
    const std::shared_ptr<const MipmappedImage> image = GetImage();
    return image != nullptr ? image->GetSkImage() : nullptr;
}

void BitmapData::ResetPixelMap(Media::PixelMap* pixelMap) {
    // Must come first: OnResetPixelMap makes the image from the pixel map that is stored here.
    pixelMap_ = pixelMap;
    OnResetPixelMap();
}

// QORBitmapSkia. ----------------------------------------------------------------------------------

QORBitmapSkia::QORBitmapSkia(Media::PixelMap* pixelMap) {
    pixelMap_ = pixelMap;
    // Needs no lock, since no other thread can know the object yet.
    image_ = MakeImage(pixelMap);
}

void QORBitmapSkia::Copy(const BitmapData& other) {
    BitmapData::Copy(other);
    // GetImage has released its lock before SetImage takes one. So a copy to itself doesn't lock
    // the same mutex twice. Both objects then share one MipmappedImage, with its smaller copies.
    SetImage(other.GetImage());
}

void QORBitmapSkia::SetImageFromDecoder(const std::unique_ptr<ImageDecoder>& decoder) {
    if (decoder == nullptr) {
        return;
    }
    const sk_sp<SkImage> decoded = decoder->GetImage();
    // Passes no source, so the smaller copies of a decoded image never become outdated. If
    // decoding gave no image, the old one is removed nevertheless.
    SetImage(decoded != nullptr ? std::make_shared<MipmappedImage>(decoded) : nullptr);
    pixelMap_ = nullptr;
}

std::shared_ptr<const MipmappedImage> QORBitmapSkia::GetImage() const {
    std::lock_guard<std::mutex> lock(mutex_);
    return image_;
}

int QORBitmapSkia::GetImageWidth() const {
    const sk_sp<SkImage> image = GetSkImage();
    return image == nullptr ? 0 : image->width();
}

int QORBitmapSkia::GetImageHeight() const {
    const sk_sp<SkImage> image = GetSkImage();
    return image == nullptr ? 0 : image->height();
}

void QORBitmapSkia::MakeSkBitmapInfo(const Media::PixelMap& pixelMap, SkColorType& colorType,
                                     SkAlphaType& alphaType) {
    Media::ImageInfo info;
    pixelMap.GetImageInfo(info);
    colorType = ToSkColorType(pixelMap.GetPixelFormat());
    alphaType = ToSkAlphaType(info.alphaType);
}

void QORBitmapSkia::OnResetPixelMap() {
    SetImage(MakeImage(GetPixelMap()));
}

std::shared_ptr<const MipmappedImage> QORBitmapSkia::MakeImage(Media::PixelMap* pixelMap) {
    if (pixelMap == nullptr || pixelMap->GetPixels() == nullptr) {
        return nullptr;
    }
    SkColorType colorType;
    SkAlphaType alphaType;
    MakeSkBitmapInfo(*pixelMap, colorType, alphaType);

    // The image keeps the pixel map alive: the render thread may still draw the image when the
    // bitmap has released the pixel map.
    pixelMap->IncStrongRef(pixelMap);
    // The release function gives back the reference taken above. Skia calls it when the last user
    // of `pixels` is gone, which is at once if no image can be made.
    sk_sp<SkData> pixels = SkData::MakeWithProc(
        pixelMap->GetPixels(), pixelMap->GetByteCount(),
        [](const void*, void* owner) { static_cast<Media::PixelMap*>(owner)->DecStrongRef(owner); },
        pixelMap);
    // The row size is passed separately because rows in the pixel map may be longer than their
    // visible pixels.
    sk_sp<SkImage> image = SkImage::MakeRasterData(
        SkImageInfo::Make(pixelMap->GetWidth(), pixelMap->GetHeight(), colorType, alphaType),
        std::move(pixels), pixelMap->GetRowBytes());
    return image != nullptr ? std::make_shared<MipmappedImage>(std::move(image), pixelMap)
                            : nullptr;
}

// Dropping the last reference to an image can also free its pixel map. GetImage on another thread
// need not wait for that.
void QORBitmapSkia::SetImage(std::shared_ptr<const MipmappedImage> image) {
    std::lock_guard<std::mutex> lock(mutex_);
    // The parameter now holds the old image, and destroys it after the mutex has been unlocked.
    image_.swap(image);
}

}  // namespace KIVO::QOR
