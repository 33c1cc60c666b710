/*
 * Checks how the focus moves among components, what waits for a layout, where keys lead, and what
 * the screen shows of it. The fixtures give each component a letter as its id and log its focus
 * changes as short strings, so that a test can compare whole sequences of events or the names of
 * the focused components. A request for the focus is decided at once for a component that is laid
 * out, while for a new one it waits. So most tests add components, call Draw to lay them out, act,
 * and then look at the events, the focus or the pixels in `received`.
 */
#include <chrono>
#include <map>
#include <tuple>

#include "gmock/gmock.h"
#include "qor/component/ui_component_tree_observer.h"
#include "qor/component/ui_relief.h"
#include "qor/element/focus_element.h"
#include "qor/element/layer_element.h"
#include "qor/element/state_element.h"
#include "qor/event/key_codes.h"
#include "qor/event/key_event.h"
#include "qor/event/rotation_event.h"
#include "qor/layout/ui_directional_layout.h"
#include "testing/capture_log.h"
#include "testing/host_owned.h"
#include "testing/root_fixture.h"

namespace KIVO::QOR {
namespace {

using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;
using Events = std::vector<std::string>;
using enum UIComponent::FocusSide;

/// Returns the letter that is the component's id, or a dash for null.
char NameOf(const UIComponent* component) {
    // The inverse of Watch, which stores the letter as the id.
    return component != nullptr ? static_cast<char>(component->GetId()) : '-';
}

// Collects the events of the watched components in one list, so the order between different
// components and between callbacks and observers can be checked too.
class FocusTest : public RootFixture {
protected:
    // With a density of 3, a length of 2 vp is 6 pixels, on which the numbers in the smart window
    // test rest.
    explicit FocusTest(int deviceType = 0) : RootFixture(SIZE, SIZE, /*density=*/3, deviceType) {
        Watch(root_, 'R');
    }

    /// Records "+a" and "-a" for the component's own callback, and "a>b" for its tree observer. If
    /// nothing had the focus before, that is "->b".
    void Watch(UIComponent& component, char name) {
        // The id serves for more than NameOf: SetUserNextFocus also names its target by this
        // letter.
        component.SetId(name);
        // The callback holds the list and not the fixture. A test that sets a callback of its own
        // replaces this one, and then "+a" and "-a" are missing from the events of that component,
        // while those of the observer still come.
        component.SetOnFocusChangedCallback([&events = events_, name](UIComponent*, bool focused) {
            events.push_back({focused ? '+' : '-', name});
        });
        // Each watched component registers here, the root and the groups too. Yet a move from `a`
        // to `b` is expected to give a single "a>b", so an entry also tells that no second
        // component reported the same change.
        component.GetTreeObserver()->AddOnGlobalFocusChangeCallback(
            [&events = events_](const UIComponent* from, const UIComponent* to) {
                events.push_back({NameOf(from), '>', NameOf(to)});
            });
    }

    // The default frame puts components on top of each other, which does no harm where a test asks
    // for the order or for requests. Tests with arrow keys pass frames of their own, or use a
    // layout that places the components.
    template <typename T = UIComponent>
    T& AddFocusable(UIComponentContainer& parent, char name,
                    const RectT<int>& frame = {0, 0, 9, 9}) {
        T& component = Add<T>(parent, frame);
        component.SetFocusable(UIComponent::FOCUSABLE);
        Watch(component, name);
        return component;
    }

    // A group is watched but not made focusable here. It covers the root, so the frames of its
    // children can be read as positions in the root.
    UIComponentContainer& AddGroup(UIComponentContainer& parent, char name) {
        auto& group = Add<UIComponentContainer>(parent, WHOLE);
        Watch(group, name);
        return group;
    }

    /// Returns the names of all focused components. Checks that the links from the root lead there.
    std::string Focused() {
        // Collects each focused component instead of stopping at the first. If two had the focus
        // by mistake, the result would have two letters and match none of the expected names.
        std::string names;
        const std::function<void(UIComponent&)> visit = [&](UIComponent& component) {
            if (component.IsFocused()) {
                names += NameOf(&component);
            }
            // HasFocus must hold for the focused component and the containers above it, and for no
            // others. Comparing it with a search in the same subtree finds links that were left
            // behind when the focus moved or a child was removed.
            EXPECT_EQ(component.HasFocus(), component.FindFocus() != nullptr);
            if (auto* container = QorDynamicCast<UIComponentContainer>(&component)) {
                container->ForEachChild(visit);
            }
        };
        visit(root_);
        // Containers are visited before their children, so the first letter belongs to the
        // outermost focused component. Without a focus, the search from the root must give null,
        // which is the dash.
        EXPECT_EQ(NameOf(root_.FindFocus()), names.empty() ? '-' : names[0]);
        return names;
    }

    /// Returns the name of the component that has the focus after the key.
    std::string Press(int key) {
        // Sends just the press. A test that needs a click has to send KEY_UP as well, since the
        // click comes with the release.
        root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, key));
        return Focused();
    }

    /// Returns an empty page outside the window. AddGroup, which sets its size, also adds it to the
    /// root.
    UIComponentContainer& MakePageOutsideWindow() {
        // Children that are added to the page afterwards have not been in a window yet. That
        // differs from a page which was drawn and then removed, and the two are expected to treat
        // a later request in the window differently.
        UIComponentContainer& page = AddGroup(root_, 'G');
        root_.RemoveComponent(&page);
        return page;
    }

    // Empties the list, so the next check sees just what happened since this call. Many tests call
    // it without using the result, to drop the events of their preparation.
    Events TakeEvents() { return std::exchange(events_, {}); }

private:
    Events& events_ = Make<Events>();  // outlives the components
};

// Fixes the order of the notifications: first the component that loses the focus, then the
// observer, then the component that gains it. The first request has no loser and so begins with
// the observer.
TEST_F(FocusTest, FocusMoveNotifiesComponentsAndObservers) {
    UIComponent& a = AddFocusable(AddGroup(root_, 'G'), 'a');
    UIComponent& b = AddFocusable(AddGroup(root_, 'H'), 'b');
    Draw();
    EXPECT_TRUE(a.RequestFocus());
    EXPECT_THAT(TakeEvents(), ElementsAre("->a", "+a"));
    EXPECT_TRUE(b.RequestFocus());
    EXPECT_THAT(TakeEvents(), ElementsAre("-a", "a>b", "+b"));
    EXPECT_EQ(Focused(), "b");
}

// When the focus is cleared, the event names the same component on both sides, "a>a" and not
// "a>-". Code that listens must not take this for a move to `a`.
TEST_F(FocusTest, ComponentThatLosesFocusReportsItselfAsNewFocus) {
    UIComponent& a = AddFocusable(AddGroup(root_, 'G'), 'a');
    Draw();
    a.RequestFocus();
    TakeEvents();
    // A repeated request takes the focus away and gives it back.
    EXPECT_TRUE(a.RequestFocus());
    // The first two events are the clearing and the last two a fresh gain from nothing, hence
    // "->a" in the middle.
    EXPECT_THAT(TakeEvents(), ElementsAre("-a", "a>a", "->a", "+a"));
    root_.ClearFocus();
    EXPECT_THAT(TakeEvents(), ElementsAre("-a", "a>a"));
    EXPECT_EQ(Focused(), "");
}

// Moving from `a` to `b` leaves the input method running, so that typing can go on in the next
// field. Clearing stops it, and that includes the clearing within a repeated request.
TEST_F(FocusTest, InputMethodStopsWhenFocusIsClearedButNotWhenItMoves) {
    UIComponent& a = AddFocusable(root_, 'a');
    UIComponent& b = AddFocusable(root_, 'b');
    int stops = 0;
    Window().SetStopInputMethodCallback([&] { ++stops; });
    Draw();
    a.RequestFocus();
    b.RequestFocus();
    EXPECT_EQ(stops, 0);
    b.RequestFocus();  // clears the focus first
    EXPECT_EQ(stops, 1);
    root_.ClearFocus();
    EXPECT_EQ(stops, 2);
}

TEST_F(FocusTest, RequestFailsIfComponentCannotTakeFocus) {
    // Touch mode has to stay last. It changes the window and is not undone, so it would make the
    // requests of later entries fail for the wrong reason. The other entries change just the
    // component or the group that the loop makes anew.
    const std::pair<const char*, std::function<void(UIComponent&)>> obstacles[] = {
        {"not focusable", [](UIComponent& c) { c.SetFocusable(0); }},
        {"not clickable", [](UIComponent& c) { c.SetFocusable(UIComponent::FOCUS_ADAPTABLE); }},
        {"disabled", [](UIComponent& c) { c.SetEnabled(false); }},
        {"invisible", [](UIComponent& c) { c.SetVisibility(UIComponent::INVISIBLE); }},
        {"in an invisible container",
         [](UIComponent& c) { c.GetParent()->SetVisibility(UIComponent::INVISIBLE); }},
        {"without height", [](UIComponent& c) { c.SetHeight(0); }},
        {"in touch mode", [&](UIComponent&) { Window().SetTouchMode(true); }},
    };
    for (const auto& [name, apply] : obstacles) {
        UIComponent& a = AddFocusable(AddGroup(root_, 'G'), 'a');
        // Without this layout, the request would be kept for later and return true, whatever the
        // obstacle is.
        Draw();
        apply(a);
        EXPECT_FALSE(a.RequestFocus()) << name;
    }
    // A refused request must be silent too: over all the obstacles, no component has gained or
    // lost the focus.
    EXPECT_THAT(TakeEvents(), IsEmpty());
}

