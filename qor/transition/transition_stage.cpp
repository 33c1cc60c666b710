#include "qor/transition/transition_stage.h"

#include <ranges>
#include <utility>

namespace KIVO::QOR {

namespace {

/// A type of its own, by which one stage knows the overlay of another.
class TransitionOverlay : public UIComponentContainer {
    QOR_TYPE(TransitionOverlay, UIComponentContainer)
};

}  // namespace

void TransitionStage::AddOverlay() {
    if (!newRoot_) {
        return;
    }
    overlay_ = std::make_unique<TransitionOverlay>();
    const UILayoutConfig config(MATCH_PARENT, MATCH_PARENT);
    overlay_->SetLayoutConfig(&config);
    newRoot_->AddComponent(overlay_.get());
}

void TransitionStage::Lift(UIComponent& component) {
    UIComponentContainer* const parent = component.GetParent();
    if (overlay_ == nullptr || parent == nullptr || IsInstanceOf<TransitionOverlay>(parent)) {
        return;
    }
    const bool isOldTree = oldTree_ == &component;
    lifted_.push_back({&component, isOldTree ? holder_ : parent,
                       isOldTree ? -1 : parent->IndexOfChild(&component),
                       component.GetLayoutConfig()->clone()});
    MoveComponent(component, overlay_.get());
}

void TransitionStage::Dismantle() {
    if (oldTree_ && oldTree_->GetParent() == newRoot_.Get()) {
        MoveComponent(*oldTree_, holder_);
    }
    // Backwards, so that each index means what it meant.
    const std::vector<Lifted> all = std::exchange(lifted_, {});
    for (const auto& [component, home, index, config] : std::views::reverse(all)) {
        if (component && component->GetParent() == overlay_.get() &&
            MoveComponent(*component, home, index)) {
            component->SetLayoutConfig(config.get());
        }
    }
    overlay_.reset();
}

}  // namespace KIVO::QOR
