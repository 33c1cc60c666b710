#include "qorcoreui_adapter/pdf/holes.h"

#include <optional>

#include "include/pathops/SkPathOps.h"
#include "qorcoreui_adapter/pdf/to_cairo.h"

namespace KIVO::QOR::Pdf {
namespace {

/// The most holes of a layer. A hole is the place of a drawing whose blend mode PDF does not have:
/// what lies below is written without this place. More holes are merged into one, because the
/// outline of each is written again with every drawing below it.
constexpr size_t MAX_HOLES = 32;
/// Paths with more points are not intersected: the time grows with the square of this number.
constexpr int MAX_POINTS = 2000;

bool IsOpaque(const Drawing& drawing) {
    const SkPaint& paint = drawing.paint;
    if (paint.getAlpha() != SK_AlphaOPAQUE || paint.getColorFilter() || NeedsPixels(drawing)) {
        return false;
    }
    if (const auto* image = std::get_if<Drawing::Image>(&drawing.content)) {
        return image->image->isOpaque();
    }
    return std::holds_alternative<SkPath>(drawing.content) &&
           (paint.getShader() == nullptr || paint.getShader()->isOpaque());
}

/// Returns the area that a shape covers within its clips. Returns nothing for other drawings, and
/// if the area can't be computed.
std::optional<SkPath> GetCovered(const Drawing& drawing) {
    const auto* path = std::get_if<SkPath>(&drawing.content);
    if (path == nullptr || NeedsPixels(drawing)) {
        return std::nullopt;
    }
    std::vector<SkPath> limits = drawing.clips;
    limits.push_back(drawing.GetOutline(*path));
    SkPath covered = SkPath::Rect(SkRect::Make(drawing.bounds));
    for (const SkPath& limit : limits) {
        if (limit.countPoints() > MAX_POINTS ||
            !Op(covered, limit, kIntersect_SkPathOp, &covered)) {
            return std::nullopt;
        }
    }
    return covered;
}

Hole MakeHole(size_t index, const Drawing& drawing) {
    const SkBlendMode mode = GetBlendMode(drawing);
    if (mode == SkBlendMode::kClear || mode == SkBlendMode::kSrc) {
        if (const std::optional<SkPath> covered = GetCovered(drawing)) {
            return {index, *covered,
                    mode == SkBlendMode::kClear ? Hole::Filling::NOTHING : Hole::Filling::DRAWING};
        }
    }
    return {index, SkPath::Rect(SkRect::Make(drawing.bounds)), Hole::Filling::PIXELS};
}

}  // namespace

bool NeedsPixels(const Drawing& drawing) {
    const SkPaint& paint = drawing.paint;
    return drawing.matrix.hasPerspective() || paint.getMaskFilter() || paint.getImageFilter() ||
           std::holds_alternative<Drawing::Call>(drawing.content) ||
           (std::holds_alternative<Drawing::Layer>(drawing.content) && paint.getColorFilter());
}

SkBlendMode GetBlendMode(const Drawing& drawing) {
    const SkBlendMode mode = drawing.paint.getBlendMode_or(SkBlendMode::kSrcOver);
    return mode == SkBlendMode::kSrc && IsOpaque(drawing) ? SkBlendMode::kSrcOver : mode;
}

std::vector<Hole> FindHoles(std::span<const Drawing> drawings) {
    // A drawing needs a hole if PDF does not have its blend mode.
    std::vector<size_t> indices;
    for (size_t i = 0; i < drawings.size(); ++i) {
        if (!ToCairo(GetBlendMode(drawings[i]))) {
            indices.push_back(i);
        }
    }
    if (indices.size() > MAX_HOLES) {
        SkIRect all = SkIRect::MakeEmpty();
        for (size_t index : indices) {
            all.join(drawings[index].bounds);
        }
        return {{indices.back(), SkPath::Rect(SkRect::Make(all)), Hole::Filling::PIXELS}};
    }
    std::vector<Hole> holes;
    for (size_t index : indices) {
        holes.push_back(MakeHole(index, drawings[index]));
    }
    return holes;
}

}  // namespace KIVO::QOR::Pdf
