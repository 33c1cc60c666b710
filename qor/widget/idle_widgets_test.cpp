/*
 * Tests that widgets which animate by themselves stop requesting frames while they can't be seen,
 * and carry on correctly once they can. The fixture builds the widgets and lets simulated time
 * pass, while CountFrames reports how many ticks drew something, so a count of zero means at rest
 * and a high one means moving. The first two tests apply this to a list of moving widgets,
 * combined in the first with a list of ways to hide them. The others check state instead: a stop
 * or a page turn made during hiding has to hold afterwards, and texts and page indices have to
 * match the time that has passed.
 */
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "base/system_clock.h"
#include "gtest/gtest.h"
#include "qor/animation/view_property_animator.h"
#include "qor/element/frame_animation_element.h"
#include "qor/layout/ui_directional_layout.h"
#include "qor/text/auto_scroll.h"
#include "qor/widget/clock/ui_clock.h"
#include "qor/widget/clock/ui_tick_timer.h"
#include "qor/widget/pager/ui_page_flipper.h"
#include "qor/widget/pager/ui_page_slider.h"
#include "qor/widget/progress/ui_round_progress_bar.h"
#include "qor/widget/scroll/ui_scroll_view.h"
#include "testing/fixed_pages.h"
#include "testing/layout_fixture.h"

namespace KIVO::QOR {
namespace {

using namespace std::chrono_literals;

/// Widgets that change by themselves, and request frames for that. While such a widget can't be
/// seen, it has to request none.
class IdleWidgetsTest : public RootFixture, public FixedPages<2> {
protected:
    IdleWidgetsTest() : RootFixture(100, 100, /*density=*/1) {}
    // The fixture is itself the provider, and slider_ is only a reference, so the slider outlives
    // this body. FixedPages is destroyed before RootFixture, so the slider has to let go of its
    // provider first.
    ~IdleWidgetsTest() override { slider_.SetProvider(nullptr); }

    /// The name of a widget, and a function that adds it to a parent and starts it.
    using MovingWidget = std::pair<const char*, std::function<UIComponent&(UIComponentContainer&)>>;

    inline static const RectT<int> BOUNDS{0, 0, 80, 40};

    // The functions capture the fixture and make a new widget at each call, so one entry can serve
    // many runs in different parents.
    std::vector<MovingWidget> GetMovingWidgets() {
        return {
            {"clock",
             [this](auto& parent) -> UIComponent& { return Add<UIClock>(parent, BOUNDS); }},
            {"tick timer",
             [this](auto& parent) -> UIComponent& {
                 auto& timer = Add<UITickTimer>(parent, BOUNDS);
                 timer.Start();
                 return timer;
             }},
            {"flipper",
             [this](auto& parent) -> UIComponent& {
                 auto& flipper = Add<UIPageFlipper>(parent, BOUNDS);
                 for (const SkColor color : {SK_ColorRED, SK_ColorBLUE}) {
                     Paint(Add(flipper, BOUNDS), color);
                 }
                 // A period of 1000 ms is longer than the 480 ms that ExpectMoving measures. That
                 // span may contain no flip, yet the flipper still has to draw in nearly all its
                 // ticks.
                 flipper.SetFlipPeriod(1000);
                 flipper.StartFlipping();
                 return flipper;
             }},
            {"background",
             [this](auto& parent) -> UIComponent& {
                 UIComponent& box = Add(parent, BOUNDS);
                 auto& frames = Make<FrameAnimationElement>();
                 for (const SkColor color : {SK_ColorRED, SK_ColorBLUE}) {
                     auto& frame = Make<ShapeElement>();
                     frame.SetColor(Colors::RgbColor::FromArgbInt(color));
                     // An image lasts as long as one tick, so the background has something new to
                     // draw at nearly every tick.
                     frames.AddFrame(&frame, 16);
                 }
                 box.SetBackground(&frames);
                 frames.Start();
                 return box;
             }},
            {"bar", [this](auto& parent) -> UIComponent& { return AddBar<UIProgressBar>(parent); }},
            {"ring",
             [this](auto& parent) -> UIComponent& { return AddBar<UIRoundProgressBar>(parent); }},
            {"marquee", [this](auto& parent) -> UIComponent& { return AddMarquee(parent); }},
        };
    }

