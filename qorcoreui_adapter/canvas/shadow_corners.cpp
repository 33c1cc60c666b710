#include "qorcoreui_adapter/canvas/shadow_corners.h"

#include <algorithm>
#include <array>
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
/// The areas of the four corners in the order of SkRRect::Corner, which is clockwise, or those of
/// the edges that follow them.
using Areas = std::array<SkIRect, 4>;

constexpr int FAR = 1 << 20;  // in pixels; beyond any output
/// The cache holds at most this many pictures, with at most this many pixels in all.
constexpr int64_t MAX_CACHED_PICTURES = 128;
constexpr int64_t MAX_CACHED_PIXELS = 1 << 22;
constexpr int64_t MAX_SHADOW_PIXELS = MAX_CACHED_PIXELS / 4;  // in the pictures of one shadow

/// Returns the caster in pixels of the output. Returns nothing if it is no rectangle, rounded
/// rectangle or oval, or is not upright there.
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

/// Returns the part of the caster in which the corner is rounded. Its width and height are at least
/// a pixel, also for a sharp corner.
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

/// Returns the area of the output in which this corner changes the shadow.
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

int64_t CountPixels(const Areas& areas) {
    int64_t count = 0;
    for (const SkIRect& area : areas) {
        count += CountPixels(area);
    }
    return count;
}

/// Returns the areas of the corners, changed so that none overlap. Corners without an edge between
/// them meet in the middle of the caster. If there is no edge at all, the first area is the whole
/// shadow and the others are empty.
Areas RemoveOverlaps(const Areas& corners, const SkRect& caster) {
    const auto& [upperLeft, upperRight, lowerRight, lowerLeft] = corners;
    SkIRect outer = upperLeft;
    std::ranges::for_each(corners, [&](const SkIRect& corner) { outer.join(corner); });
    // The rectangle between the corners. Where they overlap, its edges are the wrong way round.
    SkIRect inner = SkIRect::MakeLTRB(std::max(upperLeft.fRight, lowerLeft.fRight),
                                      std::max(upperLeft.fBottom, upperRight.fBottom),
                                      std::min(upperRight.fLeft, lowerRight.fLeft),
                                      std::min(lowerLeft.fTop, lowerRight.fTop));
    const bool lacksTopAndBottom = inner.fLeft >= inner.fRight;
    const bool lacksLeftAndRight = inner.fTop >= inner.fBottom;
    if (lacksTopAndBottom && lacksLeftAndRight) {
        return {outer};
    }
    if (lacksTopAndBottom) {
        inner.fLeft = inner.fRight = SkScalarRoundToInt(caster.centerX());
    }
    if (lacksLeftAndRight) {
        inner.fTop = inner.fBottom = SkScalarRoundToInt(caster.centerY());
    }
    return {SkIRect::MakeLTRB(outer.fLeft, outer.fTop, inner.fLeft, inner.fTop),
            SkIRect::MakeLTRB(inner.fRight, outer.fTop, outer.fRight, inner.fTop),
            SkIRect::MakeLTRB(inner.fRight, inner.fBottom, outer.fRight, outer.fBottom),
            SkIRect::MakeLTRB(outer.fLeft, inner.fBottom, inner.fLeft, outer.fBottom)};
}

/// Returns the areas of the corners' pictures. They do not overlap: see RemoveOverlaps.
Areas GetCorners(const SkRRect& caster, const ShadowInfo& info) {
    Areas corners;
    for (int i = 0; i < 4; ++i) {
        corners[i] = GetArea(GetRounding(caster, i), info);
    }
    return RemoveOverlaps(corners, caster.rect());
}

/// Returns the areas between the corners.
Areas GetEdges(const Areas& corners) {
    const auto& [upperLeft, upperRight, lowerRight, lowerLeft] = corners;
    return {
        SkIRect::MakeLTRB(upperLeft.fRight, upperLeft.fTop, upperRight.fLeft, upperLeft.fBottom),
        SkIRect::MakeLTRB(upperRight.fLeft, upperRight.fBottom, upperRight.fRight, lowerRight.fTop),
        SkIRect::MakeLTRB(lowerLeft.fRight, lowerRight.fTop, lowerRight.fLeft, lowerRight.fBottom),
        SkIRect::MakeLTRB(lowerLeft.fLeft, upperLeft.fBottom, lowerLeft.fRight, lowerLeft.fTop)};
}

