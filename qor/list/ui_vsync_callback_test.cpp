/*
 * Checks that a posted task runs once, can post itself again, and can be cancelled or destroyed.
 * The tests drive the frames with Tick and count the runs in runs_, which belongs to the fixture,
 * so that the count outlives a destroyed task.
 */
#include "qor/list/ui_vsync_callback.h"

#include <functional>
#include <memory>

#include "base/call_if_set.h"
#include "testing/engine_fixture.h"

namespace KIVO::QOR {
namespace {

class FrameTask : public EngineFixture {
protected:
    struct Task : UIVsyncCallback {
        explicit Task(int& runs) : runs(runs) {}
        void OnVsync(long long /*timestampNs*/) override {
            ++runs;
            CallIfSet(onRun);
        }
        int& runs;
        std::function<void()> onRun;
    };

    FrameTask() { Director().SetFrameEnabled(true); }

    // Declared before task_, which binds a reference to it and is destroyed first.
    int runs_ = 0;
    std::unique_ptr<Task> task_ = std::make_unique<Task>(runs_);
};

TEST_F(FrameTask, RunsOnceForTwoPosts) {
    task_->Post(/*force=*/false);
    task_->Post(/*force=*/false);
    ASSERT_TRUE(Tick());
    EXPECT_EQ(runs_, 1);
    EXPECT_FALSE(task_->IsPosted());
    EXPECT_FALSE(IsFrameRequested());
}

TEST_F(FrameTask, PostedWhileRunningRunsAgainInTheNextFrame) {
    task_->onRun = [this] {
        if (runs_ == 1) {
            task_->Post(/*force=*/false);
        }
    };
    task_->Post(/*force=*/false);
    ASSERT_TRUE(Tick());
    EXPECT_EQ(runs_, 1);
    ASSERT_TRUE(Tick());
    EXPECT_EQ(runs_, 2);
    EXPECT_FALSE(task_->IsPosted());
    EXPECT_FALSE(IsFrameRequested());
}

TEST_F(FrameTask, DoesNotRunAfterCancelling) {
    task_->Post(/*force=*/false);
    EXPECT_TRUE(task_->UnRegister());
    EXPECT_FALSE(task_->UnRegister());
    // Post has already scheduled the frame, and cancelling only unregisters the callback, so the
    // frame still comes.
    ASSERT_TRUE(Tick());
    EXPECT_EQ(runs_, 0);
}

TEST_F(FrameTask, MayDestroyItselfAndAnotherPostedTask) {
    auto other = std::make_unique<Task>(runs_);
    task_->onRun = [&] {
        other.reset();
        // Comes last, since it destroys onRun, which holds the captures of this lambda.
        task_.reset();
    };
    task_->Post(/*force=*/false);
    other->Post(/*force=*/false);
    ASSERT_TRUE(Tick());
    EXPECT_EQ(runs_, 1);
    EXPECT_EQ(Director().GetVsyncCallbackCount(VsyncCallback::CallbackType::ANIMATION), 0u);
}

}  // namespace
}  // namespace KIVO::QOR
