#pragma once

#include <cstdint>

namespace KIVO::QOR {

/// Stands for the payload of a change that has none. The item is then bound in full.
inline constexpr int64_t NO_PAYLOAD = -1;

/// One change of a provider's data, also called an operation. In a sequence of changes, each counts
/// its positions in the data that the previous one has left.
struct UIUpdateAc {
    /// Each command is a bit, so that a mask can hold several.
    enum Cmd : uint32_t { ADD = 1, REMOVE = 2, UPDATE = 4, MOVE = 8 };

    Cmd cmd;
    int positionStart;             // the position that a MOVE takes the item from
    int itemCount;                 // despite its name, the new position for a MOVE
    int64_t payload = NO_PAYLOAD;  // the payload of an UPDATE

    int MoveTarget() const { return itemCount; }  // Call it only for a MOVE.
    bool operator==(const UIUpdateAc&) const = default;
};

}  // namespace KIVO::QOR
