#pragma once

#include <vector>

#include "qorcoreui_adapter/canvas/platform_canvas.h"
#include "qorcoreui_adapter/image/bitmap_data.h"
#include "qorcoreui_adapter/image/platform_bitmap.h"
#include "qorcoreui_adapter/image/qor_texture.h"
#include "qorcoreui_adapter/paint/qor_path_skia.h"

/// The arguments of recorded calls, stored as copies, so that the caller's objects may change or
/// end. Copies of bitmaps and textures share the pixels. `ToStored` returns what to copy, and
/// `ToArgument` makes the argument from the copy.
namespace KIVO::QOR::Kept {

template <typename T>
const T& ToStored(const T& value) {
    return value;
}
template <typename T>
const T& ToArgument(const T& copy) {
    return copy;
}

inline const QORPathSkia& ToStored(const QORPath& path) {
    return static_cast<const QORPathSkia&>(path);
}

inline const QORSkiaTexture& ToStored(const QORTexture& texture) {
    return QORSkiaTexture::Of(texture);
}

/// A bitmap's image, which holds on to its pixels: a copy of the bitmap would cost more than all
/// the rest of the record.
struct Bitmap {
    std::shared_ptr<const MipmappedImage> image;  // null for a bitmap that is null or has none
};
inline Bitmap ToStored(const PlatformBitmap* bitmap) {
    return {bitmap != nullptr ? bitmap->GetImage() : nullptr};
}

/// A bitmap that shows a stored image for the length of one call.
class BitmapForCall : private BitmapData {
public:
    explicit BitmapForCall(const Bitmap& kept);
    BitmapForCall(const BitmapForCall&) = delete;

    operator const PlatformBitmap*() const { return &bitmap_; }

private:
    std::shared_ptr<const MipmappedImage> GetImage() const override { return kept_.image; }
    bool IsReady() const override { return kept_.image != nullptr; }
    // A canvas changes no bitmap.
    void SetImageFromDecoder(const std::unique_ptr<ImageDecoder>&) override {}
    void OnResetPixelMap() override {}

    const Bitmap& kept_;
    PlatformBitmap bitmap_;
};
inline BitmapForCall ToArgument(const Bitmap& bitmap) {
    return BitmapForCall(bitmap);
}

/// Only the vertices and colours that the mesh uses.
struct Mesh {
    PlatformCanvas::PixelMapDrawInfo info;
    std::vector<float> vertices;
    std::vector<uint32_t> colors;
};
Mesh ToStored(const PlatformCanvas::PixelMapDrawInfo& info);
PlatformCanvas::PixelMapDrawInfo ToArgument(const Mesh& mesh);

struct Lattice {
    PlatformCanvas::Lattice lattice;
    std::vector<int32_t> xDivisions;
    std::vector<int32_t> yDivisions;
    std::vector<uint8_t> rectTypes;
    std::vector<uint32_t> colors;
};
Lattice ToStored(const PlatformCanvas::Lattice& lattice);
PlatformCanvas::Lattice ToArgument(const Lattice& lattice);

}  // namespace KIVO::QOR::Kept
