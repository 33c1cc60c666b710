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

/// Tells a PDF page which letters its glyphs stand for, so that readers can search and copy the
/// text. The font can't tell the letters: a ligature or a joined letter has no character of its
/// own, and some glyphs serve two characters.
///
/// The functions of Text call Annotate after each text blob. That adds an annotation to the canvas.
/// The canvas of a PDF page passes its annotations to Read.
class GlyphText {
public:
    /// The letters of one blob.
    struct Note {
        uint32_t blobId;  // SkTextBlob::uniqueID()
        /// For each glyph its letters, in UTF-8. If several glyphs share letters, the first has
        /// them all, and the others have none.
        std::vector<std::string> letters;
    };

    /// `layout` is the layout of the whole `text`. If `canvas` is null or has pixels, Annotate does
    /// nothing.
    GlyphText(SkCanvas* canvas, const minikin::Layout& layout, std::u16string_view text);

    /// Adds the letters of `blob` to the canvas. Call it after drawing the blob, which consists of
    /// the layout's glyphs [start, end).
    void Annotate(const SkTextBlob& blob, size_t start, size_t end) const;

    /// Reads an annotation. Returns nullopt if it does not come from Annotate.
    static std::optional<Note> Read(const char* key, const SkData* value);

private:
    SkCanvas* canvas_ = nullptr;        // null if Annotate does nothing
    std::vector<std::string> letters_;  // as in Note, for all glyphs of the layout
};

}  // namespace KIVO::QOR
