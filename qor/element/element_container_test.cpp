/*
 * Tests three elements that hold children and pick a current one: a container that selects by
 * index, an element that selects by state masks, and one that selects by the change from one state
 * to another. The container tests start from a fixture with three boxes, the first of them
 * selected, and move time on with Tick. Children and shared properties are handed over as plain
 * pointers, so several tests destroy them early and check what the element then reports.
 * ChangeCounter and CaptureLog make notifications and logged errors visible.
 */
#include "qor/element/element_container.h"

#include <chrono>
#include <memory>

#include "gtest/gtest.h"
#include "qor/element/animated_state_element.h"
#include "qor/element/frame_animation_element.h"
#include "qor/element/test_elements.h"
#include "testing/element_fixture.h"

namespace KIVO::QOR {
namespace {

using namespace std::chrono_literals;
using Props = ElementContainer::ElementContainerSharedProps;

// A mask names the states that must be set, then those that must not be set. RELEASED therefore
// also matches a checked or focused state, as long as the pressed bit is clear.
constexpr UIComponentStateMask ANY = UIComponentStateMask::ANY_STATE;
constexpr UIComponentStateMask PRESSED{STATE_PRESSED, 0};
constexpr UIComponentStateMask RELEASED{0, STATE_PRESSED};

class ElementContainerTest : public EngineFixture {
protected:
    ElementContainerTest() {
        for (Box* child : {&a_, &b_, &c_}) {
            GetProps().AddChild(child);
        }
        // No fade durations are set yet, so the tests begin with a_ as the current child and no
        // fade running.
        container_.SelectElement(0);
    }

    Props& GetProps() { return *container_.GetSharedProps(); }
    // Takes milliseconds. The fields are written directly, without a call to the container, so a
    // running fade takes up the change at a later frame.
    void SetFades(int enter, int exit) {
        GetProps().enterFadeDuration = enter;
        GetProps().exitFadeDuration = exit;
    }

