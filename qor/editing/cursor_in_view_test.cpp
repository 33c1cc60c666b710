// The containers around the focused text field scroll so that its cursor stays in view.
#include <algorithm>
#include <cmath>
#include <memory>

#include "gtest/gtest.h"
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

/// A scroller of 200 x 200 pixels with three items: a tile that is 150 pixels high, an editable
/// field that grows with its text, and a tile of 300 pixels.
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

    /// Builds the scroller and its items, in place of the last ones, and focuses the field.
    void Show(Kind kind) {
        if (scroller_ != nullptr) {
            root_.RemoveComponent(scroller_);
        }
        MakeField();
        scroller_ = &MakeScroller(kind);
        Place(root_, *scroller_, {0, 0, 200, 200});
        DrawForASecond();
        field_->RequestFocus();
        DrawForASecond();
        ASSERT_TRUE(field_->IsFocused());
    }

    /// Creates an empty field, in place of the last one.
    void MakeField() {
        field_ = &MakeText<UIText>(u"");
        field_->SetMultipleLine(true, /*updateConversion=*/true);
        field_->SetEditable(true);
        field_->SetWidth(MATCH_PARENT);
        field_->SetHeight(MATCH_CONTENT);
    }
    /// Returns a new scroller with the field between its tiles.
    UIComponentContainer& MakeScroller(Kind kind) {
        if (kind == LIST_COMPONENT) {
            return MakeListComponent();
        }
        UIComponent& before = MakeTile(150);
        UIComponent& after = MakeTile(300);
        if (kind == LIST_CONTAINER) {
            return Make<ListContainerOf>(before, *field_, after);
        }
        auto& page = Make<UIDirectionalLayout>();
        for (UIComponent* child : {&before, static_cast<UIComponent*>(field_), &after}) {
            page.AddComponent(child);
        }
        auto& view = kind == NESTED_SCROLL_VIEW ? Make<UINestedScrollView>() : Make<UIScrollView>();
        view.AddComponent(&page, MATCH_PARENT, MATCH_CONTENT);
        return kind == SCROLL_VIEW_IN_ANOTHER ? MakeOuterView(view) : view;
    }
    UIComponentContainer& MakeListComponent() {
        auto& list = Make<UIListComponent>();
        list.SetListCachedPool(&Make<HoldingPool>());
        list.SetListLayoutManager(&Make<UIListLinearLayoutManager>());
        auto& provider = Make<VectorProvider>();
        provider.Fill(3);
        provider.items[0].size = 150;
        provider.items[1].size = MATCH_CONTENT;
        provider.items[2].size = 300;
        // The list makes the components of its items. That of the second item gets the field.
        provider.onBind = [this](ItemOwner& owner, int position) {
            if (position == 1 && field_->GetParent() == nullptr) {
                QorDynamicCast<UIComponentContainer>(owner.view.get())->AddComponent(field_);
            }
        };
        list.SetProvider(&provider);
        return list;
    }
    /// Returns a view around the inner one, which is then 150 pixels high and lies 100 pixels down.
    UIComponentContainer& MakeOuterView(UIComponentContainer& inner) {
        auto& outer = Make<UIScrollView>();
        auto& outerPage = Make<UIDirectionalLayout>();
        inner.SetWidth(MATCH_PARENT);
        inner.SetHeight(150);
        outerPage.AddComponent(&MakeTile(100));
        outerPage.AddComponent(&inner);
        outerPage.AddComponent(&MakeTile(300));
        outer.AddComponent(&outerPage, MATCH_PARENT, MATCH_CONTENT);
        return outer;
    }

    /// Returns a text in which each line is this letter. Line n begins at offset 2 * n.
    static std::u16string LinesOf(char16_t letter, int count) {
        std::u16string text(1, letter);
        for (int line = 1; line < count; ++line) {
            text += u'\n';
            text += letter;
        }
        return text;
    }
    /// Draws for a second. RunUntilIdle would fail, because the cursor never stops blinking.
    void DrawForASecond() {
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
    /// Types the letters. After each, the list container may need two frames to show other items.
    void Write(const std::u16string& text) {
        for (const char16_t letter : text) {
            field_->Insert(std::u16string(1, letter), UIText::AT_CURSOR);
            Draw();
            Draw();
        }
    }
    /// Scrolls with a finger: towards the end if `by` is positive.
    void Scroll(int by) {
        DragInfo info = DragUpdate({0, -by});
        scroller_->HandleScrollStart({});
        scroller_->HandleScrollUpdate(info);
        info.wasCancelled = true;  // so that no fling follows
        scroller_->HandleScrollEnd(info);
        DrawForASecond();
    }
    /// Starts a fling towards the end. After this function, the field is still in view.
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
    /// Scrolls to the start as an application does. The list container always scrolls smoothly.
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
    /// Returns whether the scroller shows its start, where the field lies 150 pixels down.
    bool IsAtStart() {
        const auto* view = QorDynamicCast<UIScrollView>(scroller_);
        return view != nullptr ? view->GetScrollY() == 0 : field_->GetLocationOnScreen().y == 150;
    }
    /// Returns the top of the cursor in the scroller.
    int CursorTop() {
        return field_->GetAbsoluteCursorCoordsByPosition(field_->GetCursorPosition()).y;
    }
    /// Returns whether the whole cursor is in view. It is as high as a line: 20 pixels.
    bool IsCursorInView() { return CursorTop() >= 0 && CursorTop() + 20 <= scroller_->GetHeight(); }
    /// Returns whether the cursor is drawn now, in this half of a blink.
    bool IsCursorDrawn() { return field_->GetCursorLayer()->GetAlpha() == 1; }
    /// Returns whether the cursor is drawn in any frame of the next second.
    bool Blinks() {
        bool wasDrawn = false;
        for (int frame = 0; frame < 60; ++frame) {
            Draw();
            wasDrawn = wasDrawn || IsCursorDrawn();
        }
        return wasDrawn;
    }

    UIComponentContainer* scroller_ = nullptr;
    UIText* field_ = nullptr;
};

