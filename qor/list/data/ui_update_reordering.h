#pragma once

#include <deque>

#include "qor/list/data/ui_update_ac.h"

namespace KIVO::QOR {

/// Reorders changes of a provider's data, called operations: puts the moves behind all others, and
/// rewrites the operations so that the result is the same. Moves come last because a range may fall
/// apart when it is converted across a move.
///
/// An operation on a range that a move has put together becomes several operations. The move of an
/// item that is removed later becomes a removal. A move without effect is left out.
void ReorderAcs(std::deque<UIUpdateAc>& ops);

}  // namespace KIVO::QOR
