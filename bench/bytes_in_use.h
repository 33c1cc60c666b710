#pragma once

#include <malloc.h>

#include <cstddef>

namespace KIVO::QOR::Bench {

/// What the process has taken from the heap and not given back.
inline size_t BytesInUse() {
    const struct mallinfo2 info = mallinfo2();
    return info.uordblks + info.hblkhd;
}

/// How much more that is after `work` than before. Negative when it is less.
template <typename Work>
double MeasureLeak(const Work& work) {
    const size_t before = BytesInUse();
    work();
    return static_cast<double>(BytesInUse()) - static_cast<double>(before);
}

}  // namespace KIVO::QOR::Bench
