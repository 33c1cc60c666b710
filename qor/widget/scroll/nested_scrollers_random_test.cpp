// Random test of nested scrollers: a page slider whose pages are scroll views, with a list and a
// nested scroll view in each. They are dragged, turned by the wheel, hidden, disabled and removed
// while they move. Afterwards, each has to come to rest at a valid position, and another layout has
// to change nothing.
#include <algorithm>
#include <array>
#include <climits>
#include <cstdlib>
#include <map>
#include <random>
#include <sstream>

#include "base/logger.h"
#include "qor/device/barrierfree_records.h"
#include "qor/event/unified_non_touch_scroller.h"
#include "qor/layout/ui_directional_layout.h"
#include "qor/layout/ui_directional_layout_manager.h"
#include "qor/widget/data/ui_list_container.h"
#include "qor/widget/pager/ui_page_slider.h"
#include "qor/widget/scroll/scroll_points.h"
#include "qor/widget/scroll/ui_nested_scroll_view.h"
#include "testing/input_fixture.h"
#include "testing/layout_fixture.h"
#include "testing/mouse_wheel.h"

namespace KIVO::QOR {
namespace {

/// Provides rows that are nested scroll views. Every fourth one has content that it can scroll.
struct Rows : UIBaseItemProvider {
    struct Row : UINestedScrollView {
        Row() {
            UIStackLayoutConfig config;
            AddComponent(&tile, &config);
            SetFocusableInTouchMode(true);
            SetWidth(MATCH_PARENT);
        }
        Tile tile{150, 150};
    };

    size_t GetCount() const override { return 30; }
    void* GetItem(size_t) const override { return nullptr; }
    size_t GetItemId(size_t position) const override { return position; }
    UIComponent* GetComponent(size_t position, UIComponent*, UIComponentContainer*) override {
        Row& row = rows[position];
        row.tile.content.y = position % 4 == 2 ? 150 : 10;
        row.SetHeight(30 + static_cast<int>(position) % 5 * 10);
        return &row;
    }
    std::map<size_t, Row> rows;
};

/// A scroll view with a column: a plain component, a list, a nested scroll view, and another plain
/// component.
struct Page : UIScrollView {
    Page() {
        column.SetOrientation(UILayoutManager::VERTICAL);
        UIStackLayoutConfig config(MATCH_PARENT, MATCH_CONTENT);
        config.SetMargins(5, 10, 15, 20);
        AddComponent(&column, &config);
        list.SetLayoutManager(&manager);
        list.SetOrientation(UILayoutManager::VERTICAL);
        list.SetProvider(&rows);
        nested.AddComponent(&content);
        for (const auto& [child, height] : {std::pair<UIComponent*, int>{&top, 60},
                                            {&list, 150},
                                            {&nested, 120},
                                            {&bottom, 90}}) {
            child->SetWidth(160);
            child->SetHeight(height);
            column.AddComponent(child);
        }
    }
    ~Page() override { list.SetProvider(nullptr); }

    Rows rows;
    UIDirectionalLayoutManager manager;
    Tile content{150, 300};
    UIComponent top;
    UIListContainer list;
    UINestedScrollView nested;
    UIComponent bottom;
    UIDirectionalLayout column;
};

/// A page slider, and the provider of its three pages.
class NestedScrollersRandomTest : public InputFixture, public UIPageSliderProvider {
protected:
    NestedScrollersRandomTest() {
        SetGlobalLogLevel(Logger::FATAL);
        slider_.AddComponent(&holder_);
        for (UIStackLayout& container : containers_) {
            holder_.AddComponent(&container);
        }
        Place(root_, slider_, {0, 0, 200, 200});
    }
    ~NestedScrollersRandomTest() override {
        slider_.SetProvider(nullptr);
        root_.RemoveComponent(&slider_);
        SetGlobalLogLevel(Logger::INFO);
    }

