#pragma once

#include <cstdint>
#include <unordered_map>

#include "qor/transition/transition.h"

namespace KIVO::QOR {

/// Fades the old tree out and the new one in, both where they stand, and always evenly. Ids,
/// symbols and curves mean nothing to it.
class TransitionFade : public Transition {
public:
    ~TransitionFade() override { AbandonRun(); }

    /// The first save of a component tells which tree it belongs to.
    void SaveProperties(UIComponent* component, bool isStart) override;
    void CreateAnimators(UIComponentContainer* newRoot, UIComponentContainer* holder,
                         UIComponent* oldTree) override;
    void OnTransitionEnd() override;

protected:
    AnimatorPointer CreateAnimator(UIComponent* component) override;
    void LogCreation(int id, bool made) const override;
    /// Reaches every old component: another member of a group may have lifted one out of the tree.
    void RestoreOldViews(UIComponent* component) override;
    void SkipToEnd(UIComponent& component) override;
    void ClearRun() override;

private:
    struct Saved {
        SharedDataPointer<UIComponent> component;
        bool wasStart;
        float alpha;  // what it has after the run
    };

    std::unordered_map<uint64_t, Saved> saved_;  // by the unique id
};

}  // namespace KIVO::QOR
