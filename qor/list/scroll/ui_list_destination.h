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

/// What a list is to show in the end, unless it is scrolled elsewhere: the item to which a smooth
/// scroll or the focus leads, also when the data and the sizes change on the way, or one that has
/// been given the focus while a layout was due.
class UIListDestination {
public:
    explicit UIListDestination(UIListComponent& list) : list_(list) {}

    /// For a smooth scroller that has just been started.
    void Set(int position);
    /// For a scroll that has just been started to show what has the focus in that item.
    void SetToFocus(int position, UIComponent& focused);
    /// Before a layout: when a scroll is on its way to what has the focus in the item, shows that
    /// at once, if the layout would drop the item, or find another one in its place.
    void JumpToFocus(const UIComponent& item, int position, bool hasMoved);
    void OnScrollEnded() { position_ = NONE; }
    /// For each other scroll that is asked for.
    void Forget() {
        position_ = NONE;
        isFocusPending_ = false;
    }
    /// For an item that is given the focus while a layout is due.
    void MarkFocusPending() { isFocusPending_ = true; }
    /// After a layout: shows an item that was given the focus while the layout was due.
    void ShowAwaitedFocus(bool immediate);
    /// For each report of the provider as it comes, also for a scroller that seeks by itself.
    void OnReported(const UIUpdateAc& op);

    // In a frame of the flinger, after the scroller has found the item. ---------------------------

    /// Whether a layout has moved or resized the item, or the list, since the frame before.
    bool HasMoved() const;
    /// Starts the scroll to the item again, from the present scroll position. Not if the list rests
    /// with the item in view, or if the scroll already ends with the focused component in view.
    void RestartScroll();
    /// Stores the place of the item for HasMoved. Called at the end of a frame.
    void SavePlace();
    /// Whether the layout of this frame may still move it. The scroll waits for one at most: some
    /// screens are laid out in every frame.
    bool WaitsForLayout();

private:
    static constexpr int NONE = -1;

    struct Place {
        RectT<int> item;        // empty while it is not laid out
        Vector2<int> listSize;  // by which the items are laid out
        bool operator==(const Place&) const = default;
    };
    /// Whether a scroll is on its way to show what has the focus in that item.
    bool IsFocusIn(const UIComponent& item) const;
    UIComponent* FindItem() const;
    /// None while a scroller seeks it.
    std::optional<Place> GetPlace() const;
    /// Whether as much of the item is in view as fits into the list.
    bool IsInView() const;

    UIListComponent& list_;
    int position_ = NONE;
    SharedDataPointer<UIComponent> focused_;  // null when all of the item is sought
    std::optional<Place> lastPlace_;
    bool hasWaited_ = false;
    bool isFocusPending_ = false;
};

}  // namespace KIVO::QOR
