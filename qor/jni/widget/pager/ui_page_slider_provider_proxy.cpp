/*
 * Forwards the engine's questions about pages to a provider object written for the host. Bind
 * stores that object in a field of the host slider and looks up the provider class, and the
 * constructor then resolves the methods once. After that, each override is a single host call that
 * passes the container or component with its position or page object. Observers of the data set
 * are handed to a separate subscriptions member.
 */
#include "qor/jni/widget/pager/ui_page_slider_provider_proxy.h"

#include <algorithm>

#include "qor/component/ui_component_container.h"
#include "qorcoreui_adapter/host/jni_exceptions.h"
#include "qorcoreui_adapter/host/jni_strings.h"

namespace KIVO::QOR {
namespace {

constexpr const char* CONTAINER_SIGNATURE = "(Lkivo/qor/components/ComponentContainer;)V";

}  // namespace

std::unique_ptr<UIPageSliderProviderProxy> UIPageSliderProviderProxy::Bind(JNIEnv* env,
                                                                           jlong handle,
                                                                           jobject hostSlider,
                                                                           jobject provider) {
    // If the slider lacks this field, the proxy finds no provider, and returns defaults.
    const jfieldID field = env->GetFieldID(env->GetObjectClass(hostSlider), "mPageSliderProvider",
                                           "Lkivo/qor/components/PageSliderProvider;");
    // A failed field lookup leaves a Java exception pending, and most JNI calls are not allowed
    // until it is cleared.
    if (!ClearHostException(env)) {
        env->SetObjectField(hostSlider, field, provider);
    }
    // The methods are looked up on this general class and not on the class of `provider`. Their
    // IDs therefore still fit when the field later holds a provider of another subclass.
    const jclass type = env->FindClass("kivo/qor/components/PageSliderProvider");
    if (ClearHostException(env)) {
        return nullptr;
    }
    // The constructor is private, so std::make_unique could not call it.
    return std::unique_ptr<UIPageSliderProviderProxy>(
        new UIPageSliderProviderProxy(env, handle, field, type));
}

UIPageSliderProviderProxy::UIPageSliderProviderProxy(JNIEnv* env, jlong handle, jfieldID field,
                                                     jclass type)
    // After each call, as after that of a listener, hosts expect to be told twice that the engine
    // no longer uses the objects of the call.
    : HostProxy(handle, field, HostCall::RELEASE_FOUND_OBJECTS_TWICE),
      count_(env, type, "getCount", "()I"),
      startUpdate_(env, type, "startUpdate", CONTAINER_SIGNATURE),
      instantiate_(env, type, "instantiateItemFromNative",
                   "(Lkivo/qor/components/ComponentContainer;I)J"),
      destroy_(env, type, "destroyItemFromNative", "(Lkivo/qor/components/ComponentContainer;IJ)V"),
      finishUpdate_(env, type, "onUpdateFinished", CONTAINER_SIGNATURE),
      isFromObject_(env, type, "isComponentFromObjectFromNative",
                    "(Lkivo/qor/components/Component;J)Z"),
      title_(env, type, "getPageTitle", "(I)Ljava/lang/String;"),
      subscriptions_(env, type, *this) {}

size_t UIPageSliderProviderProxy::GetCount() const {
    // The limit at 0 must come before the conversion to size_t: a host count of -3 becomes 0,
    // whereas converting it directly would give an enormous number of pages.
    return std::max(0, CallHost<int>(count_));
}

void UIPageSliderProviderProxy::StartUpdate(UIComponentContainer& container) {
    CallHost(startUpdate_, &container);
}

uint64_t UIPageSliderProviderProxy::InstantiateItem(UIComponentContainer& container,
                                                    size_t position) {
    // The result is an opaque 64-bit value, a Java long ("J") on the host side. The same value
    // comes back in DestroyItem and IsComponentFromObject, so it must not be changed or narrowed
    // on the way.
    return CallHost<uint64_t>(instantiate_, &container, position);
}

void UIPageSliderProviderProxy::DestroyItem(UIComponentContainer& container, size_t position,
                                            uint64_t object) {
    CallHost(destroy_, &container, position, object);
}

void UIPageSliderProviderProxy::FinishUpdate(UIComponentContainer& container) {
    CallHost(finishUpdate_, &container);
}

bool UIPageSliderProviderProxy::IsComponentFromObject(const UIComponent& component,
                                                      uint64_t object) const {
    return CallHost<bool>(isFromObject_, &component, object);
}

std::string UIPageSliderProviderProxy::GetPageTitle(int position) const {
    // The host returns a Java object, so this function turns it into a std::string, and
    // ReadFromHost applies it to the result of the call.
    const auto read = [](JNIEnv* env, jobject title) {
        return JStringToString(env, static_cast<jstring>(title));
    };
    return ReadFromHost(read, title_, position);
}

void UIPageSliderProviderProxy::RegisterDataSetObserverPrivate(const UIDataSetObserver& observer) {
    subscriptions_.Subscribe(observer);
}

void UIPageSliderProviderProxy::UnregisterDataSetObserverPrivate(
    const UIDataSetObserver& observer) {
    subscriptions_.Unsubscribe(observer);
}

}  // namespace KIVO::QOR
