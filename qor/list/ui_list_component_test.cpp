// Tests of a whole list, mostly with the linear layout manager: what it shows, and how its parts
// are replaced.
#include "qor/list/ui_list_component.h"

#include <array>
#include <memory>
#include <ranges>
#include <set>
#include <string_view>

#include "gmock/gmock.h"
#include "qor/component/ui_floating_layout_config.h"
#include "qor/list/layout/grid/ui_list_grid_layout_manager.h"
#include "qor/list/layout/staggered/ui_list_staggered_grid_layout_manager.h"
#include "qor/list/recycle/ui_cache_policy.h"
#include "qor/list/recycle/ui_list_adornment.h"
#include "qor/list/recycle/ui_list_layout_config.h"
#include "qor/list/ui_state.h"
#include "qor/scroll/ui_scroll_bar.h"
#include "qor/widget/scroll/ui_scroll_view.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/paint/brush.h"
#include "testing/capture_log.h"
#include "testing/list_fixture.h"

namespace KIVO::QOR {
namespace {

using testing::HasSubstr;
using testing::Not;

constexpr SkColor WHITE = SK_ColorWHITE;
constexpr SkColor RED = SK_ColorRED;
constexpr SkColor GREEN = SK_ColorGREEN;
constexpr SkColor BLUE = SK_ColorBLUE;

/// Draws a green area under the items, and over them a blue stripe at the left edge of the list, 5
/// pixels wide. Takes the space `offsets` around each item.
struct Adornment : UIListAdornment {
    explicit Adornment(const UIAround& offsets = {}) : offsets(offsets) {}

    void OnDraw(CanvasHolder* canvas, UIListComponent*, std::shared_ptr<UIState>) override {
        Fill(*canvas, 1000, GREEN);
        CallIfSet(onDraw);
    }
    void OnDrawOver(CanvasHolder* canvas, UIListComponent*, std::shared_ptr<UIState>) override {
        Fill(*canvas, 5, BLUE);
    }
    void GetItemOffsets(UIAround* result, UIComponent*, UIListComponent*,
                        std::shared_ptr<UIState>) override {
        ++offsetCalls;
        *result = offsets;
        CallIfSet(onGetOffsets);
    }

    static void Fill(CanvasHolder& canvas, float width, SkColor color) {
        Brush brush;
        brush.SetColor(color);
        canvas.DrawRect(Rect(0, 0, width, 1000), brush);
    }

    UIAround offsets;
    int offsetCalls = 0;
    std::function<void()> onDraw;
    std::function<void()> onGetOffsets;
};

/// Records its layouts: "pre" for a pre-layout, "measure" for a layout that finds the size of the
/// list, and "layout" for all others.
struct NotingManager : UIListLinearLayoutManager, Notes {
    void OnLayoutChildren(const std::shared_ptr<UICachePolicy>& cachePolicy,
                          const std::shared_ptr<UIState>& state) override {
        Note(state->IsInPreLayout() ? "pre" : state->IsListMeasuring() ? "measure" : "layout");
        UIListLinearLayoutManager::OnLayoutChildren(cachePolicy, state);
    }
    void OnLayoutFinished(const std::shared_ptr<UIState>& state) override {
        Note("finished");
        UIListLinearLayoutManager::OnLayoutFinished(state);
    }
    void OnItemsChanged(UIListComponent*) override { Note("all changed"); }
    void OnUnboundFromWindow(UIListComponent*, const std::shared_ptr<UICachePolicy>&) override {
        Note("unbound");
    }
    bool ShouldMeasureTwice() override { return measuresTwice; }

    bool measuresTwice = false;
};

/// A list of 100 x 100 pixels in the corner of a window of 200 x 200. Its items are 20 pixels long.
/// Their ids count up from 0, and inserted items get the next ids.
///
/// ShownItems returns the ids with a mark for each change of the item, and where the items begin:
/// "0@0 1'@20".
class List : public ListFixtureWith<NotingManager> {
protected:
    /// Makes new items red, and gives them these margins.
    void UseRedItems(const Sides& margins = {}) {
        provider_.makeView = [this, margins](int) {
            auto view = std::make_unique<ItemView>();
            UIMarginLayoutConfig config(0, 0);
            config.SetMargins(margins.left, margins.top, margins.right, margins.bottom);
            view->SetLayoutConfig(&config);
            Paint(*view, RED);
            return view;
        };
    }

    /// Draws up to 5 frames, until no more is requested. Then returns the color of a pixel.
    SkColor At(int x, int y) {
        for (int frames = 0; frames < 5 && Tick(); ++frames) {
            FinishDrawing();
        }
        return received.At(x, y);
    }

    CanvasHolder under_;
    CanvasHolder over_;
};

// Showing items. ----------------------------------------------------------------------------------

TEST_F(List, ItemsAreClippedAtThePaddings) {
    UseRedItems({1, 2, 3, 4});
    list_.SetPadding(10, 15, 20, 25);
    Show(50);

    // The first item begins behind the padding and its margin, at 10 + 1 and 15 + 2. The next items
    // follow in steps of 20 pixels and two margins, 4 + 2.
    EXPECT_EQ(AreasIn(list_), (Areas{{11, 17, 66, 20}, {11, 43, 66, 20}, {11, 69, 66, 20}}));
    EXPECT_EQ(View(1).GetLocationOnScreen(), Vector2(11, 43));
    EXPECT_EQ((std::array{At(10, 20), At(11, 20), At(76, 20), At(77, 20)}),
              (std::array{WHITE, RED, RED, WHITE}));
    EXPECT_EQ((std::array{At(50, 16), At(50, 17), At(50, 74), At(50, 75)}),
              (std::array{WHITE, RED, RED, WHITE}));

    list_.ScrollBy(0, 10);
    // The first item goes from 7 to 27, and is cut off at the padding of 15.
    EXPECT_EQ((std::array{At(50, 14), At(50, 15), At(50, 26), At(50, 27)}),
              (std::array{WHITE, RED, RED, WHITE}));

    // The next item begins at (11, 33) now.
    View(1).SetOnClickCallback(EventRecorder("click"));
    touch_.Tap({12, 34});
    EXPECT_EQ(TakeEvents(), "click");
}

/// Runs each test with a vertical list (true) and with a horizontal one (false).
class ListAxis : public List, public testing::WithParamInterface<bool> {
protected:
    ListAxis() {
        if (!vertical_) {
            MakeHorizontal();
        }
    }

