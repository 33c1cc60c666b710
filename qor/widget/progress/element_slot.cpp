#include "qor/widget/progress/element_slot.h"

#include <limits>
#include <utility>

#include "qor/component/ui_component.h"

namespace KIVO::QOR {

namespace {

/// Returns whether the width or the height of an element's bounds was set. `start` is the x or the
/// y. A length that was not set is the largest int, or ends there.
bool IsLengthSet(int start, int length) {
    constexpr int NOT_SET = std::numeric_limits<int>::max();
    return length != NOT_SET && int64_t{start} + length < NOT_SET;
}

RectT<int> GetBoundsOf(const Element* element) {
    return element != nullptr ? element->GetBounds() : Element::DEFAULT_BOUNDS_RECT;
}

}  // namespace

ShapeElement* AsShape(Element* element) {
    if (element == nullptr || element->GetType() != Element::TYPE_SHAPE) {
        return nullptr;
    }
    // An ElementWrapper around a shape has the type of a shape too.
    return static_cast<ShapeElement*>(const_cast<Element*>(element->Unwrap()));
}

SizeT<int> GetBoundsSize(const Element* element, int fallback) {
    const RectT<int> bounds = GetBoundsOf(element);
    return {IsLengthSet(bounds.x, bounds.width) ? bounds.width : fallback,
            IsLengthSet(bounds.y, bounds.height) ? bounds.height : fallback};
}

SizeT<int> GetBoundsEnd(const Element* element, int fallback) {
    return GetBoundsEnd(GetBoundsOf(element), fallback);
}

SizeT<int> GetBoundsEnd(const RectT<int>& bounds, int fallback) {
    return {IsLengthSet(bounds.x, bounds.width) ? bounds.Right() : fallback,
            IsLengthSet(bounds.y, bounds.height) ? bounds.Bottom() : fallback};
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
        // If the default was deleted above, the layer is empty already, but not redrawn.
        layer->Invalidate();
    }
    return true;
}

void ElementSlot::ShowDefault(std::unique_ptr<ShapeElement> element, const UIComponent& owner) {
    default_ = std::move(element);
    Show(default_.get(), owner);
}

RectT<int> ElementSlot::GetApplicationBounds() const {
    const RectT<int> bounds = GetBoundsOf(GetElement());
    // Other bounds than those of WriteBounds come from the application.
    return bounds == writtenBounds_ ? applicationBounds_ : bounds;
}

void ElementSlot::WriteBounds(const RectT<int>& bounds) {
    if (Element* element = GetElement()) {
        applicationBounds_ = GetApplicationBounds();
        writtenBounds_ = bounds;
        element->SetBounds(bounds);
    }
}

}  // namespace KIVO::QOR
