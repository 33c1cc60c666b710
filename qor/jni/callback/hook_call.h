#pragma once

#include <jni.h>

#include <optional>
#include <type_traits>

#include "qorcoreui_adapter/host/host_call.h"

namespace KIVO::QOR {

/// A host object that a hook cannot do without, and what the log calls it when it is missing.
struct Needed {
    /// Whether it is looked for before the object that is called, or after it.
    enum Turn { BEFORE_TARGET, AFTER_TARGET };

    Needed(jlong key, const char* name) : key(key), name(name) {}
    template <typename T>
    Needed(T* nativeObject, const char* name, Turn turn = AFTER_TARGET)
        : key(ToHandle(nativeObject)), name(name), turn(turn) {}

    jlong key;
    const char* name;
    Turn turn = AFTER_TARGET;
};

/// What a hook gets from the host: empty, or for a method without result false, when no call was
/// made or the host threw.
template <typename Result>
using HookAnswer = std::conditional_t<std::is_void_v<Result>, bool, std::optional<Result>>;

/// A method of the class of `object`, or of `type`. Null, and no exception, when there is none.
jmethodID FindMethod(JNIEnv* env, jobject object, const char* name, const char* signature);
jmethodID FindMethod(JNIEnv* env, jclass type, const char* name, const char* signature);

/// One run of a hook of a proxy, which releases no links. The first thing that is missing is logged
/// as "proxy:hook name null.", and from then on nothing is found or called. Most hooks need no more
/// than HostProxy::CallHook.
class HookCall : public HostCall {
public:
    HookCall(const char* proxy, const char* hook);

    /// While nothing is missing.
    bool IsWhole() const { return whole_; }
    jobject Need(const Needed& object);
    /// The same for what the caller has got by other means.
    jobject Need(jobject object, const char* name);

    /// The arguments are numbers and host objects, of the types that the method takes. A null
    /// target or method makes no call. An object that is answered ends with this HookCall.
    template <typename Result = void, typename... Arguments>
    HookAnswer<Result> Call(jobject target, jmethodID method, Arguments... arguments) const {
        static_assert(
            ((std::is_arithmetic_v<Arguments> || std::is_convertible_v<Arguments, jobject>)&&...));
        if (!whole_ || target == nullptr || method == nullptr) {
            return {};
        }
        if constexpr (std::is_void_v<Result>) {
            GetEnv()->CallVoidMethod(target, method, arguments...);
            return !TakeException();
        } else {
            const Result result = Ask<Result>(target, method, arguments...);
            return TakeException() ? std::nullopt : std::optional(result);
        }
    }

private:
    template <typename Result, typename... Arguments>
    Result Ask(Arguments... arguments) const {
        if constexpr (std::is_same_v<Result, bool>) {
            return GetEnv()->CallBooleanMethod(arguments...) != JNI_FALSE;
        } else if constexpr (std::is_same_v<Result, jint>) {
            return GetEnv()->CallIntMethod(arguments...);
        } else if constexpr (std::is_same_v<Result, jlong>) {
            return GetEnv()->CallLongMethod(arguments...);
        } else if constexpr (std::is_same_v<Result, jfloat>) {
            return GetEnv()->CallFloatMethod(arguments...);
        } else {
            return GetEnv()->CallObjectMethod(arguments...);
        }
    }

    const char* proxy_;
    const char* hook_;
    bool whole_ = true;
};

}  // namespace KIVO::QOR
