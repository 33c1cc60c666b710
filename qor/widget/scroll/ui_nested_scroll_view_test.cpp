// Tests of UINestedScrollView, alone and below the header of a UINestedScrollCoordinator.
#include "qor/widget/scroll/ui_nested_scroll_view.h"

#include <tuple>
#include <utility>

#include "gtest/gtest.h"
#include "qor/widget/scroll/ui_nested_scroll_coordinator.h"
#include "testing/scroll_view_fixture.h"

namespace KIVO::QOR {
namespace {

using NestedScrollTest = ScrollViewFixture;

/// A header of 100 pixels, which can shrink to 40, above a nested view with content of 900 pixels.
class ShrinkingHeaderTest : public ScrollViewFixture {
protected:
    ShrinkingHeaderTest() {
        header_.SetMinHeight(40);
        UIDirectionalLayoutConfig sizedByContent;
        coordinator_.AddComponent(&header_, &sizedByContent);
        Place(coordinator_, view_, {0, 0, 200, 160});
        Fill(view_, {200, 900});
    }

    UINestedScrollCoordinator& coordinator_ =
        Add<UINestedScrollCoordinator>(root_, {0, 0, 200, 200});
    Tile& header_ = Make<Tile>(200, 100);
    UINestedScrollView& view_ = Make<UINestedScrollView>();
};

TEST_F(ShrinkingHeaderTest, ScrollToBeforeFirstLayoutDoesNothing) {
    coordinator_.ScrollTo(0, 30);
    RunUntilIdle();
    EXPECT_EQ(header_.GetHeight(), 100);
    EXPECT_EQ(coordinator_.ComputeVerticalScrollRange(), 100 - 40);
}

TEST_F(ShrinkingHeaderTest, HeaderShrinksBeforeNestedContentScrolls) {
    RunUntilIdle();
    // The header shrinks by 50 with the finger.
    touch_.Down({100, 190});
    Swipe(190, 140);
    EXPECT_EQ(header_.GetHeight(), 50);
    EXPECT_EQ(view_.GetScrollY(), 0);
    // The header reaches its least height after 10 pixels. The content scrolls by the other 30.
    Swipe(140, 100);
    EXPECT_EQ(header_.GetHeight(), 40);
    EXPECT_EQ(view_.GetScrollY(), 30);
    // The finger moves back by 50: first the content by 30, and then the header by 20.
    touch_.Move({100, 150});
    EXPECT_EQ(header_.GetHeight(), 60);
}

TEST_F(ShrinkingHeaderTest, WheelStepsCountInFullAlthoughHeaderMovesView) {
    RunUntilIdle();
    view_.OnNonTouchScrollStart({});
    for (int i = 0; i < 3; ++i) {
        view_.OnNonTouchScrollUpdate({}, 0, -10);
        Draw();
    }
    EXPECT_EQ(header_.GetHeight(), 100 - 3 * 10);
}

TEST_F(ShrinkingHeaderTest, HeaderBelowItsMinimumHeightCannotShrink) {
    RunUntilIdle();
    header_.SetMinHeight(500);
    EXPECT_EQ(coordinator_.ComputeVerticalScrollRange(), 0);
}

TEST_F(ShrinkingHeaderTest, CoordinatorWithoutHeaderHasNoContentHeight) {
    RunUntilIdle();
    coordinator_.RemoveComponent(&header_);
    EXPECT_EQ(coordinator_.GetScrollContentHeight(), 0);
}

TEST_F(NestedScrollTest, HeaderGrowsBackThoughContentFits) {
    auto& coordinator = Add<UINestedScrollCoordinator>(root_, {0, 0, 200, 200});
    Add(coordinator, {0, 0, 200, 100});
    auto& view = Add<UINestedScrollView>(coordinator, {0, 0, 200, MATCH_PARENT});
    Fill(view, {200, 150});
    RunUntilIdle();
    touch_.Down({100, 190});
    Swipe(190, 110);
    touch_.Move({101, 110});  // neither up nor down
    Draw();
    EXPECT_EQ(coordinator.GetScrollY(), 80) << "as far as the finger";
    Swipe(110, 60);
    EXPECT_EQ(coordinator.GetScrollY(), 100);
    EXPECT_EQ(view.ComputeVerticalScrollRange(), 0);
    for (float y = 70; y <= 190; y += 10) {
        touch_.Move({100, y});
        Draw();
    }
    EXPECT_EQ(coordinator.GetScrollY(), 0);
}

TEST_F(NestedScrollTest, HeaderFollowsFingerThatTurnsBackOrRests) {
    auto& coordinator = Add<UINestedScrollCoordinator>(root_, {0, 0, 200, 200});
    Add(coordinator, {0, 0, 200, 100});
    auto& view = Add<UINestedScrollView>(coordinator, {0, 0, 200, MATCH_PARENT});
    for (const auto& [rebound, height, scrolled] :
         {std::tuple{false, 400, 50}, {true, 400, 50}, {false, 150, 0}, {true, 150, 0}}) {
        SCOPED_TRACE(testing::Message() << rebound << height);
        view.RemoveComponent(content_);
        Fill(view, {200, height});
        view.SetReboundEffect(rebound);
        coordinator.ScrollTo(0, 50);
        RunUntilIdle();
        touch_.Down({100, 150});
        // The finger moves down by 30 pixels, and the header grows by as many.
        for (const float y : {160, 170, 180}) {
            touch_.Move({100, y});
            Draw();
        }
        EXPECT_EQ(coordinator.GetScrollY(), 20);
        // The header shrinks with the finger, and the content scrolls only after it.
        Swipe(180, 120);
        touch_.Move({101, 120});  // neither up nor down
        Draw();
        EXPECT_EQ(coordinator.GetScrollY(), 80);
        Swipe(120, 50);
        EXPECT_EQ(coordinator.GetScrollY(), 100);
        // Of the last 70 pixels, the header has taken 20. The content takes the others if it can.
        EXPECT_EQ(view.GetScrollY(), scrolled);
        touch_.Cancel();
        RunUntilIdle();
        view.ScrollTo(0, 0);
    }
}

TEST_F(NestedScrollTest, ResizedHeaderReturnsToNewHeight) {
    auto& coordinator = Add<UINestedScrollCoordinator>(root_, {0, 0, 200, 200});
    Tile& header = Make<Tile>(200, 50);
    UIDirectionalLayoutConfig sizedByContent;
    coordinator.AddComponent(&header, &sizedByContent);
    RunUntilIdle();
    for (const int height : {80, 40}) {
        header.content.y = height;
        header.RequestLayout();
        RunUntilIdle();
        EXPECT_EQ(header.GetHeight(), height);
        coordinator.ScrollTo(0, 10);
        RunUntilIdle();
        EXPECT_EQ(header.GetHeight(), height - 10);
        coordinator.ScrollTo(0, 0);
        RunUntilIdle();
        EXPECT_EQ(header.GetHeight(), height);
    }
}

TEST_F(NestedScrollTest, HorizontalDragMovesNestedContentButNotHeader) {
    auto& coordinator = Add<UINestedScrollCoordinator>(root_, {0, 0, 200, 200});
    Add(coordinator, {0, 0, 200, 100});
    auto& view = Add<UINestedScrollView>(coordinator, {0, 0, 200, 100});
    Fill(view, {500, 80});
    RunUntilIdle();
    touch_.Down({190, 180});
    for (float offset = 10; offset <= 100; offset += 10) {
        touch_.Move({190 - offset, 180 - offset / 4});
        Draw();
    }
    EXPECT_EQ(ScrollOf(view), Point(100, 0));
    EXPECT_EQ(coordinator.GetScrollY(), 0);
}

TEST_F(NestedScrollTest, DragScrollsPageWhenHeaderAndViewAreAtEnd) {
    UIScrollView& page = Add<UIScrollView>(root_, {0, 0, 200, 200});
    auto& content = Add<UIComponentContainer>(page, {0, 0, 200, 1000});
    content.SetMinHeight(1000);
    auto& coordinator = Add<UINestedScrollCoordinator>(content, {0, 0, 200, 200});
    Add(coordinator, {0, 0, 200, 100});
    auto& view = Add<UINestedScrollView>(coordinator, {0, 0, 200, MATCH_PARENT});
    Fill(view, {200, 250});
    for (const bool rebound : {false, true}) {
        view.SetReboundEffect(rebound);
        RunUntilIdle();
        coordinator.ScrollTo(0, 100);
        RunUntilIdle();
        view.ScrollTo(0, 50);
        touch_.Down({100, 190});
        Swipe(190, 100);
        touch_.Cancel();
        // The header and the view are at their ends, so the page has scrolled.
        EXPECT_GT(page.GetScrollY(), 50);
        EXPECT_EQ(view.GetScrollY(), 50);
        page.ScrollTo(0, 0);
    }
}

TEST_F(NestedScrollTest, OuterViewGetsExcessOfDragsButNotFlings) {
    UIScrollView& outer = Add<UIScrollView>(root_, {0, 0, 200, 200});
    auto& page = Add<UIComponentContainer>(outer, {0, 0, 200, 1000});
    page.SetMinHeight(1000);
    auto& view = Add<UINestedScrollView>(page, {0, 0, 200, 100});
    Fill(view, {200, 150});
    RunUntilIdle();
    view.Fling({0, 5000});
    RunUntilIdle();
    // The fling ends with the content of the inner view.
    EXPECT_EQ(Point(view.GetScrollY(), outer.GetScrollY()), Point(50, 0));
    Pull(view, {0, -20});
    // The drag goes on in the outer view.
    EXPECT_EQ(Point(view.GetScrollY(), outer.GetScrollY()), Point(50, 20));
}

TEST_F(NestedScrollTest, OuterScrollerIsNotifiedAfterNestedViewIsRemoved) {
    struct Outer : UIScrollView {
        void NestedScrollStarted() override { Note("started"); }
        void NestedScrollStopped() override { Note("stopped"); }
    };
    auto& outer = Add<Outer>(root_, {0, 0, 200, 200});
    auto& view = Add<UINestedScrollView>(outer, {0, 0, 200, 100});
    Fill(view, {200, 150});
    RunUntilIdle();
    touch_.Down({100, 90});
    Swipe(90, 50);
    outer.RemoveComponent(&view);
    touch_.Up();
    EXPECT_EQ(TakeEvents(), "started, stopped");
}

/// A header of 150 pixels above a nested view of 200 pixels, in a window of 200.
class CollapsingHeaderTest : public ScrollViewFixture {
protected:
    CollapsingHeaderTest() {
        Fill(view_, {200, 900});
        RunUntilIdle();
    }

