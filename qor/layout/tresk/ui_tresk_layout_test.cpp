#include "qor/layout/tresk/ui_tresk_layout.h"

#include <cmath>
#include <memory>
#include <optional>

#include "qor/animation/ui_component_transition.h"
#include "qor/label/ui_text.h"
#include "qor/layout/ui_stack_layout.h"
#include "qor/layout/ui_stack_layout_manager.h"
#include "qor/widget/scroll/ui_scroll_view.h"
#include "testing/box_paint.h"
#include "testing/capture_log.h"
#include "testing/host_owned.h"
#include "testing/layout_fixture.h"

namespace KIVO::QOR {
namespace {

using Config = UITreskLayoutConfig;
using Numbers = std::vector<int>;
using enum UITreskLayoutManager::Option;

constexpr UITreskLayoutManager::Option OPTIONS[] = {FOLD,
                                                    SCALE,
                                                    HIDE,
                                                    EQUALIZE,
                                                    WEIGHT,
                                                    EXTEND,
                                                    EXTEND_REVEAL,
                                                    HORIZONTAL_STRETCH,
                                                    VERTICAL_STRETCH};

bool Has(const std::string& log, const char* line) {
    return log.find(line) != std::string::npos;
}

Config& ConfigOf(const UIComponent& child) {
    return *QorDynamicCast<Config>(child.GetLayoutConfig());
}

/// A row that fills its parent.
class TreskLayout : public LayoutFixture<UITreskLayout> {
protected:
    void Start(unsigned options, int direction = LAYOUT_DIRECTION_LTR) {
        root_.RemoveComponent(layout_);
        AddNewLayout(direction);
        layout_->SetOrientation(UILayoutManager::HORIZONTAL);
        layout_->SetWidth(MATCH_PARENT);
        layout_->SetHeight(MATCH_PARENT);
        for (const auto option : OPTIONS) {
            layout_->GetTreskLayoutManager()->SetOption(option, (options & option) != 0);
        }
    }

    /// Twice, which must make no difference.
    Areas Arrange(int width, int height) {
        LayOut(Exactly(width), Exactly(height));
        const Areas first = Children();
        LayOut(Exactly(width), Exactly(height));
        EXPECT_EQ(Children(), first);
        return first;
    }

    Tile& AddScaled(int width, int height, float ratio, const Sides& margins = {}) {
        Config config(width, height);
        config.widthScaleRatio = config.heightScaleRatio = ratio;
        return AddTile(config, margins);
    }