// The two settings are tied in both directions: turning on focus in touch mode makes the root
// focusable, and making it unfocusable turns focus in touch mode off.
TEST_F(FocusTest, ComponentFocusableInTouchModeIsAlwaysFocusable) {
    root_.SetFocusableInTouchMode(true);
    EXPECT_EQ(root_.GetFocusable(), UIComponent::FOCUSABLE);
    root_.SetFocusable(0);
    EXPECT_FALSE(root_.IsFocusableInTouchMode());
}

// The root is focusable in touch mode as well, so the different results come from the mode and not
// from a root that is unable to take the focus.
TEST_F(FocusTest, RootTakesLostFocusOnlyOutsideTouchMode) {
    root_.SetFocusableInTouchMode(true);
    UIComponent& a = AddFocusable(root_, 'a');
    a.SetFocusableInTouchMode(true);
    Draw();
    a.RequestFocus();
    a.ClearFocus();
    EXPECT_EQ(Focused(), "R");

    Window().SetTouchMode(true);
    EXPECT_TRUE(a.RequestFocus());
    // Making `a` unfocusable takes the focus from it. Outside touch mode the root would be the
    // next to get it.
    a.SetFocusable(0);
    EXPECT_EQ(Focused(), "");
}

// A request before the first layout returns true, although the component has no focus yet and
// nobody is notified. STATE_FOCUS_PENDING marks the wait and must be gone once the focus has
// arrived.
TEST_F(FocusTest, RequestWaitsForFirstLayout) {
    UIComponent& a = AddFocusable(root_, 'a');
    EXPECT_TRUE(a.RequestFocus());
    EXPECT_EQ(Focused(), "");
    EXPECT_THAT(TakeEvents(), IsEmpty());
    Draw();
    EXPECT_EQ(Focused(), "a");
    EXPECT_FALSE(a.HasState(STATE_FOCUS_PENDING));

    UIComponent& b = AddFocusable(root_, 'b');
    EXPECT_TRUE(b.RequestFocus());
    // `b` does not have the focus, but ClearFocus also withdraws its waiting request. So the next
    // layout leaves the focus with `a`.
    b.ClearFocus();
    Draw();
    EXPECT_EQ(Focused(), "a");
}

// Requests that wait and requests of a component already shown count in the order in which they
// were made. In "asb", for example, `s` comes after `a`, but `b` comes last and gets the focus.
TEST_F(FocusTest, LastRequestBeforeLayoutWins) {
    // Each letter is a component that requests the focus: `a` and `b` are on a new page, and `s` is
    // already shown.
    for (const std::string requests : {"ab", "ba", "as", "sa", "asb", "bsa", "abs"}) {
        UIComponent& shown = AddFocusable(root_, 's');
        Draw();
        UIComponentContainer& page = AddGroup(root_, 'G');
        // `a` lies one level deeper than `b`, so the result cannot come from the order in which
        // the layout reaches them: "ab" and "ba" must differ.
        const std::map<char, UIComponent*> components{
            {'a', &AddFocusable(AddGroup(page, 'H'), 'a')},
            {'b', &AddFocusable(page, 'b')},
            {'s', &shown}};
        for (const char name : requests) {
            EXPECT_TRUE(components.at(name)->RequestFocus());
        }
        // Drops what the requests themselves caused, so the count below covers just the layout.
        TakeEvents();
        Draw();
        EXPECT_EQ(Focused(), requests.substr(requests.size() - 1)) << requests;
        // At most "-s", "s>a" and "+a": no other component had the focus in between.
        EXPECT_LE(TakeEvents().size(), 3u);
        // The next round adds a new `s` and a new page. Components left from this one would appear
        // in Focused as well.
        root_.RemoveRemoveAllComponents();
    }
}

// Both requests are made while the page is outside the window and has not been laid out. Neither
// the depth of the components nor the order of their layout may decide, just the order of the
// requests.
TEST_F(FocusTest, LastRequestOnPageRemovedBeforeLayoutWins) {
    for (const bool aIsLast : {false, true}) {
        UIComponentContainer& page = AddGroup(root_, 'G');
        UIComponent& a = AddFocusable(AddGroup(page, 'H'), 'a');
        UIComponent& b = AddFocusable(page, 'b');
        root_.RemoveComponent(&page);
        EXPECT_TRUE((aIsLast ? b : a).RequestFocus());
        EXPECT_TRUE((aIsLast ? a : b).RequestFocus());
        root_.AddComponent(&page);
        TakeEvents();
        Draw();
        EXPECT_EQ(Focused(), aIsLast ? "a" : "b");
        // The two events are the observer's and the gain, as "->a" and "+a". Nothing had the focus
        // before, since the page of the previous round was removed with it.
        EXPECT_THAT(TakeEvents(), SizeIs(2));  // the other component had no focus in between
        root_.RemoveComponent(&page);
    }
}

// `a` can take the focus in touch mode and `b` can't. The later request must not wipe out the
// earlier one before it is known whether it can succeed.
TEST_F(FocusTest, EarlierRequestWinsIfTouchModeRefusesLaterOne) {
    Window().SetTouchMode(true);
    UIComponentContainer& page = MakePageOutsideWindow();
    AddFocusable(page, 'a').SetFocusableInTouchMode(true);
    EXPECT_TRUE(page.GetChildAt(0)->RequestFocus());
    // The return value is ignored on purpose: what counts is who has the focus after the layout.
    AddFocusable(page, 'b').RequestFocus();
    root_.AddComponent(&page);
    Draw();
    EXPECT_EQ(Focused(), "a");
}

// While `a` waits for its layout, the present focus is lost in several ways. Each of them clears
// or moves the focus, and none may end the request of `a` along the way.
TEST_F(FocusTest, RequestHoldsWhenFocusedComponentLosesFocus) {
    using Act = std::function<void(UIComponentContainer & page, UIComponent & focused)>;
    const std::pair<const char*, Act> acts[] = {
        {"removed", [](auto& page, auto& focused) { page.RemoveComponent(&focused); }},
        {"hidden", [](auto&, auto& focused) { focused.SetVisibility(UIComponent::HIDDEN); }},
        {"cleared", [](auto&, auto& focused) { focused.ClearFocus(); }},
        {"the page comes again",
         [&](auto& page, auto&) { root_.RemoveComponent(&page), root_.AddComponent(&page); }},
        {"all are removed",
         [&](auto& page, auto&) { root_.RemoveRemoveAllComponents(), root_.AddComponent(&page); }},
    };
    // With a focusable root, the lost focus goes to the root first. That is a change of focus
    // after the request of `a`, but not a request by the application, so `a` must still win.
    for (const unsigned rootMode : {0u, unsigned{UIComponent::FOCUSABLE}}) {
        root_.SetFocusable(rootMode);
        for (const auto& [name, act] : acts) {
            UIComponentContainer& page = AddGroup(root_, 'G');
            UIComponent& focused = AddFocusable(page, 'b');
            Draw();
            ASSERT_TRUE(focused.RequestFocus());
            EXPECT_TRUE(AddFocusable(page, 'a').RequestFocus());  // waits for its first layout
            act(page, focused);
            Draw();
            EXPECT_EQ(Focused(), "a") << name << (rootMode != 0 ? " with a root" : "");
            // The page leaves with its components, in whatever state the case has put them, and
            // the next case builds a new one.
            root_.RemoveComponent(&page);
        }
    }
}

// The request belongs to the component and not to the window in which it was made. A later request
// in the first window must therefore not end it once `a` is in the dialog.
TEST_F(FocusTest, RequestMovesWithComponentToAnotherWindow) {
    for (const bool anotherIsAsked : {false, true}) {
        UIComponent& shown = AddFocusable(root_, 's');
        Draw();
        UIComponentContainer dialog;
        OpenWindow(dialog);
        UIComponent& a = AddFocusable(root_, 'a');
        EXPECT_TRUE(a.RequestFocus());
        root_.RemoveComponent(&a);
        dialog.AddComponent(&a);
        if (anotherIsAsked) {
            shown.RequestFocus();
        }
        Draw();
        // The dialog has a scene manager of its own, so its layout has to be run here before `a`
        // can get the focus.
        dialog.GetWindowSceneManager()->DoTraverseHierarchy();
        EXPECT_TRUE(a.IsFocused());
        // The dialog is destroyed at the end of this pass of the loop, so `a` leaves it first.
        dialog.RemoveComponent(&a);
    }
}

