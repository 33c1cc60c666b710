// A component that gets the focus is scrolled into view by all scrollers around it.
#include <array>
#include <chrono>
#include <cmath>
#include <tuple>

#include "qor/animation/ui_component_transition.h"
#include "qor/event/key_codes.h"
#include "qor/event/key_event.h"
#include "qor/event/unified_event.h"
#include "qor/layout/ui_directional_layout.h"
#include "qor/layout/ui_directional_layout_manager.h"
#include "qor/list/layout/ui_list_linear_layout_manager.h"
#include "qor/list/ui_list_component.h"
#include "qor/widget/data/ui_list_container.h"
#include "qor/widget/scroll/scroll_points.h"
#include "qor/widget/scroll/ui_nested_scroll_coordinator.h"
#include "qor/widget/scroll/ui_nested_scroll_view.h"
#include "testing/drag_infos.h"
#include "testing/input_fixture.h"
#include "testing/list_items.h"

namespace KIVO::QOR {
namespace {

using Point = Vector2<int>;

/// Provides `count` rows of 50. Each can have the focus.
struct PlainRows : UIBaseItemProvider {
    // Creates all rows at once. GetComponent hands out pointers into the vector, so it must not
    // grow or shrink while a list uses it.
    explicit PlainRows(size_t count) : count(count), rows(count) {
        for (UIComponentContainer& row : rows) {
            row.SetWidth(MATCH_PARENT);
            row.SetHeight(50);
            row.SetFocusableInTouchMode(true);
        }
    }
    // Reads the field and not the size of the vector, so a test can change the number of items
    // later while the rows themselves stay where they are.
    size_t GetCount() const override { return count; }
    void* GetItem(size_t) const override { return nullptr; }
    size_t GetItemId(size_t position) const override { return position; }
    // Ignores the component offered for reuse. A position always gives the same object, so tests
    // can hold on to `rows[i]` and ask it for its focus and its place.
    UIComponent* GetComponent(size_t position, UIComponent*, UIComponentContainer*) override {
        return &rows[position];
    }

    size_t count;
    std::vector<UIComponentContainer> rows;
};

// Gives the tests their helpers: controls that can have the focus, keys, and a check whether a
// component can be seen. Most tests build a view, give the focus to a control, press keys and
// compare rectangles on the screen.
class FocusInView : public InputFixture {
protected:
    // Keys move the focus here, so the tests begin outside touch mode. A test that turns touch
    // mode on and goes on with keys has to turn it off again.
    FocusInView() { Window().SetTouchMode(false); }

    // The control can have the focus in touch mode as well, so a test may switch the mode or tap
    // without losing this ability. `rect` is the place within `parent`.
    UIComponent& AddControl(UIComponentContainer& parent, const RectT<int>& rect) {
        UIComponent& control = Add(parent, rect);
        control.SetClickable(true);
        control.SetFocusableInTouchMode(true);
        return control;
    }
    /// Returns whether the key has an effect.
    bool Press(int32_t key) {
        // Waits until everything is at rest before it returns, so checks after Press see the final
        // scroll position. Tests about a scroll that still runs call DispatchKeyEvent themselves
        // and draw single frames.
        const bool isUsed = root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, key));
        RunUntilIdle();
        return isUsed;
    }
    /// Returns whether all of the component is within the view on the screen.
    static bool IsIn(const UIComponent& view, const UIComponent& component) {
        const RectT<int> viewRect = view.GetRectOnScreen();
        const RectT<int> rect = component.GetRectOnScreen();
        // A component without a parent or with an empty rectangle counts as out of view, whatever
        // place it reports. Only the given view is compared, so nested views need one call for
        // each of them.
        return component.GetParent() != nullptr && !rect.IsEmpty() && viewRect.Contains(rect);
    }
};

TEST_F(FocusInView, FocusedControlComesIntoViewDespitePaddings) {
    // The second control lies first below and then beside the first one, so that the same steps
    // test vertical and horizontal scrolling.
    for (const Point& placeOfSecond : {Point(0, 500), Point(500, 0)}) {
        UIScrollView& view = Add<UIScrollView>(root_, {0, 0, 200, 200});
        view.SetPadding(10, 10, 10, 10);
        // The controls lie in three containers, one in the other, which all have paddings.
        UIComponentContainer* parent = &view;
        for (int depth = 0; depth < 3; ++depth) {
            parent = &Add<UIComponentContainer>(
                *parent, {0, 0, placeOfSecond.x + 500, placeOfSecond.y + 500});
            // On each side the paddings add up to 10 + 3 * 60 = 190, almost the whole view of 200.
            // A scroll target that ignored the containers in between would be far off.
            parent->SetPadding(60, 60, 60, 60);
        }
        UIComponent& first = AddControl(*parent, {0, 0, 50, 50});
        UIComponent& second = AddControl(*parent, {placeOfSecond.x, placeOfSecond.y, 50, 50});
        RunUntilIdle();
        ASSERT_TRUE(first.RequestFocus());
        // There are just two controls, so the second Tab wraps round to the first one. The view
        // has to scroll forward and then back.
        for (const UIComponent* next : {&second, &first}) {
            Press(KeyCode::TAB);
            EXPECT_TRUE(next->IsFocused());
            EXPECT_TRUE(IsIn(view, *next));
        }
        root_.RemoveComponent(&view);
    }
}

// Checks that one change of focus moves several views: the inner one to the control, and the outer
// one to the visible part of the inner one.
TEST_F(FocusInView, NestedViewsAllScrollToFocus) {
    UIScrollView& outer = Add<UIScrollView>(root_, {0, 0, 200, 200});
    auto& outerPage = Add<UIComponentContainer>(outer, {0, 0, 200, 2000});
    UIComponent& first = AddControl(outerPage, {0, 0, 50, 50});
    UIScrollView& inner = Add<UIScrollView>(outerPage, {0, 600, 200, 100});
    auto& innerPage = Add<UIComponentContainer>(inner, {0, 0, 1000, 1000});
    // The inner view shows 200 x 100 pixels, so it has to scroll by at least 650 on both axes: 800
    // + 50 - 200 along x, and 700 + 50 - 100 along y.
    UIComponent& second = AddControl(innerPage, {800, 700, 50, 50});
    UIComponent& last = AddControl(outerPage, {0, 1500, 50, 50});
    RunUntilIdle();
    ASSERT_TRUE(first.RequestFocus());
    // The focus enters the inner view, leaves it again towards the end of the outer page, and
    // wraps round to the start.
    for (const UIComponent* next : {&second, &last, &first}) {
        Press(KeyCode::TAB);
        EXPECT_TRUE(next->IsFocused());
        EXPECT_TRUE(IsIn(outer, *next));
        // The inner view is compared for `second` alone, since the two other controls lie outside
        // it.
        EXPECT_TRUE(next != &second || IsIn(inner, second));
    }
}

// Simulates a key that repeats faster than the view can settle. The focus moves through half of
// the 100 controls in each direction, and the view has to keep up.
TEST_F(FocusInView, HeldArrowKeepsFocusInView) {
    UIScrollView& view = Add<UIScrollView>(root_, {0, 0, 200, 200});
    auto& page = Add<UIComponentContainer>(view, {0, 0, 200, 5000});
    for (int i = 0; i < 100; ++i) {
        AddControl(page, {0, i * 50, 200, 50});
    }
    RunUntilIdle();
    for (const auto& [key, first] : {std::pair{KeyCode::DPAD_DOWN, 0}, {KeyCode::DPAD_UP, 99}}) {
        // Down starts at the first control and Up at the last one, so 50 keys find a next control
        // each time.
        ASSERT_TRUE(page.GetChildAt(first)->RequestFocus());
        RunUntilIdle();
        // Each key comes two frames after the last one, while the view still scrolls.
        for (int i = 0; i < 50; ++i) {
            // Dispatched directly, because Press would wait for the scroll to end and so hide a
            // view that falls behind.
            root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, key));
            for (int frame = 0; frame < 2; ++frame) {
                Tick(std::chrono::milliseconds(16));
            }
            const UIComponent& focused = *root_.FindFocus();
            // While the view scrolls, the control may be partly cut off, so an overlap is enough.
            // Only after the last key does it have to be wholly in view.
            EXPECT_TRUE(view.GetRectOnScreen().Overlaps(focused.GetRectOnScreen())) << i;
        }
        RunUntilIdle();
        EXPECT_TRUE(IsIn(view, *root_.FindFocus()));
    }
}

// Goes through 50 combinations of pace, number of keys and height. The header gives up its height
// while the view below scrolls, so a target computed from the old height of the view would be
// wrong at the end.
TEST_F(FocusInView, TabAtAnyPaceEndsInViewBelowShrinkingHeader) {
    // With 0 frames all keys arrive before anything is drawn. With 60 frames of 16 ms, almost a
    // second passes between two keys.
    for (const int framesPerKey : {0, 1, 2, 5, 60}) {
        for (const int keys : {1, 2, 3, 5, 12}) {
            // 120 is what the header of 80 leaves of the coordinator's 200. With MATCH_PARENT the
            // view takes its height from the coordinator.
            for (const int viewHeight : {MATCH_PARENT, 120}) {
                SCOPED_TRACE(testing::Message() << keys << " keys, " << framesPerKey
                                                << " frames each, " << viewHeight);
                auto& coordinator = Add<UINestedScrollCoordinator>(root_, {0, 0, 200, 200});
                Add(coordinator, {0, 0, 200, 80});  // the header
                auto& view = Add<UINestedScrollView>(coordinator, {0, 0, 200, viewHeight});
                auto& page = Add<UIComponentContainer>(view, {0, 0, 500, 1000});
                for (int i = 0; i < 20; ++i) {  // at the left and the right edge by turns
                    // The odd controls begin at 300 in a page of 500, and the view is 200 wide. So
                    // each Tab asks for a scroll along both axes: 300 sideways and one row down.
                    AddControl(page, {i % 2 * 300, i * 50, 200, 50});
                }
                RunUntilIdle();
                ASSERT_TRUE(page.GetChildAt(0)->RequestFocus());
                RunUntilIdle();
                for (int i = 0; i < keys; ++i) {
                    root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, KeyCode::TAB));
                    for (int frame = 0; frame < framesPerKey; ++frame) {
                        Tick(std::chrono::milliseconds(16));
                    }
                }
                RunUntilIdle();
                // The focus began at child 0 and moves on by one child with each Tab, whether or
                // not the scroll for the one before has ended.
                EXPECT_TRUE(page.GetChildAt(keys)->IsFocused());
                EXPECT_TRUE(IsIn(view, *page.GetChildAt(keys)));
                root_.RemoveComponent(&coordinator);
            }
        }
    }
}

