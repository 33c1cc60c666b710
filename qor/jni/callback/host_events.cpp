#include "qor/jni/callback/host_events.h"

#include <mutex>

#include "base/logger.h"
#include "qor/component/internal_insets_info.h"
#include "qor/component/ui_component.h"
#include "qor/device/multimodal_event.h"
#include "qor/event/key_event.h"
#include "qor/event/mouse_event.h"
#include "qor/event/rotation_event.h"
#include "qor/event/touch_event.h"
#include "qor/gesture/gesture_info.h"
#include "qor/jni/callback/host_rect.h"
#include "qorcoreui_adapter/host/jni_arrays.h"
#include "qorcoreui_adapter/host/jni_strings.h"

namespace KIVO::QOR {
namespace {

template <typename T>
jobject NewPoint(const HostCall& host, const Vector2<T>& point) {
    return host.New("kivo/qor/utils/Point", "(FF)V", point.x, point.y);
}

jobject NewLocalReference(const HostCall& host, int64_t reference) {
    return host->NewLocalRef(reinterpret_cast<jobject>(reference));
}

/// Returns the only object of `Factory`, one of the two classes below. For the first event, the
/// factory looks up the JNI ids of its host class. Returns null if the lookup fails; the next event
/// tries again.
template <typename Factory>
const Factory* GetFactory(const HostCall& host) {
    static std::mutex mutex;
    static Factory factory;
    static bool initialized = false;
    const std::lock_guard lock(mutex);
    initialized = initialized || factory.Init(host);
    return initialized ? &factory : nullptr;
}

/// Despite its name, a factory: creates events of the host class SpeechEvent.
class MultimodalSpeechEvent {
public:
    bool Init(const HostCall& host) {
        LogDebug("MMI: MultimodalSpeechEvent::Init enter");
        const jclass type = host->FindClass("kivo/multimodalinput/event/SpeechEvent");
        if (host.ClearException()) {
            LogError("MMI: MultimodalSpeechEvent::Init speechEventClass is null");
            return false;
        }
        // Ends at the first failure: no lookup may follow while its exception is pending.
        const bool complete =
            (action_ = host->GetFieldID(type, "action", "I")) &&
            (scene_ = host->GetFieldID(type, "scene", "I")) &&
            (actionProperty_ = host->GetFieldID(type, "actionProperty", "Ljava/lang/String;")) &&
            (mode_ = host->GetFieldID(type, "mode", "I")) &&
            (time_ = host->GetFieldID(type, "time", "J")) &&
            (constructor_ = host->GetMethodID(type, "<init>", "()V")) &&
            (class_ = static_cast<jclass>(host->NewGlobalRef(type)));
        host.ClearException();
        return complete;
    }

    jobject CreateJavaEvent(const HostCall& host, const MultimodalEvent& event) const {
        const jobject object = host->NewObject(class_, constructor_);
        if (host.ClearException()) {
            LogError("MMI: MultimodalSpeechEvent::CreateJavaEvent NewObject failed");
            return nullptr;
        }
        const jstring property = StringToJString(host.GetEnv(), event.speech.actionProperty);
        host.ClearException();
        host->SetLongField(object, time_, event.occurredTime);
        host->SetIntField(object, action_, event.speech.action);
        host->SetObjectField(object, actionProperty_, property);
        host->SetIntField(object, scene_, event.speech.scene);
        host->SetIntField(object, mode_, event.speech.mode);
        return object;
    }

private:
    jclass class_ = nullptr;
    jmethodID constructor_ = nullptr;
    jfieldID action_ = nullptr;
    jfieldID scene_ = nullptr;
    jfieldID actionProperty_ = nullptr;
    jfieldID mode_ = nullptr;
    jfieldID time_ = nullptr;
};

/// Despite its name, a factory: creates events of the host class BodyLanguageEvent.
class MultimodalBodyLanguageEvent {
public:
    bool Init(const HostCall& host) {
        LogDebug("MMI: MultimodalBodyLanguageEvent::Init enter");
        const jclass type = host->FindClass("kivo/multimodalinput/event/BodyLanguageEvent");
        const bool complete = type != nullptr &&
                              (constructor_ = host->GetMethodID(type, "<init>", "(JI[D)V")) &&
                              (class_ = static_cast<jclass>(host->NewGlobalRef(type)));
        host.ClearException();
        return complete;
    }

