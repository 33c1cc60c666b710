#include "qor/layout/ui_directional_layout.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <limits>
#include <memory>

#include "qor/layout/ui_page_slider_directional_layout.h"
#include "qor/layout/ui_stack_layout_config.h"
#include "qor/widget/data/ui_base_data_component.h"
#include "testing/capture_log.h"
#include "testing/layout_fixture.h"

namespace KIVO::QOR {
namespace {

using Config = UIDirectionalLayoutConfig;
using Lengths = std::vector<int>;

Config MakeAlignedConfig(int width, int height, uint64_t alignment) {
    Config config(width, height);
    config.alignment = alignment;
    return config;
}

/// Runs each test with a column and with a row, which are the two values of the parameter. The
/// tests are written for the column: for the row, the functions swap the axes of what they take and
/// return. A length is a height in the column, a breadth is a width.
class AlongBothAxes : public LayoutFixture<UIDirectionalLayout>,
                      public testing::WithParamInterface<unsigned> {
protected:
    AlongBothAxes() { Restart(); }

    void Restart() {
        AddNewLayout();
        layout_->SetOrientation(GetParam());
    }
    Tile& AddItem(int breadth, int length, float weight = 0, Sides margins = {},
                  int contentLength = 10) {
        const Vector2<int> size = axis_.Join(length, breadth);
        Config config(size.x, size.y);
        config.weight = weight;
        if (!axis_.IsVertical()) {
            margins = {margins.top, margins.left, margins.bottom, margins.right};
        }
        return AddTile(config, margins, axis_.Join(contentLength, 10));
    }
    Area SwapAxesOfRow(const Area& area) const {
        return axis_.IsVertical() ? area : Area{area.y, area.x, area.height, area.width};
    }
    Area Arrange(uint32_t breadthSpec, uint32_t lengthSpec) {
        const Vector2<uint32_t> specs = axis_.Join(lengthSpec, breadthSpec);
        return SwapAxesOfRow(LayOut(specs.x, specs.y));
    }
    Areas Items() const {
        Areas areas = Children();
        std::ranges::transform(areas, areas.begin(),
                               [this](const Area& area) { return SwapAxesOfRow(area); });
        return areas;
    }
    Lengths ItemLengths() const {
        Lengths lengths;
        std::ranges::transform(Items(), std::back_inserter(lengths), &Area::height);
        return lengths;
    }

    const LayoutAxis axis_{GetParam() == UILayoutManager::VERTICAL};
};

INSTANTIATE_TEST_SUITE_P(DirectionalLayout, AlongBothAxes,
                         testing::Values(UILayoutManager::HORIZONTAL, UILayoutManager::VERTICAL));

TEST_P(AlongBothAxes, ChildrenFollowEachOtherInAllSpecModes) {
    layout_->SetPadding(5, 5, 5, 5);
    AddItem(30, 20, /*weight=*/0, /*margins=*/{1, 2, 3, 4});
    AddItem(500, 500).SetVisibility(UIComponent::HIDDEN);
    AddItem(40, 10).SetVisibility(UIComponent::INVISIBLE);
    AddItem(MATCH_CONTENT, MATCH_CONTENT, /*weight=*/0, /*margins=*/{}, /*contentLength=*/100);

    // The hidden child takes no space, but the invisible one does. So the children are 26, 10 and
    // 100 long with their margins, and at most 40 broad. The paddings add 10 to the length and to
    // the breadth of the layout. The positions of the children begin inside the padding.
    const struct {
        uint32_t breadth, length;
        Area layout;
        int last;  // the length of the last child
    } cases[] = {
        {Exactly(200), Exactly(300), {0, 0, 200, 300}, 100},
        {AtMost(200), AtMost(300), {0, 0, 50, 146}, 100},
        {AtMost(45), AtMost(100), {0, 0, 45, 100}, 54},
        {Unspecified(), Unspecified(20), {0, 0, 50, 146}, 100},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(Arrange(c.breadth, c.length), c.layout);
        EXPECT_EQ(Items(), (Areas{{1, 2, 30, 20}, {0, 26, 40, 10}, {0, 36, 10, c.last}}));
    }
    // The content size has only a length, the sum of the three. Its breadth is 0.
    EXPECT_EQ(layout_->GetLayoutManager()->GetRequestedContentSize(), axis_.Join(136, 0));
    EXPECT_EQ(layout_->GetLayoutManager()->GetFirstItemLength(), 26);
}

TEST_P(AlongBothAxes, WeightsShareFreeLength) {
    constexpr float INF = std::numeric_limits<float>::infinity();
    // The layout is 300 long. A child without a weight is 100 long. A `sum` of 0 stands for the sum
    // of the weights.
    const struct {
        float sum;
        std::vector<float> weights;
        Lengths lengths;
    } cases[] = {
        {0, {0, 1, 2}, {100, 66, 134}},
        {6, {1, 2}, {50, 100}},
        {2, {1, 1, 1, 1}, {150, 150, 0, 0}},  // the first two use up the sum
        {0.9f, {0.3f, 0.3f, 0.3f, 0.3f}, {100, 100, 100, 0}},
        // The sharing ends only when the weights so far add up to exactly the sum, which 2, 4 and 6
        // never do.
        {3, {2, 2, 2}, {200, 200, 200}},
        {0, {1, -1, NAN}, {100, 100, 100}},  // only the first child has a valid weight
        {0, {INF, 1}, {0, 0}},               // an infinite sum leaves nothing to share
    };
    for (const auto& c : cases) {
        Restart();
        layout_->SetWeightSum(c.sum);
        for (const float weight : c.weights) {
            AddItem(10, weight > 0 ? 0 : 100, weight);
        }
        Arrange(Exactly(50), Exactly(300));
        EXPECT_EQ(ItemLengths(), c.lengths) << c.sum;
    }
}

TEST_P(AlongBothAxes, RoundingErrorOfWeightSumIsNotShared) {
    for (int count = 2; count < 30; ++count) {
        Restart();
        // The first `count` children use up the sum, so the last two get no length.
        layout_->SetWeightSum(count / 10.f);
        for (int i = 0; i < count + 2; ++i) {
            AddItem(10, 0, /*weight=*/0.1f);
        }

        Arrange(Exactly(50), Exactly(1000));

        EXPECT_EQ(ItemLengths()[count] + ItemLengths()[count + 1], 0) << count;
        EXPECT_NEAR(Items().back().y, 1000, 1) << count;
    }
}

TEST_P(AlongBothAxes, WeightedChildrenAddTheirContentUnlessLengthIsExact) {
    Tile& first = AddItem(10, 0, /*weight=*/1, /*margins=*/{}, /*contentLength=*/20);
    AddItem(10, 0, /*weight=*/3, /*margins=*/{}, /*contentLength=*/60);

    // With an exact length, the contents do not matter: each child is measured only once, with its
    // share.
    EXPECT_EQ(Arrange(Exactly(50), Exactly(200)).height, 200);
    EXPECT_EQ(first.measures, 1);

    // Otherwise the layout is as long as both contents, now 60 each, and the weights share that.
    first.content = axis_.Join(60, 10);
    first.RequestLayout();
    for (const uint32_t spec : {AtMost(200), Unspecified()}) {
        EXPECT_EQ(Arrange(Exactly(50), spec).height, 120);
        EXPECT_EQ(ItemLengths(), (Lengths{30, 90}));
    }
    EXPECT_EQ(axis_.ConfiguredSize(first), 0);  // measuring changes it only for a moment
}

TEST_P(AlongBothAxes, EachChildCountsWithLargestLength) {
    layout_->SetMeasureWithLargestChildEnabled(true);
    constexpr Sides MARGINS{0, 5, 0, 0};  // 5 before each child
    AddItem(10, 80, /*weight=*/0, MARGINS);
    AddItem(10, 0, /*weight=*/1, MARGINS);
    AddItem(10, 500).SetVisibility(UIComponent::HIDDEN);
    AddItem(10, 20, /*weight=*/0, MARGINS);

    EXPECT_EQ(Arrange(Exactly(50), AtMost(400)).height, 255);  // three times 80 + 5
    EXPECT_EQ(ItemLengths(), (Lengths{80, 80, 20}));

    // If the length is exact, the child with the weight gets what the others leave.
    Arrange(Exactly(50), Exactly(400));
    EXPECT_EQ(ItemLengths(), (Lengths{80, 400 - 80 - 20 - 3 * 5, 20}));
}

TEST_P(AlongBothAxes, MatchingChildGetsBreadthOfOthersPlusPadding) {
    Tile& matchingChild = AddItem(MATCH_PARENT, MATCH_CONTENT);
    matchingChild.content = axis_.Join(/*along=*/15, /*across=*/170);
    EXPECT_EQ(Arrange(AtMost(300), AtMost(300)).width, 170);  // there are no other children yet

    AddItem(100, 10);
    EXPECT_EQ(Arrange(AtMost(300), AtMost(300)).width, 100);
    EXPECT_EQ(Items()[0], (Area{0, 0, 100, 15}));

    // The child becomes as broad as the whole layout, although the paddings take 20 of that.
    layout_->SetPadding(10, 10, 10, 10);
    EXPECT_EQ(Arrange(Unspecified(), AtMost(300)).width, 120);
    EXPECT_EQ(Items()[0], (Area{0, 0, 120, 15}));
    EXPECT_EQ(axis_.ConfiguredSize(matchingChild), MATCH_CONTENT);  // measuring restores it
}

TEST_P(AlongBothAxes, TooSmallChildIsReportedInMeasuredState) {
    AddItem(MATCH_CONTENT, 10);  // its content is 10 pixels broad

    Arrange(AtMost(5), AtMost(300));

    EXPECT_EQ(layout_->GetMeasuredState(),
              axis_.Of(MEASURED_STATE_TOO_SMALL >> MEASURED_HEIGHT_STATE_SHIFT,
                       MEASURED_STATE_TOO_SMALL));
}

using DirectionalLayout = LayoutFixture<UIDirectionalLayout>;

TEST_F(DirectionalLayout, GravityAndAlignmentFollowLayoutDirection) {
    constexpr int ROW = UILayoutManager::HORIZONTAL;
    constexpr int COLUMN = UILayoutManager::VERTICAL;
    constexpr int LTR = LAYOUT_DIRECTION_LTR;
    constexpr int RTL = LAYOUT_DIRECTION_RTL;
    constexpr uint64_t NONE = Config::NO_ALIGNMENT;
    const struct {
        int orientation, direction;
        uint64_t gravity, alignment;
        Vector2<int> first, second;  // the positions of the children
    } cases[] = {
        // The first child has 20 x 20 pixels and margins, the second has 30 x 10. Of 100 pixels,
        // they take 2 + 20 + 4 + 10 in the column and 1 + 20 + 3 + 30 in the row. In the middle,
        // margins shift a child by their whole difference.
        {COLUMN, LTR, GRAVITY_CENTER, NONE, {38, 34}, {35, 58}},
        {COLUMN, LTR, GRAVITY_BOTTOM, GRAVITY_END, {77, 66}, {0, 90}},
        {COLUMN, RTL, DEFAULT_GRAVITY, GRAVITY_START, {77, 2}, {70, 26}},
        {COLUMN, RTL, GRAVITY_END, GRAVITY_RIGHT, {77, 2}, {0, 26}},
        {ROW, LTR, GRAVITY_END | GRAVITY_BOTTOM, GRAVITY_TOP, {47, 2}, {70, 90}},
        {ROW, LTR, GRAVITY_CENTER, NONE, {24, 38}, {47, 45}},
        {ROW, RTL, DEFAULT_GRAVITY, GRAVITY_BOTTOM, {77, 76}, {46, 0}},
        {ROW, RTL, GRAVITY_LEFT, NONE, {31, 2}, {0, 0}},
    };
    for (const auto& c : cases) {
        AddNewLayout(c.direction);
        layout_->SetOrientation(c.orientation);
        layout_->SetGravity(c.gravity);
        AddTile(MakeAlignedConfig(20, 20, c.alignment), {1, 2, 3, 4});
        AddTile(Config(30, 10));
        LayOut(Exactly(100), Exactly(100));
        EXPECT_EQ(Children(),
                  (Areas{{c.first.x, c.first.y, 20, 20}, {c.second.x, c.second.y, 30, 10}}))
            << &c - cases;
    }
}

TEST_F(DirectionalLayout, GravityForOneAxisIsCompleted) {
    layout_->SetGravity(GRAVITY_VERTICAL_CENTER);
    EXPECT_EQ(layout_->GetGravity(), GRAVITY_VERTICAL_CENTER | GRAVITY_START);
}

TEST_F(DirectionalLayout, RowAlignsBaselines) {
    layout_->SetOrientation(UILayoutManager::HORIZONTAL);
    Tile& large = AddTile(Config(10, 40));
    Tile& plain = AddTile(Config(10, 10));
    Tile& small = AddTile(Config(10, 20));
    large.baseline = 30;
    small.baseline = 15;
    const auto getTops = [&] {
        LayOut(Exactly(100), Exactly(100));
        EXPECT_EQ(small.GetLeft(), 20);  // right of the other two
        return Lengths{large.GetTop(), plain.GetTop(), small.GetTop()};
    };

    EXPECT_EQ(getTops(), (Lengths{0, 0, 15}));  // both baselines are at 30
    layout_->SetGravity(GRAVITY_VERTICAL_CENTER);
    EXPECT_EQ(getTops(), (Lengths{30, 45, 40}));  // baselines are not aligned
    layout_->SetGravity(GRAVITY_BOTTOM);
    EXPECT_EQ(getTops(), (Lengths{60, 90, 75}));  // both baselines are at 90
    layout_->SetLayoutBaselined(false);
    EXPECT_EQ(getTops(), (Lengths{60, 90, 80}));
}

TEST_F(DirectionalLayout, ConfigOfOtherClassCountsWithSizeAndMargins) {
    UIStackLayoutConfig other(20, 20);
    other.alignment = GRAVITY_RIGHT;  // has no effect in a column
    Tile& added = AddTile(other, {1, 2, 3, 4});
    EXPECT_TRUE(IsInstanceOf<Config>(added.GetLayoutConfig()));
    other.SetMargins(5, 6, 7, 8);
    AddTile(Config()).SetLayoutConfig(&other);
    const UILayoutConfig plain(30, 30);
    AddTile(Config()).SetLayoutConfig(&plain);

    LayOut(Exactly(100), Exactly(100));

    // The first child with its margins ends at 26, the second at 60.
    EXPECT_EQ(Children(), (Areas{{1, 2, 20, 20}, {5, 32, 20, 20}, {0, 60, 30, 30}}));
}

TEST_F(DirectionalLayout, ManagerOfOtherClassIsNotChanged) {
    UILayoutManager other;
    layout_->SetLayoutManager(&other);
    layout_->SetOrientation(UILayoutManager::HORIZONTAL);
    layout_->SetWeightSum(3);

    EXPECT_TRUE(other.IsVertical());
    // The layout does not ask the other manager, but returns fixed values.
    EXPECT_FALSE(layout_->IsVertical());
    EXPECT_EQ(layout_->GetWeightSum(), 0);
    EXPECT_NE(
        CaptureLog([&] { layout_->SetGravity(GRAVITY_CENTER); }).find("layoutManager_ is null"),
        std::string::npos);
    EXPECT_EQ(layout_->GetGravity(), DEFAULT_GRAVITY);
}

TEST_F(DirectionalLayout, OnlyRowOfChangedChildIsMeasuredAgain) {
    int measured = 0;
    Tile* leaf = nullptr;
    for (int i = 0; i < 3; ++i) {
        auto& row = Make<UIDirectionalLayout>();
        row.SetOnEstimateSizeCallback([&](uint32_t, uint32_t) {
            ++measured;
            return false;  // the row still measures itself
        });
        row.AddComponent(leaf = &Make<Tile>(), 10, 10);
        layout_->AddComponent(&row, MATCH_PARENT, 20);
    }
    LayOut(Exactly(100), Exactly(100));

    measured = 0;
    leaf->SetWidth(15);  // this leaf is in the last row
    LayOut(Exactly(100), Exactly(100));

    EXPECT_EQ(measured, 1);
}

/// A data container that creates each item when it is first requested.
struct LazyContainer : UIBaseDataComponent {
    LazyContainer() { SetLayoutManager(&manager); }
    size_t GetVirtualChildCount() const override { return count; }
    UIComponent* GetVirtualChildAt(size_t index) override {
        while (items.size() <= index) {
            items.push_back(std::make_unique<Tile>(10, 30));
            items.back()->SetLayoutConfig(&config);
        }
        return items[index].get();
    }

