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
/// What that method of a host object returns. 0 for null, and when it throws.
jlong CallHandleGetter(JNIEnv* env, jobject object, const char* methodName);
/// The engine's objects that the methods getNativePtr and getNativeViewPtr name. Null for null.
UIComponentOwner* ReadOwner(JNIEnv* env, jobject hostOwner);
UIListComponent* ReadList(JNIEnv* env, jobject hostList);

/// A new java.util.ArrayList, for the time of the call. Null when the call is not whole, which it
/// is no longer when the list cannot be made.
jobject NewArrayList(HookCall& call);
/// Null is left out.
void AddToArrayList(const HookCall& call, jobject list, jobject element);
/// As a Long.
void AddToArrayList(const HookCall& call, jobject list, jlong number);

}  // namespace KIVO::QOR
