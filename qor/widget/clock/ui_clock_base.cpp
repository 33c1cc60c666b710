/*
 * Computes the shown time as the system's seconds plus two offsets, one from SetTime and one for
 * the time zone, and chooses the pattern for the present mode. While the timer runs, its frames
 * reach OnTick, which calls UpdateTime once the second has changed. Changes are stored before
 * onTimeChanged_ is called, so the owner can read the new state from there.
 */
#include "qor/widget/clock/ui_clock_base.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <cwchar>
#include <utility>

#include "base/call_if_set.h"
#include "base/system_clock.h"
#include "base/text_utils.h"
#include "qor/text/util/text_utils.h"
#include "qor/widget/clock/time_text.h"

namespace KIVO::QOR {
namespace {

constexpr int MINUTES_PER_HOUR = 60;
constexpr int SECONDS_PER_MINUTE = 60;

}  // namespace

UIClockBase::UIClockBase() : time_(SystemClock::NowSeconds()) {
    ChooseFormat();
    timer_.SetCallback([this] { OnTick(); });
}

void UIClockBase::OnTimeChanged() {
    CallIfSet(onTimeChanged_);
}

// Patterns. ---------------------------------------------------------------------------------------

std::u16string UIClockBase::Patterns::Choose(const char16_t* fallback) const {
    if (!application.empty()) {
        return application;
    }
    return !system.empty() ? system : fallback;
}

void UIClockBase::ChooseFormat() {
    currentFormat_ = is24Hour_ ? GetFormat24Hour() : GetFormat12Hour();
}

void UIClockBase::SetPattern(std::u16string& slot, const std::u16string& pattern) {
    slot = pattern;
    // currentFormat_ is a copy, so it has to be chosen again before the owner hears of the change.
    ChooseFormat();
    OnTimeChanged();
}

void UIClockBase::Set24HourModeEnabled(bool enabled) {
    if (enabled == is24Hour_) {
        return;
    }
    is24Hour_ = enabled;
    ChooseFormat();
    OnTimeChanged();
}

// The time. ---------------------------------------------------------------------------------------

void UIClockBase::SetTime(long seconds) {
    // If 1000 is set while the system says 400, the offset is 600, so at 410 UpdateTime gets 1010
    // plus the zone.
    timeOffset_ = SubtractTimes(seconds, SystemClock::NowSeconds());
    time_ = AddTimes(seconds, timeZoneOffset_);
    StartTimer();
    OnTimeChanged();
}

void UIClockBase::SetTimeZone(const std::u16string& text) {
    const long number = std::wcstol(TextUtils::U16ToWstring(text).c_str(), nullptr, 10);
    const auto hhmm = static_cast<int>(std::clamp<long>(number, TIMEZONE_MIN, TIMEZONE_MAX));
    // Quotient and remainder both keep the sign: -330 gives -180 - 30 = -210 minutes, which
    // BuildTimeZoneFromMinutes turns back into "-0330".
    const int minutes = hhmm / 100 * MINUTES_PER_HOUR + hhmm % 100;
    timeZoneOffset_ = minutes * SECONDS_PER_MINUTE;
    timeZone_ = BuildTimeZoneFromMinutes(minutes);
    OnTimeChanged();
}

std::u16string UIClockBase::BuildTimeZoneFromMinutes(int minutes) {
    if (minutes == 0) {
        return DEFAULT_TIMEZONE_GMT;
    }
    char name[16];
    std::snprintf(name, sizeof(name), "%+05d",
                  minutes / MINUTES_PER_HOUR * 100 + minutes % MINUTES_PER_HOUR);
    return TextUtils::StringToU16(name);
}

void UIClockBase::UpdateTime() {
    const int64_t timeWithoutZone = AddTimes(SystemClock::NowSeconds(), timeOffset_);
    time_ = std::max<int64_t>(AddTimes(timeWithoutZone, timeZoneOffset_), 0);
    OnTimeChanged();
}

void UIClockBase::StartTimer() {
    if (timer_.IsActive()) {
        return;
    }
    // A tick within this same second does nothing, so callers have to set the time themselves.
    lastTickSecond_ = SystemClock::NowSeconds();
    timer_.Start();
}

void UIClockBase::CatchUp() {
    if (timer_.IsPaused()) {  // a running timer has kept the time up to date
        OnTick();
    }
}

void UIClockBase::OnTick() {
    const int64_t second = SystemClock::NowSeconds();
    // Store the second before the update: the owner may read the time in onTimeChanged_, which
    // leads back here through CatchUp while the timer is paused, and the recursion has to end.
    if (std::exchange(lastTickSecond_, second) != second) {
        UpdateTime();
    }
}

}  // namespace KIVO::QOR
