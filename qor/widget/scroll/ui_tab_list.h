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

/// A row or a column of tabs, of which an indicator marks the selected one. They keep their own
/// length and scroll, or in fixed mode share that of the list. The tabs stay with the caller.
class UITabList : public UIScrollView {
    QOR_TYPE(UITabList, UIScrollView)

public:
    static constexpr int NO_TAB = -1;

    /// Any other number marks the whole tab with a rectangle.
    enum IndicatorType : int {
        INDICATOR_NONE = 0,
        INDICATOR_BOTTOM_LINE = 1,
        INDICATOR_LEFT_LINE = 2,
        INDICATOR_OVAL = 3,
    };

    /// Hears (index, previous index), which are equal when a selection is only confirmed.
    struct TabSelectionListener {
        std::function<void(int, int)> function;
    };

    /// The list's only child. It holds the tabs, above the indicator.
    class UITabContainer : public UIDirectionalLayout {
        QOR_TYPE(UITabContainer, UIDirectionalLayout)

    public:
        UITabContainer();

        // Removing a tab keeps the list's selection right, also while the tab is being destroyed.
        bool RemoveComponent(UIComponent* child) override;
        bool RemoveRemoveAllComponents() override;
        /// Hides it when there is no such child.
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

    /// A position beyond the end appends. The list sets the tab's click callback, colour, text
    /// size, alignment and layout configuration.
    void AddTab(UITab* tab, unsigned position, UILayoutConfig* config = nullptr);
    void RemoveTab(UITab* tab);
    void RemoveTab(unsigned index) { RemoveTab(GetTabAt(index)); }
    /// The listeners do not hear of it.
    void RemoveAllTabs();
    int GetTabCount() const { return static_cast<int>(container_.GetChildCount()); }
    /// Null, or NO_TAB, when there is none.
    UITab* GetTabAt(unsigned index) const;
    int GetTabPosition(const UITab* tab) const;

    /// AddTab; false for what is no tab.
    bool AddComponent(UIComponent* child, int index, UILayoutConfig* config) override;
    using UIScrollView::AddComponent;
    bool RemoveRemoveAllComponents() override;

    // The selection. It stays with its tab while others come and go. ------------------------------

    /// Null, or a tab of another list, selects none. The next layout brings the tab into view.
    void SelectTab(UITab* tab);
    UITab* GetSelectedTab() const { return GetTabAt(selected_); }
    int GetSelectedTabPosition() const { return selected_; }
    void AddOnSelectedTabCallback(std::shared_ptr<TabSelectionListener> listener);
    /// Its first entry.
    void RemoveOnSelectedTabCallback(std::shared_ptr<TabSelectionListener> listener);
    void RemoveAllOnSelectedTabCallbacks() { listeners_.Clear(); }

    // Their texts. --------------------------------------------------------------------------------

    void SetTabTextColors(const Colors::RgbColor& normal, const Colors::RgbColor& selected);
    const Colors::RgbColor& GetNormalTabTextColor() const { return normalColor_; }
    const Colors::RgbColor& GetSelectedTabTextColor() const { return selectedColor_; }
    void SetTabTextSize(int size);
    int GetTabTextSize() const { return textSize_; }
    /// False when a tab refuses it; it is stored all the same.
    bool SetTabTextAlignment(unsigned alignment);
    unsigned GetTabTextAlignment() const { return textAlignment_; }

    // Their places. -------------------------------------------------------------------------------
    // Unless the tabs are fixed afterwards, each setter brings the selected one into view with the
    // next layout, also if the value is the same.

    /// UILayoutManager::HORIZONTAL, as at first, or VERTICAL.
    void SetOrientation(int orientation);
    int GetOrientation() const { return container_.GetOrientation(); }
    void SetFixedMode(bool fixed);
    bool IsFixedMode() const { return fixedMode_; }
    /// Each orientation has its own; below 1 a tab is as long as its content. Ends fixed mode.
    void SetTabLength(int length);
    int GetTabLength() const { return GetRowAxis().Of(tabLength_); }
    /// Before and after each tab. Ends fixed mode.
    void SetTabMargin(int margin);
    int GetTabMargin() const { return tabMargin_; }

    // The indicator. ------------------------------------------------------------------------------

    void SetSelectedTabIndicatorColor(const Colors::RgbColor& color) { indicator_.SetColor(color); }
    Colors::RgbColor GetSelectedTabIndicatorColor() const;
    /// The thickness of a line; 0 at first, which hides it.
    void SetSelectedTabIndicatorHeight(int height);
    int GetSelectedTabIndicatorHeight() const { return container_.indicatorThickness_; }
    void SetSelectedTabIndicatorType(int type);
    int GetSelectedTabIndicatorType() const { return container_.indicatorType_; }
    bool IsSelectedTabIndicatorVisible() const;

    void OnLayout(const RectT<int>& rect) override;
    using UIScrollView::OnLayout;
    void AfterAddToScene(UISceneManager* manager) override;

private:
    /// Where a tab lies in the row, and the length of the list that shows it.
    struct Place {
        bool IsSeenAt(int scroll) const {
            return start < end && start >= scroll && SaturatingSubtract(end, scroll) <= view;
        }

        int start = 0;
        int end = 0;
        int view = 0;
    };

    Place GetSelectedPlace() const;
    LayoutAxis GetRowAxis() const { return LayoutAxis(container_.IsVertical()); }
    /// A visit may remove tabs.
    template <typename Visitor>
    void ForEachTab(const Visitor& visit);
    void SetupTab(UITab& tab);
    /// After a tab has come or gone. `selected` is the one that is to stay so, or null.
    void OnTabsChanged(UIComponent* selected);
    void UpdateTabsSize();
    void UpdateContainerLayout();
    /// The length or the margin, which fixed tabs don't have.
    void SetForScrollableMode(int& setting, int value);
    void NotifySelection(int index, int previous);
    /// Scrolls to the tab in the next layout, in place of other scrolls that wait for it. NO_TAB
    /// only cancels an earlier call.
    void DeferScrollToTab(int index);
    void ScrollToTab();

    int selected_ = NO_TAB;
    int pendingScrollTab_ = NO_TAB;  // to be brought into view by the next layout
    Place shown_;                    // of the selected tab, at the last layout
    Colors::RgbColor normalColor_{0xFF, 0xFF, 0xFF};
    Colors::RgbColor selectedColor_{0xFF, 0xFF, 0xFF};
    int textSize_ = 100;
    unsigned textAlignment_;
    Vector2<int> tabLength_{MATCH_CONTENT, MATCH_PARENT};  // in a row, and in a column
    int tabMargin_ = 0;
    bool fixedMode_ = false;
    ListenerList<std::shared_ptr<TabSelectionListener>> listeners_;
    ShapeElement indicator_;
    UITabContainer container_;
};

}  // namespace KIVO::QOR
