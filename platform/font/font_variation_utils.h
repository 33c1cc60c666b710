#pragma once

#include <string>
#include <unordered_set>
#include <vector>

#include "platform/minikin/FontVariation.h"

namespace KIVO::QOR {

/// The axes of variable fonts that the engine knows by name.
struct FontVariationAxis {
    static constexpr const char* FONT_VARIATION_WEIGHT_TAG = "wght";
    static constexpr const char* FONT_VARIATION_ITALIC_TAG = "ital";

    /// The number of a tag of four letters.
    static constexpr minikin::AxisTag ToTag(const char* letters) {
        minikin::AxisTag tag = 0;
        for (int i = 0; i < 4; ++i) {
            tag = tag << 8 | static_cast<unsigned char>(letters[i]);
        }
        return tag;
    }
};

/// Settings of variable fonts as text, for example "'wght' 650, 'ital' 1".
class FontVariationUtils {
public:
    /// Quotes may be single, double or absent. Entries that cannot be read are left out.
    static std::vector<minikin::FontVariation> GetFontVariationAxis(const std::string& settings);

    static std::string ToFontVariationSettings(const std::vector<minikin::FontVariation>& axes);

    /// Tags as four letters each, in alphabetical order.
    static std::vector<std::string> ToFontVariationTag(
        const std::unordered_set<minikin::AxisTag>& tags);
};

}  // namespace KIVO::QOR
