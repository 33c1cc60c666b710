/*
 * Checks the scrolling of a component from the outside: its events, its offset, and the pixels of
 * its scroll bars. The fixture hosts a component of 200 by 200 pixels with a content length that
 * tests can change. Tests set it up, scroll it directly or through a Scroller, draw a frame, and
 * then compare single pixels or the recorded events. Fading is on at first, so a test has to
 * scroll or turn fading off before a bar can be seen. TakeEvents is called after the steps whose
 * events matter, and the expected text also fixes their order.
 */
#include <tuple>

#include "qor/component/ui_component_tree_observer.h"
#include "qor/scroll/scroller.h"
#include "qor/scroll/ui_scroll_bar.h"
#include "testing/input_fixture.h"

namespace KIVO::QOR {
namespace {

using Mode = UIComponent::Mode;
using ScrollBarMode = UIComponent::ScrollBarMode;
using ScrollState = UIComponent::ScrollState;

// Thumb and track differ from each other and from the white background, so a single pixel tells
// which part is there.
constexpr SkColor THUMB = SK_ColorRED;
constexpr SkColor TRACK = SK_ColorBLUE;

class ScrollingTest : public InputFixture {
protected:
    /// Has 200 by 200 pixels, and content of 800 by 800.
    struct ScrolledComponent : UIComponent {
        // Reading `range` lets a test resize the content without adding any children.
        int GetScrollContentWidth() const override { return range; }
        int GetScrollContentHeight() const override { return range; }
        // Notes the event before the base class reacts to the end of the scroll.
        void OnScrollerFinished() override {
            Note("finished");
            UIComponent::OnScrollerFinished();
        }
        using UIComponent::overscroll_;

        int range = 800;
    };

    // No bar exists yet, so the colours go into the settings, and InsertScrollBar applies them to
    // the bars that tests enable later.
    ScrollingTest() {
        component_->SetScrollbarColor(Colors::RgbColor::FromArgbInt(THUMB));
        component_->SetScrollbarBackgroundColor(Colors::RgbColor::FromArgbInt(TRACK));
        Draw();
    }

    SkColor DrawAndGetPixel(int x, int y) {
        Draw();
        return received.At(x, y);
    }

    // Starts an animated scroll by `distance` pixels. A positive distance increases the vertical
    // offset.
    static void ScrollDown(Scroller& scroller, int distance) {
        scroller.StartScroll(/*startX=*/0, /*startY=*/0, /*dx=*/0, /*dy=*/distance,
                             /*velocityX=*/0, /*velocityY=*/0);
    }

