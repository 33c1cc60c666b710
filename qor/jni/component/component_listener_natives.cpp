#include "qor/component/drag_jni_listener.h"
#include "qor/component/ui_relief.h"
#include "qor/jni/callback/host_events.h"
#include "qor/jni/callback/jni_callback.h"
#include "qor/jni/component/component_natives.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"

using namespace KIVO::QOR;

namespace {

constexpr const char* OF_COMPONENT = "(Lkivo/qor/components/Component;)V";

UIComponent::DrawTask DrawTaskOf(JNIEnv* env, jlong handle, jobject self, const char* field,
                                 jobject task) {
    return JniCallbackInterface(env, handle, self,
                                {field, "Lkivo/qor/components/Component$DrawTask;"}, task)
        .Method("onDraw", "(Lkivo/qor/components/Component;Lkivo/qor/render/Canvas;)V");
}

}  // namespace

#define NATIVE_CLASS kivo_qor_components_Component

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
         "Lkivo/qor/components/Component$ClickedListener;", "onClick",
         "(Lkivo/qor/components/Component;)V")
LISTENER(nativeSetOnDoubleClickCallback, SetOnDoubleClickCallback, "mDoubleClickedListener",
         "Lkivo/qor/components/Component$DoubleClickedListener;", "onDoubleClick",
         "(Lkivo/qor/components/Component;)V")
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
         "Lkivo/qor/components/Component$LayoutRefreshedListener;", "onRefreshed",
         "(Lkivo/qor/components/Component;)V")
LISTENER(nativeSetOnContourRefreshedListener, GetRelief().SetOnContourRefreshCallBack,
         "mContourListener", "Lkivo/qor/components/Component$ContourRefreshedListener;",
         "onContourRefreshed", "(Lkivo/qor/components/Component;)V")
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
    const JniCallbackInterface clicked(
        env, handle, self,
        {"mLongClickedListener", "Lkivo/qor/components/Component$LongClickedListener;"}, listener);
    component->SetOnLongClickCallback(clicked.Method("onLongClicked", OF_COMPONENT));
}

NATIVE(void, nativeAddDrawTaskUnderContent, jlong handle, jobject task, jlong canvas) {
    if (UIComponent* component = SELF(handle)) {
        component->SetDrawTaskUnderContent(
            DrawTaskOf(env, handle, self, "mDrawTaskUnderContent", task),
            task != nullptr ? FromHandle<CanvasHolder>(canvas) : nullptr);
    }
}

NATIVE(void, nativeAddDrawTaskOverContent, jlong handle, jobject task, jlong canvas) {
    if (UIComponent* component = SELF(handle)) {
        component->SetDrawTaskOverContent(
            DrawTaskOf(env, handle, self, "mDrawTaskOverContent", task),
            task != nullptr ? FromHandle<CanvasHolder>(canvas) : nullptr);
    }
}

NATIVE(void, nativeSetOnScaleCallback, jlong handle, jobject listener) {
    UIComponent* component = SELF(handle);
    if (component == nullptr) {
        return;
    }
    LogDebug("begin set scale by JNI");
    constexpr const char* OF_SCALE =
        "(Lkivo/qor/components/Component;Lkivo/qor/components/ScaleInfo;)V";
    const JniCallbackInterface scaled(
        env, handle, self, {"mScaledListener", "Lkivo/qor/components/Component$ScaledListener;"},
        listener);
    component->SetOnScaleCallback(scaled.Method("onScaleStart", OF_SCALE),
                                  scaled.Method("onScaleUpdate", OF_SCALE),
                                  scaled.Method("onScaleEnd", OF_SCALE));
    LogDebug("end set scale by JNI");
}

NATIVE(void, nativeSetOnDragCallback, jlong handle, jint mode, jobject listener) {
    UIComponent* component = SELF(handle);
    if (component == nullptr) {
        return;
    }
    constexpr const char* OF_DRAG =
        "(Lkivo/qor/components/Component;Lkivo/qor/components/DragInfo;)V";
    const JniCallbackInterface dragged(
        env, handle, self, {"mDraggedListener", "Lkivo/qor/components/Component$DraggedListener;"},
        listener);
    const DragJniListener functions{
        .onDown = dragged.Method("onDragDown", OF_DRAG),
        .onStart = dragged.Method("onDragStart", OF_DRAG),
        .onUpdate = dragged.Method("onDragUpdate", OF_DRAG),
        .onEnd = dragged.Method("onDragEnd", OF_DRAG),
        .onCancel = dragged.Method("onDragCancel", OF_DRAG),
        .onPreAccept = dragged.Method("onDragPreAccept", "(Lkivo/qor/components/Component;I)Z"),
    };
    component->SetOnDragCallback(static_cast<UIComponent::DragMode>(mode), functions);
}

NATIVE(void, nativeSetOnEditCallback, jlong handle, jobject listener) {
    UIComponent* component = SELF(handle);
    if (component == nullptr) {
        return;
    }
    const JniCallbackInterface edit(
        env, handle, self,
        {"mEditEventListener", "Lkivo/qor/components/Component$EditEventListener;"}, listener);
    component->SetOnEditCallback(edit.Method("onCopy", "()Z"), edit.Method("onPaste", "()Z"),
                                 edit.Method("onCut", "()Z"), edit.Method("onUndo", "()Z"),
                                 edit.Method("onSelectAll", "()Z"), edit.Method("onDelete", "()Z"),
                                 edit.Method("onForwardDelete", "()Z"));
}

NATIVE(void, nativeEnableScrolledListener, jlong handle, jboolean enable) {
    UIComponent* component = SELF(handle);
    if (component == nullptr) {
        return;
    }
    const JniCallbackInterface scrolled(
        env, handle, self,
        {"mScrolledListenerInternal", "Lkivo/qor/components/Component$ScrolledListener;"}, enable);
    component->SetOnScrollChangeCallback(
        scrolled.Method("onContentScrolled", "(Lkivo/qor/components/Component;IIII)V"));
    component->SetOnScrollStateCallback(
        scrolled.Method("scrolledStageUpdate", "(Lkivo/qor/components/Component;I)V"));
}

NATIVE(void, nativeAddBindStateChangeCallback, jlong handle) {
    UIComponent* component = SELF(handle);
    if (component == nullptr) {
        return;
    }
    const JniCallbackInterface bound(
        env, handle, self,
        {"mBindStateChangedListener", "Lkivo/qor/components/Component$BindStateChangedListener;"});
    component->AddBindStateCallbacks(bound.Method("onComponentBoundToWindow", OF_COMPONENT),
                                     bound.Method("onComponentUnboundFromWindow", OF_COMPONENT));
}

SETTER(nativeRemoveBindStateChangeCallback, jint, RemoveBindStateCallbacks)

NATIVE(void, nativeSubscribeRtlPropertiesChangedCallback, jlong handle) {
    UIComponent* component = SELF(handle);
    if (component != nullptr && !component->HasOnRtlPropertiesChangedCallback()) {
        const JniCallbackInterface host(env, handle, self);
        component->SetOnRtlPropertiesChangedCallback(
            host.Method("onRtlPropertiesChangedFromNative", "(I)V"));
    }
}

NATIVE(void, nativeUnsubscribeRtlPropertiesChangedCallback, jlong handle) {
    if (UIComponent* component = SELF(handle)) {
        component->SetOnRtlPropertiesChangedCallback(nullptr);
    }
}
