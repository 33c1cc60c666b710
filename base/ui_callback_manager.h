#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

namespace KIVO::QOR {

template <typename Function>
class UICallbackManager;

/// Listeners of one signature, in the order in which they came, each filed under a key:
///
///     UICallbackManager<std::function<bool(int, int)>> flingListeners_;
///
/// While it runs, a listener may add and remove listeners, itself included, or destroy the list.
/// For one thread.
template <typename Result, typename... Parameters>
class UICallbackManager<std::function<Result(Parameters...)>> {
public:
    using Function = std::function<Result(Parameters...)>;

    UICallbackManager() = default;
    UICallbackManager(const UICallbackManager&) = delete;
    UICallbackManager& operator=(const UICallbackManager&) = delete;

    /// A key may be used any number of times. An empty function is not filed.
    void AddCallBack(Function callback, uint64_t key) {
        if (callback) {
            entries_.push_back(std::make_shared<Entry>(Entry{key, std::move(callback)}));
        }
    }

    /// Removes all that are filed under the key.
    void RemoveCallBack(uint64_t key) {
        const Entries before = entries_;  // what ends with a listener finds the list whole
        std::erase_if(entries_, [key](const auto& entry) { return entry->key == key; });
    }

    void Clear() { const Entries before = std::exchange(entries_, {}); }

    int GetCount() const { return static_cast<int>(entries_.size()); }

    /// Calls all that are filed now and still are when their turn comes. Drops their results.
    void Call(Parameters... arguments) const {
        const std::vector<std::weak_ptr<Entry>> filed(entries_.begin(), entries_.end());
        for (const std::weak_ptr<Entry>& link : filed) {
            if (const std::shared_ptr<Entry> entry = link.lock()) {
                entry->callback(arguments...);
            }
        }
    }

    /// The same for listeners that answer, up to the first that answers true. False when none does.
    bool CallUntilTrue(Parameters... arguments) const {
        const std::vector<std::weak_ptr<Entry>> filed(entries_.begin(), entries_.end());
        for (const std::weak_ptr<Entry>& link : filed) {
            const std::shared_ptr<Entry> entry = link.lock();
            if (entry != nullptr && entry->callback(arguments...)) {
                return true;
            }
        }
        return false;
    }

    /// The result of one listener; false, 0 or nothing when there is none at `index`.
    Result CallByIndex(int index, Parameters... arguments) const {
        if (index < 0 || index >= GetCount()) {
            return Result();
        }
        const std::shared_ptr<Entry> entry = entries_[index];
        return entry->callback(arguments...);
    }

private:
    struct Entry {
        uint64_t key;
        Function callback;
    };
    using Entries = std::vector<std::shared_ptr<Entry>>;

    Entries entries_;  // a listener that runs holds a share of its own entry
};

}  // namespace KIVO::QOR
