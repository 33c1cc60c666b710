// The size of a progress bar, and the positions of its layers.

#include <algorithm>
#include <cstdlib>

#include "base/logger.h"
#include "qor/layout/layout_pass.h"
#include "qor/widget/progress/ui_progress_bar.h"

namespace KIVO::QOR {

namespace {

QORPath::Point PointAt(int x, int y) {
    return {static_cast<float>(x), static_cast<float>(y)};
}

/// Returns the element as a shape if it is a path, and otherwise null.
ShapeElement* AsPath(Element* element) {
    ShapeElement* shape = AsShape(element);
    return shape != nullptr && shape->GetShape() == ShapeElement::PATH ? shape : nullptr;
}

/// Returns the corner radius of an element that is a rectangle of this height. 0 for others.
int GetRadius(Element* element, int height) {
    const ShapeElement* shape = AsShape(element);
    if (shape == nullptr || shape->GetShape() != ShapeElement::RECTANGLE) {
        return 0;
    }
    const float radius = shape->HasCornerRadii() ? std::ranges::max(shape->GetCornerRadiiResolved())
                                                 : shape->GetCornerRadius();
    return std::min(TruncToInt(radius), height / 2);
}

}  // namespace

void UIProgressBar::SetOrientation(int orientation) {
    if (orientation == orientation_) {
        return;
    }
    orientation_ = orientation;
    RequestResize();
}

void UIProgressBar::SetMaxSize(int& maximum, int size) {
    if (std::exchange(maximum, size) != size) {
        RequestLayout();
    }
}

// As a component. ---------------------------------------------------------------------------------

void UIProgressBar::RequestResize() {
    RequestInvalidate();
    if (GetLayoutConfig()->width == MATCH_CONTENT || GetLayoutConfig()->height == MATCH_CONTENT) {
        RequestLayout();
    }
}

void UIProgressBar::OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) {
    // The content is as large as the largest of the bars and the hint, with space for the hint
    // above or below the bars.
    SizeT<int> size = hintLayer_.MeasureText(IsLayoutRtl());
    for (const ElementSlot* slot : {&progressSlot_, &backgroundSlot_, &secondarySlot_}) {
        const SizeT<int> preferred = GetPreferredSize(*slot);
        size = {std::max(size.width, preferred.width), std::max(size.height, preferred.height)};
    }
    size.height = SaturatingAdd(size.height, std::abs(GetHintTextOffset()));

    // A side that is not sized by the content takes all that the parent offers.
    const auto getAvailable = [this](LayoutAxis axis, uint32_t spec) {
        const int available = GetAvailableSize(axis, spec);
        return available != ENDLESS ? available : axis.SuggestedMinimum(*this);
    };
    if (GetLayoutConfig()->width != MATCH_CONTENT) {
        size.width = getAvailable(X_AXIS, widthSpec);
    }
    if (GetLayoutConfig()->height != MATCH_CONTENT) {
        size.height = getAvailable(Y_AXIS, heightSpec);
    }
    SetContentMeasuredDimension(std::min(size.width, std::max(maxWidth_, 0) - GetHPadding()),
                                std::min(size.height, std::max(maxHeight_, 0) - GetVPadding()));
}

void UIProgressBar::OnDraw() {
    // A layout or an ancestor can change these two without a call of the bar.
    const RectT<int> content = GetContentRect();
    const bool rtl = IsLayoutRtl();
    const bool changed = IsRedrawRequested() || content != contentRect_ || rtl != wasRtl_;
    UIComponent::OnDraw();
    if (changed) {
        contentRect_ = content;
        wasRtl_ = rtl;
        UpdateLayerAttribute();
    }
}

// The layers. -------------------------------------------------------------------------------------

void UIProgressBar::UpdateLayerAttribute() {
    HandleRectCommon();  // places the background and both progresses
    HandlePath();        // redraws the progress if it is a line
    PlaceIndeterminateLayer();
    ShowLayersOfMode();
    PlaceDividerLines();
    UpdateHintTextAttribute();
}

void UIProgressBar::ShowLayersOfMode() {
    for (ElementSlot* slot : {&backgroundSlot_, &secondarySlot_, &progressSlot_}) {
        slot->layer->SetRenderFlag(!indeterminate_);
    }
    indeterminateSlot_.layer->SetRenderFlag(indeterminate_);
}

int UIProgressBar::GetThickness(const ElementSlot& slot) const {
    // An offset of the bounds makes the bar thicker.
    const SizeT<int> end = GetBoundsEnd(slot.GetApplicationBounds(), DEFAULT_THICKNESS);
    return slot.thickness.value_or(IsVertical() ? end.width : end.height);
}

SizeT<int> UIProgressBar::GetPreferredSize(const ElementSlot& slot) const {
    if (slot.GetElement() == nullptr) {
        return {};
    }
    const SizeT<int> extent = GetBoundsEnd(slot.GetApplicationBounds(), /*fallback=*/0);
    const int thickness = GetThickness(slot);
    return IsVertical() ? SizeT<int>(thickness, extent.height)
                        : SizeT<int>(extent.width, thickness);
}

int64_t UIProgressBar::GetTopBesideHint(int64_t height) {
    const int hintOffset = GetHintTextOffset();
    const int hintHeight = std::abs(hintOffset);
    const int heightAboveBar = std::max(hintOffset, 0);  // 0 for a hint below the bar
    return (Oriented(contentRect_).height - height - hintHeight) / 2 + heightAboveBar;
}

