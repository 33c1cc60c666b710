/*
 * Lays out a track, a thumb and a text, and turns taps and drags into the checked state. Measuring
 * reserves room for the thumb and the wider text. OnLayout then calls Update, which centres the
 * shown text beside the thumb and has UpdateSublayerAttribute place both layers. During a drag,
 * isThumbDragged_ links the handlers: the start sets it if the thumb was hit, updates move only
 * the thumb's layer, and SettleThumb clears it and derives the state from the last position.
 */
#include "qor/widget/button/ui_switch.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "base/logger.h"
#include "base/numbers.h"
#include "qor/device/audio_manager.h"
#include "qor/device/barrierfree_records.h"
#include "qor/layer/ui_element_layer.h"
#include "qor/text/label/text_layout.h"
#include "qor/text/ui_text_layer.h"
#include "qor/text/util/text_utils.h"

namespace KIVO::QOR {

namespace {

/// The width and height of the thumb, and the width of the text, if nothing else determines them.
constexpr int DEFAULT_LENGTH = 60;

// Zero or less counts as undetermined, so texts without any width still reserve 60.
template <typename Length>
Length OrDefault(Length length) {
    return length > 0 ? length : DEFAULT_LENGTH;
}

}  // namespace

UISwitch::UISwitch() : UIOnOffButton(u"", u""), trackLayer_(new UIElementLayer()) {
    trackLayer_->SetElement(defaultTrack_.Get(), GetComponentState(), GetLayoutDirection());
    InsertLayer(*trackLayer_, 0);
    SetClassName("UISwitch");
    SetDragMode(DragMode::HORIZONTAL);
    DisableTextScrollGesture();  // a drag moves the thumb
    // Calls UIText directly, because the override in this class ignores the alignment. Update
    // later sets the text position as a distance from the left.
    UIText::SetTextAlignment(ALIGN_LEFT | ALIGN_VERTICAL_CENTER);
}

// Track and thumb. --------------------------------------------------------------------------------

void UISwitch::SetTrackElement(Element* element) {
    ShowElement(*trackLayer_, element != nullptr ? element : defaultTrack_.Get());
}

void UISwitch::SetThumbPadding(int horizontal, int vertical) {
    if (horizontal < 0 || vertical < 0) {
        LogWarn("SetThumbPadding negative params!");
        return;
    }
    thumbPadding_ = {horizontal, vertical};
    RequestLayout();
}

void UISwitch::GetThumbPadding(int& horizontal, int& vertical) const {
    horizontal = thumbPadding_.x;
    vertical = thumbPadding_.y;
}

void UISwitch::SetThumbSize(int width, int height) {
    if (width < 0 || height < 0) {
        LogWarn("SetThumbSize negative params!");
        return;
    }
    if (!GetThumbElementSize()) {
        thumbSize_ = {width, height};
        RequestLayout();
    }
}

void UISwitch::GetThumbSize(int& width, int& height) const {
    const Vector2<int> size = GetThumbSize();
    width = size.x;
    height = size.y;
}

std::optional<Vector2<int>> UISwitch::GetThumbElementSize() const {
    const Element* element = GetButtonElement();
    return SizeOfBounds(element != nullptr ? element->GetCurrent() : nullptr);
}

Vector2<int> UISwitch::GetThumbSize() const {
    // If the width or height of the thumb is not set, it comes from the size of the switch.
    const int shorterSide = std::min(GetMeasuredWidth(), GetMeasuredHeight());
    const bool isMeasured = shorterSide > 0;
    const auto resolveLength = [=](int thumbLength, int switchLength) {
        if (thumbLength > 0) {
            return thumbLength;
        }
        // In a measured switch of 200 by 80, an unset thumb length is 80 along a fixed side. Along
        // a MATCH_CONTENT side it is 60: that side is computed from the thumb, so taking the
        // shorter side could make it grow by the padding with each measurement.
        return isMeasured && switchLength == MATCH_CONTENT ? DEFAULT_LENGTH : shorterSide;
    };
    const UILayoutConfig& config = *GetLayoutConfig();
    return GetThumbElementSize().value_or(Vector2<int>{resolveLength(thumbSize_.x, config.width),
                                                       resolveLength(thumbSize_.y, config.height)});
}

// Layout. -----------------------------------------------------------------------------------------

float UISwitch::MeasureLine(const std::u16string& text) const {
    return GetPaint()->MeasureText(text, IsLayoutRtl());
}

void UISwitch::OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) {
    UIText::OnMeasureContent(widthSpec, heightSpec);
    const Vector2<int> thumb = GetThumbSize();
    int width = GetContentMeasuredWidth();
    int height = GetContentMeasuredHeight();
    // A side that is not MATCH_CONTENT keeps the length UIText has measured. Otherwise both texts
    // count, so that toggling does not change the width. With padding 5, a thumb of 40 and texts
    // of 30 and 50.7, the width is 5 + 5 + 40 + 50 = 100.
    if (GetLayoutConfig()->width == MATCH_CONTENT) {
        const float text = std::max(MeasureLine(GetTextOn()), MeasureLine(GetTextOff()));
        width = SaturatingAdd(thumbPadding_.x, thumbPadding_.x, OrDefault(thumb.x),
                              TruncToInt(OrDefault(text)));
    }
    if (GetLayoutConfig()->height == MATCH_CONTENT) {
        height = SaturatingAdd(thumbPadding_.y, thumbPadding_.y, OrDefault(thumb.y));
    }
    SetContentMeasuredDimension(width, height);
}

