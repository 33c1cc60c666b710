#include "qor/scroll/ui_scroll_bar.h"

#include <algorithm>

#include "base/numbers.h"

namespace KIVO::QOR {

const Colors::RgbColor UIScrollBar::SCROLL_BAR_CLR(204, 204, 204);

UIScrollBar::UIScrollBar() {
    for (Piece* piece : {&track_, &thumb_}) {
        piece->shape.SetColor(SCROLL_BAR_CLR);
        piece->layer.deletedWithParent = false;
        piece->layer.SetElement(&piece->shape, /*state=*/0, LAYOUT_DIRECTION_LTR);
        piece->layer.AdjustToContainer(true);
        AddChild(piece->layer);
    }
}

void UIScrollBar::SetParameters(const RectT<int>& rect, int range, int offset, int extent,
                                bool /*rtl*/) {
    range_ = range;
    offset_ = offset;
    extent_ = extent;
    SetRect(rect);
}

void UIScrollBar::PlaceStraight(bool vertical) {
    const int length = vertical ? GetHeight() : GetWidth();
    const int thickness = vertical ? GetWidth() : GetHeight();
    const auto toTrack = [&](int64_t content) { return SaturatedInt(content * length / range_); };

    // As much of the thumb as the bar is thick always stays on the track.
    const int position = range_ != 0 ? std::min(toTrack(offset_), length - thickness) : 0;
    // The thumb is as long as the extent on the track, but never shorter than the bar is thick. If
    // the content is shorter than the track, the thumb covers the track.
    const bool coversTrack = range_ == 0 || range_ < length;
    const int size = std::max(coversTrack ? length : toTrack(extent_), thickness);
    track_.layer.SetRect({0, 0, GetWidth(), GetHeight()});
    thumb_.layer.SetRect(vertical ? RectT<int>(0, position, thickness, size)
                                  : RectT<int>(position, 0, size, thickness));
}

void UIScrollBar::Hide() {
    Collapse();
    ApplyAlpha(Element::MAX_ALPHA);
}

void UIScrollBar::Collapse() {
    for (UILayer* layer : std::initializer_list<UILayer*>{this, &thumb_.layer, &track_.layer}) {
        layer->SetWidth(0);
        layer->SetHeight(0);
    }
}

void UIScrollBar::SetColor(const Colors::RgbColor& color) {
    Recolor(thumb_, color);
}

void UIScrollBar::SetBackgroundColor(const Colors::RgbColor& color) {
    Recolor(track_, color);
}

void UIScrollBar::Recolor(Piece& piece, const Colors::RgbColor& color) {
    if (color != piece.color) {
        piece.color = color;
        PaintFaded(piece);
    }
}

void UIScrollBar::ApplyAlpha(uint8_t alpha) {
    alpha_ = alpha;
    PaintFaded(thumb_);
    PaintFaded(track_);
}

void UIScrollBar::PaintFaded(Piece& piece) {
    Colors::RgbColor faded = piece.color;
    faded.ApplyAlpha(alpha_);
    Paint(piece.shape, faded);
}

void UIScrollBar::Paint(ShapeElement& shape, const Colors::RgbColor& color) {
    if (shape.GetColors().front() != color) {
        shape.SetColor(color);
    }
}

void UIScrollBar::SetScrollRoundRect(bool round) {
    if (round != roundRect_) {
        roundRect_ = round;
        thumb_.shape.SetCornerRadius(round ? radius_ : 0);
    }
}

void UIScrollBar::SetScrollRadius(float radius) {
    if (roundRect_ && !NearlyEqual(radius, radius_)) {
        radius_ = radius;
        thumb_.shape.SetCornerRadius(radius);
    }
}

bool UIScrollBar::IsHitScrollBar(int x, int y) const {
    return thumb_.layer.GetGeometory().IsPointInHotZone(x, y);
}

int UIScrollBar::CalcContentMove(int delta) const {
    if (extent_ == 0 || extent_ == range_) {
        return 0;
    }
    return SaturatedInt(-(int64_t{delta} * range_) / extent_);  // opposite to the thumb
}

ShapeElement* UIScrollBar::GetShapeElementFrom(const UIElementLayer* layer) {
    return layer != nullptr ? QorDynamicCast<ShapeElement>(layer->GetElement()) : nullptr;
}

void HorizontalScrollBar::SetParameters(const RectT<int>& rect, int range, int offset, int extent,
                                        bool rtl) {
    UIScrollBar::SetParameters(rect, range, offset, extent, rtl);
    PlaceStraight(/*vertical=*/false);
}

void VerticalScrollBar::SetParameters(const RectT<int>& rect, int range, int offset, int extent,
                                      bool rtl) {
    UIScrollBar::SetParameters(rect, range, offset, extent, rtl);
    PlaceStraight(/*vertical=*/true);
}

}  // namespace KIVO::QOR
