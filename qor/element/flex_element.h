#pragma once

#include <cstdint>
#include <vector>

#include "qor/element/pixel_map_element.h"
#include "qorcoreui_adapter/canvas/platform_canvas.h"

namespace KIVO::QOR {

/// A pixel map of which only some rows and columns stretch, as with a nine-patch image. Its lattice
/// tells which.
class FlexElement : public PixelMapElement {
    QOR_TYPE(FlexElement, PixelMapElement)

public:
    /// The start of a serialised lattice. The x divisions, the y divisions and the ARGB colours
    /// follow it, four bytes each.
    struct LatticeHeader {
        uint8_t unused;
        uint8_t xCount;
        uint8_t yCount;
        uint8_t colorCount;
        uint32_t xOffset;  // bytes from the start; SetLattice corrects all three offsets
        uint32_t yOffset;
        int32_t paddingLeft;
        int32_t paddingRight;
        int32_t paddingTop;
        int32_t paddingBottom;
        uint32_t colorOffset;
    };

    class FlexElementSharedProps : public SharedProps {
    public:
        void CopyFrom(const FlexElementSharedProps& from);
        /// Copies a serialised lattice. Size 0 removes the present one. Returns false, and changes
        /// nothing, if `data` is null or `size` does not match the counts in the header.
        bool SetLattice(const int8_t* data, size_t size);
        /// Returns an empty vector if there is no lattice.
        const std::vector<int8_t>& GetLattice() const { return lattice_; }
        /// Returns a header of zeros if there is no lattice.
        LatticeHeader GetHeader() const;

    private:
        std::vector<int8_t> lattice_;
    };

    static constexpr size_t GetLatticeMinSize() { return sizeof(LatticeHeader); }

    explicit FlexElement(Media::PixelMap* pixelMap = nullptr) : PixelMapElement(pixelMap) {}
    FlexElement(Media::PixelMap* pixelMap, const int8_t* lattice, size_t size);

    /// Uses `props`, or a copy of them with `copy`, for the lattice and the mirror flag. Null
    /// stands for new defaults. The properties of the pixel map stay. Returns the flex properties
    /// in use. The caller has to delete what this call creates.
    FlexElementSharedProps* SetSharedProps(FlexElementSharedProps* props, bool copy);
    SharedProps* GetElementProps() const override { return flexProps_.Get(); }

    /// Calls SetLattice of the properties, and invalidates the element if that returns true.
    bool SetLattice(const int8_t* data, size_t size);
    const std::vector<int8_t>& GetLattice() const { return flexProps_->GetLattice(); }
    /// Writes the lattice in the form that the canvas takes. Its arrays are valid until the lattice
    /// or the properties change.
    void FillCanvasLattice(PlatformCanvas::Lattice& lattice) const;

    int GetType() const override { return TYPE_FLEX; }
    /// Writes the padding that the lattice contains.
    bool GetPadding(RectT<int>& padding) const override;

private:
    SharedPropsSlot<FlexElementSharedProps> flexProps_;
};

}  // namespace KIVO::QOR