// A request that was dropped must not come back to life: when the page is shown again, the focus
// stays with `b`, which has asked for it in the meantime.
TEST_F(FocusTest, HidingComponentBeforeLayoutDropsItsRequest) {
    UIComponent& before = AddFocusable(root_, 'b');
    UIComponentContainer& page = AddGroup(root_, 'G');
    UIComponent& a = AddFocusable(page, 'a');
    EXPECT_TRUE(a.RequestFocus());
    page.SetVisibility(UIComponent::HIDDEN);
    Draw();
    before.RequestFocus();
    page.SetVisibility(UIComponent::VISIBLE);
    Draw();
    EXPECT_EQ(Focused(), "b");
}

// Disabling takes no focus away, whether it hits the component, its container or the root. The
// other focusable components are there so that a focus that moves wrongly would have somewhere to
// go.
TEST_F(FocusTest, DisabledComponentKeepsFocusAndConsumesClickKeys) {
    UIComponentContainer& form = AddGroup(root_, 'G');
    UIComponent& a = AddFocusable(form, 'a');
    AddFocusable(form, 'b');
    AddFocusable(root_, 'c');
    int clicks = 0;
    a.SetOnClickCallback([&](UIComponent*) { ++clicks; });
    Draw();
    const auto press = [&](int key) {
        const bool down = root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, key));
        // The release stands on the left of `&&`, so it is sent even if the press was not
        // consumed. The result is true if both were.
        return root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_UP, key)) && down;
    };
    ASSERT_TRUE(a.RequestFocus());
    TakeEvents();
    for (UIComponent* disabled : std::initializer_list<UIComponent*>{&a, &form, &root_}) {
        disabled->SetEnabled(false);
        Draw();
        for (const int key : {KeyCode::ENTER, KeyCode::SPACE}) {
            // The keys are consumed but click nothing. If they were passed on, a container above
            // could act on a key that was meant for a disabled button.
            EXPECT_TRUE(press(key));
        }
        EXPECT_EQ(Focused(), "a");
        disabled->SetEnabled(true);
        EXPECT_EQ(Focused(), "a");
        EXPECT_EQ(clicks, 0);
        // Neither disabling nor enabling is reported as a change of focus.
        EXPECT_THAT(TakeEvents(), IsEmpty());
    }
}

TEST_F(FocusTest, TabLeadsOutOfDisabledComponent) {
    UIComponentContainer& form = AddGroup(root_, 'G');
    // The three lie below each other at y = 0, 20 and 40, so the Tab order and the position agree.
    // With `form` disabled, `b` is out of reach too, and Tab goes on to `c`.
    UIComponent& a = AddFocusable(form, 'a', {0, 0, 9, 9});
    AddFocusable(form, 'b', {0, 20, 9, 9});
    AddFocusable(root_, 'c', {0, 40, 9, 9});
    Draw();
    // The component that is disabled while `a` has the focus, and where Tab leads then. If the root
    // is disabled, there is no other component for the focus.
    const std::pair<UIComponent*, const char*> cases[] = {{&a, "b"}, {&form, "c"}, {&root_, "a"}};
    for (const auto& [disabled, next] : cases) {
        ASSERT_TRUE(a.RequestFocus());
        disabled->SetEnabled(false);
        Draw();
        EXPECT_EQ(Press(KeyCode::TAB), next);
        disabled->SetEnabled(true);
    }
}

// `a` has been in the window before and asks again after its removal. Such a request lasts until
// another one is made in the window, unlike that of a page which is built ahead.
TEST_F(FocusTest, RequestOfRemovedComponentHoldsUntilNextRequest) {
    UIComponentContainer& page = AddGroup(root_, 'G');
    UIComponent& a = AddFocusable(page, 'a');
    UIComponent& c = AddFocusable(root_, 'c');
    // Either `a` itself is removed or the page around it. The cast gives both list entries the
    // same type.
    for (UIComponent* leaving : {&a, static_cast<UIComponent*>(&page)}) {
        // Taken before the removal, since the component has to go back to the same parent.
        UIComponentContainer& parent = *leaving->GetParent();
        for (const bool anotherIsAsked : {false, true}) {
            Draw();
            ASSERT_TRUE(a.RequestFocus());
            parent.RemoveComponent(leaving);
            EXPECT_TRUE(a.RequestFocus());
            if (anotherIsAsked) {
                c.RequestFocus();
            }
            parent.AddComponent(leaving);
            Draw();
            EXPECT_EQ(Focused(), anotherIsAsked ? "c" : "a");
        }
    }
}

// Both requests come from a removed page and nothing in the window asks after them. So this is
// purely about the order between the two, and the later one, of `a`, wins.
TEST_F(FocusTest, LastRequestOnRemovedPageWins) {
    UIComponentContainer& page = AddGroup(root_, 'G');
    UIComponent& a = AddFocusable(page, 'a');
    UIComponent& b = AddFocusable(page, 'b');
    AddFocusable(root_, 'c').RequestFocus();
    Draw();
    root_.RemoveComponent(&page);
    EXPECT_TRUE(b.RequestFocus() && a.RequestFocus());
    root_.AddComponent(&page);
    Draw();
    EXPECT_EQ(Focused(), "a");
}

/// The page takes the focus even if a component in the window has requested the focus since.
TEST_F(FocusTest, PageBuiltAheadTakesFocusWhenAdded) {
    UIComponent& before = AddFocusable(root_, 'b');
    Draw();
    // The page may have been measured and laid out by the application before it is added. In that
    // case its components already have a size, and the request must still be kept for the window.
    for (const bool measured : {false, true}) {
        UIComponentContainer& page = MakePageOutsideWindow();
        UIComponent& a = AddFocusable(page, 'a');
        if (measured) {
            page.Measure(MeasureSpec::Make(99, MeasureSpec::EXACTLY),
                         MeasureSpec::Make(99, MeasureSpec::EXACTLY));
            page.Layout({0, 0, 99, 99});
        }
        EXPECT_TRUE(a.RequestFocus());
        // This succeeds at once, as `before` is laid out. Adding the page takes the focus away
        // again.
        EXPECT_TRUE(before.RequestFocus());
        root_.AddComponent(&page);
        Draw();
        EXPECT_EQ(Focused(), "a");
        root_.RemoveComponent(&page);
    }
}

// Each window has its own focus, so at the end both `a` and `b` have one. A request counts as a
// later one just within the same window.
TEST_F(FocusTest, RequestInOtherWindowDoesNotEndWaitingRequest) {
    UIComponent& a = AddFocusable(root_, 'a');
    UIComponentContainer& otherRoot = Make<UIComponentContainer>();
    OpenWindow(otherRoot);
    UIComponent& b = AddFocusable(otherRoot, 'b');
    otherRoot.GetWindowSceneManager()->DoTraverseHierarchy();
    Draw();
    root_.RemoveComponent(&a);
    EXPECT_TRUE(a.RequestFocus() && b.RequestFocus());
    root_.AddComponent(&a);
    Draw();
    EXPECT_TRUE(a.IsFocused() && b.IsFocused());
}

// The request gets one chance. Touch mode refuses it at the first layout, and a second layout
// without touch mode must not grant it belatedly.
TEST_F(FocusTest, RequestRefusedByFirstLayoutEnds) {
    UIComponent& a = AddFocusable(root_, 'a');
    EXPECT_TRUE(a.RequestFocus());
    Window().SetTouchMode(true);
    Draw();
    Window().SetTouchMode(false);
    root_.RemoveComponent(&a);
    root_.AddComponent(&a);
    Draw();
    EXPECT_EQ(Focused(), "");
}

// The focus is lost through the removal of a container two levels above the root's reach: `a` lies
// in H, H in G, and H is removed.
TEST_F(FocusTest, RootTakesFocusOfRemovedComponentIfFocusable) {
    const std::function<void(UIComponentContainer&)> removals[] = {
        [](UIComponentContainer& from) { from.RemoveComponentAt(0); },
        [](UIComponentContainer& from) { from.RemoveRemoveAllComponents(); },
    };
    UIComponentContainer& outer = AddGroup(root_, 'G');
    for (const auto& remove : removals) {
        for (const bool rootTakesIt : {false, true}) {
            root_.SetFocusable(rootTakesIt ? UIComponent::FOCUSABLE : 0u);
            UIComponent& a = AddFocusable(AddGroup(outer, 'H'), 'a');
            Draw();
            a.RequestFocus();
            TakeEvents();
            remove(outer);
            // H is still the parent of `a`, but the removed part must not keep links to a focus
            // that it has lost.
            EXPECT_FALSE(a.GetParent()->HasFocus() || a.IsFocused());
            EXPECT_EQ(Focused(), rootTakesIt ? "R" : "");
            if (!rootTakesIt) {
                // `a` reports the lost focus, and then G, from which H was removed.
                EXPECT_THAT(TakeEvents(), ElementsAre("-a", "a>a", "H>G"));
            }
        }
    }
}

