#pragma once

#include <memory>
#include <vector>

#include "qor/transition/container_link.h"

namespace KIVO::QOR {

/// What one run of a transition does to the component trees, and how that is undone. The members of
/// a group have one each over the same trees: whichever gets to a component first moves it.
class TransitionStage {
public:
    /// A component in the overlay, and where it belongs.
    struct Lifted {
        SharedDataPointer<UIComponent> component;
        ContainerLink home;
        int index;
        std::shared_ptr<UILayoutConfig> config;
    };

    /// Each may be null, and may end first.
    TransitionStage(UIComponentContainer* newRoot, UIComponentContainer* holder,
                    UIComponent* oldTree)
        : newRoot_(newRoot), holder_(holder), oldTree_(oldTree) {}

    UIComponentContainer* GetNewRoot() const { return newRoot_.Get(); }
    UIComponentContainer* GetHolder() const { return holder_.Get(); }
    UIComponent* GetOldTree() const { return oldTree_.Get(); }
    bool HasOverlay() const { return overlay_ != nullptr; }
    const std::vector<Lifted>& GetLifted() const { return lifted_; }

    /// Lays a container of its full size over the new root, if there is one.
    void AddOverlay();
    /// Moves the component into the overlay, unless there is none or it lies in one already.
    void Lift(UIComponent& component);
    /// The old tree goes to the holder, what was lifted goes home, and the overlay ends.
    void Dismantle();

private:
    ContainerLink newRoot_;
    ContainerLink holder_;
    SharedDataPointer<UIComponent> oldTree_;
    std::unique_ptr<UIComponentContainer> overlay_;
    std::vector<Lifted> lifted_;
};

}  // namespace KIVO::QOR
