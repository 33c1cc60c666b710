#pragma once

#include <functional>
#include <memory>

#include "base/listener_list.h"
#include "qor/element/shape_element.h"
#include "qor/layer/ui_element_layer.h"
#include "qor/layout/ui_directional_layout.h"
#include "qor/widget/scroll/ui_scroll_view.h"

namespace KIVO::QOR {

class UITab;

/// A row or a column of tabs. An indicator marks the selected tab. The tabs belong to the caller.
///
/// - Length: the size of a tab or the list along the row or column.
/// - Fixed mode: all tabs share the length of the list equally. Without it, the tabs have a length
///   of their own, and the list scrolls.
///
/// The tabs lie in a UITabContainer, which is the only child of the list. A call that has to bring
/// a tab into view only stores the tab. The next layout then scrolls to it, in OnLayout.
class UITabList : public UIScrollView {
    QOR_TYPE(UITabList, UIScrollView)

public:
    static constexpr int NO_TAB = -1;

    /// The shape of the indicator. Any other number stands for a rectangle that covers the tab.
    enum IndicatorType : int {
        INDICATOR_NONE = 0,
        INDICATOR_BOTTOM_LINE = 1,
        INDICATOR_LEFT_LINE = 2,
        INDICATOR_OVAL = 3,
    };

    /// Called with the index of the selected tab and the previous index; NO_TAB stands for none.
    /// Both are equal if the selected tab was selected again. The selected tab may also have got
    /// another index, because a tab before it was added or removed.
    struct TabSelectionListener {
        std::function<void(int, int)> function;
    };

    /// The parent of the tabs. Draws the indicator behind them.
    class UITabContainer : public UIDirectionalLayout {
        QOR_TYPE(UITabContainer, UIDirectionalLayout)

    public:
        UITabContainer();

        /// Removes a tab, and updates the selection of the list. Also called by a tab that is
        /// destroyed.
        bool RemoveComponent(UIComponent* child) override;
        /// Removes all tabs, and updates the selection of the list.
        bool RemoveRemoveAllComponents() override;
        /// Moves the indicator to the tab at `index`, or hides it if there is none.
        void MoveIndicator(int index);

    private:
        friend class UITabList;

        UIElementLayer indicatorLayer_;
        int indicatorThickness_ = 0;
        int indicatorType_ = INDICATOR_BOTTOM_LINE;
    };

    UITabList();

    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;

    // The tabs. -----------------------------------------------------------------------------------

    /// Adds the tab at `position`, or at the end if there are fewer tabs. The list replaces the
    /// tab's click callback, colour, text size, alignment and layout configuration.
    void AddTab(UITab* tab, unsigned position, UILayoutConfig* config = nullptr);
    void RemoveTab(UITab* tab);
    void RemoveTab(unsigned index) { RemoveTab(GetTabAt(index)); }
    /// Does not call the selection listeners.
    void RemoveAllTabs();
    int GetTabCount() const { return static_cast<int>(container_.GetChildCount()); }
    /// Returns null if there is no such tab.
    UITab* GetTabAt(unsigned index) const;
    /// Returns NO_TAB if the tab is not in this list.
    int GetTabPosition(const UITab* tab) const;

    /// Calls AddTab, without `config`. Returns false if `child` is not a UITab.
    bool AddComponent(UIComponent* child, int index, UILayoutConfig* config) override;
    using UIScrollView::AddComponent;
    bool RemoveRemoveAllComponents() override;

    // The selection. ------------------------------------------------------------------------------

    /// Null or a tab of another list removes the selection. Outside fixed mode, the next layout
    /// scrolls to the tab. The tab stays selected when others are added or removed.
    void SelectTab(UITab* tab);
    UITab* GetSelectedTab() const { return GetTabAt(selected_); }
    int GetSelectedTabPosition() const { return selected_; }
    void AddOnSelectedTabCallback(std::shared_ptr<TabSelectionListener> listener);
    /// If the listener was added several times, removes it once.
    void RemoveOnSelectedTabCallback(std::shared_ptr<TabSelectionListener> listener);
    void RemoveAllOnSelectedTabCallbacks() { listeners_.Clear(); }

    // The texts of the tabs. ----------------------------------------------------------------------

    void SetTabTextColors(const Colors::RgbColor& normal, const Colors::RgbColor& selected);
    const Colors::RgbColor& GetNormalTabTextColor() const { return normalColor_; }
    const Colors::RgbColor& GetSelectedTabTextColor() const { return selectedColor_; }
    void SetTabTextSize(int size);
    int GetTabTextSize() const { return textSize_; }
    /// Returns false if a tab does not accept the alignment. The list stores it anyway.
    bool SetTabTextAlignment(unsigned alignment);
    unsigned GetTabTextAlignment() const { return textAlignment_; }

