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

using Children = std::deque<UIComponent>;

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

/// Prints how the time to measure and lay out a layout grows with the number of its children. Ten
/// times as many may take 20 times as long. `fill(layout, children)` adds the children.
template <typename Layout, typename Fill>
void ReportGrowth(const char* name, uint32_t heightSpec, const Fill& fill,
                  MeasuredLayout measuredLayout = MeasuredLayout::FIRST) {
    const auto run = [&](int count, Times& times) {
        Children children(count);
        Layout layout;
        Scene scene(layout);
        fill(layout, children);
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

/// Gives the children the weights 1, 2 and 3 in turn.
void FillColumn(UIDirectionalLayout& column, Children& children) {
    int weight = 1;
    for (UIComponent& child : children) {
        UIDirectionalLayoutConfig config(MATCH_PARENT, 0);
        config.weight = static_cast<float>(weight);
        column.AddComponent(&child, &config);
        weight = weight % 3 + 1;
    }
}

/// Places each child below the one that is added after it.
void FillChain(UIDependentLayout& layout, Children& children) {
    int id = static_cast<int>(children.size());
    for (UIComponent& child : children) {
        UIDependentLayoutConfig config(WIDTH, ROW_HEIGHT);
        config.AddRule(UIDependentLayoutConfig::BELOW, id - 1);
        child.SetId(id);
        layout.AddComponent(&child, &config);
        --id;
    }
}

void FillTable(UITableLayout& table, Children& children) {
    table.SetColumnCount(4);
    for (size_t i = 0; i < children.size(); ++i) {
        table.AddComponent(&children[i], 100 + i % 7, ROW_HEIGHT);
    }
}

/// Turns the options of the layout on or off, and makes it high enough for half of the children.
void SetUpTresk(UITreskLayout& layout, unsigned options, int childCount) {
    using enum UITreskLayoutManager::Option;
    // Only a row can fold its children.
    layout.SetOrientation(options == FOLD ? UILayoutManager::HORIZONTAL
                                          : UILayoutManager::VERTICAL);
    Bench::FillParent(layout);
    layout.SetMaxHeight(childCount / 2 * ROW_HEIGHT);
    for (const auto option :
         {FOLD, SCALE, HIDE, EQUALIZE, WEIGHT, EXTEND, EXTEND_REVEAL, VERTICAL_STRETCH}) {
        layout.GetTreskLayoutManager()->SetOption(option, (options & option) != 0);
    }
}

void ReportTreskMode(const char* name, unsigned options) {
    const auto fill = [options](UITreskLayout& layout, Children& children) {
        const int count = static_cast<int>(children.size());
        SetUpTresk(layout, options, count);
        for (int i = 0; i < count; ++i) {
            UITreskLayoutConfig config(ROW_HEIGHT, ROW_HEIGHT);
            config.hidePriority = i * 7 % count;  // another one for each child
            if ((options & UITreskLayoutManager::SPECIFIED_CHILD_SCALE) != 0) {
                // The layout sets this option by itself if a child has ratios of its own.
                config.widthScaleRatio = config.heightScaleRatio = 0.01f;
            }
            layout.AddComponent(&children[i], &config);
        }
    };
    ReportGrowth<UITreskLayout>(name, TALL, fill, MeasuredLayout::REPEATED);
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
    int rowsMeasured = 0;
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
        rowsMeasured = Bench::componentPasses;
    }
    std::printf(
        "one leaf in %d rows: %.3f of the first layout (at most 0.2), rows measured: %d (should be "
        "1); %.0f us\n",
        MANY, Ratio(again, first), rowsMeasured, again.MedianInMicroseconds());
}

}  // namespace

}  // namespace KIVO::QOR

int main() {
    using namespace KIVO::QOR;
    SetGlobalLogLevel(Logger::WARN);
    const auto looper = ThreadLooper::Create();  // components ask this thread for frames
    Bench::MakeProcessMultithreaded();
    ReportGrowth<UIDirectionalLayout>("column with weights", TALL, FillColumn);
    ReportGrowth<UIDependentLayout>("dependent chain", TALL, FillChain);
    ReportGrowth<UITableLayout>("table of four columns", MeasureSpec::UNSPECIFIED, FillTable);
    ReportSmallChange();
    ReportTreskModes();
}
