#include "qor/widget/data/ui_list_container.h"

#include <map>
#include <numeric>
#include <random>

#include "qor/animation/ui_component_transition.h"
#include "qor/device/barrierfree_records.h"
#include "qor/layout/ui_directional_layout_manager.h"
#include "testing/drag_infos.h"
#include "testing/input_fixture.h"

namespace KIVO::QOR {
namespace {

/// Rows are numbers, which their components carry as ids.
struct Rows : UIBaseItemProvider {
    size_t GetCount() const override { return ids.size(); }
    void* GetItem(size_t) const override { return nullptr; }
    size_t GetItemId(size_t position) const override { return ids[position]; }
    UIComponent* GetComponent(size_t position, UIComponent*, UIComponentContainer*) override {
        const int id = ids.at(position);
        UIComponent& row = rows[id];
        row.SetId(id);
        row.SetWidth(lengthOf(id));
        row.SetHeight(lengthOf(id));
        return &row;
    }
    void OnItemMoved(size_t from, size_t to) override { std::swap(ids[from], ids[to]); }

    std::vector<int> ids;
    std::map<int, UIComponent> rows;
    std::function<int(int)> lengthOf = [](int) { return 40; };
};

class ListContainer : public InputFixture {
protected:
    void Show(size_t count) {
        rows_.ids.resize(count);
        std::iota(rows_.ids.begin(), rows_.ids.end(), 0);
        list_.SetLayoutManager(&manager_);
        list_.SetProvider(&rows_);
        Frames(2);
    }
    void Frames(int count) {
        while (count-- > 0) {
            Tick();
            Window().DoTraverseHierarchy();
        }
    }
    /// Towards later items, without a release.
    void Drag(int step, int times, bool frames = true) {
        list_.HandleScrollStart({});
        for (int i = 1; i <= times; ++i) {
            list_.HandleScrollUpdate(DragUpdate(Forward(step * i)));
            Frames(frames ? 1 : 0);
        }
    }
    void Release(int velocity = 0) {
        list_.HandleScrollEnd(DragEnd(Forward(velocity)));
        Frames(400);
    }
    Vector2<int> Forward(int by) { return {list_.IsLayoutRtl() ? by : -by, -by}; }
    /// In the direction of reading.
    int StartOf(size_t position) {
        const UIComponent* item = list_.GetCachedComponent(position);
        return item == nullptr         ? INT_MIN
               : manager_.IsVertical() ? item->GetTop()
               : list_.IsLayoutRtl()   ? 200 - item->GetRight()
                                       : item->GetLeft();
    }

