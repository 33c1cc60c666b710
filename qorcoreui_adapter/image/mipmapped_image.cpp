#include "qorcoreui_adapter/image/mipmapped_image.h"

#include "qorcoreui_adapter/image/allocate_pixels.h"

namespace KIVO::QOR {

namespace {

/// Null when there is nothing to halve, or no memory.
sk_sp<SkImage> Halve(const SkImage& image) {
    const SkISize size{image.width() / 2, image.height() / 2};
    SkBitmap half;
    // Skia's own mipmaps take odd sides well, where two pixels do not always make one.
    const SkSamplingOptions average(SkFilterMode::kLinear, SkMipmapMode::kNearest);
    if (size.isEmpty() || !AllocatePixels(image.imageInfo().makeDimensions(size), half) ||
        !image.scalePixels(half.pixmap(), average)) {
        return nullptr;
    }
    half.setImmutable();
    return half.asImage();
}

}  // namespace

sk_sp<SkImage> MipmappedImage::GetHalved(int times) const {
    if (times < 1) {
        return image_;
    }
    std::lock_guard<std::mutex> lock(mutex_);
    if (const uint64_t version = source_ != nullptr ? source_->GetVersion() : 0;
        version != version_) {
        version_ = version;
        halves_.clear();
    }
    sk_sp<SkImage> smallest = halves_.empty() ? image_ : halves_.back();
    while (halves_.size() < static_cast<size_t>(times) && smallest != nullptr) {
        if ((smallest = Halve(*smallest)) != nullptr) {
            halves_.push_back(smallest);
        }
    }
    return halves_.empty() ? image_ : halves_[std::min<size_t>(times, halves_.size()) - 1];
}

}  // namespace KIVO::QOR