    /// Passes the values of `event.sensor`, even for a gesture that a camera has noticed: hosts
    /// expect these.
    jobject CreateJavaEvent(const HostCall& host, const MultimodalEvent& event) const {
        const jdoubleArray values = NewArray<jdouble>(host.GetEnv(), event.sensor.data);
        if (host.ClearException()) {
            return nullptr;
        }
        const jobject object = host->NewObject(class_, constructor_, jlong{event.occurredTime},
                                               static_cast<jint>(event.GetGesture()), values);
        return host.ClearException() ? nullptr : object;
    }

private:
    jclass class_ = nullptr;
    jmethodID constructor_ = nullptr;
};

template <typename Factory>
jobject NewEvent(const HostCall& host, const MultimodalEvent& event) {
    const Factory* factory = GetFactory<Factory>(host);
    return factory != nullptr ? factory->CreateJavaEvent(host, event) : nullptr;
}

}  // namespace

jobject JniNative2Java(const HostCall& host, const ScaleInfo& info) {
    return host.New("kivo/qor/components/ScaleInfo",
                    "(Lkivo/qor/utils/Point;Lkivo/qor/utils/Point;DDDDDDDD)V",
                    NewPoint(host, info.firstPoint), NewPoint(host, info.secondPoint), info.scale,
                    info.scaleX, info.scaleY, info.rotation, info.firstVelocity.x,
                    info.firstVelocity.y, info.secondVelocity.x, info.secondVelocity.y);
}

jobject JniNative2Java(const HostCall& host, const DragInfo& info) {
    // Both constructors get the same arguments. JNI reads only those in the signature.
    const auto make = [&](const char* signature) {
        return host.New("kivo/qor/components/DragInfo", signature, NewPoint(host, info.downPoint),
                        NewPoint(host, info.startPoint), NewPoint(host, info.updatePoint),
                        info.deltaX, info.deltaY, info.velocity.x, info.velocity.y,
                        info.wasCancelled);
    };
    constexpr const char* PLAIN =
        "(Lkivo/qor/utils/Point;Lkivo/qor/utils/Point;Lkivo/qor/utils/Point;DDDD)V";
    constexpr const char* WITH_WAS_CANCELLED =
        "(Lkivo/qor/utils/Point;Lkivo/qor/utils/Point;Lkivo/qor/utils/Point;DDDDZ)V";
    if (info.wasCancelled) {
        // An older host has only the plain constructor.
        if (const jobject hostInfo = make(WITH_WAS_CANCELLED)) {
            return hostInfo;
        }
    }
    return make(PLAIN);
}

jobject JniNative2Java(const HostCall& host, const LongPressInfo& info) {
    return host.New("kivo/qor/components/LongPressInfo",
                    "(Lkivo/qor/utils/Point;Lkivo/qor/utils/Point;FFDDLkivo/qor/utils/Point;"
                    "Lkivo/qor/components/Component;)V",
                    NewPoint(host, info.globalPoint), NewPoint(host, info.localPoint), info.startX,
                    info.startY, info.velocity.x, info.velocity.y, NewPoint(host, info.offset),
                    host.Find(info.component));
}

jobject JniNative2Java(const HostCall& host, const KeyEvent& event) {
    return host.New("kivo/qor/components/events/KeyEventImpl", "(IIJILjava/lang/String;IJ)V",
                    event.action, event.keyCode, event.keyDownDuration, event.sourceDevice,
                    WStringToJString(host.GetEnv(), event.deviceId), event.inputDeviceId,
                    event.occurredTime);
}

jobject JniNative2Java(const HostCall& host, const RotationEvent& event) {
    return host.New("kivo/qor/components/events/RotationEventImpl", "(FILjava/lang/String;IJ)V",
                    event.rotationValue, event.sourceDevice,
                    WStringToJString(host.GetEnv(), event.deviceId), event.inputDeviceId,
                    event.occurredTime);
}

jobject JniNative2Java(const HostCall& host, const InternalInsetsInfo& info) {
    return host.New("kivo/qor/components/Component$InternalInsetsInfo",
                    "(Lkivo/qor/utils/Rect;Lkivo/qor/utils/Rect;Lkivo/qor/utils/Rect;I)V",
                    JniNative2Java(host, info.rects[0]), JniNative2Java(host, info.rects[1]),
                    JniNative2Java(host, info.rects[2]), info.kind);
}

jobject JniNative2Java(const HostCall& host, const TouchEvent& event) {
    // The host gets its own touch event back or, for the mouse, a proxy around its mouse event. If
    // the engine cancels a touch between two events of the host, there is only an empty proxy.
    const bool isEngineCancel = event.action == TouchAction::CANCEL && event.hostTouchEvent == 0;
    if (event.source != SourceDevice::MOUSE && !isEngineCancel) {
        return NewLocalReference(host, event.hostTouchEvent);
    }
    return host.New("kivo/qor/components/events/TouchEventProxy",
                    "(Lkivo/multimodalinput/event/MouseEvent;)V",
                    NewLocalReference(host, event.hostMouseEvent));
}

jobject JniNative2Java(const HostCall& host, const MouseEvent& event) {
    return NewLocalReference(host, event.hostEvent);
}

jobject JniNative2Java(const HostCall& host, const MultimodalEvent& event) {
    switch (event.type) {
        case MultimodalEvent::SPEECH:
            return NewEvent<MultimodalSpeechEvent>(host, event);
        case MultimodalEvent::COMPUTER_VISION:
        case MultimodalEvent::SENSOR:
            return NewEvent<MultimodalBodyLanguageEvent>(host, event);
        default:
            return nullptr;
    }
}

}  // namespace KIVO::QOR
