#pragma once

#include "platform/image/image_codec.h"

namespace KIVO::Media {

/// Decodes the first picture of a GIF, only at its full size.
class GifCodec : public ImageCodec {
public:
    /// Returns null if `encoded` is not a GIF.
    static std::unique_ptr<ImageCodec> Create(sk_sp<SkData> encoded);

    bool Decode(const SkPixmap& pixels) override;

private:
    GifCodec(SkISize size, bool opaque, sk_sp<SkData> encoded);

    sk_sp<SkData> encoded_;
};

}  // namespace KIVO::Media
