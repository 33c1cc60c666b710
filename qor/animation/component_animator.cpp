#include "qor/animation/component_animator.h"

#include "base/call_if_set.h"
#include "base/logger.h"
#include "qor/component/ui_component.h"

namespace KIVO::QOR {

ComponentAnimator::ComponentAnimator(const char* name) : name_(name) {
    AttachCallbackOnValueAnimator();
    AttachStopCallbacks();
}

ComponentAnimator::~ComponentAnimator() {
    ReleaseTarget();
}

void ComponentAnimator::StopForGood() {
    destroying_ = true;
    Stop();
}

// The target. -------------------------------------------------------------------------------------

void ComponentAnimator::SetTarget(UIComponent* target) {
    Reset();
    OnTargetChanging();
    if (target_ == target) {
        return;
    }
    ReleaseTarget();
    target_ = target;
    if (target == nullptr) {
        LogDebug("%s::SetTarget: clear animation target.", name_);
        return;
    }
    target->GetDestroyNotificator().AddDestroyListener(this);
    // The component calls a copy of its list of callbacks. So this one may still be called after an
    // earlier one has changed the target.
    detachCallbackId_ =
        target->AddOnComponentDetachedFromWindowCallback([this](UIComponent* detached) {
            if (target_ == detached) {
                Stop();
            }
        });
}

void ComponentAnimator::ReleaseTarget() {
    if (target_) {
        target_->GetDestroyNotificator().RemoveDestroyListener(this);
        target_->RemoveOnComponentDetachedFromWindowCallback(detachCallbackId_);
    }
    target_ = nullptr;
    detachCallbackId_ = -1;
}

void ComponentAnimator::OnDestroy(const UIComponent* /*component*/) {
    // The link to the destroyed target is null, unless an earlier listener has set a new target.
    if (!target_) {
        Stop();
    }
}

// Playing. ----------------------------------------------------------------------------------------

void ComponentAnimator::Start() {
    if (running_) {
        return;
    }
    if (!target_ || !target_->IsAddedToScene() || destroying_) {
        LogDebug("%s: The status of target component is incorrect.", name_);
        NotifyStartRefused();
        return;
    }
    if (paused_) {
        // A paused animator begins anew. The callbacks of Cancel may change the target or start the
        // animator, so everything is checked again. If they pause it, it stays paused.
        Cancel();
        if (!paused_) {
            ComponentAnimator::Start();
        }
        return;
    }
    OnStart(*target_);
    valueAnimator_.SetDuration(duration_);
    valueAnimator_.SetDelay(delay_);
    valueAnimator_.SetRepeatCount(repeatCount_);
    valueAnimator_.SetRepeatMode(repeatMode_);
    valueAnimator_.SetInterpolator(interpolator_);
    valueAnimator_.Start();
}

void ComponentAnimator::AttachCallbackOnValueAnimator() {
    valueAnimator_.SetUpdateCallback([this](float value) {
        if (IsIdle() || !target_) {
            LogError("%s::OnUpdate fail", name_);
            return;
        }
        OnUpdate(*target_, value);
    });
    // `callback` is a member of this animator that may be set only later, so it is not copied.
    const auto forwardTo = [this](const Callback& callback) {
        return [this, &callback] {
            CopyState();
            CallIfSet(callback);
        };
    };
    valueAnimator_.SetStartCallback(forwardTo(startCallback_));
    valueAnimator_.SetCancelCallback(forwardTo(cancelCallback_));
    valueAnimator_.SetEndCallback(forwardTo(endCallback_));
    valueAnimator_.SetPauseCallback(forwardTo(pauseCallback_));
    valueAnimator_.SetResumeCallback(forwardTo(resumeCallback_));
    valueAnimator_.SetRepeatCallback(forwardTo(repeatCallback_));
}

void ComponentAnimator::AttachStopCallbacks() {
    valueAnimator_.SetStopCallback([this] {
        CopyState();
        NotifyStopped();
        CallIfSet(viewAnimatorStopCallback_, GetTarget());
    });
}

void ComponentAnimator::CopyState() {
    running_ = valueAnimator_.IsRunning();
    paused_ = valueAnimator_.IsPaused();
}

// Settings. ---------------------------------------------------------------------------------------

void ComponentAnimator::SetViewAnimatorStopCallback(const TargetCallback& callback) {
    if (!running_) {
        viewAnimatorStopCallback_ = callback;
    }
}

void ComponentAnimator::CopyBaseSettingsFrom(const ComponentAnimator& source) {
    duration_ = source.duration_;
    delay_ = source.delay_;
    repeatCount_ = source.repeatCount_;
    repeatMode_ = source.repeatMode_;
    interpolatorType_ = source.interpolatorType_;
    interpolator_ = source.interpolator_;
    startCallback_ = source.startCallback_;
    stopCallback_ = source.stopCallback_;
    cancelCallback_ = source.cancelCallback_;
    endCallback_ = source.endCallback_;
    pauseCallback_ = source.pauseCallback_;
    resumeCallback_ = source.resumeCallback_;
    repeatCallback_ = source.repeatCallback_;
    viewAnimatorStopCallback_ = source.viewAnimatorStopCallback_;
}

}  // namespace KIVO::QOR
