#pragma once

#include <set>

namespace KIVO::QOR {

/// The positions of one axis at which scrolling forwards stops. A drag that begins at one, or at
/// the start, releases it and goes as far as the next.
class ScrollPauses {
public:
    void Add(int position) { positions_.insert(position); }
    /// At the start and the end of a drag.
    void AllowRelease() { taken_ = false; }

    /// The largest position that is allowed now; `range` when no pause lies ahead.
    int ComputeLimit(int scroll, int range, bool dragMoved);

private:
    int FindNext(int scroll, int range) const;

    std::set<int> positions_;
    int next_ = 0;
    bool taken_ = false;  // this drag has its limit
};

}  // namespace KIVO::QOR
