#pragma once

#include <functional>

#include "base/listener_list.h"
#include "base/logger.h"

namespace KIVO::QOR {

/// A ListenerList of observers, each at most once. They stay with their owners, who unregister them
/// before they end.
template <typename Observer>
class UIObservable {
public:
    /// A second time is logged, and changes nothing.
    void RegisterObserver(const Observer& observer) {
        if (observers_.Contains(&observer)) {
            LogWarn("Observer is already registered.");
            return;
        }
        observers_.Add(&observer);
    }

    /// One that is not there is logged.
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

    /// The same, from the last that came to the first.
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
