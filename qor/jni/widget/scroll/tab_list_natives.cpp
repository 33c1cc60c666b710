/*
 * Connects the host's TabList and its tabs to UITabList and UITab. Two kinds of handle are in use:
 * most natives take that of a list and resolve it through SELF, while the static ones for a single
 * tab take that of a UITab. Adding and removing start from a host object instead, which TabOf
 * turns into the engine's tab. Selection changes travel the other way, from the list through a JNI
 * callback to the host's handler.
 */
#include "kivo_qor_components_TabList.h"
#include "qor/jni/callback/jni_callback.h"
#include "qor/jni/widget/host_component.h"
#include "qor/widget/scroll/ui_tab.h"
#include "qor/widget/scroll/ui_tab_list.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<UITabList> SELF;
// The field of the host class that holds the handler, and the JNI descriptor of its type. Both
// have to match the Java declaration exactly, with `$` before the nested interface.
constexpr ListenerField SELECTION_HANDLER{"mEventHandler",
                                          "Lkivo/qor/components/TabList$TabListSelectionHandler;"};

/// Returns null if the component is no tab.
UITab* TabOf(JNIEnv* env, jobject tab) {
    // Goes from the host object to its engine component first, and only then checks the type.
    return QorDynamicCast<UITab>(ReadComponent(env, tab));
}

}  // namespace

#define NATIVE_CLASS kivo_qor_components_TabList

STATIC_NATIVE(jlong, nativeGetTabListHandle) {
    return ToHandle(new UITabList());
}

NATIVE(void, nativeTabListAddTab, jlong handle, jobject tab, jint position) {
    if (UITabList* list = SELF(handle)) {
        list->AddTab(TabOf(env, tab), position);
    }
}

NATIVE(void, nativeTabListRemoveTab, jlong handle, jobject tab) {
    if (UITabList* list = SELF(handle)) {
        list->RemoveTab(TabOf(env, tab));
    }
}

// The first name in each line is the native, the later one the UITabList method behind it. The JNI
// types are those of the result and the arguments.
CALL(void, nativeTabListRemoveAllTab, RemoveAllTabs)
GETTER(nativeTabListGetTabCount, jint, GetTabCount)
CALL(jlong, nativeTabListGetTabAt, GetTabAt, jint)
GETTER(nativeTabListGetSelectedTabPosition, jint, GetSelectedTabPosition)
CALL(void, nativeTabListSetTextColors, SetTabTextColors, jint, jint)
GETTER(nativeTabListGetNormalTabTextColor, jint, GetNormalTabTextColor)
GETTER(nativeTabListGetSelectedTabTextColor, jint, GetSelectedTabTextColor)
SETTER(nativeTabListSetTextSize, jint, SetTabTextSize)
GETTER(nativeTabListGetTextSize, jint, GetTabTextSize)
CALL(jboolean, nativeTabListSetTextAlignment, SetTabTextAlignment, jint)
GETTER(nativeTabListGetTextAlignment, jint, GetTabTextAlignment)
SETTER(nativeTabListSetTabLength, jint, SetTabLength)
GETTER(nativeTabListGetTabLength, jint, GetTabLength)
SETTER(nativeTabListSetTabMargin, jint, SetTabMargin)
GETTER(nativeTabListGetTabMargin, jint, GetTabMargin)
SETTER(nativeTabListSetFixedMode, jboolean, SetFixedMode)
GETTER(nativeTabListGetFixedMode, jboolean, IsFixedMode)
SETTER(nativeTabListSetSelectedIndicatorColor, jint, SetSelectedTabIndicatorColor)
GETTER(nativeTabListGetSelectedIndicatorColor, jint, GetSelectedTabIndicatorColor)
SETTER(nativeTabListSetSelectedIndicatorHeight, jint, SetSelectedTabIndicatorHeight)
GETTER(nativeTabListGetSelectedIndicatorHeight, jint, GetSelectedTabIndicatorHeight)
SETTER(nativeTabListSetIndicatorType, jint, SetSelectedTabIndicatorType)
GETTER(nativeTabListGetIndicatorType, jint, GetSelectedTabIndicatorType)
SETTER(nativeTabListSetOrientation, jint, SetOrientation)
GETTER(nativeTabListGetOrientation, jint, GetOrientation)

NATIVE(void, nativeTabListSetOnSelectedTabCallback, jlong handle, jobject listener) {
    UITabList* list = SELF(handle);
    if (list == nullptr) {
        return;
    }
    // Null clears the callbacks of all earlier calls, not just the latest one.
    if (listener == nullptr) {
        list->RemoveAllOnSelectedTabCallbacks();
        return;
    }
    // Adds a listener to those of earlier calls: after two calls, the host is notified twice.
    const JniCallbackInterface hostListener(env, handle, hostSelf, SELECTION_HANDLER);
    // `listener` itself is not passed on: the callback is bound to the host object and its handler
    // field. The two ints of the std::function correspond to "(II)V", so they have to change
    // together.
    const std::function<void(int, int)> callHost =
        hostListener.Method("onTabSelectionChanged", "(II)V");
    list->AddOnSelectedTabCallback(std::make_shared<UITabList::TabSelectionListener>(
        UITabList::TabSelectionListener{callHost}));
}

CALL(void, nativeTabListRemoveOnSelectedTabCallback, RemoveAllOnSelectedTabCallbacks)

STATIC_NATIVE(jlong, nativeGetTabListTabHandle) {
    return ToHandle(new UITab());
}

STATIC_NATIVE(void, nativeTabListTabSelect, jlong handle) {
    // The handle is that of a tab, so SELF, which resolves lists, cannot be used here.
    if (UITab* tab = FromHandle<UITab>(handle)) {
        tab->Select();
    }
}

STATIC_NATIVE(jint, nativeTabListTabPosition, jlong handle) {
    const UITab* tab = FromHandle<UITab>(handle);
    // A handle without a tab gives 0, the same value as a real position 0.
    return tab != nullptr ? tab->GetTabPosition() : 0;
}
