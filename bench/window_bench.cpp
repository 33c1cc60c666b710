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

}  // namespace

int main() {
    SetGlobalLogLevel(Logger::WARN);
    SetGlobalTimeStampLog("/dev/null");  // windows write to this log
    const auto vsync = std::make_shared<Bench::Display>();
    VsyncScheduler::SetFactory([vsync] { return vsync; });
    const std::unique_ptr<ThreadLooper> looper = ThreadLooper::Create();

    Bench::Times first, oneTile, wholeScreen, uiThreadTimes;
    for (int round = 0; round < WINDOWS; ++round) {
        const auto content = std::make_unique<Content>();
        QORWindow window(/*density=*/3, /*windowType=*/0);
        window.CreateOutput(&CountFrame, WIDTH, HEIGHT, WIDTH, HEIGHT);
        window.SetContentLayout(content.get());
        window.NotifyUIFinish();
        first.Add([&] {
            window.LoadAndDraw(WIDTH, HEIGHT);
            Bench::FinishDrawing();
        });
        // Finishes what loading has left to do. Brings no new pixels.
        vsync->Tick();
        Bench::FinishDrawing();

        for (int i = 0; i < CHANGES; ++i) {
            oneTile.Add([&] {
                // Another tile each time, which gets a colour that no tile has.
                content->tiles[130 * i + round].background.SetColor(ColorOf(2000 + i));
                vsync->Tick();
                Bench::FinishDrawing();
            });
            wholeScreen.Add([&] {
                uiThreadTimes.Add([&] {
                    content->background.SetColor(ColorOf(i));
                    vsync->Tick();
                });
                Bench::FinishDrawing();
            });
        }
    }
    QORRendererThread::Instance()->Stop();
    if (g_frames != WINDOWS * (1 + 2 * CHANGES)) {
        std::printf("%d frames arrived, which is not one for each change\n", g_frames);
        return 1;
    }

    const auto report = [](const char* name, Bench::Times& part, Bench::Times& all, double goal) {
        std::printf("%-44s %8.0f / %8.0f us = %.3f (goal: below %.2f)\n", name,
                    part.MedianInMicroseconds(), all.MedianInMicroseconds(), Ratio(part, all),
                    goal);
    };
    report("one background changed / first frame", oneTile, first, 0.1);
    report("UI thread held / frame of the whole screen", uiThreadTimes, wholeScreen, 0.25);
}
