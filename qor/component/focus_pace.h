#pragma once

namespace KIVO::QOR {

class ScrollHelper;

/// A key is about to move the focus.
void RecordFocusKey();

/// Milliseconds since the key before the last one that moved the focus. A scroll to the focus takes
/// no longer: one that is still gathering speed as the next begins never catches up with a held
/// key.
int GetFocusPace();

/// The scrolls that a scroller starts meanwhile keep pace with the keys.
class FocusPace {
public:
    explicit FocusPace(ScrollHelper& scroller);
    ~FocusPace();
    FocusPace(const FocusPace&) = delete;
    FocusPace& operator=(const FocusPace&) = delete;

private:
    ScrollHelper& scroller_;
    const int usual_;
};

}  // namespace KIVO::QOR
