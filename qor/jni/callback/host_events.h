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

// Each function returns the host object for an event of the engine, or null if the host lacks the
// class. The object is valid during the HostCall.

jobject JniNative2Java(const HostCall& host, const ScaleInfo& info);
jobject JniNative2Java(const HostCall& host, const DragInfo& info);
jobject JniNative2Java(const HostCall& host, const LongPressInfo& info);
jobject JniNative2Java(const HostCall& host, const KeyEvent& event);
jobject JniNative2Java(const HostCall& host, const RotationEvent& event);
jobject JniNative2Java(const HostCall& host, const InternalInsetsInfo& info);
/// Returns the host's own event, or null if there is none. For a touch that was made from a mouse
/// event, and for a cancel that comes from the engine, creates a host object that stands in for a
/// touch event.
jobject JniNative2Java(const HostCall& host, const TouchEvent& event);
/// Returns the host's own event, or null if there is none.
jobject JniNative2Java(const HostCall& host, const MouseEvent& event);
/// Creates a SpeechEvent or a BodyLanguageEvent. Returns null for an event of another type.
jobject JniNative2Java(const HostCall& host, const MultimodalEvent& event);

}  // namespace KIVO::QOR
