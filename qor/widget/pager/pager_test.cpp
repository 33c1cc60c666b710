/*
 * Runs a page slider, the indicator that shows its current page, and a page flipper inside a
 * simulated window, and checks what they draw, report and focus. The slider fixtures are their own
 * page providers: they create or hand out a page when the slider asks for one. In the first slider
 * fixture the colour and the id of a page give its position, and the calls of the slider are noted
 * as text. A test then moves the simulated time by frames, sends touches, keys or wheel steps, and
 * compares pixels, noted calls or focus. Noted calls pile up until TakeEvents, so a test drops the
 * earlier ones before the step it checks.
 */
#include <algorithm>
#include <chrono>
#include <cmath>
#include <map>
#include <random>
#include <tuple>

#include "base/call_if_set.h"
#include "base/logger.h"
#include "qor/animation/view_property_animator.h"
#include "qor/component/ui_floating_layout_config.h"
#include "qor/event/key_codes.h"
#include "qor/event/key_event.h"
#include "qor/event/mouse_event.h"
#include "qor/event/rotation_event.h"
#include "qor/layout/table/ui_table_layout.h"
#include "qor/layout/ui_adaptive_box_layout.h"
#include "qor/layout/ui_dependent_layout.h"
#include "qor/layout/ui_directional_layout.h"
#include "qor/widget/pager/ui_page_flipper.h"
#include "qor/widget/pager/ui_page_slider_indicator.h"
#include "qor/widget/scroll/ui_scroll_view.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "testing/capture_log.h"
#include "testing/fixed_pages.h"
#include "testing/input_fixture.h"
#include "testing/lists_of.h"
#include "testing/mouse_wheel.h"

