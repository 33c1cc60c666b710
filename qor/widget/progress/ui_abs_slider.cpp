/*
 * Draws a thumb and a text at the end of a progress bar, and turns touches and accessibility
 * actions into new progress values. Each layout runs in UpdateLayerAttribute: the formatter makes
 * the text, the bar is placed, and the thumb follows the end of the filled part. Touches go the
 * other way: a point is mapped through the touch span of the last frame to a ratio, then to a
 * step. The bits in gestures_ tie overlapping gestures together, so that listeners hear of one
 * touch and not of each gesture.
 */
#include "qor/widget/progress/ui_abs_slider.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <utility>

#include "base/call_if_set.h"
#include "qor/device/barrierfree_records.h"

namespace KIVO::QOR {

namespace {

constexpr int DEFAULT_END_INSET = 35;
constexpr int DEFAULT_THUMB_SIZE = 60;
constexpr int THUMB_STROKE_WIDTH = 2;
constexpr uint32_t THUMB_TEXT_SIZE = 25;

// No bounds are set on the shape, so GetThumbSize falls back to DEFAULT_THUMB_SIZE for it.
std::unique_ptr<ShapeElement> MakeThumb() {
    auto shape = std::make_unique<ShapeElement>();
    shape->SetShape(ShapeElement::OVAL);
    shape->SetColor(Colors::RgbPalette::White());
    shape->SetStroke(THUMB_STROKE_WIDTH, Colors::RgbPalette::Gray());
    return shape;
}

}  // namespace

UIAbsSlider::UIAbsSlider() : thumbTextLayer_(THUMB_TEXT_SIZE) {
    SetClassName("UIAbsSlider");
    thumbSlot_.layer = std::make_unique<ThumbLayer>(*this);
    // The thumb's layer is added before the text's layer, which keeps the text on top.
    AddLayer(*thumbSlot_.layer);
    AddLayer(thumbTextLayer_);
    thumbSlot_.ShowDefault(MakeThumb(), *this);
    endInset_ = DEFAULT_END_INSET;
    SetDragMode(DragMode::HORIZONTAL);
    SetTakesClicks(FOR_CONTENT, true);
}

void UIAbsSlider::SetOrientation(int orientation) {
    // The base class goes first, because IsVertical() must already answer for the new orientation.
    UIProgressBar::SetOrientation(orientation);
    SetDragMode(IsVertical() ? DragMode::VERTICAL : DragMode::HORIZONTAL);
}

// The thumb. --------------------------------------------------------------------------------------

void UIAbsSlider::SetThumbElement(Element* element) {
    if (element == nullptr) {
        thumbSlot_.Show(nullptr, *this);
        DropLayer(thumbSlot_.layer);
    } else {
        // The layer is missing here after an earlier call with null, so it is made again before
        // the element is shown in it.
        if (thumbSlot_.layer == nullptr) {
            thumbSlot_.layer = std::make_unique<ThumbLayer>(*this);
            // Below the text on the thumb.
            InsertLayer(*thumbSlot_.layer, GetContentLayerGroup().GetChildIndex(thumbTextLayer_));
        }
        thumbSlot_.Show(element, *this);
    }
    RequestResize();
}

void UIAbsSlider::ThumbLayer::OnAttributeChanged() {
    UIElementLayer::OnAttributeChanged();
    const auto [width, height] = slider_.GetPreferredThumbSize();
    // A resize is requested only if the size differs from that of the layer, so changes that leave
    // the size alone cost no new layout.
    if (width != GetWidth() || height != GetHeight()) {
        slider_.RequestResize();
    }
}

void UIAbsSlider::SetProgressTextFormatter(Formatter formatter) {
    formatter_ = std::move(formatter);
    RequestInvalidate();
}

std::u16string UIAbsSlider::GetProgressFormattedText() const {
    return CallIfSet(formatter_, progress_);
}

SizeT<int> UIAbsSlider::GetThumbSize(int maxWidth, int maxHeight) const {
    const SizeT<int> size = GetBoundsSize(GetThumbElement(), DEFAULT_THUMB_SIZE);
    // Each side is capped on its own, so the proportions may change: with limits of 50, an 80 by
    // 40 thumb becomes 50 by 40.
    return {std::min(size.width, maxWidth), std::min(size.height, maxHeight)};
}

Vector2<int64_t> UIAbsSlider::GetThumbCenter() {
    const RectT<int> filled = progressSlot_.layer->GetRect();
    if (IsVertical()) {
        return {contentRect_.width / 2, filled.y};
    }
    return {IsLayoutRtl() ? filled.x : filled.Right(), GetTopBesideHint(/*height=*/0)};
}

void UIAbsSlider::UpdateLayerAttribute() {
    // Call the formatter first, because it may change the slider.
    const std::u16string text = GetProgressFormattedText();

    // Place the bar. Half the length of the thumb is kept free at each of its ends.
    const int limit = std::min(GetWidth(), GetHeight());
    const auto [width, height] = GetThumbSize(limit, limit);
    // This must come before the base class places the bar. A custom thumb 48 wide gives an inset
    // of 24 in a horizontal slider, while the default thumb keeps the inset from the constructor
    // even if the limit makes it smaller.
    if (GetThumbElement() != thumbSlot_.GetDefault()) {
        endInset_ = (IsVertical() ? height : width) / 2;
    }
    UIProgressBar::UpdateLayerAttribute();

    // Place the thumb and its text at the end of the progress.
    const Vector2<int64_t> center = GetThumbCenter();
    // With a center of 100 and a width of 61, x is 70. The text gets a width of 60, and its middle
    // is 70 + 30 = 100.
    const int x = SaturatedInt(center.x - width / 2);
    const int y = SaturatedInt(center.y - height / 2);
    if (thumbSlot_.layer != nullptr) {
        thumbSlot_.layer->SetRect({x, y, width, height});
    }
    thumbTextLayer_.SetText(text);
    // An odd size is made even for the text, so that its middle lies exactly on `center`.
    thumbTextLayer_.LayOut({x, y, width / 2 * 2, height / 2 * 2}, IsLayoutRtl());
}

void UIAbsSlider::OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) {
    UIProgressBar::OnMeasureContent(widthSpec, heightSpec);
    const SizeT<int> thumb = GetThumbElement() != nullptr
                                 ? GetPreferredThumbSize()
                                 : SizeT<int>{GetMinWidth(), GetMinHeight()};
    // The offset of the hint takes up space in either direction, hence the absolute value: a thumb
    // 60 high with an offset of -20 needs 80.
    const int height = SaturatingAdd(thumb.height, std::abs(GetHintTextOffset()));
    SetContentMeasuredDimension(std::max(GetContentMeasuredWidth(), thumb.width),
                                std::max(GetContentMeasuredHeight(), height));
}

