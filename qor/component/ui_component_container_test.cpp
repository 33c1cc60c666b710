/*
 * Exercises a container on a real window: a test changes the tree, runs a frame, and compares the
 * list of children, the logged hooks and the colours of four pixels. The fixture puts three
 * overlapping children in a box, so the order of drawing can be read from the pixels as a short
 * string such as "abcc". Further fixtures add a focused child with a check that nothing changed,
 * or a fake transition that logs its calls. The box and the transition collect their logs as the
 * container calls them, so a test can compare the order of events. The fixture draws once and then
 * clears the log of the box, so a test sees just its own changes.
 */
#include "qor/component/ui_component_container.h"

#include <thread>

#include "gmock/gmock.h"
#include "qor/component/component_tree.h"
#include "qor/component/i_component_transition.h"
#include "qor/component/ui_component_tree_observer.h"
#include "qor/component/ui_margin_layout_config.h"
#include "qor/component/ui_relief.h"
#include "qor/event/scene_event_manager.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "testing/capture_log.h"
#include "testing/host_owned.h"
#include "testing/raster.h"
#include "testing/root_fixture.h"

namespace KIVO::QOR {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using Components = std::vector<UIComponent*>;
using Events = std::vector<std::string>;

/// Returns the name of a test component: its id is a letter.
std::string NameOf(const UIComponent* component) {
    // An id such as 'a' is stored as the number 97 and becomes the letter again here. An id
    // outside the range of char would turn into some other character.
    return std::string(1, static_cast<char>(component->GetId()));
}

// Logs an added child as "+a" and a removed one as "-a", in the order in which the container calls
// the hooks. This shows when a removal is reported, for example at the end of an animation instead
// of at the call.
struct Box : UIComponentContainer {
    void OnComponentAdded(UIComponent* child) override { events.push_back("+" + NameOf(child)); }
    void OnComponentRemoved(UIComponent* child) override { events.push_back("-" + NameOf(child)); }

    Events events;
};

/// Records its calls. Like the real transition, StopTransition ends only the animations that a
/// layout has started.
struct Transition : IComponentTransition {
    // Detaches itself first, so that the container is not left with a pointer to a destroyed
    // transition.
    ~Transition() override {
        if (container != nullptr) {
            container->SetComponentTransition(nullptr);
        }
    }
    void AttachToLayout(UIComponentContainer* layout) override { container = layout; }
    UIComponentContainer* GetAttachedLayout() const override { return container; }
    // Removals alone can be switched off. With `animatesRemovals` false, a removed child has to
    // leave at once, while the other types stay enabled.
    bool IsTransitionEnabled(unsigned type) const override {
        return type != DISAPPEARING || animatesRemovals;
    }
    void SetupAppearingAnimation(UIComponent* child) override {
        calls.push_back("appear " + NameOf(child));
    }
    void SetupDisappearingAnimation(UIComponent* child) override {
        calls.push_back("disappear " + NameOf(child));
        leaving.emplace_back(child);
    }
    void SetupChangingAnimation() override { calls.push_back("change"); }
    void RunTransition() override {
        calls.push_back("run");
        running = true;
    }
    // Does nothing until RunTransition has set `running`. A test that removes a child without
    // drawing a frame therefore cannot end the animation through this call, and the child stays in
    // `leaving`.
    void StopTransition() override {
        if (std::exchange(running, false)) {
            // The list is emptied before the loop, and the old one lives until the loop ends. A
            // callback that changes `leaving` or calls StopTransition again cannot disturb the
            // iteration.
            for (const auto& child : std::exchange(leaving, {})) {
                if (child) {
                    container->ClearDisappearingComponent(child.Get());
                }
            }
        }
    }

    UIComponentContainer* container = nullptr;
    bool animatesRemovals = true;
    bool running = false;
    // The children whose disappearance has been set up, in the order of their removal. An entry
    // stays here even if its child is added to a container again, so ending the animation also has
    // to cope with children that have a parent.
    std::vector<SharedDataPointer<UIComponent>> leaving;
    Events calls;
};

/// A box in the window with the children a, b and c. They are red, green and blue, and 20 pixels
/// wide. Each one covers the right half of the one before.
class ContainerTest : public RootFixture {
protected:
    // The children are members with initialisers, so they are in the box before this body runs.
    // The frame lays them out and attaches them, and clearing the log afterwards drops what their
    // addition has recorded.
    ContainerTest() {
        Draw();
        box_.events.clear();
    }

    /// Adds a child to the box.
    std::unique_ptr<UIComponent> MakeChild(char name, int x, SkColor color) {
        // The caller owns the child, and the box just refers to it. That is why a test can destroy
        // a child by resetting its pointer. The child is focusable so that the focus tests can use
        // it without further setup.
        auto child = std::make_unique<UIComponent>();
        child->SetId(name);
        child->SetFocusable(UIComponent::FOCUSABLE);
        Paint(*child, color);
        Place(box_, *child, {x, 0, 20, 20});
        return child;
    }

    /// Returns whether the scene of the box knows the component.
    bool IsRegistered(const UIComponent& component) {
        return Scene().GetEventManager()->GetComponentTree().ContainsComponent(component);
    }

    /// Returns the names of the children, in the order of the list. Checks that their parents,
    /// layers and scene agree with the list.
    std::string ChildNames(UIComponentContainer& container) {
        // Compares the list with the layer group index by index, so a reordering that reaches one
        // but not the other fails here. The names collected so far are printed with a failure, and
        // the last letter is the child at fault.
        std::string names;
        const UILayerGroup& layers = container.GetContentLayerGroup();
        EXPECT_EQ(layers.GetChildrenCount(), container.GetChildCount());
        for (size_t i = 0; i < container.GetChildCount(); ++i) {
            const UIComponent& child = *container.GetChildAt(i);
            names += NameOf(&child);
            EXPECT_EQ(child.GetParent(), &container) << names;
            EXPECT_EQ(layers.GetChildByIndex(i), &child.GetLayerGroup()) << names;
            EXPECT_TRUE(child.IsAddedToScene() && IsRegistered(child)) << names;
        }
        return names;
    }
    std::string ChildNames() { return ChildNames(box_); }

