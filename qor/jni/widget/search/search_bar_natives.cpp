/*
 * Connects the host's SearchBar to a UISearchBar. The host creates the bar, hands over its parts
 * as jlong values, and then reads and writes its properties through one-line forwards. Events go
 * back to the host through JNI callbacks, each bound to a listener field of the host object by
 * name and descriptor. The query listener is written out by hand, because one host interface there
 * serves two engine callbacks.
 */
#include "kivo_qor_components_SearchBar.h"
#include "qor/editing/ui_text_field.h"
#include "qor/jni/callback/jni_callback.h"
#include "qor/widget/image/ui_image.h"
#include "qor/widget/search/ui_search_bar.h"
#include "qorcoreui_adapter/jni/native.h"

namespace KIVO::QOR {

namespace {

constexpr Receiver<UISearchBar> SELF;
constexpr ListenerField QUERY_LISTENER{"mOnQueryTextListener",
                                       "Lkivo/qor/components/SearchBar$QueryListener;"};
// Both query methods take a string and return a boolean, so they share this signature. If one of
// them changes in the host interface, it needs a signature of its own.
constexpr const char* QUERY_SIGNATURE = "(Ljava/lang/String;)Z";

}  // namespace

// "Iconified", "closed" and "folded" all mean that the bar shows only its search button.

#define NATIVE_CLASS kivo_qor_components_SearchBar

STATIC_NATIVE(jlong, nativeGetSearchBarHandle) {
    return ToHandle(new UISearchBar());
}

// The parts below arrive as jlong, not as host objects, so nothing is looked up in the host for
// them.
CALL(void, nativeInitSearchBar, InitSearchBar)
SETTER(nativeSetSearchText, jlong, SetSearchText)
SETTER(nativeSetSearchButton, jlong, SetSearchButton)
SETTER(nativeSetSearchIcon, jlong, SetSearchIcon)
SETTER(nativeSetCloseButton, jlong, SetCloseButton)
SETTER(nativeSetSubmitButton, jlong, SetSubmitButton)

SETTER(nativeSetSearchBarTextSize, jint, SetTextSize)
GETTER(nativeGetSearchBarTextSize, jint, GetTextSize)
CALL(void, nativeSetSearchBarQuery, SetQuery, jstring, jboolean)
GETTER(nativeGetSearchBarQuery, jstring, GetQuery)
SETTER(nativeSetSearchBarQueryHint, jstring, SetQueryHint)
GETTER(nativeGetSearchBarQueryHint, jstring, GetQueryHint)
SETTER(nativeSetSearchBarMaxWidth, jint, SetMaxWidth)
GETTER(nativeGetSearchBarMaxWidth, jint, GetMaxWidth)
SETTER(nativeSetSearchBarIconified, jboolean, SetIconified)
GETTER(nativeIsSearchBarIconified, jboolean, IsIconified)
SETTER(nativeSetSearchBarIconifiedByDefault, jboolean, SetIconifiedByDefault)
GETTER(nativeIsSearchBarIconifiedByDefault, jboolean, IsIconifiedByDefault)
SETTER(nativeSetSearchBarSubmitButtonEnabled, jboolean, SetSubmitButtonEnabled)
GETTER(nativeIsSearchBarSubmitButtonEnabled, jboolean, IsSubmitButtonEnabled)

LISTENER(nativeSetSearchBarOnCloseListener, SetOnCloseListener, "mOnCloseListener",
         "Lkivo/qor/components/SearchBar$FoldListener;", "onFold", "()Z")
LISTENER(nativeSetSearchBarOnQueryTextFocusChangeListener, SetOnQueryFocusChangeListener,
         "mFocusChangedListener", "Lkivo/qor/components/Component$FocusChangedListener;",
         "onFocusChange", "(Lkivo/qor/components/Component;Z)V")
LISTENER(nativeSetSearchBarOnSearchClickListener, SetOnSearchClickListener, "mSearchClickListener",
         "Lkivo/qor/components/Component$ClickedListener;", "onClick",
         "(Lkivo/qor/components/Component;)V")

NATIVE(void, nativeSetSearchBarOnQueryTextListener, jlong handle, jobject listener) {
    if (UISearchBar* bar = SELF(handle)) {
        // The last argument tells whether the host has set a listener. The setters below run for
        // null as well, so that the callbacks of an earlier listener do not stay in place.
        const JniCallbackInterface hostListener(env, handle, hostSelf, QUERY_LISTENER,
                                                listener != nullptr);
        // Submitting and changing are two separate callbacks of the bar. Both are set in the same
        // call, so they always belong to the same host listener.
        bar->SetOnQuerySubmitListener(hostListener.Method("onQuerySubmit", QUERY_SIGNATURE));
        bar->SetOnQueryChangeListener(hostListener.Method("onQueryChanged", QUERY_SIGNATURE));
    }
}

}  // namespace KIVO::QOR
