#pragma once

#include <jni.h>

#include <memory>
#include <string>

#include "qor/jni/widget/data/host_subscriptions.h"
#include "qor/jni/widget/host_proxy.h"
#include "qorcoreui_adapter/thread/thread_looper.h"

namespace KIVO::QOR {

/// The methods of a host item provider, as its run-time class has them.
class UIProviderProxy : protected HostProxy {
public:
    /// The host registers `hostProvider` under `key`.
    UIProviderProxy(JNIEnv* env, jlong key, jobject hostProvider);
    /// Takes back a filter that waits, and the host's entry for the key.
    virtual ~UIProviderProxy();

protected:
    /// The host filters later, on the thread that made this object. The text replaces one that
    /// still waits; an empty one only takes that back.
    void PostFilter(const std::u16string& text);

    JniJavaCaller count_;
    JniJavaCaller itemId_;
    JniJavaCaller itemMoved_;
    JniJavaCaller snaps_;
    JniJavaCaller scales_;
    JniJavaCaller alphaVaries_;
    HostSubscriptions subscriptions_;

private:
    void CancelFilter();

    jlong key_;
    JniJavaCaller filter_;
    std::unique_ptr<ThreadHandler> handler_ = ThreadHandler::Create();
    std::shared_ptr<ThreadLooperMessage> pendingFilter_;
};

}  // namespace KIVO::QOR
