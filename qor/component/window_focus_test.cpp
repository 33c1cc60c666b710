/*
 * Builds small trees of components under a root, takes the focus away or moves it, and checks who
 * has it afterwards and why containers were told to scroll. Components are told apart by a
 * one-character id, which the helpers turn into the expected name, with a dash for no focus. A
 * request made before the first layout only waits, and a lost focus comes back with a frame, so it
 * matters in these tests where Draw is called and where it is left out. The second fixture adds a
 * page that can be blocked and a dialog over it, to check what a closed page remembers until it
 * opens again.
 */
#include "qor/component/window_focus.h"

#include "gmock/gmock.h"
#include "qor/component/ui_component_tree_observer.h"
#include "qor/event/key_codes.h"
#include "qor/event/key_event.h"
#include "qor/label/ui_text.h"
#include "testing/root_fixture.h"

namespace KIVO::QOR {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using enum UIComponent::FocusSide;

// Loops over these keys expect the same result from each, even from an arrow that points away from
// the component.
constexpr int MOVING_KEYS[] = {KeyCode::TAB, KeyCode::DPAD_LEFT, KeyCode::DPAD_UP,
                               KeyCode::DPAD_RIGHT, KeyCode::DPAD_DOWN};

class WindowFocusTest : public RootFixture {
protected:
    // The distance between the tops of two rows. Components are 9 high, so neighbours never
    // overlap: row 1 covers y from 20 to 29, and row 2 begins at 40.
    static constexpr int ROW = 20;

    /// Adds a focusable component in this row. Its name is its id.
    template <typename T = UIComponent>
    T& AddFocusable(UIComponentContainer& parent, char name, int row) {
        // Each component starts at x = 0 of its parent. So in one parent, the left and right
        // arrows have no neighbour on their side, and only the fallback to the order of Tab can
        // find one.
        T& component = Add<T>(parent, {0, row * ROW, 9, 9});
        component.SetFocusable(UIComponent::FOCUSABLE);
        component.SetId(name);
        // Captures the list and the name, not the fixture. A test that sets its own callback here
        // replaces this one, and the component then no longer adds to the events.
        component.SetOnFocusChangedCallback([&events = events_, name](UIComponent*, bool focused) {
            events.push_back({focused ? '+' : '-', name});
        });
        component.SetOnClickCallback([&clicks = clicks_, name](UIComponent*) { clicks += name; });
        return component;
    }

    // The page has the bounds of the root, so rows in different pages and in the root itself can
    // be compared directly: row 1 is at y = 20 in each of them.
    UIComponentContainer& AddPage() { return Add<UIComponentContainer>(root_, WHOLE); }

    /// Stores the cause each time that it would scroll to the component that gets the focus.
    struct Scroller : UIComponentContainer {
        // The cause has to be read here, during the move, because it falls back to the previous
        // one when the FocusMove ends. The base class is not called, so the view stays where it
        // is.
        void ScrollByFocusChange() override { causes.push_back(GetFocusCause(*this)); }
        std::vector<FocusCause> causes;
    };

    /// Returns the name of the focused component; a dash for none.
    char GetFocused() {
        const UIComponent* focused = root_.FindFocus();
        return focused != nullptr ? static_cast<char>(focused->GetId()) : '-';
    }

    /// Returns the name of the component that has the focus after the key.
    char Press(int key) {
        // Sends both halves of the key, since a click needs a complete press. Draw is not called
        // here, so a test can press a key while a lost focus still waits to be given back.
        root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, key));
        root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_UP, key));
        return GetFocused();
    }

    /// Lays out the component alone, as a list does with a new item while it scrolls.
    static void LayOutLikeItemOfScrollingList(UIComponent& component) {
        // Goes past the layout of the root. A request that was waiting for the first layout is
        // therefore answered in the middle of this call, and not in the pass in which the window
        // handles its pending focus.
        component.Measure(MeasureSpec::Make(9, MeasureSpec::EXACTLY),
                          MeasureSpec::Make(9, MeasureSpec::EXACTLY));
        component.Layout({0, 0, 9, 9});
    }

    /// Returns the changes of the focus since the last call: "+a" when `a` gets it, "-a" when `a`
    /// loses it.
    std::vector<std::string> TakeEvents() { return std::exchange(events_, {}); }

    /// The names of the clicked components. Like `events_`, created by Make, and so outlives the
    /// components, whose callbacks use it.
    std::string& clicks_ = Make<std::string>();

private:
    std::vector<std::string>& events_ = Make<std::vector<std::string>>();
};

/// Something that keeps a text from having the focus while it is there. Other components keep the
/// focus when they are disabled.
struct Obstacle {
    const char* name;
    // Has to be reversible: the tests call it with true to take the focus away, then with false to
    // make the component usable again.
    std::function<void(UIComponent&, bool isThere)> set;
};

