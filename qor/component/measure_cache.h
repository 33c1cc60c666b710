#pragma once

#include <array>
#include <cstdint>

#include "qorcoreui_adapter/geometry/rect.h"

namespace KIVO::QOR {

/// The sizes that a component has found under the specs of its last few measurings.
class MeasureCache {
public:
    /// Null for specs that are not there.
    const SizeT<uint32_t>* Find(const SizeT<uint32_t>& specs) const;
    /// For specs that are not there. They take the place of the oldest.
    void Add(const SizeT<uint32_t>& specs, const SizeT<uint32_t>& measured);
    void Clear();

private:
    /// Enough for layouts that lie in each other: more would save them next to nothing.
    static constexpr uint8_t CAPACITY = 4;

    struct Entry {
        SizeT<uint32_t> specs;
        SizeT<uint32_t> measured;
    };

    std::array<Entry, CAPACITY> entries_;
    uint8_t count_ = 0;
    uint8_t next_ = 0;
};

}  // namespace KIVO::QOR