/// Returns the row or column of a corner's picture that touches the edge after the corner. Leaves
/// out the ends that the shadow does not darken.
SkIRect GetSlice(const SkBitmap& picture, int corner) {
    // The edge after the upper left corner begins at the right of its picture, the edge after the
    // upper right corner at the bottom, and so on.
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

/// Converts an exact colour (red, green, blue and alpha from 0 to 1, premultiplied) to a pixel of a
/// picture. Skia shows the pixel as floor(pixel + background * (1 - alpha / 256)). The returned one
/// makes up for that error on a light background, where shadows are seen best.
SkPMColor ToPixel(const float* exact) {
    constexpr float LIGHT_BACKGROUND = 235;
    constexpr float OPAQUE = 255;
    const int alpha = static_cast<int>(exact[3] * OPAQUE + 0.5f);
    if (alpha == 0) {
        return SK_ColorTRANSPARENT;
    }
    // The exact share of the background that the shadow hides is exact[3], and not alpha / 256.
    const float lostBackground = LIGHT_BACKGROUND * (static_cast<float>(alpha) / 256 - exact[3]);
    const auto channel = [&](float color) {
        constexpr float ROUNDING = 0.5f + 0.5f;  // to the nearest value, and for Skia's floor
        return std::clamp(static_cast<int>(color * OPAQUE + lostBackground + ROUNDING), 0, alpha);
    };
    return SkColorSetARGB(alpha, channel(exact[0]), channel(exact[1]), channel(exact[2]));
}

/// Has Skia draw the part of the shadow that lies in `area`. Returns an empty bitmap if there is no
/// memory for it.
SkBitmap DrawPicture(const SkRRect& caster, const SkIRect& area, const ShadowInfo& info) {
    SkBitmap exact;
    SkBitmap picture;
    if (!AllocatePixels(SkImageInfo::Make(area.size(), kRGBA_F32_SkColorType, kPremul_SkAlphaType),
                        exact) ||
        !AllocatePixels(SkImageInfo::MakeN32Premul(area.size()), picture)) {
        return SkBitmap();
    }
    SkCanvas canvas(exact);
    // Far from the origin, Skia takes some round shapes for concave ones and draws no shadow. So
    // the caster is moved to the origin, and the canvas is translated to make up for that.
    const SkPoint casterOrigin{caster.rect().fLeft, caster.rect().fTop};
    canvas.translate(casterOrigin.fX - static_cast<float>(area.fLeft),
                     casterOrigin.fY - static_cast<float>(area.fTop));
    ShadowCorners::DrawWithSkia(
        canvas, SkPath::RRect(caster.makeOffset(-casterOrigin.fX, -casterOrigin.fY)), info,
        area.topLeft());
    for (int y = 0; y < area.height(); ++y) {
        const auto* source = static_cast<const float*>(exact.getAddr(0, y));
        SkPMColor* target = picture.getAddr32(0, y);
        for (int x = 0; x < area.width(); ++x) {
            target[x] = ToPixel(source + 4 * x);
        }
    }
    picture.setImmutable();
    return picture;
}

}  // namespace

void ShadowCorners::DrawWithSkia(SkCanvas& canvas, const SkPath& caster, const ShadowInfo& info,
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

    // 1. Divide the shadow into corners and edges.
    const Areas corners = GetCorners(*caster, info);
    const Areas edges = GetEdges(corners);
    const bool hasAllEdges = std::ranges::none_of(edges, &SkIRect::isEmpty);
    if (CountPixels(corners) > MAX_SHADOW_PIXELS) {
        return false;
    }

    // 2. Draw each corner's picture and the edge after it.
    const SkAutoCanvasRestore restore(&canvas, /*doSave=*/true);
    canvas.resetMatrix();
    SkPaint faded;
    faded.setAlphaf(info.opacity);
    ShadowInfo opaque = info;  // so that a shadow that fades can go on using its pictures
    opaque.opacity = 1;
    // If the first corner is the whole shadow, the others are empty.
    for (int i = 0; i < 4 && !corners[i].isEmpty(); ++i) {
        // On a caster with all edges, a corner's picture does not depend on the other corners.
        // `keyShape` is only compared, never drawn.
        const SkRRect keyShape = hasAllEdges ? SkRRect::MakeRect(GetRounding(*caster, i)) : *caster;
        const auto [image, slice] = GetOrCreatePicture({keyShape, i, corners[i], opaque}, *caster);
        canvas.drawImage(image, static_cast<float>(corners[i].fLeft),
                         static_cast<float>(corners[i].fTop), SkSamplingOptions(), &faded);

        // Repeat the picture's slice along the edge after the corner. The slice covers only the
        // dark part of the edge's thickness, so draw only the stripe of the edge that continues it.
        const bool isHorizontal = i % 2 == 0;  // the top or the bottom edge
        const SkIRect stripe = slice.makeOffset(corners[i].topLeft())
                                   .makeOutset(isHorizontal ? FAR : 0, isHorizontal ? 0 : FAR);
        if (SkIRect edge; edge.intersect(edges[i], stripe)) {
            canvas.drawImageRect(image, SkRect::Make(slice), SkRect::Make(edge),
                                 SkSamplingOptions(), &faded, SkCanvas::kFast_SrcRectConstraint);
        }
    }
    return true;
}

ShadowCorners::Picture ShadowCorners::GetOrCreatePicture(const PictureKey& key,
                                                         const SkRRect& caster) {
    const auto found = std::ranges::find(cache_, key, &CachedPicture::key);
    if (found != cache_.end()) {
        std::rotate(cache_.begin(), found, found + 1);
        return cache_.front().picture;
    }

    const SkBitmap pixels = DrawPicture(caster, key.area, key.info);
    if (pixels.isNull()) {
        return Picture();
    }
    cache_.insert(cache_.begin(), {key, {pixels.asImage(), GetSlice(pixels, key.corner)}});
    RemoveExcessPictures();
    return cache_.front().picture;
}

void ShadowCorners::RemoveExcessPictures() {
    // Every picture, however small, counts as 1 / MAX_CACHED_PICTURES of the pixels or more. So
    // this one sum keeps both limits.
    int64_t pixelsLeft = MAX_CACHED_PIXELS;
    const auto firstToRemove = std::ranges::find_if(cache_, [&](const CachedPicture& cached) {
        pixelsLeft -=
            std::max(CountPixels(cached.key.area), MAX_CACHED_PIXELS / MAX_CACHED_PICTURES);
        return pixelsLeft < 0;
    });
    cache_.erase(firstToRemove, cache_.end());
}

}  // namespace KIVO::QOR
