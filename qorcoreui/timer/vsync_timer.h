#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>

#include "qorcoreui_adapter/thread/qor_ui_director.h"

namespace KIVO::QOR {

class VsyncCallbackForTimer;

/// Runs a callback with the frames: at each frame, or at the first one after each interval. UI
/// thread only. The callback may stop or restart the timer.
class VsyncTimer {
public:
    static constexpr unsigned long long EVERY_VSYNC = -1;
    static constexpr unsigned long FOREVER = -1;

    VsyncTimer();
    virtual ~VsyncTimer();
    VsyncTimer(const VsyncTimer&) = delete;
    VsyncTimer& operator=(const VsyncTimer&) = delete;

    void SetCallback(std::function<void()> callback) { callback_ = std::move(callback); }
    /// Sets the least time between two runs of the callback. EVERY_VSYNC is the default. With 0,
    /// the timer does not start.
    void SetInterval(unsigned long long ms) { intervalMs_ = ms; }
    /// Pauses while `isNeeded` returns false: the timer neither fires nor requests frames. Whatever
    /// makes it true again must request a frame.
    ///
    /// `makeUp` is called with the number of runs that the pause has left out: when the pause ends,
    /// and by MakeUpForPause. The timer needs an interval to count these runs. If `makeUp` is
    /// empty, the callback runs once in place of all runs that were left out.
    void RunOnlyWhile(std::function<bool()> isNeeded,
                      std::function<void(uint64_t runs)> makeUp = nullptr);
    /// Calls `makeUp` for the runs that a pause has left out so far. Call this before you read or
    /// change what the callback updates, because the timer may be paused.
    void MakeUpForPause();
    /// Sets how often the callback runs after each start. FOREVER is the default.
    void SetNumberOfRepeats(unsigned long numberOfRepeats) { numberOfRepeats_ = numberOfRepeats; }
    bool IsActive() const { return active_; }
    bool IsPaused() const { return active_ && isNeeded_ && !isNeeded_(); }

    /// Does nothing while active, without a callback, or if there was no frame director when the
    /// timer was created. An interval starts with the current frame or, between two frames, with
    /// the next one.
    void Start();
    void Stop();

    /// Called with each frame while the timer is active.
    void OnVsyncCallback(long long timestampNs);

private:
    /// Returns whether the callback is due, and if so starts the next interval. After a start
    /// between two frames, the first frame only starts the interval.
    bool StartIntervalIfDue(long long timestampNs);
    /// Keeps what MakeUpForPause needs to count the runs that the pause leaves out.
    void RememberPausedFrame(long long timestampNs);
    /// Runs the callback, and stops the timer after the last repeat. Returns whether this run of
    /// the timer goes on: false also if the callback has stopped or restarted it.
    bool Fire();

    std::function<void()> callback_;
    std::function<bool()> isNeeded_;
    std::function<void(uint64_t)> makeUp_;
    QORUIDirector* director_;
    bool active_ = false;
    std::shared_ptr<VsyncCallbackForTimer> vsyncCallback_;
    unsigned long long intervalMs_ = EVERY_VSYNC;
    /// When the current interval has started, by the clock of the frames. 0 while the timer waits
    /// for a frame to start the interval.
    int64_t intervalStartNs_ = 0;
    /// How far the clock of the frames is ahead of the steady clock. Set only during a pause, for
    /// MakeUpForPause, which may be called between two frames.
    std::optional<int64_t> frameClockAheadNs_;
    unsigned long numberOfRepeats_ = FOREVER;
    uint64_t fireCount_ = 0;
    uint64_t startCount_ = 0;  // tells whether the callback has restarted the timer
};

}  // namespace KIVO::QOR
