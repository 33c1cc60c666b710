#pragma once

#include "platform/image/image_codec.h"

namespace KIVO::Media {

/// Decodes to any number of eighths of the full size.
class JpegCodec : public ImageCodec {
public:
    static std::unique_ptr<ImageCodec> Create(sk_sp<SkData> encoded);

    SkISize GetSampledSize(SkISize wanted) const override;
    bool Decode(const SkPixmap& pixels) override;
    bool DecodePart(const SkPixmap& pixels, SkIPoint origin) override;

private:
    JpegCodec(SkISize size, sk_sp<SkData> encoded);

    /// The fewest eighths that cover the size.
    int EighthsFor(SkISize wanted) const;
    SkISize SizeOf(int eighths) const;

    sk_sp<SkData> encoded_;
};

}  // namespace KIVO::Media
