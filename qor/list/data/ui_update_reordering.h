#pragma once

#include <deque>

#include "qor/list/data/ui_update_ac.h"

namespace KIVO::QOR {

/// Reorders changes of a provider's data, called operations: puts the moves behind all others, and
/// rewrites the operations so that the result is the same.
///
/// Moves come last because the list may postpone them. It would then have to convert the ranges of
/// later operations back to the positions before the move, where the items may lie apart.
///
/// An operation on a range that a move has put together becomes several operations. The move of an
/// item that is removed later becomes a removal. A move without effect is left out.
void ReorderAcs(std::deque<UIUpdateAc>& ops);

}  // namespace KIVO::QOR