    /// Returns whether the child has left its parent, its layer group and its scene.
    bool IsRemoved(const UIComponent& child) {
        // All four conditions have to hold. A child that is merely unbound does not pass, because
        // it has no place in the list but is still registered in the scene.
        return child.GetParent() == nullptr && child.GetLayerGroup().GetParent() == nullptr &&
               !child.IsAddedToScene() && !IsRegistered(child);
    }

    /// Draws the next frame, and returns the colours at x = 5, 15, 25 and 35: a for the red of a, b
    /// for green, c for blue, and a dot for the white background.
    std::string NextFrameColors() {
        // The frame must run and its drawing must finish before the pixels are read. Otherwise
        // they could still show the frame before.
        Tick();
        FinishDrawing();
        const std::map<SkColor, char> letters{
            {SK_ColorRED, 'a'}, {SK_ColorGREEN, 'b'}, {SK_ColorBLUE, 'c'}, {SK_ColorWHITE, '.'}};
        std::string row;
        // The row y = 10 crosses the middle of the children. At first, a covers x = 0 to 20, b 10
        // to 30 and c 20 to 40, with the later ones on top, so the samples give a, b, c, c. A
        // colour outside the map, such as black, gives a question mark.
        for (int x = 5; x < 40; x += 10) {
            const auto found = letters.find(received.At(x, 10));
            row += found != letters.end() ? found->second : '?';
        }
        return row;
    }

    // Must be declared before the children, because MakeChild places them in it while the members
    // are initialised. It lies at the origin of the root, so positions in the box are also the
    // ones that NextFrameColors samples.
    Box& box_ = Add<Box>(root_, {0, 0, 80, 40});
    std::unique_ptr<UIComponent> a_ = MakeChild('a', 0, SK_ColorRED);
    std::unique_ptr<UIComponent> b_ = MakeChild('b', 10, SK_ColorGREEN);
    std::unique_ptr<UIComponent> c_ = MakeChild('c', 20, SK_ColorBLUE);
};

TEST_F(ContainerTest, ChildIsInsertedBeforeGivenIndex) {
    // The index at which c is added again, and the order that follows. A negative index appends.
    const std::pair<int, const char*> cases[] = {{0, "cab"}, {1, "acb"}, {2, "abc"}, {-5, "abc"}};
    // A round begins by taking c out, which leaves ab whatever the round before did. So the cases
    // do not depend on each other.
    for (const auto& [index, order] : cases) {
        box_.events.clear();
        EXPECT_TRUE(box_.RemoveComponent(c_.get()));
        EXPECT_TRUE(IsRemoved(*c_));
        EXPECT_EQ(NextFrameColors(), "abb.");
        EXPECT_TRUE(box_.AddComponent(c_.get(), index));
        EXPECT_EQ(ChildNames(), order);
        // Where c is not the last child, b covers its left half.
        EXPECT_EQ(NextFrameColors(), order[2] == 'c' ? "abcc" : "abbc");
        EXPECT_THAT(box_.events, ElementsAre("-c", "+c"));
    }
}

TEST_F(ContainerTest, ChildMovesWhenAddedAgain) {
    // The index is one in the present order, abc. So a comes to lie before c.
    EXPECT_TRUE(box_.AddComponent(a_.get(), 2));
    // Index 2 is the place of c in abc. Once a is taken out, c moves down to index 1, and a goes
    // in there. Using 2 unchanged would give bca.
    EXPECT_EQ(ChildNames(), "bac");
    EXPECT_EQ(NextFrameColors(), "aacc");
}

TEST_F(ContainerTest, DefaultLayoutManagerKeepsOnlySizeOfConfig) {
    UIComponent child;
    // This call passes a UIMarginLayoutConfig.
    box_.AddComponent(&child, /*width=*/7, /*height=*/9);
    // The container replaces a config of a type that its layout manager does not use. The width 7
    // and the height 9 are carried over, and the child lies at the origin.
    EXPECT_FALSE(IsInstanceOf<UIMarginLayoutConfig>(child.GetLayoutConfig()));
    Draw();
    EXPECT_EQ(child.GetRect(), RectT<int>(0, 0, 7, 9));
}

/// Calls with invalid arguments, which must change nothing. `b_` has the focus.
class InvalidCallTest : public ContainerTest {
protected:
    // The first frame settles the layout after `other_` has been added, and the second one the
    // change of focus. Without them, the root could still need a layout before the call under
    // test, and LogOf could not tell the cause.
    InvalidCallTest() {
        Draw();
        b_->RequestFocus();
        Draw();
    }

    /// Makes the call, checks that nothing has changed, and returns what was logged.
    std::string LogOf(const std::function<void()>& call) {
        const std::string log = CaptureLog(call);
        EXPECT_EQ(ChildNames(), "abc");
        EXPECT_EQ(ChildNames(other_), "");
        EXPECT_EQ(root_.FindFocus(), b_.get());
        // Catches a call that applies its size or config before it refuses the child. The width of
        // b is 20 from MakeChild.
        EXPECT_EQ(b_->GetLayoutConfig()->width, 20);
        EXPECT_FALSE(root_.NeedLayout());
        EXPECT_THAT(box_.events, IsEmpty());
        return log;
    }