    /// Moves a finger up by 80 pixels. Returns how far the view scrolls.
    int GetScrollAfterSwipe() {
        RunUntilIdle();
        touch_.Down({100, 190});
        Swipe(190, 110);
        touch_.Cancel();
        RunUntilIdle();
        return view_.GetScrollY();
    }

    UINestedScrollCoordinator& coordinator_ =
        Add<UINestedScrollCoordinator>(root_, {0, 0, 200, 200});
    UIComponent& header_ = Add(coordinator_, {0, 0, 200, 150});
    UINestedScrollView& view_ = Add<UINestedScrollView>(coordinator_, {0, 0, 200, 200});
};

TEST_F(CollapsingHeaderTest, FlickThatMovesOnlyHeaderStillFlings) {
    touch_.Down({100, 190});
    Swipe(190, 70);
    // The swipe was shorter than the header, which has 150 pixels.
    EXPECT_EQ(view_.GetScrollY(), 0);
    touch_.Up();
    RunUntilIdle();
    EXPECT_EQ(header_.GetHeight(), 0);
}

TEST_F(CollapsingHeaderTest, ScrollToShrinksHeaderAndReachesTarget) {
    view_.ScrollTo(0, 300);
    RunUntilIdle();
    EXPECT_EQ(header_.GetHeight(), 0);
    EXPECT_EQ(view_.GetScrollY(), 300);
}

TEST_F(CollapsingHeaderTest, CollapsedHeaderTakesNewHeight) {
    coordinator_.ScrollTo(0, 100);
    RunUntilIdle();
    header_.SetHeight(180);
    RunUntilIdle();
    EXPECT_EQ(header_.GetHeight(), 180);
    for (const int scroll : {10, 0}) {
        coordinator_.ScrollTo(0, scroll);
        RunUntilIdle();
        EXPECT_EQ(header_.GetHeight(), 180 - scroll);
    }
}

TEST_F(CollapsingHeaderTest, CollapsedHeaderGrowsToNewMinimumHeight) {
    coordinator_.ScrollTo(0, 150);
    RunUntilIdle();
    // The least height that is set, and the height that the header has then. It does not shrink by
    // itself, and never gets higher than 150.
    for (const auto& [minimum, height] : {std::pair{40, 40}, {20, 40}, {400, 150}}) {
        header_.SetMinHeight(minimum);
        Draw();
        EXPECT_EQ(header_.GetHeight(), height);
        EXPECT_EQ(coordinator_.GetScrollY(), 150 - height);
    }
}

TEST_F(CollapsingHeaderTest, CollapsedHeaderHasFullHeightWhenAddedAgain) {
    coordinator_.ScrollTo(0, 100);
    RunUntilIdle();
    coordinator_.RemoveComponent(&header_);
    EXPECT_FALSE(coordinator_.ShouldAcceptCurrentGesture(DragDirection::DOWN));
    coordinator_.AddComponent(&header_, 0, header_.GetLayoutConfig());
    RunUntilIdle();
    EXPECT_EQ(header_.GetHeight(), 150);
    EXPECT_EQ(coordinator_.ComputeVerticalScrollRange(), 150);
}

TEST_F(CollapsingHeaderTest, HiddenHeaderLeavesScrollToView) {
    header_.SetVisibility(UIComponent::HIDDEN);
    EXPECT_EQ(GetScrollAfterSwipe(), 80);
}

TEST_F(CollapsingHeaderTest, HeaderWithWeightLeavesScrollToView) {
    UIDirectionalLayoutConfig weighted(200, 0);
    weighted.weight = 1;
    header_.SetLayoutConfig(&weighted);
    view_.SetHeight(100);
    EXPECT_EQ(GetScrollAfterSwipe(), 80);
    EXPECT_EQ(header_.GetHeight(), 100);  // what the view leaves
}

TEST_F(CollapsingHeaderTest, HeaderFollowsSlowFinger) {
    float y = 190;
    touch_.Down({100, y});
    const auto moveTo = [&](float end) {
        for (; y > end; Draw()) {
            touch_.Move({100, y -= 1.5f});
        }
        return header_.GetHeight();
    };
    const int before = moveTo(160);  // also scrolls by the distance before the drag was recognized
    EXPECT_EQ(before - moveTo(100), 60);
}

TEST_F(CollapsingHeaderTest, HeaderShrinksOnceFingerIsBackAtStart) {
    Pull(view_, {0, 80});  // does nothing, since the header has its full height
    view_.HandleScrollUpdate(DragUpdate({0, -20}));
    EXPECT_EQ(header_.GetHeight(), 130);
}

TEST_F(CollapsingHeaderTest, EmptyCoordinatorCannotScroll) {
    coordinator_.RemoveRemoveAllComponents();
    EXPECT_EQ(coordinator_.ComputeVerticalScrollRange(), 0);
}

TEST_F(NestedScrollTest, NestedDragDoesNotPullOuterViewBeyondRange) {
    UIScrollView& outer = Add<UIScrollView>(root_, {0, 0, 200, 200});
    outer.SetReboundEffect(true);
    auto& view = Add<UINestedScrollView>(outer, {0, 0, 200, 100});
    Fill(view, {200, 150});
    RunUntilIdle();
    Pull(view, {0, 40});
    Release(view);
    RunUntilIdle();
    EXPECT_EQ(outer.GetScrollY(), 0);
}

}  // namespace
}  // namespace KIVO::QOR
