#include "qorcoreui_adapter/surface/surface.h"

#include <malloc.h>
#include <unistd.h>

#include <cstdint>
#include <fstream>
#include <random>
#include <string>
#include <utility>
#include <vector>

#include "gmock/gmock.h"
#include "qorcoreui_adapter/surface/native_window_to_java_win32.h"
#include "qorcoreui_adapter/surface/scale_render_buffer.h"
#include "qorcoreui_adapter/surface/surface_raster.h"

namespace KIVO::QOR {

namespace {

struct Frame {
    const uint8_t* pixels;
    RectT<int> size;
    RectT<int> dirty;
};

/// The frames that the host has received.
std::vector<Frame> frames;

void KeepFrame(const uint8_t* pixels, int width, int height, int x, int y, int w, int h) {
    frames.push_back({pixels, {0, 0, width, height}, {x, y, w, h}});
}

/// Returns how much memory the process takes up.
size_t GetResidentBytes() {
    size_t allPages = 0;
    size_t residentPages = 0;
    std::ifstream("/proc/self/statm") >> allPages >> residentPages;
    return residentPages * sysconf(_SC_PAGESIZE);
}

/// A window of 100 x 100 pixels and its surface.
class SurfaceTest : public testing::Test {
protected:
    SurfaceTest() { frames.clear(); }
    ~SurfaceTest() override { SetScale(1); }

    static void SetScale(float scale) {
        ScaleRenderBuffer::GetInstance().scaleX = scale;
        ScaleRenderBuffer::GetInstance().scaleY = scale;
    }

    /// Passes a frame in which `rect` has changed to the window. Returns the rectangles that the
    /// host receives.
    std::vector<RectT<int>> Swap(const RectT<int>& rect) {
        frames.clear();
        const uint8_t pixel = 0;  // one is enough: nobody reads the pixels
        window_.SwapBuffers(&pixel, 100, 100, rect.x, rect.y, rect.width, rect.height);
        std::vector<RectT<int>> sent;
        for (const Frame& frame : frames) {
            sent.push_back(frame.dirty);
        }
        return sent;
    }

    /// Passes a frame without a change to the window. Returns whether the host receives it. The
    /// host should receive one such frame, with the whole output, after a frame in which only a
    /// part of the output has changed.
    bool UnchangedFrameIsSent() { return !Swap({}).empty(); }

    std::unique_ptr<Surface> MakeSurface(NativeWindow& window) {
        return std::unique_ptr<Surface>(CreateSurface(reinterpret_cast<unsigned long>(&window)));
    }

