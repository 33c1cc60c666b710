#pragma once

#include <set>

namespace KIVO::QOR {

template <typename T>
class OnDestroyListener;

/// Tells listeners when its owner, the object that has it as a member, is destroyed. Listeners and
/// owner may be destroyed in any order.
template <typename T>
class DestroyNotificator {
public:
    /// `owner` is passed to the listeners.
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

    const std::set<OnDestroyListener<T>*>& GetListeners() const { return listeners_; }

    /// Calls and removes all listeners. An owner calls this in its own destructor if its members
    /// must still exist when the listeners are called.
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

/// Base of classes whose objects listen to DestroyNotificators. An object stops listening when it
/// is destroyed.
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

    /// Called when `target` is being destroyed. Its other members may be gone: use only its
    /// address, unless its own destructor calls NotifyDestroyed.
    virtual void OnDestroy(const T* target) = 0;

private:
    friend class DestroyNotificator<T>;

    std::set<DestroyNotificator<T>*> observed_;
};

}  // namespace KIVO::QOR
