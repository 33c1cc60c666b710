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

/// A drawer that is used at random, and then has to stand as a new one that was opened at once.
class SlideDrawerRandomTest : public InputFixture {
protected:
    struct Settings {
        Vector2<int> size{200, 200};
        int direction = LAYOUT_DIRECTION_LTR;
        unsigned sides = 1;  // a bit for each
        int length = 100;
        Mode mode = Mode::WITH_ANIMATION;
    };

    struct DrawerWithChildren {
        DrawerWithChildren() {
            for (int i = 0; i <= SIDES; ++i) {
                const UISlideDrawerConfig config(MATCH_PARENT, MATCH_PARENT,
                                                 static_cast<Side>(i < SIDES ? i : -1));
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

    int Below(int limit) { return static_cast<int>(random_() % limit); }

    void Apply(DrawerWithChildren& shown) const {
        UISlideDrawer& drawer = shown.drawer;
        drawer.SetWidth(settings_.size.x);
        drawer.SetHeight(settings_.size.y);
        drawer.SetLayoutDirection(settings_.direction);
        drawer.SetDisplayMode(settings_.mode);
        for (int i = 0; i < SIDES; ++i) {
            UIComponent& child = shown.children[i];
            i % 2 == 0 ? child.SetWidth(settings_.length) : child.SetHeight(settings_.length);
            const bool wanted = (settings_.sides >> i & 1) != 0;
            if (wanted != (child.GetParent() != nullptr)) {
                wanted ? drawer.AddComponent(&child) : drawer.RemoveComponent(&child);
            }
        }
    }

    /// What is seen of the drawer.
    static std::string Look(DrawerWithChildren& shown) {
        std::string look = to_string(static_cast<int>(shown.drawer.GetDrawerState())) + " " +
                           to_string(static_cast<int>(shown.drawer.GetSlideDirection())) + ":";
        for (const UIComponent& child : shown.children) {
            const Vector2<int> place = child.GetLocationOnScreen();
            if (child.GetParent() != nullptr && place.x < shown.drawer.GetWidth() &&
                place.y < shown.drawer.GetHeight() && place.x + child.GetWidth() > 0 &&
                place.y + child.GetHeight() > 0) {
                look.append(" " + to_string(place.x) + " " + to_string(place.y) + " " +
                            to_string(child.GetWidth()) + "x" + to_string(child.GetHeight()) + ",");
            }
        }
        return look;
    }

    std::string LookOfANewOne(UISlideDrawer& used) {
        DrawerWithChildren fresh;
        Apply(fresh);
        root_.AddComponent(&fresh.drawer);
        Draw();
        if (used.GetDrawerState() == State::OPEN) {
            fresh.drawer.Open(used.GetSlideDirection());
            Draw();
        }
        std::string look = Look(fresh);
        root_.RemoveComponent(&fresh.drawer);
        return look;
    }

    void MoveFinger() {
        if (!std::exchange(fingerIsDown_, true)) {
            finger_ = {20.0f + Below(160), 20.0f + Below(160)};
            touch_.Down(finger_);
        }
        const Vector2<float> offset(Below(60) - 30, Below(60) - 30);
        for (int i = 0; i < 3; ++i) {
            Advance(std::chrono::milliseconds(10));
            finger_ = finger_ + offset;
            touch_.Move(finger_);
        }
    }
    void LiftFinger() {
        if (std::exchange(fingerIsDown_, false)) {
            Below(5) == 0 ? touch_.Cancel() : touch_.Up();
        }
    }
    void Command(UISlideDrawer& drawer) {
        const auto side = static_cast<Side>(Below(SIDES));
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
        commands[Below(std::size(commands))]();
    }
    void Change(DrawerWithChildren& used) {
        UISlideDrawer& drawer = used.drawer;
        const std::function<void()> changes[] = {
            [&] { Command(drawer); },
            [&] { Command(drawer); },
            [&] { drawer.SetSlideEnabled(Below(3) != 0); },
            [&] { drawer.SetEnabled(Below(3) != 0); },
            [&] { used.children[Below(SIDES + 1)].RequestFocus(); },
            [&] { used.children[Below(SIDES + 1)].RequestLayout(); },
            [&] {
                settings_.size = {150 + Below(2) * 50, 150 + Below(2) * 50};
            },
            [&] { settings_.direction ^= 1; },
            [&] { settings_.sides = Below(16); },
            [&] {
                settings_.length = std::array{40, 70, 100, MATCH_PARENT}[Below(4)];
            },
            [&] { settings_.mode = static_cast<Mode>(Below(2)); },
        };
        changes[Below(std::size(changes))]();
        Apply(used);
    }
    void ToggleScene(UISlideDrawer& drawer) {
        drawer.GetParent() != nullptr ? root_.RemoveComponent(&drawer)
                                      : root_.AddComponent(&drawer);
    }

    void UseAtRandom(int seed, bool meddles) {
        SCOPED_TRACE(seed);
        random_.seed(seed);
        DrawerWithChildren used;
        UISlideDrawer& drawer = used.drawer;
        settings_ = Settings();
        settings_.sides = 1 + Below(15);
        Apply(used);
        State told = State::CLOSE;
        const auto hear = [&](State state) {
            return [&, state](auto&&...) {
                told = state;
                if (meddles_ && Below(4) == 0) {
                    Change(used);
                }
            };
        };
        drawer.AddOnOpenCallback(hear(State::OPEN));
        drawer.AddOnMiddleCallback(hear(State::MIDDLE));
        drawer.AddOnCloseCallback(hear(State::CLOSE));
        ToggleScene(drawer);
        Draw();
        for (int i = 0; i < 16; ++i) {
            meddles_ = meddles;
            const std::function<void()> uses[] = {
                [&] { MoveFinger(); }, [&] { MoveFinger(); }, [&] { LiftFinger(); },
                [&] { Change(used); }, [&] { Change(used); }, [&] { ToggleScene(drawer); },
            };
            uses[Below(std::size(uses))]();
            for (int frames = Below(20); frames > 0; --frames) {
                Draw();
            }
            meddles_ = false;
        }
        LiftFinger();
        drawer.SetEnabled(true);
        drawer.SetSlideEnabled(true);
        if (drawer.GetParent() == nullptr) {
            ToggleScene(drawer);
        }
        Draw();
        RunUntilIdle();
        EXPECT_EQ(told, drawer.GetDrawerState());
        for (int i = 0; i < SIDES; ++i) {
            const bool open = drawer.GetSlideDirection() == static_cast<Side>(i);
            EXPECT_EQ(used.children[i].RequestFocus() && used.children[i].IsFocused(),
                      open && used.children[i].GetParent() != nullptr);
        }
        const std::string look = Look(used);
        ToggleScene(drawer);
        EXPECT_EQ(look, LookOfANewOne(drawer));
    }

    std::mt19937 random_;
    Settings settings_;
    bool meddles_ = false;
    bool fingerIsDown_ = false;
    Vector2<float> finger_;
};

TEST_F(SlideDrawerRandomTest, ComesToRestAsANewOne) {
    for (int seed = 0; seed < 100; ++seed) {
        UseAtRandom(seed, false);
    }
}

TEST_F(SlideDrawerRandomTest, ComesToRestThoughItsListenersChangeIt) {
    for (int seed = 0; seed < 100; ++seed) {
        UseAtRandom(seed, true);
    }
}

}  // namespace
}  // namespace KIVO::QOR