    // Declared before the container and so destroyed after it, because its properties hold plain
    // pointers to these boxes.
    Box a_, b_, c_;
    ElementContainer container_;
};

TEST_F(ElementContainerTest, SelectionWithoutFadesSwitchesAtOnce) {
    // Set while a_ is selected; b_ must have these bounds too once it is shown.
    container_.SetBounds({1, 2, 3, 4});
    EXPECT_FALSE(container_.SelectElement(0));  // the present selection
    EXPECT_TRUE(container_.SelectElement(1));

    EXPECT_EQ(container_.GetCurrent(), &b_);
    EXPECT_EQ(container_.GetExitingElement(), nullptr);
    EXPECT_FALSE(a_.IsVisible());
    EXPECT_TRUE(b_.IsVisible());
    EXPECT_EQ(b_.GetBounds(), RectT<int>(1, 2, 3, 4));
    EXPECT_FALSE(IsFrameRequested());
}

TEST_F(ElementContainerTest, CrossFadeScalesContainerAlpha) {
    // A step of 100 ms is half of the fade-in, and a quarter of the fade-out.
    SetFades(200, 400);
    container_.SetAlpha(200);
    container_.SelectElement(1);
    // Created after the selection, so that it counts the changes made by the fade steps.
    ChangeCounter counter(container_);
    // Both fades scale the container's alpha of 200. After 100 ms, the entering child has 200 *
    // 100 / 200 = 100 and the exiting one 200 * 300 / 400 = 150. The fade-in is complete after two
    // steps, while the fade-out goes on.
    for (const auto& [enterAlpha, exitAlpha] : {std::pair{100, 150}, {200, 100}, {200, 50}}) {
        ASSERT_TRUE(Tick(100ms));
        EXPECT_EQ(b_.GetAlpha(), enterAlpha);
        EXPECT_EQ(a_.GetAlpha(), exitAlpha);
        EXPECT_EQ(container_.GetExitingElement(), &a_);
        EXPECT_GT(counter.Take(), 0);
    }

    // The fourth step reaches the 400 ms of the fade-out: the old child is hidden and no further
    // frame is requested.
    Tick(100ms);
    EXPECT_EQ(container_.GetExitingElement(), nullptr);
    EXPECT_FALSE(a_.IsVisible());
    EXPECT_GT(counter.Take(), 0);
    EXPECT_FALSE(IsFrameRequested());
}

TEST_F(ElementContainerTest, NewSelectionEndsRunningFadeOut) {
    SetFades(0, 300);
    container_.SelectElement(1);
    container_.SelectElement(2);
    // One child at a time can fade out. Selecting c_ hides a_ at once, although its 300 ms have
    // not passed, and b_ becomes the exiting child.
    EXPECT_FALSE(a_.IsVisible());
    EXPECT_EQ(container_.GetExitingElement(), &b_);

    container_.SelectElement(7);  // there is no such child
    // An index out of range clears the selection, yet the child shown so far still fades out.
    EXPECT_EQ(container_.GetCurrent(), nullptr);
    EXPECT_EQ(container_.GetExitingElement(), &c_);

    SetFades(0, 0);  // also ends the running fade
    Tick();
    EXPECT_EQ(container_.GetExitingElement(), nullptr);
}

TEST_F(ElementContainerTest, SkipAnimationEndsFadesForGood) {
    SetFades(100, 100);
    container_.SelectElement(1);
    Tick(50ms);

    // Comes halfway through both fades. The durations are zeroed in the shared properties
    // themselves, so later selections switch at once too.
    container_.SkipAnimation();

    EXPECT_EQ(b_.GetAlpha(), 255);
    EXPECT_EQ(container_.GetExitingElement(), nullptr);
    EXPECT_EQ(GetProps().enterFadeDuration, 0);
    EXPECT_EQ(GetProps().exitFadeDuration, 0);
}

TEST_F(ElementContainerTest, BoundsAreUnionOfChildren) {
    EXPECT_EQ(container_.GetBounds(), Element::DEFAULT_BOUNDS_RECT);
    a_.SetBounds({20, 20, 10, 10});
    c_.SetBounds({0, 5, 10, 10});
    // The boxes span 20 to 30 on both axes, and 0 to 10 by 5 to 15. Together that is 0 to 30 by 5
    // to 30, hence a width of 30 and a height of 25. b_ still has the default bounds, which do not
    // count.
    EXPECT_EQ(container_.GetBounds(), RectT<int>(0, 5, 30, 25));
}

TEST_F(ElementContainerTest, PaddingIsThatOfCurrentChild) {
    a_.left = 3;
    // The last two values are differences, not edges, so a left padding of 3 with a right padding
    // of 0 gives -3.
    EXPECT_EQ(PaddingOf(container_),
              RectT<int>(/*left=*/3, /*top=*/0, /*right - left=*/0 - 3, /*bottom - top=*/0));
}

TEST_F(ElementContainerTest, PresentAndNewChildrenAreMirrored) {
    EXPECT_TRUE(container_.SetLayoutDirection(LAYOUT_DIRECTION_RTL));
    container_.SetAutoMirror(true);
    Box newChild;
    // Three children exist already, so the new one gets index 3. It takes over the direction and
    // mirroring that were set before it was added.
    EXPECT_EQ(GetProps().AddChild(&newChild), 3);
    EXPECT_TRUE(c_.IsMirrored());
    EXPECT_TRUE(newChild.IsMirrored());
}

TEST_F(ElementContainerTest, DestroyedChildLeavesCurrentChildSelected) {
    auto first = std::make_unique<Box>();
    auto second = std::make_unique<Box>();
    GetProps().AddChild(first.get());
    container_.SelectElement(GetProps().AddChild(second.get()));

    // The selected child was added at index 4 and moves to 3 when the one before it goes. The
    // selection has to follow the element, not the old number.
    first.reset();
    EXPECT_EQ(container_.GetCurrent(), second.get());

    second.reset();
    EXPECT_EQ(container_.GetCurrent(), nullptr);
    EXPECT_EQ(GetProps().GetChildCount(), 3U);
}

TEST_F(ElementContainerTest, SharedPropsAreCopiedWithoutChildren) {
    SetFades(10, 20);
    // The container copies the given properties, whatever `copy` says. The caller owns the copy.
    const std::unique_ptr<Props> copied(container_.SetSharedProps(&GetProps(), /*copy=*/false));
    EXPECT_EQ(copied->exitFadeDuration, 20);
    EXPECT_EQ(copied->GetChildCount(), 0U);
}

TEST_F(ElementContainerTest, ReplacedPropsNoLongerReachContainer) {
    std::unique_ptr<Props> older(container_.SetSharedProps(nullptr, /*copy=*/false));
    older->AddChild(&a_);
    const std::unique_ptr<Props> newer(container_.SetSharedProps(nullptr, /*copy=*/false));
    ChangeCounter counter(container_);
    a_.Invalidate();
    // The container already uses the newer properties, so the end of the older ones must neither
    // count as a change nor clear its pointer.
    older.reset();
    EXPECT_EQ(counter.changes, 0);
    EXPECT_EQ(container_.GetSharedProps(), newer.get());
}

TEST_F(ElementContainerTest, ContainerWithoutPropsHasNoChildren) {
    std::unique_ptr<Props> props(container_.SetSharedProps(nullptr, /*copy=*/false));
    ChangeCounter counter(container_);
    // The caller owns the properties and may destroy them first. The container is told, which
    // counts as one change, and its pointer to them becomes null.
    props.reset();
    EXPECT_EQ(counter.changes, 1);
    EXPECT_FALSE(container_.SelectElement(1));
    EXPECT_NE(CaptureLog([&] { container_.SkipAnimation(); }).find("sharedProps_ is null"),
              std::string::npos);
}

using StateElementTest = ElementFixture;

TEST_F(StateElementTest, ShowsFirstChildWithMatchingMask) {
    const auto red = Solid(RED);
    const auto blue = Solid(BLUE);
    StateElement states;
    states.AddState({STATE_DISABLED, 0}, nullptr);
    states.AddState(PRESSED, red.get());
    EXPECT_FALSE(states.HasFocusStateSpecified());
    states.AddState({0, STATE_FOCUSED}, blue.get());
    // A mask that merely excludes the focused state counts as well.
    EXPECT_TRUE(states.HasFocusStateSpecified());
    Show(states);
    // Black means that nothing is drawn. The mask of the disabled state has no child, and none of
    // the masks matches the focused state.
    for (const auto& [state, color] : {std::pair{0U, BLUE},
                                       {STATE_PRESSED, RED},
                                       {STATE_PRESSED | STATE_DISABLED, BLACK},
                                       {STATE_CHECKED, BLUE},
                                       {STATE_FOCUSED, BLACK}}) {
        states.UpdateState(state);
        EXPECT_TRUE(DrawsPixels({{5, 5, color}})) << state;
    }
    EXPECT_EQ(states.GetCurrentIndex(), -1);
}

TEST_F(StateElementTest, RefusesStatefulChild) {
    StateElement states, inner;
    EXPECT_NE(CaptureLog([&] { states.AddState(ANY, &inner); }).find("Can't add stateful element"),
              std::string::npos);
    EXPECT_EQ(states.GetSharedProps()->GetChildCount(), 0U);
}

TEST_F(StateElementTest, DestroyedChildRemovesOnlyItsOwnMasks) {
    auto twice = std::make_unique<Box>();
    Box checked, other;
    StateElement states;
    states.AddState(PRESSED, twice.get());
    states.AddState({STATE_FOCUSED, 0}, twice.get());
    states.AddState({STATE_CHECKED, 0}, &checked);
    states.AddState(ANY, &other);

    // Masks and children are paired by index. Both entries of this child must go, which leaves the
    // checked mask at 0 and ANY at 1; a mask left behind would pair the other children with the
    // wrong states.
    twice.reset();

    states.UpdateState(STATE_CHECKED);
    EXPECT_EQ(states.GetCurrent(), &checked);
    states.UpdateState(STATE_FOCUSED);
    EXPECT_EQ(states.GetCurrent(), &other);
}

TEST_F(StateElementTest, CopiedMasksApplyToChildrenAddedAgain) {
    Box a, b;
    StateElement source, copy;
    source.AddState(PRESSED, &a);
    source.AddState(ANY, &b);
    const std::unique_ptr<Props> props(copy.SetSharedProps(source.GetSharedProps(), /*copy=*/true));
    // The copied ANY mask matches, but there is no child at its index yet.
    copy.UpdateState(0);
    EXPECT_EQ(copy.GetCurrent(), nullptr);
    props->AddChild(&a);
    props->AddChild(&b);
    // b is the second child and so gets the second mask, ANY. It becomes current without another
    // call to UpdateState.
    EXPECT_EQ(copy.GetCurrent(), &b);

    // Two masks were copied, so a third child has none. That is logged when it is destroyed.
    auto withoutMask = std::make_unique<Box>();
    props->AddChild(withoutMask.get());
    EXPECT_NE(CaptureLog([&] { withoutMask.reset(); }).find("list mismatch"), std::string::npos);
}

using AnimatedStateElementTest = EngineFixture;

TEST_F(AnimatedStateElementTest, PlaysTransitionBetweenStates) {
    Box first, second, still;
    FrameAnimationElement press;
    press.AddFrame(&first, 50);
    press.AddFrame(&second, 50);
    auto unused = std::make_unique<Box>();
    AnimatedStateElement states;
    states.AddStateTransition({STATE_CHECKED, 0}, ANY, unused.get());
    // The first mask is tested against the old state and the second against the new one.
    states.AddStateTransition(RELEASED, PRESSED, &press);
    states.AddStateTransition(PRESSED, RELEASED, &still);
    EXPECT_EQ(CaptureLog([&] { unused.reset(); }), "");  // its transition goes with it

    states.UpdateState(STATE_PRESSED);
    EXPECT_EQ(states.GetCurrent(), &press);
    ChangeCounter counter(states);
    Tick();
    Tick(50ms);
    EXPECT_EQ(press.GetCurrent(), &second);
    EXPECT_GT(counter.changes, 0);

    states.UpdateState(0);
    EXPECT_FALSE(press.IsRunning());
    EXPECT_EQ(states.GetCurrent(), &still);
    // The animation was left at its second frame, and starts again from the first.
    states.UpdateState(STATE_PRESSED);
    EXPECT_EQ(press.GetCurrent(), &first);
    states.UpdateState(STATE_PRESSED);  // no transition from pressed to pressed
    EXPECT_FALSE(press.IsRunning());
    EXPECT_EQ(states.GetCurrent(), nullptr);
}

TEST_F(AnimatedStateElementTest, TriesNullTransitionAgainAtNextUpdate) {
    AnimatedStateElement states;
    states.AddStateTransition(RELEASED, PRESSED, nullptr);
    // The second attempt logs again only if the failed one did not record the pressed state.
    // Otherwise it would go from pressed to pressed, which matches no transition.
    for (int attempt = 0; attempt < 2; attempt++) {
        EXPECT_NE(
            CaptureLog([&] { states.UpdateState(STATE_PRESSED); }).find("pAniElement is null"),
            std::string::npos);
    }
}

}  // namespace
}  // namespace KIVO::QOR
