#include "qorcoreui_adapter/pdf/text_writer.h"

#include <cairo-ft.h>

#include <cmath>
#include <string>
#include <vector>

#include FT_MULTIPLE_MASTERS_H

#include "include/core/SkData.h"
#include "include/core/SkStream.h"

namespace KIVO::QOR::Pdf {
namespace {

/// The range of font sizes that are written as text, in points on the page. If FreeType refuses a
/// size, cairo writes nothing more of the document.
constexpr float MIN_SIZE = 0.1f;
constexpr float MAX_SIZE = 2000;

/// The key under which a font face of cairo stores the object that it was made from.
const cairo_user_data_key_t SOURCE{};

/// A typeface that is opened with FreeType. Each has a FreeType library of its own, because cairo
/// may release a face later and on another thread.
class FreeTypeFace {
public:
    explicit FreeTypeFace(const SkTypeface& typeface) {
        int index = 0;
        stream_ = typeface.openStream(&index);
        if (stream_ == nullptr || FT_Init_FreeType(&library_) != 0) {
            return;
        }
        const size_t length = stream_->getLength();
        // FreeType needs the whole font in memory. The stream may also read from a file.
        if (stream_->getMemoryBase() == nullptr) {
            stream_ = SkMemoryStream::Make(SkData::MakeFromStream(stream_.get(), length));
        }
        if (FT_New_Memory_Face(library_, static_cast<const FT_Byte*>(stream_->getMemoryBase()),
                               static_cast<FT_Long>(length), index, &face_) == 0) {
            SetAxes(typeface);
        }
    }
    ~FreeTypeFace() { FT_Done_FreeType(library_); }
    FreeTypeFace(const FreeTypeFace&) = delete;
    FreeTypeFace& operator=(const FreeTypeFace&) = delete;

    FT_Face Get() const { return face_; }

private:
    void SetAxes(const SkTypeface& typeface) {
        // Without an array, the call only returns the number of axes.
        const int count =
            typeface.getVariationDesignPosition(/*coordinates=*/nullptr, /*coordinateCount=*/0);
        if (count <= 0) {
            return;
        }
        std::vector<SkFontArguments::VariationPosition::Coordinate> axes(count);
        typeface.getVariationDesignPosition(axes.data(), count);
        std::vector<FT_Fixed> values;
        for (const auto& axis : axes) {
            values.push_back(std::lround(axis.value * 65536.0));  // 16 bits after the point
        }
        FT_Set_Var_Design_Coordinates(face_, count, values.data());
    }

    std::unique_ptr<SkStreamAsset> stream_;
    FT_Library library_ = nullptr;
    FT_Face face_ = nullptr;
};

/// Makes `newFace` the owner of `source`, from which it was made. Returns `newFace`, or null if
/// that fails.
template <typename T>
Owned<cairo_font_face_t> WithSource(cairo_font_face_t* newFace, std::unique_ptr<T> source) {
    Owned<cairo_font_face_t> face(newFace);
    if (cairo_font_face_set_user_data(newFace, &SOURCE, source.get(), [](void* stored) {
            delete static_cast<T*>(stored);
        }) != CAIRO_STATUS_SUCCESS) {
        return nullptr;
    }
    source.release();
    return face;
}

/// Makes a font face that draws the glyphs of the typeface. Returns null if they are not plain
/// outlines.
Owned<cairo_font_face_t> MakeRealFace(const SkTypeface& typeface) {
    auto source = std::make_unique<FreeTypeFace>(typeface);
    const FT_Face face = source->Get();
    if (face == nullptr || !FT_IS_SCALABLE(face) || FT_HAS_COLOR(face)) {
        return nullptr;
    }
    return WithSource(
        cairo_ft_font_face_create_for_ft_face(face, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP),
        std::move(source));
}

/// Called by cairo to draw a glyph of a blank face and to measure it. Draws nothing: the text in
/// a blank face lies over letters that are drawn as shapes or pixels, so that a PDF viewer can
/// search and select them.
cairo_status_t MeasureBlankGlyph(cairo_scaled_font_t* scaled, unsigned long glyph, cairo_t*,
                                 cairo_text_extents_t* extents) {
    const auto* font = static_cast<const SkFont*>(
        cairo_font_face_get_user_data(cairo_scaled_font_get_font_face(scaled), &SOURCE));
    const auto id = static_cast<SkGlyphID>(glyph);
    float advance = 0;
    font->getWidths(&id, 1, &advance);
    // All lengths are for font size 1. Cairo leaves out a glyph without a box, so each gets one: a
    // square from 0.8 above the baseline to 0.2 below it.
    *extents = {.x_bearing = 0,
                .y_bearing = -0.8,
                .width = 1,
                .height = 1,
                .x_advance = advance / font->getSize(),
                .y_advance = 0};
    return CAIRO_STATUS_SUCCESS;
}

/// Makes a font face whose glyphs have the advances of the typeface, but draw nothing.
Owned<cairo_font_face_t> MakeBlankFace(sk_sp<SkTypeface> typeface) {
    auto font = std::make_unique<SkFont>(std::move(typeface), /*size=*/64);
    font->setLinearMetrics(true);
    font->setHinting(SkFontHinting::kNone);
    cairo_font_face_t* face = cairo_user_font_face_create();
    cairo_user_font_face_set_render_glyph_func(face, MeasureBlankGlyph);
    return WithSource(face, std::move(font));
}

/// Returns the matrix from a glyph of font size 1 to page coordinates, without the glyph's
/// position.
SkMatrix GetGlyphMatrix(const Drawing& drawing) {
    const SkFont& font = std::get<Drawing::Glyphs>(drawing.content).font;
    const SkMatrix& m = drawing.matrix;
    const float size = font.getSize();
    // The font's size, horizontal scale and slant.
    const SkMatrix ofFont =
        SkMatrix::MakeAll(size * font.getScaleX(), size * font.getSkewX(), 0, 0, size, 0, 0, 0, 1);
    // The drawing's matrix without its translation.
    const SkMatrix ofDrawing =
        SkMatrix::MakeAll(m.getScaleX(), m.getSkewX(), 0, m.getSkewY(), m.getScaleY(), 0, 0, 0, 1);
    return ofDrawing * ofFont;
}

bool HasUsableSize(const Drawing& drawing) {
    float sizes[2];  // the smallest and the largest font size: they differ if the text is stretched
    return GetGlyphMatrix(drawing).getMinMaxScales(sizes) && sizes[0] >= MIN_SIZE &&
           sizes[1] <= MAX_SIZE;
}

/// The glyphs of a drawing and their text, in the form that cairo needs.
struct Line {
    /// Leaves out glyphs that are far outside the drawing's bounds: their positions may be too
    /// large for cairo.
    explicit Line(const Drawing& drawing) {
        const auto& run = std::get<Drawing::Glyphs>(drawing.content);
        const float margin = 4 * GetGlyphMatrix(drawing).getMaxScale();  // 4 times the font size
        const SkRect area = SkRect::Make(drawing.bounds).makeOutset(margin, margin);
        for (size_t i = 0; i < run.ids.size(); ++i) {
            const SkPoint position = drawing.matrix.mapXY(run.positions[i].fX, run.positions[i].fY);
            if (!area.contains(position.fX, position.fY)) {
                continue;
            }
            glyphs.push_back({run.ids[i], position.fX, position.fY});
            if (i >= run.letters.size()) {
                continue;  // the text is unknown
            }
            // A glyph without letters belongs to the cluster of the glyph before it.
            if (clusters.empty() || !run.letters[i].empty()) {
                clusters.push_back(
                    {.num_bytes = static_cast<int>(run.letters[i].size()), .num_glyphs = 0});
                text += run.letters[i];
            }
            ++clusters.back().num_glyphs;
        }
    }

