/*
 * Draws a tree of elements by recursion. Draw unwraps an element and picks a function by its type;
 * elements that hold others prepare the canvas and call Draw again with the space left for the
 * child, while the rest build a paint, work out their rectangle and draw. The Area passed down
 * carries the size and two flags that, together with the scale mode of the renderer, decide
 * whether an element's own bounds count. Functions that move, clip or mirror the canvas save it
 * first and restore it before they return, so that siblings start from the same state.
 */
#include "qor/element/element_renderer.h"

#include <cmath>
#include <cstdlib>

#include "base/numbers.h"
#include "qor/element/crop_element.h"
#include "qor/element/element_container.h"
#include "qor/element/flex_element.h"
#include "qor/element/focus_element.h"
#include "qor/element/inlaid_element.h"
#include "qor/element/layer_element.h"
#include "qor/element/vector_element.h"
#include "qorcoreui/task/scale_mode_calculater.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/paint/qor_path_skia.h"
#include "qorcoreui_adapter/paint/qor_shader.h"

namespace KIVO::QOR {

namespace {

constexpr int TILE_CLAMP = static_cast<int>(SkTileMode::kClamp);

/// Mirrors the canvas within `place` as long as this object exists. Does nothing if the element is
/// not mirrored.
class CanvasMirror {
public:
    // A null canvas_ records that nothing was saved, so the destructor knows whether there is
    // anything to restore.
    CanvasMirror(CanvasHolder& canvas, const Element& element, const Rect& place)
        : canvas_(element.IsMirrored() ? &canvas : nullptr) {
        if (canvas_ != nullptr) {
            canvas.Save();
            // Together these map x to 2 * place.x + place.width - x. For a place from 10 to 40, 10
            // becomes 40 and 40 becomes 10. The translation has to come before the scale, or it
            // would be mirrored as well.
            canvas.Translate(2 * place.x + place.width, 0);
            canvas.Scale(-1, 1);
        }
    }
    // Callers keep the object in a named local variable until they have drawn; a temporary would
    // restore the canvas at once.
    ~CanvasMirror() {
        if (canvas_ != nullptr) {
            canvas_->Restore();
        }
    }
    // A copy would restore the canvas a second time.
    CanvasMirror(const CanvasMirror&) = delete;
    CanvasMirror& operator=(const CanvasMirror&) = delete;

private:
    CanvasHolder* canvas_;
};

/// Returns the largest rectangle in the middle of `area` that has the aspect ratio of the picture.
/// `area` begins at the origin.
RectT<int> FitRect(const SizeT<int>& picture, const RectT<int>& area) {
    // Compares the two aspect ratios by cross-multiplication, in 64 bits so that the products do
    // not overflow. A picture of 200 x 100 in an area of 100 x 100 gives 20000 and 10000, so the
    // width is the limit: the height becomes 10000 / 200 = 50, and the picture starts at y = 25.
    // The sides of the picture are divisors and must not be zero.
    const int64_t byHeight = int64_t{area.height} * picture.width;
    const int64_t byWidth = int64_t{area.width} * picture.height;
    if (byWidth < byHeight) {
        const int height = SaturatedInt(byWidth / picture.width);
        return {0, SaturatedInt((int64_t{area.height} - height) / 2), area.width, height};
    }
    const int width = SaturatedInt(byHeight / picture.height);
    return {SaturatedInt((int64_t{area.width} - width) / 2), 0, width, area.height};
}

// A scaled size counts only if both sides are set.
bool IsScaled(const PixelMapElement& picture) {
    return picture.GetScaledWidth() != 0 && picture.GetScaledHeight() != 0;
}

// The start is negative where a picture sticks out before the area.
struct Span {
    int start;
    int length;
};

/// Places a picture on one axis, by the lowest four bits of a gravity. On the vertical axis,
/// GRAVITY_LEFT stands for the top and GRAVITY_RIGHT for the bottom. With the clip flag, shrinks a
/// larger picture to the area.
///
/// UIGravity::Apply does not fit here: it lets a clipped picture reach beyond the area if it is
/// pulled to the right or the bottom, and rounds some centred positions to other pixels.
Span Align(uint64_t gravity, int length, int areaLength) {
    const uint64_t pull = gravity & GRAVITY_HORIZONTAL_FILL;
    // Clipping matters only for a picture larger than the area. It then gives the same result as
    // fill, whatever the pull.
    const bool clipped = (gravity & GRAVITY_HORIZONTAL_CLIP) != 0 && areaLength < length;
    if (clipped || pull == GRAVITY_HORIZONTAL_FILL) {
        return {0, areaLength};
    }
    if (pull == GRAVITY_LEFT) {
        return {0, length};
    }
    // At the right, a length of 130 in an area of 100 starts at -30. In the middle, both halves
    // are rounded on their own: 51 in 100 starts at 50 - 25 = 25, where halving the difference
    // would give 24.
    return {pull == GRAVITY_RIGHT ? SaturatingSubtract(areaLength, length)
                                  : areaLength / 2 - length / 2,
            length};
}

/// Returns where a picture with this gravity lies in `area`, which begins at the origin.
RectT<int> ProcessAlignment(uint64_t gravity, int direction, const SizeT<int>& picture,
                            const RectT<int>& area) {
    // Start and end together also mean fill, and are not resolved to left or right.
    if ((gravity & GRAVITY_HORIZONTAL_FILL) != GRAVITY_HORIZONTAL_FILL) {
        gravity = UIGravity::GetAbsoluteGravity(gravity, direction);
    }
    // Align knows left and right but not start and end, so the gravity has to be absolute by now.
    // The shift brings the vertical bits to where Align reads them.
    const Span x = Align(gravity, picture.width, area.width);
    const Span y = Align(gravity >> UIGravity::VERTICAL_SHIFT, picture.height, area.height);
    return {x.start, y.start, x.length, y.length};
}

/// Fills `place` with tiles. On an axis without a tile mode, stretches the edge of the picture.
void DrawTiles(CanvasHolder& canvas, const PixelMapElement& picture, const Rect& place,
               QORPaint& paint) {
    const PlatformBitmap& bitmap = picture.GetBitmap();
    const SizeT<int> size = bitmap.GetSize();
    // Turns the scaled size into factors: a bitmap of 50 x 50 with a scaled size of 100 x 25 gives
    // 2 and 0.5. Without a scaled size a factor can be 0, which is why the matrix is then not
    // passed on.
    const SkMatrix scale = SkMatrix::Scale(
        static_cast<float>(picture.GetScaledWidth()) / static_cast<float>(size.width),
        static_cast<float>(picture.GetScaledHeight()) / static_cast<float>(size.height));
    const auto toShaderMode = [](int tileMode) {
        return tileMode != PixelMapElement::NO_TILING ? tileMode : TILE_CLAMP;
    };
    const QORBitmapGradientShader tiles(IsScaled(picture) ? &scale : nullptr, &bitmap,
                                        toShaderMode(picture.GetHorizontalTileMode()),
                                        toShaderMode(picture.GetVerticalTileMode()));
    // The shader is a local object, so the rectangle is drawn here, while it still exists.
    paint.SetShader(&tiles);
    canvas.DrawRect(place, paint);
}

/// Returns the part of a length that a CropElement of this rank shows.
int CropLength(int length, int rank) {
    // Rounds the hidden part down, and so the shown part up. At half the maximum rank, a length of
    // 7 hides 3 and shows 4. A positive length thus shows at least one pixel at any rank above 0,
    // and none at 0. The product needs 64 bits.
    return length -
           static_cast<int>(int64_t{Element::MAX_RANK - rank} * length / Element::MAX_RANK);
}

}  // namespace

std::shared_ptr<IElementRenderPlugin> ElementWithPlugin::CreateElementRenderPlugin() {
    // Makes a new renderer for each call, so that the scale mode set on one does not affect
    // another.
    return std::make_shared<ElementRenderer>();
}

void ElementRenderer::DrawElement(CanvasHolder& canvas, const IElement* element, int width,
                                  int height) {
    // The cast is unchecked: the caller must pass an Element. Null stays null and is handled by
    // Draw. Both flags of the area start as false.
    Draw(canvas, static_cast<const Element*>(element), {width, height});
}

void ElementRenderer::Draw(CanvasHolder& canvas, const Element* element, const Area& area) const {
    if (element == nullptr) {
        return;
    }
    const Element& inner = *element->Unwrap();
    // The types that are missing here draw nothing, such as an empty wrapper.
    switch (inner.GetType()) {
        // A current child of null ends the recursion at the check above. Unlike a container, this
        // type has no exiting child to draw.
        case Element::TYPE_STATE:
            return Draw(canvas, inner.GetCurrent(), area);
        // The casts here rely on GetType alone, so a class must report the type that belongs to
        // it.
        case Element::TYPE_CONTAINER:
            return DrawContainer(canvas, static_cast<const ElementContainer&>(inner), area);
        case Element::TYPE_CROP:
            return DrawCrop(canvas, static_cast<const CropElement&>(inner), area);
        case Element::TYPE_INLAID:
            return DrawInlaidElement(canvas, static_cast<const InlaidElement&>(inner), area);
        case Element::TYPE_LAYER:
            return DrawLayerElement(canvas, static_cast<const LayerElement&>(inner), area);
        case Element::TYPE_PIXEL_MAP:
            return DrawPixelMap(canvas, static_cast<const PixelMapElement&>(inner), area);
        case Element::TYPE_FLEX:
            return DrawFlex(canvas, static_cast<const FlexElement&>(inner), area);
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
    // Bounds must not be applied twice. If an InlaidElement has moved the canvas by 5, drawing at
    // bounds that also start at 5 would land at 10.
    if (area.mustFill || area.isAtBounds || !UsesBounds()) {
        return area.ToRect();
    }
    const RectT<int> bounds = element.GetBounds();
    return bounds != Element::DEFAULT_BOUNDS_RECT ? bounds : area.ToRect();
}

// The element's paint. ----------------------------------------------------------------------------

void ElementRenderer::ApplyAlpha(const Element& element, QORPaint& paint) {
    if (element.GetAlphaEnable()) {
        // Skia takes a fraction from 0 to 1. This replaces the alpha of the paint, so a colour set
        // afterwards would undo it.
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

// Elements that hold others. ----------------------------------------------------------------------

void ElementRenderer::DrawContainer(CanvasHolder& canvas, const ElementContainer& container,
                                    const Area& area) const {
    // A child that fades out is drawn only over a current one. Hosts rely on that.
    if (const Element* current = container.GetCurrent()) {
        // The children carry their own alpha, which the container changes during a fade. Its own
        // alpha is therefore not applied here.
        Draw(canvas, current, area);
        Draw(canvas, container.GetExitingElement(), area);
    }
}

void ElementRenderer::DrawCrop(CanvasHolder& canvas, const CropElement& crop,
                               const Area& area) const {
    const RectT<int> rect = GetElementRect(crop, area);
    // The orientation is a set of bits, so one axis or both can be cropped. An axis that is not
    // cropped keeps its full length.
    const auto getShownLength = [&](int length, uint32_t axis) {
        return (crop.GetCropOrientation() & axis) != 0 ? CropLength(length, crop.GetRank())
                                                       : length;
    };
    const int width = getShownLength(rect.width, CropElement::HORIZONTAL);
    const int height = getShownLength(rect.height, CropElement::VERTICAL);
    if (crop.GetElement() == nullptr || width < 1 || height < 1) {
        return;
    }
    RectT<int> shown;
    // The alignment decides which end stays visible. Start and end are resolved to left and right
    // first.
    UIGravity::Apply(UIGravity::GetAbsoluteGravity(crop.GetAlignment(), crop.GetLayoutDirection()),
                     width, height, rect, /*xAdjust=*/0, /*yAdjust=*/0, shown);
    canvas.Save();
    canvas.ClipRect(shown.ToRect(), PlatformCanvas::INTERSECT);
    // The child gets the size of the full rectangle, not of the shown part. The clip then cuts it
    // off, where a smaller area would squeeze it.
    Draw(canvas, crop.GetElement(), area.Resized(rect));
    canvas.Restore();
}

void ElementRenderer::DrawInlaidElement(CanvasHolder& canvas, const InlaidElement& inlaid,
                                        const Area& area) const {
    const RectT<int> inner = inlaid.GetElementBounds(GetElementRect(inlaid, area));
    // Nothing is left for the child, so the canvas is not touched.
    if (inner.IsEmpty()) {
        return;
    }
    Area innerArea = area.Resized(inner);
    innerArea.isAtBounds = true;
    canvas.Save();
    // The translation comes before the clip, because the inner area begins at the origin. For an
    // inner rectangle at 5 with a width of 20, the clip from 0 to 20 then covers 5 to 25.
    canvas.Translate(static_cast<float>(inner.x), static_cast<float>(inner.y));
    canvas.ClipRect(innerArea.ToRect().ToRect(), PlatformCanvas::INTERSECT);
    Draw(canvas, inlaid.GetElement(), innerArea);
    canvas.Restore();
}

void ElementRenderer::DrawLayerElement(CanvasHolder& canvas, const LayerElement& stack,
                                       const Area& area) const {
    // Items are drawn in the order of the list, so later ones cover earlier ones.
    for (const auto& [place, element] : stack.GetItems({area.width, area.height}, UsesBounds())) {
        if (element == nullptr) {
            continue;
        }
        // Saved for each item, or the translations would add up: items at 10 and 20 would be drawn
        // at 10 and 30.
        canvas.Save();
        canvas.Translate(static_cast<float>(place.x), static_cast<float>(place.y));
        Draw(canvas, element, {place.width, place.height, /*mustFill=*/true});
        canvas.Restore();
    }
}

// Pictures. ---------------------------------------------------------------------------------------

RectT<int> ElementRenderer::GetPictureRect(const PixelMapElement& picture, const Area& area) const {
    const bool isFitCenter = scaleMode == ScaleModeCalculater::FIT_CENTER;
    const auto placeByGravity = [&](const SizeT<int>& size) {
        return ProcessAlignment(isFitCenter ? GRAVITY_CENTER : picture.GetAlignment(),
                                picture.GetLayoutDirection(), size, area.ToRect());
    };
    if (IsScaled(picture)) {  // always gets its scaled size
        const SizeT<int> size{picture.GetScaledWidth(), picture.GetScaledHeight()};
        // Takes just the position from the gravity. Fill or clip may shorten the returned length
        // to that of the area, but the scaled size is kept even if it reaches beyond the area.
        const RectT<int> place = area.mustFill ? area.ToRect() : placeByGravity(size);
        return {place.x, place.y, size.width, size.height};
    }
    if (area.mustFill) {
        return area.ToRect();
    }
    const SizeT<int> size = picture.GetBitmap().GetSize();
    // Fitting also enlarges a small picture until one side fills the area, whereas gravity keeps
    // the bitmap's own size on an axis without fill or clip.
    return isFitCenter ? FitRect(size, area.ToRect()) : placeByGravity(size);
}

void ElementRenderer::DrawPixelMap(CanvasHolder& canvas, const PixelMapElement& picture,
                                   const Area& area) const {
    const PlatformBitmap& bitmap = picture.GetBitmap();
    // The bitmap has no image yet. This asks for one and draws nothing, so the picture appears in
    // a later drawing.
    if (bitmap.GetSkImage() == nullptr) {
        picture.RequestDecode();
        return;
    }
    const bool hasTileMode = picture.GetHorizontalTileMode() != PixelMapElement::NO_TILING ||
                             picture.GetVerticalTileMode() != PixelMapElement::NO_TILING;
    // FIT_CENTER shows the picture once as a whole, which rules out tiles.
    const bool tiled = hasTileMode && scaleMode != ScaleModeCalculater::FIT_CENTER;
    const Rect place =
        (tiled ? GetElementRect(picture, area) : GetPictureRect(picture, area)).ToRect();

    QORPaint paint;
    ApplyAlpha(picture, paint);
    ApplyColorFilter(picture, paint);
    paint.SetFilterQuality(picture.GetFilterBitmap() ? Brush::LINEAR : Brush::NEAREST);
    paint.SetAntiAlias(picture.IsAntiAlias());
    // Mirrors about the middle of the final place, so the picture is flipped but stays where it
    // is. It has to exist until the end of the function to cover both ways of drawing.
    const CanvasMirror mirror(canvas, picture, place);

    if (tiled) {
        DrawTiles(canvas, picture, place, paint);
        return;
    }
    const SizeT<int> size = bitmap.GetSize();
    // Takes the whole bitmap in its own pixels; the difference from the size of the place becomes
    // the stretch.
    const Rect source = RectT<int>(0, 0, size.width, size.height).ToRect();
    canvas.DrawBitmapRect(&bitmap, source, place, paint);
}

void ElementRenderer::DrawFlex(CanvasHolder& canvas, const FlexElement& flex,
                               const Area& area) const {
    if (flex.GetPixelMap() == nullptr) {
        return;
    }
    QORPaint paint;
    ApplyAlpha(flex, paint);
    ApplyColorFilter(flex, paint);
    // A lattice cuts the bitmap into cells. Skia keeps some at their size and stretches the others
    // to fill the place, which preserves corners and borders.
    PlatformCanvas::Lattice lattice;
    flex.FillCanvasLattice(lattice);
    const Rect place = GetElementRect(flex, area).ToRect();
    const CanvasMirror mirror(canvas, flex, place);
    canvas.DrawBitmapLattice(&flex.GetBitmap(), lattice, place, paint);
}

void ElementRenderer::DrawVector(CanvasHolder& canvas, const VectorElement& vector,
                                 const Area& area) const {
    QORPaint paint;
    ApplyAlpha(vector, paint);
    ApplyColorFilter(vector, paint);
    paint.SetFilterQuality(Brush::LINEAR);
    // Unlike other elements, a vector uses its bounds in every scale mode, and in a LayerElement.
    const bool usesOwnBounds = vector.HasOwnBounds() && !area.isAtBounds;
    const RectT<int> place = usesOwnBounds ? vector.GetBounds() : area.ToRect();
    const CanvasMirror mirror(canvas, vector, place.ToRect());
    vector.DrawVector(canvas, paint, place);
}

void ElementRenderer::DrawFocus(CanvasHolder& canvas, const FocusElement& focus,
                                const Area& area) const {
    const Rect rect = GetElementRect(focus, area).ToRect();
    const auto strokeWidth = static_cast<float>(focus.GetStrokeWidth());
    const Rect outline = InsideStroke(rect, strokeWidth);
    // The layer is needed for step 2, which uses what is already drawn as its mask. On the canvas
    // itself, the content below the element would become part of that mask.
    canvas.SaveLayerAlpha(rect, Element::MAX_ALPHA);

    // 1. Draw the outline into a layer of its own. It is the mask for step 2.
    std::vector<float> radii = focus.GetCornerRadii();
    // Pads missing radii with 0, which means square corners, so that the path can read the full
    // count from the array.
    radii.resize(ShapeElement::CORNER_RADII_COUNT);
    QORPathSkia path;
    path.AddRoundRect(outline, radii.data(), ShapeElement::CORNER_RADII_COUNT,
                      QORPath::Direction::CLOCKWISE);
    QORPaint paint;
    paint.SetStyle(SkPaint::kStroke_Style);
    paint.SetColor(focus.GetColor().AsArgbInt());
    paint.SetStrokeWidth(strokeWidth);
    canvas.DrawPath(&path, paint);

    // 2. Colour the outline with a gradient: dim at both ends, with a bright band in the middle. It
    // is drawn as a square that turns about the middle of the outline, and covers it at any angle.
    const uint32_t dim = WithAlpha(focus.GetColor(), focus.GetBoundaryAlpha());
    const uint32_t bright = WithAlpha(focus.GetColor(), focus.GetFadeInAlpha());
    // The gradient runs across the origin, from -48 to 48 for an outline 96 wide, because the
    // canvas is moved to the middle of the outline below. The six colours need six stops. Clamping
    // continues the dim colour beyond both ends.
    const QORLinearGradientShader glow(
        /*matrix=*/nullptr, {{-outline.width / 2, 0}, {outline.width / 2, 0}}, focus.GetGlowStops(),
        {dim, dim, bright, bright, dim, dim}, TILE_CLAMP);
    paint.SetShader(&glow);
    // The paint still has the stroke style from step 1, and the square has to be filled.
    paint.SetStyle(SkPaint::kFill_Style);
    // Keeps the new colours just where the layer has the outline, weighted by its alpha. The
    // colours of the mask are lost, so the colour filter is applied to this step and not to the
    // first.
    paint.SetBlendMode(SkBlendMode::kSrcIn);
    ApplyColorFilter(focus, paint);
    // The diagonal is the shortest side that is enough at every angle. A rectangle of 30 x 40
    // needs 50; a square of 40 would miss its corners when turned.
    const int side = TruncToInt(std::hypot(double{rect.width}, double{rect.height}));
    // Moving first and then turning about the new origin keeps the centre in place.
    canvas.Translate(outline.x + outline.width / 2, outline.y + outline.height / 2);
    canvas.Rotate(focus.GetRotation(), 0, 0);
    canvas.DrawRect(RectT<int>(-(side / 2), -(side / 2), side, side).ToRect(), paint);
    // Merges the layer into the canvas and also undoes the translation and the rotation made since
    // it was opened.
    canvas.Restore();
}

Rect ElementRenderer::InsideStroke(const Rect& rect, float strokeWidth) {
    // A stroke lies half on each side of its outline. With a width of 100 and a stroke of 4, the
    // outline runs from 2 to 98, and the stroke covers 0 to 4 and 96 to 100.
    return {rect.x + strokeWidth / 2, rect.y + strokeWidth / 2, rect.width - strokeWidth,
            rect.height - strokeWidth};
}

uint32_t ElementRenderer::WithAlpha(Colors::RgbColor color, int alpha) {
    // Works on a copy, so the element's colour stays as it is. The alpha must lie between 0 and
    // 255, as the cast would turn 256 into 0.
    color.ApplyAlpha(static_cast<uint8_t>(alpha));
    return color.AsArgbInt();
}

}  // namespace KIVO::QOR
