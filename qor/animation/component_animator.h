#pragma once

#include <functional>

#include "base/destroy_notificator.h"
#include "base/shared_data_pointer.h"
#include "qoranimation/value_animator.h"

namespace KIVO::QOR {

class UIComponent;

/// Base of the animators that work on one component, the target, which they do not own. They start
/// only while it is in a scene, and stop when it leaves the scene or is destroyed.
class ComponentAnimator : public Animator, public OnDestroyListener<UIComponent> {
public:
    using TargetCallback = std::function<void(UIComponent*)>;

    ~ComponentAnimator() override;

    /// Resets first, on the old target. May be null.
    void SetTarget(UIComponent* target);
    /// Null once it is destroyed.
    UIComponent* GetTarget() const { return target_.Get(); }

    /// Without a target in a scene it refuses, and tells the stop listeners alone.
    void Start() override;
    void Stop() override { valueAnimator_.Stop(); }
    void Cancel() override { valueAnimator_.Cancel(); }
    void End() override { valueAnimator_.End(); }
    void Pause() override { valueAnimator_.Pause(); }
    void Resume() override { valueAnimator_.Resume(); }
    /// Stops. A subclass may undo what it did to the target.
    virtual void Reset() { Stop(); }

    /// Is told the target at every stop, after the stop listeners. Ignored while running.
    void SetViewAnimatorStopCallback(const TargetCallback& callback);

    void OnDestroy(const UIComponent* component) override;

protected:
    /// `name` begins the lines of the log.
    explicit ComponentAnimator(const char* name);

    /// Just before the time begins to run.
    virtual void OnStart(UIComponent& /*target*/) {}
    /// A target is being set, maybe the one that it has.
    virtual void OnTargetSet() {}
    /// Shows a value of the curve.
    virtual void OnUpdate(UIComponent& target, float value) = 0;

    /// For the destructor of a subclass, which the stop callbacks must find whole.
    void StopForGood();
    /// Timing, curve and callbacks. The stop listeners belong to who plays the source.
    void CopyBaseSettingsFrom(const ComponentAnimator& source);

private:
    void AttachCallbackOnValueAnimator();
    void AttachStopCallbacks();
    /// Mirrors the value animator.
    void TakeState();
    void ReleaseTarget();

    const char* name_;
    SharedDataPointer<UIComponent> target_;
    ValueAnimator valueAnimator_;
    TargetCallback viewAnimatorStopCallback_;
    long detachCallbackId_ = -1;
    bool destroying_ = false;
};

}  // namespace KIVO::QOR