    const bool vertical_ = GetParam();
};
INSTANTIATE_TEST_SUITE_P(Both, ListAxis, testing::Bool());

TEST_P(ListAxis, ScrollBarAndFadingEdgesFollowTheVisibleItems) {
    list_.SetVerticalScrollBarEnabled(vertical_);
    list_.SetHorizontalScrollBarEnabled(!vertical_);
    list_.SetScrollbarFadingEnabled(false);
    list_.SetFadeEffectBoundaryWidth(10);
    Show(50);
    // Returns the position of the scroll bar's thumb, and the strengths of the fades at both ends.
    const auto getLook = [&] {
        RunUntilIdle();
        const UIScrollBar* bar =
            vertical_ ? list_.GetVerticalScrollBar() : list_.GetHorizontalScrollBar();
        const UILayer& thumb = bar->GetThumbLayer();  // moves along the 100 pixels of the list
        const auto [left, top, right, bottom] = list_.GetFadeEffectStrength();
        return std::array{static_cast<float>(vertical_ ? thumb.GetY() : thumb.GetX()),
                          vertical_ ? top : left, vertical_ ? bottom : right};
    };
    EXPECT_EQ(getLook(), (std::array{0.f, 0.f, 1.f}));
    list_.ScrollToPosition(29);  // the items 25 to 29 are in view then
    EXPECT_EQ(getLook(), (std::array{50.f, 1.f, 1.f})) << "scrolled by 500 of 1000 pixels";
    root_.RemoveComponent(&list_);
    Draw();
    root_.AddComponent(&list_);
    EXPECT_EQ(getLook(), (std::array{50.f, 1.f, 1.f})) << "in the window again";
    list_.ScrollToPosition(49);
    EXPECT_EQ(getLook(), (std::array{90.f, 1.f, 0.f})) << "scrolled by 900 of 1000 pixels";
    provider_.Insert(50, 50);
    EXPECT_EQ(getLook(), (std::array{45.f, 1.f, 1.f})) << "scrolled by 900 of 2000 pixels";
}

TEST_P(ListAxis, JumpAndScrollWorkBeforeTheListHasASize) {
    Show(50);
    for (const int direction : {LAYOUT_DIRECTION_LTR, LAYOUT_DIRECTION_RTL}) {
        list_.SetLayoutDirection(direction);
        for (const auto& [offset, distance] : {std::pair{0, 30}, {0, -30}, {5, 7}, {-5, 20}}) {
            SCOPED_TRACE(testing::Message() << direction << ": " << offset << ", " << distance);
            // The item has to end at the same place with and without a size during the scroll.
            Area ends[2];
            for (const bool hasSize : {true, false}) {
                list_.SetHeight(hasSize ? 100 : 0);
                list_.SetWidth(hasSize ? 100 : 0);
                Draw();
                manager_.ScrollToPositionWithOffset(20, offset);
                vertical_ ? list_.ScrollBy(0, distance) : list_.ScrollBy(distance, 0);
                list_.SetHeight(100);
                list_.SetWidth(100);
                Draw();
                ends[hasSize] = AreaOf(View(22));
            }
            EXPECT_EQ(ends[0], ends[1]);
        }
    }
}

TEST_F(List, JumpAndScrollWorkBeforeTheListIsAdded) {
    root_.RemoveComponent(&list_);
    list_.SetWidth(MATCH_CONTENT);
    list_.SetHeight(MATCH_CONTENT);
    provider_.Fill(50);
    list_.SetProvider(&provider_);
    manager_.ScrollToPositionWithOffset(/*position=*/20, /*offset=*/0);
    list_.ScrollBy(0, 100);  // by five items
    Place(root_, list_, {0, 0, 100, 100});
    Draw();
    EXPECT_EQ(View(25).GetTop(), 0);
}

TEST_P(ListAxis, CollapsedListKeepsItsPlaceAndGoesWhereItIsSent) {
    Show(50);
    const auto drawWithLength = [&](int length) {
        vertical_ ? list_.SetHeight(length) : list_.SetWidth(length);
        Draw();
    };
    // Calls `act` twice while the list has a length of 0. Returns the items that it shows again
    // afterwards.
    const auto getItemsAfterCollapse = [&](const std::function<void()>& act) {
        for (int frame = 0; frame < 2; ++frame) {
            drawWithLength(0);
            act();
        }
        drawWithLength(100);
        return ShownItems();
    };
    UIListGridLayoutManager grid;
    UIListStaggeredGridLayoutManager staggered;
    const struct {
        const char* name;
        UIListAxisLayoutManager& manager;
        bool reversed;
    } cases[] = {{"linear", manager_, false},
                 {"reversed linear", manager_, true},
                 {"grid", grid, false},
                 {"reversed grid", grid, true},
                 {"staggered", staggered, false}};
    for (const auto& [name, manager, reversed] : cases) {
        list_.SetListLayoutManager(&manager);
        manager.SetLayoutOrientation(vertical_ ? UILayoutManager::VERTICAL
                                               : UILayoutManager::HORIZONTAL);
        manager.SetReverseLayoutChild(reversed);
        for (const int padding : {0, 10}) {
            list_.SetPadding(padding, padding, padding, padding);
            for (const int offset : {0, -5}) {
                SCOPED_TRACE(testing::Message() << name << ", " << padding << ", " << offset);
                const auto jump = [&, &manager = manager](int position) {
                    manager.ScrollToPositionWithOffset(position, offset);
                };
                jump(30);
                Draw();
                const std::string at30 = ShownItems();
                EXPECT_EQ(getItemsAfterCollapse([] {}), at30);
                jump(20);
                Draw();
                EXPECT_EQ(getItemsAfterCollapse([&] { jump(30); }), at30);
                EXPECT_THAT(getItemsAfterCollapse([&] { list_.ScrollToPosition(10); }),
                            HasSubstr("10@"));
            }
        }
    }
    list_.SetListLayoutManager(&manager_);
}

TEST_F(List, ItemsStayInsideTheBackgroundPadding) {
    list_.SetBgPadding(5, 6, 7, 8, /*apply=*/true);
    Show(1);
    EXPECT_EQ(AreasIn(list_), (Areas{{5, 6, 100 - 5 - 7, 20}}));
}

TEST_F(List, HorizontalItemsFollowTheLayoutDirection) {
    Adornment adornment({4, 1, 6, 2});
    list_.AddListAdornment(&adornment);
    list_.SetPadding(10, 15, 20, 25);
    MakeHorizontal();
    Show(50);
    // With its adornment, an item takes 4 + 20 + 6 pixels. The first one follows the padding of 10.
    EXPECT_EQ(ShownItems(), "0@14 1@44 2@74");
    EXPECT_EQ(View(0).GetTop(), 15 + 1);

    list_.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    manager_.ScrollToPositionWithOffset(0, 0);
    Draw();
    // The first item ends at 100 - 20 - 6, before the right padding.
    EXPECT_EQ(ShownItems(), "0@54 1@24 2@-6");
}

TEST_F(List, WrappingListIncludesPaddingsOnce) {
    Adornment adornment({0, 1, 0, 2});
    list_.AddListAdornment(&adornment);
    list_.SetPadding(0, 10, 0, 5);
    list_.SetHeight(MATCH_CONTENT);
    Show(3);
    EXPECT_EQ(list_.GetHeight(), 15 + 3 * 23);  // the paddings, and 3 items with their adornments
    EXPECT_EQ(ShownItems(), "0@11 1@34 2@57");

    provider_.Insert(3, 50);
    Draw();
    EXPECT_EQ(list_.GetHeight(), 200);  // the height of the window

    provider_.Remove(0, 53);
    Draw();
    EXPECT_EQ(list_.GetHeight(), 15);  // the paddings alone
    list_.SetMinHeight(40);
    Draw();
    EXPECT_EQ(list_.GetHeight(), 40);
}

TEST_F(List, WrappingListGrowsWithItemsThatWereEmpty) {
    for (const LayoutAxis axis : {Y_AXIS, X_AXIS}) {
        manager_.SetLayoutOrientation(
            axis.Of(UILayoutManager::HORIZONTAL, UILayoutManager::VERTICAL));
        provider_.axis = axis;
        axis.ConfiguredSize(list_) = MATCH_CONTENT;
        axis.Cross().ConfiguredSize(list_) = 100;
        for (const std::vector<int>& lengths :
             std::vector<std::vector<int>>{{0}, {0, 0}, {0, 20}, {20, 0}, {20, 0, 0}}) {
            for (const bool reversed : {false, true}) {
                SCOPED_TRACE(testing::PrintToString(lengths));
                manager_.SetReverseLayoutChild(reversed);
                provider_.Fill(static_cast<int>(lengths.size()));
                for (size_t i = 0; i < lengths.size(); ++i) {
                    provider_.items[i].size = lengths[i];
                }
                provider_.NotifyDataChanged();
                Show();
                Draw();

                for (const ItemOwner* owner : OwnersIn(list_)) {
                    axis.ConfiguredSize(*owner->view) = 30;
                    owner->view->RequestLayout();
                }
                Draw();
                EXPECT_EQ(axis.Of(list_.GetWidth(), list_.GetHeight()), 30 * std::ssize(lengths));
            }
        }
    }
}

TEST_F(List, ListWithoutProviderIsAsLargeAsItsPaddings) {
    list_.SetPadding(1, 2, 3, 4);
    list_.SetWidth(MATCH_CONTENT);
    list_.SetHeight(MATCH_CONTENT);
    // No step of a layout pass runs: without the first one, the others would log an error.
    EXPECT_THAT(CaptureLog([&] { Draw(); }), Not(HasSubstr("layoutStateStep_")));
    EXPECT_EQ(manager_.TakeEvents(), "");
    EXPECT_EQ(AreaOf(list_), (Area{0, 0, 1 + 3, 2 + 4}));
}

TEST_F(List, ListWithoutLayoutManagerHasMinimumSizeAndNoItems) {
    list_.SetPadding(1, 2, 3, 4);
    list_.SetWidth(MATCH_CONTENT);
    list_.SetHeight(MATCH_CONTENT);
    Draw();
    list_.SetListLayoutManager(nullptr);
    list_.SetMinWidth(30);
    Show(5);
    EXPECT_EQ(AreaOf(list_), (Area{0, 0, 30, 2 + 4}));
    EXPECT_EQ(provider_.created, 0);
    EXPECT_EQ(list_.GetBaseLine(), -1);
}

TEST_F(List, ItemsAreLaidOutOnlyAsOftenAsNeeded) {
    Show(3);
    EXPECT_EQ(manager_.TakeEvents(), "all changed, layout, finished");

    // Measuring lays out the three items, which need 60 pixels. The layout repeats that only if the
    // list gets another size than the one for which they were placed.
    const auto layOut = [&](uint32_t heightSpec) {
        list_.RequestLayout();
        list_.Measure(Exactly(100), heightSpec);
        list_.Layout({0, 0, 100, list_.GetMeasuredHeight()});
        return manager_.TakeEvents();
    };
    EXPECT_EQ(layOut(AtMost(50)), "measure, finished");
    EXPECT_EQ(layOut(AtMost(90)), "measure, layout, finished");
    manager_.measuresTwice = true;
    EXPECT_EQ(layOut(AtMost(90)), "measure, measure, finished");
    EXPECT_EQ(list_.GetHeight(), 3 * 20);
}

// Adornments. -------------------------------------------------------------------------------------

TEST_F(List, AdornmentsDrawUnderAndOverTheItems) {
    UseRedItems();
    Adornment adornment({0, 0, 0, 10});
    list_.AddListAdornment(&adornment);
    list_.SetUnderOverCanvas(&under_, &over_);
    list_.SetPadding(0, 10, 0, 0);
    Show(50);
    // The pixels lie in the padding, in an item, in the inset below that, in the stripe over the
    // item, and beside the list.
    EXPECT_EQ((std::array{At(50, 5), At(50, 20), At(50, 35), At(2, 20), At(150, 35)}),
              (std::array{GREEN, RED, GREEN, BLUE, WHITE}));

    list_.SetWidth(180);
    list_.SetHeight(180);
    // In an inset, in the stripe, and beside the list.
    EXPECT_EQ((std::array{At(150, 155), At(2, 170), At(185, 35)}),
              (std::array{GREEN, BLUE, WHITE}));

    // A background that is set later still lies below the adornments.
    Paint(list_, SK_ColorYELLOW);
    list_.Invalidate();
    EXPECT_EQ(At(50, 35), GREEN);
}

TEST_F(List, AdornmentsDrawOnlyIntoExistingCanvases) {
    Adornment adornment;
    list_.AddListAdornment(&adornment);
    auto canvas = std::make_unique<CanvasHolder>();
    list_.SetUnderOverCanvas(/*under=*/canvas.get(), /*over=*/nullptr);
    Show(1);
    EXPECT_EQ(At(2, 50), GREEN);  // without the blue stripe

    canvas.reset();
    list_.Invalidate();
    EXPECT_EQ(At(2, 50), WHITE);

    list_.SetUnderOverCanvas(&under_, &over_);
    list_.Invalidate();
    EXPECT_EQ((std::array{At(2, 50), At(50, 50)}), (std::array{BLUE, GREEN}));
}

TEST_F(List, ItemIsRepaintedAloneWithoutAdornments) {
    Adornment adornment;
    list_.AddListAdornment(&adornment);
    list_.SetUnderOverCanvas(&under_, &over_);
    Show(3);
    EXPECT_EQ((std::array{At(2, 80), At(50, 80)}), (std::array{BLUE, GREEN}));
    list_.RemoveListAdornment(&adornment);
    EXPECT_EQ((std::array{At(2, 80), At(50, 80)}), (std::array{WHITE, WHITE}));
    RunUntilIdle();

    View(1).Invalidate();
    EXPECT_EQ(Draw(), RectT<int>(0, 20, 100, 20));  // the place of item 1
    EXPECT_EQ(RunUntilIdle(), 0);
}

TEST_F(List, UpdateWithoutTreeLayoutRedrawsAdornments) {
    Adornment adornment;
    std::string drawnFor;
    adornment.onDraw = [&] { drawnFor = ShownItems(); };
    list_.AddListAdornment(&adornment);
    list_.SetUnderOverCanvas(&under_, &over_);
    list_.SetIsFixedSize(true);
    Show(2);
    RunUntilIdle();

    provider_.Move(0, 1);
    EXPECT_FALSE(root_.NeedLayout());
    RunUntilIdle();
    EXPECT_EQ(drawnFor, "1@0 0@20");
}

TEST_F(List, AdornmentMayMoveAndFadeItems) {
    Adornment adornment;
    int draws = 0;
    adornment.onDraw = [&] {
        ++draws;
        list_.ForEachChild([this](UIComponent& item) {
            const int top = item.GetTop();
            // The first item stays at the top edge while it scrolls out.
            item.SetTranslationY(static_cast<float>(std::max(0, -top)));
            item.SetTranslationX(static_cast<float>(top) / 2);
            item.SetAlpha(1 - static_cast<float>(top) / 200);
        });
    };
    list_.AddListAdornment(&adornment);
    list_.SetUnderOverCanvas(&under_, &over_);
    Show(50);
    // These distances lead back to the start.
    for (const int distance : {7, 7, -10, 300, -304}) {
        list_.ScrollBy(0, distance);
        EXPECT_LE(RunUntilIdle(), 3);
        for (const ItemOwner* owner : OwnersIn(list_)) {
            const int top = owner->view->GetTop();
            EXPECT_EQ(owner->view->GetContentPosition(), Vector2(top / 2, std::max(0, top)));
        }
    }
    EXPECT_EQ(ShownItems(), "0@0 1@20 2@40 3@60 4@80");

    draws = 0;
    View(1).SetAlpha(0.3f);
    // Only the item is repainted, where it is displaced by 10 pixels. No adornment is drawn.
    EXPECT_EQ(Draw(), RectT<int>(10, 20, 90, 20));
    EXPECT_EQ(draws, 0);
}

TEST_F(List, AdornmentMayRemoveItselfWhileCalled) {
    std::array adornments{MakeHostOwned<Adornment>(), MakeHostOwned<Adornment>(),
                          MakeHostOwned<Adornment>(UIAround{0, 3, 0, 0})};
    for (const auto& adornment : adornments) {
        list_.AddListAdornment(adornment.get());
    }
    adornments[0]->onDraw = [&] {
        list_.RemoveListAdornmentAt(0);
        adornments[0].reset();
    };
    adornments[1]->onDraw = EventRecorder("drawn");
    adornments[1]->onGetOffsets = [&] { list_.RemoveListAdornment(adornments[1].get()); };
    list_.SetUnderOverCanvas(&under_, /*over=*/nullptr);

    // A layout of the list first draws the adornments, and then asks them for their space. So the
    // second adornment has drawn once when it removes itself. The list logs an error, but removes
    // the adornment all the same.
    EXPECT_THAT(CaptureLog([&] { Show(1); }),
                HasSubstr("Cannot remove item decoration during a scroll or layout"));
    EXPECT_EQ(TakeEvents(), "drawn");
    // Only the third adornment is left, and takes 3 pixels above the item.
    EXPECT_EQ(ShownItems(), "0@3");
    EXPECT_EQ(list_.GetListAdornmentCount(), 1);
}

TEST_F(List, AdornmentsAreInsertedAtTheirIndex) {
    Adornment first;
    Adornment last;
    list_.AddListAdornment(&last, /*index=*/7);  // is appended, since there is no such index
    list_.AddListAdornment(&first, /*index=*/0);
    EXPECT_EQ(list_.GetListAdornmentAt(0), &first);
    EXPECT_EQ(list_.GetListAdornmentAt(1), &last);
    EXPECT_EQ(list_.GetListAdornmentAt(2), nullptr);
}

TEST_F(List, InsetsOfAllAdornmentsAddUp) {
    Adornment a({1, 2, 3, 4});
    Adornment b({10, 0, 0, 10});
    list_.AddListAdornment(&a);
    list_.AddListAdornment(&b);
    Show(1);
    EXPECT_EQ(*list_.GetItemAdornmentsForChild(&View(0)), (UIAround{1 + 10, 2, 3, 4 + 10}));
    RectT<int> bounds;
    list_.GetAdornedBoundsWithMargins(&View(0), bounds);
    EXPECT_EQ(bounds.y, 0);
    EXPECT_EQ(bounds.height, 2 + 20 + 4 + 10);

    list_.RemoveListAdornment(&a);
    Draw();
    EXPECT_EQ(ShownItems(), "0@0");  // only `a` took space above the item
}

TEST_F(List, AdornmentInsetsAreCachedUntilInvalidated) {
    Adornment adornment;
    list_.AddListAdornment(&adornment);
    Show(1);

    adornment.offsets.top = 5;
    adornment.offsetCalls = 0;
    list_.RequestLayout();
    Draw();
    EXPECT_EQ(adornment.offsetCalls, 0);

    list_.InvalidateListAdornments();
    Draw();
    EXPECT_EQ(ShownItems(), "0@5");
}

// Queries. ----------------------------------------------------------------------------------------

TEST_F(List, FloatingChildOfARootListIsNoItem) {
    root_.RemoveComponent(&list_);
    Window().SetUIRoot(&list_);
    Show(50);
    const UIFloatingLayoutConfig floating(10, 10);
    UIComponent bubble;  // like that of a text cursor
    bubble.SetLayoutConfig(&floating);
    list_.AddComponent(&bubble);
    for (const int distance : {300, -300}) {
        list_.ScrollBy(0, distance);
        Draw();
    }
    provider_.Remove(1);
    provider_.Insert(1);
    Draw();
    EXPECT_EQ(bubble.GetParent(), &list_);
    list_.RemoveComponent(&bubble);
    EXPECT_EQ(ShownItems(), "0@0 50@20 2@40 3@60 4@80");
    Window().SetUIRoot(&root_);
}

TEST_F(List, FindsChildWhereItIsDrawn) {
    Show(50);
    EXPECT_EQ(list_.FindChildViewUnder(100, 20), &View(1));  // the edge between two items
    EXPECT_EQ(list_.FindChildViewUnder(100.5f, 20), nullptr);
    View(4).SetTranslationY(-75);  // is drawn at 80 - 75, above item 0
    EXPECT_EQ(list_.FindChildViewUnder(50, 10), &View(4));
}

TEST_F(List, FindsChildAroundItsDescendant) {
    Show(50);
    UIComponent inner;
    static_cast<ItemView&>(View(2)).AddComponent(&inner);
    EXPECT_EQ(list_.FindContainingChildView(&inner), &View(2));
    EXPECT_EQ(list_.FindContainingComponentOwner(&inner), &Owner(2));
    EXPECT_EQ(list_.FindContainingChildView(&root_), nullptr);
    EXPECT_EQ(UIListComponent().GetChildComponentOwner(&View(2)), nullptr);
}

TEST_F(List, KnowsNoIdsUnlessTheyAreStable) {
    Show(50);
    EXPECT_EQ(list_.GetChildViewId(&View(2)), -1);
    EXPECT_EQ(list_.FindComponentOwnerForItemId(-1), nullptr);
}

TEST_F(List, HasScrollContentOnlyAlongItsAxis) {
    Show(50);
    EXPECT_EQ(list_.GetScrollContentHeight(), 50 * 20);
    EXPECT_EQ(list_.GetScrollContentWidth(), 0);
}

TEST_F(List, OnlyProviderPositionsIncludePendingReports) {
    provider_.SetHasUniqueIdentifier(true);
    Show(50);
    provider_.Remove(1);  // the list applies this report in its next layout

    EXPECT_EQ(list_.GetChildProviderPosition(&View(1)), -1);
    EXPECT_EQ(list_.GetChildProviderPosition(&View(3)), 2);
    EXPECT_EQ(list_.GetChildLayoutPosition(&View(3)), 3);
    EXPECT_EQ(list_.GetChildViewId(&View(3)), 3);
    EXPECT_EQ(list_.FindComponentOwnerForProviderPosition(2), &Owner(3));
    EXPECT_EQ(list_.FindComponentOwnerForLayoutPosition(2), &Owner(2));

    // After a change of all the data, the present positions are not known.
    provider_.NotifyDataChanged();
    EXPECT_EQ(list_.FindComponentOwnerForProviderPosition(0), nullptr);
    EXPECT_EQ(list_.FindComponentOwnerForItemId(3), &Owner(3));
}

TEST_F(List, ShownOwnersAreFoundBeforeHiddenOwners) {
    Show(50);
    UIComponentOwner& hidden = Owner(0);
    list_.AddAnimatingView(&hidden);  // a hidden child stays only for its animation
    EXPECT_EQ(list_.FindComponentOwnerForPosition(0), &hidden);
    EXPECT_EQ(list_.FindChildViewUnder(50, 10), nullptr);  // finds only shown children

    Owner(3).SetPosition(0);
    EXPECT_EQ(list_.FindComponentOwnerForPosition(0), &Owner(3));
}

TEST_F(List, OwnerDropsANestedListThatLeftItsItem) {
    ItemOwner owner;
    UIComponent first;
    UIComponentContainer second;
    UIListComponent nested;
    static_cast<ItemView&>(*owner.view).AddComponent(&first);
    static_cast<ItemView&>(*owner.view).AddComponent(&second);
    second.AddComponent(&nested);
    EXPECT_EQ(UIListComponent::FindNestedListComponent(owner.view.get()), &nested);
    EXPECT_EQ(UIListComponent::FindNestedListComponent(&first), nullptr);

    owner.SetNestedListContainer(nested);
    UIListComponent::ClearNestedListComponentIfNotNested(&owner);
    EXPECT_EQ(owner.GetNestedListContainer(), &nested);
    second.RemoveComponent(&nested);
    UIListComponent::ClearNestedListComponentIfNotNested(&owner);
    EXPECT_EQ(owner.GetNestedListContainer(), nullptr);
}

// Listeners. --------------------------------------------------------------------------------------

TEST_F(List, ChildListenersAreCalledAfterTheProvider) {
    Show(50);
    const auto listener = std::make_shared<OnChildBoundStateChangeCallbacks>();
    listener->onBound = [&](UIComponent* child) { provider_.Note("+" + OwnerOf(*child).Name()); };
    listener->onUnbound = [&](UIComponent* child) { provider_.Note("-" + OwnerOf(*child).Name()); };
    list_.AddOnChildBoundStateChangeCallback(listener);
    provider_.Remove(0);
    Draw();
    // The 0 of "create" is the view type. The other numbers are ids.
    EXPECT_EQ(provider_.TakeEvents(),
              "create 0, bind 5, attach 5, +5, detach 0, -0, recycle 0, release 0");

    // A listener that was removed is not called.
    list_.RemoveOnChildBoundStateChangeCallback(listener);
    provider_.Remove(0);
    Draw();
    EXPECT_THAT(provider_.TakeEvents(), testing::AllOf(Not(HasSubstr("+")), Not(HasSubstr("-"))));
}

TEST_F(List, TouchListenersConsumeTouchesButNotCancels) {
    Show(50);
    OnItemTouchCallbacks first;
    OnItemTouchCallbacks second;
    first.onTouch = EventRecorder("first");  // consumes the touch
    second.onTouch = EventRecorder("second", /*answer=*/false);
    list_.AddOnItemTouchCallback(&first);
    list_.AddOnItemTouchCallback(&first);
    list_.AddOnItemTouchCallback(&second);
    const auto send = [&](TouchAction action) {
        TouchEvent event;
        event.action = action;
        EXPECT_EQ(list_.OnTouchEvent(event), !list_.IsLayoutSuppressed());
        return TakeEvents();
    };

    list_.Fling(0, 3000);
    // A cancel reaches all listeners, and a listener that was added twice gets it twice.
    EXPECT_EQ(send(TouchAction::CANCEL), "first, first, second");
    EXPECT_EQ(list_.GetScrollState(), UIComponent::ScrollState::SETTLING);
    // A consumed touch reaches no other listener, and stops the fling.
    EXPECT_EQ(send(TouchAction::FIRST_DOWN), "first");
    EXPECT_EQ(list_.GetScrollState(), UIComponent::ScrollState::IDLE);

    list_.RemoveOnItemTouchCallback(&first);
    EXPECT_EQ(send(TouchAction::FIRST_DOWN), "second");
    list_.SetSuppressLayout(true);
    EXPECT_EQ(send(TouchAction::FIRST_DOWN), "");
}

// Layout requests. --------------------------------------------------------------------------------

TEST_F(List, LayoutRequestAtTheEndOfALayoutIsServed) {
    // An item that requests another layout at the end of its first one after a bind.
    struct Asking : ItemView {
        void AfterLayout() override {
            ItemView::AfterLayout();
            if (std::exchange(asks, false)) {
                RequestLayout();
            }
        }
        bool asks = false;
    };
    provider_.makeView = [](int) { return std::make_unique<Asking>(); };
    provider_.onBind = [](ItemOwner& owner, int) { static_cast<Asking&>(*owner.view).asks = true; };
    const std::pair<const char*, std::function<void()>> causes[] = {
        {"at first", [&] { Show(50); }},
        {"a scroll", [&] { list_.ScrollBy(0, 50); }},
        {"a change", [&] { provider_.Insert(4); }},
        {"a list that fits its items", [&] { list_.SetHeight(MATCH_CONTENT); }},
    };
    for (const auto& [cause, run] : causes) {
        SCOPED_TRACE(cause);
        run();
        RunUntilIdle();
        for (const ItemOwner* owner : OwnersIn(list_)) {
            EXPECT_FALSE(owner->view->NeedLayout()) << owner->Name();
        }
    }
}

TEST_F(List, InterceptedRequestsWaitForTheOutermostEnd) {
    Show(5);
    manager_.TakeEvents();
    for (const bool perform : {false, true}) {
        list_.StartInterceptRequestListLayout();
        list_.StartInterceptRequestListLayout();
        list_.RequestLayout();
        list_.StopInterceptRequestListLayout(/*performLayoutChildren=*/true);
        EXPECT_EQ(manager_.TakeEvents(), "");
        list_.StopInterceptRequestListLayout(/*performLayoutChildren=*/perform);
        EXPECT_EQ(manager_.TakeEvents(), perform ? "layout, finished" : "");
        EXPECT_FALSE(root_.NeedLayout());
        EXPECT_FALSE(list_.IsLayoutWasDefered());
    }
}

TEST_F(List, SuppressedListStopsAndUpdatesWhenResumed) {
    Show(50);
    for (const bool fixedSize : {false, true}) {
        list_.SetIsFixedSize(fixedSize);
        const std::string before = ShownItems();
        list_.Fling(0, 3000);
        list_.SetSuppressLayout(true);
        provider_.Remove(0);
        RunUntilIdle();
        EXPECT_EQ(ShownItems(), before);

        list_.SetSuppressLayout(false);
        RunUntilIdle();
        // Each round removes an item.
        EXPECT_EQ(ShownItems(), fixedSize ? "2@0 3@20 4@40 5@60 6@80" : "1@0 2@20 3@40 4@60 5@80");
    }
}

TEST_F(List, ResumedListNeedsNoLayoutIfNothingHasChanged) {
    Show(50);
    list_.SetSuppressLayout(true);
    provider_.Remove(0);
    list_.SetSuppressLayout(false);
    RunUntilIdle();
    // The list has applied that change, so nothing is left for the next time.
    list_.SetSuppressLayout(true);
    list_.SetSuppressLayout(false);
    EXPECT_FALSE(root_.NeedLayout());
}

TEST_F(List, ChangeOutOfViewNeedsNoPassWithFixedSize) {
    list_.SetIsFixedSize(true);
    Show(50);
    manager_.TakeEvents();
    provider_.Change(30);
    RunUntilIdle();
    EXPECT_EQ(manager_.TakeEvents(), "");

    provider_.Change(2, /*count=*/1, /*payload=*/7);
    RunUntilIdle();
    EXPECT_EQ(manager_.TakeEvents(), "layout, finished");
    EXPECT_EQ(provider_.TakeEvents("bind"), "bind 2' with 7");
}

TEST_F(List, DataChangeDuringABindGetsItsOwnPass) {
    provider_.onBind = [&](ItemOwner&, int position) {
        if (position == 2 && provider_.items[0].version == 0) {  // only once
            ++provider_.items[0].version;
            provider_.NotifyDataChanged();
        }
    };
    Show(3);
    RunUntilIdle();
    EXPECT_EQ(ShownItems(), "0'@0 1@20 2@40");
    EXPECT_EQ(manager_.TakeEvents("all"), "all changed, all changed");
}

TEST_F(List, ReportDuringABindRebindsTheNextItems) {
    provider_.onBind = [&](ItemOwner& owner, int) {
        if (owner.item.id == 1 && provider_.items[0].id == 0) {  // only once
            provider_.Remove(0);
        }
    };
    Show(50);
    RunUntilIdle();
    EXPECT_EQ(ShownItems(), "1@0 2@20 3@40 4@60 5@80");
}

TEST_F(List, ReportBetweenMeasuringAndLayoutIsApplied) {
    list_.SetHeight(MATCH_CONTENT);
    Show(50);
    list_.RequestLayout();
    list_.Measure(Exactly(100), AtMost(200));
    provider_.Remove(0);
    list_.Layout({0, 0, 100, 200});
    RunUntilIdle();
    EXPECT_THAT(ShownItems(), testing::StartsWith("1@0 2@20"));
}

TEST_F(List, ScrollDuringTheFirstLayoutStartsNoSecondPass) {
    provider_.onBind = [&](ItemOwner&, int) { list_.ScrollBy(0, 0); };
    Show(2);
    EXPECT_EQ(ShownItems(), "0@0 1@20");
    EXPECT_EQ(manager_.TakeEvents("layout"), "layout");
}

// Replacing and destroying parts. -----------------------------------------------------------------

TEST_F(List, NewLayoutManagerStartsEmptyAndReusesOwners) {
    list_.SetItemAnimation(&animation_);
    Show(50);
    provider_.Remove(0);
    Draw();
    ASSERT_NE(HiddenItems(), "");
    manager_.TakeEvents();

    UIListLinearLayoutManager other;
    list_.SetReverseLayout(true);
    list_.SetListLayoutManager(&other);
    EXPECT_EQ(list_.GetChildCount(), 0u);
    EXPECT_EQ(manager_.TakeEvents(), "unbound");
    EXPECT_EQ(manager_.GetListComponent(), nullptr);
    EXPECT_TRUE(other.IsBoundToWindow());
    ExpectAtRest();

    Draw();
    EXPECT_EQ(ShownItems(), "1@80 2@60 3@40 4@20 5@0");
    EXPECT_EQ(provider_.created, 6);  // for the items 0 to 5, before the manager was replaced

    // Setting the same manager again does nothing.
    list_.SetListLayoutManager(&other);
    EXPECT_FALSE(root_.NeedLayout());
}

TEST_F(List, LosesALayoutManagerThatIsSetOnAnotherList) {
    Show(50);
    UIListComponent second;
    Place(root_, second, {100, 0, 100, 40});
    second.SetListCachedPool(&pool_);
    second.SetProvider(&provider_);
    second.SetListLayoutManager(&manager_);
    Draw();

    EXPECT_EQ(list_.GetListLayoutManager(), nullptr);
    EXPECT_EQ(ShownItems(), "");
    EXPECT_EQ(Describe(OwnersIn(second)), "0@0 1@20");
    EXPECT_EQ(provider_.created, 5);  // the second list takes owners of the first from the pool
}

TEST_F(List, OnlySwapProviderKeepsTheOldOwners) {
    Show(50);
    VectorProvider other;
    other.itemSize = 50;
    other.Fill(9);
    list_.SwapProvider(&other, /*removeAndRecycleExistingViews=*/false);
    Draw();
    EXPECT_EQ(ShownItems(), "0@0 1@50");
    EXPECT_EQ(other.created, 0);
    EXPECT_FALSE(provider_.HasObservers());

    list_.SetProvider(&other);
    Draw();
    EXPECT_EQ(ShownItems(), "0@0 1@50");
    EXPECT_EQ(other.created, 2);
}

TEST_F(List, RecycledOwnersGoToTheNewPool) {
    Show(50);
    HoldingPool other;
    list_.SetListCachedPool(&other);
    provider_.Remove(0, 2);
    Draw();
    EXPECT_EQ(other.Size(), 2);
    EXPECT_EQ(pool_.Size(), 0);
}

TEST_F(List, SurvivesItsManagerAnimationAndProvider) {
    auto manager = std::make_unique<UIListLinearLayoutManager>();
    auto animation = std::make_unique<RecordingAnimation>();
    auto provider = std::make_unique<VectorProvider>();
    provider->Fill(9);
    list_.SetListLayoutManager(manager.get());
    list_.SetItemAnimation(animation.get());
    list_.SetProvider(provider.get());
    Draw();
    // Lays out and scrolls the list, which has lost one more part each time.
    const auto use = [&] {
        list_.RequestLayout();
        RunUntilIdle();
        list_.ScrollBy(0, 30);
    };
    animation.reset();
    use();
    provider.reset();
    use();
    manager.reset();
    use();

    list_.SetListLayoutManager(&manager_);
    Show(2);
    EXPECT_EQ(ShownItems(), "0@0 1@20");
}

TEST_F(List, DestroyedListDetachesFromItsParts) {
    auto& list = AddHostOwned<UIListComponent>({100, 0, 100, 100});
    provider_.Fill(50);
    list->SetListCachedPool(&pool_);
    list->SetListLayoutManager(&manager_);
    list->SetItemAnimation(&animation_);
    list->SetProvider(&provider_);
    Draw();
    provider_.Remove(0);
    Draw();
    list->Fling(0, 3000);
    manager_.TakeEvents();

    list.reset();
    RunTasks();
    EXPECT_EQ(manager_.TakeEvents(), "unbound");
    EXPECT_FALSE(provider_.HasObservers());
    EXPECT_FALSE(animation_.IsRunning());
    RunUntilIdle();
    ExpectAtRest();
}

TEST_F(List, ItemAnimationsEndWhenDetachedAndWorkAfterReattaching) {
    list_.SetItemAnimation(&animation_);
    Show(50);
    list_.ScrollBy(0, 20);
    provider_.Remove(1);
    Draw();
    root_.RemoveComponent(&list_);
    ExpectAtRest();
    EXPECT_FALSE(manager_.IsBoundToWindow());
    animation_.TakeEvents();
    RunUntilIdle();
    EXPECT_EQ(animation_.TakeEvents(), "");

    root_.AddComponent(&list_);
    Draw();
    EXPECT_EQ(list_.GetScrollY(), 20);
    EXPECT_TRUE(manager_.IsBoundToWindow());
    provider_.Remove(1);
    RunUntilIdle();
    EXPECT_EQ(animation_.TakeEvents("run"), "run");
}

// Rows that are configured while they are shown. --------------------------------------------------

/// Runs each test with each layout manager. All of them place one item in each row.
template <typename Manager>
class ListOf : public ListFixtureWith<Manager> {
protected:
    ListOf() { this->manager_.SetLaneCount(1); }
};
using Managers = testing::Types<UIListLinearLayoutManager, UIListGridLayoutManager,
                                UIListStaggeredGridLayoutManager>;
TYPED_TEST_SUITE(ListOf, Managers);

TYPED_TEST(ListOf, NewLayoutConfigurationResizesTheRow) {
    this->Show(10);

    UIMarginLayoutConfig config(MATCH_PARENT, 43);
    config.SetMargins(7, 0, 3, 0);
    this->View(1).SetLayoutConfig(&config);
    this->Draw();
    EXPECT_EQ(this->ShownItems(), "0@0 1@20 2@63 3@83");
    EXPECT_EQ(this->View(1).GetLeft(), 7);

    const UILayoutConfig plain(MATCH_PARENT, 10);
    this->View(1).SetLayoutConfig(&plain);
    this->Draw();
    EXPECT_EQ(this->ShownItems(), "0@0 1@20 2@30 3@50 4@70 5@90");
    this->ExpectRightData();
}

/// A row with a text that is 100 pixels wide and 20 high. With less width, the text gets more
/// lines.
struct TextRow : ItemView {
    void OnMeasureContent(uint32_t widthSpec, uint32_t /*heightSpec*/) override {
        const int width = std::min(100, MeasureSpec::GetSize(widthSpec));
        SetContentMeasuredDimension(width, 2000 / width);  // keeps the area of the text
    }
    void BeforeLayout() override { laidOutRtl = IsLayoutRtl(); }

