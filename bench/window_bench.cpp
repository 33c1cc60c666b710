// Measures the frames of a window with 1,000 components that have rounded backgrounds.

#include <array>
#include <cstdio>

#include "base/logger.h"
#include "base/time_stamp_logger.h"
#include "bench/components.h"
#include "bench/display.h"
#include "bench/finish_drawing.h"
#include "bench/times.h"
#include "qor/component/ui_component_container.h"
#include "qorcoreui_adapter/thread/qor_renderer_thread.h"
#include "qorcoreui_adapter/thread/qor_ui_director.h"
#include "qorcoreui_adapter/thread/vsync_scheduler.h"
#include "qorwindow/qor_window.h"

using namespace KIVO::QOR;

namespace {

constexpr int WIDTH = 1080;
constexpr int HEIGHT = 2340;
constexpr int COLUMNS = 20;
constexpr int ROWS = 50;
constexpr int WINDOWS = 9;
constexpr int CHANGES = 7;  // in each window

/// Returns an opaque colour, which is different for each number.
Colors::RgbColor ColorOf(unsigned number) {
    // A large odd factor spreads the numbers over all colours.
    return Colors::RgbColor::FromArgbInt(0xFF000000 | (number + 1) * 2654435761u);
}

struct Content : UIComponentContainer {
    struct Tile {
        ShapeElement background;
        UIComponent component;
    };

    Content() {
        Bench::FillParent(*this);
        background.SetColor(Colors::RgbPalette::White());
        SetBackground(&background);
        for (int i = 0; i < COLUMNS * ROWS; ++i) {
            auto& [shape, component] = tiles[i];
            shape.SetColor(ColorOf(i));
            shape.SetCornerRadius(12);
            component.SetBackground(&shape);
            Bench::Place(component, {i % COLUMNS * WIDTH / COLUMNS, i / COLUMNS * HEIGHT / ROWS,
                                     WIDTH / COLUMNS - 4, HEIGHT / ROWS - 4});
            AddComponent(&component);
        }
    }

    ShapeElement background;
    std::array<Tile, COLUMNS * ROWS> tiles;
};

int g_frames = 0;

void CountFrame(const uint8_t*, int, int, int, int, int, int) {
    ++g_frames;
}

struct Results {
    Bench::Times firstFrame;
    Bench::Times oneTile;      // frames after the colour of one tile has changed
    Bench::Times wholeScreen;  // frames after the colour behind all tiles has changed
    Bench::Times uiThread;     // the part of `wholeScreen` that holds the UI thread
};

/// Opens a window. Then changes the colour of a tile, and the one behind all tiles, CHANGES times.
/// `round` is the number of the window.
void MeasureWindow(Bench::Display& display, int round, Results& results) {
    const auto content = std::make_unique<Content>();
    QORWindow window(/*density=*/3, /*windowType=*/0);
    window.CreateOutput(&CountFrame, WIDTH, HEIGHT, WIDTH, HEIGHT);
    window.SetContentLayout(content.get());
    window.NotifyUIFinish();
    results.firstFrame.Add([&] {
        window.LoadAndDraw(WIDTH, HEIGHT);
        Bench::FinishDrawing();
    });
    // Finishes what loading has left to do. Brings no new pixels.
    display.Tick();
    Bench::FinishDrawing();

    for (int i = 0; i < CHANGES; ++i) {
        results.oneTile.Add([&] {
            // Another tile each time, which gets a colour that no tile has.
            content->tiles[130 * i + round].background.SetColor(ColorOf(2000 + i));
            display.Tick();
            Bench::FinishDrawing();
        });
        results.wholeScreen.Add([&] {
            results.uiThread.Add([&] {
                content->background.SetColor(ColorOf(i));
                display.Tick();
            });
            Bench::FinishDrawing();
        });
    }
}

/// Prints both medians and their ratio.
void Report(const char* name, Bench::Times& times, Bench::Times& reference, double goal) {
    std::printf("%-44s %8.0f / %8.0f us = %.3f (goal: below %.2f)\n", name,
                times.MedianInMicroseconds(), reference.MedianInMicroseconds(),
                Ratio(times, reference), goal);
}

}  // namespace

int main() {
    SetGlobalLogLevel(Logger::WARN);
    SetGlobalTimeStampLog("/dev/null");  // windows write to this log
    const auto display = std::make_shared<Bench::Display>();
    VsyncScheduler::SetFactory([display] { return display; });
    const std::unique_ptr<ThreadLooper> looper = ThreadLooper::Create();

    Results results;
    for (int round = 0; round < WINDOWS; ++round) {
        MeasureWindow(*display, round, results);
    }
    QORRendererThread::Instance()->Stop();
    if (g_frames != WINDOWS * (1 + 2 * CHANGES)) {
        std::printf("%d frames arrived, which is not one for each change\n", g_frames);
        return 1;
    }

    Report("one background changed / first frame", results.oneTile, results.firstFrame, 0.1);
    Report("UI thread held / frame of the whole screen", results.uiThread, results.wholeScreen,
           0.25);
}
