// Measuring, the rectangle in the parent, padding and the layout direction.

#include <cstdint>
#include <limits>
#include <utility>

#include "qor/component/ui_column_system.h"
#include "qor/component/ui_margin_layout_config.h"
#include "testing/capture_log.h"
#include "testing/root_fixture.h"

namespace KIVO::QOR {
namespace {

// A spec is one word that holds both a size and a mode, so the tests can compare specs with == and
// can build odd ones with a bitwise or.
constexpr uint32_t Exactly(int size) {
    return MeasureSpec::Make(size, MeasureSpec::EXACTLY);
}
constexpr uint32_t AtMost(int size) {
    return MeasureSpec::Make(size, MeasureSpec::AT_MOST);
}
// The mode alone serves as a whole spec. A test may still put a size into it, as in `ANY | 50`,
// and the size then sets no limit.
constexpr uint32_t ANY = MeasureSpec::UNSPECIFIED;

/// Records its measurings, layouts and changes of width.
struct Probe : UIComponent {
    void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) override {
        // The spec that arrives here is already reduced by the padding. With 10 of horizontal
        // padding, Measure with Exactly(50) records Exactly(40). Without padding, the record
        // equals what was passed to Measure.
        measured.push_back(widthSpec);
        UIComponent::OnMeasureContent(widthSpec, heightSpec);
    }
    void OnLayout(const RectT<int>& rect) override {
        laidOut.push_back(rect);
        UIComponent::OnLayout(rect);
    }
    void OnSizeChanged(int newWidth, int, int oldWidth, int) override {
        // The arguments come as new before old, but the pair is stored as old before new, so a
        // change from 20 to 30 reads as (20, 30).
        widths.emplace_back(oldWidth, newWidth);
    }

