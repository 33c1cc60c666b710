#include <algorithm>

#include "gtest/gtest.h"
#include "qorcoreui/task/render_task_draw_cmd_list_layer.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/canvas/draw_cmd_list.h"
#include "qorcoreui_adapter/image/platform_bitmap.h"
#include "qorcoreui_adapter/paint/qor_paint.h"
#include "qorcoreui_adapter/paint/qor_path_skia.h"
#include "testing/task_layer.h"
#include "testing/window_fixture.h"

namespace KIVO::QOR {
namespace {

/// The render thread may still draw a frame while the test prepares the next one, as in a real
/// window.
struct OverlappingFrames : WindowFixture {
    OverlappingFrames() { framesOverlap_ = true; }
};

SkColor ColorOf(int frame) {
    return SkColorSetRGB(frame, 0, 255 - frame);
}

/// Records a path, an image and a text. The frame has to show them although the caller changes
/// `paint` for the next frame, and the path and the image are deleted at the end of this function.
void Record(DrawCmdList& list, QORPaint& paint, SkColor color) {
    list.ClearOpItems();
    CanvasHolder holder;
    holder.SetDrawCmdList(list);
    paint.SetColor(color);

    QORPathSkia path;
    path.GetSkiaPathRef().addCircle(10, 10, 10);
    holder.DrawPath(&path, paint);

    const StrongPtr<Media::PixelMap> map =
        Media::PixelMap::Create(
            {10, 10, Media::PixelFormat::BGRA_8888, Media::AlphaType::PREMULTIPLIED})
            .release();
    std::fill_n(reinterpret_cast<SkColor*>(map->GetPixels()), 10 * 10, color);
    const PlatformBitmap bitmap(map.Get());
    holder.DrawBitmap(&bitmap, 30, 0, paint);

    // The character is a filled rectangle.
    holder.DrawText(paint, u"\u2588", /*x=*/0, /*y=*/80, /*decoration=*/nullptr);
}

TEST_F(OverlappingFrames, FramesStayCorrectWhileTheNextIsPrepared) {
    constexpr int FRAMES = 100;
    received.keepsAll = true;
    DrawCmdList list;
    QORPaint paint;
    paint.SetTextSize(40);
    auto& recordingLayer = Testing::Add<Testing::TaskLayer<RenderTaskDrawCmdListLayer>>(
        root_, WHOLE, [&](auto& task) { task.SetDrawCmdList(&list); });
    std::unique_ptr<UILayer> layerOfFrame;
    for (int frame = 0; frame < FRAMES; ++frame) {
        Record(list, paint, ColorOf(frame));
        recordingLayer.SetRenderDirty();
        recordingLayer.Invalidate();
        // A new layer replaces and deletes that of the last frame.
        const auto color = Colors::RgbColor::FromArgbInt(ColorOf(frame));
        layerOfFrame.reset(
            &Testing::Add<Testing::ColorLayer>(root_, RectT<int>{50, 0, 10, 10}, color));
        ASSERT_TRUE(Tick());
    }
    FinishDrawing();

    ASSERT_EQ(received.count, FRAMES);
    for (int frame = 0; frame < FRAMES; ++frame) {
        // In the path, the image, the text and the layer of the frame.
        for (const auto& [x, y] : {std::pair{10, 10}, {35, 5}, {10, 70}, {55, 5}}) {
            ASSERT_EQ(received.all[frame].At(x, y), ColorOf(frame))
                << frame << " at " << x << ", " << y;
        }
    }
}

}  // namespace
}  // namespace KIVO::QOR