    size_t GetCount() const override { return pages_.size(); }
    uint64_t InstantiateItem(UIComponentContainer& container, size_t position) override {
        container.AddComponent(pages_[position].get(), MATCH_PARENT, MATCH_PARENT);
        return position;
    }
    void DestroyItem(UIComponentContainer& container, size_t position, uint64_t) override {
        container.RemoveComponent(pages_[position].get());
    }
    bool IsComponentFromObject(const UIComponent&, uint64_t) const override { return false; }

    int Between(int least, int most) { return least + random_() % (most - least + 1); }
    Page& Current() { return *pages_[slider_.GetCurrentItem()]; }

    /// Creates new pages. The bits of the seed choose their settings.
    void Begin(unsigned seed) {
        random_.seed(seed);
        actionLog_.str("");
        slider_.SetProvider(nullptr);
        for (auto& page : pages_) {
            page = std::make_unique<Page>();
            page->SetReboundEffect((seed & 1) != 0);
            page->list.SetReboundEffect((seed & 2) != 0);
            page->list.SetCentralScrollMode((seed & 4) != 0);
            page->list.SetExtraItemsNumber((seed & 8) != 0 ? 2 : 0);
            page->list.SetShaderColor({0, 0, 0, 255});  // shades both ends of the list
            if ((seed & 16) != 0) {
                page->list.SetPadding(3, 6, 9, 12);
            }
        }
        root_.SetLayoutDirection((seed & 32) != 0 ? LAYOUT_DIRECTION_RTL : LAYOUT_DIRECTION_LTR);
        slider_.SetProvider(this);
        RunUntilIdle();
    }

    void RunRandomFrames(int most) {
        for (int i = Between(0, most); i > 0; --i) {
            Tick();
        }
    }
    /// Moves a finger, but does not lift it.
    void Drag() {
        Vector2<float> point(Between(20, 180), Between(20, 180));
        // Half of the drags are vertical.
        const Vector2<float> step(Between(0, 1) * Between(-20, 20), Between(-20, 20));
        touch_.Down(point);
        for (int i = Between(0, 8); i > 0; --i) {
            point += step;
            touch_.Move(point);
            Tick();
        }
    }
    /// Turns the wheel.
    void Turn() {
        const Vector2<float> point(static_cast<float>(Between(10, 190)), 100);
        for (int i = Between(1, 5); i > 0; --i) {
            root_.DispatchMouseEvent(WheelAt(point, static_cast<float>(Between(-2, 2))));
            RunRandomFrames(3);
        }
    }

    /// Does something at random, and adds its name to `actionLog_`.
    void Act() {
        Page& page = Current();
        UIComponent* const components[] = {&page.column, &page.list, &page.nested};
        UIComponent& component = *components[Between(0, 2)];
        switch (Between(0, 11)) {
            case 0:
                actionLog_ << " turn the wheel,";
                return Turn();
            case 1:
                actionLog_ << " disable,";
                component.SetEnabled(false);
                RunRandomFrames(4);
                return component.SetEnabled(true);
            case 2:
                actionLog_ << " drag and hide,";
                Drag();
                component.SetVisibility(UIComponent::HIDDEN);
                RunRandomFrames(4);
                touch_.Up();
                return component.SetVisibility(UIComponent::VISIBLE);
            case 3: {
                actionLog_ << " drag and remove,";
                UIComponentContainer& parent = *component.GetParent();
                const int index = parent.IndexOfChild(&component);
                Drag();
                parent.RemoveComponent(&component);
                RunRandomFrames(4);
                touch_.Up();
                parent.AddComponent(&component, index);
                return;
            }
            case 4:
                actionLog_ << " resize,";
                page.list.SetHeight(Between(80, 190));
                return page.nested.SetHeight(Between(60, 190));
            case 5:
                actionLog_ << " set padding,";
                return page.SetPadding(Between(0, 9), Between(0, 9), Between(0, 9), Between(0, 9));
            case 6: {
                actionLog_ << " scroll by accessibility,";
                BarrierfreeAction action{.type = Between(0, 1) != 0
                                                     ? BarrierfreeAction::SCROLL_BACKWARD
                                                     : BarrierfreeAction::SCROLL_FORWARD};
                component.PerformBarrierfreeActionImpl(action);
                return;
            }
            case 7:
                actionLog_ << " scroll to item,";
                return page.list.ScrollToItem(Between(0, 35));  // 30 and more do not exist
            case 8:
                actionLog_ << " turn the page,";
                return slider_.SetCurrentItem(Between(0, 2), /*smooth=*/Between(0, 1) != 0);
            case 9:
                actionLog_ << " let time pass,";
                return RunRandomFrames(12);
            case 10:
                actionLog_ << " cancel a drag,";
                Drag();
                touch_.Cancel();
                return;
            default:
                actionLog_ << " drag,";
                Drag();
                touch_.Up();
        }
    }

