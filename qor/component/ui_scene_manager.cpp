/*
 * Connects one component tree at a time to the event manager and to drawing, while remembering
 * earlier roots so that the destructor can detach them. SetUIRoot hands the root to the event
 * manager before adding it to the scene and running its first frame. Touches, voice commands and
 * gestures are passed straight on to the event manager.
 */
#include "qor/component/ui_scene_manager.h"

#include <utility>

#include "base/logger.h"
#include "qor/event/scene_event_manager.h"
#include "qor/widget/data/ui_base_data_component.h"

namespace KIVO::QOR {

UISceneManager::UISceneManager(SceneManager* sceneManager, int width, int height)
    : sceneManager_(sceneManager),
      eventManager_(std::make_unique<SceneEventManager>()),
      width_(width),
      height_(height) {}

UISceneManager::~UISceneManager() {
    // A listener may set another root meanwhile, which changes `allRoots_`.
    for (const SharedDataPointer<UIComponent>& root : std::exchange(allRoots_, {})) {
        // Skips roots that have been destroyed, and roots that now belong to another scene, which
        // must not be detached from there.
        if (root && root->GetSceneManager() == this) {
            root->RemoveFromScene();
        }
    }
}

void UISceneManager::SetUIRoot(UIComponentContainer* root) {
    root_.SetPointer(root);
    eventManager_->SetUIRoot(root);
    // Null changes only the current root; `allRoots_` keeps the earlier ones for the destructor.
    if (root == nullptr) {
        return;
    }
    if (IsInstanceOf<UIBaseDataComponent>(root)) {
        LogDebug("SetUIRoot root is a UIBaseDataComponent object!");
    }
    // Keeps one entry per living root: setting A, B, then A again leaves B, A.
    std::erase_if(allRoots_, [root](const auto& other) { return !other || other == root; });
    allRoots_.emplace_back(root);
    if (!root->IsAddedToScene()) {
        root->RequestLayout();  // a root from another scene may have no pending layout
    }
    root->AddToScene(this);
    root->TraverseHierarchy();  // the first frame: measures, lays out and draws
}

UIComponentContainer* UISceneManager::GetUIRoot() const {
    // The cast holds because only SetUIRoot assigns `root_`, and it accepts only containers.
    return static_cast<UIComponentContainer*>(root_.Get());
}

UILayerGroup* UISceneManager::GetRootLayer() const {
    return root_ ? GetUIRoot()->GetRootLayer() : nullptr;
}

bool UISceneManager::InitEventManager(int width, int height) {
    width_ = width;
    height_ = height;
    return eventManager_->Set(width, height);
}

bool UISceneManager::SetTouchEvent(const TouchEvent& event) {
    return eventManager_->SetTouchEvent(event);
}

void UISceneManager::SetSubscribeCallback(std::shared_ptr<IMultiEventCallback>& callback) {
    eventManager_->SetSubscribeCallback(callback);
}

void UISceneManager::NotifyMultiModelEvent(std::unique_ptr<MultimodalEvent>& event) {
    eventManager_->NotifyMultiModelEvent(event);
}

}  // namespace KIVO::QOR
