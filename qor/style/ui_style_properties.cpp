#include "qor/style/ui_style_properties.h"

#include "base/text_utils.h"
#include "platform/font/font_manager.h"

namespace KIVO::QOR::UIStyles {

std::unique_ptr<Font> CreateRegularFont(const std::u16string& family) {
    constexpr int REGULAR = 400;
    constexpr int UPRIGHT = 0;
    const std::string name = TextUtils::U16ToString(family, TextUtils::U16_CONVERSION_ERROR);
    return std::unique_ptr<Font>(FontManager::CreateFont(name, REGULAR, UPRIGHT));
}

}  // namespace KIVO::QOR::UIStyles
