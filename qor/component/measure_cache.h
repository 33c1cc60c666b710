#pragma once

#include <array>
#include <cstdint>

#include "qorcoreui_adapter/geometry/rect.h"

namespace KIVO::QOR {

/// The results of the last measurings of a component. Each entry has the specs of width and height,
/// and the measured size. ui_measure_spec.h explains both.
class MeasureCache {
public:
    /// Returns the measured size for these specs, or null if there is no entry.
    const SizeT<uint32_t>* Find(const SizeT<uint32_t>& specs) const;
    /// Adds an entry for specs that have none yet. If the cache is full, replaces the oldest entry.
    void Add(const SizeT<uint32_t>& specs, const SizeT<uint32_t>& measured);
    void Clear();

private:
    /// Enough for nested layouts: more entries would hardly save any measuring.
    static constexpr uint8_t CAPACITY = 4;

    struct Entry {
        SizeT<uint32_t> specs;
        SizeT<uint32_t> measured;
    };

    std::array<Entry, CAPACITY> entries_;
    uint8_t count_ = 0;
    uint8_t next_ = 0;  // the entry that Add writes
};

}  // namespace KIVO::QOR
