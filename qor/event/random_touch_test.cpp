#include <array>
#include <random>
#include <set>

#include "base/logger.h"
#include "qor/gesture/drag_gesture_recognizer.h"
#include "qor/gesture/gesture_detector.h"
#include "testing/host_owned.h"
#include "testing/root_fixture.h"
#include "testing/touch_player.h"

namespace KIVO::QOR {
namespace {

/// Three fingers at random on nested boxes with all gestures, whose listeners now and then change
/// or release any of them. The clock stands, so no timer has a say.
class RandomTouchTest : public RootFixture {
protected:
    struct Box : UIComponentContainer {
        bool dragOpen = false;  // between a drag's down and its end or cancel
    };

    static constexpr int BOXES = 5;
    static constexpr int PARENTS[BOXES] = {-1, 0, 0, 1, 2};
    inline static const RectT<int> FRAMES[BOXES] = {
        {0, 0, 100, 90}, {0, 0, 50, 80}, {50, 0, 50, 80}, {0, 0, 50, 50}, {0, 0, 50, 50}};

    RandomTouchTest() : RootFixture(100, 100, 1) {
        SetGlobalLogLevel(Logger::ERROR);
        Add(root_, {0, 91, 100, 9}).SetOnClickCallback([this](UIComponent*) { plainClicks++; });
    }
    ~RandomTouchTest() override {
        calm = true;
        SetGlobalLogLevel(Logger::INFO);
    }

    int Below(int limit) { return static_cast<int>(random() % limit); }

    void Rebuild() {
        boxes = {};
        for (int i = 0; i < BOXES; i++) {
            boxes[i] = MakeHostOwned<Box>();
            Equip(*boxes[i]);
            Place(PARENTS[i] < 0 ? root_ : *boxes[PARENTS[i]], *boxes[i], FRAMES[i]);
        }
        Draw();
    }

    void Equip(Box& box) {
        const auto meddle = [this](auto&&...) { MaybeChangeBox(); };
        box.SetTouchEventSplitable(Below(3) != 0);
        box.SetOnClickCallback(meddle);
        box.SetOnDoubleClickCallback(meddle);
        box.SetDoubleClickable(Below(2) == 0);
        box.SetOnLongClickCallback([](UIComponent*) { ADD_FAILURE() << "without its time"; });
        box.SetOnScaleCallback(meddle, meddle, meddle);
        box.SetOnComponentStateChangedCallback(meddle);
        box.SetOnTouchCallback([this](auto&&...) { return MaybeChangeBox(), Below(2) == 0; });
        box.SetOnTouchForwardCallback(
            [this](auto&&...) { return MaybeChangeBox(), Below(40) != 0; });

        const auto step = [this, &box](bool wasOpen, bool isOpen) {
            return [this, &box, wasOpen, isOpen](const DragInfo&) {
                EXPECT_EQ(std::exchange(box.dragOpen, isOpen), wasOpen);
                dragSteps++;
                MaybeChangeBox();
            };
        };
        const auto listener = std::make_shared<OnDragListener>(OnDragListener{
            step(false, true), step(true, true), step(true, true), step(true, false),
            step(true, false), [this](auto) { return MaybeChangeBox(), Below(4) != 0; }});
        box.GetGestureDetector()->AddGestureRecognizer(
            std::make_shared<VerticalDragGestureRecognizer>(box.GetGestureOwner(), listener));
    }

    void MaybeChangeBox() {
        HostOwned<Box>& box = boxes[Below(BOXES)];
        if (calm || box == nullptr || Below(25) != 0) {
            return;
        }
        const std::function<void()> changes[] = {
            [&] { box = nullptr; },
            [&] { box->SetClickable(!box->IsClickable()); },
            [&] { box->SetDoubleClickable(!box->IsDoubleClickable()); },
            [&] { box->SetGestureResponsePriority(Below(GESTURE_TYPE_COUNT), Below(3)); },
            [&] { box->RequestForceForwardTouchEvent(Below(2) == 0); },
            [&] { box->TryInterceptTouch(); },
            [&] { box->GetParent() != nullptr && box->GetParent()->RemoveComponent(box.get()); },
        };
        changes[Below(std::size(changes))]();
    }

    void PlayTouches() {
        std::set<int> down;
        for (int step = 0; step < 30 || !down.empty(); step++) {
            const int id = Below(3) == 0 ? Below(3) : 0;
            const TouchPlayer::Point point(Below(100), Below(90));
            if (!down.contains(id)) {
                down.insert(id);
                touch.Down(point, id);
            } else if (Below(30) == 0) {
                down.clear();
                touch.Cancel();
            } else if (Below(2) == 0) {
                down.erase(id);
                touch.Up(id);
            } else {
                touch.Move(point, id);
            }
            RunTasks();
        }
    }

    std::mt19937 random;
    bool calm = true;
    int plainClicks = 0;
    int dragSteps = 0;
    TouchPlayer touch{Window()};
    std::array<HostOwned<Box>, BOXES> boxes;
};

TEST_F(RandomTouchTest, AfterwardsNothingIsLeftHalfWayAndATapWorks) {
    for (int round = 1; round <= 100; round++) {
        random.seed(round);
        Rebuild();
        calm = false;
        PlayTouches();
        calm = true;
        touch.Tap({50, 95}, Below(3));
        ASSERT_EQ(plainClicks, round);
        for (const HostOwned<Box>& box : boxes) {
            ASSERT_FALSE(box != nullptr && box->IsPressed()) << round;
            ASSERT_FALSE(box != nullptr && box->dragOpen) << round;
        }
    }
    EXPECT_GT(dragSteps, 1000);
}

}  // namespace
}  // namespace KIVO::QOR
