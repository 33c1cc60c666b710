#pragma once

#include <functional>

#include "qoranimation/value_animator.h"
#include "qorcoreui/task/auto_scroll_info.h"

namespace KIVO::QOR {

/// Drives a marquee: a text that is wider than its view moves through the view, followed after a
/// gap by a copy of the text. When the copy has reached the place where the text started, the copy
/// rests there for a moment. Then the next cycle begins. In each frame, the handler gets the
/// positions of both.
class AutoScroll {
public:
    static constexpr int ENDLESS = -1;
    using InfoHandler = std::function<void(const AutoScrollInfo&)>;

    AutoScroll();
    ~AutoScroll();
    AutoScroll(const AutoScroll&) = delete;
    AutoScroll& operator=(const AutoScroll&) = delete;

    /// Starts the marquee. Does nothing if it runs already, or if the text fits into the view.
    /// `startX` is the x of the edge where the text starts. That is the right edge of a
    /// right-to-left text, which also moves to the right. `density` is the pixels of 1 vp.
    void Start(int viewWidth, int textWidth, float startX, bool rtl, float density);
    /// Ends the marquee. The handler then gets an empty AutoScrollInfo, as after the last cycle.
    void Stop();
    bool IsRunning() const { return running_; }
    /// Returns the width that the view had at the start of the marquee.
    int GetViewWidth() const { return viewWidth_; }
    /// Returns what the handler was last given.
    const AutoScrollInfo& GetInfo() const { return info_; }

    // The setters ignore invalid values, and all values while the marquee runs.

    /// Sets the number of cycles, or ENDLESS.
    void SetCount(int count);
    /// Sets how long the text moves in each cycle. 0 stands for a fixed speed, and is accepted even
    /// while the marquee runs. It takes effect with the next start.
    void SetDuration(long ms);
    /// Despite its name, sets the handler.
    void SetAutoScrollInfoHandle(const InfoHandler& handler);

    int GetCount() const { return count_; }
    /// Returns 0 if none was set.
    long GetDuration() const { return isDurationSet_ ? duration_ : 0; }

private:
    /// Returns the distance from the start of the text to the start of its copy.
    float GetPeriod() const;
    /// Returns which part of its way the text has moved after `fraction` of a cycle. The result is
    /// above 1 while the copy rests.
    float ResolveSchedule(float fraction) const;
    void Update(float fraction);
    void Report(const AutoScrollInfo& info);

    int count_ = 1;
    long duration_ = 0;           // how long the text moves in each cycle, in milliseconds
    bool isDurationSet_ = false;  // otherwise Start computes the duration from the fixed speed
    bool running_ = false;
    bool resting_ = false;  // set while the copy rests at the end of a cycle
    int viewWidth_ = 0;
    int textWidth_ = 0;
    float startX_ = 0;
    bool rtl_ = false;
    AutoScrollInfo info_;
    InfoHandler handler_;
    ValueAnimator animator_;
};

}  // namespace KIVO::QOR
