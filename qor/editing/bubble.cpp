#include "qor/editing/bubble.h"

#include <algorithm>
#include <climits>

#include "base/logger.h"
#include "base/util.h"
#include "qor/component/ui_floating_layout_config.h"
#include "qor/editing/bubble_drag_recognizer.h"
#include "qor/editing/ui_text_bubble_controller.h"
#include "qor/element/shape_element.h"
#include "qor/gesture/gesture_detector.h"
#include "qor/layer/ui_element_layer.h"
#include "qorcoreui/geometry2d/qor_shapes.h"

namespace KIVO::QOR {

namespace {

constexpr uint32_t BUBBLE_COLOR = 0xFF0A59F7;
constexpr int STROKE_VP = 2;
constexpr int RADIUS_VP = 6;
/// The least width of the frame, which is the component's own rectangle, and its least height
/// without the stem.
constexpr int MIN_FRAME_VP = 40;
constexpr int STEM_WIDTH_VP = 2;
constexpr int STEM_OVERHANG_VP = 1;
/// How far a finger may be from the knob and still touch it.
constexpr int REACH_VP = 8;
/// Higher than the priority of the text below the bubble.
constexpr int GESTURE_PRIORITY = 1;

UITextBubbleController& Controller() {
    return *UITextBubbleController::GetInstance();
}

}  // namespace

Bubble::Bubble(BubbleType type) : type_(type) {
    SetClassName("Bubble");
    const UIFloatingLayoutConfig noSizeYet(/*width=*/0, /*height=*/0);
    SetLayoutConfig(&noSizeYet);
    GetLayerGroup().zOrder = INT_MAX;  // gets touches before all other children
    SetDropTarget(false);              // a drop is meant for the component below the bubble
    SetVisibility(HIDDEN);
    InitDefaultBubble();
    InitKnobLayer();
    InitStemLayer();
    InitBubbleSize();
    ResetWidth();
    ResetHeight();
    SetType(type);

    SetFocusable(0);  // with the focus here, the text would lose it and its bubbles
    SetClickable(true);
    SetLongClickable(true);
    SetGestureResponsePriority(static_cast<int>(GestureType::TAP), GESTURE_PRIORITY);
    SetGestureResponsePriority(static_cast<int>(GestureType::LONG_PRESS), GESTURE_PRIORITY);
}

Bubble::~Bubble() = default;

void Bubble::SetType(BubbleType type) {
    type_ = type;
    if (type == CURSOR) {
        SetHandleVisibility(false);
    }
}

int Bubble::ConvertVp2Px(int vp) const {
    return TruncToInt(Util::vp2px(static_cast<float>(vp), GetDensity()));
}

// Knob and stem. ---------------------------------------------------------------------------------
//
// In the names of these functions, "Bubble" is the knob, and "Handle" the stem.

void Bubble::InitDefaultBubble() {
    defaultKnob_ = std::make_unique<ShapeElement>();
    defaultKnob_->SetShape(ShapeElement::OVAL);
    defaultKnob_->SetColor(Colors::RgbPalette::White());
}

void Bubble::InitKnobLayer() {
    knobLayer_ = new UIElementLayer;
    knobLayer_->AdjustToContainer(true);
    AddLayer(*knobLayer_);
    ResetBubbleElement();
}

void Bubble::InitStemLayer() {
    stemElement_ = std::make_unique<ShapeElement>();
    stemElement_->SetColor(Colors::RgbColor::FromArgbInt(BUBBLE_COLOR));
    stemLayer_ = new UIElementLayer;
    stemLayer_->SetElement(stemElement_.get(), GetComponentState(), GetLayoutDirection());
    AddLayer(*stemLayer_);
}

void Bubble::InitBubbleSize() {
    const int stroke = ConvertVp2Px(STROKE_VP);
    const int radius = ConvertVp2Px(RADIUS_VP);
    defaultKnob_->SetStroke(stroke, Colors::RgbColor::FromArgbInt(BUBBLE_COLOR));
    defaultKnob_->SetCornerRadius(static_cast<float>(radius));
    knobSize_ = 2 * (stroke + radius);
    minFrameSize_ = ConvertVp2Px(MIN_FRAME_VP);
    stemOverhang_ = ConvertVp2Px(STEM_OVERHANG_VP);
    stemWidth_ = ConvertVp2Px(STEM_WIDTH_VP);
    stemLayer_->SetWidth(stemWidth_);
}

Element* Bubble::GetDefaultBubble() const {
    return defaultKnob_.get();
}

Element* Bubble::GetBubble() const {
    return knobLayer_->GetElement();
}

void Bubble::ArrangeBubbleElement(Element& element) {
    if (Element* old = GetBubble()) {
        old->GetDestroyNotificator().RemoveDestroyListener(this);
    }
    if (&element != GetDefaultBubble()) {
        element.GetDestroyNotificator().AddDestroyListener(this);
    }
    knobLayer_->SetElement(&element, GetComponentState(), GetLayoutDirection());
    Invalidate();
}

void Bubble::SetBubbleWidth(int width) {
    knobLayer_->SetWidth(width);
    SetWidth(std::max(minFrameSize_, width));
}

void Bubble::SetBubbleHeight(int height) {
    knobLayer_->SetHeight(height);
    SetHeightByBubbleHeight(height);
}

void Bubble::SetHeightByBubbleHeight(int height) {
    SetHeight(SaturatingAdd(std::max(minFrameSize_, height), stemHeight_));
}

void Bubble::SetHandleVisibility(bool visible) {
    stemLayer_->SetAlpha(visible ? 1 : 0);
    Invalidate();
}

// Visibility. ------------------------------------------------------------------------------------

void Bubble::SetWanted(bool wanted) {
    wanted_ = wanted;
    covered_ = wanted && Controller().IsCovered(*this);
    SetVisibility(wanted && !covered_ ? VISIBLE : INVISIBLE);
}

void Bubble::AfterUpdate() {
    UIComponent::AfterUpdate();
    // Another component may have moved over the letter that the bubble points at, or away from it.
    if (wanted_ && Controller().IsCovered(*this) != covered_) {
        SetWanted(true);  // updates `covered_` and the visibility
    }
}

// Position. --------------------------------------------------------------------------------------

void Bubble::SetBubblePosition(Vector2<int> point, int lineHeight) {
    const int knobHeight = knobLayer_->GetHeight();
    const int stemX = (GetWidth() - stemWidth_) / 2;
    stemHeight_ = SaturatingAdd(lineHeight, stemOverhang_);

    const int margin = std::max(minFrameSize_ / 2 - knobHeight, stemOverhang_);
    int lineY = margin;
    int stemY = margin - stemOverhang_;
    int knobY = margin;
    if (type_ == LEFT) {  // the knob is above the line of text
        lineY = stemY = SaturatingAdd(knobHeight, margin);
    } else {
        knobY = SaturatingAdd(stemY, stemHeight_);
    }
    stemLayer_->SetRect({stemX, stemY, stemWidth_, stemHeight_});
    knobLayer_->SetPosition((GetWidth() - knobLayer_->GetWidth()) / 2, knobY);
    SetHeightByBubbleHeight(knobHeight);
    SetPosition({SaturatingSubtract(point.x, stemX), SaturatingSubtract(point.y, lineY)});
}

void Bubble::SetBubblePosition(Vector2<int> point, int lineHeight, int shift) {
    cursorShift_ = shift;
    SetBubblePosition(point, lineHeight);
}

void Bubble::SetExcactPosition(Vector2<int> corner, int lineHeight) {
    if (const int extraHeight = lineHeight + stemOverhang_ - stemHeight_; extraHeight != 0) {
        if (type_ != LEFT) {  // the knob is below the line
            knobLayer_->SetPosition(knobLayer_->GetPosition() + Vector2(0, extraHeight));
        }
        stemHeight_ += extraHeight;
        stemLayer_->SetHeight(stemHeight_);
        SetHeightByBubbleHeight(knobLayer_->GetHeight());
    }
    SetPosition(corner);
}

// Gestures. --------------------------------------------------------------------------------------

bool Bubble::IsHotZoneHit(const QorVec2& point) const {
    // The stem lies on the line of text. Touches there are for the text.
    const auto stemTop = static_cast<float>(stemLayer_->GetAbsY());
    const bool isOnKnobSide =
        type_ == LEFT ? point.y < stemTop : point.y >= stemTop + static_cast<float>(stemHeight_);
    const int reach = ConvertVp2Px(REACH_VP);
    const RectT<int> knob = knobLayer_->GetRect();
    const Vector2<int> corner = knobLayer_->GetAbsPosition() - Vector2(reach, reach);
    const RectT<int> zone(corner.x, corner.y, SaturatingAdd(knob.width, 2 * reach),
                          SaturatingAdd(knob.height, 2 * reach));
    return isOnKnobSide && zone.Contains({TruncToInt(point.x), TruncToInt(point.y), 0, 0}) &&
           UIComponent::IsHotZoneHit(point);
}

void Bubble::SetMoveRecognizer(const std::shared_ptr<OnDragListener>& listener) {
    if (listener == nullptr) {
        LogError("%s listener is null.", __func__);
        return;
    }
    if (moveRecognizer_ != nullptr) {
        GetGestureDetector()->RemoveGestureRecognizer(moveRecognizer_);
    }
    moveRecognizer_ = std::make_shared<BubbleDragRecognizer>(GetGestureOwner(), listener);
    GetGestureDetector()->AddGestureRecognizer(moveRecognizer_);
}

void Bubble::StoreDragData(Vector2<int> textScroll) {
    dragStart_ = {GetContentPosition(), textScroll, cursorOffset_};
}

void Bubble::HandleTapUp(const TapUpDownInfo& info) {
    Controller().NotifyBubbleTapUp(info);
}

void Bubble::HandleShadowComponentDrop(const LongPressInfo& info) {
    Controller().NotifyShadowComponentDrop(info);
}

void Bubble::HandleLongPressStart(const LongPressInfo& info) {
    Controller().NotifyBubbleLongPressStart(info, type_);
}

void Bubble::HandleLongPressMotion(const LongPressInfo& info) {
    Controller().NotifyBubbleLongPressMotion(info);
}

void Bubble::HandleLongPressEnd(const LongPressInfo& info) {
    Controller().NotifyBubbleLongPressEnd(info, type_);
}

}  // namespace KIVO::QOR
