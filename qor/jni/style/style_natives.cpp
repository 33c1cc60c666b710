/*
 * Lets the host create, read, change, merge and release engine styles through handles. A setter
 * wraps the host's value in a UIValue of a matching type, and nativeGetPropertyValue goes the
 * other way: it tests the type of the stored UIValue and builds a new host Value from it. State
 * colors and elements are stored as pointers that own nothing, so the host must keep those objects
 * alive while a style refers to them. When they are read back, the existing host object is looked
 * up by its handle instead of being created again.
 */
#include "kivo_qor_styles_Style.h"
#include "qor/element/element.h"
#include "qor/element/ui_state_color.h"
#include "qor/jni/element/element_values.h"
#include "qor/style/ui_style.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

using namespace KIVO::QOR;
using UIStyles::UIStyle;
using UIStyles::UIValue;

namespace {

constexpr Receiver<UIStyle> SELF;

// The signature names a constructor that takes one int, which ToHostValue fills with the packed
// RGBA color.
constexpr HostConstructor HOST_COLOR{"kivo/qor/colors/RgbColor", "(I)V"};

// T decides which type the UIValue holds, and so which branch ToHostValue takes when the property
// is read back. Callers name T where the JNI type could pick another type than the engine's.
template <typename T>
void SetProperty(JNIEnv* env, jlong handle, jstring name, T value) {
    if (UIStyle* style = SELF(handle)) {
        style->SetPropertyValue(JStringToString(env, name),
                                std::make_shared<UIValue>(std::move(value)));
    }
}

/// Returns a pointer that does not own its object: the host keeps it alive.
template <typename T>
std::shared_ptr<T> MakeNonOwning(jlong handle) {
    // The aliasing constructor joins an empty owner to a raw pointer. Neither this pointer nor a
    // copy of it deletes the object, and its use count is 0.
    return {std::shared_ptr<T>(), FromHandle<T>(handle)};
}

/// Returns the host object of an engine object, or null if there is none. The reference is valid
/// until the native returns. HostCall::Find does not serve here: its references end with the
/// HostCall.
jobject FindHostObject(JNIEnv* env, jlong handle) {
    // Without the helper class there is nothing to call, and JNI does not accept a null class
    // here.
    if (JobjHolder::sJavaHelperClass_ == nullptr) {
        return nullptr;
    }
    const jobject found = env->CallStaticObjectMethod(JobjHolder::sJavaHelperClass_,
                                                      JobjHolder::sFindObjectMethod_, handle);
    // A pending exception has to be cleared before the next JNI call, which here is the
    // construction of the host Value. The result of a call that threw has no meaning, so null
    // replaces it.
    return ClearHostException(env) ? nullptr : found;
}

// The signature picks the constructor of the host Value and must fit the type of the argument. The
// compiler cannot check this, because the signature is just a string.
template <typename Argument>
jobject NewValue(JNIEnv* env, const char* signature, Argument argument) {
    return HostConstructor{"kivo/qor/styles/Value", signature}.New(env, argument);
}

/// Returns a new host Value with the same content.
jobject ToHostValue(JNIEnv* env, const UIValue& value) {
    // The stored type decides, not the number: 5 set as an int comes back through (I)V, and 5 set
    // as a long through (J)V.
    if (value.IsBool()) {
        return NewValue<jboolean>(env, "(Z)V", value.AsBool());
    }
    if (value.IsInteger()) {
        return NewValue<jint>(env, "(I)V", value.AsInteger());
    }
    if (value.IsDouble()) {
        return NewValue<jdouble>(env, "(D)V", value.AsDouble());
    }
    if (value.IsLong()) {
        return NewValue<jlong>(env, "(J)V", value.AsLong());
    }
    if (value.IsU16String()) {
        return NewValue(env, "(Ljava/lang/String;)V", U16StringToJString(env, value.AsU16String()));
    }
    if (value.IsColor()) {
        // The cast keeps the 32 bits, so the color 0xFF0000FF reaches the host as -16776961.
        return NewValue(env, "(Lkivo/qor/colors/RgbColor;)V",
                        HOST_COLOR.New(env, static_cast<jint>(value.AsColor().AsRgbaInt())));
    }
    // The address in the stored pointer is the handle for the lookup. If no host object is found,
    // the constructor still runs, with null as its argument.
    if (value.IsStateColor()) {
        return NewValue(env, "(Lkivo/qor/colors/StateColor;)V",
                        FindHostObject(env, ToHandle(value.AsStateColor().get())));
    }
    // The only type that is left is an element.
    return NewValue(env, "(Lkivo/qor/components/element/Element;)V",
                    FindHostObject(env, ToHandle(value.AsElement().get())));
}

}  // namespace

