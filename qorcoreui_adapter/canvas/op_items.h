#pragma once

#include <memory>
#include <vector>

#include "qorcoreui_adapter/canvas/faded_calls.h"
#include "qorcoreui_adapter/canvas/recorded_call.h"
#include "qorcoreui_adapter/canvas/solid_shape.h"

namespace KIVO::QOR {

/// Selects one of several canvas functions with the same name by its parameter types.
template <typename... Parameters>
constexpr auto Overload(void (PlatformCanvas::*operation)(Parameters...)) {
    return operation;
}

// The items that CanvasHolder records: one type for each canvas call. Most are a RecordedCall, or
// one that can do more:
// - A RecordedRectangle knows in which area it draws.
// - A RecordedSolid knows the rectangle, rounded or not, that it fills or clips to.
// - A RecordedFading can be drawn translucently, although its call takes no paint.

using RectOpItem = RecordedSolid<RecordedRectangle<&PlatformCanvas::DrawRect>, &SolidShape::OfRect>;
using CircleOpItem = RecordedCall<&PlatformCanvas::DrawCircle>;
using OvalOpItem = RecordedCall<&PlatformCanvas::DrawOval>;
using RegionOpItem = RecordedCall<&PlatformCanvas::DrawRegion>;
using RoundRectOpItem =
    RecordedSolid<RecordedCall<&PlatformCanvas::DrawRoundRect>, &SolidShape::OfRoundRect>;
using ArcOpItem = RecordedCall<&PlatformCanvas::DrawArc>;
using LineOpItem = RecordedCall<&PlatformCanvas::DrawLine>;
using PointOpItem = RecordedCall<&PlatformCanvas::DrawPoint>;
using PathOpItem = RecordedCall<&PlatformCanvas::DrawPath>;
using PaintOpItem = RecordedCall<&PlatformCanvas::DrawPaint>;
using PolylineShadowOpItem = RecordedCall<&PlatformCanvas::DrawPolylineShadow>;
/// Has the type DRAW_WITH_PAINT, although a shadow takes no paint: so DrawCmdList::GetFilledShape
/// looks on, and finds the shape that casts the shadow. Callers may rely on the type too.
using ShadowOpItem = RecordedFading<RecordedCall<&PlatformCanvas::DrawShadow>, &Faded::DrawShadow>;
using ColorOpItem =
    RecordedFading<RecordedCall<&PlatformCanvas::DrawColor, OpItem::DRAW>, &Faded::DrawColor>;
using ClearOpItem =
    RecordedFading<RecordedCall<&PlatformCanvas::Clear, OpItem::DRAW>, &Faded::Clear>;
using PictureOpItem =
    RecordedFading<RecordedCall<&PlatformCanvas::DrawPicture, OpItem::DRAW>, &Faded::DrawPicture>;

using TextBlobOpItem = RecordedCall<&PlatformCanvas::DrawTextBlob>;
using PathTextOpItem = RecordedCall<&PlatformCanvas::DrawTextOnPath>;

using BitmapOpItem = RecordedRectangle<&PlatformCanvas::DrawBitmap>;
using BitmapRectOpItem =
    RecordedRectangle<Overload<const PlatformBitmap*, const Rect&, const Brush&>(
        &PlatformCanvas::DrawBitmapRect)>;
/// Draws a part of the bitmap.
using BitmapRectShapeOpItem =
    RecordedCall<Overload<const PlatformBitmap*, const Rect&, const Rect&, const Brush&>(
        &PlatformCanvas::DrawBitmapRect)>;
using BitmapNineOpItem = RecordedCall<&PlatformCanvas::DrawBitmapNine>;
using BitmapLatticeOpItem = RecordedCall<&PlatformCanvas::DrawBitmapLattice>;
using DeformedPixelMapOpItem = RecordedCall<&PlatformCanvas::DrawDeformedPixelMap>;
using BitmapCircleShapeOpItem =
    RecordedFading<RecordedCall<&PlatformCanvas::DrawBitmapCircleShape, OpItem::DRAW>,
                   &Faded::DrawBitmapCircleShape>;
using BitmapRoundRectShapeOpItem =
    RecordedFading<RecordedCall<&PlatformCanvas::DrawBitmapRoundRectShape, OpItem::DRAW>,
                   &Faded::DrawBitmapRoundRectShape>;
using TextureOpItem = RecordedCall<&PlatformCanvas::DrawTexture>;
using TextureRectOpItem = RecordedCall<&PlatformCanvas::DrawTextureRect>;
using ImageOpItem = RecordedCall<&PlatformCanvas::DrawTextureWithImage>;

using SaveOpItem = RecordedCall<&PlatformCanvas::Save, OpItem::SAVE_RESTORE>;
using RestoreOpItem = RecordedCall<&PlatformCanvas::Restore, OpItem::SAVE_RESTORE>;
using SaveLayerOpItem = RecordedCall<&PlatformCanvas::SaveLayer, OpItem::SAVE_LAYER>;
using SaveLayerAlphaOpItem = RecordedCall<&PlatformCanvas::SaveLayerAlpha, OpItem::SAVE_LAYER>;

using Matrix3fOpItem = RecordedCall<&PlatformCanvas::SetMatrix, OpItem::MATRIX>;
using ResetMatrixOpItem = RecordedCall<&PlatformCanvas::ResetMatrix, OpItem::MATRIX>;
using ConcatOpItem = RecordedCall<&PlatformCanvas::Concat, OpItem::MATRIX>;
// These three have the type DRAW, although they draw nothing: callers may rely on it.
using TranslateOpItem = RecordedCall<&PlatformCanvas::Translate, OpItem::DRAW>;
using ScaleOpItem = RecordedCall<&PlatformCanvas::Scale, OpItem::DRAW>;
using RotateOpItem =
    RecordedCall<Overload<float, float, float>(&PlatformCanvas::Rotate), OpItem::DRAW>;

using SkewOpItem = RecordedCall<&PlatformCanvas::Skew, OpItem::SKEW>;

using ClipRectOpItem = RecordedSolid<
    RecordedCall<Overload<const Rect&, PlatformCanvas::ClipOp>(&PlatformCanvas::ClipRect),
                 OpItem::CLIP>,
    &SolidShape::OfClipRect>;
using ClipRRectOpItem =
    RecordedSolid<RecordedCall<&PlatformCanvas::ClipRRect, OpItem::CLIP>, &SolidShape::OfClipRRect>;
using ClipRegionOpItem = RecordedCall<&PlatformCanvas::ClipRegion, OpItem::CLIP>;
using ClipPathOpItem = RecordedCall<&PlatformCanvas::ClipPath, OpItem::CLIP>;

// Items for the calls that take raw arrays.

class LinesOpItem : public OpItem {
public:
    /// Copies the first `count` floats of `points`, an array with `length` floats. The item is
    /// INVALID if `count` is larger than `length`.
    LinesOpItem(const float* points, int count, int length, const Brush& paint);

