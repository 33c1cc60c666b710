#pragma once

#include <jni.h>

#include <memory>

#include "qor/jni/widget/data/host_subscriptions.h"
#include "qor/jni/widget/host_proxy.h"
#include "qor/widget/pager/ui_page_slider_provider.h"

namespace KIVO::QOR {

/// The engine's side of the provider of a host page slider. Each call goes to the provider that the
/// slider's field `mPageSliderProvider` holds at that time.
class UIPageSliderProviderProxy : public UIPageSliderProvider, private HostProxy {
public:
    /// Writes `provider` into the field of `hostSlider`, which is registered under `handle`, and
    /// returns a proxy for it. Returns null if the host has no class PageSliderProvider.
    static std::unique_ptr<UIPageSliderProviderProxy> Bind(JNIEnv* env, jlong handle,
                                                           jobject hostSlider, jobject provider);

    /// Returns 0 if the host's count is negative, or if the call fails.
    size_t GetCount() const override;
    void StartUpdate(UIComponentContainer& container) override;
    uint64_t InstantiateItem(UIComponentContainer& container, size_t position) override;
    void DestroyItem(UIComponentContainer& container, size_t position, uint64_t object) override;
    void FinishUpdate(UIComponentContainer& container) override;
    bool IsComponentFromObject(const UIComponent& component, uint64_t object) const override;
    std::string GetPageTitle(int position) const override;
    void RegisterDataSetObserverPrivate(const UIDataSetObserver& observer) override;
    void UnregisterDataSetObserverPrivate(const UIDataSetObserver& observer) override;

private:
    UIPageSliderProviderProxy(JNIEnv* env, jlong handle, jfieldID field, jclass type);

    JniJavaCaller count_;
    JniJavaCaller startUpdate_;
    JniJavaCaller instantiate_;
    JniJavaCaller destroy_;
    JniJavaCaller finishUpdate_;
    JniJavaCaller isFromObject_;
    JniJavaCaller title_;
    HostSubscriptions subscriptions_;
};

}  // namespace KIVO::QOR
