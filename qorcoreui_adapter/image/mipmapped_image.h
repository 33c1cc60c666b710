#pragma once

#include <cstdint>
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
    /// The image, or a smaller one of which linear sampling leaves out no pixels at that scale.
    /// `part` becomes the same part of that.
    sk_sp<SkImage> GetFor(float scale, SkRect& part) const;

private:
    sk_sp<SkImage> GetHalved(int times) const;

    const sk_sp<SkImage> image_;  // never null
    const Media::PixelMap* const source_;

    mutable std::mutex mutex_;                    // guards what follows
    mutable std::vector<sk_sp<SkImage>> halves_;  // each half as wide and high as the last
    mutable uint64_t version_ = 0;
};

}  // namespace KIVO::QOR
