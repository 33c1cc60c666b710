/*
 * Draws a score as a row of star layers with an optional thumb, and turns taps and drags along the
 * row into a new score. The score is held only as the slider's integer progress; GetRating derives
 * the stars from it through the maximum and starsNum_, so changing either of these also means
 * rescaling the progress. Setters store elements and request a layout or a redraw. Measuring may
 * then widen starGap_, and UpdateLayerAttribute picks an element for each star and positions the
 * layers from starRect_ and starGap_.
 */
#include "qor/widget/progress/ui_rating.h"

#include <algorithm>
#include <cmath>

#include "base/call_if_set.h"
#include "base/logger.h"
#include "qor/component/own_coordinates.h"
#include "qor/gesture/gesture_detector.h"

namespace KIVO::QOR {

namespace {

const Colors::RgbColor DEFAULT_COLOR_FILLED = Colors::RgbPalette::Blue();
const Colors::RgbColor DEFAULT_COLOR_UNFILLED = Colors::RgbPalette::White();
constexpr int STAR_STROKE_WIDTH = 2;
constexpr int HALVES_PER_STAR = 2;
/// A star that is filled by a part between these two is shown as half a star.
constexpr float HALF_FROM = 1.0f / 3;
constexpr float HALF_TO = 2.0f / 3;

void ShapeAsDot(ShapeElement& star, const Colors::RgbColor& color, const RectT<int>& bounds) {
    star.SetColor(color);
    // Half the width as radius turns a square into a circle: a star 96 wide gets a radius of 48.
    star.SetCornerRadius(static_cast<float>(bounds.width) / 2);
    star.SetStroke(STAR_STROKE_WIDTH, color);
    star.SetBounds(bounds);
}

}  // namespace

UIRating::UIRating() {
    SetClassName("UIRating");
    ShapeAsDot(defaultFilled_, DEFAULT_COLOR_FILLED, starRect_);
    ShapeAsDot(defaultUnfilled_, DEFAULT_COLOR_UNFILLED, starRect_);
    UIRating::SetThumbElement(nullptr);
    // The stars replace the bars of the base class.
    for (ElementSlot* slot : {&backgroundSlot_, &secondarySlot_, &progressSlot_}) {
        slot->layer->SetDrawEnable(false);
    }
    MatchLayersToStars();
    progress_ = starsNum_;
    SetMax(starsNum_);
}

// The score. --------------------------------------------------------------------------------------

void UIRating::SetRating(float rating) {
    const float perStar = GetProgressPerStar();
    // The negation also refuses NaN.
    if (!(rating >= 0) || rating > static_cast<float>(GetMax()) / perStar) {
        LogError("%s input param is invalid", __func__);
        return;
    }
    // With five stars and a maximum of 10, perStar is 2: a rating of 3.3 gives 6.6, is stored as
    // 7, and reads back as 3.5.
    SetProgress(TruncToInt(std::round(perStar * rating)));
}

// Falls back to 1 without stars or without a range, because GetRating divides by the result.
float UIRating::GetProgressPerStar() const {
    return starsNum_ == 0 || GetMax() < 1 ? 1 : static_cast<float>(GetMax()) / starsNum_;
}

void UIRating::SetStarsNum(uint8_t number) {
    if (number == starsNum_) {
        return;
    }
    // Must be read before starsNum_ and the maximum change, since GetRating depends on both.
    const float rating = GetRating();
    starsNum_ = number;
    MatchLayersToStars();
    RequestLayout();
    SetMax(halfFilled_ ? number * HALVES_PER_STAR : number);
    // With half steps, 3.5 stars stay at progress 7 when five stars become ten. When 4.5 stars
    // meet a row of only three, the 9 is capped at the new maximum of 6.
    SetProgress(std::min(TruncToInt(std::round(rating * GetProgressPerStar())), GetMax()));
}

void UIRating::SetStepSize(float size) {
    if (!(size > 0 && size < starsNum_) || GetMax() < 1 || GetProgress() < 1) {
        LogError("%s input param is invalid", __func__);
        return;
    }
    const int max = size >= 1 ? starsNum_ : starsNum_ * HALVES_PER_STAR;
    const float growth = static_cast<float>(max) / static_cast<float>(GetMax());
    // Computed before SetMax, from the old maximum. Going to half stars, 3 of 5 becomes 6 of 10;
    // going back to whole stars, 7 of 10 gives 3.5, which is cut to 3.
    const int progress = TruncToInt(static_cast<float>(GetProgress()) * growth);
    SetMax(max);
    SetProgress(progress);
}

float UIRating::GetStepSize() const {
    // Five stars over a maximum of 10 give a step of 0.5.
    return GetMax() < 1 ? 0 : starsNum_ / static_cast<float>(GetMax());
}

void UIRating::SetIsIndicator(bool indicator) {
    if (indicator) {
        GetGestureDetector()->MuteGestures();  // ends a touch that has begun
    }
    isIndicator_ = indicator;
    if (indicator) {
        SetThumbElement(nullptr);
    }
    SetFocusable(indicator ? FOCUS_ADAPTABLE : FOCUSABLE);
    SetTakesClicks(FOR_CONTENT, !isIndicator_);
}

void UIRating::OnProgressRefresh(float /*scale*/, bool fromUser, int progress) {
    // The listener gets the progress in steps, not in stars: 7 stands for 3.5 stars when the step
    // is half a star.
    CallIfSet(ratingChanged_, this, progress, fromUser);
}

// Elements. ---------------------------------------------------------------------------------------

bool UIRating::ValidateRect(const RectT<int>& rect) {
    return rect != Element::DEFAULT_BOUNDS_RECT && rect.width != 0 && rect.height != 0;
}

void UIRating::SetStarElement(SharedDataPointer<Element>& slot, Element* element) {
    if (slot == element) {
        return;
    }
    slot = element;
    // The size is shared by the whole row, so the last element set with valid bounds decides it.
    // Null or unset bounds leave starRect_ as it was.
    if (element != nullptr && ValidateRect(element->GetBounds()) &&
        element->GetBounds() != starRect_) {
        starRect_ = element->GetBounds();
        RequestLayout();
    } else {
        Invalidate();
    }
}

Element* UIRating::GetShownThumb() const {
    return thumbSlot_.layer->GetDrawEnable() ? GetThumbElement() : nullptr;
}

void UIRating::SetThumbElement(Element* element) {
    // Compares with the shown thumb, not the stored one, so an element that was hidden can be set
    // again and reappears.
    if (element == GetShownThumb()) {
        return;
    }
    thumbSlot_.layer->SetDrawEnable(element != nullptr);
    RequestLayout();
    if (element != nullptr) {
        thumbSlot_.Show(element, *this);  // the next layout places it
        return;
    }
    // OnMeasureContent assigns a gap only for a thumb wider than a star, so the gap has to be
    // closed here.
    starGap_ = 0;
    thumbSlot_.layer->SetRect(Element::EMPTY_RECT);
    thumbSlot_.WriteBounds(Element::EMPTY_RECT);
}

Element& UIRating::ChooseStarElement(size_t index) {
    Element& filled = filled_ ? *filled_ : defaultFilled_;
    const auto star = static_cast<float>(index);
    float whole = 0;
    // For a rating of 3.5, stars 0 to 2 are filled, star 3 is the half one and star 4 is unfilled.
    // At 3.2 star 3 is unfilled, and at 3.8 it is filled, because the rating is rounded.
    const float fraction = std::modf(GetRating(), &whole);
    if (star == whole && fraction >= HALF_FROM && fraction <= HALF_TO) {
        Element& half = halfFilled_ ? *halfFilled_ : filled;
        half.SetAutoMirror(true);  // from right to left, the right half is the filled one
        return half;
    }
    if (star < std::round(GetRating())) {
        return filled;
    }
    return unfilled_ ? *unfilled_ : defaultUnfilled_;
}

// The layers. -------------------------------------------------------------------------------------

void UIRating::MatchLayersToStars() {
    while (starLayers_.size() > starsNum_) {
        // The layer is detached before pop_back destroys it, as starLayers_ owns it and the
        // component is only given a reference.
        DropLayer(starLayers_.back());
        starLayers_.pop_back();
    }
    while (starLayers_.size() < starsNum_) {
        AddLayer(*starLayers_.emplace_back(std::make_unique<UIElementLayer>()));
    }
}

void UIRating::OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) {
    UIAbsSlider::OnMeasureContent(widthSpec, heightSpec);
    const bool isMeasuredByStars = filled_ && unfilled_ && ValidateRect(filled_->GetBounds());
    if (isMeasuredByStars) {
        const SizeT<int> thumb = GetBoundsSize(GetShownThumb(), 0);
        if (thumb.width > starRect_.width) {
            // A thumb of 120 by 120 over five stars of 96 by 96 gives a gap of 12, a width of 5 *
            // 108 + 12 = 552 and a height of 120 + 24 = 144.
            starGap_ = SaturatedInt((int64_t{thumb.width} - starRect_.width) / 2);
        }
        const int64_t gap = starGap_;
        SetContentMeasuredDimension(
            SaturatedInt(starsNum_ * (starRect_.width + gap) + gap),
            SaturatedInt(std::max(thumb.height, filled_->GetBounds().height) + 2 * gap));
    }
    MarkRedrawRequested();  // place the stars again, even if the size of the rating stays the same
}

