// Whoever writes sees the cursor, whatever scrolls around the field.
#include <algorithm>
#include <memory>

#include "qor/editing/ui_text_field_helper.h"
#include "qor/event/key_codes.h"
#include "qor/event/key_event.h"
#include "qor/layer/ui_element_layer.h"
#include "qor/layout/ui_directional_layout.h"
#include "qor/list/layout/ui_list_linear_layout_manager.h"
#include "qor/list/ui_list_component.h"
#include "qor/widget/scroll/ui_nested_scroll_coordinator.h"
#include "qor/widget/scroll/ui_nested_scroll_view.h"
#include "qor/widget/scroll/ui_scroll_view.h"
#include "testing/drag_infos.h"
#include "testing/list_items.h"
#include "testing/lists_of.h"
#include "testing/mouse_wheel.h"
#include "testing/text_fixture.h"
#include "testing/touch_player.h"

namespace KIVO::QOR {
namespace {

/// A form of 150 pixels, a field that grows with its text, and 300 pixels more, in a scroller of
/// 200 by 200.
class CursorInViewTest : public TextFixture {
protected:
    enum Kind {
        SCROLL_VIEW,
        NESTED_SCROLL_VIEW,
        SCROLL_VIEW_IN_ANOTHER,
        LIST_CONTAINER,
        LIST_COMPONENT
    };
    static constexpr Kind KINDS[] = {SCROLL_VIEW, NESTED_SCROLL_VIEW, SCROLL_VIEW_IN_ANOTHER,
                                     LIST_CONTAINER, LIST_COMPONENT};

    ~CursorInViewTest() override { *UIInputMethodWrapper::GetInstance()->GetCallback() = {}; }

    void Show(Kind kind) {
        if (scroller_ != nullptr) {
            root_.RemoveComponent(scroller_);
        }
        field_ = &MakeText<UIText>(u"");
        field_->SetMultipleLine(true, true);
        field_->SetEditable(true);
        field_->SetWidth(MATCH_PARENT);
        field_->SetHeight(MATCH_CONTENT);
        UIComponent& before = MakeTile(150);
        UIComponent& after = MakeTile(300);
        if (kind == LIST_CONTAINER) {
            scroller_ = &Make<ListContainerOf>(before, *field_, after);
        } else if (kind == LIST_COMPONENT) {
            auto& list = Make<UIListComponent>();
            list.SetListCachedPool(&Make<HoldingPool>());
            list.SetListLayoutManager(&Make<UIListLinearLayoutManager>());
            auto& provider = Make<VectorProvider>();
            provider.Fill(3);
            provider.items[0].size = 150;
            provider.items[1].size = MATCH_CONTENT;
            provider.items[2].size = 300;
            provider.onBind = [this](ItemOwner& owner, int position) {
                if (position == 1 && field_->GetParent() == nullptr) {
                    QorDynamicCast<UIComponentContainer>(owner.view.get())->AddComponent(field_);
                }
            };
            list.SetProvider(&provider);
            scroller_ = &list;
        } else {
            auto& page = Make<UIDirectionalLayout>();
            for (UIComponent* child : {&before, static_cast<UIComponent*>(field_), &after}) {
                page.AddComponent(child);
            }
            auto& view =
                kind == NESTED_SCROLL_VIEW ? Make<UINestedScrollView>() : Make<UIScrollView>();
            view.AddComponent(&page, MATCH_PARENT, MATCH_CONTENT);
            scroller_ = &view;
            if (kind == SCROLL_VIEW_IN_ANOTHER) {
                auto& outer = Make<UIScrollView>();
                auto& outerPage = Make<UIDirectionalLayout>();
                view.SetWidth(MATCH_PARENT);
                view.SetHeight(150);
                outerPage.AddComponent(&MakeTile(100));
                outerPage.AddComponent(&view);
                outerPage.AddComponent(&MakeTile(300));
                outer.AddComponent(&outerPage, MATCH_PARENT, MATCH_CONTENT);
                scroller_ = &outer;
            }
        }
        Place(root_, *scroller_, {0, 0, 200, 200});
        Rest();
        field_->RequestFocus();
        Rest();
        ASSERT_TRUE(field_->IsFocused());
    }

