#include "qor/animation/ui_component_transition.h"

#include "gmock/gmock.h"
#include "qor/animation/function_interpolator.h"
#include "qor/component/drag_jni_listener.h"
#include "qor/layout/ui_directional_layout.h"
#include "qoranimation/animator_manager.h"
#include "testing/animation_fixture.h"
#include "testing/capture_log.h"
#include "testing/host_owned.h"
#include "testing/touch_player.h"

namespace KIVO::QOR {
namespace {

using testing::HasSubstr;
using Transition = UIComponentTransition;

/// A column of tiles that are 20 high: a red one above a blue one. A green tile is not in it yet.
class ComponentTransitionTest : public AnimationFixture {
protected:
    ComponentTransitionTest() { Build(); }

    void Build() {
        column_ = MakeHostOwned<UIDirectionalLayout>();
        red_ = Tile(SK_ColorRED);
        blue_ = Tile(SK_ColorBLUE);
        green_ = Tile(SK_ColorGREEN);
        transition_ = MakeHostOwned<Transition>();
        RunTasks();  // destroys the objects of the last Build
        Place(root_, *column_, {0, 0, 50, SIZE});
        column_->AddComponent(red_.get());
        column_->AddComponent(blue_.get());
        Draw();
        column_->SetComponentTransition(transition_.get());
    }

    HostOwned<UIComponent> Tile(SkColor color) {
        auto tile = MakeHostOwned<UIComponent>();
        tile->SetWidth(20);
        tile->SetHeight(20);
        Paint(*tile, color);
        return tile;
    }

    static int Y(const HostOwned<UIComponent>& tile) { return tile->GetContentPosition().y; }
    /// Returns the alpha with which the tile is drawn.
    static float Alpha(const HostOwned<UIComponent>& tile) {
        return tile->GetLayerGroup().GetAlpha();
    }
    static Vector2<float> Scale(const HostOwned<UIComponent>& tile) {
        return {tile->GetLayerGroup().GetScaleX(), tile->GetLayerGroup().GetScaleY()};
    }
    /// Returns whether the tile is drawn opaque and at its own size.
    static bool IsFullyShown(const HostOwned<UIComponent>& tile) {
        return Alpha(tile) == 1 && Scale(tile) == Vector2<float>(1, 1);
    }

