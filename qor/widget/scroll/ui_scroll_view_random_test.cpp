// Random test of scroll views. Drags, turns of the wheel, commands, new sizes and new directions
// come in any order, also while a scroll still runs. When the view has come to rest, it has to show
// the same as a new view at the same scroll position.
#include <random>
#include <sstream>

#include "base/logger.h"
#include "qor/widget/scroll/scroll_points.h"
#include "qor/widget/scroll/ui_nested_scroll_view.h"
#include "testing/input_fixture.h"
#include "testing/layout_fixture.h"

namespace KIVO::QOR {
namespace {

// NewScreen builds a view from the seed, Act disturbs it, and Describe puts the result into words.
// DescribeNewViewLike builds a second view from the same seed as the expected result, so the test
// needs no model of where a scroll ends. The test resets `random_` and `actionLog_` for each seed,
// so a seed can be repeated alone.
class RandomScrollViews : public InputFixture {
protected:
    static constexpr int SIZE = 200;

    struct Screen {
        UIScrollView* view;
        Tile* content;
    };

    // The log level is global, so the destructor has to raise it again for the tests that follow.
    // It sets INFO, whatever the level was before.
    RandomScrollViews() { SetGlobalLogLevel(Logger::ERROR); }
    ~RandomScrollViews() override { SetGlobalLogLevel(Logger::INFO); }

    // Both bounds can come up: Between(-20, 20) adds a remainder of 0 to 40 to -20. `most` must
    // not be less than `least`, since Between(1, 0) would divide by 0.
    int Between(int least, int most) { return least + random_() % (most - least + 1); }

    /// Creates a view. The bits of the seed choose its settings.
    Screen NewScreen(unsigned seed) {
        // Seed 11, which is 1 + 2 + 8, gives a nested view with rebound, paddings and margins, but
        // without filling and alignment. No random number is drawn here, so a second view does not
        // disturb the series.
        UIScrollView& view = (seed & 1) != 0 ? Add<UINestedScrollView>(root_, {0, 0, SIZE, SIZE})
                                             : Add<UIScrollView>(root_, {0, 0, SIZE, SIZE});
        view.SetReboundEffect((seed & 2) != 0);
        view.SetFillComponentPort((seed & 4) != 0);
        Tile& content = Make<Tile>(300, 500);
        UIStackLayoutConfig config;
        if ((seed & 8) != 0) {
            // The values all differ, so mixing up two sides changes the result. The first range is
            // 300 + 10 + 30 - (200 - 1 - 3) = 144 across and 366 down.
            view.SetPadding(1, 2, 3, 4);
            config.SetMargins(10, 20, 30, 40);
        }
        config.alignment = (seed & 16) != 0 ? GRAVITY_CENTER : UIStackLayoutConfig::NO_ALIGNMENT;
        view.AddComponent(&content, &config);
        return {&view, &content};
    }

    /// Moves a finger, but does not lift it.
    void Drag() {
        // After a resize to 80, the finger can also start outside the view. Six steps of 20 can
        // take it out of the view as well.
        Vector2<float> point(Between(20, 180), Between(20, 180));
        const Vector2<float> step(Between(-20, 20), Between(-20, 20));
        touch_.Down(point);
        for (int i = Between(0, 6); i > 0; --i) {
            point += step;
            touch_.Move(point);
            Tick();
        }
    }

