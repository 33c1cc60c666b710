/*
 * Moves components into an overlay on the new root for one run, and puts them back afterwards.
 * AddOverlay has to come first, since Lift does nothing without an overlay. Dismantle undoes both,
 * and may be called by a listener while Lift is still moving a component.
 */
#include "qor/transition/transition_stage.h"

#include <ranges>
#include <utility>

#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

namespace KIVO::QOR {

namespace {

/// A type of its own, by which one stage knows the overlay of another.
class TransitionOverlay : public UIComponentContainer {
    QOR_TYPE(TransitionOverlay, UIComponentContainer)
};

void SendHome(const TransitionStage::Lifted& lifted) {
    if (MoveComponent(*lifted.component, lifted.home.Get(), lifted.index)) {
        lifted.component->SetLayoutConfig(lifted.config.get());
    }
}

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
    // Recorded before the move, which changes the parent and the index. The old tree gets -1, as
    // it goes to the holder and not to its former place.
    const Lifted lifted{&component, isOldTree ? holder_ : parent,
                        isOldTree ? -1 : parent->IndexOfChild(&component),
                        component.GetLayoutConfig()->clone()};
    lifted_.push_back(lifted);
    UIComponentContainer* const overlay = overlay_.get();
    MoveComponent(component, overlay);
    // Dismantle passed this component by, because it was not in the overlay yet. The local copy
    // still knows its home.
    if (overlay_ == nullptr && component.GetParent() == overlay) {
        SendHome(lifted);  // a listener has ended the run while it was on its way
    }
}

void TransitionStage::Dismantle() {
    if (oldTree_ && oldTree_->GetParent() == newRoot_.Get()) {
        MoveComponent(*oldTree_, holder_.Get());
    }
    // Backwards, so that each index means what it meant.
    const std::vector<Lifted> all = std::exchange(lifted_, {});
    // For example, B and then C are lifted from A, B, C. Both have index 1, since B had left
    // before C was recorded. Backwards, C returns to 1 and then B to 1, which gives A, B, C;
    // forwards would give A, C, B.
    for (const Lifted& lifted : std::views::reverse(all)) {
        if (lifted.component && lifted.component->GetParent() == overlay_.get()) {
            SendHome(lifted);
        }
    }
    if (overlay_ != nullptr) {
        if (UIComponentContainer* parent = overlay_->GetParent()) {
            parent->RemoveComponent(overlay_.get());
        }
        ReleaseOnUiThread(std::move(overlay_));
    }
}

}  // namespace KIVO::QOR
