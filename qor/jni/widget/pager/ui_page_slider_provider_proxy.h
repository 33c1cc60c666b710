#pragma once

#include <jni.h>

#include <memory>

#include "qor/jni/widget/data/host_subscriptions.h"
#include "qor/jni/widget/host_proxy.h"
#include "qor/widget/pager/ui_page_slider_provider.h"

namespace KIVO::QOR {

/// Asks the provider that a host page slider holds in its field.
class UIPageSliderProviderProxy : public UIPageSliderProvider, private HostProxy {
public:
    /// Writes the provider into the field of the host slider whose handle is `key`. Null when the
    /// host has no class of providers.
    static std::unique_ptr<UIPageSliderProviderProxy> Bind(JNIEnv* env, jlong key,
                                                           jobject hostSlider, jobject provider);

    /// 0 for a negative count, and when the host cannot be asked.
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
    UIPageSliderProviderProxy(JNIEnv* env, jlong key, jfieldID field, jclass type);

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
