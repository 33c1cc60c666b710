#pragma once

#include <jni.h>

#include <vector>

#include "qor/jni/widget/host_proxy.h"

namespace KIVO::QOR {

class UIDataSetObserver;

/// The observers that a proxy has subscribed to its host provider. An observer gets notifications
/// of the host only while a HostSubscriptions has it. After that it gets none, even if the host has
/// failed to remove it.
class HostSubscriptions {
public:
    /// `provider` must outlive this object.
    HostSubscriptions(JNIEnv* env, jclass providerClass, const HostProxy& provider);
    /// Removes the observers that are left, without calling the host.
    ~HostSubscriptions();
    HostSubscriptions(const HostSubscriptions&) = delete;
    HostSubscriptions& operator=(const HostSubscriptions&) = delete;

    /// Hands the host a new DataSetSubscriberProxy, whose handle is the observer's address. An
    /// observer that subscribes twice gets each notification twice.
    void Subscribe(const UIDataSetObserver& observer);
    void Unsubscribe(const UIDataSetObserver& observer);

    /// Returns the observer with this handle, or null if it is not subscribed. Any thread may call
    /// this.
    static UIDataSetObserver* Find(jlong handle);

private:
    const HostProxy& provider_;
    JniJavaCaller add_;
    JniJavaCaller remove_;
    std::vector<jlong> handles_;
};

}  // namespace KIVO::QOR
