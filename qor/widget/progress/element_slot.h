#pragma once

#include <memory>
#include <optional>

#include "qor/element/shape_element.h"
#include "qor/layer/ui_element_layer.h"

namespace KIVO::QOR {

class UIComponent;

/// Returns the element as a shape. Null if it is not a shape, or null itself.
ShapeElement* AsShape(Element* element);

/// Returns the width and the height of an element's bounds, with `fallback` in place of one that is
/// not set. A null element has no bounds set.
SizeT<int> GetBoundsSize(const Element* element, int fallback);
/// Returns the right and the bottom edge of an element's bounds, with `fallback` in place of one
/// that is not set.
SizeT<int> GetBoundsEnd(const Element* element, int fallback);
SizeT<int> GetBoundsEnd(const RectT<int>& bounds, int fallback);

/// Swaps the horizontal and the vertical axis.
template <typename T>
RectT<T> Transposed(const RectT<T>& rect) {
    return {rect.y, rect.x, rect.height, rect.width};
}

/// A layer of a widget, with the element that it shows. The slot owns the widget's default element,
/// and deletes it when another element is shown. The caller owns all others.
///
/// The widget may change the bounds of the element with WriteBounds. GetApplicationBounds still
/// returns those that the element had before.
class ElementSlot {
public:
    /// Null if the widget has removed its layer.
    std::unique_ptr<UIElementLayer> layer = std::make_unique<UIElementLayer>();

    Element* GetElement() const { return layer != nullptr ? layer->GetElement() : nullptr; }
    /// Returns null once another element has been shown.
    ShapeElement* GetDefault() const { return default_.get(); }
    /// Shows an element in the state and the layout direction of `owner`. Returns false if the slot
    /// shows it already.
    bool Show(Element* element, const UIComponent& owner);
    void ShowDefault(std::unique_ptr<ShapeElement> element, const UIComponent& owner);

    /// Returns the bounds that the application has set, not those of WriteBounds.
    RectT<int> GetApplicationBounds() const;
    void WriteBounds(const RectT<int>& bounds);

    /// Set by the widget if the thickness of its bar does not come from the bounds. Showing another
    /// element resets this.
    std::optional<int> thickness;

private:
    std::unique_ptr<ShapeElement> default_;
    RectT<int> applicationBounds_;             // before the last WriteBounds
    std::optional<RectT<int>> writtenBounds_;  // bounds of the last WriteBounds
};

}  // namespace KIVO::QOR