// Walks down until the header has collapsed, and then checks that the keys still find the controls
// in it and that it opens for them.
TEST_F(FocusInView, KeysLeadBackIntoCollapsedHeader) {
    auto& coordinator = Add<UINestedScrollCoordinator>(root_, {0, 0, 200, 200});
    auto& header = Add<UIComponentContainer>(coordinator, {0, 0, 200, 80});
    auto& view = Add<UINestedScrollView>(coordinator, {0, 0, 200, MATCH_PARENT});
    auto& page = Add<UIComponentContainer>(view, {0, 0, 200, 500});
    // The first two controls lie in the header, and the others in the page.
    std::vector<UIComponent*> controls;
    for (int i = 0; i < 12; ++i) {
        // The header of 80 holds two controls of 40, and the page of 500 holds ten of 50. Control
        // 2 is the first in the page, at 0, and control 11 ends exactly at 500.
        controls.push_back(i < 2 ? &AddControl(header, {0, i * 40, 200, 40})
                                 : &AddControl(page, {0, (i - 2) * 50, 200, 50}));
    }
    RunUntilIdle();
    // The first round leaves the header open again, as its last check demands, so the second one
    // starts under the same conditions.
    for (const int32_t back : {KeyCode::DPAD_UP, KeyCode::TAB}) {
        ASSERT_TRUE(controls[0]->RequestFocus());
        for (size_t i = 1; i < controls.size(); ++i) {
            Press(KeyCode::DPAD_DOWN);
            EXPECT_TRUE(controls[i]->IsFocused() && IsIn(coordinator, *controls[i])) << i;
        }
        // The scrolling to the lower controls has used up the header, so from here on its two
        // controls have no visible place.
        EXPECT_EQ(header.GetHeight(), 0);

        // Up leads back from control to control, and Tab from the last one to the first.
        for (int i = 0; i < 20 && !controls[0]->IsFocused(); ++i) {
            Press(back);
            EXPECT_TRUE(IsIn(coordinator, *root_.FindFocus())) << i;
        }
        EXPECT_TRUE(controls[0]->IsFocused());
        EXPECT_EQ(header.GetHeight(), 80);
    }
}

// Checks the search for a control when none has the focus: Up has to open the collapsed header
// above the page, and not pick a hidden control of the neighbouring view.
TEST_F(FocusInView, UpOpensCollapsedHeaderAfterFocusIsLost) {
    // The control in `other` lies above too, but out of view. Up must not lead there.
    auto& other = Add<UIScrollView>(root_, {0, 0, 100, 200});
    auto& otherPage = Add<UIComponentContainer>(other, {0, 0, 100, 500});
    AddControl(otherPage, {0, 0, 100, 50});
    auto& coordinator = Add<UINestedScrollCoordinator>(root_, {100, 0, 100, 200});
    auto& header = Add<UIComponentContainer>(coordinator, {0, 0, 100, 80});
    AddControl(header, {0, 20, 100, 20});
    auto& view = Add<UINestedScrollView>(coordinator, {0, 0, 100, MATCH_PARENT});
    auto& page = Add<UIComponentContainer>(view, {0, 0, 100, 500});
    UIComponent& control = AddControl(page, {0, 0, 100, 50});
    RunUntilIdle();
    // Moves the control in `other` from 0 to -300 on the screen. 300 is also the end of that page
    // of 500 in its view of 200.
    other.ScrollTo(0, 300);
    // Scrolls by the whole height of the header, which collapses it and leaves the page at its
    // start.
    coordinator.ScrollTo(0, 80);
    RunUntilIdle();
    ASSERT_TRUE(control.RequestFocus());
    // An invisible control can't keep the focus, so the next key has no focused control to start
    // from.
    control.SetVisibility(UIComponent::INVISIBLE);
    Press(KeyCode::DPAD_UP);
    // The focus lies on the control within the header, so the test asks HasFocus, which includes
    // descendants, and not IsFocused.
    EXPECT_TRUE(header.HasFocus());
    EXPECT_EQ(header.GetHeight(), 80);
}

// Goes backwards from a control near the end of a long row into a scroll view above it. Both the
// outer and the inner view have to scroll, with a scroll view as well as a list on the outside.
TEST_F(FocusInView, LastControlOfNestedViewComesIntoViewAboveLongText) {
    for (const bool isInList : {false, true}) {
        // The first row holds a scroll view. The second one is long, with a control near its end.
        auto& rows = Make<PlainRows>(2);
        rows.rows[0].SetHeight(150);
        // Together the rows are 150 + 850 = 1000 long, five times the outer view, so the first row
        // is out of view when the outer view is at its end.
        rows.rows[1].SetHeight(850);
        UIComponentContainer* outer = nullptr;
        if (isInList) {
            auto& list = Add<UIListContainer>(root_, {0, 0, 200, 200});
            list.SetLayoutManager(&Make<UIDirectionalLayoutManager>());
            list.SetProvider(&rows);
            outer = &list;
        } else {
            outer = &Add<UIScrollView>(root_, {0, 0, 200, 200});
            auto& page = Add<UIDirectionalLayout>(*outer, {0, 0, 200, 1000});
            // Here the rows are children of a plain layout, while the list gets them from the
            // provider. The place of the controls is the same in both cases.
            page.AddComponent(&rows.rows[0]);
            page.AddComponent(&rows.rows[1]);
        }
        auto& inner = Add<UIScrollView>(rows.rows[0], {0, 0, 200, 150});
        auto& innerPage = Add<UIComponentContainer>(inner, {0, 0, 200, 450});
        AddControl(innerPage, {0, 0, 50, 50});
        // The control ends at 350 and the inner view is 150 high, so the inner view has to scroll
        // by at least 200 to show it.
        const UIComponent& last = AddControl(innerPage, {0, 300, 50, 50});
        Add(innerPage, {0, 350, 200, 100});  // so that the last control is not at the end
        UIComponent& below = AddControl(rows.rows[1], {0, 750, 50, 50});
        // PlainRows makes its rows focusable. Without these two lines, the focus could stop at a
        // row instead of going from control to control.
        rows.rows[0].SetFocusable(0);
        rows.rows[1].SetFocusable(0);
        RunUntilIdle();
        // The content of 1000 in a view of 200 ends at the scroll position 800. There `below`,
        // which begins at 150 + 750 = 900, is in view.
        outer->ScrollBy(0, 1000);  // to the end
        RunUntilIdle();
        ASSERT_TRUE(below.RequestFocus());

        // The flag is static and outlives this test, so it is set for a single key and cleared
        // right after it. With Shift, Tab goes backwards.
        UnifiedEvent::isShiftPressed_ = true;
        Press(KeyCode::TAB);
        UnifiedEvent::isShiftPressed_ = false;
        EXPECT_TRUE(last.IsFocused() && IsIn(*outer, last)) << isInList;
        root_.RemoveComponent(outer);
    }
}

// The list lies wholly in view, so showing its rows is a matter for the list alone. The page
// around it must not move although it could.
TEST_F(FocusInView, ArrowsInFullyVisibleListDoNotScrollPage) {
    auto& view = Add<UIScrollView>(root_, {0, 0, 200, 200});
    auto& page = Add<UIComponentContainer>(view, {0, 0, 200, 300});
    auto& list = Add<UIListContainer>(page, {0, 50, 200, 120});
    // Extends the page to 300 in a view of 200. The page can therefore scroll by 100, and a wrong
    // scroll would show up in GetScrollY.
    Add(page, {0, 170, 200, 130});
    auto& rows = Make<PlainRows>(30);
    list.SetLayoutManager(&Make<UIDirectionalLayoutManager>());
    list.SetProvider(&rows);
    RunUntilIdle();
    ASSERT_TRUE(rows.rows[0].RequestFocus());
    for (const int32_t key : {KeyCode::DPAD_DOWN, KeyCode::DPAD_UP}) {
        // Seven rows are 350 pixels, far more than the 120 of the list, so the list has to scroll
        // in both directions during the test.
        for (int i = 0; i < 7; ++i) {
            Press(key);
            EXPECT_EQ(view.GetScrollY(), 0) << key << " " << i;
        }
    }
}

// Checks that the focused control follows each change of size, whether the first scroll to it has
// not begun, is running or is over.
TEST_F(FocusInView, FocusedControlStaysInViewWhenViewIsResized) {
    for (const bool rtl : {false, true}) {
        // With 0 frames the size changes before anything is drawn, with 3 in the middle of the
        // scroll, and with 100 after about 1.6 seconds.
        for (const int framesBefore : {0, 3, 100}) {  // frames of the scroll to the focus
            SCOPED_TRACE(testing::Message() << rtl << " after " << framesBefore);
            auto& view = Add<UIScrollView>(root_, {0, 0, 200, 200});
            view.SetLayoutDirection(rtl ? LAYOUT_DIRECTION_RTL : LAYOUT_DIRECTION_LTR);
            auto& page = Add<UIComponentContainer>(view, {0, 0, 500, 500});
            AddControl(page, {0, 0, 50, 50});
            // Lies in the corner of the page, from 450 to 500 on both axes, so a view that stays
            // at the top can't show it.
            UIComponent& last = AddControl(page, {450, 450, 50, 50});
            RunUntilIdle();
            ASSERT_TRUE(last.RequestFocus());
            for (int frame = 0; frame < framesBefore; ++frame) {
                Tick(std::chrono::milliseconds(16));
            }
            // Shrinks the view twice and then lets it grow. At 60 there are just 10 pixels to
            // spare around the control of 50.
            for (const int size : {150, 60, 120}) {
                view.SetWidth(size);
                view.SetHeight(size);
                RunUntilIdle();
                EXPECT_TRUE(IsIn(view, last)) << size;
            }
            root_.RemoveComponent(&view);
        }
    }
}

// With a single control, Tab has nowhere else to lead. It still has to bring the control back if
// something else has scrolled it out of view.
TEST_F(FocusInView, TabShowsOnlyControlAgain) {
    UIScrollView& view = Add<UIScrollView>(root_, {0, 0, 200, 200});
    auto& page = Add<UIComponentContainer>(view, {0, 0, 200, 2000});
    UIComponent& control = AddControl(page, {0, 1900, 50, 50});
    RunUntilIdle();
    ASSERT_TRUE(control.RequestFocus());
    RunUntilIdle();
    view.ScrollTo(0, 0);
    RunUntilIdle();
    // A page that is disabled stays where it is.
    for (const bool isEnabled : {false, true}) {
        control.SetEnabled(isEnabled);
        ASSERT_FALSE(IsIn(view, control));
        // While the control is disabled, the key must be reported as unused as well as leave the
        // page in place.
        EXPECT_EQ(Press(KeyCode::TAB), isEnabled);
        EXPECT_TRUE(control.IsFocused());
        EXPECT_EQ(IsIn(view, control), isEnabled);
    }
}

