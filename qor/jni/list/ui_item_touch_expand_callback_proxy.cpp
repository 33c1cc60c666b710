/*
 * Passes the list's drag and swipe events to a host object through JNI, and brings its answers
 * back. The constructor looks up the method ids once. Each hook then finds the host objects that
 * stand for its native arguments and calls the method by its id. CallHook does this for the hooks
 * with a fixed set of arguments, while ChooseDropTarget runs its own HookCall, since it must first
 * build a Java list. If a call gives no result, the yes-or-no hooks answer false and
 * ChooseDropTarget answers null.
 */
#include "qor/jni/list/ui_item_touch_expand_callback_proxy.h"

#include "base/logger.h"
#include "qor/jni/list/host_list_values.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/ui_list_component.h"
#include "qorcoreui_adapter/host/jobj_holder.h"

namespace KIVO::QOR {

namespace {

constexpr const char* PROXY = "UIItemTouchExpandCallbackProxy";  // in log lines
constexpr const char* TAKES_OWNER_AND_INT =
    "(Lkivo/qor/components/listcomponent/ComponentOwner;I)V";
constexpr const char* TAKES_LIST_AND_TWO_OWNERS =
    "(Lkivo/qor/components/ListComponent;Lkivo/qor/components/listcomponent/ComponentOwner;"
    "Lkivo/qor/components/listcomponent/ComponentOwner;)Z";
constexpr const char* TAKES_OWNER_TARGETS_AND_POINT =
    "(Lkivo/qor/components/listcomponent/ComponentOwner;Ljava/util/List;II)"
    "Lkivo/qor/components/listcomponent/ComponentOwner;";

// A hook looks up each argument before or after the host's callback object. If several objects are
// missing, only the first one is logged. So each hook keeps its own order, or the log would change.
constexpr auto BEFORE_CALLBACK = RequiredObject::BEFORE_HOST_OBJECT;
constexpr auto AFTER_CALLBACK = RequiredObject::AFTER_HOST_OBJECT;

/// Returns the list as an argument for CallHook.
RequiredObject HostList(UIListComponent& list) {
    return {&list, "listObj", BEFORE_CALLBACK};
}

/// Returns the owner as an argument for CallHook.
RequiredObject HostOwner(UIComponentOwner& owner,
                         RequiredObject::LookupOrder lookupOrder = BEFORE_CALLBACK) {
    return {&owner, "ownerObj", lookupOrder};
}

}  // namespace

// JNI does not check argument types when a method is called by its id. So each descriptor here
// must agree with the arguments that the matching hook below passes.
UIItemTouchExpandCallbackProxy::UIItemTouchExpandCallbackProxy(JNIEnv* env, jobject hostCallback,
                                                               int dragDirections,
                                                               int swipeDirections)
    : UIItemTouchExpandBaseCallback(dragDirections, swipeDirections),
      HostProxy(ToHandle(this), {PROXY, "callbackObj"}),
      selected_(FindMethod(env, hostCallback, "onSelectedItemUpdated", TAKES_OWNER_AND_INT)),
      swiped_(FindMethod(env, hostCallback, "onSwipeDetected", TAKES_OWNER_AND_INT)),
      canDropOver_(FindMethod(env, hostCallback, "getCanPutOnTop", TAKES_LIST_AND_TWO_OWNERS)),
      chooseDropTarget_(
          FindMethod(env, hostCallback, "selectDropObjective", TAKES_OWNER_TARGETS_AND_POINT)),
      move_(FindMethod(env, hostCallback, "onMove", TAKES_LIST_AND_TWO_OWNERS)) {}

void UIItemTouchExpandCallbackProxy::OnSelectedChanged(UIComponentOwner& item, int touchState) {
    CallHook(__func__, selected_, HostOwner(item), touchState);
}

void UIItemTouchExpandCallbackProxy::OnSwiped(UIComponentOwner& item, int direction) {
    CallHook(__func__, swiped_, HostOwner(item), direction);
}

bool UIItemTouchExpandCallbackProxy::CanDropOver(UIListComponent& list, UIComponentOwner& dragged,
                                                 UIComponentOwner& target) {
    // Both owners have the same type, so neither the compiler nor the descriptor would notice if
    // they were swapped. The dragged one goes first.
    return CallHook<bool>(__func__, canDropOver_, HostList(list), HostOwner(dragged),
                          HostOwner(target))
        .value_or(false);
}

UIComponentOwner* UIItemTouchExpandCallbackProxy::ChooseDropTarget(UIComponentOwner& dragged,
                                                                   Candidates& candidates, int curX,
                                                                   int curY) {
    LogInfo("UIItemTouchExpandCallbackProxy::ChooseDropTarget Start");
    HookCall call(PROXY, __func__);
    const jobject hostDragged = call.Require(HostOwner(dragged));
    const jobject hostCandidates = NewArrayList(call);
    for (const SharedDataPointer<UIComponentOwner>& candidate : candidates) {
        // An empty pointer is skipped before Get is used on it. Without a Java list there is
        // nothing to fill, so the candidates aren't looked up either.
        if (hostCandidates != nullptr && candidate) {
            // Releases the reference at once, since there may be many candidates.
            const JobjHolder hostCandidate(call.GetEnv(), call.Find(candidate.Get()));
            AddToArrayList(call, hostCandidates, hostCandidate.Get());
        }
    }
    const jobject hostCallback = call.Require(GetHost());
    // A call that fails and a host that picks no target both end as null here, and the caller gets
    // null for both.
    const jobject chosen =
        call.Call<jobject>(hostCallback, chooseDropTarget_, hostDragged, hostCandidates, curX, curY)
            .value_or(nullptr);
    if (chosen == nullptr) {
        LogInfo("UIItemTouchExpandCallbackProxy::ChooseDropTarget End");
        return nullptr;
    }
    return ReadOwner(call.GetEnv(), chosen);
}

bool UIItemTouchExpandCallbackProxy::OnMove(UIListComponent& list, UIComponentOwner& dragged,
                                            UIComponentOwner& target) {
    // If both the callback and the dragged owner are missing, this hook logs the callback, while
    // CanDropOver logs the owner.
    return CallHook<bool>(__func__, move_, HostList(list), HostOwner(dragged, AFTER_CALLBACK),
                          HostOwner(target, AFTER_CALLBACK))
        .value_or(false);
}

}  // namespace KIVO::QOR
