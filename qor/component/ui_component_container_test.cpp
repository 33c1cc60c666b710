#include "qor/component/ui_component_container.h"

#include <thread>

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

/// A letter, by the component's id.
std::string NameOf(const UIComponent* component) {
    return std::string(1, static_cast<char>(component->GetId()));
}

struct Box : UIComponentContainer {
    void OnComponentAdded(UIComponent* child) override { events.push_back("+" + NameOf(child)); }
    void OnComponentRemoved(UIComponent* child) override { events.push_back("-" + NameOf(child)); }

    Events events;
};

/// Notes its calls. As the real one, it ends only what a layout has set running.
struct Transition : IComponentTransition {
    ~Transition() override {
        if (container != nullptr) {
            container->SetComponentTransition(nullptr);
        }
    }
    void AttachToLayout(UIComponentContainer* layout) override { container = layout; }
    UIComponentContainer* GetAttachedLayout() const override { return container; }
    bool IsTransitionEnabled(unsigned type) const override { return type != disabled; }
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
    void StopTransition() override {
        if (std::exchange(running, false)) {
            for (const auto& child : std::exchange(leaving, {})) {
                if (child) {
                    container->ClearDisappearingComponent(child.Get());
                }
            }
        }
    }

    UIComponentContainer* container = nullptr;
    unsigned disabled = CHANGING;
    bool running = false;
    std::vector<SharedDataPointer<UIComponent>> leaving;
    Events calls;
};

/// A box in the window with the children a, b and c: red, green and blue, each covering the right
/// half of the one before.
class ContainerTest : public RootFixture {
protected:
    ContainerTest() {
        Draw();
        box_.events.clear();
    }

    std::unique_ptr<UIComponent> Child(char name, int x, SkColor color) {
        auto child = std::make_unique<UIComponent>();
        child->SetId(name);
        child->SetFocusable(UIComponent::FOCUSABLE);
        Paint(*child, color);
        Place(box_, *child, {x, 0, 20, 20});
        return child;
    }

    bool IsRegistered(const UIComponent& component) {
        return Scene().GetEventManager()->GetComponentTree().ContainsComponent(component);
    }

