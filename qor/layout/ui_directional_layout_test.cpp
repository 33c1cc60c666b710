#include "qor/layout/ui_directional_layout.h"

#include <cmath>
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

Config Aligned(int width, int height, uint64_t alignment) {
    Config config(width, height);
    config.alignment = alignment;
    return config;
}

/// Tells of a column; the parameter turns it into a row.
class AlongBothAxes : public LayoutFixture<UIDirectionalLayout>,
                      public testing::WithParamInterface<unsigned> {
protected:
    AlongBothAxes() { Restart(); }

    void Restart() {
        AddNewLayout();
        layout_->SetOrientation(GetParam());
    }
    Tile& AddItem(int breadth, int length, float weight = 0, Sides margins = {}, int content = 10) {
        const Vector2<int> size = major_.Join(length, breadth);
        Config config(size.x, size.y);
        config.weight = weight;
        const Sides turned{margins.top, margins.left, margins.bottom, margins.right};
        return AddTile(config, major_.Of(turned, margins), major_.Join(content, 10));
    }
    Area Turn(const Area& f) const { return major_.Of(Area{f.y, f.x, f.height, f.width}, f); }
    Area Arrange(uint32_t breadthSpec, uint32_t lengthSpec) {
        const Vector2<uint32_t> specs = major_.Join(lengthSpec, breadthSpec);
        return Turn(LayOut(specs.x, specs.y));
    }
    Areas Items() const {
        Areas areas = Children();
        std::ranges::transform(areas, areas.begin(), [this](Area f) { return Turn(f); });
        return areas;
    }
    Lengths ItemLengths() const {
        Lengths lengths;
        std::ranges::transform(Items(), std::back_inserter(lengths), &Area::height);
        return lengths;
    }

    const LayoutAxis major_{GetParam() == UILayoutManager::VERTICAL};
};

INSTANTIATE_TEST_SUITE_P(DirectionalLayout, AlongBothAxes, testing::Values(0u, 1u));

