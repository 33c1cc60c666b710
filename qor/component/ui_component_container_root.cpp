// What a container does as the root of a scene: it holds the window's manager and runs the frames.
#include <algorithm>
#include <new>

#include "base/call_if_set.h"
#include "base/logger.h"
#include "qor/component/input_state.h"
#include "qor/component/tracked_section.h"
#include "qor/component/ui_component_container.h"
#include "qor/component/ui_component_tree_observer.h"
#include "qor/component/ui_floating_layout_config.h"
#include "qor/component/ui_scene_manager.h"
#include "qor/component/window_scene_manager.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

namespace KIVO::QOR {

namespace {

/// Lays out a child that floats over the others, such as a cursor bubble. It gets the size that it
/// asks for, and stays at its position.
void LayOutFloatingChild(UIComponent& child) {
    if (child.GetVisibility() == UIComponent::HIDDEN) {
        return;
    }
    const auto getSpec = [](int available, int size) {
        return UILayoutManager::GetChildMeasureSpec(
            MeasureSpec::Make(std::max(available, 0), MeasureSpec::EXACTLY), /*padding=*/0, size);
    };
    const UIComponent& root = *child.GetParent();
    const UILayoutConfig& config = *child.GetLayoutConfig();
    child.Measure(getSpec(root.GetContentWidth(), config.width),
                  getSpec(root.GetContentHeight(), config.height));
    child.Layout(
        {child.GetLeft(), child.GetTop(), child.GetMeasuredWidth(), child.GetMeasuredHeight()});
}

}  // namespace

WindowSceneManager* UIComponentContainer::CreateWindowSceneManager(int width, int height,
                                                                   float density, int deviceType,
                                                                   int focusBorderColor,
                                                                   int focusBorderWidth) {
    auto* manager = new (std::nothrow)
        WindowSceneManager(width, height, density, deviceType, focusBorderColor, focusBorderWidth);
    if (manager == nullptr) {
        return nullptr;
    }
    CheckComponentRootBeforeRelease();  // a container that is already a root leaves its old scene
    windowSceneManager_.reset(manager,
                              [](WindowSceneManager* released) { ReleaseOnUiThread(released); });
    return manager;
}

void UIComponentContainer::CheckComponentRootBeforeRelease() {
    if (GetSceneRoot() != this) {
        return;
    }
    LogDebug("Delete WindowSceneManager from root %s", GetDescription());
    if (const std::shared_ptr<WindowSceneManager> manager = windowSceneManager_) {
        RemoveFromScene();
        manager->BeforeRelease();
    }
}

UILayerGroup* UIComponentContainer::GetRootLayer() const {
    return &GetLayerGroup();
}

bool UIComponentContainer::AddToRoot(UIComponent* child) {
    if (GetSceneManager() == nullptr) {
        LogWarn("AddToRoot manager_ is null. %s", child != nullptr ? child->GetDescription() : "");
        return false;
    }
    UIComponentContainer* root = GetSceneRoot();
    return root != nullptr && root->AddComponent(child);
}

void UIComponentContainer::RemoveFromRoot(UIComponent* child) {
    if (child == nullptr) {
        LogError("child is null.");
    } else if (GetSceneManager() == nullptr) {
        LogWarn("RemoveFromRoot manager_ is null. %s", child->GetDescription());
    } else if (UIComponentContainer* root = GetSceneRoot()) {
        root->RemoveComponent(child);
    }
}

void UIComponentContainer::TraverseHierarchy() {
    // 1. Measure and lay out.
    const bool laysOut = NeedLayout() && GetSceneManager() != nullptr;
    if (laysOut) {
        LayOutAsRoot();
    }
    // 2. Scroll to a text cursor that has moved, and give a lost focus back.
    if (windowSceneManager_ != nullptr) {
        windowSceneManager_->GetCursorInView().FollowCursor(*this);
    }
    if (WindowFocus* focus = WindowFocus::Of(*this)) {
        focus->Settle(*this, /*mayGiveBack=*/true);
    }
    // 3. Run the draw tasks. The listeners of the layout may request another redraw.
    if (laysOut) {
        DrawLayout();
    }
    if (redrawRequested_) {
        Draw();
    }
    // 4. Compute the positions in the window.
    {
        const TrackedSection section("UIComponentContainer::Update");
        const FunctionTrace trace("Update");
        Update();
    }
    lastShownFrame_ = ++frames_;
    AfterUpdate();
    // The components may have moved under a finger that drags something and rests.
    if (GetInputState().drag.source && !GetInputState().drag.zones.empty()) {
        EditInputState().drag.UpdateZones(*this);
    }
}

void UIComponentContainer::DrawLayout() {
    UpdateInternalInsets();
    Draw();
    treeObserver_->DispatchOnGlobalLayout();
}

void UIComponentContainer::LayOutForKey() {
    constexpr int MOST_LAYOUTS = 10;
    for (int i = 0; i < MOST_LAYOUTS && NeedLayout(); ++i) {
        // An item that waits for the focus may need several layouts until its list shows it.
        // Otherwise, one is enough.
        if (i > 0 && FindPendingFocus() == nullptr) {
            break;
        }
        LayOutAsRoot();
        DrawLayout();
    }
}

void UIComponentContainer::LayOutAsRoot() {
    const UISceneManager& scene = *GetSceneManager();
    const uint32_t widthSpec = GetRootMeasureSpec(scene.GetWidth(), GetLayoutConfig()->width);
    const uint32_t heightSpec = GetRootMeasureSpec(scene.GetHeight(), GetLayoutConfig()->height);
    {
        const TrackedSection section("UIComponentContainer::TraverseHierarchy");
        {
            const FunctionTrace trace("Traverse_measure");
            Measure(widthSpec, heightSpec);
        }
        {
            const FunctionTrace trace("Traverse_layout");
            Layout({GetLeft(), GetTop(), GetMeasuredWidth(), GetMeasuredHeight()});
            // The floating children are the last ones in the list.
            const auto floatingCount = static_cast<ptrdiff_t>(CountFloatingChildren(*this));
            VisitRemaining({children_.end() - floatingCount, children_.end()}, LayOutFloatingChild);
        }
    }
    if (GetAutoLayout()) {  // the widths follow the column grid of the window
        layoutManager_->AutoUpdateParam(widthSpec, heightSpec);
    }
    // If the component has not got the focus by now, forget the request. It could otherwise take
    // the focus from another component much later.
    if (!NeedLayout() && FindPendingFocus() != nullptr) {
        WindowFocus::Of(*this)->SetPending(nullptr);
    }
}

uint32_t UIComponentContainer::GetRootMeasureSpec(int windowSize, int rootDimension) const {
    const bool fitsContent = rootDimension == MATCH_CONTENT;
    const bool usesWindowSize = fitsContent || rootDimension == MATCH_PARENT;
    return MeasureSpec::Make(std::max(usesWindowSize ? windowSize : rootDimension, 0),
                             fitsContent ? MeasureSpec::AT_MOST : MeasureSpec::EXACTLY);
}

void UIComponentContainer::UpdateInternalInsets() {
    if (!internalInsetsListener_) {
        return;
    }
    InternalInsetsInfo insets;
    DispatchComputeInternalInsets(insets);
    if (insets != lastInternalInsets_) {
        lastInternalInsets_ = insets;
        CallIfSet(internalInsetsListener_, insets);
    }
}

void UIComponentContainer::CallBlurEffect() {
    if (onWindowBlurCallback_) {
        const FunctionTrace trace("onWindowBlurCallback_");
        CallIfSet(onWindowBlurCallback_);
    }
}

}  // namespace KIVO::QOR
