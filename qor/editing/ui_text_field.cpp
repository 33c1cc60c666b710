/*
 * Gives a text its editable, focusable and scrollable state at construction, and draws an optional
 * element below its last line. The element sits in a layer that exists only while a basement is
 * set. SetBasement creates or deletes that layer, then requests a layout, in which OnLayout places
 * it.
 */
#include "qor/editing/ui_text_field.h"

#include <utility>

#include "qor/layer/ui_element_layer.h"
#include "qor/text/ui_text_layer.h"

namespace KIVO::QOR {

UITextField::UITextField(QORPaint* paint, UITextFieldHelper* editor) : UIText(paint, editor) {
    SetClassName("UITextField");
    SetEditable(true);
    SetClickable(true);
    SetScrollable(true);
    SetFocusable(FOCUSABLE);
    SetFocusableInTouchMode(true);
    SetTextSelectable(true);
    SetFocusedEffect(false);
}

void UITextField::SetBasement(Element* element) {
    if (element != nullptr) {
        if (basementLayer_ == nullptr) {
            basementLayer_ = new UIElementLayer;
            AddLayer(*basementLayer_);
        }
        basementLayer_->SetElement(element, GetComponentState(), GetLayoutDirection());
    } else if (basementLayer_ != nullptr) {
        RemoveLayer(*basementLayer_);
        // The layer is removed first, so that the component holds no deleted layer. The null left
        // behind is what GetBasement and OnLayout test for.
        delete std::exchange(basementLayer_, nullptr);
    }
    LayoutAndRedraw();
}

Element* UITextField::GetBasement() const {
    return basementLayer_ != nullptr ? basementLayer_->GetElement() : nullptr;
}

void UITextField::OnLayout(const RectT<int>& rect) {
    UIText::OnLayout(rect);
    if (basementLayer_ == nullptr) {
        return;
    }
    // The basement lies directly below the last line. An empty text has none.
    const RectT<int> text = GetActualTextRect();
    const int top = GetHeight() - GetTextToBottomSpace() - GetContentTop();  // in the content
    basementLayer_->SetRect(
        {text.x, top, GetTextLayer()->GetWidth(), text.height > 0 ? BASEMENT_HEIGHT : 0});
}

}  // namespace KIVO::QOR
