#pragma once

#include <ctime>
#include <string>

#include "qor/label/ui_text.h"
#include "qor/widget/clock/ui_clock_base.h"

namespace KIVO::QOR {

/// A text that shows the time of day. In a scene it is updated every second. While it is out of
/// view and has no observers, it is only updated when it is read. UIClockBase explains the
/// settings.
class UIClock : public UIText {
    QOR_TYPE(UIClock, UIText)

public:
    UIClock();

    std::string GetClassName() const override { return "UIClock"; }
    const std::u16string& ReadText() override;
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;

    void SetFormat12Hour(const std::u16string& pattern) { base_.SetFormat12Hour(pattern); }
    void SetFormat24Hour(const std::u16string& pattern) { base_.SetFormat24Hour(pattern); }
    void SetSystemFormat12Hour(const std::u16string& text) { base_.SetSystemFormat12Hour(text); }
    void SetSystemFormat24Hour(const std::u16string& text) { base_.SetSystemFormat24Hour(text); }
    std::u16string GetFormat12Hour() const { return base_.GetFormat12Hour(); }
    std::u16string GetFormat24Hour() const { return base_.GetFormat24Hour(); }
    const std::u16string& GetCurrentFormat() const { return base_.GetCurrentFormat(); }
    void Set24HourModeEnabled(bool enabled) { base_.Set24HourModeEnabled(enabled); }
    bool Is24HourModeEnabled() const { return base_.Is24HourModeEnabled(); }
    /// Despite its name, only stores a value for the host. The text does not depend on it.
    void SetTimeFormat(int format) { base_.SetTimeFormat(format); }
    int GetTimeFormat() const { return base_.GetTimeFormat(); }

    /// Sets the time and starts the clock, even if it is in no scene.
    void SetTime(long seconds) { base_.SetTime(seconds); }
    std::time_t GetTime();
    void SetTimeZone(const std::u16string& text) { base_.SetTimeZone(text); }
    const std::u16string& GetTimeZone() const { return base_.GetTimeZone(); }

    /// Called after each change of time, pattern, mode or zone. Sets the text. It shows the
    /// calendar year or, if the pattern has a week number, the year to which the week belongs.
    virtual void OnTimeChanged();

    void AfterAddToScene(UISceneManager* manager) override;
    void RemoveFromScene() override;

private:
    UIClockBase base_;
};

}  // namespace KIVO::QOR