const Obstacle OBSTACLES[] = {
    {"hidden",
     [](UIComponent& component, bool isThere) {
         component.SetVisibility(isThere ? UIComponent::HIDDEN : UIComponent::VISIBLE);
     }},
    {"in a hidden page",
     [](UIComponent& component, bool isThere) {
         // Hides everything else in the parent too. The tests therefore put the text in a
         // container of its own, and keep `b`, where there is one, outside it.
         component.GetParent()->SetVisibility(isThere ? UIComponent::HIDDEN : UIComponent::VISIBLE);
     }},
    {"not focusable",
     [](UIComponent& component, bool isThere) {
         component.SetFocusable(isThere ? 0u : unsigned{UIComponent::FOCUSABLE});
     }},
    {"disabled", [](UIComponent& component, bool isThere) { component.SetEnabled(!isThere); }},
};

TEST_F(WindowFocusTest, FocusReturnsWhenComponentIsUsableAgain) {
    // Runs eight cases: four obstacles, each without and with another component that could take
    // the focus. Even with `b` there, the focus is expected to stay empty until `a` is usable.
    for (const bool hasOther : {false, true}) {
        for (const Obstacle& obstacle : OBSTACLES) {
            SCOPED_TRACE(obstacle.name);
            UIComponentContainer& page = AddPage();
            UIText& a = AddFocusable<UIText>(page, 'a', 1);
            if (hasOther) {
                AddFocusable(root_, 'b', 0);
            }
            Draw();
            ASSERT_TRUE(a.RequestFocus());

            obstacle.set(a, /*isThere=*/true);
            RunUntilIdle();
            EXPECT_EQ(GetFocused(), '-');
            // Drops the gain and the loss so far, so that the check below sees only what happens
            // on the return.
            TakeEvents();

            obstacle.set(a, /*isThere=*/false);
            // Calls no Draw: the frame that gives the focus back has to be requested by the code
            // under test, as SettleFocusLater does.
            RunUntilIdle();
            EXPECT_EQ(GetFocused(), 'a');
            // Exactly one event shows that the focus came straight back, without passing through
            // `b` or being taken twice.
            EXPECT_THAT(TakeEvents(), ElementsAre("+a"));
            root_.RemoveRemoveAllComponents();
        }
    }
}

TEST_F(WindowFocusTest, ComponentDoesNotTakeFocusBackFromAnother) {
    UIComponentContainer& page = AddPage();
    UIComponent& a = AddFocusable(page, 'a', 0);
    UIComponent& b = AddFocusable(root_, 'b', 1);
    Draw();
    for (const bool byKey : {false, true}) {
        ASSERT_TRUE(a.RequestFocus());
        a.SetVisibility(UIComponent::HIDDEN);
        Draw();
        if (byKey) {
            // The key starts from the place that `a` left, and `b` is the only component it can
            // reach.
            Press(KeyCode::TAB);
        } else {
            b.RequestFocus();
        }
        a.SetVisibility(UIComponent::VISIBLE);
        Draw();
        EXPECT_EQ(GetFocused(), 'b');
        // Leaves the window without a focus again. If the place of `a` had outlived the focus of
        // `b`, the next frame would now hand the focus to `a`.
        b.ClearFocus();
        Draw();
        EXPECT_EQ(GetFocused(), '-') << "a must not get it back after b";
    }
}

TEST_F(WindowFocusTest, NothingScrollsWhenFocusReturns) {
    auto& view = Add<Scroller>(root_, WHOLE);
    UIText& a = AddFocusable<UIText>(view, 'a', 0);
    Draw();
    ASSERT_TRUE(a.RequestFocus());
    // This one entry comes from the request above. The count has to stay at 1 through the four
    // obstacles, as a RETURN does not reach ScrollByFocusChange.
    EXPECT_EQ(view.causes.size(), 1u);
    for (const Obstacle& obstacle : OBSTACLES) {
        obstacle.set(a, /*isThere=*/true);
        Draw();
        obstacle.set(a, /*isThere=*/false);
        RunUntilIdle();
        EXPECT_EQ(GetFocused(), 'a');
        EXPECT_EQ(view.causes.size(), 1u) << obstacle.name;
    }
}