TEST_F(CursorInViewTest, CursorStaysInViewWhileTheFieldGrows) {
    for (const Kind kind : KINDS) {
        SCOPED_TRACE(kind);
        Show(kind);
        for (int line = 1; line < 15; ++line) {
            Write(u"AA\n");
            ASSERT_TRUE(IsCursorInView()) << "line " << line << " at " << CursorTop();
            ASSERT_TRUE(IsCursorDrawn()) << "line " << line;
        }
    }
}

TEST_F(CursorInViewTest, CursorStaysInViewWhileTheKeyboardSlidesIn) {
    for (const Kind kind : KINDS) {
        SCOPED_TRACE(kind);
        Show(kind);
        Write(u"A");
        for (int height = 190; height >= 60; height -= 10) {
            scroller_->SetHeight(height);
            Draw();
            Draw();
            ASSERT_TRUE(IsCursorInView()) << height << ": " << CursorTop();
        }
        DrawForASecond();
        EXPECT_TRUE(IsCursorInView());
    }
}

TEST_F(CursorInViewTest, CursorIsInViewAfterTheKeyboardOpensAtOnce) {
    for (const Kind kind : KINDS) {
        Show(kind);
        field_->ClearFocus();
        DrawForASecond();
        field_->RequestFocus();
        scroller_->SetHeight(60);
        DrawForASecond();
        EXPECT_TRUE(IsCursorInView()) << kind << " at " << CursorTop();
    }
}

TEST_F(CursorInViewTest, CursorStaysInViewWhenNarrowerListWrapsItems) {
    UIText& above = MakeText(RepeatA(9) + u' ' + RepeatA(9));  // two lines in less than 190 pixels
    above.SetMultipleLine(true, /*updateConversion=*/true);
    above.SetWidth(MATCH_PARENT);
    above.SetHeight(MATCH_CONTENT);
    MakeField();
    scroller_ = &Make<ListContainerOf>(above, *field_, MakeTile(300));
    auto& page = Make<UIDirectionalLayout>();
    page.AddComponent(scroller_, MATCH_PARENT, MATCH_PARENT);
    Place(root_, page, {0, 0, 200, 40});
    DrawForASecond();
    field_->RequestFocus();
    DrawForASecond();
    ASSERT_EQ(CursorTop(), 20);
    page.SetWidth(100);  // the layout tells the list its new size
    DrawForASecond();
    EXPECT_TRUE(IsCursorInView()) << CursorTop();

    // A listener makes the item before the field even higher, one frame after the narrower list.
    above.SetOnLayoutRefreshCallback([&](UIComponent*) { above.SetHeight(200); });
    page.SetWidth(50);
    DrawForASecond();
    EXPECT_TRUE(IsCursorInView()) << CursorTop();
}