    size_t count = 0;
    Config config{MATCH_PARENT, MATCH_CONTENT};
    std::vector<std::unique_ptr<Tile>> items;
    UIDirectionalLayoutManager manager;
};

TEST_F(DirectionalLayout, DataContainerCreatesNoItemsBeyondViewport) {
    for (const float weight : {0.f, 1.f}) {
        LazyContainer container;
        container.config.weight = weight;
        container.SetMinHeight(3000);  // more than the spec allows
        std::vector<unsigned long> reports;
        container.manager.SetViewPortFilledCallback([&](unsigned long visited) {
            reports.push_back(visited);
            return reports.size() == 2;  // stops measuring at the second call
        });
        container.count = 1000;

        container.manager.OnMeasure(AtMost(50), AtMost(90));

        // The callback is called once the items are as long as the viewport and the first item
        // together: 90 + 30 pixels, which are 4 items.
        EXPECT_EQ(reports, (std::vector<unsigned long>{4, 5}));
        EXPECT_EQ(container.items.size(), 5u);
        // Items with a weight share the 90 pixels.
        EXPECT_EQ(container.manager.GetRequestedContentSize(),
                  Vector2<int>(0, weight > 0 ? 90 : 150));
    }
}

TEST_F(DirectionalLayout, ProbableIndexCountsABegunItemAsWhole) {
    LazyContainer container;
    container.count = 1000;
    // Each item is 30 pixels high, so an offset of 45 pixels is one and a half items. The
    // horizontal values 7 and 1 do not matter in a column.
    EXPECT_EQ(container.manager.CalcProbablyIndex({7, 45}, {1, 1000 * 30}), 2u);
}

TEST_F(DirectionalLayout, ItemOfDataContainerIsMeasuredWithoutLimit) {
    LazyContainer container;
    container.config.width = MATCH_CONTENT;
    container.count = 1;

    container.manager.OnMeasure(Exactly(5), Exactly(5));

    // AT_MOST with the largest size, which is no limit.
    EXPECT_EQ(container.items[0]->specs, Vector2<uint32_t>(0xBFFFFFFF, 0xBFFFFFFF));
}

TEST_F(DirectionalLayout, PageSliderLayoutReportsLargestPageSize) {
    auto& strip = Make<UIPageSliderDirectionalLayout>();
    strip.AddComponent(&Make<Tile>(300, 200));
    strip.AddComponent(&Make<Tile>(250, 400));
    strip.GetChildAt(1)->SetVisibility(UIComponent::HIDDEN);  // a hidden page counts too
    Vector2<int> size;

    strip.OnMeasureMaxWidthAndHeight(AtMost(500), Unspecified(), size.x, size.y);
    EXPECT_EQ(size, Vector2<int>(300, 400));

    // The second call only raises the values: the pages are now at most 100 high.
    strip.SetMinWidth(350);
    strip.OnMeasureMaxWidthAndHeight(AtMost(500), AtMost(100), size.x, size.y);
    EXPECT_EQ(size, Vector2<int>(350, 400));
}

}  // namespace
}  // namespace KIVO::QOR
