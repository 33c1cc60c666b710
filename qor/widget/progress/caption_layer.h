#pragma once

#include <optional>

#include "qor/text/label/text_layout.h"
#include "qor/text/ui_text_layer.h"

namespace KIVO::QOR {

/// Shows a short text of a widget, such as a hint or the value on a thumb. The text is centred both
/// ways by default.
class CaptionLayer : public UITextLayer {
public:
    /// The bits for SetTextAlignment.
    enum Alignment : uint32_t {
        HORIZONTAL_CENTER = 0x08,
        TOP = 0x20,
        VERTICAL_CENTER = 0x40,
        BOTTOM = 0x80,
        VERTICAL_MASK = TOP | VERTICAL_CENTER | BOTTOM,
    };

    explicit CaptionLayer(uint32_t textSize);

    /// Moves the layer to `rect`, and lays out its text in there.
    void LayOut(const RectT<int>& rect, bool rtl);
    /// Returns the size of the text in whole pixels. An empty text is as high as a line.
    SizeT<int> MeasureText(bool rtl);

private:
    /// Lays out the text for the present width of the layer.
    TextLayout& Build(bool rtl);

    std::optional<TextLayout> textLayout_;
};

}  // namespace KIVO::QOR
