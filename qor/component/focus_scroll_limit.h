#pragma once

namespace KIVO::QOR {

class ScrollHelper;
class UIComponent;

/// Returns how many milliseconds a scroll to the focus may take: `usual`, or the time since the
/// previous key that moved the focus, if that is less. While the user holds such a key, a slower
/// scroll would never catch up: it would still gather speed when the next one begins.
int GetFocusScrollDuration(const UIComponent& scroller, int usual);

/// As long as this object exists, the scrolls that `helper` starts take no longer than
/// GetFocusScrollDuration.
class FocusScrollLimit {
public:
    FocusScrollLimit(const UIComponent& scroller, ScrollHelper& helper);
    ~FocusScrollLimit();
    FocusScrollLimit(const FocusScrollLimit&) = delete;
    FocusScrollLimit& operator=(const FocusScrollLimit&) = delete;

private:
    ScrollHelper& helper_;
    const int usual_;
};

}  // namespace KIVO::QOR
