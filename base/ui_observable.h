#pragma once

#include <functional>

#include "base/listener_list.h"
#include "base/logger.h"

namespace KIVO::QOR {

/// A list of observers, which may change while they are notified, as in ListenerList. It does not
/// own the observers: unregister each before it is destroyed.
template <typename Observer>
class UIObservable {
public:
    /// Logs a warning and does nothing if the observer is already registered. Despite the `const`,
    /// notifications may call functions of the observer that are not const.
    void RegisterObserver(const Observer& observer) {
        if (observers_.Contains(&observer)) {
            LogWarn("Observer is already registered.");
            return;
        }
        observers_.Add(&observer);
    }

    /// Logs a warning if the observer is not registered.
    void UnregisterObserver(const Observer& observer) {
        if (!observers_.Remove(&observer)) {
            LogWarn("Observer was not registered.");
        }
    }

    /// Calls `operation`, a member function of Observer, for each observer.
    template <typename Operation, typename... Arguments>
    void NotifyObservers(Operation operation, Arguments... arguments) {
        observers_.ForEach(MakeVisitor(operation, arguments...));
    }

    /// Like NotifyObservers, but begins with the observer that was registered last.
    template <typename Operation, typename... Arguments>
    void NotifyObserversBackwards(Operation operation, Arguments... arguments) {
        observers_.ForEachBackwards(MakeVisitor(operation, arguments...));
    }

    bool HasObservers() const { return observers_.GetCount() > 0; }

private:
    template <typename Operation, typename... Arguments>
    static auto MakeVisitor(Operation operation, Arguments... arguments) {
        return [=](const Observer* observer) {
            std::invoke(operation, const_cast<Observer*>(observer), arguments...);
        };
    }

    ListenerList<const Observer*> observers_;
};

}  // namespace KIVO::QOR