// A scroll by the application counts for more than the focus. After it, a resize must not bring
// the control back, although a resize alone would.
TEST_F(FocusInView, FocusedControlStaysOutOfViewAfterApplicationScrolls) {
    for (const bool rtl : {false, true}) {
        SCOPED_TRACE(rtl);
        auto& view = Add<UIScrollView>(root_, {0, 0, 120, 120});
        view.SetLayoutDirection(rtl ? LAYOUT_DIRECTION_RTL : LAYOUT_DIRECTION_LTR);
        auto& page = Add<UIComponentContainer>(view, {0, 0, 500, 500});
        UIComponent& control = AddControl(page, {450, 450, 50, 50});
        RunUntilIdle();
        ASSERT_TRUE(control.RequestFocus());
        RunUntilIdle();
        view.SetHeight(100);              // alone, this would keep the control in view
        // From right to left, the start of the page is at the largest scroll position. 500 lies
        // beyond it, since the page of 500 in a view of 120 can scroll by 380. The control is out
        // of view in both directions because of its y of 450.
        view.ScrollTo(rtl ? 500 : 0, 0);  // back to the start of the page
        RunUntilIdle();
        EXPECT_FALSE(IsIn(view, control));
        const Point scroll = ScrollOf(view);
        // Resizes once more, now without a scroll by the application. The view has to remember
        // that the focus no longer holds it.
        view.SetHeight(90);
        RunUntilIdle();
        EXPECT_EQ(ScrollOf(view), scroll);
        root_.RemoveComponent(&view);
    }
}

/// A column or a row in a view of 200: a message that is empty at first, and ten controls of 50.
class FocusInPage : public FocusInView {
protected:
    /// Adds a new view with its message and its controls.
    void Show(bool vertical = true, bool rtl = false) {
        axis_ = LayoutAxis(vertical);
        view_ = &Add<UIScrollView>(root_, {0, 0, 200, 200});
        view_->SetLayoutDirection(rtl ? LAYOUT_DIRECTION_RTL : LAYOUT_DIRECTION_LTR);
        page_ = &Make<UIDirectionalLayout>();
        page_->SetOrientation(vertical ? UILayoutManager::VERTICAL : UILayoutManager::HORIZONTAL);
        // The message is child 0, so the controls are the children 1 to 10. This is why Focus and
        // the tests count them from 1.
        message_ = &Add(*page_, {0, 0, 50, 50});
        SetMessage(0);
        for (int i = 0; i < 10; ++i) {
            AddControl(*page_, {0, 0, 50, 50});
        }
        // The page is as long as its content along the axis, so it grows with the message, and it
        // fills the view across the axis.
        const Point size = axis_.Join(MATCH_CONTENT, MATCH_PARENT);
        view_->AddComponent(page_, size.x, size.y);
        RunUntilIdle();
    }
    void SetMessage(int length) {
        axis_.IsVertical() ? message_->SetHeight(length) : message_->SetWidth(length);
        // Hidden and not just of length 0, so that an empty message takes no part in the layout.
        // Without a message, control n lies from (n - 1) * 50 to n * 50.
        message_->SetVisibility(length > 0 ? UIComponent::VISIBLE : UIComponent::HIDDEN);
    }
    /// Adds a list above the control with this number.
    UIListContainer& AddList(PlainRows& rows, int height, int number) {
        auto& list = Make<UIListContainer>();
        list.SetLayoutManager(&Make<UIDirectionalLayoutManager>());
        list.SetProvider(&rows);
        list.SetWidth(50);
        list.SetHeight(height);
        // The index puts the list where this control was, and the control and those after it move
        // on by one. With 7, the list begins behind six controls, at 300, and child 7 is now the
        // list.
        page_->AddComponent(&list, number);
        RunUntilIdle();
        return list;
    }
    /// Gives the focus to a control. They count from 1.
    UIComponent& Focus(int number) {
        UIComponent& control = *page_->GetChildAt(number);
        EXPECT_TRUE(control.RequestFocus());
        // Lets the scroll to the control end, so that callers can compare its place at once.
        RunUntilIdle();
        return control;
    }

    LayoutAxis axis_ = Y_AXIS;
    UIScrollView* view_ = nullptr;
    UIDirectionalLayout* page_ = nullptr;
    UIComponent* message_ = nullptr;
};

// The message lies before the focused control, so each change of its length moves the control
// within the page. The view has to make up for that in the same frame.
TEST_F(FocusInPage, FocusedControlStaysInPlaceWhileMessageGrowsOrShrinks) {
    // Coming from `before`, the view scrolls until `focused` is at its bottom edge (7) or at its
    // top edge (4).
    const struct {
        // Sets the direction from which the view comes. From control 1, control 7 ends at 350 and
        // the view stops at 150. From control 10, with a message of 200, control 4 begins at 350
        // and the view stops there.
        int before;
        int focused;
        int message;  // its length at first
        int step;     // by which the message grows with each frame
    } cases[] = {{1, 7, 0, 20}, {10, 4, 200, -20}, {1, 7, 0, 200}, {10, 4, 200, -200}};
    for (const bool vertical : {true, false}) {
        for (const bool rtl : {false, true}) {
            for (const auto& c : cases) {
                SCOPED_TRACE(testing::Message() << vertical << rtl << " by " << c.step);
                Show(vertical, rtl);
                SetMessage(c.message);
                RunUntilIdle();
                Focus(c.before);
                const UIComponent& focused = Focus(c.focused);
                const RectT<int> place = focused.GetRectOnScreen();
                // Steps of 20 give eleven lengths from 0 to 200, or back. Steps of 200 give two,
                // so the whole change comes in one frame. The first pass sets the length that the
                // message already has.
                for (int length = c.message; length >= 0 && length <= 200; length += c.step) {
                    SetMessage(length);
                    // A single frame and no waiting: a view that first let the control jump and
                    // then scrolled after it would fail here.
                    Tick();
                    EXPECT_EQ(focused.GetRectOnScreen(), place) << length;
                }
                root_.RemoveComponent(view_);
            }
        }
    }
}

// The list is as high as its rows, so a new row makes the page longer and moves the focused one
// down. The page has to follow it, not the list.
TEST_F(FocusInPage, FocusedRowStaysInViewWhenRowIsInsertedAbove) {
    // At first there is only the older of two rows. The newer one comes above it.
    struct NewestFirst : PlainRows {
        // Both rows exist from the start, but only one counts, so the later insertion needs just a
        // change of `count`.
        NewestFirst() : PlainRows(2) { count = 1; }
        // The id belongs to the row and not to its position. With one row, position 0 is row 0.
        // With two, position 0 is row 1, and row 0 has moved to position 1 as the same component.
        size_t GetItemId(size_t position) const override { return count - 1 - position; }
        UIComponent* GetComponent(size_t position, UIComponent*, UIComponentContainer*) override {
            return &rows[GetItemId(position)];
        }
    };
    for (const bool isRangeKnown : {false, true}) {
        Show();
        auto& rows = Make<NewestFirst>();
        UIListContainer& list = AddList(rows, MATCH_CONTENT, /*number=*/7);
        ASSERT_TRUE(rows.rows[0].RequestFocus());
        RunUntilIdle();
        rows.count = 2;
        // The first call tells the list where the row came in. The second one only says that
        // something changed, so the list has to find the focused row again by itself.
        isRangeKnown ? list.OnItemRangeInserted(0, 1) : list.OnChanged();
        RunUntilIdle();
        EXPECT_EQ(list.GetHeight(), 100);  // two rows
        EXPECT_TRUE(IsIn(*view_, rows.rows[0])) << isRangeKnown;
        root_.RemoveComponent(view_);
    }
}

// The list follows one control of 50, so its third row lies from 150 to 200. It just fits into the
// view at first, and the view has to scroll by 50, 100 and 140 as it shrinks.
TEST_F(FocusInPage, FocusedRowStaysInViewWhenViewShrinks) {
    Show();
    auto& rows = Make<PlainRows>(20);
    AddList(rows, MATCH_CONTENT, /*number=*/2);
    ASSERT_TRUE(rows.rows[2].RequestFocus());
    RunUntilIdle();
    for (const int height : {150, 100, 60}) {
        view_->SetHeight(height);
        RunUntilIdle();
        EXPECT_TRUE(IsIn(*view_, rows.rows[2])) << height;
    }
}

// The focused row moves because the user drags the list, not because of a layout. The page must
// let it go out of view.
TEST_F(FocusInPage, PageStaysWhileListInItIsDragged) {
    Show();
    auto& rows = Make<PlainRows>(30);
    UIListContainer& list = AddList(rows, /*height=*/200, /*number=*/7);
    // Leaves room to drag back. Afterwards the list shows its rows from 300 on, so row 7, which
    // begins at 350, is 50 below the top of the list.
    list.ScrollBy(0, 300);
    RunUntilIdle();
    UIComponent& focused = rows.rows[7];
    ASSERT_TRUE(focused.RequestFocus());
    RunUntilIdle();
    // Scrolls the page until the row is at 100.
    view_->ScrollBy(0, focused.GetRectOnScreen().y - 100);
    RunUntilIdle();
    const Point scroll = ScrollOf(*view_);
    list.HandleScrollStart({});
    // The offsets count from the start of the drag, so the last one gives the whole way of 80.
    // From 60 on, the row of 50 reaches below the view of 200, and a page that followed the focus
    // would scroll.
    for (int offset = 10; offset <= 80; offset += 10) {
        list.HandleScrollUpdate(DragUpdate({0, offset}));
        Tick();
        EXPECT_EQ(ScrollOf(*view_), scroll) << offset;
    }
    EXPECT_EQ(focused.GetRectOnScreen().y, 180);  // 100 + 80
    list.HandleScrollEnd({});
}