// Hides the focused component itself and then each container above it, up to the root. A hidden
// root cannot take the focus, so in that case nothing has it.
TEST_F(FocusTest, RootTakesFocusOfHiddenComponentIfFocusable) {
    UIComponentContainer& outer = AddGroup(root_, 'G');
    UIComponentContainer& inner = AddGroup(outer, 'H');
    UIComponent& a = AddFocusable(inner, 'a');
    AddFocusable(inner, 'b');
    int clicks = 0;
    a.SetOnClickCallback([&](UIComponent*) { ++clicks; });
    for (UIComponent* hidden : std::initializer_list<UIComponent*>{&a, &inner, &outer, &root_}) {
        for (const bool rootTakesIt : {false, true}) {
            root_.SetFocusable(rootTakesIt ? UIComponent::FOCUSABLE : 0u);
            Draw();
            ASSERT_TRUE(a.RequestFocus());
            // Enter is released while `a` is hidden, which must not click `a`.
            Press(KeyCode::ENTER);
            hidden->SetVisibility(UIComponent::INVISIBLE);
            EXPECT_EQ(Focused(), rootTakesIt && hidden != &root_ ? "R" : "");
            // The release arrives while `a` is hidden. The press from before must have been
            // forgotten with the focus, or it would complete a click.
            root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_UP, KeyCode::ENTER));
            hidden->SetVisibility(UIComponent::VISIBLE);
        }
    }
    EXPECT_EQ(clicks, 0);
}

// The listener runs in the middle of hiding and asks for the focus for `a` and then `c`, which are
// in the same group. If one of these requests succeeded, the focus would be in a hidden container.
TEST_F(FocusTest, ListenerCannotKeepFocusInHiddenContainer) {
    UIComponentContainer& group = AddGroup(root_, 'G');
    UIComponent& a = AddFocusable(group, 'a');
    UIComponent& b = AddFocusable(group, 'b');
    UIComponent& c = AddFocusable(group, 'c');
    b.SetOnFocusChangedCallback([&](UIComponent*, bool focused) {
        if (!focused && !a.RequestFocus()) {
            c.RequestFocus();
        }
    });
    Draw();
    b.RequestFocus();
    group.SetVisibility(UIComponent::HIDDEN);
    EXPECT_EQ(Focused(), "");
}

// The listener makes the container visible again while it is still being hidden. The inner change
// must win as a whole: no child may be left in the hidden state by the rest of the outer one.
TEST_F(FocusTest, FocusListenerMayShowHiddenContainerAgain) {
    UIComponentContainer& page = AddGroup(root_, 'P');
    UIComponentContainer& group = AddGroup(page, 'G');
    UIComponent& a = AddFocusable(group, 'a');
    UIComponent& b = AddFocusable(group, 'b');
    // Makes the group itself a possible holder of the focus, so the loop covers a focused child
    // and the focused container that is being hidden.
    group.SetFocusable(UIComponent::FOCUSABLE);
    Draw();
    for (UIComponentContainer* hidden : {&group, &page}) {
        for (UIComponent* focused : {&a, static_cast<UIComponent*>(&group)}) {
            SCOPED_TRACE(std::string(1, NameOf(hidden)) + NameOf(focused));
            focused->RequestFocus();
            focused->SetOnFocusChangedCallback(
                [&](UIComponent*, bool) { hidden->SetVisibility(UIComponent::VISIBLE); });
            hidden->SetVisibility(UIComponent::HIDDEN);
            EXPECT_TRUE(a.IsShown());
            EXPECT_TRUE(b.IsShown());
        }
    }
}

// When `a` loses the focus, its listener gives it to `c`. The interrupted request of `b` must
// notice this and return false instead of taking the focus back from `c`.
TEST_F(FocusTest, ListenerThatMovesFocusOverridesRequest) {
    UIComponentContainer& group = AddGroup(root_, 'G');
    UIComponent& a = AddFocusable(group, 'a');
    UIComponent& b = AddFocusable(AddGroup(root_, 'H'), 'b');
    UIComponent& c = AddFocusable(group, 'c');
    a.SetFocusBorderEnable(true);
    a.SetOnFocusChangedCallback([&](UIComponent*, bool focused) {
        if (!focused) {
            c.RequestFocus();
        }
    });
    Draw();
    a.RequestFocus();
    EXPECT_FALSE(b.RequestFocus());
    EXPECT_EQ(Focused(), "c");
    // The border of `a` has to go although the move to `b` was cut short.
    EXPECT_EQ(a.GetFocusBorder(), nullptr);

    root_.SetFocusable(UIComponent::FOCUSABLE);
    a.RequestFocus();
    // A removal would give the focus to the root, which is focusable now. The listener is asked
    // first and again chooses `c`.
    group.RemoveComponent(&a);
    EXPECT_EQ(Focused(), "c");
}

// The opponent is first the container around `a` and then the root. In both cases the listener of
// `a` asks while the focus is on its way, and the side that started the change must give in.
TEST_F(FocusTest, ListenerMayTakeFocusBackFromContainerAndRoot) {
    auto& group = AddFocusable<UIComponentContainer>(root_, 'G', WHOLE);
    UIComponent& a = AddFocusable(group, 'a');
    Draw();
    a.RequestFocus();
    a.SetOnFocusChangedCallback([&](UIComponent*, bool focused) {
        if (!focused) {
            a.RequestFocus();
        }
    });
    EXPECT_FALSE(group.RequestFocus());
    EXPECT_EQ(Focused(), "a");

    root_.SetFocusable(UIComponent::FOCUSABLE);
    TakeEvents();
    a.ClearFocus();
    EXPECT_EQ(Focused(), "a");
    // No "-a" and "+a": the new callback of `a` does not record them.
    EXPECT_THAT(TakeEvents(), ElementsAre("->a"));
    // Ends the listener, which would otherwise answer a further loss of the focus with a new
    // request.
    a.SetOnFocusChangedCallback(nullptr);
}

// The callback drops the host's hold on the component during the very notification about it. The
// code that notifies must not rely on the component being held after the callback returns.
TEST_F(FocusTest, FocusListenerMayReleaseItsComponent) {
    UIComponent& b = AddFocusable(root_, 'b');
    for (const bool onGain : {true, false}) {
        auto a = MakeHostOwned<UIComponent>();
        a->SetFocusable(UIComponent::FOCUSABLE);
        a->SetOnFocusChangedCallback([&](UIComponent*, bool focused) {
            if (focused == onGain) {
                a.reset();
            }
        });
        Place(root_, *a, WHOLE);
        Draw();
        // With onGain, `a` is null from here on. Otherwise it is released in the next line, when
        // `b` takes the focus.
        a->RequestFocus();
        EXPECT_TRUE(b.RequestFocus());
        EXPECT_EQ(a, nullptr);
        // Runs the queued tasks before the last check, so that work put off until after the
        // callback is covered too.
        RunTasks();
        EXPECT_EQ(Focused(), "b");
    }
}

TEST_F(FocusTest, ArrowsFindNearestComponentInLine) {
    // Describes the candidates as seen to the right of x; the loop turns them to the other sides.
    // A smart window has its own result because it accepts some components that overlap x.
    struct Case {
        // The rectangles of a and b, which lie to the right of x. That is at {40, 40, 10, 10}.
        std::vector<RectT<int>> candidates;
        char found;
        char foundInSmartWindow;
    };
    // x covers 40 to 50 on both axes. In the first case, `b` begins right at its edge and `a` 20
    // pixels farther, and `b` shares one row with x, which is enough. In the second, `a` begins at
    // y = 50, where x has ended, so it is not in line and loses to `b`, though `b` is 30 pixels
    // away.
    const Case cases[] = {
        {{{70, 40, 9, 9}, {50, 49, 9, 9}}, 'b', 'b'},  // the nearer
        {{{50, 50, 9, 9}, {80, 45, 9, 9}}, 'b', 'b'},  // the one in line
        {{{80, 45, 9, 9}, {50, 31, 9, 9}}, 'a', 'a'},
        {{{70, 70, 9, 9}, {60, 0, 9, 9}}, 'b', 'b'},    // neither is in line
        {{{60, 40, 9, 9}, {60, 42, 5, 5}}, 'a', 'a'},   // a tie
        {{{60, 40, 9, 9}, {60, 40, 9, 50}}, 'a', 'a'},  // a tie, also with a larger one
        {{{60, 0, 9, 43}, {60, 43, 9, 9}}, 'b', 'b'},   // the one that lies mainly in the row
        {{{45, 40, 30, 9}, {49, 40, 9, 9}}, '-', 'b'},  // both overlap x and reach beyond
        {{{39, 40, 30, 9}, {41, 40, 9, 9}}, '-', '-'},  // a begins before x, b does not end beyond
    };
    // Moves a rectangle from the right of x to the given side.
    const auto turn = [](RectT<int> rect, UIComponent::FocusSide side) {
        if (side == FOCUS_LEFT || side == FOCUS_UP) {
            // Mirrors at the middle of x, which maps x to itself: 90 - 40 - 10 = 40. The rectangle
            // {70, 40, 9, 9} gets x = 90 - 70 - 9 = 11 and ends at 20, which is again 20 pixels
            // away from x.
            rect.x = 90 - rect.x - rect.width;
        }
        // Swapping the axes turns right into down and left into up. This works without a shift
        // because x is a square on the diagonal.
        const bool vertical = side == FOCUS_UP || side == FOCUS_DOWN;
        return vertical ? RectT<int>(rect.y, rect.x, rect.height, rect.width) : rect;
    };
    for (const Case& c : cases) {
        for (const auto side : {FOCUS_LEFT, FOCUS_UP, FOCUS_RIGHT, FOCUS_DOWN}) {
            SCOPED_TRACE(testing::Message() << "case " << &c - cases << ", side " << side);
            root_.RemoveRemoveAllComponents();
            UIComponent& from = AddFocusable(root_, 'x', {40, 40, 10, 10});
            char name = 'a';
            for (const RectT<int>& rect : c.candidates) {
                // The names follow the order in which the components are added. So the result `a`
                // in a tie means that the first one added wins.
                AddFocusable(root_, name++, turn(rect, side));
            }
            Draw();
            Window().SetSmartWindow(false);
            EXPECT_EQ(NameOf(from.FindNextFocus(side)), c.found);
            Window().SetSmartWindow(true);
            EXPECT_EQ(NameOf(from.FindNextFocus(side)), c.foundInSmartWindow);
        }
    }
}

