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

    /// Converts a tag of four letters to its number.
    static constexpr minikin::AxisTag ToTag(const char* letters) {
        minikin::AxisTag tag = 0;
        for (int i = 0; i < 4; ++i) {
            tag = tag << 8 | static_cast<unsigned char>(letters[i]);
        }
        return tag;
    }
};

/// Converts settings of variable fonts from and to text, for example "'wght' 650, 'ital' 1".
class FontVariationUtils {
public:
    /// Despite its name, reads the settings of all axes. Tags may have single, double or no quotes.
    /// Invalid settings are left out.
    static std::vector<minikin::FontVariation> GetFontVariationAxis(const std::string& settings);

    /// Returns the settings in the form of the example above.
    static std::string ToFontVariationSettings(const std::vector<minikin::FontVariation>& axes);

    /// Returns each tag as a text of four letters, in alphabetical order.
    static std::vector<std::string> ToFontVariationTag(
        const std::unordered_set<minikin::AxisTag>& tags);
};

}  // namespace KIVO::QOR
