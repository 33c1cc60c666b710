#pragma once

#include <cstddef>
#include <cstdint>

namespace KIVO::QOR {

/// Asks for memory that will soon be read, without waiting for it. Any address will do.
inline void Prefetch(const void* memory, size_t size = 1) {
    constexpr size_t CACHE_LINE = 64;
    const auto start = reinterpret_cast<uintptr_t>(memory);
    for (uintptr_t line = start - start % CACHE_LINE; line < start + size; line += CACHE_LINE) {
        __builtin_prefetch(reinterpret_cast<const void*>(line));
    }
}

}  // namespace KIVO::QOR