    /// Does something at random, and adds its name to `actionLog_`.
    void Act(const Screen& screen) {
        UIScrollView& view = *screen.view;
        switch (Between(0, 10)) {
            case 0:
                actionLog_ << " drag,";
                Drag();
                touch_.Up();
                return;
            case 1:
                actionLog_ << " cancel a drag,";
                Drag();
                touch_.Cancel();
                return;
            case 2:
                actionLog_ << " tap,";
                touch_.Tap({100, 100});
                return;
            case 3:
                actionLog_ << " turn the wheel,";
                view.OnNonTouchScrollStart({});
                for (int i = 0; i < 3; ++i) {
                    const auto step = static_cast<float>(Between(-60, 60));
                    // Only the step along the main axis counts. Passing the same step for both
                    // axes moves the content whichever axis that is.
                    view.OnNonTouchScrollUpdate({}, step, step);
                    Tick();
                }
                view.OnNonTouchScrollEnd();
                return;
            case 4:
                actionLog_ << " fling,";
                return view.Fling({Between(-3000, 3000), Between(-3000, 3000)});
            case 5:
                actionLog_ << " scroll smoothly,";
                return view.SmoothScrollBy(Between(-300, 300), Between(-300, 300));
            case 6:
                actionLog_ << " resize,";
                view.SetWidth(Between(80, SIZE));
                return view.SetHeight(Between(80, SIZE));
            case 7:
                actionLog_ << " resize the content,";
                // The content can become smaller or larger than the view, so an axis can lose its
                // range or gain one while a scroll runs along it.
                screen.content->content = {Between(50, 600), Between(50, 600)};
                return screen.content->RequestLayout();
            case 8:
                actionLog_ << " change the direction,";
                return view.SetLayoutDirection(view.IsLayoutRtl() ? LAYOUT_DIRECTION_LTR
                                                                  : LAYOUT_DIRECTION_RTL);
            case 9:
                actionLog_ << " leave the window and return,";
                root_.RemoveComponent(&view);
                Tick();
                root_.AddComponent(&view);
                return;
            default:
                actionLog_ << " let time pass,";
                for (int frames = Between(1, 12); frames > 0; --frames) {
                    Tick();
                }
        }
    }

    static std::string Describe(const Screen& screen) {
        const UIScrollView& view = *screen.view;
        std::ostringstream text;
        text << "scrolled by " << view.GetScrollX() << ", " << view.GetScrollY() << " of "
             << view.ComputeHorizontalScrollRange() << ", " << view.ComputeVerticalScrollRange()
             << ", content " << AreaOf(*screen.content) << ", drags "
             << static_cast<int>(view.GetDragMode());
        return text.str();
    }

    /// Describes a new view with the settings, the sizes and the scroll position of `used`.
    std::string DescribeNewViewLike(const Screen& used, unsigned seed) {
        const Screen screen = NewScreen(seed);
        screen.view->SetWidth(used.view->GetWidth());
        screen.view->SetHeight(used.view->GetHeight());
        screen.view->SetLayoutDirection(used.view->GetLayoutDirection());
        screen.content->content = used.content->content;
        // The layout has to come first. The size and the direction are then those of the used view
        // from the start, and ScrollTo is limited by the final range instead of being stored.
        RunUntilIdle();
        screen.view->ScrollTo(used.view->GetScrollX(), used.view->GetScrollY());
        RunUntilIdle();
        const std::string description = Describe(screen);
        root_.RemoveComponent(screen.view);
        return description;
    }

    std::mt19937 random_;
    std::ostringstream actionLog_;
};

TEST_F(RandomScrollViews, ViewRestsLikeNewViewAtSamePosition) {
    // Five bits choose the settings, so each of the 32 combinations runs with four different
    // series of actions.
    for (unsigned seed = 0; seed < 128; ++seed) {
        random_.seed(seed);
        actionLog_.str("");
        const Screen screen = NewScreen(seed);
        RunUntilIdle();
        for (int act = 0; act < 8; ++act) {
            // Nothing waits between two actions, so a later one can meet a running scroll or a
            // pending layout.
            Act(screen);
        }
        RunUntilIdle();
        SCOPED_TRACE(testing::Message() << "seed " << seed << ":" << actionLog_.str());
        EXPECT_EQ(screen.view->GetScrollState(), UIComponent::ScrollState::IDLE);
        EXPECT_FALSE(screen.view->ApplyReboundEffect());  // nothing is left to spring back
        ASSERT_EQ(Describe(screen), DescribeNewViewLike(screen, seed));
        root_.RemoveComponent(screen.view);
    }
}

}  // namespace
}  // namespace KIVO::QOR
