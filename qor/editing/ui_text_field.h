#pragma once

#include "qor/label/ui_text.h"

namespace KIVO::QOR {

/// A text that is editable from the start, with room for a line below it: the basement.
class UITextField : public UIText {
    QOR_TYPE(UITextField, UIText)

public:
    static constexpr int BASEMENT_HEIGHT = 5;

    /// The field owns the editor, and makes one when it is given none.
    explicit UITextField(QORPaint* paint = nullptr, UITextFieldHelper* editor = nullptr);

    std::string GetClassName() const override { return "UITextField"; }

    /// The element stays with the caller. It may be null, or end before the field.
    void SetBasement(Element* element);
    Element* GetBasement() const;

    void OnLayout(const RectT<int>& rect) override;
    int GetAdditivePaddingBottom() const override { return BASEMENT_HEIGHT; }
    /// Despite its name, does nothing: a field scrolls instead.
    void SetEllipsize(int /*mode*/) override {}

    /// The properties of a text, then those of a field.
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;

private:
    UIElementLayer* basementLayer_ = nullptr;  // ends with the component's layers
};

}  // namespace KIVO::QOR
