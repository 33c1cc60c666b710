#pragma once

#include <cstdint>
#include <ctime>
#include <functional>
#include <string>
#include <utility>

#include "qorcoreui/timer/vsync_timer.h"

namespace KIVO::QOR {

/// The time that a clock shows, and the pattern that it shows it in. Times are seconds since the
/// epoch; patterns are those of DateFormatMapper.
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

    /// After each change of time, pattern, mode or zone.
    std::function<void()> onTimeChanged_;
    /// Calls it.
    void OnTimeChanged();

    // Patterns: the application's, or else the system's, or else the default. ---------------------

    void SetFormat12Hour(const std::u16string& pattern) { SetPattern(hours12_.own, pattern); }
    void SetFormat24Hour(const std::u16string& pattern) { SetPattern(hours24_.own, pattern); }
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
    /// The format of the present mode.
    const std::u16string& GetCurrentFormat() const { return currentFormat_; }
    /// Despite its name, only stores a value for the host. The text does not depend on it.
    void SetTimeFormat(int format) { timeFormat_ = format; }
    int GetTimeFormat() const { return timeFormat_; }

    // The time. -----------------------------------------------------------------------------------

    /// The time runs on from there, with the zone added. Starts the timer.
    void SetTime(long seconds);
    std::time_t GetTime() const { return time_; }
    /// By the number that the text begins with, such as "+0530"; 0 without one. It is added to the
    /// machine's own zone, from the next update on.
    void SetTimeZone(const std::u16string& text);
    /// "GMT", or a sign and HHMM.
    const std::u16string& GetTimeZone() const { return timeZone_; }
    /// Reads the system's clock. The time is never before the epoch then.
    void UpdateTime();
    /// While the timer runs, each new second brings an update. See VsyncTimer for its rests.
    void StartTimer();
    void RunOnlyWhile(std::function<bool()> seen) { timer_.RunOnlyWhile(std::move(seen)); }
    void StopTimer() { timer_.Stop(); }
    /// Makes up for a rest.
    void CatchUp();

private:
    struct Patterns {
        std::u16string own;
        std::u16string system;

        std::u16string Choose(const char16_t* fallback) const;
    };

    static std::u16string BuildTimeZoneFromMinutes(int minutes);
    void SetPattern(std::u16string& slot, const std::u16string& pattern);
    void ChooseFormat();
    void OnTick();

    std::time_t time_;
    int64_t timeOffset_ = 0;  // from the system's time to the one that was set
    int64_t timeZoneOffset_ = 0;
    std::u16string timeZone_ = DEFAULT_TIMEZONE_GMT;
    Patterns hours12_;
    Patterns hours24_;
    std::u16string currentFormat_;
    bool is24Hour_ = true;
    int timeFormat_ = 2;
    VsyncTimer timer_;
    int64_t lastTickSecond_ = 0;
};

}  // namespace KIVO::QOR
