/*
 * Wraps typefaces in minikin fonts that take their style from the font info, either by value or on
 * the heap behind an integer handle.
 */
#include "platform/font/minikin_font_utils.h"

namespace KIVO::QOR {

minikin::Font MinikinFontUtils::MakeFont(const std::shared_ptr<QORMinikinFont>& typeface) {
    return minikin::Font::Builder(typeface)
        .setStyle(typeface->GetInfo()->GetStyle().ToMinikin())
        .build();
}

int64_t MinikinFontUtils::BuildCustomMinikinFont(
    const std::shared_ptr<const CustomFontInfo>& info) {
    // Checked now, because QORMinikinFont opens its face only later.
    if (!info || !info->HasFont()) {
        return 0;
    }
    return reinterpret_cast<int64_t>(
        new minikin::Font(MakeFont(std::make_shared<QORMinikinFont>(info))));
}

}  // namespace KIVO::QOR
