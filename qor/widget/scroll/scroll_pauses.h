#pragma once

#include <algorithm>
#include <climits>
#include <set>

namespace KIVO::QOR {

/// The pauses of one axis: scroll positions that stop a scroll towards larger positions. A drag
/// that begins at a pause can go on, up to the next pause.
class ScrollPauses {
public:
    void Add(int position) { positions_.insert(position); }
    /// Call it when a drag begins at this scroll position. A pause there no longer stops the
    /// content.
    void Release(int scroll) { nextPause_ = FindPauseAfter(scroll); }
    /// Returns the largest position that can be reached from `scroll`: the next pause, or `range`,
    /// the end of the content. If `scroll` has reached that pause, returns the same pause again
    /// until Release is called.
    int UpdateLimit(int scroll, int range);

private:
    /// Returns INT_MAX if there is none.
    int FindPauseAfter(int scroll) const;

    std::set<int> positions_;
    int nextPause_ = INT_MAX;  // the pause that stops the next scroll, or has stopped the last one
};

}  // namespace KIVO::QOR
