#include "qor/component/window_focus.h"

#include "qor/event/key_codes.h"
#include "qor/event/key_event.h"
#include "qor/label/ui_text.h"
#include "testing/root_fixture.h"

namespace KIVO::QOR {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using enum UIComponent::FocusSide;

constexpr int MOVING_KEYS[] = {KeyCode::TAB, KeyCode::DPAD_LEFT, KeyCode::DPAD_UP,
                               KeyCode::DPAD_RIGHT, KeyCode::DPAD_DOWN};

class WindowFocusTest : public RootFixture {
protected:
    static constexpr int ROW = 20;

    /// Adds a focusable component in the row `y`. Its name is its id.
    template <typename T = UIComponent>
    T& AddFocusable(UIComponentContainer& parent, char name, int row) {
        T& component = Add<T>(parent, {0, row * ROW, 9, 9});
        component.SetFocusable(UIComponent::FOCUSABLE);
        component.SetId(name);
        component.SetOnFocusChangedCallback([&events = events_, name](UIComponent*, bool focused) {
            events.push_back({focused ? '+' : '-', name});
        });
        component.SetOnClickCallback([&clicks = clicks_, name](UIComponent*) { clicks += name; });
        return component;
    }

    UIComponentContainer& AddPage() { return Add<UIComponentContainer>(root_, WHOLE); }

    /// Returns the name of the focused component; a dash for none.
    char GetFocused() {
        const UIComponent* focused = root_.FindFocus();
        return focused != nullptr ? static_cast<char>(focused->GetId()) : '-';
    }

    char Press(int key) {
        root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, key));
        root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_UP, key));
        return GetFocused();
    }

    std::vector<std::string> TakeEvents() { return std::exchange(events_, {}); }

    std::string& clicks_ = Make<std::string>();

private:
    std::vector<std::string>& events_ = Make<std::vector<std::string>>();
};

struct Obstacle {
    const char* name;
    std::function<void(UIComponent&, bool isThere)> set;
};

const Obstacle OBSTACLES[] = {
    {"hidden",
     [](UIComponent& component, bool isThere) {
         component.SetVisibility(isThere ? UIComponent::HIDDEN : UIComponent::VISIBLE);
     }},
    {"in a hidden page",
     [](UIComponent& component, bool isThere) {
         component.GetParent()->SetVisibility(isThere ? UIComponent::HIDDEN : UIComponent::VISIBLE);
     }},
    {"not focusable",
     [](UIComponent& component, bool isThere) {
         component.SetFocusable(isThere ? 0u : unsigned{UIComponent::FOCUSABLE});
     }},
    {"disabled", [](UIComponent& component, bool isThere) { component.SetEnabled(!isThere); }},
};

TEST_F(WindowFocusTest, ComponentGetsTheFocusBackWithTheFrameInWhichItCanTakeIt) {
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
            obstacle.set(a, true);
            RunUntilIdle();
            EXPECT_EQ(GetFocused(), '-');
            TakeEvents();
            obstacle.set(a, false);
            RunUntilIdle();
            EXPECT_EQ(GetFocused(), 'a');
            EXPECT_THAT(TakeEvents(), ElementsAre("+a"));
            root_.RemoveRemoveAllComponents();
        }
    }
}

TEST_F(WindowFocusTest, ComponentDoesNotTakeTheFocusBackFromAnother) {
    UIComponentContainer& page = AddPage();
    UIComponent& a = AddFocusable(page, 'a', 0);
    UIComponent& b = AddFocusable(root_, 'b', 1);
    Draw();
    for (const bool byKey : {false, true}) {
        ASSERT_TRUE(a.RequestFocus());
        a.SetVisibility(UIComponent::HIDDEN);
        Draw();
        byKey ? Press(KeyCode::TAB) : b.RequestFocus();
        a.SetVisibility(UIComponent::VISIBLE);
        Draw();
        EXPECT_EQ(GetFocused(), 'b');
        b.ClearFocus();
        Draw();
        EXPECT_EQ(GetFocused(), '-') << "a had its time";
    }
}

TEST_F(WindowFocusTest, NothingScrollsWhenAComponentGetsTheFocusBack) {
    struct Scroller : UIComponentContainer {
        void ScrollByFocusChange() override { ++scrolls; }
        int scrolls = 0;
    };
    auto& view = Add<Scroller>(root_, WHOLE);
    UIText& a = AddFocusable<UIText>(view, 'a', 0);
    Draw();
    ASSERT_TRUE(a.RequestFocus());
    EXPECT_EQ(view.scrolls, 1);
    for (const Obstacle& obstacle : OBSTACLES) {
        obstacle.set(a, true);
        Draw();
        obstacle.set(a, false);
        RunUntilIdle();
        EXPECT_EQ(GetFocused(), 'a');
        EXPECT_EQ(view.scrolls, 1) << obstacle.name;
    }
}