// The root encloses all candidates, so a search from its far edge would find nothing. It begins at
// the near edge instead, and even a component that fills the root is found.
TEST_F(FocusTest, SearchFromRootBeginsAtItsLeftOrTopEdge) {
    UIComponent& filling = AddFocusable(root_, 'f', WHOLE);
    Draw();
    for (const auto side : {FOCUS_DOWN, FOCUS_RIGHT}) {
        EXPECT_EQ(NameOf(root_.FindNextFocus(side)), 'f');
    }
    root_.RemoveComponent(&filling);
    AddFocusable(root_, 'a', {50, 50, 9, 9});
    Draw();
    // Going up, the search begins at the top edge too, and nothing lies above that.
    EXPECT_EQ(NameOf(root_.FindNextFocus(FOCUS_UP)), '-');
    EXPECT_TRUE(root_.FindRequestNextFocus(FOCUS_DOWN));
    EXPECT_EQ(Focused(), "a");
}

// 9 is none of the sides. The search has to fail without moving the focus anywhere, and the log
// names the bad value.
TEST_F(FocusTest, SearchToUnknownSideFailsAndIsLogged) {
    AddFocusable(root_, 'a', {50, 50, 9, 9});
    Draw();
    EXPECT_THAT(
        CaptureLog([&] { EXPECT_FALSE(root_.FindRequestNextFocus(UIComponent::FocusSide(9))); }),
        HasSubstr("UpdateNearestCandidateComponent: invalid side 9"));
}

// The order is a, b, c, H. G is left out as long as its children can have the focus, while H is
// empty and so takes part itself.
TEST_F(FocusTest, TabFollowsOrderSetByContainersAndWraps) {
    UIComponent& a = AddFocusable(root_, 'a');
    auto& group = AddFocusable<UIComponentContainer>(root_, 'G');
    UIComponent& b = AddFocusable(group, 'b');
    AddFocusable(group, 'c');
    AddFocusable<UIComponentContainer>(root_, 'H');
    Draw();
    const auto walk = [](UIComponent* from, UIComponent::FocusSide side) {
        std::string names;
        for (int i = 0; i < 5; ++i) {
            // Each step starts at the result of the one before. Five steps are more than the order
            // has places, so the string also shows where it wraps.
            from = from->FindNextFocus(side);
            names += NameOf(from);
        }
        return names;
    };
    // Tab passes over a container with focusable children.
    EXPECT_EQ(walk(&a, FOCUS_NEXT), "bcHab");
    EXPECT_EQ(walk(&group, FOCUS_PREVIOUS), "cbaHc");
    EXPECT_EQ(walk(&root_, FOCUS_PREVIOUS), "HcbaH");
    // Only the low two bits count, so the 4 is ignored.
    group.SetDescendantFocusability(4 + UIComponentContainer::FOCUS_BEFORE_DESCENDANTS);
    // G now comes before its children, which makes the order a, G, b, c, H.
    EXPECT_EQ(walk(&a, FOCUS_NEXT), "GbcHa");
    group.SetDescendantFocusability(UIComponentContainer::FOCUS_BLOCK_DESCENDANTS);
    // With its children blocked, the order is a, G, H. `b` is no longer in it, so the walk goes on
    // from the place of its container, and the first step leads to H.
    EXPECT_EQ(walk(&b, FOCUS_NEXT), "HaGHa");
    a.SetEnabled(false);  // takes it out of the order
    // `a` is not in the order now, but its place still counts: the next one is G, and the previous
    // one wraps to H.
    EXPECT_EQ(NameOf(a.FindNextFocus(FOCUS_NEXT)), 'G');
    EXPECT_EQ(NameOf(a.FindNextFocus(FOCUS_PREVIOUS)), 'H');
}

/// A column with a, a group of b and c, and d. The root takes a focus that is lost.
class LostFocusTest : public FocusTest {
protected:
    // The members below are initialized before this body runs, so Draw lays out the complete
    // column.
    LostFocusTest() {
        root_.SetFocusable(UIComponent::FOCUSABLE);
        Draw();
    }

    UIComponent& a_ = AddFocusable(root_, 'a', {0, 0, 9, 9});
    // Has to be declared before `b_` and `c_`, which are added to it when they are initialized.
    UIComponentContainer& group_ = AddGroup(root_, 'G');
    UIComponent& b_ = AddFocusable(group_, 'b', {0, 20, 9, 9});
    UIComponent& c_ = AddFocusable(group_, 'c', {0, 40, 9, 9});
    UIComponent& d_ = AddFocusable(root_, 'd', {0, 60, 9, 9});
};

// When `b_` can no longer hold the focus, the next key starts where `b_` was, as if it still had
// it. Whether the root holds the focus in the meantime must make no difference.
TEST_F(LostFocusTest, KeyStartsFromPlaceOfLostFocus) {
    // Each change is called with false to make `b_` unusable and with true to restore it, so that
    // the next key finds the column as it was.
    const std::pair<const char*, std::function<void(bool)>> changes[] = {
        {"enabled", [&](bool usable) { b_.SetEnabled(usable); }},
        {"visible",
         [&](bool usable) {
             b_.SetVisibility(usable ? UIComponent::VISIBLE : UIComponent::HIDDEN);
         }},
        {"focusable", [&](bool usable) { b_.SetFocusable(usable ? UIComponent::FOCUSABLE : 0u); }},
        {"high", [&](bool usable) { b_.SetHeight(usable ? 9 : 0); }},
        {"added",
         [&](bool usable) {
             if (usable) {
                 // Goes back to index 0, before `c_`. At the end of the group it would come after
                 // `c_` in the Tab order.
                 group_.AddComponent(&b_, 0, nullptr);
             } else {
                 group_.RemoveComponent(&b_);
             }
         }},
    };
    for (const bool rootTakesFocus : {false, true}) {
        root_.SetFocusable(rootTakesFocus ? UIComponent::FOCUSABLE : 0u);
        for (const auto& [name, change] : changes) {
            for (const auto& [key, next] : {std::pair{KeyCode::TAB, "c"},
                                            {KeyCode::DPAD_DOWN, "c"},
                                            {KeyCode::DPAD_UP, "a"}}) {
                ASSERT_TRUE(b_.RequestFocus());
                change(false);
                Draw();
                EXPECT_EQ(Press(key), next) << "not " << name;
                change(true);
                Draw();
            }
        }
    }
}

// All components have x = 0, so none lies to the left. Instead of doing nothing, the key leads to
// the one before `b_` in the Tab order.
TEST_F(LostFocusTest, ArrowToEmptySideGoesBackInTabOrder) {
    ASSERT_TRUE(b_.RequestFocus());
    b_.SetFocusable(0);
    EXPECT_EQ(Press(KeyCode::DPAD_LEFT), "a");
}

// Disabling the group also rules out `c_`, which would be next. So Tab goes from the place of `b_`
// past the rest of the group.
TEST_F(LostFocusTest, TabLeavesDisabledContainer) {
    ASSERT_TRUE(b_.RequestFocus());
    group_.SetEnabled(false);
    EXPECT_EQ(Press(KeyCode::TAB), "d");
}

// The click comes with the release, and its callback disables the button while it has the focus.
// Tab must still go on from there and not from the top.
TEST_F(LostFocusTest, TabStartsFromButtonThatDisablesItself) {
    b_.SetOnClickCallback([&](UIComponent*) { b_.SetEnabled(false); });
    ASSERT_TRUE(b_.RequestFocus());
    Press(KeyCode::ENTER);
    root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_UP, KeyCode::ENTER));
    EXPECT_EQ(Press(KeyCode::TAB), "c");
}

// Here the application gives up the focus itself, so there is no place to remember. Tab begins
// with the first component, while after an involuntary loss it would lead to `c_`.
TEST_F(LostFocusTest, TabStartsAnewAfterApplicationClearsFocus) {
    ASSERT_TRUE(b_.RequestFocus());
    b_.ClearFocus();
    EXPECT_EQ(Press(KeyCode::TAB), "a");
}

// `n` lies at y = 20, above the place of `c_` at y = 40, but it is the one component still
// visible. Down must reach it rather than leave the user without a focus.
TEST_F(LostFocusTest, KeyLeavesHiddenPage) {
    AddFocusable(AddGroup(root_, 'N'), 'n', {0, 20, 9, 9});
    ASSERT_TRUE(c_.RequestFocus());
    for (UIComponent* each : std::initializer_list<UIComponent*>{&a_, &group_, &d_}) {
        each->SetVisibility(UIComponent::HIDDEN);
    }
    Draw();
    EXPECT_EQ(Press(KeyCode::DPAD_DOWN), "n");
}