TEST_F(CursorInViewTest, TypingScrollsTheCursorBackIntoView) {
    for (const Kind kind : KINDS) {
        SCOPED_TRACE(kind);
        Show(kind);
        Write(std::u16string(8, u'\n'));
        Scroll(-100);
        ASSERT_GE(CursorTop(), 200);
        // A new height must not scroll to the cursor, because the user has scrolled away from it.
        scroller_->SetHeight(190);
        DrawForASecond();
        EXPECT_FALSE(IsCursorInView());
        Write(u"A");
        EXPECT_TRUE(IsCursorInView()) << CursorTop();
        EXPECT_TRUE(IsCursorDrawn());
    }
}

TEST_F(CursorInViewTest, CursorShowsAtTopOfScrolledPageWithPadding) {
    for (const Kind kind : {SCROLL_VIEW, NESTED_SCROLL_VIEW}) {
        Show(kind);
        Write(u"A");
        scroller_->GetChildAt(0)->SetPadding(0, /*top=*/40, 0, 0);
        DrawForASecond();
        Scroll(180);
        ASSERT_EQ(CursorTop(), 10);  // 40 of padding + 150 of the tile - 180
        EXPECT_TRUE(Blinks()) << kind;
    }
}

TEST_F(CursorInViewTest, CursorShowsAtEndOfScrollerWithPadding) {
    for (const Kind kind : KINDS) {
        Show(kind);
        Write(u"A");
        scroller_->SetPadding(0, /*top=*/40, 0, 0);
        DrawForASecond();
        EXPECT_TRUE(IsCursorInView()) << kind << " at " << CursorTop();
        EXPECT_TRUE(Blinks()) << kind;
    }
}

TEST_F(CursorInViewTest, TypingEndsTheFlingOfThePage) {
    for (const Kind kind : KINDS) {
        for (const bool typed : {false, true}) {
            SCOPED_TRACE(testing::Message() << kind << typed);
            Show(kind);
            Fling();
            ASSERT_TRUE(IsCursorInView()) << CursorTop();
            if (typed) {
                Write(u"A");
            }
            // Without the letter, the fling moves the field out of view.
            DrawForASecond();
            EXPECT_EQ(IsCursorInView(), typed) << CursorTop();
        }
    }
}

TEST_F(CursorInViewTest, HeightChangeDoesNotEndScrollViewFling) {
    for (const Kind kind : {SCROLL_VIEW, NESTED_SCROLL_VIEW, SCROLL_VIEW_IN_ANOTHER}) {
        Show(kind);
        Fling();
        scroller_->SetHeight(190);
        Draw();
        ASSERT_TRUE(IsCursorInView()) << CursorTop();
        DrawForASecond();
        EXPECT_FALSE(IsCursorInView()) << kind << " at " << CursorTop();
    }
}

TEST_F(CursorInViewTest, PageKeysMoveByTheHeightInView) {
    for (const Kind kind : KINDS) {
        SCOPED_TRACE(kind);
        Show(kind);
        Write(std::u16string(40, u'\n'));  // empty lines, so the offset of the cursor is its line
        for (const int code : {KeyCode::PAGE_UP, KeyCode::PAGE_UP, KeyCode::PAGE_DOWN}) {
            const auto line = static_cast<int>(field_->GetCursorPosition());
            root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, code));
            const int moved = std::abs(static_cast<int>(field_->GetCursorPosition()) - line);
            // The view shows 10 lines, or fewer if the field is only partly in view.
            EXPECT_GE(moved, 5);
            EXPECT_LE(moved, 10);
            DrawForASecond();
            EXPECT_TRUE(IsCursorInView());
        }
    }
}

