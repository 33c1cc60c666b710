/*
 * Connects the listeners of a host Component to the callbacks of the engine's component.
 * JniCallbackInterface ties a handle and its host object to a field and the listener interface in
 * it, and Method makes one engine callback from a host method's name and signature. The component
 * stores these callbacks and calls them when the event occurs. The listener passed to a native
 * serves only to tell whether there is one; the listener itself is found through the field. Most
 * callbacks are replaced by the next registration, but bind state callbacks are added in pairs and
 * removed by position.
 */
#include "qor/component/drag_jni_listener.h"
#include "qor/component/ui_relief.h"
#include "qor/jni/callback/host_events.h"
#include "qor/jni/callback/jni_callback.h"
#include "qor/jni/component/component_natives.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"

using namespace KIVO::QOR;

namespace {

// The JNI signature of a method that takes a component and returns nothing. The text must match
// the host's declaration exactly, down to the semicolon after the class name, or the method is not
// found.
constexpr const char* TAKES_COMPONENT = "(Lkivo/qor/components/Component;)V";

// Builds the callback for both draw tasks, which differ just in the field that holds them. A null
// `task` is passed on as "no listener", which is how the host takes a draw task away.
UIComponent::DrawTask MakeDrawTask(JNIEnv* env, jlong handle, jobject hostSelf, const char* field,
                                   jobject task) {
    return JniCallbackInterface(env, handle, hostSelf,
                                {field, "Lkivo/qor/components/Component$DrawTask;"},
                                /*hasListener=*/task != nullptr)
        .Method("onDraw", "(Lkivo/qor/components/Component;Lkivo/qor/render/Canvas;)V");
}

}  // namespace

// In the signatures below, the parentheses hold the parameters and the last part is the result:
// "(II)Z" takes two ints and returns a boolean, F is a float and V means no result. A signature
// has to agree both with the host method and with the callback type that the engine's setter
// expects.
#define NATIVE_CLASS kivo_qor_components_Component

// Each LISTENER names the native and the engine's setter. Then come the host object's field, the
// interface of the listener in it, and the method that the engine calls, with its signature.

LISTENER(nativeRegisterEstimateSize, SetOnEstimateSizeCallback, "mEstimateSizeListener",
         "Lkivo/qor/components/Component$EstimateSizeListener;", "onEstimateSize", "(II)Z")
LISTENER(nativeSetOnParentVisibilityChangedCallback, SetOnParentVisibilityChangedCallback,
         "mParentVisibilityChangedListener",
         "Lkivo/qor/components/Component$ParentVisibilityChangedListener;",
         "onParentVisibilityChanged", "(Lkivo/qor/components/Component;I)V")
LISTENER(nativeSetOnComponentStateChangedListener, SetOnComponentStateChangedCallback,
         "mComponentStateChangedListener",
         "Lkivo/qor/components/Component$ComponentStateChangedListener;", "onComponentStateChanged",
         "(Lkivo/qor/components/Component;I)V")
LISTENER(nativeSetOnClickCallback, SetOnClickCallback, "mClickedListener",
         "Lkivo/qor/components/Component$ClickedListener;", "onClick", TAKES_COMPONENT)
LISTENER(nativeSetOnDoubleClickCallback, SetOnDoubleClickCallback, "mDoubleClickedListener",
         "Lkivo/qor/components/Component$DoubleClickedListener;", "onDoubleClick", TAKES_COMPONENT)
LISTENER(nativeSetDragCallback, SetOnDragEventCallback, "mInnerDragListener",
         "Lkivo/qor/components/Component$InnerDragEventListener;", "onDrag",
         "(Lkivo/qor/components/Component;IFF)Z")
LISTENER(nativeSetOnKeyCallback, SetOnKeyCallback, "mKeyEventListener",
         "Lkivo/qor/components/Component$KeyEventListener;", "onKeyEvent",
         "(Lkivo/qor/components/Component;Lkivo/multimodalinput/event/KeyEvent;)Z")
LISTENER(nativeSetOnUnconsumedKeyCallback, SetOnUnconsumedKeyCallback,
         "mUnconsumedKeyEventListener",
         "Lkivo/qor/components/Component$UnconsumedKeyEventListener;", "onUnconsumedKeyEvent",
         "(Lkivo/qor/components/Component;Lkivo/multimodalinput/event/KeyEvent;)Z")
