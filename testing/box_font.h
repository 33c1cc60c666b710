#pragma once

#include <cstdio>
#include <cstdlib>
#include <memory>
#include <vector>

#include "platform/font/minikin_font_utils.h"
#include "platform/minikin/FontFamily.h"

namespace KIVO::QOR::Testing {

/// Returns a variable font with the single letter A. That is a box on the baseline, 0.4 em wide and
/// 0.7 em high, with an advance of 0.5 em. In weight 900, the box and its advance are 0.4 em wider.
inline std::shared_ptr<minikin::FontFamily> MakeBoxFamily() {
    const sk_sp<SkData> data = SkData::MakeFromFileName("testing/variable_box.ttf");
    if (data == nullptr) {
        std::fputs("testing/variable_box.ttf is missing: run tests in the source folder\n", stderr);
        std::abort();
    }
    const auto buffer = std::make_shared<FontDataBuffer>(data->data(), data->size());
    buffer->BuildCustomSkTypeface(data, /*axes=*/{}, /*index=*/0);
    const auto info = std::make_shared<CustomFontInfo>(
        buffer, /*weight=*/400, /*italic=*/0, /*index=*/0, std::vector<minikin::FontVariation>());
    const std::unique_ptr<minikin::Font> font(
        reinterpret_cast<minikin::Font*>(MinikinFontUtils::BuildCustomMinikinFont(info)));
    return std::make_shared<minikin::FontFamily>(
        /*localeListId=*/0, minikin::FamilyVariant::DEFAULT, std::vector<minikin::Font>{*font},
        /*isCustomFallback=*/false);
}

}  // namespace KIVO::QOR::Testing