    UIComponentContainer& other_ = Add<UIComponentContainer>(root_, {50, 0, 50, SIZE});
    HostOwned<UIDirectionalLayout> column_;
    HostOwned<UIComponent> red_;
    HostOwned<UIComponent> blue_;
    HostOwned<UIComponent> green_;
    HostOwned<Transition> transition_;
};

TEST_F(ComponentTransitionTest, AddedChildGrowsWhileOthersMove) {
    green_->SetAlpha(0.8f);
    green_->SetScaleX(2);
    blue_->SetVisibility(UIComponent::INVISIBLE);  // moves like a visible tile
    column_->AddComponent(green_.get(), 0);
    LayOut();
    EXPECT_EQ(Alpha(green_), 0);
    AdvanceAnimators(150);  // half of the duration; the scale begins at a hundredth
    EXPECT_FLOAT_EQ(Alpha(green_), 0.4f);
    EXPECT_FLOAT_EQ(Scale(green_).x, 1.01f);
    EXPECT_FLOAT_EQ(Scale(green_).y, 0.505f);
    EXPECT_EQ(Y(blue_), 30);
    // The red tile is on its way from y = 0 to 20, and covers y = 10 to 30.
    EXPECT_EQ(received.At(1, 25), SK_ColorRED);
    EXPECT_EQ(received.At(1, 35), SK_ColorWHITE);
    AdvanceAnimators(150);
    EXPECT_FALSE(transition_->IsRunning());
    EXPECT_EQ(received.At(1, 35), SK_ColorRED);
}

TEST_F(ComponentTransitionTest, ChildrenDoNotMoveAtTheirFirstLayout) {
    root_.RemoveComponent(column_.get());
    root_.AddComponent(column_.get());  // a page that opens, or comes back
    LayOut();
    EXPECT_EQ(Y(blue_), 20);
}

TEST_F(ComponentTransitionTest, HiddenChildDoesNotMoveWhenFirstShown) {
    transition_->DisableTransition(Transition::APPEARING);
    green_->SetVisibility(UIComponent::HIDDEN);
    column_->AddComponent(green_.get());
    LayOut();
    green_->SetVisibility(UIComponent::VISIBLE);
    LayOut();
    EXPECT_EQ(Y(green_), 40);
}

TEST_F(ComponentTransitionTest, RemovedChildShrinksBeforeOthersMove) {
    column_->RemoveComponent(red_.get());
    LayOut();
    AdvanceAnimators(150);
    EXPECT_FLOAT_EQ(Alpha(red_), 0.5f);
    EXPECT_NE(received.At(10, 10), SK_ColorWHITE);
    EXPECT_EQ(received.At(2, 2), SK_ColorWHITE);  // the tile shrinks towards its centre
    AdvanceAnimators(150);
    EXPECT_FALSE(red_->IsAddedToScene());
    EXPECT_TRUE(IsFullyShown(red_));
    EXPECT_EQ(received.At(10, 10), SK_ColorWHITE);
    EXPECT_EQ(Y(blue_), 20);
    AdvanceAnimators(150);
    EXPECT_EQ(Y(blue_), 10);
}

TEST_F(ComponentTransitionTest, EachTypeSetsItsDurations) {
    const struct {
        Transition::Type type;
        bool setsAppearing, setsDisappearing, setsMoves;  // the durations that it sets
    } cases[] = {{Transition::APPEARING, true, false, false},
                 {Transition::DISAPPEARING, false, true, false},
                 {Transition::CHANGE_APPEARING, true, false, true},
                 {Transition::CHANGE_DISAPPEARING, false, true, true},
                 {Transition::CHANGING, false, false, true}};
    // The share that is over after 75 ms of 100 ms, or of the default of 300 ms.
    const auto share = [](bool isSet) { return isSet ? 0.75f : 0.25f; };
    for (const auto& [type, setsAppearing, setsDisappearing, setsMoves] : cases) {
        Build();
        transition_->SetDuration(type, 100);
        column_->AddComponent(green_.get(), 0);
        LayOut();
        AdvanceAnimators(75);
        EXPECT_FLOAT_EQ(Alpha(green_), share(setsAppearing)) << type;
        EXPECT_EQ(Y(red_), 20 * share(setsMoves)) << type;
        column_->RemoveComponent(blue_.get());
        EXPECT_TRUE(IsFullyShown(green_));  // the removal has ended the first run
        LayOut();
        AdvanceAnimators(75);
        EXPECT_FLOAT_EQ(1 - Alpha(blue_), share(setsDisappearing)) << type;
    }
}

TEST_F(ComponentTransitionTest, DurationOfUnknownTypeIsLogged) {
    EXPECT_THAT(CaptureLog([&] { transition_->SetDuration(/*type=*/5, 1); }),
                HasSubstr("Invalid transition type for SetDuration(type, duration)"));
}

TEST_F(ComponentTransitionTest, ChangingTypeAloneAnimatesMoves) {
    transition_->DisableTransition(Transition::APPEARING);
    transition_->DisableTransition(Transition::CHANGE_APPEARING);
    transition_->DisableTransition(Transition::CHANGE_DISAPPEARING);
    column_->AddComponent(green_.get(), 0);
    LayOut();
    EXPECT_EQ(Y(red_), 20);  // without an animation

    transition_->EnableTransition(Transition::CHANGING);
    green_->SetVisibility(UIComponent::HIDDEN);
    LayOut();
    EXPECT_EQ(AnimatorManager::GetInstance().GetActivatedAnimatorCount(), 2u);  // red and blue
    AdvanceAnimators(150);
    EXPECT_EQ(Y(red_), 10);
}

TEST_F(ComponentTransitionTest, RunCallbacksAreCalledOnlyOnce) {
    transition_->DisableTransition(Transition::APPEARING);
    transition_->DisableTransition(Transition::CHANGE_APPEARING);
    transition_->DisableTransition(Transition::CHANGE_DISAPPEARING);
    transition_->SetOnChangedCallback(Note("changed"));
    transition_->SetEndAnimationCallback(Note("end"));

    column_->AddComponent(green_.get(), 0);
    LayOut();
    EXPECT_EQ(TakeEvents(), "end changed");  // a run without animations ends at once

    transition_->EnableTransition(Transition::CHANGING);
    green_->SetVisibility(UIComponent::HIDDEN);
    LayOut();
    AdvanceAnimators(300);
    EXPECT_EQ(TakeEvents(), "");  // the callbacks were for the first run
}

TEST_F(ComponentTransitionTest, CustomAnimatorIsCopiedUntilItIsDestroyed) {
    auto custom = std::make_unique<ViewPropertyAnimator>();
    custom->SetDuration(100);
    custom->MoveByY(40);
    custom->SetEndCallback(Note("end"));
    // Neither the target nor the state is copied.
    custom->SetTarget(&other_);
    custom->Start();
    custom->Pause();
    for (const auto type :
         {Transition::APPEARING, Transition::DISAPPEARING, Transition::CHANGING}) {
        transition_->SetViewPropertyAnimator(type, custom.get());
    }

    column_->RemoveComponent(red_.get());
    column_->AddComponent(green_.get());
    LayOut();
    AdvanceAnimators(25);
    EXPECT_TRUE(IsFullyShown(green_) && IsFullyShown(red_));
    // A quarter of the duration is over, and so 10 of 40 pixels.
    EXPECT_EQ(Y(red_), 10);
    EXPECT_EQ(Y(green_), 30);
    EXPECT_EQ(Y(blue_), 30);  // begins at its old position, 20

    custom.reset();  // the copies play on
    AdvanceAnimators(75);
    EXPECT_EQ(TakeEvents(), "end end end");
    EXPECT_FALSE(red_->IsAddedToScene());

    // Without the custom animator, a new child fades in again.
    column_->AddComponent(red_.get());
    LayOut();
    EXPECT_EQ(Alpha(red_), 0);
}

TEST_F(ComponentTransitionTest, RemovalIsCompletedIfItsAnimationNeverStarts) {
    const std::function<void()> calls[] = {
        [&] { column_->SetComponentTransition(nullptr); },
        [&] { transition_.reset(); },
        // This call turns the animations of the column off for good.
        [&] { column_->BringChildToFront(blue_.get()); },
    };
    for (const auto& preventAnimation : calls) {
        Build();
        column_->RemoveComponent(red_.get());
        EXPECT_TRUE(red_->IsAddedToScene());
        preventAnimation();
        RunTasks();
        EXPECT_FALSE(red_->IsAddedToScene());
        EXPECT_TRUE(IsFullyShown(red_));

        // The same in a callback of the run that the removal ends.
        Build();
        column_->AddComponent(green_.get());
        LayOut();
        transition_->SetOnChangedCallback(preventAnimation);
        column_->RemoveComponent(red_.get());
        RunTasks();
        EXPECT_FALSE(red_->IsAddedToScene());
    }
}

TEST_F(ComponentTransitionTest, EndedMoveDoesNotUndoNextLayout) {
    // After each of these calls, the red tile is at the top again.
    const std::function<void()> calls[] = {
        [&] { column_->BringChildToFront(green_.get()); },
        [&] {
            transition_->DisableTransition(Transition::CHANGE_APPEARING);
            transition_->DisableTransition(Transition::CHANGE_DISAPPEARING);
            green_->SetVisibility(UIComponent::HIDDEN);
        },
    };
    for (const auto& endMove : calls) {
        Build();
        column_->AddComponent(green_.get(), 0);
        LayOut();
        AdvanceAnimators(150);
        endMove();
        LayOut();
        AdvanceAnimators(500);
        EXPECT_EQ(Y(red_), 0);
        EXPECT_EQ(Y(blue_), 20);
    }
}

TEST_F(ComponentTransitionTest, ChildInOtherContainerIsNotAnimated) {
    column_->RemoveComponent(red_.get());
    other_.AddComponent(red_.get());
    LayOut();
    AdvanceAnimators(150);
    EXPECT_TRUE(IsFullyShown(red_));
    AdvanceAnimators(500);
    EXPECT_TRUE(red_->IsAddedToScene());
}

TEST_F(ComponentTransitionTest, RemovalAnimationEndsWhenOtherContainerGetsChild) {
    column_->RemoveComponent(blue_.get());
    LayOut();
    AdvanceAnimators(150);
    other_.AddComponent(blue_.get());
    AdvanceAnimators(500);
    EXPECT_TRUE(IsFullyShown(blue_));
    EXPECT_TRUE(blue_->IsAddedToScene());
}

TEST_F(ComponentTransitionTest, ChildCanPassThroughTwoContainersInOneFrame) {
    // The column does not animate removals, and the other container no additions. So the green tile
    // only shrinks away from the other container.
    Transition second;
    second.DisableTransition(Transition::APPEARING);
    other_.SetComponentTransition(&second);
    transition_->DisableTransition(Transition::DISAPPEARING);
    column_->AddComponent(green_.get());
    column_->RemoveComponent(green_.get());
    other_.AddComponent(green_.get());
    other_.RemoveComponent(green_.get());
    LayOut();
    EXPECT_EQ(Alpha(green_), 1);
    AdvanceAnimators(600);
    EXPECT_FALSE(green_->IsAddedToScene());
    EXPECT_TRUE(IsFullyShown(green_));
}

TEST_F(ComponentTransitionTest, LastAddOrRemoveBeforeLayoutCounts) {
    column_->AddComponent(green_.get());
    column_->RemoveComponent(green_.get());
    column_->RemoveComponent(red_.get());
    column_->AddComponent(red_.get());
    LayOut();
    AdvanceAnimators(600);
    EXPECT_TRUE(IsFullyShown(green_) && IsFullyShown(red_));
    EXPECT_FALSE(green_->IsAddedToScene());
    EXPECT_EQ(received.At(10, 10), SK_ColorBLUE);
    EXPECT_EQ(received.At(10, 30), SK_ColorRED);
}

TEST_F(ComponentTransitionTest, ChildRemovedByCallbackWhileAddedStaysRemoved) {
    // Adding a child ends the present run. Here, the callback of that run removes the child again.
    column_->RemoveComponent(blue_.get());
    LayOut();
    transition_->SetOnChangedCallback([&] { column_->RemoveComponent(green_.get()); });
    column_->AddComponent(green_.get());
    LayOut();
    AdvanceAnimators(600);
    EXPECT_TRUE(IsFullyShown(green_));
    EXPECT_FALSE(green_->IsAddedToScene());
}

TEST_F(ComponentTransitionTest, LeavingSceneEndsRun) {
    column_->AddComponent(green_.get(), 0);
    LayOut();
    AdvanceAnimators(100);
    // The callbacks of the run already see the final state.
    transition_->SetOnChangedCallback([&] { EXPECT_TRUE(IsFullyShown(green_) && Y(blue_) == 40); });
    root_.RemoveComponent(column_.get());
    EXPECT_FALSE(transition_->IsRunning());
    EXPECT_TRUE(IsFullyShown(green_));
    EXPECT_EQ(Y(red_), 20);
}

TEST_F(ComponentTransitionTest, RunStartedOutsideSceneEndsAtOnce) {
    root_.RemoveComponent(column_.get());
    transition_->SetupChangingAnimation();
    red_->SetContentPosition(0, 70);
    transition_->RunTransition();
    EXPECT_FALSE(transition_->IsRunning());
    EXPECT_EQ(Y(red_), 70);
}

TEST_F(ComponentTransitionTest, EndCallbackMayReuseRemovedChildren) {
    transition_->SetEndAnimationCallback([&] {
        EXPECT_TRUE(red_->IsAddedToScene());  // the removal is left to this callback
        column_->ClearDisappearingComponent(red_.get());
        column_->AddComponent(blue_.get());  // its animator is still stopping
        LayOut();
    });
    column_->RemoveComponents(/*firstIndex=*/0, /*count=*/2);
    LayOut();
    // The callback adds the blue tile after 300 ms. After 150 more, half of its animation is over.
    AdvanceAnimators(300);
    AdvanceAnimators(150);
    EXPECT_FLOAT_EQ(Alpha(blue_), 0.5f);
    EXPECT_TRUE(blue_->IsAddedToScene());
}

TEST_F(ComponentTransitionTest, ObjectsMayBeReleasedDuringRunAndInCallbacks) {
    const std::function<void()> releases[] = {
        [&] { transition_.reset(); },           [&] { column_.reset(); },
        [&] { red_.reset(), green_.reset(); },  [&] { blue_.reset(); },
        [&] { transition_->StopTransition(); },
    };
    ViewPropertyAnimator custom;
    // Where the release happens.
    using Hook = std::function<void(const Animator::Callback&)>;
    const Hook hooks[] = {
        [&](const auto& release) { Director().PostUIThread(release); },
        [&](const auto& release) { transition_->SetEndAnimationCallback(release); },
        [&](const auto& release) { custom.SetStartCallback(release); },
        [&](const auto& release) { custom.SetStopCallback(release); },
        [&](const auto& release) { custom.SetEndCallback(release); },
        [&](const auto& release) { custom.SetUpdateCallback([release](float) { release(); }); },
    };
    // Plays a run in which the red tile disappears and the green one appears.
    const auto play = [&](const Animator::Callback& release, const Hook& hook, bool cutShort) {
        Build();
        custom.CopySettingsFrom(ViewPropertyAnimator());  // removes the callbacks of the last case
        custom.Alpha(0);
        bool released = false;
        hook([&] {
            if (!std::exchange(released, true)) {
                release();
            }
        });
        transition_->SetViewPropertyAnimator(Transition::DISAPPEARING, &custom);
        column_->RemoveComponent(red_.get());
        column_->AddComponent(green_.get());
        LayOut();
        RunTasks();
        if (cutShort && transition_) {
            transition_->StopTransition();
        } else {
            AdvanceAnimators(500);
        }
        // The release of a child leads to a layout, which begins another run.
        AdvanceAnimators(500);
        AdvanceAnimators(500);
        EXPECT_TRUE(released);
    };
    // What still exists is in its final state.
    const auto expectAtRest = [&] {
        EXPECT_TRUE(!red_ || IsFullyShown(red_));
        EXPECT_TRUE(!green_ || IsFullyShown(green_));
        EXPECT_TRUE(!column_ || !blue_ || Y(blue_) == blue_->GetTop());
        EXPECT_TRUE(!transition_ || !transition_->IsRunning());
        EXPECT_EQ(AnimatorManager::GetInstance().GetActivatedAnimatorCount(), 0u);
    };
    for (const auto& release : releases) {
        for (const Hook& hook : hooks) {
            for (const bool cutShort : {false, true}) {
                play(release, hook, cutShort);
                expectAtRest();
            }
        }
    }
}

// Other movements during a run. -------------------------------------------------------------------

TEST_F(ComponentTransitionTest, ChildArrivesWhereTranslationPutsItDuringRun) {
    const std::function<void()> layouts[] = {
        [&] { column_->RequestLayout(); },                // does not move the blue tile
        [&] { column_->AddComponent(green_.get(), 0); },  // moves it at once
        [&] { column_->RemoveComponent(red_.get()); },    // moves it after 300 ms
    };
    for (const int direction : {LAYOUT_DIRECTION_LTR, LAYOUT_DIRECTION_RTL}) {
        for (const int orientation : {UILayoutManager::VERTICAL, UILayoutManager::HORIZONTAL}) {
            for (const auto& layout : layouts) {
                for (const int ms : {0, 100, 290, 400}) {
                    Build();
                    column_->SetOrientation(orientation);
                    column_->SetLayoutDirection(direction);
                    LayOut();
                    AdvanceAnimators(600);
                    layout();
                    blue_->SetTranslationX(7);
                    blue_->SetTranslationY(-12);
                    LayOut();
                    AdvanceAnimators(ms);
                    blue_->SetTranslationY(0);
                    AdvanceAnimators(700);
                    EXPECT_EQ(blue_->GetContentPosition(),
                              Vector2(blue_->GetLeft() + 7, blue_->GetTop()))
                        << direction << orientation << ms;
                }
            }
        }
    }
}

TEST_F(ComponentTransitionTest, MoveAddsToTranslation) {
    column_->AddComponent(green_.get(), 0);
    LayOut();
    AdvanceAnimators(150);
    blue_->SetTranslationY(100);
    EXPECT_EQ(Y(blue_), 130);  // halfway from 20 to 40, plus the translation
    AdvanceAnimators(75);
    EXPECT_EQ(Y(blue_), 135);
}

TEST_F(ComponentTransitionTest, AnimatorMovesChildByDistanceFromLayoutPosition) {
    for (const bool startsLate : {false, true}) {
        for (const bool layoutMovesTile : {false, true}) {
            for (const int ms : {100, 350, 1000}) {
                Build();
                ViewPropertyAnimator animator;
                animator.SetTarget(blue_.get());
                animator.SetDuration(ms);
                animator.MoveByX(20);
                animator.MoveByY(40);
                const auto layOutAgain = [&] {
                    red_->SetHeight(layoutMovesTile ? 30 : 20);  // the blue tile lies below it
                    column_->RequestLayout();
                    LayOut();
                };
                if (startsLate) {
                    layOutAgain();
                    AdvanceAnimators(50);
                    animator.Start();
                } else {
                    animator.Start();
                    AdvanceAnimators(50);
                    layOutAgain();
                }
                AdvanceAnimators(1000);
                AdvanceAnimators(1000);
                EXPECT_EQ(blue_->GetContentPosition(), Vector2(20, blue_->GetTop() + 40))
                    << startsLate << layoutMovesTile << ms;
            }
        }
    }
}

/// A finger drags the blue tile. The removal of the red tile moves it at the same time.
class DraggedChildTest : public ComponentTransitionTest {
protected:
    DraggedChildTest() {
        drag_.onDown = [&](UIComponent*, const DragInfo& info) { downPoint_ = info.downPoint; };
        drag_.onUpdate = [&](UIComponent* child, const DragInfo& info) {
            const Vector2<double> offset = info.updatePoint - downPoint_;
            child->SetTranslationX(child->GetTranslationX() + static_cast<float>(offset.x));
            child->SetTranslationY(child->GetTranslationY() + static_cast<float>(offset.y));
        };
        drag_.onStart = drag_.onEnd = drag_.onCancel = [](UIComponent*, const DragInfo&) {};
    }

