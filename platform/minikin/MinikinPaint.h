#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <utility>

#include "platform/minikin/FamilyVariant.h"
#include "platform/minikin/FontCollection.h"
#include "platform/minikin/FontStyle.h"

namespace minikin {

/// How text is to look. An em is `size * scaleX`.
struct MinikinPaint {
    /// Text of a null or empty collection has neither glyphs nor advances.
    explicit MinikinPaint(std::shared_ptr<FontCollection> collection)
        : font(std::move(collection)) {}

    float size = 0;  ///< Pixels.
    float scaleX = 1;
    float skewX = 0;          ///< Negative values lean to the right.
    float letterSpacing = 0;  ///< Ems; half of it on either side of each letter.
    float wordSpacing = 0;    ///< Pixels, added to each U+0020.
    uint32_t fontFlags = 0;   ///< Handed through to MinikinFont.
    uint32_t localeListId = 0;
    FontStyle fontStyle;
    FamilyVariant familyVariant = FamilyVariant::DEFAULT;
    /// OpenType features, separated by commas: "smcp, liga=0". What is no feature is ignored.
    std::string fontFeatureSettings;
    std::shared_ptr<FontCollection> font;
};

}  // namespace minikin
