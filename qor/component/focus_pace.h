#pragma once

namespace KIVO::QOR {

class ScrollHelper;
class UIComponent;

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
