#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "base/shared_data_pointer.h"
#include "base/type_id.h"
#include "qor/list/animation/item_owner_info.h"

namespace KIVO::QOR {

class UIComponentOwner;
class UIState;

/// The functions of a list that its item animation calls.
class OnItemAnimationCallbacks {
public:
    const SelfReference<OnItemAnimationCallbacks>& GetSelfReference() const { return self_; }

    /// Called when the animation of an item has ended.
    std::function<void(UIComponentOwner*)> onAnimationFinished;
    /// Called when another list is about to use the animation.
    std::function<void()> onAnimationTaken;

private:
    SelfReference<OnItemAnimationCallbacks> self_{this};
};

/// The functions of an application that the item animation calls.
struct OnItemAnimationFinishedCallbacks {
    /// Called when the last running animation has ended.
    std::function<void()> onAnimationsFinished;
};

/// Animates the items of a list after a layout pass. For each item, the list calls one of the
/// Animate functions with the rectangles of the item before and after the pass. This queues an
/// animation. With the next frame, the list calls RunPendingAnimations, which starts all that are
/// queued.
///
/// The list does not own its item animation. Either may be destroyed first.
class UIItemAnimation {
    QOR_ROOT_TYPE(UIItemAnimation)

public:
    using HandleType = UIItemAnimation;  // the host's handles point to this class
    using Info = std::shared_ptr<ItemOwnerInfo>;

    // In milliseconds.
    static constexpr int64_t DEFAULT_ADD_DURATION = 120;
    static constexpr int64_t DEFAULT_REMOVE_DURATION = 120;
    static constexpr int64_t DEFAULT_MOVE_DURATION = 250;
    static constexpr int64_t DEFAULT_CHANGE_DURATION = 250;

    virtual ~UIItemAnimation() = default;

    const SelfReference<UIItemAnimation>& GetSelfReference() const { return self_; }

    // Called by the list. -------------------------------------------------------------------------
    //
    // The Animate functions return whether they have queued an animation. The list does not recycle
    // an owner until ForwardAnimationFinished is called for it.

    /// Animates an item that has been removed or has left the view. `postInfo` is null unless the
    /// layout manager has placed the item outside the view to show where it goes.
    virtual bool AnimateDisappearance(UIComponentOwner& owner, Info preInfo, Info postInfo) = 0;
    /// Animates an item that has been added or has come into view. `preInfo` is null unless it is
    /// known where the item comes from.
    virtual bool AnimateAppearance(UIComponentOwner& owner, Info preInfo, Info postInfo) = 0;
    /// Animates an item that was in view before the pass and still is.
    virtual bool AnimatePersistence(UIComponentOwner& owner, Info preInfo, Info postInfo) = 0;
    /// Animates an item whose data have changed, from its old owner to its new one. If the list has
    /// reused the owner, both are the same, and ForwardAnimationFinished must be called only once.
    virtual bool AnimateChange(UIComponentOwner& oldOwner, UIComponentOwner& newOwner, Info preInfo,
                               Info postInfo) = 0;

    /// Starts the queued animations.
    virtual void RunPendingAnimations() = 0;
    /// Ends the animation of one owner at once, also if it is only queued.
    virtual void EndAnimation(UIComponentOwner& owner) = 0;
    /// Ends all animations at once, including the queued ones.
    virtual void EndAnimations() = 0;
    /// Returns whether an animation is queued or running.
    virtual bool IsRunning() = 0;

    /// Returns whether a changed item keeps its owner. Otherwise it gets a second one, and
    /// AnimateChange is called with both.
    virtual bool CanReuseUpdatedComponentOwner(UIComponentOwner& owner,
                                               const std::vector<int64_t>& payloads);
    /// Called by the base version of CanReuseUpdatedComponentOwner, which ignores the payloads.
    virtual bool CanReuseUpdatedComponentOwnerImpl(UIComponentOwner& /*owner*/) { return true; }

    // Rectangles of the items. --------------------------------------------------------------------

    /// Returns a new, empty rectangle.
    static Info ObtainOwnerInfo() { return std::make_shared<ItemOwnerInfo>(); }

    /// Despite its name, stores nothing: returns a copy of the owner's present rectangle. The other
    /// parameters have no effect.
    static Info StorePreLayoutInformation(UIState& state, UIComponentOwner& owner, int flags,
                                          const std::vector<int64_t>& payloads);
    /// Does the same as StorePreLayoutInformation.
    static Info StorePostLayoutInformation(UIState& state, UIComponentOwner& owner);
    /// Returns what has happened to the item, as flags of UIComponentOwner: either INVALID, or any
    /// of REMOVED, UPDATE and MOVED.
    static int BuildProviderChangeFlagsForAnimations(UIComponentOwner& owner);

    // Called by subclasses. -----------------------------------------------------------------------

    /// Call this when the animation of an owner has ended. Calls OnAnimationFinished, and then the
    /// listener. The list may recycle the owner during the call.
    virtual void ForwardAnimationFinished(UIComponentOwner& owner);
    virtual void OnAnimationFinished(UIComponentOwner& /*owner*/) {}
    /// Call this when the animation of an owner has started.
    virtual void ForwardAnimationStarted(UIComponentOwner& owner) { OnAnimationStarted(owner); }
    virtual void OnAnimationStarted(UIComponentOwner& /*owner*/) {}
    /// Call this when the last animation has ended. Calls the finished listener.
    virtual void ForwardAnimationsFinished();

    // Listeners. ----------------------------------------------------------------------------------

    /// Called by the list, which keeps owning the listener. Null removes it.
    void SetListener(OnItemAnimationCallbacks* listener) { listener_ = listener; }
    OnItemAnimationCallbacks* GetListener() const { return listener_.Get(); }
    /// Despite its name, leaves the listener in place. SetListener(nullptr) removes it.
    void RemoveListener(OnItemAnimationCallbacks* /*listener*/) {}
    /// Sets the listener of the application. Null removes it.
    void SetFinishedListener(std::shared_ptr<OnItemAnimationFinishedCallbacks> listener) {
        finishedListener_ = std::move(listener);
    }

    // Durations, in milliseconds. -----------------------------------------------------------------
    //
    // A new duration applies to animations that start afterwards.

    int64_t GetAddDuration() const { return addDuration_; }
    int64_t GetRemoveDuration() const { return removeDuration_; }
    int64_t GetMoveDuration() const { return moveDuration_; }
    int64_t GetChangeDuration() const { return changeDuration_; }
    void SetAddDuration(int64_t ms) { addDuration_ = ms; }
    void SetRemoveDuration(int64_t ms) { removeDuration_ = ms; }
    void SetMoveDuration(int64_t ms) { moveDuration_ = ms; }
    void SetChangeDuration(int64_t ms) { changeDuration_ = ms; }

private:
    SelfReference<UIItemAnimation> self_{this};
    SharedDataPointer<OnItemAnimationCallbacks> listener_;
    std::shared_ptr<OnItemAnimationFinishedCallbacks> finishedListener_;
    int64_t addDuration_ = DEFAULT_ADD_DURATION;
    int64_t removeDuration_ = DEFAULT_REMOVE_DURATION;
    int64_t moveDuration_ = DEFAULT_MOVE_DURATION;
    int64_t changeDuration_ = DEFAULT_CHANGE_DURATION;
};

}  // namespace KIVO::QOR
