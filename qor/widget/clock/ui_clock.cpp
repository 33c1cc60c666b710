#include "qor/widget/clock/ui_clock.h"

#include "qor/widget/clock/time_text.h"
#include "qorcoreui/common/date_format_mapper.h"

namespace KIVO::QOR {
namespace {

/// DateFormatMapper converts "yyyy" to the year to which the week of a day belongs. This function
/// replaces that by the calendar year, unless the week number is shown too.
std::u16string WithCalendarYears(const std::u16string& specifiers) {
    std::u16string result = specifiers;
    for (size_t i = 0; i + 1 < result.size(); ++i) {
        if (result[i] != u'%') {
            continue;
        }
        char16_t& letter = result[++i];
        if (letter == u'V') {
            return specifiers;
        }
        if (letter == u'G') {
            letter = u'Y';
        } else if (letter == u'g') {
            letter = u'y';
        }
    }
    return result;
}

}  // namespace

UIClock::UIClock() {
    SetClassName("UIClock");
    clock_.onTimeChanged_ = [this] { OnTimeChanged(); };
    // The clock pauses while nobody needs its text. CatchUp updates it when it is read. Outside a
    // scene, the clock only runs after SetTime, and does not pause.
    clock_.RunOnlyWhile([this] { return !IsAddedToScene() || IsTextNeeded(); });
}

std::time_t UIClock::GetTime() {
    clock_.CatchUp();
    return clock_.GetTime();
}

const std::u16string& UIClock::ReadText() {
    clock_.CatchUp();
    return GetText();
}

void UIClock::OnTimeChanged() {
    const std::time_t time = GetTime();
    std::tm fields{};
    tzset();  // the machine may have moved to another zone
    if (localtime_r(&time, &fields) == nullptr) {
        return;
    }
    const std::wstring text = FormatTime(
        WithCalendarYears(DateFormatMapper::Convert(GetCurrentFormat(), /*toPattern=*/false)),
        fields);
    if (!text.empty()) {
        SetText(text);
    }
}

void UIClock::AfterAddToScene(UISceneManager* manager) {
    UIText::AfterAddToScene(manager);
    // Start the timer before the update: an observer of the text may remove the clock, which has to
    // stop the timer.
    clock_.StartTimer();
    clock_.UpdateTime();
}

void UIClock::RemoveFromScene() {
    clock_.StopTimer();
    UIText::RemoveFromScene();
}

}  // namespace KIVO::QOR
