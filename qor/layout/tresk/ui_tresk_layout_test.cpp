#include "qor/layout/tresk/ui_tresk_layout.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <memory>
#include <optional>
#include <tuple>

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

/// The options of all modes. FOLD breaks a row into lines. EQUALIZE makes equal gaps between the
/// children. EXTEND makes gaps of a set length, and with EXTEND_REVEAL so that a strip of the next
/// child is in view at the end.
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

/// Most tests call MakeLayout, which makes a row that fills its parent.
class TreskLayout : public LayoutFixture<UITreskLayout> {
protected:
    void MakeLayout(unsigned options, int direction = LAYOUT_DIRECTION_LTR) {
        root_.RemoveComponent(layout_);
        AddNewLayout(direction);
        layout_->SetOrientation(UILayoutManager::HORIZONTAL);
        layout_->SetWidth(MATCH_PARENT);
        layout_->SetHeight(MATCH_PARENT);
        for (const auto option : OPTIONS) {
            layout_->GetTreskLayoutManager()->SetOption(option, (options & option) != 0);
        }
    }

    /// Lays out twice, which must make no difference, and returns the areas of the children.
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

    /// Returns whether the window stops requesting frames after a few of them.
    bool FramesEnd() {
        Draw();
        for (int frame = 0; frame < 4; ++frame) {
            Tick();
        }
        return !IsFrameRequested();
    }
};

// Settings. ---------------------------------------------------------------------------------------

/// A setting that is a length, and so can't be negative.
struct LengthSetting {
    const char* name;
    void (UITreskLayout::*set)(int);
    int (UITreskLayout::*get)() const;
    int initial;
    const char* refusal;  // the log line for a negative length; empty if there is none
};

using L = UITreskLayout;
const LengthSetting LENGTH_SETTINGS[] = {
    {"MaxWidth", &L::SetMaxWidth, &L::GetMaxWidth, INT_MAX, "maxWidth is invalided"},
    {"MaxHeight", &L::SetMaxHeight, &L::GetMaxHeight, INT_MAX, "maxHeight is invalided"},
    {"HorizontalFilteredMin", &L::SetLayoutHorizontalFilteredMin,
     &L::GetLayoutHorizontalFilteredMin, 0, ""},
    {"HorizontalFilteredMax", &L::SetLayoutHorizontalFilteredMax,
     &L::GetLayoutHorizontalFilteredMax, INT_MAX, ""},
    {"VerticalFilteredMin", &L::SetLayoutVerticalFilteredMin, &L::GetLayoutVerticalFilteredMin, 0,
     ""},
    {"VerticalFilteredMax", &L::SetLayoutVerticalFilteredMax, &L::GetLayoutVerticalFilteredMax,
     INT_MAX, ""},
    {"MinExtendMargin", &L::SetLayoutMinExtendMargin, &L::GetLayoutMinExtendMargin, 0,
     "minMargin is invalided"},
    {"DefaultExtendMargin", &L::SetLayoutDefaultExtendMargin, &L::GetLayoutDefaultExtendMargin, 0,
     "defaultMargin is invalided"},
    {"ExtendRevealLength", &L::SetLayoutExtendRevealLength, &L::GetLayoutExtendRevealLength,
     16 * 3,  // 16 vp at a density of 3
     "revealLength is invalided"},
    {"MinEqualizeMargin", &L::SetMinEqualizeMargin, &L::GetMinEqualizeMargin, 0,
     "minEqualizeMargin is invalided"},
    {"MaxEqualizeMargin", &L::SetMaxEqualizeMargin, &L::GetMaxEqualizeMargin, INT_MAX,
     "maxEqualizeMargin is invalided"},
};

TEST_F(TreskLayout, LengthSettersIgnoreNegativeValues) {
    for (const auto& [name, set, get, initial, refusal] : LENGTH_SETTINGS) {
        SCOPED_TRACE(name);
        AddNewLayout();
        LayOut(Exactly(10), Exactly(10));
        const std::string log = CaptureLog([&, set = set] { std::invoke(set, *layout_, -1); });
        EXPECT_TRUE(*refusal == 0 ? log.empty() : Has(log, refusal)) << log;
        EXPECT_EQ(std::invoke(get, *layout_), initial);
        EXPECT_FALSE(layout_->NeedLayout());
    }
}

TEST_F(TreskLayout, LengthSettersRequestLayoutForNewValue) {
    for (const LengthSetting& setting : LENGTH_SETTINGS) {
        SCOPED_TRACE(setting.name);
        AddNewLayout();
        LayOut(Exactly(10), Exactly(10));
        std::invoke(setting.set, *layout_, 7);
        EXPECT_EQ(std::invoke(setting.get, *layout_), 7);
        EXPECT_TRUE(layout_->NeedLayout());
    }
}

TEST_F(TreskLayout, ModeSettersRequestLayoutAlwaysOrOnChange) {
    const struct {
        const char* mode;
        void (UITreskLayout::*set)(bool);
        bool requestsAlways;  // even if the mode stays off
    } cases[] = {
        {"fold", &L::SetLayoutFoldEnabled, true},
        {"weight", &L::SetLayoutWeightEnabled, true},
        {"extend", &L::SetLayoutExtendEnabled, true},
        {"hide", &L::SetLayoutHideEnabled, false},
        {"equalize", &L::SetLayoutEqualizeEnabled, false},
        {"scale", &L::SetLayoutScaleEnabled, false},
    };
    for (const auto& [mode, set, requestsAlways] : cases) {
        SCOPED_TRACE(mode);
        AddNewLayout();
        LayOut(Exactly(10), Exactly(10));
        std::invoke(set, *layout_, false);
        EXPECT_EQ(layout_->NeedLayout(), requestsAlways);
        std::invoke(set, *layout_, true);
        EXPECT_TRUE(layout_->NeedLayout());
    }
}

