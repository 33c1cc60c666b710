#pragma once

#include <cstddef>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "qor/animation/animator_set.h"
#include "qor/label/ui_text.h"
#include "qor/widget/data/ui_base_data_component.h"

namespace KIVO::QOR {

class ViewPropertyAnimator;

/// A data container whose items can be clicked, selected, and reordered by a long press. If it
/// observes a UIText, the provider filters the items by that text.
///
/// 1. OnItemPositionChanged gives each item the listeners for taps and long presses.
/// 2. A tap calls the click callback and then selects the item.
/// 3. During a long press, the item follows the finger. When the finger is lifted, the items move
///    to their new places, and the provider changes its data. When they have arrived, the list
///    compares all items with the data.
class UIListContainer : public UIBaseDataComponent, public UIText::TextObserver {
    QOR_TYPE(UIListContainer, UIBaseDataComponent)

public:
    /// Gets the list, the component of the item, the position of the item, and the id that the
    /// component got with SetId. The result is ignored.
    using ItemCallback = std::function<bool(UIComponentContainer*, UIComponent*, int, size_t)>;
    using LongPressAnimCallback = std::function<void(const LongPressInfo&, UIComponentContainer*)>;

    /// The default choice mode. In any other mode, no item can be selected.
    static constexpr int CHOICE_MODE_SINGLE = 2;

    UIListContainer();
    ~UIListContainer() override;
    std::string GetClassName() const override { return "UIListContainer"; }
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;

    // Clicks, selection and reordering. -----------------------------------------------------------

    void SetOnItemClickCallback(ItemCallback callback) { clickCallback_ = std::move(callback); }
    void SetOnItemLongClickCallback(ItemCallback callback) {
        longClickCallback_ = std::move(callback);
    }
    /// Called when a tap has selected another item.
    void SetOnItemSelectedCallback(ItemCallback callback) {
        selectedCallback_ = std::move(callback);
    }
    /// Sets the callbacks of a long press on an item; each may be null. The list calls `start`
    /// after the long click callback, `move` instead of moving the item with the finger, and `end`
    /// instead of animating the drop and telling the provider to move the item.
    void SetOnItemLongPressAnimCallback(LongPressAnimCallback start, LongPressAnimCallback move,
                                        LongPressAnimCallback end);

    void SetChoiceMode(int mode) { choiceMode_ = mode; }
    /// Selects the item, or clears the selection if `select` is false and the item is selected.
    /// Returns whether the selection has changed. A position before the window of items is refused
    /// with a warning in the log.
    bool SetItemChecked(size_t position, bool select);
    size_t GetItemCheckedPosition() const;
    void ClearSelection();

    // The filter. ---------------------------------------------------------------------------------

    void SetFilterText(const std::u16string& text);
    const std::u16string& GetFilterText() const { return filterText_; }
    /// Sets whether the text is passed on to the provider; true by default.
    void SetFilterEnabled(bool enabled) { filterEnabled_ = enabled; }

    // Visible items. ------------------------------------------------------------------------------

    // These functions return positions in the provider's present data, or NONE if there is no such
    // item.

    size_t GetFirstVisiblePosition() const;
    size_t GetLastVisiblePosition() const;
    /// Returns the position of the item in the centre of the list, if it can take the focus.
    size_t GetCenterFocusablePosition() const;
    /// Returns the position of the item that is `component` or contains it. But if `container` is
    /// neither null nor this list, returns the index of `component` among its children.
    size_t RemGetPositionForComponent(const UIComponent* component,
                                      const UIComponentContainer* container) const;
    bool CanScrollUp() const;
    bool CanScrollDown() const;
    /// Despite its name, returns the measured height, also in a horizontal list. Returns 0 for
    /// null.
    int GetComponentSize(const UIComponent* component) const;

    // Overrides of UIComponentContainer. ----------------------------------------------------------