TEST_P(AlongBothAxes, ChildrenFollowEachOtherInsideThePaddingsUnderEachMode) {
    layout_->SetPadding(5, 5, 5, 5);
    AddItem(30, 20, 0, {1, 2, 3, 4});
    AddItem(500, 500).SetVisibility(UIComponent::HIDDEN);
    AddItem(40, 10).SetVisibility(UIComponent::INVISIBLE);
    AddItem(MATCH_CONTENT, MATCH_CONTENT, 0, {}, 100);
    const struct {
        uint32_t breadth, length;
        Area layout;
        int last;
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
    EXPECT_EQ(layout_->GetLayoutManager()->GetRequestedContentSize(), major_.Join(136, 0));
    EXPECT_EQ(layout_->GetLayoutManager()->GetFirstItemLength(), 26);
}

TEST_P(AlongBothAxes, WeightsShareWhatIsLeft) {
    constexpr float INF = std::numeric_limits<float>::infinity();
    const struct {
        float sum;
        std::vector<float> weights;
        Lengths lengths;
    } cases[] = {
        {0, {0, 1, 2}, {100, 66, 134}},
        {6, {1, 2}, {50, 100}},
        {2, {1, 1, 1, 1}, {150, 150, 0, 0}},  // the sum is used up
        {0.9f, {0.3f, 0.3f, 0.3f, 0.3f}, {100, 100, 100, 0}},
        {3, {2, 2, 2}, {200, 200, 200}},  // it is stepped over
        {0, {1, -1, NAN}, {100, 100, 100}},
        {0, {INF, 1}, {0, 0}},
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

TEST_P(AlongBothAxes, WhatRoundingLeavesOfTheWeightSumIsNoDivisor) {
    for (int count = 2; count < 30; ++count) {
        Restart();
        layout_->SetWeightSum(count / 10.f);
        for (int i = 0; i < count + 2; ++i) {
            AddItem(10, 0, 0.1f);
        }
        Arrange(Exactly(50), Exactly(1000));
        EXPECT_EQ(ItemLengths()[count] + ItemLengths()[count + 1], 0) << count;
        EXPECT_NEAR(Items().back().y, 1000, 1) << count;
    }
}

TEST_P(AlongBothAxes, WeightedChildrenBringTheirContentUnlessTheLengthIsExact) {
    Tile& first = AddItem(10, 0, 1, {}, 20);
    AddItem(10, 0, 3, {}, 60);
    EXPECT_EQ(Arrange(Exactly(50), Exactly(200)).height, 200);
    EXPECT_EQ(first.measures, 1);
    first.content = major_.Join(60, 10);
    first.RequestLayout();
    for (const uint32_t spec : {AtMost(200), Unspecified()}) {
        EXPECT_EQ(Arrange(Exactly(50), spec).height, 120);
        EXPECT_EQ(ItemLengths(), (Lengths{30, 90}));
    }
    EXPECT_EQ(major_.ConfiguredSize(first), 0);
}

TEST_P(AlongBothAxes, EachCountsAsTheLargestChild) {
    layout_->SetMeasureWithLargestChildEnabled(true);
    AddItem(10, 80, 0, {0, 5, 0, 0});
    AddItem(10, 0, 1, {0, 5, 0, 0});
    AddItem(10, 500).SetVisibility(UIComponent::HIDDEN);
    AddItem(10, 20, 0, {0, 5, 0, 0});
    EXPECT_EQ(Arrange(Exactly(50), AtMost(400)).height, 255);
    EXPECT_EQ(ItemLengths(), (Lengths{80, 80, 20}));
    Arrange(Exactly(50), Exactly(400));
    EXPECT_EQ(ItemLengths(), (Lengths{80, 285, 20}));
}

TEST_P(AlongBothAxes, ChildThatMatchesTheBreadthGetsThatOfTheOthersWithThePaddings) {
    Tile& matching = AddItem(MATCH_PARENT, MATCH_CONTENT);
    matching.content = major_.Join(15, 170);
    EXPECT_EQ(Arrange(AtMost(300), AtMost(300)).width, 170);  // alone it decides
    AddItem(100, 10);
    EXPECT_EQ(Arrange(AtMost(300), AtMost(300)).width, 100);
    EXPECT_EQ(Items()[0], (Area{0, 0, 100, 15}));
    layout_->SetPadding(10, 10, 10, 10);
    EXPECT_EQ(Arrange(Unspecified(), AtMost(300)).width, 120);
    EXPECT_EQ(Items()[0], (Area{0, 0, 120, 15}));
    EXPECT_EQ(major_.ConfiguredSize(matching), MATCH_CONTENT);
}

TEST_P(AlongBothAxes, ChildThatIsTooSmallMarksTheBreadth) {
    AddItem(MATCH_CONTENT, 10);
    Arrange(AtMost(5), AtMost(300));
    EXPECT_EQ(layout_->GetMeasuredState(),
              major_.Of(MEASURED_STATE_TOO_SMALL >> 16, MEASURED_STATE_TOO_SMALL));
}

using DirectionalLayout = LayoutFixture<UIDirectionalLayout>;

TEST_F(DirectionalLayout, GravityAndAlignmentsFollowTheDirection) {
    constexpr int ROW = UILayoutManager::HORIZONTAL;
    constexpr int COLUMN = UILayoutManager::VERTICAL;
    constexpr uint64_t NONE = Config::NO_ALIGNMENT;
    const struct {
        int orientation, direction;
        uint64_t gravity, alignment;
        Vector2<int> first, second;
    } cases[] = {
        {COLUMN, 0, GRAVITY_CENTER, NONE, {38, 34}, {35, 58}},
        {COLUMN, 0, GRAVITY_BOTTOM, GRAVITY_END, {77, 66}, {0, 90}},
        {COLUMN, 1, DEFAULT_GRAVITY, GRAVITY_START, {77, 2}, {70, 26}},
        {COLUMN, 1, GRAVITY_END, GRAVITY_RIGHT, {77, 2}, {0, 26}},
        {ROW, 0, GRAVITY_END | GRAVITY_BOTTOM, GRAVITY_TOP, {47, 2}, {70, 90}},
        {ROW, 0, GRAVITY_CENTER, NONE, {24, 38}, {47, 45}},
        {ROW, 1, DEFAULT_GRAVITY, GRAVITY_BOTTOM, {77, 76}, {46, 0}},
        {ROW, 1, GRAVITY_LEFT, NONE, {31, 2}, {0, 0}},
    };
    for (const auto& c : cases) {
        AddNewLayout(c.direction);
        layout_->SetOrientation(c.orientation);
        layout_->SetGravity(c.gravity);
        AddTile(Aligned(20, 20, c.alignment), {1, 2, 3, 4});
        AddTile(Config(30, 10));
        LayOut(Exactly(100), Exactly(100));
        EXPECT_EQ(Children(),
                  (Areas{{c.first.x, c.first.y, 20, 20}, {c.second.x, c.second.y, 30, 10}}))
            << &c - cases;
    }
    layout_->SetGravity(GRAVITY_VERTICAL_CENTER);
    EXPECT_EQ(layout_->GetGravity(), 0x800013u);
}

TEST_F(DirectionalLayout, RowPutsBaselinesOnOneLine) {
    layout_->SetOrientation(UILayoutManager::HORIZONTAL);
    Tile& large = AddTile(Config(10, 40));
    Tile& plain = AddTile(Config(10, 10));
    Tile& small = AddTile(Config(10, 20));
    large.baseline = 30;
    small.baseline = 15;
    const auto tops = [&] {
        LayOut(Exactly(100), Exactly(100));
        EXPECT_EQ(small.GetLeft(), 20);
        return Lengths{large.GetTop(), plain.GetTop(), small.GetTop()};
    };
    EXPECT_EQ(tops(), (Lengths{0, 0, 15}));
    layout_->SetGravity(GRAVITY_VERTICAL_CENTER);
    EXPECT_EQ(tops(), (Lengths{30, 45, 40}));
    layout_->SetGravity(GRAVITY_BOTTOM);
    EXPECT_EQ(tops(), (Lengths{60, 90, 75}));
    layout_->SetLayoutBaselined(false);
    EXPECT_EQ(tops(), (Lengths{60, 90, 80}));
}

TEST_F(DirectionalLayout, ConfigurationOfAnotherKindCountsBySizeAndMargins) {
    UIStackLayoutConfig foreign(20, 20);
    foreign.alignment = GRAVITY_RIGHT;
    Tile& added = AddTile(foreign, {1, 2, 3, 4});
    EXPECT_TRUE(IsInstanceOf<Config>(added.GetLayoutConfig()));
    foreign.SetMargins(5, 6, 7, 8);
    AddTile(Config()).SetLayoutConfig(&foreign);
    const UILayoutConfig plain(30, 30);
    AddTile(Config()).SetLayoutConfig(&plain);
    LayOut(Exactly(100), Exactly(100));
    EXPECT_EQ(Children(), (Areas{{1, 2, 20, 20}, {5, 32, 20, 20}, {0, 60, 30, 30}}));
}

TEST_F(DirectionalLayout, ManagerOfAnotherKindIsLeftAlone) {
    UILayoutManager foreign;
    layout_->SetLayoutManager(&foreign);
    layout_->SetOrientation(UILayoutManager::HORIZONTAL);
    layout_->SetWeightSum(3);
    EXPECT_TRUE(foreign.IsVertical());
    EXPECT_FALSE(layout_->IsVertical());
    EXPECT_EQ(layout_->GetWeightSum(), 0);
    EXPECT_NE(
        CaptureLog([&] { layout_->SetGravity(GRAVITY_CENTER); }).find("layoutManager_ is null"),
        std::string::npos);
    EXPECT_EQ(layout_->GetGravity(), DEFAULT_GRAVITY);
}

TEST_F(DirectionalLayout, OnlyTheRowOfAChangedLeafIsMeasuredAgain) {
    int measured = 0;
    Tile* leaf = nullptr;
    for (int i = 0; i < 3; ++i) {
        auto& row = Make<UIDirectionalLayout>();
        row.SetOnEstimateSizeCallback([&](uint32_t, uint32_t) { return ++measured < 0; });
        row.AddComponent(leaf = &Make<Tile>(), 10, 10);
        layout_->AddComponent(&row, MATCH_PARENT, 20);
    }
    LayOut(Exactly(100), Exactly(100));
    measured = 0;
    leaf->SetWidth(15);
    LayOut(Exactly(100), Exactly(100));
    EXPECT_EQ(measured, 1);
}

/// Builds its items as they are asked for.
struct Feed : UIBaseDataComponent {
    Feed() { SetLayoutManager(&manager); }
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

TEST_F(DirectionalLayout, DataContainerBuildsNoItemBehindTheViewport) {
    for (const float weight : {0.f, 1.f}) {
        Feed feed;
        feed.config.weight = weight;
        feed.SetMinHeight(3000);  // for which it is given no room
        std::vector<unsigned long> reports;
        feed.manager.SetViewPortFilledCallback([&](unsigned long visited) {
            reports.push_back(visited);
            return reports.size() == 2;
        });
        feed.count = 1000;
        feed.manager.OnMeasure(AtMost(50), AtMost(90));
        EXPECT_EQ(reports, (std::vector<unsigned long>{4, 5}));  // 90, and the first child's 30
        EXPECT_EQ(feed.items.size(), 5u);
        EXPECT_EQ(feed.manager.GetRequestedContentSize(), Vector2<int>(0, weight > 0 ? 90 : 150));
        EXPECT_EQ(feed.manager.CalcProbablyIndex({7, 45}, {1, 30000}), 2u);
        feed.count = 0;
    }
}

TEST_F(DirectionalLayout, ItemOfADataContainerGrowsWithItsContent) {
    Feed feed;
    feed.config.width = MATCH_CONTENT;
    feed.count = 1;
    feed.manager.OnMeasure(Exactly(5), Exactly(5));
    EXPECT_EQ(feed.items[0]->specs, Vector2<uint32_t>(0xBFFFFFFF, 0xBFFFFFFF));
    feed.count = 0;
}

TEST_F(DirectionalLayout, PageStripReportsItsLargestPage) {
    auto& strip = Make<UIPageSliderDirectionalLayout>();
    strip.AddComponent(&Make<Tile>(300, 200));
    strip.AddComponent(&Make<Tile>(250, 400));
    strip.GetChildAt(1)->SetVisibility(UIComponent::HIDDEN);
    Vector2<int> size;
    strip.OnMeasureMaxWidthAndHeight(AtMost(500), Unspecified(), size.x, size.y);
    EXPECT_EQ(size, Vector2<int>(300, 400));
    strip.SetMinWidth(350);
    strip.OnMeasureMaxWidthAndHeight(AtMost(500), AtMost(100), size.x, size.y);
    EXPECT_EQ(size, Vector2<int>(350, 400));
}

}  // namespace
}  // namespace KIVO::QOR