    Rows& rows_ = Make<Rows>();
    UIDirectionalLayoutManager& manager_ = Make<UIDirectionalLayoutManager>();
    UIListContainer& list_ = Add<UIListContainer>(root_, {0, 0, 200, 200});
};

/// Orientation, right to left, lines and extra items.
class ListForms : public ListContainer,
                  public testing::WithParamInterface<std::tuple<int, bool, bool, int>> {
protected:
    ListForms() {
        const auto [orientation, rtl, lines, extra] = GetParam();
        list_.SetLayoutManager(&manager_);
        list_.SetOrientation(orientation);
        list_.SetLayoutDirection(rtl ? LAYOUT_DIRECTION_RTL : LAYOUT_DIRECTION_LTR);
        list_.SetBoundarySwitch(lines);
        list_.SetExtraItemsNumber(extra);
    }
    const int line_ = std::get<2>(GetParam()) ? 2 : 0;
};
INSTANTIATE_TEST_SUITE_P(All, ListForms,
                         testing::Values(std::tuple(1, false, false, 0),
                                         std::tuple(1, true, true, 2),
                                         std::tuple(0, false, false, 2),
                                         std::tuple(0, true, true, 0)));

TEST_P(ListForms, FollowsTheFingerAlsoWhenTouchesComeFasterThanFrames) {
    Show(1000);
    EXPECT_LT(list_.GetItemCount(), 12u);
    Drag(7, 60);
    EXPECT_EQ(StartOf(11), line_ + 11 * (40 + line_) - 420);
    Drag(5, 10, false);
    Frames(1);
    EXPECT_EQ(StartOf(12), line_ + 12 * (40 + line_) - 470);
}

TEST_P(ListForms, ReachesBothEndsAmongUnequalItemsAndSpringsBack) {
    rows_.lengthOf = [](int id) { return id % 7 == 3 ? 330 : 20 + id % 5 * 10; };
    Show(30);
    for (const bool rebound : {false, true}) {
        list_.SetReboundEffect(rebound);
        Drag(30, 160);
        EXPECT_EQ(StartOf(29) < 140 - line_, rebound);
        Release();
        EXPECT_EQ(StartOf(29), 140 - line_);
        for (int i = 0; i < 3; ++i) {
            Drag(-1, 1);
            Release(-6000);
        }
        EXPECT_EQ(StartOf(0), line_);
    }
}

TEST_P(ListForms, CommandsAndFocusReachFarItems) {
    Show(1000);
    for (const size_t position : {500, 3}) {
        list_.ScrollToItem(position);
        Frames(100);
        EXPECT_EQ(StartOf(position), 0);
        EXPECT_LT(list_.GetItemCount(), 14u);
    }
    list_.GetCachedComponent(3)->SetFocusableInTouchMode(true);
    ASSERT_TRUE(list_.GetCachedComponent(3)->RequestFocus());
    for (int i = 0; i < 20; ++i) {
        rows_.rows[4 + i].SetFocusableInTouchMode(true);
        list_.FindFocus()->FindRequestNextFocus(UIComponent::FOCUS_NEXT);
        Frames(50);
    }
    EXPECT_EQ(list_.FindFocus()->GetId(), 23);
    EXPECT_EQ(StartOf(23), 160);
    list_.ScrollToItem(UIListContainer::NONE);
    Frames(100);
    EXPECT_EQ(StartOf(999), 160 - line_);
}

TEST_P(ListForms, CentralModeEndsOnAnItem) {
    list_.SetCentralScrollMode(true);
    Show(200);
    EXPECT_EQ(StartOf(0), 80);
    for (const int velocity : {0, 900, -400}) {
        Drag(13, 9);
        Release(velocity);
        EXPECT_EQ(StartOf(list_.GetItemPos(list_.GetCenterItemComponent())), 80) << velocity;
    }
    for (const size_t position : {100, 199, 0}) {
        list_.ScrollToItem(position);
        Frames(200);
        EXPECT_EQ(StartOf(position), 80) << position;
    }
}

TEST_P(ListForms, ShowsTheProvidersItemsAfterAnyNotifications) {
    Show(40);
    std::mt19937 random(1);
    auto& transition = Make<UIComponentTransition>();
    for (int step = 0; step < 300; ++step) {
        if (step == 150) {
            list_.SetComponentTransition(&transition);
        }
        const size_t at = std::min(list_.GetBaseItemPos() + random() % 6, rows_.ids.size() - 1);
        const int kind = random() % 5;
        if (kind == 0 || rows_.ids.size() < 3) {
            rows_.ids.insert(rows_.ids.begin() + at, 100 + step);
            list_.OnItemInserted(at);
        } else if (kind == 1) {
            rows_.ids.erase(rows_.ids.begin() + at);
            list_.OnItemRemoved(at);
        } else if (kind == 2) {
            rows_.ids[at] = 100 + step;
            list_.OnItemChanged(at);
        } else if (kind == 3) {
            std::swap(rows_.ids[at], rows_.ids[at / 2]);
            list_.OnChanged();
        } else {
            list_.ScrollBy(0, static_cast<int>(random() % 500) - 200);
        }
        Frames(step % 3 == 2 ? 50 : step % 2);
        for (size_t i = 0; step % 3 == 2 && i < list_.GetItemCount(); ++i) {
            const UIComponent* item = list_.GetItemAt(i);
            ASSERT_EQ(item->GetId(), rows_.ids.at(list_.GetItemPos(item))) << step;
        }
    }
}

TEST_F(ListContainer, TapSelectsOnceAndTheSelectionKeepsItsPosition) {
    list_.SetBoundarySwitch(true);
    list_.SetOnItemClickCallback(Hears("click"));
    list_.SetOnItemSelectedCallback(Hears("selected"));
    Show(50);
    touch_.Tap({10, 100});
    touch_.Tap({10, 100});
    EXPECT_EQ(Heard(), "click, selected, click");
    EXPECT_EQ(list_.GetItemCheckedPosition(), 2u);
    rows_.ids.erase(rows_.ids.begin());
    list_.OnItemRemoved(0);
    EXPECT_FALSE(rows_.rows[2].IsSelected());
    EXPECT_TRUE(rows_.rows[3].IsSelected());
}

TEST_F(ListContainer, LongPressMovesAnItemAndItsSelection) {
    Show(50);
    list_.SetItemChecked(1, true);
    LongPressInfo info;
    info.component = &rows_.rows[1];
    info.offset = {0, -50};
    info.component->HandleLongPressMotion(info);
    info.component->HandleLongPressEnd(info);
    Frames(20);
    EXPECT_EQ(rows_.rows[1].GetTop(), 80);
    EXPECT_EQ(list_.GetItemCheckedPosition(), 2u);
}

TEST_F(ListContainer, NestedStepsCountFromTheComponentsScroll) {
    Show(1000);
    list_.ScrollTo(0, 4010);
    Frames(1);
    list_.NestedScrollStarted();
    list_.ScrollTo(0, list_.GetScrollY() + 5);
    Frames(1);
    EXPECT_EQ(StartOf(100), -15);
}

TEST_F(ListContainer, RoundScreenFadesItemsByTheirDistance) {
    list_.SetMode(UIComponent::Mode::OVAL);
    Show(50);
    Drag(4, 1);
    EXPECT_NEAR(rows_.rows[4].GetAlpha(), 0.66, 0.01);  // 76 vp from the centre
}

TEST_F(ListContainer, OffsetsCountAndExtraItemsMoveNothing) {
    list_.SetContentStartOffset(30);
    Show(50);
    EXPECT_EQ(StartOf(0), 30);
    Drag(20, 22);
    const size_t built = list_.GetItemCount();
    list_.SetExtraItemsNumber(2);
    EXPECT_EQ(list_.GetItemCount(), built + 4);
    EXPECT_EQ(StartOf(10), -10);
    EXPECT_EQ(list_.GetFirstVisiblePosition(), 10u);
    EXPECT_EQ(list_.GetLastVisiblePosition(), 15u);
}

TEST_F(ListContainer, AccessibilityScrollsUntilTheLastItemShows) {
    Show(8);
    BarrierfreeAction action{.type = BarrierfreeAction::SCROLL_FORWARD};
    EXPECT_TRUE(list_.PerformBarrierfreeActionImpl(action));
    Frames(100);
    EXPECT_FALSE(list_.PerformBarrierfreeActionImpl(action));
    BarrierfreeNodeInfo info;
    list_.InitBarrierfreeNodeInfoImpl(info);
    EXPECT_EQ(info.childIds.size(), 5u);
    EXPECT_EQ(info.actions, std::vector<int32_t>{BarrierfreeAction::SCROLL_BACKWARD});
}

TEST_F(ListContainer, EdgesFade) {
    list_.SetShaderColor(Colors::RgbColor(255, 0, 0));
    Show(50);
    Draw();
    EXPECT_LT(SkColorGetG(host.At(100, 1)), 20u);
    EXPECT_GT(SkColorGetG(host.At(100, 100)), 235u);
}

TEST_F(ListContainer, ChangeWhileDetachedIsKeptAndProviderAndItemsMayEndFirst) {
    list_.ScrollBy(0, 50);  // among no items
    Show(50);
    root_.RemoveComponent(&list_);
    rows_.ids = {7, 8};
    list_.OnChanged();
    root_.AddComponent(&list_);
    Frames(2);
    EXPECT_EQ(list_.GetItemAt(1), &rows_.rows[8]);
    rows_.rows.erase(7);
    EXPECT_EQ(list_.GetItemAt(0), nullptr);

    auto other = std::make_unique<Rows>();
    other->ids = {1, 2, 3};
    list_.SetProvider(other.get());
    Frames(1);
    other.reset();
    Frames(1);
    EXPECT_EQ(list_.GetTotalCount() + list_.GetChildCount(), 0u);
}

}  // namespace
}  // namespace KIVO::QOR
