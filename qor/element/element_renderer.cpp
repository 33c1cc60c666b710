#include "qor/element/element_renderer.h"

#include <cmath>
#include <cstdlib>

#include "base/numbers.h"
#include "qor/element/focus_element.h"
#include "qor/element/vector_element.h"
#include "qorcoreui/task/scale_mode_calculater.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/paint/qor_path_skia.h"
#include "qorcoreui_adapter/paint/qor_shader.h"

namespace KIVO::QOR {

namespace {

constexpr int TILE_CLAMP = 0;
constexpr int FILTER_LINEAR = 1;

}  // namespace

std::shared_ptr<IElementRenderPlugin> ElementWithPlugin::CreateElementRenderPlugin() {
    return std::make_shared<ElementRenderer>();
}

void ElementRenderer::DrawElement(CanvasHolder& canvas, const IElement* element, int width,
                                  int height) {
    Draw(canvas, static_cast<const Element*>(element), {width, height});
}

void ElementRenderer::Draw(CanvasHolder& canvas, const Element* element, const Area& area) const {
    if (element == nullptr) {
        return;
    }
    const Element& inner = *element->Unwrap();
    switch (inner.GetType()) {
        case Element::TYPE_STATE:
            return Draw(canvas, inner.GetCurrent(), area);
        case Element::TYPE_VECTOR:
            return DrawVector(canvas, static_cast<const VectorElement&>(inner), area);
        case Element::TYPE_FOCUS:
            return DrawFocus(canvas, static_cast<const FocusElement&>(inner), area);
        case Element::TYPE_SHAPE:
            return DrawShapeElement(canvas, static_cast<const ShapeElement&>(inner), area);
    }
}

bool ElementRenderer::UsesBounds() const {
    return scaleMode != ScaleModeCalculater::NONE && scaleMode != ScaleModeCalculater::FULL;
}

RectT<int> ElementRenderer::GetElementRect(const Element& element, const Area& area) const {
    if (area.filled || !UsesBounds()) {
        return area.ToRect();
    }
    const RectT<int> bounds = element.GetBounds();
    return bounds != Element::DEFAULT_BOUNDS_RECT ? bounds : area.ToRect();
}

// The element's paint. ----------------------------------------------------------------------------

void ElementRenderer::ApplyAlpha(const Element& element, QORPaint& paint) {
    if (element.GetAlphaEnable()) {
        paint.setAlphaf(static_cast<float>(element.GetAlpha()) / Element::MAX_ALPHA);
    }
}

void ElementRenderer::ApplyColorFilter(const Element& element, QORPaint& paint) {
    if (element.IsTintEnabled()) {
        paint.SetColorFilter(element.GetTintList());
    } else if (const float* matrix = element.GetColorFilter()) {
        paint.SetQORPaintColorFilter(matrix);
    }
}

void ElementRenderer::DrawVector(CanvasHolder& canvas, const VectorElement& vector,
                                 const Area& area) const {
    QORPaint paint;
    ApplyAlpha(vector, paint);
    ApplyColorFilter(vector, paint);
    paint.SetFilterQuality(FILTER_LINEAR);
    vector.DrawVector(canvas, paint, area.width, area.height);
}

void ElementRenderer::DrawFocus(CanvasHolder& canvas, const FocusElement& focus,
                                const Area& area) const {
    const Rect rect = GetElementRect(focus, area).ToRect();
    const auto strokeWidth = static_cast<float>(focus.GetStrokeWidth());
    const Rect outline = InsideStroke(rect, strokeWidth);
    canvas.SaveLayerAlpha(rect, Element::MAX_ALPHA);

    // 1. The outline, as a mask in a layer of its own.
    std::vector<float> radii = focus.GetCornerRadii();
    radii.resize(ShapeElement::CORNER_RADII_COUNT);
    QORPathSkia path;
    path.AddRoundRect(outline, radii.data(), ShapeElement::CORNER_RADII_COUNT,
                      QORPath::Direction::CLOCKWISE);
    QORPaint paint;
    paint.SetStyle(SkPaint::kStroke_Style);
    paint.SetColor(focus.GetColor().AsArgbInt());
    paint.SetStrokeWidth(strokeWidth);
    canvas.DrawPath(&path, paint);

    // 2. Its pixels take the colours of a turning square with the band across its middle.
    const uint32_t dim = WithAlpha(focus.GetColor(), focus.GetBoundaryAlpha());
    const uint32_t bright = WithAlpha(focus.GetColor(), focus.GetFadeInAlpha());
    const QORLinearGradientShader glow(nullptr, {{-outline.width / 2, 0}, {outline.width / 2, 0}},
                                       focus.GetGlowStops(), {dim, dim, bright, bright, dim, dim},
                                       TILE_CLAMP);
    paint.SetShader(&glow);
    paint.SetStyle(SkPaint::kFill_Style);
    paint.SetBlendMode(SkBlendMode::kSrcIn);
    ApplyColorFilter(focus, paint);
    const int side = TruncToInt(std::hypot(double{rect.width}, double{rect.height}));
    canvas.Translate(outline.x + outline.width / 2, outline.y + outline.height / 2);
    canvas.Rotate(focus.GetRotation(), 0, 0);
    canvas.DrawRect(RectT<int>(-(side / 2), -(side / 2), side, side).ToRect(), paint);
    canvas.Restore();
}

Rect ElementRenderer::InsideStroke(const Rect& rect, float strokeWidth) {
    return {rect.x + strokeWidth / 2, rect.y + strokeWidth / 2, rect.width - strokeWidth,
            rect.height - strokeWidth};
}

uint32_t ElementRenderer::WithAlpha(Colors::RgbColor color, int alpha) {
    color.ApplyAlpha(static_cast<uint8_t>(alpha));
    return color.AsArgbInt();
}

}  // namespace KIVO::QOR
