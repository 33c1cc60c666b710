#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <utility>

#include "platform/minikin/FamilyVariant.h"
#include "platform/minikin/FontCollection.h"
#include "platform/minikin/FontStyle.h"

namespace minikin {

/// The fonts, style and spacing of a text.
struct MinikinPaint {
    /// With a null or empty collection, text has no glyphs and no width.
    explicit MinikinPaint(std::shared_ptr<FontCollection> collection)
        : font(std::move(collection)) {}

    float size = 0;  ///< Pixels.
    float scaleX = 1;
    float skewX = 0;            ///< Negative values lean to the right.
    float letterSpacing = 0;    ///< In ems of `size * scaleX`; half on either side of each letter.
    float wordSpacing = 0;      ///< Pixels, added to each U+0020.
    uint32_t fontFlags = 0;     ///< Only passed on to MinikinFont.
    uint32_t localeListId = 0;  ///< From registerLocaleList(), or 0 for none.
    FontStyle fontStyle;
    FamilyVariant familyVariant = FamilyVariant::DEFAULT;
    /// OpenType features, separated by commas: "smcp, liga=0". Invalid entries are ignored.
    std::string fontFeatureSettings;
    std::shared_ptr<FontCollection> font;  ///< All fonts that the text may use.
};

}  // namespace minikin
