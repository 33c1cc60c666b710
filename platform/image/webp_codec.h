#pragma once

#include <webp/decode.h>
#include <webp/mux_types.h>

#include "include/core/SkRect.h"
#include "platform/image/image_codec.h"

namespace KIVO::Media {

/// Decodes to any smaller size, unless the first picture of an animation leaves a part free.
class WebpCodec : public ImageCodec {
public:
    static std::unique_ptr<ImageCodec> Create(sk_sp<SkData> encoded);

    SkISize GetSampledSize(SkISize wanted) const override;
    bool Decode(const SkPixmap& pixels) override;
    bool DecodePart(const SkPixmap& pixels, SkIPoint origin) override;

private:
    WebpCodec(SkISize size, bool opaque, SkIRect bounds, WebPData frame, sk_sp<SkData> encoded);

    /// Into pixels of the first picture's size, or of the one that `config` gives it.
    bool Decode(WebPDecoderConfig& config, const SkPixmap& target);
    bool CoversAll() const { return bounds_.size() == GetSize(); }

    SkIRect bounds_;
    WebPData frame_;  // a part of encoded_
    sk_sp<SkData> encoded_;
};

}  // namespace KIVO::Media