    std::vector<uint32_t> measured;  // the specs of the width
    std::vector<RectT<int>> laidOut;
    std::vector<std::pair<int, int>> widths;  // the old and the new width of each change
};

/// Measures the component again, and returns its size.
SizeT<int> Measured(UIComponent& component, uint32_t widthSpec, uint32_t heightSpec) {
    // Without the request, Measure could answer repeated specs with the earlier size. Tests that
    // change a minimum or a background and then measure with the same specs depend on this.
    component.RequestLayout();
    component.Measure(widthSpec, heightSpec);
    return {component.GetMeasuredWidth(), component.GetMeasuredHeight()};
}

// Measuring. --------------------------------------------------------------------------------------

using MeasureTest = RootFixture;

TEST_F(MeasureTest, SizeFollowsEachKindOfSpec) {
    // What the functions return for a size of 120.
    const struct {
        uint32_t spec;
        int resolved;
        // The state that ResolveSizeAndState adds by itself. In this table it is set only where a
        // limit above 0 is smaller than the wanted 120.
        uint32_t state;
        int byDefault;
    } cases[] = {
        {Exactly(100), 100, 0, 100},
        {Exactly(0), 0, 0, 0},
        {AtMost(100), 100, MEASURED_STATE_TOO_SMALL, 100},
        {AtMost(120), 120, 0, 120},
        {AtMost(200), 120, 0, 200},
        {AtMost(0), 120, 0, 0},
        {ANY | 50, 120, 0, 120},
        {MeasureSpec::MODE_MASK | 50, 120, 0, 120},  // an unknown mode
    };
    const UIComponent box;
    for (const auto& [spec, resolved, state, byDefault] : cases) {
        SCOPED_TRACE(spec);
        EXPECT_EQ(UIComponent::ResolveSize(120, spec), resolved);
        // Only the top byte of the child's state counts.
        EXPECT_EQ(UIComponent::ResolveSizeAndState(120, spec, 0x020000FF),
                  resolved | state | 0x02000000);
        EXPECT_EQ(UIComponent::GetDefaultSize(120, spec), byDefault);
        // The box has no padding, no minimum and no width of its own, so nothing but the spec can
        // alter the 120.
        EXPECT_EQ(box.GetWidthByMeasureSpec(spec, 120), resolved);
    }
}

TEST_F(MeasureTest, MeasuredStatesOfBothAxesShareAWord) {
    UIComponent box;
    // The state travels in the top byte of each dimension. The width's 0x01000000 keeps its place
    // in the combined word, and the height's is shifted down by 16 bits to 0x00000100. The size
    // getters strip these bits again.
    box.SetMeasuredDimension(5 | MEASURED_STATE_TOO_SMALL, 6 | MEASURED_STATE_TOO_SMALL);
    EXPECT_EQ(box.GetMeasuredState(), 0x01000100u);  // first the width's state, then the height's
    EXPECT_EQ(box.GetMeasuredHeight(), 6);
}

TEST_F(MeasureTest, MeasuredSizeIncludesPadding) {
    Probe box;
    EXPECT_EQ(Measured(box, ANY, ANY), (SizeT{0, 0}));
    box.SetPadding(3, -5, 7, 4);  // 10 in width, and 4 in height: a negative padding counts as 0
    // The width is 40 of content plus 10 of padding. The height exceeds its limit of 2, because
    // the padding of 4 is added to an empty content and is not cut afterwards.
    EXPECT_EQ(Measured(box, Exactly(50), AtMost(2)), (SizeT{50, 4}));
    EXPECT_EQ(box.measured.back(), Exactly(40));
    EXPECT_EQ(box.GetContentMeasuredWidth(), 40);
}

TEST_F(MeasureTest, MeasuredSizeIsAtLeastMinimumAndBackground) {
    UIComponent box;
    box.SetPadding(3, 0, 7, 4);  // 10 in width, and 4 in height
    box.SetMinWidth(30);
    box.SetMinHeight(30);
    // The minimum applies to the whole size including the padding, so the result is 30 and not 40
    // by 34.
    EXPECT_EQ(Measured(box, ANY, ANY), (SizeT{30, 30}));
    Paint(box, SK_ColorRED).SetShapeSize(25, 25);
    // The background is added to the padding before the comparison with the minimum. In width 25 +
    // 10 = 35 wins over 30, while in height 25 + 4 = 29 loses to it.
    EXPECT_EQ(Measured(box, ANY, ANY), (SizeT{35, 30}));  // background and padding: 35 by 29
}

TEST_F(MeasureTest, FixedHeightReplacesWantedHeight) {
    UIComponent box;
    box.SetPadding(0, 0, 0, 4);
    box.SetMinHeight(30);
    // The function returns a height for the content, so the bottom padding of 4 is taken off. The
    // wanted 5 is first raised to the minimum: 30 - 4 = 26.
    EXPECT_EQ(box.GetHeightByMeasureSpec(ANY, /*wanted=*/5), 30 - 4);
    box.SetHeight(60);
    EXPECT_EQ(box.GetHeightByMeasureSpec(ANY, /*wanted=*/500), 60 - 4);
    // The limit in the spec still beats the fixed height: 60 - 4 = 56 is cut to 40. The limit
    // itself is not reduced by the padding.
    EXPECT_EQ(box.GetHeightByMeasureSpec(AtMost(40), /*wanted=*/500), 40);
}

TEST_F(MeasureTest, LayoutMeasuresSizeThatCameFromCache) {
    Probe box;
    box.Measure(AtMost(10), AtMost(10));
    // The same specs as just before, so nothing is measured. The third call brings new specs and
    // is measured, and the fourth finds the result for 10 in the cache, although 20 came in
    // between.
    box.Measure(AtMost(10), AtMost(10));
    box.Measure(AtMost(20), AtMost(10));
    box.Measure(AtMost(10), AtMost(10));
    EXPECT_EQ(box.GetMeasuredWidth(), 10);
    EXPECT_EQ(box.measured, (std::vector{AtMost(10), AtMost(20)}));

    // The last size came from the cache. So the first Layout measures, and the second does not.
    box.Layout({0, 0, 10, 10});
    box.Layout({0, 0, 10, 10});
    EXPECT_EQ(box.measured, (std::vector{AtMost(10), AtMost(20), AtMost(10)}));
}

TEST_F(MeasureTest, LayoutRequestEmptiesCache) {
    Probe box;
    box.Measure(AtMost(20), AtMost(10));
    box.Measure(AtMost(10), AtMost(10));
    // This clears only the probe's record. The component still holds results for both specs, which
    // the request below has to discard.
    box.measured.clear();

    box.RequestLayout();
    box.Measure(AtMost(10), AtMost(10));
    // The size was truly measured after the request, so this Layout adds no entry. It also ends
    // the request. The next Measure with 20 would therefore be answered from the cache if the
    // request had left the old result there.
    box.Layout({0, 0, 10, 10});
    box.Measure(AtMost(20), AtMost(10));
    EXPECT_EQ(box.measured, (std::vector{AtMost(10), AtMost(20)}));
}

TEST_F(MeasureTest, RepeatedSpecsAreMeasuredOnceUnlessLayoutIsRequested) {
    struct : Probe {
        void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) override {
            Probe::OnMeasureContent(widthSpec, heightSpec);
            if (widthSpec == AtMost(20)) {
                // A request made in the middle of measuring has to outlast the Measure call that
                // is running. Otherwise the second AtMost(20) would be taken for a repetition and
                // skipped.
                RequestLayout();
            }
        }
    } box;
    box.RequestLayout();
    // Step by step: the first 10 is measured, the second is skipped, and 20 is measured and
    // requests a layout. The second 20 is therefore measured too and requests again, so the last
    // 10 cannot use its old result either. That gives 10, 20, 20, 10.
    for (const uint32_t spec : {AtMost(10), AtMost(10), AtMost(20), AtMost(20), AtMost(10)}) {
        box.Measure(spec, spec);
    }
    EXPECT_EQ(box.measured, (std::vector{AtMost(10), AtMost(20), AtMost(20), AtMost(10)}));
}

