/*
 * Reports what happens in a native list to its host ListComponent, in two ways. The overridden
 * hooks call methods of the host list itself, while the callbacks that the constructor adds call
 * listeners stored in fields of the host list. HostMembers holds the ids for both ways and is
 * shared by all lists. A callback carries the handle of its list and reads the listener's field at
 * each event, so a listener that is set or replaced later is used from the next event on.
 */
#include "qor/jni/list/ui_list_component_proxy.h"

#include <string>

#include "base/logger.h"
#include "qor/jni/list/host_list_values.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qorcoreui_adapter/host/jni_exceptions.h"

namespace KIVO::QOR {

namespace {

constexpr const char* PROXY = "UIListComponentProxy";  // in log lines
constexpr const char* HOST_CLASS = "kivo/qor/components/ListComponent";
constexpr const char* TAKES_COMPONENT = "(Lkivo/qor/components/Component;)V";

// A class that isn't found leaves a Java exception pending. It is cleared here, so that later JNI
// calls can go on, and the caller gets null.
jclass FindClass(JNIEnv* env, const char* path) {
    const jclass type = env->FindClass(path);
    return ClearHostException(env) ? nullptr : type;
}

/// A method of the listener that a host list holds in a field.
class ListenerMethod {
public:
    /// `interface` is the name of an interface that is nested in the host's ListComponent.
    ListenerMethod(JNIEnv* env, jclass listClass, const char* field, const char* interface,
                   const char* name, const char* signature) {
        // For OnFlingListener the path is kivo/qor/components/ListComponent$OnFlingListener, since
        // JNI joins a nested type to its outer class with a dollar sign. As the type of a field,
        // the same path needs an L before it and a semicolon after it.
        const std::string path = std::string(HOST_CLASS).append("$").append(interface);
        method_ = FindMethod(env, FindClass(env, path.c_str()), name, signature);
        if (listClass != nullptr) {
            // GetFieldID needs a class, so the lookup is skipped without one. If it fails, field_
            // is null and the exception it raised is cleared.
            field_ = env->GetFieldID(listClass, field, std::string("L").append(path + ';').c_str());
            ClearHostException(env);
        }
    }

    /// Calls the listener, if there is one, with a component or an owner.
    void Notify(jlong list, const RequiredObject& item) const {
        HookCall call(PROXY, LOGGED_NAME);
        // The item is looked up only after a listener was found. A list without a listener does no
        // further work.
        if (const jobject listener = FindListener(call, list)) {
            call.Call(listener, method_, call.Require(item));
        }
    }

    /// Calls the listener and returns its result. Returns false if there is no listener.
    bool Ask(jlong list, int velocityX, int velocityY) const {
        HookCall call(PROXY, LOGGED_NAME);
        return call.Call<bool>(FindListener(call, list), method_, velocityX, velocityY)
            .value_or(false);
    }

private:
    /// Log lines give this as the name of all these callbacks.
    static constexpr const char* LOGGED_NAME = "operator()";

    jobject FindListener(HookCall& call, jlong list) const {
        const jobject hostList = call.Require({list, "containObj"});
        // Gives null if the host list is missing, if the field wasn't found or if no listener is
        // set. Callers treat these cases alike.
        return hostList != nullptr && field_ != nullptr ? call->GetObjectField(hostList, field_)
                                                        : nullptr;
    }

    // Both ids are plain values that don't depend on a list or on HostMembers, so a callback can
    // keep a copy of this object.
    jfieldID field_ = nullptr;
    jmethodID method_ = nullptr;
};

}  // namespace

struct UIListComponentProxy::HostMembers {
    static const HostMembers& Get(JNIEnv* env) {
        // A local static is set up once, even if several threads arrive together. It uses the
        // `env` of the first caller but doesn't store it, since a JNIEnv is valid only in its own
        // thread. Ids that weren't found stay null, as the lookup isn't repeated.
        static const HostMembers members(env, FindClass(env, HOST_CLASS));
        return members;
    }

    // The ids come from the ListComponent class, not from one object. They are valid for objects
    // of its subclasses too, so one set serves all host lists.
    HostMembers(JNIEnv* env, jclass listClass)
        : bound(FindMethod(env, listClass, "onComponentBoundToWindow", TAKES_COMPONENT)),
          unbound(FindMethod(env, listClass, "onComponentUnboundFromWindow", TAKES_COMPONENT)),
          bounceStart(FindMethod(env, listClass, "onBounceBackStart", "(II)V")),
          bounceChange(FindMethod(env, listClass, "onBounceBackChange", "(II)V")),
          bounceEnd(FindMethod(env, listClass, "onBounceBackEnd", "(II)V")),
          boundListener(FindBoundStatusMethod(env, listClass, "onChildComponentBoundToWindow")),
          unboundListener(
              FindBoundStatusMethod(env, listClass, "onChildComponentUnboundFromWindow")),
          recycledListener(env, listClass, "mCachePolicyListener", "CachePolicyListener",
                           "onCachePolicy", TAKES_COMPONENT_OWNER),
          flingListener(env, listClass, "mOnFlingListener", "OnFlingListener", "onFlingDetected",
                        "(II)Z") {}

