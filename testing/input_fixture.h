#pragma once

#include <string>
#include <utility>
#include <vector>

#include "gmock/gmock.h"
#include "testing/host_owned.h"
#include "testing/root_fixture.h"
#include "testing/touch_player.h"

namespace KIVO::QOR {

/// A window of 200 x 200 pixels, in which 1 vp is 1 pixel. `touch_` plays the fingers, and
/// EventRecorder makes listeners that record their calls.
///
///     button.SetOnClickCallback(EventRecorder("click"));
///     touch_.Tap({10, 10});
///     EXPECT_EQ(TakeEvents(), "click");
class InputFixture : public RootFixture {
protected:
    InputFixture() : RootFixture(/*width=*/200, /*height=*/200, /*density=*/1) { events_.clear(); }

    static void Note(const std::string& what) { events_ += events_.empty() ? what : ", " + what; }
    /// Returns the events since the last call, separated by commas.
    static std::string TakeEvents() { return std::exchange(events_, {}); }
    /// Returns a listener for any callback. It records `what` and returns `answer`.
    static auto EventRecorder(std::string what, bool answer = true) {
        return [what, answer](const auto&...) {
            Note(what);
            return answer;
        };
    }

    /// Adds a component to the root. The test may release it as the host does.
    template <typename T = UIComponent>
    HostOwned<T>& AddHostOwned(const RectT<int>& frame) {
        auto& component = Make<HostOwned<T>>(new T);
        Place(root_, *component, frame);
        return component;
    }

    TouchPlayer touch_{Window()};

private:
    // Static, because components may still call their listeners while they are destroyed.
    inline static std::string events_;
};

}  // namespace KIVO::QOR
