/*
 * Drives scroll views with touches, drags, commands, wheel turns and layout changes, and compares
 * the scroll position, the state and the place of the content with numbers worked out by hand. The
 * typical view is 200 by 200, so its range is the content size less 200. A drag begins with Pull,
 * goes on with HandleScrollUpdate and ends with Release. Draw and Tick advance single frames to
 * look at a scroll on its way, while RunUntilIdle lets it come to rest. Commands that come before
 * a layout have their own fixture, which compares them with the same commands given after it.
 */
#include "qor/widget/scroll/ui_scroll_view.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <set>
#include <tuple>
#include <utility>

#include "gmock/gmock.h"
#include "qor/device/barrierfree_records.h"
#include "qor/event/rotation_event.h"
#include "qor/scroll/ui_scroll_bar.h"
#include "qor/widget/scroll/ui_nested_scroll_view.h"
#include "testing/capture_log.h"
#include "testing/mouse_wheel.h"
#include "testing/scroll_view_fixture.h"

namespace KIVO::QOR {
namespace {

using testing::HasSubstr;
using testing::Not;
using ScrollViewTest = ScrollViewFixture;

TEST_F(ScrollViewTest, ContentSizeDecidesDragModeAndRange) {
    using enum UIComponent::DragMode;
    // The end is the content size less the 200 pixels of the view: 500 by 600 gives 300 and 400.
    // An axis along which the content fits has the range 0 and can't be dragged.
    for (const auto& [size, mode, end] : {std::tuple{Point(200, 600), VERTICAL, Point(0, 400)},
                                          std::tuple{Point(500, 200), HORIZONTAL, Point(300, 0)},
                                          std::tuple{Point(500, 600), BOTH, Point(300, 400)}}) {
        UIScrollView& view = AddView(size);
        EXPECT_EQ(view.GetDragMode(), mode);
        EXPECT_FALSE(view.ShouldAcceptCurrentGesture(DragDirection::DOWN));

        // A long drag ends at the largest scroll position.
        Pull(view, {-1000, -1000});
        EXPECT_EQ(ScrollOf(view), end);
        EXPECT_EQ(Point(-content_->GetLeft(), -content_->GetTop()), end);
        EXPECT_TRUE(view.IsBorderReached());
        // On an axis without a range, position 0 is both ends. So the view of 200 by 600 refuses
        // LEFT too, although it never moved sideways.
        EXPECT_FALSE(view.ShouldAcceptCurrentGesture(DragDirection::UP));
        EXPECT_FALSE(view.ShouldAcceptCurrentGesture(DragDirection::LEFT));
    }
}

// An interrupted drag brings no velocity and perhaps no further event. The content must still not
// stay where the finger left it.
TEST_F(ScrollViewTest, PulledContentSpringsBackWhenDragIsInterrupted) {
    UIScrollView& view = AddView({200, 600});
    view.SetReboundEffect(true);
    const std::function<void()> interruptions[] = {[&] { view.SetEnabled(false); },
                                                   [&] { root_.SetEnabled(false); },
                                                   [&] { touch_.Cancel(); }};
    for (const auto& interrupt : interruptions) {
        root_.SetEnabled(true);  // also enables the view
        touch_.Down({100, 50});
        // Starts the drag upwards, and then pulls the content beyond its start.
        Swipe(50, 20);
        // The finger is now 100 below the point that it touched, so the content lies beyond its
        // start. The position is negative there.
        touch_.Move({100, 150});
        EXPECT_LT(view.GetScrollY(), 0);
        interrupt();
        touch_.ForgetFingers();  // the view gets no event when the finger is lifted
        RunUntilIdle();
        EXPECT_EQ(view.GetScrollY(), 0);
        EXPECT_EQ(view.GetScrollState(), State::IDLE);
    }
}

TEST_F(ScrollViewTest, TouchStopsFlingAndNothingIsMeasured) {
    UIScrollView& view = AddView({200, 5000});
    Paint(*content_, SK_ColorRED);
    RunUntilIdle();
    // Counted only now, because the first layout does measure the content. The drag, the fling and
    // the tap that follow must leave the count as it is.
    const int measures = content_->measures;
    touch_.Down({100, 190});
    Swipe(190, 90);
    EXPECT_EQ(view.GetScrollY(), 100);
    touch_.Up();
    Draw();
    Draw();
    EXPECT_EQ(view.GetScrollState(), State::SETTLING);
    // While the fling is fast, a touch must not reach the content. The tap below then only stops
    // the fling, and the content stays where it was at that moment.
    EXPECT_FALSE(view.IsChildGestureAllowed());

    const int stoppedAt = view.GetScrollY();
    EXPECT_GT(stoppedAt, 100);
    touch_.Tap({100, 100});
    RunUntilIdle();
    EXPECT_EQ(view.GetScrollY(), stoppedAt);
    EXPECT_EQ(view.GetScrollState(), State::IDLE);
    EXPECT_EQ(content_->measures, measures);
}

TEST_F(ScrollViewTest, JumpRequestsFrame) {
    UIScrollView& view = AddView({200, 600});
    // A jump runs no animation that would ask for frames. Without a request of its own, the screen
    // would keep showing the old position.
    view.ScrollTo(0, 100);
    EXPECT_TRUE(IsFrameRequested());
}

TEST_F(ScrollViewTest, ContentFollowsFingerAtAnyScaleAndRotation) {
    UIScrollView& view = AddView({200, 5000});
    // `offset` is a step of the finger on the screen. In the rotated view, it always leads up.
    const struct {
        // The two rotations add up. With 90 and 90 the view stands upside down, so the finger
        // moves down the screen to move up in the view. With 90 and -90 they cancel out.
        float scale, rotation, outerRotation;
        Point offset;
    } cases[] = {{2, 0, 0, {0, -10}},   {0.5f, 0, 0, {0, -2}}, {1, 90, 0, {10, 0}},
                 {1, 0, 90, {10, 0}},   {2, 90, 90, {0, 10}},  {1, 0, 180, {0, 10}},
                 {1, 90, -90, {0, -10}}};
    for (const auto& [scale, rotation, outerRotation, offset] : cases) {
        SCOPED_TRACE(testing::Message() << scale << " " << rotation << " " << outerRotation);
        view.SetScaleX(scale);
        view.SetScaleY(scale);
        view.SetRotation(rotation);
        root_.SetRotation(outerRotation);
        view.ScrollTo(0, 0);
        RunUntilIdle();
        TouchPlayer::Point finger{100, 100};
        const auto drag = [&] {
            for (int i = 0; i < 10; ++i) {
                finger += {static_cast<float>(offset.x), static_cast<float>(offset.y)};
                touch_.Move(finger);
                Draw();
            }
        };
        touch_.Down(finger);
        drag();  // also scrolls by the distance before the drag was recognized
        const int before = view.GetScrollY();
        drag();
        // One part of `offset` is 0, so the sum is the length of a step. At scale 2, ten steps of
        // 10 pixels on the screen are 50 pixels in the view. At scale 0.5, ten steps of 2 are 40.
        EXPECT_EQ(view.GetScrollY() - before, std::abs(offset.x + offset.y) * 10 / scale);
        // A cancelled drag starts no fling, so the next case begins with a view at rest.
        touch_.Cancel();
        RunUntilIdle();
    }
}

TEST_F(ScrollViewTest, FingerDragsInnermostViewAtAnyRotation) {
    UIScrollView& outer = AddView({200, 5000});
    // The inner view lies over the content of the outer one.
    auto& page = Add<UIComponentContainer>(outer, {0, 0, 200, 5000});
    auto& view = Add<UIScrollView>(page, {3, 7, 190, 190});
    Fill(view, {190, 5000});
    // All angles in steps of 15 degrees are tried, since a finger that moves at a slant on the
    // screen still has to be recognized as moving straight along the inner view.
    for (int degrees = 0; degrees < 360; degrees += 15) {
        root_.SetRotation(static_cast<float>(degrees));
        RunUntilIdle();
        const double radians = degrees * std::numbers::pi / 180;
        touch_.Down({100, 100});
        for (const double offset : {8, 20, 40}) {  // 8 is just enough to start a drag
            // This direction leads up in the rotated view: (0, -1) at 0 degrees, and (1, 0) at 90.
            // The offsets count from the point touched first, not from the previous move.
            touch_.Move({static_cast<float>(100 + offset * std::sin(radians)),
                         static_cast<float>(100 - offset * std::cos(radians))});
        }
        // If the outer view took even the first short move, it would have left 0, because its
        // content is also higher than the view.
        EXPECT_EQ(outer.GetScrollY(), 0) << degrees;
        touch_.Cancel();
        RunUntilIdle();
    }
}

TEST_F(ScrollViewTest, TapThatStopsScrollClicksNothing) {
    // The root records clicks too. A tap that the view keeps from its content, but lets through to
    // the root, would therefore be noticed.
    root_.SetOnClickCallback(EventRecorder("root"));
    for (const Point offset : {Point(0, 1500), Point(1500, 0), Point(1500, 1500)}) {
        // The range is twice the offset, 3000 for 1500. So the smooth scroll ends halfway, and no
        // end of the content stops the scroll before the tap does.
        UIScrollView& view = AddView(Point(200, 200) + offset + offset);
        content_->SetOnClickCallback(EventRecorder("click"));
        const std::function<void()> moves[] = {
            [&] { Pull(view, {}), Release(view, -offset); },  // a fling
            [&] { view.SmoothScrollBy(offset.x, offset.y); },
        };
        for (const auto& move : moves) {
            SCOPED_TRACE(testing::Message() << offset.x << "," << offset.y);
            move();
            for (int frame = 0; frame < 5; ++frame) {
                Draw();
            }
            const Point stoppedAt = ScrollOf(view);
            // Makes sure that the view has moved at all. Otherwise the first tap would have
            // nothing to stop.
            EXPECT_NE(stoppedAt, Point());

            // The first tap only stops the scroll, and the second one clicks.
            touch_.Tap({100, 100});
            EXPECT_EQ(TakeEvents(), "");
            RunUntilIdle();
            EXPECT_EQ(ScrollOf(view), stoppedAt);
            touch_.Tap({100, 100});
            EXPECT_EQ(TakeEvents(), "click");
            view.ScrollTo(0, 0);
        }
    }
}

TEST_F(ScrollViewTest, FlingEndsWhenContentReachesEnd) {
    // The content of 2000 by 2000 is wider than the view, so its main axis is horizontal. Its
    // vertical flings therefore end without rebound even if that is enabled.
    UIScrollView* const views[] = {&AddView<UINestedScrollView>({200, 2000}),
                                   &AddView<UINestedScrollView>({2000, 2000}),
                                   &AddView({2000, 2000})};
    for (UIScrollView* view : views) {
        for (const bool rebound : {false, true}) {
            view->SetReboundEffect(rebound);
            for (const auto& [end, velocity] : {std::pair(0, 9000), {1800, -9000}}) {
                // Starts halfway between the ends, at 900 of 1800. The horizontal position is also
                // in the middle, so that axis has not reached an end and can't be the reason why
                // the scroll finishes.
                view->ScrollTo(view->ComputeHorizontalScrollRange() / 2, 900);
                Pull(*view, {0, 1});
                Release(*view, {0, velocity});
                for (int frame = 0; frame < 100 && view->GetScrollY() != end; ++frame) {
                    Draw();
                }
                EXPECT_EQ(view->GetScrollY(), end);
                Draw();
                // One frame after the end is reached, the scroll must be over. If it went on
                // without moving anything, a tap would still only stop it instead of clicking.
                EXPECT_EQ(view->GetScrollState(), State::IDLE)
                    << view->GetClassName() << end << rebound;
            }
        }
    }
}

TEST_F(ScrollViewTest, FlingNeedsVelocityAboveFifty) {
    UIScrollView& view = AddView({200, 600});
    // The view scrolls only vertically, so the horizontal velocity of 900 does not count.
    for (const auto& [velocity, state] :
         {std::pair{Point(900, -50), State::IDLE}, std::pair{Point(0, -51), State::SETTLING}}) {
        Pull(view, {0, -10});
        Release(view, velocity);
        EXPECT_EQ(view.GetScrollState(), state);
    }
}

TEST_F(ScrollViewTest, ReboundDampsPullAndSpringsBack) {
    UIScrollView& view = AddView({200, 600});
    view.SetReboundEffect(true);
    // A pull of 30 pixels follows the finger, and a pull of 60 is damped.
    Pull(view, {0, 30});
    EXPECT_EQ(view.GetOverscroll(), Point(0, -30));
    // The offset counts from the start of the drag, so this is a pull of 60 in all, not 60 more.
    view.HandleScrollUpdate(DragUpdate({0, 60}));
    EXPECT_LT(view.GetScrollY(), -30);
    EXPECT_GT(view.GetScrollY(), -60);
    // The finger is lifted while it moves back towards the content. The velocity does not count on
    // an axis that is pulled beyond its end, so the content springs back to 0 and is not flung on
    // from there.
    Release(view, {0, -3000});
    RunUntilIdle();
    EXPECT_EQ(view.GetScrollY(), 0);
    EXPECT_EQ(view.GetScrollState(), State::IDLE);
}

TEST_F(ScrollViewTest, FingerHoldsContentThatSpringsBack) {
    UIScrollView& view = AddView({200, 600});
    view.SetReboundEffect(true);
    const std::function<void()> ends[] = {[&] { touch_.Up(); }, [&] { touch_.Cancel(); },
                                          [&] {
                                              view.SetEnabled(false);
                                              touch_.ForgetFingers();
                                              view.SetEnabled(true);
                                          }};
    for (const auto& end : ends) {
        Pull(view, {0, 60});
        Release(view);
        for (int frame = 0; frame < 5; ++frame) {
            Tick();
        }
        const int caughtAt = view.GetScrollY();
        // The content has to be still on its way back here, or the finger would hold nothing.
        ASSERT_LT(caughtAt, 0);
        touch_.Down({100, 100});
        // After a layout, the view scrolls content back that lies beyond its range. It must not do
        // so while a finger holds the content.
        content_->RequestLayout();  // as when a clock in the content changes
        for (int frame = 0; frame < 5; ++frame) {
            Tick();
        }
        EXPECT_EQ(view.GetScrollY(), caughtAt);
        end();
        RunUntilIdle();
        EXPECT_EQ(view.GetScrollY(), 0);
        EXPECT_EQ(view.GetScrollState(), State::IDLE);
    }
}

TEST_F(ScrollViewTest, OnlyFlingByFingerLeavesRangeWithRebound) {
    UIScrollView& view = AddView({200, 600});
    view.SetReboundEffect(true);
    for (const bool byFinger : {false, true}) {
        int furthest = 0;
        view.ScrollTo(0, 0);
        if (byFinger) {
            Pull(view, {0, -1});
            // The finger and the scroll position move in opposite directions, so -6000 here is the
            // same fling as 6000 by the command below.
            Release(view, {0, -6000});
        } else {
            view.Fling({0, 6000});
        }
        // The largest position is noted in every frame, because the end position is the same in
        // both cases and would not show the detour.
        RunUntilIdle([&] { furthest = std::max(furthest, view.GetScrollY()); });
        // 400 is the end of the content.
        EXPECT_EQ(furthest > 400, byFinger);
        EXPECT_EQ(view.GetScrollY(), 400);
    }
}

TEST_F(ScrollViewTest, SidewaysOverscrollDoesNotStopVerticalFling) {
    UIScrollView& view = AddView({1000, 5000});
    view.SetReboundEffect(true);  // only sideways, because the content is wider than the view
    // Flings the content up. The finger also moves sideways by `dx`, and is lifted at `velocityX`.
    const auto flingUp = [&](int startX, int dx, int velocityX) {
        view.ScrollTo(startX, 0);
        // The first move is purely vertical, so the drag is under way before the finger drifts
        // sideways.
        Pull(view, {0, -40});
        view.HandleScrollUpdate(DragUpdate({dx, -80}));
        view.HandleScrollUpdate(DragUpdate({dx, -120}));
        EXPECT_EQ(view.GetScrollY(), 120);
        // HandleScrollEnd must not begin with the rebound here. Its scroll back would take the
        // place of the fling, and the vertical velocity would be lost.
        Release(view, {velocityX, -3000});
        RunUntilIdle();
        EXPECT_EQ(view.GetScrollState(), State::IDLE);
        return ScrollOf(view);
    };
    // The straight fling is the measure for the others: with a sideways pull or fling, the content
    // must travel just as far down.
    const int distance = flingUp(400, 0, 0).y;
    EXPECT_GT(distance, 500);
    EXPECT_EQ(flingUp(0, 12, 300), Point(0, distance)) << "pulled beyond the left end";
    EXPECT_EQ(flingUp(800, -12, -300), Point(800, distance)) << "pulled beyond the right end";
    EXPECT_EQ(flingUp(100, 0, 3000), Point(0, distance)) << "flung beyond the left end";
}

TEST_F(ScrollViewTest, SmoothScrollStopsAtNextPause) {
    UIScrollView& view = AddView({1000, 200});
    // The farther pause is added first. The nearest one ahead has to stop the scroll, not the one
    // that was added first.
    view.AddScrollPausePositionX(300);
    view.AddScrollPausePositionX(100);
    view.SmoothScrollByX(900);
    RunUntilIdle();
    EXPECT_EQ(view.GetScrollX(), 100);
}

TEST_F(ScrollViewTest, DragStopsAtNextPause) {
    UIScrollView& view = AddView({1000, 200});
    view.AddScrollPausePositionX(300);
    view.AddScrollPausePositionX(100);
    // A smooth scroll has already stopped at the first pause. The drag has to stop there too.
    view.SmoothScrollByX(900);
    RunUntilIdle();
    // The way back passes the pause, so it counts again for the drags below.
    view.ScrollTo(0, 0);
    // The first two drags stop at the pauses. The last one moves back, past the first pause.
    for (const auto& [offset, end] : {std::pair{-900, 100}, {-900, 300}, {250, 50}}) {
        Pull(view, {offset, 0});
        view.HandleScrollUpdate(DragUpdate({offset, 0}));  // the finger rests
        Release(view);
        EXPECT_EQ(view.GetScrollX(), end);
    }
}

TEST_F(ScrollViewTest, PausesStopEachDragUnlessBeyondRange) {
    UIScrollView& view = AddView({200, 600});
    view.AddScrollPausePositionY(100);
    view.AddScrollPausePositionY(1000);
    // The second pause lies beyond the end of the content, at 400.
    for (const int end : {100, 400}) {
        Pull(view, {0, -1000});
        Release(view);
        EXPECT_EQ(view.GetScrollY(), end);
    }
    // A drag back passes the pause.
    Pull(view, {0, 350});
    for (const int y : {150, 140}) {  // towards the end again, in the same drag
        // The drag began at 400, so 150 asks for the position 250, and 140 for 260. The pause at
        // 100 lies on the way and counts again, because this same drag has moved back past it to
        // 50.
        view.HandleScrollUpdate(DragUpdate({0, y}));
        EXPECT_EQ(view.GetScrollY(), 100);
    }
    Release(view);
}

TEST_F(ScrollViewTest, PassedPauseDoesNotStopJumpToNewEnd) {
    UIScrollView& view = AddView({200, 600});
    view.AddScrollPausePositionY(100);
    view.AddScrollPausePositionY(1000);  // beyond the end
    // The first drag stops at the pause, and the second one goes on from there.
    for (const int offset : {-1000, -50}) {
        Pull(view, {0, offset});
        Release(view);
    }
    // A height of 400 gives a range of 200, and 900 one of 700. Both jumps ask for 950 and must
    // reach the new end. Neither the passed pause nor a limit kept from the old range may hold
    // them up.
    for (const int height : {400, 900}) {
        content_->content.y = height;
        content_->RequestLayout();
        RunUntilIdle();
        view.ScrollTo(0, 950);
        EXPECT_EQ(view.GetScrollY(), height - 200);
    }
}

TEST_F(ScrollViewTest, ScrollToEndsRunningFling) {
    UIScrollView& view = AddView({200, 5000});
    for (const bool rebound : {false, true}) {
        view.SetReboundEffect(rebound);
        view.ScrollTo(0, 500);
        Pull(view, {0, -10});
        Release(view, {0, -3000});
        Tick();
        Tick();
        // Two frames of the fling have run, so there is a scroll to end. It must be over at once,
        // before another frame, or its next step would overwrite the jump.
        view.ScrollTo(0, 100);
        EXPECT_EQ(view.GetScrollState(), State::IDLE);
        RunUntilIdle();
        EXPECT_EQ(view.GetScrollY(), 100);
    }
}

TEST_F(ScrollViewTest, ScrollByStopsAtEndsDespiteRebound) {
    for (const bool sideways : {false, true}) {
        const LayoutAxis axis(!sideways);
        UIScrollView& view = AddView(axis.Join(1000, 200));
        view.SetReboundEffect(true);
        // The range is 800. The first jump asks for far more and stops there, the second one goes
        // back by 10, and the third one stops at 0. Rebound lets a finger go beyond the ends, but
        // not a jump.
        for (const auto& [by, end] : {std::pair{5000, 800}, {-10, 790}, {-5000, 0}}) {
            const Point offset = axis.Join(by, 0);
            view.ScrollBy(offset.x, offset.y);
            RunUntilIdle();
            EXPECT_EQ(ScrollOf(view), axis.Join(end, 0));
        }
    }
}

/// Tests of commands that scroll content before its layout.
class EarlyScroll : public ScrollViewTest {
protected:
    using Command = std::function<void(UIScrollView&)>;

