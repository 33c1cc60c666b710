// What a style costs a check box for properties that no table names, against the bare lookups of
// its rows; and whether applying one again and again keeps any memory.
#include <memory>
#include <string>
#include <thread>
#include <unordered_map>
#include <vector>

#include "base/logger.h"
#include "bench/bytes_in_use.h"
#include "bench/times.h"
#include "benchmark/benchmark.h"
#include "qor/component/ui_component_container.h"
#include "qor/component/window_scene_manager.h"
#include "qor/style/ui_style_properties.h"
#include "qor/widget/button/ui_checkbox.h"
#include "qorcoreui/scene/render_target.h"
#include "qorcoreui_adapter/surface/native_window_to_java_win32.h"
#include "qorcoreui_adapter/thread/thread_looper.h"

namespace KIVO::QOR::UIStyles {

namespace {

using Bench::Times;

/// A check box in a window that has been laid out.
struct Screen {
    static constexpr int SIZE = 300;

    Screen() {
        target.Init();
        root.SetWidth(MATCH_PARENT);
        root.SetHeight(MATCH_PARENT);
        manager = root.CreateWindowSceneManager(SIZE, SIZE, 3, 0, 0, 0);
        manager->InitUIData();
        manager->SetRenderTarget(&target);
        manager->SetUIRoot(&root);
        box.SetText(u"Choice");
        root.AddComponent(&box);
        manager->DoTraverseHierarchy();
    }

    NativeWindowToJavaWin32 window{+[](const uint8_t*, int, int, int, int, int, int) {}, SIZE, SIZE,
                                   SIZE, SIZE};
    RenderTarget target{reinterpret_cast<unsigned long>(&window)};
    UIComponentContainer root;
    WindowSceneManager* manager;
    UICheckbox box;
};

template <typename... Classes>
std::vector<std::string> RowNames() {
    std::vector<std::string> names;
    const auto add = [&](const auto& table) {
        for (const auto& row : table) {
            names.push_back(row.first);
        }
    };
    (add(UIStyleProperties<Classes>::attrMethodMap_), ...);
    return names;
}

/// The same properties in a style and in a plain map.
struct Unknown {
    explicit Unknown(int count) {
        for (int i = 0; i < count; ++i) {
            const std::string name = std::string("unknown_").append(std::to_string(i));
            map[name] = std::make_shared<UIValue>(i);
            style->SetPropertyValue(name, map[name]);
        }
    }

    std::shared_ptr<UIStyle> style = std::make_shared<UIStyle>(u"unknown");
    std::unordered_map<std::string, std::shared_ptr<UIValue>> map;
};

void UnknownProperties(benchmark::State& state) {
    constexpr int ROUNDS = 100;
    Screen screen;
    const auto names = RowNames<UIComponent, UIText, UIAbsButton, UICheckbox>();
    const Unknown hundred(100);
    const Unknown tenThousand(10'000);
    const auto apply = [&](const Unknown& unknown) {
        for (int i = 0; i < ROUNDS; ++i) {
            screen.box.ApplyStyle(unknown.style);
        }
    };
    Times bare, few, many;
    for (auto _ : state) {
        bare.Add([&] {
            for (int i = 0; i < ROUNDS; ++i) {
                for (const std::string& name : names) {
                    benchmark::DoNotOptimize(hundred.map.find(name));
                }
            }
        });
        few.Add([&] { apply(hundred); });
        many.Add([&] { apply(tenThousand); });
    }
    state.counters["lookups"] = static_cast<double>(names.size());
    state.counters["100_us"] = few.MedianInMicroseconds() / ROUNDS;
    state.counters["100/bare"] = few.MedianInMicroseconds() / bare.MedianInMicroseconds();
    state.counters["10000/100"] = many.MedianInMicroseconds() / few.MedianInMicroseconds();
    state.counters["asks_for_frame"] = screen.root.NeedLayout() || screen.root.IsRedrawRequested();
}
BENCHMARK(UnknownProperties)->Unit(benchmark::kMillisecond);

void AppliedAgainAndAgain(benchmark::State& state) {
    Screen screen;
    const auto element =
        std::make_shared<UIValue>(std::shared_ptr<Element>(std::make_shared<ShapeElement>()));
    const auto style = std::make_shared<UIStyle>(u"look");
    style->SetPropertyValue("text_font", std::make_shared<UIValue>(u"serif"));
    style->SetPropertyValue("background_element", element);
    style->SetPropertyValue("element_left", element);
    style->SetPropertyValue("margin", std::make_shared<UIValue>(4));
    screen.box.ApplyStyle(style);

    const auto before = static_cast<double>(Bench::BytesInUse());
    for (auto _ : state) {
        screen.box.ApplyStyle(style);
    }
    state.counters["bytes_kept"] = static_cast<double>(Bench::BytesInUse()) - before;
}
BENCHMARK(AppliedAgainAndAgain)->Iterations(100'000)->Unit(benchmark::kMicrosecond);

}  // namespace

}  // namespace KIVO::QOR::UIStyles

int main(int argc, char** argv) {
    KIVO::QOR::SetGlobalLogLevel(KIVO::QOR::Logger::WARN);
    const auto looper = KIVO::QOR::ThreadLooper::Create();  // components ask this thread for frames
    // Until a process has had a second thread, the C library locks and counts without atomics.
    std::thread([] {}).join();
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
