#include "qor/widget/progress/element_slot.h"

#include <limits>
#include <utility>

#include "qor/component/ui_component.h"

namespace KIVO::QOR {

namespace {

/// Returns whether a side of an element's bounds was set. Bounds that were not set end at the
/// largest int, wherever they start.
bool IsSideSet(int start, int side) {
    constexpr int NOT_SET = std::numeric_limits<int>::max();
    return side != NOT_SET && int64_t{start} + side < NOT_SET;
}

RectT<int> GetBoundsOf(const Element* element) {
    return element != nullptr ? element->GetBounds() : Element::DEFAULT_BOUNDS_RECT;
}

}  // namespace

ShapeElement* AsShape(Element* element) {
    if (element == nullptr || element->GetType() != Element::TYPE_SHAPE) {
        return nullptr;
    }
    return static_cast<ShapeElement*>(const_cast<Element*>(element->Unwrap()));
}

SizeT<int> GetBoundsSize(const Element* element, int fallback) {
    const RectT<int> bounds = GetBoundsOf(element);
    return {IsSideSet(bounds.x, bounds.width) ? bounds.width : fallback,
            IsSideSet(bounds.y, bounds.height) ? bounds.height : fallback};
}

SizeT<int> GetBoundsExtent(const Element* element, int fallback) {
    return GetBoundsExtent(GetBoundsOf(element), fallback);
}

SizeT<int> GetBoundsExtent(const RectT<int>& bounds, int fallback) {
    return {IsSideSet(bounds.x, bounds.width) ? bounds.Right() : fallback,
            IsSideSet(bounds.y, bounds.height) ? bounds.Bottom() : fallback};
}

bool ElementSlot::Show(Element* element, const UIComponent& owner) {
    if (element == GetElement()) {
        return false;
    }
    thickness.reset();
    writtenBounds_.reset();
    if (element != default_.get()) {
        default_.reset();
    }
    layer->SetElement(element, owner.GetComponentState(), owner.GetLayoutDirection());
    if (element == nullptr) {
        layer->Invalidate();  // deleting the default has emptied the layer without a redraw
    }
    return true;
}

void ElementSlot::ShowDefault(std::unique_ptr<ShapeElement> element, const UIComponent& owner) {
    default_ = std::move(element);
    Show(default_.get(), owner);
}

RectT<int> ElementSlot::GetBounds() const {
    const RectT<int> bounds = GetBoundsOf(GetElement());
    return bounds == writtenBounds_ ? applicationBounds_ : bounds;
}

void ElementSlot::WriteBounds(const RectT<int>& bounds) {
    if (Element* element = GetElement()) {
        applicationBounds_ = GetBounds();
        writtenBounds_ = bounds;
        element->SetBounds(bounds);
    }
}

}  // namespace KIVO::QOR
