#pragma once

#include <vector>

#include "qorcoreui_adapter/canvas/platform_canvas.h"
#include "qorcoreui_adapter/image/platform_bitmap.h"
#include "qorcoreui_adapter/image/qor_texture.h"
#include "qorcoreui_adapter/paint/qor_path_skia.h"

/// What a recorded call keeps of its arguments, so that the caller's objects may change or end:
/// copies, of bitmaps and textures such that share the pixels. `Keep` answers what to copy and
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

/// An empty bitmap for null.
const PlatformBitmap& Keep(const PlatformBitmap* bitmap);
inline const PlatformBitmap* Give(const PlatformBitmap& bitmap) {
    return &bitmap;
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
