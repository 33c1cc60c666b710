/*
 * Makes a host object the data provider of a native list: it supplies the number, types and ids of
 * the items, creates and binds their owners, and is told when owners are recycled or attached. The
 * constructor looks up all method ids. Most hooks then need a single CallHook. Creating an owner
 * and binding with payloads use HookCall directly, because one must turn a Java result into a
 * native pointer and the other must build a Java list. Notices about one owner or list share
 * NotifyHost.
 */
#include "qor/jni/list/ui_list_provider_proxy.h"

#include "base/logger.h"
#include "qor/component/ui_component_container.h"
#include "qor/jni/list/host_list_values.h"
#include "qor/list/recycle/ui_component_owner.h"

namespace KIVO::QOR {

namespace {

constexpr const char* PROXY = "UIListProviderProxy";  // in log lines
/// The name of a missing owner in log lines. NotifyHost also uses it for a missing list.
constexpr const char* OWNER = "voObj";
constexpr const char* TAKES_LIST = "(Lkivo/qor/components/ListComponent;)V";

}  // namespace

UIListProviderProxy::UIListProviderProxy(JNIEnv* env, jobject hostProvider)
    : HostProxy(ToHandle<UIProvider>(this), {PROXY, "providerObj"}) {
    LogInfo("UIListProviderProxy:%s constructor@@@@@@@@@@@@@@@@@@.", __func__);
    // Null arguments are logged, but the proxy is still built.
    if (env == nullptr || hostProvider == nullptr) {
        LogInfo("UIListProviderProxy:%s env or javaProvider null ", __func__);
    }
    // Covers a null `env` for all lookups below, which then give null ids.
    const auto find = [=](const char* name, const char* signature) {
        return env != nullptr ? FindMethod(env, hostProvider, name, signature) : nullptr;
    };
    count_ = find("getItemNumber", "()I");
    viewType_ = find("getItemComponentType", "(I)I");
    id_ = find("getComponentId", "(I)J");
    create_ = find("onCreateComponentOwnerIn",
                   "(Lkivo/qor/components/ListComponent;I)"
                   "Lkivo/qor/components/listcomponent/ComponentOwner;");
    bind_ = find("onBindComponentOwner", "(Lkivo/qor/components/listcomponent/ComponentOwner;I)V");
    // A separate Java method with its own name, not an overload of the one above. The version of
    // OnBindComponentOwner with payloads calls it.
    bindWithPayloads_ =
        find("callOnBindComponentOwner",
             "(Lkivo/qor/components/listcomponent/ComponentOwner;ILjava/util/List;)V");
    toPool_ = find("onComponentOwnerToCachePool", TAKES_COMPONENT_OWNER);
    hold_ = find("holdComponentOwner", TAKES_COMPONENT_OWNER);
    release_ = find("releaseComponentOwner", TAKES_COMPONENT_OWNER);
    releaseAll_ = find("releaseAllComponentOwner", "()V");
    boundToWindow_ = find("onComponentBoundToWindow", TAKES_COMPONENT_OWNER);
    unboundFromWindow_ = find("onComponentUnboundFromWindow", TAKES_COMPONENT_OWNER);
    boundToList_ = find("onBoundToListComponent", TAKES_LIST);
    unboundFromList_ = find("onUnboundFromListComponent", TAKES_LIST);
}

UIListProviderProxy::~UIListProviderProxy() {
    LogInfo("UIListProviderProxy:%s deconstructor################.", __func__);
}

// Items. ------------------------------------------------------------------------------------------

int UIListProviderProxy::GetItemCount() {
    LogInfo("UIListProviderProxy:%s in.", __func__);
    // The count is logged only if the host gave one. This tells a real 0 in the log from the 0
    // that stands in for a failed call.
    const std::optional<jint> count = CallHook<jint>(__func__, count_);
    if (count) {
        LogInfo("UIListProviderProxy:%s count=%d", __func__, *count);
    }
    return count.value_or(0);
}

int UIListProviderProxy::GetItemViewType(int position) {
    LogInfo("UIListProviderProxy:%s in.", __func__);
    return CallHook<jint>(__func__, viewType_, position).value_or(0);
}

int64_t UIListProviderProxy::GetItemId(int position) {
    // The descriptor of this method ends in J, a Java long, so the result is read as a 64-bit
    // jlong. Without a result, the item counts as having no id.
    return CallHook<jlong>(__func__, id_, position).value_or(UIComponentOwner::NO_ID);
}

// Creating and binding owners. --------------------------------------------------------------------

UIComponentOwner* UIListProviderProxy::OnCreateComponentOwner(UIComponentContainer& parent,
                                                              int viewType) {
    LogInfo("UIListProviderProxy:%s", __func__);
    HookCall call(PROXY, __func__);
    // The list is looked up before the provider, so it is the first to be found missing if both
    // are.
    const jobject list = call.Require({&parent, "containObj"});
    const jobject hostOwner =
        call.Call<jobject>(call.Require(GetHost()), create_, list, viewType).value_or(nullptr);
    // The host returns a Java owner that holds the handle of its native owner. Require catches a
    // null result, then the handle is read and turned back into a pointer. A handle is a plain
    // integer, so the compiler can't check that it really belongs to a UIComponentOwner.
    return FromHandle<UIComponentOwner>(
        ReadNativePtr(call.GetEnv(), call.Require(hostOwner, "jobj")));
}

void UIListProviderProxy::OnBindComponentOwner(UIComponentOwner& owner, int position) {
    LogInfo("UIListProviderProxy:%s", __func__);
    // If both the owner and the provider are missing, tools expect the log to name the owner.
    CallHook(__func__, bind_, RequiredObject(&owner, OWNER, RequiredObject::BEFORE_HOST_OBJECT),
             position);
}

void UIListProviderProxy::OnBindComponentOwner(UIComponentOwner& owner, int position,
                                               const std::vector<int64_t>& payloads) {
    LogInfo("UIListProviderProxy:%s", __func__);
    HookCall call(PROXY, __func__);
    const jobject hostOwner = call.Require({&owner, OWNER});
    const jobject provider = call.Require(GetHost());
    // Without payloads the host gets an empty list, not null. The payloads keep their order.
    const jobject hostPayloads = NewArrayList(call);
    for (const jlong payload : payloads) {
        // A Java list can hold only objects, so each number is added as a boxed value, not as a
        // plain long.
        AddToArrayList(call, hostPayloads, payload);
    }
    call.Call(provider, bindWithPayloads_, hostOwner, position, hostPayloads);
}

// Recycling and attachment. -----------------------------------------------------------------------

void UIListProviderProxy::HoldComponentOwner(UIComponentOwner& owner) {
    CallHook(__func__, hold_, RequiredObject(&owner, OWNER));
}

void UIListProviderProxy::ReleaseComponentOwner(UIComponentOwner& owner) {
    CallHook(__func__, release_, RequiredObject(&owner, OWNER));
}

void UIListProviderProxy::ReleaseAllComponentOwner() {
    // Takes no owner, so the provider is the only host object this call needs.
    CallHook(__func__, releaseAll_);
}

void UIListProviderProxy::OnComponentOwnerToCachePool(UIComponentOwner& owner) {
    NotifyHost(__func__, toPool_, ToHandle(&owner));
}

void UIListProviderProxy::OnViewBoundToWindow(UIComponentOwner& owner) {
    NotifyHost(__func__, boundToWindow_, ToHandle(&owner));
}

void UIListProviderProxy::OnViewUnboundFromWindow(UIComponentOwner& owner) {
    NotifyHost(__func__, unboundFromWindow_, ToHandle(&owner));
}

void UIListProviderProxy::OnBoundToListContainer(UIComponentContainer& list) {
    // The handle hides whether it stands for an owner or a list. The method id passed with it must
    // be one that takes a list here, and one that takes an owner in the hooks above.
    NotifyHost(__func__, boundToList_, ToHandle(&list));
}

void UIListProviderProxy::OnUnboundFromListContainer(UIComponentContainer& list) {
    NotifyHost(__func__, unboundFromList_, ToHandle(&list));
}

// Takes a handle instead of a pointer, so that owners and lists, which have unrelated parameter
// types in the hooks, can share this function.
void UIListProviderProxy::NotifyHost(const char* hook, jmethodID method, jlong ownerOrList) const {
    LogInfo("UIListProviderProxy:%s in", hook);
    CallHook(hook, method, RequiredObject(ownerOrList, OWNER));
}

}  // namespace KIVO::QOR
