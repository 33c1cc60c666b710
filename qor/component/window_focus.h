#pragma once

#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

#include "base/shared_data_pointer.h"

namespace KIVO::QOR {

class UIComponent;
class UIComponentContainer;
class WindowSceneManager;

/// Why the focus moves. Containers scroll to the component that gets it, except for RETURN.
enum class FocusCause {
    REQUEST,    ///< The application or a finger asks for it. Ends a fling.
    KEY,        ///< The user moves it with a key. Ends a fling too.
    SUCCESSOR,  ///< The component that had it was removed, or has left the view. A fling goes on.
    RETURN,     ///< The component had lost it, and can take it again. It may be out of view by now.
};
/// Returns whether the user or the application moves the focus, and not the engine by itself.
constexpr bool IsAskedFor(FocusCause cause) {
    return cause == FocusCause::REQUEST || cause == FocusCause::KEY;
}

/// What a window knows of the focus besides the component that has it: why it moves, the component
/// that gets it next, the places where it was lost, and the times of the last keys that moved it.
class WindowFocus {
public:
    /// Returns the WindowFocus of the component's window, or null if it is in no window.
    static WindowFocus* Of(const UIComponent& component);

    // The next component. -------------------------------------------------------------------------

    /// Makes the focus pending for this component, and no longer for the previous one. The
    /// component gets the focus with the next layout or, if it is out of the window, when it comes
    /// back. With null, no component waits for the focus.
    void SetPending(UIComponent* component);
    /// Returns null if no focus is pending, and while the pending component is out of the window.
    UIComponent* FindPendingFocus() const;
    /// Called when a component other than the root has got the focus.
    void OnTaken(const UIComponent& component);

    /// Requests the focus for the component, for this cause.
    static void Give(UIComponent& component, FocusCause cause);
    /// Gives the focus to a component that was waiting for its first layout. The cause is the one
    /// for which it began to wait.
    static void GiveToPending(UIComponent& pending);
    /// Returns why the focus moves now. That is FocusCause::REQUEST unless there is a FocusMove.
    FocusCause GetCause() const { return cause_; }

    // Where the focus was lost. -------------------------------------------------------------------

    /// A component, or a gap beside one. A key that finds no focus starts from here.
    struct Place {
        enum Kind {
            START,       ///< Keys start from here. The component does not get the focus by itself.
            GETS_FOCUS,  ///< The component gets the focus when it can and no other has it.
            REQUESTED,   ///< The component gets the focus when it can, also from another one.
        };

        /// Returns the place of the component itself.
        static Place At(UIComponent* component, Kind kind);
        /// Returns a gap in the container, beside the component. Keys only start from there.
        static Place Gap(UIComponent* component, uint32_t keysToComponent, UIComponent* container);

        SharedDataPointer<UIComponent> component;
        Kind kind = START;
        /// For a gap: the keys that lead from there to the component, as bits of
        /// UIComponent::FocusSide. 0 if the place is the component itself.
        uint32_t keysToComponent = 0;
        /// The container in which the place lies. For `At`, the component itself.
        SharedDataPointer<UIComponent> container;
    };
    /// Remembers the place in the window of its component. Ignores a place without a component.
    ///
    /// No key leads into a closed container: a blocked page, or a container with
    /// FOCUS_BLOCK_DESCENDANTS. There the place replaces the last one, and stays while the
    /// container is closed. Elsewhere it is stored only while nothing has the focus, and lasts
    /// until a component gets it.
    static void SetPlace(const Place& place);
    /// Makes the container the place from which the next key starts. Forgets the places in it.
    static void StartKeysFrom(UIComponentContainer& container);
    /// Called when the component requests the focus. In a blocked page, stores the request as a
    /// place and returns true. The component then gets the focus when the page is unblocked.
    static bool StoreRequestIfBlocked(UIComponent& component);
    /// Returns the place from which the next key starts, or null for the start of the window.
    const Place* FindPlace() const;
    /// Returns the last place in the container, or null. Also finds places in closed containers.
    const Place* FindPlaceIn(const UIComponentContainer& container) const;
    /// Forgets the places whose component or gap is in this one, and returns them.
    std::vector<Place> RemovePlacesIn(const UIComponent& component);

    /// Sets the component whose listener is being told that it has got the focus. Returns the
    /// previous one, to be set again when the listener is done.
    const UIComponent* SetAnnounced(const UIComponent* component) {
        return std::exchange(announced_, component);
    }
    /// Returns whether the component loses the focus because of its own focus listener, which opens
    /// a dialog, or disables the component while it loads data. The component does not get the
    /// focus back then, or the listener would begin again.
    bool IsLostByListener(const UIComponent& component) const {
        return announced_ == &component || disabledByListener_ == &component;
    }

