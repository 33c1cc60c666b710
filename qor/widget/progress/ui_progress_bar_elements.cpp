// The parts of a progress bar: its elements, divider lines and hint, and the indeterminate layer.

#include <algorithm>
#include <numbers>
#include <utility>

#include "base/logger.h"
#include "qor/component/part_limit.h"
#include "qor/widget/progress/ui_progress_bar.h"
#include "qorcoreui/timer/app_config.h"

namespace KIVO::QOR {

namespace {

/// Despite its name, the default colour of the whole track, behind both progresses, and of the
/// divider lines.
const Colors::RgbColor RIGHT_BAR_CLR(216, 216, 216, 125);
const Colors::RgbColor SECOND_PROGRESS_CLR(107, 227, 255);  // of the secondary progress
const Colors::RgbColor DEFAULT_STROKE_COLOR = Colors::RgbPalette::Cyan();  // of the progress
constexpr float DEFAULT_CORNER_RADIUS = 5;
constexpr uint32_t DEFAULT_HINT_SIZE = 60;
constexpr int INDETERMINATE_LAYER_SIZE = 100;

std::unique_ptr<ShapeElement> MakeRoundedBar(const Colors::RgbColor& color) {
    auto shape = std::make_unique<ShapeElement>();
    shape->SetColor(color);
    shape->SetCornerRadius(DEFAULT_CORNER_RADIUS);
    return shape;
}

std::unique_ptr<ShapeElement> MakeLine(int thickness) {
    auto shape = std::make_unique<ShapeElement>();
    shape->SetShape(ShapeElement::PATH);
    shape->SetStroke(thickness, DEFAULT_STROKE_COLOR);
    shape->SetAlpha(Element::MAX_ALPHA);
    shape->SetPath(std::unique_ptr<QORPath>(QORPath::CreateQORPath()));
    shape->SetPathPaintStyle(SkPaint::kStrokeAndFill_Style);
    return shape;
}

/// Returns whether this kind of shape shows a progress by its stroke.
bool IsStroked(const ShapeElement& shape) {
    return shape.GetShape() == ShapeElement::PATH || shape.GetShape() == ShapeElement::OVAL ||
           shape.GetShape() == ShapeElement::ARC;
}

}  // namespace

UIProgressBar::UIProgressBar() : hintLayer_(DEFAULT_HINT_SIZE), dividerLineColor_(RIGHT_BAR_CLR) {
    SetClassName("UIProgressBar");
    hintLayer_.SetTextColor(Colors::RgbPalette::White());
    indeterminateSlot_.layer = std::make_unique<IndeterminateProgressBarLayer>(*this);
    AddLayer(*backgroundSlot_.layer);
    AddLayer(*secondarySlot_.layer);
    AddLayer(*progressSlot_.layer);
    AddLayer(hintLayer_);
    AddLayer(*indeterminateSlot_.layer);
    backgroundSlot_.ShowDefault(MakeRoundedBar(RIGHT_BAR_CLR), *this);
    secondarySlot_.ShowDefault(MakeRoundedBar(SECOND_PROGRESS_CLR), *this);
    progressSlot_.ShowDefault(MakeLine(DEFAULT_THICKNESS), *this);
}

UIProgressBar::~UIProgressBar() = default;

void UIProgressBar::Show(ElementSlot& slot, Element* element) {
    if (slot.Show(element, *this)) {
        RequestResize();
    }
}

// Width and colour. -------------------------------------------------------------------------------

void UIProgressBar::SetProgressWidth(int width) {
    if (std::exchange(progressWidth_, width) == width) {
        return;
    }
    if (indeterminate_) {
        SetThickness(indeterminateSlot_, width);
    } else {
        for (ElementSlot* slot : {&secondarySlot_, &progressSlot_, &backgroundSlot_}) {
            SetThickness(*slot, width);
        }
    }
    RequestResize();
}

void UIProgressBar::SetThickness(ElementSlot& slot, int thickness) {
    ShapeElement* shape = AsShape(slot.GetElement());
    if (shape == nullptr) {
        return;
    }
    const int half = thickness / 2;
    const RectT<int> bounds = Oriented(slot.GetApplicationBounds());
    const bool showsDefaultProgress = progressSlot_.GetDefault() != nullptr;
    if (IsStroked(*shape)) {
        shape->SetStroke(thickness, shape->GetStrokeColors());
    } else if (shape->GetShape() == ShapeElement::RECTANGLE && showsDefaultProgress) {
        // The default progress is a line with round ends. Make the other bars as round.
        shape->SetCornerRadius(static_cast<float>(half));
    }
    // This also moves the element along the bar: callers may rely on that. PlaceFill moves both
    // progresses back with the next frame.
    slot.WriteBounds(Oriented({SaturatingAdd(bounds.x, half), bounds.y, bounds.width, thickness}));
    slot.thickness = thickness;
}

ShapeElement* UIProgressBar::GetStrokedShape() const {
    const ElementSlot& slot = indeterminate_ ? indeterminateSlot_ : progressSlot_;
    ShapeElement* shape = AsShape(slot.GetElement());
    // The default element counts as stroked, whatever shape the application has made it.
    return shape != nullptr && (shape == slot.GetDefault() || IsStroked(*shape)) ? shape : nullptr;
}

void UIProgressBar::SetProgressColor(const Colors::RgbColor& color) {
    progressColor_ = color;
    if (ShapeElement* shape = GetStrokedShape()) {
        shape->SetStroke(progressWidth_, color);
    }
    RequestInvalidate();
}

Colors::RgbColor UIProgressBar::GetProgressColor() const {
    const ShapeElement* shape = GetStrokedShape();
    if (shape == nullptr) {
        LogError("%s Invalid Element", "operator()");  // the name that stored logs have here
        return progressColor_;
    }
    return shape->GetStrokeColor().GetAlpha() != 0 ? shape->GetStrokeColor() : progressColor_;
}

// Divider lines. ----------------------------------------------------------------------------------

void UIProgressBar::EnableDividerLines(bool enabled) {
    if (enabled == dividerLinesEnabled_) {
        return;
    }
    dividerLinesEnabled_ = enabled;
    RebuildDividerLines();
}

void UIProgressBar::SetDividerLinesNumber(unsigned wanted) {
    // Hosts and styles pass an int, so a negative number arrives as a very large one.
    const bool isNegative = static_cast<int>(wanted) < 0;
    const unsigned number = std::min<unsigned>(wanted, PART_LIMIT);
    if (isNegative || number == dividerLinesNumber_) {
        return;
    }
    dividerLinesNumber_ = number;
    RebuildDividerLines();
}

void UIProgressBar::SetDividerLineThickness(int thickness) {
    if (thickness == dividerLineThickness_) {
        return;
    }
    dividerLineThickness_ = thickness;
    RequestInvalidate();
}

void UIProgressBar::SetDividerLineColor(Colors::RgbColor color) {
    dividerLineColor_ = color;
    for (const auto& line : dividerLines_) {
        line->shape.SetColor(color);
    }
}

void UIProgressBar::RebuildDividerLines() {
    for (const auto& line : dividerLines_) {
        RemoveLayer(line->layer);
    }
    dividerLines_.clear();
    GetContentLayerGroup().Invalidate();
    RequestInvalidate();
    if (!dividerLinesEnabled_ || !HasDividerLayers()) {
        return;
    }
    // Insert the lines above the progress and below the hint.
    int index = GetContentLayerGroup().GetChildIndex(*progressSlot_.layer);
    while (dividerLines_.size() < dividerLinesNumber_) {
        DividerLine& line = *dividerLines_.emplace_back(std::make_unique<DividerLine>());
        line.shape.SetColor(dividerLineColor_);
        ShowElement(line.layer, &line.shape);
        InsertLayer(line.layer, ++index);
    }
}

// The hint. ---------------------------------------------------------------------------------------

void UIProgressBar::SetHintText(const std::u16string& text) {
    hintLayer_.SetText(text);
    RequestResize();
}

void UIProgressBar::SetHintTextSize(int pixels) {
    hintLayer_.SetTextSize(static_cast<uint32_t>(pixels));
    RequestResize();
}

void UIProgressBar::SetHintTextColor(const Colors::RgbColor& color) {
    hintLayer_.SetTextColor(color);
    RequestInvalidate();
}

void UIProgressBar::SetHintTextAlignment(int alignment) {
    hintLayer_.SetTextAlignment(static_cast<uint32_t>(alignment));
    RequestResize();
}

void UIProgressBar::UpdateHintTextAttribute() {
    hintLayer_.LayOut({0, 0, GetContentWidth(), GetContentHeight()}, IsLayoutRtl());
}

int UIProgressBar::GetHintTextOffset() {
    const uint32_t alignment = hintLayer_.GetTextAlignment();
    if (IsVertical() || (alignment & CaptionLayer::VERTICAL_CENTER) != 0) {
        return 0;
    }
    // The height is negative for a hint below the bar.
    const int height = hintLayer_.MeasureText(IsLayoutRtl()).height;
    return (alignment & CaptionLayer::BOTTOM) != 0 ? -height : height;
}

// The indeterminate layer. ------------------------------------------------------------------------

UIProgressBar::IndeterminateProgressBarLayer::IndeterminateProgressBarLayer(
    const UIProgressBar& bar) {
    SetRect({0, 0, INDETERMINATE_LAYER_SIZE, INDETERMINATE_LAYER_SIZE});
    UIElementLayer::SetRenderFlag(false);
    timer_.SetCallback([this] { Step(); });
    // Ask the bar and not the layer, because the layer leaves the bar in each sweep.
    timer_.RunOnlyWhile([&bar] { return bar.CanBeSeen(); });
}

void UIProgressBar::IndeterminateProgressBarLayer::Start() {
    if (!timer_.IsActive()) {
        timer_.Start();
        Step();
    }
}

void UIProgressBar::IndeterminateProgressBarLayer::Step() {
    const uint64_t perSecond = AppConfig::framePerSecond_;
    const float fraction = static_cast<float>(frame_) / static_cast<float>(perSecond);
    frame_ = static_cast<uint32_t>((frame_ + 1) % perSecond);
    Animate(fraction);
}

void UIProgressBar::IndeterminateProgressBarLayer::SetRenderFlag(bool enabled) {
    UIElementLayer::SetRenderFlag(enabled);
    if (enabled && !IsRemoved()) {
        Start();
    } else {
        timer_.Stop();
    }
}

void UIProgressBar::IndeterminateProgressBarLayer::RemoveFromSceneGraph() {
    UIElementLayer::RemoveFromSceneGraph();
    timer_.Stop();
}

void UIProgressBar::IndeterminateProgressBarLayer::AfterAddToScene() {
    if (GetRenderFlag()) {
        Start();
    }
}

void UIProgressBar::IndeterminateProgressBarLayer::Animate(float fraction) {
    constexpr float PI = std::numbers::pi_v<float>;
    const auto width = static_cast<float>(GetWidth());
    // The sweep begins just left of the bar. It covers almost 20 times the width of the layer
    // (2 * PI * PI), whatever the length of the bar. Callers may rely on these positions.
    const float radians = fraction * 2 * PI;
    SetPosition(TruncToInt(width * radians * PI - width), GetY());
    Invalidate();
}

}  // namespace KIVO::QOR