    /// A second. The cursor blinks for ever.
    void Rest() {
        for (int frame = 0; frame < 60; ++frame) {
            Draw();
        }
    }
    UIComponent& MakeTile(int height) {
        UIComponent& tile = Make<UIComponent>();
        tile.SetWidth(MATCH_PARENT);
        tile.SetHeight(height);
        return tile;
    }
    /// As a user does. The list container may need a second frame for other items.
    void Write(const std::u16string& text) {
        for (const char16_t letter : text) {
            field_->Insert(std::u16string(1, letter), UIText::AT_CURSOR);
            Draw();
            Draw();
        }
    }
    /// With the finger; towards what comes later when `by` is positive.
    void Scroll(int by) {
        DragInfo info = DragUpdate({0, -by});
        scroller_->HandleScrollStart({});
        scroller_->HandleScrollUpdate(info);
        info.takenAway = true;  // which throws nothing
        scroller_->HandleScrollEnd(info);
        Rest();
    }
    /// With a quick finger, towards what comes later. The field is still in view then.
    void Fling() {
        TouchPlayer finger(Window());
        finger.Down({100, 190});
        for (float y = 170; y >= 130; y -= 20) {
            Advance(FRAME);
            finger.Move({100, y});
        }
        finger.Up();
        Draw();
    }
    /// As an application does. The list container knows no jump to an item.
    void GoToStart(bool smoothly) {
        if (auto* list = QorDynamicCast<UIListComponent>(scroller_)) {
            smoothly ? list->SmoothScrollToPosition(0) : list->ScrollToPosition(0);
        } else if (auto* container = QorDynamicCast<UIListContainer>(scroller_)) {
            container->ScrollToItem(0);
        } else if (auto* view = QorDynamicCast<UIScrollView>(scroller_); smoothly) {
            view->SmoothScrollYTo(0);
        } else {
            view->ScrollTo(0, 0);
        }
    }
    bool IsAtStart() {
        const auto* view = QorDynamicCast<UIScrollView>(scroller_);
        return view != nullptr ? view->GetScrollY() == 0 : field_->GetLocationOnScreen().y == 150;
    }
    /// On the screen, from the scroller's top.
    int CursorTop() {
        return field_->GetAbsoluteCursorCoordsByPosition(field_->GetCursorPosition()).y;
    }
    bool IsCursorSeen() { return CursorTop() >= 0 && CursorTop() + 20 <= scroller_->GetHeight(); }
    /// Whether the cursor is drawn: false in the dark half of a blink.
    bool IsCursorLit() { return field_->GetCursorLayer()->GetAlpha() == 1; }
    /// Whether the cursor is drawn in some frame of a second.
    bool Blinks() {
        bool isLit = false;
        for (int frame = 0; frame < 60; ++frame) {
            Draw();
            isLit = isLit || IsCursorLit();
        }
        return isLit;
    }

