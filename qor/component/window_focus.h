#pragma once

#include <cstdint>
#include <utility>
#include <vector>

#include "base/shared_data_pointer.h"

namespace KIVO::QOR {

class UIComponent;
class UIComponentContainer;

/// What a window knows of the focus besides the component that has it: the one that gets it next,
/// the places where it was lost, and when the last keys came.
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

    // Where the focus was lost. -------------------------------------------------------------------

    /// A component, or a gap beside one. A key that finds no focus starts from here.
    struct Place {
        enum Kind {
            START,      ///< Keys start from here. The part does not get the focus by itself.
            HOLDER,     ///< The part gets the focus when it can and no other component has it.
            REQUESTED,  ///< The part gets the focus when it can, also from another component.
        };

        SharedDataPointer<UIComponent> part;
        Kind kind = START;
        /// Bits of UIComponent::FocusSide. If any is set, the place is a gap beside the part, and
        /// keys to these sides lead to the part itself.
        uint32_t sidesOfPart = 0;
        SharedDataPointer<UIComponent> around;  // the container of the gap, or else the part
    };
    /// Remembers the place in the window of its part until a component gets the focus. Each blocked
    /// page has a place of its own, which stays until the page is unblocked. Does nothing if the
    /// place has no part, or if a component has the focus and the part is not in a blocked page.
    static void SetPlace(const Place& place);
    /// Called when the component asks for the focus. If it is in a blocked page, its place waits
    /// there until the page is unblocked, and the function returns true.
    static bool KeepRequest(UIComponent& component);
    /// Returns the place from which the next key starts, or null for the start of the window.
    const Place* FindPlace() const;
    /// Returns the last place in the container, or null. In a blocked page too.
    const Place* FindPlaceIn(const UIComponentContainer& container) const;
    /// Forgets the places whose part or gap is in the component, and returns them.
    std::vector<Place> TakePlacesIn(const UIComponent& component);

    /// Called around the listeners that hear that the component gets the focus; null afterwards.
    /// Returns the last value.
    const UIComponent* SetAnnounced(const UIComponent* component) {
        return std::exchange(announced_, component);
    }
    /// Whether the component loses the focus by its own listener, which opens a dialog for it or
    /// disables it while it loads data. It does not get the focus back: the listener would begin
    /// again.
    bool IsLostByListener(const UIComponent& component) const {
        return announced_ == &component || disabledByListener_ == &component;
    }

    /// Takes the focus from a text that is disabled, and gives it to a part that waits for it and
    /// can take it. To be called with each frame and before each key. Before a key that clicks,
    /// `mayGiveBack` is false: it would click a component that did not show the focus.
    void Settle(UIComponentContainer& root, bool mayGiveBack);
    /// Whether Settle is giving the focus back to the component, which has not asked for it. No
    /// container scrolls to it then: the user may have scrolled away.
    bool IsReturningTo(const UIComponent* component) const {
        return component != nullptr && component == returning_;
    }
    /// Like UIComponent::SetEnabled, but a text that loses the focus by this does so with the next
    /// Settle. A form that is disabled and enabled again in one task keeps its focus and selection.
    static void SetEnabledForTask(UIComponent& component, bool enabled);
    /// Called when a text is disabled. Returns whether it keeps the focus until the next Settle.
    static bool KeepsFocusForTask(UIComponent& text);
    /// Moves the focus from the place to the next component on a UIComponent::FocusSide, or else to
    /// the nearest in the order of Tab. Returns false if there is none, or no place.
    bool MoveFromPlace(int side);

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
    std::vector<Place> places_;  // the latest is the last
    const UIComponent* announced_ = nullptr;
    const UIComponent* disabledByListener_ = nullptr;  // a text that has the focus until Settle
    const UIComponent* returning_ = nullptr;
    int enablings_ = 0;  // calls of SetEnabledForTask that are under way
    int handovers_ = 0;  // that are under way
    int64_t lastTickMs_ = 0;
    int64_t tickBeforeMs_ = 0;
    bool tickTaken_ = false;
};

/// Whether the component is in a page that UIComponentContainer::SetFocusBlocked keeps the focus
/// out of, or is that page.
bool IsInBlockedPage(const UIComponent& component);
/// Whether no component of the window has the focus or is about to get it. The root does not count:
/// it takes a focus that is lost. True in a blocked page, where only the place moves.
bool IsFocusFree(const UIComponent& component);
/// Whether a key is moving the focus in the component's window, or WindowFocus::GiveToSuccessor
/// does.
bool IsKeyMovingFocus(const UIComponent& component);
bool IsFocusGoingToSuccessor(const UIComponent& component);
/// Whether `focused` gets the focus back in the window of the component: see IsReturningTo.
bool IsFocusReturning(const UIComponent& component, const UIComponent* focused);
/// Whether the focus is in it, on a text that can be edited.
bool IsUserTypingIn(UIComponent& component);
/// Withdraws the requests for the focus that wait for a first layout, of the component and of all
/// below it. False when there were none.
bool CancelPendingFocus(UIComponent& component);

/// Called when the component has lost the focus because it can't have it any longer. It gets the
/// focus back when it can.
void KeepPlaceOf(UIComponent& component);
/// Called when the component may be able to take the focus again. A frame follows if it waits for
/// that.
void SettleFocusLater(UIComponent& component);
/// Returns the component in the container at which the focus was lost, or null.
UIComponent* FindLostFocus(const UIComponentContainer& container);
/// Returns the component in the container that has the focus, or gets it back when it can. Null if
/// there is none.
UIComponent* FindFocusHolder(UIComponentContainer& container);
/// Called when `leaving` leaves the container and may come back as another item: the container
/// takes over the places in it.
void MovePlacesToContainer(UIComponentContainer& container, const UIComponent& leaving);

}  // namespace KIVO::QOR
