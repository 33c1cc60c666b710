#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "include/core/SkCanvas.h"
#include "include/core/SkData.h"
#include "platform/minikin/Layout.h"

namespace KIVO::QOR {

/// Tells a picture which letters its glyphs stand for, so that a document made of it can be
/// searched and copied from. The font cannot tell: a ligature or a joined letter has no character,
/// and many an ideograph has two.
class GlyphText {
public:
    /// What was told about the blob that was last drawn with this id.
    struct Note {
        uint32_t blobId;
        /// UTF-8, one for each glyph. Empty for a glyph that belongs to the one before.
        std::vector<std::string> letters;
    };

    /// `layout` is that of all of `text`. Does nothing for a canvas with pixels, or for none.
    GlyphText(SkCanvas* canvas, const minikin::Layout& layout, std::u16string_view text);

    /// To be called after drawing the blob, which holds the layout's glyphs [start, end).
    void Tell(const SkTextBlob& blob, size_t start, size_t end) const;

    /// Nothing for an annotation that does not come from Tell.
    static std::optional<Note> Read(const char* key, const SkData* value);

private:
    SkCanvas* canvas_ = nullptr;
    std::vector<std::string> letters_;
};

}  // namespace KIVO::QOR