    bool laidOutRtl = false;
};

TYPED_TEST(ListOf, AllRowsFollowTheSizeAndDirectionOfTheList) {
    this->provider_.makeView = [](int) { return std::make_unique<TextRow>(); };
    this->provider_.onBind = [](ItemOwner& owner, int) {
        owner.view->SetWidth(MATCH_CONTENT);
        owner.view->SetHeight(MATCH_CONTENT);
    };
    this->list_.SetWidth(50);  // each text has two lines, and a height of 40
    this->provider_.SetHasUniqueIdentifier(true);
    this->Show(20);
    ASSERT_EQ(this->ShownItems(), "0@0 1@40 2@80");
    const auto expectRows = [this](int height, bool rtl) {
        for (const ItemOwner* owner : this->OwnersIn(this->list_)) {
            SCOPED_TRACE(owner->Name());
            EXPECT_EQ(owner->view->GetHeight(), height);
            EXPECT_EQ(static_cast<const TextRow&>(*owner->view).laidOutRtl, rtl);
        }
    };
    const struct {
        const char* name;
        int distance;  // scrolls two rows out of view before the change
        std::function<void()> run;
        bool rtl;  // after the change
    } CHANGES[] = {
        {"resized", 2 * 40, [this] { this->list_.SetWidth(100); }, false},
        {"turned", 2 * 20, [this] { this->list_.SetLayoutDirection(LAYOUT_DIRECTION_RTL); }, true},
    };
    for (const auto& change : CHANGES) {
        SCOPED_TRACE(change.name);
        this->list_.ScrollBy(0, change.distance);
        change.run();
        this->Draw();
        expectRows(/*height=*/20, change.rtl);
        // A row that scrolls back into view is laid out again, but not bound again.
        const int binds = this->provider_.binds;
        this->list_.ScrollBy(0, -20);
        this->Draw();
        EXPECT_EQ(this->provider_.binds, binds);
        expectRows(/*height=*/20, change.rtl);
    }
}

TYPED_TEST(ListOf, ListFillsItsScrollViewAfterAnyChange) {
    // The scroll view stretches the list if the items do not fill the view.
    this->root_.RemoveComponent(&this->list_);
    this->provider_.makeView = [](int) { return std::make_unique<Tile>(30, 30); };
    for (const LayoutAxis axis : {Y_AXIS, X_AXIS}) {
        if (axis == X_AXIS) {
            this->MakeHorizontal();
        }
        UIScrollView view;
        view.SetFillComponentPort(true);
        this->Place(this->root_, view, {0, 0, 100, 100});
        view.AddComponent(&this->list_, MATCH_CONTENT, MATCH_CONTENT);
        this->Show(2);
        const auto resize = [&view](int size) {
            view.SetWidth(size);
            view.SetHeight(size);
        };
        const std::function<void()> CHANGES[] = {
            [] {},
            [this] { this->provider_.Insert(0); },
            [this] { this->provider_.Change(1); },
            [&] { resize(80); },
            [&] { resize(120); },
            [this] { this->provider_.Remove(2); },
            [this] { this->provider_.Insert(1, 20); },
            [&] { resize(70); },
        };
        for (const auto& change : CHANGES) {
            SCOPED_TRACE(testing::Message() << (&change - CHANGES) << axis.Of(" across", " down"));
            change();
            this->Draw();
            EXPECT_EQ(AreaOf(this->list_), (Area{0, 0, view.GetWidth(), view.GetHeight()}));
            for (const ItemOwner* owner : this->OwnersIn(this->list_)) {
                EXPECT_EQ(axis.Cross().Length(owner->view->GetRect()), view.GetWidth());
            }
        }
        view.RemoveComponent(&this->list_);
        this->root_.RemoveComponent(&view);
    }
}

// Item animations. --------------------------------------------------------------------------------

class AnimatedList : public List {
protected:
    AnimatedList() { list_.SetItemAnimation(&animation_); }

