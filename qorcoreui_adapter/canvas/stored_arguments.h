#pragma once

#include <vector>

#include "qorcoreui_adapter/canvas/platform_canvas.h"
#include "qorcoreui_adapter/image/bitmap_data.h"
#include "qorcoreui_adapter/image/platform_bitmap.h"
#include "qorcoreui_adapter/image/qor_texture.h"
#include "qorcoreui_adapter/paint/qor_path_skia.h"

/// Stores the arguments of recorded calls as copies, so that the caller may change or destroy its
/// objects. Copies of bitmaps and textures share the pixels.
///
/// `ToStored` converts an argument to a value, of which the OpItem that records the call keeps a
/// copy. `ToArgument` converts the copy back when the item is played.
namespace KIVO::QOR::StoredArguments {

template <typename T>
const T& ToStored(const T& value) {
    return value;
}
template <typename T>
const T& ToArgument(const T& stored) {
    return stored;
}

inline const QORPathSkia& ToStored(const QORPath& path) {
    return static_cast<const QORPathSkia&>(path);
}

inline const QORSkiaTexture& ToStored(const QORTexture& texture) {
    return QORSkiaTexture::Of(texture);
}

/// Stores only the image of a bitmap, which keeps the pixels alive. A copy of the whole bitmap
/// would cost more than the rest of the item.
struct Bitmap {
    std::shared_ptr<const MipmappedImage> image;  // null if there is no bitmap or no image
};
inline Bitmap ToStored(const PlatformBitmap* bitmap) {
    return {bitmap != nullptr ? bitmap->GetImage() : nullptr};
}

/// Wraps a stored image in a PlatformBitmap for the time of one call. A PlatformBitmap reads its
/// image from a BitmapData, which is this object itself.
class BitmapForCall : private BitmapData {
public:
    explicit BitmapForCall(const Bitmap& stored);
    BitmapForCall(const BitmapForCall&) = delete;

    operator const PlatformBitmap*() const { return &bitmap_; }

private:
    std::shared_ptr<const MipmappedImage> GetImage() const override { return stored_.image; }
    bool IsReady() const override { return stored_.image != nullptr; }
    // These do nothing: a canvas does not change the bitmaps that it draws.
    void SetImageFromDecoder(const std::unique_ptr<ImageDecoder>&) override {}
    void OnResetPixelMap() override {}

    const Bitmap& stored_;
    PlatformBitmap bitmap_;
};
inline BitmapForCall ToArgument(const Bitmap& bitmap) {
    return BitmapForCall(bitmap);
}

/// A mesh with copies of the vertices and colours that it uses, and no others. The pointers in
/// `info` are still those of the caller: ToArgument replaces them by pointers to the copies.
struct Mesh {
    PlatformCanvas::PixelMapDrawInfo info;
    std::vector<float> vertices;
    std::vector<uint32_t> colors;
};
Mesh ToStored(const PlatformCanvas::PixelMapDrawInfo& info);
PlatformCanvas::PixelMapDrawInfo ToArgument(const Mesh& mesh);

/// A lattice with copies of its arrays. ToArgument replaces its pointers like those of a Mesh.
struct Lattice {
    PlatformCanvas::Lattice lattice;
    std::vector<int32_t> xDivisions;
    std::vector<int32_t> yDivisions;
    std::vector<uint8_t> rectTypes;
    std::vector<uint32_t> colors;
};
Lattice ToStored(const PlatformCanvas::Lattice& lattice);
PlatformCanvas::Lattice ToArgument(const Lattice& stored);

}  // namespace KIVO::QOR::StoredArguments
