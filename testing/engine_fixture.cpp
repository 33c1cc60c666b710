/*
 * Puts the engine under a test's control: both clocks are pinned, and the display's vsync is
 * answered by hand. Moving time sets the steady clock first and then runs the UI tasks that are
 * due; a tick also answers a pending frame request with the new time. The vsync scheduler outlives
 * each test, so teardown must leave it idle.
 */
#include "testing/engine_fixture.h"

#include <future>

#include "base/clock.h"
#include "base/logger.h"
#include "base/system_clock.h"
#include "qorcoreui_adapter/thread/qor_renderer_thread.h"
#include "qorcoreui_adapter/thread/vsync_scheduler.h"

namespace KIVO::QOR {

class EngineFixture::HandDrivenVsync : public VsyncScheduler {
public:
    Display display = Display::WAITS_FOR_TICK;

    /// Returns the same scheduler for all tests, because the director never replaces its own.
    static const std::shared_ptr<HandDrivenVsync>& Get() {
        static const auto instance = std::make_shared<HandDrivenVsync>();
        return instance;
    }

    bool IsRequested() const { return requested_; }

    void Answer() {
        // Cleared before OnVsync, so that a request made during that call stays pending.
        requested_ = false;
        OnVsync(SteadyClock::NowNs());
    }

protected:
    bool RequestVsyncPlatform() override {
        // With ANSWERS_AT_ONCE, Answer clears this again, so a later Tick finds no request and
        // returns false.
        requested_ = display != Display::REFUSES;
        if (display == Display::ANSWERS_AT_ONCE) {
            Answer();
        }
        return display != Display::REFUSES;
    }

private:
    bool requested_ = false;
};

EngineFixture::EngineFixture() {
    SetGlobalLogLevel(Logger::WARN);  // some tests would write many megabytes
    SteadyClock::Set(std::chrono::nanoseconds(std::chrono::seconds(1)).count());
    SystemClock::Set(std::chrono::sys_days(std::chrono::year(2024) / 5 / 15) +
                     std::chrono::hours(10));
    VsyncScheduler::SetFactory([] { return HandDrivenVsync::Get(); });
    looper_ = ThreadLooper::Create();
    director_ = QORUIDirector::InstanceForThread();
    director_->SetFrameEnabled(true);
}

EngineFixture::~EngineFixture() {
    QORRendererThread::Instance()->Stop();
    RunTasks();
    // The next test uses the same HandDrivenVsync, so no request may stay pending there.
    director_->SetFrameEnabled(false);
    // Precedes Answer, so that a request made during it isn't answered at once in turn.
    SetDisplay(Display::WAITS_FOR_TICK);
    if (IsFrameRequested()) {
        HandDrivenVsync::Get()->Answer();
    }
    SteadyClock::Release();
    SystemClock::Release();
}

void EngineFixture::RunTasks() {
    director_->PostUIThread([] {});  // without any task, the loop would wait for one
    looper_->ProcessAllMessages(/*timeoutMs=*/-1);
}

void EngineFixture::Advance(std::chrono::nanoseconds time) {
    SteadyClock::Set(SteadyClock::NowNs() + time.count());
    RunTasks();
}

void EngineFixture::SetDisplay(Display display) {
    HandDrivenVsync::Get()->display = display;
}

bool EngineFixture::IsFrameRequested() const {
    return HandDrivenVsync::Get()->IsRequested();
}

bool EngineFixture::Tick(std::chrono::nanoseconds time) {
    Advance(time);
    // Checked after Advance, so a request from a task that has just run is answered in this tick.
    // From the initial 1 s, a default tick reports 1,016,000,000 ns.
    if (!IsFrameRequested()) {
        return false;
    }
    HandDrivenVsync::Get()->Answer();
    return true;
}

void EngineFixture::FinishDrawing() {
    QORRendererThread::Instance()->Start({});
    std::promise<void> done;
    // Runs behind the draws already queued. No UI task runs during the wait, which blocks this
    // thread.
    director_->ScheduleDraw([&] { done.set_value(); }, /*append=*/true);
    done.get_future().wait();
}

}  // namespace KIVO::QOR
