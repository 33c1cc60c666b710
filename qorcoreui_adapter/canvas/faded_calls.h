#pragma once

#include "qorcoreui_adapter/canvas/platform_canvas.h"

/// Canvas calls that take no paint, for a translucent layer. Each function draws what the
/// PlatformCanvas function of the same name would draw, but fades it by the layer's alpha, which is
/// between 0 and 1.
namespace KIVO::QOR::Faded {

void DrawShadow(PlatformCanvas& canvas, float alpha, const QORPath& path,
                PlatformCanvas::ShadowInfo info);
void DrawColor(PlatformCanvas& canvas, float alpha, uint32_t argb, SkBlendMode mode);
void Clear(PlatformCanvas& canvas, float alpha);
void DrawPicture(PlatformCanvas& canvas, float alpha, const sk_sp<SkPicture>& picture);
void DrawBitmapCircleShape(PlatformCanvas& canvas, float alpha, const PlatformBitmap* bitmap,
                           const Rect& source, float cx, float cy, float radius);
void DrawBitmapRoundRectShape(PlatformCanvas& canvas, float alpha, const PlatformBitmap* bitmap,
                              const Rect& source, const Rect& destination, float rx, float ry);

}  // namespace KIVO::QOR::Faded