TEST_F(CursorInViewTest, PageKeyMovesByOneViewAfterTheFieldLeftIt) {
    for (const Kind kind : KINDS) {
        SCOPED_TRACE(kind);
        Show(kind);
        Write(std::u16string(40, u'\n'));  // empty lines, so the offset of the cursor is its line
        RectT<int> inView;
        // Turn the wheel until the field is out of view.
        for (int step = 0; step < 100 && field_->GetLocalVisibleRect(inView); ++step) {
            root_.DispatchMouseEvent(WheelAt({100, 120}, -1));
            Draw();
        }
        ASSERT_FALSE(field_->GetLocalVisibleRect(inView));
        root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, KeyCode::PAGE_UP));
        const int moved = 40 - static_cast<int>(field_->GetCursorPosition());
        // The view shows 10 lines, or fewer if the field is only partly in view.
        EXPECT_GE(moved, 5);
        EXPECT_LE(moved, 10);
    }
}

TEST_F(CursorInViewTest, KeyAfterTheWheelScrollsTheCursorBackIntoView) {
    KeyEvent key = KeyEvent::obtain(KeyEvent::KEY_DOWN, KeyCode::A);
    key.character = 'A';
    for (const Kind kind : KINDS) {
        Show(kind);
        while (IsCursorInView()) {
            root_.DispatchMouseEvent(WheelAt({100, 120}, -1));
            Draw();
        }
        root_.DispatchKeyEvent(key);
        DrawForASecond();
        EXPECT_TRUE(IsCursorInView()) << kind << " at " << CursorTop();
    }
}

TEST_F(CursorInViewTest, TypingCentresTheFieldInCentralScrollMode) {
    Show(LIST_CONTAINER);
    for (int item = 0; item < 3; ++item) {  // only a focusable item can be centred
        scroller_->GetChildAt(item)->SetFocusable(UIComponent::FOCUSABLE);
    }
    scroller_->SetCentralScrollMode(true);
    scroller_->SetHeight(160);
    DrawForASecond();
    for (const int offset : {-100, 200}) {
        Scroll(offset);
        ASSERT_FALSE(IsCursorInView());
        Write(u"A");
        DrawForASecond();
        EXPECT_EQ(field_->GetTop() + field_->GetHeight() / 2, 160 / 2) << offset;
    }
    Write(std::u16string(15, u'\n'));
    EXPECT_TRUE(IsCursorInView()) << CursorTop();
}

TEST_F(CursorInViewTest, ScrollByApplicationStaysWhenTheHeightChanges) {
    for (const Kind kind : KINDS) {
        for (const bool smoothly : {false, true}) {
            for (const bool resizesFirst : {false, true}) {
                SCOPED_TRACE(testing::Message()
                             << kind << (smoothly ? " smoothly" : " at once")
                             << (resizesFirst ? " after the change" : " before the change"));
                Show(kind);
                Write(std::u16string(8, u'\n'));
                ASSERT_FALSE(IsAtStart());
                // The height changes just before the application scrolls, or just after that.
                if (resizesFirst) {
                    scroller_->SetHeight(160);
                    GoToStart(smoothly);
                } else {
                    GoToStart(smoothly);
                    scroller_->SetHeight(160);
                }
                DrawForASecond();
                EXPECT_TRUE(IsAtStart());
                EXPECT_FALSE(IsCursorInView()) << CursorTop();
                Write(u"A");
                EXPECT_TRUE(IsCursorInView()) << CursorTop();
            }
        }
    }
}

TEST_F(CursorInViewTest, HeightChangeDoesNotScrollToHalfHiddenCursor) {
    // A list component is left out: when it shrinks, it keeps the whole field in view.
    for (const Kind kind : {SCROLL_VIEW, SCROLL_VIEW_IN_ANOTHER, LIST_CONTAINER}) {
        for (const bool fieldIsHigherThanView : {false, true}) {
            for (const bool resizesFirst : {false, true}) {
                SCOPED_TRACE(testing::Message() << kind << fieldIsHigherThanView << resizesFirst);
                Show(kind);
                if (fieldIsHigherThanView) {
                    Write(std::u16string(8, u'\n'));
                    field_->SetSelectText(4, 4);  // puts the cursor on the fifth of nine lines
                } else {
                    scroller_->ScrollBy(0, 70);
                }
                DrawForASecond();
                const int oldTop = CursorTop();
                ASSERT_TRUE(IsCursorInView());
                // The application scrolls back by 30 pixels, so the cursor comes to lie 30 pixels
                // lower. With the new height, only the upper 10 of its 20 pixels are in view.
                const int newHeight = oldTop + 30 + 10;
                if (resizesFirst) {
                    scroller_->SetHeight(newHeight);
                    scroller_->ScrollBy(0, -30);
                } else {
                    scroller_->ScrollBy(0, -30);
                    scroller_->SetHeight(newHeight);
                }
                DrawForASecond();
                EXPECT_EQ(CursorTop(), oldTop + 30);
            }
        }
    }
}