// Touches. ----------------------------------------------------------------------------------------

UIAbsSlider::Span UIAbsSlider::GetTouchSpan() const {
    // Oriented swaps the axes for a vertical slider, so the width is always the length.
    const RectT<int> content = Oriented(contentRect_);
    const int64_t inset = GetEndInsetFor(content.width);
    return {content.x + inset, content.Right() - inset};
}

int UIAbsSlider::GetProgressForPosition(float position) const {
    const int64_t length = Oriented(contentRect_).width;
    // Without a length or a range, a position has no meaning, so the lower limit is the answer.
    if (length == 0 || GetRange() == 0) {
        return std::min(GetMin(), GetMax());
    }
    // The screen still shows the bar of the last frame. If the content has got another size since,
    // the touch counts as if that old bar lay in the middle of the new content.
    const int64_t shift = (Oriented(GetContentRect()).width - length) / 2;
    // If the length was 300 and is now 340, the shift is 20, and a touch at 170 counts as 150.
    const int64_t pixel = TruncToInt(position - static_cast<float>(shift));
    const auto [start, end] = GetTouchSpan();
    float ratio = 0;
    // An inset that uses up the whole length leaves no span, and the check avoids a division by
    // zero. For a span from 35 to 265, pixel 150 gives 115 / 230 = 0.5, and touches outside it
    // count as its nearest end.
    if (end > start) {
        ratio = static_cast<float>(std::clamp(pixel, start, end) - start) /
                static_cast<float>(end - start);
    }
    // Here the progress grows upwards or to the left, against the direction of the coordinates.
    if (IsVertical() || IsLayoutRtl()) {
        ratio = 1 - ratio;
    }
    const float steps =
        std::ceil(static_cast<float>(GetRange()) * ratio / static_cast<float>(GetStep()));
    // With a range of 100 from 0 and steps of 30, a ratio of 0.5 gives 1.67 steps, rounded up to
    // 2, so 60. A ratio of 1 gives 4 steps, so 120, which is cut to the maximum of 100.
    return std::min(SaturatedInt(static_cast<int64_t>(steps) * GetStep() + GetMin()), GetMax());
}

