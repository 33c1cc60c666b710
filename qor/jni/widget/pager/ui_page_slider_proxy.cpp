/*
 * Joins an engine page slider to its host slider in both directions. As a listener on itself, the
 * proxy passes scroll, state and selection events to methods of the host object. For content, it
 * owns the provider proxy that the base slider uses through a plain pointer, so the slider must
 * let go of a provider before that proxy is released.
 */
#include "qor/jni/widget/pager/ui_page_slider_proxy.h"

#include <utility>

#include "qorcoreui_adapter/host/jni_exceptions.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

namespace KIVO::QOR {
namespace {

/// A method that a host slider may have.
struct HostMethod {
    JniJavaCaller FindIn(JNIEnv* env, jobject object) const {
        return {env, object, name, signature};
    }
    // GetMethodID raises a Java exception when the method is missing. Clearing it gives the answer
    // and leaves the environment usable for the next lookup.
    bool ExistsIn(JNIEnv* env, jobject object) const {
        env->GetMethodID(env->GetObjectClass(object), name, signature);
        return !ClearHostException(env);
    }

    const char* name;
    const char* signature;
};

constexpr HostMethod SCROLLED{"notifyPageScrolled", "(IFI)V"};
constexpr HostMethod STATE_CHANGED{"notifyPageScrollStateChanged", "(I)V"};
constexpr HostMethod SELECTED{"notifyPageSelected", "(I)V"};

}  // namespace

UIPageSliderProxy::UIPageSliderProxy(JNIEnv* env, jobject hostSlider)
    : HostProxy(ToHandle(this), HostCall::RELEASE_FOUND_OBJECTS),
      scrolled_(SCROLLED.FindIn(env, hostSlider)),
      stateChanged_(STATE_CHANGED.FindIn(env, hostSlider)),
      selected_(SELECTED.FindIn(env, hostSlider)),
      listening_(SCROLLED.ExistsIn(env, hostSlider) && STATE_CHANGED.ExistsIn(env, hostSlider) &&
                 SELECTED.ExistsIn(env, hostSlider)) {
    if (listening_) {
        GetPageChangeListeners().RegisterObserver(*this);
    }
}

// This body runs before the UIPageSlider part is destroyed, so the listener list and SetProvider
// can still be used here.
UIPageSliderProxy::~UIPageSliderProxy() {
    if (listening_) {
        GetPageChangeListeners().UnregisterObserver(*this);
    }
    DetachProvider();
}

void UIPageSliderProxy::SetJavaProvider(JNIEnv* env, jobject hostSlider, jobject provider) {
    // Remove the old pages first. This calls the provider in the host slider's field, which is
    // still the old one.
    DetachProvider();
    if (provider != nullptr) {
        providerProxy_ = UIPageSliderProviderProxy::Bind(env, ToHandle(this), hostSlider, provider);
        // Bind may return null, in which case the slider is left without a provider.
        SetProvider(providerProxy_.get());
    }
}

void UIPageSliderProxy::DetachProvider() {
    // Moving out of a unique_ptr leaves it null, so a second call finds nothing to do.
    if (auto old = std::move(providerProxy_)) {
        // The slider returns its pages through the old provider during this call, so `old` must
        // still be alive. Only afterwards is it handed over for release on the UI thread.
        SetProvider(nullptr);
        ReleaseOnUiThread(std::move(old));
    }
}

void UIPageSliderProxy::OnPageScrolled(size_t position, float positionOffset,
                                       int positionOffsetPixels) {
    CallHost(scrolled_, position, positionOffset, positionOffsetPixels);
}

void UIPageSliderProxy::OnPageScrollStateChanged(int state) {
    CallHost(stateChanged_, state);
}

void UIPageSliderProxy::OnPageSelected(size_t position) {
    CallHost(selected_, position);
}

}  // namespace KIVO::QOR
