#include "qorcoreui/task/boundary.h"

#include "gtest/gtest.h"
#include "qorcoreui/task/render_task_clip_begin_layer.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/paint/qor_path.h"
#include "testing/raster.h"

namespace KIVO::QOR {
namespace {

std::shared_ptr<QORPath> Oval(const Rect& rect) {
    std::shared_ptr<QORPath> path(QORPath::CreateQORPath());
    path->AddOval(rect, QORPath::Direction::CLOCKWISE);
    return path;
}

TEST(Boundary, ClipsToItsShape) {
    const Rect rect(10, 10, 20, 20);
    struct Case {
        const char* name;
        std::shared_ptr<Boundary> boundary;
        bool fillsCorners;  // of the rectangle
    };
    for (const Case& c : {
             Case{"rect", std::make_shared<RectBoundary>(rect), true},
             {"circle", std::make_shared<CircleBoundary>(20.0f, 20.0f, /*radius=*/10.0f), false},
             {"round rect", std::make_shared<RoundRectBoundary>(rect, 8.0f, 8.0f), false},
             {"round rect without radius", std::make_shared<RoundRectBoundary>(rect, 0.0f, 0.0f),
              true},
             {"path", std::make_shared<PathBoundary>(Oval(rect)), false},
         }) {
        Testing::Raster raster(40, 40);
        CanvasHolder holder(&raster.GetCanvas());
        EXPECT_TRUE(c.boundary->ClipBoundary(holder));
        EXPECT_EQ(raster->getSaveCount(), 2) << c.name;  // Skia counts from 1
        holder.DrawColor(SK_ColorRED, SkBlendMode::kSrc);
        EXPECT_EQ(raster.At(20, 20), SK_ColorRED) << c.name;
        EXPECT_EQ(raster.At(10, 10) == SK_ColorRED, c.fillsCorners) << c.name;
        EXPECT_EQ(raster.At(5, 20), SK_ColorTRANSPARENT) << c.name;
    }
}

TEST(Boundary, PathBoundaryWithoutPathDoesNotClip) {
    CanvasHolder holder;
    EXPECT_FALSE(PathBoundary(nullptr).ClipBoundary(holder));
    EXPECT_EQ(holder.GetSaveCount(), 0);
}

TEST(Boundary, ClipBeginLayerSavesOnceEvenWithoutShape) {
    const std::shared_ptr<Boundary> boundaries[] = {
        nullptr,
        std::make_shared<PathBoundary>(nullptr),  // without a path, there is no shape
        std::make_shared<RectBoundary>(Rect(0, 0, 1, 1)),
    };
    for (const std::shared_ptr<Boundary>& boundary : boundaries) {
        RenderTaskClipBeginLayer task;
        task.SetBoundary(boundary);
        CanvasHolder holder;
        task.Render(holder);
        EXPECT_EQ(holder.GetSaveCount(), 1);  // a holder that records counts from 0
    }
}

}  // namespace
}  // namespace KIVO::QOR
