/*
 * Keeps a serialised lattice in shared properties, and gives the canvas pointers into these bytes.
 * SetLattice is the gate: it compares the size with the counts and replaces the offsets before it
 * stores anything. FillCanvasLattice therefore uses the stored offsets without checking them
 * again.
 */
#include "qor/element/flex_element.h"

#include <bit>
#include <cstring>

namespace KIVO::QOR {
namespace {

using LatticeHeader = FlexElement::LatticeHeader;

// The header is copied as raw bytes, so the struct must match the serialised form: four single
// bytes and seven fields of four bytes make 32.
static_assert(sizeof(LatticeHeader) == 32 && std::endian::native == std::endian::little);

constexpr uint32_t ENTRY_SIZE = 4;  // bytes of a division or a colour

// Returns a pointer into `lattice`, not a copy. Without a lattice all counts are 0, so the result
// is null and the empty vector is not accessed.
template <typename Entry>
const Entry* GetEntries(const std::vector<int8_t>& lattice, uint32_t offset, int count) {
    return count == 0 ? nullptr : reinterpret_cast<const Entry*>(lattice.data() + offset);
}

}  // namespace

void FlexElement::FlexElementSharedProps::CopyFrom(const FlexElementSharedProps& from) {
    SetAutoMirror(from.GetAutoMirror());
    lattice_ = from.lattice_;
}

bool FlexElement::FlexElementSharedProps::SetLattice(const int8_t* data, size_t size) {
    if (size == 0) {
        lattice_.clear();
        return true;
    }
    if (data == nullptr || size < sizeof(LatticeHeader)) {
        return false;
    }
    LatticeHeader header;
    // Copied, because `data` need not be aligned for the 32-bit fields.
    std::memcpy(&header, data, sizeof(header));
    // The offsets in the data may be wrong, so compute them: the lists follow the header without
    // gaps.
    header.xOffset = sizeof(header);
    header.yOffset = header.xOffset + ENTRY_SIZE * header.xCount;
    // With two divisions on each axis and one colour, the lists start at 32, 40 and 48, and the
    // size must be 52. The counts are single bytes, so these sums cannot overflow.
    header.colorOffset = header.yOffset + ENTRY_SIZE * header.yCount;
    if (size != header.colorOffset + ENTRY_SIZE * header.colorCount) {
        return false;
    }
    lattice_ = std::vector<int8_t>(data, data + size);  // a copy: `data` may point into `lattice_`
    std::memcpy(lattice_.data(), &header, sizeof(header));
    return true;
}

LatticeHeader FlexElement::FlexElementSharedProps::GetHeader() const {
    LatticeHeader header{};
    if (!lattice_.empty()) {
        std::memcpy(&header, lattice_.data(), sizeof(header));
    }
    return header;
}

FlexElement::FlexElement(Media::PixelMap* pixelMap, const int8_t* lattice, size_t size)
    : PixelMapElement(pixelMap) {
    // The result is dropped: after invalid data, the element simply has no lattice.
    flexProps_->SetLattice(lattice, size);
}

FlexElement::FlexElementSharedProps* FlexElement::SetSharedProps(FlexElementSharedProps* props,
                                                                 bool copy) {
    return flexProps_.ReplacePropsAndInvalidate(*this, props, copy);
}

bool FlexElement::SetLattice(const int8_t* data, size_t size) {
    if (!flexProps_->SetLattice(data, size)) {
        return false;
    }
    Invalidate();
    return true;
}

void FlexElement::FillCanvasLattice(PlatformCanvas::Lattice& lattice) const {
    const LatticeHeader header = flexProps_->GetHeader();
    lattice = {};
    lattice.xDivisions = GetEntries<int32_t>(GetLattice(), header.xOffset, header.xCount);
    lattice.xCount = header.xCount;
    lattice.yDivisions = GetEntries<int32_t>(GetLattice(), header.yOffset, header.yCount);
    lattice.yCount = header.yCount;
    lattice.colors = GetEntries<uint32_t>(GetLattice(), header.colorOffset, header.colorCount);
    lattice.colorCount = header.colorCount;
}

bool FlexElement::GetPadding(RectT<int>& padding) const {
    const LatticeHeader header = flexProps_->GetHeader();
    // PackSides takes left, top, right, bottom, whereas the header stores left, right, top,
    // bottom.
    return PackSides(header.paddingLeft, header.paddingTop, header.paddingRight,
                     header.paddingBottom, padding);
}

}  // namespace KIVO::QOR