TEST_F(MeasureTest, ExactSpecsForPresentSizeNeedNoMeasuring) {
    struct : Probe {
        void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) override {
            Probe::OnMeasureContent(widthSpec, heightSpec);
            // The size is 10 by 10 whatever the spec says, so even after Exactly(20) the component
            // already has the size that Exactly(10) asks for.
            SetMeasuredDimension(10, 10);  // for all specs
        }
    } box;
    for (const uint32_t spec : {AtMost(20), Exactly(10), AtMost(20), Exactly(20), Exactly(10)}) {
        // The request forces the first Measure of each round to run and discards results of
        // earlier rounds, so the count depends only on the pair of specs in this round.
        box.RequestLayout();
        box.measured.clear();
        box.Measure(spec, spec);
        box.Measure(Exactly(10), Exactly(10));
        // Only after specs that were not exact does the component measure again.
        EXPECT_EQ(box.measured.size(), spec == AtMost(20) ? 2u : 1u);
    }
}

TEST_F(MeasureTest, MeasuringWithoutResultIsLogged) {
    struct : UIComponent {
        // Returning without SetMeasuredDimension is the mistake that Measure has to notice. The
        // size set beforehand shows that the old one is kept in that case.
        void OnMeasureContent(uint32_t, uint32_t) override {}
    } box;
    box.SetMeasuredDimension(5, 6);
    EXPECT_NE(CaptureLog([&] { box.Measure(AtMost(9), AtMost(9)); }).find("Measurement is wrong"),
              std::string::npos);
    EXPECT_EQ(box.GetMeasuredWidth(), 5);
}

TEST_F(MeasureTest, EstimateIsSizeForContainersAndSpecForOthers) {
    const struct {
        bool isContainer;
        bool isEstimated;
        // What the callback passes to SetMeasuredDimension. A plain component reads it as a spec
        // for its content, while a container takes it as the finished size. So Exactly(40) gives
        // 40 + 10 = 50 for the one, and 40 gives 40 for the other, without padding.
        uint32_t estimate;
        int width;
    } cases[] = {{false, false, 40, 90},          // fills the spec
                 {false, true, 40, 12},           // a spec without a limit, so the minimum counts
                 {false, true, Exactly(40), 50},  // 40 and the padding
                 {true, true, 40, 40},            // the estimate itself
                 {true, false, 40, 12}};          // the minimum, as there are no children
    for (const auto& each : cases) {
        UIComponent& box = each.isContainer ? Make<UIComponentContainer>() : Make<UIComponent>();
        box.SetPadding(5, 0, 5, 0);
        box.SetMinWidth(12);
        box.SetOnEstimateSizeCallback([&](uint32_t widthSpec, uint32_t) {
            // The callback sees the limit for the content: 90 less the padding of 5 on either
            // side.
            EXPECT_EQ(widthSpec, AtMost(80));
            box.SetMeasuredDimension(static_cast<int>(each.estimate), 0);
            // With false, the dimension set above is discarded and the component measures in its
            // usual way, as the first and last cases show.
            return each.isEstimated;
        });
        // The difference of the pointers is the index of the case, printed on failure.
        EXPECT_EQ(Measured(box, AtMost(90), ANY).width, each.width) << &each - cases;
    }
}

TEST_F(MeasureTest, LayoutConfigIsCopiedAndResolvedBeforeCallback) {
    UIComponent box;
    box.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    box.Layout({0, 0, 10, 10});  // so that NeedLayout is false
    std::vector<int> lefts;
    box.SetOnLayoutConfigChangedCallback([&](UILayoutConfig* config) {
        lefts.push_back(QorDynamicCast<UIMarginLayoutConfig>(config)->GetMargins().left);
    });
    UIMarginLayoutConfig margins(1, 1);
    margins.SetMarginsRelative(4, 0, 9, 0);  // 4 at the start, and 9 at the end
    box.SetLayoutConfig(&margins);
    // Setting null runs no callback, or the cast there would have no config to work on. That is
    // why `lefts` has just one entry.
    box.SetLayoutConfig(nullptr);
    // From right to left, the left margin of the copy is the end margin. The original stays.
    EXPECT_EQ(lefts, std::vector{9});
    EXPECT_EQ(margins.GetMargins().left, 4);
    EXPECT_TRUE(box.NeedLayout());
}

TEST_F(MeasureTest, ColumnGridScalesWidthOnce) {
    const struct {
        int lastCount;
        int limit;
        int width;
    } cases[] = {{8, 500, 150}, {8, 120, 120}, {0, 500, 0}};
    // The width of 200 is multiplied by the ratio of the column widths, 30 / 20, and by that of the
    // column counts, 4 / 8. A ratio to a count of 0 is 0.
    UIColumnSystem::lastColumnWidth_ = 20;
    for (const auto& [lastCount, limit, width] : cases) {
        UIColumnSystem::lastColumnCount_ = lastCount;
        UIComponent box;
        box.SetWidth(200);
        box.UpdateChildSize(limit, /*columns=*/4, /*columnWidth=*/30);
        EXPECT_EQ(box.GetWidth(), width);
        // The width is already scaled, so the new limit has no effect.
        box.UpdateChildSize(/*limit=*/50, /*columns=*/4, /*columnWidth=*/30);
        EXPECT_EQ(box.GetWidth(), width);
    }
    // The two fields are static and outlive the test. The last case has already left the column
    // count at 0, so only the width has to be cleared.
    UIColumnSystem::lastColumnWidth_ = 0;
}