    UIComponentContainer* scroller_ = nullptr;
    UIText* field_ = nullptr;
};

TEST_F(CursorInViewTest, AFieldThatGrowsStaysInView) {
    for (const Kind kind : KINDS) {
        SCOPED_TRACE(kind);
        Show(kind);
        for (int line = 1; line < 15; ++line) {
            Write(u"AA\n");
            ASSERT_TRUE(IsCursorSeen()) << "line " << line << " at " << CursorTop();
            ASSERT_TRUE(IsCursorLit()) << "line " << line;
        }
    }
}

TEST_F(CursorInViewTest, APanelThatSlidesInPushesTheFieldUp) {
    for (const Kind kind : KINDS) {
        SCOPED_TRACE(kind);
        Show(kind);
        Write(u"A");
        for (int height = 190; height >= 60; height -= 10) {
            scroller_->SetHeight(height);
            Draw();
            Draw();
            ASSERT_TRUE(IsCursorSeen()) << height << ": " << CursorTop();
        }
        Rest();
        EXPECT_TRUE(IsCursorSeen());
    }
}

TEST_F(CursorInViewTest, AFieldForWhichThePanelOpensAtOnceIsInViewToo) {
    for (const Kind kind : KINDS) {
        Show(kind);
        field_->ClearFocus();
        Rest();
        field_->RequestFocus();
        scroller_->SetHeight(60);
        Rest();
        EXPECT_TRUE(IsCursorSeen()) << kind << " at " << CursorTop();
    }
}

TEST_F(CursorInViewTest, ALetterScrollsTheCursorBackIntoView) {
    for (const Kind kind : KINDS) {
        SCOPED_TRACE(kind);
        Show(kind);
        Write(u"\n\n\n\n\n\n\n\n");
        Scroll(-100);
        ASSERT_GE(CursorTop(), 200);
        scroller_->SetHeight(190);
        Rest();
        EXPECT_FALSE(IsCursorSeen());
        Write(u"A");
        EXPECT_TRUE(IsCursorSeen()) << CursorTop();
        EXPECT_TRUE(IsCursorLit());
    }
}

TEST_F(CursorInViewTest, CursorShowsAtTheTopOfAScrolledPageWithPadding) {
    for (const Kind kind : {SCROLL_VIEW, NESTED_SCROLL_VIEW}) {
        Show(kind);
        Write(u"A");
        scroller_->GetChildAt(0)->SetPadding(0, 40, 0, 0);
        Rest();
        Scroll(180);
        ASSERT_EQ(CursorTop(), 10);
        EXPECT_TRUE(Blinks()) << kind;
    }
}

TEST_F(CursorInViewTest, CursorShowsAtTheEndOfAScrollerWithPadding) {
    for (const Kind kind : KINDS) {
        Show(kind);
        Write(u"A");
        scroller_->SetPadding(0, 40, 0, 0);
        Rest();
        EXPECT_TRUE(IsCursorSeen()) << kind << " at " << CursorTop();
        EXPECT_TRUE(Blinks()) << kind;
    }
}

TEST_F(CursorInViewTest, ALetterEndsTheFlingOfThePage) {
    for (const Kind kind : KINDS) {
        for (const bool typed : {false, true}) {
            SCOPED_TRACE(testing::Message() << kind << typed);
            Show(kind);
            Fling();
            ASSERT_TRUE(IsCursorSeen()) << CursorTop();
            if (typed) {
                Write(u"A");
            }
            Rest();
            EXPECT_EQ(IsCursorSeen(), typed) << CursorTop();
        }
    }
}

TEST_F(CursorInViewTest, AnotherHeightLeavesTheFlingOfAScrollView) {
    for (const Kind kind : {SCROLL_VIEW, NESTED_SCROLL_VIEW, SCROLL_VIEW_IN_ANOTHER}) {
        Show(kind);
        Fling();
        scroller_->SetHeight(190);
        Draw();
        ASSERT_TRUE(IsCursorSeen()) << CursorTop();
        Rest();
        EXPECT_FALSE(IsCursorSeen()) << kind << " at " << CursorTop();
    }
}

TEST_F(CursorInViewTest, PageKeysMoveByThePartOfTheTextInView) {
    for (const Kind kind : KINDS) {
        SCOPED_TRACE(kind);
        Show(kind);
        Write(std::u16string(40, u'\n'));
        for (const int code : {KeyCode::PAGE_UP, KeyCode::PAGE_UP, KeyCode::PAGE_DOWN}) {
            const auto line = static_cast<int>(field_->GetCursorPosition());
            root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, code));
            const int moved = std::abs(static_cast<int>(field_->GetCursorPosition()) - line);
            EXPECT_GE(moved, 5);
            EXPECT_LE(moved, 10);
            Rest();
            EXPECT_TRUE(IsCursorSeen());
        }
    }
}

TEST_F(CursorInViewTest, AKeyRightAfterTheWheelScrollsTheCursorBackIntoView) {
    KeyEvent key = KeyEvent::obtain(KeyEvent::KEY_DOWN, KeyCode::A);
    key.character = 'A';
    for (const Kind kind : KINDS) {
        Show(kind);
        while (IsCursorSeen()) {
            root_.DispatchMouseEvent(WheelAt({100, 120}, -1));
            Draw();
        }
        root_.DispatchKeyEvent(key);
        Rest();
        EXPECT_TRUE(IsCursorSeen()) << kind << " at " << CursorTop();
    }
}