TEST_F(WindowFocusTest, ComponentThatItsOwnListenerDisablesGetsNoFocusBack) {
    for (const Obstacle& obstacle : OBSTACLES) {
        UIText& a = AddFocusable<UIText>(AddPage(), 'a', 0);
        AddFocusable(root_, 'b', 1);
        Draw();
        a.SetOnFocusChangedCallback([&](UIComponent*, bool focused) {
            focused ? obstacle.set(a, true) : void();  // while it loads data
        });
        a.RequestFocus();
        Draw();
        obstacle.set(a, false);
        Draw();
        EXPECT_EQ(GetFocused(), '-') << obstacle.name;
        EXPECT_EQ(Press(KeyCode::TAB), 'b') << obstacle.name;
        root_.RemoveRemoveAllComponents();
    }
}

TEST_F(WindowFocusTest, TextThatItsOwnListenerDisablesForATaskKeepsTheFocus) {
    UIText& a = AddFocusable<UIText>(root_, 'a', 0);
    Draw();
    for (const bool staysDisabled : {false, true}) {
        a.SetOnFocusChangedCallback([&](UIComponent*, bool focused) {
            if (focused) {
                WindowFocus::SetEnabledForTask(a, false);
                a.SetEnabled(!staysDisabled);
            }
        });
        a.RequestFocus();
        Draw();
        EXPECT_EQ(GetFocused(), staysDisabled ? '-' : 'a');
        a.SetEnabled(true);
        Draw();
        EXPECT_EQ(GetFocused(), staysDisabled ? '-' : 'a');
    }
}

TEST_F(WindowFocusTest, EnterAndSpaceBringNoFocusBack) {
    UIComponent& a = AddFocusable(root_, 'a', 0);
    Draw();
    for (const int key : {KeyCode::ENTER, KeyCode::SPACE}) {
        ASSERT_TRUE(a.RequestFocus());
        a.SetVisibility(UIComponent::HIDDEN);
        Draw();
        a.SetVisibility(UIComponent::VISIBLE);
        EXPECT_EQ(Press(key), '-');
        Draw();
        EXPECT_EQ(GetFocused(), 'a');
    }
    EXPECT_EQ(clicks_, "");
}

TEST_F(WindowFocusTest, AnyKeyFindsAComponentOnAPageWhereNothingHasHadTheFocus) {
    for (const int key : MOVING_KEYS) {
        UIComponentContainer& page = AddPage();
        AddFocusable(page, 'a', 1);
        AddFocusable(page, 'b', 2);
        Draw();
        EXPECT_EQ(Press(key), 'a') << key;
        root_.RemoveComponent(&page);
    }
}

TEST_F(WindowFocusTest, AnyKeyFindsTheLastComponentThatIsLeft) {
    const std::function<void(UIComponent&)> losses[] = {
        [](UIComponent& component) { component.GetParent()->RemoveComponent(&component); },
        [](UIComponent& component) { component.SetVisibility(UIComponent::HIDDEN); },
        [](UIComponent& component) { component.SetFocusable(0); },
    };
    for (const auto& lose : losses) {
        for (const int row : {0, 2}) {  // above the lost component, and below it
            for (const int key : MOVING_KEYS) {
                UIComponentContainer& page = AddPage();
                UIComponent& lost = AddFocusable(page, 'a', 1);
                UIComponent& left = AddFocusable(page, 'b', row);
                if (row == 0) {
                    page.RemoveComponent(&left);
                    page.AddComponent(&left, 0, nullptr);
                }
                Draw();
                ASSERT_TRUE(lost.RequestFocus());
                lose(lost);
                Draw();
                EXPECT_EQ(Press(key), 'b') << &lose - losses << " row " << row << " key " << key;
                root_.RemoveComponent(&page);
            }
        }
    }
}

TEST_F(WindowFocusTest, KeysGoOnFromTheCardUnderAButtonThatIsRemoved) {
    for (const auto& [key, next] :
         {std::pair{KeyCode::TAB, 'c'}, {KeyCode::DPAD_UP, 'a'}, {KeyCode::DPAD_DOWN, 'c'}}) {
        UIComponentContainer& page = AddPage();
        UIComponent* star = nullptr;
        for (const char name : {'a', 'b', 'c'}) {
            const RectT<int> whole(0, 0, 50, ROW);
            auto& tile = Add<UIComponentContainer>(page, {0, (name - 'a') * ROW, 50, ROW});
            AddFocusable(Add<UIComponentContainer>(tile, whole), name, 0);
            UIComponent& last = AddFocusable(tile, '*', 0);
            star = name == 'b' ? &last : star;
        }
        Draw();
        ASSERT_TRUE(star->RequestFocus());
        star->GetParent()->RemoveComponent(star);
        Draw();
        EXPECT_EQ(Press(key), next);
        root_.RemoveComponent(&page);
    }
}