// A request for focus in the middle of a layout still has to lead to an animated scroll, and not
// to a jump at the end of that layout.
TEST_F(FocusInPage, PageScrollsSmoothlyToFocusSetByLayout) {
    // Gives the focus to another component each time it is laid out.
    struct Giver : UIComponentContainer {
        void OnLayout(const RectT<int>& rect) override {
            UIComponentContainer::OnLayout(rect);
            next->RequestFocus();
        }
        UIComponent* next = nullptr;
    };
    Show();
    Focus(2);
    auto& giver = Make<Giver>();
    // Set before the giver joins the page, because its OnLayout uses `next` without a check.
    giver.next = page_->GetChildAt(9);
    page_->AddComponent(&giver, 50, 50);
    // The target lies from 400 to 450, so the view has to scroll by at least 250. The 60 frames of
    // 16 ms give it almost a second.
    for (int frame = 0; frame < 60; ++frame) {
        const int before = view_->GetScrollY();
        Tick(std::chrono::milliseconds(16));
        // The view never jumps by a whole control.
        EXPECT_LT(view_->GetScrollY() - before, 50) << frame;
    }
    EXPECT_TRUE(giver.next->IsFocused());
    EXPECT_TRUE(IsIn(*view_, *giver.next));
}

// A message appears above the focused control either during the scroll to it or while a transition
// moves the components. In both cases its place on the screen has to change gradually.
TEST_F(FocusInPage, FocusedControlDoesNotJumpWhenMessageAppears) {
    for (const bool isAnimated : {false, true}) {
        SCOPED_TRACE(isAnimated);
        Show();
        UIComponent& focused = *page_->GetChildAt(10);
        ASSERT_TRUE(focused.RequestFocus());
        // Without a transition there is no wait here, so the scroll to the control still runs when
        // the message appears. With one, the view comes to rest first, and only the transition is
        // left to move things.
        if (isAnimated) {
            RunUntilIdle();
            page_->SetComponentTransition(&Make<UIComponentTransition>());
        }
        for (int frame = 0; frame < 60; ++frame) {
            const int before = focused.GetRectOnScreen().y;
            // The message is empty for the first five frames and 100 long from the sixth one on,
            // the length of two controls. A jump of that size would fail the limit of 50.
            SetMessage(frame < 5 ? 0 : 100);
            Tick(std::chrono::milliseconds(16));
            EXPECT_LT(std::abs(focused.GetRectOnScreen().y - before), 50) << frame;
        }
        EXPECT_TRUE(IsIn(*view_, focused));
        page_->SetComponentTransition(nullptr);
        root_.RemoveComponent(view_);
    }
}

// Lists what makes a page stop following its focus. After each of these, a growing message may
// push the control away, and the scroll position stays.
TEST_F(FocusInPage, PageFollowsNoFocusAfterAnotherScrollOrTap) {
    const struct {
        const char* name;
        std::function<void()> act;
    } cases[] = {
        {"a drag", [&] { view_->HandleScrollStart({}); }},
        {"a scroll together with the message",
         [&] {
             SetMessage(100);
             // Shows the page from 90 to 290. Control 7 begins at 300, or at 400 below the
             // message, so it is out of view after this scroll.
             view_->ScrollTo(0, 90);
         }},
        {"an earlier scroll",
         [&] {
             view_->ScrollTo(0, 90);
             RunUntilIdle();
         }},
        {"a tap elsewhere", [&] { Window().SetTouchMode(true); }},
    };
    for (const auto& [name, act] : cases) {
        SCOPED_TRACE(name);
        Show();
        Focus(7);
        act();
        SetMessage(100);
        // Read after the message was changed but before the next frame, so it is the position
        // before the page is laid out again.
        const Point scroll = ScrollOf(*view_);
        Draw();
        EXPECT_EQ(ScrollOf(*view_), scroll);

        // End what the case may have begun.
        view_->HandleScrollEnd({});
        // The last case turned touch mode on. The other cases need it off, as the fixture sets it.
        Window().SetTouchMode(false);
        root_.RemoveComponent(view_);
    }
}

// A control that loses the focus to an obstacle gets it back when the obstacle is gone. Until then
// the view has to treat it as if it had the focus, unless the application scrolls away from it.
TEST_F(FocusInPage, ControlThatWaitsForFocusStaysInView) {
    const struct {
        const char* name;
        std::function<void(UIComponent&, bool)> set;
    } obstacles[] = {
        {"a dialog", [&](UIComponent&, bool isThere) { page_->SetFocusBlocked(isThere); }},
        {"not focusable",
         [](UIComponent& control, bool isThere) {
             // 0 takes away the ability to have the focus, and FOCUSABLE gives it back. The
             // control stays visible meanwhile.
             control.SetFocusable(isThere ? 0u : unsigned{UIComponent::FOCUSABLE});
         }},
        {"invisible",
         [](UIComponent& control, bool isThere) {
             control.SetVisibility(isThere ? UIComponent::INVISIBLE : UIComponent::VISIBLE);
         }},
    };
    for (const auto& obstacle : obstacles) {
        for (const bool shrinks : {false, true}) {
            for (const bool isScrolledAway : {false, true}) {
                SCOPED_TRACE(testing::Message() << obstacle.name << shrinks << isScrolledAway);
                Show();
                // Control 4 lies from 150 to 200, at the bottom edge of a view that has not
                // scrolled.
                UIComponent& control = Focus(4);
                obstacle.set(control, /*isThere=*/true);
                RunUntilIdle();
                // 300 is the end of the page of 500, where the control is out of view. 0 is where
                // the view already is, so this call changes nothing and must not count as
                // scrolling away.
                view_->ScrollTo(0, isScrolledAway ? 300 : 0);
                RunUntilIdle();
                // Either the view ends at 100, above the control, or the message moves the control
                // to 250. In both cases the view has to scroll to keep it.
                shrinks ? view_->SetHeight(100) : SetMessage(100);
                RunUntilIdle();
                obstacle.set(control, /*isThere=*/false);
                RunUntilIdle();
                // The test asks for the focus just once, before the obstacle. Here it has come
                // back by itself.
                EXPECT_TRUE(control.IsFocused());
                EXPECT_EQ(IsIn(*view_, control), !isScrolledAway);
                root_.RemoveComponent(view_);
            }
        }
    }
}

// The same as for a page, but the list itself lays out its rows and scrolls. Two kinds of list
// have to behave alike.
TEST_F(FocusInView, RowThatWaitsForFocusStaysInViewWhenListShrinks) {
    // Each function adds one kind of list with 30 rows of 50 to the root and returns it as a
    // container, so the loop below doesn't depend on the kind.
    const std::function<UIComponentContainer*()> lists[] = {
        [&] {
            auto& list = Add<UIListContainer>(root_, {0, 0, 200, 200});
            list.SetLayoutManager(&Make<UIDirectionalLayoutManager>());
            list.SetProvider(&Make<PlainRows>(30));
            return &list;
        },
        [&] {
            auto& provider = Make<VectorProvider>();
            provider.itemSize = 50;
            provider.Fill(30);
            // Rows of this list can't have the focus by themselves, so they get the ability when
            // they are bound to an item.
            provider.onBind = [](ItemOwner& owner, int) {
                owner.view->SetFocusableInTouchMode(true);
            };
            auto& list = Add<UIListComponent>(root_, {0, 0, 200, 200});
            list.SetListCachedPool(&Make<HoldingPool>());
            list.SetListLayoutManager(&Make<UIListLinearLayoutManager>());
            list.SetProvider(&provider);
            return &list;
        }};
    for (const auto& addList : lists) {
        for (const bool hasDialog : {false, true}) {
            for (const int heightAtEnd : {100, 200}) {
                SCOPED_TRACE(testing::Message() << &addList - lists << hasDialog << heightAtEnd);
                UIComponentContainer& list = *addList();
                RunUntilIdle();
                // The fourth row lies from 150 to 200, the last one in view. A list that shrinks
                // to 100 and keeps its position would hide it.
                UIComponent& row = *list.GetChildAt(3);
                ASSERT_TRUE(row.RequestFocus());
                RunUntilIdle();
                // The focus is blocked either for the whole list, as by a dialog, or for this row
                // alone.
                hasDialog ? list.SetFocusBlocked(true) : row.SetFocusable(0);
                // The list shrinks, and then may grow back.
                for (const int height : {100, heightAtEnd}) {
                    list.SetHeight(height);
                    RunUntilIdle();
                }
                hasDialog ? list.SetFocusBlocked(false) : row.SetFocusable(UIComponent::FOCUSABLE);
                RunUntilIdle();
                EXPECT_TRUE(row.IsFocused() && IsIn(list, row));
                root_.RemoveComponent(&list);
            }
        }
    }
}

// The first Tab starts a long scroll, since the second control begins at 800. The next Tab comes
// two frames later and wraps round to the first control, so the view has to turn back.
TEST_F(FocusInView, SecondTabTurnsRunningScrollBack) {
    UIScrollView& view = Add<UIScrollView>(root_, {0, 0, 200, 200});
    auto& page = Add<UIComponentContainer>(view, {0, 0, 200, 1000});
    UIComponent& first = AddControl(page, {0, 100, 50, 50});
    UIComponent& second = AddControl(page, {0, 800, 50, 50});
    RunUntilIdle();
    ASSERT_TRUE(first.RequestFocus());
    for (const UIComponent* next : {&second, &first}) {
        // Dispatched directly, as Press would let the scroll end before the next key.
        root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, KeyCode::TAB));
        Draw();
        Draw();
        EXPECT_TRUE(next->IsFocused());
    }
    RunUntilIdle();
    EXPECT_TRUE(IsIn(view, first));
}

// An arrow during a fling has to stop the movement. Otherwise the fling would carry the newly
// focused control out of view again.
TEST_F(FocusInView, ArrowEndsFlingAndKeepsFocusInView) {
    UIScrollView& view = Add<UIScrollView>(root_, {0, 0, 200, 200});
    auto& page = Add<UIComponentContainer>(view, {0, 0, 200, 5000});
    for (int i = 0; i < 100; ++i) {
        AddControl(page, {0, i * 50, 200, 50});
    }
    RunUntilIdle();
    for (const int velocity : {3000, -3000}) {
        for (const int32_t key : {KeyCode::DPAD_DOWN, KeyCode::DPAD_UP}) {
            // Nothing has the focus, so the first arrow has to choose a control from what the view
            // shows at that moment.
            root_.ClearFocus();
            // The scroll positions go from 0 to 4800, so from 2500 a fling has room in both
            // directions.
            view.ScrollTo(0, 2500);
            RunUntilIdle();
            view.Fling({0, velocity});
            for (int frame = 0; frame < 5; ++frame) {
                Tick();
            }
            for (int i = 0; i < 2; ++i) {
                Press(key);
                // An assertion, because the next line dereferences the result of FindFocus, which
                // needs a focused control.
                ASSERT_TRUE(page.HasFocus());
                EXPECT_TRUE(IsIn(view, *root_.FindFocus()));
            }
        }
    }
}

