#pragma once

#include <cstdint>

#include "qor/element/shape_element.h"
#include "qorcoreui_adapter/canvas/i_element.h"

namespace KIVO::QOR {

class CropElement;
class ElementContainer;
class FlexElement;
class FocusElement;
class InlaidElement;
class LayerElement;
class PixelMapElement;
class VectorElement;

/// Turns any element into calls on a canvas, which it leaves with the matrix and clip it found.
///
/// It runs where the element's layer is recorded: on the render thread, while the UI thread waits.
class ElementRenderer : public IElementRenderPlugin {
public:
    /// Into (0, 0, width, height). Null draws nothing.
    void DrawElement(CanvasHolder& canvas, const IElement* element, int width, int height) override;

private:
    /// The room that an element is given.
    struct Area {
        int width = 0;
        int height = 0;
        bool filled = false;  // inside a stack: whatever the element's own bounds and alignment
        bool inlaid = false;  // the canvas stands where the element's bounds begin

        RectT<int> ToRect() const { return {0, 0, width, height}; }
        Area Resized(const RectT<int>& rect) const {
            return {rect.width, rect.height, filled, inlaid};
        }
    };

    void Draw(CanvasHolder& canvas, const Element* element, const Area& area) const;
    /// Whether the scale mode lets elements keep their own bounds.
    bool UsesBounds() const;
    RectT<int> GetElementRect(const Element& element, const Area& area) const;

    // The element's paint. ------------------------------------------------------------------------

    static void ApplyAlpha(const Element& element, QORPaint& paint);
    /// The tint, or else the colour matrix.
    static void ApplyColorFilter(const Element& element, QORPaint& paint);
    /// ARGB, with the colour's alpha multiplied by one from 0 to 255.
    static uint32_t WithAlpha(Colors::RgbColor color, int alpha);
    /// The line on which a stroke runs that keeps inside `rect`.
    static Rect InsideStroke(const Rect& rect, float strokeWidth);

    // Elements that hold others. ------------------------------------------------------------------

    void DrawContainer(CanvasHolder& canvas, const ElementContainer& container,
                       const Area& area) const;
    void DrawCrop(CanvasHolder& canvas, const CropElement& crop, const Area& area) const;
    void DrawInlaidElement(CanvasHolder& canvas, const InlaidElement& inlaid,
                           const Area& area) const;
    void DrawLayerElement(CanvasHolder& canvas, const LayerElement& stack, const Area& area) const;

    // Pictures. -----------------------------------------------------------------------------------

    void DrawPixelMap(CanvasHolder& canvas, const PixelMapElement& picture, const Area& area) const;
    /// Where a picture goes that is not tiled. A scaled size counts whatever the room.
    RectT<int> GetPictureRect(const PixelMapElement& picture, const Area& area) const;
    void DrawFlex(CanvasHolder& canvas, const FlexElement& flex, const Area& area) const;
    void DrawVector(CanvasHolder& canvas, const VectorElement& vector, const Area& area) const;
    void DrawFocus(CanvasHolder& canvas, const FocusElement& focus, const Area& area) const;

    // Shapes: first filled, then stroked. `rect` is the line that the stroke runs on. -------------

    void DrawShapeElement(CanvasHolder& canvas, const ShapeElement& shape, const Area& area) const;
    /// The colour or the gradient of one of the two passes.
    static void SetShapePaint(const ShapeElement& shape, const ShapeElement::Coloring& coloring,
                              ShapeElement::Orientation orientation, const Rect& rect,
                              QORPaint& paint);
};

}  // namespace KIVO::QOR