    UIText& AddMarquee(UIComponentContainer& parent) {
        auto& text = Add<UIText>(parent, BOUNDS);
        // The text has to be wider than the 80 of BOUNDS, or there would be nothing to scroll.
        text.SetText(std::u16string(u"wider than its view"));
        text.SetEllipsize(QORPaint::MARQUEE);
        // With a limited count the marquee could end by itself, and a frame count of zero would no
        // longer show that hiding or stopping it was the cause.
        text.SetAutoScrollCount(AutoScroll::ENDLESS);
        text.StartAutoScroll();
        return text;
    }

    template <typename Bar>
    UIComponent& AddBar(UIComponentContainer& parent) {
        auto& bar = Add<Bar>(parent, BOUNDS);
        auto& element = Make<ShapeElement>();
        element.SetShape(ShapeElement::ARC);
        element.SetStroke(10, Colors::RgbPalette::Red());
        bar.SetIndeterminateElement(&element);
        bar.SetIndeterminate(true);
        return bar;
    }

    /// Shows the two pages in the slider. For that, the slider needs a holder with a container for
    /// the current page and one for each neighbour.
    void ShowPages() {
        auto& holder = Make<UIDirectionalLayout>();
        for (int i = 0; i < 3; ++i) {
            holder.AddComponent(&Make<UIStackLayout>());
        }
        slider_.AddComponent(&holder);
        slider_.SetProvider(this);
    }

    /// Lets this time pass, with a tick of the display every 16 ms. Returns how many ticks drew a
    /// frame because it was requested. A widget that moves needs nearly all of them.
    int CountFrames(std::chrono::milliseconds time) {
        int frames = 0;
        // Time passes in whole ticks, rounded up: 480 ms are 30 ticks, but 1000 ms become 63
        // ticks, or 1008 ms.
        for (; time > 0ms; time -= TICK_TIME) {
            // The system clock and the tick advance by the same step, so widgets that read the
            // time agree with those that add up ticks.
            SystemClock::Set(SystemClock::Now() + TICK_TIME);
            frames += Tick(TICK_TIME);
        }
        FinishDrawing();
        return frames;
    }

    void ExpectMoving() {
        EXPECT_GT(CountFrames(480ms), 25);  // of 30 ticks
    }

    /// Adds a flipper with five pages that begins to flip. Each flip fades both pages.
    UIPageFlipper& AddFlipper(int y) {
        auto& flipper = Add<UIPageFlipper>(root_, {0, y, 100, 20});
        for (int i = 0; i < 5; ++i) {
            Add(flipper, BOUNDS);
        }
        // Each direction gets its own animator. It ends at an alpha of 0.5, so the pages keep a
        // trace of the fade that a comparison can find. The 50 ms take about four ticks, far less
        // than the time between flips.
        for (const auto set :
             {&UIPageFlipper::SetIncomingAnimation, &UIPageFlipper::SetOutgoingAnimation}) {
            auto& animator = Make<ViewPropertyAnimator>();
            animator.SetDuration(50);
            animator.Alpha(0.5f);
            (flipper.*set)(&animator);
        }
        // This is 1600 ms, a whole number of ticks, so flips don't drift against the tick.
        flipper.SetFlipPeriod(100 * TICK_TIME.count());
        flipper.StartFlipping();
        return flipper;
    }

