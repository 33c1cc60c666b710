#pragma once

#include <functional>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "base/shared_data_pointer.h"
#include "qor/transition/slide_type.h"
#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

class Interpolator;
class TransitionStage;
class UIComponent;
class UIComponentContainer;
class ViewPropertyAnimator;

/// Animates the change from an old component tree to a new one, and is the base of the effects.
/// This class only moves: a component of both trees from its old place to its new one, the others
/// in from the left or out to the right.
///
/// Components are matched by the id of SetId, so all without one count as a single component. Two
/// with the same transition symbol are a shared element: the old one travels in an overlay, and the
/// new one is invisible until the end.
///
/// A run is: SaveProperties for the old tree, the same for the new one, CreateAnimators,
/// RunAnimators. It ends when all its animators have stopped; without any it waits for FinishRun.
/// A transition serves any number of runs, on the UI thread. It owns no component, and all may end
/// in any order.
class Transition {
public:
    using HandleType = Transition;
    using Links = std::vector<SharedDataPointer<Transition>>;

    Transition();
    /// Finishes a run, without a word to the end listener.
    virtual ~Transition();

    const SelfReference<Transition>& GetSelfReference() const { return self_; }

    // Settings. They count from the next CreateAnimators. -----------------------------------------

    /// Milliseconds, 500 at first. Fractions are cut off.
    void SetDuration(float ms) { duration_ = ms; }
    float GetDuration() const { return duration_; }
    float GetStartDelay() const { return startDelay_; }
    /// A type of InterpolatorFactory or a curve: the later one holds. -1 and null are ignored.
    void SetTransitionCurveType(int type);
    void SetInterpolator(const std::shared_ptr<Interpolator>& interpolator);
    /// A precluded component of the old tree, and all below it, keep the places that the run gave
    /// them.
    void PrecludeElement(int id, bool preclude);
    /// The index among the precluded ids, or -1.
    int IsPrecludeElement(int id) const;
    /// Replaces the one before. It is called after each run, and may begin the next.
    virtual void AddTransitionEndListener(std::function<void()> listener);

    // A run. --------------------------------------------------------------------------------------

    /// Of an id, the first position and the last component are kept.
    virtual void SaveProperties(UIComponent* component, bool isStart);
    /// `oldTree` lies in `newRoot` now, and goes to `holder` at the end. Each may be null. Does
    /// nothing during a run.
    virtual void CreateAnimators(UIComponentContainer* newRoot, UIComponentContainer* holder,
                                 UIComponent* oldTree);
    /// Once after CreateAnimators.
    virtual void RunAnimators();
    /// Restores the old tree, puts all back where it belongs, and calls the end listener.
    virtual void OnTransitionEnd();
    /// Takes a run to its end at once.
    virtual void FinishRun();
    /// Forgets the saves of a run that has not begun.
    virtual void DropSaves();

    /// The index among the saved components that have a symbol, or -1.
    int IsExistSymbol(const std::string& symbol) const;
    /// The index among the shared elements, or -1.
    int IsSharedElement(const std::string& symbol) const;

    // For groups. ---------------------------------------------------------------------------------

    /// Whether it is this transition, or runs as a part of it.
    virtual bool Contains(const Transition* transition) const { return transition == this; }
    /// For the present run, if there is one: its end starts the first successor that still lives,
    /// and calls the end listener only when there is none. These go before those that it has, which
    /// are of an outer sequence.
    virtual void AddSuccessors(const Links& successors);

protected:
    using AnimatorPointer = std::unique_ptr<ViewPropertyAnimator>;
    using VectorsById = std::unordered_map<int, Vector2<int>>;

    /// The way of a component, in content positions.
    struct Way {
        Vector2<int> start;
        Vector2<int> end;
    };

    explicit Transition(SlideType type);

    // What an effect changes. None of these may call a listener. ----------------------------------

    /// The animator of one captured component; null for a component that is gone.
    virtual AnimatorPointer CreateAnimator(UIComponent* component);
    virtual void LogCreation(int id, bool made) const;
    /// Gives the component and all below it what they had at the start save.
    virtual void RestoreOldViews(UIComponent* component);
    /// For a component whose animator may not have come to its end, as outside the scene.
    virtual void SkipToEnd(UIComponent& component);
    /// Forgets the data of a run. An override calls its base.
    virtual void ClearRun();

    // What an effect builds with. -----------------------------------------------------------------

    /// The old component of the symbol, unless that is `component` itself.
    UIComponent* FindCounterpart(const UIComponent& component) const;
    /// The component will get the animator of its id, and may become the old one of a pair.
    void Capture(UIComponent& component);
    /// Under its own id at the start, under `endId` at the end.
    void SavePosition(const UIComponent& component, bool isStart, int endId);
    /// Makes the new component that of a shared element, and hides it. That calls listeners.
    void Share(UIComponent& component);
    bool IsShared(const UIComponent& component) const;

    /// With target, duration and delay. Null, with a log line, for null.
    AnimatorPointer MakeAnimator(UIComponent* component) const;
    void ApplyCurve(ViewPropertyAnimator& animator) const;
    Way GetWay(int id) const;
    /// From the start to the end; or `relative`, by as much from where the component stands.
    static void Move(ViewPropertyAnimator& animator, const Way& way, bool relative);

    /// False during a run.
    bool BeginRun(UIComponentContainer* newRoot, UIComponentContainer* holder,
                  UIComponent* oldTree);
    /// Logs the creation, and keeps what is not null.
    void AddAnimator(int id, AnimatorPointer animator);
    void EndRun();
    /// For a destructor: links read null from now on, and a run ends while the overrides are there.
    void AbandonRun();

    float startDelay_ = 0;
    VectorsById startPos_;

private:
    using Animators = std::vector<AnimatorPointer>;
    using ComponentLinks = std::vector<SharedDataPointer<UIComponent>>;
    static constexpr int NO_CURVE_TYPE = -1;

    struct SharedParam {
        std::string symbol;
        SharedDataPointer<UIComponent> sharedView_;  // that of the new tree
    };

    static void ShowSharedViews(const std::vector<SharedParam>& params);
    void OnAnimatorStopped(UIComponent* target);
    void RestoreOldTree();

    SelfReference<Transition> self_{this};
    float duration_ = 500;
    int curveType_ = NO_CURVE_TYPE;
    std::shared_ptr<Interpolator> interpolator_;
    SlideOffsets offsets_ = CalcPos(SlideType::FROM_LEFT);
    std::vector<int> precludeIds_;
    std::function<void()> endListener_;

    // The saves.
    VectorsById endPos_;
    VectorsById screenPos_;  // where the old components of shared elements were seen last
    std::unordered_map<uint64_t, Vector2<int>> oldPositions_;  // by the unique id
    std::unordered_map<int, SharedDataPointer<UIComponent>> capturedViews_;
    ComponentLinks symbolViews_;
    std::vector<SharedParam> sharedParams_;

    // From CreateAnimators to the end.
    std::shared_ptr<void> run_;  // who calls out watches it: it ends with the run or the transition
    std::unique_ptr<TransitionStage> stage_;
    Animators animators_;
    bool started_ = false;
    size_t unfinished_ = 0;
    ComponentLinks cutShort_;
    Links successors_;
};

}  // namespace KIVO::QOR
