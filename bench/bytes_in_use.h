#pragma once

#include <malloc.h>

#include <cstddef>

namespace KIVO::QOR::Bench {

/// Returns how many bytes the process has allocated on the heap and not freed.
inline size_t BytesInUse() {
    const struct mallinfo2 info = mallinfo2();
    return info.uordblks + info.hblkhd;  // in the heap itself, and in large blocks mapped apart
}

/// Returns how many more bytes are in use after `work` than before; negative if it frees more than
/// it allocates.
template <typename Work>
double MeasureGrowth(const Work& work) {
    const size_t before = BytesInUse();
    work();
    return static_cast<double>(BytesInUse()) - static_cast<double>(before);
}

}  // namespace KIVO::QOR::Bench
