#pragma once

#include <memory>
#include <vector>

#include "platform/font/font_manager.h"
#include "platform/font/qor_minikin_font.h"
#include "platform/minikin/FontFamily.h"
#include "platform/minikin/MinikinPaint.h"
#include "qorcoreui_adapter/paint/qor_paint.h"

namespace KIVO::QOR::Testing {

/// DejaVu Sans with an advance of half an em for every glyph.
class FixedWidthFont : public QORMinikinFont {
public:
    FixedWidthFont() : QORMinikinFont(Load()) {}

    float GetHorizontalAdvance(uint32_t, const minikin::MinikinPaint& paint,
                               const minikin::FontFakery&) const override {
        return paint.size * paint.scaleX / 2;
    }
    /// Returns another ascent than the font metrics of the paint. So tests see which of the two a
    /// line uses.
    void GetFontExtent(minikin::MinikinExtent* extent, const minikin::MinikinPaint& paint,
                       const minikin::FontFakery&) const override {
        *extent = {.ascent = -paint.size, .descent = 0};
    }

private:
    static std::shared_ptr<const CustomFontInfo> Load() {
        const sk_sp<SkData> data =
            SkData::MakeFromFileName("/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf");
        const auto buffer = std::make_shared<FontDataBuffer>(data->data(), data->size());
        buffer->BuildCustomSkTypeface(data, /*axes=*/{}, /*index=*/0);
        return std::make_shared<CustomFontInfo>(buffer, /*weight=*/400, /*italic=*/0, /*index=*/0,
                                                std::vector<minikin::FontVariation>());
    }
};

/// Returns a paint for tests of text logic. Its size is 20, and every glyph has an advance of 10
/// pixels. There are glyphs for Latin, Hebrew and Arabic letters and the most common emoji. "fi" is
/// one glyph, and pairs such as "AV" are kerned.
inline QORPaint MakeFixedWidthPaint() {
    std::vector<minikin::Font> fonts{
        minikin::Font::Builder(std::make_shared<FixedWidthFont>()).build()};
    const auto family = std::make_shared<minikin::FontFamily>(
        /*localeListId=*/0, minikin::FamilyVariant::DEFAULT, std::move(fonts),
        /*isCustomFallback=*/false);
    const std::unique_ptr<Font> font(
        FontManager::CreateFontFromFamilies({family}, /*weight=*/400, /*italic=*/0));
    QORPaint paint;
    paint.SetFont(font.get());
    paint.SetTextSize(20);
    return paint;
}

}  // namespace KIVO::QOR::Testing
