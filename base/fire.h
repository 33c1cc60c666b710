#pragma once

#include <functional>
#include <utility>

namespace KIVO::QOR {

/// Calls what `slot` holds, if anything. The call works on a copy: a listener may replace or remove
/// itself, or destroy the object that holds the slot, while it runs.
template <typename... Parameters, typename... Arguments>
void Fire(const std::function<void(Parameters...)>& slot, Arguments&&... arguments) {
    const std::function<void(Parameters...)> callback = slot;
    if (callback) {
        callback(std::forward<Arguments>(arguments)...);
    }
}

}  // namespace KIVO::QOR