namespace KIVO::QOR {
namespace {

using std::to_string;
using testing::HasSubstr;
using testing::Not;
using namespace std::chrono_literals;

// The width and the height of the slider in pixels. Half a page is therefore 100, and the drags in
// the tests are chosen around that number.
constexpr int PAGE = 200;

/// A slider that fills the window, with ten pages. The red value of a page's colour is its
/// position.
///
/// TakeEvents returns what the slider has called: "+3" and "-3" when page 3 was created and
/// removed, "page 3" when it was selected, and "state 1" when the scroll state has changed. The
/// states are 0 (idle), 1 (dragging) and 2 (settling).
class PageSliderTest : public InputFixture,
                       public UIPageSliderProvider,
                       public UIPageSlider::UIPageChangeListener {
protected:
    /// Counts the calls of the slider, its holder and its pages.
    struct Work {
        int measured;
        int laidOut;
        int drawn;
    };
    // Static, because the draw task of a page and the Counted classes have no pointer to the
    // fixture. The numbers thus carry over from one test to the next, and a test that reads them
    // must set them to zero first.
    inline static Work work_;

    // Counts the layout calls of a component and then passes them on, so the component behaves as
    // before. The using declaration keeps the other overloads of OnLayout visible, which the
    // override would hide otherwise.
    template <typename Base>
    struct Counted : Base {
        void OnMeasureContent(uint32_t width, uint32_t height) override {
            ++work_.measured;
            Base::OnMeasureContent(width, height);
        }
        using Base::OnLayout;
        void OnLayout(const RectT<int>& rect) override {
            ++work_.laidOut;
            Base::OnLayout(rect);
        }
    };

    // A page that counts how often its content is really drawn, as opposed to just being moved.
    // The canvas and the colour are handed over by address, so they are members and exist as long
    // as the page.
    struct Page : Counted<UIStackLayout> {
        Page() {
            SetDrawTaskOverContent([](const UIComponent*, CanvasHolder*) { ++work_.drawn; },
                                   &canvas);
        }
        CanvasHolder canvas;
        ShapeElement color;
    };

    // Puts five empty containers into the holder before the provider is set, because the pages are
    // created into these slots. Five is enough for an offscreen limit of 2, which needs the
    // current page and two on each side. With the initial limit of 1, two of them stay empty. The
    // first pages, 0 to 2, are created here, and their events are dropped.
    PageSliderTest() {
        slider_->AddComponent(&holder_);
        for (int i = 0; i < 5; ++i) {
            holder_.AddComponent(&Make<UIStackLayout>());
        }
        slider_->SetProvider(this);
        slider_->GetPageChangeListeners().RegisterObserver(*this);
        Draw();
        TakeEvents();
    }
    ~PageSliderTest() override {
        slider_.reset();
        RunTasks();  // destroys the slider, which still needs its provider to remove the pages
    }

    size_t GetCount() const override { return count_; }
    // Notes the call and runs the hook before the page exists, so a hook can change the slider in
    // the middle of a creation. The returned number counts up from 1 and is not used twice: a page
    // that is created again for the same position is a different object. The id of the page is its
    // position, which lets the tests find it with FindComponentById.
    uint64_t InstantiateItem(UIComponentContainer& container, size_t position) override {
        Note("+" + to_string(position));
        CallIfSet(onInstantiate_, position);
        Page& page = *(pages_[++lastObject_] = MakeHostOwned<Page>());
        page.color.SetColor(Colors::RgbColor(position, 0, 0));
        page.SetBackground(&page.color);
        page.SetId(position);
        container.AddComponent(&page, MATCH_PARENT, MATCH_PARENT);
        return lastObject_;
    }
    // Runs the hook while the page is still in its container and in pages_, so a hook can look at
    // the page that is about to go.
    void DestroyItem(UIComponentContainer& container, size_t position, uint64_t object) override {
        Note("-" + to_string(position));
        CallIfSet(onDestroy_);
        container.RemoveComponent(pages_[object].get());
        EXPECT_EQ(pages_.erase(object), 1u);
    }
    bool IsComponentFromObject(const UIComponent&, uint64_t) const override { return false; }
    void OnPageScrolled(size_t position, float share, int pixels) override {
        scrolled_ = {position, share, pixels};
    }
    void OnPageScrollStateChanged(int state) override { Note("state " + to_string(state)); }
    void OnPageSelected(size_t position) override { Note("page " + to_string(position)); }

    // Changes the number and tells the observers about it. A test that sets count_ directly leaves
    // the slider unaware of the change until it asks again.
    void SetCount(size_t count) {
        count_ = count;
        observers_.NotifyObservers(&UIDataSetObserver::OnChanged);
    }
    /// Draws a frame, and returns the red value of a pixel. On a page, that is its position.
    int GetRedAt(int x, int y) {
        Draw();
        return SkColorGetR(received.At(x, y));
    }
    /// Waits until the slider is idle, and returns the page that fills it; -1 if none does.
    int Settle() {
        // Gives up after 200 frames, so a slider that does not come to rest leads to a failed
        // expectation and not to an endless loop.
        for (int i = 0; i < 200 && slider_->GetPageScrollState() != UIPageSlider::IDLE; ++i) {
            Tick();
        }
        // Compares two opposite corners, which works for both orientations: halfway between two
        // pages, either a vertical or a horizontal border separates the corners, and their red
        // values differ.
        return GetRedAt(0, 0) == GetRedAt(PAGE - 1, PAGE - 1) ? GetRedAt(0, 0) : -1;
    }
    // Drops the events of the jump, so that the next TakeEvents begins with what the test itself
    // does.
    void JumpTo(size_t item) {
        slider_->SetCurrentItem(item, /*smooth=*/false);
        Draw();
        TakeEvents();
    }
    /// Starts a drag, and moves it to this distance from its start.
    void StartDrag(int distance) {
        slider_->HandleScrollStart({});
        DragTo(distance);
    }
    // Takes the whole distance from the start of the drag, not the step since the last call. Both
    // coordinates get the same value, so the same call drags a horizontal and a vertical slider. A
    // negative distance leads to the next page, except in a horizontal right-to-left slider.
    void DragTo(double distance) {
        DragInfo info;
        info.updatePoint = {distance, distance};
        slider_->HandleScrollUpdate(info);
    }
    // No time passes between start and end, so the drag has no velocity and its distance alone
    // decides. For example, -120 turns a page of 200 pixels, and 50 does not.
    void Swipe(int distance) {
        StartDrag(distance);
        slider_->HandleScrollEnd({});
    }

    using Slider = Counted<UIPageSlider>;
    using Scrolled = std::tuple<size_t, float, int>;  // the arguments of OnPageScrolled
    // Read by the slider through GetCount.
    size_t count_ = 10;
    // Called before a page is created, with its position; may be empty.
    std::function<void(size_t position)> onInstantiate_;
    // Called before a page is removed; may be empty. The destructor of the fixture removes the
    // remaining pages and so still calls it. A hook that refers to local variables of a test must
    // be cleared before the test ends.
    std::function<void()> onDestroy_;
    uint64_t lastObject_ = 0;
    // The existing pages by the number that InstantiateItem returned. As the numbers grow, the
    // order of the map is the order of creation.
    std::map<uint64_t, HostOwned<Page>> pages_;
    Scrolled scrolled_;  // the last call
    UIDirectionalLayout& holder_ = Make<Counted<UIDirectionalLayout>>();
    // A reference to the owner and not to the slider, so that a test can release the slider with
    // reset().
    HostOwned<Slider>& slider_ = AddHostOwned<Slider>({0, 0, PAGE, PAGE});
};

// A drag must cost no measuring, no layout and no drawing of pages, because the finished pages are
// just shown at another place. Page 3 is created on release, not during the drag.
TEST_F(PageSliderTest, DragOnlyMovesPagesUntilRelease) {
    JumpTo(1);
    work_ = {};

    touch_.Down({190, 100});
    // Each position of the finger gets its own frame. The last one is 160 pixels left of the
    // start, well beyond half a page.
    for (const float x : {170, 150, 100, 30}) {
        Tick();
        touch_.Move({x, 100});
    }
    EXPECT_EQ(GetRedAt(10, 100), 1);
    EXPECT_EQ(GetRedAt(150, 100), 2);
    EXPECT_EQ(work_.measured, 0);
    EXPECT_EQ(work_.laidOut, 0);
    EXPECT_EQ(work_.drawn, 0);

    touch_.Up();
    EXPECT_EQ(GetRedAt(10, 100), 1) << "the pages change their slots, but not their place";
    EXPECT_EQ(Settle(), 2);
    // The pages are exchanged and the new page is reported before the slider starts to settle. The
    // idle state comes last, after the movement.
    EXPECT_EQ(TakeEvents(), "state 1, -0, +3, page 2, state 2, state 0");
    // The last report still counts from the page where the turn began. It is page 1 with the share
    // 1, and not page 2 with the share 0.
    EXPECT_EQ(scrolled_, Scrolled(1, 1, PAGE));  // from page 1 by a whole page
    EXPECT_EQ(work_.drawn, 1) << "the new page";

    // A slider at rest must not ask for further frames. The two frames before the check let
    // leftover requests run out.
    Tick();
    Tick();
    EXPECT_FALSE(IsFrameRequested());
}

// Either the distance or the velocity turns the page. Exactly 100 of 200 pixels is enough and 99
// is not. A drag of 30 pixels in 20 ms, or 1500 pixels per second, turns the page although it is
// short, while 20 pixels in the same time, or 1000 per second, do not.
TEST_F(PageSliderTest, DragByHalfPageOrFlingTurnsPage) {
    struct Case {
        int distance;
        int ms;    // the time of the drag; 0 gives it no velocity
        int step;  // to the next page, to the previous one, or 0
    };
    for (const bool rtl : {false, true}) {
        for (const unsigned orientation : {UIPageSlider::HORIZONTAL, UIPageSlider::VERTICAL}) {
            slider_->SetLayoutDirection(rtl);
            slider_->SetOrientation(orientation);
            for (const Case& c : {Case{-100, 0, 1},
                                  {-99, 0, 0},
                                  {100, 0, -1},
                                  {99, 0, 0},
                                  {-30, 20, 1},
                                  {30, 20, -1},
                                  {-20, 20, 0}}) {
                JumpTo(5);
                // Begins at the distance 0, so that the whole distance falls into the time that
                // passes before the next update.
                StartDrag(0);
                Advance(std::chrono::milliseconds(c.ms));
                DragTo(c.distance);
                slider_->HandleScrollEnd({});
                // Right-to-left layout swaps the directions of the horizontal slider but not of
                // the vertical one. There, a drag by -100 leads from page 5 to page 4 in the
                // mirrored case, and to page 6 otherwise.
                const bool isMirrored = rtl && orientation == UIPageSlider::HORIZONTAL;
                EXPECT_EQ(Settle(), 5 + (isMirrored ? -c.step : c.step))
                    << rtl << orientation << " " << c.distance;
            }
        }
    }
}

// The windows around the pages 0 and 9 have no page in common, so all old pages are removed before
// the first new one is created. At an end the window is shifted, not shortened: page 9 comes with
// 7 and 8, which makes three pages again.
TEST_F(PageSliderTest, JumpReplacesWindow) {
    slider_->SetPageMargin(50);  // not a part of the reported distance
    slider_->SetCurrentItem(9, /*smooth=*/false);
    EXPECT_EQ(TakeEvents(), "-0, -1, -2, +7, +8, +9, page 9, state 0");
    EXPECT_EQ(scrolled_, Scrolled(9, 1, PAGE));  // a jump reports the new page and the share 1
    EXPECT_EQ(Settle(), 9);
}

TEST_F(PageSliderTest, MarginCountsAsPartOfDraggedPage) {
    constexpr int MARGIN = 50;
    constexpr int HALF_PAGE = (PAGE + MARGIN) / 2;  // 125
    slider_->SetPageMargin(MARGIN);
    JumpTo(9);
    StartDrag(HALF_PAGE);
    // The share is 125 / (200 + 50) = 0.5. The pixels are negative, because the drag goes back
    // towards page 8.
    EXPECT_EQ(scrolled_, Scrolled(9, 0.5f, -HALF_PAGE));
    // Page 9 begins at 125 now, and the 50 pixels of margin before it go from 75 to 124. Page 8
    // therefore ends at 74. The background in the margin has the red value 255, which no page here
    // has.
    EXPECT_EQ(GetRedAt(HALF_PAGE - MARGIN - 1, 0), 8);
    EXPECT_EQ(GetRedAt(HALF_PAGE - MARGIN, 0), 0xFF) << "the margin";
    EXPECT_EQ(GetRedAt(HALF_PAGE, 0), 9);
}

// The positions go from 0 to 9, so 10 is the first one that does not exist.
TEST_F(PageSliderTest, TurnBeyondLastPageIsRefused) {
    EXPECT_THAT(CaptureLog([&] { slider_->SetCurrentItem(10, /*smooth=*/true); }),
                HasSubstr("out of bounds"));
}

// The drag is long and fast enough to turn the page on a normal release. The events after each end
// contain no "page 1", so the slider goes back without selecting anything.
TEST_F(PageSliderTest, CancelledOrDisabledDragReturnsToPage) {
    // The comma operator switches the component off first and lifts the finger afterwards, so the
    // release arrives at a disabled component.
    const std::function<void()> ends[] = {[&] { touch_.Cancel(); },
                                          [&] { slider_->SetSlidingEnabled(false), touch_.Up(); },
                                          [&] { slider_->SetEnabled(false), touch_.Up(); },
                                          [&] { root_.SetEnabled(false), touch_.Up(); }};
    for (const auto& end : ends) {
        // Takes back what an earlier round switched off, since all rounds use the same slider.
        slider_->SetSlidingEnabled(true);
        root_.SetEnabled(true);
        touch_.Down({190, 100});
        touch_.Move({170, 100});
        Advance(std::chrono::milliseconds(20));
        touch_.Move({30, 100});
        // Also drops the events up to here, so that the check below sees just what the end of the
        // drag caused.
        EXPECT_THAT(TakeEvents(), testing::EndsWith("state 1"));

        end();
        EXPECT_EQ(Settle(), 0);
        EXPECT_EQ(TakeEvents(), "state 2, state 0");
    }
}

TEST_F(PageSliderTest, DisabledSlidingRefusesDragsAndWheel) {
    // Page 5 has neighbours on both sides, so a refusal cannot come from reaching an end.
    JumpTo(5);
    slider_->SetSlidingEnabled(false);
    // The rebound effect lets a page be dragged outwards at an end, but it must not bring back
    // sliding that is switched off.
    for (const bool rebound : {false, true}) {
        slider_->SetReboundEffect(rebound);
        EXPECT_FALSE(slider_->ShouldAcceptCurrentGesture(DragDirection::LEFT));
        EXPECT_FALSE(slider_->OnNonTouchScrollUpdate({}, 10, 0));
    }
}

TEST_F(PageSliderTest, SettleWithoutDistanceEndsAtOnce) {
    Swipe(50);  // moves nothing, because there is no page before the first
    // The states are reported in full, though nothing moves: a listener that waits for idle after
    // a drag must get it in this case too.
    EXPECT_EQ(TakeEvents(), "state 1, state 2, state 0");

    touch_.Tap({100, 100});
    // A tap on a slider at rest is no drag, so no state may be reported.
    EXPECT_EQ(TakeEvents(), "");
    EXPECT_EQ(slider_->GetPageScrollState(), UIPageSlider::IDLE);
}

// Stops the same turn after 1 to 59 frames and taps the arriving page each time. A page at most 4
// pixels from its place counts as arrived and is clicked. Farther away, the tap must not click it.
TEST_F(PageSliderTest, SettlingPageIsClickedOnlyNearItsPlace) {
    constexpr int NEAR = 4;  // in pixels, which are vp here
    int missed = 0;
    int clicked = 0;  // while the page was still moving
    for (int frames = 1; frames < 60; ++frames) {
        JumpTo(3);
        slider_->SetCurrentItem(4, /*smooth=*/true);
        // The current container is the one of the target page as soon as the turn begins, so this
        // is page 4 while it is still sliding in.
        UIComponent& page = *slider_->GetCurrentContainer()->GetChildAt(0);
        page.SetOnClickCallback(EventRecorder("click"));
        for (int i = 0; i < frames; ++i) {
            Tick();
        }
        // Read before the tap, because the tap itself may change the movement.
        const int offset = std::abs(page.GetLocationOnScreen().x);
        TakeEvents();
        touch_.Tap({100, 100});
        const bool clicks = TakeEvents().find("click") != std::string::npos;
        EXPECT_EQ(clicks, offset <= NEAR) << offset;
        missed += clicks ? 0 : 1;
        clicked += clicks && offset > 0 ? 1 : 0;
    }
    // Makes sure that both outcomes occurred several times. Otherwise a faster or slower animation
    // could leave one of them untested without notice.
    EXPECT_GT(missed, 3);
    EXPECT_GT(clicked, 3);
}

TEST_F(PageSliderTest, SecondFingerClicksNewPageWhileFirstRests) {
    // Both the root and the slider must split touches, so that the second finger can reach a page
    // of its own while the first still rests on the slider.
    root_.SetTouchEventSplitable(true);
    slider_->SetTouchEventSplitable(true);
    // The first finger goes down on page 0 and stays there during the whole turn.
    touch_.Down({150, 150});
    slider_->SetCurrentItem(1, /*smooth=*/true);
    slider_->GetCurrentContainer()->GetChildAt(0)->SetOnClickCallback(EventRecorder("click"));
    RunUntilIdle();
    TakeEvents();

    touch_.Down({100, 100}, /*id=*/1);
    touch_.Up(/*id=*/1);
    EXPECT_EQ(TakeEvents(), "click");
    // Lifted after the check, since the test is about the time in which the first finger still
    // rests.
    touch_.Up();
}

// Without the effect, the first page refuses a drag to the right, as no page lies there. With it,
// the page follows the finger outwards and returns after the release.
TEST_F(PageSliderTest, ReboundLetsFirstPageBeDraggedOutwards) {
    EXPECT_FALSE(slider_->ShouldAcceptCurrentGesture(DragDirection::RIGHT));
    slider_->SetCircularModeEnabled(true);
    slider_->SetReboundEffect(true);  // switches the circular mode off
    EXPECT_TRUE(slider_->ShouldAcceptCurrentGesture(DragDirection::RIGHT));
    EXPECT_EQ(Settle(), 0);

    StartDrag(90);
    // The drag went from 0 to 90 in one step and was not slowed down, although 90 lies beyond 40
    // percent of 200, which is 80. What counts is the place before the step.
    EXPECT_EQ(slider_->GetOverscroll().x, 90);
    // Takes the distance from the start of the drag, so this is a step of 100 - 90 = 10 pixels.
    slider_->ScrollUpdate(100);
    // The page was dragged by more than 40 percent of the slider already. So the last 10 pixels of
    // the finger move it only by 6.
    EXPECT_EQ(holder_.GetLeft(), 96);

    slider_->HandleScrollEnd({});
    EXPECT_EQ(Settle(), 0);
    EXPECT_EQ(slider_->GetOverscroll().x, 0);
}

TEST_F(PageSliderTest, CircularModeWrapsForDragAndFocus) {
    SetCount(3);
    slider_->SetCircularModeEnabled(true);
    JumpTo(2);
    Swipe(-120);
    EXPECT_EQ(Settle(), 0);
    // No page is created or removed, since the window of three slots already contains all three
    // pages of the circle.
    EXPECT_EQ(TakeEvents(), "state 1, page 0, state 2, state 0");

    UIComponent* next = holder_.FindComponentById(1);
    next->SetFocusableInTouchMode(true);
    // A focus request from a page that is not the current one turns the slider to that page.
    next->RequestFocus();
    EXPECT_EQ(slider_->GetCurrentItem(), 1u);
}

// A limit of 2 needs five slots, which is the whole circle of five pages. The jump thus finds its
// target in place and has nothing to create or remove.
TEST_F(PageSliderTest, JumpWithinWindowCreatesNoPage) {
    SetCount(5);
    slider_->SetCircularModeEnabled(true);
    slider_->SetOffscreenPageLimit(2);
    Window().SetSmartWindow(true);  // in such a window, a turn also plays a sound
    JumpTo(3);
    EXPECT_EQ(GetRedAt(100, 100), 3);
    slider_->SetCurrentItem(4, /*smooth=*/false);
    EXPECT_EQ(TakeEvents(), "page 4, state 0") << "the window contains all five pages already";
}

// Turns back after 8 frames and expects the page to go on from where it is, not to leap to the
// start or the end of the turn.
TEST_F(PageSliderTest, ReversedTurnContinuesFromPresentPlace) {
    for (const bool circular : {false, true}) {
        slider_->SetCircularModeEnabled(circular);
        // The pairs contain both ends and the middle. Without the circular mode the window is
        // shifted at an end, so from 0 to 1 and from 9 to 8 the pages keep their slots, while from
        // 4 to 5 the window moves along.
        for (const auto& [from, to] : {std::pair{0, 1}, {4, 5}, {5, 4}, {9, 8}}) {
            JumpTo(from);
            UIComponent& page = *slider_->GetCurrentContainer()->GetChildAt(0);
            slider_->SetCurrentItem(to, /*smooth=*/true);
            for (int i = 0; i < 8; ++i) {
                Tick();
            }
            const int x = page.GetLocationOnScreen().x;
            EXPECT_NE(x, 0);

            slider_->SetCurrentItem(from, /*smooth=*/true);
            Draw();
            // Up to 5 pixels of movement are allowed, because the turn back may already have begun
            // in the drawn frame.
            EXPECT_NEAR(page.GetLocationOnScreen().x, x, 5) << from << " to " << to;
            EXPECT_EQ(Settle(), from);
        }
    }
}

// From page 4 to page 0 of five is one step forward, and from 0 to 4 is one step back. In the
// middle of the turn exactly these two pages must be visible, with none of the pages between them.
TEST_F(PageSliderTest, CircularTurnGoesTheShorterWay) {
    SetCount(5);
    slider_->SetCircularModeEnabled(true);
    for (const auto& [from, to] : {std::pair{4, 0}, {0, 4}, {1, 2}, {2, 1}}) {
        JumpTo(from);
        slider_->SetCurrentItem(to, /*smooth=*/true);
        for (int i = 0; i < 8; ++i) {
            Tick();
        }
        // For example, (4 + 1) % 5 = 0 makes the turn from 4 to 0 a forward one. Then the old page
        // is on the left, and the new one comes in from the right.
        const bool forward = to == (from + 1) % 5;
        EXPECT_EQ(GetRedAt(0, 0), forward ? from : to);
        EXPECT_EQ(GetRedAt(PAGE - 1, 0), forward ? to : from);
        EXPECT_EQ(Settle(), to);
    }
}

// The listener turns the slider back while the slider is still reporting the turn. The inner call
// has to win, whether the outer turn was smooth, a jump or a swipe.
TEST_F(PageSliderTest, ListenerCanTurnBackDuringTurn) {
    struct Refuser : UIPageSlider::UIPageChangeListener {
        void OnPageSelected(size_t position) override {
            if (position == 5) {
                slider->SetCurrentItem(4, /*smooth=*/true);
            }
        }
        UIPageSlider* slider;
    } refuser;
    refuser.slider = slider_.get();
    slider_->GetPageChangeListeners().RegisterObserver(refuser);
    const std::function<void()> turns[] = {[&] { slider_->SetCurrentItem(5, /*smooth=*/true); },
                                           [&] { slider_->SetCurrentItem(5, /*smooth=*/false); },
                                           [&] { Swipe(-120); }};
    for (const auto& turn : turns) {
        JumpTo(4);
        turn();
        Tick();
        Tick();
        // Both pages are visible shortly afterwards, so the slider slides back to page 4 and does
        // not leap, even if the turn to page 5 was a jump.
        EXPECT_EQ(GetRedAt(0, 0), 4);
        EXPECT_EQ(GetRedAt(PAGE - 1, 0), 5);
        EXPECT_EQ(Settle(), 4);
    }

    // The listener is a local variable, while the slider exists until the destructor of the
    // fixture. The list must not keep a reference to it for that long.
    slider_->GetPageChangeListeners().UnregisterObserver(refuser);
}

// The change comes at -80 and the drag ends at -110. Only the 30 pixels after the change may
// count, too few for a turn. If the drag were still counted from its start, 110 pixels would be
// more than half a page and turn to the next one.
TEST_F(PageSliderTest, DragCountsFromNewPlaceAfterChange) {
    const std::function<void()> changes[] = {
        [&] { slider_->SetCurrentItem(5, /*smooth=*/false); },
        [&] { slider_->SetCurrentItem(5, /*smooth=*/true); }, [&] { slider_->SetWidth(PAGE - 1); },
        [&] { slider_->SetLayoutDirection(LAYOUT_DIRECTION_RTL); }};
    for (const auto& change : changes) {
        JumpTo(0);
        StartDrag(-80);
        change();
        Draw();
        const int item = static_cast<int>(slider_->GetCurrentItem());
        Advance(std::chrono::milliseconds(200));  // long enough that the drag has no velocity
        DragTo(-110);
        // The change must not end the drag, as the finger is still down.
        EXPECT_EQ(slider_->GetPageScrollState(), UIPageSlider::DRAGGING);
        slider_->HandleScrollEnd({});
        Settle();
        EXPECT_EQ(GetRedAt(0, 0), item);

        // The rounds share one slider, so the width and the direction are set back for the next
        // change.
        slider_->SetWidth(PAGE);
        slider_->SetLayoutDirection(LAYOUT_DIRECTION_LTR);
        Draw();
    }
}

// A new number of pages during a drag must neither stop the drag nor move the page. The exception
// is a drag towards a page that no longer exists: with two pages left, page 1 is the last, so its
// offset becomes 0 and it stays.
TEST_F(PageSliderTest, DragContinuesWhenPageCountChanges) {
    const struct {
        int page, drag;
        size_t newCount;         // the number of pages changes from 10 to this
        int newOffset, endPage;  // the page's offset after that change, and the page at the end
    } cases[] = {{1, -120, 11, -120, 2},
                 {9, 120, 12, 120, 8},
                 {8, -120, 10, -120, 9},
                 {1, -120, 2, 0, 1}};  // the next page has gone
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << c.page << " of " << c.newCount);
        const auto getOffset = [&] {
            return slider_->GetCurrentContainer()->GetLocationOnScreen().x;
        };

