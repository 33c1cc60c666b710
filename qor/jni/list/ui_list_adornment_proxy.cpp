/*
 * Lets a host object draw below and above a list's items and set the space around each item. The
 * hooks check their native arguments, look up the host objects, copy the list's state into a Java
 * ListState and then call the host. The copying follows the table STATE_FIELDS, which pairs each
 * Java field with a UIState getter. GetItemOffsets also sends a Rect and reads it back after the
 * call. The ListState and the Rect belong to the proxy and are reused, so they must be filled
 * before the host is called.
 */
#include "qor/jni/list/ui_list_adornment_proxy.h"

#include <array>
#include <functional>

#include "base/logger.h"
#include "qor/list/ui_list_component.h"
#include "qor/list/ui_state.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/host/jni_exceptions.h"
#include "qorcoreui_adapter/jni/host_fields.h"
#include "qorcoreui_adapter/jni/host_values.h"

namespace KIVO::QOR {

namespace {

constexpr const char* PROXY = "UIListAdornmentProxy";  // in log lines
constexpr const char* TAKES_CANVAS_LIST_AND_STATE =
    "(Lkivo/qor/render/Canvas;Lkivo/qor/components/ListComponent;"
    "Lkivo/qor/components/listcomponent/ListState;)V";

/// A field of the host's ListState, and the function that copies its value from a UIState.
struct StateField {
    HostField field;
    // A plain function pointer, so that entries for getters of different types fit into one
    // constexpr array.
    void (*write)(JNIEnv* env, jobject hostState, jfieldID id, const UIState& state);
};

/// Copies what the getter `GET` of UIState returns to a host field, with the JNI function `SET`.
template <auto GET, auto SET>
void Write(JNIEnv* env, jobject hostState, jfieldID id, const UIState& state) {
    // GET and SET are pointers to member functions, so invoke takes the object to call them on as
    // its first argument. With SetIntField this amounts to env->SetIntField(hostState, id, value),
    // where value comes from the getter.
    std::invoke(SET, env, hostState, id, std::invoke(GET, state));
}

/// Describes the host's field `name`, which gets what the getter `GET` of UIState returns. The type
/// of the field is that of the getter.
template <auto GET>
constexpr StateField Field(const char* name) {
    using Value = std::invoke_result_t<decltype(GET), const UIState&>;
    if constexpr (std::is_same_v<Value, bool>) {
        return {{name, "Z"}, Write<GET, &JNIEnv::SetBooleanField>};
    } else if constexpr (std::is_same_v<Value, int>) {
        return {{name, "I"}, Write<GET, &JNIEnv::SetIntField>};
    } else {
        // Every return type other than exactly bool or int ends up here. A getter that is added to
        // the table must therefore return something that fits a Java long.
        return {{name, "J"}, Write<GET, &JNIEnv::SetLongField>};
    }
}

// To copy another value, add an entry here: g_stateFields takes its size, names and types from
// this array. A name must be spelled as in the Java class, and the Java field must have the type
// that follows from the getter.
constexpr std::array STATE_FIELDS = {
    Field<&UIState::GetTargetListScrollPosition>("targetScrollPosition"),
    Field<&UIState::GetPreviousLaidLayoutItemCount>("previousLaidLayoutItemCount"),
    Field<&UIState::GetDeletedNotLaidItemCountSincePreviousLayout>(
        "deletedNotLaidItemCountSincePreviousLayout"),
    Field<&UIState::GetLayoutStateStep>("layoutStateStep"),
    Field<&UIState::GetProviderItemCount>("listItemCount"),
    Field<&UIState::IsStructureChange>("isDateSetStructureModified"),
    Field<&UIState::IsInPreLayout>("isInPreLayout"),
    Field<&UIState::IsTrackOldChangeOwner>("trackOldChangeOwner"),
    Field<&UIState::IsListMeasuring>("isInListMeasuringState"),
    Field<&UIState::IsOperaSimpleAnimations>("isOperaSimpleAnimations"),
    Field<&UIState::IsOperaPredictiveAnimations>("willOperaPredictiveAnimations"),
    Field<&UIState::GetFocusedListItemPosition>("focusedListItemPosition"),
    Field<&UIState::GetFocusedListItemId>("focusedListItemId"),
    Field<&UIState::GetFocusedSubChildViewId>("focusedSubChildViewId"),
    Field<&UIState::GetSurplusScrollHorizontal>("surplusScrollHorizontal"),
    Field<&UIState::GetSurplusScrollVertical>("surplusScrollVertical"),
};

/// Finds the ids of these fields in the host's ListState.
constinit HostFields g_stateFields([] {
    // Runs at compile time, as constinit requires. The order of the table is kept, so the id at
    // index i belongs to the write function at index i.
    std::array<HostField, STATE_FIELDS.size()> fields{};
    for (size_t i = 0; i < fields.size(); ++i) {
        fields[i] = STATE_FIELDS[i].field;
    }
    return fields;
}());

}  // namespace

// `hostAdornment` serves only to find the methods. Later calls get the object from GetHost()
// instead. The ListState and the Rect outlive this call into the host, which a JNI local reference
// would not, so they are held in GlobalWrapper members.
UIListAdornmentProxy::UIListAdornmentProxy(const HostCall& host, jobject hostAdornment)
    : HostProxy(ToHandle<UIListAdornment>(this), {PROXY, "listAdornmentObj"}),
      uiStateObj_(host.New("kivo/qor/components/listcomponent/ListState", "()V")),
      uiRectObj_(host.New("kivo/qor/utils/Rect", "()V")),
      beforeDraw_(FindMethod(host.GetEnv(), hostAdornment, "beforeDrawCallback",
                             TAKES_CANVAS_LIST_AND_STATE)),
      afterDraw_(FindMethod(host.GetEnv(), hostAdornment, "afterDrawCallback",
                            TAKES_CANVAS_LIST_AND_STATE)),
      itemOffsets_(FindMethod(host.GetEnv(), hostAdornment, "getItemDeltas",
                              "(Lkivo/qor/utils/Rect;Lkivo/qor/components/Component;"
                              "Lkivo/qor/components/ListComponent;"
                              "Lkivo/qor/components/listcomponent/ListState;)V")) {
    LogInfo("UIListAdornmentProxy:%s constructor@@@@@@@@@@@@@.", __func__);
}

UIListAdornmentProxy::~UIListAdornmentProxy() {
    LogInfo("UIListAdornmentProxy:%s deconstruct #################.", __func__);
}

void UIListAdornmentProxy::OnDraw(CanvasHolder* canvas, UIListComponent* list,
                                  std::shared_ptr<UIState> state) {
    // `state` is a shared_ptr taken by value, so the UIState stays alive until Draw returns and a
    // plain pointer is enough. An empty one becomes null, which Draw checks.
    Draw(__func__, beforeDraw_, canvas, list, state.get());
}

void UIListAdornmentProxy::OnDrawOver(CanvasHolder* canvas, UIListComponent* list,
                                      std::shared_ptr<UIState> state) {
    Draw(__func__, afterDraw_, canvas, list, state.get());
}

void UIListAdornmentProxy::Draw(const char* hook, jmethodID method, CanvasHolder* canvas,
                                UIListComponent* list, const UIState* state) const {
    LogInfo("UIListAdornmentProxy:%s in.", hook);
    const auto require = [hook](const void* argument, const char* name) {
        if (argument == nullptr) {
            LogInfo("UIListAdornmentProxy:%s %s null.", hook, name);
        }
        return argument != nullptr;
    };
    // The tests stop at the first null argument. If the list and the canvas are both null, only
    // the list is logged.
    if (!require(list, "listComponent") || !require(canvas, "holder") || !require(state, "state")) {
        return;
    }
    HookCall call(PROXY, hook);
    const jobject hostCanvas = call.Require({canvas, "canvasObj"});
    const jobject hostList = call.Require({list, "listComponentObj"});
    const jobject adornment = call.Require(GetHost());
    // If one of the objects above is missing, this Require returns null too.
    if (const jobject hostState = call.Require(uiStateObj_.Get(), "uiStateObj_")) {
        // Comes after the check of all host objects and before the call, since the ListState still
        // holds the values of the previous call.
        FillUIStateJavaObject(call.GetEnv(), *state);
        call.Call(adornment, method, hostCanvas, hostList, hostState);
    }
}

void UIListAdornmentProxy::GetItemOffsets(UIAround* offsets, UIComponent* child,
                                          UIListComponent* list, std::shared_ptr<UIState> state) {
    LogInfo("UIListAdornmentProxy:%s in.", __func__);
    // All pointers are tested together, so the log doesn't tell which one was null.
    if (offsets == nullptr || child == nullptr || list == nullptr || state == nullptr) {
        LogInfo("UIListAdornmentProxy:%s params null.", __func__);
        return;
    }
    HookCall call(PROXY, __func__);
    const jobject hostList = call.Require({list, "listComponentObj"});
    const jobject hostChild = call.Require({child, "componetObj"});
    const jobject adornment = call.Require(GetHost());
    const jobject hostState = call.Require(uiStateObj_.Get(), "uiStateObj_");
    const jobject hostRect = call.Require(uiRectObj_.Get(), "uiRectObj_");
    // Nothing is written to the shared ListState or Rect unless every object above was found.
    if (!call.HasAllObjects()) {
        return;
    }
    // The Rect carries values both ways. If the offsets come in as 0, 0, 0, 0 and the host sets
    // only the bottom to 8, they are 0, 0, 0, 8 afterwards.
    FillUIRectJavaObject(call.GetEnv(), *offsets);
    FillUIStateJavaObject(call.GetEnv(), *state);
    if (call.Call(adornment, itemOffsets_, hostRect, hostChild, hostList, hostState)) {
        ConvertRectJavaObjectToNative(call.GetEnv(), *offsets, hostRect);
    }
}

void UIListAdornmentProxy::FillUIStateJavaObject(JNIEnv* env, const UIState& state) const {
    LogInfo("UIListAdornmentProxy:%s in.", __func__);
    decltype(g_stateFields)::Ids ids;
    // If the ids can't be found, no field is copied, and the caller goes on with what the
    // ListState already holds. The exception must be cleared, because most JNI functions must not
    // be called while one is pending.
    if (!g_stateFields.FindOf(env, uiStateObj_.Get(), ids)) {
        ClearHostException(env);
        return;
    }
    for (size_t i = 0; i < ids.size(); ++i) {
        STATE_FIELDS[i].write(env, uiStateObj_.Get(), ids[i], state);
    }
}

void UIListAdornmentProxy::FillUIRectJavaObject(JNIEnv* env, const UIAround& offsets) const {
    LogInfo("UIListAdornmentProxy:%s in.", __func__);
    // SkIRect stores the four edges in the order left, top, right, bottom, not a position and a
    // size.
    HostValues::WriteRect(env, uiRectObj_.Get(), PROXY,
                          SkIRect{offsets.left, offsets.top, offsets.right, offsets.bottom});
}

void UIListAdornmentProxy::ConvertRectJavaObjectToNative(JNIEnv* env, UIAround& offsets,
                                                         jobject hostRect) {
    LogInfo("UIListAdornmentProxy:%s in.", __func__);
    // Has no values until ReadRect succeeds, so it may be read only inside the branch below.
    // Otherwise `offsets` stays as it is.
    SkIRect rect;
    if (HostValues::ReadRect(env, hostRect, PROXY, rect)) {
        offsets = {rect.fLeft, rect.fTop, rect.fRight, rect.fBottom};
    }
}

}  // namespace KIVO::QOR