void UISwitch::OnLayout(const RectT<int>& rect) {
    UIAbsButton::OnLayout(rect);
    // The places of text and thumb depend on the measured size, so each layout sets them again.
    Update(IsChecked());
}

void UISwitch::Update(bool checked) {
    // Comes first because it sets the text that is measured below.
    UIOnOffButton::Update(checked);
    // Centres the text in the part of the track beside the thumb.
    const int thumbWidth = GetThumbSize().x;
    const int freeLeft = IsThumbAtRight(checked) ? 0 : thumbWidth;
    const float spareWidth =
        static_cast<float>(SaturatingSubtract(GetContentMeasuredWidth(), thumbWidth)) -
        MeasureLine(GetText());
    // With a content width of 200, a thumb of 60 and a text of 40, 100 is spare. The text starts
    // at 50 if the thumb is at the right, and at 110 if it is at the left. A text too wide for the
    // free part starts at the left edge of that part.
    const int textLeft =
        std::max(freeLeft, TruncToInt(spareWidth / 2 + static_cast<float>(freeLeft)));
    GetTextLayer()->SetTextPosition({textLeft, TruncToInt(GetPaint()->GetPosition().y)});
    UpdateSublayerAttribute();
}

void UISwitch::UpdateSublayerAttribute() {
    const int width = GetContentMeasuredWidth();
    const int height = GetContentMeasuredHeight();
    const Vector2<int> thumb = GetThumbSize();
    // With width 200, padding 5 and a thumb of 60, x is 135 at the right and 5 at the left.
    const int x = IsThumbAtRight(IsChecked()) ? SaturatingSubtract(width, thumbPadding_.x, thumb.x)
                                              : thumbPadding_.x;
    // The vertical padding moves the thumb below the middle, see SetThumbPadding.
    const int y = SaturatingAdd(SaturatingSubtract(height, thumb.y) / 2, thumbPadding_.y);
    PlaceLayer(GetThumbLayer(), {x, y, thumb.x, thumb.y});
    PlaceLayer(*trackLayer_, {0, 0, width, height});
    ReLayoutText();
}

Vector2<int> UISwitch::GetBoxLayerSize() const {
    const UILayoutConfig& config = *GetLayoutConfig();
    if (config.width != MATCH_CONTENT && config.height != MATCH_CONTENT) {
        const int side =
            std::max(SaturatingSubtract(GetHeight(), GetPaddingBottom(), GetPaddingTop()), 0);
        return {side, side};
    }
    const auto heightOf = [this](const std::u16string& text) {
        // The unlimited width keeps a long text from wrapping, which would make the square higher.
        return TextLayout(TextUtils::U16ToWstring(text), *GetPaint(),
                          std::numeric_limits<float>::max(), IsLayoutRtl(),
                          /*includeFontPadding=*/true)
            .GetHeight();
    };
    const int side = OrDefault(TruncToInt(std::max(heightOf(GetTextOn()), heightOf(GetTextOff()))));
    return {side, side};
}

