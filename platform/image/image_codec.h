#pragma once

#include <cstdint>
#include <memory>

#include "include/core/SkData.h"
#include "include/core/SkPixmap.h"
#include "include/core/SkPoint.h"
#include "include/core/SkSize.h"

namespace KIVO::Media {

/// Decodes a PNG, JPEG, WebP, GIF, BMP, ICO or WBMP picture; of an animation, the first picture.
/// Does not apply colour profiles or the orientation.
class ImageCodec {
public:
    /// Reads only the header. The codec keeps `encoded` for decoding. Returns null if it is not a
    /// picture in one of these formats.
    static std::unique_ptr<ImageCodec> Create(sk_sp<SkData> encoded);

    virtual ~ImageCodec() = default;

    SkISize GetSize() const { return size_; }
    bool IsOpaque() const { return opaque_; }

    /// Returns the smallest size that Decode supports and that is at least `wanted`, but never more
    /// than the full size.
    virtual SkISize GetSampledSize(SkISize /*wanted*/) const { return size_; }

    /// Decodes the picture into `pixels`, as premultiplied BGRA. The pixels must have the full size
    /// or one from GetSampledSize, and be transparent before the call. Returns false if the data is
    /// cut short or broken, or memory is short; the pixels are undefined then.
    virtual bool Decode(const SkPixmap& pixels) = 0;

    /// Decodes the part of the full-size picture that begins at `origin` and has the size of
    /// `pixels`. Where the format allows it, this takes no memory for the rest of the picture, and
    /// the data after the part may be missing.
    virtual bool DecodePart(const SkPixmap& pixels, SkIPoint origin);

protected:
    ImageCodec(SkISize size, bool opaque) : size_(size), opaque_(opaque) {}

    /// Copies one row of the part that DecodePart has to decode; `origin` and `pixels` are those of
    /// DecodePart. `row` is the whole row `y` of the picture. Does nothing if it is above or below
    /// the part.
    static void CopyPart(const uint8_t* row, int y, SkIPoint origin, const SkPixmap& pixels);

private:
    SkISize size_;
    bool opaque_;
};

}  // namespace KIVO::Media
