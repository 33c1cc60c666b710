#pragma once

#include <jni.h>

#include "qorcoreui_adapter/host/host_call.h"

namespace KIVO {
struct MultimodalEvent;
}

namespace KIVO::QOR {

struct DragInfo;
struct InternalInsetsInfo;
struct KeyEvent;
struct LongPressInfo;
struct MouseEvent;
struct RotationEvent;
struct ScaleInfo;
struct TouchEvent;

// The engine's events as host objects, for the time of one HostCall. Null when the host lacks the
// class.

jobject JniNative2Java(const HostCall& host, const ScaleInfo& info);
jobject JniNative2Java(const HostCall& host, const DragInfo& info);
jobject JniNative2Java(const HostCall& host, const LongPressInfo& info);
jobject JniNative2Java(const HostCall& host, const KeyEvent& event);
jobject JniNative2Java(const HostCall& host, const RotationEvent& event);
jobject JniNative2Java(const HostCall& host, const InternalInsetsInfo& info);
/// The host's own object, null for an event that came without one. A touch that was made of a mouse
/// event is a proxy of that.
jobject JniNative2Java(const HostCall& host, const TouchEvent& event);
jobject JniNative2Java(const HostCall& host, const MouseEvent& event);
/// Speech or body language; null for any other kind.
jobject JniNative2Java(const HostCall& host, const MultimodalEvent& event);

}  // namespace KIVO::QOR
