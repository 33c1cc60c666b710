#pragma once

#include "qor/gesture/gesture_info.h"

namespace KIVO::QOR {

/// What a member asks of an arena: to have the pointer, or to give it up.
enum class GestureIntention : int { ACCEPT = 0, REJECT = 1 };

/// One of those who compete for a pointer in its arena, the GestureStage.
class GestureStageMember {
public:
    virtual ~GestureStageMember() = default;

    /// Whether it may take the touch away from the components below its own. If so, it does.
    virtual bool TryInterceptTouchBeforeAccept() = 0;
    /// It has won the pointer.
    virtual void AcceptGesture(int pointerId) = 0;
    /// It has lost the pointer.
    virtual void RejectGesture(int pointerId) = 0;

    virtual const char* GetGestureName() const = 0;
    virtual GestureType GetGestureType() const = 0;
    virtual int GetPriority() const = 0;
    /// For the log.
    virtual const char* GetDescription() const = 0;

    /// Whether it comes before the other in an arena: the greater type does, then the greater
    /// priority. Drags of one type keep their order; their priorities count when one claims.
    bool operator<(const GestureStageMember& other) const;
};

}  // namespace KIVO::QOR