        // The last round left another number behind, so each case begins with ten pages again.
        SetCount(10);
        JumpTo(c.page);
        StartDrag(c.drag);
        SetCount(c.newCount);
        Draw();
        EXPECT_EQ(getOffset(), c.newOffset);

        slider_->HandleScrollEnd({});
        Draw();
        // Depending on the case, the slider is still moving now or at rest. The next change of the
        // number must leave it in whichever state it is in.
        const bool wasSettling = getOffset() != 0;
        SetCount(c.newCount + 1);
        Draw();
        EXPECT_EQ(getOffset() != 0, wasSettling);
        EXPECT_EQ(Settle(), c.endPage);
    }
}

TEST_F(PageSliderTest, CurrentPageStaysWhenDataOrLimitChange) {
    JumpTo(6);
    // Notifies the slider although the number is the same. No page may be created again for that.
    SetCount(10);
    EXPECT_EQ(TakeEvents(), "");
    // With a new limit, all pages of the window are created again.
    slider_->SetOffscreenPageLimit(2);
    // The old window 5 to 7 is removed completely, then the window of two pages on each side of
    // page 6 is created.
    EXPECT_EQ(TakeEvents(), "-5, -6, -7, +4, +5, +6, +7, +8");
}

// Goes through the ways in which the current page can disappear. With two pages left, the last
// one, page 1, takes the place of page 6. Without pages there is no current item.
TEST_F(PageSliderTest, ShowsExistingPageAfterCountOrProviderChange) {
    slider_->SetOffscreenPageLimit(2);
    JumpTo(6);
    SetCount(2);
    EXPECT_EQ(Settle(), 1);
    slider_->SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    EXPECT_EQ(Settle(), 1);
    SetCount(0);
    EXPECT_EQ(slider_->GetCurrentItem(), UIPageSlider::NO_ITEM);

    SetCount(10);
    // Leaves a turn to page 4 running, which the new provider must end.
    slider_->SetCurrentItem(4, /*smooth=*/true);
    // A provider that is set again begins with page 0.
    slider_->SetProvider(this);
    EXPECT_EQ(Settle(), 0);
}

TEST_F(PageSliderTest, SlotsWithoutContainerStayEmpty) {
    slider_->SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    slider_->SetOffscreenPageLimit(3);  // needs seven slots, but there are five containers
    JumpTo(3);
    // In the right-to-left layout a drag to the right leads to the next page, so the target is
    // page 4.
    Swipe(120);
    EXPECT_EQ(Settle(), 4);
    EXPECT_EQ(pages_.size(), 5u);
}

TEST_F(PageSliderTest, DestroyedSliderRemovesItsPages) {
    // Releases the slider, whose destruction then runs as a task. Its pages must go back through
    // DestroyItem, which empties the map.
    slider_.reset();
    RunTasks();
    EXPECT_TRUE(pages_.empty());
}

// The window moves from 6, 7 and 8 to 7, 8 and 9, and creating page 9, the last of ten, makes the
// number grow to 20 in the middle of that. Page 9 is no longer the last afterwards, so the hook
// does not fire for it again.
TEST_F(PageSliderTest, ProviderCanGrowWhileCreatingLastPage) {
    JumpTo(7);
    onInstantiate_ = [this](size_t position) {
        if (position == count_ - 1) {
            SetCount(20);
        }
    };
    Swipe(-120);
    EXPECT_EQ(Settle(), 8);
    EXPECT_EQ(slider_->GetItemCount(), 20u);
    // Three pages, so the interrupted creation left no page behind and made none twice.
    EXPECT_EQ(pages_.size(), 3u);
}

// Changes the padding, the background and the parent of a slider before and after its layout, and
// expects a single creation of each page over the whole sequence.
TEST_F(PageSliderTest, LayoutChangesCreateNoPageAgain) {
    root_.RemoveComponent(slider_.get());
    for (const bool rtl : {false, true}) {
        for (const bool circular : {false, true}) {
            SCOPED_TRACE(testing::Message() << rtl << circular);
            auto& slider = Make<UIPageSlider>();
            auto& holder = Make<UIDirectionalLayout>();
            slider.AddComponent(&holder);
            for (int i = 0; i < 3; ++i) {
                holder.AddComponent(&Make<UIStackLayout>());
            }
            // Sets the direction on the root, so the slider learns it when it is added and not
            // before.
            root_.SetLayoutDirection(rtl);
            slider.SetCircularModeEnabled(circular);
            // Set before the slider has a parent, a size or a known direction, when it is easiest
            // to create pages too early and then again.
            slider.SetProvider(this);
            slider.GetPaddingLeft();  // resolves the padding before the direction is known
            Place(root_, slider, {0, 0, PAGE, PAGE});
            Draw();
            slider.SetPadding(1, 2, 3, 4);
            Draw();
            Paint(slider, SK_ColorRED).SetPadding(5, 6, 7, 8);
            Draw();
            root_.RemoveComponent(&slider);
            slider.SetPadding(0, 0, 0, 0);
            slider.GetPaddingLeft();  // resolves the new padding early too
            root_.AddComponent(&slider);
            Draw();
            // Nothing was removed, not even when the slider left its parent. In the circular mode,
            // page 9 lies before page 0, so it is in the window from the beginning.
            EXPECT_EQ(TakeEvents(), circular ? "+9, +0, +1" : "+0, +1, +2");
            // The slider itself is red by now, so a red value of 0 shows that page 0 covers it.
            EXPECT_EQ(GetRedAt(100, 100), 0);
            // The next slider gets the same provider, so this one must give it up first.
            slider.SetProvider(nullptr);
            root_.RemoveComponent(&slider);
            TakeEvents();
        }
    }
}

