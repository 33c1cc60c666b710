#pragma once

#include <ctime>
#include <string>

#include "qor/label/ui_text.h"
#include "qor/widget/clock/ui_clock_base.h"

namespace KIVO::QOR {

/// A text that shows the time of day. In a scene it is updated every second. While it is out of
/// view and has no text observers, it is only updated when it is read. UIClockBase explains the
/// settings.
class UIClock : public UIText {
    QOR_TYPE(UIClock, UIText)

public:
    UIClock();

    std::string GetClassName() const override { return "UIClock"; }
    const std::u16string& ReadText() override;
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;

    void SetFormat12Hour(const std::u16string& pattern) { clock_.SetFormat12Hour(pattern); }
    void SetFormat24Hour(const std::u16string& pattern) { clock_.SetFormat24Hour(pattern); }
    void SetSystemFormat12Hour(const std::u16string& text) { clock_.SetSystemFormat12Hour(text); }
    void SetSystemFormat24Hour(const std::u16string& text) { clock_.SetSystemFormat24Hour(text); }
    std::u16string GetFormat12Hour() const { return clock_.GetFormat12Hour(); }
    std::u16string GetFormat24Hour() const { return clock_.GetFormat24Hour(); }
    const std::u16string& GetCurrentFormat() const { return clock_.GetCurrentFormat(); }
    void Set24HourModeEnabled(bool enabled) { clock_.Set24HourModeEnabled(enabled); }
    bool Is24HourModeEnabled() const { return clock_.Is24HourModeEnabled(); }
    /// Despite its name, only stores a value for the host. The text does not depend on it.
    void SetTimeFormat(int format) { clock_.SetTimeFormat(format); }
    int GetTimeFormat() const { return clock_.GetTimeFormat(); }

    /// Sets the time and starts the clock, even if it is in no scene.
    void SetTime(long seconds) { clock_.SetTime(seconds); }
    std::time_t GetTime();
    void SetTimeZone(const std::u16string& text) { clock_.SetTimeZone(text); }
    const std::u16string& GetTimeZone() const { return clock_.GetTimeZone(); }

    /// Called after each change of time, pattern, mode or zone. Sets the text. If the pattern has a
    /// week number, its year is the one to which that week belongs, and not the calendar year.
    virtual void OnTimeChanged();

    void AfterAddToScene(UISceneManager* manager) override;
    void RemoveFromScene() override;

private:
    UIClockBase clock_;
};

}  // namespace KIVO::QOR