    Box& other_ = Add<Box>(root_, {0, 50, 10, 10});
    UIComponent loose_;  // has no parent
};

TEST_F(InvalidCallTest, ContainerCannotBeAddedToItselfOrDescendant) {
    EXPECT_THAT(LogOf([&] { EXPECT_FALSE(box_.AddComponent(&box_)); }),
                HasSubstr("Child is the same as parent."));
    // The root is the parent of the box, so adding it here would close a loop in the tree. It is
    // refused with the same message as the container itself.
    EXPECT_THAT(LogOf([&] { EXPECT_FALSE(box_.AddComponent(&root_)); }),
                HasSubstr("Child is the same as parent."));
    EXPECT_THAT(LogOf([&] { box_.BoundComponentToParent(&root_, 0, /*config=*/nullptr); }),
                HasSubstr("same as parent"));
}

TEST_F(InvalidCallTest, ChildOfAnotherContainerCannotBeAdded) {
    // The size 3 by 4 differs from that of b on purpose: LogOf would find a width of 3 if the
    // refused call had already changed the config.
    EXPECT_THAT(
        LogOf([&] { EXPECT_FALSE(other_.AddComponent(b_.get(), /*width=*/3, /*height=*/4)); }),
        HasSubstr("it already has a parent!"));
    EXPECT_THAT(LogOf([&] { other_.AcceptComponent(b_.get(), nullptr); }),
                HasSubstr("already has a parent!"));
}

TEST_F(InvalidCallTest, ChildCannotBeAddedBeyondEnd) {
    // With three children, the end of the list is index 3, so 4 would leave a gap. A negative
    // index is different: it appends.
    EXPECT_THAT(LogOf([&] { EXPECT_FALSE(box_.AddComponent(&loose_, /*index=*/4)); }),
                HasSubstr("Wrong index."));
    EXPECT_THAT(
        LogOf([&] { box_.BoundComponentToParent(&loose_, /*index=*/4, /*config=*/nullptr); }),
        HasSubstr("Wrong index."));
}

TEST_F(InvalidCallTest, ChildCannotBeAddedFromAnotherThread) {
    // Starts as true, so the final check proves that the call has returned false and not merely
    // that it was skipped.
    bool isAdded = true;
    const auto add = [&] { isAdded = box_.AddComponent(&loose_); };
    // The join comes before LogOf checks the tree and before `isAdded` is read, so the two threads
    // do not access them at the same time.
    EXPECT_THAT(LogOf([&] { std::thread(add).join(); }),
                HasSubstr("Attempt to update UI in non-UI thread"));
    EXPECT_FALSE(isAdded);
}

TEST_F(InvalidCallTest, NullIsRefused) {
    LogOf([&] { EXPECT_FALSE(box_.AddComponent(nullptr)); });
    EXPECT_THAT(LogOf([&] { EXPECT_FALSE(box_.RemoveComponent(nullptr)); }),
                HasSubstr("invalid input."));
    EXPECT_THAT(LogOf([&] { EXPECT_EQ(box_.IndexOfChild(nullptr), -1); }),
                HasSubstr("IndexOfChild: child param == nullptr"));
    EXPECT_THAT(LogOf([&] { box_.BringChildToFront(nullptr); }),
                HasSubstr("Front: component param == null"));
    EXPECT_THAT(LogOf([&] { box_.BringChildToRear(nullptr); }),
                HasSubstr("Rear: component param == null"));
}

TEST_F(InvalidCallTest, OnlyExistingChildrenAreRemoved) {
    LogOf([&] { EXPECT_FALSE(other_.RemoveComponent(b_.get())); });
    EXPECT_THAT(LogOf([&] { box_.RemoveComponentAt(3); }),
                HasSubstr("parameter for RemoveComponentAt(index)"));
    // The range -1 to 0 overlaps the first child, but the call is refused as a whole. It is not
    // cut down to index 0, so a stays.
    EXPECT_THAT(LogOf([&] { box_.RemoveComponents(/*firstIndex=*/-1, /*count=*/2); }),
                HasSubstr("parameter for RemoveComponents"));
    LogOf([&] { box_.RemoveComponents(/*firstIndex=*/1, /*count=*/0); });
}

// These calls are meant for a child that is disappearing or unbound, or for the parent of the
// child. Here b is an ordinary child of the box, so they must leave it alone.
TEST_F(InvalidCallTest, PresentChildIsNeitherDisappearingNorUnbound) {
    LogOf([&] { box_.ClearDisappearingComponent(b_.get()); });
    LogOf([&] { box_.RemoveUnboundedComponent(b_.get()); });
    LogOf([&] { other_.UnboundComponentFromParent(b_.get()); });
}

TEST_F(ContainerTest, RemovingTooManyChildrenStopsAtLast) {
    // 1 + SIZE_MAX wraps round to 0, so an end computed as that sum would lie before the start.
    // The count has to be limited to the two children after a.
    box_.RemoveComponents(/*firstIndex=*/1, /*count=*/SIZE_MAX);

    EXPECT_EQ(ChildNames(), "a");
    EXPECT_EQ(NextFrameColors(), "aa..");
    EXPECT_THAT(box_.events, ElementsAre("-b", "-c"));
}

TEST_F(ContainerTest, ChildrenCanBeBroughtToFrontAndRear) {
    box_.BringChildToFront(a_.get());
    EXPECT_EQ(ChildNames(), "bca");
    // With a on top, it covers b at x = 15, and c still covers b at x = 25. After c goes to the
    // rear, b covers it at x = 25, which gives "aabc".
    EXPECT_EQ(NextFrameColors(), "aacc");

    box_.BringChildToRear(c_.get());
    EXPECT_EQ(ChildNames(), "cba");
    EXPECT_EQ(NextFrameColors(), "aabc");
}

TEST_F(ContainerTest, DetachCallbackMayChangeListDuringRemoveAll) {
    std::unique_ptr<UIComponent> added;
    // The callback takes b away and appends d while the removal is still under way. The removal
    // must then skip b, go on to c, and leave d, which was not there when it began.
    a_->AddOnComponentDetachedFromWindowCallback([&](UIComponent*) {
        box_.RemoveComponent(b_.get());
        added = MakeChild('d', 0, SK_ColorRED);
    });

    EXPECT_TRUE(box_.RemoveRemoveAllComponents());

    EXPECT_EQ(ChildNames(), "d");
    EXPECT_TRUE(IsRemoved(*a_) && IsRemoved(*b_) && IsRemoved(*c_));
    // The removal of a is reported after the callback of a, so the changes made there come first.
    EXPECT_THAT(box_.events, ElementsAre("-b", "+d", "-a", "-c"));
    EXPECT_EQ(NextFrameColors(), "aa..");
}

TEST_F(ContainerTest, ChildAddedWhileContainerLeavesSceneStaysOut) {
    std::unique_ptr<UIComponent> added;
    // Runs while the box is leaving the scene. What is added at this moment must not be registered
    // in the scene that the box leaves, but has to join with the box later.
    const long key = b_->AddOnComponentDetachedFromWindowCallback([&](UIComponent*) {
        added = MakeChild('d', 0, SK_ColorRED);
        box_.BringChildToFront(a_.get());  // also adds a again
    });

    root_.RemoveComponent(&box_);  // calls the callback of b
    // The callback refers to local variables and would run again at the next detachment of b,
    // which may come after they are gone.
    b_->RemoveOnComponentDetachedFromWindowCallback(key);
    EXPECT_FALSE(IsRegistered(*added) || IsRegistered(*a_));

    root_.AddComponent(&box_);
    // d is appended to abc, and then a moves behind it. ChildNames also checks that the four
    // children are registered, so adding the box again has brought the late ones along.
    EXPECT_EQ(ChildNames(), "bcda");
}

TEST_F(ContainerTest, DetachCallbackOfChildMayAddContainerAgain) {
    // Adds the box again before its removal has finished. The rest of the removal must not undo
    // this, or the box would be in the list of the root without being known to the scene.
    const long key = b_->AddOnComponentDetachedFromWindowCallback(
        [&](UIComponent*) { root_.AddComponent(&box_); });

    root_.RemoveComponent(&box_);
    b_->RemoveOnComponentDetachedFromWindowCallback(key);

    EXPECT_TRUE(IsRegistered(box_));
    EXPECT_EQ(ChildNames(), "abc");
    EXPECT_EQ(NextFrameColors(), "abcc");
}

TEST_F(ContainerTest, AttachCallbackMayChangeListDuringLayout) {
    // d and f lie to the right of the pixels that NextFrameColors reads.
    std::unique_ptr<UIComponent> first = MakeChild('d', 50, SK_ColorRED);
    std::unique_ptr<UIComponent> removed = MakeChild('e', 0, SK_ColorBLACK);
    std::unique_ptr<UIComponent> last = MakeChild('f', 50, SK_ColorRED);
    // One removed child lies before d in the list and one after it, so the indices shift under the
    // loop that attaches the children. The loop must neither skip f nor attach e, which has
    // already left.
    first->AddOnComponentAttachedToWindowCallback([&](UIComponent*) {
        box_.RemoveComponent(a_.get());
        box_.RemoveComponent(removed.get());
    });

    EXPECT_EQ(NextFrameColors(), ".bcc");  // its layout calls the callback
    EXPECT_EQ(ChildNames(), "bcdf");
    EXPECT_TRUE(last->IsAttachedToWindow() && !removed->IsAttachedToWindow());
}

TEST_F(ContainerTest, ContainerReleasedByChildCallbackSurvivesFrame) {
    HostOwned<UIComponentContainer> inner;
    // Takes any arguments and returns false, so the same lambda fits callbacks with different
    // signatures. The comma operator releases the container first.
    const auto release = [&](auto...) { return inner.reset(), false; };
    // The callback of a child releases the container at these points of a frame.
    const std::function<void(UIComponent&)> steps[] = {
        [&](UIComponent& c) { c.SetOnEstimateSizeCallback(release); },
        [&](UIComponent& c) { c.AddOnComponentAttachedToWindowCallback(release); },
        [&](UIComponent& c) { c.SetOnComputeInternalInsetsCallback(release); },
        [&](UIComponent& c) { c.SetOnLayoutRefreshCallback(release); },
    };
    for (const auto& listen : steps) {
        // Names the failing step by its index in the array.
        SCOPED_TRACE(&listen - steps);
        UIComponent first;
        UIComponent second;
        inner = MakeHostOwned<UIComponentContainer>();
        Paint(*inner, SK_ColorBLACK);
        Place(root_, *inner, WHOLE);
        Place(*inner, first, WHOLE);
        Place(*inner, second, WHOLE);
        // The first child alone listens. The second one comes after it in the list, so it shows
        // whether the frame has carried on after the container was released.
        listen(first);

        Draw();

        EXPECT_TRUE(second.IsAttachedToWindow());  // the container outlives the frame
        EXPECT_EQ(NextFrameColors(), "abcc");      // the black container is gone
        EXPECT_TRUE(IsRemoved(first) && IsRemoved(second));
    }
}

TEST_F(ContainerTest, ChildrenOutliveContainer) {
    auto inner = std::make_unique<UIComponentContainer>();
    Place(root_, *inner, {0, 0, 20, 20});
    // A child that still has a parent is refused, so a must leave the box before the inner
    // container can take it.
    box_.RemoveComponent(a_.get());
    inner->AddComponent(a_.get());
    EXPECT_EQ(NextFrameColors(), "aacc");  // the inner container lies over the box
    a_->RequestFocus();

    // The destroyed container lies between the root and the focused child. Both ends must let go
    // of the focus, or the root would still look for it through a container that no longer exists.
    inner.reset();

    EXPECT_TRUE(IsRemoved(*a_));
    EXPECT_FALSE(a_->IsFocused() || root_.HasFocus());
    EXPECT_EQ(NextFrameColors(), ".bcc");
}

TEST_F(ContainerTest, RecycledChildStaysInSceneWithoutCallbacks) {
    b_->RequestFocus();
    // A list detaches an item like this when the item scrolls out of view.
    box_.UnboundComponentFromParent(b_.get());
    EXPECT_EQ(ChildNames(), "ac");
    EXPECT_TRUE(b_->IsAttachedToWindow() && IsRegistered(*b_));
    EXPECT_EQ(NextFrameColors(), "aacc");

    // The item is used again at another index, and still has the focus.
    box_.BoundComponentToParent(b_.get(), 0, /*config=*/nullptr);
    EXPECT_EQ(ChildNames(), "bac");
    EXPECT_EQ(root_.FindFocus(), b_.get());

    box_.UnboundComponentFromParent(c_.get());
    // With c unbound, b shows at x = 25. It is back at x = 10 to 30, so binding with a null config
    // has kept its place and size.
    EXPECT_EQ(NextFrameColors(), "aab.");
    EXPECT_THAT(box_.events, IsEmpty());
}

TEST_F(ContainerTest, UnboundChildLeavesSceneWhenAddedToAnother) {
    UIComponentContainer other;
    OpenWindow(other);
    box_.UnboundComponentFromParent(b_.get());

    EXPECT_TRUE(other.AddComponent(b_.get()));

    // IsRegistered asks the scene of the box, not the one of the other window. An unbound child is
    // still known there, so the new parent has to end that registration.
    EXPECT_FALSE(IsRegistered(*b_));
}

TEST_F(ContainerTest, UnboundChildLosesFocusWhenRemoved) {
    // Gives b a focus border, so that the check below can tell whether it goes away with the
    // focus.
    b_->SetFocusBorderEnable(true);
    b_->RequestFocus();
    box_.UnboundComponentFromParent(b_.get());

    box_.RemoveUnboundedComponent(b_.get());

    EXPECT_TRUE(IsRemoved(*b_));
    EXPECT_FALSE(b_->IsFocused() || root_.HasFocus());
    EXPECT_EQ(b_->GetFocusBorder(), nullptr);
    EXPECT_THAT(box_.events, ElementsAre("-b"));
}

TEST_F(ContainerTest, FocusedChildMayBeDestroyedWhileUnbound) {
    b_->RequestFocus();
    box_.UnboundComponentFromParent(b_.get());

    // The box may still remember b as its focused child, although b is no longer in the list. The
    // destruction must clear that too, and a later request for the focus must work.
    b_.reset();

    EXPECT_EQ(box_.GetFocusedChild(), nullptr);
    EXPECT_EQ(root_.FindFocus(), nullptr);
    EXPECT_TRUE(a_->RequestFocus());
}

TEST_F(ContainerTest, ChildIsFoundOnlyByItsParent) {
    // These lookups use the unique id, not the letter that SetId has stored. They look at direct
    // children, so the root does not find b, which is its grandchild.
    const long id = static_cast<long>(b_->GetUniqueId());
    EXPECT_EQ(box_.GetChildById(id), b_.get());
    EXPECT_EQ(box_.GetChildIndexByID(id), 1);
    EXPECT_EQ(root_.GetChildById(id), nullptr);
    EXPECT_EQ(root_.IndexOfChild(b_.get()), -1);
}

TEST_F(ContainerTest, HasChildIncludesDescendantsAndContainerItself) {
    // Unlike the lookups by unique id, this one goes down through the whole tree: b is found from
    // the root, with the box between them.
    EXPECT_TRUE(root_.HasChild(b_.get()) && box_.HasChild(&box_));
    EXPECT_FALSE(box_.HasChild(&root_) || box_.HasChild(nullptr));
}

TEST_F(ContainerTest, FindComponentByIdSearchesDepthFirst) {
    Add(root_, WHOLE).SetId('c');  // nearer to the root than the c in the box, but later
    // The box comes before the other component in the root, and the search goes through all of the
    // box first. A successful search must log nothing, while a failed one logs the id.
    EXPECT_EQ(CaptureLog([&] { EXPECT_EQ(root_.FindComponentById('c'), c_.get()); }), "");
    EXPECT_THAT(CaptureLog([&] { EXPECT_EQ(root_.FindComponentById(7), nullptr); }),
                HasSubstr("can not find component, id:7."));
}

TEST_F(ContainerTest, ComponentTreeFindsChildUntilDestroyed) {
    const long id = static_cast<long>(b_->GetUniqueId());
    const ComponentTree& tree = Scene().GetEventManager()->GetComponentTree();
    // Both ids are read while b exists, because they are needed for the lookups after its
    // destruction. The tree can be searched by either, so both entries must disappear.
    const int barrierfreeId = b_->GetBarrierfreeComponentId();
    EXPECT_EQ(tree.GetComponentInTree(id), b_.get());
    EXPECT_EQ(tree.GetComponentByBarrierfreeComponentId(barrierfreeId), b_.get());

    b_.reset();
    EXPECT_EQ(tree.GetComponentInTree(id), nullptr);
    EXPECT_EQ(tree.GetComponentByBarrierfreeComponentId(barrierfreeId), nullptr);
}

TEST_F(ContainerTest, DepthOverridesListOrder) {
    // The topmost child comes first.
    EXPECT_EQ(box_.GetVirtualChildrenByZOrder(), (Components{c_.get(), b_.get(), a_.get()}));

    a_->GetRelief().SetTranslationZ(5);  // lifts a above the others
    EXPECT_EQ(NextFrameColors(), "aacc");
    // A greater depth wins over the order of the list. c and b have the same depth, so between
    // them the later one in the list is still on top.
    EXPECT_EQ(box_.GetVirtualChildrenByZOrder(), (Components{a_.get(), c_.get(), b_.get()}));
}

TEST_F(ContainerTest, PointFindsTopmostVisibleComponent) {
    // At (10, 0), b covers a.
    EXPECT_EQ(root_.FindZOrderedComponentByPoint(10, 0), b_.get());

    a_->GetRelief().SetTranslationZ(5);  // lifts a above the others
    Draw();
    // The rectangle of a ends at (20, 20), and the box at x = 80.
    EXPECT_EQ(root_.FindZOrderedComponentByPoint(19, 19), a_.get());
    // The right and bottom edges do not belong to a rectangle. At y = 20, both a and b have ended,
    // so the box is found, and at x = 80 the box has ended too.
    EXPECT_EQ(root_.FindZOrderedComponentByPoint(19, 20), &box_);
    EXPECT_EQ(root_.FindZOrderedComponentByPoint(80, 0), &root_);

    // An invisible component is passed over at once, without a new frame, and the search goes on
    // to b, which covers x = 10 to 30.
    a_->SetVisibility(UIComponent::INVISIBLE);
    EXPECT_EQ(root_.FindZOrderedComponentByPoint(19, 19), b_.get());
}

TEST_F(ContainerTest, ChildrenFollowVisibilityOfContainers) {
    std::vector<int> visibilities;  // of the parent of a
    a_->SetOnParentVisibilityChangedCallback(
        [&](UIComponent*, int to) { visibilities.push_back(to); });

    box_.SetVisibility(UIComponent::INVISIBLE);
    EXPECT_EQ(NextFrameColors(), "....");

    // The box is made visible while the root is not. The children must still count as not shown,
    // and when the root returns, they appear without a further call on the box.
    root_.SetVisibility(UIComponent::INVISIBLE);
    box_.SetVisibility(UIComponent::VISIBLE);
    EXPECT_FALSE(a_->AreAncestorsVisible());

    root_.SetVisibility(UIComponent::VISIBLE);
    EXPECT_TRUE(a_->IsShown());
    EXPECT_EQ(NextFrameColors(), "abcc");

    // Only the box is reported, as the parent of a.
    EXPECT_THAT(visibilities, ElementsAre(UIComponent::INVISIBLE, UIComponent::VISIBLE));
}

TEST_F(ContainerTest, ChildrenFollowEnabledState) {
    // a is two levels below the root, so the state has to pass through the box.
    root_.SetEnabled(false);
    EXPECT_FALSE(a_->IsEnabled());
}

TEST_F(ContainerTest, ChildrenFollowWindowFocus) {
    EXPECT_TRUE(a_->IsWindowFocused());
    root_.NotifyWindowFocusChange(/*hasFocus=*/false);
    EXPECT_FALSE(a_->IsWindowFocused());
}

TEST_F(ContainerTest, ChildOfHiddenContainerIsVisibleAsNewRoot) {
    UIComponentContainer& page = Add<UIComponentContainer>(box_, WHOLE);
    Paint(page, SK_ColorGREEN);
    box_.SetVisibility(UIComponent::HIDDEN);
    // The page leaves while its parent is hidden. It must not keep the state that it had from the
    // box, or the new window would stay empty.
    box_.RemoveComponent(&page);

    OpenWindow(page);

    EXPECT_TRUE(page.IsShown());
    EXPECT_TRUE(page.GetLayerGroup().IsVisible());
}

TEST_F(ContainerTest, ComponentRotatesAboutCenterWithoutWindow) {
    UIComponentContainer picture;
    UIComponent box;
    picture.AddComponent(&box);
    Paint(box, SK_ColorRED);
    box.SetRotation(180);
    // There is no window to run a frame, so the test lays out both components itself. Turned about
    // its top left corner instead of its centre, the box would cover x = -10 to 10, and the pixel
    // at 11 would be transparent.
    picture.Layout({0, 0, 40, 20});
    box.Layout({10, 0, 20, 20});

    Testing::Raster raster(40, 20);
    CanvasHolder holder(&raster.GetCanvas());
    picture.Draw(&holder);

    // The box reaches from x = 10 to 30, and stays there when it turns about its own centre.
    EXPECT_THAT((std::vector{raster.At(5, 10), raster.At(11, 10), raster.At(29, 10)}),
                ElementsAre(SK_ColorTRANSPARENT, SK_ColorRED, SK_ColorRED));
    picture.RemoveComponent(&box);
}

/// Draws the container to a canvas, and returns the colours at x = 5, 15 and 25.
std::vector<SkColor> ColorsOnCanvas(UIComponentContainer& container) {
    // Draws straight to a bitmap without a window or a frame. It returns the plain colours and not
    // letters, because the tests compare translucent ones.
    Testing::Raster raster(40, 20);
    CanvasHolder holder(&raster.GetCanvas());
    container.Draw(&holder);
    return {raster.At(5, 10), raster.At(15, 10), raster.At(25, 10)};
}

// Red at an alpha of 0.5 on a transparent canvas: 0.5 * 255 is 127.5, which rounds to 128, or
// 0x80.
constexpr SkColor HALF_RED = 0x80FF0000;

TEST_F(ContainerTest, ContainerRemovedFromWindowCanBeDrawnToCanvas) {
    root_.RemoveComponent(&box_);
    a_->SetAlpha(0.5f);
    b_->SetAlpha(0);  // a shows through
    // At x = 15, b lies over a but has an alpha of 0, so the half red of a remains. At x = 25, c
    // covers b and is opaque.
    EXPECT_THAT(ColorsOnCanvas(box_), ElementsAre(HALF_RED, HALF_RED, SK_ColorBLUE));
}

TEST_F(ContainerTest, ContainerWithoutWindowCanBeDrawnToCanvas) {
    a_->SetAlpha(0.5f);
    // Frees a and c for the new container, which would refuse children that still have a parent.
    box_.RemoveRemoveAllComponents();
    UIComponentContainer picture;
    picture.AddComponent(a_.get());
    picture.AddComponent(c_.get());
    picture.Layout({0, 0, 40, 20});
    EXPECT_THAT(ColorsOnCanvas(picture), ElementsAre(HALF_RED, HALF_RED, SK_ColorBLUE));

    picture.SetAlpha(0);  // has no effect on a picture of the container itself
    EXPECT_THAT(ColorsOnCanvas(picture), ElementsAre(HALF_RED, HALF_RED, SK_ColorBLUE));
}

TEST_F(ContainerTest, ChildCallbackMayShowContainerAgain) {
    // The callback of a runs before b and c have heard of the change. If the outer call then went
    // on with its old value, these two would stay invisible in a visible box.
    a_->SetOnParentVisibilityChangedCallback(
        [&](UIComponent*, int) { box_.SetVisibility(UIComponent::VISIBLE); });

    box_.SetVisibility(UIComponent::INVISIBLE);

    EXPECT_EQ(NextFrameColors(), "abcc");
}

TEST_F(ContainerTest, CallbackMayEnableContainerAgain) {
    // The box is enabled again once from its own callback and once from that of its first child.
    // In both cases c, the last child, must not end up with the outdated state.
    for (UIComponent* caller : {static_cast<UIComponent*>(&box_), a_.get()}) {
        SCOPED_TRACE(caller->GetDescription());
        caller->SetOnComponentStateChangedCallback(
            [&](UIComponent*, UIComponentState) { box_.SetEnabled(true); });
        box_.SetEnabled(false);
        EXPECT_TRUE(box_.IsEnabled() && a_->IsEnabled() && c_->IsEnabled());
        // Without this, the callback of the box would also run in the second round, and the one of
        // a would not be tested alone.
        caller->SetOnComponentStateChangedCallback(nullptr);
    }
}

TEST_F(ContainerTest, InheritingChildrenFollowLayoutDirection) {
    b_->SetLayoutDirection(LAYOUT_DIRECTION_LTR);  // the other children inherit the direction
    UIComponent& recycled = Add(box_, {0, 0, 10, 10});
    Draw();

    // While the direction changes, c is removed, and `recycled` is unbound, as a list does it.
    box_.RemoveComponent(c_.get());
    box_.UnboundComponentFromParent(&recycled);
    root_.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    // In this frame, neither c nor `recycled` is in the list of the box, so they miss the change.
    // They have to take over the direction when they return.
    Draw();
    box_.AddComponent(c_.get());
    box_.BoundComponentToParent(&recycled, /*index=*/-1, /*config=*/nullptr);
    Draw();

    EXPECT_TRUE(a_->IsLayoutRtl());
    EXPECT_FALSE(b_->IsLayoutRtl());
    EXPECT_TRUE(c_->IsLayoutRtl());
    EXPECT_TRUE(recycled.IsLayoutRtl());
}

TEST_F(ContainerTest, ChildrenAreClippedAtPaddingUnlessDisabled) {
    box_.SetPadding(0, 0, /*right=*/50, 0);  // the content ends at x = 30
    // c covers x = 20 to 40 and is cut off at 30, so it shows at 25 but not at 35.
    EXPECT_EQ(NextFrameColors(), "abc.");

    box_.SetClipToPaddingBoundsEnabled(false);
    EXPECT_EQ(NextFrameColors(), "abcc");
    EXPECT_TRUE(c_->GetClipEnabled());  // a child is still clipped to its own frame
}

TEST_F(ContainerTest, ChildMayDrawOutsideFrameWithoutClipToChildBounds) {
    // In place of a, b and c, the box has a child of half the width of a, with a in it.
    auto& narrow = Add<UIComponentContainer>(box_, {0, 0, 10, 20});
    // The new container was appended at index 3, so it stays. a loses its parent here, and can
    // then be added to the new container.
    box_.RemoveComponents(/*firstIndex=*/0, /*count=*/3);
    narrow.AddComponent(a_.get());
    EXPECT_EQ(NextFrameColors(), "a...");

    // The setting belongs to the parent of the narrow container, since it decides whether children
    // are cut at their own frames. a is 20 wide in a frame of 10, so without the clip it also
    // shows at x = 15.
    box_.SetClipToChildBoundsEnabled(false);
    EXPECT_EQ(NextFrameColors(), "aa..");

    box_.SetClipToChildBoundsEnabled(true);
    EXPECT_EQ(NextFrameColors(), "a...");
}

TEST_F(ContainerTest, AddToRootWorksFromAnyContainerInScene) {
    UIComponent child;
    UIComponentContainer outside;
    EXPECT_THAT(CaptureLog([&] { EXPECT_FALSE(outside.AddToRoot(&child)); }),
                HasSubstr("AddToRoot manager_ is null. [UIComponent"));

    EXPECT_TRUE(box_.AddToRoot(&child));
    // The container that is asked has no scene manager, so the call warns and returns before it
    // looks for a root. The child stays where it is, although it does have a scene.
    EXPECT_THAT(CaptureLog([&] { outside.RemoveFromRoot(&child); }),
                HasSubstr("manager_ is null."));
    EXPECT_EQ(child.GetParent(), &root_);

    box_.RemoveFromRoot(&child);
    EXPECT_TRUE(IsRemoved(child));
}

class TransitionTest : public ContainerTest {
protected:
    // The base fixture has already added and drawn the children, so their appearance is not among
    // the recorded calls.
    TransitionTest() { box_.SetComponentTransition(transition_.get()); }

