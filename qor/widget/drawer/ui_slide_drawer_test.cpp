/*
 * Drives a slide drawer with drags, taps, commands, layouts and focus searches, and compares the
 * recorded events, the offset of the content and places on the screen with expected values. A test
 * adds drawers to the shared fixture, starts a movement, then lets it finish with RunUntilIdle or
 * applies a pending layout with Draw before it checks. Listeners append to one list of events,
 * which TakeEvents returns and empties, so each check covers what happened since the previous
 * call. Two derived fixtures add touch listeners on the tiles and a table-driven check of
 * resizing.
 */
#include "qor/widget/drawer/ui_slide_drawer.h"

#include <cmath>
#include <memory>

#include "qor/component/drag_jni_listener.h"
#include "qor/widget/scroll/ui_scroll_view.h"
#include "testing/capture_log.h"
#include "testing/drag_infos.h"
#include "testing/input_fixture.h"
#include "testing/layout_fixture.h"

namespace KIVO::QOR {
namespace {

using testing::HasSubstr;
using Point = Vector2<int>;
using Direction = UISlideDrawer::SlideDirection;
using State = UISlideDrawer::DrawerState;
using enum UISlideDrawer::SlideDirection;

/// A UISlideDrawer that fills the window of 200 x 200 pixels. It has its content, and drawers of
/// 100 pixels on the sides for which a test calls AddChild.
class SlideDrawerTest : public InputFixture {
protected:
    // Member initializers run before this body, so the content is already added and drawn when the
    // recorders are attached. All three write to one list, so tests check the order of events too:
    // a full opening by a movement reads "middle, open", however many frames it took.
    SlideDrawerTest() {
        slideDrawer_->AddOnOpenCallback(EventRecorder("open"));
        slideDrawer_->AddOnMiddleCallback(EventRecorder("middle"));
        slideDrawer_->AddOnCloseCallback(EventRecorder("close"));
    }

    // Adds a tile on the given side, or as content for NONE, and draws at once. The layout is
    // therefore done when the tile is returned, and a test can open the drawer right away. A test
    // that changes the size of the tile afterwards must draw again.
    Tile& AddChild(Direction side) {
        const bool horizontal = UISlideDrawer::IsHorizontalDirection(side);
        // A drawer has 100 pixels along the way it slides and fills the other axis: START gets 100
        // x MATCH_PARENT, TOP gets MATCH_PARENT x 100. The check for NONE makes the content fill
        // both axes.
        const UISlideDrawerConfig config(horizontal ? 100 : MATCH_PARENT,
                                         horizontal || side == NONE ? MATCH_PARENT : 100, side);
        Tile& tile = Make<Tile>();
        tile.SetLayoutConfig(&config);
        slideDrawer_->AddComponent(&tile);
        Draw();
        return tile;
    }

    /// Starts a drag and moves the drawer by `offset`. The first of the two steps moves nothing: it
    /// only chooses the drawer.
    void Pull(Point offset) {
        // Both updates carry the same delta, but the drawer ends at `offset`, not at twice that:
        // after Pull({10, 0}) the offset is 10. The drag stays in progress, so a test can send
        // further updates or resize before it ends the drag.
        const DragInfo step = DragUpdate({}, offset);
        slideDrawer_->HandleScrollStart({});
        slideDrawer_->HandleScrollUpdate(step);
        slideDrawer_->HandleScrollUpdate(step);
    }
    /// Ends the drag, and waits until the drawer has come to rest.
    void Release(Point velocity = {}) {
        // Without a velocity, the distance dragged decides whether the drawer opens or closes.
        // With one, the fling decides: a pull of 10 pixels is below the threshold of 25 for a
        // drawer of 100 pixels, yet a fling opens it.
        slideDrawer_->HandleScrollEnd(DragEnd(velocity));
        RunUntilIdle();
    }