    // The range before the command depends on the first layout. A length of 250 leaves an old
    // range of 50, while 0 means that the command meets a view without any layout.
    struct Situation {
        bool sideways;
        bool rtl;
        int lengthBefore;  // of the content in the first layout; 0 if there was no layout yet
    };

    /// Returns where the command scrolls content that grows to a length of 1000. The command comes
    /// before the layout of this length if `early` is set, and otherwise after it.
    template <typename View>
    Point GetEnd(const Command& command, const Situation& situation, bool early) {
        root_.SetLayoutDirection(situation.rtl ? LAYOUT_DIRECTION_RTL : LAYOUT_DIRECTION_LTR);
        const LayoutAxis axis(!situation.sideways);
        View& view = Add<View>(root_, {0, 0, 200, 200});
        const auto grow = [&](int length) {
            content_->content = axis.Join(length, 200);
            content_->RequestLayout();
        };
        Fill(view, {200, 200});
        // Without this layout, the first one that the view sees is already that of the final
        // length.
        if (situation.lengthBefore > 0) {
            grow(situation.lengthBefore);
            RunUntilIdle();
        }
        // From here on, a layout is pending. An early command has to be stored until then, and a
        // late one runs after it with the range of 800.
        grow(1000);
        if (!early) {
            RunUntilIdle();
        }
        command(view);
        RunUntilIdle();
        // The stored position and the place of the content are set in different steps of a layout.
        // This checks that they agree in the end.
        EXPECT_EQ(Point(-content_->GetLeft(), -content_->GetTop()), ScrollOf(view));
        EXPECT_EQ(view.GetScrollState(), State::IDLE);
        const Point end = ScrollOf(view);
        root_.RemoveComponent(&view);
        return end;
    }
};

TEST_F(EarlyScroll, EndsWhereScrollAfterLayoutEnds) {
    // Each distance starts from a position within the range. After ScrollBy(-5000), a further 100
    // leads to 100, not to -4900 and so to 0. In the same way, 5000 and then -100 lead to 700 if
    // the range is 800.
    const struct {
        const char* name;
        Command run;
    } commands[] = {
        {"ScrollTo", [](auto& view) { view.ScrollTo(300, 300); }},
        {"ScrollTo beyond the end", [](auto& view) { view.ScrollTo(INT_MAX, INT_MAX); }},
        {"ScrollBy twice", [](auto& view) { view.ScrollBy(-300, 300), view.ScrollBy(-100, 100); }},
        {"SmoothScrollTo", [](auto& view) { view.SmoothScrollTo(700, 700); }},
        {"SmoothScrollXTo", [](auto& view) { view.SmoothScrollXTo(300); }},
        {"SmoothScrollYTo", [](auto& view) { view.SmoothScrollYTo(300); }},
        {"SmoothScrollBy", [](auto& view) { view.SmoothScrollBy(-300, 300); }},
        {"SmoothScrollTo, then ScrollTo",
         [](auto& view) { view.SmoothScrollTo(0, 500), view.ScrollTo(100, 100); }},
        {"ScrollTo, then SmoothScrollBy",
         [](auto& view) { view.ScrollTo(100, 100), view.SmoothScrollBy(200, 200); }},
        {"Fling",
         [](auto& view) {
             view.Fling({500, 500});
         }},
        {"ScrollTo, then Fling left and down",
         [](auto& view) {
             // Only one axis has a range. So this fling leads back from 300 in a sideways view,
             // and on from 300 in a vertical one. The next entry does the opposite.
             view.ScrollTo(300, 300), view.Fling({-500, 500});
         }},
        {"ScrollTo, then Fling right and up",
         [](auto& view) {
             view.ScrollTo(300, 300), view.Fling({500, -500});
         }},
        {"ScrollTo beyond the end, then ScrollBy back",
         [](auto& view) { view.ScrollTo(5000, 5000), view.ScrollBy(-100, -100); }},
        {"ScrollBy beyond the start, then ScrollBy on",
         [](auto& view) { view.ScrollBy(-5000, -5000), view.ScrollBy(100, 100); }},
    };
    for (const auto& command : commands) {
        for (const bool sideways : {false, true}) {
            for (const bool rtl : {false, true}) {
                // With 250, the old range is only 50. A jump to 300 must not be cut off there, but
                // has to wait for the new range.
                for (const int lengthBefore : {0, 250}) {
                    SCOPED_TRACE(testing::Message()
                                 << command.name << (sideways ? ", sideways" : "")
                                 << (rtl ? ", from right to left" : "") << ", " << lengthBefore);
                    // The argument is a null pointer, which only tells the class of the view.
                    const auto expectSame = [&]<typename View>(View*) {
                        const Situation situation{sideways, rtl, lengthBefore};
                        // The scroll after the layout gives the expected end, so the table needs
                        // no numbers of its own for each direction and class.
                        const Point endOfLateScroll =
                            GetEnd<View>(command.run, situation, /*early=*/false);
                        const Point endOfEarlyScroll =
                            GetEnd<View>(command.run, situation, /*early=*/true);
                        EXPECT_EQ(endOfEarlyScroll, endOfLateScroll);
                    };
                    expectSame(static_cast<UIScrollView*>(nullptr));
                    expectSame(static_cast<UINestedScrollView*>(nullptr));
                }
            }
        }
    }
}

TEST_F(EarlyScroll, LastRequestBeforeLayoutWins) {
    using Act = std::function<void(UIScrollView&, UIComponent & top, UIComponent & bottom)>;
    // The focus moves on while the first request is still being handled. The view has to scroll to
    // the component that has the focus in the end, and still know whether the jump came before or
    // after.
    const auto passFocusOn = [](UIComponent& from, UIComponent& to) {
        from.SetOnFocusChangedCallback([&to](auto*, bool focused) {
            if (focused) {
                to.RequestFocus();
            }
        });
    };
    const struct {
        const char* name;
        Act act;
        // The page is 1000 high and the view 200, so 800 is the largest position. The lower
        // control, at 900 to 1000, is in view only there, and the upper one at 0 to 50 calls for
        // position 0 in these cases.
        int end;
        int endOfNewView;  // in a view that was never laid out, and so can't be touched
    } cases[] = {
        {"focus, then jump",
         [](auto& view, auto& top, auto&) { top.RequestFocus(), view.ScrollTo(0, 300); }, 300, 300},
        {"smooth scroll, then focus",
         [](auto& view, auto& top, auto&) { view.SmoothScrollTo(0, 300), top.RequestFocus(); }, 0,
         0},
        {"jump, then focus",
         [](auto& view, auto& top, auto&) { view.ScrollTo(0, 300), top.RequestFocus(); }, 0, 0},
        {"jump, then focus at the bottom",
         [](auto& view, auto&, auto& bottom) { view.ScrollTo(0, 0), bottom.RequestFocus(); }, 800,
         800},
        {"focus at the bottom", [](auto&, auto&, auto& bottom) { bottom.RequestFocus(); }, 800,
         800},
        {"focus that is passed on, then jump",
         [&](auto& view, auto& top, auto& bottom) {
             // Both requests for the focus come before the jump, so the jump wins even though the
             // focus has changed hands.
             passFocusOn(top, bottom), top.RequestFocus(), view.ScrollTo(0, 300);
         },
         300, 300},
        {"jump, then focus that is passed on",
         [&](auto& view, auto& top, auto& bottom) {
             // Here the jump is older than both requests, and the view has to follow the focus
             // down to the lower control.
             passFocusOn(top, bottom), view.ScrollTo(0, 300), top.RequestFocus();
         },
         800, 800},
        {"jump, then tap",
         [&](auto& view, auto&, auto&) {
             // A tap does not drop a waiting jump, unlike a waiting smooth scroll further down.
             view.ScrollTo(0, 300), touch_.Tap({100, 100});
         },
         300, 300},
        {"jump, then drag",
         [&](auto& view, auto&, auto&) {
             // The drag goes on from the target of the jump, before any layout: 300 + 50 = 350.
             view.ScrollTo(0, 300), Pull(view, {0, -50}), Release(view);
         },
         350, 300},
        {"jump to the end, then drag beyond it",
         [&](auto& view, auto&, auto&) {
             view.ScrollTo(0, INT_MAX), Pull(view, {0, -50}), Release(view);
         },
         800, 800},
        {"jump to the end, then drag back",
         [&](auto& view, auto&, auto&) {
             // The jump is limited to 800 before the distance of the drag is taken off, which
             // gives 750. Without this order, INT_MAX - 50 would still lead to the end.
             view.ScrollTo(0, INT_MAX), Pull(view, {0, 50}), Release(view);
         },
         750, 800},
        {"smooth scroll, then tap",
         [&](auto& view, auto&, auto&) {
             // The finger drops the waiting smooth scroll, so the view stays at 0. A view that
             // can't be touched yet keeps the command and runs it.
             view.SmoothScrollTo(0, 300), touch_.Tap({100, 100});
         },
         0, 300},
        {"smooth scroll, then jump",
         [](auto& view, auto&, auto&) { view.SmoothScrollTo(0, 300), view.ScrollTo(0, 100); }, 100,
         100},
        {"jump and smooth scroll, then jump before the frame is drawn",
         [](auto& view, auto&, auto&) {
             // This jump comes after the layout has run the stored commands, but before the frame
             // is drawn. As the latest command, it has to end the smooth scroll that has just
             // started.
             view.SetOnPreDrawCallBack([&view] { view.ScrollTo(0, 100); });
             view.ScrollTo(0, 300), view.SmoothScrollTo(0, 500);
         },
         100, 100},
    };
    for (const auto& each : cases) {
        for (const bool isNew : {false, true}) {
            SCOPED_TRACE(testing::Message() << each.name << (isNew ? ", new view" : ""));
            UIScrollView& view = Add<UIScrollView>(root_, {0, 0, 200, 200});
            // At first the page is lower than the view, so a view that is laid out has the range
            // 0. Any position above 0 needs the layout still to come.
            auto& page = Add<UIComponentContainer>(view, {0, 0, 200, 150});
            UIComponent& top = Add(page, {0, 0, 200, 50});
            if (!isNew) {
                RunUntilIdle();
            }
            // From here on, a layout is pending.
            page.SetHeight(1000);
            UIComponent& bottom = Add(page, {0, 900, 200, 100});
            for (UIComponent* control : {&top, &bottom}) {
                control->SetFocusable(UIComponent::FOCUSABLE);
                control->SetFocusableInTouchMode(true);
            }
            each.act(view, top, bottom);
            RunUntilIdle();
            EXPECT_EQ(view.GetScrollY(), isNew ? each.endOfNewView : each.end);
            root_.RemoveComponent(&view);
        }
    }
}

TEST_F(EarlyScroll, ScrollPositionIsTargetUntilLayout) {
    UIScrollView& view = Add<UIScrollView>(root_, {0, 0, 200, 200});
    std::vector<int> reported;
    view.SetOnScrollChangeCallback([&](auto*, int, int y, int, int) { reported.push_back(y); });
    // The view has no content yet, so there is no range against which 5000 could be checked.
    view.ScrollTo(0, 5000);
    Fill(view, {200, 1000});
    EXPECT_EQ(view.GetScrollY(), 5000);
    Draw();
    // The layout limits the jump to 1000 - 200. Listeners hear only of this position and never of
    // the 5000 that was asked for.
    EXPECT_EQ(view.GetScrollY(), 800);
    EXPECT_EQ(reported, std::vector{800});
}

TEST_F(ScrollViewTest, ScrollBarsFadeAfterScrollTo) {
    UIScrollView& view = AddView({200, 600});
    view.SetVerticalScrollBarEnabled(true);
    // Lets any earlier fade end first. Its frames would otherwise be counted below as if the jump
    // had caused them.
    RunUntilIdle();
    view.ScrollTo(0, 100);
    EXPECT_GT(RunUntilIdle(), 10);  // the frames of the fade
}

TEST_F(ScrollViewTest, FadedScrollBarStaysHiddenWhenViewIsResized) {
    UIScrollView& view = AddView({200, 600});
    view.SetVerticalScrollBarEnabled(true);
    view.SetScrollbarThickness(10);
    view.SetScrollbarColor(Colors::RgbColor(255, 0, 0));
    // The bar and its thumb have the same color. So the pixel at 198, which lies in the bar at 190
    // to 200, is red wherever the thumb is.
    view.SetScrollbarBackgroundColor(Colors::RgbColor(255, 0, 0));
    Paint(*content_, SK_ColorWHITE);
    view.ScrollTo(0, 100);
    Draw();
    ASSERT_EQ(received.At(198, 100), SK_ColorRED);
    RunUntilIdle();
    // The view shrinks to nothing and grows back. Its range changes both times, but no one has
    // scrolled, so the faded bar must not come back.
    for (const int height : {0, 200}) {
        view.SetHeight(height);
        RunUntilIdle();
        Draw();
        EXPECT_EQ(received.At(198, 100), SK_ColorWHITE) << height;
    }
    // A scroll still brings the bar back, so it was only hidden and not lost.
    view.ScrollTo(0, 50);
    Draw();
    EXPECT_EQ(received.At(198, 100), SK_ColorRED);
}

TEST_F(ScrollViewTest, ScrollBarsFadeAfterReturnToWindow) {
    UIScrollView& view = AddView({200, 600});
    view.SetVerticalScrollBarEnabled(true);
    RunUntilIdle();
    root_.RemoveComponent(&view);
    // Draws a frame without the view, so that its return is a real change and not undone within
    // one frame.
    Draw();
    root_.AddComponent(&view);
    EXPECT_GT(RunUntilIdle(), 10);  // the frames of the fade
}

TEST_F(ScrollViewTest, VisibleScrollBarsFollowContentSize) {
    for (const bool fades : {false, true}) {
        UIScrollView& view = AddView({400, 400});
        view.SetVerticalScrollBarEnabled(true);
        view.SetHorizontalScrollBarEnabled(true);
        view.SetScrollbarFadingEnabled(fades);
        view.ScrollTo(10, 10);
        // The thumbs have to be 50 long for a content of 800, and 100 for 400. A single frame must
        // be enough, although nothing scrolls.
        for (const int size : {800, 400}) {
            content_->content = {size, size};
            content_->RequestLayout();
            Draw();
            // 200 * 200 / size, since a thumb is to its bar as the view is to its content.
            EXPECT_EQ(view.GetVerticalScrollBar()->GetThumbLayer().GetHeight(), 40000 / size);
            EXPECT_EQ(view.GetHorizontalScrollBar()->GetThumbLayer().GetWidth(), 40000 / size);
        }
        root_.RemoveComponent(&view);
    }
}

TEST_F(ScrollViewTest, DragEndsIdleWhenContentIsRemoved) {
    UIScrollView& view = AddView({200, 600});
    Pull(view, {0, -50});
    view.RemoveComponent(content_);
    // Without content, the content size is that of the view, and the range is 0. The velocity of
    // the finger then has nothing to move, and the view must not stay in a scrolling state.
    Release(view, {0, -3000});
    EXPECT_EQ(view.GetScrollState(), State::IDLE);
}

TEST_F(ScrollViewTest, SmoothScrollSaturatesAndKeepsOtherAxis) {
    UIScrollView& view = AddView({500, 600});
    view.SmoothScrollTo(50, 60);
    RunUntilIdle();
    // The view is at 60, so adding INT_MAX would overflow an int. The sum has to stop at the
    // largest value, which the range then limits to 400. The horizontal position of 50 must stay
    // as it is.
    view.SmoothScrollByY(INT_MAX);
    RunUntilIdle();
    EXPECT_EQ(ScrollOf(view), Point(50, 400));
    view.SmoothScrollXTo(INT_MIN);
    RunUntilIdle();
    EXPECT_EQ(ScrollOf(view), Point(0, 400));
}

TEST_F(ScrollViewTest, ShrunkContentScrollsBackOnThatAxisOnly) {
    UIScrollView& view = AddView({600, 600});
    view.ScrollTo(400, 50);
    content_->content.x = 300;
    content_->RequestLayout();
    RunUntilIdle();
    // The horizontal range has shrunk to 300 - 200 = 100. The position 50 is still within the
    // vertical range, so it must not move.
    EXPECT_EQ(ScrollOf(view), Point(100, 50));
    view.RemoveComponent(content_);
    RunUntilIdle();
    EXPECT_EQ(view.GetScrollState(), State::IDLE);
}

TEST_F(ScrollViewTest, ViewStaysFilledWhenContentShrinksOrViewGrows) {
    struct Change {
        int contentHeight;
        int viewHeight;
    };
    // The new ends are 700 - 200 = 500 and 5000 - 1900 = 3100. The first change shortens the
    // content, and the second one enlarges the view.
    for (const Change& change : {Change{700, 200}, Change{5000, 1900}}) {
        for (const bool rebound : {false, true}) {
            for (const int start : {0, 900, 4800}) {  // 4800 is the end: no scroll runs there
                SCOPED_TRACE(testing::Message() << change.contentHeight << rebound << start);
                UIScrollView& view = AddView({200, 5000});
                content_->SetOnClickCallback(EventRecorder("click"));
                view.SetReboundEffect(rebound);
                view.ScrollTo(0, start);
                RunUntilIdle();
                view.SmoothScrollTo(0, 4800);
                Tick();
                Tick();
                content_->content.y = change.contentHeight;
                content_->RequestLayout();
                // Both sizes change before the next frame, so one layout has to deal with them
                // together with the running scroll.
                view.SetHeight(change.viewHeight);
                const int end = change.contentHeight - change.viewHeight;
                Tick();
                // If the view lay beyond its new end, it is there at once. Otherwise it may still
                // be on its way.
                const bool isAtRest = view.GetScrollY() == end;
                // From 900, the end at 500 is already passed, so the view has to be there at once.
                // The end at 3100 is still ahead, and the scroll may go on towards it.
                EXPECT_TRUE(isAtRest || start < end);
                touch_.Tap({100, 100});  // clicks, unless it has to stop the scroll
                EXPECT_EQ(TakeEvents(), isAtRest ? "click" : "");
                // The scroll was heading for 4800. It now has to stop at the new end without going
                // beyond it in a single frame.
                RunUntilIdle([&] { EXPECT_LE(view.GetScrollY(), end); });
                root_.RemoveComponent(&view);
            }
        }
    }
}

TEST_F(ScrollViewTest, PulledViewSpringsBackToShorterContent) {
    UIScrollView& view = AddView({200, 600});
    view.SetReboundEffect(true);
    view.ScrollTo(0, 400);
    Pull(view, {0, -100});
    const int pulled = view.GetScrollY();
    EXPECT_GT(pulled, 400);
    // The finger still holds the content when it gets shorter. The new end is 390.
    content_->content.y = 590;
    content_->RequestLayout();
    Draw();
    // The layout must not tear the content away from the finger, although it lies beyond both the
    // old and the new end.
    EXPECT_EQ(view.GetScrollY(), pulled);
    Release(view);
    Tick();
    Tick();
    // After two frames, the content is still on its way. So it springs back to the new end and
    // does not jump there.
    EXPECT_GT(view.GetScrollY(), 390);
    RunUntilIdle();
    EXPECT_EQ(view.GetScrollY(), 390);
}

TEST_F(ScrollViewTest, PulledViewReturnsToSceneWithinRange) {
    UIScrollView& view = AddView({200, 600});
    view.SetReboundEffect(true);
    // Flings the content until it is more than 20 beyond an end.
    const auto fling = [&](int from, int velocity) {
        view.ScrollTo(0, from);
        Pull(view, {});
        Release(view, {0, velocity});
        // The limit of 100 frames keeps the test from hanging if the fling never gets beyond an
        // end. The check after the pull then reports it.
        for (int i = 0; i < 100 && view.GetScrollY() >= -20 && view.GetScrollY() <= 420; ++i) {
            Draw();
        }
    };
    const std::function<void()> pulls[] = {
        // A finger holds the content.
        [&] {
            touch_.Down({100, 50});
            Swipe(50, 20);
            touch_.Move({100, 150});
        },
        // The content springs back.
        [&] {
            Pull(view, {0, 60});
            Release(view);
            Draw();
            Draw();
        },
        [&] { fling(0, 6000); },
        [&] { fling(400, -6000); },
    };
    for (const auto& pull : pulls) {
        view.ScrollTo(0, 0);
        pull();
        // The pulls leave the content beyond either end, so the end to return to is chosen by the
        // side on which it lies now.
        const int end = view.GetScrollY() < 0 ? 0 : 400;
        EXPECT_NE(view.GetScrollY(), end) << &pull - pulls;

        root_.RemoveComponent(&view);
        touch_.ForgetFingers();
        Draw();
        root_.AddComponent(&view);
        // One frame after the return, the view must already show its end. Nothing may spring back
        // before the eyes of the user, since the scroll ended when the view left.
        Draw();
        EXPECT_EQ(view.GetScrollY(), end) << &pull - pulls;
        EXPECT_EQ(-content_->GetTop(), end);
        RunUntilIdle();
        EXPECT_EQ(view.GetScrollY(), end);
        EXPECT_EQ(view.GetScrollState(), State::IDLE);
    }
}

TEST_F(ScrollViewTest, ScrollRangeIncludesMarginsAndPaddings) {
    // The width of 190 would fit between the paddings, which leave 196. The margins make it 230,
    // so there is a range of 34. A height of 190 becomes 250 and gives 56.
    for (const Point size : {Point(190, 600), Point(600, 190), Point(600, 600)}) {
        UIScrollView& view = Add<UIScrollView>(root_, {0, 0, 200, 200});
        view.SetPadding(1, 2, 3, 4);
        Tile& content = Make<Tile>(size.x, size.y);
        UIStackLayoutConfig config;
        config.SetMargins(10, 20, 30, 40);
        view.AddComponent(&content, &config);
        RunUntilIdle();
        // The content with its margins, less the view without its paddings.
        const Point end(size.x + 10 + 30 - (200 - 1 - 3), size.y + 20 + 40 - (200 - 2 - 4));
        const std::function<void()> scrolls[] = {
            [&] {
                Pull(view, {-900, -900});
                Release(view);
            },
            [&] { view.SmoothScrollBy(900, 900); },
            [&] { view.ScrollTo(900, 900); },
        };
        for (const auto& scroll : scrolls) {
            view.ScrollTo(0, 0);
            scroll();
            RunUntilIdle();
            EXPECT_EQ(ScrollOf(view), end) << &scroll - scrolls;
            // At position 0, the content lies at 11 and 22, the sum of padding and margin on the
            // left and at the top. The scroll moves it from there by its full range.
            EXPECT_EQ(content.GetLocationOnScreen(), Point(11, 22) - end);
        }
        root_.RemoveComponent(&view);
    }
}

TEST_F(ScrollViewTest, DirectionChangeKeepsDistanceToStart) {
    for (const bool outsideScene : {false, true}) {  // when the direction changes
        root_.SetLayoutDirection(LAYOUT_DIRECTION_LTR);
        UIScrollView& view = AddView({500, 600});
        view.ScrollTo(50, 70);
        // The range is 300. From right to left, the start is at 300.
        for (const auto& [direction, x] :
             {std::pair{LAYOUT_DIRECTION_RTL, 250}, {LAYOUT_DIRECTION_LTR, 50}}) {
            // Outside the scene, the view gets no layout when the direction changes. It has to
            // notice the change in its next layout and compare with the direction of the last one.
            if (outsideScene) {
                root_.RemoveComponent(&view);
            }
            root_.SetLayoutDirection(direction);
            if (outsideScene) {
                root_.AddComponent(&view);
            }
            Draw();
            EXPECT_EQ(ScrollOf(view), Point(x, 70)) << outsideScene;
            RunUntilIdle();
            // Checked again at rest, because a scroll that corrects the position later would show
            // only now.
            EXPECT_EQ(ScrollOf(view), Point(x, 70)) << outsideScene;
        }
    }
}

TEST_F(ScrollViewTest, FlingOfLinkedViewsContinuesDuringLayouts) {
    // Each of the two views follows the other.
    UIScrollView* views[] = {&AddView({200, 9000}), &AddView({200, 9000})};
    UIComponent::ScrollCallback follow[2];
    for (const int i : {0, 1}) {
        // The views call each other in a circle. The second one sends the flung view to the
        // position that it has just reached, and this ScrollTo must not end the fling.
        follow[i].function = [other = views[1 - i]](UIComponent*, int x, int y, int, int) {
            other->ScrollTo(x, y);
        };
        views[i]->AddScrollChangedCallback(&follow[i]);
    }

    // Flings the first view from its start, and calls `change` in each third frame. Returns where
    // both views end.
    const auto fling = [&](const std::function<void()>& change) {
        views[0]->ScrollTo(0, 0);
        RunUntilIdle();
        views[0]->Fling({0, 3000});
        for (int frame = 0; frame < 200; ++frame) {
            Tick();
            // The layout is requested between the step of the fling and the drawing. Jumps that
            // arrive meanwhile have to wait for it, and the fling must still go on.
            if (frame % 3 == 0) {
                change();
            }
            FinishDrawing();
        }
        EXPECT_EQ(views[1]->GetScrollY(), views[0]->GetScrollY());
        return views[0]->GetScrollY();
    };
    const int endWithoutLayouts = fling([] {});
    EXPECT_GT(endWithoutLayouts, 500);
    for (const UIScrollView* view : views) {
        // Requests layouts first for the flung view and then for its follower. Neither may shorten
        // the fling.
        EXPECT_EQ(fling([&] { view->GetChildAt(0)->RequestLayout(); }), endWithoutLayouts);
    }
}

TEST_F(ScrollViewTest, RunningScrollContinuesWhenContentGetsWider) {
    // The second argument is 1 to scroll to the right, and -1 to the left.
    const std::function<void(UIScrollView&, int)> moves[] = {
        [](UIScrollView& view, int direction) {
            Pull(view, {-direction, 0});
            Release(view, {-2000 * direction, 0});
        },
        [](UIScrollView& view, int direction) { view.SmoothScrollBy(500 * direction, 0); }};
    for (const auto& move : moves) {
        // Distances from the start can be compared between both directions. From right to left,
        // growing content shifts the scroll position by 300, but not this distance.
        std::set<int> distances;  // from the start of the content, at the end of each scroll
        for (const bool rtl : {false, true}) {
            for (const bool grows : {false, true}) {
                root_.SetLayoutDirection(rtl ? LAYOUT_DIRECTION_RTL : LAYOUT_DIRECTION_LTR);
                UIScrollView& view = AddView({5000, 200});
                // Each scroll leads away from the start, which is on the right if the direction is
                // from right to left.
                move(view, rtl ? -1 : 1);
                Draw();
                Draw();
                if (grows) {
                    // The scroll has already run for two frames, so its target has to be shifted
                    // in the middle of its way.
                    content_->content.x = 5300;
                    content_->RequestLayout();
                }
                RunUntilIdle();
                const int x = view.GetScrollX();
                distances.insert(rtl ? view.ComputeHorizontalScrollRange() - x : x);
                root_.RemoveComponent(&view);
            }
        }
        EXPECT_GT(*distances.begin(), 400) << &move - moves;
        // The smallest and the largest of the four distances may differ by one pixel only. So
        // neither the direction nor the growth changes where the scroll ends.
        EXPECT_LE(*distances.rbegin(), *distances.begin() + 1) << "a pixel is rounded";
    }
}

TEST_F(ScrollViewTest, SpringBackContinuesWhenContentWidthChanges) {
    root_.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    // Lets content spring back from beyond its start. It was flung there, or a finger holds it
    // until frame 3. Its width grows after frame 1. Returns the distance from the start in each
    // frame.
    const auto getCourse = [&](bool held, int growth) {
        UIScrollView& view = AddView({5000, 200});
        view.SetReboundEffect(true);
        if (held) {
            Pull(view, {-100, 0});
        } else {
            // Moves away from the start first. The pull of 100 then leads back to it, and the
            // fling goes beyond it.
            view.ScrollBy(-100, 0);
            Pull(view, {-100, 0});
            Release(view, {-5000, 0});
            Draw();
        }
        std::vector<int> distances;
        for (int frame = 0; frame < 60; ++frame) {
            Draw();
            // The distance is negative while the content lies beyond its start, and 0 when it has
            // come back.
            distances.push_back(view.ComputeHorizontalScrollRange() - view.GetScrollX());
            if (frame == 1) {
                content_->content.x += growth;
                content_->RequestLayout();
            }
            if (held && frame == 3) {
                Release(view);
            }
        }
        root_.RemoveComponent(&view);
        return distances;
    };
    for (const bool held : {false, true}) {
        const std::vector<int> course = getCourse(held, /*growth=*/0);
        // The content must be beyond its start in the frame after which the width changes.
        // Otherwise there would be no spring to disturb.
        EXPECT_LT(course[1], 0);
        EXPECT_EQ(course.back(), 0);
        for (const int growth : {300, -300}) {
            // Compares all 60 frames and not just the end, so a jump or a restart of the spring in
            // between is noticed as well.
            EXPECT_EQ(getCourse(held, growth), course) << held;
        }
    }
}

TEST_F(ScrollViewTest, RightToLeftViewStartsAtRightEnd) {
    for (const bool rebound : {false, true}) {
        UIScrollView& view = Add<UIScrollView>(root_, {0, 0, 200, 200});
        view.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
        view.SetReboundEffect(rebound);
        view.AddScrollPausePositionX(100);  // must not hold up the first layout
        Fill(view, {500, 200});
        content_->SetWidth(500);
        Draw();
        // The range is 500 - 200 = 300, and the view starts at that position. The way there leads
        // past the pause at 100, which a layout has to ignore.
        EXPECT_EQ(content_->GetRight(), 200);
    }
}

TEST_F(ScrollViewTest, NarrowContentKeepsAlignmentWhileScrolling) {
    UIScrollView& view = AddView({120, 600});
    view.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    RunUntilIdle();
    Pull(view, {0, -50});
    Draw();
    // From right to left, the content lies at the right end of the view: at 200 - 120.
    EXPECT_EQ(content_->GetLocationOnScreen(), Point(80, -50));
    Release(view);
    // The content moved with the alignment kept, and a touch after the scroll must not change this
    // either.
    touch_.Tap({100, 100});
    RunUntilIdle();
    EXPECT_EQ(content_->GetLocationOnScreen(), Point(80, -50));
}

TEST_F(ScrollViewTest, LargeContentIgnoresAlignment) {
    for (const uint64_t alignment : {GRAVITY_BOTTOM, GRAVITY_VERTICAL_CENTER}) {
        UIScrollView& view = Add<UIScrollView>(root_, {0, 0, 200, 200});
        Tile& content = Make<Tile>(200, 600);
        UIStackLayoutConfig config;
        config.alignment = alignment;
        view.AddComponent(&content, &config);
        Draw();
        // At the bottom, the content would lie at 200 - 600 = -400, and in the center at -200.
        // Positions start at 0, so its upper part could then never be scrolled into view.
        EXPECT_EQ(content.GetTop(), 0);
    }
}

TEST_F(ScrollViewTest, HorizontalEndDoesNotStopVerticalScroll) {
    UIScrollView& view = AddView({500, 600});
    view.ScrollTo(300, 0);
    // The horizontal axis is at its end from the first step on. The scroll may be over only when
    // the vertical axis has finished too.
    view.SmoothScrollByY(250);
    RunUntilIdle();
    EXPECT_EQ(ScrollOf(view), Point(300, 250));
}

TEST_F(ScrollViewTest, DragAndFlingNeitherLayOutNorDraw) {
    UIScrollView& view = Add<UIScrollView>(root_, {0, 0, 200, 200});
    view.SetVerticalScrollBarEnabled(true);
    Fill(view, {200, 5000});
    content_->SetOnLayoutRefreshCallback(EventRecorder("layout"));
    content_->SetDrawTaskOverContent(EventRecorder("draw"), /*canvas=*/nullptr);
    RunUntilIdle();
    // Shows that the recorder works, and empties it. The empty result at the end then speaks only
    // of the drag and the fling.
    EXPECT_THAT(TakeEvents(), HasSubstr("layout"));
    touch_.Down({100, 190});
    Swipe(190, 90);
    touch_.Up();
    RunUntilIdle();
    EXPECT_GT(view.GetScrollY(), 100);
    EXPECT_EQ(TakeEvents(), "");
}

TEST_F(ScrollViewTest, ViewScrollsUntilFocusedButtonIsShown) {
    UIScrollView& view = Add<UIScrollView>(root_, {0, 0, 200, 200});
    auto& page = Add<UIComponentContainer>(view, {0, 0, 200, 1000});
    UIComponent& button = Add(page, {0, 500, 50, 50});
    Add(view, {0, 150, 50, 50});  // a second child of the view does not scroll
    button.SetFocusableInTouchMode(true);
    RunUntilIdle();
    // The layout is done, so the scroll starts now. It goes only as far as needed to show the
    // whole button, and does not bring it to the top.
    button.RequestFocus();
    RunUntilIdle();
    // The button ends with the view, at 550 - 200.
    EXPECT_EQ(view.GetScrollY(), 350);
}

TEST_F(ScrollViewTest, AccessibilityActionScrollsByHeightOfView) {
    UIScrollView& view = Add<UIScrollView>(root_, {0, 0, 200, 200});
    auto& page = Add<UIComponentContainer>(view, {0, 0, 200, 1000});
    UIComponent& button = Add(page, {0, 500, 50, 50});
    button.SetFocusableInTouchMode(true);
    RunUntilIdle();
    BarrierfreeNodeInfo info;
    view.InitBarrierfreeNodeInfoImpl(info);
    // At position 0, there is nothing to scroll back to, so only the forward action is offered.
    EXPECT_THAT(info.actions, testing::ElementsAre(BarrierfreeAction::SCROLL_FORWARD));
    button.RequestFocus();
    RunUntilIdle();
    EXPECT_EQ(view.GetScrollY(), 350);
    BarrierfreeAction back{.type = BarrierfreeAction::SCROLL_BACKWARD};
    EXPECT_TRUE(view.PerformBarrierfreeActionImpl(back));
    RunUntilIdle();
    // One page is the height of the view: 350 - 200 = 150. The view then shows 150 to 350, and
    // must not return to the button at 500.
    EXPECT_EQ(view.GetScrollY(), 150) << "although the button with the focus leaves the view";
}

TEST_F(ScrollViewTest, WheelScrollsAlongMainAxis) {
    // The content is only 10 larger than the view. A turn of the wheel reaches the end, so the
    // test does not depend on how far one turn scrolls.
    for (const auto& [size, end] :
         {std::pair{Point(200, 210), Point(0, 10)}, std::pair{Point(210, 200), Point(10, 0)}}) {
        UIScrollView& view = AddView(size);
        EXPECT_TRUE(root_.DispatchMouseEvent(WheelAt({100, 100}, /*scrollY=*/-1, /*scrollX=*/-1)));
        EXPECT_EQ(ScrollOf(view), end);
    }
}

TEST_F(ScrollViewTest, SlowWheelTurnsAddUp) {
    UIScrollView& view = AddView({200, 600});
    // Starts away from both ends, so that the content can move in either direction.
    view.ScrollTo(0, 100);
    for (const float step : {-0.25f, 0.25f}) {
        view.OnNonTouchScrollStart({});
        for (int i = 0; i < 40; ++i) {  // 10 pixels in all
            view.OnNonTouchScrollUpdate({}, 0, step);
        }
        view.OnNonTouchScrollEnd();
        // A single step of 0.25 is less than a pixel. If each were rounded by itself, the view
        // would not move. Together, 40 of them make 10 pixels.
        EXPECT_EQ(view.GetScrollY(), step < 0 ? 110 : 100);
    }
}

TEST_F(ScrollViewTest, CrownTicksEveryThirtyVpAndOnceAtEnd) {
    UIScrollView& view = AddView({200, 300});
    const RotationEvent turn(1, SourceDevice::ROTATION, L"", 0, 0);
    const auto step = [&](float dy) {
        return CaptureLog([&] { view.OnNonTouchScrollUpdate(turn, 0, dy); });
    };
    view.OnNonTouchScrollStart(turn);
    // The log names the vibration: strength1 for a tick, and strength3 at the end of the content. A
    // tick needs more than 30 vp.
    EXPECT_THAT(step(-30), Not(HasSubstr("crown")));
    // Both turns together make 100, which is just the range of 300 - 200. Reaching the end still
    // gives a tick. Only the next turn would lead beyond it, and a further one there stays silent.
    EXPECT_THAT(step(-70), HasSubstr("crown.strength1"));
    EXPECT_EQ(view.GetScrollY(), 100);
    EXPECT_THAT(step(-5), HasSubstr("crown.strength3"));
    EXPECT_THAT(step(-5), Not(HasSubstr("crown")));
}

TEST_F(ScrollViewTest, ListenerMayReleaseViewDuringFling) {
    HostOwned<UIScrollView>& view = AddHostOwned<UIScrollView>({0, 0, 200, 200});
    Fill(*view, {200, 900});
    RunUntilIdle();
    // The listener destroys the view in the first step of the fling, while methods of the view are
    // still running. After the callback, these must not use the view any more.
    view->SetOnScrollChangeCallback([&](auto...) { view.reset(); });
    view->Fling({0, 2000});
    RunUntilIdle();
    EXPECT_EQ(content_->GetParent(), nullptr);  // the view is destroyed
}

}  // namespace
}  // namespace KIVO::QOR
