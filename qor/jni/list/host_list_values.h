#pragma once

#include <jni.h>

#include "qor/jni/callback/hook_call.h"

// Functions that convert between the objects of a list in the engine and in the host.

namespace KIVO::QOR {

class UIComponentOwner;
class UIListComponent;

/// The signature of a method that takes an owner and returns nothing.
inline constexpr const char* TAKES_COMPONENT_OWNER =
    "(Lkivo/qor/components/listcomponent/ComponentOwner;)V";

/// Returns the handle in the field mNativePtr of a host provider or owner. Returns 0 for null.
jlong ReadNativePtr(JNIEnv* env, jobject object);
/// Calls a host method that takes nothing and returns a handle. Returns 0 if `object` is null, or
/// if the method throws or is missing.
jlong CallHandleGetter(JNIEnv* env, jobject object, const char* methodName);
/// Returns the engine's owner behind a host owner. Returns null for null. Calls the owner's method
/// getNativePtr, which returns the handle that ReadNativePtr reads from the field.
UIComponentOwner* ReadOwner(JNIEnv* env, jobject hostOwner);
/// Asks a host list for its handle, and returns the engine's list. Returns null for null. For a
/// list, ReadComponent in host_component.h returns the same object.
UIListComponent* ReadList(JNIEnv* env, jobject hostList);

/// Returns a new java.util.ArrayList, which is valid as long as `call`. If the list can't be
/// created, logs that and returns null. Also returns null if an earlier HookCall::Require has found
/// no object, since `call` then calls no host method.
jobject NewArrayList(HookCall& call);
/// Adds `element` to a java.util.ArrayList. Does nothing if one of them is null.
void AddToArrayList(const HookCall& call, jobject list, jobject element);
/// Adds `number` as a java.lang.Long. Does nothing if the list is null.
void AddToArrayList(const HookCall& call, jobject list, jlong number);

}  // namespace KIVO::QOR