void UIRating::UpdateLayerAttribute() {
    UIAbsSlider::UpdateLayerAttribute();
    // The stars come first and the shift last: MoveToRight reads the edge of the last star and
    // moves the thumb by the same offset.
    PlaceStars();
    PlaceThumb();
    if (IsLayoutRtl() && !starLayers_.empty()) {
        MoveToRight();
    }
}

void UIRating::MoveToRight() {
    // With a content width of 600, five stars of 96 and neither gap nor row offset, the row ends
    // at 480 and everything moves by 120.
    const int end = SaturatingAdd(starLayers_.back()->GetRect().Right(), starGap_);
    // The offset of the row, starRect_.x, moves it to the right in both layout directions.
    const int offset = SaturatingAdd(SaturatingSubtract(contentRect_.width, end), starRect_.x);
    for (const auto& layer : starLayers_) {
        layer->SetPosition(layer->GetX() + offset, layer->GetY());
    }
    thumbSlot_.layer->SetPosition(thumbSlot_.layer->GetX() + offset, thumbSlot_.layer->GetY());
}

void UIRating::PlaceStars() {
    const int64_t gap = starGap_;
    const int y = SaturatedInt((int64_t{contentRect_.height} - starRect_.height) / 2 + starRect_.y);
    SizeT<int> size{starRect_.width, starRect_.height};  // a larger star enlarges all after it
    for (size_t i = 0; i < starLayers_.size(); ++i) {
        Element& element = ChooseStarElement(i);
        const SizeT<int> needed = GetBoundsSize(&element, 0);
        size = {std::max(size.width, needed.width), std::max(size.height, needed.height)};
        // Calculated in 64 bits, so that large sizes are clamped by SaturatedInt instead of
        // overflowing.
        const int64_t x = static_cast<int64_t>(i) * (size.width + gap) + starRect_.x + gap;
        starLayers_[i]->SetRect({SaturatedInt(x), y, size.width, size.height});
        // The layers lie from left to right, and the stars in the direction of reading.
        ShowElement(*starLayers_[IsLayoutRtl() ? starLayers_.size() - 1 - i : i], &element);
    }
}

