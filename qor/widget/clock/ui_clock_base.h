#pragma once

#include <cstdint>
#include <ctime>
#include <functional>
#include <string>
#include <utility>

#include "qorcoreui/timer/vsync_timer.h"

namespace KIVO::QOR {

/// The time that a clock shows, and the patterns for it. Times are seconds since the epoch. For the
/// patterns see DateFormatMapper.
class UIClockBase {
public:
    static constexpr char16_t DEFAULT_TIMEZONE_GMT[] = u"GMT";
    static constexpr char16_t DEFAULT_FORMAT_12_HOUR[] = u"hh:mm:ss a";
    static constexpr char16_t DEFAULT_FORMAT_24_HOUR[] = u"HH:mm:ss";
    /// Hours and minutes, written as HHMM.
    static constexpr int TIMEZONE_MIN = -1200;
    static constexpr int TIMEZONE_MAX = 1400;

    UIClockBase();
    virtual ~UIClockBase() = default;

    /// Called after each change of time, pattern, mode or zone.
    std::function<void()> onTimeChanged_;
    /// Calls onTimeChanged_.
    void OnTimeChanged();

    // Patterns. -----------------------------------------------------------------------------------

    // The clock uses the pattern of the application. If that is empty, it uses the one of the
    // system, and if that is empty too, the default.

    void SetFormat12Hour(const std::u16string& pattern) {
        SetPattern(hours12_.application, pattern);
    }
    void SetFormat24Hour(const std::u16string& pattern) {
        SetPattern(hours24_.application, pattern);
    }
    void SetSystemFormat12Hour(const std::u16string& pattern) {
        SetPattern(hours12_.system, pattern);
    }
    void SetSystemFormat24Hour(const std::u16string& pattern) {
        SetPattern(hours24_.system, pattern);
    }
    std::u16string GetFormat12Hour() const { return hours12_.Choose(DEFAULT_FORMAT_12_HOUR); }
    std::u16string GetFormat24Hour() const { return hours24_.Choose(DEFAULT_FORMAT_24_HOUR); }
    void Set24HourModeEnabled(bool enabled);
    bool Is24HourModeEnabled() const { return is24Hour_; }
    /// Returns the pattern for the present mode, 12 or 24 hours.
    const std::u16string& GetCurrentFormat() const { return currentFormat_; }
    /// Despite its name, only stores a value for the host. The text does not depend on it.
    void SetTimeFormat(int format) { timeFormat_ = format; }
    int GetTimeFormat() const { return timeFormat_; }

    // The time. -----------------------------------------------------------------------------------

    /// Sets the time, and starts the timer, so that it runs on from there. The offset of the time
    /// zone is added to `seconds`.
    void SetTime(long seconds);
    std::time_t GetTime() const { return time_; }
    /// Sets the time zone to the number at the start of `text`, such as "+0530", or to 0 if there
    /// is none. From the next update on, the clock shows the local time of the machine plus this
    /// offset.
    void SetTimeZone(const std::u16string& text);
    /// Returns "GMT", or an offset such as "+0530".
    const std::u16string& GetTimeZone() const { return timeZone_; }
    /// Brings the time up to date. A time before the epoch becomes the epoch.
    void UpdateTime();
    /// Starts the timer, which updates the time every second.
    void StartTimer();
    /// Pauses the timer while `isNeeded` returns false. See VsyncTimer.
    void RunOnlyWhile(std::function<bool()> isNeeded) { timer_.RunOnlyWhile(std::move(isNeeded)); }
    void StopTimer() { timer_.Stop(); }
    /// Updates the time if the timer is paused.
    void CatchUp();

private:
    struct Patterns {
        std::u16string application;
        std::u16string system;

        std::u16string Choose(const char16_t* fallback) const;
    };

    static std::u16string BuildTimeZoneFromMinutes(int minutes);
    void SetPattern(std::u16string& slot, const std::u16string& pattern);
    void ChooseFormat();
    /// Called with each frame while the timer runs. Updates the time once in each second.
    void OnTick();

    std::time_t time_;
    int64_t timeOffset_ = 0;      // the time that was set minus the system's time
    int64_t timeZoneOffset_ = 0;  // in seconds
    std::u16string timeZone_ = DEFAULT_TIMEZONE_GMT;
    Patterns hours12_;
    Patterns hours24_;
    std::u16string currentFormat_;
    bool is24Hour_ = true;
    int timeFormat_ = 2;  // a number for the host, see SetTimeFormat
    VsyncTimer timer_;
    int64_t lastTickSecond_ = 0;
};

}  // namespace KIVO::QOR
