#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "include/core/SkBlendMode.h"
#include "include/core/SkMatrix.h"
#include "include/core/SkPicture.h"
#include "include/core/SkPoint3.h"
#include "include/core/SkRegion.h"
#include "include/core/SkTextBlob.h"
#include "include/core/SkVertices.h"
#include "qorcoreui_adapter/geometry/qor_point.h"
#include "qorcoreui_adapter/geometry/rect.h"
#include "qorcoreui_adapter/paint/qor_paint.h"

class SkCanvas;

namespace KIVO::Media {
class PixelMap;
}

namespace KIVO::QOR {

struct Decoration;
class PlatformBitmap;
class QORPath;
class QORTexture;

/// The interface through which everything is drawn: into a window, a texture, a picture or a page
/// of a PDF document. A canvas that has nothing to draw on does nothing, and its functions return
/// 0, false or an empty value.
class PlatformCanvas {
public:
    enum ClipOp : int { DIFFERENCE = 0, INTERSECT = 1 };

    /// A grid of vertices over which an image is stretched. Vertices are x, y pairs, row by row.
    struct PixelMapDrawInfo {
        int32_t meshWidth = 0;  // number of cells in a row
        int32_t meshHeight = 0;
        const uint32_t* colors = nullptr;  // ARGB, one for each vertex; may be null
        const float* vertices = nullptr;
        int32_t vertexOffset = 0;  // number of floats to skip in `vertices`
        int32_t colorOffset = 0;   // number of colours to skip in `colors`

        /// Returns 0 for a mesh that is not drawn: it has no cells, or more vertices than the
        /// 65,536 that a 16-bit index can tell apart.
        int CountVertices() const;
    };

    /// Divides an image into columns and rows of cells. The first column keeps its width, the next
    /// one stretches, and so on in turn. The rows do the same with their height.
    struct Lattice {
        const int32_t* xDivisions = nullptr;  // where in the image each column but the first begins
        int32_t xCount = 0;
        const int32_t* yDivisions = nullptr;
        int32_t yCount = 0;
        /// One for each cell: 0 draws the image, 1 nothing, 2 the cell's colour.
        const uint8_t* rectTypes = nullptr;
        int32_t rectTypeCount = 0;
        /// The part of the image that is used. The whole image if this part has no area.
        int32_t left = 0;
        int32_t top = 0;
        int32_t right = 0;
        int32_t bottom = 0;
        const uint32_t* colors = nullptr;  // ARGB, one for each cell
        int32_t colorCount = 0;
    };

    /// The shadow that a path casts from a height onto the canvas.
    struct ShadowInfo {
        /// Position and radius of the only light, in pixels of the output. Its height is multiplied
        /// by lightHeightScale.
        static constexpr float LIGHT_X = 540;
        static constexpr float LIGHT_Y = 0;
        static constexpr float LIGHT_HEIGHT = 600;
        static constexpr float LIGHT_RADIUS = 800;

        // The sum of these two is the height of the path.
        int32_t elevation = 20;
        int32_t translationZ = 300;
        float trailingValue = 5.0f;  // has no effect: Skia does not support it
        uint8_t ambientAlpha = 10;
        uint8_t spotAlpha = 49;
        uint32_t ambientColor = 0x000000;  // RGB, like `spotColor`: the alphas above apply
        uint32_t spotColor = 0x808080;
        uint32_t flags = 0;         // of SkShadowFlags
        float opacity = 1;          // of the whole shadow
        bool trailingFlag = false;  // has no effect, like trailingValue
        float lightHeightScale = 1.0f;

        /// Returns the height of the path above the canvas.
        float GetZ() const {
            return static_cast<float>(elevation) + static_cast<float>(translationZ);
        }
        SkPoint3 GetLight() const { return {LIGHT_X, LIGHT_Y, lightHeightScale * LIGHT_HEIGHT}; }

        bool operator==(const ShadowInfo&) const = default;
    };

    virtual ~PlatformCanvas() = default;

    // These functions are not sorted, because callers outside the engine may rely on the order of
    // the virtual functions.

