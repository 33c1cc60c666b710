#pragma once

#include <cairo.h>

#include <memory>
#include <optional>

#include "include/core/SkBitmap.h"
#include "include/core/SkBlendMode.h"
#include "include/core/SkPath.h"
#include "include/core/SkShader.h"

/// Skia's values as cairo takes them.
namespace KIVO::QOR::Pdf {

struct CairoDeleter {
    void operator()(cairo_t* context) const { cairo_destroy(context); }
    void operator()(cairo_surface_t* surface) const { cairo_surface_destroy(surface); }
    void operator()(cairo_pattern_t* pattern) const { cairo_pattern_destroy(pattern); }
    void operator()(cairo_font_face_t* face) const { cairo_font_face_destroy(face); }
};
template <typename T>
using Owned = std::unique_ptr<T, CairoDeleter>;

/// Saves the context's state, and restores it at its end.
class Saved {
public:
    explicit Saved(cairo_t* context) : context_(context) { cairo_save(context_); }
    ~Saved() { cairo_restore(context_); }
    Saved(const Saved&) = delete;
    Saved& operator=(const Saved&) = delete;

private:
    cairo_t* context_;
};

/// Cairo's coordinates wrap around not far beyond this.
inline constexpr int MAX_COORDINATE = 1'000'000;
bool IsInCairoRange(const SkRect& rect);

/// Without its perspective.
cairo_matrix_t ToCairo(const SkMatrix& matrix);
/// Nothing for a mode that PDF does not have.
std::optional<cairo_operator_t> ToCairo(SkBlendMode mode);

/// Sets the context's path to the lines of `path`. Lines may be changed outside `frame`.
void SetStrokePath(cairo_t* context, const SkPath& path, const SkRect& frame, bool closed);
/// Sets the context's path and fill rule to what `path` fills within `area`.
void SetFillPath(cairo_t* context, SkPath path, const SkIRect& area);

/// Shares the pixels, which are premultiplied and of the native type. Null when there are none.
Owned<cairo_surface_t> MakeSurface(const SkBitmap& bitmap);
/// Null unless the shader is a linear or radial gradient without a matrix of its own, which repeats
/// no more than a few hundred times in the `area` that it is to fill.
Owned<cairo_pattern_t> MakeGradient(const SkShader& shader, float alpha, const SkRect& area);

}  // namespace KIVO::QOR::Pdf