LISTENER(nativeSetOnMouseCallback, SetOnMouseCallback, "mMouseEventListener",
         "Lkivo/qor/components/Component$MouseEventListener;", "onMouseEvent",
         "(Lkivo/qor/components/Component;Lkivo/multimodalinput/event/MouseEvent;)Z")
LISTENER(nativeSetOnHoverCallback, SetOnHoverCallback, "mHoverEventListener",
         "Lkivo/qor/components/Component$HoverEventListener;", "onHoverEvent",
         "(Lkivo/qor/components/Component;Lkivo/multimodalinput/event/MultimodalEvent;)Z")
LISTENER(nativeSetOnForwardHoverCallback, SetOnForwardHoverCallback, "mForwardHoverListener",
         "Lkivo/qor/components/Component$ForwardHoverListener;", "onForwardHover",
         "(Lkivo/qor/components/Component;Lkivo/multimodalinput/event/MultimodalEvent;)Z")
LISTENER(nativeSetOnUpdatePointerStyleCallback, SetOnUpdatePointerStyleCallback,
         "mInnerMousePointerListener", "Lkivo/qor/components/Component$InnerMousePointerListener;",
         "onUpdatePointerStyle",
         "(Lkivo/qor/components/Component;Lkivo/multimodalinput/event/MouseEvent;)I")
LISTENER(nativeSetOnRotationCallback, SetOnRotationCallback, "mRotationEventListener",
         "Lkivo/qor/components/Component$RotationEventListener;", "onRotationEvent",
         "(Lkivo/qor/components/Component;Lkivo/multimodalinput/event/RotationEvent;)Z")
LISTENER(nativeSetOnTouchEventCallback, SetOnTouchCallback, "mInnerTouchListener",
         "Lkivo/qor/components/Component$InnerTouchEventListener;", "onTouchEvent",
         "(Lkivo/qor/components/Component;Lkivo/multimodalinput/event/TouchEvent;IIII)Z")
LISTENER(nativeSetOnForwardTouchCallback, SetOnTouchForwardCallback, "mInnerForwardTouchListener",
         "Lkivo/qor/components/Component$InnerForwardTouchListener;", "onForwardTouch",
         "(Lkivo/qor/components/Component;Lkivo/multimodalinput/event/TouchEvent;IIII)Z")
LISTENER(nativeSetComputeInternalInsetsListener, SetOnComputeInternalInsetsCallback,
         "mInnerComputeInternalInsetsListener",
         "Lkivo/qor/components/Component$InnerComputeInternalInsetsListener;",
         "onComputeInternalInsets", "(Lkivo/qor/components/Component$InternalInsetsInfo;)V")
LISTENER(nativeSetCanAcceptScrollListener, SetCanAcceptScrollCallback, "mCanAcceptScrollListener",
         "Lkivo/qor/components/Component$CanAcceptScrollListener;", "canAcceptScroll",
         "(Lkivo/qor/components/Component;IZ)Z")
LISTENER(nativeSetOnLayoutRefreshListener, SetOnLayoutRefreshCallback, "mLayoutRefreshedListener",
         "Lkivo/qor/components/Component$LayoutRefreshedListener;", "onRefreshed", TAKES_COMPONENT)
LISTENER(nativeSetOnContourRefreshedListener, GetRelief().SetOnContourRefreshCallBack,
         "mContourListener", "Lkivo/qor/components/Component$ContourRefreshedListener;",
         "onContourRefreshed", TAKES_COMPONENT)
LISTENER(nativeSetOnFocusChangedCallback, SetOnFocusChangedCallback, "mFocusChangedListener",
         "Lkivo/qor/components/Component$FocusChangedListener;", "onFocusChange",
         "(Lkivo/qor/components/Component;Z)V")
LISTENER(nativeSetBarrierfreeFocusCallback, SetBarrierfreeFocusCallback,
         "mAccessibilityFocusListener",
         "Lkivo/qor/components/Component$AccessibilityFocusListener;", "onAccessibilityFocus",
         "(Lkivo/qor/components/Component;IZ)V")
