#pragma once

#include <unordered_map>

#include "include/core/SkTypeface.h"
#include "qorcoreui_adapter/pdf/drawing.h"
#include "qorcoreui_adapter/pdf/to_cairo.h"

namespace KIVO::QOR::Pdf {

/// Writes the text of one PDF document. Keeps the fonts, so that each is embedded only once.
class TextWriter {
public:
    /// Returns false if the glyphs are pictures, like colour emoji.
    bool HasOutlines(const SkFont& font);
    /// Returns whether Show can write the glyphs. It can't write strokes, shaders or fake bold,
    /// for example: text in a PDF has the shapes of its font and one colour.
    bool CanWriteAsText(const Drawing& drawing);

    /// Writes the glyphs as text, in the colour that is the context's source. Call it only if
    /// CanWriteAsText returns true.
    void Show(cairo_t* context, const Drawing& drawing);
    /// Writes invisible text over glyphs that were written as shapes or pixels, so that readers can
    /// search and select it.
    void ShowInvisibly(cairo_t* context, const Drawing& drawing);

private:
    /// The fonts that stand for one typeface in the document.
    struct Faces {
        Owned<cairo_font_face_t> real;   // null if the typeface has no outlines
        Owned<cairo_font_face_t> blank;  // for invisible text: its glyphs are empty
    };

    const Faces& GetFaces(const SkFont& font);

    std::unordered_map<SkTypefaceID, Faces> faces_;
};

}  // namespace KIVO::QOR::Pdf
