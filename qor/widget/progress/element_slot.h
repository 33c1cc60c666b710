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
/// The right and bottom edge of an element's bounds, with `fallback` as in GetBoundsSize.
SizeT<int> GetBoundsExtent(const Element* element, int fallback);
SizeT<int> GetBoundsExtent(const RectT<int>& bounds, int fallback);

template <typename T>
RectT<T> Transposed(const RectT<T>& rect) {
    return {rect.y, rect.x, rect.height, rect.width};
}

/// A layer of a widget, and the default element that the widget owns until another is shown.
///
/// The widget may write the bounds of the element, and still knows those that it was given with.
class ElementSlot {
public:
    /// Null only where the widget has taken it away.
    std::unique_ptr<UIElementLayer> layer = std::make_unique<UIElementLayer>();

    Element* GetElement() const { return layer != nullptr ? layer->GetElement() : nullptr; }
    /// Null once it was replaced.
    ShapeElement* GetDefault() const { return default_.get(); }
    /// In the state and direction of `owner`. False for the element that it shows already.
    bool Show(Element* element, const UIComponent& owner);
    void ShowDefault(std::unique_ptr<ShapeElement> element, const UIComponent& owner);

    /// The application's own.
    RectT<int> GetBounds() const;
    void WriteBounds(const RectT<int>& bounds);

    /// Takes the place of what the bounds say, until another element is shown.
    std::optional<int> thickness;

private:
    std::unique_ptr<ShapeElement> default_;
    RectT<int> ownBounds_;
    std::optional<RectT<int>> writtenBounds_;
};

}  // namespace KIVO::QOR
