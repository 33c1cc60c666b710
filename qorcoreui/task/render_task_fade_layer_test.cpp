#include "qorcoreui/task/render_task_fade_layer.h"

#include "gtest/gtest.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "testing/raster.h"

namespace KIVO::QOR {
namespace {

TEST(RenderTaskFadeLayer, ColourFadesOutInwardsFromEachEdge) {
    struct Case {
        int left, top, right, bottom;
        SkIPoint outer;
        SkIPoint inner;
        SkIPoint untouched;
    };
    RenderTaskFadeLayer task;
    task.SetWidth(100);
    task.SetHeight(40);
    task.SetColor(Colors::RgbPalette::Red());
    for (const Case& c : {
             Case{10, 0, 0, 0, {0, 20}, {9, 20}, {10, 20}},
             {0, 10, 0, 0, {50, 0}, {50, 9}, {50, 10}},
             {0, 0, 10, 0, {99, 20}, {90, 20}, {89, 20}},
             {0, 0, 0, 10, {50, 39}, {50, 30}, {50, 29}},
         }) {
        task.SetFadeEdges(c.left, c.top, c.right, c.bottom);
        Testing::Raster raster(100, 40);
        CanvasHolder holder(&raster.GetCanvas());
        task.Render(holder);
        // The centres of the outer and the inner pixel are at 5 and at 95 % of the fade.
        EXPECT_NEAR(SkColorGetA(raster.At(c.outer.x(), c.outer.y())), 0.95 * 255, 3);
        EXPECT_NEAR(SkColorGetA(raster.At(c.inner.x(), c.inner.y())), 0.05 * 255, 3);
        EXPECT_EQ(raster.At(c.untouched.x(), c.untouched.y()), SK_ColorTRANSPARENT);
    }
}

}  // namespace
}  // namespace KIVO::QOR
