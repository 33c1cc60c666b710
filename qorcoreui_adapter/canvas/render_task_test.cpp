/*
 * Checks that resizing makes a task dirty, and how rectangles intersect.
 */
#include "qorcoreui_adapter/canvas/render_task.h"

#include "gtest/gtest.h"

namespace KIVO::QOR {

namespace {

class EmptyTask : public RenderTask {
    void OnRender(CanvasHolder&) override {}
};

}  // namespace

TEST(RenderTask, NewSizeMakesTaskDirtyAgain) {
    EmptyTask task;
    EXPECT_TRUE(task.IsDirty());
    // A new task is already dirty, so without this SetWidth would prove nothing.
    task.ResetDirty();
    task.SetWidth(100);
    EXPECT_TRUE(task.IsDirty());
}

TEST(RenderTask, IntersectRectTruncatesOnlyTheSize) {
    EXPECT_EQ(RenderTask::IntersectRect({0, 0, 10.7f, 10.7f}, {5.5f, 5.5f, 100, 100}),
              Rect(5.5f, 5.5f, 5, 5));
}

TEST(RenderTask, IntersectRectOfSeparateRectsHasNoSize) {
    // The raw size is 10 - 20 = -10 by 10 - 30 = -20.
    EXPECT_EQ(RenderTask::IntersectRect({0, 0, 10, 10}, {20, 30, 5, 5}), Rect(20, 30, 0, 0));
}

}  // namespace KIVO::QOR