    // This member must be declared before content_, whose initializer calls AddChild and so uses
    // the slide drawer.
    HostOwned<UISlideDrawer>& slideDrawer_ = AddHostOwned<UISlideDrawer>({0, 0, 200, 200});
    Tile& content_ = AddChild(NONE);
};

TEST_F(SlideDrawerTest, FlingOpensAndTapClosesDrawerOnEachSide) {
    // In the order of Direction, so that a side is an index.
    const std::array tiles{&AddChild(START), &AddChild(TOP), &AddChild(END), &AddChild(BOTTOM)};
    // START lies on the left in LTR and on the right in RTL, so the same side needs the opposite
    // fling. A drawer of 100 pixels on the right of the window is at x = 200 - 100 = 100 when
    // open, one at the bottom at y = 100.
    const struct {
        int layoutDirection;
        Point direction;  // of the fling
        Direction side;   // of the drawer that opens
        Point place;      // of that drawer when it is open
    } cases[] = {{LAYOUT_DIRECTION_LTR, {1, 0}, START, {0, 0}},
                 {LAYOUT_DIRECTION_LTR, {0, 1}, TOP, {0, 0}},
                 {LAYOUT_DIRECTION_LTR, {-1, 0}, END, {100, 0}},
                 {LAYOUT_DIRECTION_LTR, {0, -1}, BOTTOM, {0, 100}},
                 {LAYOUT_DIRECTION_RTL, {-1, 0}, START, {100, 0}},
                 {LAYOUT_DIRECTION_RTL, {1, 0}, END, {0, 0}}};
    for (const auto& [layoutDirection, direction, side, place] : cases) {
        SCOPED_TRACE(static_cast<int>(side));
        slideDrawer_->SetLayoutDirection(layoutDirection);
        Draw();
        // Taken after Draw, so that the layout for the new direction is not counted. From here to
        // the end of the round, the content must not be measured again.
        const int measures = content_.measures;
        Pull({direction.x * 10, direction.y * 10});
        Release({direction.x * 900, direction.y * 900});
        EXPECT_EQ(slideDrawer_->GetSlideDirection(), side);
        // The content moves by the full size of the drawer in the direction of the fling: for END,
        // {-1, 0} gives (-100, 0).
        EXPECT_EQ(content_.GetLocationOnScreen(), Point(direction.x * 100, direction.y * 100));
        EXPECT_EQ(tiles[static_cast<int>(side)]->GetLocationOnScreen(), place);

        touch_.Tap({100, 100});
        RunUntilIdle();
        // The events are taken once per round: the first pair comes from the fling, the second
        // from the tap.
        EXPECT_EQ(TakeEvents(), "middle, open, middle, close");
        EXPECT_EQ(content_.GetLocationOnScreen(), Point());
        EXPECT_EQ(content_.measures, measures);  // a movement measures nothing
    }
}

// Lets up to 29 frames pass between two steps of the scroller, so that a step can find the scroll
// far beyond its end or already over. The drawer must still stop exactly at 0 or at 100 pixels,
// and in a state of rest.
TEST_F(SlideDrawerTest, FlingOpensAndClosesDrawerWithFewFrames) {
    for (const Direction side : {START, BOTTOM}) {
        AddChild(side);
        // A drawer at the bottom opens upwards and so has negative offsets: -100 when open.
        const int sign = side == START ? 1 : -1;
        const Point offset(side == START ? 10 : 0, side == START ? 0 : -10);
        for (int framesPerTick = 1; framesPerTick < 30; ++framesPerTick) {
            // The order matters: the closing round needs the drawer that the opening round has
            // left open, and leaves it closed for the next number of frames.
            for (const bool opens : {true, false}) {
                const Point step = opens ? offset : -offset;
                Pull(step);
                slideDrawer_->HandleScrollEnd(DragEnd({step.x * 400, step.y * 400}));
                // The body is empty because Tick does the work. The loop ends when Tick returns
                // false, which means that the movement is over.
                while (Tick(FRAME * framesPerTick)) {
                }
                EXPECT_EQ(slideDrawer_->GetDrawerState(), opens ? State::OPEN : State::CLOSE)
                    << framesPerTick;
                EXPECT_EQ(slideDrawer_->GetCurrentOffset(), opens ? sign * 100 : 0)
                    << framesPerTick;
            }
        }
    }
}

TEST_F(SlideDrawerTest, ContentFollowsFinger) {
    AddChild(START);
    touch_.Down({10, 100});
    // The moves to 40 and 50 shift the content by 10 pixels each, which gives the 20 below.
    for (const float x : {20, 30, 40, 50}) {
        touch_.Move({x, 100});
    }
    EXPECT_EQ(slideDrawer_->GetCurrentOffset(), 20);  // the moves up to 30 only start the drag
    touch_.Cancel();
}

// The threshold itself does not open the drawer: 25 of 100 pixels falls back to closed, 26 opens.
// Release gives no velocity here, so that the distance alone decides.
TEST_F(SlideDrawerTest, DrawerOpensWhenReleasedBeyondThreshold) {
    AddChild(START);
    // A quarter of the 100 pixels is the default threshold.
    for (const auto& [offset, state] : {std::pair{25, State::CLOSE}, {26, State::OPEN}}) {
        // Closes the drawer at once, so that each pull starts from offset 0.
        slideDrawer_->ResetSlideDrawer();
        Pull({offset, 0});
        Release();
        EXPECT_EQ(slideDrawer_->GetDrawerState(), state);
    }
}

TEST_F(SlideDrawerTest, ScaledDrawerFollowsSlowFinger) {
    AddChild(START);
    AddChild(END);
    slideDrawer_->SetScaleX(4);
    slideDrawer_->SetScaleY(4);
    Draw();
    // The lambda below keeps this position between its calls, so the second call goes on from 150,
    // where the first one has stopped.
    float x = 190;
    touch_.Down({x, 100});
    const auto moveTo = [&](float end) {
        while (x > end) {
            touch_.Move({--x, 100});
        }
        return slideDrawer_->GetCurrentOffset();
    };
    // How far the content moves while the drag is being recognized is not the subject here.
    // Subtracting this offset leaves the 60 moves from 150 to 90, and 60 / 4 = 15. If each move
    // were rounded to whole pixels by itself, the sum would be 0.
    const int before = moveTo(150);  // includes the moves before the drag was recognized
    // Each move of 1 pixel is a quarter of a pixel in the scaled drawer. The 60 moves add up.
    EXPECT_EQ(moveTo(90) - before, -15);
}

TEST_F(SlideDrawerTest, DrawerDisabledDuringDragStillComesToRest) {
    AddChild(START);
    touch_.Down({10, 100});
    // As in ContentFollowsFinger, the moves up to 30 start the drag. Those to 40 and 80 shift the
    // content by 50 pixels, which is beyond the threshold of 25, so the drawer must open when the
    // finger goes up.
    for (const float x : {20, 30, 40, 80}) {
        touch_.Move({x, 100});
    }
    ASSERT_EQ(slideDrawer_->GetDrawerState(), State::MIDDLE);

    // The drag has begun before this call. Its end must still be handled, or the drawer would stay
    // in the state MIDDLE.
    slideDrawer_->SetEnabled(false);
    touch_.Up();
    RunUntilIdle();
    EXPECT_EQ(slideDrawer_->GetDrawerState(), State::OPEN);
    EXPECT_TRUE(slideDrawer_->Close());
}

// The two pulls go where there is no way to go: to the left with no drawer at the end, and further
// to the right when the drawer is already at its open place. Neither may report "middle", since
// the content stays where it is.
TEST_F(SlideDrawerTest, DragThatMovesNothingCallsNoListener) {
    AddChild(START);
    Pull({-10, 0});
    EXPECT_EQ(TakeEvents(), "");
    slideDrawer_->Open();
    Pull({10, 0});
    EXPECT_EQ(TakeEvents(), "open");  // only from the call of Open
}

/// A slide drawer with a drawer at the start. The content and the drawer take clicks and swipes.
/// When the drawer is open, it reaches from x = 0 to 100, and the content begins there.
class SlideDrawerTouchTest : public SlideDrawerTest {
protected:
    static constexpr float IN_DRAWER = 50;
    static constexpr float IN_CONTENT = 150;

