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
/// Asks a host owner for its handle, and returns the engine's owner. Returns null for null.
UIComponentOwner* ReadOwner(JNIEnv* env, jobject hostOwner);
/// Asks a host list for its handle, and returns the engine's list. Returns null for null.
UIListComponent* ReadList(JNIEnv* env, jobject hostList);

/// Returns a new java.util.ArrayList, which is valid as long as `call`. Logs an error and returns
/// null if the list can't be created. Returns null if `call` lacks another object already.
jobject NewArrayList(HookCall& call);
/// Adds `element` to a java.util.ArrayList. Does nothing if one of them is null.
void AddToArrayList(const HookCall& call, jobject list, jobject element);
/// Adds `number` as a java.lang.Long. Does nothing if the list is null.
void AddToArrayList(const HookCall& call, jobject list, jlong number);

}  // namespace KIVO::QOR