TEST_F(CursorInViewTest, SetTextAndAppendDoNotScrollToTheCursor) {
    for (const Kind kind : KINDS) {
        SCOPED_TRACE(kind);
        Show(kind);
        Write(std::u16string(8, u'\n'));
        Scroll(-300);
        ASSERT_FALSE(IsCursorInView());
        const int place = field_->GetLocationOnScreen().y;
        field_->SetText(LinesOf(u'B', 9));
        field_->SetSelectText(17, 17);  // the end of the text
        DrawForASecond();
        EXPECT_EQ(field_->GetLocationOnScreen().y, place);
        field_->Append(u"B");
        DrawForASecond();
        EXPECT_EQ(field_->GetLocationOnScreen().y, place);
        // Unlike these calls, an edit at the cursor scrolls.
        field_->Delete(1, /*backward=*/true, UIText::AT_CURSOR);
        DrawForASecond();
        EXPECT_TRUE(IsCursorInView()) << CursorTop();
    }
}

TEST_F(CursorInViewTest, PageFollowsCursorAfterApplicationScrollsInnerStrip) {
    for (const bool smoothly : {false, true}) {
        SCOPED_TRACE(smoothly);
        // The strip scrolls sideways, and has three fields next to each other. The page around it
        // scrolls up and down.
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
        DrawForASecond();
        row.GetChildAt(1)->RequestFocus();
        DrawForASecond();
        // The application scrolls the strip, and then the keyboard covers half of the page.
        smoothly ? strip.SmoothScrollXTo(20) : strip.ScrollTo(20, 0);
        page.SetHeight(100);
        DrawForASecond();
        EXPECT_EQ(strip.GetScrollX(), 20);
        EXPECT_EQ(page.GetScrollY(), 90);  // the end of the field, 170 + 20, is just in view
        root_.RemoveComponent(&page);
    }
}

TEST_F(CursorInViewTest, ArrowKeyScrollsAnEmptyFieldBackIntoView) {
    for (const std::u16string hint : {u"", u"Remark"}) {
        Show(SCROLL_VIEW);
        field_->SetHint(hint);
        DrawForASecond();
        Scroll(300);
        ASSERT_FALSE(IsCursorInView());
        root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, KeyCode::DPAD_LEFT));
        DrawForASecond();
        EXPECT_TRUE(IsCursorInView()) << !hint.empty() << " at " << CursorTop();
    }
}

TEST_F(CursorInViewTest, HeaderOpensWhileTheFieldBelowHasFocus) {
    // A header lies above a page with the field. The scroll to the focused field closes the header.
    // Then the application opens the header again, step by step.
    for (const bool editable : {true, false}) {
        MakeField();
        field_->SetEditable(editable);
        auto& coordinator = Make<UINestedScrollCoordinator>();
        UIComponent& header = MakeTile(80);
        auto& view = Make<UINestedScrollView>();
        auto& page = Make<UIDirectionalLayout>();
        page.AddComponent(&MakeTile(300));
        page.AddComponent(field_);
        view.AddComponent(&page, MATCH_PARENT, MATCH_CONTENT);
        coordinator.AddComponent(&header);
        coordinator.AddComponent(&view, MATCH_PARENT, MATCH_PARENT);
        Place(root_, coordinator, {0, 0, 200, 200});
        DrawForASecond();
        field_->RequestFocus();
        DrawForASecond();
        ASSERT_TRUE(field_->IsFocused());
        ASSERT_EQ(header.GetHeight(), 0);

        for (int scrollY = 70; scrollY >= 0; scrollY -= 10) {
            coordinator.ScrollTo(0, scrollY);
            Draw();
        }
        EXPECT_EQ(header.GetHeight(), 80) << editable;
        EXPECT_TRUE(view.GetRectOnScreen().Contains(field_->GetRectOnScreen())) << editable;
        root_.RemoveComponent(&coordinator);
    }
}

