#pragma once

#include <optional>
#include <utility>

#include "base/shared_data_pointer.h"
#include "qorcoreui_adapter/geometry/rect.h"
#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

class UIComponent;
class UIListComponent;
struct UIUpdateAc;

/// Remembers to which item a list is scrolling. If data or sizes change on the way, the list still
/// ends there. The destination is one of these:
///
/// - the target of a smooth scroll: Set;
/// - the focused component in an item: SetToFocus;
/// - the component that has the focus after the next layout: ScrollToFocusAfterLayout.
///
/// Any other scroll clears the destination.
class UIListDestination {
public:
    explicit UIListDestination(UIListComponent& list) : list_(list) {}

    /// Called when a smooth scroller has just been started.
    void Set(int position);
    /// Called when a scroll to the focused component in an item has just been started.
    void SetToFocus(int position, UIComponent& focused);
    /// Returns whether the list is scrolling to the focused component, and `item` contains that
    /// component.
    bool IsFocusIn(const UIComponent& item) const;
    /// Called before a layout if a change of the data has moved or replaced the item with the
    /// focus. If the list is still scrolling to the item, jumps to `position`, where it is now.
    void JumpToFocus(const UIComponent& item, int position);
    void OnScrollEnded() { position_ = NONE; }
    /// Called when any other scroll is requested.
    void Forget() {
        position_ = NONE;
        scrollsToFocusAfterLayout_ = false;
    }
    void ScrollToFocusAfterLayout() { scrollsToFocusAfterLayout_ = true; }
    /// Called after a layout. With `immediate`, jumps to the component.
    void ScrollToFocusIfRequested(bool immediate);
    /// Called for each report of the provider, as soon as it comes. Updates the position of the
    /// destination, and the target of a running smooth scroller.
    void OnDataChangeReported(const UIUpdateAc& op);

    // Called by the flinger in each frame. --------------------------------------------------------

    /// Returns whether a layout has moved or resized the item, or resized the list, since the frame
    /// before. False while a smooth scroller still seeks the item.
    bool HasMoved() const;
    /// Called when HasMoved has returned true: the running scroll may now miss the item. Starts the
    /// scroll again from the present scroll position, if that is necessary.
    void RestartScroll();
    /// Stores the place of the item for HasMoved. Called at the end of a frame.
    void SavePlace();
    /// Called when the scroll has reached its end. Requests a layout if that would move the items.
    /// Returns true if a pending layout may still move the item: the list has to check again in the
    /// next frame. Returns true only once for each destination, because some screens are laid out
    /// in every frame.
    bool HasToWaitForLayout();

private:
    static constexpr int NONE = -1;

    struct Place {
        RectT<int> item;        // empty while the item is not laid out
        Vector2<int> listSize;  // the size for which the layout manager lays out the items
        bool operator==(const Place&) const = default;
    };
    UIComponent* FindItem() const;
    /// Returns nothing without a destination, and while a smooth scroller seeks the item.
    std::optional<Place> GetPlace() const;
    /// Returns whether as much of the item is in view as fits into the list.
    bool IsInView() const;

    UIListComponent& list_;
    int position_ = NONE;
    SharedDataPointer<UIComponent> focused_;  // null if the destination is the whole item
    std::optional<Place> lastPlace_;          // at the last call of SavePlace
    bool hasWaited_ = false;                  // set once HasToWaitForLayout has returned true
    bool scrollsToFocusAfterLayout_ = false;
};

}  // namespace KIVO::QOR