bool UIAbsSlider::IsInside(const RectT<int>& rect, const Vector2<double>& point) {
    return rect.x <= point.x && point.x < rect.Right() && rect.y <= point.y &&
           point.y < rect.Bottom();
}

void UIAbsSlider::SetProgressAt(const Vector2<double>& point) {
    const auto position = static_cast<float>(IsVertical() ? point.y : point.x);
    SetProgressInternal(GetProgressForPosition(position), /*fromUser=*/true);
}

void UIAbsSlider::HandleScrollUpdate(const DragInfo& info) {
    if (IsEnabled()) {
        SetProgressAt(info.updatePoint);
    }
}

void UIAbsSlider::BeginGesture(Gesture gesture) {
    // A disabled slider records no gesture, so EndTouch stays silent for that touch too.
    if (!IsEnabled()) {
        return;
    }
    const bool isFirstGesture = gestures_ == 0;
    gestures_ |= gesture;
    if (isFirstGesture) {
        CallIfSet(touchStart_, this);
    }
}

void UIAbsSlider::CancelGesture(Gesture gesture) {
    // Only the last remaining gesture ends the touch. With TAP and DRAG both begun, the value is
    // 3: cancelling TAP leaves 2 without a call, and cancelling DRAG then calls the end listener.
    if (gestures_ == gesture) {
        EndTouch();
    }
    gestures_ &= ~gesture;
}

void UIAbsSlider::EndTouch() {
    // The gestures are cleared before the listener runs, so a second call, even from within the
    // listener, does not report the end again.
    if (std::exchange(gestures_, 0) != 0) {
        CallIfSet(touchEnd_, this);
    }
}

// Accessibility. ----------------------------------------------------------------------------------

void UIAbsSlider::InitBarrierfreeNodeInfoImpl(BarrierfreeNodeInfo& info) {
    UIProgressBar::InitBarrierfreeNodeInfoImpl(info);
    // Each action is offered only while there is room in its direction: at the minimum only
    // forward, at the maximum only backward.
    if (IsEnabled() && progress_ < GetMax()) {
        info.actions.push_back(BarrierfreeAction::SCROLL_FORWARD);
    }
    if (IsEnabled() && progress_ > GetMin()) {
        info.actions.push_back(BarrierfreeAction::SCROLL_BACKWARD);
    }
}

bool UIAbsSlider::PerformBarrierfreeActionImpl(BarrierfreeAction& action) {
    if (UIProgressBar::PerformBarrierfreeActionImpl(action)) {
        return true;
    }
    const bool forward = action.type == BarrierfreeAction::SCROLL_FORWARD;
    // Other actions, a disabled slider and an indeterminate one are all reported as not handled.
    if ((!forward && action.type != BarrierfreeAction::SCROLL_BACKWARD) || !IsEnabled() ||
        GetIsIndeterminate()) {
        return false;
    }
    SetProgress(SaturatedInt(progress_ + (forward ? GetLargeStep() : -GetLargeStep())));
    return true;
}

}  // namespace KIVO::QOR