    virtual void DrawRect(const Rect& rect, const Brush& paint) = 0;
    virtual void DrawCircle(float cx, float cy, float radius, const Brush& paint) = 0;
    virtual void DrawOval(const Rect& oval, const Brush& paint) = 0;
    virtual void DrawRegion(const SkRegion& region, const Brush& paint) = 0;
    virtual void DrawRoundRect(const Rect& rect, const Brush& paint, float rx, float ry) = 0;
    // `y` is the baseline of the text. All DrawText functions but the one with a length leave out a
    // line feed at the end. A decoration is a filled rectangle behind the text; it may be null.
    virtual void DrawText(const QORPaint& paint, const std::string& utf8, float x, float y) = 0;
    virtual void DrawText(const QORPaint& paint, const std::u16string& text, float x, float y,
                          std::shared_ptr<Decoration> decoration) = 0;
    virtual void DrawText(const QORPaint& paint, const std::wstring& text, float x, float y,
                          std::shared_ptr<Decoration> decoration) = 0;
    virtual void DrawText(const QORPaint& paint, const uint16_t* text, size_t length, float x,
                          float y, std::shared_ptr<Decoration> decoration) = 0;
    /// The text begins `hOffset` pixels from the start of the path, and `vOffset` pixels below it.
    virtual void DrawTextOnPath(const QORPaint& paint, const std::u16string& text,
                                const QORPath& path, float hOffset, float vOffset) = 0;
    virtual void DrawTextBlob(const Brush& paint, sk_sp<SkTextBlob> blob, float x, float y) = 0;
    /// Draws a part of an oval. The angles are in degrees, clockwise from the right. With
    /// `useCenter`, lines join both ends of the arc to the centre.
    virtual void DrawArc(const Rect& oval, float startAngle, float sweepAngle, bool useCenter,
                         const Brush& paint) = 0;
    /// `points` holds `length` floats, four for each line. Draws the lines in the first `count`
    /// floats, or nothing if `count` is larger than `length`.
    virtual void DrawLines(const float* points, int count, int length, const Brush& paint) = 0;
    virtual void DrawLine(const QORPoint& from, const QORPoint& to, const Brush& paint) = 0;
    virtual void DrawDeformedPixelMap(const PlatformBitmap* bitmap, const PixelMapDrawInfo& info,
                                      const Brush& paint) = 0;
    virtual void DrawBitmap(const PlatformBitmap* bitmap, float x, float y, const Brush& paint) = 0;
    virtual void DrawBitmapRect(const PlatformBitmap* bitmap, const Rect& destination,
                                const Brush& paint) = 0;
    virtual void DrawBitmapRect(const PlatformBitmap* bitmap, const Rect& source,
                                const Rect& destination, const Brush& paint) = 0;
    virtual void DrawBitmapCircleShape(const PlatformBitmap* bitmap, const Rect& source, float cx,
                                       float cy, float radius) = 0;
    virtual void DrawBitmapRoundRectShape(const PlatformBitmap* bitmap, const Rect& source,
                                          const Rect& destination, float rx, float ry) = 0;
    /// `center` is the part of the image that stretches.
    virtual void DrawBitmapNine(const PlatformBitmap* bitmap, const Rect& center,
                                const Rect& destination, const Brush& paint) = 0;
    virtual void DrawBitmapLattice(const PlatformBitmap* bitmap, const Lattice& lattice,
                                   const Rect& destination, const Brush& paint) = 0;
    /// Despite its name, draws no shadow: fills the polygon with the paint's two gradient colours,
    /// from `start` to `end`.
    virtual void DrawPolylineShadow(const std::vector<QORPoint>& points, const QORPoint& start,
                                    const QORPoint& end, const QORPaint& paint) = 0;
    virtual void DrawPath(const QORPath& path, const Brush& paint) = 0;
    virtual void ClipRect(const Rect& rect) = 0;
    /// `border` holds the radii of the corners.
    virtual void ClipRRect(const Rect& rect, const Border& border) = 0;
    /// Clips to whole pixels. The matrix has no effect on `rect`. If `op` is a number that ClipOp
    /// does not name, this function intersects, while ClipPath and ClipRect subtract: callers may
    /// rely on it.
    virtual void ClipRegion(const Rect& rect, ClipOp op) = 0;
    // Save, SaveLayer and SaveLayerAlpha return the save count before the call, which
    // RestoreToCount takes. The count starts at 1.
    virtual int Save() = 0;
    virtual int SaveLayer(const Rect& bounds, const Brush& paint) = 0;
    virtual int SaveLayerAlpha(const Rect& bounds, int alpha) = 0;
    virtual void Restore() = 0;
    virtual void SetMatrix(const SkMatrix& matrix) = 0;
    virtual void ResetMatrix() = 0;
    virtual void Concat(const SkMatrix& matrix) = 0;
    /// Leaves `matrix` as it is if there is nothing to draw on.
    virtual void GetMatrix(SkMatrix& matrix) const = 0;
    virtual void Translate(float dx, float dy) = 0;
    /// Draws on the SkCanvas at the address `canvas` from now on; 0 stands for none. The caller
    /// keeps owning it.
    virtual void Initialize(unsigned long canvas) = 0;
    /// Leaves the canvas with nothing to draw on.
    virtual void Release() = 0;
    virtual int GetSaveCount() const = 0;
    virtual void RestoreToCount(int count) = 0;
    /// Fills the pixel map with the canvas's pixels, starting at (sourceX, sourceY).
    virtual void ReadPixels(Media::PixelMap* pixelMap, int sourceX, int sourceY) = 0;
    virtual void Scale(float sx, float sy) = 0;
    virtual void Rotate(float degrees) = 0;
    virtual void Rotate(float degrees, float px, float py) = 0;
    virtual void ClipPath(const QORPath& path, ClipOp op, bool antiAlias) = 0;
    virtual void ClipRect(const Rect& rect, ClipOp op) = 0;
    virtual void DrawTexture(float x, float y, const QORTexture& texture, const Brush& paint) = 0;
    virtual void DrawTextureRect(const Rect& source, const Rect& destination,
                                 const QORTexture& texture, const Brush& paint) = 0;
    /// Draws the image that QORSkiaTexture::SetSkImage has made of the texture. Draws nothing
    /// before that.
    virtual void DrawTextureWithImage(float x, float y, const QORTexture& texture,
                                      const Brush& paint) = 0;
    virtual void DrawPoint(float x, float y, const Brush& paint) = 0;
    /// `points` holds two floats for each of the `count` points.
    virtual void DrawPoints(int count, const float* points, const Brush& paint) = 0;
    virtual void DrawPaint(const Brush& paint) = 0;
    virtual void DrawColor(uint32_t argb, SkBlendMode mode) = 0;
    virtual void Skew(float sx, float sy) = 0;
    /// `positions` holds `positionCount` floats, two for each vertex. The other arrays may be null.
    /// The colours are multiplied by the paint's shader, if it has one.
    virtual void DrawVertices(SkVertices::VertexMode mode, const float* positions,
                              const float* texCoords, const int* colors, const uint16_t* indices,
                              int positionCount, int indexCount, const Brush& paint) = 0;
    /// Makes everything within the clip transparent.
    virtual void Clear() = 0;
    /// Draws into the pixels of the texture from now on. If it has none, the canvas has nothing to
    /// draw on.
    virtual void Reset(const QORTexture& texture) = 0;
    virtual SkRect GetLocalClipBounds() const = 0;
    virtual SkIRect GetDeviceClipBounds() const = 0;
    /// Returns true if the area surely lies outside the clip, so that drawing there has no effect.
    virtual bool QuickReject(float left, float top, float right, float bottom) const = 0;
    virtual bool QuickReject(const QORPath* path) const = 0;
    virtual void DrawPicture(sk_sp<SkPicture> picture) = 0;
    virtual void DrawShadow(const QORPath& path, const ShadowInfo& info) = 0;
};

}  // namespace KIVO::QOR
