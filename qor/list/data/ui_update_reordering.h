#pragma once

#include <deque>

#include "qor/list/data/ui_update_ac.h"

namespace KIVO::QOR {

/// Puts the moves behind all other operations, which are rewritten to do the same in the new order.
/// A move tears ranges apart, so it must come last where positions are carried across operations.
/// It may split a range in two, become a removal, or drop out.
void ReorderAcs(std::deque<UIUpdateAc>& ops);

}  // namespace KIVO::QOR