// The rectangle in the parent. --------------------------------------------------------------------

using GeometryTest = RootFixture;

TEST_F(GeometryTest, FirstLayoutSetsRectangleAndContent) {
    Probe& box = Add<Probe>(root_, {10, 10, 20, MATCH_PARENT});
    box.SetPadding(1, 2, 3, 4);
    // MATCH_PARENT has no value until the first layout, so the height reads as 0 for now.
    EXPECT_EQ(box.GetRect(), RectT(10, 10, 20, 0));
    Draw();
    Draw();  // does not lay out the box again
    EXPECT_EQ(box.GetRect(), RectT(10, 10, 20, SIZE - 10));
    // From 20 by 90 the padding takes 1 + 3 and 2 + 4, which leaves 16 by 84. The rectangle given
    // to OnLayout starts at (0, 0), and the content layer group carries the offset (1, 2). A
    // single entry also proves that the second Draw did no layout.
    EXPECT_EQ(box.laidOut, std::vector{RectT(0, 0, 16, 84)});  // without the padding
    EXPECT_EQ(box.GetContentLayerGroup().GetRect(), RectT(1, 2, 16, 84));
    // SetFrame returns whether the rectangle changed, so the present one gives false.
    EXPECT_FALSE(box.SetFrame(box.GetRect()));
}

TEST_F(GeometryTest, FirstLayoutDoesNotCallOnSizeChanged) {
    Probe& box = Add<Probe>(root_, {10, 10, 20, 20});
    Draw();
    EXPECT_TRUE(box.widths.empty());
    box.SetWidth(30);
    Draw();
    EXPECT_EQ(box.widths, std::vector{std::pair(20, 30)});
}

TEST_F(GeometryTest, LayoutRefreshCallbackRunsOnceForEachLayout) {
    UIComponent& box = Add(root_, {10, 10, 20, 20});
    int refreshed = 0;
    // The second Draw finds no request and must not run the callback again. Only the new width
    // leads to another layout.
    box.SetOnLayoutRefreshCallback([&](UIComponent*) { ++refreshed; });
    Draw();
    Draw();
    EXPECT_EQ(refreshed, 1);
    box.SetWidth(30);
    Draw();
    EXPECT_EQ(refreshed, 2);
}

TEST_F(GeometryTest, TinyOrInvalidTranslationIsIgnored) {
    UIComponent& box = Add(root_, {10, 10, 20, 20});
    Draw();
    box.SetTranslationX(1e-8f);
    EXPECT_EQ(box.GetTranslationX(), 0);

    box.SetTranslationX(5);
    box.SetTranslationY(7.9f);
    // NaN compares unequal to everything, so a plain test for a changed value would let it
    // through. The earlier 5 and 7.9 must survive.
    box.SetTranslationX(std::numeric_limits<float>::quiet_NaN());
    box.SetTranslationY(std::numeric_limits<float>::quiet_NaN());
    EXPECT_EQ(box.GetRect(), RectT(10, 10, 20, 20));
    // The frame itself ignores the translation. The content lies at 10 + 5 and 10 + 7, as the
    // fraction of 7.9 is cut off and not rounded.
    EXPECT_EQ(box.GetContentPosition(), Vector2(15, 17));
}

TEST_F(GeometryTest, LayersLieAtFramePlusTranslation) {
    UIComponent& box = Add(root_, {10, 10, 20, 20});
    Paint(box, SK_ColorRED);
    Draw();
    box.SetTranslationX(5);
    box.SetTranslationY(7.9f);  // moves the layers by 7 pixels

    // The opposite edges stay where they are.
    box.SetLeft(12);
    box.SetTop(13);
    EXPECT_EQ(box.GetRect(), RectT(12, 13, 18, 17));
    // Frame plus translation: 12 + 5 = 17 and 13 + 7 = 20. The translation has to be kept when an
    // edge moves.
    EXPECT_EQ(box.GetLayerGroup().GetRect(), RectT(17, 20, 18, 17));

    for (int i = 0; i < 2; ++i) {  // the second time changes nothing
        box.SetPositionX(40);
        box.SetPositionY(50);
    }
    Draw();
    // The edges set above changed only the frame. The layout in Draw returns to the wanted size of
    // 20 by 20, at the new position.
    EXPECT_EQ(box.GetRect(), RectT(40, 50, 20, 20));
    EXPECT_EQ(box.GetRectOnScreen(), RectT(45, 57, 20, 20));  // with the translation
    EXPECT_EQ(received.At(45, 57), SK_ColorRED);
    EXPECT_EQ(received.At(44, 57), SK_ColorWHITE);
    // This pixel lay within the box at its former places, so it shows that nothing was left behind
    // there.
    EXPECT_EQ(received.At(20, 25), SK_ColorWHITE);
}

