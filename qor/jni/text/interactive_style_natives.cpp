// The natives of the styles that call a listener.
#include "kivo_qor_text_richstyles_ClickRichStyle.h"
#include "kivo_qor_text_richstyles_TouchRichStyle.h"
#include "kivo_qor_text_richstyles_UrlRichStyle.h"
#include "qor/component/ui_component.h"
#include "qor/event/touch_event.h"
#include "qor/jni/callback/host_events.h"
#include "qor/jni/callback/jni_callback.h"
#include "qor/jni/text/rich_style_natives.h"
#include "qor/text/rich/interactive_styles.h"

using namespace KIVO::QOR;

namespace {

// Names the host field that holds the listener, and the field's type as a JNI descriptor. Both
// must match the host class exactly, so renaming the field there means changing it here too.
constexpr ListenerField CLICK_LISTENER{"mClickListener",
                                       "Lkivo/qor/text/richstyles/ClickRichStyle$ClickListener;"};
constexpr ListenerField URL_LISTENER{"mUrlListener",
                                     "Lkivo/qor/text/richstyles/UrlRichStyle$UrlListener;"};
constexpr ListenerField TOUCH_LISTENER{"mTouchListener",
                                       "Lkivo/qor/text/richstyles/TouchRichStyle$OnTouchListener;"};
// Takes a Component and returns nothing. Click and URL listeners share this signature.
constexpr const char* ON_CLICK = "(Lkivo/qor/components/Component;)V";
// The Z at the end means that the host method returns a boolean, unlike onClick.
constexpr const char* ON_TOUCH =
    "(Lkivo/qor/components/Component;Lkivo/multimodalinput/event/TouchEvent;)Z";

/// Returns false for null, and logs an error. The style then keeps its present listener.
bool RequireListener(const char* native, jlong handle, jobject listener) {
    if (listener == nullptr) {
        LogError("RichText %s Error listener is nullptr: [%ld] ", native, handle);
    }
    return listener != nullptr;
}

}  // namespace

#define NATIVE_CLASS kivo_qor_text_richstyles_ClickRichStyle

STATIC_NATIVE(jlong, nativeCreateClickRichStyle) {
    return NewStyleHandle(__func__, new ClickRichStyle());
}

NATIVE(void, nativeSetClickCallback, jlong handle, jobject listener) {
    // The handle is checked before the listener, so handle 0 does not also log a missing listener.
    auto* style = RequireStyle<ClickRichStyle>(__func__, handle);
    if (style != nullptr && RequireListener(__func__, handle, listener)) {
        // The `listener` argument is just tested for null. The callback is built from the host
        // object and its mClickListener field, so that field has to hold the listener.
        const JniCallbackInterface hostListener(env, handle, hostSelf, CLICK_LISTENER);
        style->SetOnClickCallback(hostListener.Method("onClick", ON_CLICK));
    }
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_text_richstyles_UrlRichStyle

STATIC_NATIVE(jlong, nativeCreateUrlRichStyle, jstring url) {
    return NewStyleHandle(__func__, new UrlRichStyle(JStringToU16String(env, url)));
}

NATIVE(void, nativeSetUrlCallback, jlong handle, jobject listener) {
    auto* style = RequireStyle<UrlRichStyle>(__func__, handle);
    if (style != nullptr && RequireListener(__func__, handle, listener)) {
        const JniCallbackInterface hostListener(env, handle, hostSelf, URL_LISTENER);
        // The method name and signature are those of the click style. What differs is the field,
        // mUrlListener, from which the listener comes.
        style->SetOnClickCallback(hostListener.Method("onClick", ON_CLICK));
    }
}

// Does nothing to any style for handle 0, since RequireStyle then returns null.
STATIC_NATIVE(void, nativeSetColor, jlong handle, jint color) {
    if (auto* style = RequireStyle<UrlRichStyle>(__func__, handle)) {
        style->SetLinkColor(color);
    }
}

// The result for handle 0 is -1, which has the same bits as the color 0xFFFFFFFF.
STATIC_NATIVE(jint, nativeColor, jlong handle) {
    return ReadFromStyle<UrlRichStyle>(__func__, handle, &UrlRichStyle::GetLinkColor,
                                       /*noStyle=*/-1);
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_text_richstyles_TouchRichStyle

STATIC_NATIVE(jlong, nativeCreateTouchRichStyle) {
    return NewStyleHandle(__func__, new TouchRichStyle());
}

NATIVE(void, nativeSetTouchCallback, jlong handle, jobject listener) {
    // This test replaces RequireStyle, so the branch below may use the handle without checking it
    // again. As in the other setters, a missing listener is looked for after the handle has
    // passed.
    if (handle == 0) {
        // RequireStyle would log another text. Log texts stay as they are.
        LogError("touchRichStyle %s Error Vale: [%ld] ", __func__, handle);
    } else if (RequireListener(__func__, handle, listener)) {
        const JniCallbackInterface hostListener(env, handle, hostSelf, TOUCH_LISTENER);
        // A null listener never gets this far, so this call cannot be used to remove a callback.
        FromHandle<TouchRichStyle>(handle)->SetOnTouchCallback(
            hostListener.Method("onTouch", ON_TOUCH));
    }
}