    /// The names in the list, when parents, layers and scene tell the same.
    std::string Children(UIComponentContainer& container) {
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
    std::string Children() { return Children(box_); }

    bool IsOut(const UIComponent& child) {
        return child.GetParent() == nullptr && child.GetLayerGroup().GetParent() == nullptr &&
               !child.IsAddedToScene() && !IsRegistered(child);
    }

    /// The colours at x = 5, 15, 25 and 35 after the frame that is due.
    std::string Row() {
        Tick();
        FinishDrawing();
        const std::map<SkColor, char> letters{
            {SK_ColorRED, 'a'}, {SK_ColorGREEN, 'b'}, {SK_ColorBLUE, 'c'}, {SK_ColorWHITE, '.'}};
        std::string row;
        for (int x = 5; x < 40; x += 10) {
            const auto found = letters.find(host.At(x, 10));
            row += found != letters.end() ? found->second : '?';
        }
        return row;
    }

    Box& box_ = Add<Box>(root_, {0, 0, 80, 40});
    std::unique_ptr<UIComponent> a_ = Child('a', 0, SK_ColorRED);
    std::unique_ptr<UIComponent> b_ = Child('b', 10, SK_ColorGREEN);
    std::unique_ptr<UIComponent> c_ = Child('c', 20, SK_ColorBLUE);
};

TEST_F(ContainerTest, InsertsBeforeTheChildAtTheIndex) {
    const std::pair<int, const char*> cases[] = {{0, "cab"}, {1, "acb"}, {2, "abc"}, {-5, "abc"}};
    for (const auto& [index, order] : cases) {
        box_.events.clear();
        EXPECT_TRUE(box_.RemoveComponent(c_.get()));
        EXPECT_TRUE(IsOut(*c_));
        EXPECT_EQ(Row(), "abb.");
        EXPECT_TRUE(box_.AddComponent(c_.get(), index));
        EXPECT_EQ(Children(), order);
        EXPECT_EQ(Row(), order[2] == 'c' ? "abcc" : "abbc");
        EXPECT_THAT(box_.events, ElementsAre("-c", "+c"));
    }
}

TEST_F(ContainerTest, AChildThatIsAddedAgainMoves) {
    EXPECT_TRUE(box_.AddComponent(a_.get(), 2));
    EXPECT_EQ(Children(), "bac");
    EXPECT_EQ(Row(), "aacc");
}

TEST_F(ContainerTest, ThePlainManagerKeepsOnlyTheSizeOfAConfiguration) {
    UIComponent child;
    box_.AddComponent(&child, 7, 9);
    EXPECT_FALSE(IsInstanceOf<UIMarginLayoutConfig>(child.GetLayoutConfig()));
    Draw();
    EXPECT_EQ(child.GetRect(), RectT<int>(0, 0, 7, 9));
}

TEST_F(ContainerTest, BadInputIsReportedAndChangesNothing) {
    Box& other = Add<Box>(root_, {0, 50, 10, 10});
    UIComponent loose;
    Draw();
    b_->RequestFocus();
    Draw();
    const std::pair<std::function<bool()>, const char*> cases[] = {
        {[&] { return box_.AddComponent(&box_); }, "Child is the same as parent."},
        {[&] { return box_.AddComponent(&root_); }, "Child is the same as parent."},
        {[&] { return box_.AddComponent(&loose, 4); }, "Wrong index."},
        {[&] { return box_.AddComponent(nullptr); }, ""},
        {[&] { return other.AddComponent(b_.get(), 3, 4); }, "it already has a parent!"},
        {[&] { return other.AcceptComponent(b_.get(), nullptr), false; }, "already has a parent!"},
        {[&] { return other.RemoveComponent(b_.get()); }, ""},
        {[&] { return box_.RemoveComponent(nullptr); }, "invalid input."},
        {[&] { return box_.IndexOfChild(nullptr) != -1; }, "IndexOfChild: child param == nullptr"},
        {[&] { return box_.RemoveComponentAt(3), false; },
         "parameter for RemoveComponentAt(index)"},
        {[&] { return box_.RemoveComponents(-1, 2), false; }, "parameter for RemoveComponents"},
        {[&] { return box_.RemoveComponents(1, 0), false; }, ""},
        {[&] { return box_.BringChildToFront(nullptr), false; }, "Front: component param == null"},
        {[&] { return box_.BringChildToRear(nullptr), false; }, "Rear: component param == null"},
        {[&] { return box_.ClearDisappearingComponent(b_.get()), false; }, ""},
        {[&] { return box_.BoundComponentToParent(&root_, 0, nullptr), false; }, "same as parent"},
        {[&] { return box_.BoundComponentToParent(&loose, 4, nullptr), false; }, "Wrong index."},
        {[&] { return other.UnboundComponentFromParent(b_.get()), false; }, ""},
        {[&] { return box_.RemoveUnboundedComponent(b_.get()), false; }, ""},
        {[&] {
             bool added = true;
             std::thread([&] { added = box_.AddComponent(&loose); }).join();
             return added;
         },
         "Attempt to update UI in non-UI thread"},
    };
    for (const auto& bad : cases) {
        SCOPED_TRACE(&bad - cases);
        EXPECT_THAT(CaptureLog([&] { EXPECT_FALSE(bad.first()); }), HasSubstr(bad.second));
        EXPECT_EQ(Children(), "abc");
        EXPECT_EQ(Children(other), "");
        EXPECT_EQ(root_.FindFocus(), b_.get());
        EXPECT_EQ(b_->GetLayoutConfig()->width, 20);
        EXPECT_FALSE(root_.NeedLayout());
        EXPECT_THAT(box_.events, IsEmpty());
    }
}

TEST_F(ContainerTest, ACountBeyondTheLastChildMeansAllTheRest) {
    box_.RemoveComponents(1, static_cast<size_t>(-1));
    EXPECT_EQ(Children(), "a");
    EXPECT_EQ(Row(), "aa..");
    EXPECT_THAT(box_.events, ElementsAre("-b", "-c"));
}

TEST_F(ContainerTest, ReordersListAndPixels) {
    box_.BringChildToFront(a_.get());
    EXPECT_EQ(Children(), "bca");
    EXPECT_EQ(Row(), "aacc");
    box_.BringChildToRear(c_.get());
    EXPECT_EQ(Children(), "cba");
    EXPECT_EQ(Row(), "aabc");
}

TEST_F(ContainerTest, DetachCallbacksMayChangeTheListWhileAllAreRemoved) {
    std::unique_ptr<UIComponent> late;
    a_->AddOnComponentDetachedFromWindowCallback([&](UIComponent*) {
        box_.RemoveComponent(b_.get());
        late = Child('d', 0, SK_ColorRED);
    });
    EXPECT_TRUE(box_.RemoveRemoveAllComponents());
    EXPECT_EQ(Children(), "d");
    EXPECT_TRUE(IsOut(*a_) && IsOut(*b_) && IsOut(*c_));
    EXPECT_THAT(box_.events, ElementsAre("-b", "+d", "-a", "-c"));
    EXPECT_EQ(Row(), "aa..");
}

TEST_F(ContainerTest, AChildThatIsAddedWhileTheContainerLeavesTheSceneStaysOut) {
    std::unique_ptr<UIComponent> late;
    const long key = b_->AddOnComponentDetachedFromWindowCallback([&](UIComponent*) {
        late = Child('d', 0, SK_ColorRED);
        box_.BringChildToFront(a_.get());
    });
    root_.RemoveComponent(&box_);
    b_->RemoveOnComponentDetachedFromWindowCallback(key);
    EXPECT_FALSE(IsRegistered(*late) || IsRegistered(*a_));
    root_.AddComponent(&box_);
    EXPECT_EQ(Children(), "bcda");
}

TEST_F(ContainerTest, AChildsDetachCallbackMayPutTheContainerBack) {
    const long key = b_->AddOnComponentDetachedFromWindowCallback(
        [&](UIComponent*) { root_.AddComponent(&box_); });
    root_.RemoveComponent(&box_);
    b_->RemoveOnComponentDetachedFromWindowCallback(key);
    EXPECT_TRUE(IsRegistered(box_));
    EXPECT_EQ(Children(), "abc");
    EXPECT_EQ(Row(), "abcc");
}

TEST_F(ContainerTest, AttachCallbacksMayChangeTheListDuringALayout) {
    std::unique_ptr<UIComponent> first = Child('d', 50, SK_ColorRED);
    std::unique_ptr<UIComponent> doomed = Child('e', 0, SK_ColorBLACK);
    std::unique_ptr<UIComponent> last = Child('f', 50, SK_ColorRED);
    first->AddOnComponentAttachedToWindowCallback([&](UIComponent*) {
        box_.RemoveComponent(a_.get());
        box_.RemoveComponent(doomed.get());
    });
    EXPECT_EQ(Row(), ".bcc");
    EXPECT_EQ(Children(), "bcdf");
    EXPECT_TRUE(last->IsAttachedToWindow() && !doomed->IsAttachedToWindow());
}

TEST_F(ContainerTest, AContainerThatAChildsCallbackReleasesEndsAfterTheFrame) {
    HostOwned<UIComponentContainer> inner;
    const auto release = [&](auto...) { return inner.reset(), false; };
    const std::function<void(UIComponent&)> steps[] = {
        [&](UIComponent& c) { c.SetOnEstimateSizeCallback(release); },
        [&](UIComponent& c) { c.AddOnComponentAttachedToWindowCallback(release); },
        [&](UIComponent& c) { c.SetOnComputeInternalInsetsCallback(release); },
        [&](UIComponent& c) { c.SetOnLayoutRefreshCallback(release); },
    };
    for (const auto& listen : steps) {
        SCOPED_TRACE(&listen - steps);
        UIComponent first;
        UIComponent second;
        inner = MakeHostOwned<UIComponentContainer>();
        Paint(*inner, SK_ColorBLACK);
        Place(root_, *inner, WHOLE);
        Place(*inner, first, WHOLE);
        Place(*inner, second, WHOLE);
        listen(first);
        Draw();
        EXPECT_TRUE(second.IsAttachedToWindow());
        EXPECT_EQ(Row(), "abcc");
        EXPECT_TRUE(IsOut(first) && IsOut(second));
    }
}

TEST_F(ContainerTest, ChildrenOutliveTheirContainer) {
    auto inner = std::make_unique<UIComponentContainer>();
    Place(root_, *inner, {0, 0, 20, 20});
    box_.RemoveComponent(a_.get());
    inner->AddComponent(a_.get());
    EXPECT_EQ(Row(), "aacc");
    a_->RequestFocus();
    inner.reset();
    EXPECT_TRUE(IsOut(*a_));
    EXPECT_FALSE(a_->IsFocused() || root_.HasFocus());
    EXPECT_EQ(Row(), ".bcc");
}

TEST_F(ContainerTest, ARecycledChildStaysInTheSceneAndNobodyIsTold) {
    b_->RequestFocus();
    box_.UnboundComponentFromParent(b_.get());
    EXPECT_EQ(Children(), "ac");
    EXPECT_TRUE(b_->IsAttachedToWindow() && IsRegistered(*b_));
    EXPECT_EQ(Row(), "aacc");

    box_.BoundComponentToParent(b_.get(), 0, nullptr);
    EXPECT_EQ(Children(), "bac");
    EXPECT_EQ(root_.FindFocus(), b_.get());
    box_.UnboundComponentFromParent(c_.get());
    EXPECT_EQ(Row(), "aab.");
    EXPECT_THAT(box_.events, IsEmpty());
}

TEST_F(ContainerTest, AnUnboundChildThatJoinsAnotherSceneLeavesThisOne) {
    UIComponentContainer other;
    other.CreateWindowSceneManager(SIZE, SIZE, 3, 0, 0, 0)->InitUIData();
    other.GetWindowSceneManager()->SetUIRoot(&other);
    box_.UnboundComponentFromParent(b_.get());
    EXPECT_TRUE(other.AddComponent(b_.get()));
    EXPECT_FALSE(IsRegistered(*b_));
}

TEST_F(ContainerTest, AnUnboundChildGivesUpTheFocusWhenItIsRemovedForGood) {
    b_->SetFocusBorderEnable(true);
    b_->RequestFocus();
    box_.UnboundComponentFromParent(b_.get());
    box_.RemoveUnboundedComponent(b_.get());
    EXPECT_TRUE(IsOut(*b_));
    EXPECT_FALSE(b_->IsFocused() || root_.HasFocus());
    EXPECT_EQ(b_->GetFocusBorder(), nullptr);
    EXPECT_THAT(box_.events, ElementsAre("-b"));
}

TEST_F(ContainerTest, AFocusedChildMayBeDestroyedWhileItIsUnbound) {
    b_->RequestFocus();
    box_.UnboundComponentFromParent(b_.get());
    b_.reset();
    EXPECT_EQ(box_.GetFocusedChild(), nullptr);
    EXPECT_EQ(root_.FindFocus(), nullptr);
    EXPECT_TRUE(a_->RequestFocus());
}

TEST_F(ContainerTest, FindsChildrenAndDescendants) {
    const long id = static_cast<long>(b_->GetUniqueId());
    EXPECT_EQ(box_.GetChildById(id), b_.get());
    EXPECT_EQ(box_.GetChildIndexByID(id), 1);
    EXPECT_EQ(root_.GetChildById(id), nullptr);
    EXPECT_EQ(root_.IndexOfChild(b_.get()), -1);
    EXPECT_TRUE(root_.HasChild(b_.get()) && box_.HasChild(&box_));
    EXPECT_FALSE(box_.HasChild(&root_) || box_.HasChild(nullptr));

    Add(root_, WHOLE).SetId('c');  // nearer to the root, but later
    EXPECT_EQ(CaptureLog([&] { EXPECT_EQ(root_.FindComponentById('c'), c_.get()); }), "");
    EXPECT_THAT(CaptureLog([&] { EXPECT_EQ(root_.FindComponentById(7), nullptr); }),
                HasSubstr("can not find component, id:7."));

    const ComponentTree& tree = Scene().GetEventManager()->GetComponentTree();
    const int barrierfreeId = b_->GetBarrierfreeComponentId();
    EXPECT_EQ(tree.GetComponentInTree(id), b_.get());
    EXPECT_EQ(tree.GetComponentByBarrierfreeComponentId(barrierfreeId), b_.get());
    b_.reset();
    EXPECT_EQ(tree.GetComponentInTree(id), nullptr);
    EXPECT_EQ(tree.GetComponentByBarrierfreeComponentId(barrierfreeId), nullptr);
}

TEST_F(ContainerTest, DepthGoesBeforeTheOrderOfTheList) {
    EXPECT_EQ(box_.GetVirtualChildrenByZOrder(), (Components{c_.get(), b_.get(), a_.get()}));
    EXPECT_EQ(root_.FindZOrderedComponentByPoint(10, 0), b_.get());
    a_->GetRelief().SetTranslationZ(5);
    EXPECT_EQ(Row(), "aacc");
    EXPECT_EQ(box_.GetVirtualChildrenByZOrder(), (Components{a_.get(), c_.get(), b_.get()}));
    EXPECT_EQ(root_.FindZOrderedComponentByPoint(19, 19), a_.get());
    EXPECT_EQ(root_.FindZOrderedComponentByPoint(19, 20), &box_);
    EXPECT_EQ(root_.FindZOrderedComponentByPoint(80, 0), &root_);
    a_->SetVisibility(UIComponent::INVISIBLE);
    EXPECT_EQ(root_.FindZOrderedComponentByPoint(19, 19), b_.get());
}

TEST_F(ContainerTest, PassesVisibilityEnablingAndWindowFocusDown) {
    std::vector<int> heard;
    a_->SetOnParentVisibilityChangedCallback([&](UIComponent*, int to) { heard.push_back(to); });
    box_.SetVisibility(UIComponent::INVISIBLE);
    EXPECT_EQ(Row(), "....");
    root_.SetVisibility(UIComponent::INVISIBLE);
    box_.SetVisibility(UIComponent::VISIBLE);
    EXPECT_FALSE(a_->IsVisibleInTree());
    root_.SetVisibility(UIComponent::VISIBLE);
    EXPECT_TRUE(a_->IsShown());
    EXPECT_EQ(Row(), "abcc");
    EXPECT_THAT(heard, ElementsAre(UIComponent::INVISIBLE, UIComponent::VISIBLE));

    root_.SetEnabled(false);
    EXPECT_FALSE(a_->IsEnabled());
    EXPECT_TRUE(a_->IsWindowFocused());
    root_.NotifyWindowFocusChange(false);
    EXPECT_FALSE(a_->IsWindowFocused());
}

TEST_F(ContainerTest, WhatLeavesAHiddenContainerShowsAsTheRootOfAWindow) {
    UIComponentContainer& page = Add<UIComponentContainer>(box_, WHOLE);
    Paint(page, SK_ColorGREEN);
    box_.SetVisibility(UIComponent::HIDDEN);
    box_.RemoveComponent(&page);
    page.CreateWindowSceneManager(SIZE, SIZE, 3, 0, 0, 0);
    const std::shared_ptr<WindowSceneManager> window = page.GetWindowSceneManager();
    window->InitUIData();
    window->SetUIRoot(&page);
    EXPECT_TRUE(page.IsShown());
    EXPECT_TRUE(page.GetLayerGroup().IsVisible());
}

TEST_F(ContainerTest, APictureOfATreeThatWasInNoWindowTurnsItAboutTheMiddles) {
    UIComponentContainer picture;
    UIComponent box;
    picture.AddComponent(&box);
    Paint(box, SK_ColorRED);
    box.SetRotation(180);
    picture.Layout({0, 0, 40, 20});
    box.Layout({10, 0, 20, 20});
    Testing::Raster raster(40, 20);
    CanvasHolder holder(&raster.GetCanvas());
    picture.Draw(&holder);
    EXPECT_THAT((std::vector{raster.At(5, 10), raster.At(11, 10), raster.At(29, 10)}),
                ElementsAre(0u, SK_ColorRED, SK_ColorRED));
    picture.RemoveComponent(&box);
}

TEST_F(ContainerTest, APictureShowsWhateverHasLeftItsWindowOrCameFromElsewhere) {
    UIComponentContainer picture;
    const auto draw = [](UIComponentContainer& container) {
        Testing::Raster raster(40, 20);
        CanvasHolder holder(&raster.GetCanvas());
        container.Draw(&holder);
        return std::vector{raster.At(5, 10), raster.At(15, 10), raster.At(25, 10)};
    };
    root_.RemoveComponent(&box_);
    a_->SetAlpha(0.5f);
    b_->SetAlpha(0);
    EXPECT_THAT(draw(box_), ElementsAre(0x80FF0000, 0x80FF0000, SK_ColorBLUE));
    box_.RemoveRemoveAllComponents();
    for (UIComponent* child : {a_.get(), c_.get()}) {
        picture.AddComponent(child);
    }
    picture.Layout({0, 0, 40, 20});
    EXPECT_THAT(draw(picture), ElementsAre(0x80FF0000, 0x80FF0000, SK_ColorBLUE));
    picture.SetAlpha(0);  // for where it is shown itself
    EXPECT_THAT(draw(picture), ElementsAre(0x80FF0000, 0x80FF0000, SK_ColorBLUE));
}

TEST_F(ContainerTest, AChildsCallbackMayShowTheContainerAgain) {
    a_->SetOnParentVisibilityChangedCallback(
        [&](UIComponent*, int) { box_.SetVisibility(UIComponent::VISIBLE); });
    box_.SetVisibility(UIComponent::INVISIBLE);
    EXPECT_EQ(Row(), "abcc");
}

TEST_F(ContainerTest, ChildrenThatInheritFollowItsDirection) {
    b_->SetLayoutDirection(LAYOUT_DIRECTION_LTR);
    UIComponent& recycled = Add(box_, {0, 0, 10, 10});
    Draw();
    box_.RemoveComponent(c_.get());
    box_.UnboundComponentFromParent(&recycled);
    root_.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    Draw();
    box_.AddComponent(c_.get());
    box_.BoundComponentToParent(&recycled, -1, nullptr);
    Draw();
    EXPECT_TRUE(a_->IsLayoutRtl());
    EXPECT_FALSE(b_->IsLayoutRtl());
    EXPECT_TRUE(c_->IsLayoutRtl());
    EXPECT_TRUE(recycled.IsLayoutRtl());
}

TEST_F(ContainerTest, CutsChildrenAtThePaddingUntilThatIsTurnedOff) {
    box_.SetPadding(0, 0, 50, 0);
    EXPECT_EQ(Row(), "abc.");
    box_.SetClipToPaddingBoundsEnabled(false);
    EXPECT_EQ(Row(), "abcc");
    EXPECT_TRUE(c_->GetClipEnabled());
}

TEST_F(ContainerTest, WithoutTheClipToChildBoundsAChildMayShowMoreThanItsFrame) {
    auto& narrow = Add<UIComponentContainer>(box_, {0, 0, 10, 20});
    box_.RemoveComponents(0, 3);
    narrow.AddComponent(a_.get());
    EXPECT_EQ(Row(), "a...");
    box_.SetClipToChildBoundsEnabled(false);
    EXPECT_EQ(Row(), "aa..");
    box_.SetClipToChildBoundsEnabled(true);
    EXPECT_EQ(Row(), "a...");
}

TEST_F(ContainerTest, AnyContainerOfTheSceneReachesTheRoot) {
    UIComponent child;
    UIComponentContainer outside;
    EXPECT_THAT(CaptureLog([&] { EXPECT_FALSE(outside.AddToRoot(&child)); }),
                HasSubstr("AddToRoot manager_ is null. [UIComponent"));
    EXPECT_TRUE(box_.AddToRoot(&child));
    EXPECT_THAT(CaptureLog([&] { outside.RemoveFromRoot(&child); }),
                HasSubstr("manager_ is null."));
    EXPECT_EQ(child.GetParent(), &root_);
    box_.RemoveFromRoot(&child);
    EXPECT_TRUE(IsOut(child));
}

class TransitionTest : public ContainerTest {
protected:
    TransitionTest() { box_.SetComponentTransition(transition_.get()); }

