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

/// Scrolls a list to an item that need not be laid out yet. A subclass decides how far and how
/// fast.
///
/// 1. The layout manager's StartSmoothScroll calls Start, which requests a frame.
/// 2. The flinger of the list calls OnAnimation in each frame. While the target is not laid out,
///    this calls OnSeekTargetStep, which sets the next scroll or a jump in a SmoothAction.
/// 3. Once the target is laid out, OnAnimation calls OnTargetFound, which sets the final scroll,
///    and then Stop. The flinger completes the final scroll.
///
/// A std::shared_ptr has to own the scroller.
class UISmoothScroller : public std::enable_shared_from_this<UISmoothScroller> {
public:
    static constexpr int NO_TARGET = -1;

    UISmoothScroller();
    virtual ~UISmoothScroller();
    UISmoothScroller(const UISmoothScroller&) = delete;
    UISmoothScroller& operator=(const UISmoothScroller&) = delete;

    void SetTargetPosition(int position);
    int GetTargetPosition() const { return targetPosition_; }

    /// Called by the layout manager. Stops the flinger. Without a target, the scroller stops in its
    /// first frame.
    void Start(UIListComponent* list, UIListLayoutManager* layoutManager);
    /// Despite its name, does not stop the scroll that is running. Only ends the search, and drops
    /// the target, the list and the layout manager.
    void Stop();
    bool IsRunning() const { return running_; }
    /// Returns true from the start, and from each jump, until the next frame.
    bool IsPendingInitialRun() const { return initialRunPending_; }

    /// Called by the flinger in each frame. `dx` and `dy` are the pixels by which the list has just
    /// scrolled.
    void OnAnimation(int dx, int dy);
    /// Called by the layout manager for each child that it adds.
    void OnChildBoundToWindow(UIComponent* child);

    /// Returns null unless the scroller is running.
    UIListLayoutManager* GetListLayoutManager() const { return layoutManager_.Get(); }
    /// Returns null if no std::shared_ptr owns the scroller.
    std::shared_ptr<UISmoothScroller> GetSharedFromThis() { return weak_from_this().lock(); }

    // For subclasses. -----------------------------------------------------------------------------
    //
    // Unless the scroller is running, these functions do nothing and return null, -1 or 0.

    UIComponent* FindChildViewByPosition(int position) const;
    /// See UIComponentOwner::GetLayoutPosition.
    int GetChildPosition(UIComponent* child) const;
    /// Returns the number of shown children.
    int GetChildCount() const;
    void InstantScrollToPosition(int position);
    /// Returns a vector in the direction of the item; (0, 0) if the direction is not known.
    Vector2<float> ComputeSmoothScrollForPosition(int position) const;
    /// Requests another frame.
    void FlingerPostOnAnimation();

    /// Returns 1, -1 or 0.
    static float Signum(float value);
    /// Scales the vector to the length 1. It must not be (0, 0).
    static void Normalize(Vector2<float>* vector);

protected:
    virtual void OnStart() = 0;
    virtual void OnStop() = 0;
    /// Called in each frame until the target is found. Can set a new scroll or a jump in `action`;
    /// else the running scroll goes on. `dx` and `dy` are the pixels by which the list has just
    /// scrolled.
    virtual void OnSeekTargetStep(int dx, int dy, const std::shared_ptr<UIState>& state,
                                  const std::shared_ptr<SmoothAction>& action) = 0;
    /// Called once, when the target is laid out. Sets the scroll in `action` that moves the target
    /// to its place.
    virtual void OnTargetFound(UIComponent* target, const std::shared_ptr<UIState>& state,
                               const std::shared_ptr<SmoothAction>& action) = 0;

    /// Does the work of a frame. OnStart may call this function if the list has to move in the
    /// first frame: otherwise that frame only starts a scroll.
    void TakeStep(int dx, int dy);

private:
    /// Scrolls by one pixel, so that a target just beyond the edge is laid out.
    void NudgeTowardTarget();
    /// If the target is laid out, starts the final scroll, and gives up the target.
    void ArriveIfTargetIsLaidOut();
    void Seek(int dx, int dy);

    SharedDataPointer<UIListComponent> list_;
    SharedDataPointer<UIListLayoutManager> layoutManager_;
    int targetPosition_ = NO_TARGET;
    bool initialRunPending_ = false;
    bool running_ = false;
    SharedDataPointer<UIComponent> targetUIView_;  // null until the target is laid out
    const std::shared_ptr<SmoothAction> smoothAction_;
};

}  // namespace KIVO::QOR
