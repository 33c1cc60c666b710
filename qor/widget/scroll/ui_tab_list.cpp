/*
 * Keeps the selection as an index into the container's children, so every change to the tabs has
 * to look that index up again. Additions and single removals end in OnTabsChanged, which sizes the
 * tabs and passes the selected one to SelectTab. SelectTab updates the colours, the indicator and
 * the pending scroll, then tells the listeners. Scrolling waits for OnLayout, because the
 * rectangles of the tabs are only up to date after the base class has laid them out.
 */
#include "qor/widget/scroll/ui_tab_list.h"

#include <algorithm>
#include <utility>

#include "base/call_if_set.h"
#include "qor/widget/scroll/scroll_points.h"
#include "qor/widget/scroll/ui_tab.h"

namespace KIVO::QOR {

// The container. ----------------------------------------------------------------------------------

UITabList::UITabContainer::UITabContainer() {
    SetClassName("UITabContainer");
    indicatorLayer_.AdjustToContainer(true);
    AddLayer(indicatorLayer_);
}

bool UITabList::UITabContainer::RemoveComponent(UIComponent* child) {
    UITabList* list = QorDynamicCast<UITabList>(GetParent());
    if (list == nullptr || child == nullptr) {
        return UIDirectionalLayout::RemoveComponent(child);
    }
    if (child == GetChildAt(list->selected_)) {
        // Deselects while the index still leads to this child, so that SelectTab can give it back
        // the normal colour. Removing selected tab 1 reports 1 as the previous index and NO_TAB as
        // the new one.
        list->SelectTab(nullptr);  // a listener may then select another tab
    }
    // OnTabsChanged selects this tab again, because the removal may change its index.
    UIComponent* const selected = GetChildAt(list->selected_);
    // From here until OnTabsChanged, `selected_` may be out of date. If tab 2 is selected and tab
    // 0 goes, it still says 2 although the tab is now at 1.
    const bool removed = UIDirectionalLayout::RemoveComponent(child);
    list->OnTabsChanged(selected);
    return removed;
}

bool UITabList::UITabContainer::RemoveRemoveAllComponents() {
    UIDirectionalLayout::RemoveRemoveAllComponents();
    // If RemoveAllTabs made this call, `selected_` is already NO_TAB and SelectTab only hides the
    // indicator. After a direct call on the container, the listeners hear of the lost selection.
    if (UITabList* list = QorDynamicCast<UITabList>(GetParent())) {
        list->SelectTab(nullptr);
    }
    return true;
}

// Uses the rectangle from the tab's last layout, so OnLayout has to call this again once the tabs
// have their new places.
void UITabList::UITabContainer::MoveIndicator(int index) {
    const UIComponent* tab = GetChildAt(index);
    if (tab == nullptr || indicatorType_ == INDICATOR_NONE) {
        indicatorLayer_.SetWidth(0);
        return;
    }
    RectT<int> rect = tab->GetRect();
    if (indicatorType_ == INDICATOR_LEFT_LINE) {
        rect.width = std::min(indicatorThickness_, rect.width);
    } else if (indicatorType_ == INDICATOR_BOTTOM_LINE) {
        rect.height = std::min(indicatorThickness_, rect.height);
        // A tab from 0 to 40 with a thickness of 6 gets a line that starts at 34. The thickness
        // was limited to the tab's height above, so the line never starts above the tab.
        rect.y = SaturatingSubtract(tab->GetBottom(), rect.height);
    }
    indicatorLayer_.SetRect(rect);
}

// The tabs. ---------------------------------------------------------------------------------------

UITabList::UITabList() : textAlignment_(UIText::ALIGN_HORIZONTAL_CENTER) {
    SetClassName("UITabList");
    // Calls the base class directly, because the list's own AddComponent accepts nothing but a
    // UITab and would refuse the container.
    UIComponentContainer::AddComponent(&container_, /*index=*/0, /*config=*/nullptr);
    SetOrientation(UILayoutManager::HORIZONTAL);
    const Colors::RgbColor green(0, 0xFF, 0);
    indicator_.SetShape(ShapeElement::RECTANGLE);
    indicator_.SetColor(green);
    indicator_.SetStroke(/*width=*/0, green);
    // `indicator_` is declared before `container_` and is therefore destroyed after it, so the
    // element outlives the layer that receives its address.
    container_.indicatorLayer_.SetElement(&indicator_, GetComponentState(), GetLayoutDirection());
}

template <typename Visitor>
void UITabList::ForEachTab(const Visitor& visit) {
    container_.ForEachChild([&visit](UIComponent& child) {
        if (UITab* tab = QorDynamicCast<UITab>(&child)) {
            visit(*tab);
        }
    });
}

// NO_TAB turns into the largest unsigned number, for which there is no child. GetSelectedTab,
// SelectTab and OnLayout rely on the null that results.
UITab* UITabList::GetTabAt(unsigned index) const {
    return QorDynamicCast<UITab>(container_.GetChildAt(index));
}

int UITabList::GetTabPosition(const UITab* tab) const {
    return tab != nullptr ? container_.IndexOfChild(tab) : NO_TAB;
}

void UITabList::SetupTab(UITab& tab) {
    // The callback captures nothing and finds the list through the tab's parents at the time of
    // the click. It therefore holds no pointer to a list that the tab may have left.
    tab.SetOnClickCallback([](UIComponent* clicked) { static_cast<UITab*>(clicked)->Select(); });
    tab.SetTextColor(&tab == GetSelectedTab() ? selectedColor_ : normalColor_);
    tab.SetTextSize(textSize_);
    tab.SetTextAlignment(textAlignment_);
}

void UITabList::AddTab(UITab* tab, unsigned position, UILayoutConfig* config) {
    if (tab == nullptr) {
        return;
    }
    // Remembers the tab itself, as its index may change with the insertion.
    UITab* const selected = GetSelectedTab();
    SetupTab(*tab);
    constexpr int AT_END = -1;
    const int index = position <= container_.GetChildCount() ? static_cast<int>(position) : AT_END;
    container_.AddComponent(tab, index, config);
    // Bring the new tab into view, unless the next layout scrolls to the selected one.
    const bool scrollsToSelected = selected != nullptr && pendingScrollTab_ == selected_;
    // Without a selection, `pendingScrollTab_` and `selected_` may both be NO_TAB. The null check
    // above keeps that from counting as a scroll to the selected tab.
    if (IsAttachedToWindow() && !scrollsToSelected) {
        DeferScrollToTab(GetTabPosition(tab));
    }
    // If the insertion moves the selected tab to another index, SelectTab replaces the scroll
    // stored above with its own.
    OnTabsChanged(selected);
}

void UITabList::RemoveTab(UITab* tab) {
    if (tab != nullptr) {
        // The removal may move the selected tab out of view.
        DeferScrollToTab(selected_);
        // The container does the rest, so a destroyed tab takes the same path. If `tab` is the
        // selected one, the deselection there also cancels the scroll stored above.
        container_.RemoveComponent(tab);
    }
}

void UITabList::RemoveAllTabs() {
    // Both are cleared before the container is emptied. Otherwise SelectTab would see a lost
    // selection and call the listeners.
    pendingScrollTab_ = selected_ = NO_TAB;
    container_.RemoveRemoveAllComponents();
}

void UITabList::OnTabsChanged(UIComponent* selected) {
    // Comes first because the weights depend on the number of tabs, and a new tab has no layout
    // configuration from the list yet.
    UpdateTabsSize();
    if (selected != nullptr) {
        SelectTab(QorDynamicCast<UITab>(selected));
    }
}

bool UITabList::AddComponent(UIComponent* child, int index, UILayoutConfig* /*config*/) {
    UITab* tab = QorDynamicCast<UITab>(child);
    AddTab(tab, index);  // -1 becomes a large position, which also stands for the end
    return tab != nullptr;
}

bool UITabList::RemoveRemoveAllComponents() {
    RemoveAllTabs();
    return true;
}

// The selection. ----------------------------------------------------------------------------------

void UITabList::SelectTab(UITab* tab) {
    if (tab == nullptr && selected_ == NO_TAB) {
        // There is nothing to report. But after RemoveAllTabs, the indicator is still visible.
        container_.MoveIndicator(NO_TAB);
        return;
    }
    // A tab that is not in this list has the position NO_TAB, so it clears the selection just as
    // null does.
    const int previous = std::exchange(selected_, GetTabPosition(tab));
    if (selected_ != previous) {
        // After an insertion or removal, `previous` may lead to another tab or to none. Such a tab
        // only gets the normal colour that it already has.
        if (UITab* old = GetTabAt(previous)) {
            old->SetTextColor(normalColor_);
        }
        if (UITab* now = GetSelectedTab()) {
            now->SetTextColor(selectedColor_);
        }
        container_.MoveIndicator(selected_);
        DeferScrollUnlessFixed();
        // The stored scroll is carried out in OnLayout, so it needs a layout even if no size has
        // changed.
        RequestLayout();
    }
    // Comes last, because a listener may select or remove tabs and has to find the list in its new
    // state. Selecting the same tab again also gets here.
    NotifySelection(selected_, previous);
}

// The indices are copies. If a listener changes the selection, the remaining listeners of this
// round still get the numbers of this change.
void UITabList::NotifySelection(int index, int previous) {
    listeners_.ForEach(
        [&](const auto& listener) { CallIfSet(listener->function, index, previous); });
}

void UITabList::AddOnSelectedTabCallback(std::shared_ptr<TabSelectionListener> listener) {
    if (listener != nullptr) {
        listeners_.Add(std::move(listener));
    }
}

void UITabList::RemoveOnSelectedTabCallback(std::shared_ptr<TabSelectionListener> listener) {
    listeners_.Remove(listener);
}

// The texts of the tabs. --------------------------------------------------------------------------

void UITabList::SetTabTextColors(const Colors::RgbColor& normal, const Colors::RgbColor& selected) {
    normalColor_ = normal;
    selectedColor_ = selected;
    ForEachTab([this](UITab& tab) {
        tab.SetTextColor(&tab == GetSelectedTab() ? selectedColor_ : normalColor_);
    });
}

void UITabList::SetTabTextSize(int size) {
    textSize_ = size;
    ForEachTab([size](UITab& tab) { tab.SetTextSize(size); });
}

bool UITabList::SetTabTextAlignment(unsigned alignment) {
    if (std::exchange(textAlignment_, alignment) == alignment) {
        return true;
    }
    bool accepted = true;
    container_.ForEachChild([&](UIComponent& child) {
        UITab* tab = QorDynamicCast<UITab>(&child);
        accepted = accepted && tab != nullptr && tab->SetTextAlignment(alignment);
    });
    return accepted;
}

// The layout of the tabs. -------------------------------------------------------------------------

void UITabList::SetOrientation(int orientation) {
    container_.SetOrientation(orientation);
    // The sizes of the container and the tabs are set along the row axis, so both have to be built
    // again when that axis changes.
    UpdateContainerLayout();
}

void UITabList::SetFixedMode(bool fixed) {
    fixedMode_ = fixed;
    UpdateContainerLayout();
}

void UITabList::SetTabLength(int length) {
    // The conditional yields a reference to the member itself, so the value lands in `tabLength_`.
    // The other orientation keeps its own length.
    SetForScrollableMode(container_.IsVertical() ? tabLength_.y : tabLength_.x, length);
}

void UITabList::SetTabMargin(int margin) {
    SetForScrollableMode(tabMargin_, margin);
}

void UITabList::SetForScrollableMode(int& setting, int value) {
    setting = value;
    // Leaving fixed mode also changes the length of the container, which SetFixedMode handles.
    // Otherwise only the tabs need new sizes.
    if (fixedMode_) {
        SetFixedMode(false);
    } else {
        DeferScrollUnlessFixed();
        UpdateTabsSize();
    }
}

void UITabList::UpdateContainerLayout() {
    DeferScrollUnlessFixed();
    UpdateTabsSize();
    const Vector2<int> size =
        GetRowAxis().Join(fixedMode_ ? MATCH_PARENT : MATCH_CONTENT, MATCH_PARENT);
    const UIStackLayoutConfig config(size.x, size.y);
    container_.SetLayoutConfig(&config);
}

void UITabList::UpdateTabsSize() {
    if (GetTabCount() == 0) {
        return;
    }
    const LayoutAxis row = GetRowAxis();
    const int ownLength = GetTabLength() > 0 ? GetTabLength() : MATCH_CONTENT;
    const Vector2<int> size = row.Join(fixedMode_ ? 0 : ownLength, MATCH_PARENT);
    const Vector2<int> margin = row.Join(fixedMode_ ? 0 : tabMargin_, 0);
    UIDirectionalLayoutConfig config(size.x, size.y);
    // The margins of neighbours add up. With tabs of 80 and a margin of 8, tab 1 starts at 8 + 80
    // + 8 + 8 = 104.
    config.SetMargins(margin.x, margin.y, margin.x, margin.y);
    config.weight = fixedMode_ ? 1 : 0;

    // In fixed mode each tab has length 0 and weight 1, so five tabs in a list of 200 get 200 / 5
    // = 40 each. Otherwise the weights and their sum are 0.
    container_.SetWeightSum(config.weight * static_cast<float>(GetTabCount()));
    ForEachTab([&config](UITab& tab) { tab.SetLayoutConfig(&config); });
    container_.MoveIndicator(selected_);
}

void UITabList::OnLayout(const RectT<int>& rect) {
    // Has to be read before the base class changes the layout. It combines the old range with the
    // present scroll position, so a tab that the user has scrolled away does not count as in view.
    const bool wasInView = lastTabRange_.IsInViewAt(GetRowAxis().Of(scrollX_, scrollY_));
    UIScrollView::OnLayout(rect);
    lastTabRange_ = GetSelectedTabRange();
    // If the layout has pushed the selected tab out of view, scroll to it again.
    if (wasInView && !lastTabRange_.IsInViewAt(GetRowAxis().Of(scrollX_, scrollY_)) &&
        pendingScrollTab_ == NO_TAB) {
        // At scroll position 160 in a list of 200, a tab from 240 to 320 is in view. If the tabs
        // grow from 80 to 130, it lies from 390 to 520 and needs a new scroll.
        pendingScrollTab_ = selected_;
    }
    // Outside a scene the stored tab is kept for a later layout. The null check also covers an
    // index that no longer has a tab, which GetScrollPositionFor could not handle.
    if (GetTabAt(pendingScrollTab_) != nullptr && IsAddedToScene()) {
        ScrollToTab();
    } else {
        GoBackToEndOfTabs();
    }
    container_.MoveIndicator(selected_);
}

UITabList::TabRange UITabList::GetSelectedTabRange() const {
    const UITab* tab = GetSelectedTab();
    if (tab == nullptr) {
        // An empty range never counts as in view, so OnLayout starts no scroll when nothing is
        // selected.
        return {};
    }
    const LayoutAxis row = GetRowAxis();
    return {row.Of(tab->GetLeft(), tab->GetTop()), row.Of(tab->GetRight(), tab->GetBottom()),
            row.ContentSize(*this)};
}

void UITabList::DeferScrollToTab(int index) {
    pendingScrollTab_ = index;
    if (index != NO_TAB) {
        DropPendingCommands();
    }
}

void UITabList::DeferScrollUnlessFixed() {
    DeferScrollToTab(fixedMode_ ? NO_TAB : selected_);
}

void UITabList::GoBackToEndOfTabs() {
    const Vector2<int> range = GetScrollRange();
    // Five tabs of 80 in a list of 200 can scroll up to 200. If one goes, the limit is 120, and a
    // list at 180 has to move back.
    if (!GetScroller().IsDragging() && (scrollX_ > range.x || scrollY_ > range.y)) {
        MoveTo(ScrollOf(*this));  // MoveTo limits the position to the new range
    }
}

void UITabList::ScrollToTab() {
    // Clears the request as it is read, so that later layouts leave the user's own scrolling
    // alone.
    const int position = GetScrollPositionFor(std::exchange(pendingScrollTab_, NO_TAB));
    MoveTo(GetRowAxis().Join(position, 0));
}

int UITabList::GetScrollPositionFor(int index) const {
    const LayoutAxis row = GetRowAxis();
    const double containerLength = row.Length(container_.GetRect());
    const double listLength = row.ContentSize(*this);
    if (containerLength <= listLength) {
        return 0;
    }
    const auto getHalfLength = [&](int tabIndex) {
        const UITab* tab = GetTabAt(tabIndex);
        // The first and last tab lack a neighbour on one side, which adds 0 and puts the tab right
        // at the edge.
        return tab != nullptr ? row.Length(tab->GetRect()) / 2.0 : 0;
    };
    // Added to the index of a tab, leads to the tab on its right or below it.
    const int indexStep = !row.IsVertical() && IsLayoutRtl() ? -1 : 1;
    const UITab& tab = *GetTabAt(index);
    const double start = row.Of(tab.GetLeft(), tab.GetTop());
    const double end = row.Of(tab.GetRight(), tab.GetBottom());
    // A tab in the right or lower half of the row comes to that end of the view, together with half
    // of its neighbour there. Any other tab comes to the left or upper end in the same way.
    const bool isInFarHalf = start >= containerLength - end;
    // With five tabs of 80 in a list of 200, tab 3 has 240 >= 400 - 320, which gives 320 - 200 +
    // 40 = 160. Tab 1 has 80 < 400 - 160, which gives 80 - 40 = 40. The comparison tests the tab's
    // centre against that of the container.
    return TruncToInt(isInFarHalf ? end - listLength + getHalfLength(index + indexStep)
                                  : start - getHalfLength(index - indexStep));
}

void UITabList::AfterAddToScene(UISceneManager* manager) {
    UIScrollView::AfterAddToScene(manager);
    // A smart window has keys that lead into a container and out of it. There the list itself takes
    // the focus, and Enter leads to its tabs.
    if (IsInSmartWindow()) {
        SetDescendantFocusability(FOCUS_BEFORE_DESCENDANTS);
    }
}

// The indicator. ----------------------------------------------------------------------------------

Colors::RgbColor UITabList::GetSelectedTabIndicatorColor() const {
    return indicator_.GetColors().front();
}

void UITabList::SetSelectedTabIndicatorHeight(int height) {
    container_.indicatorThickness_ = std::max(height, 0);
    if (height > 0) {
        container_.RequestLayout();
        return;
    }
    // Hides the indicator at once, without waiting for a layout. A line stays hidden afterwards,
    // because MoveIndicator limits it to the thickness of 0.
    container_.indicatorLayer_.SetWidth(0);
    container_.indicatorLayer_.SetHeight(0);
}

void UITabList::SetSelectedTabIndicatorType(int type) {
    // Both kinds of line are rectangles too. MoveIndicator narrows their area, so only the oval
    // needs another shape.
    indicator_.SetShape(type == INDICATOR_OVAL ? ShapeElement::OVAL : ShapeElement::RECTANGLE);
    container_.indicatorType_ = type;
    container_.RequestLayout();
}

bool UITabList::IsSelectedTabIndicatorVisible() const {
    // Needs both checks: MoveIndicator hides the indicator through its width alone, while a bottom
    // line of thickness 0 keeps its width and loses its height.
    return container_.indicatorLayer_.GetWidth() > 0 && container_.indicatorLayer_.GetHeight() > 0;
}

}  // namespace KIVO::QOR
