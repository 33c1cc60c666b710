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

// The next functions return a list or an owner as an argument for CallHook. Whether it is looked up
// before or after the host callback only decides which missing object is logged.

RequiredObject HostList(UIListComponent& list) {
    return {&list, "listObj", RequiredObject::LOOK_UP_BEFORE_TARGET};
}

RequiredObject HostOwner(UIComponentOwner& owner,
                         RequiredObject::LookupOrder when = RequiredObject::LOOK_UP_BEFORE_TARGET) {
    return {&owner, "ownerObj", when};
}

}  // namespace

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

bool UIItemTouchExpandCallbackProxy::CanDropOver(UIListComponent& list, UIComponentOwner& current,
                                                 UIComponentOwner& target) {
    return CallHook<bool>(__func__, canDropOver_, HostList(list), HostOwner(current),
                          HostOwner(target))
        .value_or(false);
}

UIComponentOwner* UIItemTouchExpandCallbackProxy::ChooseDropTarget(UIComponentOwner& selected,
                                                                   Candidates& candidates, int curX,
                                                                   int curY) {
    LogInfo("UIItemTouchExpandCallbackProxy::ChooseDropTarget Start");
    HookCall call(PROXY, __func__);
    const jobject dragged = call.Require(HostOwner(selected));
    const jobject targets = NewArrayList(call);
    for (const SharedDataPointer<UIComponentOwner>& candidate : candidates) {
        if (targets != nullptr && candidate) {
            const JobjHolder target(call.GetEnv(), call.Find(candidate.Get()));
            AddToArrayList(call, targets, target.Get());
        }
    }
    const jobject chosen =
        call.Call<jobject>(call.Require(GetHost()), chooseDropTarget_, dragged, targets, curX, curY)
            .value_or(nullptr);
    if (chosen == nullptr) {
        LogInfo("UIItemTouchExpandCallbackProxy::ChooseDropTarget End");
        return nullptr;
    }
    return ReadOwner(call.GetEnv(), chosen);
}

bool UIItemTouchExpandCallbackProxy::OnMove(UIListComponent& list, UIComponentOwner& from,
                                            UIComponentOwner& target) {
    return CallHook<bool>(__func__, move_, HostList(list),
                          HostOwner(from, RequiredObject::LOOK_UP_AFTER_TARGET),
                          HostOwner(target, RequiredObject::LOOK_UP_AFTER_TARGET))
        .value_or(false);
}

}  // namespace KIVO::QOR
