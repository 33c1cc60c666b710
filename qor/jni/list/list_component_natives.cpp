#include "kivo_qor_components_ListComponent.h"
#include "qor/animation/function_interpolator.h"
#include "qor/component/i_component_transition.h"
#include "qor/jni/component/host_layout_config.h"
#include "qor/jni/list/ui_list_component_proxy.h"
#include "qor/jni/widget/scroll/host_rebound_params.h"
#include "qor/list/animation/ui_item_animation.h"
#include "qor/list/data/ui_provider.h"
#include "qor/list/layout/staggered/ui_list_staggered_grid_layout_config.h"
#include "qor/list/layout/ui_list_layout_manager.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/recycle/ui_list_adornment.h"
#include "qor/list/recycle/ui_list_component_pool.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/host/global_wrapper.h"
#include "qorcoreui_adapter/jni/host_values.h"
#include "qorcoreui_adapter/jni/native.h"

namespace KIVO::QOR {

namespace {

constexpr Receiver<UIListComponent> SELF;

/// The class of a host ItemAnimation, as its method getKind returns it.
enum AnimationKind : jint { PLAIN_ANIMATION = 0, BASE_ANIMATION = 1, DEFAULT_ANIMATION = 2 };

/// Returns an interpolator that calls the host's curve and keeps it alive. Returns null for null.
std::shared_ptr<Interpolator> MakeInterpolator(JNIEnv* env, jobject curve) {
    if (curve == nullptr) {
        return nullptr;
    }
    const jmethodID method = FindMethod(env, curve, "getCurvedTime", "(F)F");
    return std::make_shared<FunctionInterpolator>(
        [hostCurve = GlobalWrapper(curve), method](float t) {
            LogDebug("UIListComponentProxy::FunctionInterpolator %f", t);
            const HookCall call("UIListComponentProxy", "operator()");  // so named in log lines
            return call.Call<jfloat>(hostCurve.Get(), method, t).value_or(0);
        });
}

}  // namespace

#define NATIVE_CLASS kivo_qor_components_ListComponent

// Numbers that are -1 for handle 0. ---------------------------------------------------------------

namespace Numbers {

constexpr Receiver<UIListComponent> SELF{.numberForHandleZero = -1};

CALL(jint, nativeGetChildProviderPosition, GetChildProviderPosition, jlong)
CALL(jint, nativeGetChildLayoutPosition, GetChildLayoutPosition, jlong)
CALL(jlong, nativeGetChildViewId, GetChildViewId, jlong)
GETTER(nativeGetMinFlingSpeed, jint, GetMinFlingSpeed)
GETTER(nativeGetMaxFlingSpeed, jint, GetMaxFlingSpeed)

}  // namespace Numbers

// The list, its layout manager, its provider and its pool. ----------------------------------------

NATIVE(jlong, nativeGetHandle) {
    return ToHandle(new UIListComponentProxy(env));
}

SETTER(nativeSetListLayoutManager, jlong, SetListLayoutManager)
SETTER(nativeSetProvider, jlong, SetProvider)
CALL(void, nativeSwapProvider, SwapProvider, jlong, jboolean)
GETTER(nativeHasPendingProviderUpdates, jboolean, HasPendingProviderUpdates)
SETTER(nativeSetListCachedPool, jlong, SetListCachedPool)
SETTER(nativeSetChildCacheSize, jint, SetChildCacheSize)

// Layout. -----------------------------------------------------------------------------------------

SETTER(nativeSetIsFixedSize, jboolean, SetIsFixedSize)
GETTER(nativeIsFixedSize, jboolean, IsFixedSize)
SETTER(nativeSetClipToPadding, jboolean, SetClipToPadding)
GETTER(nativeGetClipToPadding, jboolean, GetClipToPadding)
SETTER(nativeSetSuppressLayout, jboolean, SetSuppressLayout)
GETTER(nativeIsLayoutSuppressed, jboolean, IsLayoutSuppressed)
GETTER(nativeIsCalculatingLayout, jboolean, IsCalculatingLayout)
SETTER(nativeSetSaveFocusAfterListLayout, jboolean, SetSaveFocusAfterListLayout)
GETTER(nativeGetSaveFocusAfterListLayout, jboolean, GetSaveFocusAfterListLayout)
CALL(void, nativeRequestLayout, RequestLayout)
CALL(void, nativeOffsetChildrenVertical, OffsetChildrenVertical, jint)
CALL(void, nativeOffsetChildrenHorizontal, OffsetChildrenHorizontal, jint)

// Children and owners. ----------------------------------------------------------------------------

GETTER(nativeGetChildCount, jint, GetChildCount)
CALL(jlong, nativeFindComponentOwnerForPosition, FindComponentOwnerForPosition, jint)
CALL(jlong, nativeFindComponentOwnerForLayoutPosition, FindComponentOwnerForLayoutPosition, jint)
CALL(jlong, nativeFindComponentOwnerForProviderPosition, FindComponentOwnerForProviderPosition,
     jint)
CALL(jlong, nativeFindComponentOwnerForItemId, FindComponentOwnerForItemId, jlong)
CALL(jlong, nativeFindChildViewUnder, FindChildViewUnder, jfloat, jfloat)
CALL(jlong, nativeGetChildComponentOwner, GetChildComponentOwner, jlong)
CALL(jlong, nativeFindContainingChildView, FindContainingChildView, jlong)
CALL(jlong, nativeFindContainingComponentOwner, FindContainingComponentOwner, jlong)

NATIVE(jlong, nativeGetComponentAt, jlong handle, jint index) {
    const UIListComponent* const list = SELF(handle);
    return list != nullptr && index >= 0 ? ToHandle(list->GetChildAt(index)) : 0;
}

NATIVE(void, nativeGetAdornedBoundsWithMargins, jlong handle, jlong child, jobject out) {
    if (handle == 0 || child == 0 || out == nullptr) {
        return;
    }
    RectT<int> bounds;
    UIListComponent::GetAdornedBoundsWithMargins(FromHandle<UIComponent>(child), bounds);
    HostValues::WriteRect(env, out, "ListComponent",
                          SkIRect::MakeXYWH(bounds.x, bounds.y, bounds.width, bounds.height));
}

// Scrolling. --------------------------------------------------------------------------------------

CALL(void, nativeScrollTo, ScrollTo, jint, jint)
CALL(void, nativeScrollBy, ScrollBy, jint, jint)
CALL(void, nativeScrollToPosition, ScrollToPosition, jint)
CALL(void, nativeSmoothScrollToPosition, SmoothScrollToPosition, jint)
CALL(void, nativeStopScroll, StopScroll)

// The host class has two overloads of nativeSmoothScrollBy. So JNI adds the types of the parameters
// to their names here.

CALL(void, nativeSmoothScrollBy__JII, SmoothScrollBy, jint, jint)

NATIVE(void, nativeSmoothScrollBy__JIILkivo_qor_animation_Animator_00024TimelineCurve_2,
       jlong handle, jint dx, jint dy, jobject curve) {
    if (UIListComponent* list = SELF(handle)) {
        list->SmoothScrollBy(dx, dy, MakeInterpolator(env, curve));
    }
}

NATIVE(jboolean, nativeFling, jlong handle, jint velocityX, jint velocityY) {
    UIListComponent* const list = SELF(handle);
    // Returns true for handle 0: callers may rely on it.
    return list == nullptr || list->Fling(velocityX, velocityY);
}

SETTER(nativeSetReboundEffect, jboolean, SetReboundEffect)
GETTER(nativeGetReboundEffect, jboolean, GetReboundEffect)

NATIVE(void, nativeSetReboundEffectParams, jlong handle, jint percent, jint remainVisible,
       jfloat rate) {
    if (UIListComponent* list = SELF(handle)) {
        list->SetOverscrollParams(OverscrollParams(percent, rate, remainVisible));
    }
}

NATIVE(void, nativeGetReboundEffectParams, jlong handle, jobject params) {
    if (const UIListComponent* list = SELF(handle)) {
        WriteReboundParams(env, params, list->GetOverscrollParams());
    }
}

// Adornments. -------------------------------------------------------------------------------------

CALL(void, nativeAddListAdornment, AddListAdornment, jlong, jint)
CALL(void, nativeRemoveListAdornment, RemoveListAdornment, jlong)
CALL(void, nativeRemoveListAdornmentAt, RemoveListAdornmentAt, jint)
CALL(void, nativeInvalidateListAdornments, InvalidateListAdornments)

/// Sets the canvases into which the adornments draw over and under the items.
NATIVE(void, nativeSetCanvas, jlong handle, jlong over, jlong under) {
    if (UIListComponent* list = SELF(handle)) {
        list->SetUnderOverCanvas(FromHandle<CanvasHolder>(under), FromHandle<CanvasHolder>(over));
    }
}

// Animations. -------------------------------------------------------------------------------------

SETTER(nativeSetComponentTransition, jlong, SetComponentTransition)
GETTER(nativeGetItemAnimation, jlong, GetItemAnimation)
GETTER(nativeIsListAnimating, jboolean, IsListAnimating)

NATIVE(void, nativeSetItemAnimation, jlong handle, jlong animationHandle, jint kind) {
    UIListComponent* const list = SELF(handle);
    if (list == nullptr || kind < PLAIN_ANIMATION || kind > DEFAULT_ANIMATION) {
        return;
    }
    auto* const animation = FromHandle<UIItemAnimation>(animationHandle);
    // All kinds are set in the same way. Only the default animation is logged.
    if (kind == DEFAULT_ANIMATION) {
        LogInfo("%s IN:%p lastanimation:%p", __func__, static_cast<void*>(animation),
                static_cast<void*>(list->GetItemAnimation()));
    }
    list->SetItemAnimation(animation);
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_ListComponent_00024ListLayoutConfig

STATIC_NATIVE(jboolean, nativeSetListComponentListLayoutConfig, jlong component, jintArray values,
              jboolean relative, jboolean fullLane) {
    auto* const item = FromHandle<UIComponent>(component);
    UIMarginLayoutConfig marginConfig(MATCH_CONTENT, MATCH_CONTENT);
    // Most items have a parent. A recycled one has none while it is being bound, but it still has
    // its list configuration.
    const bool isItem = item != nullptr &&
                        (item->GetParent() != nullptr || UIListLayoutConfig::Of(item) != nullptr);
    if (!isItem || !ReadLayoutConfig(env, values, relative, marginConfig)) {
        return false;
    }
    // Gives the item a configuration of the class that the layout manager needs.
    if (auto* list = QorDynamicCast<UIListComponent>(item->GetParent())) {
        list->VerifyLayoutConfig(*item);
    }
    // Copies the size and the margins into the configuration that the item has.
    item->SetLayoutConfig(&marginConfig);
    // Only an item of a staggered grid can span all lanes. The host gets true if this is one.
    UIListStaggeredGridLayoutConfig* const staggered = UIListStaggeredGridLayoutConfig::Of(item);
    if (staggered != nullptr) {
        staggered->SetFullLane(fullLane);
    }
    return staggered != nullptr;
}

}  // namespace KIVO::QOR
