#include "qor/jni/list/ui_list_component_proxy.h"

#include <string>

#include "base/logger.h"
#include "qor/jni/list/host_list_values.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qorcoreui_adapter/host/jni_exceptions.h"

namespace KIVO::QOR {

namespace {

constexpr const char* PROXY = "UIListComponentProxy";
constexpr const char* HOST_CLASS = "kivo/qor/components/ListComponent";
constexpr const char* TAKES_COMPONENT = "(Lkivo/qor/components/Component;)V";

jclass FindClass(JNIEnv* env, const char* path) {
    const jclass type = env->FindClass(path);
    return ClearHostException(env) ? nullptr : type;
}

/// A method of the listener that a host list holds in a field.
class ListenerMethod {
public:
    /// The interface is one of those nested in the host class.
    ListenerMethod(JNIEnv* env, jclass list, const char* field, const char* interface,
                   const char* name, const char* signature) {
        const std::string path = std::string(HOST_CLASS).append("$").append(interface);
        method_ = FindMethod(env, FindClass(env, path.c_str()), name, signature);
        if (list != nullptr) {
            field_ = env->GetFieldID(list, field, std::string("L").append(path + ';').c_str());
            ClearHostException(env);
        }
    }

    /// Tells the listener, if there is one, of an item or an owner.
    void Tell(jlong list, const RequiredObject& subject) const {
        HookCall call(PROXY, LOGGED_NAME);
        if (const jobject listener = FindListener(call, list)) {
            call.Call(listener, method_, call.Require(subject));
        }
    }

    /// False without a listener.
    bool Ask(jlong list, int x, int y) const {
        HookCall call(PROXY, LOGGED_NAME);
        return call.Call<bool>(FindListener(call, list), method_, x, y).value_or(false);
    }

private:
    static constexpr const char* LOGGED_NAME = "operator()";

    jobject FindListener(HookCall& call, jlong key) const {
        const jobject list = call.Require({key, "containObj"});
        return list != nullptr && field_ != nullptr ? call->GetObjectField(list, field_) : nullptr;
    }

    jfieldID field_ = nullptr;
    jmethodID method_ = nullptr;
};

}  // namespace

struct UIListComponentProxy::HostMembers {
    static const HostMembers& Get(JNIEnv* env) {
        static const HostMembers members(env, FindClass(env, HOST_CLASS));
        return members;
    }

    HostMembers(JNIEnv* env, jclass list)
        : bound(FindMethod(env, list, "onComponentBoundToWindow", TAKES_COMPONENT)),
          unbound(FindMethod(env, list, "onComponentUnboundFromWindow", TAKES_COMPONENT)),
          bounceStart(FindMethod(env, list, "onBounceBackStart", "(II)V")),
          bounceChange(FindMethod(env, list, "onBounceBackChange", "(II)V")),
          bounceEnd(FindMethod(env, list, "onBounceBackEnd", "(II)V")),
          childBound(BoundStatus(env, list, "onChildComponentBoundToWindow")),
          childUnbound(BoundStatus(env, list, "onChildComponentUnboundFromWindow")),
          cachePolicy(env, list, "mCachePolicyListener", "CachePolicyListener", "onCachePolicy",
                      TAKES_OWNER),
          fling(env, list, "mOnFlingListener", "OnFlingListener", "onFlingDetected", "(II)Z") {}

    static ListenerMethod BoundStatus(JNIEnv* env, jclass list, const char* name) {
        return ListenerMethod(env, list, "mOnComponentBoundStatusChangeListener",
                              "OnComponentBoundStatusChangeListener", name, TAKES_COMPONENT);
    }

    jmethodID bound, unbound, bounceStart, bounceChange, bounceEnd;
    ListenerMethod childBound, childUnbound, cachePolicy, fling;
};

UIListComponentProxy::UIListComponentProxy(JNIEnv* env)
    : HostProxy(ToHandle(this), {PROXY, "jobjectLocal"}), members_(HostMembers::Get(env)) {
    InitOnChildBoundStatusChangeCallback();
    InitOnCachePolicyCallback();
    InitOnFlingCallback();
}

UIListComponentProxy::~UIListComponentProxy() {
    LogInfo("UIListComponentProxy:%s deconstructor##############", __func__);
}

// The listeners. Their functions outlive this part of the object, and use nothing of it. ----------

void UIListComponentProxy::InitOnChildBoundStatusChangeCallback() {
    LogInfo("UIListComponentProxy:%s in.", __func__);
    LogInfo("UIListComponentProxy:%s init onChildBoundStateChangeCallbacks_.", __func__);
    const auto tell = [list = ToHandle(this)](ListenerMethod method) {
        return [=](UIComponent* child) { method.Tell(list, {child, "component"}); };
    };
    onChildBoundStateChangeCallbacks_->onBound = tell(members_.childBound);
    onChildBoundStateChangeCallbacks_->onUnbound = tell(members_.childUnbound);
    AddOnChildBoundStateChangeCallback(onChildBoundStateChangeCallbacks_);
}

void UIListComponentProxy::InitOnCachePolicyCallback() {
    LogInfo("UIListComponentProxy:%s in.", __func__);
    LogInfo("UIListComponentProxy:%s init onCachePolicyCallbacks_.", __func__);
    const jlong list = ToHandle(this);
    const ListenerMethod method = members_.cachePolicy;
    onCachePolicyCallbacks_->onRecycled = [=](UIComponentOwner* owner) {
        method.Tell(list, {owner, "voObj"});
    };
    AddCachePolicyCallback(onCachePolicyCallbacks_);
}

void UIListComponentProxy::InitOnFlingCallback() {
    LogInfo("UIListComponentProxy:%s in.", __func__);
    LogInfo("UIListComponentProxy:%s init onFlingCallbacks_", __func__);
    onFlingCallbacks_->onFling = [list = ToHandle(this), method = members_.fling](int x, int y) {
        LogDebug("UIListComponentProxy::InitOnFlingCallback onFlingCallBack %d,%d", x, y);
        return method.Ask(list, x, y);
    };
    AddOnFlingCallback(onFlingCallbacks_);
}

// The hooks. --------------------------------------------------------------------------------------

void UIListComponentProxy::OnChildBoundToWindow(UIComponent* child) {
    CallHook(__func__, members_.bound, RequiredObject(child, "component"));
}

void UIListComponentProxy::OnChildUnboundFromWindow(UIComponent* child) {
    CallHook(__func__, members_.unbound, RequiredObject(child, "component"));
}

void UIListComponentProxy::OnBounceBackStart(UIComponent* list, int x, int y) {
    ReportBounce(__func__, members_.bounceStart, list, x, y);
}

void UIListComponentProxy::OnBounceBackChange(UIComponent* list, int x, int y) {
    ReportBounce(__func__, members_.bounceChange, list, x, y);
}

void UIListComponentProxy::OnBounceBackEnd(UIComponent* list, int x, int y) {
    ReportBounce(__func__, members_.bounceEnd, list, x, y);
}

void UIListComponentProxy::ReportBounce(const char* hook, jmethodID method, UIComponent* list,
                                        int x, int y) const {
    HookCall call(PROXY, hook);
    const jobject hostList = call.Require(GetHost());
    call.Require({list, "component"});
    call.Call(hostList, method, x, y);
}

}  // namespace KIVO::QOR
