// Measures the layouts: many children against few, and a small change against the first layout.
#include <cstdio>
#include <deque>

#include "base/logger.h"
#include "bench/components.h"
#include "bench/run.h"
#include "bench/times.h"
#include "qor/component/window_scene_manager.h"
#include "qor/layout/table/ui_table_layout.h"
#include "qor/layout/tresk/ui_tresk_layout.h"
#include "qor/layout/ui_dependent_layout.h"
#include "qor/layout/ui_directional_layout.h"
#include "qorcoreui_adapter/thread/thread_looper.h"

namespace KIVO::QOR {

namespace {

using Bench::Times;

constexpr int RUNS = 21;
constexpr int FEW = 100;
constexpr int MANY = 1000;
constexpr int WIDTH = 1000;
constexpr int ROW_HEIGHT = 20;
constexpr uint32_t TALL = MeasureSpec::Make(MANY * ROW_HEIGHT, MeasureSpec::EXACTLY);

/// A scene with the layout. Outside a scene, a component does not return the size that a layout has
/// given it.
struct Scene {
    explicit Scene(UIComponent& layout) {
        Bench::CreateScene(root, WIDTH, WIDTH);
        root.AddComponent(&layout);
    }

    UIComponentContainer root;
};

void MeasureAndLayOut(UIComponent& layout, uint32_t heightSpec) {
    layout.Measure(MeasureSpec::Make(WIDTH, MeasureSpec::EXACTLY), heightSpec);
    layout.Layout({0, 0, layout.GetMeasuredWidth(), layout.GetMeasuredHeight()});
}

/// A repeated layout finds its children already measured and unchanged.
enum class MeasuredLayout { FIRST, REPEATED };

/// Prints how the time to measure and lay out a layout grows with the number of its children. The
/// limit of 20 allows twice the time for each child. Calls `add(layout, child, index, count)` for
/// each child.
template <typename Layout, typename Add>
void ReportGrowth(const char* name, uint32_t heightSpec, const Add& add,
                  MeasuredLayout measuredLayout = MeasuredLayout::FIRST) {
    const auto run = [&](int count, Times& times) {
        std::deque<UIComponent> children(count);
        Layout layout;
        Scene scene(layout);
        for (int i = 0; i < count; ++i) {
            add(layout, children[i], i, count);
        }
        if (measuredLayout == MeasuredLayout::REPEATED) {
            MeasureAndLayOut(layout, heightSpec);
            layout.RequestLayout();
        }
        times.Add([&] { MeasureAndLayOut(layout, heightSpec); });
    };
    Times few;
    Times many;
    for (int i = 0; i < RUNS; ++i) {
        run(FEW, few);
        run(MANY, many);
    }
    std::printf("%s: %d children cost %.1f times as much as %d (at most 20); %.0f us\n", name, MANY,
                Ratio(many, few), FEW, many.MedianInMicroseconds());
}

void AddWeighted(UIDirectionalLayout& column, UIComponent& child, int index, int /*count*/) {
    UIDirectionalLayoutConfig config(MATCH_PARENT, 0);
    config.weight = static_cast<float>(1 + index % 3);
    column.AddComponent(&child, &config);
}

/// Places each child below the one that is added after it.
void AddToChain(UIDependentLayout& layout, UIComponent& child, int index, int count) {
    UIDependentLayoutConfig config(WIDTH, ROW_HEIGHT);
    config.AddRule(UIDependentLayoutConfig::BELOW, count - index - 1);
    child.SetId(count - index);
    layout.AddComponent(&child, &config);
}

void AddToTable(UITableLayout& table, UIComponent& child, int index, int /*count*/) {
    if (index == 0) {
        table.SetColumnCount(4);
    }
    table.AddComponent(&child, 100 + index % 7, ROW_HEIGHT);
}

/// Gives each child a different hide priority, and the layout enough height for half of the
/// children.
void ReportTreskMode(const char* name, unsigned options) {
    using enum UITreskLayoutManager::Option;
    const auto add = [options](UITreskLayout& layout, UIComponent& child, int index, int count) {
        if (index == 0) {
            // Only a row can fold its children.
            layout.SetOrientation(options == FOLD ? UILayoutManager::HORIZONTAL
                                                  : UILayoutManager::VERTICAL);
            Bench::FillParent(layout);
            layout.SetMaxHeight(count / 2 * ROW_HEIGHT);
            for (const auto option :
                 {FOLD, SCALE, HIDE, EQUALIZE, WEIGHT, EXTEND, EXTEND_REVEAL, VERTICAL_STRETCH}) {
                layout.GetTreskLayoutManager()->SetOption(option, (options & option) != 0);
            }
        }
        UITreskLayoutConfig config(ROW_HEIGHT, ROW_HEIGHT);
        config.hidePriority = index * 7 % count;
        if ((options & SPECIFIED_CHILD_SCALE) != 0) {
            // The layout sets this option by itself if a child has ratios of its own.
            config.widthScaleRatio = config.heightScaleRatio = 0.01f;
        }
        layout.AddComponent(&child, &config);
    };
    ReportGrowth<UITreskLayout>(name, TALL, add, MeasuredLayout::REPEATED);
}

void ReportTreskModes() {
    using enum UITreskLayoutManager::Option;
    SetGlobalLogLevel(Logger::ERROR);  // each layout logs warnings for modes that are off
    ReportTreskMode("tresk, fold", FOLD);
    ReportTreskMode("tresk, scale the whole", SCALE);
    ReportTreskMode("tresk, scale each", SCALE | SPECIFIED_CHILD_SCALE);
    ReportTreskMode("tresk, hide", HIDE);
    ReportTreskMode("tresk, equalize", EQUALIZE);
    ReportTreskMode("tresk, weight", WEIGHT);
    ReportTreskMode("tresk, extend", EXTEND | EXTEND_REVEAL);
    ReportTreskMode("tresk, stretch", VERTICAL_STRETCH);
}

/// A row that counts its measures, with five leaves.
struct Row : Bench::CountsMeasures<UIDirectionalLayout> {
    static constexpr int LEAF_WIDTH = 100;

