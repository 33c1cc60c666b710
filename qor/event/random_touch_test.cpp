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

/// Plays random touches of three fingers on nested boxes with all gestures. Their listeners
/// sometimes change or release a random box. The clock stands still, so that no timer fires.
class RandomTouchTest : public RootFixture {
protected:
    struct Box : UIComponentContainer {
        bool isDragging = false;  // set between the down of a drag and its end or cancel
    };

    static constexpr int BOXES = 5;
    static constexpr int PARENTS[BOXES] = {-1, 0, 0, 1, 2};  // indexes of boxes; -1 is the root
    // Each rectangle is relative to the parent.
    inline static const RectT<int> RECTS[BOXES] = {
        {0, 0, 100, 90}, {0, 0, 50, 80}, {50, 0, 50, 80}, {0, 0, 50, 50}, {0, 0, 50, 50}};

    RandomTouchTest() : RootFixture(100, 100, /*density=*/1) {
        SetGlobalLogLevel(Logger::ERROR);
        // A strip below the boxes, for the taps that check whether touches still work.
        Add(root_, {0, 91, 100, 9}).SetOnClickCallback([this](UIComponent*) { stripClicks++; });
    }
    ~RandomTouchTest() override {
        listenersAreIdle = true;
        SetGlobalLogLevel(Logger::INFO);
    }

    /// Returns a random number from 0 to `limit` - 1.
    int RandomBelow(int limit) { return static_cast<int>(random() % limit); }

    void Rebuild() {
        boxes = {};
        for (int i = 0; i < BOXES; i++) {
            boxes[i] = MakeHostOwned<Box>();
            AddListeners(*boxes[i]);
            Place(PARENTS[i] < 0 ? root_ : *boxes[PARENTS[i]], *boxes[i], RECTS[i]);
        }
        Draw();
    }

    void AddListeners(Box& box) {
        const auto maybeChangeBox = [this](auto&&...) { MaybeChangeBox(); };
        box.SetTouchEventSplitable(RandomBelow(3) != 0);
        box.SetOnClickCallback(maybeChangeBox);
        box.SetOnDoubleClickCallback(maybeChangeBox);
        box.SetDoubleClickable(RandomBelow(2) == 0);
        box.SetOnLongClickCallback([](UIComponent*) { ADD_FAILURE() << "the clock stands still"; });
        box.SetOnScaleCallback(maybeChangeBox, maybeChangeBox, maybeChangeBox);
        box.SetOnComponentStateChangedCallback(maybeChangeBox);
        box.SetOnTouchCallback([this](auto&&...) { return MaybeChangeBox(), RandomBelow(2) == 0; });
        box.SetOnTouchForwardCallback(
            [this](auto&&...) { return MaybeChangeBox(), RandomBelow(40) != 0; });

        // Makes a callback that expects the first value of `isDragging`, and sets the second.
        constexpr bool IDLE = false, DRAGGING = true;
        const auto onDrag = [this, &box](bool before, bool after) {
            return [this, &box, before, after](const DragInfo&) {
                EXPECT_EQ(std::exchange(box.isDragging, after), before);
                dragCalls++;
                MaybeChangeBox();
            };
        };
        const auto listener = std::make_shared<OnDragListener>(OnDragListener{
            .onDown = onDrag(IDLE, DRAGGING),
            .onStart = onDrag(DRAGGING, DRAGGING),
            .onUpdate = onDrag(DRAGGING, DRAGGING),
            .onEnd = onDrag(DRAGGING, IDLE),
            .onCancel = onDrag(DRAGGING, IDLE),
            .onPreAccept = [this](auto) { return MaybeChangeBox(), RandomBelow(4) != 0; }});
        box.GetGestureDetector()->AddGestureRecognizer(
            std::make_shared<VerticalDragGestureRecognizer>(box.GetGestureOwner(), listener));
    }

    /// In one of 25 calls, changes or releases a random box.
    void MaybeChangeBox() {
        HostOwned<Box>& box = boxes[RandomBelow(BOXES)];
        if (listenersAreIdle || box == nullptr || RandomBelow(25) != 0) {
            return;
        }
        const std::function<void()> changes[] = {
            [&] { box = nullptr; },
            [&] { box->SetClickable(!box->IsClickable()); },
            [&] { box->SetDoubleClickable(!box->IsDoubleClickable()); },
            [&] {
                box->SetGestureResponsePriority(RandomBelow(GESTURE_TYPE_COUNT), RandomBelow(3));
            },
            [&] { box->RequestForceForwardTouchEvent(RandomBelow(2) == 0); },
            [&] { box->TryInterceptTouch(); },
            [&] { box->GetParent() != nullptr && box->GetParent()->RemoveComponent(box.get()); },
        };
        changes[RandomBelow(std::size(changes))]();
    }

    /// Plays at least 30 steps, and goes on until all fingers are up.
    void PlayTouches() {
        std::set<int> down;
        for (int step = 0; step < 30 || !down.empty(); step++) {
            const int id = RandomBelow(3) == 0 ? RandomBelow(3) : 0;
            const TouchPlayer::Point point(RandomBelow(100), RandomBelow(90));
            if (!down.contains(id)) {
                down.insert(id);
                touch.Down(point, id);
            } else if (RandomBelow(30) == 0) {
                down.clear();
                touch.Cancel();
            } else if (RandomBelow(2) == 0) {
                down.erase(id);
                touch.Up(id);
            } else {
                touch.Move(point, id);
            }
            RunTasks();
        }
    }

    std::mt19937 random;
    bool listenersAreIdle = true;  // MaybeChangeBox does nothing
    int stripClicks = 0;
    int dragCalls = 0;
    TouchPlayer touch{Window()};
    std::array<HostOwned<Box>, BOXES> boxes;
};

TEST_F(RandomTouchTest, RandomTouchesEndAllGestures) {
    for (int round = 1; round <= 100; round++) {
        random.seed(round);
        Rebuild();
        listenersAreIdle = false;
        PlayTouches();
        listenersAreIdle = true;
        touch.Tap({50, 95}, /*id=*/RandomBelow(3));  // on the strip
        ASSERT_EQ(stripClicks, round);
        for (const HostOwned<Box>& box : boxes) {
            ASSERT_FALSE(box != nullptr && box->IsPressed()) << round;
            ASSERT_FALSE(box != nullptr && box->isDragging) << round;
        }
    }
    EXPECT_GT(dragCalls, 1000);  // or the touches would test too little
}

}  // namespace
}  // namespace KIVO::QOR
