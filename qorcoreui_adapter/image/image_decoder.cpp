#include "qorcoreui_adapter/image/image_decoder.h"

#include <algorithm>

#include "base/logger.h"
#include "include/core/SkCanvas.h"
#include "platform/image/image_codec.h"
#include "qorcoreui_adapter/image/allocate_pixels.h"
#include "qorcoreui_adapter/image/mipmapped_image.h"

namespace KIVO::QOR {

namespace {

bool IsEmpty(const SizeT<int>& size) {
    return size.width <= 0 || size.height <= 0;
}

/// Returns an image that shares the bitmap's pixels. These may not change any more.
sk_sp<SkImage> ToImage(SkBitmap& bitmap) {
    bitmap.setImmutable();
    return bitmap.asImage();
}

/// Decodes the part `clip` of the picture. If that is the whole picture, the codec may shrink it,
/// but not below the size `smallest`. Returns null if the data is broken or memory is short.
sk_sp<SkImage> DecodeClip(Media::ImageCodec& codec, const RectT<int>& clip, SkISize smallest) {
    const SkISize fullSize = codec.GetSize();
    const bool isWhole = clip == RectT<int>(0, 0, fullSize.width(), fullSize.height());
    const SkISize size =
        isWhole ? codec.GetSampledSize(smallest) : SkISize::Make(clip.width, clip.height);
    const SkAlphaType alphaType = codec.IsOpaque() ? kOpaque_SkAlphaType : kPremul_SkAlphaType;
    SkBitmap decoded;
    if (!AllocatePixels(SkImageInfo::Make(size, kBGRA_8888_SkColorType, alphaType), decoded)) {
        return nullptr;
    }
    const bool isDecoded = isWhole ? codec.Decode(decoded.pixmap())
                                   : codec.DecodePart(decoded.pixmap(), {clip.x, clip.y});
    return isDecoded ? ToImage(decoded) : nullptr;
}

/// Returns a copy of the image that is scaled to `size`, or the image itself if memory is short.
sk_sp<SkImage> Resize(const sk_sp<SkImage>& image, SkISize size) {
    SkRect part = SkRect::Make(image->bounds());
    SkBitmap bitmap;
    if (!AllocatePixels(image->imageInfo().makeDimensions(size), bitmap)) {
        return image;
    }
    const float scale = std::max(static_cast<float>(size.width()) / part.width(),
                                 static_cast<float>(size.height()) / part.height());
    // `source` may be a smaller copy of the image. `part`, which was the whole image, becomes the
    // whole of that copy.
    const sk_sp<SkImage> source = MipmappedImage(image).GetForScale(scale, part);
    SkPaint paint;
    paint.setBlendMode(SkBlendMode::kSrc);
    SkCanvas(bitmap).drawImageRect(source, part, SkRect::Make(size),
                                   SkSamplingOptions(SkFilterMode::kLinear), &paint,
                                   SkCanvas::kStrict_SrcRectConstraint);
    return ToImage(bitmap);
}

}  // namespace

std::unique_ptr<ImageDecoder> ImageDecoder::Create() {
    return std::make_unique<SkiaImageDecoder>();
}

SkiaImageDecoder::SkiaImageDecoder() = default;

SkiaImageDecoder::~SkiaImageDecoder() = default;

void SkiaImageDecoder::SetBuffer(const char* data, size_t size) {
    image_ = nullptr;
    if (data != nullptr && size != 0) {
        codec_ = Media::ImageCodec::Create(SkData::MakeWithCopy(data, size));
    }
}

SizeT<int> SkiaImageDecoder::GetSize() const {
    if (codec_ == nullptr) {
        return SizeT<int>();
    }
    return SizeT<int>{codec_->GetSize().width(), codec_->GetSize().height()};
}

void SkiaImageDecoder::Decode(const DecodeInfo& info) {
    if (codec_ == nullptr) {
        LogError("Decode codec is invalid");
        return;
    }
    if (IsEmpty(info.sourceSize) || IsEmpty(info.targetSize)) {
        return;
    }
    RectT<int> clip;  // the part of the picture that is kept
    SizeT<int> out;   // the size that this part gets
    CalcOutImageOpt(info, clip, out);
    // A thin strip that is shrunk evenly can become less than a pixel wide or high.
    const SkISize outSize = SkISize::Make(std::max(out.width, 1), std::max(out.height, 1));

    const sk_sp<SkImage> decoded = DecodeClip(*codec_, clip, outSize);
    if (decoded == nullptr) {
        return;
    }
    image_ = decoded;
    if (decoded->dimensions() != outSize) {
        image_ = Resize(decoded, outSize);
    }
}

}  // namespace KIVO::QOR