LISTENER(nativeSetOnVoiceEventCallback, SetOnVoiceEventCallback, "mSpeechEventListener",
         "Lkivo/qor/components/Component$SpeechEventListener;", "onSpeechEvent",
         "(Lkivo/qor/components/Component;Lkivo/multimodalinput/event/SpeechEvent;)Z")

NATIVE(void, nativeSetOnLongClickCallback, jlong handle, jobject listener) {
    UIComponent* component = SELF(handle);
    if (component == nullptr) {
        LogDebug("uiComponent is null!");
        return;
    }
    // `listener` itself is not handed over, only whether it is null. The callback finds its target
    // by the field name and the interface, so renaming the host's field means changing the text
    // here too.
    const JniCallbackInterface hostListener(
        env, handle, hostSelf,
        {"mLongClickedListener", "Lkivo/qor/components/Component$LongClickedListener;"},
        listener != nullptr);
    // The signature has no result, so the host's listener cannot report whether it used the long
    // click.
    component->SetOnLongClickCallback(hostListener.Method("onLongClicked", TAKES_COMPONENT));
}

// Despite their names, the next two natives replace the draw task. It records into `canvas`, which
// the host owns.

NATIVE(void, nativeAddDrawTaskUnderContent, jlong handle, jobject task, jlong canvas) {
    if (UIComponent* component = SELF(handle)) {
        // Task and canvas are set in one call and belong together. When the host clears the task,
        // the canvas becomes null as well, so the component is not left with a pointer to a canvas
        // that the host may free.
        component->SetDrawTaskUnderContent(
            MakeDrawTask(env, handle, hostSelf, "mDrawTaskUnderContent", task),
            task != nullptr ? FromHandle<CanvasHolder>(canvas) : nullptr);
    }
}

NATIVE(void, nativeAddDrawTaskOverContent, jlong handle, jobject task, jlong canvas) {
    if (UIComponent* component = SELF(handle)) {
        // This task has its own field and setter, so replacing it leaves the one under the content
        // alone.
        component->SetDrawTaskOverContent(
            MakeDrawTask(env, handle, hostSelf, "mDrawTaskOverContent", task),
            task != nullptr ? FromHandle<CanvasHolder>(canvas) : nullptr);
    }
}

NATIVE(void, nativeSetOnScaleCallback, jlong handle, jobject listener) {
    UIComponent* component = SELF(handle);
    if (component == nullptr) {
        return;
    }
    LogDebug("begin set scale by JNI");
    constexpr const char* TAKES_SCALE_INFO =
        "(Lkivo/qor/components/Component;Lkivo/qor/components/ScaleInfo;)V";
    const JniCallbackInterface hostListener(
        env, handle, hostSelf,
        {"mScaledListener", "Lkivo/qor/components/Component$ScaledListener;"}, listener != nullptr);
    // One host listener serves the three phases of a scale, so they are set or cleared together.
    // The signatures are equal, and the compiler would not notice if two phases changed places.
    component->SetOnScaleCallback(hostListener.Method("onScaleStart", TAKES_SCALE_INFO),
                                  hostListener.Method("onScaleUpdate", TAKES_SCALE_INFO),
                                  hostListener.Method("onScaleEnd", TAKES_SCALE_INFO));
    LogDebug("end set scale by JNI");
}

NATIVE(void, nativeSetOnDragCallback, jlong handle, jint mode, jobject listener) {
    UIComponent* component = SELF(handle);
    if (component == nullptr) {
        return;
    }
    constexpr const char* TAKES_DRAG_INFO =
        "(Lkivo/qor/components/Component;Lkivo/qor/components/DragInfo;)V";
    const JniCallbackInterface hostListener(
        env, handle, hostSelf,
        {"mDraggedListener", "Lkivo/qor/components/Component$DraggedListener;"},
        listener != nullptr);
    // C++ requires these initializers in the order in which DragJniListener declares its members.
    // onPreAccept stands apart: it gets an int instead of a DragInfo and returns a boolean, so the
    // host can answer it.
    const DragJniListener functions{
        .onDown = hostListener.Method("onDragDown", TAKES_DRAG_INFO),
        .onStart = hostListener.Method("onDragStart", TAKES_DRAG_INFO),
        .onUpdate = hostListener.Method("onDragUpdate", TAKES_DRAG_INFO),
        .onEnd = hostListener.Method("onDragEnd", TAKES_DRAG_INFO),
        .onCancel = hostListener.Method("onDragCancel", TAKES_DRAG_INFO),
        .onPreAccept =
            hostListener.Method("onDragPreAccept", "(Lkivo/qor/components/Component;I)Z"),
    };
    // The host's number becomes a DragMode without a range test, so the constants on both sides
    // must stay equal. The mode is passed on even when the listener is null.
    component->SetOnDragCallback(static_cast<UIComponent::DragMode>(mode), functions);
}