    using UIBaseDataComponent::AddComponent;
    bool AddComponent(UIComponent* child, int index, UILayoutConfig* config) override;
    // These two functions only move the layers of the child, not the child itself.
    void BringChildToFront(UIComponent* child) override {
        BringChildToPosition(child, /*index=*/-1);
    }
    void BringChildToRear(UIComponent* child) override { BringChildToPosition(child, /*index=*/0); }
    void AfterAddToScene(UISceneManager* manager) override;

    void InitBarrierfreeEventImpl(BarrierfreeEvent& event) override;
    bool DispatchBarrierfreeEventImpl(BarrierfreeEvent& event) override;
    void InitBarrierfreeNodeInfoImpl(BarrierfreeNodeInfo& info) override;
    bool PerformBarrierfreeActionImpl(BarrierfreeAction& action) override;

protected:
    void OnItemPositionChanged(UIComponent& item, size_t position) override;
    void OnDataReported() override;
    void UpdateStoredPositions(const NewPositionGetter& getNewPosition) override;

private:
    class ItemBarrierfreeDelegate;

    // Taps and the selection. ---------------------------------------------------------------------

    void OnItemTapUp(const TapUpDownInfo& info);
    void CallItemCallback(const ItemCallback& callback, UIComponent& item, size_t position);
    /// Selects the item; NONE clears the selection. Returns whether the selection has changed.
    bool Select(size_t position);
    size_t GetSelectedPosition() const {
        return GetPresentPosition(selectedPosition_, selectedId_);
    }
    void StoreSelection(size_t position);
    /// Updates the selected state of all items in the window.
    void ShowSelection();

    // Reordering. ---------------------------------------------------------------------------------

    void OnItemLongPressStart(const LongPressInfo& info);
    void OnItemLongPressMove(const LongPressInfo& info);
    void OnItemLongPressEnd(const LongPressInfo& info);
    /// Returns the component whose place the dragged `item` takes when it is dropped with its top
    /// left corner at `point`. Null if it stays at its own place.
    UIComponent* GetComponentByPoint(const Vector2<int>& point, const UIComponent* item);
    /// Moves the dropped item to the place of `target`. The items that it passes, and `target`,
    /// move the other way by its length.
    void SetupDragAnimation(UIComponent& dragged, const UIComponent& target);
    /// Moves the layers of the child to `index` among those of the items. -1 stands for the end,
    /// which is drawn on top.
    void BringChildToPosition(UIComponent* child, int index);

    // Visible items and accessibility. ------------------------------------------------------------

    bool IsItemVisible(const UIComponent* item) const;
    /// Returns the present position of the first item that was not removed and for whose component
    /// `matches` returns true.
    template <typename Items, typename Matches>
    size_t FindPresentPosition(const Items& items, const Matches& matches) const;
    void InitBarrierfreeNodeInfoItem(UIComponent& item, BarrierfreeNodeInfo& info) const;
    void AddVisibleItemIds(BarrierfreeNodeInfo& info) const;

    ItemCallback clickCallback_;
    ItemCallback longClickCallback_;
    ItemCallback selectedCallback_;
    LongPressAnimCallback longPressStartCallback_;
    LongPressAnimCallback longPressMoveCallback_;
    LongPressAnimCallback longPressEndCallback_;
    int choiceMode_ = CHOICE_MODE_SINGLE;
    // The stored position of the selected item, and the id that the provider has for it.
    // GetSelectedPosition returns the present position.
    size_t selectedPosition_ = NONE;
    size_t selectedId_ = NONE;
    std::u16string filterText_;
    bool filterEnabled_ = true;
    std::shared_ptr<BarrierfreeDelegate> itemDelegate_;  // describes each item to accessibility
    // The animation after a drop: an animator for each item that moves, and the set of them all.
    std::vector<std::unique_ptr<ViewPropertyAnimator>> itemAnimators_;
    AnimatorSet dragAnimator_;
};

}  // namespace KIVO::QOR
