/*
 * Creates the engine's textures, each of them an SkBitmap in a QORSkiaTexture. The pixels come
 * from new memory, from the memory of a pixel map, from a conversion, or from another texture that
 * goes on sharing them. Each creator returns a texture even if it has no pixels, so callers test
 * the pixels and not the pointer.
 */
#include "qorcoreui_adapter/image/qor_texture.h"

#include "base/logger.h"
#include "qorcoreui_adapter/image/allocate_pixels.h"
#include "qorcoreui_adapter/image/qor_bitmap_skia.h"

namespace KIVO::QOR {

namespace {

// Also takes numbers outside the enumeration, which the default turns into Skia's unknown type. A
// texture of that type gets no pixels.
SkColorType ToSkColorType(QORTexture::ColorType colorType) {
    switch (colorType) {
        case QORTexture::ColorType::ALPHA_8:
            return kAlpha_8_SkColorType;
        case QORTexture::ColorType::RGB_565:
            return kRGB_565_SkColorType;
        case QORTexture::ColorType::ARGB_4444:
            return kARGB_4444_SkColorType;
        case QORTexture::ColorType::RGBA_8888:
            return kRGBA_8888_SkColorType;
        case QORTexture::ColorType::BGRA_8888:
            return kBGRA_8888_SkColorType;
        case QORTexture::ColorType::RGBA_F32:
            return kRGBA_F32_SkColorType;
        default:
            return kUnknown_SkColorType;
    }
}

SkAlphaType ToSkAlphaType(QORTexture::AlphaType alphaType) {
    switch (alphaType) {
        case QORTexture::AlphaType::OPAQUE:
            return kOpaque_SkAlphaType;
        case QORTexture::AlphaType::PREMULTIPLIED:
            return kPremul_SkAlphaType;
        case QORTexture::AlphaType::UNPREMULTIPLIED:
            return kUnpremul_SkAlphaType;
        default:
            return kUnknown_SkAlphaType;
    }
}

}  // namespace

void QORSkiaTexture::ResetPixelMap(Media::PixelMap* pixelMap) {
    const auto* pixels = static_cast<const uint8_t*>(bitmap_->getPixels());
    // A texture that uses the memory of this pixel map has nothing to copy.
    if (pixelMap != nullptr && pixels != nullptr && pixels != pixelMap->GetPixels()) {
        pixelMap->WritePixels(pixels, bitmap_->computeByteSize());
    }
}

// MakeFromBitmap copies the pixels of a mutable bitmap, which is why later drawing leaves the
// image alone. For a bitmap without pixels it returns null, so the next call tries again.
void QORSkiaTexture::SetSkImage() {
    if (image_ == nullptr) {
        image_ = SkImage::MakeFromBitmap(*bitmap_);
    }
}

QORTexture* CreateQORTexture(int width, int height, QORTexture::ColorType colorType,
                             QORTexture::AlphaType alphaType) {
    const SkImageInfo info =
        SkImageInfo::Make(width, height, ToSkColorType(colorType), ToSkAlphaType(alphaType));
    SkBitmap bitmap;
    if (!AllocatePixels(info, bitmap)) {
        LogError("QORTexture, no memory for %d x %d pixels", width, height);
    }
    return new QORSkiaTexture(bitmap);
}

QORTexture* CreateQORTextureWithPixelMap(Media::PixelMap* pixelMap) {
    SkBitmap bitmap;
    if (pixelMap != nullptr && pixelMap->GetPixels() != nullptr) {
        SkColorType colorType;
        SkAlphaType alphaType;
        QORBitmapSkia::MakeSkBitmapInfo(*pixelMap, colorType, alphaType);
        // While the texture has these pixels, it keeps the pixel map alive, and a canvas may write
        // into them at any time.
        pixelMap->IncStrongRef(pixelMap);
        pixelMap->BeginWriting();
        // Skia calls the release function even if installPixels fails, for example because the
        // colour type is unknown. So the reference and BeginWriting above are undone exactly once
        // on either path.
        bitmap.installPixels(
            SkImageInfo::Make(pixelMap->GetWidth(), pixelMap->GetHeight(), colorType, alphaType),
            pixelMap->GetPixels(), pixelMap->GetRowBytes(),
            [](void*, void* drawnInto) {
                // EndWriting comes first, because dropping the last reference deletes the pixel
                // map.
                static_cast<Media::PixelMap*>(drawnInto)->EndWriting();
                static_cast<Media::PixelMap*>(drawnInto)->DecStrongRef(drawnInto);
            },
            pixelMap);
    }
    return new QORSkiaTexture(bitmap);
}

QORTexture* ConvertQORTexture(const QORTexture& texture, QORTexture::ColorType colorType) {
    const SkBitmap source = QORSkiaTexture::Of(texture).GetSkBitmap();
    SkBitmap converted;
    // The new bitmap keeps the size and the alpha type of the source, so readPixels has just the
    // colour type to convert.
    if (AllocatePixels(source.info().makeColorType(ToSkColorType(colorType)), converted)) {
        source.readPixels(converted.pixmap());
    }
    return new QORSkiaTexture(converted);
}

QORTexture* CloneQORTexture(const QORTexture& texture) {
    // The copy shares an image made earlier. If there is none yet, each texture makes its own.
    return new QORSkiaTexture(QORSkiaTexture::Of(texture));
}

}  // namespace KIVO::QOR
