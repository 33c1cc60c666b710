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

/// Bits that tell which part of a picture is kept when it is cropped.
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

/// Tells how to crop and shrink a picture for the place where it will be shown.
struct DecodeInfo {
    /// A mode of ScaleModeCalculater. FIT_CENTER, FIT_START, FIT_END and CENTER_INSIDE shrink the
    /// picture evenly. FULL shrinks width and height separately. CENTER keeps the middle of the
    /// picture. With any other mode, `clipType` tells how the picture is cropped.
    int32_t scaleMode = 0;  // FIT_CENTER
    /// Which part of the picture is kept when it is cropped, as bits of ImageGravity.
    int32_t gravity = ImageGravity::LEFT | ImageGravity::TOP;
    /// 1 crops only the width, 2 only the height, any other number both.
    int32_t clipType = 3;
    SizeT<int> sourceSize;
    SizeT<int> targetSize;
    /// The part of the source that fills the target. If `part` has no area, `scaleMode`, `gravity`
    /// and `clipType` choose the part.
    RectT<int> part{};
};

/// Decodes one encoded picture, usually on the decoding thread.
class ImageDecoder {
public:
    /// Creates a decoder that has nothing to decode yet.
    static std::unique_ptr<ImageDecoder> Create();

    virtual ~ImageDecoder() = default;

    /// Drops the decoded image, and replaces the encoded picture by a copy of `data`. If `data` is
    /// null or `size` is 0, keeps the encoded picture.
    virtual void SetBuffer(const char* data, size_t size) = 0;
    /// Decodes the picture into the image that GetImage returns.
    virtual void Decode(const DecodeInfo& info) = 0;
    /// Returns the size of the encoded picture, or 0 x 0 if there is none.
    virtual SizeT<int> GetSize() const = 0;
    /// Returns the decoded image, or null if there is none yet.
    virtual sk_sp<SkImage> GetImage() const = 0;
};

class SkiaImageDecoder : public ImageDecoder {
public:
    SkiaImageDecoder();
    ~SkiaImageDecoder() override;

    void SetBuffer(const char* data, size_t size) override;
    /// Keeps the previous image if the picture can't be decoded, if the source or target size has
    /// no area, or if memory is short.
    void Decode(const DecodeInfo& info) override;
    SizeT<int> GetSize() const override;
    sk_sp<SkImage> GetImage() const override { return image_; }

private:
    std::unique_ptr<Media::ImageCodec> codec_;
    sk_sp<SkImage> image_;
};

/// Chooses `clip`, the part of the picture that is kept, in pixels of the source, and `out`, the
/// size that this part gets. If `info.part` is set, it is kept, and gets the target size. Otherwise
/// the kept part is shrunk at most, and never enlarged.
void CalcOutImageOpt(const DecodeInfo& info, RectT<int>& clip, SizeT<int>& out);

// CalcOutImageOpt calls one of the functions below, unless `info.part` is set.

/// Shrinks the whole source evenly until it fits into the target.
void CalculateScaleToFit(const SizeT<int>& target, const SizeT<int>& source, RectT<int>& clip,
                         SizeT<int>& out);
/// Shrinks the whole source to the target, width and height separately.
void CalculateScaleToFull(const SizeT<int>& target, const SizeT<int>& source, RectT<int>& clip,
                          SizeT<int>& out);
/// Crops the source to the size of the target, and keeps the middle.
void CalculateScaleToCenter(const SizeT<int>& target, const SizeT<int>& source, RectT<int>& clip,
                            SizeT<int>& out);
/// Crops only the width. Keeps the middle if `gravity` is CENTER, the right if it is RIGHT, and
/// otherwise the left.
void CalculateHorizontalClip(int32_t gravity, const SizeT<int>& target, const SizeT<int>& source,
                             RectT<int>& clip, SizeT<int>& out);
/// Crops only the height. Keeps the middle if `gravity` is CENTER, the bottom if it is BOTTOM, and
/// otherwise the top.
void CalculateVerticalClip(int32_t gravity, const SizeT<int>& target, const SizeT<int>& source,
                           RectT<int>& clip, SizeT<int>& out);
/// Crops the source to the size of the target. Keeps the middle if `gravity` includes CENTER, and
/// otherwise the corner that it names.
void CalculateGravity(int32_t gravity, const SizeT<int>& target, const SizeT<int>& source,
                      RectT<int>& clip, SizeT<int>& out);

}  // namespace KIVO::QOR
