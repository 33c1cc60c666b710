#pragma once

#include <string>

#include "qor/editing/text_field_input_data_channel.h"
#include "qor/editing/ui_text_field.h"
#include "qor/text/ui_text_layer.h"
#include "testing/box_paint.h"
#include "testing/input_fixture.h"

namespace KIVO::QOR {

/// Text fields with round numbers, in which a vp is a pixel: an A is 10 wide and 20 high.
class FieldFixture : public InputFixture {
protected:
    /// Just as high as its line and the basement.
    inline static const RectT<int> FIELD{20, 80, 160, 25};

    ~FieldFixture() override { *UIInputMethodWrapper::GetInstance()->GetCallback() = {}; }

    /// Laid out in the root. The test may release it.
    HostOwned<UITextField>& AddField(const std::u16string& source,
                                     const RectT<int>& frame = FIELD) {
        QORPaint& paint = Make<QORPaint>(Testing::MakeBoxPaint());
        paint.SetTextSize(20);
        auto& field = Make<HostOwned<UITextField>>(new UITextField(&paint));
        field->GetTextLayer()->SetFontPaddingStrategy(FontPaddingStrategy::NONE);
        field->SetText(source);
        Place(root_, *field, frame);
        Draw();
        return field;
    }

    static std::pair<int, int> SelectionOf(UIText& text) {
        return {text.GetSelectionStart(), text.GetSelectionEnd()};
    }
};

}  // namespace KIVO::QOR