// Covers both directions of layout. The order of the children is the same in each, but the
// positions and thus the arrow keys are reversed.
TEST_F(FocusTest, KeyStartsFromGapOfRemovedComponent) {
    for (const bool rtl : {false, true}) {
        const int forth = rtl ? KeyCode::DPAD_LEFT : KeyCode::DPAD_RIGHT;
        const int back = rtl ? KeyCode::DPAD_RIGHT : KeyCode::DPAD_LEFT;
        // The component that is removed, the key, and the component to which the key leads. If none
        // lies on that side, it leads to the one before the gap.
        for (const auto& [gone, key, next] : {std::tuple('b', back, "a"),
                                              {'b', forth, "c"},
                                              {'b', int{KeyCode::DPAD_DOWN}, "a"},
                                              {'c', back, "b"},
                                              {'c', forth, "b"}}) {
            auto& row = Add<UIComponentContainer>(root_, WHOLE);
            row.SetLayoutDirection(rtl ? LAYOUT_DIRECTION_RTL : LAYOUT_DIRECTION_LTR);
            for (const int place : {0, 1, 2}) {
                // Left to right, the places 0, 1 and 2 lie at x = 0, 20 and 40; right to left,
                // they lie at 40, 20 and 0.
                const int x = 20 * (rtl ? 2 - place : place);
                AddFocusable(row, static_cast<char>('a' + place), {x, 0, 9, 9});
            }
            Draw();
            UIComponent* child = row.GetChildAt(gone - 'a');
            ASSERT_TRUE(child->RequestFocus());
            row.RemoveComponent(child);
            Draw();
            EXPECT_EQ(Press(key), next) << gone << rtl << key;
            root_.RemoveComponent(&row);
        }
    }
}

// Rotation goes to the focused component first. When that has been removed, the container in which
// it was must get the event, and neither `a` nor the sibling that is still there, so the list goes
// on scrolling.
TEST_F(FocusTest, CrownScrollsContainerOfRemovedComponent) {
    char scrolled = '-';
    const auto onRotation = [&](UIComponent* component, const RotationEvent&) {
        scrolled = NameOf(component);
        return true;
    };
    AddFocusable(root_, 'a').SetOnRotationCallback(onRotation);
    UIComponentContainer& page = AddGroup(root_, 'P');
    page.SetOnRotationCallback(onRotation);
    UIComponent& b = AddFocusable(page, 'b');
    UIComponent& c = AddFocusable(page, 'c');
    b.SetOnRotationCallback(onRotation);
    Draw();
    // `c` goes first, while `b` with its callback is still in the page and could wrongly get the
    // event.
    for (UIComponent* gone : {&c, &b}) {
        ASSERT_TRUE(gone->RequestFocus());
        page.RemoveComponent(gone);
        Draw();
        root_.DispatchRotationEvent({/*value=*/1, SourceDevice::ROTATION, /*deviceId=*/{},
                                     /*inputDeviceId=*/0, /*occurredTime=*/0});
        // Sets the name back to the dash, so that the next pass can't succeed with the result of
        // this one.
        EXPECT_EQ(std::exchange(scrolled, '-'), 'P') << NameOf(gone);
    }
}

// The new component stands exactly where the removed one had the focus. So Tab and Down lead to it
// and don't skip it. Up leads to the one above, except at place 0, where nothing is above and `o`
// is taken.
TEST_F(FocusTest, KeyLeadsToReplacementOfRemovedComponent) {
    // The place where o replaces a, b or c, and what has the focus after Up.
    for (const auto& [place, above] : {std::pair{0, "o"}, {1, "a"}, {2, "b"}}) {
        for (const int key : {KeyCode::TAB, KeyCode::DPAD_DOWN, KeyCode::DPAD_UP}) {
            auto& page = Add<UIComponentContainer>(root_, WHOLE);
            for (const int each : {0, 1, 2}) {
                AddFocusable(page, static_cast<char>('a' + each), {0, 20 * each, 9, 9});
            }
            // `o` starts in the root and not in the page, so that adding it below is a move from
            // another container. Its frame already is that of the component it will replace.
            UIComponent& other = AddFocusable(root_, 'o', {0, 20 * place, 9, 9});
            Draw();
            UIComponent* old = page.GetChildAt(place);
            ASSERT_TRUE(old->RequestFocus());
            page.RemoveComponent(old);
            root_.RemoveComponent(&other);
            page.AddComponent(&other, place, nullptr);
            Draw();
            EXPECT_EQ(Press(key), key == KeyCode::DPAD_UP ? above : "o") << place;
            root_.RemoveComponent(&page);
        }
    }
}

// The gap has to grow with a second removal beside it. Either way `a` and `d` are left, and Tab
// from the gap must lead to `d`.
TEST_F(FocusTest, KeyStartsFromGapOfSeveralRemovedComponents) {
    // Of a, b, c and d, removes the focused b and then c, or the focused c and then b.
    for (const bool backwards : {false, true}) {
        auto& page = Add<UIComponentContainer>(root_, WHOLE);
        for (const int each : {0, 1, 2, 3}) {
            AddFocusable(page, static_cast<char>('a' + each), {0, 20 * each, 9, 9});
        }
        Draw();
        ASSERT_TRUE(page.GetChildAt(backwards ? 2 : 1)->RequestFocus());
        page.RemoveComponent(page.GetChildAt(backwards ? 2 : 1));
        // Forwards, `c` has moved up to index 1 after the removal of `b`. Backwards, `b` has been
        // at index 1 all along.
        page.RemoveComponent(page.GetChildAt(1));
        Draw();
        EXPECT_EQ(Press(KeyCode::TAB), "d") << backwards;
        root_.RemoveComponent(&page);
    }
}

// A hidden component takes no room in this layout, so `c` moves to the very place where `b` had
// the focus. The key in its direction must lead to `c`, although `c` no longer lies beyond that
// place, and must not skip to `d`.
TEST_F(FocusTest, ArrowLeadsToNeighbourThatFillsGapOfHiddenComponent) {
    const struct {
        int orientation, direction, back, forth;
    } rows[] = {
        {UILayoutManager::VERTICAL, LAYOUT_DIRECTION_LTR, KeyCode::DPAD_UP, KeyCode::DPAD_DOWN},
        {UILayoutManager::HORIZONTAL, LAYOUT_DIRECTION_LTR, KeyCode::DPAD_LEFT,
         KeyCode::DPAD_RIGHT},
        {UILayoutManager::HORIZONTAL, LAYOUT_DIRECTION_RTL, KeyCode::DPAD_RIGHT,
         KeyCode::DPAD_LEFT},
    };
    auto& row = Add<UIDirectionalLayout>(root_, WHOLE);
    for (const char name : {'a', 'b', 'c', 'd'}) {
        AddFocusable(row, name);
    }
    UIComponent& b = *row.GetChildAt(1);
    for (const auto& [orientation, direction, back, forth] : rows) {
        row.SetOrientation(orientation);
        row.SetLayoutDirection(direction);
        for (const auto& [key, next] : {std::pair{back, "a"}, {forth, "c"}}) {
            // The row is used for all keys, so `b` is shown and laid out again before it can take
            // the focus.
            b.SetVisibility(UIComponent::VISIBLE);
            Draw();
            ASSERT_TRUE(b.RequestFocus());
            b.SetVisibility(UIComponent::HIDDEN);
            Draw();
            EXPECT_EQ(Press(key), next) << key;
        }
    }
}

// An invisible component keeps its room, so its rectangle still serves as the start. For Down and
// Right nothing is in line with `b`, and the key must take the component that lies off to the side
// in that direction, not simply `a`, which comes before `b`.
TEST_F(FocusTest, ArrowFromInvisibleComponentKeepsItsDirection) {
    // The components lie like this:
    //
    //     c  e
    //  a  b
    //  d
    AddFocusable(root_, 'a', {0, 20, 9, 9});
    UIComponent& b = AddFocusable(root_, 'b', {20, 20, 9, 9});
    AddFocusable(root_, 'c', {20, 0, 9, 9});
    AddFocusable(root_, 'd', {0, 40, 9, 9});
    AddFocusable(root_, 'e', {40, 0, 9, 9});
    for (const auto& [key, next] : {std::pair{KeyCode::DPAD_DOWN, "d"},
                                    {KeyCode::DPAD_RIGHT, "e"},
                                    {KeyCode::DPAD_UP, "c"},
                                    {KeyCode::DPAD_LEFT, "a"}}) {
        b.SetVisibility(UIComponent::VISIBLE);
        Draw();
        ASSERT_TRUE(b.RequestFocus());
        b.SetVisibility(UIComponent::INVISIBLE);
        Draw();
        EXPECT_EQ(Press(key), next) << key;
    }
}

