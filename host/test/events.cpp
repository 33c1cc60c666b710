// Natives of the test kit that send events to components without a window. The kinds are listed in
// `SendEvent`.
#include <jni.h>
#include <malloc.h>

#include <functional>
#include <map>
#include <string>
#include <thread>

#include "qor/component/drag_event.h"
#include "qor/component/ui_component_container.h"
#include "qor/component/window_scene_manager.h"
#include "qor/device/barrierfree_records.h"
#include "qor/device/multimodal_event.h"
#include "qor/event/key_event.h"
#include "qor/event/mouse_event.h"
#include "qor/event/rotation_event.h"
#include "qor/event/touch_event.h"
#include "qor/jni/callback/host_events.h"
#include "qor/jni/callback/jni_callback.h"
#include "qor/label/ui_text.h"
#include "qor/text/rich/rich_style.h"
#include "qor/text/rich/rich_style_capabilities.h"
#include "qorcoreui_adapter/host/global_wrapper.h"
#include "qorcoreui_adapter/host/jni_strings.h"
#include "testing/touch_player.h"

using namespace KIVO;
using namespace KIVO::QOR;

namespace {

// Most values in a sample differ, so that the tests notice if the host gets two of them exchanged.

const KeyEvent KEY(KeyEvent::KEY_UP, /*keyCode=*/2054, /*keyDownDuration=*/70, /*sourceDevice=*/1,
                   L"keys", /*inputDeviceId=*/9, /*occurredTime=*/1234);

TouchEvent TouchOf(int64_t hostEvent, int source) {
    TouchEvent touch;
    touch.action = TouchAction::MOVE;
    touch.source = source;
    touch.trackedPointerMask = 0b101;  // the pointers 0 and 2
    (source == SourceDevice::MOUSE ? touch.hostMouseEvent : touch.hostTouchEvent) = hostEvent;
    return touch;
}

MouseEvent MouseOf(int64_t hostEvent, MouseAction action) {
    MouseEvent mouse;
    mouse.hostEvent = hostEvent;
    mouse.action = action;
    mouse.position = {5, 5};
    return mouse;
}

MultimodalEvent MultimodalOf(int type) {
    return {.occurredTime = 77,
            .type = type,
            .speech = {1, 2, 3, "said", "property", "", ""},
            .sensor = {4, {0.5, 1.5}},
            .computerVision = {5, {9}}};
}

// What MakeSample makes besides multimodal events. The class Events has the same numbers.
constexpr int DRAG_INFO = -1;
constexpr int SCALE_INFO = -2;

/// Returns a host object with sample data. It is valid during the HostCall.
jobject MakeSample(const HostCall& host, int kind) {
    switch (kind) {
        case DRAG_INFO:
            return JniNative2Java(host, DragInfo{{1, 2}, {3, 4}, {5, 6}, 7, 8, {3.5, -2}});
        case SCALE_INFO:
            return JniNative2Java(host, ScaleInfo{{1, 2}, {3, 4}, 5, 6, 7, 8, {9, 10}, {11, 12}});
        default:
            return JniNative2Java(host, MultimodalOf(kind));
    }
}

/// Moves a finger from (5, 5) by this distance, in two steps. Then lifts it or cancels the touch.
bool Stroke(UIComponentContainer& root, float right, float down = 0, bool lifts = true) {
    TouchPlayer touch(*root.GetWindowSceneManager());
    touch.Down({5, 5});
    touch.Move({5 + right / 2, 5 + down / 2});
    touch.Move({5 + right, 5 + down});
    return lifts ? touch.Up() : touch.Cancel();
}

/// Sends an event of this kind, and returns the component's result.
int SendEvent(UIComponent& c, const std::string& kind, int64_t event) {
    const std::map<std::string, std::function<int()>> kinds = {
        {"key", [&] { return c.DispatchKeyEvent(KEY); }},
        {"unconsumed key", [&] { return c.OnUnhandledKeyEvent(KEY); }},
        {"rotation",
         [&] {
             return c.DispatchRotationEvent({/*value=*/1.5, /*sourceDevice=*/5, L"crown",
                                             /*inputDeviceId=*/8, /*occurredTime=*/4321});
         }},
        {"touch", [&] { return c.OnTouchEvent(TouchOf(event, SourceDevice::TOUCH)); }},
        {"mouse touch", [&] { return c.OnTouchEvent(TouchOf(event, SourceDevice::MOUSE)); }},
        {"forward touch", [&] { return c.ForwardTouch(TouchOf(event, SourceDevice::TOUCH)); }},
        {"mouse", [&] { return c.DispatchMouseEvent(MouseOf(event, MouseAction::MOVE)); }},
        {"hover", [&] { return c.DispatchHoverEvent(MouseOf(event, MouseAction::HOVER_MOVE)); }},
        {"pointer style", [&] { return c.OnUpdatePointerStyle(MouseOf(event, {})).second; }},
        {"drop",
         [&] {
             return c.OnDrag(&c, {DragEvent::DROPPED, 1.5, 2.5});
         }},
        {"can scroll", [&] { return c.CanScroll(DragDirection::LEFT, /*defaultValue=*/false); }},
        {"press",
         [&] {
             return TouchPlayer(*c.GetWindowSceneManager()).Down({5, 5});
         }},
        {"long stroke", [&] { return Stroke(*c.GetParent(), 80); }},
        {"lost stroke", [&] { return Stroke(*c.GetParent(), 80, /*down=*/0, /*lifts=*/false); }},
        {"short stroke", [&] { return Stroke(*c.GetParent(), 2); }},
        {"downward stroke", [&] { return Stroke(*c.GetParent(), /*right=*/0, /*down=*/80); }},
        {"window focus", [&] { return c.NotifyWindowFocusChange(true), 0; }},
        {"window blur", [&] { return static_cast<UIComponentContainer&>(c).CallBlurEffect(), 0; }},
        {"scroll state", [&] { return c.SetScrollState(UIComponent::ScrollState::SETTLING), 0; }},
        {"speech",
         [&] {
             return c.CallMultiModalEvents(
                 std::make_shared<MultimodalEvent>(MultimodalOf(MultimodalEvent::SPEECH)));
         }},
        {"property",
         [&] {
             return c.GetObserverManager()->onChange(u"size", {3, 4}), 0;
         }},
        {"edit",
         [&] {
             return c.OnCopy() && c.OnPaste() && c.OnCut() && c.OnUndo() && c.OnSelectAll() &&
                    c.OnDelete() && c.OnForwardDelete();
         }},
        {"accessibility",
         [&] {
             BarrierfreeAction action{.type = BarrierfreeAction::SET_FOCUS};
             return c.PerformBarrierfreeActionImpl(action);
         }},
        {"insets",
         [&] {
             InternalInsetsInfo info{{{{10, 20, 30, 40}, {1, 1, 1, 1}, {}}}, /*kind=*/7};
             c.OnComputeInternalInsets(info);
             return info.rects[2].width;  // 0 unless the listener sets insets
         }},
    };
    return kinds.at(kind)();
}

}  // namespace