    Row() {
        SetOrientation(UILayoutManager::HORIZONTAL);
        for (UIComponent& leaf : leaves) {
            AddComponent(&leaf, LEAF_WIDTH, ROW_HEIGHT);
        }
    }

    UIComponent leaves[5];
};

void ReportSmallChange() {
    Times first;
    Times again;
    for (int i = 0; i < RUNS; ++i) {
        std::deque<Row> rows(MANY);
        UIDirectionalLayout column;
        Scene scene(column);
        for (Row& row : rows) {
            column.AddComponent(&row, WIDTH, ROW_HEIGHT);
        }
        first.Add([&] { MeasureAndLayOut(column, TALL); });
        Bench::componentPasses = 0;
        rows[MANY / 2].leaves[2].SetWidth(Row::LEAF_WIDTH + 1);
        again.Add([&] { MeasureAndLayOut(column, TALL); });
    }
    std::printf(
        "one leaf in %d rows: %.3f of the first layout (at most 0.2), rows measured: %d (1); "
        "%.0f us\n",
        MANY, Ratio(again, first), Bench::componentPasses, again.MedianInMicroseconds());
}

}  // namespace

}  // namespace KIVO::QOR

int main() {
    using namespace KIVO::QOR;
    SetGlobalLogLevel(Logger::WARN);
    const auto looper = ThreadLooper::Create();  // components ask this thread for frames
    Bench::MakeProcessMultithreaded();
    ReportGrowth<UIDirectionalLayout>("column with weights", TALL, AddWeighted);
    ReportGrowth<UIDependentLayout>("dependent chain", TALL, AddToChain);
    ReportGrowth<UITableLayout>("table of four columns", MeasureSpec::UNSPECIFIED, AddToTable);
    ReportSmallChange();
    ReportTreskModes();
}