    bool ComesToRest() {
        Draw();
        for (int frame = 0; frame < 4; ++frame) {
            Tick();
        }
        return !IsFrameRequested();
    }
};

// Settings. ---------------------------------------------------------------------------------------

TEST_F(TreskLayout, NegativeLengthIsRefusedAndAnotherAsksForALayout) {
    using L = UITreskLayout;
    const struct {
        void (L::*set)(int);
        int (L::*get)() const;
        int first;
        const char* refusal;
    } cases[] = {
        {&L::SetMaxWidth, &L::GetMaxWidth, INT_MAX, "maxWidth is invalided"},
        {&L::SetMaxHeight, &L::GetMaxHeight, INT_MAX, "maxHeight is invalided"},
        {&L::SetLayoutHorizontalFilteredMin, &L::GetLayoutHorizontalFilteredMin, 0, ""},
        {&L::SetLayoutHorizontalFilteredMax, &L::GetLayoutHorizontalFilteredMax, INT_MAX, ""},
        {&L::SetLayoutVerticalFilteredMin, &L::GetLayoutVerticalFilteredMin, 0, ""},
        {&L::SetLayoutVerticalFilteredMax, &L::GetLayoutVerticalFilteredMax, INT_MAX, ""},
        {&L::SetLayoutMinExtendMargin, &L::GetLayoutMinExtendMargin, 0, "minMargin is invalided"},
        {&L::SetLayoutDefaultExtendMargin, &L::GetLayoutDefaultExtendMargin, 0,
         "defaultMargin is invalided"},
        {&L::SetLayoutExtendRevealLength, &L::GetLayoutExtendRevealLength, 48,
         "revealLength is invalided"},
        {&L::SetMinEqualizeMargin, &L::GetMinEqualizeMargin, 0, "minEqualizeMargin is invalided"},
        {&L::SetMaxEqualizeMargin, &L::GetMaxEqualizeMargin, INT_MAX,
         "maxEqualizeMargin is invalided"},
    };
    for (const auto& [set, get, first, refusal] : cases) {
        AddNewLayout();
        LayOut(Exactly(10), Exactly(10));
        const std::string log = CaptureLog([&, set = set] { std::invoke(set, *layout_, -1); });
        EXPECT_TRUE(*refusal == 0 ? log.empty() : Has(log, refusal)) << refusal;
        EXPECT_EQ(std::invoke(get, *layout_), first) << refusal;
        EXPECT_FALSE(layout_->NeedLayout()) << refusal;
        std::invoke(set, *layout_, 7);
        EXPECT_EQ(std::invoke(get, *layout_), 7) << refusal;
        EXPECT_TRUE(layout_->NeedLayout()) << refusal;
    }
}

TEST_F(TreskLayout, SwitchesAskForALayoutAlwaysOrOnAChange) {
    using L = UITreskLayout;
    const std::tuple<void (L::*)(bool), bool, bool> cases[] = {
        {&L::SetLayoutFoldEnabled, true, true},      {&L::SetLayoutWeightEnabled, true, true},
        {&L::SetLayoutExtendEnabled, true, true},    {&L::SetLayoutHideEnabled, false, true},
        {&L::SetLayoutEqualizeEnabled, false, true}, {&L::SetLayoutScaleEnabled, false, true}};
    for (const auto& [set, unchanged, changed] : cases) {
        AddNewLayout();
        LayOut(Exactly(10), Exactly(10));
        std::invoke(set, *layout_, false);
        EXPECT_EQ(layout_->NeedLayout(), unchanged);
        std::invoke(set, *layout_, true);
        EXPECT_EQ(layout_->NeedLayout(), changed);
    }
}

TEST_F(TreskLayout, LimitsDoNotCrossAndClampTheSpecs) {
    layout_->SetLayoutHorizontalFilteredMin(200);
    layout_->SetMaxWidth(100);
    EXPECT_EQ(layout_->GetMaxWidth(), 100);
    layout_->SetMaxHeight(60);
    layout_->SetLayoutVerticalFilteredMin(61);
    EXPECT_EQ(LayOut(Exactly(150), Exactly(150)), (Area{0, 0, 200, 60}));
    EXPECT_EQ(LayOut(Exactly(250), Exactly(50)), (Area{0, 0, 250, 50}));

    layout_->SetMaxEqualizeMargin(0);
    layout_->SetMinEqualizeMargin(INT_MAX);
    EXPECT_EQ(layout_->GetMaxEqualizeMargin(), INT_MAX);
    EXPECT_EQ(layout_->GetMinEqualizeMargin(), 0);
}

TEST_F(TreskLayout, PassKeepsOnlyTheStrongestMode) {
    constexpr unsigned STRETCH = HORIZONTAL_STRETCH | VERTICAL_STRETCH;
    unsigned options = ~0u;
    for (const unsigned mode : std::initializer_list<unsigned>{FOLD, SCALE, HIDE, EQUALIZE, WEIGHT,
                                                               EXTEND | EXTEND_REVEAL, STRETCH}) {
        Start(options);
        layout_->SetOrientation(UILayoutManager::VERTICAL);
        LayOut(Exactly(10), Exactly(10));
        for (const auto option : OPTIONS) {
            EXPECT_EQ(layout_->GetTreskLayoutManager()->HasOption(option), (mode & option) != 0);
        }
        options &= ~mode;
    }
}

TEST_F(TreskLayout, SettingsStayItsOwnUnderAnotherManager) {
    UIStackLayoutManager stack;
    layout_->SetLayoutManager(&stack);
    layout_->SetOrientation(UILayoutManager::HORIZONTAL);
    layout_->SetLayoutWeightEnabled(true);
    EXPECT_TRUE(stack.IsVertical());
    AddTile(Config(10, 10));
    AddTile(Config(10, 10));

    layout_->SetLayoutManager(layout_->GetTreskLayoutManager());
    EXPECT_EQ(Arrange(100, 10), (Areas{{0, 0, 50, 10}, {50, 0, 50, 10}}));
}

TEST_F(TreskLayout, WithoutOptionsItIsADirectionalLayout) {
    Start(0);
    layout_->SetAlignment(GRAVITY_BOTTOM);
    UIDirectionalLayoutConfig weighted(0, 10);
    weighted.weight = 1;
    weighted.alignment = GRAVITY_TOP;
    AddTile(UIMarginLayoutConfig(20, 10), {1, 2, 3, 4});
    AddTile(weighted);
    EXPECT_EQ(Arrange(100, 50), (Areas{{1, 36, 20, 10}, {24, 0, 76, 10}}));
    const std::string log = CaptureLog([&] { LayOut(Exactly(100), Exactly(50)); });
    EXPECT_TRUE(Has(log, "Horizontal weight not open") && Has(log, "Vertical stretch not open"));
}

// The modes that have both axes. ------------------------------------------------------------------

enum class Run { COLUMN, ROW, ROW_FROM_THE_RIGHT };

/// Tells of starts and lengths along the run, inside paddings of 7.
class TreskRun : public TreskLayout, public testing::WithParamInterface<Run> {
protected:
    static constexpr int PADDING = 7;

    void Start(unsigned options) {
        TreskLayout::Start(options, rtl_ ? LAYOUT_DIRECTION_RTL : LAYOUT_DIRECTION_LTR);
        layout_->SetOrientation(axis_.IsVertical());
        layout_->SetPadding(PADDING, PADDING, PADDING, PADDING);
    }
    Tile& AddItem(int length, int before = 0, int after = 0) {
        const Vector2<int> size = axis_.Join(length, 10);
        Config config(size.x, size.y);
        axis_.IsVertical() ? config.SetMargins(0, before, 0, after)
                           : config.SetMarginsRelative(before, 0, after, 0);
        return AddTile(config);
    }
    void AddItems(const Numbers& lengths) {
        std::ranges::for_each(lengths, [this](int length) { AddItem(length, 3, 4); });
    }
    Areas ArrangeIn(int length) {
        const Vector2<int> size = axis_.Join(length + 2 * PADDING, 1000);
        return Arrange(size.x, size.y);
    }
    Numbers StartsIn(int length) {
        Numbers starts;
        for (const Area& area : ArrangeIn(length)) {
            starts.push_back(rtl_ ? length - area.x - area.width : axis_.Of(area.x, area.y));
        }
        return starts;
    }
    Numbers LengthsIn(int length) {
        Numbers lengths;
        for (const Area& area : ArrangeIn(length)) {
            lengths.push_back(axis_.Of(area.width, area.height));
        }
        return lengths;
    }