    /// Draws a frame. Returns the calls of the item animation, in alphabetical order. Each names
    /// the item, and its place before and after the change: in "appear 5 0,100 > 0,80", item 5
    /// comes from (0, 100) to (0, 80). "?" stands for no place.
    std::string DrawAndTakeAnimations() {
        Draw();
        const std::string events = animation_.TakeEvents();
        std::multiset<std::string> calls;
        for (const auto call : std::views::split(events, std::string_view(", "))) {
            calls.emplace(call.begin(), call.end());
        }
        for (const std::string& call : calls) {
            animation_.Note(call);
        }
        return animation_.TakeEvents();  // joined again
    }
};

TEST_F(AnimatedList, RemovedItemIsAHiddenChildUntilItsAnimationEnds) {
    Show(50);
    EXPECT_EQ(DrawAndTakeAnimations(), "");
    manager_.TakeEvents();
    provider_.Remove(3);
    EXPECT_EQ(DrawAndTakeAnimations(),
              "appear 5 0,100 > 0,80, disappear 3 0,60 > ?, persist 4 0,80 > 0,60");
    EXPECT_EQ(manager_.TakeEvents(), "pre, layout, finished");
    EXPECT_EQ(HiddenItems(), "3@60");
    EXPECT_TRUE(list_.IsListAnimating());
    EXPECT_EQ(DrawAndTakeAnimations(), "run");
    EXPECT_EQ(DrawAndTakeAnimations(), "");

    provider_.TakeEvents();
    animation_.EndAnimations();
    EXPECT_EQ(provider_.TakeEvents(), "detach 3, recycle 3, release 3");
    EXPECT_EQ(ShownItems(), "0@0 1@20 2@40 4@60 5@80");
    ExpectAtRest();
}

TEST_F(AnimatedList, ItemsSlideInAfterARemovalBeyondTheView) {
    Show(50);
    provider_.Remove(3, 5);
    const std::string animations = DrawAndTakeAnimations();
    EXPECT_THAT(animations, HasSubstr("appear 8 0,100 > 0,60"));
    EXPECT_THAT(animations, HasSubstr("appear 9 0,120 > 0,80"));
}

TEST_F(AnimatedList, ItemsSlideInWhenAnotherMovesOutOfView) {
    for (const int from : {0, 3}) {
        Show(50);
        provider_.Move(from, 49);
        EXPECT_THAT(DrawAndTakeAnimations(), HasSubstr("appear 5 0,100 > 0,80")) << from;
        animation_.EndAnimations();
    }

    // A move within the view brings in no item, and binds none.
    Show(50);
    provider_.Move(1, 2);
    EXPECT_EQ(DrawAndTakeAnimations(), "persist 1 0,20 > 0,40, persist 2 0,40 > 0,20, run");
    EXPECT_EQ(provider_.TakeEvents("bind"), "");
}

TEST_F(AnimatedList, InsertedItemPushesTheLastItemOut) {
    Show(50);
    provider_.Insert(3);
    EXPECT_EQ(DrawAndTakeAnimations(),
              "appear 50 ? > 0,60, disappear 4 0,80 > 0,100, persist 3 0,60 > 0,80");
    EXPECT_EQ(HiddenItems(), "4@100");
}

TEST_F(AnimatedList, MovedItemsPersist) {
    Show(5);
    provider_.Move(0, 2);
    EXPECT_EQ(DrawAndTakeAnimations(),
              "persist 0 0,0 > 0,40, persist 1 0,20 > 0,0, persist 2 0,40 > 0,20");
}

TEST_F(AnimatedList, ChangeWithoutPayloadGetsASecondOwner) {
    Show(5);
    provider_.Change(1);
    provider_.Change(3, /*count=*/1, /*payload=*/7);
    EXPECT_EQ(DrawAndTakeAnimations(), "change 1 to 1' 0,20 > 0,20, change 3' 0,60 > 0,60");
    EXPECT_EQ(HiddenItems(), "1@20");
    UIComponentOwner& old = *OwnersIn(list_, /*hidden=*/true).front();
    EXPECT_EQ(old.GetShadowedOwner(), &Owner(1));
    EXPECT_EQ(Owner(1).GetShadowingOwner(), &old);

    animation_.EndAnimations();
    EXPECT_EQ(Owner(1).GetShadowingOwner(), nullptr);
    ExpectAtRest();
}

TEST_F(AnimatedList, ItemMayReturnWhileItsChangeIsAnimated) {
    Show(50);
    provider_.Change(4);
    Draw();
    provider_.Insert(1);
    Draw();
    // The insertion has pushed item 4 out of view, so both of its owners are hidden children.
    ASSERT_EQ(OwnersIn(list_, /*hidden=*/true).size(), 2u);

    provider_.Remove(1);
    provider_.Change(0, /*count=*/1, /*payload=*/7);
    Draw();
    EXPECT_EQ(ShownItems(), "0'@0 1@20 2@40 3@60 4'@80");
}

TEST_F(AnimatedList, OldOwnerOfChangedItemCanBeReused) {
    Show(50);
    provider_.Change(1);
    Draw();
    animation_.EndAnimation(*OwnersIn(list_, /*hidden=*/true).front());
    list_.ScrollBy(0, 10);  // item 5 gets the old owner of item 1
    EXPECT_EQ(ShownItems(), "0@-10 1'@10 2@30 3@50 4@70 5@90");
}

TEST_F(AnimatedList, DataChangeIsAnimatedOnlyWithStableIds) {
    Show(2);
    provider_.NotifyDataChanged();
    EXPECT_EQ(DrawAndTakeAnimations(), "");

    VectorProvider stable;
    stable.SetHasUniqueIdentifier(true);
    stable.Fill(3);
    list_.SetProvider(&stable);
    Draw();
    animation_.EndAnimations();
    DrawAndTakeAnimations();
    stable.items = {stable.items[2], stable.items[0]};  // without item 1
    stable.NotifyDataChanged();
    EXPECT_EQ(DrawAndTakeAnimations(),
              "change 0 0,0 > 0,20, change 2 0,40 > 0,0, disappear 1 0,20 > ?");
    animation_.EndAnimations();
}

TEST_F(AnimatedList, LayoutManagerMayRequestAnimationsForTheNextPass) {
    Show(1);
    manager_.RequestSimpleAnimationsInNextLayout();
    list_.SetPadding(0, 10, 0, 0);
    manager_.ScrollToPositionWithOffset(0, 0);
    EXPECT_EQ(DrawAndTakeAnimations(), "persist 0 0,0 > 0,10");

    // The pass after that only runs the queued animation, and moves the item without another.
    list_.SetPadding(0, 0, 0, 0);
    EXPECT_EQ(DrawAndTakeAnimations(), "run");
}

TEST_F(AnimatedList, ReplacedItemAnimationEnds) {
    Show(50);
    provider_.Remove(0);
    Draw();
    list_.SetItemAnimation(nullptr);
    EXPECT_FALSE(animation_.IsRunning());
    ExpectAtRest();
}

TEST_F(AnimatedList, DuplicateStableIdsAreLogged) {
    provider_.SetHasUniqueIdentifier(true);
    provider_.Fill(3);
    provider_.items[2].id = 1;
    Show();
    provider_.Change(2);
    const std::string log = CaptureLog([&] { Draw(); });
    EXPECT_THAT(log, HasSubstr("Two different ComponentOwners have the same stableID"));
    EXPECT_THAT(log, HasSubstr("Problem while matching changed view holders with the new ones."));
    animation_.EndAnimations();
    ExpectRightData();
    ExpectAtRest();
}

}  // namespace
}  // namespace KIVO::QOR
