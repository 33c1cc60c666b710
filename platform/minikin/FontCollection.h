#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "platform/minikin/FontFamily.h"

namespace minikin {

/// Families in order of preference: each character takes the first that suits it. Never changes
/// once made, so any thread may use it.
class FontCollection {
public:
    /// Null families are left out. An empty collection is allowed; its text has no glyphs.
    explicit FontCollection(const std::vector<std::shared_ptr<FontFamily>>& families);

    /// The font of the first family that has one; what lines without text take their height from.
    FakedFont baseFontFaked(FontStyle style) const;

    /// The collection with other settings of its variable fonts; families without such an axis are
    /// shared. Null when no font has any of the axes.
    std::shared_ptr<FontCollection> createCollectionWithVariation(
        const std::vector<FontVariation>& variations) const;

    const std::vector<std::shared_ptr<FontFamily>>& families() const { return families_; }

    /// Differs from that of every other collection that there ever was in this process.
    uint32_t id() const { return id_; }

private:
    std::vector<std::shared_ptr<FontFamily>> families_;
    uint32_t id_;
};

}  // namespace minikin
