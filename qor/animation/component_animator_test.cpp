/*
 * Drives a ViewPropertyAnimator on a box and a ViewVectorAnimator on the path of a vector element,
 * and checks the resulting look, path data, pixels, log messages and order of callbacks. The two
 * fixtures set a duration of 100 ms, so a step of 50 ms with AdvanceAnimators shows the halfway
 * state, which the expected values are computed from. The property fixture lets its callbacks
 * append words to a list of events. TakeEvents returns that list and starts a new one, so a later
 * check in the same test sees just what happened since. Several tests destroy the animator, its
 * target, the path or the element in the middle of a run.
 */
#include "gmock/gmock.h"
#include "qor/animation/function_interpolator.h"
#include "qor/animation/view_property_animator.h"
#include "qor/animation/view_vector_animator.h"
#include "qor/element/vector_element_utils.h"
#include "qor/layout/ui_directional_layout.h"
#include "qoranimation/animator_manager.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "testing/animation_fixture.h"
#include "testing/capture_log.h"
#include "testing/host_owned.h"

namespace KIVO::QOR {
namespace {

using testing::FloatNear;
using testing::HasSubstr;
using testing::Pointwise;

/// The properties that an animator can change: x, y, alpha, horizontal scale, vertical scale and
/// rotation.
using Look = std::array<float, 6>;

Look LookOf(const UIComponent& component) {
    // Positions are whole pixels. They are cast to float so that one array and one matcher can
    // handle the six properties.
    const Vector2<int> position = component.GetContentPosition();
    return {static_cast<float>(position.x), static_cast<float>(position.y),
            component.GetAlpha(),           component.GetScaleX(),
            component.GetScaleY(),          component.GetRotation()};
}

// Compares element by element with a small tolerance, because values such as 0.3 have no exact
// float.
auto IsNear(const Look& look) {
    return Pointwise(FloatNear(1e-5f), look);
}

/// Animates a box for 100 ms. The callback that gets the target is recorded as "view", or as
/// "view?" if it gets another component.
class PropertyAnimatorTest : public AnimationFixture {
protected:
    // Matches the rectangle that the constructor gives the box, with its top left corner at (10,
    // 20). A change of that rectangle must be repeated here.
    static constexpr Look AT_REST{10, 20, 1, 1, 1, 0};

    // The layout runs before a test begins, so the box already has a position in the scene. Tests
    // about a first layout have to take the box out, or use another component.
    PropertyAnimatorTest() {
        Place(root_, *box_, {10, 20, 20, 20});
        LayOut();
        animator_->SetTarget(box_.get());
        animator_->SetDuration(100);
        RecordCallbacksAndListener(*animator_);
        // The lambda keeps the raw address of the box, since a test may empty box_ before this is
        // called. The address is just compared, so it may belong to a destroyed box.
        animator_->SetViewAnimatorStopCallback([this, box = box_.get()](UIComponent* target) {
            Note(target == box ? "view" : "view?")();
        });
    }

