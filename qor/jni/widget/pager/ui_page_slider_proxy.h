#pragma once

#include <jni.h>

#include <memory>

#include "qor/jni/widget/pager/ui_page_slider_provider_proxy.h"
#include "qor/widget/pager/ui_page_slider.h"

namespace KIVO::QOR {

/// The engine's side of a host page slider. Notifies the host slider of page changes.
class UIPageSliderProxy : public UIPageSlider,
                          public UIPageSlider::UIPageChangeListener,
                          private HostProxy {
    QOR_TYPE(UIPageSliderProxy, UIPageSlider)

public:
    /// If the class of `hostSlider` lacks one of the three notification methods, none is called.
    UIPageSliderProxy(JNIEnv* env, jobject hostSlider);
    ~UIPageSliderProxy() override;

    /// Gives the old provider its pages back, and then uses `provider`. Null only removes the old
    /// one.
    void SetJavaProvider(JNIEnv* env, jobject hostSlider, jobject provider);

    void OnPageScrolled(size_t position, float positionOffset, int positionOffsetPixels) override;
    void OnPageScrollStateChanged(int state) override;
    void OnPageSelected(size_t position) override;

private:
    void DetachProvider();

    JniJavaCaller scrolled_;
    JniJavaCaller stateChanged_;
    JniJavaCaller selected_;
    bool listening_;  // whether the host slider has all three methods
    std::unique_ptr<UIPageSliderProviderProxy> providerProxy_;
};

}  // namespace KIVO::QOR
