#pragma once

#include <algorithm>
#include <climits>
#include <set>

namespace KIVO::QOR {

/// The positions of one axis at which scrolling forwards stops. A drag that begins at one releases
/// it, and goes as far as the next.
class ScrollPauses {
public:
    void Add(int position) { positions_.insert(position); }
    /// A drag begins here.
    void Release(int scroll);
    /// Returns the largest position that can be reached from `scroll`, and notes the pause there.
    int UpdateLimit(int scroll, int range);

private:
    std::set<int> positions_;
    int next_ = INT_MAX;  // what lies there has stopped at it
};

}  // namespace KIVO::QOR
