/*
 * Keeps recent measurements in a ring that Find searches and Add overwrites.
 */
#include "qor/component/measure_cache.h"

#include <algorithm>

namespace KIVO::QOR {

const SizeT<uint32_t>* MeasureCache::Find(const SizeT<uint32_t>& specs) const {
    const auto end = entries_.begin() + count_;
    const auto found =
        std::find_if(entries_.begin(), end, [&](const Entry& each) { return each.specs == specs; });
    return found != end ? &found->measured : nullptr;
}

void MeasureCache::Add(const SizeT<uint32_t>& specs, const SizeT<uint32_t>& measured) {
    entries_[next_] = {specs, measured};
    // The index runs 0, 1, 2, 3, 0, so a fifth Add replaces the first entry.
    next_ = (next_ + 1) % CAPACITY;
    count_ = std::min<uint8_t>(count_ + 1, CAPACITY);
}

void MeasureCache::Clear() {
    // Old entries stay in the array, but Find stops at count_.
    count_ = next_ = 0;
}

}  // namespace KIVO::QOR
