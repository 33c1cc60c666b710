#pragma once

#include "include/codec/SkAndroidCodec.h"
#include "platform/image/image_codec.h"

namespace KIVO::Media {

/// PNG, BMP, ICO and WBMP, the formats that Skia decodes here. Smaller sizes leave pixels out.
/// A picture that is too large for a pixel map is not decoded to a smaller size either.
class SkiaCodec : public ImageCodec {
public:
    static std::unique_ptr<ImageCodec> Create(sk_sp<SkData> encoded);

    SkISize GetSampledSize(SkISize wanted) const override;
    bool Decode(const SkPixmap& pixels) override;

private:
    explicit SkiaCodec(std::unique_ptr<SkAndroidCodec> codec);

    std::unique_ptr<SkAndroidCodec> codec_;
};

}  // namespace KIVO::Media
