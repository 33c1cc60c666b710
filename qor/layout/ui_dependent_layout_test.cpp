/*
 * Builds small trees of tiles, runs them through a dependent layout and compares the resulting
 * areas with numbers worked out by hand. In most tests AddChild puts tiles with rules into the
 * current layout_, LayOut measures and places them for a width and a height spec, and AreaOf or
 * Children reads the result. Loops that need a fresh tree call AddNewLayout first, because
 * children go into whatever layout_ is at that moment. Expected positions count from the corner of
 * the layout's content. The last test needs no layout and checks how a configuration turns its
 * relative rules into absolute ones.
 */
#include "qor/layout/ui_dependent_layout.h"

#include <utility>

#include "qor/label/ui_text.h"
#include "testing/capture_log.h"
#include "testing/layout_fixture.h"

namespace KIVO::QOR {
namespace {

using Config = UIDependentLayoutConfig;
using enum Config::Property;
using RuleList = std::vector<std::pair<Config::Property, int>>;

// The value for rules that refer to the layout itself, where an id would have no meaning.
constexpr int YES = Config::RULE_TRUE;
constexpr int LTR = LAYOUT_DIRECTION_LTR;
constexpr int RTL = LAYOUT_DIRECTION_RTL;

// A rule that is not in the list keeps the value 0, which stands for no anchor.
Config MakeConfig(int width, int height, const RuleList& rules) {
    Config config(width, height);
    for (const auto& [rule, value] : rules) {
        config.AddRule(rule, value);
    }
    return config;
}

class DependentLayout : public LayoutFixture<UIDependentLayout> {
protected:
    /// Appends a child whose content has 10 x 10 pixels.
    Tile& AddChild(int id, int width, int height, const RuleList& rules = {}, Sides margins = {}) {
        // The margins are in the order left, top, right, bottom. The rules may name a sibling that
        // is added later, since ids are looked up when the layout is measured.
        Tile& tile = AddTile(MakeConfig(width, height, rules), margins);
        tile.SetId(id);
        return tile;
    }
};

TEST_F(DependentLayout, EachRulePlacesChildInBothDirections) {
    // The layout has a content of 200 x 200. The centred anchor goes from 80 to 120 on both axes.
    // The margins are 1, 2, 3 and 4 for the child, 5, 6, 7 and 8 for the anchor. On an axis without
    // rules the child is at its first margin: x is 1, or 187 from right to left, and y is 2. ABOVE
    // puts its top at 80 - 6 - 4 - 10. The value of each rule is 1: the id of the anchor, or simply
    // not 0 for a rule without an anchor.
    const struct {
        // The margins of the anchor count for rules that put the child beside it: RIGHT_OF gives
        // 120 + 7 + 1 = 128, LEFT_OF 80 - 5 - 3 - 10 = 62. Rules that align edges use the child's
        // margins alone: ALIGN_RIGHT gives 120 - 3 - 10 = 107. Centring ignores margins: (200 -
        // 10) / 2 = 95. ALIGN_BASELINE gives 80 + 30 - 8 = 102.
        Config::Property rule;
        int x, rtlX, y;
    } cases[] = {
        {ABOVE, 1, 187, 60},
        {BELOW, 1, 187, 130},
        {LEFT_OF, 62, 62, 2},
        {RIGHT_OF, 128, 128, 2},
        {ALIGN_TOP, 1, 187, 82},
        {ALIGN_BOTTOM, 1, 187, 106},
        {ALIGN_LEFT, 81, 81, 2},
        {ALIGN_RIGHT, 107, 107, 2},
        {ALIGN_BASELINE, 1, 187, 102},
        {ALIGN_PARENT_TOP, 1, 187, 2},
        {ALIGN_PARENT_BOTTOM, 1, 187, 186},
        {ALIGN_PARENT_LEFT, 1, 1, 2},
        {ALIGN_PARENT_RIGHT, 187, 187, 2},
        {HORIZONTAL_CENTER, 95, 95, 2},
        {VERTICAL_CENTER, 1, 187, 95},
        {CENTER_IN_PARENT, 95, 95, 95},
        {START_OF, 62, 128, 2},
        {END_OF, 128, 62, 2},
        {ALIGN_START, 81, 107, 2},
        {ALIGN_END, 107, 81, 2},
        {ALIGN_PARENT_START, 1, 187, 2},
        {ALIGN_PARENT_END, 187, 1, 2},
    };
    for (const auto& c : cases) {
        // With the anchor last, the result is right only if the children are sorted before they
        // are measured.
        for (const bool anchorFirst : {false, true}) {
            AddNewLayout();
            layout_->SetPadding(10, 10, 10, 10);
            Tile& child = AddChild(2, 10, 10, {{c.rule, 1}}, {1, 2, 3, 4});
            Tile& anchor = AddChild(1, 40, 40, {{CENTER_IN_PARENT, YES}}, {5, 6, 7, 8});
            child.baseline = 8;
            anchor.baseline = 30;
            layout_->AddComponent(&anchor, /*index=*/anchorFirst ? 0 : -1);  // moves it
            // The second LTR pass shows that nothing resolved for RTL stays behind in the
            // configurations.
            for (const int direction : {LTR, RTL, LTR}) {
                layout_->SetLayoutDirection(direction);
                // The padding takes 10 from each side, so 220 leaves the 200 that the table
                // assumes.
                LayOut(Exactly(220), Exactly(220));
                EXPECT_EQ(AreaOf(child), (Area{direction == RTL ? c.rtlX : c.x, c.y, 10, 10}))
                    << "rule " << c.rule << ", direction " << direction;
            }
        }
    }
}

TEST_F(DependentLayout, ChildIsMeasuredBetweenItsEdges) {
    const RuleList besideAnchor{{RIGHT_OF, 1}};
    const RuleList fromAnchorToEdge{{RIGHT_OF, 1}, {ALIGN_PARENT_RIGHT, YES}};
    const struct {
        const char* name;
        int width;  // of the child, in its configuration
        RuleList rules;
        // The limit decides how the right edge is found. With Exactly(100), both edges are known
        // and 100 - 30 = 70 overrides the configured 10. With Unspecified() the edge of the layout
        // is unknown, so the child keeps its 10.
        uint32_t spec;  // for the width of the layout
        int measured;
    } cases[] = {
        // The anchor ends at 30, or at 20 in a layout that is no wider. The content of the child is
        // 200 wide.
        {"both edges", 10, fromAnchorToEdge, Exactly(100), 70},
        {"unknown right edge", 10, fromAnchorToEdge, Unspecified(), 10},
        {"edges in the wrong order", 10, {{RIGHT_OF, 1}, {LEFT_OF, 1}}, Unspecified(), 0},
        {"too wide", 90, besideAnchor, AtMost(100), 70},
        {"no space", 90, besideAnchor, Exactly(20), 0},
        {"matches the parent", MATCH_PARENT, besideAnchor, AtMost(100), 70},
        {"no limit", MATCH_PARENT, besideAnchor, Unspecified(), 200},
        {"too much content", MATCH_CONTENT, besideAnchor, Exactly(100), 70},
    };
    for (const auto& c : cases) {
        AddNewLayout();
        AddChild(1, 30, 10);
        // AddTile is used directly because AddChild would fix the content at 10 x 10. The content
        // must be wider than the 70 pixels left, or the rows that limit it would prove nothing.
        Tile& child = AddTile(MakeConfig(c.width, 10, c.rules), {}, {200, 10});
        LayOut(c.spec, Exactly(100));
        EXPECT_EQ(child.GetMeasuredWidth(), c.measured) << c.name;
    }
}

TEST_F(DependentLayout, HiddenAnchorIsReplacedByItsOwnAnchor) {
    Tile& last = AddChild(3, 10, 10, {{RIGHT_OF, 2}, {BELOW, 1}});
    AddChild(2, 50, 50, {{RIGHT_OF, 1}}).SetVisibility(UIComponent::HIDDEN);
    AddChild(1, 30, 20);
    LayOut(Exactly(100), Exactly(100));
    // The RIGHT_OF rule of the hidden child leads on to child 1, which ends at 30. Counting the
    // hidden child's 50 pixels would give 80, and dropping the rule would give 0.
    EXPECT_EQ(AreaOf(last), (Area{30, 20, 10, 10}));
}

TEST_F(DependentLayout, RulesOfHiddenAnchorFollowDirectionOfLayout) {
    for (const int direction : {LTR, RTL}) {
        // The braces make the first value an int like the other two, as a braced list in a loop
        // needs a single type.
        for (const int badgeDirection : {int{LAYOUT_DIRECTION_INHERIT}, LTR, RTL}) {
            AddNewLayout(direction);
            AddChild(1, 30, 10);
            // Its END_OF must be resolved with the direction of the layout, not its own.
            // Otherwise, in an RTL layout, an LTR badge would offer a right-hand anchor while the
            // price looks for a left-hand one, and the chain would break. From right to left,
            // child 1 starts at 70, so the price is at 70 - 10 = 60.
            Tile& badge = AddChild(2, 50, 50, {{END_OF, 1}});
            badge.SetVisibility(UIComponent::HIDDEN);
            badge.SetLayoutDirection(badgeDirection);
            Tile& price = AddChild(3, 10, 10, {{END_OF, 2}});
            LayOut(Exactly(100), Exactly(100));
            // The price has taken the place of the badge, beside the first child.
            EXPECT_EQ(price.GetLeft(), direction == RTL ? 60 : 30) << badgeDirection;
        }
    }
}

TEST_F(DependentLayout, LayoutEdgeCanReplaceMissingAnchor) {
    // This child starts at (100 - 30) / 2 = 35. If a rule value of 0 were looked up as an id, the
    // tile above it would be at 35 - 10 = 25 instead of 0 or 90.
    AddChild(0, 30, 30, {{CENTER_IN_PARENT, YES}});  // 0 in a rule stands for no anchor
    AddChild(2, 30, 30).SetVisibility(UIComponent::HIDDEN);
    AddChild(-2, 30, 30, {{ABOVE, -3}}).SetVisibility(UIComponent::HIDDEN);
    // The two hidden children point at each other, so the search for a visible replacement has to
    // stop by itself.
    AddChild(-3, 30, 30, {{ABOVE, -2}}).SetVisibility(UIComponent::HIDDEN);
    Tile& child = AddChild(5, 10, 10);
    const std::pair<const char*, int> anchors[] = {{"hidden child without an anchor", 2},
                                                   {"cycle of hidden children", -2},
                                                   {"the child itself", 5},
                                                   {"unknown id", 99}};
    for (const auto& [name, anchor] : anchors) {
        for (const bool alignWithParent : {false, true}) {
            Config config = MakeConfig(10, 10, {{ABOVE, anchor}});
            config.alignWithParent = alignWithParent;
            child.SetLayoutConfig(&config);
            LayOut(Exactly(100), Exactly(100));
            // With alignWithParent, ABOVE falls back to the lower edge of the layout: 100 - 10 =
            // 90. Without it, the rule has no effect and the child stays at the top.
            EXPECT_EQ(child.GetTop(), alignWithParent ? 90 : 0) << name;
        }
    }
}

TEST_F(DependentLayout, CycleIsLoggedAndLeftOut) {
    Tile& first = AddChild(1, 10, 10);
    AddChild(2, 10, 20, {{BELOW, 1}});
    AddChild(3, 10, 5);
    // Child 2 reaches from 10 to 30 and sets the height. This layout without a cycle also gives
    // the first two children sizes that must not count later.
    EXPECT_EQ(LayOut(Exactly(100), Unspecified()).height, 30);
    const Config config = MakeConfig(10, 10, {{BELOW, 2}});
    first.SetLayoutConfig(&config);
    const std::string log =
        CaptureLog([&] { EXPECT_EQ(LayOut(Exactly(100), AtMost(99)).height, 5); });
    // S is the number of rules: the 5 vertical ones have the cycle, the 8 horizontal ones do not.
    EXPECT_NE(log.find("[S = 5] abort. Expected:3 Actual:1"), std::string::npos);
    EXPECT_EQ(log.find("[S = 8]"), std::string::npos);
}

TEST_F(DependentLayout, ChildIsCentredInFinalSize) {
    for (const int direction : {LTR, RTL}) {
        for (const uint32_t spec : {AtMost(500), Unspecified()}) {
            AddNewLayout(direction);
            AddChild(1, 200, 60);
            AddChild(2, 100, 40, {{END_OF, 1}, {BELOW, 1}});
            AddChild(3, 20, 20, {{CENTER_IN_PARENT, YES}});
            const bool rtl = direction == RTL;
            // The children need 200 + 100 by 60 + 40. The third one is therefore centred at (300 -
            // 20) / 2 = 140 and (100 - 20) / 2 = 40, and not in the limit of 500, which would put
            // it at 240.
            EXPECT_EQ(LayOut(spec, spec), (Area{0, 0, 300, 100}));
            EXPECT_EQ(Children(), (Areas{{rtl ? 100 : 0, 0, 200, 60},
                                         {rtl ? 0 : 200, 60, 100, 40},
                                         {140, 40, 20, 20}}));
        }
    }
}

TEST_F(DependentLayout, ChildIsPlacedAtFarEdgeOfFinalSize) {
    const RuleList farCorner{{ALIGN_PARENT_END, YES}, {ALIGN_PARENT_BOTTOM, YES}};
    for (const int direction : {LTR, RTL}) {
        for (const bool withCentered : {false, true}) {
            AddNewLayout(direction);
            AddChild(1, 60, 70);
            const Tile& corner = AddChild(2, 10, 10, farCorner, {1, 2, 3, 4});
            if (withCentered) {
                AddChild(3, 10, 10, {{CENTER_IN_PARENT, YES}});
            }
            // The margins are 1 on the left, 3 on the right and 4 below.
            const auto expectInCorner = [&](int width, int height) {
                EXPECT_EQ(AreaOf(*layout_), (Area{0, 0, width, height}));
                // From right to left the end is the left edge, where the left margin of 1 applies.
                // Otherwise x is width - 3 - 10, for example 60 - 13 = 47, and y is height - 4 -
                // 10.
                EXPECT_EQ(AreaOf(corner),
                          (Area{direction == RTL ? 1 : width - 13, height - 14, 10, 10}));
            };
            LayOut(Unspecified(), Unspecified());
            expectInCorner(60, 70);
            // With a known limit, a child at the far edge stretches the layout to that limit. The
            // same tree is measured again, so edges from the first size must not survive.
            LayOut(AtMost(200), AtMost(300));
            expectInCorner(200, 300);
        }
    }
}

TEST_F(DependentLayout, ChildAtEndOfUnlimitedWidthStaysInside) {
    for (const int direction : {LTR, RTL}) {
        AddNewLayout(direction);
        AddChild(1, 30, 10, {{ALIGN_PARENT_END, YES}});
        // The far edge is unknown until the child has been measured. Its width then becomes that
        // of the layout, and the child has to end up at 0, not beyond an edge.
        EXPECT_EQ(LayOut(Unspecified(), Exactly(10)).width, 30);
        EXPECT_EQ(Children(), (Areas{{0, 0, 30, 10}}));
    }
}

TEST_F(DependentLayout, ChildrenFollowAnchorAtFarEdgeOfFinalSize) {
    for (const int direction : {LTR, RTL}) {
        AddNewLayout(direction);
        AddChild(1, 10, 10, {{ALIGN_PARENT_END, YES}, {ALIGN_PARENT_BOTTOM, YES}});
        AddChild(2, 20, 20, {{START_OF, 1}, {ABOVE, 1}});
        AddChild(3, 15, 15, {{START_OF, 2}, {ABOVE, 2}});
        // Edges on both sides replace its own 5 x 5. It spans the full width of 45, and its height
        // reaches from 0 to the top of child 2 at 15. Both depend on the final size, so it has to
        // be measured again once that is known.
        AddChild(4, 5, 5,
                 {{ALIGN_PARENT_START, YES},
                  {ALIGN_PARENT_END, YES},
                  {ALIGN_PARENT_TOP, YES},
                  {ABOVE, 2}});
        EXPECT_EQ(LayOut(Unspecified(), Unspecified()), (Area{0, 0, 45, 45}));  // 10 + 20 + 15
        // Takes the distance from the starting edge and mirrors it for RTL. The first child has
        // start 35 and width 10, which gives x = 45 - 35 - 10 = 0.
        const auto at = [direction](int start, int y, int width, int height) {
            return Area{direction == RTL ? 45 - start - width : start, y, width, height};
        };
        EXPECT_EQ(Children(), (Areas{at(35, 35, 10, 10), at(15, 15, 20, 20), at(0, 0, 15, 15),
                                     at(0, 0, 45, 15)}));
    }
}

TEST_F(DependentLayout, ChildrenFollowAnchorThatIsCentredInFinalSize) {
    const struct {
        int pictureSize, layoutSize, titleXAndY;
    } cases[] = {{100, 100, 45}, {5, 50, 20}};  // 50: the subtitle needs 5 + 20 below the centre
    for (const int direction : {LTR, RTL}) {
        for (const auto& [pictureSize, layoutSize, titleXAndY] : cases) {
            for (const uint32_t spec : {Unspecified(), AtMost(200)}) {
                AddNewLayout(direction);
                AddChild(1, pictureSize, pictureSize);
                const Tile& title = AddChild(2, 10, 10, {{CENTER_IN_PARENT, YES}});
                const Tile& subtitle = AddChild(3, 20, 20, {{BELOW, 2}, {END_OF, 2}});
                // Unlike a child at the far edge, a centred one does not stretch the layout to its
                // limit, so both specs give the same size. With the small picture, half the layout
                // must hold 25 pixels, which makes 50 and puts the title at (50 - 10) / 2 = 20.
                EXPECT_EQ(LayOut(spec, spec), (Area{0, 0, layoutSize, layoutSize}));
                EXPECT_EQ(AreaOf(title), (Area{titleXAndY, titleXAndY, 10, 10}));
                const int subtitleX = direction == RTL ? titleXAndY - 20 : titleXAndY + 10;
                EXPECT_EQ(AreaOf(subtitle), (Area{subtitleX, titleXAndY + 10, 20, 20}));
            }
        }
    }
}

TEST_F(DependentLayout, ChildFitsBesideCentredAnchorOfOddSize) {
    for (const auto& [rule, top] : {std::pair(ABOVE, 0), {BELOW, 25}}) {
        AddNewLayout();
        AddChild(1, 5, 5, {{CENTER_IN_PARENT, YES}});
        Tile& child = AddChild(2, 10, MATCH_CONTENT, {{rule, 1}});
        child.content.y = 20;
        // An anchor of 5 pixels has its centre at 2.5. Rounding must not take a pixel from the
        // child, which needs its full 20, nor make the layout 44 or 46 high. The anchor lies from
        // 20 to 25 here.
        EXPECT_EQ(LayOut(AtMost(100), AtMost(100)).height, 45);  // 20 + 5 + 20
        EXPECT_EQ(AreaOf(child), (Area{0, top, 10, 20}));
    }
}

TEST_F(DependentLayout, GravityMovesChildrenInsideFinalSize) {
    const struct {
        // The block of 100 x 50 moves in the final 300 x 200, not in the limit of 500. Centring
        // gives (300 - 100) / 2 = 100 and (200 - 50) / 2 = 75. GRAVITY_BOTTOM has no horizontal
        // part, so START is added, which is the right side in RTL: 300 - 100 = 200.
        int direction;
        uint64_t gravity;
        uint32_t widthSpec;
        Vector2<int> origin;
    } cases[] = {
        {LTR, GRAVITY_CENTER, Exactly(300), {100, 75}},
        {RTL, GRAVITY_CENTER, Exactly(300), {100, 75}},
        {RTL, GRAVITY_CENTER, AtMost(500), {100, 75}},
        {RTL, GRAVITY_END, Unspecified(), {0, 0}},
        {LTR, GRAVITY_END, AtMost(500), {200, 0}},
        {RTL, GRAVITY_BOTTOM, AtMost(500), {200, 150}},
    };
    for (const auto& c : cases) {
        AddNewLayout(c.direction);
        layout_->SetMinWidth(300);
        layout_->SetGravity(c.gravity);
        AddChild(1, 100, 50);
        EXPECT_EQ(LayOut(c.widthSpec, Exactly(200)).width, 300);
        // The loop variable refers to the array element itself, so the difference of the addresses
        // is the index of the case.
        EXPECT_EQ(Children(), (Areas{{c.origin.x, c.origin.y, 100, 50}})) << &c - cases;
    }
}

TEST_F(DependentLayout, GravityDoesNotMoveChildrenThatFillLayout) {
    for (const int direction : {LTR, RTL}) {
        AddNewLayout(direction);
        layout_->SetMinWidth(100);
        layout_->SetGravity(GRAVITY_END);
        AddChild(1, 20, 10);
        AddChild(2, 10, 10, {{ALIGN_PARENT_END, YES}});
        // The minimum width puts the far child at 100 - 10 = 90. The block then spans all of 0 to
        // 100, which leaves no room for the gravity to move it. The edges must be updated to the
        // final width before the block is measured.
        EXPECT_EQ(LayOut(Unspecified(), Exactly(10)).width, 100);
        EXPECT_EQ(Children(), direction == RTL ? (Areas{{80, 0, 20, 10}, {0, 0, 10, 10}})
                                               : (Areas{{0, 0, 20, 10}, {90, 0, 10, 10}}));
    }
}

TEST_F(DependentLayout, IgnoredChildStaysButCountsForSomeEdges) {
    Tile& moved = AddChild(1, 20, 20);
    Tile& ignored = AddChild(2, 100, 100);
    layout_->SetIgnoreGravity(2);
    layout_->SetVerticalGravity(GRAVITY_BOTTOM);
    // The ignored child does not count yet, so the block is 20 high and moves down by 200 - 20 =
    // 180.
    LayOut(Exactly(200), Exactly(200));
    EXPECT_EQ(AreaOf(moved), (Area{0, 180, 20, 20}));
    // With horizontal gravity, the far edges of the ignored child count: the block has 100 x 100.
    layout_->SetHorizontalGravity(GRAVITY_RIGHT);
    // The vertical part is still GRAVITY_BOTTOM, so the block moves on both axes by 200 - 100 =
    // 100.
    LayOut(Exactly(200), Exactly(200));
    EXPECT_EQ(AreaOf(moved), (Area{100, 100, 20, 20}));
    EXPECT_EQ(AreaOf(ignored), (Area{0, 0, 100, 100}));
}

TEST_F(DependentLayout, ChangeOfIgnoredChildRequestsLayout) {
    AddChild(2, 100, 100);
    layout_->SetIgnoreGravity(2);
    // Adding the child requests a layout too. It has to be done first, so that NeedLayout tells
    // about the change of the id alone.
    LayOut(Exactly(200), Exactly(200));
    layout_->SetIgnoreGravity(0);
    EXPECT_TRUE(layout_->NeedLayout());
}

/// A text that has a baseline only after its first layout, which attaches it to the window.
struct LateText : UIText {
    // -1 means that there is no baseline yet.
    int GetBaseLine() const override { return IsAttachedToWindow() ? 25 : -1; }
};

TEST_F(DependentLayout, TextIsLaidOutDuringMeasuringForItsBaseline) {
    Tile& child = AddChild(2, 10, 10, {{ALIGN_BASELINE, 1}});
    child.baseline = 8;
    auto& text = Make<LateText>();
    text.SetId(1);
    layout_->AddComponent(&text, 40, 40);
    // The text is not attached when measuring starts. Reading its baseline without laying it out
    // first would give -1 instead of 25, and the child would miss its place at 25 - 8 = 17.
    LayOut(Exactly(100), Exactly(100));
    EXPECT_EQ(child.GetTop(), 17);  // the baselines are at 25 and at 8
}

/// A text whose baseline is its lower edge.
struct LowText : UIText {
    // The baseline follows the height of the last layout, so it is out of date between a new
    // measurement and the layout after it.
    int GetBaseLine() const override { return GetHeight(); }
};

TEST_F(DependentLayout, LayoutShrinksWithTextThatIsBaselineAnchor) {
    AddChild(2, 10, 10, {{ALIGN_BASELINE, 1}});
    auto& text = Make<LowText>();
    text.SetId(1);
    layout_->AddComponent(&text, 40, 40);
    // The smaller height comes after the larger one to expose an old baseline: at 20 the layout
    // must be 20 + 10 = 30 high, while the former 40 would give 50.
    for (const int height : {40, 20, 30}) {
        const Config config(40, height);
        text.SetLayoutConfig(&config);
        // The child has no baseline, so its upper edge is at the baseline of the text.
        EXPECT_EQ(LayOut(AtMost(100), AtMost(100)), (Area{0, 0, 40, height + 10}));
    }
}

TEST_F(DependentLayout, FullHeightTextIsAlignedInFirstLayout) {
    Tile& anchor = AddChild(1, 10, 10);
    anchor.baseline = 8;
    auto& text = Make<LowText>();
    // The text takes the full 100 pixels although its baseline then lies at its lower edge.
    // Aligning it with 8 moves its top to 8 - 100 = -92 without changing its size.
    const Config config = MakeConfig(10, MATCH_PARENT, {{ALIGN_BASELINE, 1}});
    layout_->AddComponent(&text);
    text.SetLayoutConfig(&config);
    for (int layout = 0; layout < 3; ++layout) {  // the later ones must not move it
        LayOut(Exactly(100), Exactly(100));
        EXPECT_EQ(AreaOf(text), (Area{0, -92, 10, 100}));  // the baselines are at 8 and at 100
    }
}

class DependentLayoutWithAlignedText : public DependentLayout {
protected:
    /// Counts its layouts and its moves.
    struct WatchedText : LowText {
        void BeforeLayout() override { ++layouts; }
        void OnPositionChanged(const Vector2<int>& now, const Vector2<int>& before) override {
            // Calls that report the same position twice do not count as moves.
            moves += now != before ? 1 : 0;
        }
        int layouts = 0;
        int moves = 0;
    };

