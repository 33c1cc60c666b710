// Lifetime, identity, the tree and the scene.

#include "qor/component/ui_component.h"

#include <cstdio>

#include "base/logger.h"
#include "qor/component/background_changed_callback.h"
#include "qor/component/input_state.h"
#include "qor/component/ui_component_container.h"
#include "qor/component/ui_component_tree_observer.h"
#include "qor/component/ui_relief.h"
#include "qor/component/ui_scene_manager.h"
#include "qor/component/window_scene_manager.h"
#include "qor/event/scene_event_manager.h"
#include "qor/gesture/gesture_detector.h"
#include "qorcoreui_adapter/host/jni_exceptions.h"

namespace KIVO::QOR {

uint64_t UIComponent::frames_ = 0;

UIComponent::UIComponent() {
    layoutConfig_ = std::make_unique<UILayoutConfig>(MATCH_CONTENT, MATCH_CONTENT);
    gestureDetector_ = std::make_shared<GestureDetector>();

    // Both groups are members of this object, so the layer tree must not delete them.
    layerGroup_.deletedWithParent = false;
    contentGroup_.deletedWithParent = false;
    contentGroup_.slot = LAYER_SLOT_CONTENT;
    layerGroup_.AddChild(contentGroup_);
    SetClipEnabled(true);
}

UIComponent::~UIComponent() {
    // Set before anything else, because the steps below lead to code that checks it:
    // RemoveFromScene, for one, then stores no root for a later focus request.
    destroying_ = true;
    LogDebug("UIComponent dtor %s, this= %p", GetDescription(), static_cast<void*>(this));
    if (parent_ != nullptr) {
        LogDebug("Parent %s", parent_->GetDescription());
        parent_->RemoveComponent(this);
    }
    if (disappearingFrom_ != nullptr) {
        disappearingFrom_->ClearDisappearingComponent(this);
    }
    // Does nothing if the component has already left its scene on the way out of its parent. The
    // qualified name spells out that no override of a subclass runs here.
    UIComponent::RemoveFromScene();
    AbandonDragAndDrop();

    backgroundChanged_.reset();  // takes this callback off the background
    gestureDetector_->Dispose();
    RemoveScrollBars();
    RemoveDragAndDrop();
    focusDecorations_.Reset();
    treeObserver_.Reset();
    // Cleared last, so that weak links still reach the component while the steps above run their
    // callbacks.
    self_.Clear();
}

void UIComponent::SetId(int id) {
    userId_ = id;
    // An empty description is the sign for GetDescription to build the text again.
    description_.clear();
}

void UIComponent::SetClassName(const char* name) {
    className_ = name;
    description_.clear();
}

const char* UIComponent::GetDescription() const {
    if (description_.empty()) {
        // Uses the stored className_ and not the virtual GetClassName, so that the log line of the
        // destructor still names the subclass.
        description_ = std::string("[") + className_ + " ID(" + std::to_string(GetUniqueId()) +
                       ") Id(" + std::to_string(userId_) + ")]";
    }
    return description_.c_str();
}

std::string UIComponent::GetTraceName() const {
    return GetClassName() + (userId_ != -1 ? " " + std::to_string(userId_) : "");
}

// The tree. ---------------------------------------------------------------------------------------

void UIComponent::SetParent(UIComponentContainer* parent) {
    // On a refusal, the old parent and the visibility stay as they are.
    if (!CheckSingleParent(/*throwException=*/true, parent)) {
        return;
    }
    parent_ = parent;
    // Visibility is passed down one level at a time: the parent's own setting and what the parent
    // knows of its ancestors are enough. Under an INVISIBLE parent this is false, even if all
    // others above are VISIBLE.
    SetVisibilityOfTree(parent == nullptr ||
                        (parent->GetVisibility() == VISIBLE && parent->AreAncestorsVisible()));
}

bool UIComponent::CheckSingleParent(bool throwException, UIComponentContainer* newParent) const {
    // Leaving a parent, and being added again to the same one, are always allowed. To move to
    // another parent, a component first has to be released with SetParent(nullptr).
    if (parent_ == nullptr || newParent == nullptr || newParent == parent_) {
        return true;
    }
    char message[96];
    std::snprintf(message, sizeof(message),
                  "component %p being added, but it already has a parent!",
                  static_cast<const void*>(this));
    LogError("%s %s", "CheckSingleParent", message);
    if (throwException) {
        JniThrowQorException("java/lang/IllegalArgumentException", message);
    }
    return false;
}

bool UIComponent::IsDescendantOf(const UIComponent* ancestor) const {
    for (const UIComponent* above = parent_; above != nullptr; above = above->parent_) {
        if (above == ancestor) {
            return true;
        }
    }
    return false;
}

bool UIComponent::IsRoot() const {
    // Outside a scene GetSceneRoot returns null, so a detached component without a parent is no
    // root.
    return parent_ == nullptr && GetSceneRoot() == this;
}

UIComponentTreeObserver* UIComponent::GetTreeObserver() {
    // Edit creates the observer on first use, so the pointer is never null.
    return &treeObserver_.Edit();
}

// Joining and leaving a scene. --------------------------------------------------------------------

void UIComponent::AddToScene(UISceneManager* manager) {
    if (manager == nullptr) {
        LogError("UIComponent::AddToScene manager is null");
        return;
    }
    layerGroup_.AddToScene();
    AfterAddToScene(manager);
}

void UIComponent::AfterAddToScene(UISceneManager* manager) {
    if (manager == nullptr) {
        LogError("UIComponent::AfterAddToScene manager is null");
        return;
    }
    // A root or a recycled child can join a scene without having left the one before.
    if (sceneManager_ != nullptr && sceneManager_ != manager) {
        // Both calls concern the old scene, so they have to come before sceneManager_ is
        // overwritten.
        UnsubscribeVoiceAndGestureEvents();
        sceneManager_->GetEventManager()->DelComponent(*this);
    }
    addedToScene_ = true;
    firstLayoutPending_ = true;
    attachPending_ = true;
    sceneManager_ = manager;
    // GetSceneRoot reads sceneManager_, which therefore has to be set by now. The root is skipped
    // because it is the source of the shared window manager.
    if (const UIComponent* root = GetSceneRoot(); root != nullptr && root != this) {
        windowSceneManager_ = root->windowSceneManager_;
    }
    manager->GetEventManager()->AddComponent(*this);
    SetUseDefaultFocusBorderEnabled();  // on devices that have a default border
    layerGroup_.SetComponentPositionChangeCallBack([this] { OnAbsPositionChange(); });
    // Asks windowSceneManager_, so this has to follow the copy from the root above.
    if (IsInSmartWindow()) {
        WriteState(STATE_FOCUS_BORDER_ENABLED, true);
    }
    ReSubscribeCachedEvents();  // for voice commands and body gestures
    // The argument counts only for a component without a parent. Any other takes over the value of
    // its parent.
    SetWindowFocused(/*focused=*/true);
    if (HasState(STATE_FOCUS_PENDING)) {
        RenewFocusRequest();
    }
}

void UIComponent::RemoveFromScene() {
    // Makes repeated calls harmless, and guarantees that sceneManager_ is set for the steps below.
    if (!addedToScene_) {
        return;
    }
    // Only a root stores the source of a drag and drop. If this is the root, that drag ends now.
    if (UIComponent* source = GetInputState().drag.source.Get()) {
        source->AbandonDragAndDrop();
        if (!addedToScene_) {
            return;  // a callback for the end of the drag has taken the root out of the scene
        }
    }
    // These three steps still need the scene, so they come before sceneManager_ is cleared.
    CancelPostedBarrierfreeEvent();
    UnsubscribeVoiceAndGestureEvents();
    sceneManager_->GetEventManager()->DelComponent(*this);
    if (attachedToWindow_ && IsFocusable() && !destroying_) {
        // The focus may be requested before the component is back. The request then waits in the
        // window of this root.
        EditInputState().lastRoot = GetSceneRoot();
    }
    // All fields are reset before the callbacks run, so a callback sees a component outside a
    // scene and may add it to another one.
    sceneManager_ = nullptr;
    addedToScene_ = false;
    firstLayoutPending_ = false;
    attachPending_ = false;
    attachedToWindow_ = false;
    windowSceneManager_ = nullptr;
    RemoveAnimationEffects();  // before the callbacks, which may use the component elsewhere

    // A callback may change the list, so go through a copy.
    for (const auto& [key, callback] : std::map(windowCallbacks_->detached)) {
        callback(this);
    }
    treeObserver_->DispatchOnWindowAttachChange(/*attached=*/false);
}

void UIComponent::AttachToWindow() {
    // The flags change first, so that the focus request and the callbacks below already see an
    // attached component.
    attachPending_ = false;
    attachedToWindow_ = true;
    showScrollBarsPending_ = true;
    if (HasState(STATE_FOCUS_PENDING)) {
        LogDebug("SizeChange delay RequestFocus");
        WriteState(STATE_FOCUS_PENDING, false);  // even if the component does not get the focus
        WindowFocus::GiveToPending(*this);
    }
    // A callback may change the list, so go through a copy. If a callback takes the component out
    // of the scene, the others are not called.
    for (const AttachedCallback& callback : std::vector(windowCallbacks_->attached)) {
        if (attachedToWindow_) {
            callback.call(this);
        }
    }
    // Skipped if a callback has taken the component out of the scene: RemoveFromScene has then
    // already reported the detachment.
    if (attachedToWindow_) {
        treeObserver_->DispatchOnWindowAttachChange(/*attached=*/true);
    }
}

void UIComponent::AddOnComponentAttachedToWindowCallback(const Callback& callback) {
    if (!callback) {
        LogError("Invalid callback usage in UIComponent::AddOnComponentAttachedToWindowCallback");
        return;
    }
    // Without a paired key, RemoveBindStateCallbacks passes over this entry when it counts.
    windowCallbacks_.Edit().attached.push_back({callback, /*pairedKey=*/std::nullopt});
}

void UIComponent::RemoveOnComponentAttachedToWindowCallback(int index) {
    std::vector<AttachedCallback>& callbacks = windowCallbacks_.Edit().attached;
    // The index counts all entries, also those of AddBindStateCallbacks. An index out of range is
    // ignored.
    if (index >= 0 && index < std::ssize(callbacks)) {
        callbacks.erase(callbacks.begin() + index);
    }
}

long UIComponent::AddOnComponentDetachedFromWindowCallback(const Callback& callback) {
    if (!callback) {
        LogError("Invalid callback usage in UIComponent::AddOnComponentDetachedFromWindowCallback");
        return -1;
    }
    const auto key = static_cast<long>(ID::GenerateID());
    windowCallbacks_.Edit().detached.emplace(key, callback);
    return key;
}

void UIComponent::RemoveOnComponentDetachedFromWindowCallback(long key) {
    windowCallbacks_.Edit().detached.erase(key);
}

void UIComponent::AddBindStateCallbacks(const Callback& bound, const Callback& unbound) {
    if (bound && unbound) {
        // The key of the detached callback is stored beside the attached one, so that
        // RemoveBindStateCallbacks can later find and remove both halves together.
        windowCallbacks_.Edit().attached.push_back(
            {bound, AddOnComponentDetachedFromWindowCallback(unbound)});
    }
}

void UIComponent::RemoveBindStateCallbacks(int position) {
    std::vector<AttachedCallback>& callbacks = windowCallbacks_.Edit().attached;
    int pairs = 0;
    for (auto each = callbacks.begin(); each != callbacks.end(); ++each) {
        // The counter advances only at entries with a key. For a widget's callback followed by
        // pairs A and B, position 1 skips the first, counts A as 0, and removes B.
        if (each->pairedKey && pairs++ == position) {
            RemoveOnComponentDetachedFromWindowCallback(*each->pairedKey);
            callbacks.erase(each);
            // The erase has made the iterator invalid, so the loop must not go on.
            return;
        }
    }
}

// What the scene and its window know. -------------------------------------------------------------

UIComponentContainer* UIComponent::GetSceneRoot() const {
    return sceneManager_ != nullptr ? sceneManager_->GetUIRoot() : nullptr;
}

bool UIComponent::CheckThread(bool throwException) const {
    // Without a scene there is no UI thread to compare with, so a component can be built on any
    // thread before it is added.
    if (sceneManager_ == nullptr || sceneManager_->GetEventManager()->CheckThread()) {
        return true;
    }
    LogWarn("Attempt to update UI in non-UI thread, throw Java Exception %d", throwException);
    if (throwException) {
        JniThrowUIThreadException();
    }
    return false;
}

float UIComponent::GetDensity() const {
    // The value changes when the component joins a scene with another density, so pixels computed
    // from it before may then be outdated.
    return sceneManager_ != nullptr ? sceneManager_->GetDensity() : UISceneManager::DEFAULT_DENSITY;
}

int UIComponent::GetDeviceType() const {
    return sceneManager_ != nullptr ? sceneManager_->GetDeviceType() : 0;
}

bool UIComponent::IsInTouchMode() const {
    return windowSceneManager_ != nullptr && windowSceneManager_->IsInTouchMode();
}

bool UIComponent::IsInSmartWindow() const {
    return windowSceneManager_ != nullptr && windowSceneManager_->IsSmartWindow();
}

bool UIComponent::IsHapticFeedbackSystemSettingOn() const {
    // Unlike the two functions above, this one answers true without a window, so feedback is on
    // until a window says otherwise.
    return windowSceneManager_ == nullptr || windowSceneManager_->GetHapticFeedbackSystemSettings();
}

Vector2<int> UIComponent::GetWindowOffset() const {
    const UIComponent* root = GetSceneRoot();
    // The window sets the offset only on its root, so the other components have to read it there
    // and not in their own field.
    return root != nullptr ? root->windowOffset_ : Vector2<int>();
}

bool UIComponent::GetWindowVisibleRect(RectT<int>& rect) const {
    // On this path `rect` is left unchanged, so callers have to check the result before they use
    // it.
    if (windowSceneManager_ == nullptr) {
        LogError("curManager in UIComponent::GetWindowVisibleRect is null");
        return false;
    }
    return windowSceneManager_->GetWindowVisibleRect(rect);
}

}  // namespace KIVO::QOR
