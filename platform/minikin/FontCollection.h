#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "platform/minikin/FontFamily.h"

namespace minikin {

/// The font families that a text may use, in order of preference. Itemizer chooses one for each
/// character. A collection never changes, so any thread may use it.
class FontCollection {
public:
    /// Leaves out null and empty families. The collection may be empty: text then has no glyphs.
    explicit FontCollection(const std::vector<std::shared_ptr<FontFamily>>& families);

    /// Returns the closest match in the first family; its `font` is null in an empty collection.
    /// Lines without text take their height from it.
    FakedFont baseFontFaked(FontStyle style) const;

    /// Returns a copy whose variable fonts use `variations`. Families without any of these axes are
    /// shared. Null if that changes no font.
    std::shared_ptr<FontCollection> createCollectionWithVariation(
        const std::vector<FontVariation>& variations) const;

    const std::vector<std::shared_ptr<FontFamily>>& families() const { return families_; }

    /// Returns the indexes of the families that cover some character of a page. As in CodePointSet,
    /// page 0 has the characters from 0 to 255, page 1 the next 256, and so on.
    std::span<const uint16_t> familiesOfPage(uint32_t page) const;

    /// A number that no other collection of this process has or had.
    uint32_t id() const { return id_; }

private:
    void indexPages();

    std::vector<std::shared_ptr<FontFamily>> families_;
    // The lists that familiesOfPage() returns, one after the other. pageStarts_ holds the index of
    // each page's first entry, and the end of the last list.
    std::vector<uint32_t> pageStarts_;
    std::vector<uint16_t> pageFamilies_;
    uint32_t id_;
};

}  // namespace minikin