TEST_F(WindowFocusTest, ContainerScrollsWhenReturningFocusIsHandedOn) {
    auto& view = Add<Scroller>(root_, WHOLE);
    UIText& a = AddFocusable<UIText>(view, 'a', 0);
    UIComponent& b = AddFocusable(view, 'b', 1);
    Draw();
    ASSERT_TRUE(a.RequestFocus());
    a.SetVisibility(UIComponent::HIDDEN);
    Draw();
    // The observer runs while `a` is getting the focus back, so the request for `b` is made inside
    // a move whose cause is RETURN.
    a.GetTreeObserver()->AddOnGlobalFocusChangeCallback([&](auto*, auto* now) {
        if (now == &a) {
            b.RequestFocus();
        }
    });
    view.causes.clear();
    a.SetVisibility(UIComponent::VISIBLE);
    RunUntilIdle();
    EXPECT_EQ(GetFocused(), 'b');
    // The cause is neither RETURN, which would leave `b` out of view, nor REQUEST, which would end
    // a fling that the user has started.
    EXPECT_THAT(view.causes, ElementsAre(FocusCause::SUCCESSOR));
}

TEST_F(WindowFocusTest, ContainersKnowWhyTheFocusMoves) {
    auto& page = Add<Scroller>(root_, WHOLE);
    UIComponent& a = AddFocusable(page, 'a', 0);
    UIComponent& b = AddFocusable(page, 'b', 1);
    UIComponent& c = AddFocusable(page, 'c', 2);
    Draw();
    // The key takes longer than a frame. Then a listener hands the focus on.
    a.SetOnFocusChangedCallback([&](auto*, bool) { Advance(std::chrono::seconds(1)); });
    // The result of the lambda is not used. The && only makes sure that `c` is requested when `b`
    // gains the focus, and not when it loses it.
    b.SetOnFocusChangedCallback([&](auto*, bool focused) { return focused && c.RequestFocus(); });
    ASSERT_TRUE(a.RequestFocus());
    EXPECT_EQ(Press(KeyCode::TAB), 'c');
    // The first request gives REQUEST, Tab to `b` gives KEY, and the request by the listener of
    // `b` gives REQUEST again. Taking the list empties it for the next check.
    EXPECT_THAT(std::exchange(page.causes, {}),
                ElementsAre(FocusCause::REQUEST, FocusCause::KEY, FocusCause::REQUEST));
    // Unlike after a key, the cause is passed on here: `b` gets the focus as SUCCESSOR, and so
    // does `c`, which the listener of `b` requests during that move.
    WindowFocus::Give(b, FocusCause::SUCCESSOR);
    EXPECT_THAT(std::exchange(page.causes, {}),
                ElementsAre(FocusCause::SUCCESSOR, FocusCause::SUCCESSOR));
    // The listener of the component that loses the focus moves it twice: only once for the key.
    b.SetOnFocusChangedCallback({});
    // Acts only when `c` loses the focus, and asks for `b` only if the request for `a` has
    // succeeded.
    c.SetOnFocusChangedCallback(
        [&](auto*, bool focused) { return !focused && a.RequestFocus() && b.RequestFocus(); });
    EXPECT_EQ(Press(KeyCode::DPAD_UP), 'b');
    EXPECT_THAT(page.causes,
                ElementsAre(FocusCause::KEY, FocusCause::REQUEST, FocusCause::REQUEST));
}

TEST_F(WindowFocusTest, FocusDoesNotReturnToComponentHiddenOrDisabledByItsListener) {
    for (const Obstacle& obstacle : OBSTACLES) {
        UIText& a = AddFocusable<UIText>(AddPage(), 'a', 0);
        AddFocusable(root_, 'b', 1);
        Draw();
        a.SetOnFocusChangedCallback([&](UIComponent*, bool focused) {
            if (focused) {
                // The loss happens while the listener of `a` is still being told of the gain. That
                // is how IsLostByListener recognizes it; a return would call the listener again
                // and hide or disable `a` once more.
                obstacle.set(a, /*isThere=*/true);  // while a loads data
            }
        });
        a.RequestFocus();
        Draw();
        obstacle.set(a, /*isThere=*/false);
        Draw();
        EXPECT_EQ(GetFocused(), '-') << obstacle.name;
        // The component is only kept from getting the focus by itself. Keys still work, and Tab
        // leads to `b`.
        EXPECT_EQ(Press(KeyCode::TAB), 'b') << obstacle.name;
        root_.RemoveRemoveAllComponents();
    }
}

TEST_F(WindowFocusTest, TextDisabledForMomentByItsListenerKeepsFocus) {
    UIText& a = AddFocusable<UIText>(root_, 'a', 0);
    Draw();
    for (const bool staysDisabled : {false, true}) {
        a.SetOnFocusChangedCallback([&](UIComponent*, bool focused) {
            if (focused) {
                // Calls the function that delays the loss until the next Settle. When the next
                // line enables the text again, this happens before any frame, so Settle finds an
                // enabled text and leaves it the focus.
                WindowFocus::SetEnabledKeepingFocus(a, /*enabled=*/false);
                a.SetEnabled(!staysDisabled);
            }
        });
        a.RequestFocus();
        Draw();
        EXPECT_EQ(GetFocused(), staysDisabled ? '-' : 'a');

        // A text that has lost the focus by its own listener does not get it back.
        a.SetEnabled(true);
        Draw();
        EXPECT_EQ(GetFocused(), staysDisabled ? '-' : 'a');
    }
}

