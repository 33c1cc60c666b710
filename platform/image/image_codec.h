#pragma once

#include <memory>

#include "include/core/SkData.h"
#include "include/core/SkPixmap.h"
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

protected:
    ImageCodec(SkISize size, bool opaque) : size_(size), opaque_(opaque) {}

private:
    SkISize size_;
    bool opaque_;
};

}  // namespace KIVO::Media