    static constexpr std::chrono::milliseconds TICK_TIME = 16ms;
    UIPageSlider& slider_ = Add<UIPageSlider>(root_, {0, 0, 100, 100});
};

TEST_F(IdleWidgetsTest, InvisibleWidgetsRequestNoFramesUntilShownAgain) {
    struct Hiding {
        const char* name;
        std::function<void(UIScrollView&, UIComponent&, bool hide)> set;
    };
    const std::vector<Hiding> hidings = {
        {"hidden",
         [](auto&, UIComponent& it, bool hide) {
             it.SetVisibility(hide ? UIComponent::HIDDEN : UIComponent::VISIBLE);
         }},
        {"invisible",
         [](auto&, UIComponent& it, bool hide) {
             it.SetVisibility(hide ? UIComponent::INVISIBLE : UIComponent::VISIBLE);
         }},
        {"in a hidden view",
         [](auto& view, UIComponent&, bool hide) {
             view.SetVisibility(hide ? UIComponent::HIDDEN : UIComponent::VISIBLE);
         }},
        {"in an invisible view",
         [](auto& view, UIComponent&, bool hide) {
             view.SetVisibility(hide ? UIComponent::INVISIBLE : UIComponent::VISIBLE);
         }},
        {"scrolled out of view",
         [](auto& view, UIComponent&, bool hide) { view.ScrollTo(0, hide ? 200 : 0); }},
        {"out of the tree",
         [this](auto& view, UIComponent&, bool hide) {
             if (hide) {
                 // The same view is added back later with the widget still in it, so the widget
                 // has to resume without being started again.
                 pages_[0].RemoveComponent(&view);
             } else {
                 pages_[0].AddComponent(&view);
             }
         }},
        {"in a page that has gone",
         [this](auto&, UIComponent&, bool hide) {
             // A smooth change would slide the pages and request frames of its own.
             slider_.SetCurrentItem(hide ? 1 : 0, /*smooth=*/false);
         }},
        {"in no window",
         [this](auto&, UIComponent&, bool hide) {
             Window().SetRenderTarget(hide ? nullptr : &Output());
             Director().ScheduleDoFrame(/*force=*/false);  // as QORWindow does for a new target
         }},
    };
    ShowPages();
    for (const auto& [name, make] : GetMovingWidgets()) {
        for (const Hiding& hiding : hidings) {
            // The checks are shared by many combinations, so a failure needs a label such as
            // "clock hidden" to tell which one it was.
            SCOPED_TRACE(std::string(name) + " " + hiding.name);
            auto& view = Add<UIScrollView>(pages_[0], {0, 0, 100, 100});
            auto& content = Add<UIStackLayout>(view, {0, 0, 100, MATCH_CONTENT});
            // The tile makes the content 400 high in a view of 100, so it can scroll by up to 300.
            // Scrolling to 200 moves the widget from 0..40 to -200..-160, entirely above the view.
            Add<Tile>(content, {0, 0, 100, 400});
            UIComponent& widget = make(content);
            Draw();
            // Shows that the widget does request frames, without which the zero below would prove
            // nothing.
            ExpectMoving();

            hiding.set(view, widget, /*hide=*/true);
            CountFrames(2000ms);  // the scroll bars fade out
            // Three seconds are long enough for several changes of the clock, the timer and the
            // flipper, so a widget that wakes only now and then is noticed too.
            EXPECT_EQ(CountFrames(3000ms), 0);

            hiding.set(view, widget, /*hide=*/false);
            ExpectMoving();
            // The widget is moving again, so it has to go before the next combination counts
            // frames.
            pages_[0].RemoveComponent(&view);
        }
    }
}

TEST_F(IdleWidgetsTest, ClippedWidgetsResumeWhenParentStopsClipping) {
    for (const auto& [name, make] : GetMovingWidgets()) {
        SCOPED_TRACE(name);
        auto& parent = Add<UIComponentContainer>(root_, {0, 0, 100, 20});
        // The widget covers 30 to 70, outside the parent but inside the root, which is 100 high.
        // Clipping alone decides whether it can be seen.
        make(parent).SetPosition({0, 30});  // below the parent, which is 20 high
        Draw();
        CountFrames(1000ms);  // lets it come to rest
        EXPECT_EQ(CountFrames(1000ms), 0);

        // Nothing draws explicitly after this, so the change itself has to lead to the frames that
        // are counted next.
        parent.SetClipEnabled(false);
        ExpectMoving();
        root_.RemoveComponent(&parent);
    }
}

TEST_F(IdleWidgetsTest, MarqueeStoppedWithoutWindowStaysStopped) {
    UIText& text = AddMarquee(root_);
    Draw();

    Window().SetRenderTarget(nullptr);
    // The stop comes while there is no render target. Getting a target back must not resume the
    // scrolling that was interrupted.
    text.StopAutoScroll();
    Window().SetRenderTarget(&Output());
    Draw();
    CountFrames(480ms);  // lets it come to rest
    EXPECT_EQ(CountFrames(480ms), 0);
}

TEST_F(IdleWidgetsTest, HiddenFlipperReachesSamePagesAsVisibleFlipper) {
    UIPageFlipper& visible = AddFlipper(/*y=*/60);
    UIPageFlipper& hidden = AddFlipper(/*y=*/80);
    Draw();
    const auto expectSamePages = [&] {
        EXPECT_EQ(hidden.GetCurrentIndex(), visible.GetCurrentIndex());
        for (size_t i = 0; i < 5; ++i) {
            const UIComponent& page = *hidden.GetChildAt(i);
            const UIComponent& twin = *visible.GetChildAt(i);
            EXPECT_EQ(page.GetVisibility(), twin.GetVisibility());
            EXPECT_EQ(page.GetLayerGroup().GetAlpha(), twin.GetLayerGroup().GetAlpha());
        }
    };

    // Both flippers are still on page 0 here, as the first flip is due after 1600 ms. The four
    // flips up to the next check thus fall in the time when one is invisible.
    CountFrames(480ms);
    hidden.SetVisibility(UIComponent::INVISIBLE);
    CountFrames(7500ms);  // nearly 8 s in all, and a flip every 1.6 s
    expectSamePages();
    // The two counts add up to 7984 ms. Flips at 1600, 3200, 4800 and 6400 ms lead from page 0 to
    // page 4, and the fifth would come at 8000 ms.
    EXPECT_EQ(visible.GetCurrentIndex(), 4u);

    // A call turns both flippers while one is hidden.
    for (UIPageFlipper* flipper : {&visible, &hidden}) {
        flipper->ShowNext();
    }
    CountFrames(4500ms);

    // Once it is visible, the hidden flipper shows the same page, and both turn together.
    hidden.SetVisibility(UIComponent::VISIBLE);
    // Ten ticks leave time for a fade of 50 ms to end before the pages are compared.
    CountFrames(160ms);
    expectSamePages();
    // The 20 steps cover 3200 ms, or two flip periods, so the comparison spans further turns with
    // both flippers visible.
    for (int i = 0; i < 20; ++i) {
        CountFrames(160ms);
        expectSamePages();
    }
}

TEST_F(IdleWidgetsTest, WidgetsAreUpToDateWhenShownAgain) {
    UIClock& clock = Add<UIClock>(root_, {0, 0, 100, 20});
    UITickTimer& timer = Add<UITickTimer>(root_, {0, 20, 100, 20});
    UIPageFlipper& flipper = Add<UIPageFlipper>(root_, {0, 60, 100, 20});
    Add(flipper, BOUNDS);
    Add(flipper, BOUNDS);
    timer.Start();
    flipper.StartFlipping();
    Draw();

    const std::u16string textBefore = clock.GetText();
    const std::vector<UIComponent*> widgets = {&clock, &timer, &flipper};
    for (UIComponent* each : widgets) {
        each->SetVisibility(UIComponent::HIDDEN);
    }
    // Exactly 625 ticks, with no rounding, so the texts below can be compared to the second.
    CountFrames(10s);
    EXPECT_EQ(clock.GetText(), textBefore);  // a hidden clock does not change its text
    EXPECT_TRUE(flipper.IsFlipping());

    for (UIComponent* each : widgets) {
        each->SetVisibility(UIComponent::VISIBLE);
    }
    // A single tick has to bring the widgets up to date, however long they were hidden.
    Tick();
    EXPECT_EQ(clock.GetText(), u"10:00:10");  // tests begin at 10:00:00
    EXPECT_EQ(timer.GetText(), u"00:10");
    // The index goes from 0 to 1, 0 and 1 again, at 3, 6 and 9 s.
    EXPECT_EQ(flipper.GetCurrentIndex(), 1u);  // after three flips between two pages, every 3 s
}

TEST_F(IdleWidgetsTest, HiddenTickTimerIsUpToDateWhenStopped) {
    UITickTimer& timer = Add<UITickTimer>(root_, {0, 40, 100, 20});
    timer.Start();
    Draw();
    timer.SetVisibility(UIComponent::HIDDEN);
    CountFrames(10s);
    // The timer is still hidden, and no tick follows before its text is read, so stopping has to
    // bring the text up to date by itself.
    timer.Stop();
    EXPECT_EQ(timer.GetText(), u"00:10");
}

}  // namespace
}  // namespace KIVO::QOR
