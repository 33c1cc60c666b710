/*
 * Checks the arguments of a switch, then passes the trees to the static functions of
 * TransitionSwitch with the transition that is set at that moment, which may be null. No running
 * switch is recorded here, so a later SetTransition affects only switches that start after it.
 */
#include "qor/transition/transition_scheduler.h"

#include <utility>

#include "base/logger.h"
#include "qor/transition/transition.h"
#include "qor/transition/transition_scene.h"

namespace KIVO::QOR {

namespace {

constexpr char TAG[] = "Transition_scheduler:";

}  // namespace

void TransitionScheduler::SetTransition(Transition* transition) {
    transition_ = transition;
}

void TransitionScheduler::AddTransitionEndListener(std::function<void()> listener) {
    // A listener given while no transition is set is dropped, so SetTransition has to come first.
    if (transition_) {
        transition_->AddTransitionEndListener(std::move(listener));
    }
}

void TransitionScheduler::StartTransition(TransitionScene* scene) {
    if (scene == nullptr) {
        LogError("%s startTransition new scene is empty", TAG);
        return;
    }
    UIComponentContainer* const root = scene->GetTransitionSceneRoot();
    UIComponentContainer* const layout = scene->GetLayout();
    // Either check ends the call before a switch exists, so no end listener runs.
    if (root == nullptr) {
        LogError("%s startTransition the scene root is empty", TAG);
    } else if (layout == nullptr) {
        LogError("layout is empty when entering into new scene");
    } else {
        TransitionSwitch::ShowLayout(*root, *layout, GetTransition());
    }
}

void TransitionScheduler::StartNewRootTransition(UIComponentContainer* oldRoot,
                                                 UIComponentContainer* newRoot) {
    if (oldRoot == nullptr || newRoot == nullptr) {
        LogError("%s startNewRootTransition the scene root is empty", TAG);
        return;
    }
    TransitionSwitch::ShowRoot(*oldRoot, *newRoot, GetTransition());
}

}  // namespace KIVO::QOR