NATIVE(void, nativeSetOnEditCallback, jlong handle, jobject listener) {
    UIComponent* component = SELF(handle);
    if (component == nullptr) {
        return;
    }
    const JniCallbackInterface hostListener(
        env, handle, hostSelf,
        {"mEditEventListener", "Lkivo/qor/components/Component$EditEventListener;"},
        listener != nullptr);
    // The seven callbacks share one signature and are told apart by position alone. Swapping two
    // of them would still compile, but a copy could then run the host's cut.
    component->SetOnEditCallback(
        hostListener.Method("onCopy", "()Z"), hostListener.Method("onPaste", "()Z"),
        hostListener.Method("onCut", "()Z"), hostListener.Method("onUndo", "()Z"),
        hostListener.Method("onSelectAll", "()Z"), hostListener.Method("onDelete", "()Z"),
        hostListener.Method("onForwardDelete", "()Z"));
}

NATIVE(void, nativeEnableScrolledListener, jlong handle, jboolean enable) {
    UIComponent* component = SELF(handle);
    if (component == nullptr) {
        return;
    }
    // The host passes a switch here instead of a listener. The one flag governs both callbacks
    // below, the scroll position and the scroll state, so they go on and off together.
    const JniCallbackInterface hostListener(
        env, handle, hostSelf,
        {"mScrolledListenerInternal", "Lkivo/qor/components/Component$ScrolledListener;"},
        /*hasListener=*/enable);
    component->SetOnScrollChangeCallback(
        hostListener.Method("onContentScrolled", "(Lkivo/qor/components/Component;IIII)V"));
    component->SetOnScrollStateCallback(
        hostListener.Method("scrolledStageUpdate", "(Lkivo/qor/components/Component;I)V"));
}

NATIVE(void, nativeAddBindStateChangeCallback, jlong handle) {
    UIComponent* component = SELF(handle);
    if (component == nullptr) {
        return;
    }
    // No listener flag is given, because this native only adds. Calling it twice leaves two pairs,
    // and both would report to the same field.
    const JniCallbackInterface hostListener(
        env, handle, hostSelf,
        {"mBindStateChangedListener", "Lkivo/qor/components/Component$BindStateChangedListener;"});
    // Bound comes first and unbound second. Removal goes by position: after adding pairs A, B and
    // C, removing 0 takes A away, and B then becomes number 0.
    component->AddBindStateCallbacks(
        hostListener.Method("onComponentBoundToWindow", TAKES_COMPONENT),
        hostListener.Method("onComponentUnboundFromWindow", TAKES_COMPONENT));
}

// The argument tells which of the added pairs to remove: 0 for the oldest one that is left.
SETTER(nativeRemoveBindStateChangeCallback, jint, RemoveBindStateCallbacks)

NATIVE(void, nativeSubscribeRtlPropertiesChangedCallback, jlong handle) {
    UIComponent* component = SELF(handle);
    // Repeated calls are harmless: while a callback is set, nothing is replaced.
    if (component != nullptr && !component->HasOnRtlPropertiesChangedCallback()) {
        // No field is named, so the method is looked up on the host component itself and not on a
        // listener that it holds.
        const JniCallbackInterface hostObject(env, handle, hostSelf);
        component->SetOnRtlPropertiesChangedCallback(
            hostObject.Method("onRtlPropertiesChangedFromNative", "(I)V"));
    }
}

NATIVE(void, nativeUnsubscribeRtlPropertiesChangedCallback, jlong handle) {
    if (UIComponent* component = SELF(handle)) {
        // Clearing the callback also lets a later subscribe get past its test and set a new one.
        component->SetOnRtlPropertiesChangedCallback(nullptr);
    }
}
