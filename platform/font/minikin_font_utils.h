#pragma once

#include <cstdint>
#include <memory>

#include "platform/font/qor_minikin_font.h"
#include "platform/minikin/Font.h"

namespace KIVO::QOR {

class MinikinFontUtils {
public:
    /// In the style that the typeface's information tells.
    static minikin::Font MakeFont(const std::shared_ptr<QORMinikinFont>& typeface);

    /// A new minikin::Font as the handle of a raw font: deleting it releases all that it holds. 0
    /// when its bytes were no font.
    static int64_t BuildCustomMinikinFont(const std::shared_ptr<const CustomFontInfo>& info);
};

}  // namespace KIVO::QOR
