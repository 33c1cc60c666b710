#pragma once

#include <jni.h>

#include <vector>

#include "qor/jni/widget/host_proxy.h"

namespace KIVO::QOR {

class UIDataSetObserver;

/// The observers that a proxy has subscribed to its host provider. The host's notifications reach
/// an observer only while it is in such a list, whether or not the host could be told of its leave.
class HostSubscriptions {
public:
    /// `provider` outlives the list.
    HostSubscriptions(JNIEnv* env, jclass providerClass, const HostProxy& provider);
    /// Forgets those that are left, without a word to the host.
    ~HostSubscriptions();
    HostSubscriptions(const HostSubscriptions&) = delete;
    HostSubscriptions& operator=(const HostSubscriptions&) = delete;

    /// Hands the host a new DataSetSubscriberProxy, whose handle is the observer's address.
    void Subscribe(const UIDataSetObserver& observer);
    void Unsubscribe(const UIDataSetObserver& observer);

    /// The observer behind such a handle; null when it is not subscribed. From any thread.
    static UIDataSetObserver* Find(jlong handle);

private:
    const HostProxy& provider_;
    JniJavaCaller add_;
    JniJavaCaller remove_;
    std::vector<jlong> handles_;
};

}  // namespace KIVO::QOR
