/*
 * Draws small images through the task and reads back single pixels. NewMap writes the column and
 * row of a pixel into its colour, so one colour read from the raster tells which part of the image
 * landed there. A test gives the task an image and placement rules, then calls Draw. The task
 * keeps only a pointer, so the bitmap has to live until Draw has returned. The last two tests read
 * the log instead of pixels.
 */
#include "qorcoreui/task/render_task_image_layer.h"

#include "gmock/gmock.h"
#include "qorcoreui/task/scale_mode_calculater.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/image/platform_bitmap.h"
#include "testing/capture_log.h"
#include "testing/raster.h"

namespace KIVO::QOR {
namespace {

using ::testing::HasSubstr;

/// Returns the colour of a pixel of NewMap: its x is the red, and its y the green.
SkColor ColorOfPixel(int x, int y) {
    // Columns and rows have to stay below 256 to fit into a colour channel. The largest map here
    // is 40 by 30.
    return SkColorSetRGB(x, y, 0);
}

/// Creates an image in which each pixel has another colour, see ColorOfPixel.
StrongPtr<Media::PixelMap> NewMap(int width, int height) {
    StrongPtr<Media::PixelMap> map =
        Media::PixelMap::Create(
            {width, height, Media::PixelFormat::BGRA_8888, Media::AlphaType::OPAQUE})
            .release();
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            // Rows are stepped by GetRowBytes, because a row may take more memory than its pixels
            // need. In BGRA order, byte 1 is the green, 2 the red and 3 the alpha.
            uint8_t* pixel = map->GetPixels() + y * map->GetRowBytes() + x * 4;
            pixel[1] = static_cast<uint8_t>(y);
            pixel[2] = static_cast<uint8_t>(x);
            pixel[3] = 255;
        }
    }
    return map;
}

class RenderTaskImageLayerTest : public ::testing::Test {
protected:
    static constexpr int AREA_SIZE = 20;

    RenderTaskImageLayerTest() {
        task_.SetWidth(AREA_SIZE);
        task_.SetHeight(AREA_SIZE);
    }

    void Draw(Testing::Raster& raster) {
        CanvasHolder holder(&raster.GetCanvas());
        // Goes through Render, since OnRender is protected. The raster may be larger than the
        // task, which lets a test look beyond the area.
        task_.Render(holder);
    }

    RenderTaskImageLayer task_;
};

TEST_F(RenderTaskImageLayerTest, GravityChoosesVisiblePartOfLargeImage) {
    using Task = RenderTaskImageLayer;
    constexpr int BOTH = Task::HORIZONTAL_GRAVITY | Task::VERTICAL_GRAVITY;
    struct Case {
        int direction;
        int gravity;
        int x;  // the pixel of the image that is drawn at (0, 0)
        int y;
    };
    // The image is larger than the task by 10 pixels.
    const PlatformBitmap image(NewMap(30, 30).Get());
    // Without a scale mode, Align puts the centred image at (20 - 30) / 2 = -5, so its pixel 5
    // shows at 0. RIGHT and BOTTOM give 20 - 30 = -10, which shows pixel 10.
    task_.SetImage(&image);
    for (const Case& c : {
             Case{BOTH, ImageGravity::CENTER, 5, 5},
             {BOTH, ImageGravity::RIGHT | ImageGravity::BOTTOM, 10, 10},
             {BOTH, ImageGravity::LEFT | ImageGravity::TOP, 0, 0},
             // Horizontally, the gravity has no effect. The image is centred.
             {Task::VERTICAL_GRAVITY, ImageGravity::LEFT | ImageGravity::TOP, 5, 0},
         }) {
        task_.SetClipDirection(c.direction);
        task_.SetClipGravity(c.gravity);
        // A new raster for each case keeps the pixels of the case before out of the result.
        Testing::Raster raster(20, 20);
        Draw(raster);
        EXPECT_EQ(raster.At(0, 0), ColorOfPixel(c.x, c.y)) << c.direction << ' ' << c.gravity;
    }
}