// Here the application asks for the focus while the content moves. The view has to end up with
// that control in view, in touch mode as well as without it.
TEST_F(FocusInView, ControlThatRequestsFocusDuringFlingStaysInView) {
    UIScrollView& view = Add<UIScrollView>(root_, {0, 0, 200, 200});
    auto& page = Add<UIComponentContainer>(view, {0, 0, 200, 5000});
    for (int i = 0; i < 100; ++i) {
        AddControl(page, {0, i * 50, 200, 50});
    }
    RunUntilIdle();
    for (const bool touchMode : {false, true}) {
        Window().SetTouchMode(touchMode);
        view.ScrollTo(0, 0);
        view.Fling({0, 3000});
        for (int frame = 0; frame < 5; ++frame) {
            Tick();
        }
        // A control that is wholly in view. Each is 50 high.
        UIComponent& inView = *page.GetChildAt(view.GetScrollY() / 50 + 1);
        ASSERT_TRUE(inView.RequestFocus());
        RunUntilIdle();
        EXPECT_TRUE(IsIn(view, inView)) << touchMode;
    }
}

/// Flings the rows of a view. The second row contains a list, which has the focus at first.
class FlungRows : public FocusInView {
protected:
    /// Calls `test` for each kind of view. Each is 200 high, with rows of 50 that can have the
    /// focus.
    void ForEachView(const std::function<void()>& test) {
        const struct {
            const char* name;
            UIComponentContainer& (FlungRows::*addView)();  // returns the parent of the rows
        } kinds[] = {{"scroll view", &FlungRows::AddScrollView},
                     {"list component", &FlungRows::AddListComponent},
                     {"list container", &FlungRows::AddListContainer}};
        for (const auto& kind : kinds) {
            SCOPED_TRACE(kind.name);
            // Calls the member function of this kind, which returns the parent of the rows. In a
            // scroll view that is the page and not the view.
            parent_ = &(this->*kind.addView)();
            // Taken from the root because `parent_` may be the page. This needs a root without
            // other children, so each round removes its view at the end.
            view_ = root_.GetChildAt(0);
            RunUntilIdle();
            auto& row = *QorDynamicCast<UIComponentContainer>(parent_->GetChildAt(1));
            // The inner list is as high as one of its two rows, so it could scroll itself. Its
            // first row gets the focus before the test begins.
            innerRows_ = &Make<PlainRows>(2);
            innerList_ = &AddListTo(row, 50, *innerRows_);
            RunUntilIdle();
            ASSERT_TRUE(innerRows_->rows[0].RequestFocus());
            RunUntilIdle();
            test();
            root_.RemoveComponent(view_);
        }
    }

    UIListContainer& AddListTo(UIComponentContainer& parent, int height, PlainRows& rows) {
        auto& list = Add<UIListContainer>(parent, {0, 0, 200, height});
        list.SetLayoutManager(&Make<UIDirectionalLayoutManager>());
        list.SetProvider(&rows);
        return list;
    }
    UIComponentContainer& AddListContainer() { return AddListTo(root_, 200, Make<PlainRows>(100)); }
    UIComponentContainer& AddScrollView() {
        auto& view = Add<UIScrollView>(root_, {0, 0, 200, 200});
        auto& page = Add<UIComponentContainer>(view, {0, 0, 200, 5000});
        for (int i = 0; i < 100; ++i) {
            Add<UIComponentContainer>(page, {0, i * 50, 200, 50}).SetFocusableInTouchMode(true);
        }
        return page;
    }
    UIComponentContainer& AddListComponent() {
        auto& provider = Make<VectorProvider>();
        provider.itemSize = 50;
        provider.Fill(100);
        provider.onBind = [](ItemOwner& owner, int) { owner.view->SetFocusableInTouchMode(true); };
        auto& list = Add<UIListComponent>(root_, {0, 0, 200, 200});
        list.SetListCachedPool(&Make<HoldingPool>());
        list.SetListLayoutManager(&Make<UIListLinearLayoutManager>());
        list.SetProvider(&provider);
        return list;
    }

    // Drags up by 30 pixels in three frames and lifts the finger while it is still moving. That is
    // less than one row of 50, so the first row is still there and child 3 is the fourth row in a
    // list too.
    void Fling() {
        touch_.Down({100, 190});
        for (const float y : {180, 170, 160}) {
            touch_.Move({100, y});
            Tick();
        }
        touch_.Up();
        fourthRow_ = parent_->GetChildAt(3);
        // Measured after the finger was lifted, so that DrawFrames counts the fling and not the
        // drag.
        fourthRowY_ = fourthRow_->GetRectOnScreen().y;
    }
    /// Draws some frames, and returns how far the rows have moved up since Fling.
    int DrawFrames() {
        for (int frame = 0; frame < 6; ++frame) {
            Tick();
        }
        // Asks the row that Fling remembered and not child 3, because a list may have dropped rows
        // at its top by now.
        return fourthRowY_ - fourthRow_->GetRectOnScreen().y;
    }

    UIComponent* view_ = nullptr;
    UIComponentContainer* parent_ = nullptr;  // of the rows
    PlainRows* innerRows_ = nullptr;
    UIListContainer* innerList_ = nullptr;
    const UIComponent* fourthRow_ = nullptr;
    int fourthRowY_ = 0;  // of the fourth row on the screen, at the end of Fling
    int focusRequests_ = 0;
};

// A change of focus during a fling asks the view to show the new row. The row is in view already,
// so the fling has to go on.
TEST_F(FlungRows, MoveOnWhileFocusFollowsThem) {
    ForEachView([&] {
        // Each scroll gives the focus to another row.
        view_->SetOnScrollChangeCallback([&](auto&&...) {
            // Alternates between the third and the fourth row. The count grows only if the request
            // succeeds, so after a refusal the same row is tried again.
            focusRequests_ += parent_->GetChildAt(2 + focusRequests_ % 2)->RequestFocus();
        });
        Fling();
        // Drops the requests made during the drag, so that the last check proves some during the
        // fling.
        focusRequests_ = 0;
        EXPECT_GT(DrawFrames(), 30);
        EXPECT_GT(focusRequests_, 0);
    });
}

TEST_F(FlungRows, MoveOnWhenInnerListLosesFocusedItem) {
    ForEachView([&] {
        Fling();
        // The count has to change before the list hears of the removal, because the list asks the
        // provider for its items again. The removed position 0 is the one with the focus.
        innerRows_->count = 1;
        innerList_->OnItemRangeRemoved(0, 1);
        // The focus has to go elsewhere when its row is gone. This must not end the fling of the
        // outer view.
        EXPECT_GT(DrawFrames(), 30);
    });
}

/// A view that shows 200 pixels of a page with a control of 700. All positions count from the start
/// of the page or the view, which is on the right in a horizontal view from right to left.
class FocusOnLongControl : public FocusInView {
protected:
    // The control spans 600 to 1300 in a page that scrolls from 0 to 1700. It is longer than the
    // view, so it can never be wholly in view.
    static constexpr int VIEW = 200;
    static constexpr int PAGE = 1900;
    static constexpr int CONTROL_START = 600;
    static constexpr int CONTROL_LENGTH = 700;

    /// Calls `test` for a vertical and a horizontal view, in both layout directions.
    void ForEachView(const std::function<void()>& test) {
        for (const bool horizontal : {false, true}) {
            for (const bool rtl : {false, true}) {
                SCOPED_TRACE(testing::Message() << horizontal << rtl);
                axis_ = LayoutAxis(!horizontal);
                // Only a horizontal view is turned round by the layout direction. In a vertical
                // one, positions count from the top in both directions.
                mirrored_ = horizontal && rtl;
                AddView(rtl);
                test();
                root_.RemoveComponent(view_);
            }
        }
    }
    void AddView(bool rtl) {
        view_ = &Add<UIScrollView>(root_, {0, 0, VIEW, VIEW});
        view_->SetLayoutDirection(rtl ? LAYOUT_DIRECTION_RTL : LAYOUT_DIRECTION_LTR);
        const Point size = axis_.Join(PAGE, VIEW);
        auto& page = Add<UIComponentContainer>(*view_, {0, 0, size.x, size.y});
        before_ = &AddControl(page, RectAt(0, 50));
        control_ = &AddControl(page, RectAt(CONTROL_START, CONTROL_LENGTH));
        AddControl(page, RectAt(1850, 50));
        RunUntilIdle();
    }
    RectT<int> RectAt(int start, int length) const {
        // Converts a position counted from the start into one from the left. Mirrored, the first
        // control of 50 at 0 comes to 1900 - 0 - 50 = 1850.
        const Point corner = axis_.Join(mirrored_ ? PAGE - start - length : start, 0);
        const Point size = axis_.Join(length, 100);
        return {corner.x, corner.y, size.x, size.y};
    }

    /// Gives the focus to the control before the long one, and then scrolls to this position.
    void FocusBeforeAndScrollTo(int scroll) {
        // The long control may still have the focus from the last case. It has to lose it, or the
        // tap or the Tab that follows would change nothing.
        before_->RequestFocus();
        RunUntilIdle();
        // Mirrors the scroll position within its range of 1700: 450 from the start is 1250 from
        // the left. GetScroll does the same in reverse.
        const Point position = axis_.Join(mirrored_ ? PAGE - VIEW - scroll : scroll, 0);
        view_->ScrollTo(position.x, position.y);
        Draw();
    }
    int GetScroll() const {
        const int scroll = axis_.Of(ScrollOf(*view_));
        return mirrored_ ? PAGE - VIEW - scroll : scroll;
    }
    void TapAt(float position) {
        // The position counts from the start of the view and not of the page. Across the axis, 50
        // is the middle of the controls, which are 100 thick.
        touch_.Tap(axis_.Join(mirrored_ ? VIEW - position : position, 50.0f));
        RunUntilIdle();
    }

    LayoutAxis axis_ = Y_AXIS;
    bool mirrored_ = false;
    UIScrollView* view_ = nullptr;
    UIComponent* before_ = nullptr;
    UIComponent* control_ = nullptr;
};

