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

/// Hears of each item whose animation has finished.
class OnItemAnimationCallbacks {
public:
    const SelfReference<OnItemAnimationCallbacks>& GetSelfReference() const { return self_; }

    std::function<void(UIComponentOwner*)> onAnimationFinished;
    /// Another list is about to use the animation.
    std::function<void()> onAnimationTaken;

private:
    SelfReference<OnItemAnimationCallbacks> self_{this};
};

/// Hears that no item is animated any more.
struct OnItemAnimationFinishedCallbacks {
    std::function<void()> onAnimationsFinished;
};

/// Shows what a layout pass has done to the items of a list. The list tells it where each item was
/// and where it is now, and has it run what it has queued with the next frame. It belongs to
/// whoever made it; it and the list may end in any order.
class UIItemAnimation {
    QOR_ROOT_TYPE(UIItemAnimation)

public:
    using HandleType = UIItemAnimation;
    using Info = std::shared_ptr<ItemOwnerInfo>;

    // In milliseconds.
    static constexpr int64_t DEFAULT_ADD_DURATION = 120;
    static constexpr int64_t DEFAULT_REMOVE_DURATION = 120;
    static constexpr int64_t DEFAULT_MOVE_DURATION = 250;
    static constexpr int64_t DEFAULT_CHANGE_DURATION = 250;

    virtual ~UIItemAnimation() = default;

    const SelfReference<UIItemAnimation>& GetSelfReference() const { return self_; }

    // What the list asks for. ---------------------------------------------------------------------

    // Animate functions return true when they have queued something for RunPendingAnimations. The
    // list keeps each owner from being recycled until ForwardAnimationFinished is called for it.

    /// `postInfo` is null unless the item was laid out beyond the edge.
    virtual bool AnimateDisappearance(UIComponentOwner& owner, Info preInfo, Info postInfo) = 0;
    /// `preInfo` is null unless it is known where the item comes from.
    virtual bool AnimateAppearance(UIComponentOwner& owner, Info preInfo, Info postInfo) = 0;
    virtual bool AnimatePersistence(UIComponentOwner& owner, Info preInfo, Info postInfo) = 0;
    /// The two are one owner when it was reused; it is then finished only once.
    virtual bool AnimateChange(UIComponentOwner& oldOwner, UIComponentOwner& newOwner, Info preInfo,
                               Info postInfo) = 0;

    virtual void RunPendingAnimations() = 0;
    // Ending brings queued and running animations to their ends at once.
    virtual void EndAnimation(UIComponentOwner& owner) = 0;
    virtual void EndAnimations() = 0;
    /// Queued animations count.
    virtual bool IsRunning() = 0;

    /// Whether a changed item may be bound again in its owner. If not, it gets a second one.
    virtual bool CanReuseUpdatedComponentOwner(UIComponentOwner& owner,
                                               const std::vector<int64_t>& payloads);
    /// CanReuseUpdatedComponentOwner, whatever the payloads.
    virtual bool CanReuseUpdatedComponentOwnerImpl(UIComponentOwner& /*owner*/) { return true; }

    // Records of the items. -----------------------------------------------------------------------

    /// All bounds are 0.
    static Info ObtainOwnerInfo() { return std::make_shared<ItemOwnerInfo>(); }
    // Both return a new record of the owner's present frame, and of nothing else.
    static Info StorePreLayoutInformation(UIState& state, UIComponentOwner& owner, int flags,
                                          const std::vector<int64_t>& payloads);
    static Info StorePostLayoutInformation(UIState& state, UIComponentOwner& owner);
    /// What has happened to the item, in the owner's flags: INVALID alone, or any of REMOVED,
    /// UPDATE and MOVED.
    static int BuildProviderChangeFlagsForAnimations(UIComponentOwner& owner);

    // What a subclass reports. --------------------------------------------------------------------

    /// Calls the hook, then the listener. The list may recycle the owner meanwhile.
    virtual void ForwardAnimationFinished(UIComponentOwner& owner);
    virtual void OnAnimationFinished(UIComponentOwner& /*owner*/) {}
    virtual void ForwardAnimationStarted(UIComponentOwner& owner) { OnAnimationStarted(owner); }
    virtual void OnAnimationStarted(UIComponentOwner& /*owner*/) {}
    /// Tells the finished listener.
    virtual void ForwardAnimationsFinished();

    /// For the list. The listener stays with the caller; null removes it.
    void SetListener(OnItemAnimationCallbacks* listener) { listener_ = listener; }
    OnItemAnimationCallbacks* GetListener() const { return listener_.Get(); }
    /// Despite its name, leaves the listener in place. SetListener(nullptr) removes it.
    void RemoveListener(OnItemAnimationCallbacks* /*listener*/) {}
    /// May be null.
    void SetFinishedListener(std::shared_ptr<OnItemAnimationFinishedCallbacks> listener) {
        finishedListener_ = std::move(listener);
    }

    // Durations, in milliseconds. They count for the animations that start afterwards. ------------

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
