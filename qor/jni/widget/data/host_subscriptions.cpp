#include "qor/jni/widget/data/host_subscriptions.h"

#include <algorithm>
#include <mutex>
#include <unordered_set>

#include "qor/widget/data/ui_data_set_observer.h"

namespace KIVO::QOR {
namespace {

/// Holds the handles of all subscribed observers, each once for every HostSubscriptions that has
/// it.
class SubscribedHandles {
public:
    /// Never destroyed: the host's cleaners may run while the process ends.
    static SubscribedHandles& Get() {
        static auto* const instance = new SubscribedHandles();
        return *instance;
    }

    void Add(jlong handle) {
        const std::lock_guard lock(mutex_);
        handles_.insert(handle);
    }
    void Remove(jlong handle) {
        const std::lock_guard lock(mutex_);
        handles_.extract(handle);  // only one entry; erase would remove all
    }
    bool Contains(jlong handle) {
        const std::lock_guard lock(mutex_);
        return handles_.contains(handle);
    }

private:
    std::mutex mutex_;
    std::unordered_multiset<jlong> handles_;
};

/// An argument for CallHost. JniNative2Java converts it to a new host DataSetSubscriberProxy with
/// this handle.
struct NewSubscriber {
    jlong handle;
};

jobject JniNative2Java(const HostCall& host, const NewSubscriber& subscriber) {
    return host.New("kivo/qor/database/DataSetSubscriberProxy", "(J)V", subscriber.handle);
}

}  // namespace

HostSubscriptions::HostSubscriptions(JNIEnv* env, jclass providerClass, const HostProxy& provider)
    : provider_(provider),
      add_(env, providerClass, "addDataSubscriber", "(Lkivo/qor/database/DataSetSubscriber;)V"),
      remove_(env, providerClass, "removeDataSubscriber", "(J)V") {}

HostSubscriptions::~HostSubscriptions() {
    for (const jlong handle : handles_) {
        SubscribedHandles::Get().Remove(handle);
    }
}

void HostSubscriptions::Subscribe(const UIDataSetObserver& observer) {
    const jlong handle = ToHandle(&observer);
    if (std::ranges::find(handles_, handle) == handles_.end()) {
        handles_.push_back(handle);
        SubscribedHandles::Get().Add(handle);
    }
    provider_.CallHost(add_, NewSubscriber{handle});
}

void HostSubscriptions::Unsubscribe(const UIDataSetObserver& observer) {
    const jlong handle = ToHandle(&observer);
    if (std::erase(handles_, handle) != 0) {
        SubscribedHandles::Get().Remove(handle);
    }
    provider_.CallHost(remove_, handle);
}

UIDataSetObserver* HostSubscriptions::Find(jlong handle) {
    return SubscribedHandles::Get().Contains(handle) ? FromHandle<UIDataSetObserver>(handle)
                                                     : nullptr;
}

}  // namespace KIVO::QOR
