#include "kivo_qor_components_ListContainer.h"
#include "qor/element/element.h"
#include "qor/jni/callback/host_events.h"
#include "qor/jni/widget/data/ui_list_container_proxy.h"
#include "qor/jni/widget/host_component.h"
#include "qor/jni/widget/scroll/host_rebound_params.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<UIListContainer> SELF;

constexpr ListenerField CLICKED{"mItemClickedListener",
                                "Lkivo/qor/components/ListContainer$ItemClickedListener;"};
constexpr ListenerField SELECTED{"mItemSelectedListener",
                                 "Lkivo/qor/components/ListContainer$ItemSelectedListener;"};
constexpr ListenerField LONG_PRESS_ANIMATION{
    "mItemLongPressAnimationListener",
    "Lkivo/qor/components/ListContainer$ItemLongPressAnimationListener;"};

/// Makes a callback from a listener method that returns nothing. The list ignores the result of an
/// ItemCallback.
UIListContainer::ItemCallback MakeItemCallback(const JniCallbackInterface& listener,
                                               const char* method) {
    const std::function<void(UIComponentContainer*, UIComponent*, int, size_t)> callHost =
        listener.Method(method,
                        "(Lkivo/qor/components/ListContainer;Lkivo/qor/components/Component;IJ)V");
    if (!callHost) {
        return nullptr;  // removes the present callback of the list
    }
    return [callHost](auto... arguments) {
        callHost(arguments...);
        return true;
    };
}

}  // namespace

#define NATIVE_CLASS kivo_qor_components_ListContainer

NATIVE(jlong, nativeGetHandle) {
    return ToHandle(new UIListContainerProxy(env, hostSelf));
}

// Items. ------------------------------------------------------------------------------------------

NATIVE(jlong, nativeSetProvider, jlong handle, jobject hostProvider) {
    static InheritedField pointer("mNativeInstancePtr", "J");
    UIListContainer* list = SELF(handle);
    if (list == nullptr) {
        return 0;
    }
    // SetProvider does nothing if the list has the provider already. Removing it first makes the
    // list load the items again.
    list->SetProvider(nullptr);
    const jlong provider = pointer.ReadHandle(env, hostProvider);
    list->SetProvider(FromHandle<UIBaseItemProvider>(provider));
    return provider;
}

SETTER(nativeSetFilterText, jstring, SetFilterText)

NATIVE(jstring, nativeGetFilterText, jlong handle) {
    const UIListContainer* list = SELF(handle);
    // For handle 0, a GETTER would return null instead of an empty text.
    return U16StringToJString(env, list != nullptr ? list->GetFilterText() : std::u16string());
}

SETTER(nativeSetExtraItemsNumber, jint, SetExtraItemsNumber)
GETTER(nativeGetExtraItemsNumber, jint, GetExtraItemsNumber)
CALL(jlong, nativeGetCachedComponentAt, GetCachedComponentAt, jint)
CALL(void, nativeBringToFront, BringChildToFront, jlong)
CALL(void, nativeBringToRear, BringChildToRear, jlong)

// The engine calls the selected item "checked".

NATIVE(void, nativeSetSelectedItemIndex, jlong handle, jint position) {
    if (UIListContainer* list = SELF(handle)) {
        list->SetItemChecked(position, /*select=*/true);
    }
}

GETTER(nativeGetSelectedItemIndex, jint, GetItemCheckedPosition)

NATIVE(jint, nativeGetPositionForComponent, jlong handle, jobject component) {
    const UIListContainer* list = SELF(handle);
    if (list == nullptr) {
        return 0;
    }
    // Without a container, the list finds the item that is the component or contains it.
    return static_cast<jint>(
        list->RemGetPositionForComponent(ReadComponent(env, component), /*container=*/nullptr));
}

GETTER(nativeGetFirstVisiblePosition, jint, GetFirstVisiblePosition)
GETTER(nativeGetLastVisiblePosition, jint, GetLastVisiblePosition)
GETTER(nativeGetCenterFocusablePosition, jint, GetCenterFocusablePosition)

// Scrolling. --------------------------------------------------------------------------------------

// Both natives do the same: the item gets into the centre only in central scroll mode.
CALL(void, nativeScrollTo, ScrollToItem, jint)
CALL(void, nativeScrollToCenter, ScrollToItem, jint)

SETTER(nativeSetOrientation, jint, SetOrientation)
GETTER(nativeGetOrientation, jint, GetOrientation)

