#include "qorcoreui_adapter/image/mipmapped_image.h"

#include <algorithm>

#include "qorcoreui_adapter/image/allocate_pixels.h"

namespace KIVO::QOR {

namespace {

/// At a smaller scale, linear sampling would break up thin lines, so a halved copy is drawn. That
/// is enlarged to 1.2 times its size at most (twice this scale), and stays sharp.
constexpr float SMALLEST_SCALE = 0.6f;

int64_t CountPixels(const SkIRect& area) {
    return area.width64() * area.height64();
}

std::array<int32_t, 4> EdgesOf(const SkIRect& area) {
    return {area.fLeft, area.fTop, area.fRight, area.fBottom};
}

/// Returns null if there is only one pixel, or if memory is short.
sk_sp<SkImage> Halve(const SkPixmap& pixels) {
    const SkISize size{std::max(pixels.width() / 2, 1), std::max(pixels.height() / 2, 1)};
    // This image uses the memory of `pixels`, and need not release it.
    const sk_sp<SkImage> image = SkImage::MakeFromRaster(pixels, nullptr, nullptr);
    SkBitmap half;
    // Skia's mipmap filter can also halve an odd width or height, where a pixel of the copy covers
    // more than two pixels.
    const SkSamplingOptions average(SkFilterMode::kLinear, SkMipmapMode::kNearest);
    if (image == nullptr || size == pixels.dimensions() ||
        !AllocatePixels(pixels.info().makeDimensions(size), half) ||
        !image->scalePixels(half.pixmap(), average)) {
        return nullptr;
    }
    half.setImmutable();
    return half.asImage();
}

}  // namespace

sk_sp<SkImage> MipmappedImage::GetForScale(float scale, SkRect& part) const {
    int halvings = 0;
    for (; scale > 0 && scale < SMALLEST_SCALE; scale *= 2) {
        ++halvings;
    }
    SkIRect area = part.roundOut();
    if (halvings == 0 || !area.intersect(image_->bounds())) {
        return image_;
    }
    sk_sp<SkImage> smaller = GetHalved(area, halvings);
    if (smaller == nullptr) {
        return image_;
    }
    part = SkMatrix::RectToRect(SkRect::Make(area), SkRect::Make(smaller->bounds())).mapRect(part);
    return smaller;
}

sk_sp<SkImage> MipmappedImage::GetHalved(SkIRect& area, int times) const {
    std::lock_guard<std::mutex> lock(mutex_);
    RemoveOutdatedCopies();
    area = ReserveCopiedArea(area);
    SkPixmap pixels;
    SkPixmap smallest;  // the last copy or, before there is one, the area in the image itself
    if (!image_->peekPixels(&pixels) || !pixels.extractSubset(&smallest, area)) {
        return nullptr;
    }
    std::vector<sk_sp<SkImage>>& halves = halves_[EdgesOf(area)];
    if (!halves.empty()) {
        halves.back()->peekPixels(&smallest);
    }
    while (std::cmp_less(halves.size(), times)) {
        sk_sp<SkImage> half = Halve(smallest);
        if (half == nullptr) {
            break;
        }
        half->peekPixels(&smallest);
        halves.push_back(std::move(half));
    }
    return halves.empty() ? nullptr : halves[std::min<size_t>(times, halves.size()) - 1];
}

void MipmappedImage::RemoveOutdatedCopies() const {
    const uint64_t version = source_ != nullptr ? source_->GetVersion() : 0;
    if (version != version_) {
        version_ = version;
        partPixels_ = 0;
        halves_.clear();
    }
}

SkIRect MipmappedImage::ReserveCopiedArea(const SkIRect& area) const {
    const SkIRect whole = image_->bounds();
    if (area == whole || halves_.contains(EdgesOf(area))) {
        return area;
    }
    // All sprites of a sheet together are no larger than the sheet. If the parts are larger, they
    // show an image that moves or grows, and each frame would need copies of another part.
    if (partPixels_ + CountPixels(area) > CountPixels(whole)) {
        return whole;
    }
    partPixels_ += CountPixels(area);
    return area;
}

}  // namespace KIVO::QOR