TEST_F(RenderTaskImageLayerTest, CentredImageIsDrawnAtWholePixels) {
    // The image is smaller than the area, so none of these modes scales it. Its exact place would
    // be (6.5, 7.5).
    constexpr int WIDTH = 7;
    constexpr int HEIGHT = 5;
    // Integer division drops the half, as in Align: 13 / 2 is 6, and 15 / 2 below is 7.
    constexpr int LEFT = (AREA_SIZE - WIDTH) / 2;
    constexpr int TOP = (AREA_SIZE - HEIGHT) / 2;
    const PlatformBitmap image(NewMap(WIDTH, HEIGHT).Get());
    task_.SetImage(&image);
    for (const int mode : {ScaleModeCalculater::NONE, ScaleModeCalculater::CENTER,
                           ScaleModeCalculater::CENTER_INSIDE}) {
        task_.SetScaleMode(mode);
        Testing::Raster raster(AREA_SIZE, AREA_SIZE);
        Draw(raster);
        // At a left edge of 6.5, smooth filtering could blend the edge pixels with their
        // surroundings, and the exact colours below would not match.
        EXPECT_EQ(raster.At(LEFT - 1, TOP), SK_ColorTRANSPARENT) << mode;
        EXPECT_EQ(raster.At(LEFT, TOP), ColorOfPixel(0, 0)) << mode;
        EXPECT_EQ(raster.At(LEFT + WIDTH - 1, TOP + HEIGHT - 1),
                  ColorOfPixel(WIDTH - 1, HEIGHT - 1))
            << mode;
    }
}

TEST_F(RenderTaskImageLayerTest, ClippedImageHasRoundedCorners) {
    const PlatformBitmap image(NewMap(40, 20).Get());
    task_.SetImage(&image);
    // The height fits at scale 1, so the image starts at (20 - 40) / 2 = -10.
    task_.SetScaleMode(ScaleModeCalculater::CENTER_CROP);  // shows the columns 10 to 29
    const BorderRadius radius{8, 8};
    task_.SetCornerRadii({radius, radius, radius, radius});
    // The raster is twice as wide as the area, so that column 20 reveals whether the image is cut
    // off at the area's edge.
    Testing::Raster raster(40, 20);
    Draw(raster);
    EXPECT_EQ(raster.At(0, 0), SK_ColorTRANSPARENT);
    // Row 10 lies between the corners, which take up the rows 0 to 7 and 12 to 19, so the image
    // reaches both edges here.
    EXPECT_EQ(raster.At(0, 10), ColorOfPixel(10, 10));
    EXPECT_EQ(raster.At(19, 10), ColorOfPixel(29, 10));
    EXPECT_EQ(raster.At(20, 10), SK_ColorTRANSPARENT);
}

TEST_F(RenderTaskImageLayerTest, MissingImageIsLoggedButNoError) {
    Testing::Raster raster(1, 1);
    const std::string log = CaptureLog([&] { Draw(raster); });
    EXPECT_THAT(log, HasSubstr("RenderTaskImageLayerAccelerate::OnRender() Image is Null"));
    EXPECT_THAT(log, Not(HasSubstr("[ERROR]")));
}

TEST_F(RenderTaskImageLayerTest, EmptyBitmapIsNoError) {
    ::testing::internal::CaptureStdout();
    Testing::Raster raster(1, 1);
    PlatformBitmap image(NewMap(1, 1).Get());
    // OnRender reports lost pixels only if the image had some when the call began. Here they go
    // before Draw, not during it.
    image.SetPixelMap(nullptr);
    task_.SetImage(&image);
    Draw(raster);
    EXPECT_THAT(::testing::internal::GetCapturedStdout(), Not(HasSubstr("[ERROR]")));
}

}  // namespace
}  // namespace KIVO::QOR