SETTER(nativeSetContentStartOffSet, jint, SetContentStartOffset)
GETTER(nativeGetContentStartOffSet, jint, GetContentStartOffset)
SETTER(nativeSetContentEndOffSet, jint, SetContentEndOffset)
GETTER(nativeGetContentEndOffSet, jint, GetContentEndOffset)

NATIVE(void, nativeSetContentOffSet, jlong handle, jint start, jint end) {
    if (UIListContainer* list = SELF(handle)) {
        list->SetContentStartOffset(start);
        list->SetContentEndOffset(end);
    }
}

SETTER(nativeSetReboundEffect, jboolean, SetReboundEffect)
GETTER(nativeGetReboundEffect, jboolean, GetReboundEffect)

NATIVE(void, nativeSetReboundEffectParams, jlong handle, jint percent, jint remainVisible,
       jfloat rate) {
    if (UIListContainer* list = SELF(handle)) {
        list->SetOverscrollParams(OverscrollParams(percent, rate, remainVisible));
    }
}

NATIVE(void, nativeGetReboundEffectParams, jlong handle, jobject params) {
    if (const UIListContainer* list = SELF(handle)) {
        WriteReboundParams(env, params, list->GetOverscrollParams());
    }
}

// The edge fade and the lines. --------------------------------------------------------------------

SETTER(nativeSetShaderColor, jint, SetShaderColor)
GETTER(nativeGetShaderColor, jint, GetShaderColor)
SETTER(nativeSetBoundary, jlong, SetBoundary)
SETTER(nativeSetBoundarySwitch, jboolean, SetBoundarySwitch)
GETTER(nativeGetBoundarySwitch, jboolean, GetBoundarySwitch)
SETTER(nativeSetHeaderBoundarySwitch, jboolean, SetHeaderBoundarySwitch)
GETTER(nativeGetHeaderBoundarySwitch, jboolean, GetHeaderBoundarySwitch)
SETTER(nativeSetFooterBoundarySwitch, jboolean, SetFooterBoundarySwitch)
GETTER(nativeGetFooterBoundarySwitch, jboolean, GetFooterBoundarySwitch)
SETTER(nativeSetBoundaryColor, jint, SetBoundaryColor)
GETTER(nativeGetBoundaryColor, jint, GetBoundaryColor)
SETTER(nativeSetBoundaryThickness, jint, SetBoundaryThickness)
GETTER(nativeGetBoundaryThickness, jint, GetBoundaryThickness)

// Listeners. --------------------------------------------------------------------------------------

NATIVE(void, nativeSetItemClickCallback, jlong handle, jobject listener) {
    if (UIListContainer* list = SELF(handle)) {
        const JniCallbackInterface clicked(env, handle, hostSelf, CLICKED, listener != nullptr);
        list->SetOnItemClickCallback(MakeItemCallback(clicked, "onItemClicked"));
    }
}

NATIVE(void, nativeSetItemSelectedCallback, jlong handle, jobject listener) {
    if (UIListContainer* list = SELF(handle)) {
        const JniCallbackInterface selected(env, handle, hostSelf, SELECTED, listener != nullptr);
        list->SetOnItemSelectedCallback(MakeItemCallback(selected, "onItemSelected"));
    }
}

LISTENER(nativeSetItemLongClickCallback, SetOnItemLongClickCallback, "mItemLongClickedListener",
         "Lkivo/qor/components/ListContainer$ItemLongClickedListener;", "onItemLongClicked",
         "(Lkivo/qor/components/ListContainer;Lkivo/qor/components/Component;IJ)Z")
LISTENER(nativeSetScrollListener, SetOnScrollFinishedCallback, "mScrollListener",
         "Lkivo/qor/components/ListContainer$ScrollListener;", "onScrollFinished", "()V")

NATIVE(void, nativeSetItemLongPressAnimationCallback, jlong handle, jobject listener) {
    constexpr const char* SIGNATURE =
        "(Lkivo/qor/components/LongPressInfo;Lkivo/qor/components/ComponentContainer;)V";
    if (UIListContainer* list = SELF(handle)) {
        const JniCallbackInterface animation(env, handle, hostSelf, LONG_PRESS_ANIMATION,
                                             listener != nullptr);
        list->SetOnItemLongPressAnimCallback(
            animation.Method("onItemLongPressStartAnimation", SIGNATURE),
            animation.Method("onItemLongPressMoveAnimation", SIGNATURE),
            animation.Method("onItemLongPressEndAnimation", SIGNATURE));
    }
}
