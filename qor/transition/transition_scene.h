#pragma once

#include "qor/transition/container_link.h"

namespace KIVO::QOR {

/// A layout, and the root that shows it after a switch to the scene. Owns neither: the getters
/// return null once the container is destroyed.
class TransitionScene {
public:
    TransitionScene(UIComponentContainer* root, UIComponentContainer* layout)
        : root_(root), layout_(layout) {}

    UIComponentContainer* GetTransitionSceneRoot() const { return root_.Get(); }
    UIComponentContainer* GetLayout() const { return layout_.Get(); }

private:
    ContainerLink root_;
    ContainerLink layout_;
};

}  // namespace KIVO::QOR