TEST_F(CursorInViewTest, ChangingASelectableTextDoesNotScroll) {
    Show(SCROLL_VIEW);
    field_->SetEditable(false);  // the text stays selectable
    field_->SetText(u"A\nA\nA");
    DrawForASecond();
    Scroll(300);
    const int place = CursorTop();
    ASSERT_FALSE(IsCursorInView());
    field_->SetText(u"B\nB\nB");
    DrawForASecond();
    field_->Append(u"B");
    DrawForASecond();
    EXPECT_TRUE(field_->IsFocused());
    EXPECT_EQ(CursorTop(), place);
}

TEST_F(CursorInViewTest, FocusScrollsToTheCursorOfALongText) {
    for (const Kind kind : KINDS) {
        SCOPED_TRACE(kind);
        Show(kind);
        field_->SetText(LinesOf(u'A', 19));
        // The end of the text, a line near its middle, and its start.
        for (const int cursor : {37, 20, 0}) {
            field_->SetSelectText(cursor, cursor);
            field_->ClearFocus();
            DrawForASecond();
            Scroll(-1000);
            field_->RequestFocus();
            DrawForASecond();
            EXPECT_TRUE(IsCursorInView()) << cursor << " at " << CursorTop();
        }
    }
}

TEST_F(CursorInViewTest, ScrollByApplicationWinsOverEarlierFocusRequest) {
    for (const Kind kind : KINDS) {
        SCOPED_TRACE(kind);
        Show(kind);
        Write(std::u16string(8, u'\n'));
        field_->ClearFocus();
        DrawForASecond();
        field_->SetText(LinesOf(u'A', 10));
        field_->SetSelectText(19, 19);  // the end of the text
        field_->RequestFocus();
        GoToStart(/*smoothly=*/false);
        DrawForASecond();
        EXPECT_TRUE(field_->IsFocused());
        EXPECT_TRUE(IsAtStart());
    }
}

TEST_F(CursorInViewTest, TapIntoALongTextDoesNotScroll) {
    TouchPlayer touch(Window());
    for (const Kind kind : {SCROLL_VIEW, LIST_CONTAINER, LIST_COMPONENT}) {
        SCOPED_TRACE(kind);
        Show(kind);
        field_->SetText(LinesOf(u'A', 20));
        DrawForASecond();
        Window().SetTouchMode(true);
        field_->ClearFocus();
        for (const int scroll : {200, 180}) {  // the text fills the view, and then only a part
            Scroll(scroll);
            const int place = field_->GetLocationOnScreen().y;
            touch.Tap({50, 70});
            DrawForASecond();
            EXPECT_TRUE(field_->IsFocused());
            EXPECT_EQ(field_->GetLocationOnScreen().y, place);
            EXPECT_TRUE(IsCursorInView());
            field_->ClearFocus();
        }
        Window().SetTouchMode(false);
    }
}

TEST_F(CursorInViewTest, ScrollersFollowArrowKeysThroughAHighField) {
    for (const Kind kind : KINDS) {
        SCOPED_TRACE(kind);
        Show(kind);
        field_->SetText(LinesOf(u'A', 15));
        DrawForASecond();
        for (const int32_t key : {KeyCode::DPAD_DOWN, KeyCode::DPAD_UP}) {
            for (int i = 0; i < 14; ++i) {  // from the first of 15 lines to the last, and back
                root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, key));
                Draw();
                Draw();
                ASSERT_TRUE(IsCursorInView()) << i << ": " << CursorTop();
                ASSERT_TRUE(IsCursorDrawn()) << i;
            }
        }
    }
}

TEST_F(CursorInViewTest, ScrollViewFollowsArrowKeysAlongAWideLine) {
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
            ASSERT_TRUE(IsCursorDrawn()) << i;
        }
    }
}

}  // namespace
}  // namespace KIVO::QOR