// Inwards, the level counts more than the order: `b` is a direct child and wins over `a`, which
// comes earlier but lies in H. Outwards, H is skipped because it is not focusable, and from G
// nothing is found because the root isn't either.
TEST_F(FocusTest, FocusInAndOutFindNearestLevel) {
    auto& outer = AddFocusable<UIComponentContainer>(root_, 'G');
    UIComponent& deep = AddFocusable(AddGroup(outer, 'H'), 'a');
    UIComponent& shallow = AddFocusable(outer, 'b');
    Draw();
    EXPECT_EQ(outer.FindNextFocus(FOCUS_IN), &shallow);
    shallow.SetEnabled(false);
    EXPECT_EQ(outer.FindNextFocus(FOCUS_IN), &deep);
    EXPECT_EQ(deep.FindNextFocus(FOCUS_IN), nullptr);
    EXPECT_EQ(deep.FindNextFocus(FOCUS_OUT), &outer);
    EXPECT_EQ(outer.FindNextFocus(FOCUS_OUT), nullptr);
}

// Takes away one source of the answer after another: the choice of the application, then that of
// the parent, and last the search by position from the root.
TEST_F(FocusTest, ApplicationThenParentThenRootChooseNextFocus) {
    struct List : UIComponentContainer {
        UIComponent* FindFocusableComponent(UIComponent*, FocusSide) override { return answer; }
        // Keeps the child that has the focus at the time of the call, which shows that the list is
        // told to scroll after the focus has moved and not before.
        void ScrollByFocusChange() override { shown = GetFocusedChild(); }
        UIComponent* answer = nullptr;
        UIComponent* shown = nullptr;
    };
    List& list = Add<List>(root_, WHOLE);
    UIComponent& from = AddFocusable(list, 'x');
    UIComponent& a = AddFocusable(root_, 'a');
    // `b` has the same frame as `x`, so a search by position to the right would not find it. When
    // it is the result, it must come from the list.
    list.answer = &AddFocusable(list, 'b');
    AddFocusable(root_, 'c', {50, 0, 9, 9});
    from.SetUserNextFocus(FOCUS_RIGHT, 'a');
    from.SetUserNextFocus(FOCUS_OUT, 'a');
    // An application can't choose the component for this side.
    EXPECT_EQ(from.GetUserNextFocus(FOCUS_OUT), -1);
    Draw();
    EXPECT_EQ(NameOf(from.FindNextFocus(FOCUS_RIGHT)), 'a');
    // A target that is hidden can't be used, and the choice passes on to the parent without an
    // error.
    a.SetVisibility(UIComponent::HIDDEN);
    EXPECT_TRUE(from.FindRequestNextFocus(FOCUS_RIGHT));
    EXPECT_EQ(NameOf(list.shown), 'b');
    list.answer = nullptr;
    EXPECT_EQ(NameOf(from.FindNextFocus(FOCUS_RIGHT)), 'c');
}

// Checks the look of the focus by pixels. The root is black, so any other colour at a tested point
// comes from a border, a shape or a component drawn there.
class FocusLookTest : public FocusTest {
protected:
    static constexpr SkColor BLACK = SK_ColorBLACK;

    explicit FocusLookTest(int deviceType = 0) : FocusTest(deviceType) {
        // `a_` and `b_` exist by now, as members are initialized before this body. After this
        // Draw, their requests for the focus take effect at once.
        Paint(root_, BLACK);
        Draw();
    }

    /// Runs frames until a border has faded in.
    void Animate() {
        // Fifteen steps of 100 ms are 1.5 seconds of animation. The Draw after them brings the
        // last state to the screen.
        for (int i = 0; i < 15; ++i) {
            Tick(std::chrono::milliseconds(100));
        }
        Draw();
    }

    /// Gives `a_` an outline with square corners, whatever its background is.
    void SetSquareOutline() {
        // Set in the callback, the outline is renewed whenever the contour is refreshed, so a
        // change of the background does not replace it.
        a_.GetRelief().SetOnContourRefreshCallBack([this](UIComponent*) {
            UIOutLine outline;
            outline.SetRect(0, 0, 80, 30);
            a_.GetRelief().SetOutLine(outline);
        });
    }

    /// Draws two frames. Returns whether no further one is requested.
    bool FramesEnd() {
        // The first frame may still be owed to the change just made. If another one is requested
        // after the second, something keeps asking for frames, such as a running animation.
        Draw();
        Draw();
        return !IsFrameRequested();
    }

    // The tests read pixels by these frames: `a_` covers x from 10 to 89 and y from 10 to 39, and
    // `b_` the same columns with y from 60 to 89. So x = 50 is about the middle of a horizontal
    // edge.
    UIComponent& a_ = AddFocusable(root_, 'a', {10, 10, 80, 30});
    UIComponent& b_ = AddFocusable(root_, 'b', {10, 60, 80, 30});
};

TEST_F(FocusLookTest, DefaultBorderFollowsFocus) {
    a_.RequestFocus();
    Draw();
    // The border covers the outer 2 pixels of the component.
    EXPECT_EQ(received.At(50, 11), FOCUS_COLOR);
    EXPECT_EQ(received.At(50, 12), BLACK);
    b_.RequestFocus();
    // The width changes after the border was set up for the focus, and the border must follow it.
    // At the old width, the pixel at x = 59 would lie well inside and be black.
    b_.SetWidth(50);  // its right edge is now at x = 60
    Draw();
    EXPECT_EQ(received.At(50, 11), BLACK);
    EXPECT_EQ(received.At(59, 75), FOCUS_COLOR);
    b_.ClearFocus();
    Draw();
    EXPECT_EQ(received.At(59, 75), BLACK);
}

// The outer edge of the border must follow the corners of the component. An outline in the relief
// takes precedence over the background, so the last step gets square corners although the
// background is still round.
TEST_F(FocusLookTest, DefaultBorderHasCornersOfComponent) {
    const auto getsRoundBorder = [this](UIComponent& component) {
        component.RequestFocus();
        Draw();
        const int top = component.GetTop();
        EXPECT_EQ(received.At(50, top + 1), FOCUS_COLOR);
        // With a radius of 10 the stroke lies 8 to 10 pixels from the centre of the corner, which
        // is 10 pixels in from both edges. The pixel 3 in and 3 down is about 9.2 away and so on
        // the stroke, and the corner pixel is about 13.4 away and outside. With square corners it
        // is the other way round.
        return received.At(10, top) == BLACK && received.At(13, top + 3) != BLACK;
    };
    ShapeElement look;
    a_.SetBackground(&look);
    EXPECT_FALSE(getsRoundBorder(a_));
    look.SetCornerRadius(10);
    EXPECT_TRUE(getsRoundBorder(a_));
    SetSquareOutline();
    EXPECT_FALSE(getsRoundBorder(a_));
}

// The element is replaced while the component keeps the focus. So the border has to be decided
// anew when a background or foreground is set, not just when the focus moves.
TEST_F(FocusLookTest, DefaultBorderIsHiddenWhileElementShowsFocus) {
    ShapeElement plain;
    StateElement showsFocus;
    showsFocus.AddState({STATE_FOCUSED, 0}, &plain);
    const auto showsBorder = [this] {
        Draw();
        return received.At(50, 11) == FOCUS_COLOR;
    };
    a_.RequestFocus();
    EXPECT_TRUE(showsBorder());
    a_.SetBackground(&showsFocus);
    EXPECT_FALSE(showsBorder());
    a_.SetBackground(&plain);
    EXPECT_TRUE(showsBorder());
    a_.SetForeground(&showsFocus);
    EXPECT_FALSE(showsBorder());
    a_.SetForeground(nullptr);
    EXPECT_TRUE(showsBorder());
}

// Here the component is not told directly of the new corners: the radius is set on the element,
// and the outline comes from a callback. The border must still follow in the next frame.
TEST_F(FocusLookTest, DefaultBorderFollowsNewCornersOfFocusedComponent) {
    ShapeElement plain;
    a_.SetBackground(&plain);
    a_.RequestFocus();
    const auto isRound = [this] {
        Draw();
        return received.At(10, 10) == BLACK;
    };
    EXPECT_FALSE(isRound());
    plain.SetCornerRadius(10);
    EXPECT_TRUE(isRound());
    SetSquareOutline();
    EXPECT_FALSE(isRound());
    // Adapting the border during a frame must not itself request another frame, or drawing would
    // never come to rest.
    EXPECT_TRUE(FramesEnd());
}

// The border belongs to the container, but a change in the child must not cause the whole
// container to be painted. The region returned by Draw is exactly that of the child.
TEST_F(FocusLookTest, FocusedContainerIsNotDrawnAgainWithItsChild) {
    auto& group = AddFocusable<UIComponentContainer>(root_, 'g', {0, 0, 90, 90});
    UIComponent& child = Add(group, {20, 20, 10, 10});
    group.RequestFocus();
    Draw();
    // A second frame, so that nothing from the gain of the focus is left in the region measured
    // below.
    Draw();
    child.Invalidate();
    EXPECT_EQ(Draw(), RectT(20, 20, 10, 10));
}