// The pages 0 to 2 were created with the numbers 1 to 3, and so want 10, 20 and 30 pixels. All of
// them get 30, including the visible page 0, which alone would need 10.
TEST_F(PageSliderTest, PagesOfWrappedSliderGetGreatestHeight) {
    root_.RemoveComponent(slider_.get());
    for (const auto& [object, page] : pages_) {
        page->SetMinHeight(10 * static_cast<int>(object));  // 10, 20 and 30
    }
    // The result must not depend on how a particular parent measures its children.
    UIComponentContainer* const layouts[] = {&Make<UIStackLayout>(), &Make<UIDependentLayout>(),
                                             &Make<UIAdaptiveBoxLayout>()};
    for (UIComponentContainer* layout : layouts) {
        layout->AddComponent(slider_.get(), MATCH_PARENT, MATCH_CONTENT);
        root_.AddComponent(layout, MATCH_PARENT, MATCH_CONTENT);
        Draw();
        for (const auto& [object, page] : pages_) {
            EXPECT_EQ(page->GetHeight(), 30) << layout->GetClassName();
        }
        // The slider goes on to the next parent, so it has to leave this one.
        layout->RemoveComponent(slider_.get());
        root_.RemoveComponent(layout);
    }
}

TEST_F(PageSliderTest, SliderThatFillsTableCellComesToRest) {
    root_.RemoveComponent(slider_.get());
    UITableLayoutConfig config(PAGE / 2, PAGE / 2);
    config.rowSpec = Table::Spec::SpecFn(Table::UNDEFINED, /*size=*/1, Table::Alignment::FILL);
    auto& table = Make<UITableLayout>();
    table.AddComponent(slider_.get(), /*index=*/-1, &config);
    root_.AddComponent(&table, MATCH_PARENT, MATCH_PARENT);
    // If the slider and the table kept asking each other for a new layout, the window would not
    // become idle.
    RunUntilIdle();
    EXPECT_EQ(slider_->GetHeight(), table.GetHeight());
}

// The windows before and after a turn to the next page differ by one page on each side. One page
// is removed and one is created, in every combination of direction, orientation and circular mode.
TEST_F(PageSliderTest, TurnReplacesOnlyPagesOutsideNewWindow) {
    for (const bool rtl : {false, true}) {
        for (const unsigned orientation : {UIPageSlider::HORIZONTAL, UIPageSlider::VERTICAL}) {
            for (const bool circular : {false, true}) {
                SCOPED_TRACE(testing::Message() << rtl << orientation << circular);
                slider_->SetLayoutDirection(rtl);
                slider_->SetOrientation(orientation);
                slider_->SetCircularModeEnabled(circular);
                JumpTo(4);
                UIComponent* next = holder_.FindComponentById(5);
                next->SetFocusableInTouchMode(true);
                EXPECT_TRUE(next->RequestFocus());
                // The focus request starts a smooth turn, so the state goes directly to settling
                // without dragging.
                EXPECT_EQ(TakeEvents(), "-3, +6, page 5, state 2");

                Tick();
                Tick();
                UIComponent* last = holder_.FindComponentById(6);
                // Page 6 was created by the turn to page 5 and is not focusable by itself. It has
                // to be, so that the focus can move to it with the next turn.
                last->SetFocusableInTouchMode(true);
                slider_->SetCurrentItem(6, /*smooth=*/true);  // in the middle of the turn
                // The settling state is reported again for the second turn, although the first one
                // has not ended.
                EXPECT_EQ(TakeEvents(), "-4, +7, page 6, state 2");
                EXPECT_TRUE(last->IsFocused());
                last->ClearFocus();  // the border of the focus would hide the page's colour
                EXPECT_EQ(Settle(), 6);
            }
        }
    }
}

TEST_F(PageSliderTest, JumpInCircleKeepsPagesOfBothWindows) {
    slider_->SetCircularModeEnabled(true);
    slider_->SetOffscreenPageLimit(2);
    JumpTo(9);
    slider_->SetCurrentItem(1, /*smooth=*/false);
    // The pages 9, 0 and 1 are in the old window and in the new one.
    EXPECT_EQ(TakeEvents(), "-7, -8, +2, +3, page 1, state 0");
    EXPECT_EQ(Settle(), 1);

    // Jumps the other way across the border of the circle: from the window 9, 0, 1, 2, 3 to 6, 7,
    // 8, 9, 0, which again share pages.
    slider_->SetCurrentItem(8, /*smooth=*/false);
    EXPECT_EQ(Settle(), 8);
    EXPECT_EQ(pages_.size(), 5u);
}

// The neighbours 4 and 6 exist beside the visible page and can take the focus as well. Entering
// from outside must skip them in both directions.
TEST_F(PageSliderTest, TabEntersAtCurrentPageAndLeadsToNext) {
    JumpTo(5);
    UIComponent& outside = Add(root_, {0, 0, 1, 1});
    outside.SetFocusableInTouchMode(true);
    holder_.ForEachChild([](UIComponent& container) {
        // Two of the five containers have no page at the limit of 1, so the first child may be
        // null.
        if (UIComponent* page = static_cast<UIComponentContainer&>(container).GetChildAt(0)) {
            page->SetFocusableInTouchMode(true);
        }
    });
    Draw();
    for (const auto side : {UIComponent::FOCUS_NEXT, UIComponent::FOCUS_PREVIOUS}) {
        ASSERT_TRUE(outside.RequestFocus());
        EXPECT_EQ(outside.FindNextFocus(side), holder_.FindComponentById(5));
    }

    UIComponent& page = *holder_.FindComponentById(5);
    ASSERT_TRUE(page.RequestFocus());
    EXPECT_EQ(page.FindNextFocus(UIComponent::FOCUS_NEXT), holder_.FindComponentById(6));
}

// The pages of a circle have no end, but the tab order needs one, or the focus could not leave the
// slider with this key. It ends after page 9, and before page 0 in the other direction.
TEST_F(PageSliderTest, TabLeavesCircleAfterLastPageAndShiftTabAfterFirst) {
    UIComponent& outside = Add(root_, {0, 0, 1, 1});
    outside.SetFocusableInTouchMode(true);
    slider_->SetCircularModeEnabled(true);
    for (const auto& [last, side] :
         {std::pair(9, UIComponent::FOCUS_NEXT), {0, UIComponent::FOCUS_PREVIOUS}}) {
        JumpTo(last);
        Draw();
        // The page and both its neighbours can take the focus, so leaving the slider is not due to
        // a lack of candidates. For page 0, (0 + 9) % 10 = 9 is the one before.
        for (const int id : {last, (last + 1) % 10, (last + 9) % 10}) {
            holder_.FindComponentById(id)->SetFocusableInTouchMode(true);
        }
        ASSERT_TRUE(holder_.FindComponentById(last)->RequestFocus());
        EXPECT_EQ(holder_.FindComponentById(last)->FindNextFocus(side), &outside);
    }
}

// The single page is its own neighbour on both sides, so an arrow leads back to the same page and
// must not lose the focus on the way.
TEST_F(PageSliderTest, ArrowsKeepFocusOnSinglePageOfCircle) {
    SetCount(1);
    slider_->SetCircularModeEnabled(true);
    JumpTo(0);
    holder_.ForEachChild([](UIComponent& container) {
        if (UIComponent* page = static_cast<UIComponentContainer&>(container).GetChildAt(0)) {
            page->SetFocusableInTouchMode(true);
        }
    });
    UIComponent& page = *slider_->GetCurrentContainer()->GetChildAt(0);
    ASSERT_TRUE(page.RequestFocus());
    for (const auto side : {UIComponent::FOCUS_RIGHT, UIComponent::FOCUS_LEFT}) {
        // The result is ignored: it matters just that the page has the focus afterwards.
        page.FindRequestNextFocus(side);
        EXPECT_TRUE(page.IsFocused()) << side;
    }
}

TEST_F(PageSliderTest, SlowStepsOfWheelAndCrownAddUp) {
    slider_->SetFocusableInTouchMode(true);
    ASSERT_TRUE(slider_->RequestFocus());
    const auto turnWheel = [&](float steps) {
        MouseEvent wheel(SourceDevice::MOUSE, /*deviceId=*/L"", /*inputDeviceId=*/0,
                         /*occurredTime=*/0);
        wheel.scrollX = -steps;
        root_.DispatchMouseEvent(wheel);
    };
    const auto turnCrown = [&](float steps) {
        root_.DispatchRotationEvent({-steps, SourceDevice::ROTATION, /*deviceId=*/L"",
                                     /*inputDeviceId=*/0, /*occurredTime=*/0});
    };
    // The steps add up unless they pause for longer than WheelLock::REST, which is 600 ms.
    for (const auto& turn : {std::function<void(float)>(turnWheel), {turnCrown}}) {
        // With pauses of 150 and 400 ms the four steps form one movement, and page 6 follows. With
        // 700 ms each step stands alone, is less than half a page, and the slider returns to page
        // 5.
        for (const auto& [pause, page] : {std::pair{150ms, 6}, {400ms, 6}, {700ms, 5}}) {
            JumpTo(5);
            // The first two steps cancel each other, so the sum is 2. A slider that forgot the
            // direction or an earlier step would end somewhere else.
            for (const float steps : {1, -1, 1, 1}) {  // each moves less than half a page
                turn(steps);
                for (auto time = 0ms; time < pause; time += 10ms) {
                    Tick(10ms);
                }
            }
            EXPECT_EQ(Settle(), page) << pause.count();
            // A pause of more than 600 ms, so that the next round does not add to the steps of
            // this one.
            Advance(1s);
        }
    }
}

// A wheel step before and one after the call must not change its result. Page 5 is where the wheel
// started, so the call has to take back the movement even when it names the current page.
TEST_F(PageSliderTest, SetCurrentItemOverridesTurningWheel) {
    for (const bool isBetweenNotches : {false, true}) {
        for (const size_t page : {5, 7}) {
            JumpTo(5);
            const auto turnWheel = [&] {
                root_.DispatchMouseEvent(WheelAt({}, /*scrollY=*/0, /*scrollX=*/-1));
                Tick(10ms);
            };
            turnWheel();
            Advance(isBetweenNotches ? 150ms : 0ms);
            slider_->SetCurrentItem(page, /*smooth=*/true);
            turnWheel();
            EXPECT_EQ(Settle(), page) << isBetweenNotches;
            Advance(1s);
        }
    }
}

// The two instances of page 0 have the same colour, so the test compares the component. The one
// that was dragged into view has to become the current one; exchanging it for its twin would not
// show in the pixels.
TEST_F(PageSliderTest, CircleOfTwoKeepsDraggedPage) {
    SetCount(2);
    slider_->SetCircularModeEnabled(true);
    for (const int distance : {120, -120}) {
        // Page 0 is on both sides of page 1, in the slots 0 and 2. The drag leads to one of them.
        JumpTo(1);
        const UIComponent* page =
            static_cast<UIComponentContainer&>(*holder_.GetChildAt(distance > 0 ? 0 : 2))
                .GetChildAt(0);
        Swipe(distance);
        EXPECT_EQ(Settle(), 0);
        EXPECT_EQ(slider_->GetCurrentContainer()->GetChildAt(0), page);
    }
}

