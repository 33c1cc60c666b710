#pragma once

#include "qor/transition/container_link.h"

namespace KIVO::QOR {

/// A layout, and the root that shows it after a switch to the scene. It owns neither; one that is
/// gone reads null.
class TransitionScene {
public:
    TransitionScene(UIComponentContainer* root, UIComponentContainer* layout)
        : root_(root), layout_(layout) {}
    virtual ~TransitionScene() = default;

    UIComponentContainer* GetTransitionSceneRoot() const { return root_.Get(); }
    UIComponentContainer* GetLayout() const { return layout_.Get(); }

    /// The root's first child goes to `container`, and the layout into the root.
    void Enter(UIComponentContainer* container);

    // No scene is recorded as the current one, and leaving a scene takes nothing.
    void Exit() {}
    static TransitionScene* GetCurrentScene() { return nullptr; }
    static void SetCurrentScene(TransitionScene* /*scene*/) {}

private:
    ContainerLink root_;
    ContainerLink layout_;
};

}  // namespace KIVO::QOR
