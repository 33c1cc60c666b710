#pragma once

#include <functional>
#include <memory>

#include "base/shared_data_pointer.h"
#include "qoranimation/value_animator.h"
#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

class UIComponentOwner;

/// The way of an item from where a finger has let it go to where it comes to rest, at an even pace.
/// It only works out the offset from the item's frame; others show it. Always a shared object.
class UIRecoverAnimation : public std::enable_shared_from_this<UIRecoverAnimation> {
public:
    /// May set `pendingClear`.
    using EndCallback = std::function<void(const std::shared_ptr<UIRecoverAnimation>& animation,
                                           UIComponentOwner& item, bool& pendingClear)>;

    /// Type and state are those of UIItemTouchExpandCallback.
    UIRecoverAnimation(UIComponentOwner& item, int animationType, int touchState, float startX,
                       float startY, float targetX, float targetY);
    ~UIRecoverAnimation();

    /// Not called after a cancel, for an overridden animation, or when the item is gone.
    void SetAnimationEndCallback(EndCallback callback) { endCallback_ = std::move(callback); }
    void SetDuration(long ms) { animator_.SetDuration(ms); }
    /// The item is not recycled until the animation ends, is cancelled or is dropped.
    void Start();
    /// The way counts as done, but the animation not as ended.
    void Cancel() { animator_.Cancel(); }

    void SetFraction(float fraction) { fraction_ = fraction; }
    /// Works out the offset. On an axis with no way to go, that is the item's translation.
    void Update();
    /// As of the last Update.
    float GetX() const { return offset_.x; }
    float GetY() const { return offset_.y; }

    /// Null once the item is gone.
    UIComponentOwner* GetComponentOwner() const { return owner_.Get(); }
    int GetAnimationType() const { return animationType_; }
    int GetTouchSate() const { return touchState_; }
    bool IsEnd() const { return end_; }
    /// The item stays where the animation has left it, until somebody clears its view.
    bool IsPendingClear() const { return pendingClear_; }
    void SetPendingClear(bool pending) { pendingClear_ = pending; }
    /// A new gesture has taken the item.
    bool IsOverridden() const { return overridden_; }
    void SetOverridden(bool overridden) { overridden_ = overridden; }

private:
    void OnAnimationEnd();
    void OnAnimationCancel();
    void Unlock();

    const Vector2<float> start_;
    const Vector2<float> target_;
    const SharedDataPointer<UIComponentOwner> owner_;
    const int touchState_;
    const int animationType_;
    ValueAnimator animator_;
    Vector2<float> offset_;
    float fraction_ = 0;
    bool locked_ = false;  // it keeps the item from being recycled
    bool pendingClear_ = false;
    bool overridden_ = false;
    bool end_ = false;
    EndCallback endCallback_;
};

}  // namespace KIVO::QOR
