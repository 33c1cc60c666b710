#include "platform/image/image_codec.h"

#include "platform/image/gif_codec.h"
#include "platform/image/jpeg_codec.h"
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

}  // namespace KIVO::Media
