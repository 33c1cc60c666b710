#pragma once

#include <ranges>

namespace KIVO::QOR {

/// Finds `value` in a list that contains it at most once; returns the list's end if it is missing.
/// Searches from both ends inwards, so that a value near either end of a long list is found fast.
template <std::ranges::random_access_range List, typename Value>
auto FindFromEnds(List& list, const Value& value) {
    for (auto front = list.begin(), back = list.end(); front < back; ++front) {
        if (*front == value) {
            return front;
        }
        if (*--back == value) {
            return back;
        }
    }
    return list.end();
}

}  // namespace KIVO::QOR
