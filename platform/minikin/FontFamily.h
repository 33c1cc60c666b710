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

/// Fonts of one design in several styles. A family never changes, so any thread may use it.
class FontFamily {
public:
    /// `localeListId` is the id that registerLocaleList() gives the languages that the fonts are
    /// made for; 0 for none in particular. A custom fallback is preferred to all families of a
    /// collection except the first.
    FontFamily(uint32_t localeListId, FamilyVariant variant, std::vector<Font>&& fonts,
               bool isCustomFallback);

    /// Returns the font that is nearest in weight and slant, and whether bold and italic have to be
    /// faked. Of two fonts that are equally near, the earlier one counts. `font` is null if the
    /// family is empty.
    FakedFont getClosestMatch(FontStyle style) const;
    /// Returns the closest match among those fonts for which `accepts` returns true.
    FakedFont getClosestMatch(FontStyle style,
                              const std::function<bool(const Font&)>& accepts) const;

    /// Returns the font nearest to the regular style. Its characters count as those of the family.
    /// Null if the family is empty.
    const Font* getRegularFont() const { return regular_; }

    size_t getNumFonts() const { return fonts_.size(); }
    /// Returns null if `index` is too large.
    const Font* getFont(size_t index) const;

    /// Returns whether the family has a glyph for the character. With a variation selector, it has
    /// to support this pair; 0 stands for no selector.
    bool hasGlyph(uint32_t codePoint, uint32_t variationSelector) const;

    /// The characters that the family has glyphs for. The set has length 0 if there are none.
    const CodePointSet& getCoverage() const { return coverage_; }

    uint32_t localeListId() const { return localeListId_; }
    FamilyVariant variant() const { return variant_; }
    bool isCustomFallback() const { return isCustomFallback_; }
    /// Returns whether the locales declare a font of colour emoji, as "und-Zsye" does.
    bool isColorEmojiFamily() const { return isColorEmoji_; }

    /// Returns a copy whose variable fonts use `variations`. Fonts without any of these axes are
    /// shared. Null if that changes no font.
    std::shared_ptr<FontFamily> createFamilyWithVariation(
        const std::vector<FontVariation>& variations) const;

private:
    void readSelectors() const;

    std::vector<Font> fonts_;
    const Font* regular_;
    uint32_t localeListId_;
    FamilyVariant variant_;
    bool isCustomFallback_;
    bool isColorEmoji_;
    CodePointSet coverage_;

    // For each variation selector, the characters that the font supports with it. Read from the
    // file at the first call of hasGlyph() with a selector.
    mutable std::once_flag selectorsRead_;
    mutable std::vector<std::pair<uint32_t, CodePointSet>> coverageBySelector_;
};

}  // namespace minikin