TEST_F(CursorInViewTest, AListWithAnItemInItsCentreBringsTheFieldBackThere) {
    Show(LIST_CONTAINER);
    for (int item = 0; item < 3; ++item) {
        scroller_->GetChildAt(item)->SetFocusable(UIComponent::FOCUSABLE);
    }
    scroller_->SetCentralScrollMode(true);
    scroller_->SetHeight(160);
    Rest();
    for (const int offset : {-100, 200}) {
        Scroll(offset);
        ASSERT_FALSE(IsCursorSeen());
        Write(u"A");
        Rest();
        EXPECT_EQ(field_->GetTop() + field_->GetHeight() / 2, 80) << offset;
    }
    Write(u"\n\n\n\n\n\n\n\n\n\n\n\n\n\n\n");
    EXPECT_TRUE(IsCursorSeen()) << CursorTop();
}

TEST_F(CursorInViewTest, WhereTheApplicationScrollsTheViewStaysAlsoWhenItsHeightChanges) {
    for (const Kind kind : KINDS) {
        for (const bool smoothly : {false, true}) {
            for (const bool resizesFirst : {false, true}) {
                SCOPED_TRACE(testing::Message() << kind << smoothly << resizesFirst);
                Show(kind);
                Write(u"\n\n\n\n\n\n\n\n");
                ASSERT_FALSE(IsAtStart());
                if (resizesFirst) {
                    scroller_->SetHeight(160);
                }
                GoToStart(smoothly);
                scroller_->SetHeight(160);
                Rest();
                EXPECT_TRUE(IsAtStart());
                EXPECT_FALSE(IsCursorSeen()) << CursorTop();
                Write(u"A");
                EXPECT_TRUE(IsCursorSeen()) << CursorTop();
            }
        }
    }
}

TEST_F(CursorInViewTest, AStepOfTheApplicationIsNotTakenBackForAFieldThatShowedAfterIt) {
    // A list component that shrinks keeps all of the item in view that showed.
    for (const Kind kind : {SCROLL_VIEW, SCROLL_VIEW_IN_ANOTHER, LIST_CONTAINER}) {
        for (const bool isLarge : {false, true}) {
            for (const bool resizesFirst : {false, true}) {
                SCOPED_TRACE(testing::Message() << kind << isLarge << resizesFirst);
                Show(kind);
                if (isLarge) {
                    Write(u"\n\n\n\n\n\n\n\n");
                    field_->SetSelectText(4, 4);
                } else {
                    scroller_->ScrollBy(0, 70);
                }
                Rest();
                const int place = CursorTop();
                ASSERT_TRUE(IsCursorSeen());
                if (resizesFirst) {
                    scroller_->SetHeight(place + 40);
                }
                scroller_->ScrollBy(0, -30);
                scroller_->SetHeight(place + 40);
                Rest();
                EXPECT_EQ(CursorTop(), place + 30);
            }
        }
    }
}

TEST_F(CursorInViewTest, ATextThatTheApplicationSetsOrAppendsLeavesTheViewWhereItIs) {
    for (const Kind kind : KINDS) {
        SCOPED_TRACE(kind);
        Show(kind);
        Write(u"\n\n\n\n\n\n\n\n");
        Scroll(-300);
        ASSERT_FALSE(IsCursorSeen());
        const int place = field_->GetLocationOnScreen().y;
        field_->SetText(u"B\nB\nB\nB\nB\nB\nB\nB\nB");
        field_->SetSelectText(17, 17);
        Rest();
        EXPECT_EQ(field_->GetLocationOnScreen().y, place);
        field_->Append(u"B");
        Rest();
        EXPECT_EQ(field_->GetLocationOnScreen().y, place);
        field_->Delete(1, true, UIText::AT_CURSOR);
        Rest();
        EXPECT_TRUE(IsCursorSeen()) << CursorTop();
    }
}

