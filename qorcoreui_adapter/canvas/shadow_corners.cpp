#include "qorcoreui_adapter/canvas/shadow_corners.h"

#include <algorithm>
#include <array>
#include <functional>
#include <numeric>
#include <optional>

#include "include/core/SkBitmap.h"
#include "include/core/SkCanvas.h"
#include "include/core/SkPath.h"
#include "include/core/SkPoint3.h"
#include "include/utils/SkShadowUtils.h"
#include "qorcoreui_adapter/image/allocate_pixels.h"

namespace KIVO::QOR {

namespace {

using ShadowInfo = PlatformCanvas::ShadowInfo;
/// For each corner, or the edge that follows it clockwise, in the order of SkRRect::Corner.
using Areas = std::array<SkIRect, 4>;

constexpr int FAR = 1 << 20;  // beyond any output
/// What is kept of pictures: so many, or fewer large ones.
constexpr int64_t KEPT_PICTURES = 128;
constexpr int64_t KEPT_PIXELS = 1 << 22;
constexpr int64_t LARGEST_SHADOW = KEPT_PIXELS / 4;  // in pictures

/// The caster as it lies in the output, if it has corners and lies straight.
std::optional<SkRRect> GetCasterInPixels(const SkCanvas& canvas, const SkPath& path) {
    SkRRect caster;
    SkRect rect;
    if (path.isRect(&rect)) {
        caster = SkRRect::MakeRect(rect);
    } else if (path.isOval(&rect)) {
        caster = SkRRect::MakeOval(rect);
    } else if (!path.isRRect(&caster)) {
        return std::nullopt;
    }
    SkRRect inPixels;
    return caster.transform(canvas.getTotalMatrix(), &inPixels) ? std::optional(inPixels)
                                                                : std::nullopt;
}

/// The part of the caster that the corner rounds. A sharp one counts as a pixel.
SkRect GetRounding(const SkRRect& caster, int corner) {
    const SkRect& rect = caster.rect();
    const SkVector radii = caster.radii(static_cast<SkRRect::Corner>(corner));
    const float width = std::max(radii.fX, 1.0f);
    const float height = std::max(radii.fY, 1.0f);
    const bool isLeft =
        corner == SkRRect::kUpperLeft_Corner || corner == SkRRect::kLowerLeft_Corner;
    const bool isUpper =
        corner == SkRRect::kUpperLeft_Corner || corner == SkRRect::kUpperRight_Corner;
    return SkRect::MakeXYWH(isLeft ? rect.fLeft : rect.fRight - width,
                            isUpper ? rect.fTop : rect.fBottom - height, width, height);
}

/// All pixels in whose shadow the corner has a say.
SkIRect GetArea(const SkRect& rounding, const ShadowInfo& info) {
    SkRect area;
    SkShadowUtils::GetLocalBounds(SkMatrix::I(), SkPath::Rect(rounding), {0, 0, info.GetZ()},
                                  info.GetLight(), ShadowInfo::LIGHT_RADIUS, info.flags, &area);
    area.join(rounding);
    return area.roundOut().makeOutset(1, 1);
}

int64_t CountPixels(const SkIRect& area) {
    return area.width64() * area.height64();
}

/// Cuts what the corners cover into an area for each. Those that leave no straight edge between
/// them meet in the middle of the caster; where none is left at all, the first takes the whole.
Areas Divide(const Areas& corners, const SkRect& caster) {
    const auto& [upperLeft, upperRight, lowerRight, lowerLeft] = corners;
    SkIRect outer = upperLeft;
    std::ranges::for_each(corners, [&](const SkIRect& corner) { outer.join(corner); });
    SkIRect inner = SkIRect::MakeLTRB(std::max(upperLeft.fRight, lowerLeft.fRight),
                                      std::max(upperLeft.fBottom, upperRight.fBottom),
                                      std::min(upperRight.fLeft, lowerRight.fLeft),
                                      std::min(lowerLeft.fTop, lowerRight.fTop));
    const bool lacksEnds = inner.fLeft >= inner.fRight;
    const bool lacksSides = inner.fTop >= inner.fBottom;
    if (lacksEnds && lacksSides) {
        return {outer};
    }
    if (lacksEnds) {
        inner.fLeft = inner.fRight = SkScalarRoundToInt(caster.centerX());
    }
    if (lacksSides) {
        inner.fTop = inner.fBottom = SkScalarRoundToInt(caster.centerY());
    }
    return {SkIRect::MakeLTRB(outer.fLeft, outer.fTop, inner.fLeft, inner.fTop),
            SkIRect::MakeLTRB(inner.fRight, outer.fTop, outer.fRight, inner.fTop),
            SkIRect::MakeLTRB(inner.fRight, inner.fBottom, outer.fRight, outer.fBottom),
            SkIRect::MakeLTRB(outer.fLeft, inner.fBottom, inner.fLeft, outer.fBottom)};
}

Areas GetEdges(const Areas& corners) {
    const auto& [upperLeft, upperRight, lowerRight, lowerLeft] = corners;
    return {
        SkIRect::MakeLTRB(upperLeft.fRight, upperLeft.fTop, upperRight.fLeft, upperLeft.fBottom),
        SkIRect::MakeLTRB(upperRight.fLeft, upperRight.fBottom, upperRight.fRight, lowerRight.fTop),
        SkIRect::MakeLTRB(lowerLeft.fRight, lowerRight.fTop, lowerRight.fLeft, lowerRight.fBottom),
        SkIRect::MakeLTRB(lowerLeft.fLeft, upperLeft.fBottom, lowerLeft.fRight, lowerLeft.fTop)};
}

/// Where a corner's picture touches the edge: what the whole edge looks like. Only the pixels that
/// the shadow darkens.
SkIRect GetSlice(const SkBitmap& picture, int corner) {
    const SkIRect slices[] = {SkIRect::MakeXYWH(picture.width() - 1, 0, 1, picture.height()),
                              SkIRect::MakeXYWH(0, picture.height() - 1, picture.width(), 1),
                              SkIRect::MakeXYWH(0, 0, 1, picture.height()),
                              SkIRect::MakeXYWH(0, 0, picture.width(), 1)};
    SkIRect dark = SkIRect::MakeEmpty();
    const SkIRect& slice = slices[corner];
    for (int y = slice.fTop; y < slice.fBottom; ++y) {
        for (int x = slice.fLeft; x < slice.fRight; ++x) {
            if (*picture.getAddr32(x, y) != 0) {
                dark.join(SkIRect::MakeXYWH(x, y, 1, 1));
            }
        }
    }
    return dark;
}

/// Laid over a ground, a picture comes out half a step too dark on average: its alpha is rounded,
/// and Skia rounds the sum down. These colours make up for it where the ground is light, as it is
/// wherever a shadow is to be seen.
SkPMColor ToPixel(const float* exact) {
    constexpr float LIGHT_GROUND = 235;
    constexpr float OPAQUE = 255;
    const int alpha = static_cast<int>(exact[3] * OPAQUE + 0.5f);
    if (alpha == 0) {
        return SK_ColorTRANSPARENT;
    }
    const float groundLost = LIGHT_GROUND * (static_cast<float>(alpha) / 256 - exact[3]);
    const auto channel = [&](float color) {
        return std::clamp(static_cast<int>(color * OPAQUE + groundLost + 1), 0, alpha);
    };
    return SkColorSetARGB(alpha, channel(exact[0]), channel(exact[1]), channel(exact[2]));
}

}  // namespace

void ShadowCorners::Compute(SkCanvas& canvas, const SkPath& caster, const ShadowInfo& info,
                            const SkIPoint& origin) {
    SkPoint3 light = info.GetLight();
    light.fX -= static_cast<float>(origin.fX);
    light.fY -= static_cast<float>(origin.fY);
    const auto fade = [&info](uint32_t color, uint8_t alpha) {
        return SkColorSetA(color, TruncToInt(info.opacity * alpha + 0.5f));
    };
    SkShadowUtils::DrawShadow(&canvas, caster, {0, 0, info.GetZ()}, light, ShadowInfo::LIGHT_RADIUS,
                              fade(info.ambientColor, info.ambientAlpha),
                              fade(info.spotColor, info.spotAlpha), info.flags);
}

bool ShadowCorners::Draw(SkCanvas& canvas, const SkPath& path, const ShadowInfo& info) {
    SkPixmap pixels;
    const std::optional<SkRRect> caster = GetCasterInPixels(canvas, path);
    if (!caster || info.flags != 0 || !canvas.peekPixels(&pixels)) {
        return false;
    }
    Areas corners;
    for (int i = 0; i < 4; ++i) {
        corners[i] = GetArea(GetRounding(*caster, i), info);
    }
    corners = Divide(corners, caster->rect());
    const Areas edges = GetEdges(corners);
    const bool areAlone = std::ranges::none_of(edges, &SkIRect::isEmpty);
    if (std::transform_reduce(corners.begin(), corners.end(), int64_t{0}, std::plus(),
                              CountPixels) > LARGEST_SHADOW) {
        return false;
    }

    const SkAutoCanvasRestore restore(&canvas, /*doSave=*/true);
    canvas.resetMatrix();
    SkPaint faded;
    faded.setAlphaf(info.opacity);
    ShadowInfo opaque = info;  // a shadow that fades keeps its pictures
    opaque.opacity = 1;
    for (int i = 0; i < 4 && !corners[i].isEmpty(); ++i) {
        const SkRRect look = areAlone ? SkRRect::MakeRect(GetRounding(*caster, i)) : *caster;
        const auto [image, slice] = GetPicture({look, i, corners[i], opaque}, *caster);
        canvas.drawImage(image, static_cast<float>(corners[i].fLeft),
                         static_cast<float>(corners[i].fTop), SkSamplingOptions(), &faded);
        const bool isHorizontal = i % 2 == 0;
        const SkIRect line = slice.makeOffset(corners[i].topLeft())
                                 .makeOutset(isHorizontal ? FAR : 0, isHorizontal ? 0 : FAR);
        if (SkIRect edge; edge.intersect(edges[i], line)) {
            canvas.drawImageRect(image, SkRect::Make(slice), SkRect::Make(edge),
                                 SkSamplingOptions(), &faded, SkCanvas::kFast_SrcRectConstraint);
        }
    }
    return true;
}

ShadowCorners::Picture ShadowCorners::GetPicture(const Corner& corner, const SkRRect& caster) {
    const auto found = std::ranges::find(known_, corner, &KnownCorner::corner);
    if (found != known_.end()) {
        std::rotate(known_.begin(), found, found + 1);
        return known_.front().picture;
    }

    const SkIRect& area = corner.area;
    SkBitmap exact;
    SkBitmap pixels;
    if (!AllocatePixels(SkImageInfo::Make(area.size(), kRGBA_F32_SkColorType, kPremul_SkAlphaType),
                        exact) ||
        !AllocatePixels(SkImageInfo::MakeN32Premul(area.size()), pixels)) {
        return Picture();
    }
    SkCanvas canvas(exact);
    // Far from the origin, Skia takes some round shapes for dented ones, and their shadow is lost.
    const SkPoint place{caster.rect().fLeft, caster.rect().fTop};
    canvas.translate(place.fX - static_cast<float>(area.fLeft),
                     place.fY - static_cast<float>(area.fTop));
    Compute(canvas, SkPath::RRect(caster.makeOffset(-place.fX, -place.fY)), corner.info,
            area.topLeft());
    for (int y = 0; y < area.height(); ++y) {
        const auto* from = static_cast<const float*>(exact.getAddr(0, y));
        SkPMColor* to = pixels.getAddr32(0, y);
        for (int x = 0; x < area.width(); ++x) {
            to[x] = ToPixel(from + 4 * x);
        }
    }
    pixels.setImmutable();

    known_.insert(known_.begin(), {corner, {pixels.asImage(), GetSlice(pixels, corner.index)}});
    int64_t room = KEPT_PIXELS;
    const auto tooMany = std::ranges::find_if(known_, [&](const KnownCorner& known) {
        room -= std::max(CountPixels(known.corner.area), KEPT_PIXELS / KEPT_PICTURES);
        return room < 0;
    });
    known_.erase(tooMany, known_.end());
    return known_.front().picture;
}

}  // namespace KIVO::QOR