// Jumps from page 0 to page 5 and changes the slider from within the creation of page 5. Whatever
// the change is, no slot may end up with two pages and none of the window's pages may be lacking.
TEST_F(PageSliderTest, ProviderCanChangeSliderWhileCreatingPage) {
    // The order matters. The limit of 2 stays in force for the rounds after it, and the missing
    // provider comes last, since without it the slider has no pages for a further round.
    const std::function<void()> moves[] = {
        [&] { slider_->SetProvider(this); }, [&] { slider_->SetCurrentItem(1, /*smooth=*/false); },
        [&] { slider_->SetCurrentItem(6, /*smooth=*/false); },
        [&] { slider_->SetOffscreenPageLimit(2); }, [&] { slider_->SetProvider(nullptr); }};
    for (const auto& move : moves) {
        JumpTo(0);
        onInstantiate_ = [&](size_t position) {
            if (position == 5) {
                // The hook works once. Otherwise the change could create page 5 again and call
                // itself.
                onInstantiate_ = nullptr;
                move();
            }
        };
        slider_->SetCurrentItem(5, /*smooth=*/false);
        Draw();

        size_t shown = 0;
        holder_.ForEachChild([&](UIComponent& container) {
            const size_t count = static_cast<UIComponentContainer&>(container).GetChildCount();
            EXPECT_LE(count, 1u);
            shown += count;
        });
        // The current page, and on each side as many as the limit allows.
        EXPECT_EQ(shown, slider_->GetProvider() == nullptr        ? 0
                         : slider_->GetOffscreenPageLimit() == 1u ? 3
                                                                  : 5);
    }
}

// The provider must be free of the slider's observer by the time the first page is removed, so
// that a provider which reports a change while removing does not reach the slider.
TEST_F(PageSliderTest, StopsObservingProviderBeforePagesAreRemoved) {
    onDestroy_ = [&] { EXPECT_FALSE(observers_.HasObservers()); };
    slider_->SetProvider(nullptr);
    EXPECT_EQ(TakeEvents(), "-0, -1, -2, state 0");

    // Further removals, at the latest in the destructor, should not run this check.
    onDestroy_ = nullptr;
    slider_->SetProvider(this);
    EXPECT_TRUE(observers_.HasObservers());
}

TEST_F(PageSliderTest, ProviderCannotSetItselfWhileItsPagesAreRemoved) {
    onDestroy_ = [&] {
        // Cleared first, so that the removals that follow do not make the same call again.
        onDestroy_ = nullptr;
        slider_->SetProvider(this);
    };
    slider_->SetProvider(nullptr);  // this outer call wins
    EXPECT_FALSE(observers_.HasObservers());
    EXPECT_TRUE(pages_.empty());
}

// The state of the slider also applies to pages that are created later. A page gets it back on
// removal, because it then belongs to the provider again.
TEST_F(PageSliderTest, DisabledSliderDisablesPagesUntilTheyAreRemoved) {
    slider_->SetEnabled(false);
    int removed = 0;
    onDestroy_ = [&] {
        ++removed;
        EXPECT_EQ(std::ranges::count_if(pages_, [](auto& p) { return p.second->IsEnabled(); }), 1)
            << "only the page that is being removed is enabled again";
    };
    JumpTo(3);
    // The window moves from 0, 1 and 2 to 2, 3 and 4, so the pages 0 and 1 are removed.
    EXPECT_EQ(removed, 2);
    for (const auto& [object, page] : pages_) {
        EXPECT_FALSE(page->IsEnabled()) << page->GetId();
    }
    // The hook refers to a local variable and would still be called by the destructor of the
    // fixture.
    onDestroy_ = nullptr;
}

// A limit of 3 needs seven slots and there are five, so a sixth container could take another page.
// A turn to the page that is already shown must not be the moment for that.
TEST_F(PageSliderTest, TurnToCurrentPageChangesNothing) {
    slider_->SetOffscreenPageLimit(3);
    holder_.AddComponent(&Make<UIStackLayout>());  // after the new limit, so its slot is empty
    TakeEvents();
    slider_->SetCurrentItem(0, /*smooth=*/true);
    EXPECT_EQ(TakeEvents(), "") << "does not fill that slot either";
    EXPECT_EQ(Settle(), 0);
}

TEST_F(PageSliderTest, WheelTurnsPagesInRightToLeftLayout) {
    slider_->SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    Draw();
    // In this layout a positive x leads to the next page. 120 pixels are more than half a page, so
    // the end of the wheel movement turns it.
    const MultimodalEventImpl wheel;
    slider_->OnNonTouchScrollStart(wheel);
    // There is no page before the first.
    EXPECT_FALSE(slider_->OnNonTouchScrollUpdate(wheel, -120, 0));
    EXPECT_TRUE(slider_->OnNonTouchScrollUpdate(wheel, 120, 0));
    slider_->OnNonTouchScrollEnd();
    EXPECT_EQ(Settle(), 1);
}

TEST_F(PageSliderTest, CrownTicksAtHalfPageAndStronglyAtEnd) {
    slider_->SetVibrationEffectEnabled(true);
    const MultimodalEventImpl crown(SourceDevice::ROTATION, /*deviceId=*/L"", /*inputDeviceId=*/0,
                                    /*occurredTime=*/0);
    for (const int direction : {LAYOUT_DIRECTION_LTR, LAYOUT_DIRECTION_RTL}) {
        // The slider ticks one step late, so a small step follows.
        const auto turn = [&](float step) {
            // Returns the log of one larger step and a following step of one pixel in the same
            // direction.
            return CaptureLog([&] {
                for (const float x : {-step, -1.0f}) {
                    slider_->OnNonTouchScrollUpdate(crown, x, x);
                }
            });
        };
        slider_->SetLayoutDirection(direction);
        Draw();
        JumpTo(8);
        slider_->OnNonTouchScrollStart(crown);
        // The log names each tick: strength1 at half a page, or strength3 if that leads to an end.
        EXPECT_THAT(turn(90), Not(HasSubstr("strength")));
        // The first call moved 90 + 1 = 91 pixels, below half a page. This one passes 100 and
        // reaches 112, the next one 133. Then the crown goes back by 61 to 72, which crosses the
        // middle again.
        EXPECT_THAT(turn(20), HasSubstr("strength3")) << "page 9 is the last";
        EXPECT_THAT(turn(20), Not(HasSubstr("strength")));
        EXPECT_THAT(turn(-60), HasSubstr("strength1")) << "back to page 8";
        slider_->HandleScrollCancel({});  // ends the drag, so that the next call turns no page
        slider_->OnNonTouchScrollEnd();
    }
}

// Shortly after the start of the turn, parts of both pages are on the screen. For accessibility
// just the page that the turn leads to counts as visible.
TEST_F(PageSliderTest, AccessibilityTurnsPagesAndSeesOnlyCurrentPage) {
    BarrierfreeAction forward{.type = BarrierfreeAction::SCROLL_FORWARD};
    EXPECT_TRUE(slider_->PerformBarrierfreeActionImpl(forward));
    for (int i = 0; i < 5; ++i) {
        Tick();
    }
    Draw();
    for (const int id : {0, 1}) {
        UIComponent& page = *holder_.FindComponentById(id);
        BarrierfreeNodeInfo info;
        page.GetBarrierfreeDelegate()->InitBarrierfreeNodeInfo(page, info);
        EXPECT_EQ(info.visibleToUser, id == 1);
    }
    EXPECT_EQ(Settle(), 1);
}

// Uses a list without a slider. The remover is registered first, so it takes the other listener
// out before the notification reaches it: "page 3" is not noted.
TEST_F(PageSliderTest, ListenersAreAddedOnceAndCanRemoveOthers) {
    struct Remover : UIPageSlider::UIPageChangeListener {
        void OnPageSelected(size_t) override { list->UnregisterObserver(*other); }
        UIPageSlider::PageChangeListeners* list;
        UIPageChangeListener* other;
    } remover;
    UIPageSlider::PageChangeListeners list;
    remover.list = &list;
    remover.other = this;
    list.RegisterObserver(remover);
    list.RegisterObserver(*this);
    EXPECT_THAT(CaptureLog([&] { list.RegisterObserver(*this); }), HasSubstr("already registered"));

    list.NotifyPageScrollStateChanged(1);
    list.NotifyPageSelected(3);
    // Noted once, so the second registration added nothing.
    EXPECT_EQ(TakeEvents(), "state 1");
    // The remover tries the same again, and taking out an unknown listener just leaves a message.
    EXPECT_THAT(CaptureLog([&] { list.NotifyPageSelected(3); }), HasSubstr("was not registered"));
}

// The slider is released in the middle of its own notification, before the indicator's turn in the
// list. The page is selected when the drag ends, which is the last thing Swipe does with the
// slider.
TEST_F(PageSliderTest, ListenerCanReleaseSliderBeforeIndicator) {
    struct Releaser : UIPageSlider::UIPageChangeListener {
        void OnPageSelected(size_t) override { slider->reset(); }
        HostOwned<Slider>* slider;
    } releaser;
    releaser.slider = &slider_;
    slider_->GetPageChangeListeners().RegisterObserver(releaser);
    UIPageSliderIndicator indicator;
    indicator.SetPageSlider(slider_.get());

    Swipe(-120);
    RunTasks();
    EXPECT_EQ(indicator.GetPageSlider(), nullptr);
    // Without a slider there is no item to select, so the indicator stays at -1.
    indicator.SetCurrentItem(1);
    EXPECT_EQ(indicator.GetCurrentItem(), -1);
}

/// An indicator of 150 x 40 pixels, in front of a slider with three pages. After ShowElements, its
/// row is 30 + 10 + 20 + 10 + 20 = 90 wide, and so goes from 30 to 120.
class PageIndicatorTest : public PageSliderTest {
protected:
    static constexpr int NORMAL_RED = 100;
    static constexpr int SELECTED_RED = 200;

    // The number of pages changes before the indicator gets the slider. The elements are prepared
    // but not set, so that a test can also see the indicator without them.
    PageIndicatorTest() {
        SetCount(3);
        indicator_.SetPageSlider(slider_.get());
        normal_.SetColor(Colors::RgbColor(NORMAL_RED, 0, 0));
        normal_.SetBounds({0, 0, 20, 20});
        selected_->SetColor(Colors::RgbColor(SELECTED_RED, 0, 0));
        selected_->SetBounds({0, 0, 30, 30});
        TakeEvents();
    }

    /// Lets the engine draw the indicator, and not the host.
    void ShowElements() {
        indicator_.SetItemElement(&normal_, selected_.get());
        indicator_.SetItemOffset(10);
    }

    ShapeElement normal_;
    // Owned by a pointer, so that a test can destroy it while the indicator still uses it.
    std::unique_ptr<ShapeElement> selected_ = std::make_unique<ShapeElement>();
    UIPageSliderIndicator& indicator_ = Add<UIPageSliderIndicator>(root_, {0, 0, 150, 40});
};

TEST_F(PageIndicatorTest, ListenerGetsSelectedItem) {
    auto listener = std::make_shared<UIPageSliderIndicator::ItemSelectionListener>();
    listener->onSelected = [](size_t item) { Note("dot " + to_string(item)); };
    indicator_.GetSelectionListeners().Add(listener);
    indicator_.SetCurrentItem(0);
    // The listener is called although item 0 is already selected, and the slider does not report a
    // turn.
    EXPECT_EQ(TakeEvents(), "dot 0");
}

TEST_F(PageIndicatorTest, EngineDrawsNothingByDefault) {
    indicator_.SetCurrentItem(0);
    Draw();
    EXPECT_EQ(received.At(75, 20), SK_ColorBLACK) << "page 0, which is behind the indicator";
}

