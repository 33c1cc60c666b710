#include "qor/layout/table/ui_table_layout.h"

#include <cmath>
#include <memory>
#include <utility>

#include "gtest/gtest.h"
#include "qor/layout/ui_directional_layout.h"
#include "testing/host_owned.h"
#include "testing/layout_fixture.h"

namespace KIVO::QOR {
namespace {

using Table::Alignment;
using Table::Interval;
using Table::Spec;
using Table::UNDEFINED;

Spec At(int start, int size = 1) {
    return Spec::SpecFn(start, size);
}
Spec Span(int size) {
    return Spec::SpecFn(UNDEFINED, size);
}
Spec Aligned(Alignment alignment) {
    return Spec::SpecFn(UNDEFINED, 1, alignment);
}
Spec Weighted(float weight) {
    return Spec::SpecFn(UNDEFINED, 1, Alignment::UNDEFINED, weight);
}

/// A group, in the names of tests, is all children with the same alignment in the same columns or
/// rows.
class TableLayout : public LayoutFixture<UITableLayout> {
protected:
    /// The alignment mode in which a child gets the largest margins at its grid lines.
    static constexpr int LINE_MARGINS = 0;

    void AddNewTable(int columns, int direction = LAYOUT_DIRECTION_LTR) {
        AddNewLayout(direction);
        layout_->SetColumnCount(columns);
    }

    Tile& AddCell(Vector2<int> content, Spec column = {}, Spec row = {},
                  const Sides& margins = {}) {
        UITableLayoutConfig config;
        config.columnSpec = column;
        config.rowSpec = row;
        return AddTile(config, margins, content);
    }

    /// Lays out 11 cells of 10 x 20 pixels in 3 columns. They fill 4 of the 9 rows.
    void LayOutElevenCells() {
        AddNewTable(3);
        layout_->SetRowCount(9);
        for (int i = 0; i < 11; ++i) {
            AddCell({10, 20});
        }
        LayOut(Unspecified(), Unspecified());
    }

