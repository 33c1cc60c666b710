#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>

#include "include/core/SkImage.h"
#include "qorcoreui_adapter/geometry/rect.h"

namespace KIVO::Media {
class ImageCodec;
}

namespace KIVO::QOR {

/// Bits that say which part of a picture shows where it is cropped.
struct ImageGravity {
    enum : int32_t {
        LEFT = 0x100,
        RIGHT = 0x200,
        HORIZONTAL_MASK = LEFT | RIGHT,
        TOP = 0x400,
        BOTTOM = 0x800,
        VERTICAL_MASK = TOP | BOTTOM,
        CENTER = 0x1000,
    };
};

/// How a picture is to be sized and cropped for the view that will show it.
struct DecodeInfo {
    int32_t scaleMode = 0;
    int32_t gravity = ImageGravity::LEFT | ImageGravity::TOP;
    /// 1 cuts the sides, 2 top and bottom, anything else goes by gravity alone.
    int32_t clipType = 3;
    SizeT<int> sourceSize;
    SizeT<int> targetSize;
    /// The part of the source that fills the target. Without an area, the first three choose it.
    RectT<int> part{};
};

/// Decodes one encoded picture, usually on the decoding thread.
class ImageDecoder {
public:
    /// A decoder that has nothing to decode yet.
    static std::unique_ptr<ImageDecoder> Create();

    virtual ~ImageDecoder() = default;

    /// Copies the bytes and drops the decoded image. Without bytes the picture stays as it was.
    virtual void SetBuffer(const char* data, size_t size) = 0;
    virtual void Decode(const DecodeInfo& info) = 0;
    /// The size of the encoded picture; 0 x 0 when there is none.
    virtual SizeT<int> GetSize() const = 0;
    /// Null before a successful decode.
    virtual sk_sp<SkImage> GetImage() const = 0;
};

class SkiaImageDecoder : public ImageDecoder {
public:
    SkiaImageDecoder();
    ~SkiaImageDecoder() override;

    void SetBuffer(const char* data, size_t size) override;
    /// A picture that is cut short or broken, a target without area, and a lack of memory leave the
    /// image as it was.
    void Decode(const DecodeInfo& info) override;
    SizeT<int> GetSize() const override;
    sk_sp<SkImage> GetImage() const override { return image_; }

private:
    std::unique_ptr<Media::ImageCodec> codec_;
    sk_sp<SkImage> image_;
};

/// Which part of the source shows, in source pixels, and at what size. Nothing is ever enlarged.
void CalcOutImageOpt(const DecodeInfo& info, RectT<int>& clip, SizeT<int>& out);

/// The whole source, shrunk evenly until it fits the target.
void CalculateScaleToFit(const SizeT<int>& target, const SizeT<int>& source, RectT<int>& clip,
                         SizeT<int>& out);
/// The whole source, each side shrunk to the target's.
void CalculateScaleToFull(const SizeT<int>& target, const SizeT<int>& source, RectT<int>& clip,
                          SizeT<int>& out);
/// The middle of the source.
void CalculateScaleToCenter(const SizeT<int>& target, const SizeT<int>& source, RectT<int>& clip,
                            SizeT<int>& out);
/// The source's full height.
void CalculateHorizontalClip(int32_t gravity, const SizeT<int>& target, const SizeT<int>& source,
                             RectT<int>& clip, SizeT<int>& out);
/// The source's full width.
void CalculateVerticalClip(int32_t gravity, const SizeT<int>& target, const SizeT<int>& source,
                           RectT<int>& clip, SizeT<int>& out);
/// As much of the source as the target holds.
void CalculateGravity(int32_t gravity, const SizeT<int>& target, const SizeT<int>& source,
                      RectT<int>& clip, SizeT<int>& out);

}  // namespace KIVO::QOR
