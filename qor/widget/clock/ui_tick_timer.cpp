#include "qor/widget/clock/ui_tick_timer.h"

#include <cstdlib>

#include "base/fire.h"
#include "base/text_utils.h"
#include "qor/device/barrierfree_records.h"
#include "qor/widget/clock/time_text.h"

namespace KIVO::QOR {

UITickTimer::UITickTimer() {
    SetClassName("UITickTimer");
    Update();
    timer_.SetCallback([this] { OnTick(); });
    timer_.RestUnless([this] { return IsFollowed(); });
}

const std::u16string& UITickTimer::ReadText() {
    if (timer_.IsResting()) {
        Update();
    }
    return GetText();
}

void UITickTimer::SetLocalization(Localization callback) {
    localizationCallback_ = std::move(callback);
    WakeUp();
}

void UITickTimer::SetTickListener(TickListener listener) {
    tickListener_ = std::move(listener);
    WakeUp();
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
        timer_.Start();
        Update();
    }
}

void UITickTimer::Stop() {
    ReadText();
    timer_.Stop();
}

int64_t UITickTimer::GetElapsedMilliseconds() const {
    const int64_t now = SystemClock::Now().time_since_epoch().count();
    const int64_t base = base_.time_since_epoch().count();
    return (countDown_ ? SubtractTimes(base, now) : SubtractTimes(now, base)) / 1000;
}

void UITickTimer::Update() {
    int64_t milliseconds = 0;
    if (IsCounting()) {
        milliseconds = GetElapsedMilliseconds();
        negative_ = milliseconds < 0;
    }
    if (localizationCallback_) {
        Fire(localizationCallback_, milliseconds);
        return;
    }
    const std::time_t seconds = std::abs(milliseconds / 1000);
    std::tm fields{};
    if (gmtime_r(&seconds, &fields) == nullptr) {
        return;
    }
    if (const std::wstring text = FormatTime(format_, fields); !text.empty()) {
        SetText(std::wstring(negative_ ? L"-" : L"").append(text));
    }
}

void UITickTimer::OnTick() {
    Update();
    Fire(tickListener_, this);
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
    if (IsCounting()) {
        Fire(localizationCallback_, std::abs(GetElapsedMilliseconds()));  // it may describe anew
    }
    UIText::InitBarrierfreeNodeInfoImpl(info);
    info.text = GetBarrierfreeDescription();
}

}  // namespace KIVO::QOR