    // Declared before the animator and so destroyed after it: at the end of a test, the animator
    // goes while its target still exists.
    std::unique_ptr<UIComponent> box_ = std::make_unique<UIComponent>();
    std::unique_ptr<ViewPropertyAnimator> animator_ = std::make_unique<ViewPropertyAnimator>();
};

TEST_F(PropertyAnimatorTest, EachPropertyRunsFromStartToEnd) {
    using Property = ViewPropertyAnimator;  // for the names of its setters
    // In the first case, x runs from 10 to 31 and is 20.5 halfway, which becomes 20. y runs from
    // 20 to -41 and is -10.5 halfway, which becomes -10, so truncation goes towards zero. In the
    // third case, y ignores both 0 and 9 and runs from 40 to 60.
    struct Case {
        const char* name;
        std::vector<std::pair<void (Property::*)(float), float>> settings;
        Look midway;
    };
    // Before each case, the box has the look {30, 40, 0.5, 2, 4, 10}. The layout has placed it at
    // (10, 20). Halfway, positions are truncated to whole pixels.
    const Case cases[] = {
        {"a move to a position starts where the layout has placed the box",
         {{&Property::MoveToX, 31}, {&Property::MoveToY, -41}},
         {20, -10, 0.5, 2, 4, 10}},
        {"a move to a position with a given start",
         {{&Property::MoveFromX, 50}, {&Property::MoveToX, 70}},
         {60, 40, 0.5, 2, 4, 10}},
        {"a move by a distance starts where the box is now, and replaces the earlier goal",
         {{&Property::MoveFromY, 0}, {&Property::MoveToY, 9}, {&Property::MoveByY, 20}},
         {30, 50, 0.5, 2, 4, 10}},
        {"a move to a position replaces the earlier move by a distance",
         {{&Property::MoveByX, 20}, {&Property::MoveToX, 0}},
         {5, 40, 0.5, 2, 4, 10}},
        {"the alpha ends at 1 at most", {{&Property::Alpha, 1.5}}, {30, 40, 0.75, 2, 4, 10}},
        {"the alpha ends at 0 at least", {{&Property::AlphaBy, -2}}, {30, 40, 0.25, 2, 4, 10}},
        {"an alpha with a given start",
         {{&Property::AlphaFrom, 0.2}, {&Property::AlphaBy, 0.2}},
         {30, 40, 0.3, 2, 4, 10}},
        {"nothing is animated without a goal",
         {{&Property::AlphaFrom, 0}, {&Property::ScaleXFrom, 0}},
         {30, 40, 0.5, 2, 4, 10}},
        {"the scales", {{&Property::ScaleX, 4}, {&Property::ScaleYBy, 4}}, {30, 40, 0.5, 3, 6, 10}},
        {"the scales, one with a given start",
         {{&Property::ScaleYFrom, 0}, {&Property::ScaleY, -2}, {&Property::ScaleXBy, 1}},
         {30, 40, 0.5, 2.5, -1, 10}},
        {"a rotation to an angle", {{&Property::Rotation, 90}}, {30, 40, 0.5, 2, 4, 50}},
        {"a rotation by an angle", {{&Property::RotationBy, 90}}, {30, 40, 0.5, 2, 4, 55}},
    };
    // These animators keep their default duration, unlike animator_, which the fixture sets to 100
    // ms.
    constexpr int HALF_OF_DEFAULT_DURATION = 250;
    for (const auto& [name, settings, midway] : cases) {
        SCOPED_TRACE(name);
        // The case before has left the box halfway, so the look is set again in full.
        box_->SetContentPosition(30, 40);
        box_->SetAlpha(0.5);
        box_->SetScaleX(2);
        box_->SetScaleY(4);
        box_->SetRotation(10);
        // A new animator for each case, so that no start value or goal is carried over. It is
        // destroyed in the middle of its run.
        ViewPropertyAnimator animator;
        animator.SetTarget(box_.get());
        for (const auto& [setter, value] : settings) {
            (animator.*setter)(value);
        }
        animator.Start();
        AdvanceAnimators(HALF_OF_DEFAULT_DURATION);
        EXPECT_THAT(LookOf(*box_), IsNear(midway));
    }
}

// No time passes between the start and the check, so Start itself must apply the start values. The
// box would otherwise show its old look until the first step.
TEST_F(PropertyAnimatorTest, GivenStartValuesShowAtOnce) {
    animator_->MoveFromY(60);
    animator_->MoveToY(0);
    animator_->AlphaFrom(0.5);
    animator_->Alpha(1);
    animator_->Start();
    EXPECT_THAT(LookOf(*box_), IsNear({10, 60, 0.5, 1, 1, 0}));
}

// The layout wants to put the box at y = 20, but the running animator must keep it at its start of
// 60. After half the time, y is halfway from 60 to 0.
TEST_F(PropertyAnimatorTest, GivenStartValuesRemainAfterFirstLayout) {
    animator_->MoveFromY(60);
    animator_->MoveToY(0);
    // Each time that the box comes back to the scene, its next layout is a first one again.
    for (int round = 0; round < 2; ++round) {
        // In the second round, this also stops the run of the first one, which is only half over.
        root_.RemoveComponent(box_.get());
        root_.AddComponent(box_.get());
        animator_->Start();
        LayOut();
        EXPECT_EQ(box_->GetContentPosition(), Vector2(10, 60));
        AdvanceAnimators(50);
        EXPECT_EQ(box_->GetContentPosition(), Vector2(10, 30));
    }
}

// The start position is unknown when Start is called, because the column has not yet placed its
// children. The first child is 40 high, so the second one lands at y = 40. A start taken as y = 0
// would give 40 halfway instead of 60.
TEST_F(PropertyAnimatorTest, MoveStartedBeforeFirstLayoutBeginsAtLayoutPosition) {
    auto& column = Make<UIDirectionalLayout>();
    Place(root_, column, WHOLE);
    Add(column, {0, 0, 20, 40});
    UIComponent& second = Add(column, {0, 0, 20, 20});
    animator_->SetTarget(&second);
    animator_->MoveByX(20);
    animator_->MoveToY(80);
    animator_->Start();
    AdvanceAnimators(50);
    EXPECT_EQ(second.GetContentPosition(), Vector2(10, 60));  // halfway from (0, 40) to (20, 80)
}

// The box gets a new position after Start, and the move must begin there: halfway, x is (50 + 90)
// / 2 = 70 in the first round and (10 + 90) / 2 = 50 in the second.
TEST_F(PropertyAnimatorTest, MoveToPositionBeginsWhereLayoutAfterStartPutsTarget) {
    animator_->MoveToX(90);
    for (const int left : {50, 10}) {
        animator_->Start();
        box_->SetPosition({left, 20});
        AdvanceAnimators(50);
        EXPECT_EQ(box_->GetContentPosition().x, (left + 90) / 2);
        // The goal of 90 is set once, before the loop, and has to survive this call for the second
        // round.
        animator_->Reset();
    }
}

// The translation takes the box from (10, 20) to (40, 70), and the move by (-30, -50) takes it
// back. A second round gives the same numbers only if nothing of the first move is left over.
TEST_F(PropertyAnimatorTest, MoveByDistanceCanRepeatAfterTranslationIsReset) {
    animator_->MoveByX(-30);
    animator_->MoveByY(-50);
    for (int round = 0; round < 3; ++round) {
        // After a round, the translation is still (30, 50). Setting the same again does nothing.
        box_->SetTranslationX(0);
        box_->SetTranslationY(0);
        box_->SetTranslationX(30);
        box_->SetTranslationY(50);
        EXPECT_EQ(box_->GetContentPosition(), Vector2(40, 70)) << round;
        animator_->Start();
        AdvanceAnimators(100);
        EXPECT_EQ(box_->GetContentPosition(), Vector2(10, 20)) << round;
    }
}

TEST_F(PropertyAnimatorTest, CancelReturnsToStartAndEndJumpsToEnd) {
    animator_->MoveToX(50);
    // Two words are enough, as no time passes in this test: the updates come from the cancel, with
    // 0, and from the end, with 1.
    animator_->SetUpdateCallback([this](float value) { Note(value == 0 ? "0" : "1")(); });
    animator_->Start();
    animator_->Pause();
    EXPECT_TRUE(animator_->IsPaused());
    // A setter must be refused while the animator is paused. If it were accepted, the move by 5
    // would replace the goal of 50 that is checked at the end.
    EXPECT_THAT(CaptureLog([&] { animator_->MoveByX(5); }),
                HasSubstr("ViewPropertyAnimator::MoveByX: animator is running or pausing"));
    animator_->Start();  // cancels the paused run first
    // The words from "0" to "cancel" belong to the paused run, and the last "start" to the new
    // one. The update back to the start value comes before the stop callbacks.
    EXPECT_EQ(TakeEvents(), "start pause 0 stop listener view cancel start");
    animator_->End();
    EXPECT_EQ(TakeEvents(), "1 stop listener view end");
    EXPECT_EQ(box_->GetContentPosition(), Vector2(50, 20));
    // The move has changed the position of the box and left its translation alone.
    EXPECT_EQ(box_->GetTranslationX(), 0);
}

// The rotation changes from 0 to 7 during the delay, so a start value read in Start would be wrong
// by 7 degrees.
TEST_F(PropertyAnimatorTest, StartValueIsReadAfterDelay) {
    animator_->RotationBy(100);
    animator_->SetDelay(50);
    // One repeat makes two iterations, and the second runs backwards.
    animator_->SetRepeatCount(1);
    animator_->SetRepeatMode(Animator::REVERSE);
    animator_->SetInterpolator(
        std::make_shared<FunctionInterpolator>([](float fraction) { return 2 * fraction; }));
    animator_->Start();
    box_->SetRotation(7);
    AdvanceAnimators(75);  // a quarter of the first iteration, which the interpolator doubles
    EXPECT_FLOAT_EQ(box_->GetRotation(), 7 + 50);
    // A quarter of the second iteration leads back from 1 to 0.75, which is doubled too.
    AdvanceAnimators(100);
    // The interpolator gives 2 * 0.75 = 1.5, which is not clamped: the box turns beyond its goal
    // of 107 degrees to 157.
    EXPECT_FLOAT_EQ(box_->GetRotation(), 7 + 150);
    EXPECT_EQ(TakeEvents(), "start repeat");
}

// The animator has not read any start values yet, so Reset has nothing to put back and must leave
// the box alone.
TEST_F(PropertyAnimatorTest, ResetBeforeStartChangesNothing) {
    animator_->Alpha(0.5);
    animator_->ScaleX(3);
    animator_->MoveByY(10);
    animator_->Rotation(45);
    animator_->Reset();
    EXPECT_THAT(LookOf(*box_), IsNear(AT_REST));
}

// Halfway, the box has an alpha of 0.75, a horizontal scale of 2, y = 25 and a rotation of 22.5.
// Letting go of the target must stop the run and undo these four changes.
TEST_F(PropertyAnimatorTest, SetTargetResetsOldTarget) {
    animator_->Alpha(0.5);
    animator_->ScaleX(3);
    animator_->MoveByY(10);
    animator_->Rotation(45);
    animator_->Start();
    AdvanceAnimators(50);
    animator_->SetTarget(nullptr);
    EXPECT_FALSE(animator_->IsRunning());
    EXPECT_THAT(LookOf(*box_), IsNear(AT_REST));
}

TEST_F(PropertyAnimatorTest, ResetDoesNotGiveNewTargetValuesOfOldOne) {
    animator_->Alpha(0.5);
    animator_->Start();
    // This component is destroyed before animator_, which still has it as its target then.
    UIComponent other;
    other.SetAlpha(0.25);
    animator_->SetTarget(&other);
    animator_->Reset();
    EXPECT_EQ(other.GetAlpha(), 0.25);  // the animator knows only the start value of the box
}

// The start of the move at x = 50 survives Clear, but the start alpha of 0 and the rotation do
// not. Had the alpha been kept, it would be 0.25 halfway.
TEST_F(PropertyAnimatorTest, ClearKeepsOnlyStartValuesOfMoves) {
    animator_->MoveFromX(50);
    animator_->AlphaFrom(0);
    animator_->Rotation(90);
    animator_->Clear();
    animator_->MoveToX(70);
    animator_->Alpha(0.5);
    animator_->Start();
    AdvanceAnimators(50);
    // Halfway from 50 to 70, and from 1 to 0.5.
    EXPECT_THAT(LookOf(*box_), IsNear({60, 20, 0.75, 1, 1, 0}));
}

// An animator without a goal runs too. Leaving the scene calls the stop callbacks, but neither
// "cancel" nor "end".
TEST_F(PropertyAnimatorTest, StopsWhenTargetLeavesScene) {
    animator_->Start();
    root_.RemoveComponent(box_.get());
    EXPECT_EQ(TakeEvents(), "start stop listener view");
}

TEST_F(PropertyAnimatorTest, RefusesToStartWhileTargetIsOutsideScene) {
    root_.RemoveComponent(box_.get());
    EXPECT_THAT(CaptureLog([&] { animator_->Start(); }),
                HasSubstr("ViewPropertyAnimator: The status of target component is incorrect."));
    EXPECT_EQ(TakeEvents(), "listener");  // all that a refused start calls

    // The refusal has left the animator usable: it starts once its target is back, without being
    // set up again.
    root_.AddComponent(box_.get());
    animator_->Start();
    EXPECT_EQ(TakeEvents(), "start");
}

// The view callback still gets the address of the box, hence "view" and not "view?". After that,
// the animator has no target.
TEST_F(PropertyAnimatorTest, StopsWhenTargetIsDestroyed) {
    animator_->Start();
    box_.reset();
    EXPECT_EQ(TakeEvents(), "start stop listener view");
    EXPECT_EQ(animator_->GetTarget(), nullptr);
}

// Each callback in turn releases the animator or its target while the animator is still calling
// it. The steps below reach the start, pause, resume, cancel, repeat and end of a run.
TEST_F(PropertyAnimatorTest, CallbacksMayReleaseAnimatorOrTarget) {
    for (const Setter setter : CALLBACK_SETTERS) {
        for (const bool releasesTarget : {false, true}) {
            auto box = MakeHostOwned<UIComponent>();
            auto animator = MakeHostOwned<ViewPropertyAnimator>();
            root_.AddComponent(box.get());
            animator->SetTarget(box.get());
            animator->Alpha(0);
            // Needed to reach the repeat callback. With the default duration, the two steps of 500
            // ms below play both iterations.
            animator->SetRepeatCount(1);
            (animator.get()->*setter)([&] { releasesTarget ? box.reset() : animator.reset(); });
            // The last Start finds the animator paused, so it cancels that run before it begins a
            // new one.
            for (const auto operation : {&Animator::Start, &Animator::Pause, &Animator::Resume,
                                         &Animator::Pause, &Animator::Start}) {
                // An earlier operation may have called the callback, which has released the
                // animator.
                if (animator) {
                    (animator.get()->*operation)();
                }
            }
            AdvanceAnimators(500);
            AdvanceAnimators(500);
            // Proves that the callback was called: otherwise both objects would still exist.
            EXPECT_FALSE(box && animator);
            EXPECT_EQ(AnimatorManager::GetInstance().GetActivatedAnimatorCount(), 0u);
        }
    }
}

TEST_F(PropertyAnimatorTest, DestroyedAnimatorCannotBeRestarted) {
    // Keeps its own pointer, because reset() empties animator_ before it destroys the animator.
    animator_->SetStopCallback([&, destroyed = animator_.get()] {
        Note("stop")();
        destroyed->Start();  // is refused, and calls the stop listener
    });
    animator_->Start();
    animator_.reset();
    // The first "listener" comes from the refused Start inside the stop callback, the second from
    // the stop itself.
    EXPECT_EQ(TakeEvents(), "start stop listener listener view");
    EXPECT_EQ(AnimatorManager::GetInstance().GetActivatedAnimatorCount(), 0u);
}

// Moving, scaling and turning a component must reuse what was drawn before. One counter covers
// measuring, layout and the draw task, so a single extra call of any of them fails the test.
TEST_F(PropertyAnimatorTest, FramesDoNotMeasureLayOutOrRunDrawTasks) {
    struct CountingContainer : UIComponentContainer {
        void OnMeasureContent(uint32_t width, uint32_t height) override {
            ++calls;
            UIComponentContainer::OnMeasureContent(width, height);
        }
        void BeforeLayout() override { ++calls; }
        int calls = 0;
    };
    CountingContainer& tile = Add<CountingContainer>(root_, {0, 60, 20, 20});
    Paint(tile, SK_ColorRED);
    tile.SetDrawTaskOverContent([&](const UIComponent*, CanvasHolder*) { ++tile.calls; },
                                &Make<CanvasHolder>());
    // The first frames measure, lay out and draw the tile.
    Draw();
    Draw();
    // Checks that the counter works at all, and sets it back to 0 for the animated part.
    EXPECT_GE(std::exchange(tile.calls, 0), 2);

    animator_->SetTarget(&tile);
    animator_->MoveToX(100);
    animator_->ScaleX(2);
    animator_->Rotation(180);
    animator_->Start();
    AdvanceAnimators(50);
    // Halfway, the tile has moved from x = 0 to 50, and is 30 wide: it covers x = 45 to 75.
    EXPECT_EQ(received.At(73, 70), SK_ColorRED);
    // This pixel was red before the move, when the tile covered x = 0 to 20.
    EXPECT_EQ(received.At(10, 70), SK_ColorWHITE);
    EXPECT_EQ(tile.calls, 0);
}

/// Animates a path in a viewport of 25 x 25, which is drawn as large as the window: 100 x 100.
class VectorAnimatorTest : public AnimationFixture {
protected:
    using Data = ViewVectorAnimator::Data;

