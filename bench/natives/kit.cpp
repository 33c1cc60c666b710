// The native side of NativesBench.
#include <jni.h>

#include "qor/component/ui_component.h"
#include "qor/jni/callback/jni_callback.h"
#include "qorcoreui_adapter/host/jobj_holder.h"
#include "qorcoreui_adapter/jni/native.h"
#include "qorcoreui_adapter/paint/qor_path_skia.h"

using namespace KIVO::QOR;

namespace {

/// Takes the verbs that are measured, and stays empty.
class IdlePath : public QORPathSkia {
public:
    using QORPathSkia::AddRect;
    using QORPathSkia::AddRoundRect;

    void LineTo(const Point&) override {}
    void QuadTo(const Point&, const Point&) override {}
    void CubicTo(const Point&, const Point&, const Point&) override {}
    void AddCircle(const Point&, float, Direction) override {}
    void AddRect(const Rect&, Direction) override {}
    void AddRoundRect(const Rect&, const float*, int, Direction) override {}
};

constexpr ListenerField CLICKED{"mClickedListener",
                                "Lkivo/qor/components/Component$ClickedListener;"};
constexpr const char* ON_CLICK = "(Lkivo/qor/components/Component;)V";

}  // namespace

extern "C" JNIEXPORT void JNICALL Java_NativesBench_empty(JNIEnv*, jclass) {}

extern "C" JNIEXPORT jlong JNICALL Java_NativesBench_idlePath(JNIEnv*, jclass) {
    static IdlePath path;
    return ToHandle<QORPath>(&path);
}

extern "C" JNIEXPORT void JNICALL Java_NativesBench_click(JNIEnv* env, jclass, jobject component,
                                                          jlong handle, jint times) {
    const UIComponent::Callback click =
        JniCallbackInterface(env, handle, component, CLICKED).Method("onClick", ON_CLICK);
    while (times-- > 0) {
        click(FromHandle<UIComponent>(handle));
    }
}

extern "C" JNIEXPORT void JNICALL Java_NativesBench_clickBare(JNIEnv* env, jclass,
                                                              jobject component, jlong handle,
                                                              jint times) {
    const jclass helper = JobjHolder::sJavaHelperClass_;
    const jfieldID field =
        env->GetFieldID(env->GetObjectClass(component), CLICKED.name, CLICKED.interface);
    const jmethodID onClick = env->GetMethodID(
        env->FindClass("kivo/qor/components/Component$ClickedListener"), "onClick", ON_CLICK);
    const auto find = [&] {
        return env->CallStaticObjectMethod(helper, JobjHolder::sFindObjectMethod_, handle);
    };
    while (times-- > 0) {
        const JobjHolder owner(env, find());
        const JobjHolder listener(env, env->GetObjectField(owner.Get(), field));
        const JobjHolder argument(env, find());
        env->CallVoidMethod(listener.Get(), onClick, argument.Get());
        env->CallStaticVoidMethod(helper, JobjHolder::sReleaseLinkMethod_);
        env->CallStaticVoidMethod(helper, JobjHolder::sReleaseLinkMethod_);
    }
}
