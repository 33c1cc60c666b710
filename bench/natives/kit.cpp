// The native side of NativesBench.
#include <jni.h>

#include "qor/component/ui_component.h"
#include "qor/jni/callback/jni_callback.h"
#include "qorcoreui_adapter/host/jobj_holder.h"
#include "qorcoreui_adapter/jni/native.h"
#include "qorcoreui_adapter/paint/qor_path_skia.h"

using namespace KIVO::QOR;

namespace {

/// A path that ignores the calls that are measured, and so stays empty.
class IdlePath : public QORPathSkia {
public:
    using QORPathSkia::AddRect;
    using QORPathSkia::AddRoundRect;

    void LineTo(const Point&) override {}
    void QuadTo(const Point&, const Point&) override {}
    void CubicTo(const Point&, const Point&, const Point&) override {}
    void AddCircle(const Point&, float, Direction) override {}
    // Without the using-declarations above, this override and the next would hide the overloads of
    // the same name in the base class.
    void AddRect(const Rect&, Direction) override {}
    void AddRoundRect(const Rect&, const float*, int, Direction) override {}
};

// Both click functions find the listener with this field name and type descriptor. The descriptor
// has the JNI form `L...;`, and `$` marks a nested type.
constexpr ListenerField CLICKED_LISTENER{"mClickedListener",
                                         "Lkivo/qor/components/Component$ClickedListener;"};
constexpr const char* ON_CLICK_SIGNATURE = "(Lkivo/qor/components/Component;)V";

}  // namespace

// Does no work, so timing it gives the cost of the call from Java into native code alone.
extern "C" JNIEXPORT void JNICALL Java_NativesBench_empty(JNIEnv*, jclass) {}

extern "C" JNIEXPORT jlong JNICALL Java_NativesBench_idlePath(JNIEnv*, jclass) {
    // Created by the first call and kept until the process ends. Each call returns a handle to
    // this same path, so the host has nothing to free.
    static IdlePath path;
    return ToHandle<QORPath>(&path);
}

extern "C" JNIEXPORT void JNICALL Java_NativesBench_click(JNIEnv* env, jclass, jobject component,
                                                          jlong handle, jint times) {
    // Built once, before the loop, so that its set-up is not repeated for each click.
    const UIComponent::Callback click =
        JniCallbackInterface(env, handle, component, CLICKED_LISTENER)
            .Method("onClick", ON_CLICK_SIGNATURE);
    // With `times` = 3 the body runs three times. Zero or a negative number makes no click.
    while (times-- > 0) {
        click(FromHandle<UIComponent>(handle));
    }
}

// Makes the same calls to the host as Java_NativesBench_click.
extern "C" JNIEXPORT void JNICALL Java_NativesBench_clickWithPlainJni(JNIEnv* env, jclass,
                                                                      jobject component,
                                                                      jlong handle, jint times) {
    const jclass helper = JobjHolder::sJavaHelperClass_;
    // The IDs do not depend on the round, so they are looked up before the loop, as the callback
    // is in the other function.
    const jfieldID field = env->GetFieldID(env->GetObjectClass(component), CLICKED_LISTENER.name,
                                           CLICKED_LISTENER.interface);
    const jmethodID onClick =
        env->GetMethodID(env->FindClass("kivo/qor/components/Component$ClickedListener"), "onClick",
                         ON_CLICK_SIGNATURE);
    // Asks the host for the object again at each call, and gets a new local reference each time.
    const auto findComponent = [&] {
        return env->CallStaticObjectMethod(helper, JobjHolder::sFindObjectMethod_, handle);
    };
    while (times-- > 0) {
        const JobjHolder hostComponent(env, findComponent());
        const JobjHolder listener(env, env->GetObjectField(hostComponent.Get(), field));
        // A second lookup of the same component, this time as the argument of `onClick`. Reusing
        // `hostComponent` would save a call to the host, and the comparison would no longer be
        // like for like.
        const JobjHolder argument(env, findComponent());
        env->CallVoidMethod(listener.Get(), onClick, argument.Get());
        // Tells the host that the engine no longer uses the objects that it has found. Hosts expect
        // this twice after a listener, however many objects there are.
        env->CallStaticVoidMethod(helper, JobjHolder::sReleaseLinkMethod_);
        env->CallStaticVoidMethod(helper, JobjHolder::sReleaseLinkMethod_);
    }
}
