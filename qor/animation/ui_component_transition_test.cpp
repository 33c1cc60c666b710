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

/// A column of tiles that are 20 high: a red one above a blue one.
class ComponentTransitionTest : public AnimationFixture {
protected:
    ComponentTransitionTest() { Build(); }

    void Build() {
        column_ = MakeHostOwned<UIDirectionalLayout>();
        red_ = Tile(SK_ColorRED);
        blue_ = Tile(SK_ColorBLUE);
        green_ = Tile(SK_ColorGREEN);
        transition_ = MakeHostOwned<Transition>();
        RunTasks();  // the last ones end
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
    /// As it is shown.
    static float Alpha(const HostOwned<UIComponent>& tile) {
        return tile->GetLayerGroup().GetAlpha();
    }
    static Vector2<float> Scale(const HostOwned<UIComponent>& tile) {
        return {tile->GetLayerGroup().GetScaleX(), tile->GetLayerGroup().GetScaleY()};
    }
    static bool IsWhole(const HostOwned<UIComponent>& tile) {
        return Alpha(tile) == 1 && Scale(tile) == Vector2<float>(1, 1);
    }

    UIComponentContainer& other_ = Add<UIComponentContainer>(root_, {50, 0, 50, SIZE});
    HostOwned<UIDirectionalLayout> column_;
    HostOwned<UIComponent> red_;
    HostOwned<UIComponent> blue_;
    HostOwned<UIComponent> green_;
    HostOwned<Transition> transition_;
};

TEST_F(ComponentTransitionTest, AnAddedChildGrowsInWhileTheOthersGlide) {
    green_->SetAlpha(0.8f);
    green_->SetScaleX(2);
    blue_->SetVisibility(UIComponent::INVISIBLE);
    column_->AddComponent(green_.get(), 0);
    LayOut();
    EXPECT_EQ(Alpha(green_), 0);
    AdvanceAnimators(150);
    EXPECT_FLOAT_EQ(Alpha(green_), 0.4f);
    EXPECT_FLOAT_EQ(Scale(green_).x, 1.01f);
    EXPECT_FLOAT_EQ(Scale(green_).y, 0.505f);
    EXPECT_EQ(Y(blue_), 30);
    EXPECT_EQ(host.At(1, 25), SK_ColorRED);
    EXPECT_EQ(host.At(1, 35), SK_ColorWHITE);
    AdvanceAnimators(150);
    EXPECT_FALSE(transition_->IsRunning());
    EXPECT_EQ(host.At(1, 35), SK_ColorRED);
}

TEST_F(ComponentTransitionTest, ChildrenThatWereNowhereYetAreAtRest) {
    root_.RemoveComponent(column_.get());
    root_.AddComponent(column_.get());  // a page that opens, or comes back
    LayOut();
    EXPECT_EQ(Y(blue_), 20);

    transition_->DisableTransition(Transition::APPEARING);
    green_->SetVisibility(UIComponent::HIDDEN);
    column_->AddComponent(green_.get());
    LayOut();
    green_->SetVisibility(UIComponent::VISIBLE);
    LayOut();
    EXPECT_EQ(Y(green_), 40);
}

TEST_F(ComponentTransitionTest, ARemovedChildShrinksOutBeforeTheOthersGlide) {
    column_->RemoveComponent(red_.get());
    LayOut();
    AdvanceAnimators(150);
    EXPECT_FLOAT_EQ(Alpha(red_), 0.5f);
    EXPECT_NE(host.At(10, 10), SK_ColorWHITE);
    EXPECT_EQ(host.At(2, 2), SK_ColorWHITE);
    AdvanceAnimators(150);
    EXPECT_FALSE(red_->IsAddedToScene());
    EXPECT_TRUE(IsWhole(red_));
    EXPECT_EQ(host.At(10, 10), SK_ColorWHITE);
    EXPECT_EQ(Y(blue_), 20);
    AdvanceAnimators(150);
    EXPECT_EQ(Y(blue_), 10);
}

TEST_F(ComponentTransitionTest, EachTypeSetsItsDurations) {
    struct Case {
        unsigned type;
        float appeared, disappeared;
        int glided;
    };
    // After 75 of 100 or of 300 milliseconds.
    for (const Case& c : {Case{0, 0.75, 0.25, 5}, Case{1, 0.25, 0.75, 5}, Case{2, 0.75, 0.25, 15},
                          Case{3, 0.25, 0.75, 15}, Case{4, 0.25, 0.25, 15}}) {
        Build();
        transition_->SetDuration(c.type, 100);
        column_->AddComponent(green_.get(), 0);
        LayOut();
        AdvanceAnimators(75);
        EXPECT_FLOAT_EQ(Alpha(green_), c.appeared) << c.type;
        EXPECT_EQ(Y(red_), c.glided) << c.type;
        column_->RemoveComponent(blue_.get());
        EXPECT_TRUE(IsWhole(green_));  // the first run has been taken to its end
        LayOut();
        AdvanceAnimators(75);
        EXPECT_FLOAT_EQ(1 - Alpha(blue_), c.disappeared) << c.type;
    }
    EXPECT_THAT(CaptureLog([&] { transition_->SetDuration(5, 1); }),
                HasSubstr("Invalid transition type for SetDuration(type, duration)"));
}

TEST_F(ComponentTransitionTest, AnyChangingTypeLetsChildrenGlideAndARunsCallbacksComeOnce) {
    transition_->DisableTransition(Transition::APPEARING);
    transition_->DisableTransition(Transition::CHANGE_APPEARING);
    transition_->DisableTransition(Transition::CHANGE_DISAPPEARING);
    transition_->SetOnChangedCallback(Note("changed"));
    transition_->SetEndAnimationCallback(Note("end"));
    column_->AddComponent(green_.get(), 0);
    LayOut();
    EXPECT_EQ(TakeEvents(), "end changed");
    EXPECT_EQ(Y(red_), 20);

    transition_->EnableTransition(Transition::CHANGING);
    green_->SetVisibility(UIComponent::HIDDEN);
    LayOut();
    EXPECT_EQ(AnimatorManager::GetInstance().GetActivatedAnimatorCount(), 2u);
    AdvanceAnimators(150);
    EXPECT_EQ(Y(red_), 10);
    AdvanceAnimators(150);
    EXPECT_EQ(TakeEvents(), "");
}

TEST_F(ComponentTransitionTest, CustomAnimatorsAreCopiedForAsLongAsTheyLive) {
    auto custom = std::make_unique<ViewPropertyAnimator>();
    custom->SetDuration(100);
    custom->MoveByY(40);
    custom->SetEndCallback(Note("end"));
    custom->SetTarget(&other_);
    custom->Start();  // nothing of which is copied
    custom->Pause();
    for (const unsigned type : {0, 1, 4}) {
        transition_->SetViewPropertyAnimator(type, custom.get());
    }
    column_->RemoveComponent(red_.get());
    column_->AddComponent(green_.get());
    LayOut();
    AdvanceAnimators(25);
    EXPECT_TRUE(IsWhole(green_) && IsWhole(red_));
    EXPECT_EQ(Y(red_), 10);
    EXPECT_EQ(Y(green_), 30);
    EXPECT_EQ(Y(blue_), 30);  // from its old place
    custom.reset();
    AdvanceAnimators(75);
    EXPECT_EQ(TakeEvents(), "end end end");
    EXPECT_FALSE(red_->IsAddedToScene());

    column_->AddComponent(red_.get());
    LayOut();
    EXPECT_EQ(Alpha(red_), 0);
}

TEST_F(ComponentTransitionTest, ARemovalWhoseAnimationNeverRunsIsCompleted) {
    const std::function<void()> ways[] = {
        [&] { column_->SetComponentTransition(nullptr); },
        [&] { transition_.reset(); },
        [&] { column_->BringChildToFront(blue_.get()); },
    };
    for (const auto& act : ways) {
        Build();
        column_->RemoveComponent(red_.get());
        EXPECT_TRUE(red_->IsAddedToScene());
        act();
        RunTasks();
        EXPECT_FALSE(red_->IsAddedToScene());
        EXPECT_TRUE(IsWhole(red_));

        // Released in a callback of the run that the removal ends.
        Build();
        column_->AddComponent(green_.get());
        LayOut();
        transition_->SetOnChangedCallback(act);
        column_->RemoveComponent(red_.get());
        RunTasks();
        EXPECT_FALSE(red_->IsAddedToScene());
    }
}

TEST_F(ComponentTransitionTest, AGlideThatIsSwitchedOffDoesNotUndoTheNextLayout) {
    const std::function<void()> ways[] = {
        [&] { column_->BringChildToFront(green_.get()); },
        [&] {
            transition_->DisableTransition(Transition::CHANGE_APPEARING);
            transition_->DisableTransition(Transition::CHANGE_DISAPPEARING);
            green_->SetVisibility(UIComponent::HIDDEN);
        },
    };
    for (const auto& act : ways) {
        Build();
        column_->AddComponent(green_.get(), 0);
        LayOut();
        AdvanceAnimators(150);
        act();
        LayOut();
        AdvanceAnimators(500);
        EXPECT_EQ(Y(red_), 0);
        EXPECT_EQ(Y(blue_), 20);
    }
}

TEST_F(ComponentTransitionTest, AChildThatWentElsewhereIsLeftAlone) {
    column_->RemoveComponent(red_.get());
    other_.AddComponent(red_.get());
    LayOut();
    AdvanceAnimators(150);
    EXPECT_TRUE(IsWhole(red_));

    column_->RemoveComponent(blue_.get());
    LayOut();
    AdvanceAnimators(150);
    other_.AddComponent(blue_.get());
    AdvanceAnimators(500);
    EXPECT_TRUE(IsWhole(blue_));
    EXPECT_TRUE(red_->IsAddedToScene() && blue_->IsAddedToScene());
}

TEST_F(ComponentTransitionTest, AChildThatPassesThroughTwoContainersInOneFrameStaysWhole) {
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
    EXPECT_TRUE(IsWhole(green_));
}

TEST_F(ComponentTransitionTest, OfAddingAndRemovingBeforeOnePassTheLastCounts) {
    column_->AddComponent(green_.get());
    column_->RemoveComponent(green_.get());
    column_->RemoveComponent(red_.get());
    column_->AddComponent(red_.get());
    LayOut();
    AdvanceAnimators(600);
    EXPECT_TRUE(IsWhole(green_) && IsWhole(red_));
    EXPECT_FALSE(green_->IsAddedToScene());
    EXPECT_EQ(host.At(10, 30), SK_ColorRED);

    // Adding ends the run that is under way, whose callback removes the child.
    column_->RemoveComponent(blue_.get());
    LayOut();
    transition_->SetOnChangedCallback([&] { column_->RemoveComponent(green_.get()); });
    column_->AddComponent(green_.get());
    LayOut();
    AdvanceAnimators(600);
    EXPECT_TRUE(IsWhole(green_));
    EXPECT_FALSE(green_->IsAddedToScene());
}

TEST_F(ComponentTransitionTest, ChildrenOutsideASceneStandWhereTheRunWouldLeaveThem) {
    column_->AddComponent(green_.get(), 0);
    LayOut();
    AdvanceAnimators(100);
    // The callbacks of the run find them there already, and may use a child.
    transition_->SetOnChangedCallback([&] { EXPECT_TRUE(IsWhole(green_) && Y(blue_) == 40); });
    root_.RemoveComponent(column_.get());
    EXPECT_FALSE(transition_->IsRunning());
    EXPECT_TRUE(IsWhole(green_));
    EXPECT_EQ(Y(red_), 20);

    transition_->SetupChangingAnimation();
    red_->SetContentPosition(0, 70);
    transition_->RunTransition();
    EXPECT_FALSE(transition_->IsRunning());
    EXPECT_EQ(Y(red_), 70);
}

TEST_F(ComponentTransitionTest, AnEndCallbackTakesRemovalsOverAndMayUseTheChildAgain) {
    transition_->SetEndAnimationCallback([&] {
        EXPECT_TRUE(red_->IsAddedToScene());
        column_->ClearDisappearingComponent(red_.get());
        column_->AddComponent(blue_.get());  // the last, whose animator is still stopping
        LayOut();
    });
    column_->RemoveComponents(0, 2);
    LayOut();
    AdvanceAnimators(300);
    AdvanceAnimators(150);
    EXPECT_FLOAT_EQ(Alpha(blue_), 0.5f);
    EXPECT_TRUE(blue_->IsAddedToScene());
}

TEST_F(ComponentTransitionTest, AllMayEndInMidRunAndFromAnyCallback) {
    const std::function<void()> endings[] = {
        [&] { transition_.reset(); },           [&] { column_.reset(); },
        [&] { red_.reset(), green_.reset(); },  [&] { blue_.reset(); },
        [&] { transition_->StopTransition(); },
    };
    ViewPropertyAnimator custom;
    using Hook = std::function<void(const Animator::Callback&)>;
    const Hook hooks[] = {
        [&](const auto& ending) { Director().PostUIThread(ending); },
        [&](const auto& ending) { transition_->SetEndAnimationCallback(ending); },
        [&](const auto& ending) { custom.SetStartCallback(ending); },
        [&](const auto& ending) { custom.SetStopCallback(ending); },
        [&](const auto& ending) { custom.SetEndCallback(ending); },
        [&](const auto& ending) { custom.SetUpdateCallback([ending](float) { ending(); }); },
    };
    for (const auto& ending : endings) {
        for (const Hook& hook : hooks) {
            for (const bool cutShort : {false, true}) {
                Build();
                custom.CopySettingsFrom(ViewPropertyAnimator());
                custom.Alpha(0);
                bool ended = false;
                hook([&] { std::exchange(ended, true) ? void() : ending(); });
                transition_->SetViewPropertyAnimator(Transition::DISAPPEARING, &custom);
                column_->RemoveComponent(red_.get());
                column_->AddComponent(green_.get());
                LayOut();
                RunTasks();
                cutShort&& transition_ ? transition_->StopTransition() : AdvanceAnimators(500);
                AdvanceAnimators(500);  // the layout after a child's end begins another run
                AdvanceAnimators(500);
                EXPECT_TRUE(ended);
                EXPECT_TRUE(!red_ || IsWhole(red_));
                EXPECT_FALSE(column_ && blue_ && Y(blue_) != blue_->GetTop());
                EXPECT_TRUE(!green_ || IsWhole(green_));
                EXPECT_FALSE(transition_ && transition_->IsRunning());
                EXPECT_EQ(AnimatorManager::GetInstance().GetActivatedAnimatorCount(), 0u);
            }
        }
    }
}

// What else moves a child meanwhile. --------------------------------------------------------------

TEST_F(ComponentTransitionTest, AChildThatIsRaisedAndLoweredDuringARunIsHome) {
    const std::function<void()> layouts[] = {
        [&] { column_->RequestLayout(); },                // moves nothing
        [&] { column_->AddComponent(green_.get(), 0); },  // moves the child at once
        [&] { column_->RemoveComponent(red_.get()); },    // later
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

TEST_F(ComponentTransitionTest, AChildGlidesOnTopOfItsTranslation) {
    column_->AddComponent(green_.get(), 0);
    LayOut();
    AdvanceAnimators(150);
    blue_->SetTranslationY(100);
    EXPECT_EQ(Y(blue_), 130);
    AdvanceAnimators(75);
    EXPECT_EQ(Y(blue_), 135);
}

TEST_F(ComponentTransitionTest, AnAnimatorThatMovesAChildArrivesWhereTheLayoutHasIt) {
    for (const bool startsLate : {false, true}) {
        for (const bool moves : {false, true}) {
            for (const int ms : {100, 350, 1000}) {
                Build();
                ViewPropertyAnimator animator;
                animator.SetTarget(blue_.get());
                animator.SetDuration(ms);
                animator.MoveByX(20);
                animator.MoveByY(40);
                const std::function<void()> steps[] = {
                    [&] { animator.Start(); },
                    [&] { red_->SetHeight(moves ? 30 : 20), column_->RequestLayout(), LayOut(); },
                };
                steps[startsLate ? 1 : 0]();
                AdvanceAnimators(50);
                steps[startsLate ? 0 : 1]();
                AdvanceAnimators(1000);
                AdvanceAnimators(1000);
                EXPECT_EQ(blue_->GetContentPosition(), Vector2(20, blue_->GetTop() + 40))
                    << startsLate << moves << ms;
            }
        }
    }
}

TEST_F(ComponentTransitionTest, AChildStaysUnderTheFingerThatDragsIt) {
    TouchPlayer touch(Window());
    Vector2<double> grip;
    DragJniListener drag;
    drag.onDown = [&](UIComponent*, const DragInfo& info) { grip = info.downPoint; };
    drag.onUpdate = [&](UIComponent* child, const DragInfo& info) {
        const Vector2<double> offset = info.updatePoint - grip;
        child->SetTranslationX(child->GetTranslationX() + static_cast<float>(offset.x));
        child->SetTranslationY(child->GetTranslationY() + static_cast<float>(offset.y));
    };
    drag.onStart = drag.onEnd = drag.onCancel = [](UIComponent*, const DragInfo&) {};
    for (const int grabbed : {0, 100, 350, 450}) {  // after the removal; 0 is before
        for (const int dropped : {10, 200, 400}) {
            Build();
            Draw();
            blue_->SetOnDragCallback(UIComponent::DragMode::BOTH, drag);
            Vector2<float> finger(5, 25);
            const auto move = [&](int times) {
                for (int i = 0; i < times; ++i) {
                    finger += {1, 1};
                    touch.Move(finger);
                    Tick(std::chrono::milliseconds(1));
                }
            };
            if (grabbed > 0) {
                column_->RemoveComponent(red_.get());
                LayOut();
                AdvanceAnimators(grabbed);
                finger.y = static_cast<float>(Y(blue_) + 5);
            }
            touch.Down(finger);
            move(60);  // by then it has caught up with the finger
            if (grabbed == 0) {
                column_->RemoveComponent(red_.get());
                LayOut();
            }
            AdvanceAnimators(dropped);
            move(2);
            touch.Up();
            AdvanceAnimators(1000);
            AdvanceAnimators(1000);
            EXPECT_EQ(blue_->GetContentPosition(),
                      Vector2(static_cast<int>(finger.x) - 5, static_cast<int>(finger.y) - 5))
                << grabbed << " " << dropped;
        }
    }
}

TEST_F(ComponentTransitionTest, WhatIsSetWhileAChildGrowsInStays) {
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

TEST_F(ComponentTransitionTest, ALayoutThatMovesNothingLeavesTheRunAlone) {
    UIComponent& stopwatch = Add(other_, {0, 0, 10, 10});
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
        tick(15);
        EXPECT_FLOAT_EQ(Alpha(red_), 0.5f);
        tick(30);
        EXPECT_EQ(Y(blue_), 10);
    }
}

TEST_F(ComponentTransitionTest, AModelWithoutMovesLendsTheGlideItsTime) {
    ViewPropertyAnimator model;
    model.SetDuration(100);
    model.SetInterpolator(std::make_shared<FunctionInterpolator>(
        [](float fraction) { return fraction < 1 ? 2 * fraction : 0; }));
    transition_->SetViewPropertyAnimator(Transition::CHANGING, &model);
    column_->AddComponent(green_.get(), 0);
    LayOut();
    EXPECT_EQ(Y(blue_), 20);
    AdvanceAnimators(25);
    EXPECT_EQ(Y(blue_), 30);
    AdvanceAnimators(75);
    AdvanceAnimators(200);
    EXPECT_EQ(Y(blue_), 40);
}

}  // namespace
}  // namespace KIVO::QOR