// The row begins at (150 - 90) / 2 = 30. The selected element fills 30 to 59, the others 70 to 89
// and 100 to 119. Each element is also centred vertically in the 40 pixels: the small ones go from
// 10 to 29, the large one from 5 to 34.
TEST_F(PageIndicatorTest, ElementsFormCentredRow) {
    ShowElements();
    indicator_.SetCurrentItem(0);
    EXPECT_EQ(GetRedAt(29, 5), 0);
    EXPECT_EQ(GetRedAt(30, 5), SELECTED_RED);
    EXPECT_EQ(GetRedAt(70, 9), 0);
    EXPECT_EQ(GetRedAt(70, 10), NORMAL_RED);
    EXPECT_EQ(GetRedAt(119, 29), NORMAL_RED);
    EXPECT_EQ(GetRedAt(120, 29), 0);
}

// With the last item selected, the large element is at the end of the row and fills 90 to 119. At
// a height of 5 just the large element is visible, so this tells it from the small ones. Mirrored,
// it begins at 30.
TEST_F(PageIndicatorTest, SelectionTurnsSliderAndIsMirrored) {
    ShowElements();
    indicator_.SetCurrentItem(2);
    EXPECT_EQ(slider_->GetCurrentItem(), 2u);
    EXPECT_EQ(GetRedAt(119, 5), SELECTED_RED);
    indicator_.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    EXPECT_EQ(GetRedAt(30, 5), SELECTED_RED);
}

TEST_F(PageIndicatorTest, SelectionMovesToRemainingPage) {
    ShowElements();
    indicator_.SetCurrentItem(2);
    SetCount(1);
    EXPECT_EQ(indicator_.GetCurrentItem(), 0);
    // One element of 30 pixels remains, from 60 to 89, so the middle of the indicator lies in it.
    EXPECT_EQ(GetRedAt(75, 20), SELECTED_RED);
}

TEST_F(PageIndicatorTest, DefaultElementReplacesDestroyedOne) {
    ShowElements();
    selected_.reset();
    // Asks for a new frame, in which the indicator has to notice that its element is gone.
    indicator_.RequestUpdate();
    Draw();
    EXPECT_EQ(received.At(75, 30), SK_ColorGREEN) << "the default element of the selected page";
}

// Sets the elements, the provider and the slider after the indicators were laid out, and expects
// both the size and the drawing to follow. One indicator has a fixed size, the other takes the
// size of its dots.
TEST_F(PageSliderTest, IndicatorFollowsChangesAfterFirstLayout) {
    ShapeElement& dot = Make<ShapeElement>();
    dot.SetColor(Colors::RgbColor(100, 0, 0));
    dot.SetBounds({0, 0, 10, 20});
    auto& fixed = Add<UIPageSliderIndicator>(root_, {0, 0, PAGE, 20});
    auto& wrapped = Add<UIPageSliderIndicator>(root_, {0, 100, MATCH_CONTENT, MATCH_CONTENT});
    const auto getWrappedSize = [&] {
        Draw();
        return Vector2(wrapped.GetWidth(), wrapped.GetHeight());
    };
    JumpTo(4);
    for (UIPageSliderIndicator* indicator : {&fixed, &wrapped}) {
        indicator->SetPageSlider(slider_.get());
        // Forces a first layout without the dots, so that the later size cannot come from that
        // first layout.
        Draw();
        indicator->SetItemElement(&dot, &dot);
    }
    EXPECT_EQ(getWrappedSize(), Vector2(100, 20)) << "ten dots of 10 x 20";
    // Ten dots are 100 pixels wide and begin at (200 - 100) / 2 = 50 in the fixed indicator.
    EXPECT_EQ(GetRedAt(50, 10), 100);

    // Changed without a notification, so the indicator can learn the new number just from the
    // provider being set.
    count_ = 4;
    slider_->SetProvider(this);
    EXPECT_EQ(fixed.GetCurrentItem(), 0);
    EXPECT_EQ(getWrappedSize(), Vector2(40, 20));
    // `fixed` is 200 wide. Its four dots are centred, and so go from 80 to 120.
    EXPECT_EQ(GetRedAt(79, 10), 0);
    EXPECT_EQ(GetRedAt(80, 10), 100);

    wrapped.SetPageSlider(nullptr);
    Draw();
    // Without a slider the dots disappear, and page 0 with its red value 0 is visible at their
    // place.
    EXPECT_EQ(GetRedAt(5, 110), 0);
    fixed.EnableAnimation(true);
    EXPECT_EQ(GetRedAt(80, 10), 0) << "the host draws the animation";
}

/// A slider with three pages, to which the tests add buttons of 40 x 40 pixels.
class PageButtonsTest : public InputFixture, public FixedPages<3> {
protected:
    static constexpr int SIZE = 40;

    PageButtonsTest() {
        slider_.AddComponent(&holder_);
        for (int i = 0; i < 3; ++i) {
            holder_.AddComponent(&Make<UIStackLayout>());
        }
    }
    // The base classes are destroyed in reverse order, so the provider goes before the window that
    // holds the slider. The slider has to let go of it first.
    ~PageButtonsTest() override { slider_.SetProvider(nullptr); }

    // Adds to a page directly. The pages exist before the slider shows them, so this also works
    // before Show.
    UIComponent& AddButton(size_t page, Vector2<int> place) {
        UIComponent& button = Add(pages_[page], {place.x, place.y, SIZE, SIZE});
        button.SetFocusableInTouchMode(true);
        return button;
    }
    void Show() {
        slider_.SetProvider(this);
        Draw();
    }

    UIDirectionalLayout& holder_ = Make<UIDirectionalLayout>();
    // Leaves 50 pixels free above the slider and more below it, where tests place components
    // outside of it.
    UIPageSlider& slider_ = Add<UIPageSlider>(root_, {0, 50, 200, 100});
};

// Arrows along the main axis go from page to page although the buttons do not lie in one line.
// Arrows across it leave the slider.
TEST_F(PageButtonsTest, ArrowsLeadThroughPagesAlongMainAxisOnly) {
    using enum UIComponent::FocusSide;
    const std::array buttons{&AddButton(0, {0, 60}), &AddButton(1, {60, 0}),
                             &AddButton(2, {0, 60})};
    UIComponent& above = Add(root_, {150, 0, SIZE, SIZE});
    above.SetFocusableInTouchMode(true);
    Show();
    for (const auto& [rtl, orientation, next, previous] :
         {std::tuple{false, UIPageSlider::HORIZONTAL, FOCUS_RIGHT, FOCUS_LEFT},
          {true, UIPageSlider::HORIZONTAL, FOCUS_LEFT, FOCUS_RIGHT},
          {false, UIPageSlider::VERTICAL, FOCUS_DOWN, FOCUS_UP}}) {
        SCOPED_TRACE(testing::Message() << rtl << orientation);
        slider_.SetLayoutDirection(rtl);
        slider_.SetOrientation(orientation);
        slider_.SetCurrentItem(0, /*smooth=*/false);
        Draw();
        ASSERT_TRUE(buttons[0]->RequestFocus());
        // Goes to the last page and back to the first, so each round ends where it began.
        for (const auto& [side, page] :
             {std::pair{next, 1}, {next, 2}, {previous, 1}, {previous, 0}}) {
            EXPECT_TRUE(root_.FindFocus()->FindRequestNextFocus(side));
            EXPECT_EQ(root_.FindFocus(), buttons[page]);
        }
    }

    slider_.SetOrientation(UIPageSlider::HORIZONTAL);
    Draw();
    EXPECT_EQ(buttons[0]->FindNextFocus(FOCUS_UP), &above);
    // Nothing lies below the slider, and another page is no substitute.
    EXPECT_EQ(buttons[0]->FindNextFocus(FOCUS_DOWN), nullptr);
}

// In the vertical slider, page 0 lies between the row above and the current page 1, outside the
// visible area. The arrow has to pass over its button, or the focus would turn the slider back.
TEST_F(PageButtonsTest, ArrowIntoSliderInListTurnsNoPage) {
    AddButton(0, {0, 0});
    UIComponent& button = AddButton(1, {0, 0});
    slider_.SetOrientation(UIPageSlider::VERTICAL);
    // The slider itself must not take the focus in place of the button.
    slider_.SetFocusable(0);
    Show();
    slider_.SetCurrentItem(1, /*smooth=*/false);
    root_.RemoveComponent(&slider_);
    const UIMarginLayoutConfig config(200, 100);
    UIComponent& above = Make<UIComponent>();
    for (UIComponent* row : {&above, static_cast<UIComponent*>(&slider_)}) {
        row->SetLayoutConfig(&config);
    }
    above.SetFocusableInTouchMode(true);
    Add<ListContainerOf>(root_, {0, 0, 200, 200}, above, slider_);

    Draw();
    ASSERT_TRUE(above.RequestFocus());
    EXPECT_TRUE(above.FindRequestNextFocus(UIComponent::FOCUS_DOWN));
    EXPECT_TRUE(button.IsFocused());
}

TEST_F(PageButtonsTest, TurnMovesFocusToNewPage) {
    std::string clicks;
    std::array<UIComponent*, 3> buttons;
    for (size_t page = 0; page < 3; ++page) {
        buttons[page] = &AddButton(page, {0, 0});
        buttons[page]->SetOnClickCallback(
            [&clicks, page](UIComponent*) { clicks += std::to_string(page); });
    }
    Show();
    // Returns the pages whose buttons were clicked by one press, and empties the record for the
    // next.
    const auto pressEnter = [&] {
        for (const int32_t action : {KeyEvent::KEY_DOWN, KeyEvent::KEY_UP}) {
            root_.DispatchKeyEvent(KeyEvent::obtain(action, KeyCode::ENTER));
        }
        return std::exchange(clicks, "");
    };
    for (const bool smooth : {false, true}) {
        for (const size_t page : {1, 2, 0}) {
            // Requests the focus for the first turn. Later turns must still have it from the one
            // before.
            ASSERT_TRUE(root_.FindFocus() != nullptr || buttons[0]->RequestFocus());
            slider_.SetCurrentItem(page, smooth);
            // Enter may come too early, but never clicks on the old page.
            EXPECT_THAT(pressEnter(), testing::AnyOf("", std::to_string(page)));
            RunUntilIdle();
            EXPECT_TRUE(buttons[page]->IsFocused()) << page;
            EXPECT_EQ(pressEnter(), std::to_string(page));
        }
    }

    // If the new page has nothing that can take the focus, Enter clicks nothing.
    buttons[1]->SetFocusable(0);
    slider_.SetCurrentItem(1, /*smooth=*/false);
    RunUntilIdle();
    EXPECT_EQ(pressEnter(), "");
}

// A text field is passed over when a turn moves the focus, so nothing in the slider has it
// afterwards. The next key must still go on from the new page and reach that field.
TEST_F(PageButtonsTest, KeysReachTextThatGotNoFocusByTurn) {
    // The second page begins with a text field, which does not get the focus by a turn.
    struct Field : UIComponent {
        bool isCurrentViewEditable() override { return true; }
    };
    // Could take the focus too, so a key that started over at the root might land here.
    Add(root_, {0, 0, SIZE, SIZE}).SetFocusable(UIComponent::FOCUSABLE);
    UIComponent& button = AddButton(0, {0, 0});
    auto& field = Add<Field>(pages_[1], {0, 0, SIZE, SIZE});
    field.SetFocusable(UIComponent::FOCUSABLE);
    AddButton(1, {0, 60});
    Show();
    for (const bool smooth : {false, true}) {
        for (const int key : {KeyCode::TAB, KeyCode::DPAD_DOWN, KeyCode::DPAD_RIGHT}) {
            SCOPED_TRACE(testing::Message() << smooth << key);
            slider_.SetCurrentItem(0, /*smooth=*/false);
            Draw();
            ASSERT_TRUE(button.RequestFocus());

            slider_.SetCurrentItem(1, smooth);
            RunUntilIdle();
            EXPECT_FALSE(slider_.HasFocus());
            root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, key));
            EXPECT_TRUE(field.IsFocused());
        }
    }
}

