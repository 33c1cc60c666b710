#pragma once

#include <algorithm>
#include <functional>
#include <utility>
#include <vector>

#include "base/clock.h"
#include "qor/event/touch_event.h"

namespace KIVO::QOR {

/// Moves fingers on a screen: sends the touch events that a host would send. The functions return
/// whether the event was consumed.
///
///     TouchPlayer touch{Window()};
///     touch.Down({10, 10});
///     Advance(FRAME);
///     touch.Move({50, 10});
///     touch.Up();
///
/// Does not move the clock. Events that are sent while it stands still are one nanosecond apart.
class TouchPlayer {
public:
    using Point = Vector2<float>;

    explicit TouchPlayer(std::function<bool(const TouchEvent&)> send) : send_(std::move(send)) {}
    /// Sends the events to a WindowSceneManager or a SceneEventManager.
    template <typename Scene>
    requires requires(Scene& scene) { scene.SetTouchEvent(TouchEvent()); }
    explicit TouchPlayer(Scene& scene)
        : send_([&scene](const TouchEvent& event) { return scene.SetTouchEvent(event); }) {}

    bool Down(Point position, int id = 0) {
        fingers_.push_back({id, position});
        return send_(
            Make(fingers_.size() == 1 ? TouchAction::FIRST_DOWN : TouchAction::OTHER_DOWN, id));
    }

    bool Move(Point position, int id = 0) {
        Find(id)->position = position;
        return send_(Make(TouchAction::MOVE, id));
    }

    /// Lifts the finger at its present position.
    bool Up(int id = 0) {
        const TouchEvent event =
            Make(fingers_.size() == 1 ? TouchAction::LAST_UP : TouchAction::OTHER_UP, id);
        fingers_.erase(Find(id));
        return send_(event);
    }

    /// Cancels the touch of all fingers.
    bool Cancel() {
        const TouchEvent event = Make(TouchAction::CANCEL, fingers_.at(0).id);
        fingers_.clear();
        return send_(event);
    }

    bool Tap(Point position, int id = 0) {
        Down(position, id);
        return Up(id);
    }

    /// Returns an event with the fingers that are down, but does not send it.
    TouchEvent Make(TouchAction action, int id = 0) {
        TouchEvent event;
        event.time = lastTime_ = std::max(SteadyClock::NowNs(), lastTime_ + 1);
        event.action = action;
        event.actionIndex = static_cast<int>(Find(id) - fingers_.begin());
        event.pointerCount = static_cast<int>(fingers_.size());
        std::ranges::copy(fingers_, event.pointers.begin());
        event.position = event.pointers[0].position;
        return event;
    }

    /// Removes all fingers without sending an event, like a host that has lost the event of the
    /// last finger.
    void ForgetFingers() { fingers_.clear(); }

private:
    std::vector<TouchPointer>::iterator Find(int id) {
        return std::ranges::find(fingers_, id, &TouchPointer::id);
    }

    std::function<bool(const TouchEvent&)> send_;
    std::vector<TouchPointer> fingers_;
    int64_t lastTime_ = 0;
};

}  // namespace KIVO::QOR
