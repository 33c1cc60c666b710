#pragma once

#include <cstddef>
#include <cstdint>

namespace KIVO::QOR {

/// Starts to load `memory` into the processor's cache, and does not wait for it. The address may be
/// invalid.
inline void Prefetch(const void* memory, size_t size = 1) {
    constexpr size_t CACHE_LINE = 64;
    const auto start = reinterpret_cast<uintptr_t>(memory);
    for (uintptr_t line = start - start % CACHE_LINE; line < start + size; line += CACHE_LINE) {
        __builtin_prefetch(reinterpret_cast<const void*>(line));
    }
}

}  // namespace KIVO::QOR
