#pragma once

#include <functional>

#include "qoranimation/value_animator.h"
#include "qorcoreui/task/auto_scroll_info.h"

namespace KIVO::QOR {

/// Drives a marquee: a line that is wider than its view moves through it, followed after a gap by a
/// copy of itself. When the copy stands where the line stood, it rests; then the next cycle begins.
class AutoScroll {
public:
    static constexpr int ENDLESS = -1;
    using InfoHandler = std::function<void(const AutoScrollInfo&)>;

    AutoScroll();
    ~AutoScroll();
    AutoScroll(const AutoScroll&) = delete;
    AutoScroll& operator=(const AutoScroll&) = delete;

    /// Does nothing while running, or for a text that fits. `startX` is the edge at which the line
    /// starts; a right-to-left one moves to the right.
    void Start(int viewWidth, int textWidth, float startX, bool rtl, float density);
    /// The last report is an empty info, as after the last cycle.
    void Stop();
    bool IsRunning() const { return running_; }
    /// As given to the last Start.
    int GetViewWidth() const { return viewWidth_; }
    /// The last report.
    const AutoScrollInfo& GetInfo() const { return info_; }

    // The setters are ignored while it runs, and for values that make no sense.

    /// How many cycles, or ENDLESS.
    void SetCount(int count);
    /// How long the text moves in each cycle. 0, also taken while running, lets the widths decide.
    void SetDuration(long ms);
    /// Told with each frame where the two copies stand.
    void SetAutoScrollInfoHandle(const InfoHandler& handler);

    int GetCount() const { return count_; }
    /// 0 when none was set.
    long GetDuration() const { return isDurationSet_ ? duration_ : 0; }

private:
    /// From the start of the text to that of its copy.
    float GetPeriod() const;
    /// How much of the way is done at a share of the cycle; above 1 during the rest.
    float ResolveSchedule(float fraction) const;
    void Update(float fraction);
    void Report(const AutoScrollInfo& info);

    int count_ = 1;
    long duration_ = 0;
    bool isDurationSet_ = false;
    bool running_ = false;
    bool cycleFinished_ = false;
    int viewWidth_ = 0;
    int textWidth_ = 0;
    float startX_ = 0;
    bool rtl_ = false;
    AutoScrollInfo info_;
    InfoHandler handler_;
    ValueAnimator animator_;
};

}  // namespace KIVO::QOR
