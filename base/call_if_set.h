#pragma once

#include <functional>
#include <utility>

namespace KIVO::QOR {

/// Calls the function in `slot` and returns its result, or false, 0 or nothing if `slot` is empty.
/// The function may replace or clear `slot` while it runs: a copy is called, whose captures last
/// until it returns.
template <typename Result, typename... Parameters, typename... Arguments>
Result CallIfSet(const std::function<Result(Parameters...)>& slot, Arguments&&... arguments) {
    const std::function<Result(Parameters...)> callback = slot;
    return callback ? callback(std::forward<Arguments>(arguments)...) : Result();
}

}  // namespace KIVO::QOR
