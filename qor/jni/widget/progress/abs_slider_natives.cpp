#include <functional>
#include <string>

#include "base/text_utils.h"
#include "kivo_qor_components_AbsSlider.h"
#include "qor/jni/callback/jni_callback.h"
#include "qor/widget/progress/ui_abs_slider.h"
#include "qorcoreui_adapter/jni/native.h"

namespace KIVO::QOR {

namespace {

constexpr Receiver<UIAbsSlider> SELF;

/// Returns the text that the host's formatter makes of the progress. Without one, returns the
/// digits of the progress.
std::u16string Format(const JniCallbackBase& formatterField, int progress) {
    // The progress may have been set by a host listener, which is still running then. With
    // KEEP_FOUND_OBJECTS, that listener can go on using the objects that were passed to it.
    const HostCall host(HostCall::KEEP_FOUND_OBJECTS);
    if (const jobject formatter = host ? formatterField.GetFieldValue(host) : nullptr) {
        const JniJavaCaller format(host.GetEnv(), formatter, "format", "(I)Ljava/lang/String;");
        if (const auto text = format.CallIn<jstring>(host, formatter, progress)) {
            return JStringToU16String(host.GetEnv(), text);
        }
    }
    return TextUtils::StringToU16(std::to_string(progress));
}

}  // namespace

#define NATIVE_CLASS kivo_qor_components_AbsSlider

SETTER(nativeSetThumbElement, jlong, SetThumbElement)

NATIVE(void, nativeSetTextFormatter, jlong handle, jobject formatter) {
    UIAbsSlider* slider = SELF(handle);
    if (slider == nullptr) {
        return;
    }
    if (formatter == nullptr) {
        slider->SetProgressTextFormatter(nullptr);
        return;
    }
    const jfieldID field = env->GetFieldID(env->GetObjectClass(hostSelf), "mFormatter",
                                           "Lkivo/qor/components/AbsSlider$Formatter;");
    if (field == nullptr) {
        env->ExceptionClear();
    }
    slider->SetProgressTextFormatter(std::bind_front(Format, JniCallbackBase{handle, field}));
}

}  // namespace KIVO::QOR
