#pragma once

#include <jni.h>

#include "qor/jni/callback/hook_call.h"

// What the proxies of a list hand to the host, and get back.

namespace KIVO::QOR {

class UIComponentOwner;
class UIListComponent;

/// The signature of a method that takes an owner and returns nothing.
inline constexpr const char* TAKES_OWNER = "(Lkivo/qor/components/listcomponent/ComponentOwner;)V";

/// What the field mNativePtr of a host provider or owner holds. 0 for null.
jlong ReadNativePtr(JNIEnv* env, jobject object);
/// Calls a method `long ()` of a host object. Returns 0 for null, and if the method throws or is
/// missing.
jlong CallHandleGetter(JNIEnv* env, jobject object, const char* methodName);
/// Returns the engine's object behind a host object, by its getNativePtr. Null for null.
UIComponentOwner* ReadOwner(JNIEnv* env, jobject hostOwner);
/// Returns the engine's list behind a host list, by its getNativeViewPtr. Null for null.
UIListComponent* ReadList(JNIEnv* env, jobject hostList);

/// Returns a new java.util.ArrayList, which is valid as long as `call`. Null if an object that the
/// call requires is missing. A list that cannot be made counts as missing from then on.
jobject NewArrayList(HookCall& call);
/// Null is left out.
void AddToArrayList(const HookCall& call, jobject list, jobject element);
/// As a Long.
void AddToArrayList(const HookCall& call, jobject list, jlong number);

}  // namespace KIVO::QOR
