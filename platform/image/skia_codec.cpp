#include "platform/image/skia_codec.h"

namespace KIVO::Media {

std::unique_ptr<ImageCodec> SkiaCodec::Create(sk_sp<SkData> encoded) {
    std::unique_ptr<SkAndroidCodec> codec = SkAndroidCodec::MakeFromData(std::move(encoded));
    if (codec == nullptr) {
        return nullptr;
    }
    return std::unique_ptr<ImageCodec>(new SkiaCodec(std::move(codec)));
}

SkiaCodec::SkiaCodec(std::unique_ptr<SkAndroidCodec> codec)
    : ImageCodec(codec->getInfo().dimensions(), codec->getInfo().isOpaque()),
      codec_(std::move(codec)) {}

SkISize SkiaCodec::GetSampledSize(SkISize wanted) const {
    return codec_->getSampledDimensions(codec_->computeSampleSize(&wanted));
}

bool SkiaCodec::Decode(const SkPixmap& pixels) {
    SkISize size = pixels.dimensions();
    SkAndroidCodec::AndroidOptions options;
    options.fZeroInitialized = SkCodec::kYes_ZeroInitialized;
    options.fSampleSize = codec_->computeSampleSize(&size);
    return codec_->getAndroidPixels(pixels.info(), pixels.writable_addr(), pixels.rowBytes(),
                                    &options) == SkCodec::kSuccess;
}

}  // namespace KIVO::Media
