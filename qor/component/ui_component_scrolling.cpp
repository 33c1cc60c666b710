// The scroll offset of a component, its listeners, and the modes of the screen and the scroll bars.

#include <algorithm>
#include <cmath>
#include <utility>

#include "base/call_if_set.h"
#include "base/clock.h"
#include "qor/component/input_state.h"
#include "qor/component/ui_component_container.h"
#include "qor/component/ui_component_tree_observer.h"

namespace KIVO::QOR {
namespace {

// Only the pointer is stored, so the listener still belongs to the caller. Null is dropped here,
// which spares the loops that notify a check.
template <typename Listener>
void AddListener(ListenerList<Listener*>& listeners, Listener* listener) {
    if (listener != nullptr) {
        listeners.Add(listener);
    }
}

// Compares addresses, so a listener that was never added, or null, matches nothing.
template <typename Listener>
void RemoveListener(ListenerList<Listener*>& listeners, Listener* listener) {
    listeners.RemoveIf([=](const Listener* each) { return each == listener; });
}

}  // namespace

// The offset is not limited to the content, so overscroll may make it negative. An unchanged
// offset notifies nobody and does not show the bars.
void UIComponent::ScrollTo(int x, int y) {
    if (x == scrollX_ && y == scrollY_) {
        return;
    }
    const int oldX = std::exchange(scrollX_, x);
    const int oldY = std::exchange(scrollY_, y);
    if (input_ != nullptr) {  // store the step for IsTooUnsettledToTap
        const Vector2<int> offset(SaturatingSubtract(x, oldX), SaturatingSubtract(y, oldY));
        // A step begins when the one before it ended. If two calls come at 10 and 26 ms, the
        // second step lasts from 10 to 26.
        input_->lastStep = {
            .offset = offset, .begin = input_->lastStep.end, .end = SteadyClock::NowNs()};
    }
    SetFadeEdges();
    // Must precede the layout, which would otherwise give fading bars a thickness of 0.
    scrollBarsShown_ = true;
    UpdateLayerAttributes();  // lays out the scroll bars
    // Comes last, so that listeners find the new offset and layout, and because one of them may
    // destroy the component.
    NotifyScrolled(oldX, oldY);
}

// Calls the single callback first, then the listeners, then the observer of the tree. The offset
// is copied so that they get the same numbers even if one of them scrolls again.
void UIComponent::NotifyScrolled(int oldX, int oldY) {
    const int x = scrollX_;
    const int y = scrollY_;
    CallIfSet(GetInputState().onScrollChange, this, x, y, oldX, oldY);
    GetInputState().scrollListeners.ForEach(
        [&](const ScrollCallback* each) { CallIfSet(each->function, this, x, y, oldX, oldY); });
    treeObserver_->DispatchOnScrollChanged();
}

// Saturates instead of overflowing: 2147483640 plus 100 gives 2147483647.
void UIComponent::ScrollBy(int dx, int dy) {
    ScrollTo(SaturatingAdd(scrollX_, dx), SaturatingAdd(scrollY_, dy));
}

// The state is stored before anyone is told, so a listener that sets the same state again causes
// no endless recursion.
void UIComponent::SetScrollState(ScrollState state) {
    if (std::exchange(scrollState_, state) == state) {
        return;
    }
    CallIfSet(GetInputState().onScrollState, this, state);
    ForwardOnScrollStateCallback(state);
}

void UIComponent::ForwardOnScrollStateCallback(ScrollState state) {
    GetInputState().scrollStateListeners.ForEach(
        [&](const ScrollStateCallback* each) { CallIfSet(each->function, this, state); });
}

// Replaces the previous callback. An empty function removes it, since CallIfSet skips it.
void UIComponent::SetOnScrollChangeCallback(ScrollChangeFunction callback) {
    EditInputState().onScrollChange = std::move(callback);
}

void UIComponent::SetOnScrollStateCallback(ScrollStateFunction callback) {
    EditInputState().onScrollState = std::move(callback);
}

void UIComponent::AddScrollChangedCallback(ScrollCallback* listener) {
    AddListener(EditInputState().scrollListeners, listener);
}

void UIComponent::RemoveScrollChangedCallback(ScrollCallback* listener) {
    RemoveListener(EditInputState().scrollListeners, listener);
}

void UIComponent::AddScrollStateChangedCallback(ScrollStateCallback* listener) {
    AddListener(EditInputState().scrollStateListeners, listener);
}

void UIComponent::RemoveScrollStateChangedCallback(ScrollStateCallback* listener) {
    RemoveListener(EditInputState().scrollStateListeners, listener);
}

void UIComponent::SetCenterZoomFactor(const Vector2<float>& factor) {
    const Vector2<float> change = factor - centerZoomFactor_;
    // The test is negated on purpose: comparisons with NaN are false, so `<= EPSILON` would let
    // NaN through.
    if (!(std::fabs(change.x) > EPSILON || std::fabs(change.y) > EPSILON)) {
        return;  // hardly any change, or NaN
    }
    // Small changes are not stored, so they are measured from the last accepted factor and can add
    // up to one that counts.
    centerZoomFactor_ = factor;
    if (IsAddedToScene()) {
        RequestLayout();
        Invalidate();
    }
}

// Modes. ------------------------------------------------------------------------------------------

UIComponent::Mode UIComponent::GetModeInternal() const {
    // The nearest component with a mode of its own decides, starting with this one.
    for (const UIComponent* component = this; component; component = component->parent_) {
        if (component->mode_ != Mode::INHERIT) {
            return component->mode_;
        }
    }
    return Mode::RECT;
}

// A bar mode set here wins over the screen mode. Only the screen mode is looked up in the parents,
// not their bar modes.
UIComponent::ScrollBarMode UIComponent::GetScrollBarModeInternal() const {
    if (scrollBarMode_ != ScrollBarMode::INHERIT) {
        return scrollBarMode_;
    }
    return GetModeInternal() == Mode::RECT ? ScrollBarMode::STRAIGHT : ScrollBarMode::ROUNDED;
}

void UIComponent::SetMode(Mode mode) {
    // The effective modes are compared, not the fields. Changing INHERIT to OVAL below an OVAL
    // parent therefore triggers nothing and keeps the bars.
    const Mode oldMode = GetModeInternal();
    const ScrollBarMode oldBarMode = GetScrollBarModeInternal();
    mode_ = mode;
    if (const Mode newMode = GetModeInternal(); newMode != oldMode) {
        OnModeInternalChanged(newMode);
    }
    // This differs only if the component has no bar mode of its own and the screen mode moved to
    // or from RECT.
    if (const ScrollBarMode newBarMode = GetScrollBarModeInternal(); newBarMode != oldBarMode) {
        OnScrollBarModeInternalChanged(newBarMode);
    }
}

void UIComponent::SetScrollBarMode(ScrollBarMode mode) {
    // Setting STRAIGHT explicitly on a component whose bars are straight anyway keeps them, and
    // with them the scroll offset.
    const ScrollBarMode oldBarMode = GetScrollBarModeInternal();
    scrollBarMode_ = mode;
    if (const ScrollBarMode newBarMode = GetScrollBarModeInternal(); newBarMode != oldBarMode) {
        OnScrollBarModeInternalChanged(newBarMode);
    }
}

}  // namespace KIVO::QOR
