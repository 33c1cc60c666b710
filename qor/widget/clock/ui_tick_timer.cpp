/*
 * Shows the time between a base and now. Each update computes it afresh from the system clock, so
 * skipped frames add no error. Frames, Start, a new base, direction or format, and reads of a
 * paused timer lead to Update, which hands the time to the localization callback or else formats
 * it as the text. The accessibility methods pass on the description, which that callback may set.
 */
#include "qor/widget/clock/ui_tick_timer.h"

#include <cmath>
#include <cstdlib>

#include "base/call_if_set.h"
#include "base/text_utils.h"
#include "qor/device/barrierfree_records.h"
#include "qor/widget/clock/time_text.h"

namespace KIVO::QOR {

UITickTimer::UITickTimer() {
    SetClassName("UITickTimer");
    Update();
    timer_.SetCallback([this] { OnTick(); });
    timer_.RunOnlyWhile([this] { return IsTextNeeded(); });
}

const std::u16string& UITickTimer::ReadText() {
    CatchUp();
    return GetText();
}

void UITickTimer::CatchUp() {
    if (timer_.IsPaused()) {
        Update();
    }
}

void UITickTimer::SetLocalization(Localization callback) {
    localizationCallback_ = std::move(callback);
    ResumeTextUpdates();  // out of view, the timer may have stopped its updates
}

void UITickTimer::SetTickListener(TickListener listener) {
    // IsTextNeeded looks at the listener, so it has to be stored before the updates resume.
    tickListener_ = std::move(listener);
    ResumeTextUpdates();
}

void UITickTimer::SetBase(SystemClock::TimePoint base) {
    base_ = base;
    Update();
}

void UITickTimer::SetCountDown(bool countDown) {
    countDown_ = countDown;
    Update();
}

void UITickTimer::SetFormat(const std::u16string& format) {
    if (format == format_) {
        return;
    }
    format_ = format.empty() ? DEFAULT_FORMAT : format;
    Update();
}

void UITickTimer::Start() {
    if (!timer_.IsActive()) {
        // Start the timer before the update: without a base, HasTime is false until then, and the
        // time would be 0.
        timer_.Start();
        Update();
    }
}

void UITickTimer::Stop() {
    // Catch up before stopping: without a base, an update after the stop would show 0.
    CatchUp();
    timer_.Stop();
}

int64_t UITickTimer::GetElapsedMilliseconds() const {
    const int64_t nowUs = SystemClock::Now().time_since_epoch().count();
    const int64_t baseUs = base_.time_since_epoch().count();
    return (countDown_ ? SubtractTimes(baseUs, nowUs) : SubtractTimes(nowUs, baseUs)) / 1000;
}

void UITickTimer::Update() {
    const int64_t milliseconds = HasTime() ? GetElapsedMilliseconds() : 0;
    if (localizationCallback_) {
        CallIfSet(localizationCallback_, milliseconds);  // the callback may replace itself
        return;
    }
    // A second is shown once it is over: round down or, when counting down, up. Rounding towards 0
    // would show 0 for two seconds.
    const double seconds = static_cast<double>(milliseconds) / 1000;
    // For example, 1500 ms become 1 when counting up and 2 when counting down, and -500 ms become
    // -1 and 0.
    const auto shown =
        static_cast<std::time_t>(countDown_ ? std::ceil(seconds) : std::floor(seconds));
    // Format the magnitude and put the sign in front: -65 gives "-01:05", while the fields of a
    // time before the epoch would count back from midnight and give "58:55".
    const std::time_t magnitude = std::abs(shown);
    std::tm fields{};
    if (gmtime_r(&magnitude, &fields) == nullptr) {
        return;
    }
    if (const std::wstring text = FormatTime(format_, fields); !text.empty()) {
        SetText(std::wstring(shown < 0 ? L"-" : L"").append(text));
    }
}

void UITickTimer::OnTick() {
    Update();
    CallIfSet(tickListener_, this);
}

// Accessibility. ----------------------------------------------------------------------------------

std::u16string UITickTimer::UpdateTimeDescription() const {
    return TextUtils::WstringToU16(GetBarrierfreeDescription());
}

void UITickTimer::InitBarrierfreeEventImpl(BarrierfreeEvent& event) {
    UIText::InitBarrierfreeEventImpl(event);
    event.className = GetClassName();
}

void UITickTimer::FillDispatchBarrierfreeEventImpl(BarrierfreeEvent& event) {
    UIText::FillDispatchBarrierfreeEventImpl(event);
    event.AddText(GetBarrierfreeDescription());
}

void UITickTimer::InitBarrierfreeNodeInfoImpl(BarrierfreeNodeInfo& info) {
    if (HasTime()) {
        // The callback may set a new description. Here it never gets a negative time, unlike in
        // Update: callers may rely on that.
        CallIfSet(localizationCallback_, std::abs(GetElapsedMilliseconds()));
    }
    UIText::InitBarrierfreeNodeInfoImpl(info);
    // Read the description after the callback, which may have changed it, and set it after the
    // base class has filled the info, so that it is the text that stays.
    info.text = GetBarrierfreeDescription();
}

}  // namespace KIVO::QOR
