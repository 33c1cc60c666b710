#pragma once

#include <functional>

#include "base/destroy_notificator.h"
#include "base/shared_data_pointer.h"
#include "qoranimation/value_animator.h"

namespace KIVO::QOR {

class UIComponent;

/// The base of animators that change one component, the target, which they do not own. They start
/// only while the target is in a scene, and stop when it leaves the scene or is destroyed.
///
/// Start calls OnStart, and starts a ValueAnimator with the settings of this animator. The
/// ValueAnimator calls OnUpdate with each value, and its other callbacks call those of this
/// animator.
class ComponentAnimator : public Animator, public OnDestroyListener<UIComponent> {
public:
    using TargetCallback = std::function<void(UIComponent*)>;

    ~ComponentAnimator() override;

    /// Calls Reset first, on the old target. The new one may be null.
    void SetTarget(UIComponent* target);
    /// Returns null if there is no target, or if it has been destroyed.
    UIComponent* GetTarget() const { return target_.Get(); }

    /// If the target is not in a scene, only calls the stop listeners.
    void Start() override;
    void Stop() override { valueAnimator_.Stop(); }
    void Cancel() override { valueAnimator_.Cancel(); }
    void End() override { valueAnimator_.End(); }
    void Pause() override { valueAnimator_.Pause(); }
    void Resume() override { valueAnimator_.Resume(); }
    /// Stops. A derived class may also undo its changes to the target.
    virtual void Reset() { Stop(); }

    /// Sets a callback that gets the target at each stop, after the stop listeners. Ignored while
    /// the animator runs.
    void SetViewAnimatorStopCallback(const TargetCallback& callback);

    void OnDestroy(const UIComponent* component) override;

protected:
    /// `name` is the prefix of log messages.
    explicit ComponentAnimator(const char* name);

    /// Called before the value animator starts.
    virtual void OnStart(UIComponent& /*target*/) {}
    /// Called by SetTarget before it changes the target, also if the new target is the old one.
    virtual void OnTargetChanging() {}
    /// Called with each interpolated value.
    virtual void OnUpdate(UIComponent& target, float value) = 0;

    /// Stops, and refuses to start again. Each derived class calls this first in its destructor:
    /// the stop callbacks may use the object, so its members still have to exist.
    void StopForGood();
    /// Copies timing, interpolator and callbacks, but not the stop listeners. These belong to the
    /// object that plays `source`.
    void CopyBaseSettingsFrom(const ComponentAnimator& source);

private:
    void AttachCallbackOnValueAnimator();
    void AttachStopCallbacks();
    /// Copies from the value animator whether it is running or paused.
    void CopyState();
    void ReleaseTarget();

    const char* name_;
    SharedDataPointer<UIComponent> target_;
    ValueAnimator valueAnimator_;
    TargetCallback viewAnimatorStopCallback_;
    long detachCallbackId_ = -1;
    bool destroying_ = false;
};

}  // namespace KIVO::QOR
