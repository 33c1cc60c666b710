// Tests the stack layout and two layouts that are built on it: that of the scroll view, and the
// adaptive box layout.
#include "qor/layout/ui_stack_layout.h"

#include <chrono>
#include <memory>
#include <tuple>

#include "qor/animation/ui_component_transition.h"
#include "qor/component/ui_floating_layout_config.h"
#include "qor/layout/ui_adaptive_box_layout.h"
#include "qor/layout/ui_dependent_layout.h"
#include "qor/layout/ui_directional_layout.h"
#include "qor/layout/ui_scroll_layout_manager.h"
#include "testing/capture_log.h"
#include "testing/host_owned.h"
#include "testing/layout_fixture.h"
#include "testing/touch_player.h"

namespace KIVO::QOR {
namespace {

using Config = UIStackLayoutConfig;
using StackLayout = LayoutFixture<UIStackLayout>;

TEST_F(StackLayout, HasNoSizeWithoutChildren) {
    EXPECT_EQ(LayOut(AtMost(500), AtMost(500)), (Area{0, 0, 0, 0}));
}

TEST_F(StackLayout, IsAsLargeAsItsLargestChildren) {
    // The content with its margins is 100 + 5 + 5 wide and 80 high; the paddings add 2 to each.
    layout_->SetPadding(1, 1, 1, 1);
    AddTile(Config(100, 50), {5, 0, 5, 0});
    AddTile(Config(60, 80));
    AddTile(Config(200, 10)).SetVisibility(UIComponent::HIDDEN);  // does not count
    EXPECT_EQ(LayOut(Exactly(300), Exactly(200)), (Area{0, 0, 300, 200}));
    EXPECT_EQ(LayOut(AtMost(300), AtMost(60)), (Area{0, 0, 112, 60}));
    EXPECT_EQ(LayOut(Unspecified(), Unspecified()), (Area{0, 0, 112, 82}));
}

TEST_F(StackLayout, HiddenChildIsMeasuredOnlyWithMeasureAllChildren) {
    AddTile(Config(100, 50));
    Tile& hidden = AddTile(Config(200, 10), {3, 3, 3, 3});
    hidden.SetVisibility(UIComponent::HIDDEN);
    EXPECT_EQ(LayOut(AtMost(300), AtMost(200)).width, 100);
    EXPECT_EQ(hidden.measures, 0);

    layout_->SetMeasureAllChildren(true);
    EXPECT_TRUE(layout_->NeedLayout());
    EXPECT_EQ(LayOut(AtMost(300), AtMost(200)).width, 200 + 3 + 3);
    // But the hidden child is not laid out, or that would have attached it to the window.
    EXPECT_FALSE(hidden.IsAttachedToWindow());
}

TEST_F(StackLayout, MatchParentChildGetsStackSizeWithPaddings) {
    AddTile(Config(140, 30));
    Tile& matching = AddTile(Config(MATCH_PARENT, MATCH_CONTENT), {10, 0, 10, 0});
    LayOut(AtMost(300), AtMost(200));  // the stack is 140 wide, the margins take 20
    EXPECT_EQ(matching.specs, Vector2<uint32_t>(Exactly(120), AtMost(200)));

    // The child gets the size of the stack with its paddings, less its own margins. Callers rely on
    // that.
    layout_->SetPadding(4, 0, 4, 0);
    LayOut(Unspecified(), Exactly(200));
    EXPECT_EQ(matching.GetMeasuredWidth(), 140 + 8 - 20);

    // With exact specs the child is measured only once, and has to fit between the paddings.
    LayOut(Exactly(148), Exactly(200));
    EXPECT_EQ(matching.GetMeasuredWidth(), 148 - 8 - 20);
}

TEST_F(StackLayout, AlignmentPlacesChildUnlessTooWide) {
    // The stack has 100 x 100 pixels. The left, top, right and bottom margins of the child are 1,
    // 2, 3 and 4.
    constexpr int LTR = LAYOUT_DIRECTION_LTR;
    constexpr int RTL = LAYOUT_DIRECTION_RTL;
    const struct {
        int direction;
        int64_t alignment;
        Area area;
    } cases[] = {
        {LTR, Config::NO_ALIGNMENT, {1, 2, 50, 50}},
        {RTL, Config::NO_ALIGNMENT, {100 - 50 - 3, 2, 50, 50}},
        {RTL, GRAVITY_END | GRAVITY_BOTTOM, {1, 100 - 50 - 4, 50, 50}},
        // In the middle, the margins shift the child by their whole difference.
        {LTR, GRAVITY_CENTER, {(100 - 51) / 2 + 1 - 3, (100 - 51) / 2 + 2 - 4, 51, 51}},
        {LTR, GRAVITY_FILL, {1, 2, 50, 50}},
        // Too wide with its margins, and too high: only the horizontal alignment is ignored.
        {LTR, GRAVITY_RIGHT | GRAVITY_BOTTOM, {1, 100 - 150 - 4, 97, 150}},
    };
    for (const auto& c : cases) {
        AddNewLayout(c.direction);
        Config config(c.area.width, c.area.height);
        config.alignment = c.alignment;
        AddTile(config, {1, 2, 3, 4});
        LayOut(Exactly(100), Exactly(100));
        EXPECT_EQ(Children(), Areas{c.area});
    }
}

TEST_F(StackLayout, ScrollOffsetMovesChildWithAnotherConfigType) {
    UIDirectionalLayoutConfig foreign(10, 10);
    foreign.alignment = GRAVITY_CENTER;  // ignored, since it is not that of a UIStackLayoutConfig
    foreign.SetMargins(1, 2, 3, 4);
    AddTile(Config()).SetLayoutConfig(&foreign);
    layout_->ScrollTo(30, 40);

    LayOut(Exactly(100), Exactly(100));

    EXPECT_EQ(Children(), (Areas{{1 - 30, 2 - 40, 10, 10}}));
}

TEST_F(StackLayout, MeasureAllChildrenNeedsStackLayoutManager) {
    UIDirectionalLayoutManager foreign;
    layout_->SetLayoutManager(&foreign);
    layout_->SetMeasureAllChildren(true);
    EXPECT_FALSE(layout_->GetMeasureAllChildren());
}

/// A stack layout with the layout manager of a scroll view.
struct Viewport : UIStackLayout {
    Viewport() { SetLayoutManager(&manager); }