// A tap shows that the user already sees the part that matters, so focusing a control in this way
// must leave the view alone, even if most of the control is out of view.
TEST_F(FocusOnLongControl, TapDoesNotScroll) {
    // The view shows the middle of the control, its start, its last 50 pixels, or its first 50. The
    // finger taps there.
    const struct {
        int scroll;
        float finger;
    } cases[] = {{800, 100}, {600, 100}, {1250, 30}, {450, 180}};
    ForEachView([&] {
        for (const auto& [scroll, finger] : cases) {
            // The finger hits the control in each case. At 1250, a tap at 30 is at 1280, before
            // its end at 1300. At 450, a tap at 180 is at 630, behind its start at 600.
            FocusBeforeAndScrollTo(scroll);
            TapAt(finger);
            EXPECT_TRUE(control_->IsFocused());
            EXPECT_EQ(GetScroll(), scroll);
        }
    });
}

// With a key the view has to show as much of the control as it can. Any position from 600 to 1100
// fills the view with it and is kept.
TEST_F(FocusOnLongControl, TabFillsViewWithControl) {
    // If the control does not fill the view yet, the view scrolls to its start.
    const struct {
        int scroll;
        int afterTab;
    } cases[] = {{800, 800}, {600, 600}, {1250, CONTROL_START}, {450, CONTROL_START}};
    ForEachView([&] {
        for (const auto& [scroll, afterTab] : cases) {
            // At 1250 and at 450 just 50 pixels of the control are in view. From both sides the
            // view goes to the start of the control, not to its nearest end.
            FocusBeforeAndScrollTo(scroll);
            Press(KeyCode::TAB);
            EXPECT_TRUE(control_->IsFocused());
            EXPECT_EQ(GetScroll(), afterTab) << scroll;
        }
    });
}

/// A long list in a view. Each item is 400 high, with a text field at its top and a button at its
/// bottom. The field in the second item has the focus, but the view has scrolled away from it.
class FocusInListAbove : public FocusInView {
protected:
    /// Counts as a text field.
    struct Field : UIComponent {
        bool isCurrentViewEditable() override { return true; }
    };

    // Builds list, focus and scroll position for the tests. The members are initialized in the
    // order of their declaration, so `view_`, `page_` and `list_` already lie in each other when
    // this body runs.
    FocusInListAbove() {
        provider_.makeView = [this](int) {
            auto item = std::make_unique<ItemView>();
            Add<Field>(*item, {0, 0, 200, 40}).SetFocusableInTouchMode(true);
            AddControl(*item, {0, 360, 200, 40});
            return item;
        };
        provider_.Fill(12);
        // Twelve items of 400 are 4800 long, while the list is 2000 high. So the list can scroll
        // as well as the view around it.
        for (ListItem& item : provider_.items) {
            item.size = 400;
        }
        list_.SetListCachedPool(&Make<HoldingPool>());
        list_.SetListLayoutManager(&Make<UIListLinearLayoutManager>());
        list_.SetProvider(&provider_);
        RunUntilIdle();
        item_ = QorDynamicCast<UIComponentContainer>(list_.GetChildAt(1));
        EXPECT_TRUE(item_->GetChildAt(0)->RequestFocus());
        RunUntilIdle();
        // The view now shows 1500 to 1700. The focused field of the second item lies from 400 to
        // 440, far above.
        view_.ScrollTo(0, 1500);
    }

    VectorProvider& provider_ = Make<VectorProvider>();
    UIScrollView& view_ = Add<UIScrollView>(root_, {0, 0, 200, 200});
    UIComponentContainer& page_ = Add<UIComponentContainer>(view_, {0, 0, 200, 2000});
    UIListComponent& list_ = Add<UIListComponent>(page_, {0, 0, 200, 2000});
    UIComponentContainer* item_ = nullptr;  // the one with the focus
};

// Changes in the list lay it out again while the focus is out of view. None of them is a reason to
// return to the focused field.
TEST_F(FocusInListAbove, ListChangesDoNotScrollBackToFocus) {
    // They concern an item partly in view, the item with the focus itself, and the item right
    // after it. The last one takes the focused item out of the list's own view and back.
    const std::function<void()> changes[] = {
        [&] { provider_.Change(3); }, [&] { provider_.Change(1); }, [&] { provider_.Remove(2); },
        [&] {  // the list keeps the item while that is out of its view
            list_.ScrollBy(0, 1500);
            RunUntilIdle();
            list_.ScrollBy(0, -1500);
        }};
    // The changes run one after the other in the same list, so each starts from what the last one
    // left, with the view still at 1500.
    for (const auto& change : changes) {
        change();
        RunUntilIdle();
        EXPECT_TRUE(item_->GetChildAt(0)->IsFocused());
        EXPECT_EQ(view_.GetScrollY(), 1500) << &change - changes;
    }
}

// The opposite of the test before: here the change gives the focus to another control, so the view
// has to scroll to it although it was scrolled away.
TEST_F(FocusInListAbove, ViewScrollsToButtonFocusedWhileItemIsBound) {
    UIComponent& button = *item_->GetChildAt(1);
    provider_.onBind = [&](ItemOwner& owner, int) {
        // Binding may reach other items too. The button asks for the focus only when the item that
        // contains it is bound.
        if (button.GetParent() == owner.view.get()) {
            button.RequestFocus();
        }
    };
    provider_.Change(1);
    RunUntilIdle();
    EXPECT_TRUE(button.IsFocused());
    // The button lies from 760 to 800 in the page, so the view has to come back from 1500 to 760
    // or less.
    EXPECT_TRUE(IsIn(view_, button));
}

// An arrow across a strip has to lead out of it, even if the focused card lies outside the visible
// part and so not above the next control on the screen.
TEST_F(FocusInView, ArrowLeavesStripAlsoFromCardOutOfView) {
    for (const bool vertical : {false, true}) {
        const LayoutAxis axis(vertical);
        const auto rectAt = [&](int start, int across, int length) {
            const Point corner = axis.Join(start, across);
            const Point size = axis.Join(length, 40);
            return RectT<int>(corner.x, corner.y, size.x, size.y);
        };
        auto& strip = Add<UIScrollView>(root_, rectAt(10, 0, 180));
        auto& cards = Add<UIComponentContainer>(strip, rectAt(0, 0, 600));
        // The strip shows 180 pixels of 600. At 0 it ends before this card, which begins at 200,
        // and at 400 the card has already ended at 250.
        UIComponent& card = AddControl(cards, rectAt(200, 0, 50));
        UIComponent& next = AddControl(root_, rectAt(10, 50, 180));
        AddControl(root_, rectAt(0, 100, 200));  // further away than `next`
        RunUntilIdle();
        // The card lies beyond the end of the strip at 0, and before its start at 400.
        for (const int scrolled : {0, 400}) {
            ASSERT_TRUE(card.RequestFocus());
            // Comes after the request for focus, so that this scroll has the last word and the
            // card is out of view when the key arrives.
            strip.ScrollTo(axis.Join(scrolled, 0).x, axis.Join(scrolled, 0).y);
            // The arrow leads across the strip: to the right from a vertical one, and down from a
            // horizontal one.
            Press(vertical ? KeyCode::DPAD_RIGHT : KeyCode::DPAD_DOWN);
            EXPECT_TRUE(next.IsFocused()) << vertical << scrolled;
        }
        root_.RemoveRemoveAllComponents();
    }
}

class FocusBetweenStrips : public FocusInView {
protected:
    /// Adds two strips of cards, and a control between them. The control is shorter than the
    /// strips, by `margin` at each end. Returns it.
    UIComponent& AddStrips(UIComponentContainer& page, bool vertical, int margin) {
        const LayoutAxis axis(vertical);
        const auto rectAt = [&](int start, int across, int length) {
            const Point place = axis.Join(start, across);
            const Point size = axis.Join(length, 40);
            return RectT<int>(place.x, place.y, size.x, size.y);
        };
        for (const int across : {0, 100}) {
            auto& strip = Add<UIScrollView>(page, rectAt(0, across, 200));
            auto& cards = Add<UIComponentContainer>(strip, rectAt(0, 0, 480));
            // Cards of 38 begin every 48 pixels. At the scroll position 86, card 1 ends exactly at
            // the start of the view, cards 2 to 5 lie within it from 96 to 278, and card 6 begins
            // at 288, beyond the end at 286.
            for (int card = 0; card < 10; ++card) {
                AddControl(cards, rectAt(card * 48, 0, 38));
            }
            // Each card is now either wholly in view or wholly out of view.
            strip.ScrollTo(axis.Join(86, 0).x, axis.Join(86, 0).y);
        }
        // With a margin of 8 the control spans 8 to 192. The cards in view span 10 to 192, so none
        // of them lies further out than the control, and just hidden cards remain in the direction
        // of an arrow.
        return AddControl(page, rectAt(margin, 50, 200 - 2 * margin));
    }
    /// Expects that no arrow along the strips leads away from the control between them.
    void ExpectFocusToStay(UIComponent& control, bool vertical) {
        ASSERT_TRUE(control.RequestFocus());
        // These arrows lead along the strips. The arrows across them would rightly reach the cards
        // above or below the control.
        for (const int key : vertical ? std::array{KeyCode::DPAD_UP, KeyCode::DPAD_DOWN}
                                      : std::array{KeyCode::DPAD_LEFT, KeyCode::DPAD_RIGHT}) {
            Press(key);
            EXPECT_TRUE(control.IsFocused()) << key;
            // Gives the focus back, so that the second arrow is tested from the control even if
            // the first one led away.
            control.RequestFocus();
        }
    }
};

// The hidden cards lie beyond the ends of the control, where an arrow along the strips looks. They
// may not be chosen, since their strips are beside the control and not behind it.
TEST_F(FocusBetweenStrips, NoArrowLeadsToCardsOutOfView) {
    for (const bool vertical : {false, true}) {
        for (const int margin : {0, 8}) {
            SCOPED_TRACE(testing::Message() << vertical << margin);
            UIComponent& control = AddStrips(root_, vertical, margin);
            RunUntilIdle();
            ExpectFocusToStay(control, vertical);
            root_.RemoveRemoveAllComponents();
        }
    }
}