TEST_F(WindowFocusTest, FocusedComponentKeepsTheFocusAtAnEdge) {
    UIComponent& a = AddFocusable(root_, 'a', 0);
    AddFocusable(root_, 'b', 1);
    Draw();
    for (const int key : {KeyCode::DPAD_LEFT, KeyCode::DPAD_UP, KeyCode::DPAD_RIGHT}) {
        ASSERT_TRUE(a.RequestFocus());
        EXPECT_EQ(Press(key), 'a');
    }
}

TEST_F(WindowFocusTest, KeysMoveOnFromARequestWhoseComponentLeavesDuringTheLayout) {
    UIComponent& a = AddFocusable(root_, 'a', 0);
    UIComponent& b = AddFocusable(root_, 'b', 1);
    EXPECT_TRUE(a.RequestFocus());
    // As a list does with an item that scrolls away.
    b.AddOnComponentAttachedToWindowCallback(
        [&](UIComponent*) { root_.UnboundComponentFromParent(&a); });
    Draw();
    root_.BoundComponentToParent(&a, 0, nullptr);
    root_.ClearFocus();
    Draw();
    EXPECT_EQ(root_.FindPendingFocus(), nullptr);
}

TEST_F(WindowFocusTest, KeysMoveOnFromARequestThatWasGrantedOutsideALayout) {
    UIComponent& a = AddFocusable(root_, 'a', 0);
    AddFocusable(root_, 'b', 1);
    Draw();
    root_.RemoveComponent(&a);
    EXPECT_TRUE(a.RequestFocus());
    root_.AddComponent(&a, 0, nullptr);
    // As a list does with an item that it brings while it scrolls.
    a.Measure(MeasureSpec::Make(9, MeasureSpec::EXACTLY),
              MeasureSpec::Make(9, MeasureSpec::EXACTLY));
    a.Layout({0, 0, 9, 9});
    ASSERT_EQ(GetFocused(), 'a');
    EXPECT_EQ(root_.FindPendingFocus(), nullptr);
}

/// A page with two components and a dialog with one, in this order.
class BlockedPageTest : public WindowFocusTest {
protected:
    BlockedPageTest() { Draw(); }

    void OpenDialog() {
        page_.SetFocusBlocked(true);
        root_.AddComponent(&dialog_);
        Draw();
    }
    void CloseDialog() {
        page_.SetFocusBlocked(false);
        root_.RemoveComponent(&dialog_);
        Draw();
    }

    UIComponentContainer& page_ = AddPage();
    UIComponent& a_ = AddFocusable(page_, 'a', 0);
    UIComponent& b_ = AddFocusable(page_, 'b', 1);
    UIComponentContainer& dialog_ = AddPage();
    UIComponent& ok_ = AddFocusable(dialog_, 'o', 2);
};

TEST_F(BlockedPageTest, PageGetsItsFocusBackWhenTheDialogHasGone) {
    root_.RemoveComponent(&dialog_);
    for (const bool isUsed : {false, true}) {
        ASSERT_TRUE(b_.RequestFocus());
        OpenDialog();
        EXPECT_EQ(GetFocused(), '-');
        EXPECT_EQ(isUsed ? Press(KeyCode::TAB) : 'o', 'o');
        CloseDialog();
        EXPECT_EQ(GetFocused(), 'b') << isUsed;
    }
}