    HostOwned<ScrolledComponent>& component_ = AddHostOwned<ScrolledComponent>({0, 0, 200, 200});
};

TEST_F(ScrollingTest, ScrollToCallsCallbackListenersAndObserver) {
    component_->SetOnScrollChangeCallback([](UIComponent*, int x, int y, int oldX, int oldY) {
        Note(testing::PrintToString(std::vector{x, y, oldX, oldY}));
    });
    UIComponent::ScrollCallback listener{EventRecorder("listener")};
    component_->AddScrollChangedCallback(&listener);
    component_->GetTreeObserver()->AddOnScrollChangedCallback(EventRecorder("observer"));
    component_->ScrollTo(1, 2);
    // Repeats the same offset, which must add no second round of events.
    component_->ScrollTo(1, 2);
    EXPECT_EQ(TakeEvents(), "{ 1, 2, 0, 0 }, listener, observer");
    component_->RemoveScrollChangedCallback(&listener);
    // From (1, 2), this leads to 1 + 10 = 11 and 2 - 20 = -18. The negative offset shows that
    // ScrollTo does not limit its arguments.
    component_->ScrollBy(10, -20);
    EXPECT_EQ(TakeEvents(), "{ 11, -18, 1, 2 }, observer");
}

TEST_F(ScrollingTest, ScrollStateListenerMayRemoveListeners) {
    UIComponent::ScrollStateCallback first, second{EventRecorder("second")},
        third{EventRecorder("third")};
    // The first listener removes itself and the second while the list is being walked. The second
    // must be skipped, and the third still called.
    first.function = [&](UIComponent*, ScrollState) {
        component_->RemoveScrollStateChangedCallback(&first);
        component_->RemoveScrollStateChangedCallback(&second);
    };
    for (auto* listener : {&first, &second, &third}) {
        component_->AddScrollStateChangedCallback(listener);
    }
    component_->SetOnScrollStateCallback(EventRecorder("callback"));
    component_->SetScrollState(ScrollState::DRAGGING);
    // The state is DRAGGING already, so this call must not notify again.
    component_->SetScrollState(ScrollState::DRAGGING);
    EXPECT_EQ(TakeEvents(), "callback, third");
}

// The owner lets go of the component in the middle of NotifyScrolled, yet the round must still
// reach the next listener.
TEST_F(ScrollingTest, ScrollListenerMayDestroyComponent) {
    UIComponent::ScrollCallback destroyer{[&](auto...) { component_.reset(); }},
        next{EventRecorder("next")};
    component_->AddScrollChangedCallback(&destroyer);
    component_->AddScrollChangedCallback(&next);
    component_->ScrollTo(0, 1);
    EXPECT_EQ(TakeEvents(), "next");
}

TEST_F(ScrollingTest, StraightBarsShowWhatPartIsInView) {
    component_->SetVerticalScrollBarEnabled(true);
    component_->SetHorizontalScrollBarEnabled(true);
    // The bars are 10 pixels thick. A quarter of the content is in view, so the thumbs are 50 of
    // 200 pixels long. The offsets place them at 50 and 100.
    component_->ScrollTo(200, 400);
    Draw();
    // The points lie on both sides of the thumbs' ends. The vertical thumb covers rows 100 to 149,
    // and the horizontal one columns 50 to 99. The white point at x = 189 is just left of the
    // vertical bar, which starts at 190.
    const std::tuple<int, int, SkColor> pixels[] = {
        {195, 99, TRACK}, {190, 100, THUMB}, {199, 149, THUMB},         {195, 150, TRACK},
        {49, 195, TRACK}, {50, 190, THUMB},  {189, 120, SK_ColorWHITE}, {100, 195, TRACK}};
    for (const auto& [x, y, color] : pixels) {
        EXPECT_EQ(received.At(x, y), color) << x << " " << y;
    }
    EXPECT_TRUE(component_->IsHitScrollBar(195, 120));
    // This point is on the horizontal thumb, but IsHitScrollBar asks that bar only if there is no
    // vertical one.
    EXPECT_FALSE(component_->IsHitScrollBar(70, 195));  // only the vertical thumb counts
}

TEST_F(ScrollingTest, FadingBarShowsOnlyDuringScroll) {
    component_->SetVerticalScrollBarEnabled(true);
    // Nothing has scrolled yet, so the bar still has a thickness of 0.
    EXPECT_EQ(DrawAndGetPixel(195, 10), SK_ColorWHITE);
    // One pixel is enough to show the bar, and moves the thumb by only 200 / 800 = 0.25 pixels, so
    // row 10 stays on the thumb.
    component_->ScrollTo(0, 1);
    EXPECT_EQ(DrawAndGetPixel(195, 10), THUMB);
    component_->OnScrollerFinished();
    EXPECT_EQ(DrawAndGetPixel(195, 10), SK_ColorWHITE);

    // Turning fading off must bring back the hidden bar without another scroll.
    component_->SetScrollbarFadingEnabled(false);
    EXPECT_EQ(DrawAndGetPixel(195, 10), THUMB);
}

TEST_F(ScrollingTest, DisabledBarIsHidden) {
    // Without fading, the bar shows as soon as it is enabled, so the test needs no scroll.
    component_->SetScrollbarFadingEnabled(false);
    component_->SetVerticalScrollBarEnabled(true);
    EXPECT_EQ(DrawAndGetPixel(195, 10), THUMB);
    component_->SetVerticalScrollBarEnabled(false);
    EXPECT_EQ(DrawAndGetPixel(195, 10), SK_ColorWHITE);
}

TEST_F(ScrollingTest, BarWithoutContentIsHidden) {
    component_->SetScrollbarFadingEnabled(false);
    component_->SetHorizontalScrollBarEnabled(true);
    EXPECT_EQ(DrawAndGetPixel(10, 195), THUMB);
    // A content length of 0 makes UpdateScrollBar collapse the bar. The component can't notice the
    // new range by itself, hence the request for a layout.
    component_->range = 0;
    component_->RequestLayout();
    EXPECT_EQ(DrawAndGetPixel(10, 195), SK_ColorWHITE);
}

TEST_F(ScrollingTest, BarFollowsDirectionThicknessAndOverlap) {
    component_->SetScrollbarFadingEnabled(false);
    component_->SetScrollbarThickness(6);
    component_->SetScrollbarOverlapEnabled(false);
    component_->SetVerticalScrollBarEnabled(true);
    Draw();
    // The bar starts at 200 - 6 = 194. As it may not overlap the content, the content ends there
    // too.
    EXPECT_EQ(component_->GetVerticalScrollBar()->GetRect(), RectT(194, 0, 6, 200));
    EXPECT_EQ(component_->GetContentRect(), RectT(0, 0, 194, 200));
    component_->SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    EXPECT_EQ(DrawAndGetPixel(3, 10), THUMB);
    // From right to left, the bar takes columns 0 to 5, and the content starts at 6 with the same
    // width.
    EXPECT_EQ(component_->GetContentRect(), RectT(6, 0, 194, 200));
}

// The padding of 40 must move only the content. The bars stay at 200 - 10 = 190, next to the
// border of the component.
TEST_F(ScrollingTest, BarsBesidePaddedContentLieAtEdges) {
    component_->SetPadding(40, 40, 40, 40);
    component_->SetScrollbarFadingEnabled(false);
    component_->SetScrollbarOverlapEnabled(false);
    component_->SetVerticalScrollBarEnabled(true);
    component_->SetHorizontalScrollBarEnabled(true);
    Draw();
    EXPECT_EQ(component_->GetVerticalScrollBar()->GetRect(), RectT(190, 0, 10, 200));
    EXPECT_EQ(component_->GetHorizontalScrollBar()->GetRect(), RectT(0, 190, 200, 10));
}

// Nothing touches the bar after the component becomes visible, so what was set up while it was
// invisible has to be enough.
TEST_F(ScrollingTest, BarEnabledWhileInvisibleShowsWithComponent) {
    component_->SetVisibility(UIComponent::INVISIBLE);
    component_->SetScrollbarFadingEnabled(false);
    component_->SetVerticalScrollBarEnabled(true);
    EXPECT_EQ(DrawAndGetPixel(195, 10), SK_ColorWHITE);
    component_->SetVisibility(UIComponent::VISIBLE);
    EXPECT_EQ(DrawAndGetPixel(195, 10), THUMB);
}

TEST_F(ScrollingTest, EnablingBarResetsOffsetOfOtherAxis) {
    component_->ScrollTo(5, 7);
    component_->SetHorizontalScrollBarEnabled(true);
    // The horizontal bar resets only the vertical offset: 7 becomes 0, and 5 stays.
    EXPECT_EQ(Vector2(component_->GetScrollX(), component_->GetScrollY()), Vector2(5, 0));
}

// The component is in RECT mode, so the setter returns before it stores the 10, and the getter
// gives the 0 of an unset angle.
TEST_F(ScrollingTest, StartAngleIsIgnoredWhileBarsAreStraight) {
    component_->SetScrollbarStartAngle(10);
    EXPECT_EQ(component_->GetScrollbarStartAngle(), 0);
}

TEST_F(ScrollingTest, LastEnabledRoundedBarReplacesOther) {
    component_->SetHorizontalScrollBarEnabled(true);
    // This turns the horizontal bar into a rounded one. Enabling the vertical bar then removes it,
    // as there is room for only one.
    component_->SetMode(Mode::OVAL);
    component_->SetVerticalScrollBarEnabled(true);
    EXPECT_NE(component_->GetVerticalScrollBar(), nullptr);
    EXPECT_EQ(component_->GetHorizontalScrollBar(), nullptr);
}

/// A component with a rounded bar that shows already. Its track is an arc around (100, 100), 10
/// pixels thick. The middle of the track is at (195, 100), and its upper end is the start.
class RoundedBarTest : public ScrollingTest {
protected:
    static constexpr int MIDDLE_OFFSET = 300;  // half of the 800 - 200 pixels out of view

