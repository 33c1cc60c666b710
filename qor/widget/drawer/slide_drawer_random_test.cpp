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

/// Uses a drawer at random and lets it come to rest. Then it has to look like a new drawer
/// with the same settings, in which the same side has been opened.
class SlideDrawerRandomTest : public InputFixture {
protected:
    struct Settings {
        Vector2<int> size{200, 200};
        int direction = LAYOUT_DIRECTION_LTR;
        unsigned sides = 1;  // those with a drawer, one bit for each
        int length = 100;    // the width of a drawer on the left or right, or else the height
        Mode mode = Mode::WITH_ANIMATION;
    };

    struct DrawerWithChildren {
        DrawerWithChildren() {
            // There is a child for each side, and then one for the content.
            for (int i = 0; i <= SIDES; ++i) {
                const Side side = i < SIDES ? static_cast<Side>(i) : Side::NONE;
                const UISlideDrawerConfig config(MATCH_PARENT, MATCH_PARENT, side);
                children[i].SetLayoutConfig(&config);
                children[i].SetFocusableInTouchMode(true);
            }
            drawer.AddComponent(&children[SIDES]);
        }
        UISlideDrawer drawer;
        std::array<UIComponent, SIDES + 1> children;
    };

    SlideDrawerRandomTest() { SetGlobalLogLevel(Logger::FATAL); }
    ~SlideDrawerRandomTest() override { SetGlobalLogLevel(Logger::INFO); }

    int RandomBelow(int limit) { return static_cast<int>(random_() % limit); }

    void ApplySettings(DrawerWithChildren& shown) const {
        UISlideDrawer& drawer = shown.drawer;
        drawer.SetWidth(settings_.size.x);
        drawer.SetHeight(settings_.size.y);
        drawer.SetLayoutDirection(settings_.direction);
        drawer.SetDisplayMode(settings_.mode);
        for (int i = 0; i < SIDES; ++i) {
            UIComponent& child = shown.children[i];
            // The sides 0 and 2 are START and END.
            i % 2 == 0 ? child.SetWidth(settings_.length) : child.SetHeight(settings_.length);
            const bool hasDrawer = (settings_.sides >> i & 1) != 0;
            if (hasDrawer != (child.GetParent() != nullptr)) {
                hasDrawer ? drawer.AddComponent(&child) : drawer.RemoveComponent(&child);
            }
        }
    }

    /// Returns the state, the open side, and the places and sizes of the children in view.
    static std::string Describe(DrawerWithChildren& shown) {
        std::string description = to_string(static_cast<int>(shown.drawer.GetDrawerState())) + " " +
                                  to_string(static_cast<int>(shown.drawer.GetSlideDirection())) +
                                  ":";
        for (const UIComponent& child : shown.children) {
            const Vector2<int> place = child.GetLocationOnScreen();
            if (child.GetParent() != nullptr && place.x < shown.drawer.GetWidth() &&
                place.y < shown.drawer.GetHeight() && place.x + child.GetWidth() > 0 &&
                place.y + child.GetHeight() > 0) {
                description.append(" " + to_string(place.x) + " " + to_string(place.y) + " " +
                                   to_string(child.GetWidth()) + "x" +
                                   to_string(child.GetHeight()) + ",");
            }
        }
        return description;
    }

    /// Describes a new drawer with the same settings and the same open side.
    std::string DescribeNewDrawer(UISlideDrawer& used) {
        DrawerWithChildren fresh;
        ApplySettings(fresh);
        root_.AddComponent(&fresh.drawer);
        Draw();
        if (used.GetDrawerState() == State::OPEN) {
            fresh.drawer.Open(used.GetSlideDirection());
            Draw();
        }
        std::string description = Describe(fresh);
        root_.RemoveComponent(&fresh.drawer);
        return description;
    }