TEST_F(BlockedPageTest, DialogsReturnTheFocusOneAfterTheOther) {
    ASSERT_TRUE(b_.RequestFocus());
    page_.SetFocusBlocked(true);
    ASSERT_TRUE(ok_.RequestFocus());
    dialog_.SetFocusBlocked(true);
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

TEST_F(BlockedPageTest, DialogThatFadesOutKeepsTheFocusUntilItGoes) {
    ASSERT_TRUE(b_.RequestFocus());
    page_.SetFocusBlocked(true);
    ASSERT_TRUE(ok_.RequestFocus());
    page_.SetFocusBlocked(false);
    Draw();
    EXPECT_EQ(GetFocused(), 'o');
    root_.RemoveComponent(&dialog_);
    Draw();
    EXPECT_EQ(GetFocused(), 'b');
}

TEST_F(BlockedPageTest, NeitherKeysNorRequestsLeadIntoThePage) {
    ok_.SetUserNextFocus(FOCUS_LEFT, 'a');
    ASSERT_TRUE(a_.RequestFocus());
    page_.SetFocusBlocked(true);
    Draw();
    for (const int key : MOVING_KEYS) {
        EXPECT_EQ(Press(key), 'o');
    }
    EXPECT_TRUE(b_.RequestFocus());
    EXPECT_EQ(GetFocused(), 'o');
    page_.SetFocusBlocked(false);
    Draw();
    EXPECT_EQ(GetFocused(), 'b') << "though the dialog is still there";
}

TEST_F(BlockedPageTest, LatestRequestWins) {
    UIComponent& c = AddFocusable(root_, 'c', 4);
    Draw();
    page_.SetFocusBlocked(true);
    EXPECT_TRUE(b_.RequestFocus() && c.RequestFocus());
    page_.SetFocusBlocked(false);
    Draw();
    EXPECT_EQ(GetFocused(), 'c');
}

TEST_F(BlockedPageTest, ComponentThatCanTakeTheFocusAgainWaitsForTheEndOfTheDialog) {
    ASSERT_TRUE(a_.RequestFocus());
    a_.SetVisibility(UIComponent::HIDDEN);
    page_.SetFocusBlocked(true);
    a_.SetVisibility(UIComponent::VISIBLE);
    Draw();
    Press(KeyCode::ENTER);
    EXPECT_EQ(clicks_, "");
    CloseDialog();
    EXPECT_EQ(GetFocused(), 'a');
}

TEST_F(BlockedPageTest, ComponentThatIsDisabledWhileTheDialogClosesGetsTheFocusBack) {
    ASSERT_TRUE(b_.RequestFocus());
    page_.SetFocusBlocked(true);
    ASSERT_TRUE(ok_.RequestFocus());
    b_.SetEnabled(false);
    page_.SetFocusBlocked(false);
    root_.RemoveComponent(&dialog_);
    b_.SetEnabled(true);
    Draw();
    EXPECT_EQ(GetFocused(), 'b');
}

TEST_F(BlockedPageTest, RequestOfAComponentWithoutAFrameWaitsToo) {
    for (const bool isInWindow : {true, false}) {
        isInWindow ? void() : void(root_.RemoveComponent(&page_));
        page_.SetFocusBlocked(true);
        UIComponent& c = AddFocusable(page_, 'c', 3);
        EXPECT_TRUE(c.RequestFocus() && ok_.RequestFocus());
        isInWindow ? void() : void(root_.AddComponent(&page_));
        Draw();
        EXPECT_EQ(GetFocused(), 'o');
        CloseDialog();
        EXPECT_EQ(GetFocused(), 'c') << isInWindow;
        root_.AddComponent(&dialog_);
        Draw();
    }
}

TEST_F(BlockedPageTest, KeysMoveOnFromARequestThatIsRefusedOutsideALayout) {
    for (const bool isInTouchMode : {false, true}) {
        page_.RemoveComponent(&a_);
        EXPECT_TRUE(a_.RequestFocus());
        page_.SetFocusBlocked(!isInTouchMode);
        Window().SetTouchMode(isInTouchMode);
        page_.AddComponent(&a_, 0, nullptr);
        // As a list does with an item that it brings while it scrolls.
        a_.Measure(MeasureSpec::Make(9, MeasureSpec::EXACTLY),
                   MeasureSpec::Make(9, MeasureSpec::EXACTLY));
        a_.Layout({0, 0, 9, 9});
        EXPECT_EQ(root_.FindPendingFocus(), nullptr) << isInTouchMode;
        page_.SetFocusBlocked(false);
    }
}

TEST_F(BlockedPageTest, ComponentWhoseListenerOpensADialogGetsNoFocusBack) {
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
    EXPECT_EQ(opened, 1);
    EXPECT_EQ(Press(KeyCode::TAB), 'b');
}

TEST_F(BlockedPageTest, FirstKeyAfterADialogStartsAtTheTopOfAPageThatHadNoFocus) {
    for (const bool isUnblockedFirst : {false, true}) {
        page_.SetFocusBlocked(true);
        root_.AddComponent(&dialog_);
        Draw();
        ASSERT_TRUE(ok_.RequestFocus());
        page_.SetFocusBlocked(!isUnblockedFirst);
        root_.RemoveComponent(&dialog_);
        page_.SetFocusBlocked(false);
        Draw();
        EXPECT_EQ(Press(KeyCode::DPAD_DOWN), 'a') << isUnblockedFirst;
        root_.ClearFocus();
    }
}

TEST_F(BlockedPageTest, ClearedPageGetsNoFocusBack) {
    ASSERT_TRUE(a_.RequestFocus());
    OpenDialog();
    WindowFocus::Of(page_)->TakePlacesIn(page_);
    CloseDialog();
    EXPECT_EQ(GetFocused(), '-');
}

}  // namespace
}  // namespace KIVO::QOR
