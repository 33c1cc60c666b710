#pragma once

#include <functional>

#include "base/call_if_set.h"
#include "qor/widget/clock/ui_clock.h"

namespace KIVO::QOR {

/// The clock behind a host Clock, with the listener of the host.
class UIClockProxy : public UIClock {
    QOR_TYPE(UIClockProxy, UIClock)

public:
    using Listener = std::function<void(UIClock*, long long seconds)>;

    /// The listener is called after each change of the time or its format. The text has been set
    /// then, and the listener may set another.
    void SetOnTimeChangedListener(Listener listener) {
        listener_ = std::move(listener);
        ResumeTextUpdates();  // a clock out of view may have stopped its updates
    }

    void OnTimeChanged() override {
        UIClock::OnTimeChanged();
        CallIfSet(listener_, this, GetTime());
    }

private:
    /// The clock also updates its text for the listener, even while it is out of view.
    bool IsTextNeeded() const override { return listener_ || UIClock::IsTextNeeded(); }

    Listener listener_;
};

}  // namespace KIVO::QOR