TEST_F(GeometryTest, EdgeBeyondOppositeEdgeIsSetWithWarning) {
    const struct {
        void (UIComponent::*set)(int);
        int value;
        // The frame is set despite the warning, with a negative size. The opposite edge is at 10 +
        // 20 = 30, so a left edge of 35 gives a width of -5.
        RectT<int> rect;
        const char* line;
    } cases[] = {
        {&UIComponent::SetLeft, 35, {35, 10, -5, 20}, "SetLeft left (35) is more than right (30)"},
        {&UIComponent::SetTop, 35, {10, 35, 20, -5}, "SetTop top (35) is more than bottom (30)"},
        {&UIComponent::SetRight, 5, {10, 10, -5, 20}, "SetRight right (5) is less than left (10)"},
        {&UIComponent::SetBottom, 5, {10, 10, 20, -5}, "SetBottom bottom (5) is less than top"},
    };
    for (const auto& each : cases) {
        UIComponent& box = Add(root_, {10, 10, 20, 20});
        Draw();
        EXPECT_NE(CaptureLog([&] { (box.*each.set)(each.value); }).find(each.line),
                  std::string::npos);
        EXPECT_EQ(box.GetRect(), each.rect);
    }
}

TEST_F(GeometryTest, OnlyFixedSizeOfZeroStopsRendering) {
    auto& wrapped = Add<UIComponentContainer>(root_, {0, 0, MATCH_CONTENT, 10});
    UIComponent& fixed = Add(root_, {0, 0, 0, 10});
    Draw();
    // The comparison means something only if the wrapped container really ends up with a width of
    // 0, so the test stops here otherwise.
    ASSERT_EQ(wrapped.GetWidth(), 0);
    EXPECT_TRUE(wrapped.GetLayerGroup().GetRenderFlag());
    EXPECT_FALSE(fixed.GetLayerGroup().GetRenderFlag());
    fixed.SetWidth(5);
    // No Draw comes in between, so the flag has to follow the new width at once.
    EXPECT_TRUE(fixed.GetLayerGroup().GetRenderFlag());
}

TEST_F(GeometryTest, NextPositionCallbackRunsOnce) {
    UIComponent box;
    std::vector<int> xs;
    box.SetNextPositionCallback([&](UIComponent*, int x, int) { xs.push_back(x); });
    // The first rectangle does not change the position, so the callback waits for the second.
    for (const int x : {0, 4, 8}) {
        // The move from 0 to 4 runs the callback and uses it up. The move to 8 would add a second
        // entry if it were still registered.
        box.SetFrame({x, 0, 10, 10});
    }
    EXPECT_EQ(xs, std::vector{4});
}

TEST_F(GeometryTest, SizeSetByAttachCallbackIsShown) {
    // In the second case, MATCH_PARENT leads to the width that the component already has.
    for (const auto& [before, after] : {std::pair(20, 50), std::pair(90, MATCH_PARENT)}) {
        UIComponent box;
        Place(root_, box, {10, 10, before, 20});
        Paint(box, SK_ColorRED);
        int attached = 0;
        // `width` is a copy because a lambda in C++17 cannot capture a structured binding. The
        // size is set while the component is being attached, so the request for a layout must not
        // get lost in that step.
        box.AddOnComponentAttachedToWindowCallback([&, width = after](UIComponent* self) {
            ++attached;
            self->SetWidth(width);
        });
        Draw();
        Draw();
        EXPECT_EQ(attached, 1);
        // The box starts at 10, so with a width of 50 its last column is 59. With the old width of
        // 20 it would end at 29, and the pixel would stay white.
        EXPECT_EQ(received.At(59, 15), SK_ColorRED) << after;
    }
}

TEST_F(GeometryTest, SiblingChangedDuringLayoutIsLaidOutAgain) {
    struct Earlier : UIComponent {
        using UIComponent::OnLayout;
        void OnLayout(const RectT<int>& rect) override {
            UIComponent::OnLayout(rect);
            CallIfSet(onLayout);
        }
        std::function<void()> onLayout;
    };
    struct Later : UIComponent {
        void OnMeasureContent(uint32_t, uint32_t) override {
            SetMeasuredDimension(wantedWidth, 10);
        }
        int wantedWidth = 10;
    };
    // Added first, so it is laid out before `later`, and its callback runs while the layout of the
    // parent is still under way.
    auto& earlier = Add<Earlier>(root_, {0, 0, 10, 10});
    auto& later = Add<Later>(root_, {0, 20, MATCH_CONTENT, MATCH_CONTENT});
    Draw();
    earlier.onLayout = [&] {
        // std::exchange returns the old value, so only the first run finds 10 and requests a
        // layout. Later runs find 30 and stop there. Without this check each layout could ask for
        // the next, and RunUntilIdle might not end.
        if (std::exchange(later.wantedWidth, 30) != 30) {
            later.RequestLayout();
        }
    };
    earlier.RequestLayout();
    RunUntilIdle();
    EXPECT_EQ(later.GetWidth(), 30);
}