TEST_F(WindowFocusTest, EnterAndSpaceDoNotReturnFocus) {
    UIComponent& a = AddFocusable(root_, 'a', 0);
    Draw();
    for (const int key : {KeyCode::ENTER, KeyCode::SPACE}) {
        ASSERT_TRUE(a.RequestFocus());
        a.SetVisibility(UIComponent::HIDDEN);
        Draw();
        // No Draw follows, so the key arrives while `a` is visible again but does not have the
        // focus yet.
        a.SetVisibility(UIComponent::VISIBLE);
        // Before a key that clicks, Settle may not give the focus back, or the key would click a
        // component that did not show it. The next frame returns it.
        EXPECT_EQ(Press(key), '-');
        Draw();
        EXPECT_EQ(GetFocused(), 'a');
    }
    EXPECT_EQ(clicks_, "");
}

TEST_F(WindowFocusTest, AnyMoveKeyFindsComponentOnNewPage) {
    for (const int key : MOVING_KEYS) {
        UIComponentContainer& page = AddPage();
        AddFocusable(page, 'a', 1);
        AddFocusable(page, 'b', 2);
        Draw();
        // Nothing has had the focus on this page, so even up and left have to lead to its first
        // component, `a` in row 1.
        EXPECT_EQ(Press(key), 'a') << key;
        root_.RemoveComponent(&page);
    }
}

TEST_F(WindowFocusTest, AnyMoveKeyFindsLastRemainingComponent) {
    const std::pair<const char*, std::function<void(UIComponent&)>> losses[] = {
        {"removed", [](auto& component) { component.GetParent()->RemoveComponent(&component); }},
        {"hidden", [](auto& component) { component.SetVisibility(UIComponent::HIDDEN); }},
        {"not focusable", [](auto& component) { component.SetFocusable(0); }},
    };
    // Covers 30 cases: three ways to lose the focus, two rows for the remaining component, and
    // five keys. In many of them nothing lies in the direction of the key, so MoveFromPlace has to
    // fall back to the order of Tab.
    for (const auto& [name, lose] : losses) {
        for (const int row : {0, 2}) {  // above the lost component, and below it
            for (const int key : MOVING_KEYS) {
                UIComponentContainer& page = AddPage();
                UIComponent& lost = AddFocusable(page, 'a', 1);
                UIComponent& remaining = AddFocusable(page, 'b', row);
                if (row == 0) {  // also before the lost component in the order of Tab
                    // AddFocusable appends, which would leave `b` behind `a` in the order of Tab
                    // although it lies above it. Adding it again at index 0 makes both orders
                    // agree.
                    page.RemoveComponent(&remaining);
                    page.AddComponent(&remaining, /*index=*/0, /*config=*/nullptr);
                }
                Draw();
                ASSERT_TRUE(lost.RequestFocus());
                lose(lost);
                Draw();
                EXPECT_EQ(Press(key), 'b') << name << ", row " << row << " key " << key;
                root_.RemoveComponent(&page);
            }
        }
    }
}

TEST_F(WindowFocusTest, KeysStartFromCardBelowRemovedButton) {
    // The tiles begin at y = 0, 20 and 40, and the star is removed from the middle one. Up must
    // lead to the tile above and down to the one below, past the card that lay under the star.
    for (const auto& [key, next] :
         {std::pair{KeyCode::TAB, 'c'}, {KeyCode::DPAD_UP, 'a'}, {KeyCode::DPAD_DOWN, 'c'}}) {
        UIComponentContainer& page = AddPage();
        UIComponent* star = nullptr;
        // Three tiles. In each, a star button lies over a card with another focusable component.
        for (const char name : {'a', 'b', 'c'}) {
            const RectT<int> whole(0, 0, 50, ROW);
            auto& tile = Add<UIComponentContainer>(page, {0, (name - 'a') * ROW, 50, ROW});
            AddFocusable(Add<UIComponentContainer>(tile, whole), name, 0);
            // Has the same bounds as the component in the card, and follows it in the tile. So Tab
            // from the place of the star goes on to `c`, and does not go back to `b`.
            UIComponent& starOfTile = AddFocusable(tile, '*', 0);
            if (name == 'b') {
                star = &starOfTile;
            }
        }
        Draw();
        ASSERT_TRUE(star->RequestFocus());
        star->GetParent()->RemoveComponent(star);
        Draw();
        EXPECT_EQ(Press(key), next);
        root_.RemoveComponent(&page);
    }
}

