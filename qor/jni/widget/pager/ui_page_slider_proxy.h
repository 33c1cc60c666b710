#pragma once

#include <jni.h>

#include <memory>

#include "qor/jni/widget/pager/ui_page_slider_provider_proxy.h"
#include "qor/widget/pager/ui_page_slider.h"

namespace KIVO::QOR {

/// The slider behind a host page slider, which it tells of its page changes.
class UIPageSliderProxy : public UIPageSlider,
                          public UIPageSlider::UIPageChangeListener,
                          private HostProxy {
    QOR_TYPE(UIPageSliderProxy, UIPageSlider)

public:
    /// A host slider that lacks one of the three notifications gets none.
    UIPageSliderProxy(JNIEnv* env, jobject hostSlider);
    ~UIPageSliderProxy() override;

    /// The old provider gets its pages back first. Null only removes it.
    void SetJavaProvider(JNIEnv* env, jobject hostSlider, jobject provider);

    void OnPageScrolled(size_t position, float positionOffset, int positionOffsetPixels) override;
    void OnPageScrollStateChanged(int state) override;
    void OnPageSelected(size_t position) override;

private:
    void DetachProvider();

    JniJavaCaller scrolled_;
    JniJavaCaller stateChanged_;
    JniJavaCaller selected_;
    bool listening_;
    std::unique_ptr<UIPageSliderProviderProxy> providerProxy_;
};

}  // namespace KIVO::QOR
