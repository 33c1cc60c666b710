#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>

#include "qor/event/touch_pointer_event.h"
#include "qor/gesture/gesture_owner.h"
#include "qor/gesture/gesture_stage_member.h"

namespace KIVO::QOR {

class GestureStageEntry;

/// Watches the pointers that go down on its owner, and competes for them with the recognizers of
/// all components under them. Always owned through a shared pointer; for the UI thread.
class GestureRecognizer : public GestureStageMember,
                          public std::enable_shared_from_this<GestureRecognizer> {
public:
    static constexpr float TOUCH_SLOP_VP = 8;
    static constexpr int NO_POINTER = -1;

    /// The owner may be null, and may go first.
    explicit GestureRecognizer(GestureOwner* owner);

    /// Null when there is none.
    GestureOwner* GetOwner() const { return owner_.Get(); }
    /// With the owner's density; with 3 without an owner.
    float vp2px(float vp) const;

    bool TryInterceptTouchBeforeAccept() override;
    const char* GetGestureName() const override;
    int GetPriority() const override;
    const char* GetDescription() const override;

    /// A pointer went down on the owner.
    virtual void AddTouchPointer(const TouchPointerEvent& event) = 0;
    /// A later event of a pointer that it handles.
    virtual void HandleTouchEvent(const TouchPointerEvent& event) = 0;
    /// It handles no pointer any more.
    virtual void StopHandleFinalPointer(int pointerId) = 0;
    /// Empties the listener's functions.
    virtual void ClearGestureListener() = 0;
    /// Claims, or gives up, all pointers that it still competes for.
    virtual void Resolve(GestureIntention intention);
    /// Ends what is under way as a cancel would. It is ready for the next touch.
    virtual void Dispose();
    /// Whether this down goes on with a gesture for which it holds an earlier touch's arena.
    virtual bool IsWaitingFor(const TouchPointerEvent& down) const;

    /// From now on it gets the pointer's events, and is in its arena.
    void StartHandlePointer(int pointerId);
    /// It gets no more events of the pointer and can no longer claim it, but may still win it.
    void StopHandlePointer(int pointerId);

    /// Disposes it, and takes it out of all routes, candidates and arenas until it is added to a
    /// detector again.
    void Withdraw();
    bool IsWithdrawn() const { return withdrawn_; }

protected:
    /// Pixels: how far a finger may stray and still count as resting.
    float GetTouchSlop() const { return touchSlop_; }
    bool IsHandling(int pointerId) const { return handledPointers_.contains(pointerId); }
    bool IsHandlingAnyPointer() const { return !handledPointers_.empty(); }
    /// Null without an owner.
    UIComponent* GetComponent() const;
    void ForgetOwner() { owner_.SetPointer(nullptr); }

    /// No listener counts as one without functions.
    template <typename Listener>
    static std::shared_ptr<Listener> OrEmpty(std::shared_ptr<Listener> listener) {
        return listener != nullptr ? std::move(listener) : std::make_shared<Listener>();
    }

private:
    friend class GestureDetector;

    std::map<int, std::shared_ptr<GestureStageEntry>> stageEntries_;
    std::set<int> handledPointers_;
    SharedDataPointer<GestureOwner> owner_;
    float touchSlop_;
    mutable std::string description_;  // empty until asked for
    bool withdrawn_ = false;
};

}  // namespace KIVO::QOR
