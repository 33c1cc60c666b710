#include "qor/jni/list/ui_item_touch_expand_callback_proxy.h"

#include "base/logger.h"
#include "qor/jni/list/host_list_values.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/ui_list_component.h"
#include "qorcoreui_adapter/host/jobj_holder.h"

namespace KIVO::QOR {

namespace {

constexpr const char* PROXY = "UIItemTouchExpandCallbackProxy";
constexpr const char* TAKES_OWNER_AND_INT =
    "(Lkivo/qor/components/listcomponent/ComponentOwner;I)V";
constexpr const char* JUDGES_TWO_OWNERS =
    "(Lkivo/qor/components/ListComponent;Lkivo/qor/components/listcomponent/ComponentOwner;"
    "Lkivo/qor/components/listcomponent/ComponentOwner;)Z";
constexpr const char* CHOOSES_OWNER =
    "(Lkivo/qor/components/listcomponent/ComponentOwner;Ljava/util/List;II)"
    "Lkivo/qor/components/listcomponent/ComponentOwner;";

RequiredObject ListOf(UIListComponent& list) {
    return {&list, "listObj", RequiredObject::LOOK_UP_BEFORE_TARGET};
}

RequiredObject OwnerOf(UIComponentOwner& owner,
                       RequiredObject::LookupOrder turn = RequiredObject::LOOK_UP_BEFORE_TARGET) {
    return {&owner, "ownerObj", turn};
}

}  // namespace

UIItemTouchExpandCallbackProxy::UIItemTouchExpandCallbackProxy(JNIEnv* env, jobject hostCallback,
                                                               int dragDirections,
                                                               int swipeDirections)
    : UIItemTouchExpandBaseCallback(dragDirections, swipeDirections),
      HostProxy(ToHandle(this), {PROXY, "callbackObj"}),
      selected_(FindMethod(env, hostCallback, "onSelectedItemUpdated", TAKES_OWNER_AND_INT)),
      swiped_(FindMethod(env, hostCallback, "onSwipeDetected", TAKES_OWNER_AND_INT)),
      canDropOver_(FindMethod(env, hostCallback, "getCanPutOnTop", JUDGES_TWO_OWNERS)),
      chooseDropTarget_(FindMethod(env, hostCallback, "selectDropObjective", CHOOSES_OWNER)),
      move_(FindMethod(env, hostCallback, "onMove", JUDGES_TWO_OWNERS)) {}

void UIItemTouchExpandCallbackProxy::OnSelectedChanged(UIComponentOwner& item, int touchState) {
    CallHook(__func__, selected_, OwnerOf(item), touchState);
}

void UIItemTouchExpandCallbackProxy::OnSwiped(UIComponentOwner& item, int direction) {
    CallHook(__func__, swiped_, OwnerOf(item), direction);
}

bool UIItemTouchExpandCallbackProxy::CanDropOver(UIListComponent& list, UIComponentOwner& current,
                                                 UIComponentOwner& target) {
    return CallHook<bool>(__func__, canDropOver_, ListOf(list), OwnerOf(current), OwnerOf(target))
        .value_or(false);
}

UIComponentOwner* UIItemTouchExpandCallbackProxy::ChooseDropTarget(UIComponentOwner& selected,
                                                                   Candidates& candidates, int curX,
                                                                   int curY) {
    LogInfo("UIItemTouchExpandCallbackProxy::ChooseDropTarget Start");
    HookCall call(PROXY, __func__);
    const jobject dragged = call.Require(OwnerOf(selected));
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
    return CallHook<bool>(__func__, move_, ListOf(list),
                          OwnerOf(from, RequiredObject::LOOK_UP_AFTER_TARGET),
                          OwnerOf(target, RequiredObject::LOOK_UP_AFTER_TARGET))
        .value_or(false);
}

}  // namespace KIVO::QOR
