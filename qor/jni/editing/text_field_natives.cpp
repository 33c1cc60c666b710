#include "kivo_qor_components_TextField.h"
#include "qor/editing/ui_text_field.h"
#include "qor/editing/ui_text_field_helper.h"
#include "qor/element/element.h"
#include "qor/jni/callback/jni_callback.h"
#include "qorcoreui_adapter/paint/qor_paint.h"

namespace KIVO::QOR {

namespace {

constexpr Receiver<UITextField> SELF;

constexpr ListenerField CURSOR_LISTENER{"mCursorChangedListener",
                                        "Lkivo/qor/components/TextField$CursorChangedListener;"};

}  // namespace

#define NATIVE_CLASS kivo_qor_components_TextField

STATIC_NATIVE(jlong, nativeGetTextFieldHandle, jlong paint, jlong helper) {
    return ToHandle(
        new UITextField(FromHandle<QORPaint>(paint), FromHandle<UITextFieldHelper>(helper)));
}

// The basement is an element that is drawn as a line below the text.
SETTER(nativeSetBasement, jlong, SetBasement)

NATIVE(void, nativeSetCursorChangedListener, jlong handle) {
    if (UITextField* field = SELF(handle)) {
        const JniCallbackInterface listener(env, handle, hostSelf, CURSOR_LISTENER);
        field->SetOnCursorChangeCallback(
            listener.Method("onCursorChange", "(Lkivo/qor/components/TextField;II)V")
                .GetCallbackWithThis());
    }
}

}  // namespace KIVO::QOR
