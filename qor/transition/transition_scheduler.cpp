#include "qor/transition/transition_scheduler.h"

#include <utility>

#include "base/logger.h"
#include "qor/transition/transition_scene.h"

namespace KIVO::QOR {

namespace {

constexpr char TAG[] = "Transition_scheduler:";

using TransitionLink = SharedDataPointer<Transition>;

/// Parents before their children.
void SaveViewProperties(const TransitionLink& transition, UIComponent& component, bool isStart) {
    const ContainerLink container(QorDynamicCast<UIComponentContainer>(&component));
    if (transition) {
        transition->SaveProperties(&component, isStart);
    }
    if (!container) {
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
void StartSaveProperties(TransitionLink transition, UIComponentContainer* root, bool isStart) {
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
    TransitionScene next = *scene;  // a listener may destroy the caller's
    const ContainerLink root(next.GetTransitionSceneRoot());
    if (!root) {
        LogError("%s startTransition the scene root is empty", TAG);
        return;
    }
    // The old tree of a run lies in the root too, but only until that run is finished.
    if ((IsShown(next) && oldTree_ != next.GetLayout()) || !FinishRun() || IsShown(next) ||
        !SaveOldTree(root)) {
        return;
    }
    oldRoot_ = &holder_;
    newRoot_ = root;
    const SharedDataPointer<TransitionScheduler> self(this);
    SwitchScene(next);
    if (self) {
        AddOnPreDraw(root.Get());
    }
}

void TransitionScheduler::StartNewRootTransition(UIComponentContainer* oldRoot,
                                                 UIComponentContainer* newRoot) {
    if (oldRoot == nullptr || newRoot == nullptr) {
        LogError("%s startNewRootTransition the scene root is empty", TAG);
        return;
    }
    const ContainerLink from(oldRoot);
    const ContainerLink to(newRoot);
    if (!FinishRun()) {
        return;
    }
    oldRoot_ = from;
    newRoot_ = to;
    LogDebug("%s newRoot_ StartSaveProperties starts, isStart=true", TAG);
    if (SaveOldTree(from)) {
        AddOnPreDraw(to.Get());
    }
}

bool TransitionScheduler::FinishRun() {
    const SharedDataPointer<TransitionScheduler> self(this);
    if (lastUsed_) {
        lastUsed_->FinishRun();
    }
    if (self && transition_) {
        transition_->FinishRun();  // it may run for another scheduler
    }
    return static_cast<bool>(self);
}

bool TransitionScheduler::SaveOldTree(const ContainerLink& root) {
    const SharedDataPointer<TransitionScheduler> self(this);
    const TransitionLink transition = transition_;
    oldTree_ = nullptr;
    for (const TransitionLink& used : {std::exchange(lastUsed_, transition), transition}) {
        if (used) {
            used->DropSaves();
        }
    }
    StartSaveProperties(transition, root.Get(), true);
    return static_cast<bool>(self);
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
    const auto self = std::make_shared<SharedDataPointer<TransitionScheduler>>(this);
    preDrawOwner_ = owner;
    preDraw_ = self;
    owner->SetOnPreDrawCallBack([self] {
        if (*self) {
            (*self)->OnPreDraw();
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
    // Each step calls listeners. The switch outlives the scheduler, and yields to a newer one.
    const SharedDataPointer<TransitionScheduler> self(this);
    const auto isReplaced = [&] { return self && preDrawOwner_; };
    const TransitionLink transition = lastUsed_ = transition_;
    const ContainerLink oldRoot = oldRoot_;
    const ContainerLink newRoot = newRoot_;

    // 1. The end save.
    LogDebug("%s newRoot_ StartSaveProperties starts, isStart=false", TAG);
    StartSaveProperties(transition, newRoot.Get(), false);
    if (isReplaced()) {
        return;
    }

    // 2. The old tree is laid over the new one.
    const SharedDataPointer<UIComponent> oldTree(oldRoot ? oldRoot->GetChildAt(0) : nullptr);
    if (self) {
        oldTree_ = oldTree;
    }
    if (oldTree && MoveComponent(*oldTree, newRoot) && (!transition || isReplaced())) {
        MoveComponent(*oldTree, oldRoot);  // no run will take it back
    }

    // 3. The run.
    if (transition && !isReplaced()) {
        transition->CreateAnimators(newRoot.Get(), oldRoot.Get(), oldTree.Get());
    }
    if (transition && !isReplaced()) {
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
