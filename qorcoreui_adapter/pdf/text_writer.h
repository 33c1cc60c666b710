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
    /// Whether the drawing's glyphs look right as text of the embedded font, in one colour.
    bool CanShow(const Drawing& drawing);

    /// In the context's source.
    void Show(cairo_t* context, const Drawing& drawing);
    /// Text that nobody sees, to be found and selected where its look was drawn in another way.
    void ShowBlank(cairo_t* context, const Drawing& drawing);

private:
    struct Faces {
        Owned<cairo_font_face_t> real;  // null without outlines
        Owned<cairo_font_face_t> blank;
    };

    const Faces& GetFaces(const SkFont& font);

    std::unordered_map<SkTypefaceID, Faces> faces_;
};

}  // namespace KIVO::QOR::Pdf
