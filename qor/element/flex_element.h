#pragma once

#include <cstdint>
#include <vector>

#include "qor/element/pixel_map_element.h"
#include "qorcoreui_adapter/canvas/platform_canvas.h"

namespace KIVO::QOR {

/// A pixel map with a lattice that tells which of its rows and columns stretch.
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
        uint32_t xOffset;  // the offsets count bytes, and are rewritten when a lattice is stored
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
        /// Size 0 removes the lattice. False, without a change, for a size that the header belies.
        bool SetLattice(const int8_t* data, size_t size);
        /// Empty, and all zero, when there is none.
        const std::vector<int8_t>& GetLattice() const { return lattice_; }
        LatticeHeader GetHeader() const;

    private:
        std::vector<int8_t> lattice_;
    };

    static constexpr size_t GetLatticeMinSize() { return sizeof(LatticeHeader); }

    explicit FlexElement(Media::PixelMap* pixelMap = nullptr) : PixelMapElement(pixelMap) {}
    FlexElement(Media::PixelMap* pixelMap, const int8_t* lattice, size_t size);

    /// As SharedPropsSlot::ReplaceProps, for the lattice and the mirror flag; the picture has the
    /// properties of a pixel-map element. Returns those in use.
    FlexElementSharedProps* SetSharedProps(FlexElementSharedProps* props, bool copy);
    SharedProps* GetElementProps() const override { return flexProps_.Get(); }

    /// Copies the bytes; returns as the properties do.
    bool SetLattice(const int8_t* data, size_t size);
    const std::vector<int8_t>& GetLattice() const { return flexProps_->GetLattice(); }
    /// The arrays hold until the lattice or the properties change.
    void FillCanvasLattice(PlatformCanvas::Lattice& lattice) const;

    int GetType() const override { return TYPE_FLEX; }
    /// The lattice's padding.
    bool GetPadding(RectT<int>& padding) const override;

private:
    SharedPropsSlot<FlexElementSharedProps> flexProps_;
};

}  // namespace KIVO::QOR