    /// Takes the focus from a disabled text. Then gives a lost focus back to a component that waits
    /// for it and can take it now. To be called with each frame and before each key. Before a key
    /// that clicks, `mayGiveBack` is false: the key would click a component that did not show the
    /// focus.
    void Settle(UIComponentContainer& root, bool mayGiveBack);
    /// Like UIComponent::SetEnabled, but a disabled text keeps the focus until the next Settle. So
    /// a form that is enabled again before that keeps its focus and selection.
    static void SetEnabledKeepingFocus(UIComponent& component, bool enabled);
    /// Called when a text is disabled. During SetEnabledKeepingFocus, lets a text with the focus
    /// keep it until the next Settle, requests a frame for that, and returns true.
    static bool KeepFocusUntilSettle(UIComponent& text);
    /// Moves the focus from the place to the next component on a UIComponent::FocusSide, or else to
    /// the nearest in the order of Tab. Returns false if there is none, or no place.
    bool MoveFromPlace(int side);

    // The keys that move the focus. ---------------------------------------------------------------

    /// Called for each key that is about to move the focus.
    void RecordMoveKey();
    /// Returns whether the last key of RecordMoveKey came less than a frame ago, and this function
    /// has not been called since. So a key plays one sound, however often listeners pass the focus
    /// on.
    bool TakeRecentMoveKey();
    /// Returns the milliseconds since the key before the last one. While the last key moves the
    /// focus, this is the time between the two: how fast a held key repeats.
    int64_t GetMsSincePreviousMoveKey() const;

private:
    friend class FocusMove;

    FocusCause cause_ = FocusCause::REQUEST;
    SharedDataPointer<UIComponent> pending_;
    FocusCause pendingCause_ = FocusCause::REQUEST;    // why `pending_` is to get the focus
    std::vector<Place> places_;                        // the latest is the last
    const UIComponent* announced_ = nullptr;           // see SetAnnounced
    const UIComponent* disabledByListener_ = nullptr;  // a text, which keeps the focus until Settle
    int setEnabledCalls_ = 0;  // number of calls of SetEnabledKeepingFocus, which can be nested
    int64_t lastMoveKeyMs_ = 0;
    int64_t previousMoveKeyMs_ = 0;
    bool isMoveKeyTaken_ = false;
};

/// As long as this object exists, the focus moves for this cause in the window of the component.
/// The cause lasts until a component has got the focus: see WindowFocus::OnTaken.
class FocusMove {
public:
    FocusMove(const UIComponent& component, FocusCause cause);
    ~FocusMove();
    FocusMove(const FocusMove&) = delete;
    FocusMove& operator=(const FocusMove&) = delete;

private:
    const std::shared_ptr<WindowSceneManager> window_;  // a listener may close the window
    const FocusCause previous_;
};

/// Returns whether the component is, or lies in, a page that UIComponentContainer::SetFocusBlocked
/// has blocked.
bool IsInBlockedPage(const UIComponent& component);
/// Returns whether the component can request the focus without taking it from another one: none but
/// the root has the focus or is about to get it, or the component is in a blocked page, where a
/// request only stores a place.
bool IsFocusFree(const UIComponent& component);
/// Returns WindowFocus::GetCause of the component's window.
FocusCause GetFocusCause(const UIComponent& component);
/// Returns whether the component is or contains the focused one, and that is a text that can be
/// edited.
bool IsUserTypingIn(UIComponent& component);
/// Withdraws the requests for the focus that wait for a first layout, of the component and of all
/// below it. Returns false if there were none.
bool CancelPendingFocus(UIComponent& component);

/// Called when the component has lost the focus because it can't have it any longer. Remembers the
/// component as the place of the focus. It gets the focus back when it can, unless its own listener
/// has caused the loss.
void RememberLostFocus(UIComponent& component);
/// Called when the component may be able to take the focus again. If the focus was lost there,
/// requests a frame, whose Settle may give it back.
void SettleFocusLater(UIComponent& component);
/// Returns the component in the container at which the focus was lost, or null.
UIComponent* FindLostFocus(const UIComponentContainer& container);
/// Returns the component in the container that has the focus, or gets it back when it can. Null if
/// there is none.
UIComponent* FindFocusHolder(UIComponentContainer& container);
/// Called when `leaving` leaves the container and may come back as another item. The container
/// takes over the places in it.
void MoveFocusPlacesToContainer(UIComponentContainer& container, const UIComponent& leaving);

}  // namespace KIVO::QOR
