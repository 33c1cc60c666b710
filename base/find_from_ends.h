#pragma once

#include <ranges>

namespace KIVO::QOR {

/// As std::ranges::find, in a list that holds the value once at most. It looks from both ends
/// inwards, so that a long list is cheap to take apart from its tail as well.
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
