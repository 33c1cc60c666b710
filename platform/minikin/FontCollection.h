#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "platform/minikin/FontFamily.h"

namespace minikin {

/// Families in order of preference: each character takes the first that suits it. Never changes
/// once made, so any thread may use it.
class FontCollection {
public:
    /// Null and empty families are left out. An empty collection is allowed; its text has no
    /// glyphs.
    explicit FontCollection(const std::vector<std::shared_ptr<FontFamily>>& families);

    /// The font of the first family that has one; what lines without text take their height from.
    FakedFont baseFontFaked(FontStyle style) const;

    /// The collection with other settings of its variable fonts; families without such an axis are
    /// shared. Null when no font has any of the axes.
    std::shared_ptr<FontCollection> createCollectionWithVariation(
        const std::vector<FontVariation>& variations) const;

    const std::vector<std::shared_ptr<FontFamily>>& families() const { return families_; }

    /// The families, as indexes, that may cover some character of a page of CodePointSet.
    std::span<const uint16_t> familiesOfPage(uint32_t page) const;

    /// Differs from that of every other collection that there ever was in this process.
    uint32_t id() const { return id_; }

private:
    void indexPages();

    std::vector<std::shared_ptr<FontFamily>> families_;
    std::vector<uint32_t> pageStarts_;  // into pageFamilies_, one more than there are pages
    std::vector<uint16_t> pageFamilies_;
    uint32_t id_;
};

}  // namespace minikin
