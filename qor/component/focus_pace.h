#pragma once

namespace KIVO::QOR {

class ScrollHelper;
class UIComponent;

/// Whether a key is moving the focus in the component's window.
bool IsKeyMovingFocus(const UIComponent& component);

/// While there is one, the focus goes on from what has gone or has turned away.
class FocusHandover {
public:
    FocusHandover() { ++running_; }
    ~FocusHandover() { --running_; }
    FocusHandover(const FocusHandover&) = delete;
    FocusHandover& operator=(const FocusHandover&) = delete;

    /// Whether nobody has asked for the focus that is given now. Then a fling goes on, wherever in
    /// the component that is.
    static bool IsUnasked(const UIComponent& component) {
        return running_ > 0 && !IsKeyMovingFocus(component);
    }

private:
    inline static int running_ = 0;
};

/// Milliseconds for a scroll to the focus: as long as `usual`, but no longer than since the key
/// before the last one that moved the focus in the scroller's window. A scroll that is still
/// gathering speed as the next begins never catches up with a held key.
int GetFocusPace(const UIComponent& scroller, int usual);

/// The scrolls that a scroller starts meanwhile keep pace with the keys.
class FocusPace {
public:
    FocusPace(const UIComponent& scroller, ScrollHelper& helper);
    ~FocusPace();
    FocusPace(const FocusPace&) = delete;
    FocusPace& operator=(const FocusPace&) = delete;

private:
    ScrollHelper& helper_;
    const int usual_;
};

}  // namespace KIVO::QOR
