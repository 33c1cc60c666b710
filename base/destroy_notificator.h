#pragma once

#include <set>

namespace KIVO::QOR {

template <typename T>
class OnDestroyListener;

/// Tells its listeners when the object it belongs to ends. Listeners and object may go in any
/// order.
template <typename T>
class DestroyNotificator {
public:
    /// `owner` is what the listeners are told of.
    explicit DestroyNotificator(const T* owner) : owner_(owner) {}
    ~DestroyNotificator() { NotifyDestroyed(); }
    DestroyNotificator(const DestroyNotificator&) = delete;
    DestroyNotificator& operator=(const DestroyNotificator&) = delete;

    void AddDestroyListener(OnDestroyListener<T>* listener) {
        listeners_.insert(listener);
        listener->observed_.insert(this);
    }

    void RemoveDestroyListener(OnDestroyListener<T>* listener) {
        listeners_.erase(listener);
        listener->observed_.erase(this);
    }

    /// Tells and forgets all listeners. An owner calls it from its destructor when they must know
    /// before its members end.
    void NotifyDestroyed() {
        while (!listeners_.empty()) {
            OnDestroyListener<T>* listener = *listeners_.begin();
            RemoveDestroyListener(listener);
            listener->OnDestroy(owner_);
        }
    }

private:
    friend class OnDestroyListener<T>;

    const T* owner_;
    std::set<OnDestroyListener<T>*> listeners_;
};

template <typename T>
class OnDestroyListener {
public:
    OnDestroyListener() = default;
    virtual ~OnDestroyListener() {
        for (DestroyNotificator<T>* notificator : observed_) {
            notificator->listeners_.erase(this);
        }
    }
    OnDestroyListener(const OnDestroyListener&) = delete;
    OnDestroyListener& operator=(const OnDestroyListener&) = delete;

    /// `target` is being destroyed: compare its address, do not call it.
    virtual void OnDestroy(const T* target) = 0;

private:
    friend class DestroyNotificator<T>;

    std::set<DestroyNotificator<T>*> observed_;
};

}  // namespace KIVO::QOR
