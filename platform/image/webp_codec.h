#pragma once

#include <webp/decode.h>
#include <webp/mux_types.h>

#include "include/core/SkRect.h"
#include "platform/image/image_codec.h"

namespace KIVO::Media {

/// Decodes a WebP at any size up to the full one. If the first picture of an animation covers only
/// a part of its canvas, there is only the full size.
class WebpCodec : public ImageCodec {
public:
    /// Returns null if `encoded` is not a complete WebP file.
    static std::unique_ptr<ImageCodec> Create(sk_sp<SkData> encoded);

    SkISize GetSampledSize(SkISize wanted) const override;
    bool Decode(const SkPixmap& pixels) override;
    bool DecodePart(const SkPixmap& pixels, SkIPoint origin) override;

private:
    WebpCodec(SkISize size, bool opaque, SkIRect bounds, WebPData frame, sk_sp<SkData> encoded);

    /// Decodes the first picture into `target`. Their sizes are equal, unless `config` scales the
    /// picture or cuts out a part.
    bool DecodeFrame(WebPDecoderConfig& config, const SkPixmap& target);
    bool CoversAll() const { return bounds_.size() == GetSize(); }

    SkIRect bounds_;  // the place of the first picture on the canvas
    WebPData frame_;  // the data of that picture, which is a part of encoded_
    sk_sp<SkData> encoded_;
};

}  // namespace KIVO::Media