    /// Returns where the parts of the page lie, and the visible rows of its list.
    static std::string Describe(const Page& page) {
        std::ostringstream text;
        text << AreaOf(page.column) << "; " << AreaOf(page.content) << ";";
        for (size_t i = 0; i < page.list.GetItemCount(); ++i) {
            const UIComponent& item = *page.list.GetItemAt(i);
            if (item.GetBottom() > 0 && item.GetTop() < page.list.GetHeight()) {
                text << " " << page.list.GetItemPos(&item) << " " << AreaOf(item);
            }
        }
        return text.str();
    }

    /// Expects that the rows have no gaps and fill the list. In central scroll mode, one row has to
    /// be in the centre, so the list may have empty space before the first row and after the last.
    static void CheckRows(const UIListContainer& list) {
        const int height = list.GetContentHeight();
        const bool central = list.GetCentralScrollMode();
        int halfPixelsFromCentre = INT_MAX;  // of the row that is nearest to it
        int nextTop = list.GetItemAt(0)->GetTop();
        EXPECT_TRUE(nextTop <= 0 || (central && list.GetBaseItemPos() == 0)) << nextTop;
        for (size_t i = 0; i < list.GetItemCount(); ++i) {
            const UIComponent& item = *list.GetItemAt(i);
            EXPECT_EQ(item.GetTop(), nextTop);
            nextTop = item.GetBottom();
            halfPixelsFromCentre =
                std::min(halfPixelsFromCentre, std::abs(item.GetTop() + item.GetBottom() - height));
        }
        const size_t positionAfterLast = list.GetBaseItemPos() + list.GetItemCount();
        const bool endsWithLastRow = positionAfterLast == list.GetTotalCount();
        EXPECT_TRUE(nextTop >= height || (central && endsWithLastRow)) << nextTop;
        EXPECT_TRUE(!central || halfPixelsFromCentre <= 1) << halfPixelsFromCentre;
    }

    std::mt19937 random_;
    std::ostringstream actionLog_;
    std::array<std::unique_ptr<Page>, 3> pages_;
    std::array<UIStackLayout, 5> containers_;  // for the pages; two stay empty
    UIDirectionalLayout holder_;
    UIPageSlider slider_;
};

TEST_F(NestedScrollersRandomTest, ScrollersRestAtValidPositions) {
    for (unsigned seed = 0; seed < 128; ++seed) {
        Begin(seed);
        for (int act = 0; act < 8; ++act) {
            Act();
        }
        Advance(UnifiedNonTouchScroller::END_DELAY);  // a scroll by the wheel ends after this time
        RunUntilIdle();
        SCOPED_TRACE(testing::Message() << "seed " << seed << ":" << actionLog_.str());
        Page& page = Current();
        EXPECT_EQ(slider_.GetPageScrollState(), UIPageSlider::IDLE);
        UIComponent* const scrollers[] = {&page, &page.list, &page.nested};
        for (const UIComponent* each : scrollers) {
            EXPECT_EQ(each->GetScrollState(), UIComponent::ScrollState::IDLE);
        }
        // Nothing is left to spring back.
        EXPECT_FALSE(page.ApplyReboundEffect() || page.nested.ApplyReboundEffect());
        CheckRows(page.list);

        // Another layout changes nothing.
        const std::string description = Describe(page);
        page.column.RequestLayout();
        page.list.RequestLayout();
        RunUntilIdle();
        ASSERT_EQ(Describe(page), description);
    }
}

}  // namespace
}  // namespace KIVO::QOR