    void BuildDraggable() {
        Build();
        Draw();
        blue_->SetOnDragCallback(UIComponent::DragMode::BOTH, drag_);
    }
    void RemoveRedTile() {
        column_->RemoveComponent(red_.get());
        LayOut();
    }
    void Grab() {
        finger_ = {GRIP, static_cast<float>(Y(blue_)) + GRIP};
        touch_.Down(finger_);
        MoveFinger(60);  // by then the drag has started, and the child is under the finger
    }
    void MoveFinger(int times) {
        for (int i = 0; i < times; ++i) {
            finger_ += {1, 1};
            touch_.Move(finger_);
            Tick(std::chrono::milliseconds(1));
        }
    }
    void DropAndWait() {
        MoveFinger(2);
        touch_.Up();
        AdvanceAnimators(1000);
        AdvanceAnimators(1000);
    }
    /// Returns the position at which the finger has dropped the tile.
    Vector2<int> GetDropPosition() const {
        return {static_cast<int>(finger_.x - GRIP), static_cast<int>(finger_.y - GRIP)};
    }

private:
    static constexpr float GRIP = 5;  // the finger holds the tile at (5, 5)

    TouchPlayer touch_{Window()};
    DragJniListener drag_;
    Vector2<double> downPoint_;
    Vector2<float> finger_;
};

TEST_F(DraggedChildTest, ChildGrabbedBeforeMoveStaysUnderFinger) {
    for (const int msUntilDrop : {10, 200, 400}) {
        BuildDraggable();
        Grab();
        RemoveRedTile();
        AdvanceAnimators(msUntilDrop);
        DropAndWait();
        EXPECT_EQ(blue_->GetContentPosition(), GetDropPosition()) << msUntilDrop;
    }
}

TEST_F(DraggedChildTest, ChildGrabbedDuringMoveStaysUnderFinger) {
    // The blue tile begins to move 300 ms after the removal.
    for (const int msUntilGrab : {100, 350, 450}) {
        for (const int msUntilDrop : {10, 200, 400}) {
            BuildDraggable();
            RemoveRedTile();
            AdvanceAnimators(msUntilGrab);
            Grab();
            AdvanceAnimators(msUntilDrop);
            DropAndWait();
            EXPECT_EQ(blue_->GetContentPosition(), GetDropPosition())
                << msUntilGrab << " " << msUntilDrop;
        }
    }
}

TEST_F(ComponentTransitionTest, AlphaAndScaleSetWhileChildAppearsAreKept) {
    column_->AddComponent(green_.get());
    green_->SetAlpha(0.8f);
    LayOut();
    AdvanceAnimators(150);
    EXPECT_FLOAT_EQ(Alpha(green_), 0.4f);
    green_->SetAlpha(0.6f);
    green_->SetScaleX(2);
    AdvanceAnimators(100);
    AdvanceAnimators(100);
    EXPECT_EQ(Alpha(green_), 0.6f);
    EXPECT_EQ(Scale(green_), Vector2<float>(2, 1));
}

TEST_F(ComponentTransitionTest, LayoutThatMovesNoChildDoesNotEndRun) {
    UIComponent& stopwatch = Add(other_, {0, 0, 10, 10});
    // The label changes with each frame. It stands in another container, or in the column itself.
    for (const bool inside : {false, true}) {
        Build();
        UIComponent& label = inside ? *blue_ : stopwatch;
        const auto tick = [&](int times) {
            for (int i = 0; i < times; ++i) {
                label.RequestLayout();
                LayOut();
                AdvanceAnimators(10);
            }
        };
        column_->RemoveComponent(red_.get());
        LayOut();
        // The removal takes 300 ms, and then the move as long.
        tick(15);
        EXPECT_FLOAT_EQ(Alpha(red_), 0.5f);
        tick(30);
        EXPECT_EQ(Y(blue_), 10);
    }
}

TEST_F(ComponentTransitionTest, CustomAnimatorWithoutMoveSetsTimingOfMove) {
    ViewPropertyAnimator custom;
    custom.SetDuration(100);
    custom.SetInterpolator(std::make_shared<FunctionInterpolator>(
        [](float fraction) { return fraction < 1 ? 2 * fraction : 0; }));
    transition_->SetViewPropertyAnimator(Transition::CHANGING, &custom);
    column_->AddComponent(green_.get(), 0);
    LayOut();
    EXPECT_EQ(Y(blue_), 20);
    AdvanceAnimators(25);
    EXPECT_EQ(Y(blue_), 30);  // a quarter of the duration, doubled by the interpolator
    AdvanceAnimators(75);
    AdvanceAnimators(200);
    EXPECT_EQ(Y(blue_), 40);  // although the interpolator ends at 0
}

}  // namespace
}  // namespace KIVO::QOR