TEST_F(TreskLayout, LimitsNeverCrossAndClampSpecs) {
    layout_->SetLayoutHorizontalFilteredMin(200);
    layout_->SetMaxWidth(100);  // less than the minimum: remembered, but without effect
    EXPECT_EQ(layout_->GetMaxWidth(), 100);
    layout_->SetMaxHeight(60);
    layout_->SetLayoutVerticalFilteredMin(61);  // greater than the maximum: ignored
    EXPECT_EQ(LayOut(Exactly(150), Exactly(150)), (Area{0, 0, 200, 60}));
    EXPECT_EQ(LayOut(Exactly(250), Exactly(50)), (Area{0, 0, 250, 50}));
}

TEST_F(TreskLayout, EqualizeMarginLimitsNeverBecomeEqual) {
    // The limits are 0 and INT_MAX, so both calls are ignored.
    layout_->SetMaxEqualizeMargin(0);
    layout_->SetMinEqualizeMargin(INT_MAX);
    EXPECT_EQ(layout_->GetMaxEqualizeMargin(), INT_MAX);
    EXPECT_EQ(layout_->GetMinEqualizeMargin(), 0);
}

TEST_F(TreskLayout, MeasuringKeepsOnlyStrongestMode) {
    constexpr unsigned STRETCH = HORIZONTAL_STRETCH | VERTICAL_STRETCH;
    // The modes from the strongest to the weakest. Each round leaves out the modes of earlier
    // rounds.
    unsigned options = ~0u;
    for (const unsigned mode : std::initializer_list<unsigned>{FOLD, SCALE, HIDE, EQUALIZE, WEIGHT,
                                                               EXTEND | EXTEND_REVEAL, STRETCH}) {
        MakeLayout(options);
        layout_->SetOrientation(UILayoutManager::VERTICAL);
        LayOut(Exactly(10), Exactly(10));
        for (const auto option : OPTIONS) {
            EXPECT_EQ(layout_->GetTreskLayoutManager()->HasOption(option), (mode & option) != 0);
        }
        options &= ~mode;
    }
}

TEST_F(TreskLayout, SettingsSurviveAnotherLayoutManager) {
    UIStackLayoutManager stack;
    layout_->SetLayoutManager(&stack);
    // While the stack lays out the children, these settings go to the manager of the tresk layout.
    layout_->SetOrientation(UILayoutManager::HORIZONTAL);
    layout_->SetLayoutWeightEnabled(true);
    EXPECT_TRUE(stack.IsVertical());
    AddTile(Config(10, 10));
    AddTile(Config(10, 10));

    layout_->SetLayoutManager(layout_->GetTreskLayoutManager());
    EXPECT_EQ(Arrange(100, 10), (Areas{{0, 0, 50, 10}, {50, 0, 50, 10}}));
}

TEST_F(TreskLayout, WithoutOptionsBehavesLikeDirectionalLayout) {
    MakeLayout(0);
    layout_->SetAlignment(GRAVITY_BOTTOM);
    UIDirectionalLayoutConfig weighted(0, 10);
    weighted.weight = 1;
    weighted.alignment = GRAVITY_TOP;
    AddTile(UIMarginLayoutConfig(20, 10), {1, 2, 3, 4});
    AddTile(weighted);
    // The first child stands on its bottom margin, at 50 - 4 - 10. The second child gets the rest
    // of the width.
    EXPECT_EQ(Arrange(100, 50), (Areas{{1, 36, 20, 10}, {24, 0, 76, 10}}));
    const std::string log = CaptureLog([&] { LayOut(Exactly(100), Exactly(50)); });
    EXPECT_TRUE(Has(log, "Horizontal weight not open") && Has(log, "Vertical stretch not open"));
}

// The modes that have both axes. ------------------------------------------------------------------

enum class Run { COLUMN, ROW, ROW_FROM_THE_RIGHT };

/// Runs each test for a column, and for rows in both layout directions. Lengths and positions are
/// those along the layout's axis, inside paddings of 7. In a row from the right, positions count
/// from there.
class TreskRun : public TreskLayout, public testing::WithParamInterface<Run> {
protected:
    static constexpr int PADDING = 7;

