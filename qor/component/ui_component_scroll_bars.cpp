// The scroll bars of a component: their settings and their layout. A component has a straight bar
// for each axis on which bars are enabled, or one rounded bar.

#include <algorithm>
#include <utility>

#include "qor/component/input_state.h"
#include "qor/scroll/rounded_scroll_bar.h"

namespace KIVO::QOR {
namespace {

UIScrollBar* MakeRoundedScrollBar(LayoutAxis axis, const InputState::ScrollBars& settings,
                                  int thickness) {
    RoundedScrollBar* bar;
    if (axis == X_AXIS) {
        bar = new HorizontalRoundedScrollBar();
    } else {
        bar = new VerticalRoundedScrollBar();
    }
    bar->SetScrollBarStrokeWidth(thickness);
    // An angle that was not set leaves the new bar at its own default.
    if (settings.startAngle) {
        bar->SetStartAngle(*settings.startAngle);
    }
    if (settings.sweepAngle) {
        bar->SetSweepAngle(*settings.sweepAngle);
    }
    return bar;
}

// Roundness and radius come from the stored settings, because their setters reach only the bars
// that exist at the time of the call.
UIScrollBar* MakeStraightScrollBar(LayoutAxis axis, const InputState::ScrollBars& settings) {
    UIScrollBar* bar;
    if (axis == X_AXIS) {
        bar = new HorizontalScrollBar();
    } else {
        bar = new VerticalScrollBar();
    }
    bar->SetScrollRoundRect(settings.roundRect);
    bar->SetScrollRadius(settings.radius);
    return bar;
}

}  // namespace

// Returns null if the slot of this axis is empty, as it is for a disabled axis, or for one whose
// rounded bar gave way to that of the other axis.
UIScrollBar* UIComponent::GetScrollBar(LayoutAxis axis) const {
    return GetSlotLayer<UIScrollBar>(GetScrollBarSlot(axis));
}

// Visits the vertical bar first and skips empty slots. It does not replace outdated bars, so a
// setter that uses it has to store its value in the settings too, where InsertScrollBar finds it.
template <typename Visitor>
void UIComponent::ForEachScrollBar(const Visitor& visit) const {
    for (const LayoutAxis axis : {Y_AXIS, X_AXIS}) {
        if (UIScrollBar* bar = GetScrollBar(axis)) {
            visit(*bar);
        }
    }
}

// Returns null if the bars are straight or there is none. Outdated bars must be replaced first:
// only then does `areRounded` describe the bars in the slots, which is what makes the cast below
// valid.
RoundedScrollBar* UIComponent::GetRoundedScrollBar() {
    ReplaceOutdatedScrollBars();
    if (!GetInputState().bars.areRounded) {
        return nullptr;
    }
    UIScrollBar* bar = GetVerticalScrollBar();
    return static_cast<RoundedScrollBar*>(bar != nullptr ? bar : GetHorizontalScrollBar());
}

// Creating and removing. --------------------------------------------------------------------------

void UIComponent::SetScrollBarEnabled(LayoutAxis axis, bool enabled) {
    // The bar has to exist before the padding and the layout are updated, because UpdateScrollBar
    // skips an empty slot.
    if (enabled) {
        EnsureScrollBar(axis);
    }
    // `Of` returns its first argument for the X axis, and its second for the Y axis.
    bool& flag = *axis.Of(&horizontalScrollBarEnabled_, &verticalScrollBarEnabled_);
    // `std::exchange` returns the old flag, so this is true only if the flag flips. Enabling an
    // enabled bar leaves the padding alone.
    const bool changed = std::exchange(flag, enabled) != enabled;
    const bool layoutWillUpdateBars = changed && InternalSetPadding();
    // A fading bar needs no update here, since the next ScrollTo shows it and lays it out.
    if (changed && !layoutWillUpdateBars && !scrollbarFadingEnabled_) {
        UpdateLayerAttributes();
    }
    if (!enabled) {
        RemoveScrollBar(axis);
    }
    scrollBarConfigChanged_ = true;
}

// Outdated bars go first. Otherwise a bar of the old kind would count as present, or would stay in
// the other slot while InsertScrollBar records the new kind.
void UIComponent::EnsureScrollBar(LayoutAxis axis) {
    ReplaceOutdatedScrollBars();
    if (GetScrollBar(axis) == nullptr) {
        InsertScrollBar(axis);
    }
    // Enabling a bar resets the offset of the other axis. Callers rely on that.
    *axis.Of(&scrollY_, &scrollX_) = 0;
}

// Builds a bar from the stored settings and puts it into the slot of its axis, without laying it
// out. The caller makes sure that the slot is empty.
void UIComponent::InsertScrollBar(LayoutAxis axis) {
    InputState::ScrollBars& settings = EditInputState().bars;
    // This records the kind of the bars that are made. ReplaceOutdatedScrollBars compares it with
    // the wanted kind, and GetRoundedScrollBar relies on it for its cast.
    settings.areRounded = HasRoundedScrollBars();
    if (settings.areRounded) {
        RemoveScrollBars();  // there is at most one rounded bar
    }
    UIScrollBar* bar = settings.areRounded
                           ? MakeRoundedScrollBar(axis, settings, scrollbarThickness_)
                           : MakeStraightScrollBar(axis, settings);
    InsertToLayerGroup(GetScrollBarSlot(axis), bar);
    bar->SetColor(settings.color);
    bar->SetBackgroundColor(settings.backgroundColor);
    bar->ApplyAlpha(Element::MAX_ALPHA);  // paints white too, which the setters of a new bar ignore
    SetDirty();
}

void UIComponent::RemoveScrollBar(LayoutAxis axis) {
    if (GetScrollBar(axis) != nullptr) {
        RemoveFromLayerGroup(GetScrollBarSlot(axis));
        SetDirty();
    }
}

void UIComponent::RemoveScrollBars() {
    RemoveScrollBar(Y_AXIS);
    RemoveScrollBar(X_AXIS);
}

// The new mode is not taken from the parameter, as InsertScrollBar asks HasRoundedScrollBars.
// EnsureScrollBar also resets offsets here: the vertical bar sets scrollX_ to 0, and the
// horizontal one scrollY_. If both axes are enabled in rounded mode, the horizontal bar comes last
// and is the one that stays.
void UIComponent::OnScrollBarModeInternalChanged(ScrollBarMode /*mode*/) {
    RemoveScrollBars();
    if (verticalScrollBarEnabled_) {
        EnsureScrollBar(Y_AXIS);
    }
    if (horizontalScrollBarEnabled_) {
        EnsureScrollBar(X_AXIS);
    }
    if (!scrollbarFadingEnabled_) {
        UpdateLayerAttributes();
    }
}

// Runs before bars are laid out, or used as rounded ones. InsertScrollBar updates `areRounded`, so
// a second call returns at once.
void UIComponent::ReplaceOutdatedScrollBars() {
    // The component may inherit its mode. If that changes from straight to rounded bars or back,
    // its own bars are outdated.
    if ((GetVerticalScrollBar() == nullptr && GetHorizontalScrollBar() == nullptr) ||
        GetInputState().bars.areRounded == HasRoundedScrollBars()) {
        return;
    }
    // InsertScrollBar clears the slots only for a rounded bar. On a change to straight bars, the
    // old rounded one has to go here.
    RemoveScrollBars();
    // Unlike EnsureScrollBar, InsertScrollBar keeps the scroll offset.
    if (verticalScrollBarEnabled_) {
        InsertScrollBar(Y_AXIS);
    }
    if (horizontalScrollBarEnabled_) {
        InsertScrollBar(X_AXIS);
    }
}

// Layout. -----------------------------------------------------------------------------------------

void UIComponent::UpdateLayerAttributes() {
    // This may swap the bars, so it comes before UpdateScrollBar fetches them from their slots.
    ReplaceOutdatedScrollBars();
    UpdateScrollBar(Y_AXIS);
    UpdateScrollBar(X_AXIS);
}

// Passes the lengths and the offset along one axis to its bar, if there is one.
void UIComponent::UpdateScrollBar(LayoutAxis axis) {
    UIScrollBar* bar = GetScrollBar(axis);
    if (bar == nullptr) {
        return;
    }
    const bool horizontal = axis == X_AXIS;
    const int contentLength = horizontal ? GetScrollContentWidth() : GetScrollContentHeight();
    const int ownLength = horizontal ? GetWidth() : GetHeight();
    const int scroll = horizontal ? ComputeHorizontalScrollOffset() : ComputeVerticalScrollOffset();
    const int visibleLength =
        horizontal ? GetScrollContentShowWidth() : GetScrollContentShowHeight();
    // Without any content or size there is no ratio to show, so the bar collapses. For a rounded
    // bar, with 800 pixels of content in a component of 200, an offset of 900 becomes 600, and one
    // of -50 becomes 0.
    if (contentLength < 1 || ownLength < 1) {
        bar->Collapse();
    } else if (GetInputState().bars.areRounded) {
        // Unlike that of a straight bar, the thumb of a rounded one stops at the end of the track.
        bar->SetParameters({0, 0, GetWidth(), GetHeight()}, contentLength,
                           scroll >= 0 ? std::min(scroll, contentLength - ownLength) : 0,
                           visibleLength, IsLayoutRtl());
    } else {
        // Here only the lower end is limited: -50 becomes 0, but 900 is passed on as 900.
        bar->SetParameters(GetStraightScrollBarRect(axis), contentLength, std::max(scroll, 0),
                           visibleLength, IsLayoutRtl());
    }
    SetDirty();
}

// The position uses the full thickness, but the size uses the current one, which is 0 for a hidden
// bar. In a component of 200 by 200 with bars of 10, the vertical bar is {190, 0, 10, 200} when
// shown and {190, 0, 0, 200} when hidden. From right to left, it starts at 0 instead.
RectT<int> UIComponent::GetStraightScrollBarRect(LayoutAxis axis) const {
    // The bar lies at the edge of the component. If it does not overlap the content, the padding
    // keeps this strip free.
    const int thickness = CalculateScrollbarThickness();
    if (axis == X_AXIS) {
        return {0, SaturatingSubtract(GetHeight(), scrollbarThickness_), GetWidth(), thickness};
    }
    return {IsLayoutRtl() ? 0 : SaturatingSubtract(GetWidth(), scrollbarThickness_), 0, thickness,
            GetHeight()};
}

// A fading bar has no thickness until ScrollTo sets scrollBarsShown_, and again after
// HideScrollbarIfNeed clears it.
int UIComponent::CalculateScrollbarThickness() const {
    return scrollbarFadingEnabled_ && !scrollBarsShown_ ? 0 : scrollbarThickness_;
}

void UIComponent::SetScrollbarThickness(int thickness) {
    scrollbarThickness_ = thickness;
    // A rounded bar keeps the thickness as its stroke width, while a straight one gets it through
    // its rectangle at the next layout.
    if (RoundedScrollBar* bar = GetRoundedScrollBar()) {
        bar->SetScrollBarStrokeWidth(thickness);
    }
    const bool layoutWillUpdateBars = InternalSetPadding();
    if (!layoutWillUpdateBars && !scrollbarFadingEnabled_) {
        UpdateLayerAttributes();
    }
}

void UIComponent::SetScrollbarOverlapEnabled(bool enabled) {
    scrollbarOverlapEnabled_ = enabled;
    // The result does not matter here, since the rectangles of the bars do not depend on the
    // overlap.
    InternalSetPadding();
}

// The horizontal bar is asked only if there is no vertical one. With both, a point on the
// horizontal bar is no hit.
bool UIComponent::IsHitScrollBar(int x, int y) const {
    const UIScrollBar* bar = GetVerticalScrollBar();
    if (bar == nullptr) {
        bar = GetHorizontalScrollBar();
    }
    return bar != nullptr && bar->IsHitScrollBar(x, y);
}

// Fading. -----------------------------------------------------------------------------------------

void UIComponent::SetScrollbarFadingEnabled(bool enabled) {
    if (std::exchange(scrollbarFadingEnabled_, enabled) == enabled) {
        return;
    }
    if (enabled) {
        ForEachScrollBar([](UIScrollBar& bar) { bar.Hide(); });
    } else {
        ApplyScrollbarAlpha(Element::MAX_ALPHA);  // the bars may have faded out
        // Bars that were hidden may have been laid out with a thickness of 0, and only a new
        // layout gives them their full one.
        UpdateLayerAttributes();
    }
}

void UIComponent::HideScrollbarIfNeed() {
    // The flag is cleared even if fading is off. If fading is enabled later, straight bars then
    // have no thickness until the next scroll.
    scrollBarsShown_ = false;
    if (scrollbarFadingEnabled_) {
        ForEachScrollBar([](UIScrollBar& bar) { bar.Hide(); });
    }
}

void UIComponent::ApplyScrollbarAlpha(uint8_t alpha) {
    ForEachScrollBar([&](UIScrollBar& bar) {
        bar.ApplyAlpha(alpha);
        // Called inside the visitor, so that a component without bars is not marked dirty.
        SetDirty();
    });
}

// A negative delay or duration restores the default.

void UIComponent::SetScrollbarFadingDelay(int delay) {
    // A delay of 0 is kept, and -1 gives the 500 of a default Fading.
    EditInputState().bars.fading.delay = delay < 0 ? ScrollerOwner::Fading().delay : delay;
}

void UIComponent::SetScrollbarFadingDuration(int duration) {
    EditInputState().bars.fading.duration =
        duration < 0 ? ScrollerOwner::Fading().duration : duration;
}

int UIComponent::GetScrollbarFadingDelay() const {
    return GetInputState().bars.fading.delay;
}

int UIComponent::GetScrollbarFadingDuration() const {
    return GetInputState().bars.fading.duration;
}

// Colours and shapes. -----------------------------------------------------------------------------

void UIComponent::SetScrollbarColor(const Colors::RgbColor& color) {
    // Storing the colour as well lets bars that are created later, or that replace outdated ones,
    // take it over.
    EditInputState().bars.color = color;
    ForEachScrollBar([&](UIScrollBar& bar) { bar.SetColor(color); });
    SetDirty();
}

void UIComponent::SetScrollbarBackgroundColor(const Colors::RgbColor& color) {
    EditInputState().bars.backgroundColor = color;
    ForEachScrollBar([&](UIScrollBar& bar) { bar.SetBackgroundColor(color); });
    SetDirty();
}

const Colors::RgbColor& UIComponent::GetScrollbarColor() const {
    return GetInputState().bars.color;
}

const Colors::RgbColor& UIComponent::GetScrollbarBackgroundColor() const {
    return GetInputState().bars.backgroundColor;
}

void UIComponent::SetScrollRoundRect(bool round) {
    EditInputState().bars.roundRect = round;
    ForEachScrollBar([&](UIScrollBar& bar) { bar.SetScrollRoundRect(round); });
}

void UIComponent::SetScrollRadius(float radius) {
    EditInputState().bars.radius = radius;
    ForEachScrollBar([&](UIScrollBar& bar) { bar.SetScrollRadius(radius); });
}

bool UIComponent::GetScrollbarRoundRect() const {
    return GetInputState().bars.roundRect;
}

float UIComponent::GetScrollbarRadius() const {
    return GetInputState().bars.radius;
}

// While the bars are straight, the angle is dropped rather than stored, so the mode has to be set
// first. The sweep angle follows the same rule.
void UIComponent::SetScrollbarStartAngle(float degrees) {
    if (!HasRoundedScrollBars()) {
        return;
    }
    // The angle is stored before the bar is fetched, because fetching may create a new bar from
    // the settings.
    EditInputState().bars.startAngle = degrees;
    if (RoundedScrollBar* bar = GetRoundedScrollBar()) {
        bar->SetStartAngle(degrees);
    }
}

void UIComponent::SetScrollbarSweepAngle(float degrees) {
    if (!HasRoundedScrollBars()) {
        return;
    }
    EditInputState().bars.sweepAngle = degrees;
    if (RoundedScrollBar* bar = GetRoundedScrollBar()) {
        bar->SetSweepAngle(degrees);
    }
}

// An angle that was never set reads as 0, whatever default the bar itself uses.
float UIComponent::GetScrollbarStartAngle() const {
    return GetInputState().bars.startAngle.value_or(0);
}

float UIComponent::GetScrollbarSweepAngle() const {
    return GetInputState().bars.sweepAngle.value_or(0);
}

}  // namespace KIVO::QOR
