#pragma once

#include <memory>
#include <string>
#include <vector>

#include "gmock/gmock.h"
#include "qor/element/element.h"
#include "qor/text/paragraph/const_layout.h"
#include "qor/text/rich/rich_text.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "testing/fixed_width_paint.h"

namespace KIVO::QOR {

/// Right-to-left letters, spelled out so that an editor does not reorder the tests.
#define ALEF u"\u05D0"
#define BET u"\u05D1"
#define GIMEL u"\u05D2"
#define SMILEY u"\U0001F600"
/// Arabic words, whose letters join. In the middle of the first word, lam and alef become one
/// glyph.
#define ARABIC_PEACE u"\u0633\u0644\u0627\u0645"
#define ARABIC_HOUSE u"\u0628\u064A\u062A"

/// Fills its bounds with green.
class GreenElement : public Element {
public:
    GreenElement(int width, int height) { SetBounds({0, 0, width, height}); }

    std::shared_ptr<IElementRenderPlugin> CreateElementRenderPlugin() override {
        return std::make_shared<Plugin>();
    }

private:
    struct Plugin : IElementRenderPlugin {
        void DrawElement(CanvasHolder& holder, const IElement*, int width, int height) override {
            Brush brush;
            brush.SetColor(SK_ColorGREEN);
            holder.DrawRect(RectT<int>(0, 0, width, height).ToRect(), brush);
        }
    };
};

/// Has a ConstLayout that allows several lines. Every glyph is 10 pixels wide. The first AddStyle
/// makes the text a rich text.
class LayoutFixture : public testing::Test {
protected:
    // These alignments follow the direction of the line.
    static constexpr uint32_t ALIGN_START = TEXT_RELATIVE | QORPaint::ALIGN_LEFT;
    static constexpr uint32_t ALIGN_END = TEXT_RELATIVE | QORPaint::ALIGN_RIGHT;

    LayoutFixture() {
        paint_.SetMultipleLine(true);
        layout_.SetPaint(&paint_);
        layout_.SetText(&text_);
    }

    void LayOut(const std::u16string& text, float width) {
        text_ = text;
        styles_.clear();
        layout_.SetRichText(nullptr);
        layout_.SetWidthLimit(width);
        layout_.DoLayout(/*measureParagraphs=*/true, /*makeLines=*/true);
    }

    /// Adds a style to the text of the last LayOut, and lays the text out again.
    template <typename Style, typename... Arguments>
    Style& AddStyle(uint32_t start, uint32_t end, Arguments... arguments) {
        if (styles_.empty()) {
            richText_ = RichText(text_);
            layout_.SetRichText(&richText_);
        }
        auto style = std::make_shared<Style>(arguments...);
        styles_.push_back(style);
        richText_.SetRichStyle(style.get(), start, end);
        layout_.DoLayout(/*measureParagraphs=*/true, /*makeLines=*/true);
        return *style;
    }

    /// Returns the lines as they are shown, with a bar between them. An image or an ellipsis is one
    /// character, followed by a dot for each further character that it replaces.
    std::u16string Lines() const {
        std::u16string all;
        for (const LineInfo& line : layout_.GetLineInfos()) {
            all += layout_.GetDisplayText().substr(line.start, line.end - line.start) + u'|';
        }
        std::ranges::replace(all, u'\uFEFF', u'.');
        return all.substr(0, all.size() - 1);
    }

    /// Returns the x of the cursor at each offset, with the end of the text.
    std::vector<float> CursorXs() const {
        std::vector<float> xs;
        for (uint32_t offset = 0; offset <= text_.size(); ++offset) {
            xs.push_back(layout_.GetCursorXPosByOffset(offset));
        }
        return xs;
    }

    QORPaint paint_ = Testing::MakeFixedWidthPaint();
    std::u16string text_;
    RichText richText_;
    std::vector<std::shared_ptr<RichStyle>> styles_;
    ConstLayout layout_;
};

}  // namespace KIVO::QOR
