#include "qor/jni/widget/data/ui_provider_proxy.h"

#include <utility>

#include "qorcoreui_adapter/host/jobj_holder.h"

namespace KIVO::QOR {

UIProviderProxy::UIProviderProxy(JNIEnv* env, jlong handle, jobject hostProvider)
    // After each call, as after that of a listener, hosts expect to be told twice that the engine
    // no longer uses the objects of the call.
    : HostProxy(handle, HostCall::RELEASE_FOUND_OBJECTS_TWICE),
      count_(env, hostProvider, "getCount", "()I"),
      itemId_(env, hostProvider, "getItemId", "(I)J"),
      itemMoved_(env, hostProvider, "onItemMoved", "(II)V"),
      snaps_(env, hostProvider, "isSnapInCentralScrollMode", "(I)Z"),
      scales_(env, hostProvider, "isScaleInCentralScrollMode", "(I)Z"),
      alphaVaries_(env, hostProvider, "isAlphaVariesInCentralScrollMode", "(I)Z"),
      subscriptions_(env, env->GetObjectClass(hostProvider), *this),
      handle_(handle),
      filter_(env, hostProvider, "filter", "(Ljava/lang/CharSequence;)V") {}

UIProviderProxy::~UIProviderProxy() {
    CancelFilter();
    const HostCall host(HostCall::KEEP_FOUND_OBJECTS);
    if (host && JobjHolder::sJavaHelperClass_ != nullptr) {
        host->CallStaticVoidMethod(JobjHolder::sJavaHelperClass_,
                                   JobjHolder::sRemoveObjectMappingMethod_, handle_);
    }
}

void UIProviderProxy::PostFilter(const std::u16string& text) {
    CancelFilter();
    if (text.empty()) {
        return;
    }
    // The task uses copies, because another thread may destroy this object while it runs.
    const HostProxy& provider = *this;
    pendingFilter_ =
        handler_->PostTask([provider, filter = filter_, text] { provider.CallHost(filter, text); });
}

void UIProviderProxy::CancelFilter() {
    if (pendingFilter_ != nullptr) {
        handler_->CancelTask(std::exchange(pendingFilter_, nullptr));
    }
}

}  // namespace KIVO::QOR