    UILayoutManager& Manager() { return *layout_->GetLayoutManager(); }
};

TEST(TableCellFlow, ChildrenTakeTheNextFreeCells) {
    const Spec ANY;
    // The cells that a child asks for, and those that it gets. `minor` is its place in the row,
    // `major` the row. An interval ends before its second number.
    struct Child {
        Spec minor;
        Spec major;
        Interval minorCells;
        Interval majorCells;
    };
    const struct {
        const char* name;
        int count;  // of cells in a row
        std::vector<Child> children;
    } cases[] = {
        {"wraps",
         2,
         {{ANY, ANY, {0, 1}, {0, 1}}, {ANY, ANY, {1, 2}, {0, 1}}, {ANY, ANY, {0, 1}, {1, 2}}}},
        {"no count", 0, {{ANY, ANY, {0, 1}, {0, 1}}, {ANY, ANY, {0, 1}, {1, 2}}}},
        {"no room for a span", 3, {{Span(2), ANY, {0, 2}, {0, 1}}, {Span(2), ANY, {0, 2}, {1, 2}}}},
        {"around a long child",
         2,
         {{ANY, Span(2), {0, 1}, {0, 2}}, {ANY, ANY, {1, 2}, {0, 1}}, {ANY, ANY, {1, 2}, {1, 2}}}},
        {"behind a placed child", 3, {{At(1), At(2), {1, 2}, {2, 3}}, {ANY, ANY, {2, 3}, {2, 3}}}},
        {"a taken start", 3, {{ANY, ANY, {0, 1}, {0, 1}}, {At(0), ANY, {0, 1}, {1, 2}}}},
        {"clipped", 3, {{Span(5), ANY, {0, 3}, {0, 1}}, {At(1, 5), ANY, {1, 3}, {1, 2}}}},
        {"negative starts", 3, {{At(-2, 5), At(-1), {0, 3}, {0, 1}}}},
        {"beyond the count", 2, {{At(4), At(0), {4, 4}, {0, 1}}}},
        {"beyond the last line",
         0,
         {{At(5, INT_MAX), ANY, {5, Table::MAX_SIZE}, {0, 1}},
          {At(INT_MAX - 1), ANY, {Table::MAX_SIZE, Table::MAX_SIZE}, {1, 2}}}},
    };
    for (const auto& [name, count, children] : cases) {
        SCOPED_TRACE(name);
        Table::CellFlow flow(count);
        for (const Child& child : children) {
            Spec minor = child.minor;
            Spec major = child.major;
            flow.Place(major, minor);
            EXPECT_EQ(minor.span, child.minorCells);
            EXPECT_EQ(major.span, child.majorCells);
        }
    }
}

TEST_F(TableLayout, CountsNeededRowsBeforeLayout) {
    for (const bool vertical : {false, true}) {
        AddNewLayout();
        layout_->SetOrientation(vertical);
        vertical ? layout_->SetRowCount(2) : layout_->SetColumnCount(2);
        for (int count = 1; count <= 5; ++count) {
            AddCell({10, 10});
            EXPECT_EQ(vertical ? layout_->GetColumnCount() : layout_->GetRowCount(),
                      (count + 1) / 2);  // a row, or a column if vertical, takes two children
            LayOut(Unspecified(), Unspecified());
        }
    }
}

TEST_F(TableLayout, ColumnBeyondCountIsIgnoredUntilCountGrows) {
    AddNewTable(2);
    AddCell({10, 10});
    AddCell({10, 10});
    const Tile& stray = AddCell({10, 10}, At(2));  // only the columns 0 and 1 exist
    LayOut(Unspecified(), Unspecified());
    EXPECT_EQ(AreaOf(stray), (Area{0, 10, 10, 10}));

    layout_->SetColumnCount(3);
    LayOut(Unspecified(), Unspecified());
    EXPECT_EQ(AreaOf(stray), (Area{20, 0, 10, 10}));
}

TEST_F(TableLayout, CutSpanIsRestoredWhenCountGrows) {
    for (const bool vertical : {false, true}) {
        AddNewLayout();
        layout_->SetOrientation(vertical);
        const auto addFilling = [&](int start, int size) -> const Tile& {
            const Spec spec = Spec::SpecFn(start, size, Alignment::FILL);
            return AddCell({10, 10}, vertical ? Spec() : spec, vertical ? spec : Spec());
        };
        const Tile& whole = addFilling(UNDEFINED, 3);
        const Tile& tail = addFilling(1, 2);
        for (int i = 0; i < 3; ++i) {  // these make each column, or row if vertical, 10 long
            AddCell({10, 10});
        }

        for (const int count : {3, 2, 3}) {
            vertical ? layout_->SetRowCount(count) : layout_->SetColumnCount(count);
            LayOut(Unspecified(), Unspecified());
            EXPECT_EQ(LayoutAxis(vertical).MeasuredSize(whole), 10 * count);
            EXPECT_EQ(LayoutAxis(vertical).MeasuredSize(tail), 10 * (count - 1));
        }
    }
}

TEST_F(TableLayout, ChildMovedToNextRowStaysThere) {
    AddNewTable(3);
    AddCell({10, 10}, Span(2));
    const Tile& moved = AddCell({10, 10}, Span(2), At(0));  // row 0 has only one column left

    for (int pass = 0; pass < 2; ++pass) {
        LayOut(Unspecified(), Unspecified());
        EXPECT_EQ(AreaOf(moved), (Area{0, 10, 10, 10}));
        EXPECT_EQ(layout_->GetRowCount(), 2);
    }
}

TEST_F(TableLayout, ContradictionDropsOneMaximum) {
    // Without an alignment a child cannot stretch, so the columns are at most 50 and 60 wide. If
    // the sizes contradict each other, the table drops one maximum.
    const struct {
        uint32_t spec;
        int spanning;  // width of a child that spans both columns; 0 for no such child
        int width;
        std::vector<int> lines;
    } cases[] = {
        {Unspecified(), 0, 110, {0, 50, 110}},    // no contradiction
        {Exactly(200), 0, 200, {0, 50, 200}},     // drops the maximum of the second column
        {AtMost(80), 0, 80, {0, 50, 110}},        // drops that of the table: its columns stick out
        {Unspecified(), 200, 200, {0, 50, 200}},  // drops that of the second column
    };
    for (const auto& [spec, spanning, width, lines] : cases) {
        AddNewTable(2);
        AddCell({50, 10});
        AddCell({60, 10});
        // Two tiles without a width fill the columns, and so show where the grid lines are.
        const Tile& first = AddCell({0, 10}, Aligned(Alignment::FILL));
        const Tile& second = AddCell({0, 10}, Aligned(Alignment::FILL));
        if (spanning > 0) {
            AddCell({spanning, 10}, Span(2));
        }
        EXPECT_EQ(LayOut(spec, Unspecified()).width, width);
        EXPECT_EQ((std::vector{first.GetLeft(), second.GetLeft(), second.GetRight()}), lines);
    }
}

TEST_F(TableLayout, AlignmentPlacesChildInBothDirections) {
    // A child of 40 x 10 with margins of 1, 2, 3 and 4, alone in a cell of 100 x 50. Its baseline
    // does not matter, not even for BASELINE.
    const struct {
        Alignment alignment;
        Area area;
        int xRightToLeft;
    } cases[] = {
        {Alignment::UNDEFINED, {1, 2, 40, 10}, 57}, {Alignment::LEADING, {1, 2, 40, 10}, 57},
        {Alignment::BASELINE, {1, 2, 40, 10}, 57},  {Alignment::TRAILING, {57, 36, 40, 10}, 1},
        {Alignment::END, {57, 36, 40, 10}, 1},      {Alignment::FILL, {1, 2, 96, 44}, 1},
    };
    for (auto [alignment, area, xRightToLeft] : cases) {
        for (const int direction : {LAYOUT_DIRECTION_LTR, LAYOUT_DIRECTION_RTL}) {
            AddNewLayout(direction);
            layout_->SetPadding(5, 5, 5, 5);
            AddCell({40, 10}, Aligned(alignment), Aligned(alignment), {1, 2, 3, 4}).baseline = 7;
            LayOut(Exactly(110), Exactly(60));
            area.x = direction == LAYOUT_DIRECTION_RTL ? xRightToLeft : area.x;
            EXPECT_EQ(Children(), Areas{area}) << static_cast<int>(alignment);
        }
    }
}

TEST_F(TableLayout, GroupIsAlignedAndHiddenChildKeepsItsCell) {
    AddNewTable(3);
    const Spec baseline = Aligned(Alignment::BASELINE);
    const Spec trailing = Aligned(Alignment::TRAILING);
    AddCell({30, 10}, trailing, baseline);
    AddCell({90, 90}, {}, baseline).SetVisibility(UIComponent::HIDDEN);
    AddCell({10, 20}, {}, baseline);
    AddCell({10, 10}, trailing);  // begins the second row, and ends where the first child ends

    // The second column holds only the hidden child, and so is 0 wide.
    EXPECT_EQ(LayOut(AtMost(500), AtMost(500)), (Area{0, 0, 40, 30}));
    EXPECT_EQ(Children(), (Areas{{0, 0, 30, 10}, {30, 0, 10, 20}, {20, 20, 10, 10}}));
}

TEST_F(TableLayout, ChildWithNegativeExtentDoesNotShrinkItsGroup) {
    for (const Alignment alignment : {Alignment::FILL, Alignment::BASELINE, Alignment::TRAILING}) {
        AddNewLayout();
        AddCell({100, 10}, Aligned(alignment));
        AddCell({0, 10}, Aligned(alignment), {}, {-5, 0, 0, 0});  // -5 wide with its margins
        EXPECT_EQ(LayOut(Unspecified(), Unspecified()).width, 100) << static_cast<int>(alignment);
    }
}

TEST_F(TableLayout, HiddenChildBesideNegativeExtentKeepsRowHeight) {
    AddNewTable(3);
    const Spec baseline = Aligned(Alignment::BASELINE);
    AddCell({10, 30}, {}, baseline);
    AddCell({10, 10}, {}, baseline).SetVisibility(UIComponent::HIDDEN);
    AddCell({10, 0}, {}, baseline, {0, -5, 0, 0});  // -5 high with its margins
    EXPECT_EQ(LayOut(Unspecified(), Unspecified()).height, 30);
}

TEST_F(TableLayout, RowHeightsUseFinalWidthOfFillingChild) {
    AddCell({120, 10});
    Tile& text = AddCell({20, 50}, Aligned(Alignment::FILL), {}, {10, 0, 10, 0});
    text.onMeasure = [&] {  // the wider the text, the lower
        text.SetContentMeasuredDimension(text.GetMeasuredWidth(), 1000 / text.GetMeasuredWidth());
    };

    // The text fills its cell of 120 pixels up to its margins. So it is 100 wide and 10 high.
    EXPECT_EQ(LayOut(Unspecified(), Unspecified()), (Area{0, 0, 120, 20}));
    EXPECT_EQ(AreaOf(text), (Area{10, 10, 100, 10}));
}

TEST_F(TableLayout, AlignmentModeChoosesOwnOrLineMargins) {
    AddCell({10, 10}, {}, {}, {8, 0, 1, 0});
    AddCell({10, 10}, {}, {}, {2, UNDEFINED, 5, 0});  // an undefined margin counts as 0

    EXPECT_EQ(LayOut(Unspecified(), Unspecified()).width, 19);  // 8 + 10 + 1
    EXPECT_EQ(Children(), (Areas{{8, 0, 10, 10}, {2, 10, 10, 10}}));

    layout_->SetAlignmentMode(LINE_MARGINS);
    EXPECT_EQ(LayOut(Unspecified(), Unspecified()).width, 23);  // 8 + 10 + 5
    EXPECT_EQ(Children(), (Areas{{8, 0, 10, 10}, {8, 10, 10, 10}}));
    LayOut(AtMost(20), Unspecified());  // leaves 7 pixels between the margins
    EXPECT_EQ(Children(), (Areas{{8, 0, 7, 10}, {8, 10, 7, 10}}));
}

TEST_F(TableLayout, LineMarginsAreMirroredInFirstLayout) {
    for (const int direction : {LAYOUT_DIRECTION_LTR, LAYOUT_DIRECTION_RTL}) {
        AddNewTable(2, direction);
        layout_->SetAlignmentMode(LINE_MARGINS);
        // Each child is 10 wide. Its start margin is larger than those before, and becomes that of
        // its column. The last two children are in the second row.
        for (const auto& [start, width] : {std::pair(0, 10), {2, 22}, {4, 26}, {6, 30}}) {
            UITableLayoutConfig config;
            config.SetMarginsRelative(start, 0, 0, 0);
            AddTile(config);
            EXPECT_EQ(LayOut(Unspecified(), Unspecified()).width, width) << direction;
        }
    }
}

TEST_F(TableLayout, ChildMayRequestLayoutWhileFillingItsCell) {
    AddNewTable(2);
    AddCell({10, 40});
    auto& row = Make<UIDirectionalLayout>();
    row.SetOrientation(UILayoutManager::HORIZONTAL);
    auto& label = Make<Tile>(10, 10);
    auto& bar = Make<Tile>();
    row.AddComponent(&label, MATCH_CONTENT, MATCH_CONTENT);
    row.AddComponent(&bar, 10, MATCH_PARENT);
    bar.onMeasure = [&] {  // the label is as long as the bar is high
        if (std::exchange(label.content.x, bar.GetMeasuredHeight()) != label.content.x) {
            label.RequestLayout();
        }
    };
    UITableLayoutConfig config;
    config.rowSpec = Aligned(Alignment::FILL);
    layout_->AddComponent(&row, /*index=*/-1, &config);

    RunUntilIdle();

    EXPECT_EQ(label.GetWidth(), 40);  // the height of the first child, and so of the table's row
}

TEST_F(TableLayout, WeightsShareFreeSpaceOnBothAxes) {
    AddNewTable(2);
    AddCell({20, 10}, Weighted(1));
    AddCell({20, 10}, Weighted(2));
    AddCell({0, 10}, Aligned(Alignment::FILL), Weighted(1));
    LayOut(Exactly(50), Exactly(100));
    // The columns share 10 pixels as 3 and 7. The second row gets all 80 that are free.
    EXPECT_EQ(Children(), (Areas{{0, 0, 23, 10}, {23, 0, 27, 10}, {0, 10, 23, 90}}));

    // If the size is not exact, the table is only as large as its content.
    EXPECT_EQ(LayOut(AtMost(50), Unspecified()), (Area{0, 0, 40, 20}));
}

TEST_F(TableLayout, MovedTableKeepsWeightedSizes) {
    AddCell({10, 10}, {}, Weighted(1));
    // The row of the second child grows too, but the child does not fill it.
    AddCell({10, 10}, {}, Spec::SpecFn(UNDEFINED, 1, Alignment::LEADING, /*weight=*/1));
    LayOut(Exactly(10), Exactly(100));

    layout_->Layout({0, 5, 10, 100});

    EXPECT_EQ(Children(), (Areas{{0, 0, 10, 50}, {0, 50, 10, 10}}));
}

TEST_F(TableLayout, ColumnMixesChildrenWithAndWithoutWeight) {
    AddCell({30, 10});
    AddCell({10, 10}, Weighted(1));
    LayOut(Exactly(100), Unspecified());
    EXPECT_EQ(Children(), (Areas{{0, 0, 30, 10}, {0, 10, 100, 10}}));
}

TEST_F(TableLayout, WeightsGetNothingInTooSmallTable) {
    AddNewTable(2);
    AddCell({50, 10});
    AddCell({60, 10}, Weighted(1));
    LayOut(Exactly(80), Unspecified());
    EXPECT_EQ(Children(), (Areas{{0, 0, 50, 10}, {50, 0, 60, 10}}));
}

TEST_F(TableLayout, ExtremeWeightsKeepChildrenInTheTable) {
    for (const float weight : {NAN, INFINITY, 3e38f, -1.0f}) {
        AddNewTable(2);
        AddCell({10, 10}, Weighted(weight));
        const Tile& last = AddCell({10, 10}, Weighted(1));
        LayOut(Exactly(100), Unspecified());
        EXPECT_EQ(last.GetRight(), 100) << weight;
    }
}

TEST_F(TableLayout, SpansWithEqualHashCodesKeepTheirSizes) {
    ASSERT_EQ((Interval{1, 2}.HashCode()), (Interval{0, 33}.HashCode()));
    AddCell({10, 10}, At(1), At(0));
    const Tile& next = AddCell({10, 10}, At(2), At(0));
    AddCell({300, 10}, At(0, 33), At(1));
    EXPECT_EQ(LayOut(Unspecified(), Unspecified()).width, 300);
    EXPECT_EQ(next.GetLeft(), 10);
}

TEST_F(TableLayout, CellsAreCutOffAtLastGridLine) {
    layout_->SetAlignmentMode(LINE_MARGINS);  // reads the margins at the last line, too
    AddCell({10, 10}, At(5, INT_MAX));
    AddCell({10, 10}, At(INT_MAX - 1));

    LayOut(Exactly(50), Unspecified());

    EXPECT_EQ(layout_->GetColumnCount(), Table::MAX_SIZE);
    // The last line is at 50. The first child ends there, and the second has no columns left.
    EXPECT_EQ(Children(), (Areas{{40, 0, 10, 10}, {50, 10, 10, 10}}));
}

TEST_F(TableLayout, ChildWithAnotherConfigTypeTakesNextFreeCell) {
    AddNewTable(2);
    AddCell({10, 10});
    Tile& child = AddCell({10, 10}, At(0), At(5));
    UIMarginLayoutConfig foreign(30, 20);
    foreign.SetMargins(3, 4, 0, 0);
    child.SetLayoutConfig(&foreign);  // only the size and the margins count
    layout_->SetAlignmentMode(LINE_MARGINS);

    LayOut(Unspecified(), Unspecified());

    EXPECT_EQ(AreaOf(child), (Area{10 + 3, 4, 30, 20}));
}

TEST_F(TableLayout, ColumnCountHasLimit) {
    layout_->SetColumnCount(Table::MAX_SIZE + 1);
    EXPECT_EQ(layout_->GetConfiguredColumnCount(), Table::MAX_SIZE);
}

TEST_F(TableLayout, SettingsNeedTableLayoutManager) {
    layout_->SetColumnCount(5);
    UILayoutManager& plain = Make<UILayoutManager>();

    layout_->SetLayoutManager(&plain);
    layout_->SetOrientation(UILayoutManager::HORIZONTAL);
    layout_->SetAlignmentMode(LINE_MARGINS);
    AddCell({10, 10});

    // The other manager is not changed, and the getters return fixed values.
    EXPECT_TRUE(plain.IsVertical());
    EXPECT_EQ(layout_->GetOrientation(), int{UILayoutManager::HORIZONTAL});
    EXPECT_EQ(layout_->GetAlignmentMode(), int{UITableLayoutManager::OWN_MARGINS});
    EXPECT_EQ(layout_->GetColumnCount(), 0);
    EXPECT_EQ(layout_->GetConfiguredColumnCount(), UNDEFINED);
}

TEST_F(TableLayout, ChildMayReleaseSiblingDuringLayout) {
    auto sibling = MakeHostOwned<Tile>(50, 50);
    Tile& first = AddCell({10, 10}, {}, Aligned(Alignment::FILL));
    layout_->AddComponent(sibling.get());
    const Tile& last = AddCell({10, 10});
    // The first child is measured 40 high only by OnLayout: its row gets what the others leave.
    first.onMeasure = [&] {
        if (first.specs.y == Exactly(40)) {
            sibling.reset();
        }
    };

    LayOut(Unspecified(), Exactly(100));
    EXPECT_EQ(sibling, nullptr);
    EXPECT_EQ(AreaOf(last), (Area{0, 90, 10, 10}));

    RunTasks();  // destroys the sibling, so its row goes to the first child
    LayOut(Unspecified(), Exactly(100));
    EXPECT_EQ(AreaOf(first), (Area{0, 0, 10, 90}));
}

TEST_F(TableLayout, ScrollingContainerMovesByWholeRows) {
    LayOutElevenCells();
    EXPECT_TRUE(Manager().IsVerticalScrollable());
    // 30 of 80 pixels are 1.5 of the 4 rows that have items. They count as 2 rows, or 6 items.
    EXPECT_EQ(Manager().CalcProbablyIndex(/*offset=*/{0, 30}, /*size=*/{30, 80}), 6u);
    // The items 3 and 6 begin rows.
    for (auto [index, nearest] : {std::pair<size_t, size_t>{4, 3}, {5, 6}}) {
        Manager().CalibrateIndex(index);
        EXPECT_EQ(index, nearest);
    }
}

TEST_F(TableLayout, HidingChildDiscardsRequestedSize) {
    LayOutElevenCells();
    layout_->GetChildAt(0)->SetVisibility(UIComponent::INVISIBLE);
    EXPECT_EQ(Manager().GetRequestedContentSize(), Vector2(0, 80));
    // Hiding a child discards the lines until the next layout.
    layout_->GetChildAt(0)->SetVisibility(UIComponent::HIDDEN);
    EXPECT_EQ(Manager().GetRequestedContentSize(), Vector2(0, 0));
}

TEST_F(TableLayout, VerticalTableScrollsHorizontally) {
    LayOutElevenCells();
    layout_->SetOrientation(UILayoutManager::VERTICAL);
    LayOut(Unspecified(), Unspecified());
    EXPECT_TRUE(Manager().IsHorizontalScrollable());
    EXPECT_EQ(Manager().GetRequestedContentSize(), Vector2(20, 0));  // 9 rows need 2 columns
}

TEST_F(TableLayout, FocusMovesWithinRowAndBetweenRows) {
    using enum UIComponent::FocusSide;
    constexpr int H = UILayoutManager::HORIZONTAL;
    constexpr int V = UILayoutManager::VERTICAL;
    constexpr int LTR = LAYOUT_DIRECTION_LTR;
    constexpr int RTL = LAYOUT_DIRECTION_RTL;
    const struct {
        int orientation;
        int direction;
        int count;  // of columns, or of rows if vertical
        size_t index;
        UIComponent::FocusSide side;
        // By how many items the focus moves, and by how many a list moves its window of items if
        // the next item has no component yet. With a step of 0 the focus stays, and the shift does
        // not matter.
        UILayoutManager::FocusDelta delta;
    } cases[] = {
        {H, LTR, 3, 4, FOCUS_NEXT, {1, 3}},     {H, LTR, 3, 4, FOCUS_PREVIOUS, {-1, -3}},
        {H, LTR, 3, 0, FOCUS_PREVIOUS, {0, 0}}, {H, LTR, 3, 4, FOCUS_RIGHT, {1, 0}},
        {H, LTR, 3, 5, FOCUS_RIGHT, {0, 0}},    {H, LTR, 3, 3, FOCUS_LEFT, {0, 0}},
        {H, RTL, 3, 3, FOCUS_LEFT, {1, 0}},     {H, RTL, 3, 4, FOCUS_RIGHT, {-1, 0}},
        {H, LTR, 3, 4, FOCUS_UP, {-3, -3}},     {H, LTR, 3, 2, FOCUS_UP, {0, -3}},
        {H, LTR, 3, 4, FOCUS_DOWN, {3, 3}},     {V, LTR, 3, 4, FOCUS_DOWN, {1, 0}},
        {V, LTR, 3, 3, FOCUS_UP, {0, 0}},       {V, LTR, 3, 4, FOCUS_RIGHT, {3, 3}},
        {V, RTL, 3, 1, FOCUS_RIGHT, {0, -3}},   {H, LTR, 0, 1, FOCUS_DOWN, {0, 0}},
        {H, LTR, 3, 4, FOCUS_IN, {0, 0}},
    };
    for (const auto& [orientation, direction, count, index, side, delta] : cases) {
        AddNewLayout(direction);
        layout_->SetOrientation(orientation);
        orientation == H ? layout_->SetColumnCount(count) : layout_->SetRowCount(count);
        LayOut(Unspecified(), Unspecified());
        EXPECT_EQ(Manager().CalcNextFocusDelta(index, side), delta) << index << " to " << side;
    }
}

}  // namespace
}  // namespace KIVO::QOR
