#pragma once

#include <string>

#include "qor/editing/text_field_input_data_channel.h"
#include "qor/editing/ui_text_field.h"
#include "qor/event/key_event.h"
#include "qor/text/ui_text_layer.h"
#include "testing/box_paint.h"
#include "testing/input_fixture.h"

namespace KIVO::QOR {

/// A window for text fields. 1 vp is 1 pixel. Each A is 10 pixels wide, in a line of 20 pixels.
class FieldFixture : public InputFixture {
protected:
    /// The frame of a field. It is as high as one line of text and the basement, the line that a
    /// field can draw below its text.
    inline static const RectT<int> FIELD{20, 80, 160, 20 + UITextField::BASEMENT_HEIGHT};

    /// Removes the host functions that the test has given to the input method.
    ~FieldFixture() override { *UIInputMethodWrapper::GetInstance()->GetCallback() = {}; }

    /// Adds a field to the root and lays it out. The test may release it.
    HostOwned<UITextField>& AddField(const std::u16string& text, const RectT<int>& frame = FIELD) {
        QORPaint& paint = Make<QORPaint>(Testing::MakeBoxPaint());
        paint.SetTextSize(20);
        auto& field = Make<HostOwned<UITextField>>(new UITextField(&paint));
        field->GetTextLayer()->SetFontPaddingStrategy(FontPaddingStrategy::NONE);
        field->SetText(text);
        Place(root_, *field, frame);
        Draw();
        return field;
    }

    /// Presses and releases a key.
    void Press(int32_t code, char character = 0) {
        KeyEvent event = KeyEvent::obtain(KeyEvent::KEY_DOWN, code);
        event.character = character;
        root_.DispatchKeyEvent(event);
        event.action = KeyEvent::KEY_UP;
        root_.DispatchKeyEvent(event);
    }

    static std::pair<int, int> SelectionOf(UIText& text) {
        return {text.GetSelectionStart(), text.GetSelectionEnd()};
    }
};

}  // namespace KIVO::QOR