// Touches. ----------------------------------------------------------------------------------------

void UISwitch::SetEnabled(bool enabled) {
    // Clearing the flag also makes the remaining events of this drag leave thumb and state alone.
    if (!enabled && std::exchange(isThumbDragged_, false)) {
        UpdateSublayerAttribute();
    }
    UIOnOffButton::SetEnabled(enabled);
}

void UISwitch::HandleTap() {
    UIAbsButton::HandleTap();
    Update(IsChecked());  // Toggle has done this already, unless a subclass overrides it
}

void UISwitch::HandleScrollStart(const DragInfo& info) {
    const RectT<int> thumb = GetThumbLayer().GetRect();
    // Touch points include the offset of the content, but the thumb's rectangle does not. With
    // content at 10 and a thumb at 5 that is 60 wide, a touch at 30 gives 15, a hit. Both edges
    // count as hits.
    const int x = SaturatingSubtract(TruncToInt(info.startPoint.x), GetContentLeft(), thumb.x);
    const int y = SaturatingSubtract(TruncToInt(info.startPoint.y), GetContentTop(), thumb.y);
    isThumbDragged_ = x >= 0 && x <= thumb.width && y >= 0 && y <= thumb.height;
    UIText::HandleScrollStart(info);
}

void UISwitch::HandleScrollUpdate(const DragInfo& info) {
    if (isThumbDragged_) {
        UIElementLayer& thumb = GetThumbLayer();
        // Keeps the middle of the thumb under the finger. In a content of 200 starting at 0, a
        // thumb of 60 touched at 190 would lie at 160, but stops at 140. The outer maximum puts a
        // thumb wider than the content at 0.
        const int x = SaturatingSubtract(TruncToInt(info.updatePoint.x), thumb.GetWidth() / 2,
                                         GetContentLeft());
        const int last = SaturatingSubtract(GetContentMeasuredWidth(), thumb.GetWidth());
        // A dragged thumb lies in the middle, without the vertical padding.
        thumb.SetPosition(std::max(std::min(x, last), 0),
                          SaturatingSubtract(GetContentMeasuredHeight(), thumb.GetHeight()) / 2);
    }
    UIText::HandleScrollUpdate(info);
}

void UISwitch::HandleScrollEnd(const DragInfo& info) {
    SettleThumb(info);
    UIText::HandleScrollEnd(info);
}

void UISwitch::HandleScrollCancel(const DragInfo& info) {
    // A cancelled drag also takes the state of the side it has reached; it does not restore the
    // earlier one.
    SettleThumb(info);
    UIText::HandleScrollCancel(info);
}

void UISwitch::SettleThumb(const DragInfo& info) {
    // A drag that began beside the thumb, or was ended by disabling the switch, must not change
    // the state.
    if (!std::exchange(isThumbDragged_, false)) {
        return;
    }
    if (!IsShown()) {
        UpdateSublayerAttribute();
        return;
    }
    const int middle = GetWidth() / 2;
    // In a switch 200 wide, 120 means on from left to right, and off from right to left. Exactly
    // 100 counts as the left side.
    const bool checked = (info.updatePoint.x > middle) != IsLayoutRtl();
    if (checked != IsChecked()) {
        PlaySound(Audio::SOUND_CLICK);
    }
    SetChecked(checked);
    Update(IsChecked());  // moves the thumb to its end, even if the state is the same as before
}

// Accessibility. ----------------------------------------------------------------------------------

void UISwitch::FillDispatchBarrierfreeEventImpl(BarrierfreeEvent& event) {
    UIText::FillDispatchBarrierfreeEventImpl(event);
    if (!GetSwitchText().empty()) {
        event.AddText(TextUtils::U16ToWstring(GetSwitchText()));
    }
}

void UISwitch::InitBarrierfreeNodeInfoImpl(BarrierfreeNodeInfo& info) {
    UIAbsButton::InitBarrierfreeNodeInfoImpl(info);
    // If the state has no text, the text filled in by UIAbsButton remains.
    if (!GetSwitchText().empty()) {
        info.text = TextUtils::U16ToWstring(GetText().empty() ? GetSwitchText()
                                                              : GetText() + u' ' + GetSwitchText());
    }
}

}  // namespace KIVO::QOR