TEST_F(CursorInViewTest, AScrollOfTheStripAroundAFieldLeavesThePageWithItsCursor) {
    for (const bool smoothly : {false, true}) {
        SCOPED_TRACE(smoothly);
        auto& row = Make<UIDirectionalLayout>();
        row.SetOrientation(UILayoutManager::HORIZONTAL);
        for (const int width : {50, 100, 400}) {
            UIText& field = MakeText<UIText>(u"A");
            field.SetEditable(true);
            field.SetWidth(width);
            field.SetHeight(20);
            row.AddComponent(&field);
        }
        auto& strip = Make<UIScrollView>();
        strip.AddComponent(&row, MATCH_CONTENT, MATCH_CONTENT);
        auto& column = Make<UIDirectionalLayout>();
        column.AddComponent(&MakeTile(170));
        column.AddComponent(&strip, MATCH_PARENT, 20);
        column.AddComponent(&MakeTile(300));
        auto& page = Make<UIScrollView>();
        page.AddComponent(&column, MATCH_PARENT, MATCH_CONTENT);
        Place(root_, page, {0, 0, 200, 200});
        Rest();
        row.GetChildAt(1)->RequestFocus();
        Rest();
        smoothly ? strip.SmoothScrollXTo(20) : strip.ScrollTo(20, 0);
        page.SetHeight(100);
        Rest();
        EXPECT_EQ(strip.GetScrollX(), 20);
        EXPECT_EQ(page.GetScrollY(), 90);
        root_.RemoveComponent(&page);
    }
}

TEST_F(CursorInViewTest, AnEmptyFieldComesBackWithAnArrow) {
    for (const std::u16string hint : {u"", u"Remark"}) {
        Show(SCROLL_VIEW);
        field_->SetHint(hint);
        Rest();
        Scroll(300);
        ASSERT_FALSE(IsCursorSeen());
        root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, KeyCode::DPAD_LEFT));
        Rest();
        EXPECT_TRUE(IsCursorSeen()) << !hint.empty() << " at " << CursorTop();
    }
}

TEST_F(CursorInViewTest, AHeaderCanBeOpenedWhileWhatLiesBelowItHasTheFocus) {
    for (const bool editable : {true, false}) {
        Show(SCROLL_VIEW);
        auto& coordinator = Make<UINestedScrollCoordinator>();
        UIComponent& header = MakeTile(80);
        auto& view = Make<UINestedScrollView>();
        auto& page = Make<UIDirectionalLayout>();
        field_->GetParent()->RemoveComponent(field_);
        field_->SetEditable(editable);
        page.AddComponent(&MakeTile(300));
        page.AddComponent(field_);
        view.AddComponent(&page, MATCH_PARENT, MATCH_CONTENT);
        coordinator.AddComponent(&header);
        coordinator.AddComponent(&view, MATCH_PARENT, MATCH_PARENT);
        Place(root_, coordinator, {0, 0, 200, 200});
        Rest();
        field_->RequestFocus();
        Rest();
        ASSERT_TRUE(field_->IsFocused());
        ASSERT_EQ(header.GetHeight(), 0);
        for (int left = 70; left >= 0; left -= 10) {
            coordinator.ScrollTo(0, left);
            Draw();
        }
        EXPECT_EQ(header.GetHeight(), 80) << editable;
        EXPECT_TRUE(view.GetRectOnScreen().Contains(field_->GetRectOnScreen())) << editable;
        root_.RemoveComponent(&coordinator);
    }
}

TEST_F(CursorInViewTest, ASelectableTextThatTheHostChangesLeavesTheViewWhereItIs) {
    Show(SCROLL_VIEW);
    field_->SetEditable(false);
    field_->SetText(u"A\nA\nA");
    Rest();
    Scroll(300);
    const int place = CursorTop();
    ASSERT_FALSE(IsCursorSeen());
    field_->SetText(u"B\nB\nB");
    Rest();
    field_->Append(u"B");
    Rest();
    EXPECT_TRUE(field_->IsFocused());
    EXPECT_EQ(CursorTop(), place);
}