    // Both tiles record the same words, so "click" or "swipe" in the events means that a child got
    // the gesture, and their absence means that the slide drawer kept it.
    SlideDrawerTouchTest() {
        for (Tile* tile : {&content_, &AddChild(START)}) {
            DragJniListener listener;
            listener.onDown = [](auto&&...) {};  // without it, the component takes no drags
            listener.onStart = EventRecorder("swipe");
            tile->SetOnDragCallback(UIComponent::DragMode::BOTH, listener);
            tile->SetOnClickCallback(EventRecorder("click"));
        }
    }
    /// Opens the drawer and taps at `x`. Returns the events.
    std::string TapWhileOpen(float x) { return SwipeWhileOpen(x, /*distance=*/0); }
    /// Opens the drawer and swipes from `x` by `distance`. Returns the events.
    std::string SwipeWhileOpen(float x, float distance) {
        // Open moves the drawer at once, and taking its events here keeps "open" out of the
        // result.
        slideDrawer_->Open();
        Draw();
        TakeEvents();
        touch_.Down({x, 100});
        // The shares count from the start of the swipe, not from the last move: from 150 by -140,
        // the finger goes to 122, 108 and 10. With a distance of 0, the finger stays at `x`, which
        // makes a tap.
        for (const float share : {0.2f, 0.3f, 1.0f}) {
            touch_.Move({x + share * distance, 100});
        }
        touch_.Up();
        // The pressed state must end with the touch, even if the slide drawer and not a child has
        // handled it.
        EXPECT_FALSE(slideDrawer_->IsPressed());
        RunUntilIdle();
        return TakeEvents();
    }
};

// The content has a click listener, but there is no "click" in the events: while a drawer is open,
// the tap belongs to the slide drawer.
TEST_F(SlideDrawerTouchTest, TapOnContentOnlyClosesOpenDrawer) {
    EXPECT_EQ(TapWhileOpen(IN_CONTENT), "middle, close");
}

TEST_F(SlideDrawerTouchTest, SwipeOnContentOnlyClosesOpenDrawer) {
    EXPECT_EQ(SwipeWhileOpen(IN_CONTENT, /*distance=*/-140), "middle, close");
}

// There is no "middle" or "close", so the drawer also stays open.
TEST_F(SlideDrawerTouchTest, TapInOpenDrawerClicksItsChild) {
    EXPECT_EQ(TapWhileOpen(IN_DRAWER), "click");
}

TEST_F(SlideDrawerTouchTest, TapClicksContentWithoutTouchForClose) {
    slideDrawer_->SetTouchForClose(false);
    EXPECT_EQ(TapWhileOpen(IN_CONTENT), "click");
    slideDrawer_->ResetSlideDrawer();
    Draw();
    // Drops what the reset has recorded, so that the last check sees the events of the tap alone.
    TakeEvents();
    touch_.Tap({IN_CONTENT, 100});
    EXPECT_EQ(TakeEvents(), "click") << "while the drawer is closed";
}

TEST_F(SlideDrawerTouchTest, TapOnContentDoesNothingWhileDrawerOpens) {
    // Two ticks start the movement but do not finish it, so the tap comes in the state MIDDLE. It
    // must neither click the content nor turn the movement round. The events are taken without
    // waiting, so "open" has not come yet.
    slideDrawer_->OpenSmoothly();
    Tick();
    Tick();
    touch_.Tap({IN_CONTENT, 100});
    EXPECT_EQ(TakeEvents(), "middle");
}

// A change of direction moves an open START drawer to the other side, and the offset changes its
// sign with it: the content goes from x = 100 to x = -100. The state stays OPEN all the time, so
// no listener may be called.
TEST_F(SlideDrawerTest, DrawerStaysOpenWhenLayoutDirectionChanges) {
    Tile& tile = AddChild(START);
    slideDrawer_->Open();
    EXPECT_EQ(TakeEvents(), "open");
    for (const bool rtl : {true, false}) {
        slideDrawer_->SetLayoutDirection(rtl ? LAYOUT_DIRECTION_RTL : LAYOUT_DIRECTION_LTR);
        Draw();
        EXPECT_EQ(TakeEvents(), "");
        EXPECT_EQ(tile.GetLocationOnScreen(), Point(rtl ? 100 : 0, 0));
        EXPECT_EQ(content_.GetLocationOnScreen(), Point(rtl ? -100 : 100, 0));
    }
}

TEST_F(SlideDrawerTest, AcceptsOnlyDragsThatOpenOrClose) {
    slideDrawer_->SetTouchForClose(false);  // otherwise the content gets no drags
    const struct {
        int layoutDirection;
        Direction side;
        Point opening;  // the direction of a swipe that opens the drawer
    } cases[] = {{LAYOUT_DIRECTION_LTR, START, {1, 0}},  {LAYOUT_DIRECTION_LTR, END, {-1, 0}},
                 {LAYOUT_DIRECTION_RTL, START, {-1, 0}}, {LAYOUT_DIRECTION_RTL, END, {1, 0}},
                 {LAYOUT_DIRECTION_LTR, TOP, {0, 1}},    {LAYOUT_DIRECTION_LTR, BOTTOM, {0, -1}}};
    // Swipes 30 pixels from the middle of the window in three moves, and waits until a drawer that
    // it has moved is at rest.
    const auto swipe = [&](Point offset) {
        touch_.Down({100, 100});
        for (const float length : {10, 20, 30}) {
            touch_.Move({100 + offset.x * length, 100 + offset.y * length});
        }
        touch_.Up();
        RunUntilIdle();
        return TakeEvents();
    };
    for (const auto& [layoutDirection, side, opening] : cases) {
        SCOPED_TRACE(testing::Message() << static_cast<int>(side) << " in " << layoutDirection);
        slideDrawer_->SetLayoutDirection(layoutDirection);
        // Each round has this one drawer, so a swipe against `opening` finds nothing to open on
        // the opposite side. AddChild also draws, which applies the new layout direction.
        Tile& drawerTile = AddChild(side);
        for (Tile* tile : {&content_, &drawerTile}) {
            DragJniListener listener;
            listener.onDown = [](auto&&...) {};  // without it, the tile takes no drags
            listener.onStart = EventRecorder("left to tile");
            tile->SetOnDragCallback(UIComponent::DragMode::BOTH, listener);
        }
        // While the drawer is closed, a swipe away from it has no use for the slide drawer, so the
        // tile must get it. The swipe that opens must start a movement. StartsWith leaves open
        // whether that movement ends open or closed, which depends on distance and speed.
        EXPECT_EQ(swipe(-opening), "left to tile");
        EXPECT_THAT(swipe(opening), testing::StartsWith("middle"));

        // The swipe above may have left the drawer open or closed. Reset and Open give a known
        // state for the opposite check: now the swipe that closes belongs to the slide drawer.
        slideDrawer_->ResetSlideDrawer();
        slideDrawer_->Open(side);
        TakeEvents();
        EXPECT_EQ(swipe(opening), "left to tile");
        EXPECT_THAT(swipe(-opening), testing::StartsWith("middle"));

        // A drawer left here would take part in the drags of the next round.
        slideDrawer_->RemoveComponent(&drawerTile);
        Draw();
        TakeEvents();
    }
}

// The callback is asked before each step. At offset 0 it lets the step of Pull pass, which moves
// the content to 10. It refuses the next one, and the drawer then counts as open at 10 pixels
// instead of 100.
TEST_F(SlideDrawerTest, DrawerIsOpenWhereStepWasRefused) {
    AddChild(START);
    // Refuses each further step once the drawer has begun to move.
    slideDrawer_->AddSlideDisable(
        [](UISlideDrawer* slideDrawer, auto&&...) { return slideDrawer->GetCurrentOffset() > 0; });
    Pull({10, 0});
    slideDrawer_->HandleScrollUpdate(DragUpdate({}, {10, 0}));
    EXPECT_EQ(TakeEvents(), "middle, open");
    EXPECT_EQ(slideDrawer_->GetCurrentOffset(), 10);
}

// In this mode the drawer lies at its open place, x = 200 - 100, as soon as the content moves.
// After a pull of 10 pixels, the content has uncovered just a strip of it.
TEST_F(SlideDrawerTest, ContentUncoversDrawerWithoutAnimation) {
    Tile& tile = AddChild(END);
    slideDrawer_->SetDisplayMode(UISlideDrawer::DisplayMode::NO_ANIMATION);
    Pull({-10, 0});
    Draw();
    EXPECT_EQ(tile.GetLocationOnScreen(), Point(100, 0));
}

TEST_F(SlideDrawerTest, PaddingWithoutAnimationLogsWarning) {
    slideDrawer_->SetDisplayMode(UISlideDrawer::DisplayMode::NO_ANIMATION);
    // The warning does not stop the call: the third argument still becomes the right padding.
    EXPECT_THAT(CaptureLog([&] { slideDrawer_->SetPadding(0, 0, 4, 0); }),
                HasSubstr("not recommended"));
    EXPECT_EQ(slideDrawer_->GetPaddingRight(), 4);
}

// Without animation, an opening drawer goes under the content at once. When it has closed, it must
// go back beyond the right edge, to x = 200.
TEST_F(SlideDrawerTest, ClosedDrawerDoesNotStayUnderContent) {
    Tile& tile = AddChild(END);
    slideDrawer_->SetDisplayMode(UISlideDrawer::DisplayMode::NO_ANIMATION);
    slideDrawer_->OpenSmoothly();
    RunUntilIdle();
    slideDrawer_->CloseSmoothly();
    RunUntilIdle();
    EXPECT_EQ(tile.GetLocationOnScreen(), Point(200, 0));

    // A drag that is refused does not bring the drawer back.
    slideDrawer_->AddSlideDisable([](auto&&...) { return true; });
    // The drag chooses the drawer, but no step is accepted. Choosing alone must not put the tile
    // at its open place, x = 100.
    Pull({-10, 0});
    EXPECT_EQ(tile.GetLocationOnScreen(), Point(200, 0));
}

TEST_F(SlideDrawerTest, CommandOpensDrawerWithAnyThreshold) {
    AddChild(BOTTOM);
    // The threshold counts for a drag that is released, not for a command. With a threshold of 1,
    // a drawer opened by ToggleSmoothly must still arrive.
    slideDrawer_->SetOpenThreshold(1.5f);  // clamped to 1, which no drag exceeds
    EXPECT_TRUE(slideDrawer_->ToggleSmoothly());
    RunUntilIdle();
    EXPECT_EQ(TakeEvents(), "middle, open");
}

TEST_F(SlideDrawerTest, SmallerMaximumDistanceClosesDrawer) {
    AddChild(BOTTOM);
    slideDrawer_->Open();
    TakeEvents();
    // The open drawer is at -100, beyond the new limit of 60, so it closes at once, without a
    // layout. The next Open goes as far as the limit allows.
    slideDrawer_->SetMaximumSlideDistance(60);
    EXPECT_EQ(TakeEvents(), "close");
    slideDrawer_->Open();
    EXPECT_EQ(slideDrawer_->GetCurrentOffset(), -60);
}

/// Resizes a slide drawer while a drawer is open or moving.
class SlideDrawerResizeTest : public SlideDrawerTest {
protected:
    struct Case {
        // GoogleTest finds this function through the type of its argument. PrintToString uses it
        // in Check to name the failing case.
        friend void PrintTo(const Case& each, std::ostream* out) {
            *out << "side " << static_cast<int>(each.side) << (each.rtl ? ", RTL" : "");
        }

