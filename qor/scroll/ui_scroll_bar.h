#pragma once

#include <cstdint>

#include "qor/element/shape_element.h"
#include "qor/layer/ui_element_layer.h"
#include "qorcoreui/layer/ui_layer_group.h"
#include "qorcoreui_adapter/color/colors.h"

namespace KIVO::QOR {

/// A scroll bar: a track, and over it a thumb that shows which part of the content is in view.
class UIScrollBar : public UILayerGroup {
public:
    /// The colour in which thumb and track are drawn until another is set. But until then, setting
    /// white has no effect, and ApplyAlpha turns them white. Callers may rely on that.
    static const Colors::RgbColor SCROLL_BAR_CLR;

    UIScrollBar();

    /// Places the bar at `rect`. The content has the length `range`, and the view shows `extent` of
    /// it, from `offset` on. Only a rounded bar uses `rtl`, which mirrors it.
    virtual void SetParameters(const RectT<int>& rect, int range, int offset, int extent, bool rtl);
    /// Hides the bar until the next SetParameters. Also undoes ApplyAlpha.
    virtual void Hide();
    /// Hides the bar until the next SetParameters, but keeps its alpha.
    void Collapse();

    /// Sets the colour of the thumb.
    virtual void SetColor(const Colors::RgbColor& color);
    /// Sets the colour of the track.
    virtual void SetBackgroundColor(const Colors::RgbColor& color);
    /// Draws both colours, also those that are set later, with `alpha` / 255 of their own alpha.
    virtual void ApplyAlpha(uint8_t alpha);
    /// Sets whether the thumb has round corners.
    virtual void SetScrollRoundRect(bool round);
    /// Sets the radius of the round corners. Ignored while the thumb has none.
    void SetScrollRadius(float radius);

    /// Returns whether a point of the screen lies on the thumb.
    virtual bool IsHitScrollBar(int x, int y) const;
    /// Returns how far the content moves when the thumb is dragged by `delta`. The content moves in
    /// the opposite direction. Assumes that the bar is as long as the view, `extent`.
    int CalcContentMove(int delta) const;

    const UIElementLayer& GetThumbLayer() const { return thumb_.layer; }
    const UIElementLayer& GetTrackLayer() const { return track_.layer; }
    /// Returns null if the layer does not show a shape.
    static ShapeElement* GetShapeElementFrom(const UIElementLayer* layer);

protected:
    /// The track or the thumb.
    struct Piece {
        ShapeElement shape;
        UIElementLayer layer;
        Colors::RgbColor color;  // as it was set, without ApplyAlpha; white at first
    };

    /// Fills the shape with the colour. A bar whose shapes are strokes overrides this.
    virtual void Paint(ShapeElement& shape, const Colors::RgbColor& color);
    /// Places the layers of a straight bar: the track fills the bar, and the thumb lies on it.
    void PlaceStraight(bool vertical);

    Piece track_;
    Piece thumb_;
    bool roundRect_ = false;
    uint8_t alpha_ = Element::MAX_ALPHA;  // see ApplyAlpha

private:
    void Recolor(Piece& piece, const Colors::RgbColor& color);
    /// Paints the piece in its own colour, with the alpha of the bar.
    void PaintFaded(Piece& piece);

    float radius_ = 2;
    int offset_ = 0;
    int extent_ = 0;
    int range_ = 0;
};

class HorizontalScrollBar : public UIScrollBar {
public:
    void SetParameters(const RectT<int>& rect, int range, int offset, int extent,
                       bool rtl) override;
};

class VerticalScrollBar : public UIScrollBar {
public:
    void SetParameters(const RectT<int>& rect, int range, int offset, int extent,
                       bool rtl) override;
};

}  // namespace KIVO::QOR
