/*
 * Keeps the strings, the paints and the selection, and moves the end of the arc between its closed
 * and its open place. The status goes from COLLAPSED through OPENING to EXPANDED, and through
 * CLOSING back. The fading of a string follows from tick_ and its entry in appearedAt_. Both
 * selected_ and firstVisible_ are indexes into strings_, so new strings reset them.
 */
#include "qor/widget/index/ui_index_bar.h"

#include "base/logger.h"
#include "qoranimation/interpolators.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"

namespace KIVO::QOR {

namespace {

constexpr int TICK_MS = 10;
constexpr int OPENING_MS = 450;
constexpr int CLOSING_MS = 350;
constexpr int FADE_IN_MS = 150;
constexpr int FADE_OUT_MS = 90;
/// At the end of the opening, the sweep, which is the angle of the arc, is this many degrees less
/// than GetSweepOf(GetOpenSlots()). Callers may rely on the value.
constexpr float OPEN_GAP = 0.01f;

/// Returns the progress of an animation after so many ticks, from 0 to 1.
float Ease(int ticks, int durationMs) {
    // The result is exactly 1 once the duration is over, for example after 45 ticks of 10 ms for
    // 450 ms. StepClosing needs that to reach its end.
    const float fraction = static_cast<float>(ticks) * TICK_MS / static_cast<float>(durationMs);
    return fraction >= 1 ? 1 : CubicBezierInterpolator(0.2f, 0, 0.2f, 1).Interpolate(fraction);
}

}  // namespace

UIIndexBar::UIIndexBar() : canvas_(std::make_unique<CanvasHolder>()) {
    LogDebug("IndexBar Create");
    SetClassName("UIIndexBar");
    SetDragMode(DragMode::BOTH);
    SetClickable(true);
}

UIIndexBar::~UIIndexBar() {
    LogDebug("IndexBar Destroy");
    Stop();
}

// The strings. ------------------------------------------------------------------------------------

bool UIIndexBar::RequireValidStrings(const std::vector<std::wstring>& strings, int count) const {
    // Both limits are exclusive. With the defaults of 1 and 30, 2 to 29 strings pass, which leaves
    // a slot for the close key.
    if (count > minCount_ && count < maxCount_ && std::ssize(strings) == count) {
        return true;
    }
    LogError("IndexBar IndexString is invalid. length = [%d], stringsize = [%d]", count,
             static_cast<int>(strings.size()));
    return false;
}

void UIIndexBar::SetIndexString(const std::vector<std::wstring>& strings, int count,
                                const QORPaint& paint) {
    if (!RequireValidStrings(strings, count)) {
        return;
    }
    strings_ = strings;
    stringPaint_ = paint;
    firstVisible_ = 0;
    if (status_ == EXPANDED && !HasOpenKey()) {  // all strings fit into a collapsed bar
        status_ = COLLAPSED;
    }
    // During an animation the next tick computes the sweep for the new strings.
    SetSweepAtRest();
    selecting_ = false;
    selected_ = NO_INDEX;
    RequestLayout();
}

void UIIndexBar::LanguageSwitch(const std::vector<std::wstring>& strings, int count) {
    if (!RequireValidStrings(strings, count)) {
        return;
    }
    // SetIndexBarExpandedStatus opens only a collapsed bar, and Start records the first strings
    // only if the map is empty.
    appearedAt_.clear();
    status_ = COLLAPSED;
    SetIndexString(strings, count, stringPaint_);
    SetIndexBarExpandedStatus(true);
}

void UIIndexBar::SetSweepAtRest() {
    if (status_ == COLLAPSED) {
        // With 30 slots of 12 degrees and 26 strings, the closed sweep is 4 * 12 = 48, and the
        // open one is 26 * 12 = 312. Three strings need no open key, so their closed sweep is 2 *
        // 12 = 24.
        sweep_ = GetClosedSweep();
    } else if (status_ == EXPANDED) {
        sweep_ = GetSweepOf(GetOpenSlots());
    }
}

void UIIndexBar::SetMinCountAndMaxCount(int min, int max) {
    // SetMaxCount checks the maximum again. The check here keeps a bad maximum from changing the
    // minimum.
    if (min > 0 && min < max && max >= FEWEST_SLOTS && max <= MOST_SLOTS) {
        minCount_ = min;
        SetMaxCount(max);
    }
}

void UIIndexBar::SetMaxCount(int max) {
    if (max >= FEWEST_SLOTS && max <= MOST_SLOTS) {
        maxCount_ = max;
        // GetClosedSweep would count -1 slots here, which is -12 degrees with 30 slots on the
        // ring.
        if (!strings_.empty()) {  // there is no arc without strings
            SetSweepAtRest();
        }
        Invalidate();
    }
}

// The look. ---------------------------------------------------------------------------------------

void UIIndexBar::SetIndexRadius(float radius) {
    if (!(radius > 0)) {
        LogError("IndexBar radius is invalid. radius = [%f]", radius);
        return;
    }
    radius_ = radius;
    Invalidate();
    LogDebug("IndexBar radius set successfully. radius = [%f]", radius_);
}

void UIIndexBar::SetDiameter(float inner, float outer) {
    if (!(inner >= 0 && inner <= outer)) {
        LogError("IndexBar Diameter is invalid. inner = [%f] outer = [%f]", inner, outer);
        return;
    }
    // For example, 80 and 100 give 90. Two zeros pass the check and give 0, which stands for the
    // default radius.
    radius_ = (inner + outer) / 2;
    Invalidate();
    LogDebug("IndexBar radius set successfully(Deprecated). radius = [%f]", radius_);
}

void UIIndexBar::SetIndexPaint(const QORPaint& paint) {
    arcPaint_ = paint;
    arcPaint_.SetStrokeCap(SkPaint::kRound_Cap);
    arcPaint_.SetBlurDrawLooper({0, 0, paint.GetSkPaint().getStrokeWidth() / 2, paint.GetColor()});
    Invalidate();
}

void UIIndexBar::SetSelectedPaint(const QORPaint& paint) {
    selectedPaint_ = paint;
    Invalidate();
}

void UIIndexBar::SetStringSelectedPaint(const QORPaint& paint) {
    stringSelectedPaint_ = paint;
    Invalidate();
}

// The selection. ----------------------------------------------------------------------------------

void UIIndexBar::SetSelectedCount(int index) {
    if (index < 0 || index >= GetCount()) {
        LogError("IndexBar SetSelectedCount is invalid. count = [%d]", index);
        return;
    }
    selected_ = index;
    if (status_ == COLLAPSED) {
        // Moves the visible strings no further than needed. If string 0 is the first, index 6
        // makes it 3, so that 3 to 6 show. If string 3 is the first, index 2 makes it 2. The lower
        // bound may be negative, but the result is not, because firstVisible_ and the index are at
        // least 0.
        firstVisible_ = std::clamp(firstVisible_, index - (MAX_VISIBLE - 1), index);
    }
    LogDebug("IndexBar SetSelectedCount = [%d]", index);
    Invalidate();
}

void UIIndexBar::SetSelectedString(const std::wstring& text) {
    const auto found = std::ranges::find(strings_, text);
    if (found != strings_.end()) {
        SetSelectedCount(static_cast<int>(found - strings_.begin()));
    }
}

int UIIndexBar::GetSelectedCount() const {
    LogDebug("IndexBar GetSelectedCount = [%d]", selected_);
    return selected_;
}

std::wstring UIIndexBar::GetSelectedString() const {
    return selected_ != NO_INDEX ? strings_[selected_] : std::wstring();
}

// Opening and closing. ----------------------------------------------------------------------------

void UIIndexBar::SetIndexBarExpandedStatus(bool expand) {
    // Stored even if neither branch below runs. The step that ends an animation calls this
    // function again with the stored value, which starts the opposite movement or does nothing.
    shouldExpand_ = expand;
    if (expand && status_ == COLLAPSED) {
        LogDebug("IndexBar is expanded");
        status_ = OPENING;
        Start();
    } else if (!expand && status_ == EXPANDED) {
        LogDebug("IndexBar is not expanded");
        status_ = CLOSING;
        Start();
    }
}

void UIIndexBar::Start() {
    if (IsTimerRunning()) {
        return;
    }
    tick_ = 0;
    if (appearedAt_.empty()) {  // when the bar closes, it still has the ticks of the opening
        for (int i = 0; i < GetVisibleCount(); ++i) {
            appearedAt_[strings_[i]] = ALWAYS_SHOWN;
        }
    }
    ScheduleTick();
}

void UIIndexBar::ScheduleTick() {
    timer_.Start(std::chrono::milliseconds(TICK_MS), [this] {
        ScheduleTick();  // comes first, because OnUpdate may stop the timer
        OnUpdate();
    });
}

void UIIndexBar::Stop() {
    // The status stays as it is. In the middle of an animation that is OPENING or CLOSING, from
    // which SetIndexBarExpandedStatus starts nothing, but Start does.
    if (IsTimerRunning()) {
        tick_ = -1;
        timer_.Stop();
    }
}

void UIIndexBar::OnUpdate() {
    ++tick_;
    if (status_ == OPENING) {
        StepOpening();
    } else if (status_ == CLOSING) {
        StepClosing();
    }
    RequestLayout();
}

void UIIndexBar::StepOpening() {
    const float range = GetSweepOf(GetOpenSlots()) - GetClosedSweep();
    const float end = GetSweepOf(GetOpenSlots()) - OPEN_GAP;
    sweep_ = GetClosedSweep() + Ease(tick_, OPENING_MS) * range;
    // The gap also absorbs rounding in the sum above, so that the end is reached once Ease returns
    // 1.
    if (sweep_ < end) {
        return;
    }
    sweep_ = end;
    status_ = EXPANDED;
    firstVisible_ = 0;
    LogDebug("IndexBar is opened");
    // Must come before the next call, because Start does nothing while the timer runs. StepClosing
    // keeps the same order.
    Stop();
    SetIndexBarExpandedStatus(shouldExpand_);  // a call during the opening may have been to close
}

void UIIndexBar::StepClosing() {
    const float end = GetClosedSweep();
    const float range = GetSweepOf(GetOpenSlots()) - end;
    sweep_ = end + (1 - Ease(tick_, CLOSING_MS)) * range;
    if (sweep_ > end) {
        return;
    }
    status_ = COLLAPSED;
    // The opening has set firstVisible_ to 0, so strings 0 to 3 show without a shift. Index 6
    // needs 3.
    if (selected_ >= MAX_VISIBLE) {
        firstVisible_ = selected_ - (MAX_VISIBLE - 1);  // shows the selected string as the last
    }
    LogDebug("IndexBar is closed");
    appearedAt_.clear();
    Stop();
    SetIndexBarExpandedStatus(shouldExpand_);
}

float UIIndexBar::GetOpeningAlpha(int appeared) const {
    return appeared == ALWAYS_SHOWN ? 1 : Ease(std::max(tick_ - appeared, 0), FADE_IN_MS);
}

float UIIndexBar::GetClosingAlpha(int appeared) const {
    if (appeared == ALWAYS_SHOWN) {
        return 1;
    }
    // The opening played backwards: the last string fades first. Most strings vanish earlier, with
    // the end of the arc. Callers may rely on these times.
    const int fadeEnd = (OPENING_MS / TICK_MS - appeared) * CLOSING_MS / OPENING_MS;
    // A string that appeared at tick 9 of 45 ends its fade at 36 * 350 / 450 = 28, and begins it 9
    // ticks earlier, at 19. One that appeared at tick 36 would end at 7 and begin at -2. It begins
    // at 0 instead, and still takes 9 ticks.
    const int fadeStart = std::max(fadeEnd - FADE_OUT_MS / TICK_MS, 0);
    return 1 - Ease(std::max(tick_ - fadeStart, 0), FADE_OUT_MS);
}

}  // namespace KIVO::QOR
