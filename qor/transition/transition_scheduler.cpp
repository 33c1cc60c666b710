#include "qor/transition/transition_scheduler.h"

#include <utility>

#include "base/logger.h"
#include "qor/transition/transition_scene.h"

namespace KIVO::QOR {

namespace {

constexpr char TAG[] = "Transition_scheduler:";

/// Parents before their children.
void SaveViewProperties(Transition* transition, UIComponent& component, bool isStart) {
    if (transition != nullptr) {
        transition->SaveProperties(&component, isStart);
    }
    auto* container = QorDynamicCast<UIComponentContainer>(&component);
    if (container == nullptr) {
        return;
    }
    LogDebug("%s SaveViewProperties view->GetChildCount()=%d", TAG,
             static_cast<int>(container->GetChildCount()));
    int index = 0;
    container->ForEachChild([&](UIComponent& child) {
        LogDebug("%s tranverse childView SaveViewProperties time=%d", TAG, index++);
        SaveViewProperties(transition, child, isStart);
    });
}

/// All below the root.
void StartSaveProperties(Transition* transition, UIComponentContainer* root, bool isStart) {
    if (root == nullptr) {
        LogError("%s root is empty when saving properties", TAG);
        return;
    }
    LogDebug("%s startSaveProperties root->GetChildCount()=%d", TAG,
             static_cast<int>(root->GetChildCount()));
    root->ForEachChild([&](UIComponent& child) { SaveViewProperties(transition, child, isStart); });
}

bool IsShown(const TransitionScene& scene) {
    const UIComponent* const layout = scene.GetLayout();
    return layout != nullptr && layout->GetParent() == scene.GetTransitionSceneRoot();
}

}  // namespace

TransitionScheduler::~TransitionScheduler() {
    self_.Clear();
    RemoveOnPreDraw();
}

void TransitionScheduler::AddTransitionEndListener(std::function<void()> listener) {
    if (transition_) {
        transition_->AddTransitionEndListener(std::move(listener));
    }
}

// The start of a switch. --------------------------------------------------------------------------

void TransitionScheduler::StartTransition(TransitionScene* scene) {
    if (scene == nullptr) {
        LogError("%s startTransition new scene is empty", TAG);
        return;
    }
    UIComponentContainer* const root = scene->GetTransitionSceneRoot();
    if (root == nullptr) {
        LogError("%s startTransition the scene root is empty", TAG);
        return;
    }
    // The old tree of a run lies in the root too, but only until that run is finished.
    if (IsShown(*scene) && oldTree_ != scene->GetLayout()) {
        return;
    }
    FinishRun();
    if (IsShown(*scene)) {
        return;
    }
    SaveOldTree(root);
    oldRoot_ = &holder_;
    newRoot_ = root;
    SwitchScene(*scene);
    AddOnPreDraw(root);
}

void TransitionScheduler::StartNewRootTransition(UIComponentContainer* oldRoot,
                                                 UIComponentContainer* newRoot) {
    if (oldRoot == nullptr || newRoot == nullptr) {
        LogError("%s startNewRootTransition the scene root is empty", TAG);
        return;
    }
    FinishRun();
    oldRoot_ = oldRoot;
    newRoot_ = newRoot;
    LogDebug("%s newRoot_ StartSaveProperties starts, isStart=true", TAG);
    SaveOldTree(oldRoot);
    AddOnPreDraw(newRoot);
}

void TransitionScheduler::FinishRun() {
    if (lastUsed_) {
        lastUsed_->FinishRun();
    }
    if (transition_) {
        transition_->FinishRun();  // it may run for another scheduler
    }
}

void TransitionScheduler::SaveOldTree(UIComponentContainer* root) {
    Transition* const transition = GetTransition();
    oldTree_ = nullptr;
    for (Transition* used : {std::exchange(lastUsed_, transition).Get(), transition}) {
        if (used != nullptr) {
            used->DropSaves();
        }
    }
    StartSaveProperties(transition, root, true);
}

void TransitionScheduler::SwitchScene(TransitionScene& scene) {
    holder_.RemoveRemoveAllComponents();
    scene.Enter(&holder_);
}

// After the layout of the new tree. ---------------------------------------------------------------

void TransitionScheduler::AddOnPreDraw(UIComponentContainer* root) {
    RemoveOnPreDraw();
    if (root == nullptr) {
        LogDebug("%s: AddOnPreDraw root ComponentContainer id is null", TAG);
        return;
    }
    LogDebug("%s: AddOnPreDraw root->GetParent(), root ComponentContainer id is :%d", TAG,
             static_cast<int>(root->GetUniqueId()));
    UIComponentContainer* const parent = root->GetParent();
    LogDebug(
        parent != nullptr ? "%s addOnPreDraw parent is not null" : "%s addOnPreDraw parent is null",
        TAG);

    UIComponentContainer* const owner = parent != nullptr ? parent : root;
    const auto scheduler = std::make_shared<SharedDataPointer<TransitionScheduler>>(this);
    preDrawOwner_ = owner;
    preDraw_ = scheduler;
    owner->SetOnPreDrawCallBack([scheduler] {
        if (*scheduler) {
            (*scheduler)->OnPreDraw();
        }
    });
}

void TransitionScheduler::RemoveOnPreDraw() {
    if (preDrawOwner_ && !preDraw_.expired()) {
        preDrawOwner_->RemoveOnPreDrawCallBack();
    }
    preDrawOwner_ = nullptr;
}

void TransitionScheduler::OnPreDraw() {
    LogDebug("%s OnPreDraw starts", TAG);
    RemoveOnPreDraw();
    if (!newRoot_) {
        LogError("%s root is empty when removing OnPreDraw", TAG);
        return;
    }
    if (!transition_) {
        LogError("%s OnPreDraw transition is empty", TAG);
        return;
    }
    // Each step calls listeners, and the switch yields to a newer one.
    const auto isReplaced = [this] { return static_cast<bool>(preDrawOwner_); };
    Transition* const transition = GetTransition();
    UIComponentContainer* const oldRoot = oldRoot_.Get();
    UIComponentContainer* const newRoot = newRoot_.Get();
    lastUsed_ = transition;

    // 1. The end save.
    LogDebug("%s newRoot_ StartSaveProperties starts, isStart=false", TAG);
    StartSaveProperties(transition, newRoot, false);
    if (isReplaced()) {
        return;
    }

    // 2. The old tree is laid over the new one.
    UIComponent* const oldTree = oldRoot != nullptr ? oldRoot->GetChildAt(0) : nullptr;
    oldTree_ = oldTree;
    if (oldTree != nullptr && MoveComponent(*oldTree, newRoot) && isReplaced()) {
        MoveComponent(*oldTree, oldRoot);  // no run will take it back
    }

    // 3. The run.
    if (!isReplaced()) {
        transition->CreateAnimators(newRoot, oldRoot, oldTree);
    }
    if (!isReplaced()) {
        transition->RunAnimators();
    }
}

void TransitionScheduler::CreateAnimators() {
    if (transition_) {
        transition_->CreateAnimators(newRoot_.Get(), oldRoot_.Get(), oldTree_.Get());
    }
}

void TransitionScheduler::RunTransition(Transition* transition) {
    if (transition != nullptr) {
        transition->RunAnimators();
    }
}

}  // namespace KIVO::QOR