    void Processing(PlatformCanvas& canvas) const override;
    const Brush* GetPaint() const override { return &paint_; }

private:
    std::vector<float> points_;
    Brush paint_;
};

class PointsOpItem : public OpItem {
public:
    /// `points` holds two floats for each of the `count` points.
    PointsOpItem(int count, std::unique_ptr<float[]> points, const Brush& paint);

    void Processing(PlatformCanvas& canvas) const override;
    const Brush* GetPaint() const override { return &paint_; }

private:
    int count_;
    std::unique_ptr<float[]> points_;
    Brush paint_;
};

class DrawVerticesOpItem : public OpItem {
public:
    DrawVerticesOpItem(SkVertices::VertexMode mode, std::unique_ptr<float[]> positions,
                       std::unique_ptr<float[]> texCoords, std::unique_ptr<int[]> colors,
                       std::unique_ptr<uint16_t[]> indices, int positionCount, int indexCount,
                       const Brush& paint);

    void Processing(PlatformCanvas& canvas) const override;
    const Brush* GetPaint() const override { return &paint_; }

private:
    SkVertices::VertexMode mode_;
    std::unique_ptr<float[]> positions_;
    std::unique_ptr<float[]> texCoords_;
    std::unique_ptr<int[]> colors_;
    std::unique_ptr<uint16_t[]> indices_;
    int positionCount_;
    int indexCount_;
    Brush paint_;
};

}  // namespace KIVO::QOR
