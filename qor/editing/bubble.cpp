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

constexpr uint32_t HANDLE_COLOR = 0xFF0A59F7;
constexpr int STROKE_VP = 2;
constexpr int RADIUS_VP = 6;
constexpr int MIN_FRAME_VP = 40;
constexpr int STEM_WIDTH_VP = 2;
constexpr int STEM_GAP_VP = 1;
/// By how much a finger may miss the knob.
constexpr int REACH_VP = 8;
/// Above that of the text below.
constexpr int GESTURE_PRIORITY = 1;

UITextBubbleController& Controller() {
    return *UITextBubbleController::GetInstance();
}

}  // namespace

Bubble::Bubble(BubbleType type) : type_(type) {
    SetClassName("Bubble");
    const UIFloatingLayoutConfig floating(0, 0);
    SetLayoutConfig(&floating);
    GetLayerGroup().zOrder = INT_MAX;  // touched before children of the root that are raised
    SetDropTarget(false);              // or its frame would keep a drop from what lies below
    SetVisibility(HIDDEN);
    InitDefaultBubble();
    InitBubbleLayer();
    InitCursorLayer();
    InitBubbleSize();
    ResetWidth();
    ResetHeight();
    SetType(type);

    SetFocusable(0);  // or a key could move the focus here, and so take the handles away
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

void Bubble::InitDefaultBubble() {
    defaultBubble_ = std::make_unique<ShapeElement>();
    defaultBubble_->SetShape(ShapeElement::OVAL);
    defaultBubble_->SetColor(Colors::RgbPalette::White());
}

void Bubble::InitBubbleLayer() {
    bubbleLayer_ = new UIElementLayer;
    bubbleLayer_->AdjustToContainer(true);
    AddLayer(*bubbleLayer_);
    ResetBubbleElement();
}

void Bubble::InitCursorLayer() {
    handleElement_ = std::make_unique<ShapeElement>();
    handleElement_->SetColor(Colors::RgbColor::FromArgbInt(HANDLE_COLOR));
    handleLayer_ = new UIElementLayer;
    handleLayer_->SetHeight(ConvertVp2Px(STEM_WIDTH_VP));
    handleLayer_->SetElement(handleElement_.get(), GetComponentState(), GetLayoutDirection());
    AddLayer(*handleLayer_);
}

void Bubble::InitBubbleSize() {
    const int stroke = ConvertVp2Px(STROKE_VP);
    const int radius = ConvertVp2Px(RADIUS_VP);
    defaultBubble_->SetStroke(stroke, Colors::RgbColor::FromArgbInt(HANDLE_COLOR));
    defaultBubble_->SetCornerRadius(static_cast<float>(radius));
    bubbleSize_ = 2 * (stroke + radius);
    minFrameSize_ = ConvertVp2Px(MIN_FRAME_VP);
    handleGap_ = ConvertVp2Px(STEM_GAP_VP);
    handleWidth_ = ConvertVp2Px(STEM_WIDTH_VP);
    handleLayer_->SetWidth(handleWidth_);
}

Element* Bubble::GetDefaultBubble() const {
    return defaultBubble_.get();
}

Element* Bubble::GetBubble() const {
    return bubbleLayer_->GetElement();
}

void Bubble::ArrangeBubbleElement(Element& element) {
    if (Element* old = GetBubble()) {
        old->GetDestroyNotificator().RemoveDestroyListener(this);
    }
    if (&element != GetDefaultBubble()) {
        element.GetDestroyNotificator().AddDestroyListener(this);
    }
    bubbleLayer_->SetElement(&element, GetComponentState(), GetLayoutDirection());
    Invalidate();
}

void Bubble::SetBubbleWidth(int width) {
    bubbleLayer_->SetWidth(width);
    SetWidth(std::max(minFrameSize_, width));
}

void Bubble::SetBubbleHeight(int height) {
    bubbleLayer_->SetHeight(height);
    SetHeightByBubbleHeight(height);
}

void Bubble::SetHeightByBubbleHeight(int height) {
    SetHeight(SumOf(std::max(minFrameSize_, height), handleHeight_));
}

void Bubble::SetHandleVisibility(bool visible) {
    handleLayer_->SetAlpha(visible ? 1 : 0);
    Invalidate();
}

// Whether it shows. -------------------------------------------------------------------------------

void Bubble::SetWanted(bool wanted) {
    wanted_ = wanted;
    covered_ = wanted && Controller().IsCovered(*this);
    SetVisibility(wanted && !covered_ ? VISIBLE : INVISIBLE);
}

void Bubble::AfterUpdate() {
    UIComponent::AfterUpdate();
    if (wanted_ && Controller().IsCovered(*this) != covered_) {
        SetWanted(true);
    }
}

// Its place. -------------------------------------------------------------------------------------

void Bubble::SetBubblePosition(Vector2<int> point, int lineHeight) {
    const int knobHeight = bubbleLayer_->GetHeight();
    const int stemX = (GetWidth() - handleWidth_) / 2;
    const int gap = std::max(minFrameSize_ / 2 - knobHeight, handleGap_);
    handleHeight_ = lineHeight + handleGap_;

    // The left knob stands above the line, the others hang below it.
    const bool above = type_ == LEFT;
    const int lineY = above ? SumOf(knobHeight, gap) : gap;
    const int stemY = above ? lineY : lineY - handleGap_;
    handleLayer_->SetRect({stemX, stemY, handleWidth_, handleHeight_});
    bubbleLayer_->SetPosition((GetWidth() - bubbleLayer_->GetWidth()) / 2,
                              above ? gap : stemY + handleHeight_);
    SetHeightByBubbleHeight(knobHeight);
    SetPosition({RestOf(point.x, stemX), RestOf(point.y, lineY)});
}

void Bubble::SetBubblePosition(Vector2<int> point, int lineHeight, int fixWidth) {
    fixWidth_ = fixWidth;
    SetBubblePosition(point, lineHeight);
}

void Bubble::SetExcactPosition(Vector2<int> corner, int lineHeight) {
    if (const int growth = lineHeight + handleGap_ - handleHeight_; growth != 0) {
        if (type_ != LEFT) {
            bubbleLayer_->SetPosition(bubbleLayer_->GetPosition() + Vector2(0, growth));
        }
        handleHeight_ += growth;
        handleLayer_->SetHeight(handleHeight_);
        SetHeightByBubbleHeight(bubbleLayer_->GetHeight());
    }
    SetPosition(corner);
}

// Gestures. --------------------------------------------------------------------------------------

bool Bubble::IsHotZoneHit(const QorVec2& point) const {
    const auto stemTop = static_cast<float>(handleLayer_->GetAbsY());
    const bool besideLine =
        type_ == LEFT ? point.y < stemTop : point.y >= stemTop + static_cast<float>(handleHeight_);
    const int reach = ConvertVp2Px(REACH_VP);
    const RectT<int> knob = bubbleLayer_->GetRect();
    const Vector2<int> corner = bubbleLayer_->GetAbsPosition() - Vector2(reach, reach);
    const RectT<int> zone(corner.x, corner.y, SumOf(knob.width, 2 * reach),
                          SumOf(knob.height, 2 * reach));
    return besideLine && zone.Contains({TruncToInt(point.x), TruncToInt(point.y), 0, 0}) &&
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