TEST_F(GeometryTest, SizeSetOutsideSceneIsKeptInScene) {
    auto& group = Add<UIComponentContainer>(root_, {0, 0, 100, 100});
    auto& inner = Add<UIComponentContainer>(group, {0, 0, 100, 100});
    UIComponent& box = Add(inner, {0, 0, 30, 30});
    Draw();
    // It is the grandparent that leaves, so the box keeps its own parent. The requests from the
    // new sizes then travel up a tree that has no root, and they still have to take effect once
    // the group is back.
    root_.RemoveComponent(&group);
    box.SetWidth(40);
    box.SetHeight(50);
    root_.AddComponent(&group);
    Draw();
    EXPECT_EQ(box.GetWidth(), 40);
    EXPECT_EQ(box.GetHeight(), 50);
}

TEST_F(GeometryTest, VisibleRectIsClippedByAncestors) {
    root_.SetWindowOffset({100, 200});
    auto& group = Add<UIComponentContainer>(root_, {70, 10, 50, 50});
    UIComponent& box = Add(group, {20, -5, 20, 20});
    Draw();
    // The root cuts the box on the right, and the group cuts it at the top.
    RectT<int> rect;
    Vector2<int> offset;
    EXPECT_TRUE(box.GetLocalVisibleRect(rect));
    // In the window, the box spans 90 to 110 across and 5 to 25 down. The root ends at 100, which
    // leaves a width of 10. The group begins at 10, which hides the upper 5 and leaves a height of
    // 15.
    EXPECT_EQ(rect, RectT(0, 5, 10, 15));
    // On the screen, the window is at (100, 200).
    EXPECT_TRUE(box.GetGlobalVisibleRect(rect, offset));
    EXPECT_EQ(rect, RectT(190, 210, 10, 15));
    // The offset is the box's own origin before clipping: 100 + 90 and 200 + 5. The rectangle
    // above begins 5 lower, where the visible part starts.
    EXPECT_EQ(offset, Vector2(190, 205));
}

TEST_F(GeometryTest, ComponentIsInvisibleIfAncestorIsInvisibleOrClipsIt) {
    auto& group = Add<UIComponentContainer>(root_, {70, 10, 50, 50});
    UIComponent& box = Add(group, {20, -5, 20, 20});
    Draw();
    RectT<int> rect;
    EXPECT_TRUE(box.IsVisibleToUser());

    group.SetAlpha(0);
    EXPECT_FALSE(box.IsVisibleToUser());
    group.SetAlpha(1);
    group.SetVisibility(UIComponent::INVISIBLE);
    EXPECT_FALSE(box.IsVisibleToUser() || box.GetLocalVisibleRect(rect));
    group.SetVisibility(UIComponent::VISIBLE);
    box.SetPositionX(30);  // at the right edge of the root: 70 + 30 is 100
    // The group reaches to 120, so it would still show the box here. It is the root that hides it,
    // and touching its edge without overlap does not count as visible.
    EXPECT_FALSE(box.IsVisibleToUser() || box.GetLocalVisibleRect(rect));
}

TEST_F(GeometryTest, VisibleRectIsClippedByPaddingsOfAncestors) {
    auto& view = Add<UIComponentContainer>(root_, {0, 0, 60, 60});
    view.SetPadding(10, 20, 0, 0);
    auto& page = Add<UIComponentContainer>(view, {-5, -15, 80, 90});  // at (5, 5) in the window
    page.SetPadding(5, 10, 0, 0);
    UIComponent& box = Add(page, {0, 0, 90, 30});  // at (10, 15)
    Draw();
    RectT<int> rect;
    // The view shows only what lies between (10, 20) and (60, 60).
    EXPECT_TRUE(page.GetLocalVisibleRect(rect));
    // In the window the visible part begins at (10, 20), and the page lies at (5, 5). That gives
    // (5, 15) in the page's own coordinates, and 60 - 10 by 60 - 20 as the size.
    EXPECT_EQ(rect, RectT(5, 15, 50, 40));
    EXPECT_TRUE(box.GetLocalVisibleRect(rect));
    // The box lies at (10, 15), so the view's upper padding hides its first 5 rows and 25 of the
    // 30 remain. Of the width of 90, only the part from 10 to 60 is seen.
    EXPECT_EQ(rect, RectT(0, 5, 50, 25));

    view.SetClipEnabled(false);
    page.SetClipEnabled(false);
    EXPECT_TRUE(box.GetLocalVisibleRect(rect));
    // Without clipping at the paddings, the upper 5 rows come back. The width stays at 50, since
    // the view's right edge at 60 still cuts the box.
    EXPECT_EQ(rect, RectT(0, 0, 50, 30));
}

// Padding and direction. --------------------------------------------------------------------------

using DirectionTest = RootFixture;