    NativeWindowToJavaWin32 window_{&KeepFrame, /*surfaceWidth=*/100, /*surfaceHeight=*/100,
                                    /*outputWidth=*/100, /*outputHeight=*/100};
};

}  // namespace

TEST_F(SurfaceTest, FrameReachesHostWithDirtyRectangle) {
    const std::unique_ptr<Surface> surface = MakeSurface(window_);

    surface->MergeDirty({10, 10, 20, 20});
    surface->SaveFrameDirty();
    PlatformCanvas* canvas = surface->AcquireCanvas();
    ASSERT_NE(canvas, nullptr);
    surface->BeginFrame();
    canvas->DrawColor(0xFF102030, SkBlendMode::kSrc);
    surface->SwapBuffers();

    ASSERT_EQ(frames.size(), 1u);
    EXPECT_EQ(frames[0].size, RectT<int>(0, 0, 100, 100));
    EXPECT_EQ(frames[0].dirty, RectT<int>(10, 10, 20, 20));
    EXPECT_THAT(std::vector<int>(frames[0].pixels, frames[0].pixels + 4),
                testing::ElementsAre(0x30, 0x20, 0x10, 0xFF));  // blue, green, red, alpha
}

TEST_F(SurfaceTest, IsNullWithoutWindow) {
    EXPECT_EQ(CreateSurface(0), nullptr);
}

TEST_F(SurfaceTest, NewSurfaceSendsWholeOutputOnce) {
    const std::unique_ptr<Surface> surface = MakeSurface(window_);
    surface->SwapBuffers();
    surface->SwapBuffers();

    ASSERT_EQ(frames.size(), 1u);
    EXPECT_EQ(frames[0].dirty, RectT<int>(0, 0, 100, 100));
}

TEST_F(SurfaceTest, CanvasDrawsOnNewPixelsAfterReplacement) {
    SurfaceRaster surface(window_);
    surface.CreateRasterSurface();
    PlatformCanvas* canvas = surface.AcquireCanvas();

    surface.CreateRasterSurface();  // replaces the pixels

    EXPECT_EQ(surface.AcquireCanvas(), canvas);
    canvas->DrawColor(SK_ColorWHITE, SkBlendMode::kSrc);
    surface.SwapBuffers();
    ASSERT_EQ(frames.size(), 1u);
    EXPECT_EQ(frames[0].pixels[0], 0xFF);
}

TEST_F(SurfaceTest, ClosedWindowsTakeNoMemory) {
    // As in QORRendererThread, so that the heap keeps what is freed.
    mallopt(M_MMAP_THRESHOLD, 16 << 20);
    mallopt(M_TRIM_THRESHOLD, 32 << 20);
    struct FilledWindow {
        FilledWindow(int width, int height)
            : window(&KeepFrame, width, height, width, height), surface(window) {
            surface.CreateRasterSurface();
            surface.AcquireCanvas()->DrawColor(SK_ColorWHITE, SkBlendMode::kSrc);
        }

        NativeWindowToJavaWin32 window;
        SurfaceRaster surface;
    };
    const FilledWindow mainWindow(1080, 2340);
    const size_t before = GetResidentBytes();

    std::mt19937 random(1);
    std::vector<std::string> others;  // what the application allocates meanwhile, and keeps
    for (int i = 0; i < 100; ++i) {
        const int width = 100 + static_cast<int>(random() % 1500);
        const int height = 100 + static_cast<int>(random() % 1500);
        const FilledWindow closedSoon(width, height);
        others.emplace_back(1000, ' ');
    }
    constexpr size_t ALLOWED = 20 << 20;
    EXPECT_LT(GetResidentBytes(), before + ALLOWED);
}

TEST_F(SurfaceTest, InvalidSizeLeavesNoCanvasAndSendsNothing) {
    // 23171 * 23171 pixels of 4 bytes are the first square with more than 2 GiB.
    for (const auto& [width, height] :
         {std::pair(-1, 10), {0, 10}, {23171, 23171}, {0x7FFFFFFF, 0x7FFFFFFF}}) {
        NativeWindowToJavaWin32 window(&KeepFrame, width, height, width, height);
        testing::internal::CaptureStdout();
        const std::unique_ptr<Surface> surface = MakeSurface(window);
        const std::string log = testing::internal::GetCapturedStdout();
        const size_t error = log.find("[ERROR]");
        EXPECT_NE(error, std::string::npos);
        EXPECT_EQ(log.find("[ERROR]", error + 1), std::string::npos);  // only one

        EXPECT_EQ(surface->AcquireCanvas(), nullptr);
        surface->SwapBuffers();
        EXPECT_TRUE(frames.empty());
    }
}

TEST_F(SurfaceTest, DirtyRectanglesAreMergedAndClipped) {
    const std::unique_ptr<Surface> surface = MakeSurface(window_);
    surface->MergeDirty({-5, 10, 20, 20});
    // The rectangle is moved to the left edge, and not made narrower. More is then drawn than
    // necessary, which does no harm.
    EXPECT_EQ(surface->GetDirty(), RectT<int>(0, 10, 20, 20));

    surface->MergeDirty({50, 50, 0, 10});  // has no effect: it is empty
    surface->MergeDirty({90, 90, 20, 5});  // reaches beyond the right edge, which is at 100
    EXPECT_EQ(surface->GetDirty(), RectT<int>(0, 10, 100, 85));
}

TEST_F(SurfaceTest, SaveFrameDirtyBeginsNewDirtyRectangle) {
    const std::unique_ptr<Surface> surface = MakeSurface(window_);
    surface->MergeDirty({10, 20, 30, 40});
    surface->SaveFrameDirty();
    surface->MergeDirty({1, 2, 3, 4});
    EXPECT_EQ(surface->GetScreenDirty(), RectT<int>(10, 20, 30, 40));
    EXPECT_EQ(surface->GetDirty(), RectT<int>(1, 2, 3, 4));
}

TEST_F(SurfaceTest, SetDirtyClipsToSurface) {
    const std::unique_ptr<Surface> surface = MakeSurface(window_);
    surface->SetDirty(-10, 90, 30, 0x7FFFFFFF);
    EXPECT_EQ(surface->GetDirty(), RectT<int>(0, 90, 20, 10));
}

TEST_F(SurfaceTest, DirtyRectangleIsScaledToWholeOutputPixels) {
    const struct {
        float scale;
        RectT<int> scaled;
    } cases[] = {
        {1, {1, 1, 3, 3}},
        {2, {2, 2, 6, 6}},
        {1.5f, {1, 1, 5, 5}},  // from 1.5 to 6, so the output pixels 1 to 5
    };
    const std::unique_ptr<Surface> surface = MakeSurface(window_);
    for (const auto& [scale, scaled] : cases) {
        SetScale(scale);
        surface->SetDirty(1, 1, 3, 3);
        surface->SaveFrameDirty();
        surface->BeginFrame();
        EXPECT_EQ(surface->GetScreenDirty(), scaled);

        surface->SaveFrameDirty();
        surface->BeginFrame();
        EXPECT_TRUE(surface->GetScreenDirty().IsEmpty()) << "nothing has changed since";
    }
}

TEST_F(SurfaceTest, ScaledWidthBeyondIntBecomesLargestInt) {
    SetScale(2);
    const RectT<int> scaled =
        ScaleRenderBuffer::GetInstance().ToOutput({-1'000'000'000, 0, 2'000'000'000, 1});
    EXPECT_EQ(scaled, RectT<int>(-2'000'000'000, 0, 0x7FFFFFFF, 2));
}

TEST_F(SurfaceTest, ChangeIsClippedToOutput) {
    using testing::ElementsAre;
    using R = RectT<int>;
    // Each rectangle is x, y, width and height. The output has 100 x 100 pixels.
    EXPECT_THAT(Swap({10, 10, 20, 20}), ElementsAre(R(10, 10, 20, 20)));
    EXPECT_THAT(Swap({10, 10, 100, 20}), ElementsAre(R(10, 10, 90, 20)));
    EXPECT_THAT(Swap({10, 10, 90, 100}), ElementsAre(R(10, 10, 90, 90)));
    EXPECT_THAT(Swap({120, 0, 10, 10}), testing::IsEmpty());
}

TEST_F(SurfaceTest, UnchangedFrameSendsWholeOutputAfterPartialChange) {
    EXPECT_FALSE(UnchangedFrameIsSent()) << "nothing has changed yet";
    for (const RectT<int>& partial :
         {RectT<int>(10, 10, 20, 20), {10, 10, 100, 20}, {10, 10, 90, 100}}) {
        Swap(partial);
        EXPECT_TRUE(UnchangedFrameIsSent());
        EXPECT_FALSE(UnchangedFrameIsSent()) << "the whole output has just been sent";
    }
}

TEST_F(SurfaceTest, ChangeOutsideOutputDoesNotCompleteIt) {
    Swap({10, 10, 20, 20});
    Swap({120, 0, 10, 10});
    EXPECT_TRUE(UnchangedFrameIsSent());
}

// Hosts rely on this.
TEST_F(SurfaceTest, ChangeAtLeftEdgeCountsAsWholeOutput) {
    Swap({10, 10, 20, 20});
    Swap({0, 10, 20, 20});
    EXPECT_FALSE(UnchangedFrameIsSent());
}

}  // namespace KIVO::QOR
