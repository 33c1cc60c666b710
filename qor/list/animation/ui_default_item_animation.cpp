/*
 * Plays list changes as temporary effects of alpha and offset, laid over components without
 * changing their layout positions. Each Animate function uses ResetAnimation to read and end what
 * the component shows now, and Record to add an item to `items_`. RunPendingAnimations then turns
 * the queued items into running animators, and Finish is the one exit through which an item leaves
 * `items_`. Hooks called on the way may end other items, so loops run over copies and check the
 * phase first. The callbacks of the child manager create and drop the animators, and let items
 * that scroll into view join a move.
 */
#include "qor/list/animation/ui_default_item_animation.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "base/logger.h"
#include "base/numbers.h"
#include "qor/animation/view_property_animator.h"
#include "qor/list/layout/ui_list_layout_manager.h"
#include "qor/list/recycle/ui_child_manager.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/touch/ui_item_touch_expand.h"
#include "qor/list/ui_list_component.h"
#include "qor/list/ui_state.h"
#include "qoranimation/interpolators.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

namespace KIVO::QOR {
namespace {

/// Added items wait for the sum of two durations, which has to fit into 64 bits.
constexpr int64_t LONGEST_DURATION = std::numeric_limits<int64_t>::max() / 2;

/// Too faint to be seen. It is not 0, because a component that is drawn with an alpha of 0 gets no
/// touches.
constexpr float UNSEEN_ALPHA = 0.0005f;

// One interpolator, created at the first call, serves the animators of all instances.
const std::shared_ptr<Interpolator>& DefaultInterpolator() {
    static const std::shared_ptr<Interpolator> interpolator =
        std::make_shared<AccelerateDecelerateInterpolator>();
    return interpolator;
}

}  // namespace

UIDefaultItemAnimation::~UIDefaultItemAnimation() {
    // The listener goes first, because EndAnimations would call it if an animation is running. The
    // callbacks of the child manager capture `this`, so SetListComponent has to unregister them
    // before the object is gone.
    SetFinishedListener(nullptr);
    // A virtual call in a destructor does not reach a subclass, so the hooks that a subclass
    // overrides are not called for these ends.
    UIDefaultItemAnimation::EndAnimations();
    SetListComponent(nullptr);
}

bool UIDefaultItemAnimation::CanReuseUpdatedComponentOwner(UIComponentOwner& owner,
                                                           const std::vector<int64_t>& payloads) {
    return !payloads.empty() || owner.IsInvalid();
}

// Recording. --------------------------------------------------------------------------------------

bool UIDefaultItemAnimation::AnimateRemove(UIComponentOwner& owner) {
    LogInfo("UIDefaultItemAnimation:%s IN:%p, %p", __func__, owner.GetItemView(), &owner);
    const AnimationEffect::Values shown = ResetAnimation(owner);
    // The offset is the same at both ends, so the item fades where it is seen. An item with an
    // alpha of 0.5, drawn 20 pixels below its position, goes from 0.5 to 0 and stays 20 pixels
    // below. An owner without a component is queued too, and Start finishes it at once.
    Record(Kind::REMOVE, owner, shown, {.alpha = 0, .offset = shown.offset});
    return true;
}

bool UIDefaultItemAnimation::AnimateAdd(UIComponentOwner& owner) {
    LogInfo("UIDefaultItemAnimation:%s IN:%p, %p", __func__, owner.GetItemView(), &owner);
    if (owner.GetItemView() == nullptr) {
        return false;
    }
    // The returned look is dropped on purpose: an addition starts at an alpha of 0, whatever was
    // seen before.
    ResetAnimation(owner);
    Record(Kind::ADD, owner, {.alpha = 0}, {});
    return true;
}

bool UIDefaultItemAnimation::AnimateMove(UIComponentOwner& owner, int fromX, int fromY, int toX,
                                         int toY) {
    UIComponent* component = owner.GetItemView();
    LogInfo("UIDefaultItemAnimation:%s IN:%p from[%d, %d] to [%d, %d]", __func__, component, fromX,
            fromY, toX, toY);
    if (component == nullptr) {
        return false;
    }
    const Vector2<int> distance = Vector2(toX, toY) - Vector2(fromX, fromY);
    // This check has to come before ResetAnimation, which would end the very animation that is to
    // go on.
    if (distance == Vector2<int>() && IsComingToRest(*component)) {
        ForwardMoveFinished(owner);  // the present animation already ends at this position
        return false;
    }
    // The offset counts from the new position.
    const Vector2<int> startOffset = ResetAnimation(owner).offset - distance;
    // The item is already seen at its new position, for example if it was drawn 20 pixels below
    // the old one and moves down by 20. The same happens if a removal that fades in place is
    // followed by a move of distance 0: ResetAnimation has then made the item fully visible again.
    if (startOffset == Vector2<int>()) {
        ForwardMoveFinished(owner);
        return false;
    }
    // Only the offset is taken over, not the alpha, so a move that interrupts a removal shows the
    // item at full strength at once. Example for the offset: an item on its way from 0 to 40 is
    // seen at 20, so its offset is -20. If its target becomes 60, the distance is 20 and the new
    // offset -40, and 60 - 40 is 20 again.
    Record(Kind::MOVE, owner, {.offset = startOffset}, {});
    return true;
}

bool UIDefaultItemAnimation::AnimateChange(UIComponentOwner& oldOwner, UIComponentOwner& newOwner,
                                           int fromX, int fromY, int toX, int toY) {
    LogInfo("UIDefaultItemAnimation:%s IN", __func__);
    if (&oldOwner == &newOwner) {
        // With a single owner there are no two components to cross-fade, so what remains of the
        // change is at most a move.
        return AnimateMove(oldOwner, fromX, fromY, toX, toY);
    }
    if (oldOwner.GetItemView() == nullptr || newOwner.GetItemView() == nullptr) {
        return false;
    }
    // The new component starts at the place of the old one. It can't be seen yet, but already gets
    // the touches.
    const Vector2<int> distance = Vector2(toX, toY) - Vector2(fromX, fromY);
    // Only the look of the old component counts, as both components start from it. It has to be
    // read before the old animation ends.
    const AnimationEffect::Values shown = ResetAnimation(oldOwner);
    ResetAnimation(newOwner);
    // Both components are drawn at the same place throughout. If the item goes from 40 to 20, the
    // distance is -20: the old component stays at 40 and its offset goes from 0 to -20, while the
    // new one is at 20 and its offset goes from 20 to 0.
    Record(Kind::CHANGE, oldOwner, shown, {.alpha = 0, .offset = distance}, /*oldItem=*/true);
    // The new component never starts brighter than the old one was. If the old one still waited to
    // fade in, with an alpha of 0, the new one starts at 0 too.
    const float alpha = std::min(UNSEEN_ALPHA, shown.alpha);
    Record(Kind::CHANGE, newOwner, {.alpha = alpha, .offset = shown.offset - distance}, {});
    return true;
}

// Searches the effects instead of comparing `Item::component`, so that it also finds a follower,
// whose effect belongs to the item of its neighbour. Without an effect, the default values are
// returned.
AnimationEffect::Values UIDefaultItemAnimation::GetEffectValuesOf(
    const UIComponent& component) const {
    for (const auto& item : items_) {
        for (const AnimationEffect& effect : item->effects) {
            if (effect.GetComponent() == &component) {
                return effect.GetValues();
            }
        }
    }
    return {};
}

// FindMove covers moves and their followers, the search below additions and the new owner of a
// change. Removals and old owners fade away, so they must not count.
bool UIDefaultItemAnimation::IsComingToRest(const UIComponent& component) const {
    return FindMove(component) != nullptr ||
           std::ranges::any_of(items_, [&component](const auto& item) {
               return item->component == &component && item->kind != Kind::REMOVE && !item->oldItem;
           });
}

AnimationEffect::Values UIDefaultItemAnimation::ResetAnimation(UIComponentOwner& owner) {
    LogInfo("UIDefaultItemAnimation:%s IN", __func__);
    AnimationEffect::Values shown;
    if (UIComponent* component = owner.GetItemView()) {
        if (!HasAnimator(*component)) {  // AddComponent creates one for each child of the list
            LogError("UIDefaultItemAnimation:%s can not find animator", __func__);
            GetOrCreateAnimator(*component);
        }
        // The values have to be read first, since both StopFollowing and EndAnimation remove
        // effects. Both are needed: EndAnimation only ends items of this owner, and would leave
        // the effect that a neighbour's move has on the component.
        shown = GetEffectValuesOf(*component);
        StopFollowing(*component);
    }
    EndAnimation(owner);
    return shown;
}

void UIDefaultItemAnimation::Record(Kind kind, UIComponentOwner& owner,
                                    const AnimationEffect::Values& from,
                                    const AnimationEffect::Values& to, bool oldItem) {
    UIComponent* component = owner.GetItemView();
    const auto item = std::make_shared<Item>();
    item->kind = kind;
    item->owner = &owner;
    item->component = component;
    item->oldItem = oldItem;
    item->from = from;
    item->to = to;
    if (component != nullptr) {
        // The effect applies from now on, not from the start of the animator. Otherwise the
        // component would show its final look in the frames between.
        item->effects.emplace_back(*component, from);
    }
    items_.push_back(item);
    finishedListenerDue_ = true;
}

// The result shares ownership of the items and is independent of `items_`. Callers need this,
// because Finish erases from `items_` while they loop.
UIDefaultItemAnimation::Items UIDefaultItemAnimation::Select(
    Phase phase, std::initializer_list<Kind> kinds) const {
    Items selected;
    for (const Kind kind : kinds) {
        std::ranges::copy_if(items_, std::back_inserter(selected), [&](const auto& item) {
            return item->kind == kind && item->phase == phase;
        });
    }
    return selected;
}

int UIDefaultItemAnimation::CountPending(Kind kind) const {
    return static_cast<int>(std::ranges::count_if(items_, [kind](const auto& item) {
        return item->kind == kind && item->phase == Phase::PENDING;
    }));
}

// Running. ----------------------------------------------------------------------------------------

int64_t UIDefaultItemAnimation::GetDuration(Kind kind) const {
    // Kind is the index into this array, so both have to keep the same order. A negative duration
    // becomes 0.
    const int64_t durations[] = {GetRemoveDuration(), GetMoveDuration(), GetChangeDuration(),
                                 GetAddDuration()};
    return std::clamp<int64_t>(durations[static_cast<int>(kind)], 0, LONGEST_DURATION);
}

void UIDefaultItemAnimation::RunPendingAnimations() {
    LogInfo("UIDefaultItemAnimation:%s, %d, %d, %d, %d", __func__, CountPending(Kind::REMOVE),
            CountPending(Kind::MOVE), CountPending(Kind::CHANGE), CountPending(Kind::ADD));
    // Remove the animators of destroyed components. RemoveView is not called for these.
    std::erase_if(animators_,
                  [](const auto& entry) { return entry.second->GetTarget() == nullptr; });

    // A stage without items takes no time. This has to be worked out before the loop below, as
    // Start takes items out of the pending phase.
    const auto timeFor = [this](Kind kind) {
        return CountPending(kind) > 0 ? GetDuration(kind) : 0;
    };
    // Removed items fade out first. These are the delays of the next stages, in milliseconds.
    const int64_t secondStage = timeFor(Kind::REMOVE);
    // Moves and changes share a stage, which lasts as long as the longer of them. With durations
    // of 100 for removals, 200 for moves and 300 for changes, additions wait 100 + 300 = 400 ms,
    // or 100 + 200 = 300 ms if nothing has changed.
    const int64_t thirdStage = secondStage + std::max(timeFor(Kind::MOVE), timeFor(Kind::CHANGE));

    // The items are selected once, so those that a hook queues during this loop wait for the next
    // call.
    for (const auto& item :
         Select(Phase::PENDING, {Kind::REMOVE, Kind::MOVE, Kind::CHANGE, Kind::ADD})) {
        if (item->phase == Phase::PENDING) {  // a hook of an earlier start may have ended the item
            Start(item, item->kind == Kind::REMOVE ? 0
                        : item->kind == Kind::ADD  ? thirdStage
                                                   : secondStage);
        }
    }
}

void UIDefaultItemAnimation::Start(const std::shared_ptr<Item>& item, int64_t delay) {
    UIComponent* component = item->component.Get();
    if (!item->owner || component == nullptr || !component->IsAddedToScene()) {
        // Finish still removes the effects and the item. If it stayed in `items_`, IsRunning would
        // go on returning true.
        Finish(item);  // an animator would not run
        return;
    }
    const std::shared_ptr<ViewPropertyAnimator> animator = GetOrCreateAnimator(*component);
    // A component keeps its animator from one animation to the next, so everything has to be set
    // anew here.
    animator->Clear();
    animator->SetInterpolator(DefaultInterpolator());
    animator->SetDuration(GetDuration(item->kind));
    animator->SetDelay(delay);
    LogStart(*item, delay);
    // The plain pointer stays valid because the stop callback, set below, shares ownership of the
    // item. An own component and its followers get the same values, and so move together.
    animator->SetUpdateCallback([item = item.get()](float fraction) {
        for (AnimationEffect& effect : item->effects) {
            effect.Show(AnimationEffect::Values::Between(item->from, item->to, fraction));
        }
    });
    // The stop callback is called however the animation ends. Finish removes both callbacks.
    animator->SetStartCallback([this, item] { NotifyStarting(*item); });
    animator->SetStopCallback([this, item] { Finish(item); });
    // Phase and animator are set before the start, since the start hook may already end this item.
    // End then has to find it running, with an animator to cancel. The local pointer keeps the
    // animator alive even if that happens.
    item->phase = Phase::RUNNING;
    item->animator = animator;
    animator->Start();
}

void UIDefaultItemAnimation::LogStart(const Item& item, int64_t delay) {
    const UIComponent* component = item.component.Get();
    if (item.kind == Kind::REMOVE) {
        LogInfo("UIDefaultItemAnimation:%s IN:%p", "AnimateRemoveImpl", component);
    } else if (item.kind == Kind::MOVE) {
        // The component already lies at its target, so the start is found by adding the offset: at
        // 20 with an offset of 20, it moves from 40 to 20. Start has made sure that the component
        // exists.
        const Vector2<int> to(component->GetLeft(), component->GetTop());
        const Vector2<int> from = to + item.from.offset;
        LogInfo("UIDefaultItemAnimation:%s IN:%p is from[%d, %d] to[%d, %d], delay:%d",
                "AnimateMoveImpl", component, from.x, from.y, to.x, to.y, SaturatedInt(delay));
    } else if (item.kind == Kind::ADD) {
        LogInfo("UIDefaultItemAnimation:%s IN:%ld", "AnimateAddImpl", delay);
    }
}

// Ending. -----------------------------------------------------------------------------------------

void UIDefaultItemAnimation::EndAnimation(UIComponentOwner& owner) {
    if (owner.GetItemView() == nullptr) {
        return;
    }
    LogInfo("UIDefaultItemAnimation:%s IN:%p, %p, %d, %d, %d, %d", __func__, owner.GetItemView(),
            &owner, CountPending(Kind::MOVE), CountPending(Kind::REMOVE), CountPending(Kind::ADD),
            CountPending(Kind::CHANGE));
    Items own;
    // Compares owners, so ending the old owner of a change leaves the animation of the new one
    // running.
    std::ranges::copy_if(items_, std::back_inserter(own),
                         [&owner](const auto& item) { return item->owner == &owner; });
    End(own);
}

void UIDefaultItemAnimation::EndAnimations() {
    // Keeps Finish from calling the finished listener. This function calls it at its end, but only
    // if an animation was running.
    finishedListenerDue_ = false;
    // Hosts rely on the order in which the hooks for the end are called, here and below.
    End(Select(Phase::PENDING, {Kind::MOVE, Kind::REMOVE, Kind::ADD, Kind::CHANGE}));
    // A host class may override IsRunning, and have animations of its own.
    if (items_.empty() && !IsRunning()) {
        return;
    }
    LogInfo("UIDefaultItemAnimation:%s IN", "CancelAll");
    End(Select(Phase::RUNNING, {Kind::REMOVE, Kind::MOVE, Kind::ADD, Kind::CHANGE}));
    ForwardAnimationsFinished();
}

void UIDefaultItemAnimation::End(const Items& items) {
    for (const auto& item : items) {
        // A hook called for an earlier item may have ended this one. It is then no longer pending
        // and has no animator, so neither branch applies and its end is not reported twice.
        if (item->phase == Phase::PENDING) {
            Finish(item);
        } else if (item->animator != nullptr) {
            item->animator->Cancel();
        }
    }
}

void UIDefaultItemAnimation::Finish(const std::shared_ptr<Item>& item) {
    if (item->animator != nullptr) {
        // The callbacks share ownership of the item, which in turn holds the animator. Removing
        // them breaks this cycle, and keeps a later stop from finishing the item again.
        item->animator->SetStartCallback(nullptr);
        item->animator->SetStopCallback(nullptr);
        item->animator->SetUpdateCallback(nullptr);
        // The animator may be the caller, and the call of NotifyFinished may remove it from
        // `animators_`. So keep it until this call is over.
        ReleaseOnUiThread(std::exchange(item->animator, nullptr));
    }
    // The component gets its own look back before the hook is called, so that the hook does not
    // find it faded or shifted.
    item->effects.clear();
    // Keeps End from finishing the item again if the hook below ends animations itself. The item
    // stays in `items_` until the hook returns, so IsRunning is still true in there.
    item->phase = Phase::FINISHING;

    NotifyFinished(*item);
    std::erase(items_, item);
    // The flag is cleared before the call, so the listener is called once. If the hook of the last
    // item calls EndAnimations, that clears the flag and calls the listener itself, and this
    // condition is then false.
    if (items_.empty() && std::exchange(finishedListenerDue_, false)) {
        ForwardAnimationsFinished();
    }
}

void UIDefaultItemAnimation::NotifyStarting(const Item& item) {
    UIComponentOwner& owner = *item.owner;
    switch (item.kind) {
        case Kind::REMOVE:
            return ForwardRemoveStarting(owner);
        case Kind::MOVE:
            return ForwardMoveStarting(owner);
        case Kind::CHANGE:
            return ForwardChangeStarting(owner, item.oldItem);
        case Kind::ADD:
            return ForwardAddStarting(owner);
    }
}

void UIDefaultItemAnimation::NotifyFinished(const Item& item) {
    // The owner may have been destroyed since the item was queued. There is no one to report to
    // then, but Finish goes on and may still call the finished listener.
    if (!item.owner) {
        return;
    }
    UIComponentOwner& owner = *item.owner;
    switch (item.kind) {
        case Kind::REMOVE:
            return ForwardRemoveFinished(owner);
        case Kind::MOVE:
            return ForwardMoveFinished(owner);
        case Kind::CHANGE:
            return ForwardChangeFinished(owner, item.oldItem);
        case Kind::ADD:
            return ForwardAddFinished(owner);
    }
}

// The list's children. ----------------------------------------------------------------------------

void UIDefaultItemAnimation::SetListComponent(UIListComponent* list) {
    LogInfo("UIDefaultItemAnimation:%s IN:%p, %p", __func__, list, childManager_.get());
    // Unregisters from the former manager before `childManager_` is replaced, as its callbacks
    // would otherwise go on calling this object. `this` is the key of both registrations.
    if (childManager_ != nullptr) {
        childManager_->UnregisterAddViewCallback(this);
        childManager_->UnregisterRemoveViewCallback(this);
    }
    list_ = list;
    childManager_ = list != nullptr ? list->GetChildManager() : nullptr;
    if (childManager_ != nullptr) {
        childManager_->RegisterAddViewCallback(this,
                                               [this](UIComponent& child) { AddComponent(child); });
        childManager_->RegisterRemoveViewCallback(
            this, [this](UIComponent& child) { RemoveView(child); });
    }
}

void UIDefaultItemAnimation::AddComponent(UIComponent& component) {
    LogInfo("UIDefaultItemAnimation:%s IN:%p, %d", __func__, &component,
            static_cast<int>(animators_.size()));
    GetOrCreateAnimator(component);
    FollowNeighbour(component);
}

void UIDefaultItemAnimation::RemoveView(UIComponent& component) {
    LogInfo("UIDefaultItemAnimation:%s IN:%p, %d", __func__, &component,
            static_cast<int>(animators_.size()));
    // Comes before the early return below, because a follower's effect belongs to the item of its
    // neighbour and not to its own animator.
    StopFollowing(component);
    // ResetAnimation creates an animator before anything is queued for a component, so without one
    // there is no animation to end. Erasing the entry does not stop a running animator: its item
    // still holds it, and EndAnimation cancels it.
    if (animators_.erase(&component) == 0) {
        return;
    }
    if (UIComponentOwner* owner = UIListComponent::GetChildComponentOwnerIn(&component)) {
        EndAnimation(*owner);
    }
}

// Looks for the component in the effects, so a move that is finishing, and has cleared them, is
// not found. Changes are left out: they fade as well as slide, and a follower would fade with
// them.
UIDefaultItemAnimation::Item* UIDefaultItemAnimation::FindMove(const UIComponent& component) const {
    const auto found = std::ranges::find_if(items_, [&component](const auto& item) {
        return item->kind == Kind::MOVE &&
               std::ranges::count(item->effects, &component, &AnimationEffect::GetComponent) > 0;
    });
    return found != items_.end() ? found->get() : nullptr;
}

void UIDefaultItemAnimation::FollowNeighbour(UIComponent& component) {
    const UIComponentOwner* owner = UIListComponent::GetChildComponentOwnerIn(&component);
    if (items_.empty() || owner == nullptr || !list_ || !list_->GetListLayoutManager()) {
        return;
    }
    const UIState& state = *list_->GetState();
    if (state.GetLayoutStateStep() != UIState::STATE_START || state.IsInPreLayout()) {
        return;  // the pass itself animates the items that it adds
    }
    // An item that scrolls into view beside a moving item moves along with it. In a grid, the
    // neighbours are the items before and after it in the same lane.
    const int lanes = std::max(1, list_->GetListLayoutManager()->GetLaneCount());
    const UIItemTouchExpand* expand = list_->GetItemTouchExpand();
    // In a grid with 3 lanes, the neighbours of position 7 are 4 and 10. The lower limit of 1
    // above keeps the step from being 0, which would make the item its own neighbour.
    for (const int step : {-lanes, lanes}) {
        const UIComponentOwner* neighbour =
            list_->FindComponentOwnerForLayoutPosition(owner->GetLayoutPosition() + step);
        // A dragged item has moves too, but is seen under the finger instead.
        if (neighbour == nullptr || (expand != nullptr && expand->IsHandlingItem(*neighbour))) {
            continue;
        }
        if (Item* move = FindMove(*neighbour->GetItemView())) {
            // The new component takes over the present offset, and the update callback of the move
            // then advances both. If the neighbour at 40 is drawn at 60, a component placed at 60
            // starts at 80. The search stops here, so that the component follows only one move.
            move->effects.emplace_back(component, GetEffectValuesOf(*neighbour->GetItemView()));
            return;
        }
    }
}

void UIDefaultItemAnimation::StopFollowing(UIComponent& component) {
    for (const auto& item : items_) {
        // The effect of the component's own animation stays. Only EndAnimation may end that one,
        // because its end has to be reported.
        if (item->component != &component) {
            item->effects.remove_if([&component](const AnimationEffect& effect) {
                return effect.GetComponent() == &component;
            });
        }
    }
}

bool UIDefaultItemAnimation::HasAnimator(const UIComponent& component) const {
    const auto found = animators_.find(&component);
    // The animator may belong to a destroyed component that had the same address.
    return found != animators_.end() && found->second->GetTarget() == &component;
}

const std::shared_ptr<ViewPropertyAnimator>& UIDefaultItemAnimation::GetOrCreateAnimator(
    UIComponent& component) {
    if (!HasAnimator(component)) {
        const auto animator = std::make_shared<ViewPropertyAnimator>();
        animator->SetTarget(&component);
        // Also replaces the animator that a destroyed component at the same address has left
        // behind.
        animators_[&component] = animator;
    }
    // The reference points into the map, and is valid only until the entry is erased. Start
    // therefore copies the pointer before it calls any hook.
    return animators_.at(&component);
}

}  // namespace KIVO::QOR
