#pragma once

#include <cstdint>

namespace KIVO::QOR {

/// The payload id of a change that has none: the item is bound in full.
inline constexpr int64_t NO_CRAB_ID = -1;

/// One change of a provider's data. Its positions count the items as the change before left them.
struct UIUpdateAc {
    /// Bits, so that a mask can tell what a batch holds.
    enum Cmd : uint32_t { ADD = 1, REMOVE = 2, UPDATE = 4, MOVE = 8 };

    Cmd cmd;
    int positionStart;            // for a move, where the item was
    int itemCount;                // see MoveTarget
    int64_t crabId = NO_CRAB_ID;  // the payload id of an update

    int MoveTarget() const { return itemCount; }  // only for MOVE
    bool operator==(const UIUpdateAc&) const = default;
};

}  // namespace KIVO::QOR
