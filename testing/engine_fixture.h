#pragma once

#include <chrono>
#include <memory>

#include "gtest/gtest.h"
#include "qorcoreui_adapter/thread/qor_ui_director.h"

namespace KIVO::QOR {

/// Runs the engine step by step. The test's own thread is the UI thread: its tasks run only during
/// RunTasks, Advance and Tick. The display ticks only when the test calls Tick. The clocks stand
/// still until the test moves them; the system clock is at 10:00 UTC on a Wednesday.
///
///     using TimerTest = EngineFixture;
///     TEST_F(TimerTest, FiresWithTheFirstTickAfterItsInterval) { ... Tick(); ... }
class EngineFixture : public testing::Test {
protected:
    static constexpr std::chrono::milliseconds FRAME{16};

    EngineFixture();
    ~EngineFixture() override;

    QORUIDirector& Director() { return *director_; }

    /// Runs the tasks of the UI thread that are due.
    void RunTasks();
    /// Moves the steady clock forward, and runs the tasks that are due then.
    void Advance(std::chrono::nanoseconds time);

    /// What the display does when the engine asks for a frame.
    enum class Display { WAITS_FOR_TICK, ANSWERS_AT_ONCE, REFUSES };
    void SetDisplay(Display display);

    bool IsFrameRequested() const;
    /// Like Advance, and then ticks if the engine has requested a frame. Returns whether there
    /// was a tick.
    bool Tick(std::chrono::nanoseconds time = FRAME);

    /// Waits until the render thread has run all its tasks. Starts it if it does not run.
    void FinishDrawing();

private:
    class HandDrivenVsync;

    std::unique_ptr<ThreadLooper> looper_;
    QORUIDirector* director_;
};

}  // namespace KIVO::QOR
