/*
 * Draws bitmaps and textures through Skia as plain images, nine patches, lattices and deformed
 * meshes. A bitmap or texture first becomes an SkImage, which RenewImage can replace by a fresh
 * one where its memory is the canvas's own or where Skia could show outdated mipmaps.
 * DrawBitmapRect may then exchange it for a smaller copy, and the DrawImage overloads hand it to
 * Draw together with the paint. The renewal comes before Draw, because Draw may paint a shadow
 * into the same memory ahead of the picture.
 */
#include <algorithm>
#include <vector>

#include "base/numbers.h"
#include "include/core/SkBitmap.h"
#include "include/core/SkImage.h"
#include "qorcoreui_adapter/canvas/seams.h"
#include "qorcoreui_adapter/canvas/skia_canvas.h"
#include "qorcoreui_adapter/image/mipmapped_image.h"
#include "qorcoreui_adapter/image/platform_bitmap.h"
#include "qorcoreui_adapter/image/qor_texture.h"

namespace KIVO::QOR {

namespace {

/// Returns the filter for Skia functions that support only the nearest and the linear one.
SkFilterMode FilterOf(const Brush& paint) {
    return paint.GetFilterQuality() != Brush::NEAREST ? SkFilterMode::kLinear
                                                      : SkFilterMode::kNearest;
}

/// Truncates the origin and the size to whole pixels.
SkIRect ToSkIRect(const Rect& rect) {
    // Origin and size are truncated apart from each other: x = 0.9 with a width of 10.5 gives 0 to
    // 10, although the right edge lies at 11.4. A plain sum could overflow for a huge origin and
    // width, which is undefined for signed numbers.
    const int left = TruncToInt(rect.x);
    const int top = TruncToInt(rect.y);
    return SkIRect::MakeLTRB(left, top, SaturatingAdd(left, TruncToInt(rect.width)),
                             SaturatingAdd(top, TruncToInt(rect.height)));
}

Rect GetArea(const PlatformBitmap* bitmap) {
    const SizeT<int> size = bitmap != nullptr ? bitmap->GetSize() : SizeT<int>();
    return RectT<int>(0, 0, size.width, size.height).ToRect();
}

/// Converts a lattice for Skia, which reads a type and a colour for every cell or for none. Missing
/// and unknown types draw the image, missing colours are transparent.
class SkiaLattice {
public:
    // Keeps the caller's pointers to the divisions, so those arrays must stay valid until the
    // lattice is drawn. `lattice_` also points into this object, so a copy of it would still refer
    // to the members of the first one.
    explicit SkiaLattice(const PlatformCanvas::Lattice& lattice)
        : bounds_(SkIRect::MakeLTRB(lattice.left, lattice.top, lattice.right, lattice.bottom)) {
        lattice_.fXDivs = lattice.xDivisions;
        // A count is kept only together with its array, and a negative one becomes 0. FillCells
        // adds 1 to each count to get the cells, so -1 would leave none.
        lattice_.fXCount = lattice.xDivisions != nullptr ? std::max(lattice.xCount, 0) : 0;
        lattice_.fYDivs = lattice.yDivisions;
        lattice_.fYCount = lattice.yDivisions != nullptr ? std::max(lattice.yCount, 0) : 0;
        lattice_.fBounds = bounds_.isEmpty() ? nullptr : &bounds_;
        lattice_.fRectTypes = nullptr;
        lattice_.fColors = nullptr;
        if (lattice.rectTypes != nullptr && lattice.rectTypeCount > 0) {
            FillCells(lattice);
        }
    }

    const SkCanvas::Lattice& GetSkLattice() const { return lattice_; }

private:
    using RectType = SkCanvas::Lattice::RectType;

    void FillCells(const PlatformCanvas::Lattice& lattice) {
        // n divisions make n + 1 cells along an axis, so one division each way makes 2 * 2 = 4
        // cells. With three types, the fourth cell keeps kDefault.
        const size_t count = (size_t(lattice_.fXCount) + 1) * (size_t(lattice_.fYCount) + 1);
        types_.resize(count, RectType::kDefault);
        for (size_t i = 0; i < std::min<size_t>(count, lattice.rectTypeCount); ++i) {
            if (lattice.rectTypes[i] <= RectType::kFixedColor) {
                types_[i] = static_cast<RectType>(lattice.rectTypes[i]);
            }
        }
        colors_.resize(count, SK_ColorTRANSPARENT);
        if (lattice.colors != nullptr) {
            // A negative count has to become 0 before it is converted to size_t. It would turn
            // into a huge number, and `count` colours would be read from an array that may hold
            // fewer.
            std::copy_n(lattice.colors, std::min<size_t>(count, std::max(lattice.colorCount, 0)),
                        colors_.begin());
        }
        lattice_.fRectTypes = types_.data();
        lattice_.fColors = colors_.data();
    }

