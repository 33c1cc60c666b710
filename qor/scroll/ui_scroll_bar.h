#pragma once

#include <cstdint>

#include "qor/element/shape_element.h"
#include "qor/layer/ui_element_layer.h"
#include "qorcoreui/layer/ui_layer_group.h"
#include "qorcoreui_adapter/color/colors.h"

namespace KIVO::QOR {

/// The layers of a scroll bar: a track, and over it a thumb that shows which part of the content
/// is in view.
class UIScrollBar : public UILayerGroup {
public:
    /// The colour of thumb and track, until they are given one other than white, or an alpha.
    static const Colors::RgbColor SCROLL_BAR_CLR;

    UIScrollBar();

    /// Puts the bar at `rect`, for content of length `range` of which `extent` is in view from
    /// `offset` on.
    virtual void SetParameters(const RectT<int>& rect, int range, int offset, int extent, bool rtl);
    /// Until the next SetParameters. It ends a fade too.
    virtual void Hide();
    /// Takes no room, and fades on.
    void Collapse();

    // SetColor is for the thumb, SetBackgroundColor for the track.
    virtual void SetColor(const Colors::RgbColor& color);
    virtual void SetBackgroundColor(const Colors::RgbColor& color);
    /// Draws both colours with this share of their own alpha.
    virtual void ApplyAlpha(uint8_t alpha);
    /// Whether the thumb has round corners.
    virtual void SetScrollRoundRect(bool round);
    /// Dropped unless the corners are round.
    void SetScrollRadius(float radius);

    /// Whether a point of the screen lies on the thumb.
    virtual bool IsHitScrollBar(int x, int y) const;
    /// How far the content moves when the thumb is dragged by `delta`.
    int CalcContentMove(int delta) const;

    const UIElementLayer& GetThumbLayer() const { return thumb_.layer; }
    const UIElementLayer& GetTrackLayer() const { return track_.layer; }
    /// Null unless the layer shows a shape.
    static ShapeElement* GetShapeElementFrom(const UIElementLayer* layer);

protected:
    struct Piece {
        ShapeElement shape;
        UIElementLayer layer;
        Colors::RgbColor color;
    };

    virtual void Paint(ShapeElement& shape, const Colors::RgbColor& color);
    /// Lays the track over the whole bar, and the thumb on it.
    void PlaceStraight(bool vertical);

    Piece track_;
    Piece thumb_;
    bool roundRect_ = false;

private:
    void Recolor(Piece& piece, const Colors::RgbColor& color);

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
