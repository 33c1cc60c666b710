#pragma once

#include <functional>
#include <memory>

#include "base/shared_data_pointer.h"
#include "qoranimation/value_animator.h"
#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

class UIComponentOwner;

/// Computes how far a released item is shown from its place, while it slides from where the finger
/// has left it to where it comes to rest. UIItemTouchExpandCallback::OnDraw calls Update and shows
/// the item at that offset. Create it with std::make_shared.
class UIRecoverAnimation : public std::enable_shared_from_this<UIRecoverAnimation> {
public:
    /// Called when the animation has ended. May set `pendingClear`, see IsPendingClear.
    using EndCallback = std::function<void(const std::shared_ptr<UIRecoverAnimation>& animation,
                                           UIComponentOwner& item, bool& pendingClear)>;

    /// `animationType` is a RecoverType and `touchState` a TouchState of UIItemTouchExpandCallback.
    /// Start and target are offsets from the item's place.
    UIRecoverAnimation(UIComponentOwner& item, int animationType, int touchState, float startX,
                       float startY, float targetX, float targetY);
    ~UIRecoverAnimation();

    /// The callback is not called after Cancel, for an overridden animation, or if the item has
    /// been destroyed.
    void SetAnimationEndCallback(EndCallback callback) { endCallback_ = std::move(callback); }
    void SetDuration(long ms) { animator_.SetDuration(ms); }
    /// Starts the animation. The item is not recycled until the animation ends, is cancelled or is
    /// destroyed.
    void Start();
    /// Stops the animation if it runs. The next Update then computes the target offset, but IsEnd
    /// stays false.
    void Cancel() { animator_.Cancel(); }

    void SetFraction(float fraction) { fraction_ = fraction; }
    /// Computes the offset for the present fraction. On an axis on which start and target are
    /// equal, the offset is the translation that the item already has.
    void Update();
    /// The offset that the last Update has computed.
    float GetX() const { return offset_.x; }
    float GetY() const { return offset_.y; }

    /// Null if the item has been destroyed.
    UIComponentOwner* GetComponentOwner() const { return owner_.Get(); }
    int GetAnimationType() const { return animationType_; }
    int GetTouchSate() const { return touchState_; }
    bool IsEnd() const { return end_; }
    /// True if the item stays at the target after the end, because it was swiped off the list. It
    /// returns to its place when UIItemTouchExpandCallback::ClearView is called.
    bool IsPendingClear() const { return pendingClear_; }
    void SetPendingClear(bool pending) { pendingClear_ = pending; }
    /// True if SetOverridden was called because a new gesture has taken the item.
    bool IsOverridden() const { return overridden_; }
    void SetOverridden(bool overridden) { overridden_ = overridden; }

private:
    void OnAnimationEnd();
    void OnAnimationCancel();
    /// Lets the item be recycled again.
    void Unlock();

    const Vector2<float> start_;
    const Vector2<float> target_;
    const SharedDataPointer<UIComponentOwner> owner_;
    const int touchState_;
    const int animationType_;
    ValueAnimator animator_;
    Vector2<float> offset_;
    float fraction_ = 0;
    bool locked_ = false;  // set while the animation keeps the item from being recycled
    bool pendingClear_ = false;
    bool overridden_ = false;
    bool end_ = false;
    EndCallback endCallback_;
};

}  // namespace KIVO::QOR
