#pragma once

#include <ctime>
#include <string>

#include "qor/label/ui_text.h"
#include "qor/widget/clock/ui_clock_base.h"

namespace KIVO::QOR {

/// A text that shows the time of day, and changes once a second while it is in a scene. One that
/// nobody sees or hears of only does so when it is asked. UIClockBase tells what the settings mean.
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

    /// The clock runs from then on, also outside a scene.
    void SetTime(long seconds) { base_.SetTime(seconds); }
    std::time_t GetTime();
    void SetTimeZone(const std::u16string& text) { base_.SetTimeZone(text); }
    const std::u16string& GetTimeZone() const { return base_.GetTimeZone(); }

    /// After each change of time, pattern, mode or zone: sets the text. Years are those of the
    /// calendar, unless the pattern shows the week: then they are the week's.
    virtual void OnTimeChanged();

    void AfterAddToScene(UISceneManager* manager) override;
    void RemoveFromScene() override;

private:
    UIClockBase base_;
};

}  // namespace KIVO::QOR