    /// Makes three equal moves at random. If no finger is down, puts one down before.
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
    void DoRandomCommand(UISlideDrawer& drawer) {
        const auto side = static_cast<Side>(RandomBelow(SIDES));
        // OpenSmoothly comes more than once, so that it is chosen more often.
        const std::function<bool()> commands[] = {
            [&] { return drawer.Open(side); },
            [&] { return drawer.OpenSmoothly(side); },
            [&] { return drawer.Close(); },
            [&] { return drawer.CloseSmoothly(); },
            [&] { return drawer.ToggleSmoothly(); },
            [&] { return drawer.Toggle(); },
            [&] { return drawer.OpenSmoothly(side); },
            [&] { return drawer.OpenSmoothly(side); },
        };
        commands[RandomBelow(std::size(commands))]();
    }
    void DoRandomChange(DrawerWithChildren& used) {
        UISlideDrawer& drawer = used.drawer;
        const std::function<void()> changes[] = {
            [&] { DoRandomCommand(drawer); },
            [&] { DoRandomCommand(drawer); },
            [&] { drawer.SetSlideEnabled(RandomBelow(3) != 0); },
            [&] { drawer.SetEnabled(RandomBelow(3) != 0); },
            [&] { used.children[RandomBelow(SIDES + 1)].RequestFocus(); },
            [&] { used.children[RandomBelow(SIDES + 1)].RequestLayout(); },
            [&] {
                settings_.size = {150 + RandomBelow(2) * 50, 150 + RandomBelow(2) * 50};
            },
            [&] { settings_.direction ^= 1; },
            [&] { settings_.sides = RandomBelow(16); },
            [&] {
                settings_.length = std::array{40, 70, 100, MATCH_PARENT}[RandomBelow(4)];
            },
            [&] { settings_.mode = static_cast<Mode>(RandomBelow(2)); },
        };
        changes[RandomBelow(std::size(changes))]();
        ApplySettings(used);
    }
    void AddOrRemove(UISlideDrawer& drawer) {
        drawer.GetParent() != nullptr ? root_.RemoveComponent(&drawer)
                                      : root_.AddComponent(&drawer);
    }

    /// Does 16 random actions, each followed by up to 19 frames. Then checks the drawer at rest.
    void UseAtRandom(int seed, bool listenersMakeChanges) {
        SCOPED_TRACE(seed);
        random_.seed(seed);
        DrawerWithChildren used;
        UISlideDrawer& drawer = used.drawer;
        settings_ = Settings();
        settings_.sides = 1 + RandomBelow(15);
        ApplySettings(used);
        State lastReportedState = State::CLOSE;
        const auto recordState = [&](State state) {
            return [&, state](auto&&...) {
                lastReportedState = state;
                if (listenersMakeChanges_ && RandomBelow(4) == 0) {
                    DoRandomChange(used);
                }
            };
        };
        drawer.AddOnOpenCallback(recordState(State::OPEN));
        drawer.AddOnMiddleCallback(recordState(State::MIDDLE));
        drawer.AddOnCloseCallback(recordState(State::CLOSE));
        root_.AddComponent(&drawer);
        Draw();

        listenersMakeChanges_ = listenersMakeChanges;
        for (int i = 0; i < 16; ++i) {
            const std::function<void()> uses[] = {
                [&] { MoveFinger(); },         [&] { MoveFinger(); },
                [&] { LiftFinger(); },         [&] { DoRandomChange(used); },
                [&] { DoRandomChange(used); }, [&] { AddOrRemove(drawer); },
            };
            uses[RandomBelow(std::size(uses))]();
            for (int frames = RandomBelow(20); frames > 0; --frames) {
                Draw();
            }
        }

        // Let the drawer come to rest, in the window and enabled.
        listenersMakeChanges_ = false;
        LiftFinger();
        drawer.SetEnabled(true);
        drawer.SetSlideEnabled(true);
        if (drawer.GetParent() == nullptr) {
            root_.AddComponent(&drawer);
        }
        Draw();
        RunUntilIdle();
        EXPECT_EQ(lastReportedState, drawer.GetDrawerState());

        // Only the children of the open drawer can have the focus.
        for (int i = 0; i < SIDES; ++i) {
            const bool open = drawer.GetSlideDirection() == static_cast<Side>(i);
            EXPECT_EQ(used.children[i].RequestFocus() && used.children[i].IsFocused(),
                      open && used.children[i].GetParent() != nullptr);
        }

        const std::string description = Describe(used);
        root_.RemoveComponent(&drawer);
        EXPECT_EQ(description, DescribeNewDrawer(drawer));
    }

    std::mt19937 random_;
    Settings settings_;
    bool listenersMakeChanges_ = false;  // never set while the drawer comes to rest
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