    std::unique_ptr<Transition> transition_ = std::make_unique<Transition>();
};

TEST_F(TransitionTest, ARemovedChildShowsUntilItsAnimationEnds) {
    box_.SetOnPreDrawCallBack([&] { transition_->calls.push_back("pre-draw"); });
    box_.RemoveComponent(c_.get());
    EXPECT_EQ(box_.GetChildCount(), 2u);
    EXPECT_EQ(Row(), "abcc");
    EXPECT_THAT(box_.events, IsEmpty());
    EXPECT_THAT(transition_->calls, ElementsAre("disappear c", "change", "run", "pre-draw"));

    transition_->StopTransition();
    EXPECT_TRUE(IsOut(*c_));
    EXPECT_EQ(Children(), "ab");
    EXPECT_EQ(Row(), "abb.");
    EXPECT_THAT(box_.events, ElementsAre("-c"));
}

TEST_F(TransitionTest, AChildThatIsPutBackStays) {
    Box& other = Add<Box>(root_, {0, 0, 80, 40});
    box_.RemoveComponent(a_.get());
    box_.RemoveComponent(c_.get());
    Draw();
    box_.AddComponent(a_.get(), 0);
    other.AddComponent(c_.get());
    transition_->StopTransition();
    EXPECT_EQ(Children(), "ab");
    EXPECT_EQ(Children(other), "c");
    EXPECT_EQ(Row(), "abcc");
    EXPECT_THAT(box_.events, ElementsAre("-a", "+a", "-c"));
    EXPECT_THAT(transition_->calls, testing::Contains("appear a"));
}

TEST_F(TransitionTest, SomeRemovalsAreNotAnimated) {
    const uint64_t id = a_->GetUniqueId();
    a_.reset();
    EXPECT_FALSE(Scene().GetEventManager()->GetComponentTree().ContainsComponent(id));
    transition_->disabled = IComponentTransition::DISAPPEARING;
    box_.RemoveComponent(b_.get());
    transition_->disabled = IComponentTransition::CHANGING;
    box_.RemoveRemoveAllComponents();
    EXPECT_THAT(box_.events, ElementsAre("-a", "-b", "-c"));
    EXPECT_THAT(transition_->calls, IsEmpty());
    EXPECT_EQ(Row(), "....");
}

TEST_F(TransitionTest, AChildMayBeDestroyedWhileItDisappears) {
    box_.RemoveComponent(c_.get());
    Draw();
    c_.reset();
    EXPECT_EQ(Row(), "abb.");
    EXPECT_THAT(box_.events, ElementsAre("-c"));
}

TEST_F(TransitionTest, ReorderingIsNotAnimatedAndTheFrontEndsAllAnimations) {
    box_.BringChildToRear(c_.get());
    EXPECT_EQ(Children(), "cab");
    EXPECT_EQ(Row(), "abbc");
    EXPECT_THAT(std::exchange(transition_->calls, {}), ElementsAre("change", "run"));

    box_.BringChildToFront(c_.get());
    box_.RemoveComponent(a_.get());
    box_.AddComponent(a_.get());
    EXPECT_EQ(Row(), "aacc");
    EXPECT_THAT(transition_->calls, IsEmpty());
}

TEST_F(TransitionTest, ChildrenWhoseAnimationHasNotBegunLeaveWithTransitionOrScene) {
    box_.RemoveComponent(a_.get());
    Box other;
    other.SetComponentTransition(transition_.get());
    EXPECT_EQ(box_.GetComponentTransition(), nullptr);
    EXPECT_TRUE(IsOut(*a_));

    box_.SetComponentTransition(transition_.get());
    box_.RemoveComponent(b_.get());
    root_.RemoveComponent(&box_);
    EXPECT_TRUE(IsOut(*b_));
}

TEST_F(TransitionTest, TheFocusIsGivenUpAtOnceAndStaysWithWhoeverTakesIt) {
    root_.SetFocusable(UIComponent::FOCUSABLE);
    c_->RequestFocus();
    box_.RemoveComponent(c_.get());
    EXPECT_EQ(root_.FindFocus(), &root_);
    Draw();
    a_->RequestFocus();
    transition_->StopTransition();
    EXPECT_EQ(root_.FindFocus(), a_.get());
}

}  // namespace
}  // namespace KIVO::QOR
