#pragma once

#include <functional>
#include <utility>

namespace KIVO::QOR {

/// Calls what `slot` holds and returns its result; false, 0 or nothing for an empty slot. The call
/// works on a copy: a listener may replace or remove itself while it runs, and what it has captured
/// lasts until it returns.
template <typename Result, typename... Parameters, typename... Arguments>
Result CallIfSet(const std::function<Result(Parameters...)>& slot, Arguments&&... arguments) {
    const std::function<Result(Parameters...)> callback = slot;
    return callback ? callback(std::forward<Arguments>(arguments)...) : Result();
}

}  // namespace KIVO::QOR
