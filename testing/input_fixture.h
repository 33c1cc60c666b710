#pragma once

#include <string>
#include <utility>
#include <vector>

#include "gmock/gmock.h"
#include "testing/host_owned.h"
#include "testing/root_fixture.h"
#include "testing/touch_player.h"

namespace KIVO::QOR {

/// A window of 200 x 200 in which a vp is a pixel, with fingers, and a record of the calls to
/// listeners.
///
///     button.SetOnClickCallback(EventRecorder("click"));
///     touch_.Tap({10, 10});
///     EXPECT_EQ(TakeEvents(), "click");
class InputFixture : public RootFixture {
protected:
    InputFixture() : RootFixture(200, 200, 1) { heard_.clear(); }

    static void Note(const std::string& what) { heard_ += heard_.empty() ? what : ", " + what; }
    /// Returns what was noted since the last call.
    static std::string TakeEvents() { return std::exchange(heard_, {}); }
    /// Returns a listener of any kind, which notes `what` and returns `answer`.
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
    inline static std::string heard_;  // listeners still note things while the components end
};

}  // namespace KIVO::QOR
