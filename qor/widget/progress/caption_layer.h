#pragma once

#include <optional>

#include "qor/text/label/text_layout.h"
#include "qor/text/ui_text_layer.h"

namespace KIVO::QOR {

/// A widget's own short text, such as a hint or the value on a thumb. Centred both ways at first.
class CaptionLayer : public UITextLayer {
public:
    /// Bits of the text alignment.
    enum Alignment : uint32_t {
        HORIZONTAL_CENTER = 0x08,
        TOP = 0x20,
        VERTICAL_CENTER = 0x40,
        BOTTOM = 0x80,
        VERTICAL_MASK = TOP | VERTICAL_CENTER | BOTTOM,
    };

    explicit CaptionLayer(uint32_t textSize);

    /// Moves the layer to `rect`, and lays its text out in there.
    void LayOut(const RectT<int>& rect, bool rtl);
    /// The size of the present text, in whole pixels. An empty text is a line high.
    SizeT<int> MeasureText(bool rtl);

private:
    TextLayout& Build(bool rtl);

    std::optional<TextLayout> textLayout_;
};

}  // namespace KIVO::QOR
