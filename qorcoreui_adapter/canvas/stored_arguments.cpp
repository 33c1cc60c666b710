// A recorded call of the canvas stores copies of its arguments, which ToStored makes. When the call
// is played, ToArgument converts them back.
#include "qorcoreui_adapter/canvas/stored_arguments.h"

namespace KIVO::QOR::StoredArguments {

namespace {

/// Returns an empty vector if `values` is null or `count` is below 1.
template <typename T>
std::vector<T> CopyArray(const T* values, int count) {
    if (values == nullptr || count <= 0) {
        return {};
    }
    return std::vector<T>(values, values + count);
}

template <typename T>
const T* DataOrNull(const std::vector<T>& values) {
    return values.empty() ? nullptr : values.data();
}

}  // namespace

BitmapForCall::BitmapForCall(const Bitmap& stored) : stored_(stored) {
    // The shared pointer does not own this object.
    BitmapData* data = this;
    bitmap_.SetBitmapData(std::shared_ptr<BitmapData>(std::shared_ptr<void>(), data));
}

Mesh ToStored(const PlatformCanvas::PixelMapDrawInfo& info) {
    const int count = info.CountVertices();
    Mesh mesh{info, CopyArray(info.vertices + info.vertexOffset, count * 2), /*colors=*/{}};
    if (info.colors != nullptr) {
        mesh.colors = CopyArray(info.colors + info.colorOffset, count);
    }
    return mesh;
}

PlatformCanvas::PixelMapDrawInfo ToArgument(const Mesh& mesh) {
    PlatformCanvas::PixelMapDrawInfo info = mesh.info;
    info.vertices = DataOrNull(mesh.vertices);
    info.vertexOffset = 0;
    info.colors = DataOrNull(mesh.colors);
    info.colorOffset = 0;
    return info;
}

Lattice ToStored(const PlatformCanvas::Lattice& lattice) {
    return {lattice, CopyArray(lattice.xDivisions, lattice.xCount),
            CopyArray(lattice.yDivisions, lattice.yCount),
            CopyArray(lattice.rectTypes, lattice.rectTypeCount),
            CopyArray(lattice.colors, lattice.colorCount)};
}

PlatformCanvas::Lattice ToArgument(const Lattice& stored) {
    PlatformCanvas::Lattice lattice = stored.lattice;
    lattice.xDivisions = DataOrNull(stored.xDivisions);
    lattice.yDivisions = DataOrNull(stored.yDivisions);
    lattice.rectTypes = DataOrNull(stored.rectTypes);
    lattice.colors = DataOrNull(stored.colors);
    return lattice;
}

}  // namespace KIVO::QOR::StoredArguments