void UIRating::PlaceThumb() {
    if (starLayers_.empty()) {
        return;
    }
    UIElementLayer& thumb = *thumbSlot_.layer;
    const float rating = GetRating();
    // A rating of 0 has no last filled star, and the position below would be negative from left to
    // right.
    thumb.SetRenderFlag(rating != 0);

    // The thumb marks the last filled star.
    const int64_t width = starRect_.width;
    const int64_t pitch = width + starGap_;  // from one star to the next
    const int64_t lastFilledX =
        TruncToInt(rating * static_cast<float>(pitch) - static_cast<float>(pitch));
    int64_t x = 0;
    if (thumb.GetWidth() > width) {  // covers the gaps beside the star too
        // With a gap of 12 and a rating of 3, the pitch is 108 and x is 216. The thumb of 120 then
        // spans 216 to 336, around the star at 228 to 324.
        x = IsLayoutRtl() ? (starsNum_ - 1) * pitch - lastFilledX : lastFilledX;
    } else {  // is centred on the star
        const int64_t starRight = IsLayoutRtl() ? starsNum_ * width - lastFilledX
                                                : TruncToInt(rating * static_cast<float>(width));
        // With stars of 96, a thumb of 40 and a rating of 3, starRight is 288 and x is 288 - 48 -
        // 20 = 220, which centres the thumb on 240.
        x = starRight - width / 2 - thumb.GetWidth() / 2;
    }
    thumb.SetPosition(SaturatedInt(x), thumb.GetY());
}

// Touches. ----------------------------------------------------------------------------------------

UIAbsSlider::Span UIRating::GetTouchSpan() const {
    if (starLayers_.empty() || IsVertical()) {
        return UIAbsSlider::GetTouchSpan();
    }
    const int64_t left = contentRect_.x;
    // Layer positions are relative to the content, hence the added left edge. The front layer is
    // the leftmost in both layout directions, because MoveToRight shifts all layers equally.
    return {left + starLayers_.front()->GetX(), left + starLayers_.back()->GetRect().Right()};
}

void UIRating::HandleTapDown(const TapUpDownInfo& /*info*/) {
    if (TakesTouches()) {
        BeginGesture(TAP);
    }
}

void UIRating::HandleTapUp(const TapUpDownInfo& info) {
    const Vector2<double> point = ToLocalPoint(*this, info.localPoint);
    if (TakesTouches() && IsInside(contentRect_, point)) {
        SetProgressAt(point);
    }
    // Stands outside the condition, so that a tap still ends if the rating was disabled after it
    // began or the finger left the content.
    EndTouch();
}

void UIRating::HandleScrollDown(const DragInfo& /*info*/) {
    if (TakesTouches()) {
        BeginGesture(DRAG);
    }
}

void UIRating::HandleScrollUpdate(const DragInfo& info) {
    if (TakesTouches()) {
        UIAbsSlider::HandleScrollUpdate(info);
    }
}

void UIRating::HandleScrollEnd(const DragInfo& /*info*/) {
    EndTouch();
}

void UIRating::HandleTapCancel() {
    UIAbsSlider::HandleTapCancel();
    CancelGesture(TAP);
}

void UIRating::HandleScrollCancel(const DragInfo& /*info*/) {
    // Not guarded by TakesTouches, so a drag under way when the rating is disabled can still be
    // cancelled.
    CancelGesture(DRAG);
}

}  // namespace KIVO::QOR
