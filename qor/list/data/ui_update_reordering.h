#pragma once

#include <deque>

#include "qor/list/data/ui_update_ac.h"

namespace KIVO::QOR {

/// Puts the moves behind all other operations, and rewrites the operations so that the result is
/// the same. A move can tear a range apart when its positions are converted across operations, so
/// it has to come last.
///
/// An operation on a range that a move has put together becomes several operations. The move of an
/// item that is removed later becomes a removal. A move without effect is left out.
void ReorderAcs(std::deque<UIUpdateAc>& ops);

}  // namespace KIVO::QOR
