// For listeners that a widget shares with those who added them, who name them to remove them.
#pragma once

#include <algorithm>
#include <memory>
#include <vector>

namespace KIVO::QOR {

/// One that was added twice stays once.
template <typename Listener>
void RemoveListener(std::vector<std::shared_ptr<Listener>>& listeners,
                    const std::shared_ptr<Listener>& listener) {
    if (const auto found = std::ranges::find(listeners, listener); found != listeners.end()) {
        listeners.erase(found);
    }
}

/// Visits those that are there now, and still are when their turn comes. A listener may add and
/// remove listeners.
template <typename Listener, typename Visitor>
void ForEachListener(const std::vector<std::shared_ptr<Listener>>& listeners,
                     const Visitor& visit) {
    for (const auto& listener : std::vector(listeners)) {
        if (listener != nullptr && std::ranges::count(listeners, listener) > 0) {
            visit(*listener);
        }
    }
}

}  // namespace KIVO::QOR
