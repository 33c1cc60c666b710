#pragma once

#include <unordered_map>

#include "include/core/SkTypeface.h"
#include "qorcoreui_adapter/pdf/drawing.h"
#include "qorcoreui_adapter/pdf/to_cairo.h"

namespace KIVO::QOR::Pdf {

/// Writes the text of one document, in which each font is embedded once.
class TextWriter {
public:
    /// False for a font of pictures, such as colour emoji.
    bool HasOutlines(const SkFont& font);
    /// Returns whether the glyphs look right as text of the embedded font, in one colour.
    bool CanWriteAsText(const Drawing& drawing);

    /// Writes the text, filled with the context's source.
    void Show(cairo_t* context, const Drawing& drawing);
    /// For glyphs that were written as shapes or pixels: their text can then be found and selected.
    void ShowInvisibly(cairo_t* context, const Drawing& drawing);

private:
    struct Faces {
        Owned<cairo_font_face_t> real;  // null without outlines
        Owned<cairo_font_face_t> blank;
    };

    const Faces& GetFaces(const SkFont& font);

    std::unordered_map<SkTypefaceID, Faces> faces_;
};

}  // namespace KIVO::QOR::Pdf
