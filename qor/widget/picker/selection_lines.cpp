/*
 * Keeps up to two element layers on an owner component and positions them against a wheel's
 * selected row. SetElements creates, updates or removes each layer through SetElement, and a null
 * pointer stands for an absent line, which Raise and Place skip. Place takes the sizes from the
 * elements, so new elements need a new call.
 */
#include "qor/widget/picker/selection_lines.h"

#include "qor/widget/picker/ui_picker.h"
#include "qor/widget/progress/element_slot.h"

namespace KIVO::QOR {

SelectionLines::SelectionLines(UIComponent& owner) : owner_(owner) {}

// Defined here because the header only forward-declares UIElementLayer, and unique_ptr needs the
// complete type to delete it.
SelectionLines::~SelectionLines() = default;

void SelectionLines::SetElements(Element* top, Element* bottom) {
    SetElement(top_, top);
    SetElement(bottom_, bottom);
}

void SelectionLines::SetElement(std::unique_ptr<UIElementLayer>& line, Element* element) {
    if (element == nullptr) {
        if (line != nullptr) {
            // The owner got this layer by reference, so it must let go before the layer is
            // destroyed.
            owner_.RemoveLayer(*line);
            line.reset();
        }
        return;
    }
    // An existing layer is reused, without being added a second time.
    if (line == nullptr) {
        line = std::make_unique<UIElementLayer>();
        owner_.AddLayer(*line);
    }
    line->SetElement(element, owner_.GetComponentState(), owner_.GetLayoutDirection());
}

Element* SelectionLines::GetTopElement() const {
    return top_ != nullptr ? top_->GetElement() : nullptr;
}

Element* SelectionLines::GetBottomElement() const {
    return bottom_ != nullptr ? bottom_->GetElement() : nullptr;
}

void SelectionLines::Raise() {
    for (UIElementLayer* line : {top_.get(), bottom_.get()}) {
        if (line != nullptr) {
            owner_.RemoveLayer(*line);
            owner_.AddLayer(*line);
        }
    }
}

void SelectionLines::Place(const UIPicker& wheel) {
    for (UIElementLayer* line : {top_.get(), bottom_.get()}) {
        if (line == nullptr) {
            continue;
        }
        // A line ends at the right and the lower edge of its element's bounds.
        const int height = GetBoundsEnd(line->GetElement(), DEFAULT_HEIGHT).height;
        // The height comes first because centring on the row's edge depends on it.
        const Vector2<int> corner = wheel.GetLinePosition(height, line == top_.get());
        line->SetPosition(corner.x, corner.y);
        line->SetWidth(GetBoundsEnd(line->GetElement(), owner_.GetContentWidth()).width);
        line->SetHeight(height);
    }
}

}  // namespace KIVO::QOR
