#pragma once

#include <algorithm>
#include <functional>
#include <vector>

#include "base/logger.h"

namespace KIVO::QOR {

/// Observers in the order in which they came. They stay with their owners, who unregister them
/// before they end.
template <typename Observer>
class UIObservable {
public:
    /// A second time is logged, and changes nothing.
    void RegisterObserver(const Observer& observer) {
        if (IsRegistered(&observer)) {
            LogWarn("Observer is already registered.");
            return;
        }
        observers_.push_back(const_cast<Observer*>(&observer));
    }

    /// One that is not there is logged.
    void UnregisterObserver(const Observer& observer) {
        if (std::erase(observers_, &observer) == 0) {
            LogWarn("Observer was not registered.");
        }
    }

    /// Calls an operation of all that are registered now, and still are when their turn comes. An
    /// observer may add and remove observers.
    template <typename Operation, typename... Arguments>
    void NotifyObservers(Operation operation, Arguments... arguments) {
        Notify(observers_, operation, arguments...);
    }

    /// The same, from the last that came to the first.
    template <typename Operation, typename... Arguments>
    void NotifyObserversBackwards(Operation operation, Arguments... arguments) {
        Notify({observers_.rbegin(), observers_.rend()}, operation, arguments...);
    }

    bool HasObservers() const { return !observers_.empty(); }

private:
    bool IsRegistered(const Observer* observer) const {
        return std::ranges::find(observers_, observer) != observers_.end();
    }

    template <typename Operation, typename... Arguments>
    void Notify(std::vector<Observer*> observers, Operation operation, Arguments... arguments) {
        for (Observer* observer : observers) {
            if (IsRegistered(observer)) {
                std::invoke(operation, observer, arguments...);
            }
        }
    }

    std::vector<Observer*> observers_;
};

}  // namespace KIVO::QOR