    std::unique_ptr<Transition> transition_ = std::make_unique<Transition>();
};

TEST_F(TransitionTest, RemovedChildIsShownUntilAnimationEnds) {
    box_.SetOnPreDrawCallBack([&] { transition_->calls.push_back("pre-draw"); });
    box_.RemoveComponent(c_.get());
    EXPECT_EQ(box_.GetChildCount(), 2u);
    EXPECT_EQ(NextFrameColors(), "abcc");
    EXPECT_THAT(box_.events, IsEmpty());
    // The disappearance is set up at the removal, and the layout of the frame then starts the
    // animation. This must come before the pre-draw callback, so that the first frame drawn
    // already belongs to the animation.
    EXPECT_THAT(transition_->calls, ElementsAre("disappear c", "change", "run", "pre-draw"));

    transition_->StopTransition();
    EXPECT_TRUE(IsRemoved(*c_));
    EXPECT_EQ(ChildNames(), "ab");
    EXPECT_EQ(NextFrameColors(), "abb.");
    EXPECT_THAT(box_.events, ElementsAre("-c"));
}

TEST_F(TransitionTest, ChildAddedAgainDuringAnimationStays) {
    Box& other = Add<Box>(root_, {0, 0, 80, 40});
    box_.RemoveComponent(a_.get());
    box_.RemoveComponent(c_.get());
    // The layout of this frame starts the animations. Without it, StopTransition would do nothing,
    // and the test would not show that both children survive the end.
    Draw();

    box_.AddComponent(a_.get(), /*index=*/0);
    other.AddComponent(c_.get());
    // Both children are still in the list of the transition, so the container is asked to clear
    // them. It must see that a is a present child again and that c belongs to another container.
    transition_->StopTransition();

    EXPECT_EQ(ChildNames(), "ab");
    EXPECT_EQ(ChildNames(other), "c");
    EXPECT_EQ(NextFrameColors(), "abcc");
    // The pending removal is reported when a child is added again, so "-a" comes before "+a". The
    // end of the animation reports nothing more.
    EXPECT_THAT(box_.events, ElementsAre("-a", "+a", "-c"));
    EXPECT_THAT(transition_->calls, testing::Contains("appear a"));
}

TEST_F(TransitionTest, DestroyedChildLeavesWithoutAnimation) {
    const uint64_t id = a_->GetUniqueId();
    // An animation would need the child until its end, so a child that is being destroyed has to
    // leave at once, even though removals are animated here.
    a_.reset();

    EXPECT_FALSE(Scene().GetEventManager()->GetComponentTree().ContainsComponent(id));
    EXPECT_THAT(box_.events, ElementsAre("-a"));
    EXPECT_THAT(transition_->calls, IsEmpty());
    EXPECT_EQ(NextFrameColors(), ".bcc");
}

TEST_F(TransitionTest, RemovalIsNotAnimatedIfTransitionDisablesIt) {
    transition_->animatesRemovals = false;
    box_.RemoveComponent(b_.get());

    EXPECT_THAT(box_.events, ElementsAre("-b"));
    // Checked before the next frame, because a layout can call the transition for reasons other
    // than the removal.
    EXPECT_THAT(transition_->calls, IsEmpty());
    EXPECT_EQ(NextFrameColors(), "aacc");
}

TEST_F(TransitionTest, RemovalOfAllChildrenIsNotAnimated) {
    box_.RemoveRemoveAllComponents();

    EXPECT_THAT(box_.events, ElementsAre("-a", "-b", "-c"));
    EXPECT_THAT(transition_->calls, IsEmpty());
    EXPECT_EQ(NextFrameColors(), "....");
}

TEST_F(TransitionTest, DisappearingChildMayBeDestroyed) {
    box_.RemoveComponent(c_.get());
    Draw();

    // c is no longer in the list of children, but the box still draws it. Its destruction has to
    // take it out of the drawing and report the removal once.
    c_.reset();

    EXPECT_EQ(NextFrameColors(), "abb.");
    EXPECT_THAT(box_.events, ElementsAre("-c"));
}

TEST_F(TransitionTest, BringingChildToRearIsNotAnimated) {
    box_.BringChildToRear(c_.get());
    EXPECT_EQ(ChildNames(), "cab");
    // c is now at the bottom, so b covers its left half at x = 25.
    EXPECT_EQ(NextFrameColors(), "abbc");
    // The layout calls the transition, but c neither disappears nor appears.
    EXPECT_THAT(transition_->calls, ElementsAre("change", "run"));
}

TEST_F(TransitionTest, BringingChildToFrontTurnsAnimationsOff) {
    // c is the last child already, so the order does not change, but the call still has its effect
    // on the transition. The later removal and addition of a, and the layout of the frame, make no
    // calls to it.
    box_.BringChildToFront(c_.get());

    box_.RemoveComponent(a_.get());
    box_.AddComponent(a_.get());

    EXPECT_EQ(NextFrameColors(), "aacc");
    EXPECT_THAT(transition_->calls, IsEmpty());
}

TEST_F(TransitionTest, DisappearingChildLeavesWhenTransitionMovesToAnotherContainer) {
    box_.RemoveComponent(a_.get());
    Box other;
    // Takes the transition away from the box. No frame has started the animation, so
    // StopTransition would not clear a. The box must complete the removal itself, or a would
    // remain in it with nothing to end its animation.
    other.SetComponentTransition(transition_.get());
    EXPECT_EQ(box_.GetComponentTransition(), nullptr);
    EXPECT_TRUE(IsRemoved(*a_));
}

TEST_F(TransitionTest, DisappearingChildLeavesSceneWithContainer) {
    box_.RemoveComponent(b_.get());
    // The removed child is still held for an animation that has not started. It has to leave the
    // scene together with the box.
    root_.RemoveComponent(&box_);
    EXPECT_TRUE(IsRemoved(*b_));
}

TEST_F(TransitionTest, RemovedChildLosesFocusBeforeAnimation) {
    root_.SetFocusable(UIComponent::FOCUSABLE);  // gets the focus that c loses
    c_->RequestFocus();
    box_.RemoveComponent(c_.get());
    EXPECT_EQ(root_.FindFocus(), &root_);

    // The end of the animation leaves the focus alone.
    Draw();
    a_->RequestFocus();
    transition_->StopTransition();
    EXPECT_EQ(root_.FindFocus(), a_.get());
}

TEST_F(TransitionTest, RootTakesFocusWhenFocusedChildHasDisappeared) {
    c_->RequestFocus();
    box_.RemoveComponent(c_.get());
    // Comes after the removal, so nothing could take the focus when c lost it. The root gets it
    // when the disappearance of c is completed.
    root_.SetFocusable(UIComponent::FOCUSABLE);
    EXPECT_EQ(root_.FindFocus(), nullptr);
    box_.ClearDisappearingComponent(c_.get());
    EXPECT_EQ(root_.FindFocus(), &root_);
}

TEST_F(TransitionTest, RootDoesNotTakeFocusIfAnotherChildIsRemovedMeanwhile) {
    c_->RequestFocus();
    box_.RemoveComponent(c_.get());
    // The difference from the case before: a second child is removed while the first one is still
    // disappearing. After that, completing either removal leaves the root without the focus.
    box_.RemoveComponent(a_.get());
    root_.SetFocusable(UIComponent::FOCUSABLE);
    box_.ClearDisappearingComponent(a_.get());
    box_.ClearDisappearingComponent(c_.get());
    EXPECT_EQ(root_.FindFocus(), nullptr);
}

}  // namespace
}  // namespace KIVO::QOR