// Repeats the test within an item of a list, which takes part in the search for the next control.
TEST_F(FocusBetweenStrips, NoArrowLeadsToCardsOutOfViewInListItem) {
    for (const bool vertical : {false, true}) {
        for (const int margin : {0, 8}) {
            SCOPED_TRACE(testing::Message() << vertical << margin);
            UIComponent* control = nullptr;
            VectorProvider provider;
            provider.makeView = [&](int) {
                auto item = std::make_unique<ItemView>();
                // The provider creates the item when the list needs it, so `control` is used only
                // after RunUntilIdle.
                control = &AddStrips(*item, vertical, margin);
                return item;
            };
            provider.itemSize = 200;
            provider.Fill(1);
            auto& list = Add<UIListComponent>(root_, {0, 0, 200, 200});
            list.SetListCachedPool(&Make<HoldingPool>());
            list.SetListLayoutManager(&Make<UIListLinearLayoutManager>());
            list.SetProvider(&provider);
            RunUntilIdle();
            ExpectFocusToStay(*control, vertical);
            // The provider lives just as long as this round of the loop, so the list has to let go
            // of it first.
            list.SetProvider(nullptr);
            root_.RemoveRemoveAllComponents();
        }
    }
}

// Without a focus, Up starts from the edge of the view and looks above it, although other controls
// are in view.
TEST_F(FocusInView, WithoutFocusUpLeadsToControlThatScrolledOutLast) {
    auto& view = Add<UIScrollView>(root_, {0, 0, 200, 200});
    auto& page = Add<UIComponentContainer>(view, {0, 0, 200, 1000});
    for (int i = 0; i < 10; ++i) {
        AddControl(page, {0, i * 100, 200, 40});
    }
    RunUntilIdle();
    // The fifth control ends at 440, just above the view.
    view.ScrollTo(0, 450);
    RunUntilIdle();
    root_.ClearFocus();
    Press(KeyCode::DPAD_UP);
    EXPECT_EQ(root_.FindFocus(), page.GetChildAt(4));
}

/// Walks with the two arrows of one axis. The parameter has the arrow that leads forward, and then
/// the one that leads back. Forward is to the left in a layout from right to left.
class ArrowsThroughViews : public FocusInView,
                           public testing::WithParamInterface<std::pair<int32_t, int32_t>> {
protected:
    enum Direction { FORWARD, BACKWARD };

    /// Returns a rectangle that begins at `start`, for a parent of `parentLength`. From right to
    /// left, `start` counts from the right. Across the axis, it has the size `thickness`.
    RectT<int> RectAt(int start, int length, int parentLength = 200, int thickness = 200) const {
        // From right to left, a view of 100 that starts at 30 in a root of 200 begins at 200 - 30
        // - 100 = 70 from the left.
        const Point corner = axis_.Join(rtl_ ? parentLength - start - length : start, 0);
        const Point size = axis_.Join(length, thickness);
        return {corner.x, corner.y, size.x, size.y};
    }
    /// Adds a view whose page has this length. Returns the page.
    UIComponentContainer& AddView(UIComponentContainer& parent, const RectT<int>& rect,
                                  int length) {
        auto& view = Add<UIScrollView>(parent, rect);
        view.SetLayoutDirection(rtl_ ? LAYOUT_DIRECTION_RTL : LAYOUT_DIRECTION_LTR);
        // The page fills its whole length, so its own rectangle is the same in both directions.
        return Add<UIComponentContainer>(view, RectAt(0, length, length));
    }
    /// Presses an arrow until the focus stays where it is. Returns all components that had it.
    std::vector<const UIComponent*> Walk(Direction direction) {
        std::vector<const UIComponent*> walk;
        // The component with the focus is noted before each press, so the walk begins with the one
        // that had it at first. The limit of 50 ends a walk that goes round in circles.
        do {
            walk.push_back(root_.FindFocus());
            Press(direction == FORWARD ? GetParam().first : GetParam().second);
        } while (root_.FindFocus() != walk.back() && walk.size() < 50);
        return walk;
    }
    /// Expects that the arrows lead through exactly these controls, forward and back.
    void ExpectToPass(std::vector<const UIComponent*> controls) {
        ASSERT_TRUE(const_cast<UIComponent*>(controls.front())->RequestFocus());
        RunUntilIdle();
        // The second walk starts where the first one ended, at the last control, and so has to
        // give the same list in reverse.
        EXPECT_EQ(Walk(FORWARD), controls);
        std::ranges::reverse(controls);
        EXPECT_EQ(Walk(BACKWARD), controls);
    }

    // Both come from the forward arrow: Left means right to left, and Down means vertical. Right
    // gives a horizontal layout from left to right.
    const bool rtl_ = GetParam().first == KeyCode::DPAD_LEFT;
    const LayoutAxis axis_{GetParam().first == KeyCode::DPAD_DOWN};
};
INSTANTIATE_TEST_SUITE_P(Ways, ArrowsThroughViews,
                         testing::Values(std::pair(KeyCode::DPAD_DOWN, KeyCode::DPAD_UP),
                                         std::pair(KeyCode::DPAD_RIGHT, KeyCode::DPAD_LEFT),
                                         std::pair(KeyCode::DPAD_LEFT, KeyCode::DPAD_RIGHT)));

// The arrows have to show everything in a view, and in the view nested in it, before they leave
// for the control that lies right behind it on the screen.
TEST_P(ArrowsThroughViews, VisitWholeContentBeforeControlBehindView) {
    std::vector<const UIComponent*> controls{&AddControl(root_, RectAt(0, 20))};
    UIComponentContainer& page = AddView(root_, RectAt(30, 100), 1000);
    for (int i = 0; i < 4; ++i) {  // each is out of view while the one before it is in view
        // The controls begin at 20, 150, 280 and 410 in a view of 100. The steps of 130 are longer
        // than the view, so the next control is out of view whenever an arrow looks for it.
        controls.push_back(&AddControl(page, RectAt(20 + i * 130, 40, 1000)));
    }
    // The nested view is 90 long and has the same steps, so its controls too are hidden until it
    // scrolls.
    UIComponentContainer& inner = AddView(page, RectAt(550, 90, 1000), 500);
    for (int i = 0; i < 4; ++i) {
        controls.push_back(&AddControl(inner, RectAt(i * 130, 40, 500)));
    }
    controls.push_back(&AddControl(page, RectAt(900, 40, 1000)));
    // Begins at 135, just behind the view that ends at 130. It is nearer on the screen than the
    // hidden controls, and still comes last.
    controls.push_back(&AddControl(root_, RectAt(135, 20)));
    RunUntilIdle();
    ExpectToPass(controls);
}

// By its unscrolled position, `last` would lie at 300, behind both other controls. It has to count
// as lying in its view, from 0 to 60, and so before `between`.
TEST_P(ArrowsThroughViews, TreatControlOutOfViewAsLyingInItsView) {
    UIComponentContainer& page = AddView(root_, RectAt(0, 60), 400);
    UIComponent& last = AddControl(page, RectAt(300, 40, 400));  // after a long text
    UIComponent& between = AddControl(root_, RectAt(80, 20));
    UIComponentContainer& next = AddView(root_, RectAt(120, 60), 400);
    UIComponent& first = AddControl(next, RectAt(20, 20, 400));
    RunUntilIdle();
    ExpectToPass({&last, &between, &first});
    // Back at its start, the view does not show its last control. From right to left, the start is
    // at the largest scroll position: the page of 400 less the view of 60.
    static_cast<UIScrollView*>(page.GetParent())->ScrollTo(rtl_ ? 400 - 60 : 0, 0);
    RunUntilIdle();
    ASSERT_TRUE(between.RequestFocus());
    using Controls = std::vector<const UIComponent*>;
    // Walks on from `between` without touching the first view, then back. The last step has to
    // find the control although its view doesn't show it.
    EXPECT_EQ(Walk(FORWARD), Controls({&between, &first}));
    EXPECT_EQ(Walk(BACKWARD), Controls({&first, &between, &last}));
}

// When an arrow enters a view from outside, it has to begin at the end it comes from, not at the
// control closest to the present scroll position.
TEST_P(ArrowsThroughViews, EnterViewWithoutVisibleControlsAtNearerEnd) {
    UIComponent& before = AddControl(root_, RectAt(0, 20));
    UIComponentContainer& page = AddView(root_, RectAt(40, 100), 1000);
    std::vector<const UIComponent*> controls;
    for (const int start : {0, 200, 700, 900}) {
        controls.push_back(&AddControl(page, RectAt(start, 40, 1000)));
    }
    UIComponent& after = AddControl(root_, RectAt(160, 20));
    RunUntilIdle();
    for (const auto& [from, direction, to] :
         {std::tuple(&before, FORWARD, controls.front()), {&after, BACKWARD, controls.back()}}) {
        // No control is in view at this position.
        const Point middle = axis_.Join(450, 0);
        static_cast<UIScrollView*>(page.GetParent())->ScrollTo(middle.x, middle.y);
        RunUntilIdle();
        ASSERT_TRUE(from->RequestFocus());
        // Element 0 of the walk is the control it starts from, so element 1 is the first one the
        // arrow leads to.
        EXPECT_EQ(Walk(direction).at(1), to);
    }
}

// A view beside the focused control doesn't lie in the direction of the arrow, so its hidden
// controls must not attract the focus.
TEST_P(ArrowsThroughViews, DoNotLeadToFarEndOfViewBesideFocus) {
    // The view lies beside the two controls of the root. Its second control is out of view.
    RectT<int> place = RectAt(0, 100);
    (axis_.IsVertical() ? place.x : place.y) = 100;
    UIComponentContainer& page = AddView(root_, place, 400);
    AddControl(page, RectAt(0, 90, 400));
    // Is out of view, as the view shows the page up to 100. Its place in the page says nothing
    // about where it lies from the controls of the root.
    AddControl(page, RectAt(300, 40, 400));
    UIComponent& first = AddControl(root_, RectAt(0, 20, 200, 90));
    UIComponent& second = AddControl(root_, RectAt(40, 20, 200, 90));
    RunUntilIdle();
    ASSERT_TRUE(second.RequestFocus());
    EXPECT_EQ(Walk(BACKWARD), (std::vector<const UIComponent*>{&second, &first}));
    // Now nothing is left before `second`. The visible control beside it spans 0 to 90 and
    // overlaps it along the axis, so the focus has to stay.
    first.SetVisibility(UIComponent::INVISIBLE);
    ASSERT_TRUE(second.RequestFocus());
    EXPECT_EQ(Walk(BACKWARD), std::vector<const UIComponent*>{&second});
}

