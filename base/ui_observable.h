#pragma once

#include <functional>

#include "base/listener_list.h"
#include "base/logger.h"

namespace KIVO::QOR {

/// A ListenerList of observers, each at most once. They stay with their owners, who unregister them
/// before they destroy them.
template <typename Observer>
class UIObservable {
public:
    /// Logs an observer that is there already.
    void RegisterObserver(const Observer& observer) {
        if (observers_.Contains(&observer)) {
            LogWarn("Observer is already registered.");
            return;
        }
        observers_.Add(&observer);
    }

    /// Logs an observer that is not there.
    void UnregisterObserver(const Observer& observer) {
        if (!observers_.Remove(&observer)) {
            LogWarn("Observer was not registered.");
        }
    }

    /// Calls an operation of each.
    template <typename Operation, typename... Arguments>
    void NotifyObservers(Operation operation, Arguments... arguments) {
        observers_.ForEach(Calling(operation, arguments...));
    }

    /// Calls an operation of each, the last registered one first.
    template <typename Operation, typename... Arguments>
    void NotifyObserversBackwards(Operation operation, Arguments... arguments) {
        observers_.ForEachBackwards(Calling(operation, arguments...));
    }

    bool HasObservers() const { return observers_.GetCount() > 0; }

private:
    template <typename Operation, typename... Arguments>
    static auto Calling(Operation operation, Arguments... arguments) {
        return [=](const Observer* observer) {
            std::invoke(operation, const_cast<Observer*>(observer), arguments...);
        };
    }

    ListenerList<const Observer*> observers_;
};

}  // namespace KIVO::QOR
