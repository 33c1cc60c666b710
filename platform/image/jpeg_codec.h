#pragma once

#include "platform/image/image_codec.h"

namespace KIVO::Media {

/// Decodes a JPEG at its full size or at one to seven eighths of it.
class JpegCodec : public ImageCodec {
public:
    /// Returns null if `encoded` is not a JPEG.
    static std::unique_ptr<ImageCodec> Create(sk_sp<SkData> encoded);

    SkISize GetSampledSize(SkISize wanted) const override;
    bool Decode(const SkPixmap& pixels) override;
    bool DecodePart(const SkPixmap& pixels, SkIPoint origin) override;

private:
    JpegCodec(SkISize size, sk_sp<SkData> encoded);

    /// Returns the fewest eighths of the full size that are at least `wanted`.
    int EighthsFor(SkISize wanted) const;
    /// Returns the size of the picture at that many eighths of its full size.
    SkISize SizeOf(int eighths) const;

    sk_sp<SkData> encoded_;
};

}  // namespace KIVO::Media
