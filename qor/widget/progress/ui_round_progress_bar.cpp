#include "qor/widget/progress/ui_round_progress_bar.h"

#include <numbers>

#include "base/logger.h"

namespace KIVO::QOR {

namespace {

using Colors::RgbPalette;

/// The colours of the default arcs.
namespace RoundProgressBarDefaultValues {
const Colors::RgbColor STROKE_PROGRESS_CLR = RgbPalette::Cyan();
const Colors::RgbColor STROKE_BACK_CLR = RgbPalette::LightGray();
const Colors::RgbColor STROKE_SECOND_PROGRESS_CLR = RgbPalette::Blue();
const Colors::RgbColor INDETERMINATE_CLR = RgbPalette::Blue();
}  // namespace RoundProgressBarDefaultValues

constexpr unsigned DEFAULT_DASHES = 100;
constexpr int DEFAULT_STROKE_WIDTH = 20;
constexpr float DEFAULT_SWEEP = 30;
/// The dash and the gap, as parts of the distance from one dash to the next.
constexpr float DASH_SHARE = 0.2f;
constexpr float GAP_SHARE = 0.8f;
/// An oval has no start angle. Its layer is rotated instead, by `startAngle_` plus this angle. With
/// the start at the top, at -90, that is half a turn: callers may rely on that.
constexpr float OVAL_TURN = 270;

/// Returns the part of the ring that the turning arc covers. `t` is the time of a turn, from 0 to
/// 1. The result follows a cubic Bézier curve.
float GetSpinningSweep(float t) {
    const float s = 1 - t;
    return 0.19f * s * s * s + 3 * 0.8f * s * s * t + 3 * 0.75f * s * t * t + 0.29f * t * t * t;
}

void SetAngles(ShapeElement& shape, float start, float sweep) {
    QORArc arc = shape.GetArcData();
    arc.startAngle = start;
    arc.sweepAngle = sweep;
    shape.SetArcData(arc);
}

}  // namespace

void UIRoundProgressBar::IndeterminateRoundProgressBarLayer::Animate(float fraction) {
    if (ShapeElement* shape = AsShape(GetElement())) {
        SetAngles(*shape, FULL_TURN * fraction, FULL_TURN * GetSpinningSweep(fraction));
    }
}

UIRoundProgressBar::UIRoundProgressBar() {
    using namespace RoundProgressBarDefaultValues;
    SetClassName("UIRoundProgressBar");
    indeterminateSlot_.layer = std::make_unique<IndeterminateRoundProgressBarLayer>(*this);
    AddLayer(*indeterminateSlot_.layer);
    backgroundSlot_.ShowDefault(MakeArc(STROKE_BACK_CLR, /*capped=*/false), *this);
    progressSlot_.ShowDefault(MakeArc(STROKE_PROGRESS_CLR, /*capped=*/true), *this);
    secondarySlot_.ShowDefault(MakeArc(STROKE_SECOND_PROGRESS_CLR, /*capped=*/true), *this);
    indeterminateSlot_.ShowDefault(MakeArc(INDETERMINATE_CLR, /*capped=*/false), *this);
    SetDividerLinesNumber(DEFAULT_DASHES);
}

std::unique_ptr<ShapeElement> UIRoundProgressBar::MakeArc(const Colors::RgbColor& color,
                                                          bool capped) {
    auto shape = std::make_unique<ShapeElement>();
    shape->SetShape(ShapeElement::ARC);
    shape->SetShaderType(ShapeElement::RADIAL_GRADIENT);  // if the application sets several colours
    shape->SetColor(RgbPalette::Transparent());
    shape->SetStroke(DEFAULT_STROKE_WIDTH, color);
    shape->SetStrokeCapEnabled(capped);
    shape->SetPathPaintStyle(SkPaint::kStroke_Style);
    SetAngles(*shape, TOP_ANGLE, DEFAULT_SWEEP);
    return shape;
}

void UIRoundProgressBar::SetStartAngle(float degrees) {
    if (!GetIsIndeterminate()) {
        startAngle_ = degrees + TOP_ANGLE;
        RequestInvalidate();
    }
}

void UIRoundProgressBar::SetMaxAngle(float degrees) {
    if (!GetIsIndeterminate()) {
        maxAngle_ = degrees;
        RequestInvalidate();
    }
}

Colors::RgbColor UIRoundProgressBar::GetDividerLineColor() const {
    return RgbPalette::Transparent();  // the gaps between the dashes
}

void UIRoundProgressBar::SetDrawTaskOverIndeterminateLayer(const DrawTask& task,
                                                           CanvasHolder* holder) {
    if (drawTaskLayer_ == nullptr) {
        drawTaskLayer_ = std::make_unique<UIDrawCmdListLayer>();
        AddLayer(*drawTaskLayer_);
    }
    drawTaskLayer_->SetDrawEnable(task != nullptr);
    drawTaskLayer_->SetDrawTask(task);
    drawTaskLayer_->SetCanvasHolder(holder);
    RequestInvalidate();
}

void UIRoundProgressBar::UpdateLayerAttribute() {
    const int64_t min = GetMin();
    SetArcValue(backgroundSlot_, GetRange());
    SetArcValue(secondarySlot_, secondaryProgress_ - min);
    SetArcValue(progressSlot_, progress_ - min);
    // Animate sets the angles of the indeterminate arc.
    for (ElementSlot* slot :
         {&backgroundSlot_, &secondarySlot_, &progressSlot_, &indeterminateSlot_}) {
        HandleArcProgressLayer(*slot->layer);
    }
    RunDrawTask();

    const ShapeElement* background = AsShape(GetBackElement());
    const bool isOval = background != nullptr && background->GetShape() == ShapeElement::OVAL;
    // Subtracting the minimum has no use, but the look of existing rings may depend on it.
    backgroundSlot_.layer->SetRotation(
        isOval ? startAngle_ + OVAL_TURN - static_cast<float>(GetMin()) : 0);

    ShowLayersOfMode();
    hintLayer_.SetRenderFlag(!GetIsIndeterminate());
    UpdateHintTextAttribute();
}

void UIRoundProgressBar::FillContentWith(UILayer& layer) const {
    const Vector2<int> center(contentRect_.width / 2, contentRect_.height / 2);
    layer.SetRect({0, 0, contentRect_.width, contentRect_.height});
    layer.SetPivotX(static_cast<float>(center.x));
    layer.SetPivotY(static_cast<float>(center.y));
}

void UIRoundProgressBar::SetArcValue(const ElementSlot& slot, int64_t value) {
    if (ShapeElement* shape = AsShape(slot.GetElement())) {
        const auto range = static_cast<float>(GetRange());
        SetAngles(*shape, startAngle_,
                  range == 0 ? 0 : static_cast<float>(value) / range * maxAngle_);
    }
}

void UIRoundProgressBar::HandleArcProgressLayer(UIElementLayer& layer) {
    FillContentWith(layer);
    layer.AdjustToContainer(true);
    if (ShapeElement* shape = AsShape(layer.GetElement())) {
        HandleArcProgressShapeElement(*shape);
    } else {
        LogError("%s Invalid element type", __func__);
    }
}

void UIRoundProgressBar::HandleArcProgressShapeElement(ShapeElement& shape) {
    float period = 0;
    if (IsDividerLinesEnabled() && GetDividerLinesNumber() != 0) {
        const auto diameter = static_cast<float>(int64_t{contentRect_.height} - GetProgressWidth());
        period = diameter * std::numbers::pi_v<float> / static_cast<float>(GetDividerLinesNumber());
    }
    shape.SetDashPath({shape.GetDashPath().phase, {DASH_SHARE * period, GAP_SHARE * period}});

    const bool capped =
        !GetIsIndeterminate() && !IsDividerLinesEnabled() && shape.GetShape() == ShapeElement::ARC;
    shape.SetStrokeCapEnabled(capped);
    if (capped) {
        shape.SetStrokeCap(SkPaint::kRound_Cap);
    }
}

void UIRoundProgressBar::RunDrawTask() {
    UIDrawCmdListLayer* layer = drawTaskLayer_.get();
    if (layer == nullptr) {
        return;
    }
    FillContentWith(*layer);
    if (layer->HasDrawTask()) {
        layer->RefreshDrawCmdList(this);
        layer->Invalidate();
    }
}

}  // namespace KIVO::QOR
