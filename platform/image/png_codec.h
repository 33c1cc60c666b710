#pragma once

#include <functional>

#include "platform/image/image_codec.h"

namespace KIVO::Media {

/// Shrinks to any size, but for an interlaced picture, which has no row before it has all.
class PngCodec : public ImageCodec {
public:
    static std::unique_ptr<ImageCodec> Create(sk_sp<SkData> encoded);

    SkISize GetSampledSize(SkISize wanted) const override;
    bool Decode(const SkPixmap& pixels) override;
    bool DecodePart(const SkPixmap& pixels, SkIPoint origin) override;

private:
    using TakeRow = std::function<void(const uint8_t* row, int y)>;

    PngCodec(SkISize size, bool opaque, bool interlaced, sk_sp<SkData> encoded);

    /// Hands the first `count` rows to `take`, or leaves them all in `whole`.
    bool ReadRows(int count, const TakeRow& take, const SkPixmap* whole = nullptr);

    bool interlaced_;
    sk_sp<SkData> encoded_;
};

}  // namespace KIVO::Media
