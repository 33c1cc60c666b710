#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

#include "base/shared_data_pointer.h"
#include "qor/component/layout_axis.h"
#include "qor/component/ui_component.h"
#include "qor/element/shape_element.h"

namespace KIVO::QOR {

/// The boundary lines of a data container: between its items, before the first (the header) and
/// after the last (the footer). Items and lines alternate in the *virtual children* of the
/// container. A virtual index counts both, an index only items or only lines.
class BoundarySupport {
public:
    inline static const Colors::RgbColor DEFAULT_COLOR{0, 0, 0};

    // Settings. They apply to lines that are made afterwards.
    bool enabled = false;  // whether there are any lines
    bool header = true;
    bool footer = true;
    uint32_t thickness = 2;
    Colors::RgbColor color = DEFAULT_COLOR;
    SharedDataPointer<Element> custom;  // replaces colour and thickness, unless it is null

    /// Returns how far an item is from the next, in virtual indices.
    size_t Stride() const { return enabled ? 2 : 1; }
    bool IsLine(size_t virtualIndex) const {
        return enabled && virtualIndex % 2 == (header ? 0u : 1u);
    }
    /// Returns the virtual index of an item.
    size_t ToVirtual(size_t index) const { return enabled ? 2 * index + header : index; }
    /// Returns the index of an item among the items, or of a line among the lines.
    size_t FromVirtual(size_t virtualIndex) const { return virtualIndex / Stride(); }
    /// Returns the number of virtual children for this number of items. Without items, there is one
    /// line if both header and footer are set, or else none.
    size_t CountWithLines(size_t items) const {
        return enabled && (items > 0 || header) ? 2 * items + header + footer - 1 : items;
    }

    /// To be called before the container loads its items.
    void BeginLoad() { extraChildren_ = enabled ? header + footer : 0; }
    /// To be called after each virtual child once the viewport is full. Returns whether the load
    /// may end with this number of virtual children.
    bool MayEndLoad(size_t virtualChildren);

    /// Returns null if the line was not made yet.
    UIComponent* Get(size_t index) const {
        return index < lines_.size() ? lines_[index].get() : nullptr;
    }
    /// Makes one more line, for a container whose items follow each other along `axis`.
    UIComponent* Make(LayoutAxis axis);
    /// Hides the lines that are not needed for this number of items.
    void HideUnused(size_t items);
    /// Returns whether the element that the lines show has been destroyed.
    bool HaveLostElement() const {
        return !lines_.empty() && lines_.front()->GetBackground() == nullptr;
    }
    std::vector<std::unique_ptr<UIComponent>> TakeAll() { return std::exchange(lines_, {}); }

private:
    ShapeElement plain_;
    std::vector<std::unique_ptr<UIComponent>> lines_;
    int extraChildren_ = 0;  // how many more virtual children a full viewport gets
};

}  // namespace KIVO::QOR