TEST_F(CursorInViewTest, TheFocusBringsTheCursorOfALongTextIntoView) {
    for (const Kind kind : KINDS) {
        SCOPED_TRACE(kind);
        Show(kind);
        field_->SetText(u"A\nA\nA\nA\nA\nA\nA\nA\nA\nA\nA\nA\nA\nA\nA\nA\nA\nA\nA");
        for (const int cursor : {37, 20, 0}) {
            field_->SetSelectText(cursor, cursor);
            field_->ClearFocus();
            Rest();
            Scroll(-1000);
            field_->RequestFocus();
            Rest();
            EXPECT_TRUE(IsCursorSeen()) << cursor << " at " << CursorTop();
        }
    }
}

TEST_F(CursorInViewTest, AScrollAfterTheFocusIsWhereThePageBegins) {
    for (const Kind kind : KINDS) {
        SCOPED_TRACE(kind);
        Show(kind);
        Write(u"\n\n\n\n\n\n\n\n");
        field_->ClearFocus();
        Rest();
        field_->SetText(u"A\nA\nA\nA\nA\nA\nA\nA\nA\nA");
        field_->SetSelectText(19, 19);
        field_->RequestFocus();
        GoToStart(false);
        Rest();
        EXPECT_TRUE(field_->IsFocused());
        EXPECT_TRUE(IsAtStart());
    }
}

TEST_F(CursorInViewTest, ATapIntoALongTextLeavesItUnderTheFinger) {
    TouchPlayer touch(Window());
    for (const Kind kind : {SCROLL_VIEW, LIST_CONTAINER, LIST_COMPONENT}) {
        SCOPED_TRACE(kind);
        Show(kind);
        field_->SetText(u"A\nA\nA\nA\nA\nA\nA\nA\nA\nA\nA\nA\nA\nA\nA\nA\nA\nA\nA\nA");
        Rest();
        Window().SetTouchMode(true);
        field_->ClearFocus();
        for (const int scroll : {200, 180}) {  // so that it fills the view, and then only a part
            Scroll(scroll);
            const int place = field_->GetLocationOnScreen().y;
            touch.Tap({50, 70});
            Rest();
            EXPECT_TRUE(field_->IsFocused());
            EXPECT_EQ(field_->GetLocationOnScreen().y, place);
            EXPECT_TRUE(IsCursorSeen());
            field_->ClearFocus();
        }
        Window().SetTouchMode(false);
    }
}

TEST_F(CursorInViewTest, ItFollowsTheArrowsThroughAFieldThatIsHigherThanTheView) {
    for (const Kind kind : KINDS) {
        SCOPED_TRACE(kind);
        Show(kind);
        field_->SetText(u"A\nA\nA\nA\nA\nA\nA\nA\nA\nA\nA\nA\nA\nA\nA");
        Rest();
        for (const int32_t key : {KeyCode::DPAD_DOWN, KeyCode::DPAD_UP}) {
            for (int i = 0; i < 14; ++i) {
                root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, key));
                Draw();
                Draw();
                ASSERT_TRUE(IsCursorSeen()) << i << ": " << CursorTop();
                ASSERT_TRUE(IsCursorLit()) << i;
            }
        }
    }
}

TEST_F(CursorInViewTest, ItFollowsTheArrowsAlongALineThatIsWiderThanTheView) {
    field_ = &MakeText<UIText>(RepeatA(30));
    field_->SetEditable(true);
    auto& view = Make<UIScrollView>();
    view.AddComponent(field_, MATCH_CONTENT, MATCH_CONTENT);
    Place(root_, view, {0, 0, 200, 200});
    field_->RequestFocus();
    field_->SetSelectText(0, 0);
    Draw();
    for (const int32_t key : {KeyCode::DPAD_RIGHT, KeyCode::DPAD_LEFT}) {
        for (int i = 0; i < 30; ++i) {
            root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, key));
            Draw();
            Draw();
            const int x = field_->GetAbsoluteCursorCoordsByPosition(field_->GetCursorPosition()).x;
            ASSERT_TRUE(x >= 0 && x <= 200) << i << ": " << x;
            ASSERT_TRUE(IsCursorLit()) << i;
        }
    }
}

}  // namespace
}  // namespace KIVO::QOR