    VectorAnimatorTest() {
        // One unit of the viewport is 4 pixels wide and high, which the pixel checks rely on.
        element_->SetElementSize(/*viewportWidth=*/25, /*viewportHeight=*/25, /*width=*/100,
                                 /*height=*/100);
        path_->SetProperty({.fillColor = SK_ColorBLUE});
        UIComponent& box = Add(root_, WHOLE);
        // The box gets a plain pointer. The test remains the owner, and may destroy the element
        // early.
        box.SetBackground(element_.get());
        animator_.SetTarget(&box);
        animator_.SetDuration(100);
        Draw();
    }

    static Data Parse(const std::string& text) {
        Data data;
        const auto [failed, reason] =
            VectorElementUtils::GetPathDataFromString(data, text, text.size());
        // An expectation and not an assertion, as gtest allows the latter only in functions that
        // return void. After a failure, the test goes on with whatever was parsed.
        EXPECT_FALSE(failed) << reason;
        return data;
    }

    // Only starts the run. The caller decides whether to advance, end or cancel it.
    void Play(const std::string& from, const std::string& to, float rotation) {
        animator_.UpdateVectorPathData(*path_, Parse(from), Parse(to), *element_,
                                       /*pathName=*/"icon");
        animator_.SetVectorRotation(rotation);
        animator_.Start();
    }

