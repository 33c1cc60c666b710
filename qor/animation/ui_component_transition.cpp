/*
 * Animates the children of a container when they are added, removed or moved by a layout. The
 * setup methods run before the layout: they collect changes in prepared_ and note in oldPositions_
 * where the children were. RunTransition runs after it, turns the differences in position into
 * further changes and plays everything together in animatorSet_. When the set stops, OnRunStopped
 * restores the looks, releases the changes and calls the two callbacks of the user. Callbacks may
 * call back into this class, so several methods check the state again after StopTransition, and
 * members are emptied before their contents are used.
 */
#include "qor/animation/ui_component_transition.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "base/call_if_set.h"
#include "base/logger.h"
#include "base/numbers.h"
#include "qor/component/ui_component_container.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

namespace KIVO::QOR {

namespace {

using Link = SharedDataPointer<UIComponent>;

/// The look from which an added child grows, and to which a removed child shrinks.
const AnimationEffect::Values VANISHED{.alpha = 0, .scale = {0.01f, 0.01f}};

}  // namespace

UIComponentTransition::UIComponentTransition() {
    // Called once the set as a whole has stopped. The single changes have stop callbacks of their
    // own.
    animatorSet_.SetStopCallback([this] { OnRunStopped(); });
}

UIComponentTransition::~UIComponentTransition() {
    LogDebug("~UIComponentTransition");
    UIComponentContainer* container = GetAttachedLayout();
    // The container may have been given another transition since, which must stay.
    if (container != nullptr && container->GetComponentTransition() == this) {
        container->SetComponentTransition(nullptr);
    }
    // Ends the run while the members that its callbacks use still exist. Clear then releases what
    // is left. The class is named because an override in a derived class cannot be reached from
    // here.
    UIComponentTransition::StopTransition();
    Clear();
}

// Settings. ---------------------------------------------------------------------------------------

bool UIComponentTransition::RequireType(unsigned type, const char* call) {
    // The type is unsigned, so a negative number passed by a caller becomes a large one and is
    // refused here too.
    if (type >= TYPE_COUNT) {
        LogError("Invalid transition type for %s", call);
    }
    return type < TYPE_COUNT;
}

void UIComponentTransition::EnableTransition(unsigned type) {
    if (RequireType(type, "EnableTransition(type)")) {
        enabledTypes_.set(type);
    }
}

void UIComponentTransition::DisableTransition(unsigned type) {
    if (RequireType(type, "DisableTransition(type)")) {
        enabledTypes_.reset(type);
    }
}

bool UIComponentTransition::IsTransitionEnabled(unsigned type) const {
    // The order matters: an invalid type is logged and gives false before it can be used as an
    // index.
    return RequireType(type, "IsTransitionEnabled(type)") && enabledTypes_[type];
}

void UIComponentTransition::SetDuration(unsigned type, unsigned duration) {
    if (!RequireType(type, "SetDuration(type, duration)")) {
        return;
    }
    // The three conditions overlap. CHANGE_APPEARING with 200 sets both the appearing and the
    // changing duration to 200, APPEARING sets just the former, and CHANGING just the latter. The
    // three types for moves share one duration, so the last call wins.
    if (type == APPEARING || type == CHANGE_APPEARING) {
        appearingDuration_ = duration;
    }
    if (type == DISAPPEARING || type == CHANGE_DISAPPEARING) {
        disappearingDuration_ = duration;
    }
    if (type != APPEARING && type != DISAPPEARING) {  // the three other types are for moves
        changingDuration_ = duration;
    }
}

void UIComponentTransition::SetViewPropertyAnimator(unsigned type, ViewPropertyAnimator* animator) {
    customAnimators_[type] = animator;
}

ViewPropertyAnimator* UIComponentTransition::GetViewPropertyAnimator(unsigned type) const {
    // Looks the type up without adding an entry. Callers take a null result as the sign to use the
    // default effect and durations.
    const auto found = customAnimators_.find(type);
    return found != customAnimators_.end() ? static_cast<ViewPropertyAnimator*>(found->second.Get())
                                           : nullptr;
}

void UIComponentTransition::SetEndAnimationCallback(std::function<void()> callback) {
    // Serves one run only, as OnRunStopped takes it out. While it is set, it also makes the
    // callback responsible for completing removals, see OnDisappeared.
    endAnimationCallback_ = std::move(callback);
}

void UIComponentTransition::SetOnChangedCallback(std::function<void()> callback) {
    onChangedCallback_ = std::move(callback);
}

// The container. ----------------------------------------------------------------------------------

void UIComponentTransition::AttachToLayout(UIComponentContainer* container) {
    // container_ is already the new one when the old setup is abandoned. Pending removals still
    // reach the old container, because each change remembers it in removedFrom.
    const Link old = std::exchange(container_, container);
    if (old && old != container_) {
        AbandonSetup();  // it was for the children of the old container
    }
}

UIComponentContainer* UIComponentTransition::GetAttachedLayout() const {
    return static_cast<UIComponentContainer*>(container_.Get());
}

bool UIComponentTransition::AnimatesMoves() const {
    // One enabled type is enough for all moves. The result also tells callers that there is a
    // container.
    return container_ && (enabledTypes_[CHANGE_APPEARING] || enabledTypes_[CHANGE_DISAPPEARING] ||
                          enabledTypes_[CHANGING]);
}

bool UIComponentTransition::CanAnimateMove(const UIComponent& child) const {
    // A child that is being added or removed already has a change of its own, and must not get a
    // second one for its move.
    return child.GetVisibility() != UIComponent::HIDDEN &&
           !addedOrRemoved_.contains(child.GetUniqueId());
}

bool UIComponentTransition::IsInOtherContainer(const UIComponent& child) const {
    if (!container_) {
        return false;
    }
    // The parent decides if there is one. A removed child has none, but may still be shown while
    // it disappears, so the layer group that shows it is checked next. A child that is shown
    // nowhere counts as not being in another container.
    if (child.GetParent() != nullptr) {
        return child.GetParent() != GetAttachedLayout();
    }
    const UILayerGroup* shownIn = child.GetLayerGroup().GetParent();
    return shownIn != nullptr && shownIn != &container_->GetContentLayerGroup();
}

// Setting up. -------------------------------------------------------------------------------------

void UIComponentTransition::SetupAppearingAnimation(UIComponent* child) {
    if (child == nullptr) {
        return;
    }
    // Comes before the check of the type: a removal that was prepared earlier is outdated once the
    // child is added again, even if appearing is not animated.
    DropPrepared(*child);
    if (!enabledTypes_[APPEARING]) {
        return;
    }
    StopTransition();
    // A callback of the run that has just ended may have removed the child again.
    if (!addedOrRemoved_.contains(child->GetUniqueId())) {
        SetupAppearing(*child);
    }
}

void UIComponentTransition::SetupDisappearingAnimation(UIComponent* child) {
    if (child == nullptr || !enabledTypes_[DISAPPEARING]) {
        return;
    }
    StopTransition();
    // Adding and removing a child before the next run cancel each other out. Then there is nothing
    // to animate, and the removal is completed at once.
    const bool wasToAppear = DropPrepared(*child);
    if (!wasToAppear) {
        SetupDisappearing(*child);
    } else if (UIComponentContainer* container = GetAttachedLayout()) {
        container->ClearDisappearingComponent(child);  // the child has not been shown yet
    }
}

void UIComponentTransition::SetupChangingAnimation() {
    if (!AnimatesMoves()) {
        return;
    }
    GetAttachedLayout()->ForEachVirtualChild([&](UIComponent& child) {
        // Before its first layout, a child has no old position.
        if (CanAnimateMove(child) && child.IsAttachedToWindow()) {
            // emplace keeps an existing entry. If this is called twice before a run, the older
            // position counts, and the move covers the whole way.
            oldPositions_.emplace(child.GetUniqueId(),
                                  OldPosition{&child, child.GetUnanimatedPosition()});
        }
    });
}

void UIComponentTransition::AnimateMoveWith(UIComponent* child, const UIComponent* neighbour) {
    if (child == nullptr || neighbour == nullptr) {
        return;
    }
    // Gives the child an invented old position, so that it seems to have moved as far as its
    // neighbour. If the neighbour went from y = 0 to 50 and the child is now at 120, its old
    // position becomes 70. This needs the new layout, and has to come before RunTransition, which
    // clears the old positions. A child that has an old position keeps it.
    const auto found = oldPositions_.find(neighbour->GetUniqueId());
    if (found != oldPositions_.end()) {
        oldPositions_.emplace(
            child->GetUniqueId(),
            OldPosition{child, child->GetUnanimatedPosition() - GetMoveDistance(found->second)});
    }
}

Vector2<int> UIComponentTransition::GetMoveDistance(const OldPosition& old) const {
    // Zero stands for every reason not to animate, also for a child that no longer exists. Callers
    // can therefore use the child whenever the distance is not zero.
    const bool isAnimated = AnimatesMoves() && old.child && CanAnimateMove(*old.child) &&
                            !IsInOtherContainer(*old.child);
    return isAnimated ? old.child->GetUnanimatedPosition() - old.position : Vector2<int>();
}

UIComponentTransition::Change& UIComponentTransition::AddPrepared(Type type, UIComponent& child) {
    // The callbacks and addedOrRemoved_ refer to this element. That works because a list does not
    // move its elements, even when they are spliced into another list.
    Change& change = prepared_.emplace_back();
    change.type = type;
    if (const ViewPropertyAnimator* custom = GetViewPropertyAnimator(type)) {
        change.CopySettingsFrom(*custom);
    }
    change.SetTarget(&child);
    change.SetViewAnimatorStopCallback([&change](UIComponent* /*child*/) { change.Restore(); });
    // Moves get no entry, since the map tells which children are excluded from moves.
    if (type != CHANGING) {
        addedOrRemoved_[child.GetUniqueId()] = std::prev(prepared_.end());
    }
    return change;
}

bool UIComponentTransition::DropPrepared(const UIComponent& child) {
    const auto entry = addedOrRemoved_.extract(child.GetUniqueId());
    if (!entry) {
        return false;
    }
    // Read before the change is erased, because the entry only points to it.
    const bool wasToAppear = entry.mapped()->type == APPEARING;
    prepared_.erase(entry.mapped());
    return wasToAppear;
}

void UIComponentTransition::SetupAppearing(UIComponent& child) {
    Change& change = AddPrepared(APPEARING, child);
    // A custom animator brings its own duration and look, so the defaults apply only without one.
    if (GetViewPropertyAnimator(APPEARING) == nullptr) {
        change.SetDuration(appearingDuration_);
        change.from = VANISHED;
    }
}

void UIComponentTransition::SetupDisappearing(UIComponent& child) {
    Change& change = AddPrepared(DISAPPEARING, child);
    // Kept in the change itself, as the transition may be attached to another container before the
    // removal is complete.
    change.removedFrom = container_;
    // Replaces the callback from AddPrepared. OnDisappeared restores the look itself.
    change.SetViewAnimatorStopCallback(
        [this, &change](const UIComponent* target) { OnDisappeared(change, target); });
    if (GetViewPropertyAnimator(DISAPPEARING) != nullptr) {
        return;
    }
    change.SetDuration(disappearingDuration_);
    change.to = VANISHED;
    changingDelay_ = disappearingDuration_;  // the other children move once this one is gone
}

void UIComponentTransition::SetupChanging(UIComponent& child, const Vector2<int>& distance) {
    Change& change = AddPrepared(CHANGING, child);
    // The layout has already put the child at its new place, so the offset leads back to the old
    // one. After a move from y = 100 to 40, the distance is -60 and the offset starts at 60, which
    // shows the child at 100.
    change.from.offset = -distance;
    if (GetViewPropertyAnimator(CHANGING) == nullptr) {
        change.SetDuration(changingDuration_);
        change.SetDelay(changingDelay_);
    }
}

UIComponentTransition::Changes UIComponentTransition::TakePrepared() {
    // Its entries point into prepared_, so both have to be emptied together.
    addedOrRemoved_.clear();
    oldPositions_.clear();
    changingDelay_ = 0;
    return std::exchange(prepared_, {});
}

void UIComponentTransition::AbandonSetup() {
    Discard(TakePrepared());
}

// Running. ----------------------------------------------------------------------------------------

void UIComponentTransition::RunTransition() {
    // 1. The present run ends, unless the layout has changed nothing.
    const auto isMoved = [this](const auto& entry) {
        return GetMoveDistance(entry.second) != Vector2<int>();
    };
    // A layout that changes nothing must not cut the present run short. The positions are still
    // dropped, so that the next setup notes new ones.
    if (IsRunning() && prepared_.empty() && std::ranges::none_of(oldPositions_, isMoved)) {
        oldPositions_.clear();
        return;
    }
    StopTransition();
    if (IsRunning()) {  // a callback has laid out the container, and so has begun the new run
        return;
    }

    // 2. The children that the layout has moved get their changes too.
    for (const auto& entry : oldPositions_) {
        if (isMoved(entry)) {
            // Adds to prepared_ and leaves oldPositions_ alone, so the loop over the latter can go
            // on.
            SetupChanging(*entry.second.child, GetMoveDistance(entry.second));
        }
    }

    // 3. All changes play together, but not those of children that are in another container now.
    Changes changes = TakePrepared();
    // This is checked after StopTransition, whose callbacks may have put a child elsewhere. A
    // change without a target stays in the list.
    changes.remove_if([this](const Change& change) {
        const UIComponent* child = change.GetTarget();
        return child != nullptr && IsInOtherContainer(*child);
    });
    Play(std::move(changes));
}

void UIComponentTransition::Play(Changes changes) {
    std::vector<Animator*> group;
    group.reserve(changes.size());
    for (Change& change : changes) {
        group.push_back(&change);
    }
    // Must come before Start, since the stop callback looks for the changes in running_. The
    // pointers in the group stay valid, as splicing does not move the elements.
    running_.splice(running_.end(), changes);
    animatorSet_.Clear();
    animatorSet_.AddParallelAnimators(group);
    animatorSet_.Start();
}

void UIComponentTransition::StopTransition() {
    // Runs the stop callbacks before it returns, so a caller must expect that children were added,
    // removed or laid out meanwhile.
    animatorSet_.End();
}

void UIComponentTransition::EndAnimationOffset(const UIComponent& child) {
    // Ends just the movement of the effect. The animator of the child goes on, and so does the
    // rest of the run.
    for (Change& change : running_) {
        if (change.effect && change.effect->GetComponent() == &child) {
            change.effect->StopMoving(/*x=*/true, /*y=*/true);
        }
    }
}

// One child. --------------------------------------------------------------------------------------

void UIComponentTransition::Change::Start() {
    UIComponent* child = GetTarget();
    // Remembers whether a stop callback can be expected: a refused start does not call it, so
    // Discard has to complete the removal instead.
    started = child != nullptr && child->IsAddedToScene();
    if (started) {
        // The start look has to be in place before the animator starts, because a custom animator
        // takes its start position from the child.
        ShowStart(*child);
    }
    ViewPropertyAnimator::Start();
}

void UIComponentTransition::Change::ShowStart(UIComponent& child) {
    if (MovesTarget()) {
        // The custom animator moves the child itself, and begins at the old position.
        const Vector2<int> start = child.GetContentPosition() + std::exchange(from.offset, {});
        child.SetContentPosition(start.x, start.y);
    }
    effect.emplace(child, from);
    if (child.IsDragged()) {
        effect->StopMoving(/*x=*/true, /*y=*/true);
    }
}

void UIComponentTransition::Change::OnUpdate(UIComponent& child, float value) {
    // There is no effect if the child was outside the scene at the start, or once its look has
    // been restored.
    if (effect) {
        effect->Show(AnimationEffect::Values::Between(from, to, value));
    }
    ViewPropertyAnimator::OnUpdate(child, value);
}

void UIComponentTransition::Change::Restore() {
    // Makes repeated calls harmless: both the stop callback and ReleaseLastRun call this, and the
    // second call finds no effect. While the animator is not idle, the look is still in use.
    if (!effect || !IsIdle()) {
        return;
    }
    effect.reset();
    // Only a removed child gets its old values back. One that has appeared or moved keeps what the
    // custom animator has set.
    if (type == DISAPPEARING && GetTarget() != nullptr) {
        Reset();  // undoes what a custom animator has changed
    }
}

void UIComponentTransition::Change::CompleteRemoval() {
    // Emptied first, so that the container is told once at most, whichever path gets here first.
    const Link container = std::exchange(removedFrom, {});
    if (container && GetTarget() != nullptr) {
        static_cast<UIComponentContainer&>(*container).ClearDisappearingComponent(GetTarget());
    }
}

// The end of a run. -------------------------------------------------------------------------------

void UIComponentTransition::OnDisappeared(Change& change, const UIComponent* child) {
    if (child == nullptr || !child->IsValid()) {
        LogError("UIComponentTransition ViewAnimatorStopCallback pendingView_ was destroyed");
        return;
    }
    // The look is not restored here but in ReleaseLastRun, which runs before the callback is
    // called.
    if (endAnimationCallback_) {
        change.removedFrom = nullptr;  // the callback has to complete the removal
        return;
    }
    change.Restore();
    change.CompleteRemoval();
}

void UIComponentTransition::OnRunStopped() {
    // The order lets a callback begin a new run: by then, the changes of the old one are gone.
    // Each callback is taken out of its member before the call, so it is called once and may set
    // its successor.
    ReleaseLastRun();
    CallIfSet(std::exchange(endAnimationCallback_, nullptr));
    CallIfSet(std::exchange(onChangedCallback_, nullptr));
}

void UIComponentTransition::ReleaseLastRun() {
    // If a callback has already begun the next run, running_ holds changes that are in use.
    if (IsRunning()) {
        return;
    }
    // The set has plain pointers to the changes, so it must forget them before they are given
    // away.
    animatorSet_.Clear();
    Changes over = std::exchange(running_, {});
    for (Change& change : over) {
        change.Restore();
    }
    Discard(std::move(over));
}

void UIComponentTransition::Discard(Changes changes) {
    for (Change& change : changes) {
        // Has an effect only for a disappearing change, as the others have no removedFrom.
        if (!change.started) {  // otherwise the stop callback completes the removal
            change.CompleteRemoval();
        }
    }
    // Destroys them later: this may be called by an animator that is stopping.
    ReleaseOnUiThread(std::make_unique<Changes>(std::move(changes)));
}

void UIComponentTransition::Clear() {
    // Does nothing while a run is going on, which is why the destructor stops the run first.
    ReleaseLastRun();
    AbandonSetup();
}

}  // namespace KIVO::QOR
