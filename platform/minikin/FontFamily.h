#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>
#include <utility>
#include <vector>

#include "platform/minikin/CodePointSet.h"
#include "platform/minikin/FamilyVariant.h"
#include "platform/minikin/Font.h"

namespace minikin {

/// Fonts of one design in several styles. Never changes once made, so any thread may use it.
class FontFamily {
public:
    /// `localeListId` names the languages it is made for, see LocaleList.h. A custom fallback is
    /// preferred to every family but the first of its collection.
    FontFamily(uint32_t localeListId, FamilyVariant variant, std::vector<Font>&& fonts,
               bool isCustomFallback);

    /// The font nearest in weight and slant, the earlier one of two that are equally near. A null
    /// font when the family has none.
    FakedFont getClosestMatch(FontStyle style) const;
    /// The closest match among those fonts for which `accepts` returns true.
    FakedFont getClosestMatch(FontStyle style,
                              const std::function<bool(const Font&)>& accepts) const;

    /// The font nearest to regular, whose characters are the family's. Null when it has none.
    const Font* getRegularFont() const { return regular_; }

    size_t getNumFonts() const { return fonts_.size(); }
    /// Null beyond the last.
    const Font* getFont(size_t index) const;

    /// Whether there is a glyph for the character; with a variation selector, whether there is one
    /// for just this pair. 0 is no selector.
    bool hasGlyph(uint32_t codePoint, uint32_t variationSelector) const;

    /// The characters it has glyphs for; of length 0 when there are none.
    const CodePointSet& getCoverage() const { return coverage_; }

    uint32_t localeListId() const { return localeListId_; }
    FamilyVariant variant() const { return variant_; }
    bool isCustomFallback() const { return isCustomFallback_; }
    /// Whether its glyphs are colour emoji.
    bool isColorEmojiFamily() const { return isColorEmoji_; }

    /// The family with other settings of its variable fonts; fonts without such an axis are shared.
    /// Null when no font has any of the axes.
    std::shared_ptr<FontFamily> createFamilyWithVariation(
        const std::vector<FontVariation>& variations) const;

private:
    void readVariations() const;

    std::vector<Font> fonts_;
    const Font* regular_;
    uint32_t localeListId_;
    FamilyVariant variant_;
    bool isCustomFallback_;
    bool isColorEmoji_;
    CodePointSet coverage_;

    // The pairs of character and selector, by selector. Read from the file when first asked for.
    mutable std::once_flag variationsRead_;
    mutable std::vector<std::pair<uint32_t, CodePointSet>> variations_;
};

}  // namespace minikin