// The natives. Their declarations in Events.java say what they do.

extern "C" JNIEXPORT jint JNICALL Java_kivo_qor_testkit_Events_fire(JNIEnv* env, jclass,
                                                                    jlong component, jstring jKind,
                                                                    jobject hostEvent,
                                                                    jboolean onNativeThread) {
    const GlobalWrapper event(hostEvent);
    const std::string kind = JStringToString(env, jKind);
    int result = 0;
    const auto fire = [&] {
        result = SendEvent(*FromHandle<UIComponent>(component), kind,
                           reinterpret_cast<int64_t>(event.Get()));
    };
    onNativeThread ? std::thread(fire).join() : fire();
    return result;
}

extern "C" JNIEXPORT jobject JNICALL Java_kivo_qor_testkit_Events_sample(JNIEnv* env, jclass,
                                                                         jint kind) {
    const GlobalWrapper sample = [kind] {  // keeps the object after the HostCall
        const HostCall host;
        return GlobalWrapper(MakeSample(host, kind));
    }();
    return env->NewLocalRef(sample.Get());
}

extern "C" JNIEXPORT jint JNICALL
Java_kivo_qor_testkit_Events_callListener(JNIEnv* env, jclass, jlong handle, jobject host,
                                          jstring jField, jboolean isStatic, jstring method) {
    const std::string field = JStringToString(env, jField);
    const JniCallbackInterface listener(
        env, handle, host,
        {field.c_str(), "Ljava/util/function/IntSupplier;",
         isStatic ? JniCallbackBase::STATIC_FIELD : JniCallbackBase::INSTANCE_FIELD});
    const std::function<int()> call = listener.Method(JStringToString(env, method).c_str(), "()I");
    return call();
}

extern "C" JNIEXPORT void JNICALL Java_kivo_qor_testkit_Events_traverse(JNIEnv*, jclass,
                                                                        jlong jRoot) {
    auto& root = *FromHandle<UIComponentContainer>(jRoot);
    if (root.GetWindowSceneManager() == nullptr) {
        root.CreateWindowSceneManager(/*width=*/100, /*height=*/100, /*density=*/3,
                                      /*deviceType=*/0, /*focusBorderColor=*/0,
                                      /*focusBorderWidth=*/0);
        root.GetWindowSceneManager()->InitUIData();
        root.GetWindowSceneManager()->SetUIRoot(&root);
    }
    root.GetWindowSceneManager()->DoTraverseHierarchy();
}

extern "C" JNIEXPORT void JNICALL Java_kivo_qor_testkit_Events_setFontVariations(
    JNIEnv* env, jclass, jlong text, jstring variations) {
    FromHandle<UIText>(text)->SetFontVariations(JStringToU16String(env, variations));
}

extern "C" JNIEXPORT jlong JNICALL Java_kivo_qor_testkit_Events_bytesInUse(JNIEnv*, jclass) {
    return static_cast<jlong>(mallinfo2().uordblks);
}

extern "C" JNIEXPORT jboolean JNICALL Java_kivo_qor_testkit_Events_fireAtStyle(
    JNIEnv*, jclass, jlong jStyle, jlong jComponent, jobject hostEvent, jboolean fromMouse) {
    auto* style = FromHandle<RichStyle>(jStyle);
    const auto* component = FromHandle<UIComponent>(jComponent);
    if (const auto* link = RichStyleUtils::CastToOnClick(style)) {
        link->OnClick(component);
        return false;
    }
    const GlobalWrapper event(hostEvent);
    return RichStyleUtils::CastToOnTouch(style)->OnTouch(
        component, TouchOf(reinterpret_cast<int64_t>(event.Get()),
                           fromMouse ? SourceDevice::MOUSE : SourceDevice::TOUCH));
}