    RoundedBarTest() {
        // The mode comes first, so that the bar is rounded from the start. The scroll comes last,
        // because it is what shows a fading bar.
        component_->SetMode(Mode::OVAL);
        component_->SetVerticalScrollBarEnabled(true);
        component_->ScrollTo(0, 1);
        Draw();
    }
};

TEST_F(RoundedBarTest, BarShowsAsArc) {
    component_->ScrollTo(0, MIDDLE_OFFSET);
    EXPECT_EQ(DrawAndGetPixel(195, 100), THUMB);
    // The middle line of the track has a radius of 95. At 40 degrees, that gives x = 100 + 95 *
    // cos 40 = 173 and y = 100 - 95 * sin 40 = 39.
    EXPECT_EQ(received.At(173, 39), TRACK);  // 40 degrees above the middle
    // This point is 85 pixels from the centre, inside the inner edge of the track at 90. The next
    // one is about 134 away, beyond the outer edge at 100.
    EXPECT_EQ(received.At(185, 100), SK_ColorWHITE);
    EXPECT_EQ(received.At(195, 5), SK_ColorWHITE);
}

TEST_F(RoundedBarTest, ArcCanNotBeDragged) {
    component_->ScrollTo(0, MIDDLE_OFFSET);
    Draw();
    // The thumb is at this very point, as BarShowsAsArc shows, and still it must not count as hit.
    EXPECT_FALSE(component_->IsHitScrollBar(195, 100));
}

TEST_F(RoundedBarTest, ThicknessReachesInwards) {
    component_->SetScrollbarThickness(20);
    component_->ScrollTo(0, MIDDLE_OFFSET);
    // A track of 20 pixels covers radii from 80 to 100, so it now includes this point at 85, which
    // is white with the default thickness.
    EXPECT_EQ(DrawAndGetPixel(185, 100), THUMB);
}

TEST_F(RoundedBarTest, ThumbStaysAtStartOfTrackDuringOverscroll) {
    // UpdateScrollBar turns the offset of -50 into 0, so the thumb stays at the upper end, and the
    // middle shows the bare track.
    component_->ScrollTo(0, -50);
    EXPECT_EQ(DrawAndGetPixel(173, 39), THUMB);
    EXPECT_EQ(received.At(195, 100), TRACK);
}

TEST_F(RoundedBarTest, AnglesMoveArc) {
    // Angles run clockwise from the right. The arc goes from 45 to 135 degrees, with its middle at
    // 90, and no longer reaches the old middle at 0.
    component_->SetScrollbarStartAngle(45);
    component_->SetScrollbarSweepAngle(90);
    component_->ScrollTo(0, MIDDLE_OFFSET);
    EXPECT_EQ(DrawAndGetPixel(100, 195), THUMB);  // the middle of the arc is at the bottom now
    EXPECT_EQ(received.At(195, 100), SK_ColorWHITE);
}

TEST_F(ScrollingTest, SettingsApplyToBarsEnabledLater) {
    component_->SetScrollRadius(5);
    component_->SetScrollRoundRect(true);
    component_->SetVerticalScrollBarEnabled(true);
    const auto shapeOf = [](const UIElementLayer& layer) {
        return UIScrollBar::GetShapeElementFrom(&layer);
    };
    EXPECT_EQ(shapeOf(component_->GetVerticalScrollBar()->GetThumbLayer())->GetCornerRadius(), 5);

    // Disabling removes the bar, so that enabling it again has to build a new one from the
    // settings.
    component_->SetVerticalScrollBarEnabled(false);
    // The mode must precede the angles, whose setters ignore their value while the bars are
    // straight.
    component_->SetMode(Mode::OVAL);
    component_->SetScrollbarStartAngle(45);
    component_->SetScrollbarSweepAngle(90);
    component_->SetVerticalScrollBarEnabled(true);
    const QORArc& track =
        shapeOf(component_->GetVerticalScrollBar()->GetTrackLayer())->GetArcData();
    EXPECT_EQ(track.startAngle, 45);
    EXPECT_EQ(track.sweepAngle, 90);
}

TEST_F(ScrollingTest, InheritedModeChangesBarsWhenNextUsed) {
    component_->SetVerticalScrollBarEnabled(true);
    // The component is not told about the new mode of its parent. It replaces its bar only when
    // ScrollTo updates the layout.
    root_.SetMode(Mode::OVAL);
    EXPECT_EQ(component_->GetMode(), Mode::INHERIT);
    EXPECT_EQ(component_->GetScrollBarModeInternal(), ScrollBarMode::ROUNDED);
    // At 300 of 600 pixels, the thumb is in the middle of the arc, which leaves the track visible
    // 40 degrees above it.
    component_->ScrollTo(9, 300);
    EXPECT_EQ(DrawAndGetPixel(173, 39), TRACK);  // a point of the rounded track
    EXPECT_EQ(received.At(100, 100), SK_ColorWHITE);
    EXPECT_EQ(component_->GetScrollX(), 9);  // a replaced bar does not reset the offset

    // The component's own bar mode now wins over the inherited one. This time the bar is replaced
    // through EnsureScrollBar, which resets the horizontal offset.
    component_->SetScrollBarMode(ScrollBarMode::STRAIGHT);
    // The vertical offset still is 300, so this is a real change that shows the new bar and lays
    // it out.
    component_->ScrollTo(0, 0);
    EXPECT_EQ(DrawAndGetPixel(195, 5), THUMB);
}

TEST_F(ScrollingTest, NegativeFadingDelayRestoresDefault) {
    // A value other than the default comes first, as otherwise the test would pass even if the
    // negative delay were ignored.
    component_->SetScrollbarFadingDelay(34);
    component_->SetScrollbarFadingDelay(-1);
    EXPECT_EQ(component_->GetScrollbarFadingDelay(), 500);
}

TEST_F(ScrollingTest, BarFadesAfterDelay) {
    component_->SetVerticalScrollBarEnabled(true);
    component_->SetScrollbarFadingDelay(34);  // two frames
    component_->SetScrollbarFadingDuration(34);
    component_->ScrollTo(0, 1);
    Scroller scroller(*component_);  // starts the delay
    // The track is blue for two frames, and then fades in two more. The background is white.
    for (const int red : {0, 0, 128, 255}) {
        // Row 190 is far below the thumb, so the pixel shows the track. Red rises from 0 for blue
        // to 255 for white, and 128 is halfway. The tolerance of 1 allows for rounding.
        EXPECT_NEAR(SkColorGetR(DrawAndGetPixel(195, 190)), red, 1);
    }
    ScrollDown(scroller, 400);  // shows the bar again
    EXPECT_EQ(DrawAndGetPixel(195, 190), TRACK);
}

TEST_F(ScrollingTest, ScrollerMovesComponentAndShowsBar) {
    component_->SetVerticalScrollBarEnabled(true);
    Scroller scroller(*component_);
    ScrollDown(scroller, 400);
    // Even at the final offset of 400, the thumb covers only rows 100 to 149, so row 190 shows the
    // track wherever the animation is.
    EXPECT_EQ(DrawAndGetPixel(195, 190), TRACK);
    while (scroller.IsActive()) {
        Draw();
    }
    EXPECT_EQ(component_->GetScrollY(), 400);
    EXPECT_EQ(TakeEvents(), "finished");
}

TEST_F(ScrollingTest, ComponentForgetsDestroyedScroller) {
    // Destroys the scroller while the component lives on, so the component must not keep a pointer
    // to it.
    std::make_unique<Scroller>(*component_).reset();
    root_.RemoveComponent(component_.get());  // stops the scroller if the component still has it
    EXPECT_EQ(TakeEvents(), "");
}

TEST_F(ScrollingTest, ScrollerStopsWhenComponentIsRemoved) {
    Scroller scroller(*component_);
    ScrollDown(scroller, 400);
    // Removal must end the running scroll and report this exactly once.
    root_.RemoveComponent(component_.get());
    EXPECT_FALSE(scroller.IsActive());
    EXPECT_EQ(TakeEvents(), "finished");
}

TEST_F(ScrollingTest, ScrollerStopsWhenComponentIsDestroyed) {
    Scroller scroller(*component_);
    ScrollDown(scroller, 400);
    // The first step of the scroll drops the component, so the scroller loses it while it is in
    // the middle of moving it.
    component_->SetOnScrollChangeCallback([&](auto...) { component_.reset(); });
    Draw();
    RunTasks();
    EXPECT_FALSE(scroller.IsActive());
    // Discards what was recorded up to here, so that the last check covers only the calls below.
    TakeEvents();
    // The scroller has no component any longer.
    ScrollDown(scroller, 0);
    scroller.Fling(/*startX=*/0, /*startY=*/0, /*velocityX=*/0, /*velocityY=*/5000, /*minX=*/0,
                   /*maxX=*/0, /*minY=*/0, /*maxY=*/9999);
    // Starting, flinging and aborting must each do nothing without a component, and record no
    // event.
    scroller.AbortAnimation();
    Draw();
    EXPECT_EQ(TakeEvents(), "");
}

TEST_F(ScrollingTest, OverscrollIsDampedOnEachAxisSeparately) {
    component_->overscroll_ = {-90, 180};
    // The finger pulls the content half the width and nearly the whole height beyond its border. By
    // default, the content moves at 0.6 of the finger's speed beyond 40%, and not at all beyond
    // 80%.
    const OverscrollParams defaults;
    // Horizontally, 90 of 200 pixels are 45%, between the two limits, so -10 becomes -10 * 0.6 =
    // -6. Vertically, 180 of 200 are 90%, beyond the second limit, so 10 becomes 0.
    EXPECT_EQ(Scroller::UpdateTouchEventForOverscroll(*component_, {-10, 10}, defaults),
              Vector2(-6, 0));
    // A component without a size damps nothing.
    EXPECT_EQ(Scroller::UpdateTouchEventForOverscroll(UIComponent(), {-10, 10}, defaults),
              Vector2(-10, 10));
}

}  // namespace
}  // namespace KIVO::QOR
