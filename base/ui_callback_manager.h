#pragma once

#include <cstdint>
#include <functional>
#include <utility>

#include "base/listener_list.h"

namespace KIVO::QOR {

template <typename Function>
class UICallbackManager;

/// A list of callbacks with the same signature, which are removed by a key. A callback may change
/// the list while it runs, as in ListenerList.
///
///     UICallbackManager<std::function<bool(int, int)>> flingListeners_;
template <typename Result, typename... Parameters>
class UICallbackManager<std::function<Result(Parameters...)>> {
public:
    using Function = std::function<Result(Parameters...)>;

    /// Several callbacks may have the same key. Ignores an empty function.
    void AddCallBack(Function callback, uint64_t key) {
        if (callback) {
            callbacks_.Add({key, std::move(callback)});
        }
    }

    /// Removes all callbacks with this key.
    void RemoveCallBack(uint64_t key) {
        callbacks_.RemoveIf([key](const KeyedCallback& entry) { return entry.key == key; });
    }

    void Clear() { callbacks_.Clear(); }

    int GetCount() const { return callbacks_.GetCount(); }

    /// Calls all callbacks in the order in which they were added, and ignores their results.
    void Call(Parameters... arguments) const {
        callbacks_.ForEach([&](const KeyedCallback& entry) { entry.callback(arguments...); });
    }

    /// Calls the callbacks in order until one returns true. Returns false if none does.
    bool CallUntilTrue(Parameters... arguments) const {
        return callbacks_.VisitUntilTrue(
            [&](const KeyedCallback& entry) { return entry.callback(arguments...); });
    }

private:
    struct KeyedCallback {
        uint64_t key;
        Function callback;
    };

    ListenerList<KeyedCallback> callbacks_;
};

}  // namespace KIVO::QOR