    SkIRect bounds_;
    std::vector<RectType> types_;
    std::vector<SkColor> colors_;
    SkCanvas::Lattice lattice_;
};

/// Spreads the image evenly over the grid, and makes two triangles of each cell.
void ConvertMeshInfoToTextureInfo(int columns, int rows, const SkImage& image,
                                  SkVertices::Builder& builder) {
    // Texture coordinates are in pixels of the image, not from 0 to 1: for a width of 100 and two
    // columns they are 0, 50 and 100. Their order, row by row from the left, must match that of
    // the vertices.
    SkPoint* texCoord = builder.texCoords();
    for (int row = 0; row <= rows; ++row) {
        for (int column = 0; column <= columns; ++column) {
            *texCoord++ = {static_cast<float>(image.width()) * column / columns,
                           static_cast<float>(image.height()) * row / rows};
        }
    }
    uint16_t* index = builder.indices();
    for (int row = 0; row < rows; ++row) {
        for (int column = 0; column < columns; ++column) {
            // Each row has columns + 1 vertices. With two columns, the second cell of the first
            // row has upperLeft = 1 and lowerLeft = 4, which makes the triangles 1, 4, 5 and 1, 5,
            // 2.
            const int upperLeft = row * (columns + 1) + column;
            const int lowerLeft = upperLeft + columns + 1;
            for (int vertex : {upperLeft, lowerLeft, lowerLeft + 1,  //
                               upperLeft, lowerLeft + 1, upperLeft + 1}) {
                *index++ = static_cast<uint16_t>(vertex);
            }
        }
    }
}

/// Copies the positions of the vertices, and their colours if they have any.
void PrepareMeshBuilder(const PlatformCanvas::PixelMapDrawInfo& info,
                        SkVertices::Builder& builder) {
    const int count = info.CountVertices();
    const float* vertices = info.vertices + info.vertexOffset;
    for (int i = 0; i < count; ++i) {
        builder.positions()[i] = {vertices[2 * i], vertices[2 * i + 1]};
    }
    // The builder has room for colours only if MakeMesh set the flag for them, so both must test
    // the same pointer.
    if (info.colors != nullptr) {
        std::copy_n(info.colors + info.colorOffset, count, builder.colors());
    }
}

sk_sp<SkVertices> MakeMesh(const PlatformCanvas::PixelMapDrawInfo& info, const SkImage& image) {
    uint32_t flags = SkVertices::kHasTexCoords_BuilderFlag;
    if (info.colors != nullptr) {
        flags |= SkVertices::kHasColors_BuilderFlag;
    }
    // Each cell has two triangles, with six indices.
    SkVertices::Builder builder(SkVertices::kTriangles_VertexMode, info.CountVertices(),
                                info.meshWidth * info.meshHeight * 6, flags);
    if (!builder.isValid()) {
        return nullptr;
    }
    PrepareMeshBuilder(info, builder);
    ConvertMeshInfoToTextureInfo(info.meshWidth, info.meshHeight, image, builder);
    return builder.detach();
}

}  // namespace

// Returns the same pointer if the image can be drawn as it is. RenewShader and DrawBitmapRect
// compare pointers to see whether anything was replaced. Null and an image whose pixels cannot be
// read directly come back unchanged too.
sk_sp<SkImage> SkiaCanvas::RenewImage(sk_sp<SkImage> image, const Brush& paint) const {
    SkPixmap pixels;
    SkPixmap target;
    if (canvas_ == nullptr || image == nullptr || !image->peekPixels(&pixels)) {
        return image;
    }
    // If the canvas draws into the memory of the image itself, it needs a copy: it would overwrite
    // pixels that it has yet to read.
    if (canvas_->peekPixels(&target) && target.addr() == pixels.addr()) {
        return SkImage::MakeRasterCopy(pixels);
    }
    // Skia keeps the mipmaps of an image, even if a host has drawn into its memory since. A new
    // image over the same memory gets new mipmaps.
    if (paint.GetSampling().mipmap != SkMipmapMode::kNone) {
        // The new image holds a reference to the old one, which keeps the pixels alive.
        // image.release() hands that reference over without dropping it, and Skia calls this
        // function once it no longer needs the memory.
        const auto release = [](const void*, void* owner) {
            static_cast<SkImage*>(owner)->unref();
        };
        return SkImage::MakeFromRaster(pixels, release, image.release());
    }
    return image;
}

sk_sp<SkImage> SkiaCanvas::GetRenewedImage(const PlatformBitmap* bitmap, const Brush& paint) const {
    return bitmap != nullptr ? RenewImage(bitmap->GetSkImage(), paint) : nullptr;
}

std::optional<Brush> SkiaCanvas::RenewShader(const Brush& paint) const {
    const SkShader* shader = paint.GetSkPaint().getShader();
    SkMatrix matrix;
    SkTileMode tileModes[2];
    SkImage* image = shader != nullptr ? shader->isAImage(&matrix, tileModes) : nullptr;
    // isAImage only lends its pointer, whereas RenewImage takes over a reference, so sk_ref_sp
    // adds one. If the shader has no image, both sides of the comparison below are null.
    const sk_sp<SkImage> renewedImage = RenewImage(sk_ref_sp(image), paint);
    if (renewedImage.get() == image || renewedImage == nullptr) {
        return std::nullopt;
    }
    Brush renewed(paint);
    renewed.SetShader(
        renewedImage->makeShader(tileModes[0], tileModes[1], paint.GetSampling(), matrix));
    return renewed;
}

// Returns how many canvas pixels a source pixel gets, on the axis where it gets more, so that a
// copy chosen by it is fine enough for both. 32 pixels drawn 32 units wide on a canvas scaled by
// 0.2 give 32 * 0.2 / 32 = 0.2.
float SkiaCanvas::GetScale(const Rect& source, const Rect& destination) const {
    SkSize scale;
    SkPixmap pixels;
    if (canvas_ == nullptr || !canvas_->peekPixels(&pixels) ||
        !canvas_->getTotalMatrix().decomposeScale(&scale)) {
        return 1;
    }
    return std::max(destination.width * scale.width() / source.width,
                    destination.height * scale.height() / source.height);
}

void SkiaCanvas::DrawImage(const sk_sp<SkImage>& image, float x, float y, const Brush& paint) {
    Draw(
        paint,
        [&](const SkPaint& skPaint) {
            canvas_->drawImage(image, x, y, paint.GetSampling(), &skPaint);
        },
        ShadowOf::PICTURE);
}

void SkiaCanvas::DrawImage(const sk_sp<SkImage>& image, const SkRect& source,
                           const SkRect& destination, const Brush& paint) {
    // MakeImage returns null for a texture without pixels, and the function below would call
    // isOpaque on it.
    if (image == nullptr) {
        return;
    }
    // Only an opaque image may get an enlarged area, as two translucent ones would overlap there
    // and show a darker line. The strict constraint keeps the filter from reading pixels beside
    // `source`, such as the next picture on a sheet.
    Draw(
        paint,
        [&](const SkPaint& skPaint) {
            // CloseSeams keeps the background from showing between two opaque images that touch.
            canvas_->drawImageRect(
                image, source,
                image->isOpaque() ? CloseSeams(destination, *canvas_, skPaint) : destination,
                paint.GetSampling(), &skPaint, SkCanvas::kStrict_SrcRectConstraint);
        },
        ShadowOf::PICTURE);
}

void SkiaCanvas::DrawBitmap(const PlatformBitmap* bitmap, float x, float y, const Brush& paint) {
    const Rect whole = GetArea(bitmap);
    DrawBitmapRect(bitmap, whole, {x, y, whole.width, whole.height}, paint);
}

void SkiaCanvas::DrawBitmapRect(const PlatformBitmap* bitmap, const Rect& destination,
                                const Brush& paint) {
    DrawBitmapRect(bitmap, GetArea(bitmap), destination, paint);
}

void SkiaCanvas::DrawBitmapRect(const PlatformBitmap* bitmap, const Rect& source,
                                const Rect& destination, const Brush& paint) {
    const auto image = bitmap != nullptr ? bitmap->GetImage() : nullptr;
    if (image == nullptr) {
        return;
    }
    sk_sp<SkImage> shown = RenewImage(image->GetSkImage(), paint);
    // GetForScale adapts `part` to the copy that it returns: in one of half the size, a part from
    // 10 to 30 would lie from 5 to 15.
    SkRect part = source.ToSkRect();
    // To draw the image much smaller, use one of its smaller copies, and the same part of it. The
    // images that RenewImage makes have no smaller copies.
    if (shown == image->GetSkImage() && paint.GetFilterQuality() == Brush::LINEAR) {
        shown = image->GetForScale(GetScale(source, destination), part);
    }
    DrawImage(shown, part, destination.ToSkRect(), paint);
}

void SkiaCanvas::DrawBitmapCircleShape(const PlatformBitmap* bitmap, const Rect& source, float cx,
                                       float cy, float radius) {
    const Rect square(cx - radius, cy - radius, 2 * radius, 2 * radius);
    DrawBitmapRoundRectShape(bitmap, source, square, radius, radius);
}

void SkiaCanvas::DrawBitmapRoundRectShape(const PlatformBitmap* bitmap, const Rect& source,
                                          const Rect& destination, float rx, float ry) {
    if (canvas_ == nullptr) {
        return;
    }
    // Saves before the clip is set and restores at the end of the scope, so the clip acts on this
    // bitmap only.
    SkAutoCanvasRestore restore(canvas_, /*doSave=*/true);
    const BorderRadius corner{rx, ry};
    ClipRRect(destination, {corner, corner, corner, corner});
    Brush smooth;
    smooth.SetFilterQuality(Brush::LINEAR);
    DrawBitmapRect(bitmap, source, destination, smooth);
}

void SkiaCanvas::DrawBitmapNine(const PlatformBitmap* bitmap, const Rect& center,
                                const Rect& destination, const Brush& paint) {
    // Fetched once, ahead of Draw: if the bitmap shares the memory of the canvas, its shadow must
    // not get into the pixels that are read for the picture.
    const sk_sp<SkImage> image = GetRenewedImage(bitmap, paint);
    Draw(
        paint,
        [&](const SkPaint& skPaint) {
            canvas_->drawImageNine(image.get(), ToSkIRect(center), destination.ToSkRect(),
                                   FilterOf(paint), &skPaint);
        },
        ShadowOf::PICTURE);
}

void SkiaCanvas::DrawBitmapLattice(const PlatformBitmap* bitmap, const Lattice& lattice,
                                   const Rect& destination, const Brush& paint) {
    const sk_sp<SkImage> image = GetRenewedImage(bitmap, paint);
    const SkiaLattice cells(lattice);
    Draw(
        paint,
        [&](const SkPaint& skPaint) {
            canvas_->drawImageLattice(image.get(), cells.GetSkLattice(), destination.ToSkRect(),
                                      FilterOf(paint), &skPaint);
        },
        ShadowOf::PICTURE);
}

void SkiaCanvas::DrawDeformedPixelMap(const PlatformBitmap* bitmap, const PixelMapDrawInfo& info,
                                      const Brush& paint) {
    const sk_sp<SkImage> image = GetRenewedImage(bitmap, paint);
    if (image == nullptr || info.vertices == nullptr || info.CountVertices() == 0) {
        return;
    }
    Brush filled(paint);
    // Replaces the shader of the paint. It needs no matrix, since the texture coordinates of the
    // mesh are already in pixels of the image.
    filled.SetShader(
        image->makeShader(SkTileMode::kClamp, SkTileMode::kClamp, paint.GetSampling()));
    DrawSkVertices(MakeMesh(info, *image), filled);
}

// Textures. --------------------------------------------------------------------------------------

sk_sp<SkImage> SkiaCanvas::MakeImage(const QORTexture& texture) const {
    const SkBitmap bitmap = QORSkiaTexture::Of(texture).GetSkBitmap();
    SkPixmap pixels;
    if (canvas_ == nullptr || !bitmap.peekPixels(&pixels)) {
        return nullptr;
    }
    // A canvas without pixels records a picture, which keeps the image after this call. So it gets
    // an image with a copy of the pixels.
    SkPixmap target;
    if (!canvas_->peekPixels(&target)) {
        return SkImage::MakeFromBitmap(bitmap);
    }
    // The image uses the memory of the texture, and need not release it.
    return SkImage::MakeFromRaster(pixels, nullptr, nullptr);
}

void SkiaCanvas::DrawTexture(float x, float y, const QORTexture& texture, const Brush& paint) {
    DrawImage(RenewImage(MakeImage(texture), paint), x, y, paint);
}

void SkiaCanvas::DrawTextureRect(const Rect& source, const Rect& destination,
                                 const QORTexture& texture, const Brush& paint) {
    DrawImage(RenewImage(MakeImage(texture), paint), source.ToSkRect(), destination.ToSkRect(),
              paint);
}

void SkiaCanvas::DrawTextureWithImage(float x, float y, const QORTexture& texture,
                                      const Brush& paint) {
    // Takes the image that was set on the texture, not one made from its pixels, and does not
    // renew it.
    DrawImage(QORSkiaTexture::Of(texture).GetSkImage(), x, y, paint);
}

}  // namespace KIVO::QOR
