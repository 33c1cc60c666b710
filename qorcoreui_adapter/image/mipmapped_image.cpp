#include "qorcoreui_adapter/image/mipmapped_image.h"

#include <algorithm>

#include "qorcoreui_adapter/image/allocate_pixels.h"

namespace KIVO::QOR {

namespace {

/// Below it, linear sampling breaks thin lines up. A half of the picture then grows by a fifth at
/// most, and stays sharp.
constexpr float SMALLEST_SCALE = 0.6f;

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

sk_sp<SkImage> MipmappedImage::GetFor(float scale, SkRect& part) const {
    int halvings = 0;
    for (; scale > 0 && scale < SMALLEST_SCALE; scale *= 2) {
        ++halvings;
    }
    if (halvings == 0) {
        return image_;
    }
    sk_sp<SkImage> smaller = GetHalved(halvings);
    part = SkMatrix::RectToRect(SkRect::Make(image_->bounds()), SkRect::Make(smaller->bounds()))
               .mapRect(part);
    return smaller;
}

sk_sp<SkImage> MipmappedImage::GetHalved(int times) const {
    std::lock_guard<std::mutex> lock(mutex_);
    const uint64_t version = source_ != nullptr ? source_->GetVersion() : 0;
    if (version != version_) {
        version_ = version;
        halves_.clear();
    }
    sk_sp<SkImage> smallest = halves_.empty() ? image_ : halves_.back();
    while (std::cmp_less(halves_.size(), times) && (smallest = Halve(*smallest)) != nullptr) {
        halves_.push_back(smallest);
    }
    return halves_.empty() ? image_ : halves_[std::min<size_t>(times, halves_.size()) - 1];
}

}  // namespace KIVO::QOR