/// A box with a padding of 5 on all sides, and a background with other ones.
class EffectivePaddingTest : public RootFixture {
protected:
    static constexpr int BAR = 10;  // the thickness of a scroll bar

    EffectivePaddingTest() {
        box_.SetPadding(5, 5, 5, 5);
        background_.SetPadding(8, 0, 2, 6);
        background_.Invalidate();
    }

    /// The scroll bars lie over the content at first.
    void AddScrollBars() {
        box_.SetVerticalScrollBarEnabled(true);
        box_.SetHorizontalScrollBarEnabled(true);
    }

    UIComponent& box_ = Add(root_, {0, 0, 80, 80});
    // Must stay below `box_`, since members are initialized in the order of their declaration and
    // this one needs the box.
    ShapeElement& background_ = Paint(box_, SK_ColorRED);
};

TEST_F(EffectivePaddingTest, LargerPaddingOfBoxAndBackgroundCounts) {
    // The larger value counts on each side by itself. The box has 5 everywhere and the background
    // has 8, 0, 2 and 6, so the result is 8, 5, 5 and 6. The box's own padding is left alone.
    EXPECT_EQ(box_.GetEffectivePadding(), (Sides{8, 5, 5, 6}));
    EXPECT_EQ(box_.GetPaddingLeft(), 5);
}

TEST_F(EffectivePaddingTest, ScrollBarsAreAddedUnlessTheyOverlapContent) {
    AddScrollBars();
    EXPECT_EQ(box_.GetEffectivePadding(), (Sides{8, 5, 5, 6}));
    box_.SetScrollbarOverlapEnabled(false);
    // The bars are added after the larger padding has been chosen: the vertical one on the right,
    // 5 + 10, and the horizontal one at the bottom, 6 + 10.
    EXPECT_EQ(box_.GetEffectivePadding(), (Sides{8, 5, 5 + BAR, 6 + BAR}));
}

TEST_F(EffectivePaddingTest, VerticalScrollBarLiesOnLeftFromRightToLeft) {
    AddScrollBars();
    box_.SetScrollbarOverlapEnabled(false);
    box_.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    EXPECT_EQ(box_.GetEffectivePadding(), (Sides{8 + BAR, 5, 5, 6 + BAR}));
    background_.SetAutoMirror(true);  // its left padding of 8 is now on the right
    // Mirrored, the background has 2 on the left and 8 on the right. The left side is then max(5,
    // 2) plus the bar, and the right side is max(5, 8).
    EXPECT_EQ(box_.GetEffectivePadding(), (Sides{5 + BAR, 5, 8, 6 + BAR}));
}

TEST_F(EffectivePaddingTest, RemovedBackgroundNoLongerCounts) {
    AddScrollBars();
    box_.SetScrollbarOverlapEnabled(false);
    box_.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    background_.SetAutoMirror(true);
    Draw();
    box_.SetPadding(5, 5, 1, 1);
    box_.SetBackground(nullptr);
    // Only the box's own padding and the bars remain. The mirrored 8 on the right must not linger
    // from the Draw above.
    EXPECT_EQ(box_.GetEffectivePadding(), (Sides{5 + BAR, 5, 1, 1 + BAR}));
    box_.SetLayoutDirection(LAYOUT_DIRECTION_LTR);
    EXPECT_EQ(box_.GetEffectivePadding(), (Sides{5, 5, 1 + BAR, 1 + BAR}));
}

TEST_F(DirectionTest, UnchangedEffectivePaddingOrDirectionRequestsNoLayout) {
    UIComponent& box = Add(root_, {0, 0, 80, 80});
    box.SetPadding(5, 5, 5, 5);
    box.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    ShapeElement& background = Paint(box, SK_ColorRED);
    background.SetPadding(0, 0, 8, 6);
    background.Invalidate();
    Draw();
    // On the right and at the bottom, the background needs more than the old and the new padding.
    box.SetPadding(5, 5, 1, 1);
    box.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    EXPECT_FALSE(box.NeedLayout());
}