TEST_F(WindowFocusTest, KeysLeadIntoContainerThatHasLostFocus) {
    AddFocusable(root_, 'a', 0);
    auto& page = Add<UIComponentContainer>(root_, {0, ROW, 50, ROW});
    page.SetDescendantFocusability(UIComponentContainer::FOCUS_BEFORE_DESCENDANTS);
    AddFocusable(page, 'b', 0);
    Draw();
    for (const int key : {KeyCode::TAB, KeyCode::DPAD_DOWN, KeyCode::DPAD_LEFT}) {
        // The previous round has left the focus on `b`. A place in an open container is stored
        // only while nothing has the focus.
        root_.ClearFocus();
        WindowFocus::StartKeysFrom(page);
        // Even the left arrow leads into the container. `a`, which lies outside it, must not get
        // the focus.
        EXPECT_EQ(Press(key), 'b') << key;
    }
}

TEST_F(WindowFocusTest, FocusedComponentKeepsFocusAtEdge) {
    UIComponent& a = AddFocusable(root_, 'a', 0);
    AddFocusable(root_, 'b', 1);
    Draw();
    // Down and Tab are left out because they lead to `b`. The fallback to the order of Tab serves
    // keys that start from a place; a component that has the focus keeps it when nothing lies on
    // that side.
    for (const int key : {KeyCode::DPAD_LEFT, KeyCode::DPAD_UP, KeyCode::DPAD_RIGHT}) {
        ASSERT_TRUE(a.RequestFocus());
        EXPECT_EQ(Press(key), 'a');
    }
}

// Keys wait as long as a focus is pending. So a request has to end, whatever becomes of it.

TEST_F(WindowFocusTest, RequestEndsWhenComponentLeavesDuringLayout) {
    UIComponent& a = AddFocusable(root_, 'a', 0);
    UIComponent& b = AddFocusable(root_, 'b', 1);
    // Returns true although nothing has been laid out yet: the request is accepted and waits.
    EXPECT_TRUE(a.RequestFocus());
    // A list does this with an item that scrolls out of view.
    b.AddOnComponentAttachedToWindowCallback(
        [&](UIComponent*) { root_.UnboundComponentFromParent(&a); });
    Draw();
    // When `a` comes back, it does not wait for the focus.
    root_.BoundComponentToParent(&a, /*index=*/0, /*config=*/nullptr);
    root_.ClearFocus();
    Draw();
    // FindPendingFocus also returns null while the component is out of the window, so the check
    // means something only because `a` has been added again.
    EXPECT_EQ(root_.FindPendingFocus(), nullptr);
}

TEST_F(WindowFocusTest, RowUsedForAnotherItemNoLongerWaitsForFocus) {
    UIComponent& row = AddFocusable(root_, 'a', 0);
    Draw();
    root_.RemoveComponent(&row);  // its list may show another item in it later
    // The row is in no window, so the request can only wait with the row itself until it is laid
    // out.
    EXPECT_TRUE(row.RequestFocus());
    Draw();
    // Without this call, the row would take the focus in the layout below, as the component in
    // RequestGrantedOutsideLayoutEnds does.
    CancelPendingFocus(row);
    Draw();
    root_.AddComponent(&row);
    LayOutLikeItemOfScrollingList(row);
    EXPECT_EQ(root_.FindPendingFocus(), nullptr);
}

TEST_F(WindowFocusTest, WithdrawnRequestEnds) {
    UIComponent& a = AddFocusable(root_, 'a', 0);
    EXPECT_TRUE(a.RequestFocus());
    // No layout has come in between, so `a` does not have the focus yet. Clearing it has to
    // withdraw the waiting request.
    a.ClearFocus();
    EXPECT_EQ(root_.FindPendingFocus(), nullptr);
}

TEST_F(WindowFocusTest, RequestGrantedOutsideLayoutEnds) {
    UIComponent& a = AddFocusable(root_, 'a', 0);
    AddFocusable(root_, 'b', 1);
    Draw();
    root_.RemoveComponent(&a);
    EXPECT_TRUE(a.RequestFocus());
    root_.AddComponent(&a, /*index=*/0, /*config=*/nullptr);
    LayOutLikeItemOfScrollingList(a);
    ASSERT_EQ(GetFocused(), 'a');
    // Granting the request has to clear the pending component as well, although the layout of the
    // root took no part in it.
    EXPECT_EQ(root_.FindPendingFocus(), nullptr);
}

