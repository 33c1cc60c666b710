#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "base/system_clock.h"
#include "qor/label/ui_text.h"
#include "qorcoreui/timer/vsync_timer.h"

namespace KIVO::QOR {

/// A text that shows the time since its base, or the time left until it, with a "-" on the other
/// side of the base. Between Start and Stop it is refreshed with each frame, as long as anybody
/// sees or hears of it, and when it is asked.
class UITickTimer : public UIText {
    QOR_TYPE(UITickTimer, UIText)

public:
    static constexpr char16_t DEFAULT_FORMAT[] = u"%M:%S";

    /// Stopped, with now as its base.
    UITickTimer();

    std::string GetClassName() const override { return "UITickTimer"; }
    const std::u16string& ReadText() override;
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;

    using Localization = std::function<void(long long milliseconds)>;
    using TickListener = std::function<void(UITickTimer*)>;

    /// While there is one, it is given the signed milliseconds, and the text is left alone.
    void SetLocalization(Localization callback);
    /// Called after each refresh that a frame brings.
    void SetTickListener(TickListener listener);

    /// The epoch stands for none: a timer that is stopped shows 0 then.
    void SetBase(SystemClock::TimePoint base);
    SystemClock::TimePoint GetBase() const { return base_; }
    void SetCountDown(bool countDown);
    bool IsCountDown() const { return countDown_; }
    /// A pattern of strftime; an empty one brings back the default.
    void SetFormat(const std::u16string& format);
    const std::u16string& GetFormat() const { return format_; }

    void Start();
    /// The text stays.
    void Stop();
    /// Refreshes the text.
    void Update();

    /// What a reader of the screen is told: the description.
    std::u16string UpdateTimeDescription() const;
    void InitBarrierfreeEventImpl(BarrierfreeEvent& event) override;
    void FillDispatchBarrierfreeEventImpl(BarrierfreeEvent& event) override;
    void InitBarrierfreeNodeInfoImpl(BarrierfreeNodeInfo& info) override;

private:
    bool IsCounting() const { return base_ != SystemClock::TimePoint() || timer_.IsActive(); }
    bool IsFollowed() const override {
        return localizationCallback_ || tickListener_ || UIText::IsFollowed();
    }
    int64_t GetElapsedMilliseconds() const;
    void OnTick();

    Localization localizationCallback_;
    TickListener tickListener_;
    VsyncTimer timer_;
    std::u16string format_ = DEFAULT_FORMAT;
    SystemClock::TimePoint base_ = SystemClock::Now();
    bool countDown_ = false;
};

}  // namespace KIVO::QOR