        Direction side;
        bool rtl;
        Point drawerSize;
        std::optional<Area> place = {};  // of the drawer in the end; empty if it closes
    };

    void OpenPartly(Direction side) {
        slideDrawer_->OpenSmoothly(side);
        // The drawer must still be in the state MIDDLE afterwards, since ResizeAndCheck derives
        // the expected events from it. RunUntilIdle would finish the opening.
        for (int i = 0; i < 25; ++i) {  // not long enough to open it fully
            Tick();
        }
    }
    void PullOpen(Direction side) {
        // Needs the layout direction of the case to be set already. START opens towards the end of
        // the line, which is the left in RTL. The 80 pixels exceed a quarter of the distance in
        // each case, 25 of 100 or 50 of 200, so a release opens the drawer.
        const int toEnd = slideDrawer_->IsLayoutRtl() ? -80 : 80;
        const Point steps[] = {{toEnd, 0}, {0, 80}, {-toEnd, 0}, {0, -80}};  // for each side
        Pull(steps[static_cast<int>(side)]);
    }

    /// Runs the case with each display mode, for a drawer that is open, opens or is dragged.
    void Check(const Case& each, Point newSize) {
        using enum UISlideDrawer::DisplayMode;
        const std::pair<const char*, std::function<void()>> openings[] = {
            {"open", [&] { slideDrawer_->Open(each.side); }},
            {"opens", [&] { OpenPartly(each.side); }},
            {"dragged", [&] { PullOpen(each.side); }},
        };
        // Each case runs six times, with three ways to open and two display modes. Direction, mode
        // and size must be set and drawn before open(), because the distance that a drawer slides
        // comes from the layout.
        for (const auto& [name, open] : openings) {
            for (const auto mode : {WITH_ANIMATION, NO_ANIMATION}) {
                SCOPED_TRACE(testing::PrintToString(each) + " " + name + " mode " +
                             std::to_string(static_cast<int>(mode)));
                slideDrawer_->SetLayoutDirection(each.rtl ? LAYOUT_DIRECTION_RTL
                                                          : LAYOUT_DIRECTION_LTR);
                slideDrawer_->SetDisplayMode(mode);
                Tile& tile = AddChild(each.side);
                tile.SetWidth(each.drawerSize.x);
                tile.SetHeight(each.drawerSize.y);
                Draw();
                open();
                ResizeAndCheck(each, newSize, tile);

                // Restores the window of 200 x 200 without this drawer, so that the runs do not
                // depend on each other. Removing an open drawer closes it, and TakeEvents drops
                // that event.
                slideDrawer_->RemoveComponent(&tile);
                slideDrawer_->SetWidth(200);
                slideDrawer_->SetHeight(200);
                Draw();
                TakeEvents();
            }
        }
    }

private:
    void ResizeAndCheck(const Case& each, Point newSize, const Tile& tile) {
        TakeEvents();
        // Read before the resize, which may end the movement or close the drawer.
        const bool isMoving = slideDrawer_->GetDrawerState() == State::MIDDLE;
        slideDrawer_->SetWidth(newSize.x);
        slideDrawer_->SetHeight(newSize.y);
        Draw();
        // Ends the drag of the "dragged" runs. In the other two there is no drag to end, and the
        // call must not disturb the drawer. It then waits for the movement to finish.
        Release();
        if (!each.place) {
            // The drawer closes without a movement, so there is no "middle" before "close".
            EXPECT_EQ(TakeEvents(), "close");
            EXPECT_EQ(slideDrawer_->GetSlideDirection(), NONE);
            return;
        }
        // The "middle" of a moving drawer was dropped above, so just "open" is left. A drawer that
        // was already open keeps its state through the resize and reports nothing.
        EXPECT_EQ(TakeEvents(), isMoving ? "open" : "");
        EXPECT_EQ(slideDrawer_->GetSlideDirection(), each.side);
        const Point corner = tile.GetLocationOnScreen();
        EXPECT_EQ((Area{corner.x, corner.y, tile.GetWidth(), tile.GetHeight()}), *each.place);
    }
};

TEST_F(SlideDrawerResizeTest, DrawerOpensFullyWhenHeightShrinks) {
    // The places follow from the new size of 200 x 120: the drawer of 100 pixels at the bottom
    // starts at y = 120 - 100 = 20, and a drawer that matches its parent shrinks to 120. A drawer
    // on the right stays at x = 200 - 100.
    const Case cases[] = {
        {START, /*rtl=*/false, {100, MATCH_PARENT}, Area{0, 0, 100, 120}},
        {START, /*rtl=*/true, {100, MATCH_PARENT}, Area{100, 0, 100, 120}},
        {END, /*rtl=*/false, {100, MATCH_PARENT}, Area{100, 0, 100, 120}},
        {END, /*rtl=*/true, {100, MATCH_PARENT}, Area{0, 0, 100, 120}},
        {TOP, /*rtl=*/false, {MATCH_PARENT, 100}, Area{0, 0, 200, 100}},
        {BOTTOM, /*rtl=*/false, {MATCH_PARENT, 100}, Area{0, 20, 200, 100}},
        {TOP, /*rtl=*/false, {MATCH_PARENT, MATCH_PARENT}, Area{0, 0, 200, 120}},
        {BOTTOM, /*rtl=*/false, {MATCH_PARENT, MATCH_PARENT}, Area{0, 0, 200, 120}},
    };
    for (const Case& each : cases) {
        Check(each, /*newSize=*/{200, 120});
    }
}

TEST_F(SlideDrawerResizeTest, DrawerClosesWhenWidthShrinks) {
    // No case has a place, so each drawer is expected to close, even one whose own size does not
    // depend on the width. In the test above, a change of the height keeps the drawer open.
    const Case cases[] = {
        {TOP, /*rtl=*/true, {60, 100}},
        {BOTTOM, /*rtl=*/false, {MATCH_PARENT, 100}},
        {START, /*rtl=*/false, {100, MATCH_PARENT}},
        {END, /*rtl=*/true, {100, MATCH_PARENT}},
    };
    for (const Case& each : cases) {
        Check(each, /*newSize=*/{150, 200});
    }
}

TEST_F(SlideDrawerTest, OversizedDrawerStaysInViewWhenHeightChanges) {
    using enum UISlideDrawer::DisplayMode;
    slideDrawer_->SetMaximumSlideDistance(80);
    for (const Direction side : {TOP, BOTTOM}) {
        Tile& tile = AddChild(side);
        tile.SetHeight(MATCH_PARENT);
        for (const auto mode : {NO_ANIMATION, WITH_ANIMATION}) {
            slideDrawer_->SetDisplayMode(mode);
            Draw();
            slideDrawer_->Open(side);
            for (const int height : {120, 200}) {
                slideDrawer_->SetHeight(height);
                Draw();
                // The drawer is as high as the window, but just 80 pixels of it may show. At the
                // top it starts at y = 0. At the bottom, y = height - 80 gives 40 for a height of
                // 120 and 120 for a height of 200.
                EXPECT_EQ(tile.GetLocationOnScreen().y, side == TOP ? 0 : height - 80) << int(mode);
            }
        }
        // Needed before the next side, because Open is refused while another drawer is open.
        slideDrawer_->Close();
    }
}

TEST_F(SlideDrawerTest, DragOpensDrawerThatShrinksMeanwhile) {
    AddChild(TOP).SetHeight(MATCH_PARENT);
    for (const bool flings : {false, true}) {
        slideDrawer_->SetHeight(200);
        Draw();
        // The content is 150 pixels down when the height shrinks to 120, so it is beyond the new
        // open place. The movement must come back to end at 120, with no further event for the
        // change.
        Pull({0, 150});
        if (flings) {
            slideDrawer_->HandleScrollEnd(DragEnd({0, 900}));
            Tick();
        }

        slideDrawer_->SetHeight(120);
        Draw();
        // The drag of the fling has ended already, so this branch just waits.
        if (flings) {
            RunUntilIdle();
        } else {
            Release();
        }
        EXPECT_EQ(TakeEvents(), "middle, open");
        EXPECT_EQ(slideDrawer_->GetCurrentOffset(), 120);
        slideDrawer_->Close();
        TakeEvents();
    }
}

TEST_F(SlideDrawerTest, RefusedCommandsLogReason) {
    // Checks both signs of a refusal: the command returns false, and the log gives the reason.
    const auto refuses = [](const auto& command, const char* reason) {
        EXPECT_THAT(CaptureLog([&] { EXPECT_FALSE(command()); }), HasSubstr(reason));
    };
    refuses([&] { return slideDrawer_->Open(); }, "there isn't any optional components");
    AddChild(START);
    AddChild(END);
    // With two drawers, a command without a side cannot choose one.
    refuses([&] { return slideDrawer_->Open(); }, "on more then 2 directions");
    refuses([&] { return slideDrawer_->Open(TOP); }, "the distance is 0");
    refuses([&] { return slideDrawer_->Open(Direction{4}); }, "Unreachable code");  // no side
    refuses([&] { return slideDrawer_->OpenSmoothly(-5); }, "Incorrect interval value (-5)");
    refuses([&] { return slideDrawer_->Close(); }, "state isn't OPEN");
    // A duration of 0 opens without a movement, so the events below begin with "open" and not with
    // "middle". CloseSmoothly then adds "middle" at once, before any frame. The refused commands
    // add nothing.
    slideDrawer_->OpenSmoothly(START, /*ms=*/0);  // opens at once
    refuses([&] { return slideDrawer_->OpenSmoothly(-5); }, "state isn't CLOSE");
    refuses([&] { return slideDrawer_->Close(END); }, "open in another direction");
    slideDrawer_->CloseSmoothly();
    refuses([&] { return slideDrawer_->Toggle(); }, "in MIDDLE state");
    EXPECT_EQ(TakeEvents(), "open, middle");
}

TEST_F(SlideDrawerTest, OpenIsRefusedWhileAnotherDrawerIsOpen) {
    AddChild(START);
    AddChild(END);
    for (const bool isLayoutPending : {false, true}) {
        slideDrawer_->Open(START);
        if (isLayoutPending) {
            slideDrawer_->AddComponent(&Make<Tile>());  // the next layout closes the drawer
        }
        // The pending layout will close START, but until then the drawer counts as open. The
        // command must be refused and not planned for later: after the layout, no drawer is open,
        // not even END.
        EXPECT_THAT(CaptureLog([&] { EXPECT_FALSE(slideDrawer_->Open(END)); }),
                    HasSubstr("the current state isn't CLOSE"));
        RunUntilIdle();
        EXPECT_EQ(slideDrawer_->GetSlideDirection(), isLayoutPending ? NONE : START);
        slideDrawer_->Close();
    }
}

TEST_F(SlideDrawerTest, CommandsOutsideScenePlanOpening) {
    AddChild(TOP);
    // Outside a scene, the commands change a plan that the next layout carries out. Each line
    // depends on the plan that the lines before it have left.
    root_.RemoveComponent(slideDrawer_.get());
    EXPECT_FALSE(slideDrawer_->Close());      // nothing is planned
    EXPECT_FALSE(slideDrawer_->Open(START));  // there is no such drawer
    EXPECT_TRUE(slideDrawer_->Open());
    EXPECT_FALSE(slideDrawer_->Open(TOP));  // planned already
    EXPECT_TRUE(slideDrawer_->Toggle());    // cancels the plan
    EXPECT_TRUE(slideDrawer_->OpenSmoothly(TOP));
    EXPECT_FALSE(slideDrawer_->Close(END));  // another drawer is planned
    root_.AddComponent(slideDrawer_.get());
    Draw();
    // The plan was made with OpenSmoothly, but the first layout in the scene opens the drawer at
    // once, without "middle".
    EXPECT_EQ(TakeEvents(), "open");
    EXPECT_EQ(slideDrawer_->GetCurrentOffset(), 100);
}

TEST_F(SlideDrawerTest, CloseAlsoDropsPlannedOpening) {
    AddChild(START);
    for (const bool isRemoved : {false, true}) {
        SCOPED_TRACE(isRemoved);
        slideDrawer_->Open();
        if (isRemoved) {
            root_.RemoveComponent(slideDrawer_.get());
        }
        // Plans an opening although the drawer is open already. Close must both close the drawer
        // and drop the plan, or the next layout would open it again.
        slideDrawer_->OpenAtStartUp(static_cast<int>(START));  // as a style does

        EXPECT_TRUE(slideDrawer_->Close());
        EXPECT_EQ(slideDrawer_->GetDrawerState(), State::CLOSE);

        if (isRemoved) {
            root_.AddComponent(slideDrawer_.get());
        }
        // Forces a layout, in which a plan that is left over would take effect.
        slideDrawer_->RequestLayout();
        RunUntilIdle();
        EXPECT_EQ(slideDrawer_->GetCurrentOffset(), 0);
    }
}

TEST_F(SlideDrawerTest, CloseWithNothingToCloseCancelsPlannedOpening) {
    AddChild(START);
    AddChild(END);
    // The first run finishes a movement. The second one runs a fresh layout, which would carry out
    // an opening that is still planned.
    const auto expectAllClosed = [this] {
        RunUntilIdle();
        slideDrawer_->RequestLayout();
        RunUntilIdle();
        EXPECT_EQ(slideDrawer_->GetCurrentOffset(), 0);
    };
    slideDrawer_->Open(START);
    slideDrawer_->CloseSmoothly();
    slideDrawer_->OpenAtStartUp(static_cast<int>(START));
    // While the drawer moves, CloseSmoothly is normally refused. Here it returns true because it
    // has a planned opening to cancel.
    EXPECT_TRUE(slideDrawer_->CloseSmoothly());  // the drawer is closing already
    expectAllClosed();

    slideDrawer_->Open(START);
    root_.RemoveComponent(slideDrawer_.get());
    slideDrawer_->OpenAtStartUp(static_cast<int>(END));
    EXPECT_TRUE(slideDrawer_->Close(END));   // only START is open
    root_.AddComponent(slideDrawer_.get());  // the first layout in a scene closes START
    expectAllClosed();
}

TEST_F(SlideDrawerTest, DragAlsoDropsPlannedOpening) {
    AddChild(START);
    slideDrawer_->Open();
    slideDrawer_->OpenAtStartUp(static_cast<int>(START));  // as a style does
    // Moves the open drawer from 100 back to 0 by hand. That counts as closing, so the planned
    // opening must go too.
    Pull({-100, 0});
    Release();
    EXPECT_EQ(slideDrawer_->GetDrawerState(), State::CLOSE);

    slideDrawer_->RequestLayout();
    RunUntilIdle();
    EXPECT_EQ(slideDrawer_->GetDrawerState(), State::CLOSE);
}

TEST_F(SlideDrawerTest, CloseEndsMovementButCloseSmoothlyIsRefused) {
    AddChild(START);
    // The three ways leave the drawer open, opening by command, and opening after a release: 50
    // pixels are beyond the threshold of 25, so the last one goes on by itself.
    const std::function<void()> openings[] = {[&] { slideDrawer_->Open(); },
                                              [&] {
                                                  slideDrawer_->OpenSmoothly();
                                                  Draw();
                                              },
                                              [&] {
                                                  Pull({50, 0});
                                                  slideDrawer_->HandleScrollEnd({});
                                                  Draw();
                                              }};
    for (const auto& open : openings) {
        for (const bool isRemoved : {false, true}) {  // a list removes a row that it recycles
            SCOPED_TRACE(testing::Message() << &open - openings << isRemoved);
            open();
            if (isRemoved) {
                root_.RemoveComponent(slideDrawer_.get());
            } else if (slideDrawer_->GetDrawerState() == State::MIDDLE) {
                // CloseSmoothly must leave a moving drawer as it is, while Close below ends the
                // movement at once.
                EXPECT_THAT(CaptureLog([&] { EXPECT_FALSE(slideDrawer_->CloseSmoothly()); }),
                            HasSubstr("the current state isn't OPEN"));
                EXPECT_EQ(slideDrawer_->GetDrawerState(), State::MIDDLE);
            }
            EXPECT_TRUE(slideDrawer_->Close());
            EXPECT_EQ(slideDrawer_->GetDrawerState(), State::CLOSE);
            if (isRemoved) {
                root_.AddComponent(slideDrawer_.get());
            }
            // Neither the movement that was cut off nor a plan may move the drawer after Close.
            RunUntilIdle();
            EXPECT_EQ(slideDrawer_->GetCurrentOffset(), 0);
        }
    }
}

TEST_F(SlideDrawerTest, NewDrawerOpensInNextLayout) {
    const std::function<bool()> commands[] = {
        [&] { return slideDrawer_->Open(); },
        [&] { return slideDrawer_->OpenSmoothly(START); },
        [&] { return slideDrawer_->Toggle(); },
    };
    // Makes a new tile for each round. It can take the focus in touch mode, which the test uses to
    // see whether its drawer counts as closed.
    const auto makeDrawer = [&] {
        const UISlideDrawerConfig config(100, MATCH_PARENT, START);
        Tile& tile = Make<Tile>();
        tile.SetLayoutConfig(&config);
        tile.SetFocusableInTouchMode(true);
        return &tile;
    };
    for (const auto& command : commands) {
        for (const bool isNew : {false, true}) {  // whether slideDrawer_ itself is new in the scene
            SCOPED_TRACE(testing::Message() << &command - commands << isNew);
            Tile* tile = makeDrawer();
            // In both branches nothing is drawn after the tile is added, so the drawer has no size
            // yet when the command comes. The command must plan the opening instead of refusing it
            // for a distance of 0.
            if (isNew) {
                root_.RemoveComponent(slideDrawer_.get());
                slideDrawer_->AddComponent(tile);
                root_.AddComponent(slideDrawer_.get());
            } else {
                slideDrawer_->AddComponent(tile);
            }

            EXPECT_TRUE(command());
            // Close cancels the opening that the command has planned.
            EXPECT_TRUE(slideDrawer_->Close());
            EXPECT_FALSE(tile->RequestFocus());

            EXPECT_TRUE(command());
            // A planned opening already lets the child have the focus, so an application can ask
            // for it right after the command, before the layout.
            EXPECT_TRUE(tile->RequestFocus());

            RunUntilIdle();
            EXPECT_TRUE(tile->IsFocused());
            EXPECT_EQ(slideDrawer_->GetDrawerState(), State::OPEN);
            EXPECT_EQ(slideDrawer_->GetCurrentOffset(), 100);

            slideDrawer_->RemoveComponent(tile);
            RunUntilIdle();
            // The slide drawer is in the scene when the command comes, so a planned OpenSmoothly
            // still moves and reports "middle". The "close" comes from removing the tile.
            const bool isSmooth = &command == &commands[1];
            EXPECT_EQ(TakeEvents(), isSmooth ? "middle, open, close" : "open, close");
        }
    }
}

TEST_F(SlideDrawerTest, EmptyDrawerCanOpenAsSoonAsFilled) {
    for (const Direction side : {START, BOTTOM}) {
        const UISlideDrawerConfig config(MATCH_CONTENT, MATCH_CONTENT, side);
        auto& menu = Make<UIDirectionalLayout>();
        menu.SetLayoutConfig(&config);
        slideDrawer_->AddComponent(&menu);
        Draw();
        // The menu takes the size of its content and is empty, so there is no distance to slide.
        EXPECT_FALSE(slideDrawer_->Open(side));

        Tile& tile = Make<Tile>();
        tile.SetWidth(50);
        tile.SetHeight(50);
        tile.SetFocusableInTouchMode(true);
        menu.AddComponent(&tile);
        // The command comes before the layout that gives the menu its 50 pixels, and is accepted
        // all the same. In the second round the drawer START is still there, so the side must be
        // named.
        EXPECT_TRUE(side == START ? slideDrawer_->OpenSmoothly() : slideDrawer_->Open(side));
        EXPECT_TRUE(tile.RequestFocus());
        RunUntilIdle();
        EXPECT_EQ(slideDrawer_->GetSlideDirection(), side);
        EXPECT_EQ(std::abs(slideDrawer_->GetCurrentOffset()), 50);
        EXPECT_TRUE(tile.IsFocused());
        slideDrawer_->Close();
    }
}

TEST_F(SlideDrawerTest, ChildMovesToSideOfNewConfiguration) {
    Tile& tile = AddChild(TOP);
    // Sets a new configuration on a child that is already added, and returns the parent where the
    // child is then.
    const auto setDirection = [&](Direction side) {
        const UISlideDrawerConfig config(10, 10, side);
        tile.SetLayoutConfig(&config);
        return tile.GetParent();
    };
    // The drag mode follows the sides that have children: TOP alone allows vertical drags, and the
    // move to END makes them horizontal.
    EXPECT_EQ(slideDrawer_->GetDragMode(), UIComponent::DragMode::VERTICAL);
    // The first children of the slide drawer are its four drawers, in the order of Direction.
    EXPECT_EQ(setDirection(TOP), slideDrawer_->GetChildAt(1));
    EXPECT_EQ(setDirection(END), slideDrawer_->GetChildAt(2));
    EXPECT_EQ(slideDrawer_->GetDragMode(), UIComponent::DragMode::HORIZONTAL);
    EXPECT_EQ(setDirection(Direction{9}), content_.GetParent());  // no side: the content

    EXPECT_TRUE(slideDrawer_->RemoveComponent(&tile));
    root_.AddComponent(&tile);
    EXPECT_EQ(setDirection(START), &root_);  // a removed child stays with its new parent
    slideDrawer_.reset();                    // the tile still has its listener
    EXPECT_EQ(setDirection(START), &root_);
}

TEST_F(SlideDrawerTest, BringChildToFrontKeepsTouchAndOpenDrawer) {
    Tile& tile = AddChild(START);
    // A second child in the same drawer, so that bringing the first one to the front changes the
    // order.
    AddChild(START);
    slideDrawer_->Open(START);
    RunUntilIdle();
    tile.SetOnClickCallback(EventRecorder("click"));
    TakeEvents();

    touch_.Down({10, 10});
    // The order changes between the down and the up of one touch. The touch must still end as a
    // click, and no "close" may show that the drawer has reacted to the change.
    slideDrawer_->BringChildToFront(&tile);
    RunUntilIdle();
    touch_.Up();
    EXPECT_EQ(TakeEvents(), "click");
    EXPECT_EQ(tile.GetParent()->GetChildAt(1), &tile);  // the last child is in front
}

TEST_F(SlideDrawerTest, ResizedOrReaddedChildKeepsSide) {
    Tile& tile = AddChild(END);
    tile.SetWidth(80);
    EXPECT_EQ(tile.GetParent(), slideDrawer_->GetChildAt(2));  // the drawer on the side END

    slideDrawer_->RemoveComponent(&tile);
    // The tile gets no new configuration, so the side END and the width of 80 must have survived
    // the removal.
    slideDrawer_->AddComponent(&tile);
    Draw();
    EXPECT_EQ(slideDrawer_->GetSlideDistance(END), 80);
}

/// Returns whether the tile lies on the left or right of the window of 200 pixels.
bool IsBesideWindow(const Tile& tile) {
    // A tile that just touches an edge is outside: x = 200 on the right, or x = -100 with a width
    // of 100 on the left.
    const int x = tile.GetLocationOnScreen().x;
    return x >= 200 || x + tile.GetWidth() <= 0;
}

TEST_F(SlideDrawerTest, ClosedDrawerStaysOutOfViewWhenOpenOneChangesSides) {
    AddChild(START);
    Tile& end = AddChild(END);
    slideDrawer_->Open(START);
    // START moves to the right side, where END was waiting out of view. END must change to the
    // left side without showing in the window.
    slideDrawer_->SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    Draw();
    EXPECT_TRUE(IsBesideWindow(end));
}

TEST_F(SlideDrawerTest, ClosedDrawersStayOutOfViewWhenTheyGrow) {
    AddChild(BOTTOM);
    Tile& start = AddChild(START);
    Tile& end = AddChild(END);
    slideDrawer_->SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    Draw();
    slideDrawer_->Open(BOTTOM);
    // In RTL, END waits on the left. If it stayed at x = -100 and grew to 150 pixels, 50 of them
    // would show, so its place must follow its width.
    start.SetWidth(150);
    end.SetWidth(150);
    Draw();
    EXPECT_TRUE(IsBesideWindow(start) && IsBesideWindow(end));
}

TEST_F(SlideDrawerTest, DrawerStaysOpenUntilEmpty) {
    Tile& tile = AddChild(START);
    slideDrawer_->Open();
    slideDrawer_->SetMaximumSlideDistance(UINT_MAX);  // no limit
    // A layout that changes no size must leave the open drawer and the shifted content in place.
    content_.RequestLayout();
    Draw();
    EXPECT_EQ(TakeEvents(), "open");
    EXPECT_EQ(content_.GetLocationOnScreen().x, 100);

    tile.SetWidth(60);
    Draw();
    EXPECT_EQ(TakeEvents(), "");
    EXPECT_EQ(content_.GetLocationOnScreen().x, 60);

    // Goes through the parent of the tile and not through slideDrawer_, so the slide drawer must
    // notice by itself that the open drawer is empty.
    tile.GetParent()->RemoveComponent(&tile);  // the destructor of a child does this too
    Draw();
    EXPECT_EQ(TakeEvents(), "close");
}

TEST_F(SlideDrawerTest, GrowingDrawerIsFullyShown) {
    using enum UISlideDrawer::DisplayMode;
    for (const auto& [side, sign] : {std::pair{START, 1}, {END, -1}}) {
        Tile& tile = AddChild(side);
        for (const auto mode : {WITH_ANIMATION, NO_ANIMATION}) {
            for (const bool isMoving : {false, true}) {
                SCOPED_TRACE(testing::Message() << sign << (mode == NO_ANIMATION) << isMoving);
                slideDrawer_->SetDisplayMode(mode);
                slideDrawer_->ResetSlideDrawer();
                tile.SetWidth(100);
                Draw();
                if (isMoving) {
                    // The 60 pixels are more than a quarter of the distance both before and after
                    // the drawer grows, 25 and 37.5, so the release below opens it.
                    Pull({sign * 60, 0});
                } else {
                    slideDrawer_->Open(side);
                }

                tile.SetWidth(150);
                Draw();
                Release();
                EXPECT_EQ(slideDrawer_->GetSlideDirection(), side);
                EXPECT_EQ(slideDrawer_->GetCurrentOffset(), sign * 150);
                // A drawer of 150 pixels on the right is fully shown at x = 200 - 150 = 50.
                EXPECT_EQ(tile.GetLocationOnScreen().x, sign > 0 ? 0 : 50);
            }
        }
    }
}

TEST_F(SlideDrawerTest, DragModeForgetsSideOfDestroyedChild) {
    AddChild(START);
    auto top = std::make_unique<Tile>();
    const UISlideDrawerConfig config(10, 10, TOP);
    top->SetLayoutConfig(&config);
    slideDrawer_->AddComponent(top.get());
    EXPECT_EQ(slideDrawer_->GetDragMode(), UIComponent::DragMode::BOTH);
    // The child is destroyed without a call of RemoveComponent by the test. The drag mode must
    // lose the vertical axis with it.
    top.reset();
    EXPECT_EQ(slideDrawer_->GetDragMode(), UIComponent::DragMode::HORIZONTAL);
}

TEST_F(SlideDrawerTest, OnlyOpenDrawerCanHaveFocus) {
    Tile& start = AddChild(START);
    Tile& end = AddChild(END);
    Tile& top = AddChild(TOP);
    for (Tile* tile : {&content_, &start, &end, &top}) {
        tile->SetFocusableInTouchMode(true);
    }
    Paint(start, SK_ColorRED);
    ASSERT_TRUE(content_.RequestFocus());
    const auto findNext = [&] { return content_.FindNextFocus(UIComponent::FOCUS_NEXT); };
    // Closed drawers are no targets for the search, so the content has no next component, although
    // three drawers have a focusable tile.
    EXPECT_EQ(findNext(), nullptr);
    EXPECT_EQ(slideDrawer_->FindNextFocus(UIComponent::FOCUS_IN), &content_);

    // Hiding and showing the whole component does not let a closed drawer have the focus.
    slideDrawer_->SetVisibility(UIComponent::INVISIBLE);
    slideDrawer_->SetVisibility(UIComponent::VISIBLE);
    EXPECT_FALSE(start.RequestFocus());

    for (const bool smoothly : {false, true}) {
        if (smoothly) {
            slideDrawer_->OpenSmoothly(START);
        } else {
            slideDrawer_->Open(START);
        }
        RunUntilIdle();
        Draw();
        // The point lies in the drawer at the start, so its color shows that the open drawer is
        // also drawn.
        EXPECT_EQ(received.At(50, 100), SK_ColorRED);
        EXPECT_FALSE(end.RequestFocus());
        EXPECT_TRUE(start.RequestFocus());

        if (smoothly) {
            slideDrawer_->CloseSmoothly();
        } else {
            slideDrawer_->Close();
        }
        RunUntilIdle();
        EXPECT_FALSE(start.IsFocused());
    }
}

TEST_F(SlideDrawerTest, ClosingDrawerLosesFocusBeforeItIsClosed) {
    auto& page = Make<UIComponentContainer>();
    page.SetWidth(200);
    page.SetHeight(200);
    slideDrawer_->AddComponent(&page);
    // The page takes the place of the default content, so that a button inside it can be the start
    // of the focus search.
    slideDrawer_->RemoveComponent(&content_);
    Tile& button = Add<Tile>(page, {120, 0, 40, 40});
    Tile& entry = AddChild(START);
    for (Tile* each : {&button, &entry}) {
        each->SetFocusableInTouchMode(true);
    }
    const std::function<void()> closings[] = {
        [&] { slideDrawer_->CloseSmoothly(); },
        [&] {
            touch_.Tap({150, 100});
        },
        [&] {
            // Leaves 10 of the 100 pixels, less than the threshold of 25, so the drawer closes
            // when the drag ends.
            Pull({-90, 0});
            slideDrawer_->HandleScrollEnd(DragEnd({}));
        },
    };
    for (const auto& close : closings) {
        slideDrawer_->Open(START);
        ASSERT_TRUE(entry.RequestFocus());

        close();
        // Two frames start the closing but do not finish it. The entry must lose the focus during
        // the movement, not at its end.
        Draw();
        Draw();
        EXPECT_EQ(slideDrawer_->GetDrawerState(), State::MIDDLE);  // still closing
        EXPECT_FALSE(entry.IsFocused());
        EXPECT_EQ(button.FindNextFocus(UIComponent::FOCUS_NEXT), nullptr);  // not the entry

        RunUntilIdle();
        EXPECT_EQ(slideDrawer_->GetDrawerState(), State::CLOSE);
        EXPECT_FALSE(entry.IsFocused());
    }
}

TEST_F(SlideDrawerTest, TabSkipsContentPushedOutOfView) {
    auto& page = Make<UIComponentContainer>();
    page.SetWidth(200);
    page.SetHeight(200);
    slideDrawer_->AddComponent(&page);
    slideDrawer_->RemoveComponent(&content_);
    // The positions are chosen for a shift of 100 pixels: the middle button, from 80 to 120, stays
    // partly in the window of 200 pixels with either drawer open, while one of the outer buttons
    // leaves it.
    const std::array buttons{&Add<Tile>(page, {0, 0, 40, 40}), &Add<Tile>(page, {80, 0, 40, 40}),
                             &Add<Tile>(page, {160, 0, 40, 40})};
    const std::array tiles{&AddChild(START), &AddChild(END)};
    for (Tile* each : {buttons[0], buttons[1], buttons[2], tiles[0], tiles[1]}) {
        each->SetFocusableInTouchMode(true);
    }
    // Returns the components that Tab visits, from the middle button on.
    const auto tabOrder = [&] {
        std::vector<UIComponent*> seen{buttons[1]};
        // The search wraps around at the end, so the loop stops when it is back at the middle
        // button, or when nothing is found.
        while (UIComponent* next = seen.back()->FindNextFocus(UIComponent::FOCUS_NEXT)) {
            if (next == buttons[1]) {
                break;
            }
            seen.push_back(next);
        }
        return seen;
    };
    using testing::ElementsAre;
    EXPECT_THAT(tabOrder(), ElementsAre(buttons[1], buttons[2], buttons[0]));

    // The drawer pushes the last button out of the window.
    slideDrawer_->Open(START);
    // The buttons are now at x = 100, 180 and 260. The last one is outside, and the tile of the
    // drawer takes its turn in the order.
    EXPECT_THAT(tabOrder(), ElementsAre(buttons[1], tiles[0], buttons[0]));
    slideDrawer_->Close();

    // The drawer on the other side pushes the first button out.
    slideDrawer_->Open(END);
    // The buttons are now at x = -100, -20 and 60, so the first one is outside.
    EXPECT_THAT(tabOrder(), ElementsAre(buttons[1], buttons[2], tiles[1]));
}

TEST_F(SlideDrawerTest, TabReachesAllRowsOfScrollViewBesideOpenDrawer) {
    auto& view = Make<UIScrollView>();
    view.SetWidth(200);
    view.SetHeight(200);
    // The page is twice as high as the view, so the view can scroll rows into sight. That is why
    // these rows must stay reachable, unlike the button that is pushed out in the test above.
    auto& page = Add<UIComponentContainer>(view, {0, 0, 200, 400});
    slideDrawer_->AddComponent(&view);
    slideDrawer_->RemoveComponent(&content_);
    // The drawer pushes the second row out of the window. The third is out of view anyway.
    const std::array rows{&Add<Tile>(page, {0, 0, 40, 40}), &Add<Tile>(page, {0, 150, 40, 40}),
                          &Add<Tile>(page, {0, 300, 40, 40})};
    for (Tile* row : rows) {
        row->SetFocusableInTouchMode(true);
    }
    AddChild(TOP);
    slideDrawer_->Open(TOP);
    // With the drawer open, the rows are at y = 100, 250 and 400, so the second and the third lie
    // below the window of 200 pixels.
    EXPECT_EQ(rows[0]->FindNextFocus(UIComponent::FOCUS_NEXT), rows[1]);
    EXPECT_EQ(rows[1]->FindNextFocus(UIComponent::FOCUS_NEXT), rows[2]);
}

TEST_F(SlideDrawerTest, ListenerMayCloseDrawerThatHasOpened) {
    AddChild(START);
    // The fixture has added its recorder first, so "open" is recorded before this listener starts
    // the next movement. That movement must run to its end, although it begins while the last step
    // of the first one is still being handled.
    slideDrawer_->AddOnOpenCallback(
        [](UISlideDrawer* slideDrawer, Direction) { slideDrawer->CloseSmoothly(); });
    slideDrawer_->OpenSmoothly();
    RunUntilIdle();
    EXPECT_EQ(TakeEvents(), "middle, open, middle, close");
}

TEST_F(SlideDrawerTest, ListenerMayReleaseSlideDrawerDuringMovement) {
    AddChild(START);
    // Destroys the slide drawer from inside a step of its own movement. Nothing may go on with the
    // destroyed object after the listener returns, and the content must be left without a parent.
    slideDrawer_->AddOnSlideChangeCallback([&](auto...) { slideDrawer_.reset(); });
    slideDrawer_->OpenSmoothly();
    RunUntilIdle();
    EXPECT_EQ(content_.GetParent(), nullptr);
}

}  // namespace
}  // namespace KIVO::QOR