    // The layout of the tabs. ---------------------------------------------------------------------

    // Outside fixed mode, each of these setters makes the next layout scroll to the selected tab,
    // even if the value was the same.

    /// Takes UILayoutManager::HORIZONTAL, the default, or VERTICAL.
    void SetOrientation(int orientation);
    int GetOrientation() const { return container_.GetOrientation(); }
    void SetFixedMode(bool fixed);
    bool IsFixedMode() const { return fixedMode_; }
    /// Sets the length of each tab, for the present orientation only. Below 1, a tab is as long as
    /// its content. Ends fixed mode.
    void SetTabLength(int length);
    int GetTabLength() const { return GetRowAxis().Of(tabLength_); }
    /// Sets the space before and after each tab. Ends fixed mode.
    void SetTabMargin(int margin);
    int GetTabMargin() const { return tabMargin_; }

    // The indicator. ------------------------------------------------------------------------------

    void SetSelectedTabIndicatorColor(const Colors::RgbColor& color) { indicator_.SetColor(color); }
    Colors::RgbColor GetSelectedTabIndicatorColor() const;
    /// Despite its name, sets the thickness of the line: the height of a line at the bottom, or the
    /// width of one at the left. 0 by default, which hides the line.
    void SetSelectedTabIndicatorHeight(int height);
    int GetSelectedTabIndicatorHeight() const { return container_.indicatorThickness_; }
    void SetSelectedTabIndicatorType(int type);
    int GetSelectedTabIndicatorType() const { return container_.indicatorType_; }
    bool IsSelectedTabIndicatorVisible() const;

    void OnLayout(const RectT<int>& rect) override;
    using UIScrollView::OnLayout;
    void AfterAddToScene(UISceneManager* manager) override;

private:
    /// The position of a tab along the row or column, with the length of the list at that time.
    struct TabRange {
        /// Returns whether all of the tab is in view at this scroll position.
        bool IsInViewAt(int scroll) const {
            return start < end && start >= scroll && SaturatingSubtract(end, scroll) <= listLength;
        }

        int start = 0;
        int end = 0;
        int listLength = 0;
    };

    TabRange GetSelectedTabRange() const;
    LayoutAxis GetRowAxis() const { return LayoutAxis(container_.IsVertical()); }
    /// Calls `visit` with each tab. It may remove tabs.
    template <typename Visitor>
    void ForEachTab(const Visitor& visit);
    void SetupTab(UITab& tab);
    /// Called after a tab was added or removed. Selects `selected` again, if that is not null.
    void OnTabsChanged(UIComponent* selected);
    void UpdateTabsSize();
    void UpdateContainerLayout();
    /// Stores `value` in `setting`, the length or the margin of the tabs, and ends fixed mode.
    void SetForScrollableMode(int& setting, int value);
    void NotifySelection(int index, int previous);
    /// Makes the next layout scroll to the tab, and drops the other scrolls that wait for the
    /// layout. NO_TAB only cancels an earlier call.
    void DeferScrollToTab(int index);
    /// Calls DeferScrollToTab for the selected tab. In fixed mode, only cancels an earlier call.
    void DeferScrollUnlessFixed();
    /// Scrolls to the tab that DeferScrollToTab has stored.
    void ScrollToTab();
    /// Goes back to the end of the tabs if these have become shorter. Does nothing during a drag.
    void GoBackToEndOfTabs();
    /// Returns the scroll position, along the row or column, that shows the tab at `index` and half
    /// of a neighbour.
    int GetScrollPositionFor(int index) const;

    int selected_ = NO_TAB;
    int pendingScrollTab_ = NO_TAB;  // the next layout scrolls to this tab
    TabRange lastTabRange_;          // range of the selected tab at the last layout
    Colors::RgbColor normalColor_{0xFF, 0xFF, 0xFF};
    Colors::RgbColor selectedColor_{0xFF, 0xFF, 0xFF};
    int textSize_ = 100;
    unsigned textAlignment_;
    /// The length that SetTabLength has set: x for a row, and y for a column. Both defaults are
    /// below 0, so a tab is as long as its content.
    Vector2<int> tabLength_{MATCH_CONTENT, MATCH_PARENT};
    int tabMargin_ = 0;
    bool fixedMode_ = false;
    ListenerList<std::shared_ptr<TabSelectionListener>> listeners_;
    ShapeElement indicator_;
    UITabContainer container_;
};

}  // namespace KIVO::QOR