    UIScrollLayoutManager manager;
};
using ScrollLayout = LayoutFixture<Viewport>;

TEST_F(ScrollLayout, ContentHasNoLimitUnlessItFitsOrFillsViewport) {
    // The viewport is 400 high. Paddings of 20 and margins of 6 leave 374 for the child.
    const struct {
        int height = MATCH_CONTENT;
        int contentHeight = 1000;
        bool fillsViewport = false;
        uint32_t spec = Exactly(400);
        uint32_t childSpec;
    } cases[] = {
        {.childSpec = Unspecified(374)},
        {.height = MATCH_PARENT, .childSpec = Exactly(374)},
        {.height = 374, .contentHeight = 10, .spec = AtMost(400), .childSpec = Exactly(374)},
        {.height = 375, .contentHeight = 10, .childSpec = Unspecified(374)},
        {.height = 0, .contentHeight = 10, .childSpec = Unspecified(374)},
        {.contentHeight = 100, .fillsViewport = true, .childSpec = Exactly(374)},
        {.fillsViewport = true, .childSpec = AtMost(374)},
        // The minimum height leaves free space, but a viewport without a limit stretches no child.
        {.contentHeight = 100,
         .fillsViewport = true,
         .spec = Unspecified(400),
         .childSpec = Unspecified(374)},
    };
    for (const auto& c : cases) {
        AddNewLayout();
        layout_->SetPadding(0, 10, 0, 10);
        layout_->SetMinHeight(300);
        layout_->manager.SetFillComponentPort(c.fillsViewport);
        Tile& content =
            AddTile(Config(MATCH_CONTENT, c.height), {0, 2, 0, 4}, {10, c.contentHeight});
        LayOut(Exactly(50), c.spec);
        EXPECT_EQ(content.specs.y, c.childSpec) << &c - cases;
        EXPECT_EQ(content.GetMeasuredWidth(), c.fillsViewport ? 50 : 10);
    }
}

TEST_F(ScrollLayout, ContentIsNotCutToAtMostViewport) {
    for (const bool fill : {false, true}) {
        AddNewLayout();
        layout_->manager.SetFillComponentPort(fill);
        Tile& column = AddTile(Config(MATCH_PARENT, MATCH_CONTENT), {}, {10, 2000});
        EXPECT_EQ(LayOut(Exactly(50), AtMost(100)), (Area{0, 0, 50, 100}));
        EXPECT_EQ(AreaOf(column), (Area{0, 0, 50, 2000}));

        AddNewLayout();
        layout_->manager.SetFillComponentPort(fill);
        Tile& row = AddTile(Config(MATCH_CONTENT, MATCH_PARENT), {}, {2000, 10});
        EXPECT_EQ(LayOut(AtMost(100), Exactly(50)), (Area{0, 0, 100, 50}));
        EXPECT_EQ(AreaOf(row), (Area{0, 0, 2000, 50}));
    }
}

/// The layout puts each tile into a box of its own. The boxes are its direct children.
class AdaptiveBoxLayout : public LayoutFixture<UIAdaptiveBoxLayout> {
protected:
    Tile& AddOfHeight(int height) { return AddTile(UIMarginLayoutConfig(20, height)); }

