#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>

#include "qorcoreui_adapter/thread/qor_ui_director.h"

namespace KIVO::QOR {

class VsyncCallbackForTimer;

/// Counts the frames of the UI thread, where all of it belongs. Its callback may stop or restart
/// it.
class VsyncTimer {
public:
    static constexpr unsigned long long EVERY_VSYNC = -1;
    static constexpr unsigned long FOREVER = -1;

    VsyncTimer();
    virtual ~VsyncTimer();
    VsyncTimer(const VsyncTimer&) = delete;
    VsyncTimer& operator=(const VsyncTimer&) = delete;

    void SetCallback(std::function<void()> callback) { callback_ = std::move(callback); }
    /// The least time between two runs of the callback. EVERY_VSYNC is the default; with 0 the
    /// timer does not start.
    void SetInterval(unsigned long long ms) { intervalMs_ = ms; }
    /// Pauses while `isNeeded` returns false: the timer neither fires nor requests frames. Whatever
    /// makes it true again must request a frame.
    ///
    /// `makeUp` gets the number of runs that the pause has left out, when it ends and in
    /// MakeUpForPause; the timer needs an interval for that. Without `makeUp`, the callback runs
    /// once for all of them.
    void RunOnlyWhile(std::function<bool()> isNeeded,
                      std::function<void(uint64_t runs)> makeUp = nullptr);
    /// Calls `makeUp` for the runs that a pause has left out so far. Call it before you read or
    /// change what the timer counts, as the timer may be paused.
    void MakeUpForPause();
    /// How often the callback runs for each start; FOREVER is the default.
    void SetNumberOfRepeats(unsigned long numberOfRepeats) { numberOfRepeats_ = numberOfRepeats; }
    bool IsActive() const { return active_; }
    bool IsPaused() const { return active_ && isNeeded_ && !isNeeded_(); }

    /// Does nothing while active, without a callback, and where the timer was made without a frame
    /// director. An interval counts from the frame under way, or else from the next one.
    void Start();
    void Stop();

    /// One tick.
    void OnVsyncCallback(long long timestampNs);

private:
    /// Whether the callback is due. The first tick may only start the clock.
    bool IsDue(long long timestampNs);

    std::function<void()> callback_;
    std::function<bool()> isNeeded_;
    std::function<void(uint64_t)> makeUp_;
    QORUIDirector* director_;
    bool active_ = false;
    std::shared_ptr<VsyncCallbackForTimer> vsyncCallback_;
    unsigned long long intervalMs_ = EVERY_VSYNC;
    int64_t lastFireNs_ = -1;
    std::optional<int64_t> frameClockAheadNs_;  // of the steady clock; only in a pause
    unsigned long numberOfRepeats_ = FOREVER;
    uint64_t fireCount_ = 0;
    uint64_t run_ = 0;  // each start begins a new one
};

}  // namespace KIVO::QOR
