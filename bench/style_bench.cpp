// Measures how long a check box takes to apply a style of which it knows no property. For
// comparison, looks up each property that a check box knows in a plain map. Also measures whether
// applying a style again and again takes more and more memory.
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "bench/bytes_in_use.h"
#include "bench/components.h"
#include "bench/output.h"
#include "bench/run.h"
#include "bench/times.h"
#include "benchmark/benchmark.h"
#include "qor/component/ui_component_container.h"
#include "qor/component/window_scene_manager.h"
#include "qor/style/ui_style_properties.h"
#include "qor/widget/button/ui_checkbox.h"

namespace KIVO::QOR::UIStyles {

namespace {

using Bench::Times;

/// A check box in a window that has been laid out.
struct Screen {
    static constexpr int SIZE = 300;

    Screen() {
        Bench::FillParent(root);
        manager = Bench::CreateScene(root, output);
        box.SetText(u"Choice");
        root.AddComponent(&box);
        manager->DoTraverseHierarchy();
    }

    Bench::Output output{SIZE, SIZE};
    UIComponentContainer root;
    WindowSceneManager* manager;
    UICheckbox box;
};

/// Returns the names of all properties in the tables of these classes.
template <typename... Classes>
std::vector<std::string> PropertyNames() {
    std::vector<std::string> names;
    const auto add = [&](const auto& table) {
        for (const auto& row : table) {
            names.push_back(row.first);
        }
    };
    (add(UIStyleProperties<Classes>::attrMethodMap_), ...);
    return names;
}

/// A style with `count` properties that no component has, and a plain map with the same properties.
struct UnknownStyle {
    explicit UnknownStyle(int count) {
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
    const auto names = PropertyNames<UIComponent, UIText, UIAbsButton, UICheckbox>();
    const UnknownStyle hundred(100);
    const UnknownStyle tenThousand(10'000);
    const auto apply = [&](const UnknownStyle& unknown) {
        for (int i = 0; i < ROUNDS; ++i) {
            screen.box.ApplyStyle(unknown.style);
        }
    };
    Times bare;  // only the lookups, in a plain map
    Times few;   // with `hundred`
    Times many;  // with `tenThousand`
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
    // How many properties a check box knows, and so looks up in each style.
    state.counters["lookups"] = static_cast<double>(names.size());
    // The time to apply the style with 100 properties: in microseconds, and as a multiple of the
    // bare lookups.
    state.counters["100_us"] = few.MedianInMicroseconds() / ROUNDS;
    state.counters["100/bare"] = Ratio(few, bare);
    // How much longer a style with 10,000 properties takes.
    state.counters["10000/100"] = Ratio(many, few);
    // 1 if these styles, which change nothing, have requested a layout or a redraw.
    state.counters["asks_for_frame"] = screen.root.NeedLayout() || screen.root.IsRedrawRequested();
}
BENCHMARK(UnknownProperties)->Unit(benchmark::kMillisecond);

void RepeatedApplyStyle(benchmark::State& state) {
    Screen screen;
    const auto element =
        std::make_shared<UIValue>(std::shared_ptr<Element>(std::make_shared<ShapeElement>()));
    const auto style = std::make_shared<UIStyle>(u"look");
    style->SetPropertyValue("text_font", std::make_shared<UIValue>(u"serif"));
    style->SetPropertyValue("background_element", element);
    style->SetPropertyValue("element_left", element);
    style->SetPropertyValue("margin", std::make_shared<UIValue>(4));
    screen.box.ApplyStyle(style);

    state.counters["bytes_kept"] = Bench::MeasureGrowth([&] {
        for (auto _ : state) {
            screen.box.ApplyStyle(style);
        }
    });
}
BENCHMARK(RepeatedApplyStyle)->Iterations(100'000)->Unit(benchmark::kMicrosecond);

}  // namespace

}  // namespace KIVO::QOR::UIStyles

int main(int argc, char** argv) {
    KIVO::QOR::Bench::MakeProcessMultithreaded();
    KIVO::QOR::Bench::RunAsUIThread(argc, argv);
}
