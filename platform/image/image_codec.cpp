/*
 * Offers the bytes to one format after another until a codec accepts them, and lets codecs deliver
 * a part by cutting it from a full decode or copying row by row.
 */
#include "platform/image/image_codec.h"

#include <cstring>

#include "platform/image/gif_codec.h"
#include "platform/image/jpeg_codec.h"
#include "platform/image/pixel_map.h"
#include "platform/image/png_codec.h"
#include "platform/image/skia_codec.h"
#include "platform/image/webp_codec.h"

namespace KIVO::Media {

std::unique_ptr<ImageCodec> ImageCodec::Create(sk_sp<SkData> encoded) {
    if (encoded == nullptr || encoded->isEmpty()) {
        return nullptr;
    }
    for (const auto create : {JpegCodec::Create, PngCodec::Create, WebpCodec::Create,
                              GifCodec::Create, SkiaCodec::Create}) {
        if (std::unique_ptr<ImageCodec> codec = create(encoded)) {
            return codec;
        }
    }
    return nullptr;
}

bool ImageCodec::DecodePart(const SkPixmap& pixels, SkIPoint origin) {
    const std::unique_ptr<PixelMap> whole = PixelMap::Create(
        {size_.width(), size_.height(), PixelFormat::BGRA_8888, AlphaType::PREMULTIPLIED});
    if (whole == nullptr) {
        return false;
    }
    // Taking the colour and alpha type of `pixels` spares readPixels a conversion. It fails if the
    // part lies wholly outside the picture.
    const SkPixmap wholePixels(pixels.info().makeDimensions(size_), whole->GetPixels(),
                               whole->GetRowBytes());
    return Decode(wholePixels) && wholePixels.readPixels(pixels, origin.x(), origin.y());
}

void ImageCodec::CopyPart(const uint8_t* row, int y, SkIPoint origin, const SkPixmap& pixels) {
    // For an origin of (3, 5) and 9 x 8 BGRA pixels, rows 5 to 12 pass; each gives 36 bytes from
    // byte 12 on. Columns are not clipped.
    if (y >= origin.y() && y < origin.y() + pixels.height()) {
        std::memcpy(pixels.writable_addr(0, y - origin.y()),
                    row + origin.x() * pixels.info().bytesPerPixel(), pixels.info().minRowBytes());
    }
}

}  // namespace KIVO::Media
