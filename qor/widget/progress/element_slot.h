#pragma once

#include <memory>
#include <optional>

#include "qor/element/shape_element.h"
#include "qor/layer/ui_element_layer.h"

namespace KIVO::QOR {

class UIComponent;

/// Null for no element, and for one that is no shape.
ShapeElement* AsShape(Element* element);

/// The size of an element's bounds. `fallback` stands for a side that is not set, and for both
/// without an element.
SizeT<int> GetBoundsSize(const Element* element, int fallback);
/// The same for their right and bottom edge.
SizeT<int> GetBoundsExtent(const Element* element, int fallback);

template <typename T>
RectT<T> Transposed(const RectT<T>& rect) {
    return {rect.y, rect.x, rect.height, rect.width};
}

/// A layer of a widget, and the default element that the widget owns until another is shown.
class ElementSlot {
public:
    /// Null only where the widget has taken it away.
    std::unique_ptr<UIElementLayer> layer = std::make_unique<UIElementLayer>();

    Element* GetElement() const { return layer != nullptr ? layer->GetElement() : nullptr; }
    /// Null once it was replaced.
    ShapeElement* GetDefault() const { return default_.get(); }
    /// In the state and direction of `owner`.
    void Show(Element* element, const UIComponent& owner);
    void ShowDefault(std::unique_ptr<ShapeElement> element, const UIComponent& owner);

    /// Gives the element, if there is one, bounds that are the widget's and not the application's.
    void WriteBounds(const RectT<int>& bounds);
    /// Swaps the axes of such bounds, and leaves any others alone.
    void TransposeWrittenBounds();

private:
    std::unique_ptr<ShapeElement> default_;
    std::optional<RectT<int>> writtenBounds_;
};

}  // namespace KIVO::QOR
