#include <chrono>
#include <random>

#include "base/logger.h"
#include "qor/widget/drawer/ui_slide_drawer.h"
#include "testing/input_fixture.h"

namespace KIVO::QOR {
namespace {

using std::to_string;
using State = UISlideDrawer::DrawerState;
using Side = UISlideDrawer::SlideDirection;
using Mode = UISlideDrawer::DisplayMode;

constexpr int SIDES = 4;

/// A slide drawer is a container with a drawer on up to four sides. The test uses it at random and
/// lets it come to rest. Then it has to look like a new one with the same settings, in which the
/// drawer on the same side has been opened.
class SlideDrawerRandomTest : public InputFixture {
protected:
    struct Settings {
        Vector2<int> size{200, 200};
        int direction = LAYOUT_DIRECTION_LTR;
        unsigned sides = 1;  // those with a drawer, one bit for each
        int length = 100;    // the width of a drawer on the left or right, or else the height
        Mode mode = Mode::WITH_ANIMATION;
    };

    struct SlideDrawerWithChildren {
        SlideDrawerWithChildren() {
            // There is a child for the drawer on each side, and then one for the content.
            for (int i = 0; i <= SIDES; ++i) {
                const Side side = i < SIDES ? static_cast<Side>(i) : Side::NONE;
                const UISlideDrawerConfig config(MATCH_PARENT, MATCH_PARENT, side);
                children[i].SetLayoutConfig(&config);
                children[i].SetFocusableInTouchMode(true);
            }
            slideDrawer.AddComponent(&children[SIDES]);
        }
        UISlideDrawer slideDrawer;
        std::array<UIComponent, SIDES + 1> children;
    };

    // Random calls would log many warnings and errors.
    SlideDrawerRandomTest() { SetGlobalLogLevel(Logger::FATAL); }
    ~SlideDrawerRandomTest() override { SetGlobalLogLevel(Logger::INFO); }

    int RandomBelow(int limit) { return static_cast<int>(random_() % limit); }

    void ApplySettings(SlideDrawerWithChildren& shown) const {
        UISlideDrawer& slideDrawer = shown.slideDrawer;
        slideDrawer.SetWidth(settings_.size.x);
        slideDrawer.SetHeight(settings_.size.y);
        slideDrawer.SetLayoutDirection(settings_.direction);
        slideDrawer.SetDisplayMode(settings_.mode);
        for (int i = 0; i < SIDES; ++i) {
            UIComponent& child = shown.children[i];
            const bool horizontal = UISlideDrawer::IsHorizontalDirection(static_cast<Side>(i));
            horizontal ? child.SetWidth(settings_.length) : child.SetHeight(settings_.length);
            const bool hasDrawer = (settings_.sides >> i & 1) != 0;
            if (hasDrawer != (child.GetParent() != nullptr)) {
                hasDrawer ? slideDrawer.AddComponent(&child) : slideDrawer.RemoveComponent(&child);
            }
        }
    }

    /// Returns the state, the open side, and the places and sizes of the children in view.
    static std::string Describe(SlideDrawerWithChildren& shown) {
        const UISlideDrawer& slideDrawer = shown.slideDrawer;
        std::string description = to_string(static_cast<int>(slideDrawer.GetDrawerState())) + " " +
                                  to_string(static_cast<int>(slideDrawer.GetSlideDirection())) +
                                  ":";
        for (const UIComponent& child : shown.children) {
            const Vector2<int> place = child.GetLocationOnScreen();
            if (child.GetParent() != nullptr && place.x < slideDrawer.GetWidth() &&
                place.y < slideDrawer.GetHeight() && place.x + child.GetWidth() > 0 &&
                place.y + child.GetHeight() > 0) {
                description.append(" " + to_string(place.x) + " " + to_string(place.y) + " " +
                                   to_string(child.GetWidth()) + "x" +
                                   to_string(child.GetHeight()) + ",");
            }
        }
        return description;
    }

    /// Describes a new slide drawer with the same settings and the same open side.
    std::string DescribeNewSlideDrawer(UISlideDrawer& used) {
        SlideDrawerWithChildren fresh;
        ApplySettings(fresh);
        root_.AddComponent(&fresh.slideDrawer);
        Draw();
        if (used.GetDrawerState() == State::OPEN) {
            fresh.slideDrawer.Open(used.GetSlideDirection());
            Draw();
        }
        std::string description = Describe(fresh);
        root_.RemoveComponent(&fresh.slideDrawer);
        return description;
    }

