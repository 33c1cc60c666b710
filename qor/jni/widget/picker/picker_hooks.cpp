#include "qor/jni/widget/picker/picker_hooks.h"

#include <optional>

#include "base/text_utils.h"
#include "qor/element/element.h"
#include "qor/jni/widget/host_proxy.h"
#include "qorcoreui_adapter/jni/host_fields.h"

namespace KIVO::QOR {
namespace {

constexpr const char* INT_TO_TEXT = "(I)Ljava/lang/String;";
constexpr const char* INT_TO_ELEMENT = "(I)Lkivo/qor/components/element/Element;";

InheritedField g_elementHandle{"mNativeElementPtr", "J"};

jfieldID FindField(JNIEnv* env, jobject hostSelf, const ListenerField& field) {
    const jfieldID id = env->GetFieldID(env->GetObjectClass(hostSelf), field.name, field.interface);
    env->ExceptionClear();
    return id;
}

JniJavaCaller FindListenerMethod(JNIEnv* env, const ListenerField& field, const char* name,
                                 const char* signature) {
    const std::string type = field.interface;  // "L", the path of the class, ";"
    const jclass listenerClass = env->FindClass(type.substr(1, type.size() - 2).c_str());
    env->ExceptionClear();
    return JniJavaCaller(env, listenerClass, name, signature);
}

/// Returns a std::optional so that ReadFromHost can return an empty one if the host gives no text.
std::optional<std::u16string> ReadText(JNIEnv* env, jobject text) {
    return JStringToU16String(env, static_cast<jstring>(text));
}

Element* ReadElement(JNIEnv* env, jobject element) {
    return FromHandle<Element>(g_elementHandle.ReadHandle(env, element));
}

TextHook MakeHook(const HostProxy& proxy, const JniJavaCaller& method) {
    return [proxy, method](size_t value) {
        const auto number = static_cast<jint>(value);
        const std::optional<std::u16string> text = proxy.ReadFromHost(ReadText, method, number);
        return text ? *text : TextUtils::StringToU16(std::to_string(number));
    };
}

}  // namespace

TextHook MakeTextHook(JNIEnv* env, jlong handle, jobject hostSelf, const ListenerField& field,
                      const char* method) {
    return MakeHook(
        HostProxy(handle, FindField(env, hostSelf, field), HostCall::KEEP_FOUND_OBJECTS),
        FindListenerMethod(env, field, method, INT_TO_TEXT));
}

TextHook MakeTextHook(JNIEnv* env, jlong handle, jobject hostSelf, const char* method) {
    return MakeHook(HostProxy(handle, HostCall::KEEP_FOUND_OBJECTS),
                    JniJavaCaller(env, hostSelf, method, INT_TO_TEXT));
}

ElementHook MakeElementHook(JNIEnv* env, jlong handle, jobject hostSelf, const ListenerField& field,
                            const char* method) {
    // After each call of this hook, as after that of a listener, hosts expect to be told twice that
    // the engine no longer uses the objects of the call. After a text hook, they are not told.
    const HostProxy proxy(handle, FindField(env, hostSelf, field),
                          HostCall::RELEASE_FOUND_OBJECTS_TWICE);
    return [proxy, caller = FindListenerMethod(env, field, method, INT_TO_ELEMENT)](size_t value) {
        return proxy.ReadFromHost(ReadElement, caller, static_cast<jint>(value));
    };
}

}  // namespace KIVO::QOR
