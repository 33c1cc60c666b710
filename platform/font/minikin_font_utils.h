#pragma once

#include <cstdint>
#include <memory>

#include "platform/font/qor_minikin_font.h"
#include "platform/minikin/Font.h"

namespace KIVO::QOR {

/// Makes fonts for text layout.
class MinikinFontUtils {
public:
    /// Creates a font with the style that `typeface->GetInfo()` has.
    static minikin::Font MakeFont(const std::shared_ptr<QORMinikinFont>& typeface);

    /// Creates a minikin::Font and returns its handle. The caller deletes the font. Returns 0 if
    /// `info` is null or its bytes are not a font.
    static int64_t BuildCustomMinikinFont(const std::shared_ptr<const CustomFontInfo>& info);
};

}  // namespace KIVO::QOR
