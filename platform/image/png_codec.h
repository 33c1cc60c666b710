#pragma once

#include "platform/image/image_codec.h"

namespace KIVO::Media {

/// Decodes a PNG at any size up to the full one. An interlaced picture only has the full size: none
/// of its rows is complete before the last pass.
class PngCodec : public ImageCodec {
public:
    /// Returns null if `encoded` is not a PNG.
    static std::unique_ptr<ImageCodec> Create(sk_sp<SkData> encoded);

    SkISize GetSampledSize(SkISize wanted) const override;
    bool Decode(const SkPixmap& pixels) override;
    bool DecodePart(const SkPixmap& pixels, SkIPoint origin) override;

private:
    PngCodec(SkISize size, bool opaque, bool interlaced, sk_sp<SkData> encoded);

    bool interlaced_;
    sk_sp<SkData> encoded_;
};

}  // namespace KIVO::Media