    const LayoutAxis axis_{GetParam() == Run::COLUMN};
    const bool rtl_ = GetParam() == Run::ROW_FROM_THE_RIGHT;
};

INSTANTIATE_TEST_SUITE_P(Tresk, TreskRun,
                         testing::Values(Run::COLUMN, Run::ROW, Run::ROW_FROM_THE_RIGHT));

TEST_P(TreskRun, RatiosTakeTheirPartAndTheOthersShareTheRest) {
    const std::pair<std::vector<float>, Numbers> cases[] = {
        {{0.5f, -1, -1}, {500, 250, 250}}, {{0.3f, 0.3f, -0.5f}, {300, 300, 400}},
        {{-1, -1, -1}, {333, 333, 333}},   {{0.75f, 0.75f, -1}, {750, 750, 0}},
        {{NAN, 0, -1}, {0, 0, 1000}},
    };
    for (const auto& [ratios, lengths] : cases) {
        Start(WEIGHT);
        for (const float ratio : ratios) {
            Config& config = ConfigOf(AddItem(10, 3, 7));
            config.weightRatio = ratio;
            config.weight = 5;
        }
        EXPECT_EQ(LengthsIn(1030), lengths);
    }
}

TEST_P(TreskRun, HiddenChildKeepsItsShareOnlyInAColumn) {
    Start(WEIGHT);
    AddItem(10);
    AddItem(10, 20).SetVisibility(UIComponent::HIDDEN);
    EXPECT_EQ(LengthsIn(100), Numbers{axis_.Of(100, 40)});
}

TEST_P(TreskRun, GreatestPriorityIsHiddenFirstButNeverTheLastThatAreLeft) {
    const struct {
        Numbers priorities;
        int room;
        Numbers left;
    } cases[] = {
        {{0, 1, 2}, 363, {100, 101, 102}}, {{0, 1, 2}, 362, {100, 101}},
        {{2, 0, 1}, 242, {101}},           {{2, 2, 0}, 362, {102}},
        {{1, 1, 1}, 10, {100, 101, 102}},  {{5, 1, 1}, 10, {101, 102}},
    };
    for (const auto& [priorities, room, left] : cases) {
        Start(HIDE);
        for (int i = 0; i < 3; ++i) {
            ConfigOf(AddItem(100 + i, 5, 15)).hidePriority = priorities[i];
        }
        layout_->GetChildAt(1)->SetVisibility(UIComponent::HIDDEN);
        EXPECT_EQ(LengthsIn(room), left);
        EXPECT_EQ(LengthsIn(500).size(), 3u);
        axis_.ConfiguredSize(*layout_) = MATCH_CONTENT;
        EXPECT_EQ(LengthsIn(10).size(), 3u);
    }
}

TEST_P(TreskRun, HiddenChildShowsAgainInAnotherModeAndAnotherLayout) {
    for (const unsigned mode : {0u, unsigned{FOLD}, unsigned{SCALE}, unsigned{WEIGHT}}) {
        Start(HIDE);
        AddItem(100);
        Tile& hidden = AddItem(100);
        ConfigOf(hidden).hidePriority = 1;
        ASSERT_EQ(LengthsIn(120).size(), 1u);
        layout_->SetLayoutHideEnabled(false);
        for (const auto option : OPTIONS) {
            layout_->GetTreskLayoutManager()->SetOption(option, (mode & option) != 0);
        }
        EXPECT_EQ(LengthsIn(120).size(), 2u) << mode;
    }
    Start(HIDE);
    AddItem(100);
    Tile& removed = AddItem(100);
    ConfigOf(removed).hidePriority = 1;
    ASSERT_EQ(LengthsIn(120).size(), 1u);
    layout_->RemoveComponent(&removed);
    EXPECT_EQ(removed.GetVisibility(), UIComponent::VISIBLE);
}

TEST_P(TreskRun, ChildCountsForHidingByItsMinimumAndWithoutALengthNotAtAll) {
    Start(HIDE);
    AddItem(0, 50, 50);
    Tile& small = AddItem(10);
    ConfigOf(small).hidePriority = 1;
    EXPECT_TRUE(
        Has(CaptureLog([&] { EXPECT_EQ(LengthsIn(20).size(), 2u); }), "Required is illegal"));
    axis_.IsVertical() ? small.SetMinHeight(21) : small.SetMinWidth(21);
    EXPECT_EQ(LengthsIn(20).size(), 1u);
}

TEST_P(TreskRun, ExtendingFillsTheLengthWithWholeChildren) {
    const struct {
        unsigned options;
        int minMargin, room;
        Numbers starts;
    } cases[] = {
        {EXTEND | EXTEND_REVEAL, 0, 1000, {0, 238, 476, 714}},
        {EXTEND | EXTEND_REVEAL, 38, 1000, {0, 238, 476, 714}},
        {EXTEND | EXTEND_REVEAL, 40, 1000, {0, 318, 635, 952}},
        {EXTEND | EXTEND_REVEAL, 0, 148, {100, 400, 700, 1000}},
        {EXTEND | EXTEND_REVEAL, 0, 208, {160, 520, 880, 1240}},
        {EXTEND, 0, 1000, {0, 200, 400, 600}},
        {EXTEND_REVEAL, 0, 1000, {3, 210, 417, 624}},
    };
    for (const auto& [options, minMargin, room, starts] : cases) {
        Start(options);
        layout_->SetLayoutMinExtendMargin(minMargin);
        AddItems({200, 200, 200, 200});
        AddItem(200).SetVisibility(UIComponent::HIDDEN);
        EXPECT_EQ(StartsIn(room), starts);
    }
}

TEST_P(TreskRun, ExtendedContentIsCutOnlyByTheLayout) {
    Start(EXTEND | EXTEND_REVEAL);
    for (int i = 0; i < 4; ++i) {
        AddTile(Config(), {}, {200, 200});
    }
    EXPECT_EQ(LengthsIn(500), (Numbers{200, 200, 200, 200}));
}

TEST_F(TreskLayout, ExtendedColumnKeepsItsStartMarginsFromTheFirstLayoutOn) {
    Start(EXTEND, LAYOUT_DIRECTION_RTL);
    layout_->SetOrientation(UILayoutManager::VERTICAL);
    Config config(10, 10);
    config.SetMarginsRelative(3, 0, 0, 0);
    AddTile(config);
    EXPECT_EQ(Arrange(100, 100), (Areas{{87, 0, 10, 10}}));
}

TEST_P(TreskRun, ChildrenOfDifferentLengthsGetTheDefaultMarginAndEndTheReveal) {
    Start(EXTEND | EXTEND_REVEAL);
    layout_->SetLayoutDefaultExtendMargin(5);
    layout_->SetLayoutExtendRevealLength(4);
    AddItems({10, MATCH_CONTENT});
    EXPECT_EQ(StartsIn(40), (Numbers{0, 18}));
    AddItem(11);
    const std::string log = CaptureLog([&] { EXPECT_EQ(StartsIn(40), (Numbers{0, 15, 30})); });
    EXPECT_EQ(Has(log, "tresk layout extend default margin: 5."), !axis_.IsVertical());
    EXPECT_FALSE(layout_->GetLayoutExtendRevealEnabled());
}

TEST_P(TreskRun, EqualizingMakesEqualGapsWithinTheirLimits) {
    const struct {
        int type, min, max;
        Numbers lengths, starts;
    } cases[] = {
        {0, 0, INT_MAX, {200, 200, 200}, {100, 400, 700}},
        {1, 0, INT_MAX, {200, 200, 200}, {0, 400, 800}},
        {2, 0, 30, {200, 200, 200}, {30, 260, 490}},
        {1, 250, 300, {200, 200, 200}, {0, 450, 900}},
        {1, 0, INT_MAX, {200}, {400}},
        {0, 20, INT_MAX, {MATCH_PARENT}, {20}},
    };
    for (const auto& [type, min, max, lengths, starts] : cases) {
        Start(EQUALIZE);
        layout_->SetEqualizeType(type);
        layout_->SetMinEqualizeMargin(min);
        layout_->SetMaxEqualizeMargin(max);
        AddItems(lengths);
        AddItem(500).SetVisibility(UIComponent::HIDDEN);
        EXPECT_EQ(StartsIn(1000), starts);
    }
}

TEST_P(TreskRun, WeightedChildWithoutALengthStopsEqualizing) {
    Start(EQUALIZE);
    AddItem(20, 3);
    ConfigOf(AddItem(0)).weight = 1;
    EXPECT_EQ(StartsIn(100), (Numbers{3, 23}));
}

TEST_P(TreskRun, ChildrenGetTheirMarginsBackAndKeepTheGapsWhenTheLayoutOnlyMoves) {
    for (const unsigned mode : {EQUALIZE, EXTEND, SCALE}) {
        Start(mode);
        AddItems({20, 20});
        layout_->Measure(Exactly(500), Exactly(500));  // a second one follows before any layout
        const Areas areas = ArrangeIn(100);
        for (const int x : {1, 2}) {
            layout_->Layout({x, 0, layout_->GetWidth(), layout_->GetHeight()});
            EXPECT_EQ(Children(), areas);
            const AxisSides margins = axis_.Margins(*layout_->GetChildAt(1));
            EXPECT_EQ(Numbers({margins.before, margins.after}),
                      (rtl_ ? Numbers{4, 3} : Numbers{3, 4}));
        }
    }
}

TEST_P(TreskRun, WholeIsScaledFromTheNaturalSizesOfThoseThatAreShown) {
    Start(SCALE);
    AddItem(80, 5, 15);
    Tile& second = AddItem(100);
    EXPECT_EQ(LengthsIn(400), (Numbers{160, 200}));
    EXPECT_EQ(StartsIn(400), (Numbers{10, 200}));
    Tile& third = AddItem(600);
    EXPECT_EQ(LengthsIn(400), (Numbers{40, 50, 300}));
    third.SetVisibility(UIComponent::HIDDEN);
    EXPECT_EQ(LengthsIn(400), (Numbers{160, 200}));
    layout_->RemoveComponent(&second);
    EXPECT_EQ(LengthsIn(400), Numbers{320});
    EXPECT_EQ(axis_.ConfiguredSize(second), 100);
}

TEST_F(TreskLayout, WhatScrollsDownSharesTheWidthThatItIsOfferedButNoHeight) {
    const struct {
        unsigned orientation;
        uint32_t widthSpec;
        Areas areas;
    } cases[] = {
        {UILayoutManager::HORIZONTAL, Unspecified(100), {{0, 0, 50, 10}, {50, 0, 50, 10}}},
        {UILayoutManager::HORIZONTAL, Unspecified(), {{0, 0, 10, 10}, {10, 0, 20, 10}}},
        {UILayoutManager::VERTICAL, Unspecified(100), {{0, 0, 20, 10}, {0, 10, 20, 10}}},
    };
    for (const auto& [orientation, widthSpec, areas] : cases) {
        Start(WEIGHT);
        layout_->SetOrientation(orientation);
        AddTile(layout_->GetOrientation() == UILayoutManager::VERTICAL ? Config(20, 0)
                                                                       : Config(0, 10));
        AddTile(Config(20, 10));
        LayOut(widthSpec, Unspecified(70));
        EXPECT_EQ(Children(), areas);
    }
}

TEST_F(TreskLayout, ColumnDirectlyInAScrollViewGoesByTheHeightOfTheView) {
    const struct {
        unsigned mode;
        Areas areas;
    } cases[] = {
        {WEIGHT, {{0, 0, 20, 35}, {0, 35, 20, 35}}},
        {SCALE, {{0, 0, 70, 35}, {0, 35, 70, 35}}},
    };
    for (const auto& [mode, areas] : cases) {
        Start(mode);
        root_.RemoveComponent(layout_);
        auto& scroll = Add<UIScrollView>(root_, {0, 0, 100, 70});
        layout_->SetOrientation(UILayoutManager::VERTICAL);
        scroll.AddComponent(layout_, MATCH_PARENT, MATCH_CONTENT);
        AddTile(Config(20, 10));
        AddTile(Config(20, 10));
        Draw();
        EXPECT_EQ(Children(), areas) << mode;
        scroll.RemoveComponent(layout_);
        root_.AddComponent(layout_);
    }
}

TEST_F(TreskLayout, SharedLengthsGoWithTheOrientation) {
    Start(WEIGHT);
    AddTile(Config(), {}, {20, 10});
    AddTile(Config(), {}, {20, 10});
    for (int turn = 0; turn < 2; ++turn) {
        layout_->SetOrientation(UILayoutManager::HORIZONTAL);
        EXPECT_EQ(Arrange(100, 80), (Areas{{0, 0, 50, 10}, {50, 0, 50, 10}}));
        layout_->SetOrientation(UILayoutManager::VERTICAL);
        EXPECT_EQ(Arrange(100, 80), (Areas{{0, 0, 20, 40}, {0, 40, 20, 40}}));
    }
}

// Scaling. ----------------------------------------------------------------------------------------

TEST_F(TreskLayout, ScaledChildrenFollowTheirContent) {
    for (const float ratio : {Config::NO_RATIO, 0.5f}) {
        Start(SCALE);
        Config config;
        config.widthScaleRatio = config.heightScaleRatio = ratio;
        const bool alone = ratio > 0;
        Tile& picture = AddTile(config, {}, {0, 0});
        Tile& name = AddTile(config, {}, {40, 10});
        const auto widthsWith = [&](int pictureWidth, int nameWidth) {
            picture.content = {pictureWidth, 10};
            name.content = {nameWidth, 10};
            picture.RequestLayout();
            name.RequestLayout();
            Arrange(400, 400);
            return Vector2(picture.GetWidth(), name.GetWidth());
        };
        EXPECT_EQ(widthsWith(0, 40), Vector2(0, alone ? 200 : 400));
        EXPECT_EQ(widthsWith(40, 40), Vector2(200, 200));
        EXPECT_EQ(widthsWith(40, 120), alone ? Vector2(200, 200) : Vector2(100, 300));
        EXPECT_EQ(widthsWith(120, 40), alone ? Vector2(200, 200) : Vector2(300, 100));
    }
}

TEST_F(TreskLayout, ScalingBeginsWithWhatTheChildrenAskForEachTime) {
    Start(SCALE);
    Tile& first = AddTile(Config(), {2, 0, 2, 0}, {8, 10});
    Tile& second = AddTile(Config(), {}, {20, 10});
    first.SetPadding(4, 0, 4, 0);
    const auto expectScaledTo = [&](int ratio) {
        EXPECT_EQ(Arrange(40 * ratio, 100), (Areas{{2 * ratio, 0, 16 * ratio, 10 * ratio},
                                                   {20 * ratio, 0, 20 * ratio, 10 * ratio}}));
        EXPECT_EQ(first.GetPaddingLeft(), 4 * ratio);
    };
    for (const int ratio : {2, 5, 3, 2}) {
        expectScaledTo(ratio);
    }
    EXPECT_TRUE(ComesToRest());
    second.SetVisibility(UIComponent::HIDDEN);
    EXPECT_EQ(Arrange(60, 100), (Areas{{6, 0, 48, 30}}));
    second.SetVisibility(UIComponent::VISIBLE);
    expectScaledTo(2);

    layout_->RemoveComponent(&first);
    EXPECT_EQ(first.GetPaddingLeft(), 4);
    EXPECT_EQ(Arrange(60, 100), (Areas{{0, 0, 60, 30}}));
    layout_->AddComponent(&first, 0);
    expectScaledTo(3);

    UIComponentTransition transition;
    layout_->SetComponentTransition(&transition);
    layout_->RemoveComponent(&first);
    RunUntilIdle();
    EXPECT_EQ(first.GetPaddingLeft(), 4);
    layout_->SetComponentTransition(nullptr);
    layout_->AddComponent(&first, 0);
    expectScaledTo(2);

    first.SetPadding(0, 0, 0, 0);
    first.content.x = 16;
    EXPECT_EQ(Arrange(80, 100), (Areas{{4, 0, 32, 20}, {40, 0, 40, 20}}));
    layout_->SetLayoutScaleEnabled(false);
    EXPECT_EQ(Arrange(80, 100), (Areas{{2, 0, 16, 10}, {20, 0, 20, 10}}));
}

TEST_F(TreskLayout, WhatACallbackSetsOfAnAdaptedChildLeavesTheRestItsOwn) {
    for (const auto mode : {WEIGHT, EQUALIZE, SCALE}) {
        SCOPED_TRACE(mode);
        Start(mode);
        Tile& tile = AddTile(Config(20, 10), {1, 0, 2, 0});
        tile.onMeasure = [&] { tile.SetHeight(25); };
        LayOut(Exactly(92), Exactly(92));
        const Areas wide = Arrange(92, 92);
        Arrange(46, 46);
        EXPECT_EQ(Arrange(92, 92), wide);
        const Config& config = ConfigOf(tile);
        EXPECT_EQ(config.width, 20);
        EXPECT_EQ(config.height, 25);
        EXPECT_EQ(config.GetMarginStart(), 1);
    }
}

TEST_F(TreskLayout, ScaledPaddingsThatAreReadAndSetAgainDoNotGrow) {
    Start(SCALE);
    Tile& tile = AddTile(Config(), {}, {16, 10});
    tile.SetPadding(2, 0, 2, 0);
    for (int top = 0; top < 3; ++top) {
        Arrange(60, 200);
        EXPECT_EQ(tile.GetPaddingLeft(), 6);
        tile.SetPadding(tile.GetPaddingLeft(), top, tile.GetPaddingRight(), 0);
    }
}

TEST_F(TreskLayout, ScaledChildIsAsNarrowAsItsScaledPaddings) {
    Start(SCALE);
    for (int i = 0; i < 3; ++i) {
        AddTile(Config(), {}, {60, 20}).SetPadding(90, 10, 90, 10);
    }
    const Areas narrow{{0, 0, 120, 20}, {120, 0, 120, 20}, {240, 0, 120, 20}};
    EXPECT_EQ(Arrange(360, 100), narrow);
    EXPECT_EQ(Arrange(720, 100), (Areas{{0, 0, 240, 40}, {240, 0, 240, 40}, {480, 0, 240, 40}}));
    EXPECT_EQ(Arrange(360, 100), narrow);
    EXPECT_TRUE(ComesToRest());
}

TEST_F(TreskLayout, ChildWithBothRatiosIsScaledAloneWithinItsLimits) {
    const struct {
        SizeLimits width, height;
        int scaledWidth;
        const char* warning;
    } cases[] = {
        {{}, {}, 500, "scale specified child"},
        {{0, 300}, {}, 300, ""},
        {{600, 900}, {}, 600, ""},
        {{}, {0, 50}, 100, ""},
        {{}, {400, 900}, 800, ""},
        {{900, 1000}, {0, 300}, 500, "horizontal min value is bigger than calculated"},
        {{0, 100}, {51, 300}, 100, "vertical min value is bigger than calculated"},
    };
    for (const auto& [width, height, scaledWidth, warning] : cases) {
        Start(SCALE);
        Tile& child = AddScaled(200, 100, 0.5f);
        child.SetPadding(8, 0, 0, 0);
        ConfigOf(child).SetMaxScaleWidth(width.max);
        ConfigOf(child).SetMinScaleWidth(width.min);
        ConfigOf(child).SetMaxScaleHeight(height.max);
        ConfigOf(child).SetMinScaleHeight(height.min);
        ConfigOf(AddTile(Config(10, 10))).widthScaleRatio = 0.5f;
        EXPECT_TRUE(Has(CaptureLog([&] { Arrange(1000, 500); }), warning));
        EXPECT_EQ(Children(),
                  (Areas{{0, 0, scaledWidth, scaledWidth / 2}, {scaledWidth, 0, 10, 10}}));
        EXPECT_EQ(child.GetPaddingLeft(), scaledWidth / 25);
        EXPECT_TRUE(layout_->GetSpecifiedChildScaleEnabled());
    }
}

TEST(TreskScaleRatio, LimitsThatUndoEachOtherComeToAnEnd) {
    const ScaleChildInfo box{0, 200, 100};
    EXPECT_EQ(box.CalcScaleRatio({10, 10}, {{900, 1000}, {0, 300}}), 3);
}

TEST_F(TreskLayout, ChildWhoseRatiosAreUnsetAgainHasItsOwnSize) {
    Start(SCALE);
    Tile& first = AddScaled(10, 10, 0.5f);
    AddScaled(10, 10, 0.25f);
    Arrange(100, 100);
    ConfigOf(first).heightScaleRatio = Config::NO_RATIO;
    EXPECT_EQ(Arrange(200, 200), (Areas{{0, 0, 10, 10}, {10, 0, 50, 50}}));
}

TEST_F(TreskLayout, MinimumThatTheAspectRulesOutIsDroppedForGood) {
    Start(SCALE);
    AddTile(Config(200, 100));
    layout_->SetLayoutHorizontalFilteredMin(900);
    layout_->SetMaxHeight(300);
    EXPECT_EQ(Arrange(1000, 1000), (Areas{{0, 0, 600, 300}}));
    EXPECT_EQ(layout_->GetLayoutHorizontalFilteredMin(), 0);
}

TEST_F(TreskLayout, NothingIsScaledWithoutRoomOrContent) {
    Start(SCALE);
    Tile& child = AddTile(Config(), {}, {0, 0});
    Arrange(100, 100);
    child.content = {20, 10};
    child.RequestLayout();
    EXPECT_EQ(Arrange(0, 100), (Areas{{0, 0, 20, 10}}));
    EXPECT_EQ(Arrange(100, 100), (Areas{{0, 0, 100, 50}}));
}

TEST_F(TreskLayout, NewChildAtTheAddressOfAnOldOneIsScaledFromItsOwnSize) {
    Start(SCALE);
    std::optional<Tile> child;
    for (const int height : {10, 5}) {
        layout_->AddComponent(&child.emplace(), 20, height);
        EXPECT_EQ(Arrange(100, 100), (Areas{{0, 0, 100, 5 * height}}));
    }
}

TEST_F(TreskLayout, ContentIsScaledAsAWholeHoweverLongTheOthersAre) {
    for (const int orientation : {UILayoutManager::HORIZONTAL, UILayoutManager::VERTICAL}) {
        Start(SCALE);
        layout_->SetOrientation(orientation);
        for (int i = 0; i < 4; ++i) {
            AddTile(Config(), {}, {80, 80});
        }
        Arrange(200, 200);
        EXPECT_EQ(Children().back(),
                  (orientation == UILayoutManager::VERTICAL ? Area{0, 150, 50, 50}
                                                            : Area{150, 0, 50, 50}));
    }
}

TEST_F(TreskLayout, ParagraphTakesWhatIsLeftBesideAPicture) {
    QORPaint paint = Testing::MakeBoxPaint();  // 200 for each word
    for (const auto option : {FOLD, SCALE}) {
        Start(option);
        AddTile(Config(), {}, {100, 100});
        auto& card = Make<UIStackLayout>();
        auto& text = Make<UIText>(&paint);
        text.SetMultipleLine(true, false);
        text.SetText(u"AAA AAA AAA AAA AAA AAA");
        card.AddComponent(&text, MATCH_CONTENT, MATCH_CONTENT);
        layout_->AddComponent(&card);
        EXPECT_EQ(Arrange(1000, 1000), (Areas{{0, 0, 100, 100}, {100, 0, 900, 170}}));
    }
}

TEST_F(TreskLayout, WindowComesToRestWhereALayoutWithScaledPaddingsLies) {
    Start(SCALE);
    auto& tile = Make<UIStackLayout>();
    tile.SetPadding(2, 2, 2, 2);
    layout_->AddComponent(&tile, 30, 10);
    EXPECT_TRUE(ComesToRest());
}

// Folding. ----------------------------------------------------------------------------------------

TEST_F(TreskLayout, FoldedContentIsAsLongAsItsLineAllows) {
    Start(FOLD);
    for (const int width : {40, 40, 40, 40, 150}) {
        AddTile(Config(), {3, 0, 3, 0}, {width, 10});
    }
    AddTile(Config(MATCH_PARENT, 10));
    EXPECT_EQ(Arrange(100, 100), (Areas{{3, 0, 40, 10},
                                        {49, 0, 40, 10},
                                        {3, 10, 40, 10},
                                        {49, 10, 40, 10},
                                        {3, 20, 94, 10},
                                        {0, 30, 100, 10}}));
}

TEST_F(TreskLayout, ChildThatOverflowsBeginsALine) {
    const struct {
        Numbers widths, references, lines;
    } cases[] = {
        {{100, 100, 100, 100, 100}, {-1, -1, -1, -1, -1}, {0, 0, 0, 1, 1}},
        {{400, 10, 400, 10}, {-1, -1, -1, -1}, {0, 1, 2, 3}},
        {{200, 200, 100}, {50, -1, -1}, {0, 0, 1}},
        {{200, 200, 200, 200}, {0, -1, 0, 100}, {0, 0, 1, 1}},
        {{400, 10}, {0, -1}, {0, 1}},
    };
    for (const auto& [widths, references, lines] : cases) {
        Start(FOLD);
        for (size_t i = 0; i < widths.size(); ++i) {
            ConfigOf(AddTile(Config(widths[i], 1))).SetReferenceSize(references[i]);
        }
        Numbers tops;
        std::ranges::transform(Arrange(300, 100), std::back_inserter(tops), &Area::y);
        EXPECT_EQ(tops, lines);
    }
}

TEST_F(TreskLayout, LinesStandByTheirDirectionAndBothAlignments) {
    constexpr uint64_t FAR = GRAVITY_END | GRAVITY_BOTTOM;
    const struct {
        int layoutDirection, foldDirection;
        uint64_t alignment, foldAlignment;
        Numbers origins;
    } cases[] = {
        {LAYOUT_DIRECTION_LTR, 0, 0, 0, {1, 2, 44, 0, 0, 30}},
        {LAYOUT_DIRECTION_LTR, 1, 0, 0, {1, 22, 44, 20, 0, 0}},
        {LAYOUT_DIRECTION_LTR, 0, FAR, GRAVITY_CENTER, {17, 59, 60, 50, 33, 80}},
        {LAYOUT_DIRECTION_LTR, 0, GRAVITY_CENTER, FAR, {9, 41, 52, 25, 42, 55}},
        {LAYOUT_DIRECTION_RTL, 0, 0, DEFAULT_GRAVITY, {57, 2, 16, 0, 50, 30}},
    };
    for (const auto& [layoutDirection, foldDirection, alignment, foldAlignment, origins] : cases) {
        Start(FOLD, layoutDirection);
        layout_->SetPadding(5, 5, 5, 5);
        layout_->SetFoldDirection(foldDirection);
        layout_->SetAlignment(alignment);
        layout_->SetFoldAlignment(foldAlignment);
        AddTile(Config(40, 10), {1, 2, 3, 4});
        AddTile(Config(90, 90)).SetVisibility(UIComponent::HIDDEN);
        AddTile(Config(40, 30));
        AddTile(Config(50, 20));
        Numbers found;
        for (const Area& area : Arrange(110, 110)) {
            found.insert(found.end(), {area.x, area.y});
        }
        EXPECT_EQ(found, origins);
    }
}

TEST_F(TreskLayout, FoldedLayoutIsAsHighAsItsLinesAndAsWideAsItWasOffered) {
    Start(FOLD);
    layout_->SetHeight(MATCH_CONTENT);
    layout_->SetPadding(5, 5, 5, 5);
    layout_->SetMaxWidth(100);
    AddTile(Config(60, 40));
    AddTile(Config(60, 60));
    EXPECT_EQ(LayOut(Exactly(300), AtMost(500)), (Area{0, 0, 300, 110}));
    layout_->SetWidth(MATCH_CONTENT);
    EXPECT_EQ(LayOut(Exactly(300), AtMost(500)), (Area{0, 0, 110, 70}));
}

TEST_F(TreskLayout, MarginsThatAreSetWhileItFoldsStay) {
    Start(FOLD);
    Tile& child = AddTile(Config(10, 10), {1, 1, 1, 1});
    Arrange(100, 100);
    ConfigOf(child).SetMargins(9, 9, 9, 9);
    layout_->SetLayoutFoldEnabled(false);
    EXPECT_EQ(Arrange(100, 100), (Areas{{9, 9, 10, 10}}));
}

TEST_F(TreskLayout, MarginsAtStartAndEndFollowTheDirectionAlsoAfterALayout) {
    for (const auto option : OPTIONS) {
        Start(option);
        Tile& child = AddTile(Config(10, 10));
        ConfigOf(child).SetMarginsRelative(1, 0, 5, 0);
        Arrange(100, 100);
        layout_->SetLayoutDirection(LAYOUT_DIRECTION_RTL);
        Arrange(100, 100);
        EXPECT_EQ(X_AXIS.Margins(child).before, 5) << option;
        EXPECT_EQ(X_AXIS.Margins(child).after, 1) << option;
    }
}

// In a window. ------------------------------------------------------------------------------------

TEST_F(TreskLayout, StretchShowsWithTheNextFrameAndStays) {
    layout_->SetWidth(20);
    layout_->SetHeight(20);
    for (const bool vertical : {false, true}) {
        layout_->SetLayoutHorizontalStretchEnabled(!vertical);
        layout_->SetLayoutVerticalStretchEnabled(vertical);
        EXPECT_TRUE(ComesToRest());
        EXPECT_EQ(AreaOf(*layout_), (Area{0, 0, SIZE, vertical ? SIZE : 20}));
    }
}

TEST_F(TreskLayout, StretchHoldsAgainstSizesThatAreSetInOneFrameAfterTheOther) {
    layout_->SetLayoutHorizontalStretchEnabled(true);
    layout_->SetLayoutVerticalStretchEnabled(true);
    for (const int size : {20, 20, 30, 30}) {
        layout_->SetWidth(size);
        layout_->SetHeight(size);
        Draw();
    }
    EXPECT_TRUE(ComesToRest());
    EXPECT_EQ(AreaOf(*layout_), (Area{0, 0, SIZE, SIZE}));

    layout_->SetLayoutWeightEnabled(true);  // which is stronger
    layout_->SetWidth(20);
    EXPECT_TRUE(ComesToRest());
    EXPECT_EQ(AreaOf(*layout_), (Area{0, 0, 20, SIZE}));
}

TEST_F(TreskLayout, StretchGivesWayToAParentThatWritesItsSize) {
    Start(WEIGHT);
    auto& inner = Make<UITreskLayout>();
    inner.SetLayoutHorizontalStretchEnabled(true);
    layout_->AddComponent(&inner);
    EXPECT_TRUE(ComesToRest());
}

class EachTreskMode : public TreskLayout, public testing::WithParamInterface<unsigned> {
protected:
    EachTreskMode() { Start(GetParam()); }

