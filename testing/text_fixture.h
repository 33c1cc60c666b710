#pragma once

#include <algorithm>
#include <string>

#include "qor/label/ui_text.h"
#include "qor/text/ui_text_layer.h"
#include "testing/box_paint.h"
#include "testing/root_fixture.h"

namespace KIVO::QOR {

/// A white window of 200 x 200 pixels for texts that are easy to measure. A line is 20 pixels high.
/// Each letter A is a box: it takes up 10 pixels of the line, and its ink is the first 8 of them,
/// from 2 to 16 pixels below the top of the line.
class TextFixture : public RootFixture {
protected:
    static constexpr int WINDOW = 200;
    /// A frame in the top left corner of the window that is as large as its text.
    inline static const RectT<int> WRAPPED{0, 0, MATCH_CONTENT, MATCH_CONTENT};

    TextFixture() : RootFixture(WINDOW, WINDOW) {}

    static std::u16string RepeatA(size_t count) { return std::u16string(count, u'A'); }
    static Colors::RgbColor Rgb(SkColor argb) { return Colors::RgbColor::FromArgbInt(argb); }

    /// Creates a black text of one line that lives as long as the fixture. It has no parent.
    template <typename Text = UIText>
    Text& MakeText(const std::u16string& source) {
        QORPaint& paint = Make<QORPaint>(Testing::MakeBoxPaint());
        paint.SetTextSize(20);
        paint.SetColor(SK_ColorBLACK);
        Text& text = Make<Text>(&paint);
        text.GetTextLayer()->SetFontPaddingStrategy(FontPaddingStrategy::NONE);
        text.SetText(source);
        return text;
    }

    /// Creates a text like MakeText, and places it in the root.
    template <typename Text = UIText>
    Text& AddText(const std::u16string& source, const RectT<int>& frame = WRAPPED) {
        Text& text = MakeText<Text>(source);
        Place(root_, text, frame);
        return text;
    }

    /// Draws a frame, and returns the rectangle around all pixels of `color`.
    RectT<int> GetInkBounds(SkColor color = SK_ColorBLACK) {
        Draw();
        // Begins as an empty rectangle, which each pixel of the colour extends.
        Sides ink{/*left=*/WINDOW, /*top=*/WINDOW, /*right=*/0, /*bottom=*/0};
        for (int y = 0; y < WINDOW; ++y) {
            for (int x = 0; x < WINDOW; ++x) {
                if (received.At(x, y) == color) {
                    ink = {std::min(ink.left, x), std::min(ink.top, y), std::max(ink.right, x + 1),
                           y + 1};
                }
            }
        }
        return ink.right == 0
                   ? RectT<int>()
                   : RectT<int>(ink.left, ink.top, ink.right - ink.left, ink.bottom - ink.top);
    }
};

}  // namespace KIVO::QOR
