#pragma once

#include <vector>

#include "qorcoreui_adapter/canvas/platform_canvas.h"
#include "qorcoreui_adapter/image/bitmap_data.h"
#include "qorcoreui_adapter/image/platform_bitmap.h"
#include "qorcoreui_adapter/image/qor_texture.h"
#include "qorcoreui_adapter/paint/qor_path_skia.h"

/// What a recorded call keeps of its arguments, so that the caller's objects may change or end:
/// copies, of bitmaps and textures such that share the pixels. `Keep` returns what to copy and
/// `Give` makes the argument from the copy.
namespace KIVO::QOR::Kept {

template <typename T>
const T& Keep(const T& value) {
    return value;
}
template <typename T>
const T& Give(const T& copy) {
    return copy;
}

inline const QORPathSkia& Keep(const QORPath& path) {
    return static_cast<const QORPathSkia&>(path);
}

inline const QORSkiaTexture& Keep(const QORTexture& texture) {
    return QORSkiaTexture::Of(texture);
}

/// A bitmap's image, which holds on to its pixels: a copy of the bitmap would cost more than all
/// the rest of the record.
struct Bitmap {
    std::shared_ptr<const MipmappedImage> image;  // null for a bitmap that is null or has none
};
inline Bitmap Keep(const PlatformBitmap* bitmap) {
    return {bitmap != nullptr ? bitmap->GetImage() : nullptr};
}

/// A bitmap that shows a kept image for the length of one call.
class LentBitmap : private BitmapData {
public:
    explicit LentBitmap(const Bitmap& kept);
    LentBitmap(const LentBitmap&) = delete;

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
inline LentBitmap Give(const Bitmap& bitmap) {
    return LentBitmap(bitmap);
}

/// Only the vertices and colours that the mesh uses.
struct Mesh {
    PlatformCanvas::PixelMapDrawInfo info;
    std::vector<float> vertices;
    std::vector<uint32_t> colors;
};
Mesh Keep(const PlatformCanvas::PixelMapDrawInfo& info);
PlatformCanvas::PixelMapDrawInfo Give(const Mesh& mesh);

struct Lattice {
    PlatformCanvas::Lattice lattice;
    std::vector<int32_t> xDivisions;
    std::vector<int32_t> yDivisions;
    std::vector<uint8_t> rectTypes;
    std::vector<uint32_t> colors;
};
Lattice Keep(const PlatformCanvas::Lattice& lattice);
PlatformCanvas::Lattice Give(const Lattice& lattice);

}  // namespace KIVO::QOR::Kept
