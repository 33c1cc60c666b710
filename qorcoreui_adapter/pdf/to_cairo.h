#pragma once

#include <cairo.h>

#include <memory>
#include <optional>

#include "include/core/SkBitmap.h"
#include "include/core/SkBlendMode.h"
#include "include/core/SkPath.h"
#include "include/core/SkShader.h"

// Converts Skia's values to those of cairo.
namespace KIVO::QOR::Pdf {

struct CairoDeleter {
    void operator()(cairo_t* context) const { cairo_destroy(context); }
    void operator()(cairo_surface_t* surface) const { cairo_surface_destroy(surface); }
    void operator()(cairo_pattern_t* pattern) const { cairo_pattern_destroy(pattern); }
    void operator()(cairo_font_face_t* face) const { cairo_font_face_destroy(face); }
};
template <typename T>
using Owned = std::unique_ptr<T, CairoDeleter>;

/// Saves the state of a context. The destructor restores it.
class Saved {
public:
    explicit Saved(cairo_t* context) : context_(context) { cairo_save(context_); }
    ~Saved() { cairo_restore(context_); }
    Saved(const Saved&) = delete;
    Saved& operator=(const Saved&) = delete;

private:
    cairo_t* context_;
};

/// The largest coordinate to pass to cairo, whose own numbers overflow not far beyond it.
inline constexpr int MAX_COORDINATE = 1'000'000;
bool IsInCairoRange(const SkRect& rect);

/// Converts a matrix, but leaves out its perspective.
cairo_matrix_t ToCairo(const SkMatrix& matrix);
/// Returns nullopt for a mode that PDF does not have.
std::optional<cairo_operator_t> ToCairo(SkBlendMode mode);

/// Replaces the context's path with `path`. Lines and curves may change outside `frame`, because
/// distant coordinates could overflow in cairo. `closed` adds the missing last line to open
/// contours.
void SetPath(cairo_t* context, const SkPath& path, const SkRect& frame, bool closed);
/// Sets the context's path and fill rule, so that filling it covers the same part of `area` as
/// filling `path` in Skia.
void SetFillPath(cairo_t* context, SkPath path, const SkIRect& area);

/// Returns a surface that shares the pixels of the bitmap, or null if it has none. They must be
/// premultiplied and of the type kN32_SkColorType.
Owned<cairo_surface_t> MakeSurface(const SkBitmap& bitmap);
/// Converts a linear or radial gradient that is to fill `area`. Multiplies the alpha of its colours
/// by `alpha`.
///
/// Returns null for any other shader, for a gradient with a local matrix, and for one that would
/// repeat hundreds of times in the area.
Owned<cairo_pattern_t> MakeGradient(const SkShader& shader, float alpha, const SkRect& area);

}  // namespace KIVO::QOR::Pdf
