#pragma once

#include "qor/element/shape_element.h"
#include "qor/element/state_element.h"

namespace KIVO::QOR {

/// The default element of a button's box and of a switch's track: a shape that has one colour while
/// the button is checked, and another while it is not.
class CheckedShapes {
public:
    CheckedShapes(ShapeElement::Shape shape, const Colors::RgbColor& on,
                  const Colors::RgbColor& off, float cornerRadius = 0) {
        for (ShapeElement* element : {&on_, &off_}) {
            element->SetShape(shape);
            element->SetColor(element == &on_ ? on : off);
            element->SetCornerRadius(cornerRadius);
        }
        states_.AddState({.required = STATE_CHECKED}, &on_);
        states_.AddState(UIComponentStateMask::ANY_STATE, &off_);
    }

    Element* Get() { return &states_; }

private:
    ShapeElement on_;
    ShapeElement off_;
    StateElement states_;
};

}  // namespace KIVO::QOR
