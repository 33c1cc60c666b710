#pragma once

#include "qor/label/ui_text.h"

namespace KIVO::QOR {

/// A text that is editable from the start. It can draw an element as a line below the text: the
/// basement.
class UITextField : public UIText {
    QOR_TYPE(UITextField, UIText)

public:
    static constexpr int BASEMENT_HEIGHT = 5;  ///< In pixels.

    /// See UIText for `paint`. The field owns `editor`, and creates one if that is null.
    explicit UITextField(QORPaint* paint = nullptr, UITextFieldHelper* editor = nullptr);

    std::string GetClassName() const override { return "UITextField"; }

    /// Sets the element of the basement; null removes it. The caller keeps owning the element, and
    /// may destroy it before the field.
    void SetBasement(Element* element);
    Element* GetBasement() const;

    void OnLayout(const RectT<int>& rect) override;
    /// Leaves space for a basement, even if there is none.
    int GetAdditivePaddingBottom() const override { return BASEMENT_HEIGHT; }
    /// Despite its name, does nothing: a field scrolls instead.
    void SetEllipsize(int /*mode*/) override {}

    /// Applies the properties of a text, and then the basement.
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;

private:
    UIElementLayer* basementLayer_ = nullptr;  // deleted with the component's layers
};

}  // namespace KIVO::QOR
