#pragma once

#include <memory>

#include "base/shared_data_pointer.h"
#include "qor/list/scroll/smooth_action.h"
#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

class UIComponent;
class UIListComponent;
class UIListLayoutManager;
class UIState;

/// Scrolls a list to an item that need not be laid out yet. It seeks, frame by frame, until a child
/// with the target position is attached; then it starts a last scroll and stops. How far and how
/// fast is up to a subclass.
///
/// A scroller is held by a std::shared_ptr, and is started through its list's layout manager.
class UISmoothScroller : public std::enable_shared_from_this<UISmoothScroller> {
public:
    static constexpr int NO_TARGET = -1;

    UISmoothScroller();
    virtual ~UISmoothScroller();
    UISmoothScroller(const UISmoothScroller&) = delete;
    UISmoothScroller& operator=(const UISmoothScroller&) = delete;

    void SetTargetPosition(int position);
    int GetTargetPosition() const { return targetPosition_; }

    /// For the layout manager. Ends a fling; without a target the scroller stops at its first
    /// frame.
    void Start(UIListComponent* list, UIListLayoutManager* layoutManager);
    /// Despite its name, does not stop a scroll that was started. Forgets target, list and manager.
    void Stop();
    bool IsRunning() const { return running_; }
    /// From the start, and from each jump, until the next frame.
    bool IsPendingInitialRun() const { return pendingInitialRun_; }

    /// For the flinger, in each frame, with what it has just scrolled.
    void OnAnimation(int dx, int dy);
    /// For the layout manager, with each child that it adds.
    void OnChildBoundToWindow(UIComponent* child);

    /// Null unless it runs.
    UIListLayoutManager* GetListLayoutManager() const { return layoutManager_.Get(); }
    /// Null when nobody shares it.
    std::shared_ptr<UISmoothScroller> GetSharedFromThis() { return weak_from_this().lock(); }

    // For subclasses. Unless the scroller runs, these do nothing and return null, -1 or 0. --------

    UIComponent* FindChildViewByPosition(int position) const;
    /// The layout position.
    int GetChildPosition(UIComponent* child) const;
    /// The shown ones.
    int GetChildCount() const;
    void InstantScrollToPosition(int position);
    /// The direction in which the item lies; (0, 0) when it is not known.
    Vector2<float> ComputeSmoothScrollForPosition(int position) const;
    /// Asks for another frame.
    void FlingerPostOnAnimation();

    /// 1, -1 or 0.
    static float Signum(float value);
    /// To the length 1. The vector must not be (0, 0).
    static void Normalize(Vector2<float>* vector);

protected:
    virtual void OnStart() = 0;
    virtual void OnStop() = 0;
    /// In each frame until the target is found; dx and dy were just scrolled.
    virtual void OnSeekTargetStep(int dx, int dy, const std::shared_ptr<UIState>& state,
                                  const std::shared_ptr<SmoothAction>& action) = 0;
    /// Once: sets the scroll that brings the target to its place.
    virtual void OnTargetFound(UIComponent* target, const std::shared_ptr<UIState>& state,
                               const std::shared_ptr<SmoothAction>& action) = 0;

private:
    void NudgeTowardTarget();
    void ArriveIfTargetIsLaidOut();
    void Seek(int dx, int dy);

    SharedDataPointer<UIListComponent> list_;
    SharedDataPointer<UIListLayoutManager> layoutManager_;
    int targetPosition_ = NO_TARGET;
    bool pendingInitialRun_ = false;
    bool running_ = false;
    SharedDataPointer<UIComponent> targetUIView_;
    const std::shared_ptr<SmoothAction> smoothAction_;
};

}  // namespace KIVO::QOR