TEST_F(WindowFocusTest, FieldOfRowThatScrolledIntoViewGetsFocus) {
    auto& row = AddFocusable<UIComponentContainer>(root_, 'a', 0);
    Draw();
    root_.RemoveComponent(&row);
    EXPECT_TRUE(row.RequestFocus());
    root_.AddComponent(&row);
    LayOutLikeItemOfScrollingList(row);
    ASSERT_EQ(GetFocused(), 'a');

    auto& field = Make<UIComponent>();
    field.SetId('f');
    field.SetFocusable(UIComponent::FOCUSABLE);
    // The row already has the focus, granted during its own layout. The request of the field must
    // still be honoured when the field is placed in the row.
    EXPECT_TRUE(field.RequestFocus());  // it is in no window yet
    Place(row, field, {0, 0, 5, 5});
    Draw();
    EXPECT_EQ(GetFocused(), 'f');
}

/// A page with the components `a` and `b`, and a dialog over it with `o`. At first, the page is not
/// blocked.
class BlockedPageTest : public WindowFocusTest {
protected:
    // Runs after the members below are initialized, so both pages are laid out. Requests in the
    // tests then take effect at once and do not wait for a first layout.
    BlockedPageTest() { Draw(); }

    void OpenDialog() {
        // The page is blocked before the dialog is added, so it loses the focus and remembers the
        // place while the dialog is not yet there.
        page_.SetFocusBlocked(true);
        root_.AddComponent(&dialog_);
        Draw();
    }
    void CloseDialog() {
        page_.SetFocusBlocked(false);
        root_.RemoveComponent(&dialog_);
        Draw();
    }

    // The order of these members matters: each page has to exist before the components that are
    // added to it, and the dialog is added after the page that it covers.
    UIComponentContainer& page_ = AddPage();
    UIComponent& a_ = AddFocusable(page_, 'a', 0);
    UIComponent& b_ = AddFocusable(page_, 'b', 1);
    UIComponentContainer& dialog_ = AddPage();
    UIComponent& ok_ = AddFocusable(dialog_, 'o', 2);
};

TEST_F(BlockedPageTest, PageGetsFocusBackAfterDialog) {
    root_.RemoveComponent(&dialog_);
    for (const bool isDialogUsed : {false, true}) {
        ASSERT_TRUE(b_.RequestFocus());
        OpenDialog();
        // Opening the dialog does not give the focus to its component; that takes a key or a
        // request.
        EXPECT_EQ(GetFocused(), '-');
        if (isDialogUsed) {
            EXPECT_EQ(Press(KeyCode::TAB), 'o');
        }
        CloseDialog();
        // The place in a blocked page survives even when `o` has had the focus in the meantime. In
        // an open page, the focus of another component would have ended it.
        EXPECT_EQ(GetFocused(), 'b') << isDialogUsed;
    }
}

TEST_F(BlockedPageTest, NestedDialogsReturnFocusInTurn) {
    ASSERT_TRUE(b_.RequestFocus());
    page_.SetFocusBlocked(true);
    ASSERT_TRUE(ok_.RequestFocus());
    // Now two containers are closed, and each keeps a place of its own: `b` in the page and `o` in
    // the dialog. Opening them one after the other returns the focus in reverse order.
    dialog_.SetFocusBlocked(true);
    // A question opens over the dialog.
    UIComponentContainer& question = AddPage();
    AddFocusable(question, 'q', 3);
    Draw();
    EXPECT_EQ(Press(KeyCode::DPAD_UP), 'q');
    dialog_.SetFocusBlocked(false);
    root_.RemoveComponent(&question);
    Draw();
    EXPECT_EQ(GetFocused(), 'o');
    CloseDialog();
    EXPECT_EQ(GetFocused(), 'b');
}

TEST_F(BlockedPageTest, FadingDialogKeepsFocusUntilRemoved) {
    ASSERT_TRUE(b_.RequestFocus());
    page_.SetFocusBlocked(true);
    ASSERT_TRUE(ok_.RequestFocus());
    // The page can be used again while the dialog fades out.
    page_.SetFocusBlocked(false);
    Draw();
    // A component that merely lost the focus gets it back only when no other has it. So `b` waits
    // while `o` is still there, and its place must not be lost.
    EXPECT_EQ(GetFocused(), 'o');
    root_.RemoveComponent(&dialog_);
    Draw();
    EXPECT_EQ(GetFocused(), 'b');
}

TEST_F(BlockedPageTest, NeitherKeysNorRequestsLeadIntoBlockedPage) {
    ok_.SetUserNextFocus(FOCUS_LEFT, 'a');  // even this choice of the application has no effect
    ASSERT_TRUE(a_.RequestFocus());
    page_.SetFocusBlocked(true);
    Draw();
    for (const int key : MOVING_KEYS) {
        EXPECT_EQ(Press(key), 'o');
    }
    // Succeeds without moving the focus, because a request in a blocked page is stored as a place.
    // Being a request, it may later take the focus even from `o`.
    EXPECT_TRUE(b_.RequestFocus());
    EXPECT_EQ(GetFocused(), 'o');
    page_.SetFocusBlocked(false);
    Draw();
    EXPECT_EQ(GetFocused(), 'b') << "although the dialog is still open";
}

