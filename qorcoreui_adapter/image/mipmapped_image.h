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

/// An image with smaller copies, its mipmaps. An image that is shown much smaller is drawn from one
/// of these copies, so that no thin line is lost. The copies are made when they are first needed,
/// and again after the host has written into the pixels. Any thread may use the object.
class MipmappedImage {
public:
    /// `source` is the pixel map whose memory the image uses and keeps alive, or null if the pixels
    /// never change.
    explicit MipmappedImage(sk_sp<SkImage> image, const Media::PixelMap* source = nullptr)
        : image_(std::move(image)), source_(source) {}

    const sk_sp<SkImage>& GetSkImage() const { return image_; }
    /// Returns the image, or a smaller copy if linear sampling at `scale` would skip pixels of the
    /// image. Changes `part` to the same part of the returned image.
    sk_sp<SkImage> GetForScale(float scale, SkRect& part) const;

private:
    /// Returns a copy of `area` whose sides are halved `times` times, or less often if it can't be
    /// halved further. If `area` gets no copies of its own, sets it to the whole image and returns
    /// a copy of that. Returns null if the area can't be halved even once.
    sk_sp<SkImage> GetHalved(SkIRect& area, int times) const;

    // GetHalved calls the following functions while it has the mutex locked.

    /// Removes all copies if the host has written into the pixels since they were made.
    void RemoveOutdatedCopies() const;
    /// Returns `area` if it has copies of its own or may get some, and else the whole image. Parts
    /// of the image may get copies until all these parts together would have more pixels than the
    /// image. Counts the pixels of a new part in `partPixels_`.
    SkIRect ReserveCopiedArea(const SkIRect& area) const;

    const sk_sp<SkImage> image_;  // never null
    const Media::PixelMap* const source_;

    mutable std::mutex mutex_;  // guards the members below
    /// The smaller copies of the image or of a part of it, each half as wide and high as the one
    /// before. The key holds the edges of the part. A sprite in a sheet has copies of its own, so
    /// that its neighbours don't bleed into it.
    mutable std::map<std::array<int32_t, 4>, std::vector<sk_sp<SkImage>>> halves_;
    mutable int64_t partPixels_ = 0;  // pixels of all parts in `halves_`, without the whole image
    mutable uint64_t version_ = 0;    // version of `source_` from which the copies were made
};

}  // namespace KIVO::QOR
