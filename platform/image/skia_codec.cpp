#include "platform/image/skia_codec.h"

#include <cstdint>

#include "include/private/SkMalloc.h"
#include "platform/image/pixel_map.h"

namespace KIVO::Media {

namespace {

/// Returns whether the file is an icon, which has pictures of several sizes. Skia's information on
/// the file is that of the largest picture only.
bool IsIcon(const SkAndroidCodec& codec) {
    return codec.getEncodedFormat() == SkEncodedImageFormat::kICO;
}

/// Returns whether there is enough memory to decode a picture of that size. Skia decodes an
/// interlaced PNG in an icon at its full size, with up to 8 bytes per pixel, and ends the process
/// if it cannot allocate them.
bool HasMemoryFor(SkISize size) {
    const int64_t pixels = int64_t{size.width()} * size.height();
    if (pixels > PixelMap::MAX_BYTE_COUNT / 4) {
        return false;  // no PixelMap could hold them, with 4 bytes per pixel
    }
    void* memory = sk_malloc_canfail(pixels * 8);
    const bool granted = memory != nullptr;
    sk_free(memory);
    return granted;
}

}  // namespace

std::unique_ptr<ImageCodec> SkiaCodec::Create(sk_sp<SkData> encoded) {
    std::unique_ptr<SkAndroidCodec> codec = SkAndroidCodec::MakeFromData(std::move(encoded));
    if (codec == nullptr) {
        return nullptr;
    }
    return std::unique_ptr<ImageCodec>(new SkiaCodec(std::move(codec)));
}

SkiaCodec::SkiaCodec(std::unique_ptr<SkAndroidCodec> codec)
    : ImageCodec(codec->getInfo().dimensions(), codec->getInfo().isOpaque() && !IsIcon(*codec)),
      codec_(std::move(codec)) {}

SkISize SkiaCodec::GetSampledSize(SkISize wanted) const {
    // An icon has smaller pictures to choose from. Skia shrinks other files by leaving out pixels,
    // which breaks up thin lines, so these are decoded at their full size.
    return IsIcon(*codec_) ? codec_->getSampledDimensions(codec_->computeSampleSize(&wanted))
                           : GetSize();
}

bool SkiaCodec::Decode(const SkPixmap& pixels) {
    if (!HasMemoryFor(GetSize())) {
        return false;
    }
    SkISize size = pixels.dimensions();
    SkAndroidCodec::AndroidOptions options;
    options.fZeroInitialized = SkCodec::kYes_ZeroInitialized;
    options.fSampleSize = codec_->computeSampleSize(&size);
    return codec_->getAndroidPixels(pixels.info(), pixels.writable_addr(), pixels.rowBytes(),
                                    &options) == SkCodec::kSuccess;
}

}  // namespace KIVO::Media
