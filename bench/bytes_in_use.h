#pragma once

#include <malloc.h>

#include <cstddef>

namespace KIVO::QOR::Bench {

/// What the process has taken from the heap and not given back.
inline size_t BytesInUse() {
    const struct mallinfo2 info = mallinfo2();
    return info.uordblks + info.hblkhd;
}

}  // namespace KIVO::QOR::Bench