    static Config Ranked(int priority) {
        Config config(60, 10);
        config.hidePriority = priority;
        return config;
    }
};

INSTANTIATE_TEST_SUITE_P(Tresk, EachTreskMode,
                         testing::Values(FOLD, SCALE, HIDE, EQUALIZE, WEIGHT,
                                         EXTEND | EXTEND_REVEAL, HORIZONTAL_STRETCH));

TEST_P(EachTreskMode, WindowComesToRestWhileChildrenComeAndGo) {
    auto doomed = std::make_unique<Tile>();
    Config config = Ranked(1);
    layout_->AddComponent(doomed.get(), &config);
    Tile& removed = AddTile(Ranked(2));
    Tile& last = AddTile(Ranked(0));
    EXPECT_TRUE(ComesToRest());

    layout_->Measure(Exactly(90), Exactly(90));
    doomed.reset();
    layout_->RemoveComponent(&removed);
    const Area left = AreaOf(removed);
    layout_->Layout({0, 0, 90, 90});
    EXPECT_EQ(AreaOf(removed), left);
    root_.RequestLayout();
    EXPECT_TRUE(ComesToRest());
    EXPECT_EQ(last.GetTop(), 0);
}

TEST_P(EachTreskMode, WindowComesToRestWhenTheMeasuringIsPutOffUntilTheLayout) {
    struct Undecided : UIComponentContainer {
        void OnMeasureContent(uint32_t, uint32_t) override {
            for (const uint32_t spec : {AtMost(SIZE), Exactly(SIZE), AtMost(SIZE)}) {
                GetChildAt(0)->Measure(spec, Exactly(SIZE));
            }
            SetContentMeasuredDimension(SIZE, SIZE);
        }
        void OnLayout(const RectT<int>&) override { PlaceAt(*GetChildAt(0), {0, 0}); }
    };
    auto& parent = Make<Undecided>();
    root_.RemoveComponent(layout_);
    root_.AddComponent(&parent);
    parent.AddComponent(layout_);
    layout_->SetMinWidth(SIZE);
    AddTile(Ranked(0));
    EXPECT_TRUE(ComesToRest());
    parent.RequestLayout();  // now the last of its three measurings is answered from the cache
    EXPECT_TRUE(ComesToRest());
}

TEST_P(EachTreskMode, ChildOfAnotherKindIsLoggedAndKeepsItsConfiguration) {
    AddTile(Ranked(1));
    Tile& foreign = AddTile(Ranked(2));
    const UILayoutConfig plain(30, 10);
    foreign.SetLayoutConfig(&plain);
    EXPECT_TRUE(
        Has(CaptureLog([&] { Arrange(100, 100); }), "SaveChildrenMargins child has no params"));
    EXPECT_EQ(foreign.GetMeasuredWidth(), 30);
    EXPECT_FALSE(IsHidden(foreign));
}

TEST_P(EachTreskMode, AChildMayReleaseItselfTheLayoutOrItsManagerAtAnyMeasuring) {
    HostOwned<UITreskLayout> layout;
    HostOwned<Tile> doomed;
    const std::function<void()> endings[] = {
        [&] { doomed.reset(); },
        [&] { layout.reset(); },
        [&] { layout->SetLayoutManager(nullptr); },
    };
    for (int turn = 0; turn < 9; ++turn) {
        layout = MakeHostOwned<UITreskLayout>();
        doomed = MakeHostOwned<Tile>(10, 10);
        Tile after(10, 10);
        layout->SetOrientation(UILayoutManager::HORIZONTAL);
        layout->SetWidth(MATCH_PARENT);
        for (const auto option : OPTIONS) {
            layout->GetTreskLayoutManager()->SetOption(option, (GetParam() & option) != 0);
        }
        layout->AddComponent(doomed.get());
        layout->AddComponent(&after);
        bool ended = false;
        doomed->onMeasure = [&, measured = doomed.get()] {
            if (!ended && measured->measures > turn / 3) {
                ended = true;
                endings[turn % 3]();
            }
        };
        while (!ended) {
            doomed->RequestLayout();
            layout->Measure(AtMost(100), AtMost(100));
        }
        RunTasks();
        EXPECT_EQ(after.GetParent(), layout.get());
        layout.reset();
        RunTasks();
    }
}

TEST(TreskLayoutConfig, ScaleLimitsDoNotCross) {
    Config config;
    config.SetMaxScaleWidth(5);
    config.SetMinScaleHeight(5);
    const std::tuple<void (Config::*)(int), int, const char*> cases[] = {
        {&Config::SetMinScaleWidth, 6, "Invalid min value: bigger than horizontal max value"},
        {&Config::SetMaxScaleWidth, -1, "Invalid max value: smaller than horizontal min value"},
        {&Config::SetMinScaleHeight, -1, "Invalid min value: bigger than vertical max value"},
        {&Config::SetMaxScaleHeight, 4, "Invalid max value: smaller than vertical min value"}};
    for (const auto& [set, value, warning] : cases) {
        EXPECT_TRUE(Has(CaptureLog([&] { (config.*set)(value); }), warning));
    }
    EXPECT_EQ(config.GetScaleWidthLimits().min, 0);
    EXPECT_EQ(config.GetScaleHeightLimits().max, INT_MAX);
}

}  // namespace
}  // namespace KIVO::QOR
