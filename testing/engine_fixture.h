#pragma once

#include <chrono>
#include <memory>

#include "gtest/gtest.h"
#include "qorcoreui_adapter/thread/qor_ui_director.h"

namespace KIVO::QOR {

/// The engine, driven by hand. The test's own thread is the UI thread; its tasks run when the test
/// says so. The clocks stand until the test moves them, that of the day at 10:00 UTC on a
/// Wednesday, and the display ticks when the test ticks.
///
///     using TimerTest = EngineFixture;
///     TEST_F(TimerTest, FiresWithTheFirstTickAfterItsInterval) { ... Tick(); ... }
class EngineFixture : public testing::Test {
protected:
    static constexpr std::chrono::milliseconds FRAME{16};

    EngineFixture();
    ~EngineFixture() override;

    QORUIDirector& Director() { return *director_; }

    /// Runs what was posted to the UI thread and is due.
    void RunTasks();
    /// Moves the clock, and runs what comes due.
    void Advance(std::chrono::nanoseconds time);

    /// What the display does when the engine asks for a frame.
    enum class Display { WAITS_FOR_TICK, ANSWERS_AT_ONCE, REFUSES };
    void SetDisplay(Display display);

    bool IsFrameRequested() const;
    /// Moves the clock and answers the engine's request for a frame. False when there is none.
    bool Tick(std::chrono::nanoseconds time = FRAME);

    /// Waits until the render thread, started when it does not run, has run what was posted to it.
    void FinishDrawing();

private:
    class HandDrivenVsync;

    std::unique_ptr<ThreadLooper> looper_;
    QORUIDirector* director_;
};

}  // namespace KIVO::QOR