// A tiny difference along the axis must not count as a step forward. The visible rest of the
// neighbour begins just behind the focused control, but lies beside it.
TEST_P(ArrowsThroughViews, DoNotLeadFromLastControlToBarelyVisibleOneBesideIt) {
    // Two views of 100 lie side by side.
    const auto addView = [&](int across) -> UIComponentContainer& {
        RectT<int> place = RectAt(0, 100, 200, 90);
        (axis_.IsVertical() ? place.x : place.y) = across;
        UIComponentContainer& page = AddView(root_, place, 400);
        Add(page, RectAt(0, 400, 400));  // the page is as long as its content
        return page;
    };
    // One view is at its end, which lies 4 behind its control. The other shows 2 of its control.
    UIComponentContainer& page = addView(0);
    // At the scroll position 300 this control appears from 66 to 96 in the view of 100.
    UIComponent& last = AddControl(page, RectAt(366, 30, 400));
    // The second view stays at its start and shows its control from 98 to 100. Those 2 pixels
    // begin after the end of the focused control at 96.
    AddControl(addView(100), RectAt(98, 40, 400));
    RunUntilIdle();
    // The end of the page of 400 in a view of 100 is at 300, or at 0 from right to left.
    const Point end = axis_.Join(rtl_ ? 0 : 300, 0);
    static_cast<UIScrollView*>(page.GetParent())->ScrollTo(end.x, end.y);
    RunUntilIdle();
    ASSERT_TRUE(last.RequestFocus());
    EXPECT_EQ(Walk(FORWARD), std::vector<const UIComponent*>{&last});
}

// The search for the next control has to work with where the view is going, not just with what the
// running scroll shows at the moment.
TEST_P(ArrowsThroughViews, TurnBackWhileViewStillScrolls) {
    UIComponentContainer& page = AddView(root_, RectAt(0, 100), 1000);
    std::vector<UIComponent*> controls;
    for (int i = 0; i < 5; ++i) {
        controls.push_back(&AddControl(page, RectAt(i * 100, 40, 1000)));
    }
    controls.push_back(&AddControl(root_, RectAt(150, 20)));
    RunUntilIdle();
    ASSERT_TRUE(controls[0]->RequestFocus());
    // Each key comes two frames after the last one, while the view still scrolls.
    int focused = 0;
    // Goes through the page to the control behind the view, and then back into it. The numbers are
    // indices into `controls`, and the arrow follows from whether the index grows.
    for (const int next : {1, 2, 3, 4, 5, 4, 3}) {
        const int32_t arrow = next > focused ? GetParam().first : GetParam().second;
        root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, arrow));
        // Checked before the next frame is drawn: the focus moves with the key itself, and the
        // view follows.
        EXPECT_TRUE(controls[next]->IsFocused()) << next;
        focused = next;
        Draw();
        Draw();
    }
}

// The list container. -----------------------------------------------------------------------------

/// Rows of 40 that take no focus themselves, with two buttons each.
struct ButtonRows : UIBaseItemProvider {
    // A row contains its buttons as members and passes their addresses to AddComponent, so a row
    // must not be moved or copied once it is built.
    struct Row : UIComponentContainer {
        Row() {
            SetFocusable(0);
            SetWidth(MATCH_PARENT);
            SetHeight(40);
            for (int i = 0; i < 2; ++i) {
                buttons[i].SetFocusable(FOCUSABLE);
                // The buttons form two columns, from 0 to 50 and from 60 to 110. Each lies from 5
                // to 35 in its row of 40.
                buttons[i].SetPosition({i * 60, 5});
                buttons[i].SetWidth(50);
                buttons[i].SetHeight(30);
                AddComponent(&buttons[i]);
            }
        }
        UIComponent buttons[2];
    };

    size_t GetCount() const override { return rows.size(); }
    void* GetItem(size_t) const override { return nullptr; }
    size_t GetItemId(size_t position) const override { return position; }
    UIComponent* GetComponent(size_t position, UIComponent*, UIComponentContainer*) override {
        return &rows[position];
    }

    // Creates 30 rows in place. The vector must keep its size, because the list and the rows hold
    // pointers into it.
    std::vector<Row> rows{30};
};

// A list of 100 between two controls. It shows two and a half rows of 40, so the arrows have to
// reach rows that are not there yet, and leave the list only behind its last row.
class ListContainerArrows : public FocusInView {
protected:
    ListContainerArrows() {
        list_.SetLayoutManager(&Make<UIDirectionalLayoutManager>());
        list_.SetProvider(&provider_);
        RunUntilIdle();
    }
    UIComponent& Button(int row, int button) { return provider_.rows[row].buttons[button]; }

    ButtonRows& provider_ = Make<ButtonRows>();
    UIComponent& above_ = AddControl(root_, {0, 0, 200, 20});
    UIListContainer& list_ = Add<UIListContainer>(root_, {0, 30, 200, 100});
    UIComponent& below_ = AddControl(root_, {0, 140, 200, 20});
};

// Follows the second column through all 30 rows, down and then up. One press has to lead to
// exactly the next row, and one more out of the list.
TEST_F(ListContainerArrows, LeadFromButtonToButtonAndOutAtBothEnds) {
    ASSERT_TRUE(Button(0, 1).RequestFocus());
    for (int row = 1; row < 30; ++row) {
        Press(KeyCode::DPAD_DOWN);
        ASSERT_TRUE(Button(row, 1).IsFocused()) << row;
        EXPECT_TRUE(IsIn(list_, Button(row, 1))) << row;
    }
    Press(KeyCode::DPAD_DOWN);
    EXPECT_TRUE(below_.IsFocused());
    // The focus goes back into the list directly, so the way up starts from the last row whatever
    // arrow would have entered it.
    ASSERT_TRUE(Button(29, 1).RequestFocus());
    for (int row = 28; row >= 0; --row) {
        Press(KeyCode::DPAD_UP);
        ASSERT_TRUE(Button(row, 1).IsFocused()) << row;
    }
    Press(KeyCode::DPAD_UP);
    EXPECT_TRUE(above_.IsFocused());
}

// The first row is four times as high as the list. The list has to scroll within it to show a
// control, not just bring the row to its edge.
TEST_F(ListContainerArrows, LeadThroughRowTallerThanList) {
    std::vector<UIComponent*> controls{&Button(0, 0), &Button(0, 1)};
    provider_.rows[0].SetHeight(400);
    for (int i = 1; i < 4; ++i) {
        // The controls begin at 100, 200 and 300 and are 110 wide, so they lie below both columns
        // of buttons.
        controls.push_back(&AddControl(provider_.rows[0], {0, i * 100, 110, 30}));
    }
    controls.push_back(&Button(1, 0));
    RunUntilIdle();
    // Jumps back and forth between the start of the row and its lower controls: from 300 to the
    // top, to 200, to the top again, and to 100.
    for (const int index : {4, 0, 3, 1, 2}) {
        EXPECT_TRUE(controls[index]->RequestFocus());
        RunUntilIdle();
        EXPECT_TRUE(IsIn(list_, *controls[index])) << index;
    }
    ASSERT_TRUE(controls[0]->RequestFocus());
    // The second control lies beside the first, so Down does not lead there.
    for (size_t i = 2; i < controls.size(); ++i) {
        Press(KeyCode::DPAD_DOWN);
        EXPECT_TRUE(controls[i]->IsFocused() && IsIn(list_, *controls[i])) << i;
    }
}

// Each row now has two lines in the same column, with a button from 5 to 35 and another control
// from 45 to 75. Down may not skip the second line on the way to the next row.
TEST_F(ListContainerArrows, LeadToAllLinesOfARow) {
    std::vector<UIComponent*> controls;
    for (int row = 0; row < 5; ++row) {
        provider_.rows[row].SetHeight(80);
        controls.push_back(&Button(row, 0));
        controls.push_back(&AddControl(provider_.rows[row], {0, 45, 50, 30}));
    }
    RunUntilIdle();
    ASSERT_TRUE(controls[0]->RequestFocus());
    for (size_t i = 1; i < controls.size(); ++i) {
        Press(KeyCode::DPAD_DOWN);
        ASSERT_TRUE(controls[i]->IsFocused()) << i;
    }
    // The index is lowered in the condition, so the body runs from 8 to 0 and the unsigned index
    // is not used after it wraps.
    for (size_t i = controls.size() - 1; i-- > 0;) {
        Press(KeyCode::DPAD_UP);
        ASSERT_TRUE(controls[i]->IsFocused()) << i;
    }
}

// The same column has to count for more than a short distance when the next row holds buttons in
// both.
TEST_F(ListContainerArrows, StayInColumnPastNearerButtonOfOtherColumn) {
    for (int row = 0; row < 5; ++row) {
        provider_.rows[row].SetHeight(80);
        // Now the first button of the next row is closer than the second one.
        Button(row, 1).SetPosition({60, 45});
    }
    RunUntilIdle();
    ASSERT_TRUE(Button(0, 1).RequestFocus());
    for (int row = 1; row < 5; ++row) {
        Press(KeyCode::DPAD_DOWN);
        ASSERT_TRUE(Button(row, 1).IsFocused()) << row;
    }
}

// A row without anything to focus at an end of the list could otherwise not be reached with the
// keys. The arrow has to show it before it leaves the list.
TEST_F(ListContainerArrows, ShowUnfocusableEndRowBeforeLeadingOut) {
    // The first and the last row are plain: their buttons take no focus.
    for (const int plain : {0, 29}) {
        Button(plain, 0).SetFocusable(0);
        Button(plain, 1).SetFocusable(0);
    }
    const struct {
        int32_t key;
        int last;             // the last row with buttons that take the focus
        int plain;            // the row after it
        UIComponent& beyond;  // control that comes after the list
    } ends[] = {{KeyCode::DPAD_DOWN, 28, 29, below_}, {KeyCode::DPAD_UP, 1, 0, above_}};
    ASSERT_TRUE(Button(1, 0).RequestFocus());
    for (const auto& end : ends) {
        // From row 1 down to row 28, and later from 28 up to 1, it takes 27 presses. The limit
        // keeps the loop finite if the focus gets stuck.
        for (int i = 0; i < 28 && !Button(end.last, 0).IsFocused(); ++i) {
            Press(end.key);
        }
        // Makes sure that the plain row is still hidden, as the next press could otherwise not
        // prove that it scrolls.
        EXPECT_FALSE(IsIn(list_, provider_.rows[end.plain]));

        // The first press only shows the plain row, and the second one leads out of the list.
        Press(end.key);
        EXPECT_TRUE(Button(end.last, 0).IsFocused());
        EXPECT_TRUE(IsIn(list_, provider_.rows[end.plain]));
        Press(end.key);
        EXPECT_TRUE(end.beyond.IsFocused());
        Button(28, 0).RequestFocus();  // from here, the other arrow walks back through the list
        RunUntilIdle();
    }
}

}  // namespace
}  // namespace KIVO::QOR
