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

/// Returns a copy of the image that is scaled to `size`, or the image itself if memory is short.
sk_sp<SkImage> Resize(const sk_sp<SkImage>& image, SkISize size) {
    SkRect part = SkRect::Make(image->bounds());
    SkBitmap bitmap;
    if (!AllocatePixels(image->imageInfo().makeDimensions(size), bitmap)) {
        return image;
    }
    const float scale = std::max(static_cast<float>(size.width()) / part.width(),
                                 static_cast<float>(size.height()) / part.height());
    // Makes `part` the whole of `source`, which may be a smaller copy of the image.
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

    // The codec can shrink only a whole picture. A part is decoded in its full size.
    const SkISize fullSize = codec_->GetSize();
    const bool isWhole = clip == RectT<int>(0, 0, fullSize.width(), fullSize.height());
    const SkISize decodedSize =
        isWhole ? codec_->GetSampledSize(outSize) : SkISize::Make(clip.width, clip.height);
    const SkAlphaType alphaType = codec_->IsOpaque() ? kOpaque_SkAlphaType : kPremul_SkAlphaType;
    SkBitmap decoded;
    if (!AllocatePixels(SkImageInfo::Make(decodedSize, kBGRA_8888_SkColorType, alphaType),
                        decoded)) {
        return;
    }
    const bool isDecoded = isWhole ? codec_->Decode(decoded.pixmap())
                                   : codec_->DecodePart(decoded.pixmap(), {clip.x, clip.y});
    if (!isDecoded) {
        return;
    }
    image_ = ToImage(decoded);
    if (decodedSize != outSize) {
        image_ = Resize(image_, outSize);
    }
}

}  // namespace KIVO::QOR