TEST_F(BlockedPageTest, LatestRequestWins) {
    UIComponent& c = AddFocusable(root_, 'c', 4);
    Draw();
    page_.SetFocusBlocked(true);
    // The request for `b` is only stored, and then `c`, outside the page, gets the focus at once.
    // The later request wins, so unblocking the page must not move the focus to `b`.
    EXPECT_TRUE(b_.RequestFocus() && c.RequestFocus());
    page_.SetFocusBlocked(false);
    Draw();
    EXPECT_EQ(GetFocused(), 'c');
}

TEST_F(BlockedPageTest, FocusReturnsToComponentOnlyAfterDialog) {
    ASSERT_TRUE(a_.RequestFocus());
    a_.SetVisibility(UIComponent::HIDDEN);
    page_.SetFocusBlocked(true);
    // `a` can be seen again but lies in a blocked page, so the frame must not give it the focus
    // and Enter finds nothing to click.
    a_.SetVisibility(UIComponent::VISIBLE);
    Draw();
    Press(KeyCode::ENTER);
    EXPECT_EQ(clicks_, "");
    CloseDialog();
    EXPECT_EQ(GetFocused(), 'a');
}

TEST_F(BlockedPageTest, ComponentDisabledWhileDialogClosesGetsFocusBack) {
    ASSERT_TRUE(b_.RequestFocus());
    page_.SetFocusBlocked(true);
    ASSERT_TRUE(ok_.RequestFocus());
    // No frame is drawn until `b` is enabled again. The page opens and `o` goes away while `b`
    // can't take the focus, and its place has to last through both.
    b_.SetEnabled(false);
    page_.SetFocusBlocked(false);
    root_.RemoveComponent(&dialog_);
    b_.SetEnabled(true);
    Draw();
    EXPECT_EQ(GetFocused(), 'b');
}

TEST_F(BlockedPageTest, RequestOfNewComponentWaitsForEndOfDialog) {
    for (const bool isInWindow : {true, false}) {
        // In the second round, the component is added and requests the focus while its page is out
        // of the window, so the request has to be carried along when the page returns.
        if (!isInWindow) {
            root_.RemoveComponent(&page_);
        }
        page_.SetFocusBlocked(true);
        const char name = isInWindow ? 'c' : 'd';
        UIComponent& added = AddFocusable(page_, name, 3);
        // The dialog takes the focus after the request. The new component still gets it at the
        // end, unlike in LatestRequestWins, where the later request came from outside the dialog.
        EXPECT_TRUE(added.RequestFocus() && ok_.RequestFocus());
        if (!isInWindow) {
            root_.AddComponent(&page_);
        }
        Draw();
        EXPECT_EQ(GetFocused(), 'o');
        CloseDialog();
        EXPECT_EQ(GetFocused(), name);
        root_.AddComponent(&dialog_);
        Draw();
    }
}

TEST_F(BlockedPageTest, RequestRefusedOutsideLayoutEnds) {
    for (const bool isInTouchMode : {false, true}) {
        page_.RemoveComponent(&a_);
        EXPECT_TRUE(a_.RequestFocus());
        // The request is refused either by the blocked page or by touch mode.
        page_.SetFocusBlocked(!isInTouchMode);
        Window().SetTouchMode(isInTouchMode);
        page_.AddComponent(&a_, /*index=*/0, /*config=*/nullptr);
        LayOutLikeItemOfScrollingList(a_);
        // `a` is back in the window, so null here means that the refusal has ended the request.
        // Otherwise keys would go on waiting for it.
        EXPECT_EQ(root_.FindPendingFocus(), nullptr) << isInTouchMode;
        page_.SetFocusBlocked(false);
    }
}

TEST_F(BlockedPageTest, FocusDoesNotReturnToComponentWhoseListenerOpensDialog) {
    int opened = 0;
    a_.SetOnFocusChangedCallback([&](UIComponent*, bool focused) {
        if (focused) {
            ++opened;
            page_.SetFocusBlocked(true);
            ok_.RequestFocus();
        }
    });
    a_.RequestFocus();
    ASSERT_EQ(GetFocused(), 'o');
    CloseDialog();
    // A second count would mean that the focus returned to `a` and its listener opened the dialog
    // again.
    EXPECT_EQ(opened, 1);
    EXPECT_EQ(Press(KeyCode::TAB), 'b');
}