TEST_F(DirectionTest, ChildrenInheritDirectionUnlessTheySetTheirOwn) {
    auto& outer = Add<UIComponentContainer>(root_, {0, 0, 100, 50});
    auto& inner = Add<UIComponentContainer>(outer, {0, 0, 100, 50});
    auto& fixed = Add<UIComponentContainer>(root_, {0, 50, 100, 50});
    fixed.SetLayoutDirection(LAYOUT_DIRECTION_LTR);
    for (UIComponentContainer* group : {&inner, &fixed}) {
        // The child fills 100 - 10 - 30 = 60. It covers 10 to 70 from left to right, and 30 to 90
        // from right to left. The pixels at 15 and 85 tell the two apart.
        group->SetPaddingRelative(10, 0, 30, 0);
        Paint(Add(*group, {0, 0, MATCH_PARENT, 50}), SK_ColorRED);
    }
    Probe& leaf = Add<Probe>(outer, {0, 0, 1, 1});
    UIMarginLayoutConfig margins(1, 1);
    margins.SetMarginsRelative(4, 0, 9, 0);
    leaf.SetLayoutConfig(&margins);

    // The return to the first direction shows that margins and paddings are resolved from their
    // start and end values each time, and not swapped from the last result.
    for (const int direction : {LAYOUT_DIRECTION_LTR, LAYOUT_DIRECTION_RTL, LAYOUT_DIRECTION_LTR}) {
        const bool rtl = direction == LAYOUT_DIRECTION_RTL;
        leaf.laidOut.clear();
        root_.SetLayoutDirection(direction);
        Draw();
        EXPECT_EQ(received.At(15, 25), rtl ? SK_ColorWHITE : SK_ColorRED);
        EXPECT_EQ(received.At(85, 25), rtl ? SK_ColorRED : SK_ColorWHITE);
        // This pixel belongs to `fixed`, whose own direction must withstand every change at the
        // root.
        EXPECT_EQ(received.At(15, 75), SK_ColorRED);
        EXPECT_EQ(inner.GetPaddingStart(), 10);
        EXPECT_EQ(QorDynamicCast<UIMarginLayoutConfig>(leaf.GetLayoutConfig())->GetMargins().left,
                  rtl ? 9 : 4);
        // A change of direction at the root must lead to a layout of each descendant, but to no
        // more than one.
        EXPECT_EQ(leaf.laidOut.size(), 1u);
    }
}

TEST_F(DirectionTest, LocaleDirectionIsReadOnceAfterLayoutRequest) {
    UIComponent& box = Add(root_, {0, 0, 10, 10});
    UIComponent& ownLocale = Add(root_, {0, 0, 10, 10});
    Draw();
    EXPECT_FALSE(box.IsLayoutRtl());

    int asked = 0;
    const auto isLocaleRtl = [&] {
        ++asked;
        return true;
    };
    root_.SetIsLayoutRtlFromContextCallback(isLocaleRtl);
    ownLocale.SetIsLayoutRtlFromContextCallback(isLocaleRtl);
    // Discards the resolved direction. The first Draw has already settled it, so without this step
    // the new callbacks would not be asked.
    root_.ResetRtlProperties();
    root_.RequestLayout();
    Draw();
    EXPECT_TRUE(box.IsLayoutRtl() && ownLocale.IsLayoutRtl());
    // `ownLocale` has a callback too, but it still inherits its direction and has no reason to
    // ask. The root's answer is kept, so the queries of both children do not repeat the question.
    EXPECT_EQ(asked, 1);  // by the root

    root_.SetLayoutDirection(LAYOUT_DIRECTION_LTR);
    ownLocale.SetLayoutDirection(LAYOUT_DIRECTION_LOCALE);
    EXPECT_FALSE(box.IsLayoutRtl());
    EXPECT_TRUE(ownLocale.IsLayoutRtl());
    // With a fixed direction the root no longer needs the locale, so the only new question comes
    // from `ownLocale`.
    EXPECT_EQ(asked, 2);  // by `ownLocale`
}

TEST_F(DirectionTest, ChildDirectionIsResolvedAfterParent) {
    UIComponent& box = Add(root_, {0, 0, 10, 10});
    root_.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    root_.ResetRtlProperties();
    // An inherited direction cannot be settled while the parent's is open. The attempt must fail
    // and leave the child unresolved, or a provisional answer would stick.
    EXPECT_FALSE(box.ResolveLayoutDirection());
    EXPECT_FALSE(box.IsLayoutDirectionResolved());
    root_.ResolveLayoutDirection();
    EXPECT_TRUE(box.IsLayoutRtl());
}

TEST_F(DirectionTest, PaddingReadBeforeLayoutIsStillMirrored) {
    root_.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    UIComponent& box = Add(root_, {0, 0, 50, 50});
    box.SetPaddingRelative(10, 0, 20, 0);
    // Reading resolves the padding before any layout has run. That early result must not be final:
    // after Draw, the left side has to hold the end padding of 20.
    EXPECT_EQ(box.GetPaddingStart(), 10);
    Draw();
    EXPECT_EQ(box.GetContentLeft(), 20);
}

TEST_F(DirectionTest, DirectionCallbackMayReadAndSetPadding) {
    UIComponent box;
    box.SetPaddingRelative(10, 0, 20, 0);
    int left = 0;
    box.SetOnRtlPropertiesChangedCallback([&](int) { left = box.GetPaddingLeft(); });
    box.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    // The padding is already resolved for the new direction when the callback runs, so the left
    // side shows the end value and not 10.
    EXPECT_EQ(left, 20);

    box.SetOnRtlPropertiesChangedCallback([&](int) {
        // Padding set inside the callback has to be resolved for the direction just chosen. From
        // left to right, the start value of 3 is on the left.
        box.SetPaddingRelative(3, 0, 4, 0);
        left = box.GetPaddingLeft();
    });
    box.SetLayoutDirection(LAYOUT_DIRECTION_LTR);
    EXPECT_EQ(left, 3);
}

}  // namespace
}  // namespace KIVO::QOR