    /// Replaces the layout by one of 3 columns. Its first row is 30 high, its second row 40. The
    /// second child is hidden.
    void AddTwoRows(int direction = LAYOUT_DIRECTION_LTR) {
        AddNewLayout(direction);
        layout_->AddAdaptiveRule(0, 1000, 3);
        AddOfHeight(10);
        AddOfHeight(99).SetVisibility(UIComponent::HIDDEN);
        for (const int height : {30, 20, 40, 5}) {
            AddOfHeight(height);
        }
    }
};

TEST_F(AdaptiveBoxLayout, FirstMatchingRuleSetsColumnCount) {
    // A rule has the least width, the width before which it ends, and the number of columns.
    layout_->AddAdaptiveRule(0, 800, 4);
    layout_->AddAdaptiveRule(0, 900, 5);
    EXPECT_EQ(layout_->GetColumns(799), 4u);
    EXPECT_EQ(layout_->GetColumns(800), 5u);
}

TEST_F(AdaptiveBoxLayout, WideLayoutGetsMoreColumnsWhereNoRuleMatches) {
    layout_->AddAdaptiveRule(0, 900, 5);
    // Here the built-in rules apply. They end before INT_MAX, so for that width there is no rule.
    const std::pair<unsigned, unsigned> cases[] = {{1499, 1}, {1500, 2}, {4000, 3}, {INT_MAX, 1}};
    for (const auto& [width, columns] : cases) {
        EXPECT_EQ(layout_->GetColumns(width), columns) << width;
    }
}

TEST_F(AdaptiveBoxLayout, RuleWithoutColumnsIsRefused) {
    EXPECT_NE(CaptureLog([&] {
                  layout_->AddAdaptiveRule(0, 2000, 0);
              }).find("AddAdaptiveRule AdaptiveRule param is illegal"),
              std::string::npos);
    EXPECT_EQ(layout_->GetColumns(10), 1u);
}

TEST_F(AdaptiveBoxLayout, EqualRulesAreRemovedTogether) {
    layout_->AddAdaptiveRule(0, 800, 4);
    layout_->AddAdaptiveRule(0, 900, 5);
    layout_->AddAdaptiveRule(0, 800, 4);
    layout_->RemoveAdaptiveRule(0, 800, 4);
    EXPECT_EQ(layout_->GetColumns(10), 5u);
    layout_->ClearAdaptiveRules();
    EXPECT_EQ(layout_->GetColumns(10), 1u);
}

TEST_F(AdaptiveBoxLayout, RuleChangesApplyInNextFrame) {
    layout_->SetWidth(SIZE);
    AddOfHeight(10);
    Tile& second = AddOfHeight(10);
    const auto columnOfSecond = [&] {
        Draw();
        const int left = second.GetParent()->GetLeft();  // 0, or half the width of the layout
        return left * 2 / SIZE;
    };
    EXPECT_EQ(columnOfSecond(), 0);
    layout_->AddAdaptiveRule(0, 800, 2);
    EXPECT_EQ(columnOfSecond(), 1);
    layout_->RemoveAdaptiveRule(0, 800, 2);
    EXPECT_EQ(columnOfSecond(), 0);
    layout_->AddAdaptiveRule(0, 800, 2);
    EXPECT_EQ(columnOfSecond(), 1);
    layout_->ClearAdaptiveRules();
    EXPECT_EQ(columnOfSecond(), 0);
}

TEST_F(AdaptiveBoxLayout, WithoutWidthLimitWidestBoxSetsSingleColumn) {
    layout_->AddAdaptiveRule(0, INT_MAX, 3);
    AddTile(UIMarginLayoutConfig(MATCH_CONTENT, 10), {1, 2, 3, 4}, {30, 10});
    AddOfHeight(5);
    // With its margins, the first box is 34 wide and 16 high.
    // 0x3FFFFFFF is the greatest size that a spec can hold, and stands for no limit.
    for (const uint32_t widthSpec : {Unspecified(), AtMost(0x3FFFFFFF)}) {
        EXPECT_EQ(LayOut(widthSpec, Unspecified()), (Area{0, 0, 34, 21}));
        EXPECT_EQ(Children(), (Areas{{0, 0, 34, 16}, {0, 16, 34, 5}}));
    }
    EXPECT_EQ(LayOut(AtMost(0), Unspecified()), (Area{0, 0, 0, 0}));  // "at most 0" is a limit
}

TEST_F(AdaptiveBoxLayout, BoxesAreNotMeasuredWithoutHeight) {
    Tile& tile = AddOfHeight(10);
    for (const uint32_t heightSpec : {AtMost(0), Exactly(0)}) {
        EXPECT_EQ(LayOut(Exactly(301), heightSpec).height, 0);
        EXPECT_EQ(tile.measures, 0);
    }
}

TEST_F(AdaptiveBoxLayout, IsAsHighAsItsRowsWithinLimit) {
    AddTwoRows();
    EXPECT_EQ(LayOut(Exactly(301), Unspecified()).height, 30 + 40);
    EXPECT_EQ(LayOut(Exactly(301), Exactly(30)).height, 30);
    EXPECT_FALSE(layout_->GetChildAt(4)->IsShown());  // the first box of the second row
    EXPECT_EQ(LayOut(Exactly(301), AtMost(50)).height, 50);
}

TEST_F(AdaptiveBoxLayout, BoxesFillRowsFromLeftInBothDirections) {
    for (const int direction : {LAYOUT_DIRECTION_LTR, LAYOUT_DIRECTION_RTL}) {
        AddTwoRows(direction);
        // Each box takes a third of the width. The second box belongs to the hidden child.
        EXPECT_EQ(LayOut(AtMost(301), Unspecified(100)), (Area{0, 0, 301, 70}));
        EXPECT_EQ(Children(), (Areas{{0, 0, 100, 10},
                                     {0, 0, 0, 0},
                                     {100, 0, 100, 30},
                                     {200, 0, 100, 20},
                                     {0, 30, 100, 40},
                                     {100, 30, 100, 5}}));
    }
}

TEST_F(AdaptiveBoxLayout, ChildIsInTheMiddleOfItsWiderBox) {
    for (const int direction : {LAYOUT_DIRECTION_LTR, LAYOUT_DIRECTION_RTL}) {
        AddNewLayout(direction);
        const Tile& tile = AddOfHeight(10);  // 20 wide
        LayOut(Exactly(100), Unspecified());
        EXPECT_EQ(AreaOf(tile), (Area{40, 0, 20, 10}));
    }
}

TEST_F(AdaptiveBoxLayout, FloatingStackLayoutIsNoBox) {
    // The boxes are stack layouts too. But a floating child lies over them, and takes no column.
    AddOfHeight(10);
    UIStackLayout floating;
    floating.AddComponent(&Make<Tile>(), 20, 50);
    UIFloatingLayoutConfig config(20, 50);
    layout_->AddComponent(&floating, &config);
    EXPECT_EQ(LayOut(Exactly(100), AtMost(500)).height, 10);
    layout_->RemoveComponentAt(1);
    EXPECT_EQ(floating.GetParent(), nullptr);
}

TEST_F(AdaptiveBoxLayout, TapsReachChildrenInBothDirections) {
    layout_->SetWidth(SIZE);
    layout_->AddAdaptiveRule(0, 1000, 2);
    std::vector<Tile*> tapped;
    for (int i = 0; i < 2; ++i) {
        Tile& tile = AddOfHeight(20);
        tile.SetOnClickCallback([&](UIComponent*) { tapped.push_back(&tile); });
    }
    TouchPlayer touch(Window());
    for (const int direction : {LAYOUT_DIRECTION_LTR, LAYOUT_DIRECTION_RTL, LAYOUT_DIRECTION_LTR}) {
        layout_->SetLayoutDirection(direction);
        Draw();
        tapped.clear();
        touch.Tap({SIZE / 4, 10});
        touch.Tap({SIZE * 3 / 4, 10});
        ASSERT_EQ(tapped.size(), 2u);
        EXPECT_EQ(tapped[0]->GetParent(), layout_->GetChildAt(0));  // the left box is the first
    }
}

TEST_F(AdaptiveBoxLayout, BoxIsHiddenWhileItsRowLiesOutside) {
    AddOfHeight(40);
    Tile& second = AddOfHeight(10);
    // The second box begins 40 pixels below the top.
    for (const auto& [width, height, shown] :
         {std::tuple(100, 50, true), {100, 30, false}, {100, 50, true}, {0, 0, false}}) {
        LayOut(Exactly(width), Exactly(height));
        EXPECT_EQ(second.IsShown(), shown);
    }
}

TEST_F(AdaptiveBoxLayout, RefusedAddComponentChangesNothing) {
    Tile& inside = AddOfHeight(10);
    Tile& fresh = Make<Tile>();
    UIComponent& taken = Add(root_, {0, 0, 5, 5});
    Config config(77, 77);  // no component has this size yet
    const std::pair<UIComponent*, int> cases[] = {
        {nullptr, -1},
        {layout_, -1},
        {&root_, -1},
        {&inside, 0},             // is in this layout already
        {&taken, -1},             // is in another container
        {&fresh, 2},              // beyond the end
        {inside.GetParent(), -1}  // the box
    };
    for (const auto& [child, index] : cases) {
        EXPECT_FALSE(layout_->AddComponent(child, index, &config));
        EXPECT_EQ(layout_->GetChildCount(), 1u);
        EXPECT_TRUE(child == nullptr || child->GetLayoutConfig()->width != 77);
    }
    EXPECT_FALSE(layout_->RemoveComponent(&fresh));

    // Afterwards, the component that was refused only for its index can still be added.
    EXPECT_TRUE(layout_->AddComponent(&fresh, 0));
    EXPECT_EQ(fresh.GetParent(), layout_->GetChildAt(0));
}

TEST_F(AdaptiveBoxLayout, BoxIsRemovedWithItsChild) {
    // The heights are powers of 2, so the height of the layout tells which boxes are left.
    auto doomed = std::make_unique<Tile>();
    layout_->AddComponent(doomed.get(), 20, 64);
    std::vector<Tile*> tiles;
    for (const int height : {1, 2, 4, 8, 16, 32}) {
        tiles.push_back(&AddOfHeight(height));
    }
    const auto getHeight = [&] {
        EXPECT_TRUE(layout_->NeedLayout());
        return LayOut(Exactly(100), AtMost(500)).height;
    };

    EXPECT_EQ(getHeight(), 127);
    doomed.reset();
    EXPECT_EQ(getHeight(), 63);
    layout_->RemoveComponentAt(0);
    EXPECT_EQ(getHeight(), 62);
    layout_->RemoveComponents(/*firstIndex=*/3, /*count=*/SIZE_MAX);
    EXPECT_EQ(getHeight(), 2 + 4 + 8);
    EXPECT_TRUE(layout_->RemoveComponent(tiles[2]));
    EXPECT_EQ(getHeight(), 2 + 8);
    layout_->RemoveRemoveAllComponents();
    EXPECT_EQ(layout_->GetChildCount(), 0u);
    EXPECT_TRUE(std::ranges::none_of(tiles, &UIComponent::GetParent));
}

TEST_F(AdaptiveBoxLayout, BoxStaysWhenItsChildIsBroughtToFront) {
    Tile& tile = AddOfHeight(10);
    tile.GetParent()->BringChildToFront(&tile);
    EXPECT_EQ(layout_->GetChildCount(), 1u);
}

TEST_F(AdaptiveBoxLayout, ReorderingChildMovesItsBox) {
    Tile& tile = AddOfHeight(10);
    AddOfHeight(20);
    const UIComponent* const box = tile.GetParent();
    tile.AddBindStateCallbacks([](auto*) {},
                               [](auto*) { ADD_FAILURE() << "the child has left its box"; });

    for (const bool front : {true, false}) {
        front ? layout_->BringChildToFront(&tile) : layout_->BringChildToRear(&tile);
        EXPECT_EQ(layout_->GetChildAt(front ? 1 : 0), box);
        EXPECT_EQ(tile.GetParent(), box);
    }

    tile.RemoveBindStateCallbacks(/*position=*/0);  // the tile may leave when the test ends
}

TEST_F(AdaptiveBoxLayout, DestroyedChildWithFocusTakesItsBoxAlong) {
    auto doomed = std::make_unique<UIStackLayout>();
    Tile& focused = Make<Tile>(10, 10);
    constexpr uint32_t FLAGS = UIComponent::CLICKABLE | UIComponent::FOCUSABLE_IN_TOUCH_MODE;
    focused.SetFlags(FLAGS, /*mask=*/FLAGS);
    doomed->AddComponent(&focused);
    layout_->AddComponent(doomed.get());
    LayOut(Exactly(100), Exactly(100));
    focused.RequestFocus();
    ASSERT_TRUE(layout_->HasFocus());

    doomed.reset();

    EXPECT_EQ(layout_->GetChildCount(), 0u);
    EXPECT_FALSE(layout_->HasFocus());
}

TEST_F(AdaptiveBoxLayout, TransitionFadesOutRemovedChildWithItsBox) {
    UIComponentTransition transition;
    layout_->SetWidth(100);
    layout_->SetHeight(100);
    Tile& removed = AddOfHeight(10);
    AddOfHeight(5);
    Draw();
    layout_->SetComponentTransition(&transition);

    const std::function<void()> removals[] = {
        [&] { layout_->RemoveComponent(&removed); },
        [&] { layout_->RemoveComponents(/*firstIndex=*/0, /*count=*/1); },
        [&] { removed.GetParent()->RemoveComponent(&removed); },
    };
    for (const auto& removeChild : removals) {
        removeChild();
        EXPECT_EQ(removed.GetParent(), nullptr);
        // The first frame starts the animation, and the second sets its start time.
        Tick(std::chrono::milliseconds(0));
        Tick(std::chrono::milliseconds(0));
        Tick(std::chrono::milliseconds(150));  // half of the animation
        ASSERT_TRUE(removed.IsAddedToScene());
        const UILayerGroup* const contentOfBox = removed.GetLayerGroup().GetParent();
        EXPECT_FLOAT_EQ(contentOfBox->GetParent()->GetAlpha(), 0.5f);  // the alpha of the box
        RunUntilIdle();
        EXPECT_FALSE(removed.IsAddedToScene());
        EXPECT_EQ(removed.GetLayerGroup().GetParent(), nullptr);
        layout_->AddComponent(&removed, /*index=*/0);
        RunUntilIdle();
    }
}

TEST_F(AdaptiveBoxLayout, EmptyBoxesDisappearWithTransition) {
    UIComponentTransition transition;
    layout_->SetWidth(100);
    layout_->SetHeight(100);
    AddOfHeight(10);
    auto doomed = std::make_unique<Tile>();
    layout_->AddComponent(doomed.get(), 20, 20);
    Tile& taken = AddOfHeight(10);
    AddOfHeight(5);
    Draw();
    layout_->SetComponentTransition(&transition);

    // One child is added elsewhere while its box fades out, another is destroyed.
    layout_->RemoveComponent(&taken);
    Draw();
    root_.AddComponent(&taken);
    doomed.reset();
    RunUntilIdle();

    EXPECT_FALSE(transition.IsRunning());
    EXPECT_TRUE(taken.IsAddedToScene());
    EXPECT_EQ(Children(), (Areas{{0, 0, 100, 10}, {0, 10, 100, 5}}));  // the first and the last
}

TEST_F(AdaptiveBoxLayout, RemovingAllChildrenSkipsTransition) {
    UIComponentTransition transition;
    Tile& tile = AddOfHeight(10);
    LayOut(Exactly(100), Exactly(100));
    Draw();
    ASSERT_TRUE(tile.IsAddedToScene());
    layout_->SetComponentTransition(&transition);

    layout_->RemoveRemoveAllComponents();

    EXPECT_FALSE(tile.IsAddedToScene());
}

TEST_F(AdaptiveBoxLayout, ChildrenOutliveTheLayout) {
    auto layout = std::make_unique<UIAdaptiveBoxLayout>();
    Tile& child = Make<Tile>();
    root_.AddComponent(layout.get());
    layout->AddComponent(&child);
    layout.reset();
    EXPECT_EQ(child.GetParent(), nullptr);
    EXPECT_FALSE(child.IsAddedToScene());
}

template <typename Layout>
using EachLayout = LayoutFixture<Layout>;
using Layouts = testing::Types<UIDirectionalLayout, UIDependentLayout, UIStackLayout, Viewport,
                               UIAdaptiveBoxLayout>;
TYPED_TEST_SUITE(EachLayout, Layouts);

TYPED_TEST(EachLayout, ChildMayReleaseItselfOrLayoutWhileMeasured) {
    HostOwned<TypeParam> layout;
    HostOwned<Tile> doomed;
    const std::function<void()> endings[] = {
        [&] { doomed.reset(); },
        [&] { layout.reset(); },
        [&] { layout->SetLayoutManager(nullptr); },
    };
    for (const auto& ending : endings) {
        layout = MakeHostOwned<TypeParam>();
        doomed = MakeHostOwned<Tile>();
        Tile before(10, 10);
        Tile after(10, 10);
        for (Tile* tile : {&before, doomed.get(), &after}) {
            layout->AddComponent(tile, MATCH_PARENT, MATCH_CONTENT);
        }
        doomed->onMeasure = ending;

        layout->Measure(AtMost(100), AtMost(100));
        this->RunTasks();  // destroys what the callback has released

        EXPECT_EQ(after.GetParent() != nullptr, layout != nullptr);
        if (doomed == nullptr) {  // the layout goes on with the other two children
            layout->Measure(AtMost(100), AtMost(100));
            EXPECT_EQ(layout->GetChildCount(), 2u);
            EXPECT_EQ(after.GetMeasuredHeight(), 10);
        }
        layout.reset();
        this->RunTasks();
    }
}

}  // namespace
}  // namespace KIVO::QOR