void UIProgressBar::HandleRectCommon() {
    // Oriented converts to the axes of the bar, and back: x runs along the bar, and y across it.
    const RectT<int> content = Oriented(contentRect_);
    const int inset = GetEndInsetFor(content.width);
    const int length = SaturatedInt(content.width - 2 * int64_t{inset});
    const int64_t thickest = std::max(
        {GetThickness(progressSlot_), GetThickness(secondarySlot_), GetThickness(backgroundSlot_)});
    // Centre the thickest bar in the height that the hint leaves. The others begin at the same top.
    const int top = SaturatedInt(GetTopBesideHint(thickest));
    const auto track = [&](const ElementSlot& slot) {
        return RectT<int>(inset, top, length, /*height=*/GetThickness(slot));
    };

    backgroundSlot_.layer->SetRect(Oriented(track(backgroundSlot_)));
    backgroundSlot_.layer->AdjustToContainer(true);  // stretches the element to the track
    PlaceFill(progressSlot_, progress_, track(progressSlot_));
    PlaceFill(secondarySlot_, secondaryProgress_, track(secondarySlot_));
}

void UIProgressBar::PlaceFill(ElementSlot& slot, int value, const RectT<int>& track) {
    const auto pixels = [&](int64_t part) {
        return TruncToInt(GetFraction(part) * static_cast<float>(track.width));
    };
    // In a vertical bar the empty part is rounded down, and in a horizontal one the filled part.
    const int filled =
        IsVertical() ? track.width - pixels(int64_t{max_} - value) : pixels(int64_t{value} - min_);
    const int start = IsVertical() || IsLayoutRtl() ? track.width - filled : 0;
    // The element is as long as the track. The layer shows only the filled part of it.
    slot.WriteBounds(Oriented({SaturatedInt(-int64_t{start}), 0, track.width, track.height}));
    // Make a filled part that is shorter than its round ends also thinner. Otherwise its corners
    // would stick out of the track, whose ends are round too.
    const int roundEnds = 2 * GetRadius(slot.GetElement(), track.height);
    const int thinnerBy = filled > 0 ? std::max(roundEnds - filled, 0) : 0;
    slot.layer->SetRect(
        Oriented({SaturatingAdd(track.x, start), SaturatingAdd(track.y, thinnerBy / 2), filled,
                  track.height - thinnerBy}));
    slot.layer->AdjustToContainer(false);  // the element keeps the length of the track
}

void UIProgressBar::HandlePath() {
    Element* element = GetProgressElement();
    if (AsShape(element) == nullptr) {
        LogError(element == nullptr ? "%s Invalid element" : "%s Invalid gradient element type",
                 __func__);
        return;
    }
    ShapeElement* shape = AsPath(element);
    if (shape == nullptr) {
        LogDebug("%s Invalid or skip other element shape", __func__);
        return;
    }
    const std::unique_ptr<QORPath> path = shape->GetPath();
    if (path == nullptr) {
        LogError("%s empty path", IsVertical() ? "HandlePathVertical" : "HandlePathHorizontal");
        return;
    }
    DrawFilledLine(*path, *shape);
    shape->SetStrokeCapEnabled(true);
    shape->SetStrokeCap(SkPaint::kRound_Cap);
    shape->SetPath(path);
}

void UIProgressBar::DrawFilledLine(QORPath& path, ShapeElement& shape) const {
    // The line has round caps, which extend half a stroke beyond its ends. If the filled part is
    // too short for both caps, the line is a dot at the start of the bar, and the layer shows only
    // a part of that.
    const int half = shape.GetStrokeWidth() / 2;
    const RectT<int> layer = progressSlot_.layer->GetRect();
    // A thick line may not fit into the content. This is the part of the layer that does.
    const RectT<int> shown(0, 0, std::min(layer.width, contentRect_.width),
                           std::min(layer.height, contentRect_.height));
    path.Reset();
    if (IsVertical()) {
        const int x = shown.width / 2;
        const int bottom = SaturatingSubtract(layer.height, half);
        path.MoveTo(PointAt(x, bottom));
        path.LineTo(PointAt(x, std::min(half, bottom)));
        shape.SetPathClip(shown, PlatformCanvas::INTERSECT);
    } else {
        // Only a vertical line is clipped. The bar may have been vertical before.
        shape.SetPathClip({}, PlatformCanvas::INTERSECT);
        const int y = shown.height / 2;
        const int right = SaturatingSubtract(layer.width, half);
        path.MoveTo(PointAt(IsLayoutRtl() ? right : half, y));
        path.LineTo(PointAt(IsLayoutRtl() ? std::min(half, right) : std::max(right, half), y));
    }
}

void UIProgressBar::PlaceIndeterminateLayer() {
    UIElementLayer& layer = *indeterminateSlot_.layer;
    const int64_t height =
        GetBoundsEnd(indeterminateSlot_.GetApplicationBounds(), layer.GetHeight()).height;
    layer.SetPosition(layer.GetX(), SaturatedInt((contentRect_.height - height) / 2));
}

void UIProgressBar::PlaceDividerLines() {
    // The lines divide the bar into equal parts. If the progress is a line with round caps, the
    // parts lie between the centres of the caps.
    const ShapeElement* progressLine = AsPath(GetProgressElement());
    const int64_t stroke = progressLine != nullptr ? progressLine->GetStrokeWidth() : 0;
    const RectT<int> bar = Oriented(backgroundSlot_.layer->GetRect());
    const auto start = static_cast<float>(bar.x + stroke / 2 - dividerLineThickness_ / 2);
    const float spacing =
        static_cast<float>(bar.width - stroke) / static_cast<float>(dividerLines_.size() + 1);
    for (size_t i = 0; i < dividerLines_.size(); ++i) {
        const int x = TruncToInt(start + static_cast<float>(i + 1) * spacing);
        dividerLines_[i]->layer.SetRect(Oriented({x, bar.y, dividerLineThickness_, bar.height}));
    }
}

}  // namespace KIVO::QOR