    std::vector<cairo_glyph_t> glyphs;
    std::vector<cairo_text_cluster_t> clusters;  // empty if the text is unknown
    std::string text;
};

void ShowIn(cairo_font_face_t* face, cairo_t* context, const Drawing& drawing) {
    const Saved saved(context);
    const cairo_matrix_t matrix = ToCairo(GetGlyphMatrix(drawing));
    cairo_set_font_face(context, face);
    cairo_set_font_matrix(context, &matrix);
    const Line line(drawing);
    const int count = static_cast<int>(line.glyphs.size());
    if (line.clusters.empty()) {
        cairo_show_glyphs(context, line.glyphs.data(), count);
        return;
    }
    cairo_show_text_glyphs(context, line.text.data(), static_cast<int>(line.text.size()),
                           line.glyphs.data(), count, line.clusters.data(),
                           static_cast<int>(line.clusters.size()), cairo_text_cluster_flags_t{});
}

}  // namespace

const TextWriter::Faces& TextWriter::GetFaces(const SkFont& font) {
    const sk_sp<SkTypeface> typeface = font.refTypefaceOrDefault();
    const auto [entry, isNew] = faces_.try_emplace(typeface->uniqueID());
    if (isNew) {
        entry->second = {MakeRealFace(*typeface), MakeBlankFace(typeface)};
    }
    return entry->second;
}

bool TextWriter::HasOutlines(const SkFont& font) {
    return GetFaces(font).real != nullptr;
}

bool TextWriter::CanWriteAsText(const Drawing& drawing) {
    const SkFont& font = std::get<Drawing::Glyphs>(drawing.content).font;
    const SkPaint& paint = drawing.paint;
    return paint.getStyle() == SkPaint::kFill_Style && paint.getPathEffect() == nullptr &&
           paint.getShader() == nullptr && !font.isEmbolden() && HasUsableSize(drawing) &&
           HasOutlines(font);
}

void TextWriter::Show(cairo_t* context, const Drawing& drawing) {
    ShowIn(GetFaces(std::get<Drawing::Glyphs>(drawing.content).font).real.get(), context, drawing);
}

void TextWriter::ShowInvisibly(cairo_t* context, const Drawing& drawing) {
    const auto& glyphs = std::get<Drawing::Glyphs>(drawing.content);
    if (!glyphs.letters.empty() && HasUsableSize(drawing)) {
        ShowIn(GetFaces(glyphs.font).blank.get(), context, drawing);
    }
}

}  // namespace KIVO::QOR::Pdf
