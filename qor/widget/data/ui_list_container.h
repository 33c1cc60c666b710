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

/// The list: a data container whose items are clicked, selected, and reordered by a long press. As
/// the observer of a text it takes that text for its filter.
class UIListContainer : public UIBaseDataComponent, public UIText::TextObserver {
    QOR_TYPE(UIListContainer, UIBaseDataComponent)

public:
    /// Gets the list, the item, its position and its id. The result is not used.
    using ItemCallback = std::function<bool(UIComponentContainer*, UIComponent*, int, size_t)>;
    using LongPressAnimCallback = std::function<void(const LongPressInfo&, UIComponentContainer*)>;

    /// The only choice mode in which anything is selected, and the first.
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
    /// After a tap has changed the selection.
    void SetOnItemSelectedCallback(ItemCallback callback) {
        selectedCallback_ = std::move(callback);
    }
    /// `move` and `end` take the place of the list's own dragging.
    void SetOnItemLongPressAnimCallback(LongPressAnimCallback start, LongPressAnimCallback move,
                                        LongPressAnimCallback end);

    void SetChoiceMode(int mode) { choiceMode_ = mode; }
    /// Whether the selection changed. A position before the window is logged and refused.
    bool SetItemChecked(size_t position, bool select);
    size_t GetItemCheckedPosition() const;
    void ClearSelection();

    // The filter. ---------------------------------------------------------------------------------

    void SetFilterText(const std::u16string& text);
    const std::u16string& GetFilterText() const { return filterText_; }
    /// Whether the text goes on to the provider. On at first.
    void SetFilterEnabled(bool enabled) { filterEnabled_ = enabled; }

    // What shows, by its position in the present data; NONE when there is no such item. -----------

    size_t GetFirstVisiblePosition() const;
    size_t GetLastVisiblePosition() const;
    size_t GetCenterFocusablePosition() const;
    /// The position of the item that is, or holds, the component. For another container than null
    /// or the list, the component's index in that.
    size_t RemGetPositionForComponent(const UIComponent* component,
                                      const UIComponentContainer* container) const;
    bool CanScrollUp() const;
    bool CanScrollDown() const;
    /// Despite its name, returns the measured height, also in a horizontal list. 0 for null.
    int GetComponentSize(const UIComponent* component) const;

    // As a container. -----------------------------------------------------------------------------

    using UIBaseDataComponent::AddComponent;
    bool AddComponent(UIComponent* child, int index, UILayoutConfig* config) override;
    // Bringing a child to front or rear moves only its layers.
    void BringChildToFront(UIComponent* child) override { BringChildToPosition(child, -1); }
    void BringChildToRear(UIComponent* child) override { BringChildToPosition(child, 0); }
    void AfterAddToScene(UISceneManager* manager) override;

    void InitBarrierfreeEventImpl(BarrierfreeEvent& event) override;
    bool DispatchBarrierfreeEventImpl(BarrierfreeEvent& event) override;
    void InitBarrierfreeNodeInfoImpl(BarrierfreeNodeInfo& info) override;
    bool PerformBarrierfreeActionImpl(BarrierfreeAction& action) override;

protected:
    void OnItemPositionChanged(UIComponent& item, size_t position) override;
    void OnDataReported() override;
    void UpdateStoredPositions(const GetNewPosition& getNewPosition) override;

private:
    class ItemBarrierfreeDelegate;

    bool IsItemVisible(const UIComponent* item) const;
    /// The position of the first that matches and has not gone.
    template <typename Items, typename Matches>
    size_t FindPresentPosition(const Items& items, const Matches& matches) const;
    size_t GetSelectedPosition() const {
        return GetPresentPosition(selectedPosition_, selectedId_);
    }
    /// Returns whether the selection has changed.
    bool Select(size_t position);
    void NoteSelected(size_t position);
    void ShowSelection();
    void BringChildToPosition(UIComponent* child, int index);
    void CallItemCallback(const ItemCallback& callback, UIComponent& item, size_t position);
    void OnItemTapUp(const TapUpDownInfo& info);
    void OnItemLongPressStart(const LongPressInfo& info);
    void OnItemLongPressMove(const LongPressInfo& info);
    void OnItemLongPressEnd(const LongPressInfo& info);
    UIComponent* GetComponentByPoint(const Vector2<int>& point, const UIComponent* item);
    void SetupDragAnimation(UIComponent& dragged, const UIComponent& target);
    void InitBarrierfreeNodeInfoItem(UIComponent& item, BarrierfreeNodeInfo& info) const;
    void AddVisibleItemIds(BarrierfreeNodeInfo& info) const;

    ItemCallback clickCallback_;
    ItemCallback longClickCallback_;
    ItemCallback selectedCallback_;
    LongPressAnimCallback longPressStartCallback_;
    LongPressAnimCallback longPressMoveCallback_;
    LongPressAnimCallback longPressEndCallback_;
    int choiceMode_ = CHOICE_MODE_SINGLE;
    size_t selectedPosition_ = NONE;
    size_t selectedId_ = NONE;
    std::u16string filterText_;
    bool filterEnabled_ = true;
    std::shared_ptr<BarrierfreeDelegate> itemDelegate_;
    std::vector<std::unique_ptr<ViewPropertyAnimator>> itemAnimators_;
    AnimatorSet dragAnimator_;
};

}  // namespace KIVO::QOR
