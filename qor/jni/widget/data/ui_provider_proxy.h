#pragma once

#include <jni.h>

#include <memory>
#include <string>

#include "qor/jni/widget/data/host_subscriptions.h"
#include "qor/jni/widget/host_proxy.h"
#include "qorcoreui_adapter/thread/thread_looper.h"

namespace KIVO::QOR {

/// Despite its name, not for a UIProvider: the base of UIBaseItemProviderProxy, with the methods,
/// the subscriptions and the filter of the host provider.
class UIProviderProxy : protected HostProxy {
public:
    /// The host registers `hostProvider` under `handle`.
    UIProviderProxy(JNIEnv* env, jlong handle, jobject hostProvider);
    /// Cancels a pending filter, and tells the host that the object behind the handle is gone.
    virtual ~UIProviderProxy();

protected:
    /// Posts a call of the host's filter to the thread that has created this object. The call
    /// replaces one that is still pending. An empty text only cancels that one.
    void PostFilter(const std::u16string& text);

    // Methods of the host provider.
    JniJavaCaller count_;
    JniJavaCaller itemId_;
    JniJavaCaller itemMoved_;
    // Methods that tell how an item behaves in central scroll mode.
    JniJavaCaller snaps_;
    JniJavaCaller scales_;
    JniJavaCaller alphaVaries_;

    HostSubscriptions subscriptions_;

private:
    void CancelFilter();

    jlong handle_;
    JniJavaCaller filter_;
    std::unique_ptr<ThreadHandler> handler_ = ThreadHandler::Create();
    std::shared_ptr<ThreadLooperMessage> pendingFilter_;
};

}  // namespace KIVO::QOR