// A background with states is not enough to suppress the border; it must have a state for the
// focus. The components are not focused here, because IsDefaultFocusBorderNeeded does not ask for
// that; SwitchDefaultFocusBorder does.
TEST_F(FocusLookTest, DefaultBorderGivesWayToOtherSignsOfFocus) {
    ShapeElement look;
    StateElement showsPress;
    showsPress.AddState({STATE_PRESSED, 0}, &look);
    StateElement showsFocus;
    showsFocus.AddState({STATE_FOCUSED, 0}, &look);
    struct Case {
        const char* name;
        std::function<void(UIComponent&)> change;
        bool isBorderNeeded;
    };
    // Touch mode is last because it holds for the whole window and is not undone, while the other
    // changes affect just the new component of their pass.
    const Case cases[] = {
        {"background shows press", [&](auto& c) { c.SetBackground(&showsPress); }, true},
        {"background shows focus", [&](auto& c) { c.SetBackground(&showsFocus); }, false},
        {"foreground shows focus", [&](auto& c) { c.SetForeground(&showsFocus); }, false},
        {"animated border", [&](auto& c) { c.SetFocusBorderEnable(true); }, false},
        {"no effect", [&](auto& c) { c.SetFocusedEffect(false); }, false},
        {"touch mode", [&](auto&) { Window().SetTouchMode(true); }, false},
    };
    for (const auto& [name, change, isBorderNeeded] : cases) {
        UIComponent& component = Add(root_, WHOLE);
        change(component);
        EXPECT_EQ(component.IsDefaultFocusBorderNeeded(), isBorderNeeded) << name;
    }
}

class OtherDeviceTest : public FocusLookTest {
protected:
    OtherDeviceTest() : FocusLookTest(/*deviceType=*/2) {}  // a type without default borders
};

TEST_F(OtherDeviceTest, HasNoDefaultBorder) {
    // Has no effect on this device: the setter asks the scene manager first and leaves the flag as
    // it is if default borders are not used.
    a_.SetUseDefaultFocusBorderEnabled();
    a_.RequestFocus();
    Draw();
    EXPECT_EQ(received.At(50, 11), BLACK);
}

TEST_F(FocusLookTest, FocusBorderMovesToNextFocusedComponent) {
    a_.SetFocusBorderEnable(true);
    b_.SetFocusBorderEnable(true);
    a_.RequestFocus();
    // Kept to compare the address later. The border is handed over and not copied, so `b_` must
    // have this very object.
    const FocusElement* border = a_.GetFocusBorder();
    // By default, the border is 1 pixel wide and lies 3 pixels outside the component.
    EXPECT_EQ(a_.GetSlotLayer(UIComponent::LAYER_SLOT_FOCUS_BORDER)->GetRect(),
              RectT<int>(-4, -4, 80 + 2 * 4, 30 + 2 * 4));
    // The reach of 4 pixels puts the outermost row of the border at y = 6 for `a_` and y = 56 for
    // `b_`. Both are outside the components, so this also shows that the border is not clipped to
    // them.
    const int aboveA = a_.GetTop() - 4;
    const int aboveB = b_.GetTop() - 4;
    Animate();
    EXPECT_NE(received.At(50, aboveA), BLACK);

    b_.RequestFocus();
    EXPECT_EQ(a_.GetFocusBorder(), nullptr);
    ASSERT_EQ(b_.GetFocusBorder(), border);
    Animate();
    EXPECT_EQ(received.At(50, aboveA), BLACK);
    EXPECT_NE(received.At(50, aboveB), BLACK);

    // `a_` now refuses a border when it takes the focus. SwitchFocusBorder then clears that of
    // `b_`, which ends the animation, and no more frames are requested.
    a_.SetFocusBorderEnable(false);
    a_.RequestFocus();
    EXPECT_TRUE(FramesEnd());
    EXPECT_EQ(received.At(50, aboveB), BLACK);
}

// The border comes from `a_` with the width and radius of `a_`. ReplaceFocusBorder sets both anew
// for the component that receives it.
TEST_F(FocusLookTest, FocusBorderTakesWidthAndRadiusOfComponent) {
    a_.SetFocusBorderEnable(true);
    b_.SetFocusBorderEnable(true);
    b_.SetFocusBorderWidth(4);
    b_.SetFocusBorderPadding(1);
    b_.SetFocusBorderRadius(5);
    // Invalid values are ignored.
    b_.SetFocusBorderWidth(0);
    b_.SetFocusBorderPadding(-1);
    b_.SetFocusBorderRadius(-1);
    b_.SetFocusBorderRadii(std::vector<float>(7, 9));  // one radius is missing

    a_.RequestFocus();
    b_.RequestFocus();  // takes the border from `a_`
    const FocusElement& border = *b_.GetFocusBorder();
    EXPECT_EQ(border.GetStrokeWidth(), 4);
    EXPECT_THAT(border.GetCornerRadii(), testing::AllOf(SizeIs(8), Each(5)));
    // The reach is the padding of 1 plus the width of 4, so the layer begins at -5. The rejected
    // values would have given another result.
    EXPECT_EQ(b_.GetSlotLayer(UIComponent::LAYER_SLOT_FOCUS_BORDER)->GetX(), -(1 + 4));
}

// ShowFocusBorder creates a border before the component has the focus. The request then finds no
// previous owner and makes a new one, and the first must be deleted and not merely hidden.
TEST_F(FocusLookTest, ReplacedFocusBorderIsDestroyed) {
    a_.SetFocusBorderEnable(true);
    a_.ShowFocusBorder();
    // A weak link, which becomes null when the element is deleted, so it can be asked afterwards
    // without touching freed memory.
    const SharedDataPointer<Element> first(a_.GetFocusBorder());
    // The rectangle is computed when a border is set. The new padding therefore shows with the
    // border that the request brings, not with the present one.
    a_.SetFocusBorderPadding(5);
    a_.RequestFocus();
    EXPECT_FALSE(first);
    // The new padding plus the width of 1.
    EXPECT_EQ(a_.GetSlotLayer(UIComponent::LAYER_SLOT_FOCUS_BORDER)->GetX(), -(5 + 1));
    // The new border is being animated and asks for frames; after ClearFocus it is deleted, and
    // the requests must stop.
    EXPECT_FALSE(FramesEnd());
    a_.ClearFocus();
    EXPECT_TRUE(FramesEnd());
}

// Clearing gives the focus straight back to the root, which first loses its border and then needs
// one again. The removal must not come after the new border is set.
TEST_F(FocusLookTest, RootKeepsBorderWhenFocusReturns) {
    root_.SetFocusable(UIComponent::FOCUSABLE);
    root_.SetFocusBorderEnable(true);
    root_.RequestFocus();
    root_.ClearFocus();
    EXPECT_TRUE(root_.IsFocused());
    EXPECT_NE(root_.GetFocusBorder(), nullptr);
}

TEST_F(FocusLookTest, SmartWindowShowsBorderAndShapeInsideFrame) {
    Window().SetSmartWindow(true);
    UIComponent& c = AddFocusable(root_, 'c', {0, 0, 100, 40});
    UIComponent& d = AddFocusable(root_, 'd', {0, 50, 100, 40});
    Draw();
    c.RequestFocus();
    // Both lie 2 vp inside the component. The stroke is 1 vp wide, and the radius is 12 vp. Each vp
    // is 3 pixels.
    const SharedDataPointer<Element> shape(c.GetFocusShape());
    for (const auto slot : {c.LAYER_SLOT_FOCUS_BORDER, c.LAYER_SLOT_FOCUS_SHAPE}) {
        // The inset is 2 * 3 = 6 pixels on each side, which leaves 100 - 12 = 88 by 40 - 12 = 28.
        EXPECT_EQ(c.GetSlotLayer(slot)->GetRect(), RectT<int>(6, 6, 88, 28));
    }
    EXPECT_EQ(c.GetFocusBorder()->GetStrokeWidth(), 3);
    EXPECT_THAT(c.GetFocusBorder()->GetCornerRadii(), Each(36));
    Draw();
    // Black with the blue 0x0A59F7 and then white over it, each with an alpha of 10.
    const SkColor tint = received.At(50, 20);
    // An alpha of 10 is about 0.039. For the blue channel, 247 * 0.039 gives 9.7, and the white on
    // top makes it 9.7 * 0.961 + 10, about 19. Green goes from 3.5 to 13 in the same way, and red
    // from 0.4 to 10. The tolerance of 1 allows for rounding.
    EXPECT_NEAR(SkColorGetR(tint), 10, 1);
    EXPECT_NEAR(SkColorGetG(tint), 13, 1);
    EXPECT_NEAR(SkColorGetB(tint), 19, 1);

    d.RequestFocus();
    // The shape is handed over like the border, so its two fills are not made again, and the link
    // still leads to the same object.
    EXPECT_EQ(shape, d.GetFocusShape());
    Draw();
    EXPECT_EQ(received.At(50, 20), BLACK);
    EXPECT_EQ(received.At(50, 70), tint);
    d.ClearFocus();
    // `d` was the last owner, so clearing its focus deletes the shape together with the fills in
    // it.
    EXPECT_FALSE(shape);
    Draw();
    EXPECT_EQ(received.At(50, 70), BLACK);
}

}  // namespace
}  // namespace KIVO::QOR