#define NATIVE_CLASS kivo_qor_styles_Style

// The host receives the new object's address and ends its life with nativeStyleRelease.
STATIC_NATIVE(jlong, nativeGetStyleHandle, jstring name) {
    return ToHandle(new UIStyle(JStringToU16String(env, name)));
}

GETTER(nativeGetStyleName, jstring, GetName)
CALL(jboolean, nativeHasProperty, HasProperty, jstring)
CALL(jboolean, nativeRemoveProperty, RemoveProperty, jstring)

NATIVE(void, nativeSetBoolProperty, jlong handle, jstring name, jboolean value) {
    SetProperty<bool>(env, handle, name, value != JNI_FALSE);
}

NATIVE(void, nativeSetIntegerProperty, jlong handle, jstring name, jint value) {
    SetProperty<int>(env, handle, name, value);
}

NATIVE(void, nativeSetLongProperty, jlong handle, jstring name, jlong value) {
    // The JNI type jlong may be long or long long, depending on the platform. Naming long long
    // gives UIValue the same type everywhere.
    SetProperty<long long>(env, handle, name, value);
}

NATIVE(void, nativeSetDoubleProperty, jlong handle, jstring name, jdouble value) {
    SetProperty<double>(env, handle, name, value);
}

NATIVE(void, nativeSetStringProperty, jlong handle, jstring name, jstring value) {
    SetProperty(env, handle, name, JStringToU16String(env, value));
}

NATIVE(void, nativeSetColorProperty, jlong handle, jstring name, jint rgba) {
    SetProperty(env, handle, name, Colors::RgbColor::FromRgbaInt(rgba));
}

NATIVE(void, nativeSetStateColorProperty, jlong handle, jstring name, jlong stateColor) {
    // Stores the address without taking a share in the object. Releasing the state color while the
    // style still refers to it would leave a dangling pointer.
    SetProperty(env, handle, name, MakeNonOwning<UIStateColor>(stateColor));
}

NATIVE(void, nativeSetElementProperty, jlong handle, jstring name, jlong element) {
    SetProperty(env, handle, name, MakeNonOwning<Element>(element));
}

NATIVE(jobject, nativeGetPropertyValue, jlong handle, jstring name) {
    const UIStyle* style = SELF(handle);
    if (style == nullptr) {
        return nullptr;
    }
    // The local shared pointer keeps the value alive until the conversion is done.
    const std::shared_ptr<UIValue> value = style->GetPropertyValue(JStringToString(env, name));
    return value != nullptr ? ToHostValue(env, *value) : nullptr;
}

// The style behind `other` is merged into the one behind `handle`. Both handles are tested first
// because both results of Borrow are used without a further check.
NATIVE(void, nativeStyleMerge, jlong handle, jlong other) {
    if (handle != 0 && other != 0) {
        // Merge needs shared pointers to both styles. Borrow makes some that own nothing.
        UIStyle::Borrow(SELF(handle))->Merge(UIStyle::Borrow(SELF(other)));
    }
}

#undef NATIVE_CLASS
// JNI writes the $ of a nested class as _00024, so this stands for Style$StyleCleaner.
#define NATIVE_CLASS kivo_qor_styles_Style_00024StyleCleaner

STATIC_NATIVE(void, nativeStyleRelease, jlong handle) {
    if (UIStyle* style = SELF(handle)) {
        // The calling thread need not be the UI thread, so the release is handed over instead of
        // deleting here. The host must not use the handle after this call.
        ReleaseOnUiThread(style);
    }
}