    void MakeLayout(unsigned options) {
        TreskLayout::MakeLayout(options, rtl_ ? LAYOUT_DIRECTION_RTL : LAYOUT_DIRECTION_LTR);
        layout_->SetOrientation(
            axis_.Of<int>(UILayoutManager::HORIZONTAL, UILayoutManager::VERTICAL));
        layout_->SetPadding(PADDING, PADDING, PADDING, PADDING);
    }
    Tile& AddItem(int length, int before = 0, int after = 0) {
        const Vector2<int> size = axis_.Join(length, 10);
        Config config(size.x, size.y);
        axis_.IsVertical() ? config.SetMargins(0, before, 0, after)
                           : config.SetMarginsRelative(before, 0, after, 0);
        return AddTile(config);
    }
    /// Adds items with margins of 3 before them and 4 after them.
    void AddItems(const Numbers& lengths) {
        std::ranges::for_each(lengths, [this](int length) { AddItem(length, 3, 4); });
    }
    /// Makes a layout that hides children, and adds three items with these priorities.
    void MakeHidingLayout(const Numbers& priorities) {
        MakeLayout(HIDE);
        for (int i = 0; i < 3; ++i) {
            ConfigOf(AddItem(100 + i, 5, 15)).hidePriority = priorities[i];
        }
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

TEST_P(TreskRun, RatiosTakeTheirPartAndOthersShareRest) {
    // The ratios of three children, and their lengths of 1000 pixels together. A negative ratio
    // stands for none, and NAN counts as 0.
    const std::pair<std::vector<float>, Numbers> cases[] = {
        {{0.5f, -1, -1}, {500, 250, 250}}, {{0.3f, 0.3f, -0.5f}, {300, 300, 400}},
        {{-1, -1, -1}, {333, 333, 333}},   {{0.75f, 0.75f, -1}, {750, 750, 0}},
        {{NAN, 0, -1}, {0, 0, 1000}},
    };
    for (const auto& [ratios, lengths] : cases) {
        MakeLayout(WEIGHT);
        for (const float ratio : ratios) {
            Config& config = ConfigOf(AddItem(10, 3, 7));
            config.weightRatio = ratio;
            config.weight = 5;  // has no effect in this mode
        }
        EXPECT_EQ(LengthsIn(1030), lengths);  // 1000 without the margins
    }
}

TEST_P(TreskRun, HiddenChildKeepsShareOnlyInColumn) {
    MakeLayout(WEIGHT);
    AddItem(10);
    AddItem(10, 20).SetVisibility(UIComponent::HIDDEN);
    // In a column, the margin of the hidden child is taken off, and it gets half of the rest.
    EXPECT_EQ(LengthsIn(100), Numbers{axis_.Of(100, 40)});
}

/// Three children with these hide priorities. With their margins, they are 120, 121 and 122 long:
/// 363 together.
struct HidingCase {
    Numbers priorities;
    int available;
    Numbers remaining;  // the lengths without margins, which tell the children apart
};
const HidingCase HIDING_CASES[] = {
    {{0, 1, 2}, 363, {100, 101, 102}}, {{0, 1, 2}, 362, {100, 101}},
    {{2, 0, 1}, 242, {101}},           {{2, 2, 0}, 362, {102}},
    {{1, 1, 1}, 10, {100, 101, 102}},  {{5, 1, 1}, 10, {101, 102}},
};

TEST_P(TreskRun, GreatestPriorityIsHiddenFirstButNeverLastGroup) {
    for (const auto& [priorities, available, remaining] : HIDING_CASES) {
        MakeHidingLayout(priorities);
        EXPECT_EQ(LengthsIn(available), remaining);
    }
}

TEST_P(TreskRun, VisibilitySetByApplicationHasNoEffect) {
    for (const auto& [priorities, available, remaining] : HIDING_CASES) {
        MakeHidingLayout(priorities);
        layout_->GetChildAt(1)->SetVisibility(UIComponent::HIDDEN);
        EXPECT_EQ(LengthsIn(available), remaining);
    }
}

TEST_P(TreskRun, HiddenChildrenReturnWithEnoughSpace) {
    for (const auto& [priorities, available, remaining] : HIDING_CASES) {
        MakeHidingLayout(priorities);
        ASSERT_EQ(LengthsIn(available), remaining);
        EXPECT_EQ(LengthsIn(500).size(), 3u);
    }
}

TEST_P(TreskRun, MatchContentLayoutHidesNothing) {
    MakeHidingLayout({0, 1, 2});
    ASSERT_EQ(LengthsIn(10).size(), 1u);
    axis_.ConfiguredSize(*layout_) = MATCH_CONTENT;
    EXPECT_EQ(LengthsIn(10).size(), 3u);
}

TEST_P(TreskRun, HiddenChildReappearsInOtherMode) {
    for (const unsigned mode : {0u, unsigned{FOLD}, unsigned{SCALE}, unsigned{WEIGHT}}) {
        MakeLayout(HIDE);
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
}

TEST_P(TreskRun, RemovedChildIsHiddenNoLonger) {
    MakeLayout(HIDE);
    AddItem(100);
    Tile& removed = AddItem(100);
    ConfigOf(removed).hidePriority = 1;
    ASSERT_EQ(LengthsIn(120).size(), 1u);
    layout_->RemoveComponent(&removed);
    EXPECT_EQ(removed.GetVisibility(), UIComponent::VISIBLE);
}

TEST_P(TreskRun, ChildHiddenByApplicationStaysHiddenWhenHidingEnds) {
    const std::function<void()> endings[] = {
        [&] { layout_->SetLayoutHideEnabled(false); },
        [&] { layout_->SetLayoutFoldEnabled(true); },  // stronger than hiding
        [&] { layout_->SetLayoutScaleEnabled(true); },
    };
    for (const auto& endHiding : endings) {
        for (const auto wish : {UIComponent::HIDDEN, UIComponent::INVISIBLE}) {
            MakeLayout(HIDE);
            for (int i = 0; i < 3; ++i) {
                ConfigOf(AddItem(100)).hidePriority = i;
            }
            ASSERT_EQ(LengthsIn(120).size(), 1u);
            endHiding();
            layout_->GetChildAt(2)->SetVisibility(wish);
            LengthsIn(120);
            EXPECT_EQ(layout_->GetChildAt(1)->GetVisibility(), UIComponent::VISIBLE);
            EXPECT_EQ(layout_->GetChildAt(2)->GetVisibility(), wish);
        }
    }
}

TEST_P(TreskRun, HidingCountsMinimumSizeButNoEmptyChildren) {
    MakeLayout(HIDE);
    AddItem(0, 50, 50);  // its margins do not count, since it has no length
    Tile& small = AddItem(10);
    ConfigOf(small).hidePriority = 1;
    // A child without a length is logged.
    EXPECT_TRUE(
        Has(CaptureLog([&] { EXPECT_EQ(LengthsIn(20).size(), 2u); }), "Required is illegal"));
    axis_.IsVertical() ? small.SetMinHeight(21) : small.SetMinWidth(21);
    EXPECT_EQ(LengthsIn(20).size(), 1u);  // no longer fits into 20
}

TEST_P(TreskRun, ExtendingFillsLengthWithWholeChildren) {
    // The children are 200 long. The revealed strip is 48, and so is the margin that EXTEND_REVEAL
    // changes to fill the length.
    const struct {
        unsigned options;
        int minMargin, available;
        Numbers starts;
    } cases[] = {
        // 4 children with margins of 38 fill 1000 - 48.
        {EXTEND | EXTEND_REVEAL, 0, 1000, {0, 238, 476, 714}},
        {EXTEND | EXTEND_REVEAL, 38, 1000, {0, 238, 476, 714}},
        // A margin of 38 is not enough, so 3 children fill the same length.
        {EXTEND | EXTEND_REVEAL, 40, 1000, {0, 318, 635, 952}},
        // Not even one child fits: each gets the available length as a margin before it.
        {EXTEND | EXTEND_REVEAL, 0, 148, {100, 400, 700, 1000}},
        {EXTEND | EXTEND_REVEAL, 0, 208, {160, 520, 880, 1240}},
        // Without reveal, the default margin is 0.
        {EXTEND, 0, 1000, {0, 200, 400, 600}},
        // Reveal alone does nothing, and the children keep their own margins.
        {EXTEND_REVEAL, 0, 1000, {3, 210, 417, 624}},
    };
    for (const auto& [options, minMargin, available, starts] : cases) {
        MakeLayout(options);
        layout_->SetLayoutMinExtendMargin(minMargin);
        AddItems({200, 200, 200, 200});
        AddItem(200).SetVisibility(UIComponent::HIDDEN);
        EXPECT_EQ(StartsIn(available), starts);
    }
}

TEST_P(TreskRun, ExtendedChildrenKeepTheirFullLength) {
    MakeLayout(EXTEND | EXTEND_REVEAL);
    for (int i = 0; i < 4; ++i) {
        AddTile(Config(), {}, {200, 200});
    }
    EXPECT_EQ(LengthsIn(500), (Numbers{200, 200, 200, 200}));
}

TEST_F(TreskLayout, ExtendedColumnKeepsStartMarginsInFirstLayout) {
    MakeLayout(EXTEND, LAYOUT_DIRECTION_RTL);
    layout_->SetOrientation(UILayoutManager::VERTICAL);
    Config config(10, 10);
    config.SetMarginsRelative(3, 0, 0, 0);
    AddTile(config);
    EXPECT_EQ(Arrange(100, 100), (Areas{{87, 0, 10, 10}}));  // 100 - 3 - 10
}

TEST_P(TreskRun, DifferentLengthsGetDefaultMarginWithoutReveal) {
    MakeLayout(EXTEND | EXTEND_REVEAL);
    layout_->SetLayoutDefaultExtendMargin(5);
    layout_->SetLayoutExtendRevealLength(4);
    AddItems({10, MATCH_CONTENT});              // both are 10 long
    EXPECT_EQ(StartsIn(40), (Numbers{0, 18}));  // 2 children and 2 margins of 8 fill 40 - 4

    // With different lengths, the margins are 5, and no child is revealed at the end.
    AddItem(11);
    const std::string log = CaptureLog([&] { EXPECT_EQ(StartsIn(40), (Numbers{0, 15, 30})); });
    // A column has the same margins, but does not log them.
    EXPECT_EQ(Has(log, "tresk layout extend default margin: 5."), !axis_.IsVertical());
    EXPECT_FALSE(layout_->GetLayoutExtendRevealEnabled());
}

TEST_P(TreskRun, EqualizingMakesEqualGapsWithinLimits) {
    constexpr int BETWEEN = UITreskLayoutManager::EQUALIZE_BETWEEN;
    constexpr int AT_ENDS_TOO = 0;
    constexpr int OTHER_TYPE = 2;  // any type but EQUALIZE_BETWEEN is like AT_ENDS_TOO
    const struct {
        int type;
        int min, max;  // limits for the length of a gap
        Numbers lengths, starts;
    } cases[] = {
        // Three children of 200 leave 400 pixels for the gaps.
        {AT_ENDS_TOO, 0, INT_MAX, {200, 200, 200}, {100, 400, 700}},
        {BETWEEN, 0, INT_MAX, {200, 200, 200}, {0, 400, 800}},
        {OTHER_TYPE, 0, 30, {200, 200, 200}, {30, 260, 490}},
        {BETWEEN, 250, 300, {200, 200, 200}, {0, 450, 900}},
        // A single child has a gap on each side, whatever the type.
        {BETWEEN, 0, INT_MAX, {200}, {400}},
        {AT_ENDS_TOO, 20, INT_MAX, {MATCH_PARENT}, {20}},
    };
    for (const auto& [type, min, max, lengths, starts] : cases) {
        MakeLayout(EQUALIZE);
        layout_->SetEqualizeType(type);
        layout_->SetMinEqualizeMargin(min);
        layout_->SetMaxEqualizeMargin(max);
        AddItems(lengths);
        AddItem(500).SetVisibility(UIComponent::HIDDEN);
        EXPECT_EQ(StartsIn(1000), starts);
    }
}

TEST_P(TreskRun, WeightedChildWithoutLengthPreventsEqualizing) {
    MakeLayout(EQUALIZE);
    AddItem(20, 3);
    ConfigOf(AddItem(0)).weight = 1;
    EXPECT_EQ(StartsIn(100), (Numbers{3, 23}));
}

TEST_P(TreskRun, ChildrenKeepTheirPlacesWhenLayoutMoves) {
    for (const unsigned mode : {EQUALIZE, EXTEND, SCALE}) {
        MakeLayout(mode);
        AddItems({20, 20});
        const Areas areas = ArrangeIn(100);
        for (const int x : {1, 2}) {  // moves the layout without measuring it
            layout_->Layout({x, 0, layout_->GetWidth(), layout_->GetHeight()});
            EXPECT_EQ(Children(), areas);
        }
    }
}

TEST_P(TreskRun, ChildHasItsOwnMarginsAfterLayout) {
    // During a pass, the modes change the margins.
    for (const unsigned mode : {EQUALIZE, EXTEND, SCALE}) {
        MakeLayout(mode);
        AddItems({20, 20});
        // ArrangeIn measures once more. That must not change the margins a second time.
        layout_->Measure(Exactly(500), Exactly(500));
        ArrangeIn(100);
        for (const int x : {1, 2}) {
            layout_->Layout({x, 0, layout_->GetWidth(), layout_->GetHeight()});
            const AxisSides margins = axis_.Margins(*layout_->GetChildAt(1));
            EXPECT_EQ(Numbers({margins.before, margins.after}),
                      (rtl_ ? Numbers{4, 3} : Numbers{3, 4}));
        }
    }
}

TEST_P(TreskRun, ScalingUsesNaturalSizesOfVisibleChildren) {
    MakeLayout(SCALE);
    AddItem(80, 5, 15);
    Tile& second = AddItem(100);
    // With the margins, the children are 200 long, and are scaled by 2.
    EXPECT_EQ(LengthsIn(400), (Numbers{160, 200}));
    EXPECT_EQ(StartsIn(400), (Numbers{10, 200}));

    Tile& third = AddItem(600);
    EXPECT_EQ(LengthsIn(400), (Numbers{40, 50, 300}));  // scaled by 0.5
    third.SetVisibility(UIComponent::HIDDEN);
    EXPECT_EQ(LengthsIn(400), (Numbers{160, 200}));
    layout_->RemoveComponent(&second);
    EXPECT_EQ(LengthsIn(400), Numbers{320});  // scaled by 4
    EXPECT_EQ(axis_.ConfiguredSize(second), 100);
}

TEST_F(TreskLayout, WeightsShareUnspecifiedWidthButNotHeight) {
    const struct {
        unsigned orientation;
        uint32_t widthSpec;
        Areas areas;
    } cases[] = {
        // An UNSPECIFIED width other than 0 is still a limit, since a view that scrolls vertically
        // offers it. Each child gets half of it. An UNSPECIFIED height is no limit, and the
        // children keep their sizes.
        {UILayoutManager::HORIZONTAL, Unspecified(100), {{0, 0, 50, 10}, {50, 0, 50, 10}}},
        {UILayoutManager::HORIZONTAL, Unspecified(), {{0, 0, 10, 10}, {10, 0, 20, 10}}},
        {UILayoutManager::VERTICAL, Unspecified(100), {{0, 0, 20, 10}, {0, 10, 20, 10}}},
    };
    for (const auto& [orientation, widthSpec, areas] : cases) {
        MakeLayout(WEIGHT);
        layout_->SetOrientation(orientation);
        AddTile(orientation == UILayoutManager::VERTICAL ? Config(20, 0) : Config(0, 10));
        AddTile(Config(20, 10));
        LayOut(widthSpec, Unspecified(70));
        EXPECT_EQ(Children(), areas);
    }
}

TEST_F(TreskLayout, ColumnInScrollViewAdaptsToViewHeight) {
    const struct {
        unsigned mode;
        Areas areas;
    } cases[] = {
        // WEIGHT gives each child half of the height of 70. SCALE enlarges the children by 3.5, on
        // both axes.
        {WEIGHT, {{0, 0, 20, 35}, {0, 35, 20, 35}}},
        {SCALE, {{0, 0, 70, 35}, {0, 35, 70, 35}}},
    };
    for (const auto& [mode, areas] : cases) {
        MakeLayout(mode);
        root_.RemoveComponent(layout_);
        auto& scroll = Add<UIScrollView>(root_, {0, 0, 100, 70});
        layout_->SetOrientation(UILayoutManager::VERTICAL);
        scroll.AddComponent(layout_, MATCH_PARENT, MATCH_CONTENT);
        AddTile(Config(20, 10));
        AddTile(Config(20, 10));
        Draw();
        EXPECT_EQ(Children(), areas) << mode;
        scroll.RemoveComponent(layout_);
        root_.AddComponent(layout_);  // where MakeLayout expects it
    }
}

TEST_F(TreskLayout, WeightsFollowChangedOrientation) {
    MakeLayout(WEIGHT);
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

TEST_F(TreskLayout, ScaledChildrenFollowChangedContent) {
    for (const float ratio : {Config::NO_RATIO, 0.5f}) {
        MakeLayout(SCALE);
        Config config;
        config.widthScaleRatio = config.heightScaleRatio = ratio;
        const bool alone = ratio > 0;  // each child is scaled by itself, to half of the layout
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
        // A child that is scaled alone becomes 200 wide. Otherwise the children share 400.
        EXPECT_EQ(widthsWith(0, 40), Vector2(0, alone ? 200 : 400));
        EXPECT_EQ(widthsWith(40, 40), Vector2(200, 200));
        EXPECT_EQ(widthsWith(40, 120), alone ? Vector2(200, 200) : Vector2(100, 300));
        EXPECT_EQ(widthsWith(120, 40), alone ? Vector2(200, 200) : Vector2(300, 100));
    }
}

/// Two children that are scaled by the same factor. Unscaled, the first is 16 wide with its
/// paddings, and both are 40 wide with the margins.
class ScaledPair : public TreskLayout {
protected:
    ScaledPair() {
        MakeLayout(SCALE);
        first_ = &AddTile(Config(), {2, 0, 2, 0}, {8, 10});
        first_->SetPadding(4, 0, 4, 0);
        second_ = &AddTile(Config(), {}, {20, 10});
    }

    /// Lays out with the width that scales both children by `ratio`, and checks their areas.
    void ExpectScaledBy(int ratio) {
        EXPECT_EQ(Arrange(40 * ratio, 100), (Areas{{2 * ratio, 0, 16 * ratio, 10 * ratio},
                                                   {20 * ratio, 0, 20 * ratio, 10 * ratio}}));
        EXPECT_EQ(first_->GetPaddingLeft(), 4 * ratio);
    }

    Tile* first_;
    Tile* second_;
};

TEST_F(ScaledPair, EachScalingStartsFromOwnSizes) {
    for (const int ratio : {2, 5, 3, 2}) {
        ExpectScaledBy(ratio);
    }
    EXPECT_TRUE(FramesEnd());
}

TEST_F(ScaledPair, HiddenChildDoesNotCount) {
    ExpectScaledBy(2);
    second_->SetVisibility(UIComponent::HIDDEN);
    EXPECT_EQ(Arrange(60, 100), (Areas{{6, 0, 48, 30}}));  // scaled by 3
    second_->SetVisibility(UIComponent::VISIBLE);
    ExpectScaledBy(2);
}

TEST_F(ScaledPair, RemovedChildRegainsOwnPaddings) {
    ExpectScaledBy(2);
    layout_->RemoveComponent(first_);
    EXPECT_EQ(first_->GetPaddingLeft(), 4);
    EXPECT_EQ(Arrange(60, 100), (Areas{{0, 0, 60, 30}}));  // only the second child is left
    layout_->AddComponent(first_, /*index=*/0);
    ExpectScaledBy(3);
}

TEST_F(ScaledPair, RemovedChildRegainsOwnPaddingsAfterTransition) {
    Draw();
    ExpectScaledBy(3);
    UIComponentTransition transition;
    layout_->SetComponentTransition(&transition);

    layout_->RemoveComponent(first_);
    RunUntilIdle();
    EXPECT_EQ(first_->GetPaddingLeft(), 4);

    layout_->SetComponentTransition(nullptr);
    layout_->AddComponent(first_, /*index=*/0);
    ExpectScaledBy(2);
}

TEST_F(ScaledPair, PaddingsSetBetweenLayoutsAreOwnPaddings) {
    ExpectScaledBy(2);
    // The first child stays 16 wide, now without paddings.
    first_->SetPadding(0, 0, 0, 0);
    first_->content.x = 16;
    EXPECT_EQ(Arrange(80, 100), (Areas{{4, 0, 32, 20}, {40, 0, 40, 20}}));
    layout_->SetLayoutScaleEnabled(false);
    EXPECT_EQ(Arrange(80, 100), (Areas{{2, 0, 16, 10}, {20, 0, 20, 10}}));
}

TEST_F(TreskLayout, HeightSetByCallbackLeavesOtherConfigValues) {
    for (const auto mode : {WEIGHT, EQUALIZE, SCALE}) {
        SCOPED_TRACE(mode);
        MakeLayout(mode);
        Tile& tile = AddTile(Config(20, 10), {1, 0, 2, 0});
        tile.onMeasure = [&] { tile.SetHeight(25); };
        // During this layout, the callback changes the height from 10 to 25.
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

TEST_F(TreskLayout, SettingReadPaddingsBackDoesNotGrowThem) {
    MakeLayout(SCALE);
    Tile& tile = AddTile(Config(), {}, {16, 10});
    tile.SetPadding(2, 0, 2, 0);
    for (int top = 0; top < 3; ++top) {
        Arrange(60, 200);
        EXPECT_EQ(tile.GetPaddingLeft(), 6);  // scaled by 3
        // The application changes only the top, and sets the sides as it reads them.
        tile.SetPadding(tile.GetPaddingLeft(), top, tile.GetPaddingRight(), 0);
    }
}

TEST_F(TreskLayout, ScaledChildCanBeNarrowerThanOwnPaddings) {
    MakeLayout(SCALE);
    for (int i = 0; i < 3; ++i) {
        AddTile(Config(), {}, {60, 20}).SetPadding(90, 10, 90, 10);
    }
    // Without scaling, each child is 240 x 40, and its side paddings take up 180. A width of 360
    // scales all children by 0.5.
    const Areas narrow{{0, 0, 120, 20}, {120, 0, 120, 20}, {240, 0, 120, 20}};
    EXPECT_EQ(Arrange(360, 100), narrow);
    EXPECT_EQ(Arrange(720, 100), (Areas{{0, 0, 240, 40}, {240, 0, 240, 40}, {480, 0, 240, 40}}));
    EXPECT_EQ(Arrange(360, 100), narrow);
    EXPECT_TRUE(FramesEnd());
}

TEST_F(TreskLayout, ChildWithBothRatiosIsScaledWithinItsLimits) {
    // The child is 200 x 100. Half of the layout is 500 x 250.
    const struct {
        SizeLimits width, height;  // each is {min, max}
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
        MakeLayout(SCALE);
        Tile& child = AddScaled(200, 100, 0.5f);
        child.SetPadding(8, 0, 0, 0);
        ConfigOf(child).SetMaxScaleWidth(width.max);
        ConfigOf(child).SetMinScaleWidth(width.min);
        ConfigOf(child).SetMaxScaleHeight(height.max);
        ConfigOf(child).SetMinScaleHeight(height.min);
        // This child has only one of the two ratios, so it is not scaled.
        ConfigOf(AddTile(Config(10, 10))).widthScaleRatio = 0.5f;
        EXPECT_TRUE(Has(CaptureLog([&] { Arrange(1000, 500); }), warning));
        EXPECT_EQ(Children(),
                  (Areas{{0, 0, scaledWidth, scaledWidth / 2}, {scaledWidth, 0, 10, 10}}));
        EXPECT_EQ(child.GetPaddingLeft(), scaledWidth / 25);  // 8 of 200
        EXPECT_TRUE(layout_->GetSpecifiedChildScaleEnabled());
    }
}

TEST(TreskScaleRatio, ScalingEndsUnderContradictingLimits) {
    const ScaleChildInfo box{/*id=*/0, 200, 100};
    // The minimum width needs a factor of 4.5, but the maximum height allows only 3.
    EXPECT_EQ(box.CalcScaleRatio({10, 10}, {{900, 1000}, {0, 300}}), 3);
}

TEST_F(TreskLayout, ChildRegainsOwnSizeWhenRatioIsUnset) {
    MakeLayout(SCALE);
    Tile& first = AddScaled(10, 10, 0.5f);
    AddScaled(10, 10, 0.25f);
    Arrange(100, 100);
    ConfigOf(first).heightScaleRatio = Config::NO_RATIO;
    EXPECT_EQ(Arrange(200, 200), (Areas{{0, 0, 10, 10}, {10, 0, 50, 50}}));
}

TEST_F(TreskLayout, ImpossibleMinimumIsDroppedForGood) {
    MakeLayout(SCALE);
    AddTile(Config(200, 100));
    layout_->SetLayoutHorizontalFilteredMin(900);
    layout_->SetMaxHeight(300);
    // The maximum height allows a factor of 3, and so a width of 600. A minimum of 900 is
    // impossible.
    EXPECT_EQ(Arrange(1000, 1000), (Areas{{0, 0, 600, 300}}));
    EXPECT_EQ(layout_->GetLayoutHorizontalFilteredMin(), 0);
}

TEST_F(TreskLayout, NothingIsScaledWithoutSpaceOrContent) {
    MakeLayout(SCALE);
    Tile& child = AddTile(Config(), {}, {0, 0});
    Arrange(100, 100);

    child.content = {20, 10};
    child.RequestLayout();
    EXPECT_EQ(Arrange(0, 100), (Areas{{0, 0, 20, 10}}));
    EXPECT_EQ(Arrange(100, 100), (Areas{{0, 0, 100, 50}}));  // with both, it is scaled by 5
}

TEST_F(TreskLayout, ChildAtReusedAddressIsScaledFromOwnSize) {
    MakeLayout(SCALE);
    std::optional<Tile> child;
    for (const int height : {10, 5}) {
        // `emplace` destroys the last child, and makes the new one at the same address.
        layout_->AddComponent(&child.emplace(), 20, height);
        EXPECT_EQ(Arrange(100, 100), (Areas{{0, 0, 100, 5 * height}}));  // scaled by 5
    }
}

TEST_F(TreskLayout, ScalingCountsFullLengthOfOverflowingChildren) {
    for (const int orientation : {UILayoutManager::HORIZONTAL, UILayoutManager::VERTICAL}) {
        MakeLayout(SCALE);
        layout_->SetOrientation(orientation);
        for (int i = 0; i < 4; ++i) {
            AddTile(Config(), {}, {80, 80});
        }
        // Together the children are 320 long. They are scaled to 50 each, to fit into 200.
        Arrange(200, 200);
        EXPECT_EQ(Children().back(),
                  (orientation == UILayoutManager::VERTICAL ? Area{0, 150, 50, 50}
                                                            : Area{150, 0, 50, 50}));
    }
}

TEST_F(TreskLayout, ParagraphWrapsInSpaceBesidePicture) {
    QORPaint paint = Testing::MakeBoxPaint();  // 200 for each word
    for (const auto option : {FOLD, SCALE}) {
        MakeLayout(option);
        AddTile(Config(), {}, {100, 100});  // the picture
        auto& card = Make<UIStackLayout>();
        auto& text = Make<UIText>(&paint);
        text.SetMultipleLine(true, /*updateConversion=*/false);
        text.SetText(u"AAA AAA AAA AAA AAA AAA");
        card.AddComponent(&text, MATCH_CONTENT, MATCH_CONTENT);
        layout_->AddComponent(&card);
        // The text has two lines, and so is 170 high.
        EXPECT_EQ(Arrange(1000, 1000), (Areas{{0, 0, 100, 100}, {100, 0, 900, 170}}));
    }
}

TEST_F(TreskLayout, ScaledPaddingsRequestNoFurtherFrames) {
    MakeLayout(SCALE);
    auto& tile = Make<UIStackLayout>();
    tile.SetPadding(2, 2, 2, 2);
    layout_->AddComponent(&tile, 30, 10);
    EXPECT_TRUE(FramesEnd());
}

// Folding. ----------------------------------------------------------------------------------------

TEST_F(TreskLayout, FoldedContentIsAtMostAsLongAsItsLine) {
    MakeLayout(FOLD);
    for (const int width : {40, 40, 40, 40, 150}) {
        AddTile(Config(), {3, 0, 3, 0}, {width, 10});
    }
    AddTile(Config(MATCH_PARENT, 10));
    // With margins, two of the children with a width of 40 fill a line. The child with 150 is cut
    // to 94.
    EXPECT_EQ(Arrange(100, 100), (Areas{{3, 0, 40, 10},
                                        {49, 0, 40, 10},
                                        {3, 10, 40, 10},
                                        {49, 10, 40, 10},
                                        {3, 20, 94, 10},
                                        {0, 30, 100, 10}}));
}

TEST_F(TreskLayout, OverflowingChildBeginsNewLine) {
    // The layout is 300 wide. A reference size of -1 stands for the real width. One of 0 takes no
    // space of the line, but the child has to fit with its real width.
    const struct {
        Numbers widths, references, lines;  // `lines` has the number of each child's line
    } cases[] = {
        {{100, 100, 100, 100, 100}, {-1, -1, -1, -1, -1}, {0, 0, 0, 1, 1}},
        {{400, 10, 400, 10}, {-1, -1, -1, -1}, {0, 1, 2, 3}},
        {{200, 200, 100}, {50, -1, -1}, {0, 0, 1}},
        {{200, 200, 200, 200}, {0, -1, 0, 100}, {0, 0, 1, 1}},
        {{400, 10}, {0, -1}, {0, 1}},
    };
    for (const auto& [widths, references, lines] : cases) {
        MakeLayout(FOLD);
        for (size_t i = 0; i < widths.size(); ++i) {
            ConfigOf(AddTile(Config(widths[i], 1))).SetReferenceSize(references[i]);
        }
        Numbers tops;
        std::ranges::transform(Arrange(300, 100), std::back_inserter(tops), &Area::y);
        EXPECT_EQ(tops, lines);
    }
}

TEST_F(TreskLayout, FoldDirectionAndAlignmentsPlaceLines) {
    constexpr uint64_t FAR = GRAVITY_END | GRAVITY_BOTTOM;
    const struct {
        int layoutDirection, foldDirection;  // foldDirection 1 puts each new line above the last
        uint64_t alignment, foldAlignment;
        std::vector<Vector2<int>> corners;  // of the visible children
    } cases[] = {
        // The content is 100 x 100. With margins, the first line is 84 x 30 and the second 50 x 20.
        // `alignment` places the block of both lines, and `foldAlignment` each line in that block
        // and each child in its line.
        {LAYOUT_DIRECTION_LTR, 0, 0, 0, {{1, 2}, {44, 0}, {0, 30}}},
        {LAYOUT_DIRECTION_LTR, 1, 0, 0, {{1, 22}, {44, 20}, {0, 0}}},
        {LAYOUT_DIRECTION_LTR, 0, FAR, GRAVITY_CENTER, {{17, 59}, {60, 50}, {33, 80}}},
        {LAYOUT_DIRECTION_LTR, 0, GRAVITY_CENTER, FAR, {{9, 41}, {52, 25}, {42, 55}}},
        {LAYOUT_DIRECTION_RTL, 0, 0, DEFAULT_GRAVITY, {{57, 2}, {16, 0}, {50, 30}}},
    };
    for (const auto& [layoutDirection, foldDirection, alignment, foldAlignment, corners] : cases) {
        MakeLayout(FOLD, layoutDirection);
        layout_->SetPadding(5, 5, 5, 5);
        layout_->SetFoldDirection(foldDirection);
        layout_->SetAlignment(alignment);
        layout_->SetFoldAlignment(foldAlignment);
        AddTile(Config(40, 10), {1, 2, 3, 4});
        AddTile(Config(90, 90)).SetVisibility(UIComponent::HIDDEN);
        AddTile(Config(40, 30));
        AddTile(Config(50, 20));
        std::vector<Vector2<int>> found;
        for (const Area& area : Arrange(110, 110)) {
            found.emplace_back(area.x, area.y);
        }
        EXPECT_EQ(found, corners);
    }
}

TEST_F(TreskLayout, FoldedLayoutTakesOfferedWidthAndHeightOfLines) {
    MakeLayout(FOLD);
    layout_->SetHeight(MATCH_CONTENT);
    layout_->SetPadding(5, 5, 5, 5);
    layout_->SetMaxWidth(100);
    AddTile(Config(60, 40));
    AddTile(Config(60, 60));
    // The maximum allows only one child in a line, but does not limit the width of the layout.
    EXPECT_EQ(LayOut(Exactly(300), AtMost(500)), (Area{0, 0, 300, 110}));

    // A MATCH_CONTENT row is not folded. The maximum limits its content to 100.
    layout_->SetWidth(MATCH_CONTENT);
    EXPECT_EQ(LayOut(Exactly(300), AtMost(500)), (Area{0, 0, 110, 70}));
}

TEST_F(TreskLayout, MarginsSetWhileFoldingAreKept) {
    MakeLayout(FOLD);
    Tile& child = AddTile(Config(10, 10), {1, 1, 1, 1});
    Arrange(100, 100);
    ConfigOf(child).SetMargins(9, 9, 9, 9);
    layout_->SetLayoutFoldEnabled(false);
    EXPECT_EQ(Arrange(100, 100), (Areas{{9, 9, 10, 10}}));
}

TEST_F(TreskLayout, StartAndEndMarginsFollowDirectionAfterLayout) {
    for (const auto option : OPTIONS) {
        MakeLayout(option);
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

TEST_F(TreskLayout, StretchAppliesInNextFrameAndStays) {
    layout_->SetWidth(20);
    layout_->SetHeight(20);
    for (const bool vertical : {false, true}) {
        layout_->SetLayoutHorizontalStretchEnabled(!vertical);
        layout_->SetLayoutVerticalStretchEnabled(vertical);
        EXPECT_TRUE(FramesEnd());
        EXPECT_EQ(AreaOf(*layout_), (Area{0, 0, SIZE, vertical ? SIZE : 20}));
    }
}

TEST_F(TreskLayout, StretchOverridesSizesSetInEachFrame) {
    layout_->SetLayoutHorizontalStretchEnabled(true);
    layout_->SetLayoutVerticalStretchEnabled(true);
    for (const int size : {20, 20, 30, 30}) {
        layout_->SetWidth(size);
        layout_->SetHeight(size);
        Draw();
    }
    EXPECT_TRUE(FramesEnd());
    EXPECT_EQ(AreaOf(*layout_), (Area{0, 0, SIZE, SIZE}));

    layout_->SetLayoutWeightEnabled(true);  // which is stronger
    layout_->SetWidth(20);
    EXPECT_TRUE(FramesEnd());
    EXPECT_EQ(AreaOf(*layout_), (Area{0, 0, 20, SIZE}));  // the height stays MATCH_PARENT
}

TEST_F(TreskLayout, FramesEndWhenParentOverridesStretch) {
    MakeLayout(WEIGHT);  // sets the width of its children in each measuring
    auto& inner = Make<UITreskLayout>();
    inner.SetLayoutHorizontalStretchEnabled(true);
    layout_->AddComponent(&inner);
    EXPECT_TRUE(FramesEnd());
}

class EachTreskMode : public TreskLayout, public testing::WithParamInterface<unsigned> {
protected:
    EachTreskMode() { MakeLayout(GetParam()); }

    static Config Ranked(int priority) {
        Config config(60, 10);
        config.hidePriority = priority;
        return config;
    }
};

INSTANTIATE_TEST_SUITE_P(Tresk, EachTreskMode,
                         testing::Values(FOLD, SCALE, HIDE, EQUALIZE, WEIGHT,
                                         EXTEND | EXTEND_REVEAL, HORIZONTAL_STRETCH));

TEST_P(EachTreskMode, FramesEndAfterChildrenLeave) {
    auto doomed = std::make_unique<Tile>();
    Config config = Ranked(1);
    layout_->AddComponent(doomed.get(), &config);
    Tile& removed = AddTile(Ranked(2));
    Tile& last = AddTile(Ranked(0));
    EXPECT_TRUE(FramesEnd());

    // One child is destroyed and another removed between measuring and layout.
    layout_->Measure(Exactly(90), Exactly(90));
    doomed.reset();
    layout_->RemoveComponent(&removed);
    const Area areaWhenRemoved = AreaOf(removed);
    layout_->Layout({0, 0, 90, 90});
    EXPECT_EQ(AreaOf(removed), areaWhenRemoved);
    root_.RequestLayout();
    EXPECT_TRUE(FramesEnd());
    EXPECT_EQ(last.GetTop(), 0);
}

TEST_P(EachTreskMode, FramesEndWhenMeasuringIsDeferredToLayout) {
    /// Measures its child three times, the last time like the first.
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
    EXPECT_TRUE(FramesEnd());
    // Now `layout_` has all results in its cache, and measures its children only when it is placed.
    parent.RequestLayout();
    EXPECT_TRUE(FramesEnd());
}

TEST_P(EachTreskMode, ChildWithAnotherConfigTypeIsLoggedAndKept) {
    AddTile(Ranked(1));
    Tile& foreign = AddTile(Ranked(2));
    const UILayoutConfig plain(30, 10);
    foreign.SetLayoutConfig(&plain);
    EXPECT_TRUE(
        Has(CaptureLog([&] { Arrange(100, 100); }), "SaveChildrenMargins child has no params"));
    EXPECT_EQ(foreign.GetMeasuredWidth(), 30);
    EXPECT_FALSE(IsHidden(foreign));
}

TEST_P(EachTreskMode, ChildMayReleaseItselfOrLayoutInAnyMeasuring) {
    HostOwned<UITreskLayout> layout;
    HostOwned<Tile> doomed;
    const std::function<void()> endings[] = {
        [&] { doomed.reset(); },
        [&] { layout.reset(); },
        [&] { layout->SetLayoutManager(nullptr); },
    };
    // Each ending happens in the first, the second or the third measuring of the child.
    for (const int endingMeasuring : {1, 2, 3}) {
        for (const auto& end : endings) {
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
                if (!ended && measured->measures >= endingMeasuring) {
                    ended = true;
                    end();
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