    /// Lays out a text that is aligned with the baseline of a tile.
    WatchedText& LayOutAlignedText() {
        // The baseline lies below the tile, which is only 10 high. This keeps the text away from
        // 0, so a short trip to the corner and back would show up in the counter.
        AddChild(1, 10, 10).baseline = 40;
        auto& text = Make<WatchedText>();
        const Config config = MakeConfig(10, 10, {{ALIGN_BASELINE, 1}});
        layout_->AddComponent(&text);
        text.SetLayoutConfig(&config);
        LayOut(Exactly(100), Exactly(100));
        EXPECT_EQ(text.GetTop(), 30);  // the baselines are at 40 and at 10
        return text;
    }
};

TEST_F(DependentLayoutWithAlignedText, DoesNotMoveTextWhileMeasuring) {
    WatchedText& text = LayOutAlignedText();
    // The first layout has moved the text from its initial place to 30, which must not count.
    text.moves = 0;
    // Makes the text need a layout again. Measuring then lays it out for its baseline, and has to
    // do so at its present position.
    text.RequestLayout();
    LayOut(Exactly(100), Exactly(100));
    EXPECT_EQ(text.moves, 0);  // not even for a moment
}

TEST_F(DependentLayoutWithAlignedText, LaysOutTextOnceWhileMeasuringOutsideWindow) {
    WatchedText& text = LayOutAlignedText();
    // Outside a window, GetHeight does not return the size of the last layout.
    root_.RemoveComponent(layout_);
    // Reset after the removal, so that the count covers the following measurement alone.
    text.layouts = 0;
    text.RequestLayout();
    // Measure does not place the children, so any layout of the text comes from the search for its
    // baseline. Comparing GetHeight with the measured height cannot tell here whether the text is
    // already laid out, and would lead to a second layout.
    layout_->Measure(Exactly(100), Exactly(100));
    EXPECT_EQ(text.layouts, 1);
}

TEST_F(DependentLayout, BaselineDoesNotWidenLayoutBeyondItsLimit) {
    AddChild(1, MATCH_CONTENT, 10, {}, {15, 0, 15, 0});  // the margins exceed the limit of 20
    AddChild(2, 10, 10, {{ALIGN_BASELINE, 1}});
    // The margins alone need 15 + 15 = 30, but the layout has to report the 20 it was allowed.
    // This must also hold when sizes are worked out with baselines.
    EXPECT_EQ(LayOut(AtMost(20), AtMost(100)), (Area{0, 0, 20, 10}));
}

TEST_F(DependentLayout, ChildWithConfigOfOtherClassCanBeAnchor) {
    Tile& anchor = AddChild(1, 10, 10, {{CENTER_IN_PARENT, YES}});
    AddChild(2, 10, 10, {{BELOW, 1}});
    UIMarginLayoutConfig foreign(20, 20);
    foreign.SetMargins(1, 2, 3, 4);
    // This replaces the configuration that had the centring rule. The new one has no rules, so the
    // tile goes to its first margins, and its edges are kept by the manager for the sibling below
    // it.
    anchor.SetLayoutConfig(&foreign);
    LayOut(Exactly(100), Exactly(100));
    EXPECT_EQ(Children(), (Areas{{1, 2, 20, 20}, {0, 26, 10, 10}}));  // 2 + 20 + 4 = 26
}

TEST_F(DependentLayout, ManagerOfOtherClassStillGetsLayouts) {
    UILayoutManager foreign;
    layout_->SetLayoutManager(&foreign);
    layout_->SetIgnoreGravity(3);
    // The base class has no such setting, so the value 3 is dropped and the getter returns 0, not
    // NO_ID.
    EXPECT_EQ(layout_->GetIgnoreGravity(), 0);
    EXPECT_EQ(layout_->GetGravity(), 0u);
    LayOut(Exactly(100), Exactly(100));
    // The request must set the flag even though this manager has no sorted children to mark as
    // outdated.
    layout_->RequestLayout();
    EXPECT_TRUE(layout_->NeedLayout());
}

TEST(DependentLayoutConfig, RelativeRuleReplacesAbsoluteRulesUntilRemoved) {
    Config config = MakeConfig(1, 1, {{ALIGN_LEFT, 1}, {ALIGN_START, 2}});
    // RULE_COUNT is one past the last index of the rules, so storing the value would write outside
    // them.
    config.AddRule(RULE_COUNT, 3);  // no such rule: ignored
    const auto only = [](Config::Property rule, int value) {
        // The braces set all rules to 0. Comparing with the result thus also proves that the
        // relative rule and the replaced ALIGN_LEFT are gone from it.
        Config::Rules rules{};
        rules[rule] = value;
        return rules;
    };
    // A copy that is made before the next rules are resolved has to come to the same result.
    EXPECT_EQ(config.GetRules(RTL), only(ALIGN_RIGHT, 2));
    // The copy is taken while the rules are resolved for RTL. It must still know the relative
    // rule, or ALIGN_RIGHT would stay in the result for LTR.
    EXPECT_EQ(Config(config).GetRules(LTR), only(ALIGN_LEFT, 2));
    EXPECT_EQ(config.GetRules(LTR), only(ALIGN_LEFT, 2));

    // The value 1 of ALIGN_LEFT can come back only if resolving has kept the original rules apart
    // from the results.
    config.AddRule(ALIGN_START, 0);  // removes the rule, so ALIGN_LEFT holds again
    EXPECT_EQ(Config(config).GetRules(LTR), only(ALIGN_LEFT, 1));
    EXPECT_EQ(config.GetRules(LTR), only(ALIGN_LEFT, 1));
}

}  // namespace
}  // namespace KIVO::QOR
