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

/// Draws elements of all types on a canvas, and restores the matrix and the clip of the canvas.
///
/// Draw calls the function for the element's type. Where an element has parts, that function calls
/// Draw again for each of them.
///
/// All this happens while the element's layer is recorded: on the render thread, while the UI
/// thread waits.
class ElementRenderer : public IElementRenderPlugin {
public:
    /// Draws the element into the rectangle (0, 0, width, height). Null draws nothing.
    void DrawElement(CanvasHolder& canvas, const IElement* element, int width, int height) override;

private:
    /// The space that an element gets. It begins at the origin of the canvas.
    struct Area {
        int width = 0;
        int height = 0;
        /// Set in a LayerElement: the element fills the area, and ignores its own bounds and
        /// alignment.
        bool mustFill = false;
        /// Set in an InlaidElement: the canvas was moved to the element's bounds already.
        bool isAtBounds = false;

        RectT<int> ToRect() const { return {0, 0, width, height}; }
        Area Resized(const RectT<int>& rect) const {
            return {rect.width, rect.height, mustFill, isAtBounds};
        }
    };

    void Draw(CanvasHolder& canvas, const Element* element, const Area& area) const;
    /// Returns whether elements are drawn in their own bounds. That depends on `scaleMode`, a
    /// member of the base class.
    bool UsesBounds() const;
    /// Returns where the element is drawn: in its own bounds if it has any and they count here, or
    /// else in the whole area.
    RectT<int> GetElementRect(const Element& element, const Area& area) const;

    // The element's paint. ------------------------------------------------------------------------

    static void ApplyAlpha(const Element& element, QORPaint& paint);
    /// Applies the tint or, without one, the colour matrix.
    static void ApplyColorFilter(const Element& element, QORPaint& paint);
    /// Returns the colour as ARGB, with its alpha multiplied by `alpha` / 255.
    static uint32_t WithAlpha(Colors::RgbColor color, int alpha);
    /// Returns the outline whose stroke touches the edges of `rect` from inside.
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
    /// Returns where to draw a picture that is not tiled, whatever its bounds are.
    RectT<int> GetPictureRect(const PixelMapElement& picture, const Area& area) const;
    void DrawFlex(CanvasHolder& canvas, const FlexElement& flex, const Area& area) const;
    void DrawVector(CanvasHolder& canvas, const VectorElement& vector, const Area& area) const;
    void DrawFocus(CanvasHolder& canvas, const FocusElement& focus, const Area& area) const;

    // Shapes. -------------------------------------------------------------------------------------

    void DrawShapeElement(CanvasHolder& canvas, const ShapeElement& shape, const Area& area) const;
    /// Sets the colour or the gradient of the fill or the stroke. `rect` is the outline: the middle
    /// of the stroke.
    static void SetShapePaint(const ShapeElement& shape, const ShapeElement::Coloring& coloring,
                              ShapeElement::Orientation orientation, const Rect& rect,
                              QORPaint& paint);
};

}  // namespace KIVO::QOR
