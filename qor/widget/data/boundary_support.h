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

/// The lines between the items of a data container. They take turns with these as its virtual
/// children.
class BoundarySupport {
public:
    inline static const Colors::RgbColor DEFAULT_COLOR{0, 0, 0};

    // Settings. They count for lines that are made from then on.
    bool between = false;
    bool header = true;
    bool footer = true;
    uint32_t thickness = 2;
    Colors::RgbColor color = DEFAULT_COLOR;
    SharedDataPointer<Element> custom;  // takes the place of colour and thickness

    size_t Stride() const { return between ? 2 : 1; }
    bool IsLine(size_t virtualIndex) const {
        return between && virtualIndex % 2 == (header ? 0u : 1u);
    }
    size_t ToVirtual(size_t index) const { return between ? 2 * index + header : index; }
    /// The index of an item among the items, or of a line among the lines.
    size_t FromVirtual(size_t virtualIndex) const { return virtualIndex / Stride(); }
    size_t CountWithLines(size_t items) const {
        return between && (items > 0 || header) ? 2 * items + header + footer - 1 : items;
    }

    void BeginLoad() { skips_ = between ? header + footer : 0; }
    /// Whether a load may end after this number of virtual children. Its last one is a line exactly
    /// when there is a footer.
    bool MayEndAfter(size_t measured);

    /// Null for a line that was not made yet.
    UIComponent* Get(size_t index) const {
        return index < lines_.size() ? lines_[index].get() : nullptr;
    }
    /// Makes one more line, for a list that runs along the axis.
    UIComponent* Make(LayoutAxis axis);
    /// Hides the lines that this number of items leaves unused.
    void HideUnused(size_t items);
    /// Whether the lines show an element that has been destroyed.
    bool HaveLostElement() const {
        return !lines_.empty() && lines_.front()->GetBackground() == nullptr;
    }
    std::vector<std::unique_ptr<UIComponent>> TakeAll() { return std::exchange(lines_, {}); }

private:
    ShapeElement plain_;
    std::vector<std::unique_ptr<UIComponent>> lines_;
    int skips_ = 0;
};

}  // namespace KIVO::QOR