TEST_F(BlockedPageTest, KeyAfterDialogStartsAtTopOfPageWithoutFocus) {
    for (const bool isUnblockedFirst : {false, true}) {
        page_.SetFocusBlocked(true);
        root_.AddComponent(&dialog_);
        Draw();
        ASSERT_TRUE(ok_.RequestFocus());
        if (isUnblockedFirst) {
            page_.SetFocusBlocked(false);
        }
        root_.RemoveComponent(&dialog_);
        page_.SetFocusBlocked(false);
        Draw();
        // `o` was in row 2, below both components of the page, so a key that started from there
        // would find nothing further down. The page has no place of its own, and its first
        // component is expected.
        EXPECT_EQ(Press(KeyCode::DPAD_DOWN), 'a') << isUnblockedFirst;
        root_.ClearFocus();
    }
}

TEST_F(BlockedPageTest, KeyAfterDialogStartsFromComponentDisabledMeanwhile) {
    AddFocusable(page_, 'c', 2);
    ASSERT_TRUE(b_.RequestFocus());
    OpenDialog();
    ASSERT_TRUE(ok_.RequestFocus());
    b_.SetEnabled(false);
    CloseDialog();
    ASSERT_EQ(GetFocused(), '-');
    // `b` can't take the focus but still marks where keys start: Tab goes on to `c`. From the top
    // of the page it would reach `a`.
    EXPECT_EQ(Press(KeyCode::TAB), 'c');
}

TEST_F(BlockedPageTest, KeyAfterPanelBesidePageStartsFromComponentDisabledMeanwhile) {
    AddFocusable(page_, 'c', 2);
    // Limits the page to y from 0 to 60. The panel takes the next 20, so it lies beside the page
    // and not over it.
    page_.SetHeight(3 * ROW);
    root_.RemoveComponent(&dialog_);
    auto& panel = Add<UIComponentContainer>(root_, {0, 3 * ROW, 50, ROW});
    UIComponent& ok = AddFocusable(panel, 'k', 0);
    Draw();
    ASSERT_TRUE(b_.RequestFocus());
    page_.SetFocusBlocked(true);
    ASSERT_TRUE(ok.RequestFocus());
    b_.SetEnabled(false);
    page_.SetFocusBlocked(false);
    root_.RemoveComponent(&panel);  // leaves a gap behind `c`
    Draw();
    ASSERT_EQ(GetFocused(), '-');
    // Two places compete here, `b` in the page and the gap left by the panel. The one in the page
    // has to win, as `c` is what follows `b`.
    EXPECT_EQ(Press(KeyCode::TAB), 'c');
}

TEST_F(BlockedPageTest, OnlyRequestTakesFocusFromDialogWhenPageIsUnblocked) {
    auto& view = Add<Scroller>(page_, WHOLE);
    UIComponent& c = AddFocusable(view, 'c', 2);
    for (const FocusCause cause : {FocusCause::SUCCESSOR, FocusCause::REQUEST}) {
        page_.SetFocusBlocked(true);
        Draw();
        ASSERT_TRUE(ok_.RequestFocus());
        // The page is blocked, so either cause only leaves a place. The cause decides whether that
        // place may later take the focus from `o`.
        WindowFocus::Give(c, cause);
        page_.SetFocusBlocked(false);
        Draw();
        EXPECT_EQ(GetFocused(), cause == FocusCause::REQUEST ? 'c' : 'o');
    }
    // Two rounds, but one entry: as SUCCESSOR, `c` never got the focus. The request keeps its
    // cause while it waits, so the view scrolls for it when the page opens.
    EXPECT_THAT(view.causes, ElementsAre(FocusCause::REQUEST));
}

TEST_F(BlockedPageTest, PageGetsFocusBackAfterDialogOpenedByClosingOne) {
    ASSERT_TRUE(b_.RequestFocus());
    OpenDialog();
    ASSERT_TRUE(ok_.RequestFocus());
    // Set only after `o` has the focus, so it first runs when `o` loses it. CloseDialog unblocks
    // the page, and then removing the dialog blocks it again before a frame could return the focus
    // to `b`.
    ok_.SetOnFocusChangedCallback([&](auto*, bool) { page_.SetFocusBlocked(true); });
    CloseDialog();
    ASSERT_EQ(GetFocused(), '-');
    page_.SetFocusBlocked(false);
    Draw();
    EXPECT_EQ(GetFocused(), 'b');
}

TEST_F(BlockedPageTest, PageWithForgottenPlaceGetsNoFocusBack) {
    ASSERT_TRUE(a_.RequestFocus());
    OpenDialog();
    // Also covers places of components below the page, here that of `a`. The returned places are
    // dropped, so nothing is left to restore when the page opens.
    WindowFocus::Of(page_)->RemovePlacesIn(page_);
    CloseDialog();
    EXPECT_EQ(GetFocused(), '-');
}

}  // namespace
}  // namespace KIVO::QOR