    /// Moves the finger three times by the same random offset. Puts it down first if necessary.
    void MoveFinger() {
        if (!std::exchange(fingerIsDown_, true)) {
            finger_ = {20.0f + RandomBelow(160), 20.0f + RandomBelow(160)};
            touch_.Down(finger_);
        }
        const Vector2<float> offset(RandomBelow(60) - 30, RandomBelow(60) - 30);
        for (int i = 0; i < 3; ++i) {
            Advance(std::chrono::milliseconds(10));
            finger_ = finger_ + offset;
            touch_.Move(finger_);
        }
    }
    void LiftFinger() {
        if (std::exchange(fingerIsDown_, false)) {
            RandomBelow(5) == 0 ? touch_.Cancel() : touch_.Up();
        }
    }
    void DoRandomCommand(UISlideDrawer& slideDrawer) {
        const auto side = static_cast<Side>(RandomBelow(SIDES));
        // OpenSmoothly comes more than once, so that it is chosen more often.
        const std::function<bool()> commands[] = {
            [&] { return slideDrawer.Open(side); },
            [&] { return slideDrawer.OpenSmoothly(side); },
            [&] { return slideDrawer.Close(); },
            [&] { return slideDrawer.CloseSmoothly(); },
            [&] { return slideDrawer.ToggleSmoothly(); },
            [&] { return slideDrawer.Toggle(); },
            [&] { return slideDrawer.OpenSmoothly(side); },
            [&] { return slideDrawer.OpenSmoothly(side); },
        };
        commands[RandomBelow(std::size(commands))]();
    }
    void DoRandomChange(SlideDrawerWithChildren& used) {
        UISlideDrawer& slideDrawer = used.slideDrawer;
        const std::function<void()> changes[] = {
            [&] { DoRandomCommand(slideDrawer); },
            [&] { DoRandomCommand(slideDrawer); },
            [&] { slideDrawer.SetSlideEnabled(RandomBelow(3) != 0); },
            [&] { slideDrawer.SetEnabled(RandomBelow(3) != 0); },
            [&] { used.children[RandomBelow(SIDES + 1)].RequestFocus(); },
            [&] { used.children[RandomBelow(SIDES + 1)].RequestLayout(); },
            [&] {
                settings_.size = {150 + RandomBelow(2) * 50, 150 + RandomBelow(2) * 50};
            },
            [&] { settings_.direction ^= 1; },  // from LTR to RTL, or back
            [&] { settings_.sides = RandomBelow(16); },
            [&] {
                settings_.length = std::array{40, 70, 100, MATCH_PARENT}[RandomBelow(4)];
            },
            [&] { settings_.mode = static_cast<Mode>(RandomBelow(2)); },
        };
        changes[RandomBelow(std::size(changes))]();
        ApplySettings(used);
    }
    void AddOrRemove(UISlideDrawer& slideDrawer) {
        slideDrawer.GetParent() != nullptr ? root_.RemoveComponent(&slideDrawer)
                                           : root_.AddComponent(&slideDrawer);
    }

    /// Does 16 random actions, each followed by up to 19 frames. Then checks the slide drawer at
    /// rest.
    void UseAtRandom(int seed, bool listenersMakeChanges) {
        SCOPED_TRACE(seed);
        random_.seed(seed);
        SlideDrawerWithChildren used;
        UISlideDrawer& slideDrawer = used.slideDrawer;
        settings_ = Settings();
        settings_.sides = 1 + RandomBelow(15);
        ApplySettings(used);
        State lastReportedState = State::CLOSE;
        bool randomActionsRun = false;
        // Returns a listener that records the state, and sometimes makes a change.
        const auto listenerFor = [&](State state) {
            return [&, state](auto&&...) {
                lastReportedState = state;
                if (listenersMakeChanges && randomActionsRun && RandomBelow(4) == 0) {
                    DoRandomChange(used);
                }
            };
        };
        slideDrawer.AddOnOpenCallback(listenerFor(State::OPEN));
        slideDrawer.AddOnMiddleCallback(listenerFor(State::MIDDLE));
        slideDrawer.AddOnCloseCallback(listenerFor(State::CLOSE));
        root_.AddComponent(&slideDrawer);
        Draw();

        randomActionsRun = true;
        for (int i = 0; i < 16; ++i) {
            const std::function<void()> uses[] = {
                [&] { MoveFinger(); },         [&] { MoveFinger(); },
                [&] { LiftFinger(); },         [&] { DoRandomChange(used); },
                [&] { DoRandomChange(used); }, [&] { AddOrRemove(slideDrawer); },
            };
            uses[RandomBelow(std::size(uses))]();
            for (int frames = RandomBelow(20); frames > 0; --frames) {
                Draw();
            }
        }

        // Let the slide drawer come to rest, in the window and enabled.
        randomActionsRun = false;
        LiftFinger();
        slideDrawer.SetEnabled(true);
        slideDrawer.SetSlideEnabled(true);
        if (slideDrawer.GetParent() == nullptr) {
            root_.AddComponent(&slideDrawer);
        }
        Draw();
        RunUntilIdle();
        EXPECT_EQ(lastReportedState, slideDrawer.GetDrawerState());

        // Of the drawers, only the open one can have the focus.
        for (int i = 0; i < SIDES; ++i) {
            const bool isOpen = slideDrawer.GetSlideDirection() == static_cast<Side>(i);
            EXPECT_EQ(used.children[i].RequestFocus() && used.children[i].IsFocused(), isOpen);
        }

        const std::string description = Describe(used);
        root_.RemoveComponent(&slideDrawer);
        EXPECT_EQ(description, DescribeNewSlideDrawer(slideDrawer));
    }

    std::mt19937 random_;
    Settings settings_;
    bool fingerIsDown_ = false;
    Vector2<float> finger_;
};

TEST_F(SlideDrawerRandomTest, UsedDrawerLooksLikeNewAtRest) {
    for (int seed = 0; seed < 100; ++seed) {
        UseAtRandom(seed, /*listenersMakeChanges=*/false);
    }
}

TEST_F(SlideDrawerRandomTest, UsedDrawerLooksLikeNewWhenListenersMakeChanges) {
    for (int seed = 0; seed < 100; ++seed) {
        UseAtRandom(seed, /*listenersMakeChanges=*/true);
    }
}

}  // namespace
}  // namespace KIVO::QOR