    // Both listener methods belong to the same interface and are called on the same field. Only
    // the name of the method differs.
    static ListenerMethod FindBoundStatusMethod(JNIEnv* env, jclass listClass, const char* name) {
        return ListenerMethod(env, listClass, "mOnComponentBoundStatusChangeListener",
                              "OnComponentBoundStatusChangeListener", name, TAKES_COMPONENT);
    }

    // Methods of the host's list itself.
    jmethodID bound, unbound, bounceStart, bounceChange, bounceEnd;
    // Methods of the listeners that are set on the host's list.
    ListenerMethod boundListener, unboundListener, recycledListener, flingListener;
};

// The callback groups and members_ are ready before the body runs, as the Init functions need
// both: they copy ids from members_ and put functions into the groups.
UIListComponentProxy::UIListComponentProxy(JNIEnv* env)
    : HostProxy(ToHandle(this), {PROXY, "jobjectLocal"}), members_(HostMembers::Get(env)) {
    InitOnChildBoundStatusChangeCallback();
    InitOnCachePolicyCallback();
    InitOnFlingCallback();
}

UIListComponentProxy::~UIListComponentProxy() {
    LogInfo("UIListComponentProxy:%s deconstructor##############", __func__);
}

// Listeners. --------------------------------------------------------------------------------------
// The destructor of UIListComponent may still call these callbacks. The members of this class are
// gone by then, so the callbacks capture copies instead of `this`.

void UIListComponentProxy::InitOnChildBoundStatusChangeCallback() {
    LogInfo("UIListComponentProxy:%s in.", __func__);
    LogInfo("UIListComponentProxy:%s init onChildBoundStateChangeCallbacks_.", __func__);
    const jlong list = ToHandle(this);
    // The lambdas below may use only local variables. If they named a member such as members_, [=]
    // would capture `this` without a warning sign in the code.
    const ListenerMethod bound = members_.boundListener;
    const ListenerMethod unbound = members_.unboundListener;
    onChildBoundStateChangeCallbacks_->onBound = [=](UIComponent* child) {
        bound.Notify(list, {child, "component"});
    };
    onChildBoundStateChangeCallbacks_->onUnbound = [=](UIComponent* child) {
        unbound.Notify(list, {child, "component"});
    };
    // Must come after both functions are set, because the list copies them when the group is
    // added.
    AddOnChildBoundStateChangeCallback(onChildBoundStateChangeCallbacks_);
}

void UIListComponentProxy::InitOnCachePolicyCallback() {
    LogInfo("UIListComponentProxy:%s in.", __func__);
    LogInfo("UIListComponentProxy:%s init onCachePolicyCallbacks_.", __func__);
    const jlong list = ToHandle(this);
    const ListenerMethod method = members_.recycledListener;
    onCachePolicyCallbacks_->onRecycled = [=](UIComponentOwner* owner) {
        method.Notify(list, {owner, "voObj"});
    };
    AddCachePolicyCallback(onCachePolicyCallbacks_);
}

void UIListComponentProxy::InitOnFlingCallback() {
    LogInfo("UIListComponentProxy:%s in.", __func__);
    LogInfo("UIListComponentProxy:%s init onFlingCallbacks_", __func__);
    const jlong list = ToHandle(this);
    const ListenerMethod method = members_.flingListener;
    onFlingCallbacks_->onFling = [=](int velocityX, int velocityY) {
        LogDebug("UIListComponentProxy::InitOnFlingCallback onFlingCallBack %d,%d", velocityX,
                 velocityY);
        // The listener's answer goes back to the list. It is false if there is no listener.
        return method.Ask(list, velocityX, velocityY);
    };
    AddOnFlingCallback(onFlingCallbacks_);
}

// Hooks. ------------------------------------------------------------------------------------------

void UIListComponentProxy::OnChildBoundToWindow(UIComponent* child) {
    // Reaches only the host list's own method. The listener for the same event is called through
    // the onBound callback.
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

// CallHook would pass the looked-up `list` on as an argument, but these Java methods take only two
// ints. So the steps are written out here.
void UIListComponentProxy::ReportBounce(const char* hook, jmethodID method, UIComponent* list,
                                        int x, int y) const {
    HookCall call(PROXY, hook);
    const jobject hostList = call.Require(GetHost());
    // The method does not take `list`. It is still called only if `list` has a host object.
    call.Require({list, "component"});
    call.Call(hostList, method, x, y);
}

}  // namespace KIVO::QOR