// The middle page has nothing to focus, yet the crown has to keep reaching the slider there, or
// the second turn would not happen.
TEST_F(PageButtonsTest, CrownTurnsOnFromEmptyPage) {
    Add(root_, {0, 0, SIZE, SIZE}).SetFocusable(UIComponent::FOCUSABLE);
    UIComponent& button = AddButton(0, {0, 0});
    UIComponent& last = AddButton(2, {0, 0});
    Show();
    ASSERT_TRUE(button.RequestFocus());
    // Each turn of the crown shows the next page, first the empty one.
    for (int turn = 0; turn < 2; ++turn) {
        // A pause longer than the one that separates movements of the crown, so the three steps
        // form a turn of their own.
        Advance(1s);
        for (int step = 0; step < 3; ++step) {
            root_.DispatchRotationEvent({-1, SourceDevice::ROTATION, /*deviceId=*/{},
                                         /*inputDeviceId=*/0, /*occurredTime=*/0});
        }
        Advance(100ms);
        RunUntilIdle();
    }
    EXPECT_EQ(slider_.GetCurrentItem(), 2u);
    EXPECT_TRUE(last.IsFocused());
}

// The containers of the pages take the focus here, in place of any content. An arrow then turns
// the page and the focus stays in the slider.
TEST_F(PageButtonsTest, ArrowsTurnPagesWithoutFocusableContent) {
    holder_.ForEachChild([](UIComponent& page) { page.SetFocusable(UIComponent::FOCUSABLE); });
    UIComponent& below = Add(root_, {0, 160, SIZE, SIZE});
    below.SetFocusable(UIComponent::FOCUSABLE);
    for (const bool isRtl : {false, true}) {
        slider_.SetLayoutDirection(isRtl ? LAYOUT_DIRECTION_RTL : LAYOUT_DIRECTION_LTR);
        // Sets the provider again, which brings the slider back to page 0 for the second
        // direction.
        Show();
        const int next = isRtl ? KeyCode::DPAD_LEFT : KeyCode::DPAD_RIGHT;
        const int previous = isRtl ? KeyCode::DPAD_RIGHT : KeyCode::DPAD_LEFT;
        // Returns the current page, or -1 if the slider does not have the focus afterwards.
        const auto press = [&](int key) {
            root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, key));
            RunUntilIdle();
            return slider_.HasFocus() ? static_cast<int>(slider_.GetCurrentItem()) : -1;
        };

        EXPECT_EQ(press(KeyCode::TAB), 0);
        // The arrows stop at the last page.
        for (const auto& [key, page] : {std::pair{next, 1}, {next, 2}, {next, 2}, {previous, 1}}) {
            EXPECT_EQ(press(key), page) << isRtl;
        }

        EXPECT_EQ(press(KeyCode::DPAD_DOWN), -1);
        EXPECT_TRUE(below.IsFocused());
        // The way back leads to the page that was current before, not to the first one.
        EXPECT_EQ(press(KeyCode::DPAD_UP), 1);
        // Without a focused component, the tab key of the next round enters from outside again.
        root_.ClearFocus();
    }
}

// The new page is scrolled to 380 and shows 380 to 479. The focus must go to the button at 400 and
// not to the first one at 0, which would scroll the page back to its top.
TEST_F(PageButtonsTest, TurnMovesFocusWithoutScrollingNewPage) {
    UIComponent& button = AddButton(0, {0, 0});
    auto& view = Add<UIScrollView>(pages_[1], {0, 0, 200, 100});
    auto& content = Add<UIComponentContainer>(view, {0, 0, 200, 1000});
    for (int i = 0; i < 5; ++i) {
        Add(content, {0, i * 200, 50, 50}).SetFocusableInTouchMode(true);
    }
    Show();
    // The third button begins at 400, and is the first in view.
    view.ScrollTo(0, 380);
    ASSERT_TRUE(button.RequestFocus());

    slider_.SetCurrentItem(1, /*smooth=*/true);
    RunUntilIdle();
    EXPECT_TRUE(content.GetChildAt(2)->IsFocused());
    EXPECT_EQ(view.GetScrollY(), 380);
}

// The turn moves the focus just if the new button is completely in view. The slider begins at 50,
// so its buttons cover 50 to 89: at a scroll position of 70 they are cut off, and at 500 they are
// gone. The surrounding view must not scroll in any case.
TEST_F(PageButtonsTest, TurnDoesNotScrollSliderBackIntoView) {
    std::array<UIComponent*, 3> buttons;
    for (size_t page = 0; page < 3; ++page) {
        buttons[page] = &AddButton(page, {0, 0});
    }
    root_.RemoveComponent(&slider_);
    auto& view = Add<UIScrollView>(root_, {0, 0, 200, 200});
    auto& article = Add<UIComponentContainer>(view, {0, 0, 200, 1000});
    Place(article, slider_, {0, 50, 200, 100});
    Add(article, {0, 900, 100, 100});
    Show();
    // The button of the current page is in view, partly in view, and out of view.
    for (const int scroll : {0, 70, 500}) {
        SCOPED_TRACE(scroll);
        slider_.SetCurrentItem(0, /*smooth=*/false);
        ASSERT_TRUE(buttons[0]->RequestFocus());
        RunUntilIdle();
        // Scrolls after the focus request, since the request itself may scroll the button into
        // view.
        view.ScrollTo(0, scroll);
        RunUntilIdle();

        for (const size_t page : {1, 2}) {
            slider_.SetCurrentItem(page, /*smooth=*/true);
            RunUntilIdle();
            EXPECT_EQ(view.GetScrollY(), scroll);
            EXPECT_EQ(buttons[page]->IsFocused(), scroll == 0);
            // The old button loses the focus even when no other component takes it.
            EXPECT_FALSE(buttons[page - 1]->IsFocused());
        }
    }
}

// Each change makes the slider ask for its pages again. The fixture hands out the same components,
// so the focus must return to the same button, and the current page must stay.
TEST_F(PageButtonsTest, FocusStaysOnComponentOfPageCreatedAgain) {
    UIComponent& button = AddButton(1, {0, 0});
    Show();
    // This also turns the slider to page 1, which the checks below rely on.
    ASSERT_TRUE(button.RequestFocus());
    const std::function<void()> changes[] = {
        [&] { slider_.SetLayoutDirection(LAYOUT_DIRECTION_RTL); }, [&] { slider_.ReloadData(); },
        [&] { slider_.SetCircularModeEnabled(true); }};
    for (const auto& change : changes) {
        change();
        Draw();
        EXPECT_TRUE(button.IsFocused());
        EXPECT_EQ(slider_.GetCurrentItem(), 1u);
    }
}

/// A flipper with the pages a, b and c.
class PageFlipperTest : public InputFixture {
protected:
    PageFlipperTest() {
        for (const wchar_t* name : {L"a", L"b", L"c"}) {
            AddPage(name, /*index=*/-1);
        }
        Draw();
    }

    void AddPage(const wchar_t* name, int index) {
        auto& page = Make<UIComponent>();
        page.SetName(name);
        flipper_.AddComponent(&page, index);
    }
    /// Returns the names of the visible pages, with "-" for each hidden one.
    std::wstring GetVisiblePages() {
        std::wstring names;
        flipper_.ForEachChild([&](UIComponent& page) {
            names += page.GetVisibility() == UIComponent::VISIBLE ? page.GetName() : L"-";
        });
        return names;
    }
    /// Draws a frame now, and another after this time.
    void Pass(int ms) {
        // The frame without any time in between lets a flip that was just requested begin now, so
        // that the time that follows counts fully for it.
        Tick(std::chrono::milliseconds(0));
        Tick(std::chrono::milliseconds(ms));
    }

    UIPageFlipper& flipper_ = Add<UIPageFlipper>(root_, {0, 0, PAGE, PAGE});
};

// Goes back from the first page to the last by a call, and from the last to the first by the
// timer.
TEST_F(PageFlipperTest, WrapsAroundByCallAndByTimer) {
    flipper_.ShowPrevious();
    EXPECT_EQ(GetVisiblePages(), L"--c");

    flipper_.StartFlipping();
    // The next page comes after 3000 ms.
    Pass(2990);
    EXPECT_EQ(GetVisiblePages(), L"--c");
    // 2990 + 20 = 3010 ms, just past the interval.
    Pass(20);
    EXPECT_EQ(GetVisiblePages(), L"a--");

    flipper_.StopFlipping();
    // Longer than the interval, so a timer that was still running would turn the page.
    Pass(4000);
    EXPECT_THAT(CaptureLog([&] { flipper_.SetCurrentIndex(5); }), HasSubstr("[5 >= 3]"));
    EXPECT_EQ(GetVisiblePages(), L"a--");
}

// The focus goes along with the timer as long as the old page has it. If no page has it, a flip
// must not take it.
TEST_F(PageFlipperTest, NewPageTakesFocusFromOldPage) {
    flipper_.ForEachChild([](UIComponent& page) { page.SetFocusable(UIComponent::FOCUSABLE); });
    ASSERT_TRUE(flipper_.GetChildAt(0)->RequestFocus());
    flipper_.StartFlipping();
    for (const int page : {1, 2, 0}) {
        Pass(3010);
        Draw();
        EXPECT_TRUE(flipper_.GetChildAt(page)->IsFocused()) << page;
    }

    flipper_.GetChildAt(0)->ClearFocus();
    Pass(3010);
    EXPECT_FALSE(flipper_.HasFocus());
    flipper_.StopFlipping();
}

// The index belongs to the shown page and not to a number: it grows when a page is added before
// it, and shrinks when one is removed.
TEST_F(PageFlipperTest, IndexFollowsShownPage) {
    flipper_.SetCurrentIndex(1);
    // The pages are d, a, b and c now.
    AddPage(L"d", /*index=*/0);
    EXPECT_EQ(flipper_.GetCurrentIndex(), 2u);

    flipper_.RemoveComponents(/*firstIndex=*/1, /*count=*/1);
    EXPECT_EQ(flipper_.GetCurrentIndex(), 1u);
    EXPECT_EQ(GetVisiblePages(), L"-b-");

    // The current page itself is removed, and the page that moves to its index takes over.
    flipper_.RemoveComponentAt(1);
    EXPECT_EQ(GetVisiblePages(), L"-c");
    // Now the current page was the last one, so the one before it is shown.
    flipper_.RemoveComponentAt(1);
    EXPECT_EQ(GetVisiblePages(), L"d");
}

