#pragma once

#include <cstdint>
#include <memory>

#include "include/core/SkData.h"
#include "include/core/SkPixmap.h"
#include "include/core/SkPoint.h"
#include "include/core/SkSize.h"

namespace KIVO::Media {

/// One encoded picture: PNG, JPEG, WebP, GIF, BMP, ICO or WBMP; of an animation its first picture.
/// Pixels come as they are stored: no colour profile and no orientation is applied.
class ImageCodec {
public:
    /// Reads the header alone and keeps the bytes. Null when they are no such picture.
    static std::unique_ptr<ImageCodec> Create(sk_sp<SkData> encoded);

    virtual ~ImageCodec() = default;

    SkISize GetSize() const { return size_; }
    bool IsOpaque() const { return opaque_; }

    /// The smallest size that the picture can be decoded to and that covers `wanted`; its full size
    /// when there is none.
    virtual SkISize GetSampledSize(SkISize) const { return size_; }

    /// Fills transparent BGRA pixels of a size that GetSampledSize gave, the full one included,
    /// with the premultiplied picture. False when it is cut short or broken; the pixels are of no
    /// use then.
    virtual bool Decode(const SkPixmap& pixels) = 0;

    /// Decodes a part of the picture in its full size, which begins at `origin`. Where the format
    /// allows, it takes no memory for the rest, and what comes after the part may be missing.
    virtual bool DecodePart(const SkPixmap& pixels, SkIPoint origin);

protected:
    ImageCodec(SkISize size, bool opaque) : size_(size), opaque_(opaque) {}

    /// Copies those pixels of the picture's row `y` that lie in the part.
    static void CopyPart(const uint8_t* row, int y, SkIPoint origin, const SkPixmap& pixels);

private:
    SkISize size_;
    bool opaque_;
};

}  // namespace KIVO::Media
