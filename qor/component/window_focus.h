#pragma once

#include <cstdint>

#include "base/shared_data_pointer.h"

namespace KIVO::QOR {

class UIComponent;
class UIComponentContainer;

/// What a window knows of the focus besides who has it: who gets it next, from where keys set out
/// while nobody has it, and when the last keys came.
class WindowFocus {
public:
    /// Null for a component that no window shows.
    static WindowFocus* Of(const UIComponent& component);

    // Who gets it next. ---------------------------------------------------------------------------

    /// The component gets the focus with the next layout, or when it comes back to the window. It
    /// replaces the one that was awaited before. Null for nobody.
    void SetPending(UIComponent* component);
    /// Null also while that one is out of the window.
    UIComponent* FindPendingFocus() const;
    /// The component has got the focus, and not as a root that takes what is lost.
    void OnTaken(const UIComponent& component);

    /// Gives the focus to a component that has not asked for it, in place of what has gone or has
    /// turned away.
    static void GiveToSuccessor(UIComponent& heir);
    /// Gives it to one that has awaited its first layout, by request or as an heir.
    static void GiveToPending(UIComponent& awaited);
    /// Whether GiveToSuccessor is giving the focus to a component, and no key is moving it. A list
    /// does not stop its fling for that.
    bool IsGoingToSuccessor() const { return handovers_ > 0 && !HasRecentTick(); }

    // From where the next key sets out while nobody has it. ---------------------------------------

    struct Origin {
        SharedDataPointer<UIComponent> part;
        /// Bits of UIComponent::FocusSide. With any, the place is a gap beside the part, and keys
        /// to these sides lead to the part itself.
        uint32_t sidesOfPart = 0;
        SharedDataPointer<UIComponent> around;  // the container of that gap, or else the part

        bool IsGap() const { return sidesOfPart != 0; }
    };
    /// Without a part, keys set out from the window's start.
    const Origin& GetOrigin() const { return origin_; }
    /// In the window of its part. Ignored without one, and while a component has the focus. The
    /// next component that gets it ends this.
    static void SetOrigin(const Origin& origin);
    /// To a UIComponent::FocusSide. False when there is no origin, or nothing on that side of it.
    bool MoveFromOrigin(int side);
    /// Whether the user may still see from where keys set out. A container may hold another page.
    bool IsOriginShown() const;

    // The keys that move it. ----------------------------------------------------------------------

    void RecordTick();
    /// Whether the last tick was less than a frame ago. The second returns true once for each tick.
    bool HasRecentTick() const;
    bool TakeRecentTick();
    /// Milliseconds since the tick before the last one.
    int64_t GetTickPace() const;

private:
    SharedDataPointer<UIComponent> pending_;
    bool isPendingHeir_ = false;
    Origin origin_;
    int handovers_ = 0;  // that are under way
    int64_t lastTickMs_ = 0;
    int64_t tickBeforeMs_ = 0;
    bool tickTaken_ = false;
};

/// Whether nobody in the window has the focus, or is about to get it. The root takes what is lost.
bool IsNothingFocused(const UIComponent& component);
/// Whether a key is moving the focus in the component's window, or WindowFocus::GiveToSuccessor
/// does.
bool IsKeyMovingFocus(const UIComponent& component);
bool IsFocusGoingToSuccessor(const UIComponent& component);
/// Whether the focus is in it, on a text that can be edited.
bool IsUserTypingIn(UIComponent& component);
/// Withdraws the requests for the focus that wait for a first layout, of the component and of all
/// below it. False when there were none.
bool CancelPendingFocus(UIComponent& component);

/// While nobody has the focus, the next key that moves it sets out from the component.
void MakeFocusOrigin(UIComponent& component);
/// The component in the container from which, or from beside which, the next key sets out. Null
/// when that is elsewhere.
UIComponent* FindFocusOrigin(const UIComponentContainer& container);
/// What leaves the container may come back as another item: when the next key would set out from
/// there, it does so from the container.
void MoveFocusOriginToContainer(UIComponentContainer& container, const UIComponent& leaving);

}  // namespace KIVO::QOR
