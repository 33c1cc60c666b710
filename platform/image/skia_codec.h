#pragma once

#include "include/codec/SkAndroidCodec.h"
#include "platform/image/image_codec.h"

namespace KIVO::Media {

/// Decodes BMP, ICO and WBMP pictures. Only icons can be decoded at smaller sizes.
class SkiaCodec : public ImageCodec {
public:
    /// Returns null if `encoded` is not a picture that Skia can read.
    static std::unique_ptr<ImageCodec> Create(sk_sp<SkData> encoded);

    SkISize GetSampledSize(SkISize wanted) const override;
    bool Decode(const SkPixmap& pixels) override;

private:
    explicit SkiaCodec(std::unique_ptr<SkAndroidCodec> codec);

    std::unique_ptr<SkAndroidCodec> codec_;
};

}  // namespace KIVO::Media
