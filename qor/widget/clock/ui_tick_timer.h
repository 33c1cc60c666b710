#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "base/system_clock.h"
#include "qor/label/ui_text.h"
#include "qorcoreui/timer/vsync_timer.h"

namespace KIVO::QOR {

/// A text that shows how much time has passed since its *base*, or how much is left until then. A
/// negative time gets a "-".
///
/// Between Start and Stop, the text is updated with each frame. While the timer is out of view and
/// has neither observers nor listeners, it is only updated when it is read.
class UITickTimer : public UIText {
    QOR_TYPE(UITickTimer, UIText)

public:
    static constexpr char16_t DEFAULT_FORMAT[] = u"%M:%S";

    /// Creates a stopped timer. Its base is the present time.
    UITickTimer();

    std::string GetClassName() const override { return "UITickTimer"; }
    const std::u16string& ReadText() override;
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;

    using Localization = std::function<void(long long milliseconds)>;
    using TickListener = std::function<void(UITickTimer*)>;

    /// Sets a callback that gets the time, which may be negative, at each update. While there is a
    /// callback, the timer does not change its text.
    void SetLocalization(Localization callback);
    /// The listener is called after each update that comes with a frame.
    void SetTickListener(TickListener listener);

    /// Sets the base. The epoch stands for no base: then a stopped timer shows 0.
    void SetBase(SystemClock::TimePoint base);
    SystemClock::TimePoint GetBase() const { return base_; }
    void SetCountDown(bool countDown);
    bool IsCountDown() const { return countDown_; }
    /// Sets a strftime pattern. An empty one restores the default.
    void SetFormat(const std::u16string& format);
    const std::u16string& GetFormat() const { return format_; }

    void Start();
    /// Stops the timer. The text keeps the present time.
    void Stop();
    /// Sets the text to the present time, or passes the time to the localization callback.
    void Update();

    /// Despite its name, only returns the accessibility description.
    std::u16string UpdateTimeDescription() const;
    void InitBarrierfreeEventImpl(BarrierfreeEvent& event) override;
    void FillDispatchBarrierfreeEventImpl(BarrierfreeEvent& event) override;
    void InitBarrierfreeNodeInfoImpl(BarrierfreeNodeInfo& info) override;

private:
    /// Returns false for a stopped timer without a base, which shows 0.
    bool HasTime() const { return base_ != SystemClock::TimePoint() || timer_.IsActive(); }
    bool IsTextNeeded() const override {
        return localizationCallback_ || tickListener_ || UIText::IsTextNeeded();
    }
    /// Returns the time since the base or, when counting down, the time until then.
    int64_t GetElapsedMilliseconds() const;
    /// Updates a text that is out of date because the timer was paused.
    void CatchUp();
    void OnTick();

    Localization localizationCallback_;
    TickListener tickListener_;
    VsyncTimer timer_;
    std::u16string format_ = DEFAULT_FORMAT;
    SystemClock::TimePoint base_ = SystemClock::Now();
    bool countDown_ = false;
};

}  // namespace KIVO::QOR