    // Must be declared before path_, whose initial value is taken from this element.
    std::unique_ptr<VectorElement> element_ = std::make_unique<VectorElement>();
    VectorElement::FullPath* path_ = element_->GetFullPath(/*parent=*/nullptr);
    ViewVectorAnimator animator_;
};

TEST_F(VectorAnimatorTest, PixelsFollowMorphAndRotation) {
    Play("M0,0 L4,0 L4,4 L0,4 Z", "M0,0 L20,0 L20,4 L0,4 Z", 0);
    AdvanceAnimators(50);  // the rectangle has grown from a width of 4 to 12, or 48 pixels
    EXPECT_EQ(received.At(44, 8), SK_ColorBLUE);
    EXPECT_EQ(received.At(52, 8), SK_ColorWHITE);
    // Set during the run, and must still count for the frames that follow.
    animator_.SetVectorRotation(90);
    AdvanceAnimators(50);
    // The rectangle now lies along the right side of the window.
    EXPECT_EQ(received.At(44, 8), SK_ColorWHITE);
    // At the end, the rectangle is 20 x 4 units. The turn about (12, 12) takes a point (x, y) to
    // (24 - y, x), so it covers x = 20 to 24 and y = 0 to 20. This pixel is at (22, 19) in units.
    EXPECT_EQ(received.At(88, 76), SK_ColorBLUE);
}

// Absolute points turn about the pivot: (24, 12) goes to (12, 24). Relative offsets have no
// position and turn about the origin: (5, 0) goes to (0, 5). Both shapes of the morph are the
// same, so that just the turn changes the path.
TEST_F(VectorAnimatorTest, PointsTurnAboutPivotAndOffsetsAboutOrigin) {
    // Paths before and after a turn by 90 degrees about (12, 12).
    const std::pair<const char*, const char*> cases[] = {
        {"M24,12 L12,24 0,12 T12,0", "M12,24 L0,12 12,0 T24,12"},
        {"M12,12 C24,12 12,24 0,12 Q24,12 12,24", "M12,12 C12,24 0,12 12,0 Q12,24 0,12"},
        {"m24,12 5,0 l0,5 m5,0 z", "m12,24 0,5 l-5,0 m0,5 z"},
        // H, v and a do not turn.
        {"M12,12 H5 v6 a1,2 3 0 1 4,5 L24,12", "M12,12 H5 v6 a1,2 3 0 1 4,5 L12,24"},
    };
    for (const auto& [shape, turned] : cases) {
        // A turn by 180 degrees is half over after 50 ms.
        Play(shape, shape, 180);
        AdvanceAnimators(25);  // the second step must not add to the turn of the first
        AdvanceAnimators(25);
        // The turn is computed with rounding, hence the tolerance.
        EXPECT_THAT(path_->GetData().arguments,
                    Pointwise(FloatNear(1e-4f), Parse(turned).arguments))
            << shape;
        animator_.Cancel();
        // Compared without tolerance: Cancel must bring back the original data, not turn the
        // points back.
        EXPECT_EQ(path_->GetData(), Parse(shape));
    }
}

// The first goal has one command instead of two. The second has as many commands and arguments as
// the start, but T in place of L. In both cases, the path keeps its start shape, even at the end
// of the run.
TEST_F(VectorAnimatorTest, ShapesWithDifferentCommandsDoNotMorph) {
    const std::pair<const char*, const char*> cases[] = {
        {"M0,0", "morph commands size not same"},
        {"M0,0 T1,1", "morph commands or commandSizes not same"},
    };
    for (const auto& [to, message] : cases) {
        Play("M1,2 L3,4", to, 0);
        EXPECT_THAT(CaptureLog([&] { animator_.End(); }), HasSubstr(message));
        EXPECT_EQ(path_->GetData(), Parse("M1,2 L3,4"));
    }
}

TEST_F(VectorAnimatorTest, DestroyedPathOrElementIsLogged) {
    const auto expectError = [&] {
        EXPECT_THAT(CaptureLog([&] { animator_.End(); }),
                    HasSubstr("elementPtr_ or elementpathPtr_ is null"));
    };
    // Gives the element new properties, which contain its paths. The test owns them, and so can
    // destroy a path before the element.
    std::unique_ptr<Element::SharedProps> props(
        element_->SetSharedProps(/*props=*/nullptr, /*copy=*/false));
    // The old path belongs to the properties that were just replaced, so the pointer has to be
    // fetched again.
    path_ = element_->GetFullPath(/*parent=*/nullptr);
    Play("M0,0", "M1,1", 0);
    props.reset();  // destroys the path
    expectError();

    // The element needs new properties before it is used again, as its last ones were destroyed
    // above.
    props.reset(element_->SetSharedProps(/*props=*/nullptr, /*copy=*/false));
    path_ = element_->GetFullPath(/*parent=*/nullptr);
    Play("M0,0", "M1,1", 0);
    // props still owns the new path, so this time only the element is gone.
    element_.reset();
    expectError();
}

}  // namespace
}  // namespace KIVO::QOR
