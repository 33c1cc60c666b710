#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <mutex>
#include <utility>
#include <vector>

#include "include/core/SkImage.h"
#include "platform/image/pixel_map.h"

namespace KIVO::QOR {

/// An image and its mipmaps, by which it is drawn much smaller. They are made when they are first
/// asked for, and again when the host has written into the pixels.
class MipmappedImage {
public:
    /// `source` is whose pixels the image shows, and holds on to; null for pixels that nobody
    /// changes.
    explicit MipmappedImage(sk_sp<SkImage> image, const Media::PixelMap* source = nullptr)
        : image_(std::move(image)), source_(source) {}

    const sk_sp<SkImage>& GetSkImage() const { return image_; }
    /// Returns the image, or a smaller copy if linear sampling at `scale` would skip pixels of the
    /// image. Changes `part` to the same part of the returned image.
    sk_sp<SkImage> GetForScale(float scale, SkRect& part) const;

private:
    /// Halves `area` alone if it may have copies of its own. Otherwise sets `area` to the whole
    /// image and halves that. Null when there is nothing to halve, or no memory.
    sk_sp<SkImage> GetHalved(SkIRect& area, int times) const;

    const sk_sp<SkImage> image_;  // never null
    const Media::PixelMap* const source_;

    mutable std::mutex mutex_;  // guards what follows
    /// Smaller copies by the edges of the part of the image, each half as wide and high as the one
    /// before. A sprite in a sheet has its own, so its neighbours don't bleed into it.
    mutable std::map<std::array<int32_t, 4>, std::vector<sk_sp<SkImage>>> halves_;
    mutable int64_t cellPixels_ = 0;  // of the parts in `halves_`
    mutable uint64_t version_ = 0;
};

}  // namespace KIVO::QOR
