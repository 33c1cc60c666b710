#pragma once

#include <cstdint>
#include <functional>
#include <utility>

#include "base/listener_list.h"

namespace KIVO::QOR {

template <typename Function>
class UICallbackManager;

/// A ListenerList of functions of one signature, each filed under a key:
///
///     UICallbackManager<std::function<bool(int, int)>> flingListeners_;
template <typename Result, typename... Parameters>
class UICallbackManager<std::function<Result(Parameters...)>> {
public:
    using Function = std::function<Result(Parameters...)>;

    /// A key may be used any number of times. An empty function is not filed.
    void AddCallBack(Function callback, uint64_t key) {
        if (callback) {
            filed_.Add({key, std::move(callback)});
        }
    }

    /// Removes all that are filed under the key.
    void RemoveCallBack(uint64_t key) {
        filed_.RemoveIf([key](const Filed& each) { return each.key == key; });
    }

    void Clear() { filed_.Clear(); }

    int GetCount() const { return filed_.GetCount(); }

    /// Drops their results.
    void Call(Parameters... arguments) const {
        filed_.ForEach([&](const Filed& each) { each.callback(arguments...); });
    }

    /// Calls them in their order until one returns true. False when none does.
    bool CallUntilTrue(Parameters... arguments) const {
        return filed_.VisitUntilTrue(
            [&](const Filed& each) { return each.callback(arguments...); });
    }

private:
    struct Filed {
        uint64_t key;
        Function callback;
    };

    ListenerList<Filed> filed_;
};

}  // namespace KIVO::QOR