// The floating child stays visible and is not counted as a page. It also stays behind the pages: d
// and e are appended, yet come before h.
TEST_F(PageFlipperTest, FloatingChildOfRootIsNoPage) {
    // Children float only in a root, so the flipper must have no parent.
    root_.RemoveComponent(&flipper_);
    const UIFloatingLayoutConfig floating(10, 10);
    UIComponent handle;
    handle.SetName(L"h");
    handle.SetLayoutConfig(&floating);
    flipper_.AddComponent(&handle);
    EXPECT_EQ(GetVisiblePages(), L"a--h");

    AddPage(L"d", /*index=*/-1);
    // Wraps from a to d, the last page, and not to the floating child.
    flipper_.ShowPrevious();
    EXPECT_EQ(GetVisiblePages(), L"---dh");
    flipper_.ShowNext();
    EXPECT_EQ(GetVisiblePages(), L"a---h");

    flipper_.RemoveComponents(/*firstIndex=*/0, /*count=*/4);  // all four pages
    EXPECT_EQ(flipper_.GetCurrentComponent(), nullptr);
    AddPage(L"e", /*index=*/-1);
    EXPECT_EQ(GetVisiblePages(), L"eh");
}

TEST_F(PageFlipperTest, LeavingPageIsVisibleUntilAnimatorStops) {
    // Owned by a pointer, because the test destroys the animator while it is in use.
    auto out = std::make_unique<ViewPropertyAnimator>();
    out->MoveByX(-PAGE);
    flipper_.SetOutgoingAnimation(out.get());
    flipper_.ShowNext();
    Pass(100);
    EXPECT_EQ(GetVisiblePages(), L"ab-");

    // Turns back during the animation: page a, which was leaving, is the current one again and
    // must not be hidden when its animation ends.
    flipper_.ShowPrevious();
    Pass(1000);
    EXPECT_EQ(GetVisiblePages(), L"a--");

    flipper_.ShowNext();
    out.reset();
    // Checked without a new frame: the end of the animator hides the leaving page immediately.
    EXPECT_EQ(GetVisiblePages(), L"-b-");
    flipper_.ShowNext();
    EXPECT_EQ(GetVisiblePages(), L"--c");
}

// Page b is the later child and lies above a. While it fades out it still catches a tap, but it
// must not react to it.
TEST_F(PageFlipperTest, LeavingPageSwallowsTaps) {
    ViewPropertyAnimator fade;
    fade.Alpha(0.5f);
    flipper_.SetOutgoingAnimation(&fade);
    flipper_.GetChildAt(0)->SetOnClickCallback(EventRecorder("a"));
    flipper_.GetChildAt(1)->SetOnClickCallback(EventRecorder("b"));
    flipper_.ShowNext();
    RunUntilIdle();
    touch_.Tap({10, 10});  // clicks b

    flipper_.ShowPrevious();
    Draw();
    touch_.Tap({10, 10});  // clicks nothing: b is leaving, and still lies above a
    EXPECT_EQ(TakeEvents(), "b");

    RunUntilIdle();
    touch_.Tap({10, 10});
    EXPECT_EQ(TakeEvents(), "a");
}

TEST_F(PageFlipperTest, PagesRegainOwnLookHoweverAnimationsEnd) {
    using Animators = std::array<ViewPropertyAnimator, 2>;
    const auto use = [&](Animators& animators) {
        flipper_.SetIncomingAnimation(&animators[0]);
        flipper_.SetOutgoingAnimation(&animators[1]);
    };
    const auto useNone = [&] {
        flipper_.SetIncomingAnimation(nullptr);
        flipper_.SetOutgoingAnimation(nullptr);
    };
    // Each page is green, with half the alpha, and has a blue square in its upper left corner.
    flipper_.ForEachChild([&](UIComponent& page) {
        Paint(page, SK_ColorGREEN);
        page.SetAlpha(0.5f);
        ShapeElement& corner = Make<ShapeElement>();
        corner.SetColor(Colors::RgbColor::FromArgbInt(SK_ColorBLUE));
        corner.SetBounds({0, 0, 10, 10});
        page.SetForeground(&corner);
    });
    RunUntilIdle();
    // All three pages look the same, so this one image serves as the reference for whichever page
    // is shown.
    const std::vector<uint32_t> ownLook = received.last.pixels;

    // Points to the animators of the present round, so that the entries of the list can stop or
    // reset them.
    Animators* fading = nullptr;
    // Each of these ends the running animations, or replaces them.
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"play to the end", [&] { RunUntilIdle(); }},
        {"remove animators", [&] { useNone(); }},
        {"replace animators", [&] { use(Make<Animators>()); }},
        {"stop", [&] { (*fading)[0].Stop(), (*fading)[1].Stop(), useNone(); }},
        {"reset", [&] { (*fading)[0].Reset(); }},
        {"turn on", [&] { flipper_.ShowNext(); }},
        {"turn back", [&] { flipper_.ShowPrevious(); }},
        {"add page again",
         [&] {
             UIComponent* const page = flipper_.GetCurrentComponent();
             flipper_.RemoveComponent(page);
             flipper_.AddComponent(page);
         }},
    };
    for (const auto& [name, end] : ends) {
        // Made by the fixture and not as a local variable, so that they still exist when a later
        // round replaces them.
        fading = &Make<Animators>();
        auto& [in, out] = *fading;
        in.AlphaFrom(0);
        in.Alpha(1);
        in.MoveFromX(PAGE);
        in.MoveToX(0);
        out.Alpha(0);
        out.ScaleX(0.1f);
        out.MoveByX(-PAGE);
        out.Rotation(90);
        use(*fading);
        flipper_.ShowNext();
        // Long enough to be in the middle of the animation, where alpha, place, size and rotation
        // all differ from the page's own look.
        Pass(100);
        end();
        // Checks the page at the end of the animation and then three more flips, which show each
        // of the three pages, also the one that was leaving.
        for (int flip = 0; flip < 4; ++flip) {
            RunUntilIdle();
            EXPECT_TRUE(received.last.pixels == ownLook) << name << ", flip " << flip;
            if (flip == 0) {
                // The other flips come without an animation.
                useNone();
            }
            flipper_.ShowNext();
        }
        // The animations must not have changed the alpha that the page itself was given.
        flipper_.ForEachChild([](UIComponent& page) { EXPECT_EQ(page.GetAlpha(), 0.5f); });
    }
}

// The sum starts from the given 0.25 and not from the alpha of the page: 0.25 + 0.5 = 0.75. These
// values are exact as floats, so they can be compared directly.
TEST_F(PageFlipperTest, AlphaChangeCountsFromGivenStart) {
    ViewPropertyAnimator& fade = Make<ViewPropertyAnimator>();
    fade.AlphaFrom(0.25f);
    fade.AlphaBy(0.5f);
    flipper_.SetIncomingAnimation(&fade);
    flipper_.ShowNext();
    Pass(1000);
    EXPECT_EQ(flipper_.GetCurrentComponent()->GetLayerGroup().GetAlpha(), 0.75f);
}

TEST_F(PageFlipperTest, RemovedAnimatorCanStillBePlayed) {
    ViewPropertyAnimator& fade = Make<ViewPropertyAnimator>();
    fade.AlphaFrom(0);
    fade.Alpha(1);
    flipper_.SetIncomingAnimation(&fade);
    flipper_.ShowNext();
    Pass(1000);

    flipper_.SetIncomingAnimation(nullptr);
    UIComponent* const page = flipper_.GetCurrentComponent();
    // Starts the animator without the flipper. It still has its last page as the target, and makes
    // it transparent again for a while.
    fade.Start();
    Pass(100);
    EXPECT_LT(page->GetLayerGroup().GetAlpha(), 1);
    Pass(1000);

    // With a target set by the caller, the animator changes the page's own alpha, which GetAlpha
    // returns.
    fade.SetTarget(page);
    fade.Alpha(0.25f);
    fade.Start();
    Pass(1000);
    EXPECT_EQ(page->GetAlpha(), 0.25f);
}

// Mixes turns, additions, removals and changes of the animators, also from the callbacks of the
// animators. After everything has ended, exactly the current page is visible and no page keeps a
// changed alpha.
TEST_F(PageFlipperTest, AfterRandomCallsOnlyCurrentPageIsVisible) {
    // Many of the random indices do not exist, and their messages would fill the log.
    SetGlobalLogLevel(Logger::FATAL);
    ViewPropertyAnimator& in = Make<ViewPropertyAnimator>();
    ViewPropertyAnimator& out = Make<ViewPropertyAnimator>();
    in.AlphaFrom(0);
    in.Alpha(1);
    out.MoveByX(-PAGE);
    std::mt19937 random;
    // Returns a number from 0 to limit - 1.
    const auto below = [&](int limit) { return static_cast<int>(random() % limit); };
    for (ViewPropertyAnimator* animator : {&in, &out}) {
        const auto turnSometimes = [&] {
            // About one of eight starts or stops of an animator causes another turn, in the middle
            // of the flipper's own work.
            below(8) == 0 ? flipper_.SetCurrentIndex(below(5)) : void();
        };
        animator->SetStartCallback(turnSometimes);
        animator->SetStopCallback(turnSometimes);
    }
    for (int seed = 0; seed < 50; ++seed) {
        SCOPED_TRACE(seed);
        // Seeded anew for each round, so a failing round can be repeated by itself with the number
        // from the trace.
        random.seed(seed);
        std::array<UIComponent, 5> pages;
        flipper_.RemoveRemoveAllComponents();
        for (int i = 0; i < 30; ++i) {
            UIComponent& page = pages[below(5)];
            const std::function<void()> uses[] = {
                [&] { flipper_.ShowNext(); },
                [&] { flipper_.ShowPrevious(); },
                [&] { flipper_.SetCurrentIndex(below(5)); },
                [&] { flipper_.AddComponent(&page, /*index=*/below(2) - 1); },
                [&] { flipper_.AddComponent(&page, /*index=*/-1); },
                [&] { flipper_.RemoveComponent(&page); },
                [&] { flipper_.SetIncomingAnimation(below(2) == 0 ? &in : nullptr); },
                [&] { flipper_.SetOutgoingAnimation(below(2) == 0 ? &out : nullptr); },
                [&] { Pass(below(400)); },
            };
            uses[below(std::size(uses))]();
        }
        Pass(1000);
        // A callback at the end of an animation may begin another turn, which gets its time here.
        Pass(1000);
        flipper_.ForEachChild([&](UIComponent& page) {
            EXPECT_EQ(page.GetVisibility() == UIComponent::VISIBLE,
                      &page == flipper_.GetCurrentComponent());
            EXPECT_EQ(page.GetLayerGroup().GetAlpha(), 1);
        });
        // As long as there is a child, one of them is the current page.
        EXPECT_EQ(flipper_.GetCurrentComponent() == nullptr, flipper_.GetChildCount() == 0);
    }
    // The level is global and would affect the tests that follow.
    SetGlobalLogLevel(Logger::INFO);
}

// The leaving page is destroyed while the animator still moves it. The animator then gets the
// current page as its target, and its end must not hide that page as if it were leaving.
TEST_F(PageFlipperTest, LeavingPageCanBeDestroyedBeforeAnimator) {
    auto page = std::make_unique<UIComponent>();
    flipper_.AddComponent(page.get(), /*index=*/0);
    flipper_.SetCurrentIndex(0);

    auto& out = Make<ViewPropertyAnimator>();
    out.MoveByX(-PAGE);
    flipper_.SetOutgoingAnimation(&out);
    flipper_.ShowNext();
    Pass(100);

    page.reset();
    out.SetTarget(flipper_.GetCurrentComponent());
    out.Start();
    Pass(1000);
    EXPECT_EQ(GetVisiblePages(), L"a--");
    // The destroyed page was the first child, so a has moved from index 1 to 0.
    EXPECT_EQ(flipper_.GetCurrentIndex(), 0u);
}

}  // namespace
}  // namespace KIVO::QOR
