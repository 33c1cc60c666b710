#include "qor/transition/transition.h"

#include <array>
#include <functional>
#include <memory>

#include "qor/animation/function_interpolator.h"
#include "qor/animation/ui_component_transition.h"
#include "qor/component/drag_jni_listener.h"
#include "qor/component/ui_margin_layout_config.h"
#include "qor/event/mouse_event.h"
#include "qor/layout/table/ui_table_layout.h"
#include "qor/layout/ui_directional_layout.h"
#include "qor/layout/ui_directional_layout_config.h"
#include "qor/list/animation/ui_default_item_animation.h"
#include "qor/transition/transition_change_bounds.h"
#include "qor/transition/transition_fade.h"
#include "qor/transition/transition_group.h"
#include "qor/transition/transition_rotation.h"
#include "qor/transition/transition_scene.h"
#include "qor/transition/transition_scheduler.h"
#include "qor/transition/transition_slide.h"
#include "qoranimation/interpolator_factory.h"
#include "testing/animation_fixture.h"
#include "testing/capture_log.h"
#include "testing/host_owned.h"
#include "testing/list_fixture.h"
#include "testing/touch_player.h"

namespace KIVO::QOR {
namespace {

using At = Vector2<int>;
using Container = UIComponentContainer;

At PositionOf(const UIComponent& component) {
    return component.GetContentPosition();
}

// Alpha and scale with the effects of animations.

float AlphaOf(const UIComponent& component) {
    return component.GetLayerGroup().GetAlpha();
}
Vector2<float> ScaleOf(const UIComponent& component) {
    return {component.GetLayerGroup().GetScaleX(), component.GetLayerGroup().GetScaleY()};
}

bool Has(const std::string& log, const char* text) {
    return log.find(text) != std::string::npos;
}

/// A stage, which is the root of the switches, and two scenes for it. The stage shows scene A at
/// first. Both scenes have the id 1. Each has a box with the id 2, called `oldBox_` and `newBox_`,
/// and a box that only this scene has, called `leaving_` and `coming_`. A switch takes 500 ms.
///
/// `Note(event)` makes a listener that records the event, and TakeEvents returns what was recorded.
class TransitionTest : public AnimationFixture {
protected:
    TransitionTest() {
        sceneB_.SetId(1);
        sceneB_.SetWidth(80);
        sceneB_.SetHeight(80);
        Draw();
    }

    template <typename T = UIComponent>
    T& AddBox(Container& parent, int id, const RectT<int>& frame) {
        T& box = Add<T>(parent, frame);
        box.SetId(id);
        return box;
    }

    /// Creates a transition, and uses it for the next switches.
    template <typename T, typename... Arguments>
    T& Use(Arguments... arguments) {
        return UseTransition(Make<T>(arguments...));
    }

    /// Uses the transition for the next switches, and records their ends as "end".
    template <typename T>
    T& UseTransition(T& transition) {
        scheduler_->SetTransition(&transition);
        scheduler_->AddTransitionEndListener(Note("end"));
        return transition;
    }

    TransitionGroup& UseGroup(int ordering, std::initializer_list<Transition*> members) {
        TransitionGroup& group = Make<TransitionGroup>();
        group.SetOrdering(ordering);
        for (Transition* member : members) {
            group.AddTransition(member);
        }
        return UseTransition(group);
    }

    /// Begins a switch, which waits for the next layout.
    void Start(Container& layout) {
        TransitionScene scene(&stage_, &layout);
        scheduler_->StartTransition(&scene);
    }

    /// Begins a switch and the animation.
    void SwitchTo(Container& layout) {
        Start(layout);
        LayOut();
    }

    /// Makes oldBox_ and newBox_ a shared element.
    void ShareBoxes() {
        oldBox_.SetTransitionSymbol("box");
        newBox_.SetTransitionSymbol("box");
    }

    /// Returns the layer group above the scenes. Call it only during a switch.
    const UILayerGroup* OverlayLayers() {
        return &static_cast<Container*>(stage_.GetChildAt(1))->GetContentLayerGroup();
    }

    bool ShowsOnly(const Container& layout) {
        return stage_.GetChildCount() == 1 && stage_.GetChildAt(0) == &layout;
    }

    Container& stage_ = Add<Container>(root_, {10, 20, 80, 80});
    Container& sceneA_ = AddBox<Container>(stage_, 1, {0, 0, 80, 80});
    Container& sceneB_ = Make<Container>();
    UIComponent& oldBox_ = AddBox(sceneA_, 2, {10, 10, 10, 10});
    UIComponent& leaving_ = AddBox(sceneA_, 3, {20, 40, 10, 10});
    UIComponent& newBox_ = AddBox(sceneB_, 2, {50, 30, 20, 30});
    UIComponent& coming_ = AddBox(sceneB_, 4, {40, 60, 10, 10});
    const At halfway_{30, 20};  // between the positions of oldBox_ and newBox_
    std::unique_ptr<TransitionScheduler> scheduler_ = std::make_unique<TransitionScheduler>();
};

// The transitions. --------------------------------------------------------------------------------

TEST_F(TransitionTest, TransitionsMoveComponentsAndRestoreThemAtEnd) {
    const struct {
        Transition& transition;
        At leaving, coming;  // the positions of the boxes after half of the time
    } cases[] = {
        // In the first cases, leaving_ goes from (20, 40) to (1000, 0), and coming_ from (-1000, 0)
        // to (40, 60). 1000 is SLIDE_OFFSET. Other directions put the distant points on other
        // sides. The last transition has no valid direction, and the distance is 0.
        {Make<Transition>(), {510, 20}, {-480, 30}},
        {Make<TransitionRotation>(), {510, 20}, {-480, 30}},
        {Make<TransitionSlide>(), {510, 20}, {-480, 30}},
        {Make<TransitionSlide>(SlideType::FROM_RIGHT), {-490, 20}, {520, 30}},
        {Make<TransitionSlide>(SlideType::FROM_TOP), {10, 520}, {20, -470}},
        {Make<TransitionChangeBounds>(SlideType::FROM_BOTTOM), {10, -480}, {20, 530}},
        {Make<TransitionChangeBounds>(static_cast<SlideType>(7)), {10, 20}, {20, 30}},
    };
    for (const auto& [transition, leaving, coming] : cases) {
        UseTransition(transition);
        SwitchTo(sceneB_);
        // The old scene lies in an overlay above the new one.
        EXPECT_EQ(stage_.GetChildCount(), 2u);
        EXPECT_EQ(sceneA_.GetParent(), stage_.GetChildAt(1));
        AdvanceAnimators(250);
        EXPECT_EQ(PositionOf(leaving_), leaving);
        EXPECT_EQ(PositionOf(coming_), coming);
        EXPECT_EQ(PositionOf(newBox_), halfway_);
        EXPECT_EQ(PositionOf(sceneA_), At(1000, 0));  // out of sight
        EXPECT_EQ(TakeEvents(), "");

        AdvanceAnimators(250);
        EXPECT_EQ(TakeEvents(), "end");
        EXPECT_TRUE(ShowsOnly(sceneB_));
        EXPECT_EQ(PositionOf(sceneA_), At(0, 0));
        EXPECT_EQ(PositionOf(leaving_), At(20, 40));

        SwitchTo(sceneA_);
        AdvanceAnimators(500);
        EXPECT_EQ(TakeEvents(), "end");
        EXPECT_TRUE(ShowsOnly(sceneA_));
        EXPECT_EQ(PositionOf(coming_), At(40, 60));
    }
    EXPECT_EQ(coming_.GetRotation(), 180);  // TransitionRotation does not turn it back
}

TEST_F(TransitionTest, InterpolatorReplacesCurveType) {
    Transition& transition = Use<Transition>();
    transition.SetTransitionCurveType(InterpolatorFactory::ACCELERATE);
    transition.SetInterpolator(std::make_shared<FunctionInterpolator>([](float) { return 0.75f; }));
    transition.SetTransitionCurveType(-1);  // is ignored
    SwitchTo(sceneB_);
    AdvanceAnimators(250);
    EXPECT_EQ(PositionOf(newBox_), At(40, 25));  // three quarters of the way
}

TEST_F(TransitionTest, CurveTypeSetDuringSwitchReplacesInterpolatorForNext) {
    Transition& transition = Use<Transition>();
    transition.SetInterpolator(std::make_shared<FunctionInterpolator>([](float) { return 0.75f; }));
    SwitchTo(sceneB_);
    AdvanceAnimators(250);
    transition.SetTransitionCurveType(InterpolatorFactory::ACCELERATE);
    transition.SetInterpolator(nullptr);  // is ignored
    AdvanceAnimators(250);
    SwitchTo(sceneA_);
    AdvanceAnimators(250);
    EXPECT_EQ(PositionOf(oldBox_), At(40, 25));  // a quarter of the way
}

TEST_F(TransitionTest, DurationLosesItsFraction) {
    Use<Transition>().SetDuration(100.9f);
    SwitchTo(sceneB_);
    AdvanceAnimators(50);
    EXPECT_EQ(PositionOf(newBox_), halfway_);
    AdvanceAnimators(50);
    EXPECT_EQ(TakeEvents(), "end");
}

TEST_F(TransitionTest, ComponentsWithoutIdMoveWithTheirScene) {
    for (UIComponent* box : {&oldBox_, &leaving_, &newBox_, &coming_}) {
        box->SetId(-1);
    }
    // With another id than scene A, scene B itself comes in from the right.
    sceneB_.SetId(5);
    Use<TransitionSlide>(SlideType::FROM_RIGHT);
    SwitchTo(sceneB_);
    for (int i = 0; i < 10; ++i) {
        EXPECT_EQ(PositionOf(oldBox_), At(10, 10));
        EXPECT_EQ(PositionOf(leaving_), At(20, 40));
        EXPECT_EQ(PositionOf(newBox_), At(50, 30));
        EXPECT_EQ(PositionOf(coming_), At(40, 60));
        EXPECT_EQ(PositionOf(sceneB_), At(1000 - 100 * i, 0));
        AdvanceAnimators(50);
    }
    EXPECT_EQ(PositionOf(sceneB_), At(0, 0));
}

TEST_F(TransitionTest, WithoutAnyIdOnlyLastComponentMoves) {
    for (UIComponent* box : std::initializer_list<UIComponent*>{&sceneA_, &sceneB_, &oldBox_,
                                                                &leaving_, &newBox_, &coming_}) {
        box->SetId(-1);
    }
    Use<Transition>();
    SwitchTo(sceneB_);
    // A component that is added during the switch stays in place.
    UIComponent& late = AddBox(sceneA_, 9, {5, 6, 1, 1});
    AdvanceAnimators(250);
    EXPECT_EQ(PositionOf(newBox_), At(50, 30));
    EXPECT_EQ(PositionOf(coming_), At(20, 30));  // from (0, 0), where scene A was
    AdvanceAnimators(250);
    EXPECT_EQ(PositionOf(newBox_), At(50, 30));
    EXPECT_EQ(PositionOf(coming_), At(40, 60));
    EXPECT_EQ(PositionOf(oldBox_), At(10, 10));
    EXPECT_EQ(PositionOf(leaving_), At(20, 40));
    EXPECT_EQ(PositionOf(late), At(5, 6));
}

TEST_F(TransitionTest, SharedElementMovesAboveBothScenes) {
    ShareBoxes();
    Paint(oldBox_, SK_ColorRED);
    Paint(newBox_, SK_ColorBLUE);
    // The rotation by 0 degrees leaves the pixels where the other transitions have them.
    Transition* const transitions[] = {&Make<Transition>(), &Make<TransitionRotation>(0.0f),
                                       &Make<TransitionSlide>()};
    // The stage is at (10, 20) in the window. Halfway, oldBox_ covers (40, 40) to (50, 50) there.
    // At the end, newBox_ covers (60, 50) to (80, 80).
    for (Transition* transition : transitions) {
        UseTransition(*transition);
        SwitchTo(sceneB_);
        AdvanceAnimators(250);
        EXPECT_EQ(PositionOf(oldBox_), halfway_);
        EXPECT_EQ(received.At(45, 45), SK_ColorRED);
        EXPECT_EQ(received.At(65, 55), SK_ColorWHITE);  // newBox_ is invisible until the end
        AdvanceAnimators(250);
        EXPECT_EQ(received.At(45, 45), SK_ColorWHITE);
        EXPECT_EQ(received.At(65, 55), SK_ColorBLUE);
        EXPECT_EQ(sceneA_.IndexOfChild(&oldBox_), 0);
        EXPECT_EQ(PositionOf(oldBox_), At(10, 10));
        SwitchTo(sceneA_);
        AdvanceAnimators(500);
        EXPECT_EQ(received.At(25, 35), SK_ColorRED);
    }
}

TEST_F(TransitionTest, SharedElementsReturnWithIndexAndMargins) {
    // The shelf holds two shared elements and another box. The second element has a margin.
    Container& shelf = AddBox<Container>(sceneA_, 5, {0, 0, 50, 50});
    UIComponent* shared[2];
    for (const int i : {0, 1}) {
        shared[i] = &AddBox(shelf, 10 + i, {0, 0, 5, 5});
        shared[i]->SetTransitionSymbol(std::to_string(i));
        AddBox(sceneB_, 10 + i, {0, 0, 5, 5}).SetTransitionSymbol(std::to_string(i));
    }
    AddBox(shelf, 6, {0, 0, 5, 5});
    UIMarginLayoutConfig config(5, 5);
    config.SetMargins(7, 0, 0, 0);
    shared[1]->SetLayoutConfig(&config);
    LayOut();

    Use<Transition>();
    SwitchTo(sceneB_);
    EXPECT_EQ(shared[1]->GetLayerGroup().GetParent(), OverlayLayers());
    AdvanceAnimators(500);
    EXPECT_EQ(shelf.GetChildCount(), 3u);
    EXPECT_EQ(shelf.GetChildAt(0), shared[0]);
    EXPECT_EQ(shelf.GetChildAt(1), shared[1]);
    const auto* kept = QorDynamicCast<UIMarginLayoutConfig>(shared[1]->GetLayoutConfig());
    ASSERT_NE(kept, nullptr);
    EXPECT_EQ(kept->GetMargins().left, 7);
}

TEST_F(TransitionTest, NestedSharedElementMovesBetweenItsPositionsInStage) {
    Container& shelf = Add<Container>(sceneA_, {20, 30, 50, 50});
    Container& card = Add<Container>(sceneB_, {40, 0, 40, 40});
    card.SetPadding(5, 5, 0, 0);
    // In the stage, oldPicture is at (30, 40), and newPicture at (50, 10): the card adds a padding
    // of 5.
    UIComponent& oldPicture = AddBox(shelf, 11, {10, 10, 10, 10});
    UIComponent& newPicture = AddBox(card, 12, {5, 5, 10, 10});  // matched despite another id
    oldPicture.SetTransitionSymbol("box");
    newPicture.SetTransitionSymbol("box");
    LayOut();
    Use<Transition>();
    SwitchTo(sceneB_);
    EXPECT_EQ(PositionOf(oldPicture), At(30, 40));
    AdvanceAnimators(250);
    EXPECT_EQ(PositionOf(oldPicture), At(40, 25));  // halfway to (50, 10)
    AdvanceAnimators(250);
    EXPECT_EQ(PositionOf(oldPicture), At(10, 10));  // in the shelf again
    EXPECT_EQ(oldPicture.GetParent(), &shelf);
}

TEST_F(TransitionTest, ChangeBoundsScalesSharedElementToNewSize) {
    ShareBoxes();
    Paint(oldBox_, SK_ColorRED);
    Use<TransitionChangeBounds>(SlideType::FROM_LEFT);
    SwitchTo(sceneB_);
    AdvanceAnimators(250);
    // Halfway from 10 x 10 at (10, 10) to 20 x 30 at (50, 30), in the stage. In the window, the box
    // covers (40, 40) to (55, 60).
    EXPECT_EQ(ScaleOf(oldBox_), Vector2(1.5f, 2.0f));
    EXPECT_EQ(received.At(41, 41), SK_ColorRED);
    EXPECT_EQ(received.At(53, 58), SK_ColorRED);
    EXPECT_EQ(received.At(38, 41), SK_ColorWHITE);
    EXPECT_EQ(received.At(41, 62), SK_ColorWHITE);
    AdvanceAnimators(250);
    EXPECT_EQ(ScaleOf(oldBox_), Vector2(1.0f, 1.0f));
}

TEST_F(TransitionTest, ChangeBoundsScalesOldElementWithoutSizeFromNewParent) {
    ShareBoxes();
    Use<TransitionChangeBounds>(SlideType::FROM_LEFT);
    SwitchTo(sceneB_);
    AdvanceAnimators(500);
    // An old box without a width is scaled as if it were as wide as the parent of the new box. Here
    // the parent has no height, so the height is not scaled.
    newBox_.SetWidth(0);
    newBox_.SetHeight(0);
    sceneA_.SetHeight(0);
    LayOut();
    SwitchTo(sceneA_);
    AdvanceAnimators(250);
    // The width is halfway from a scale of 1 to 10 / 80: oldBox_ is 10 wide, and the parent 80.
    EXPECT_EQ(ScaleOf(newBox_), Vector2((1 + 10.0f / 80) / 2, 1.0f));
}

TEST_F(TransitionTest, ChangeBoundsScalesComponentsWithPaddingToTheirWholeSize) {
    ShareBoxes();
    oldBox_.SetPadding(1, 2, 3, 4);
    newBox_.SetPadding(5, 5, 5, 5);
    Use<TransitionChangeBounds>(SlideType::FROM_LEFT);
    SwitchTo(sceneB_);
    AdvanceAnimators(250);
    // Halfway from 10 x 10 to 20 x 30.
    EXPECT_EQ(ScaleOf(oldBox_), Vector2(1.5f, 2.0f));
}

TEST_F(TransitionTest, ChangeBoundsCountsScalesOfBothComponents) {
    ShareBoxes();
    Paint(oldBox_, SK_ColorRED);
    Use<TransitionChangeBounds>(SlideType::FROM_LEFT);
    const struct {
        const char* name;
        Vector2<float> oldScale, newScale;
        RectT<int> end;  // where newBox_ is shown in the window
    } cases[] = {
        {"old box has a scale", {2, 1.5f}, {1, 1}, {60, 50, 20, 30}},
        {"new box has a scale", {1, 1}, {0.5f, 0.4f}, {65, 59, 10, 12}},
        {"both have a scale", {2, 0.5f}, {0.5f, 0.4f}, {65, 59, 10, 12}},
    };
    for (const auto& [name, oldScale, newScale, end] : cases) {
        oldBox_.SetScaleX(oldScale.x);
        oldBox_.SetScaleY(oldScale.y);
        newBox_.SetScaleX(newScale.x);
        newBox_.SetScaleY(newScale.y);
        SwitchTo(sceneB_);
        AdvanceAnimators(499);  // 1 ms before the end, the red box is almost at `end`
        const int right = end.x + end.width;
        const int bottom = end.y + end.height;
        EXPECT_EQ(received.At(end.x - 2, end.y - 2), SK_ColorWHITE) << name;
        EXPECT_EQ(received.At(end.x + 1, end.y + 1), SK_ColorRED) << name;
        EXPECT_EQ(received.At(right - 2, bottom - 2), SK_ColorRED) << name;
        EXPECT_EQ(received.At(right + 1, end.y + 1), SK_ColorWHITE) << name;
        EXPECT_EQ(received.At(end.x + 1, bottom + 1), SK_ColorWHITE) << name;
        AdvanceAnimators(1);
        SwitchTo(sceneA_);
        AdvanceAnimators(500);
    }
}

TEST_F(TransitionTest, ChangeBoundsLeavesComponentOfScaleZeroInvisible) {
    ShareBoxes();
    oldBox_.SetScaleX(0);
    Use<TransitionChangeBounds>(SlideType::FROM_LEFT);
    SwitchTo(sceneB_);
    AdvanceAnimators(250);
    EXPECT_EQ(ScaleOf(oldBox_), Vector2(0.0f, 2.0f));  // the height goes from 10 to 30
}

TEST_F(TransitionTest, FadeIgnoresCurvesAndRestoresAlphas) {
    leaving_.SetAlpha(0.8f);
    oldBox_.SetAlpha(0.6f);
    coming_.SetAlpha(0.5f);
    TransitionFade& fade = Make<TransitionFade>();
    fade.SetTransitionCurveType(InterpolatorFactory::ACCELERATE);
    // oldBox_ and newBox_ have the id 2, so they do not fade.
    UseGroup(TransitionGroup::TOGETHER, {&fade}).PrecludeElement(2, /*preclude=*/true);
    SwitchTo(sceneB_);
    EXPECT_EQ(stage_.GetChildCount(), 2u);
    EXPECT_EQ(AlphaOf(coming_), 0);
    AdvanceAnimators(250);
    // After half of the time, the fading boxes have half of their own alphas: the curve is ignored.
    EXPECT_FLOAT_EQ(AlphaOf(leaving_), 0.4f);
    EXPECT_FLOAT_EQ(AlphaOf(coming_), 0.25f);
    EXPECT_FLOAT_EQ(AlphaOf(oldBox_), 0.6f);
    EXPECT_EQ(PositionOf(sceneA_), At(0, 0));

    AdvanceAnimators(250);
    EXPECT_TRUE(ShowsOnly(sceneB_));
    EXPECT_FLOAT_EQ(AlphaOf(leaving_), 0.8f);
    EXPECT_FLOAT_EQ(AlphaOf(oldBox_), 0.6f);
    EXPECT_FLOAT_EQ(AlphaOf(coming_), 0.5f);
}

// What the user sees and can touch. ---------------------------------------------------------------

TEST_F(TransitionTest, ColumnShowsOldSceneAboveNewScene) {
    // A column takes the place of the stage.
    auto& column = Add<UIDirectionalLayout>(root_, {10, 20, 80, 80});
    root_.RemoveComponent(&stage_);
    stage_.RemoveComponent(&sceneA_);
    column.AddComponent(&sceneA_);
    ShareBoxes();
    Paint(oldBox_, SK_ColorRED);
    Paint(leaving_, SK_ColorGREEN);
    Draw();
    const std::vector<uint32_t> before = received.last.pixels;
    // With the id of scene B, a transition that moves components would put scene A out of sight.
    const std::pair<Transition*, int> cases[] = {{&Make<TransitionFade>(), 1},
                                                 {&Make<Transition>(), 8}};
    for (const auto& [transition, idOfA] : cases) {
        sceneA_.SetId(idOfA);
        UseTransition(*transition);
        TransitionScene there(&column, &sceneB_);
        scheduler_->StartTransition(&there);
        // Until time passes, each frame looks as before the switch.
        for (int frame = 0; frame < 3; ++frame) {
            Tick(std::chrono::milliseconds(0));
            FinishDrawing();
            EXPECT_TRUE(received.last.pixels == before) << frame;
        }
        AdvanceAnimators(250);
        // A layout during the switch does not move the old scene.
        const At midway = PositionOf(sceneA_);
        column.RequestLayout();
        LayOut();
        EXPECT_EQ(PositionOf(sceneA_), midway);
        AdvanceAnimators(250);
        TransitionScene back(&column, &sceneA_);
        scheduler_->StartTransition(&back);
        LayOut();
        AdvanceAnimators(500);
    }
}

TEST_F(TransitionTest, OldSceneTakesNoSpaceFromNewScene) {
    stage_.RemoveComponent(&sceneA_);
    Use<Transition>();
    ShareBoxes();
    const struct {
        Container& stage;
        bool scenesFillStage;  // by a weight; otherwise the stage is as high as its scene
    } cases[] = {{Make<UIDirectionalLayout>(), false},
                 {Make<UIDirectionalLayout>(), true},
                 {Make<Container>(), false}};
    for (const auto& [stage, scenesFillStage] : cases) {
        const int heightOfA = scenesFillStage ? 70 : 50;
        const int heightOfB = scenesFillStage ? 70 : 30;
        const UILayoutConfig size(80, scenesFillStage ? 70 : MATCH_CONTENT);
        stage.SetLayoutConfig(&size);
        stage.AddComponent(&sceneA_);
        root_.AddComponent(&stage);
        for (const auto& [scene, height] :
             {std::pair(&sceneA_, heightOfA), {&sceneB_, heightOfB}}) {
            UIDirectionalLayoutConfig config(80, scenesFillStage ? 0 : height);
            config.weight = scenesFillStage ? 1 : 0;
            scene->SetLayoutConfig(&config);
        }
        LayOut();
        // Switch to scene B and back. The stage has the height of the new scene from the first
        // frame on.
        for (const auto& [scene, height] :
             {std::pair(&sceneB_, heightOfB), {&sceneA_, heightOfA}}) {
            TransitionScene next(&stage, scene);
            scheduler_->StartTransition(&next);
            for (const int ms : {0, 250, 250}) {
                AdvanceAnimators(ms);
                EXPECT_EQ(scene->GetHeight(), height);
                EXPECT_EQ(stage.GetHeight(), height);
            }
            EXPECT_EQ(stage.GetChildCount(), 1u);
            EXPECT_EQ(PositionOf(*scene), At(0, 0));
        }
        stage.RemoveComponent(&sceneA_);
    }
}

TEST_F(TransitionTest, OldSceneCanBeResizedDuringSwitch) {
    Use<Transition>();
    stage_.RemoveComponent(&sceneA_);
    for (Container* stage : {&stage_, static_cast<Container*>(&Make<UIDirectionalLayout>())}) {
        UIDirectionalLayoutConfig config(80, 80);
        config.SetMargins(0, 0, 3, 0);
        sceneA_.SetLayoutConfig(&config);
        stage->AddComponent(&sceneA_);
        if (stage != &stage_) {  // stage_ is in the root already
            root_.AddComponent(stage);
        }
        LayOut();
        TransitionScene scene(stage, &sceneB_);
        scheduler_->StartTransition(&scene);
        LayOut();
        AdvanceAnimators(250);
        sceneA_.SetWidth(40);
        AdvanceAnimators(250);
        EXPECT_EQ(At(sceneA_.GetLeft(), sceneA_.GetTop()), At(0, 0));
        EXPECT_EQ(PositionOf(sceneA_), At(0, 0));
        EXPECT_EQ(sceneA_.GetLayoutConfig()->width, 40);
        const auto* kept = QorDynamicCast<UIMarginLayoutConfig>(sceneA_.GetLayoutConfig());
        // A plain container drops the margins, a directional layout keeps them.
        EXPECT_EQ(kept != nullptr ? kept->GetMargins().right : 0, stage == &stage_ ? 0 : 3);
        stage->RemoveComponent(&sceneB_);
    }
}

TEST_F(TransitionTest, SharedElementKeepsItsPlaceInColumn) {
    auto& column = AddBox<UIDirectionalLayout>(sceneA_, -1, {0, 0, 50, 50});
    UIComponent& shared = AddBox(column, 10, {0, 0, 10, 20});
    UIComponent& below = AddBox(column, -1, {0, 0, 10, 10});
    shared.SetTransitionSymbol("shared");
    coming_.SetTransitionSymbol("shared");
    LayOut();
    // Components without an id, such as `below`, stay out of the transition.
    Use<Transition>().PrecludeElement(-1, /*preclude=*/true);
    SwitchTo(sceneB_);
    // `below` stays under the shared element, which is 20 high.
    for (const int ms : {0, 250, 250}) {
        EXPECT_EQ(PositionOf(below), At(0, 20));
        AdvanceAnimators(ms);
    }
    EXPECT_TRUE(ShowsOnly(sceneB_));
    EXPECT_EQ(column.GetChildCount(), 2u);
    EXPECT_EQ(column.GetChildAt(0), &shared);
    EXPECT_EQ(PositionOf(below), At(0, 20));
}

TEST_F(TransitionTest, FirstFramesShowOldSceneUnchanged) {
    // With another id than scene A, scene B itself is animated too.
    sceneB_.SetId(9);
    ShareBoxes();
    Paint(oldBox_, SK_ColorRED);
    Paint(leaving_, SK_ColorGREEN);
    Paint(newBox_, SK_ColorBLUE);
    Paint(coming_, SK_ColorBLACK);
    Draw();
    const std::vector<uint32_t> before = received.last.pixels;
    Transition* const transitions[] = {&Make<Transition>(), &Make<TransitionRotation>(90.0f),
                                       &Make<TransitionSlide>(SlideType::FROM_TOP),
                                       &Make<TransitionChangeBounds>(SlideType::FROM_LEFT),
                                       &Make<TransitionFade>()};
    for (Transition* transition : transitions) {
        UseTransition(*transition);
        Start(sceneB_);
        for (int frame = 0; frame < 3; ++frame) {
            Tick(std::chrono::milliseconds(0));
            FinishDrawing();
            EXPECT_TRUE(received.last.pixels == before) << frame;
        }
        AdvanceAnimators(500);
        SwitchTo(sceneA_);
        AdvanceAnimators(500);
        // TransitionRotation does not turn them back.
        for (UIComponent* rotated : {static_cast<UIComponent*>(&sceneA_), &leaving_, &oldBox_}) {
            rotated->SetRotation(0);
        }
        Draw();
    }
}

TEST_F(TransitionTest, TabBarBesideScenesStaysInPlaceAndTakesTaps) {
    Container& bar = Add<Container>(stage_, {0, 60, 80, 20});
    Add<UIComponent>(bar, {5, 5, 10, 10});
    Animator::Callback note = Note("tap");
    bar.SetOnClickCallback([note](UIComponent*) { note(); });
    TouchPlayer touch(Window());
    Paint(bar, SK_ColorBLUE);
    Paint(sceneA_, SK_ColorRED);
    Paint(sceneB_, SK_ColorGREEN);
    Draw();
    // The point (50, 90) of the window lies in the bar.
    Transition* const transitions[] = {&Make<Transition>(), &Make<TransitionFade>(),
                                       &Make<TransitionSlide>(SlideType::FROM_TOP)};
    for (Transition* transition : transitions) {
        UseTransition(*transition);
        for (Container* scene : {&sceneB_, &sceneA_}) {
            SwitchTo(*scene);
            for (int i = 0; i < 3; ++i) {
                EXPECT_EQ(PositionOf(bar), At(0, 60));
                EXPECT_EQ(PositionOf(*bar.GetChildAt(0)), At(5, 5));
                EXPECT_EQ(received.At(50, 90), SK_ColorBLUE);
                EXPECT_EQ(stage_.GetChildAt(0), scene);
                EXPECT_EQ(stage_.GetChildAt(1), &bar);
                if (i == 1) {
                    touch.Tap({50, 90});
                    EXPECT_EQ(TakeEvents(), "tap");
                }
                AdvanceAnimators(250);
            }
            EXPECT_EQ(stage_.GetChildCount(), 2u);
            TakeEvents();
        }
    }
}

TEST_F(TransitionTest, OtherChildrenOfTableKeepTheirCells) {
    UITableLayout& table = Add<UITableLayout>(root_, {0, 0, 100, 100});
    table.SetColumnCount(2);
    stage_.RemoveComponent(&sceneA_);
    table.AddComponent(&sceneA_);
    const std::array others{&Add<UIComponent>(table, {0, 0, 10, 10}),
                            &Add<UIComponent>(table, {0, 0, 10, 10})};
    LayOut();
    Use<Transition>();
    TransitionScene scene(&table, &sceneB_);
    scheduler_->StartTransition(&scene);
    // The scene is 80 wide and high, and has the first cell. The others are beside it and below it.
    for (int i = 0; i < 4; ++i) {
        LayOut();
        EXPECT_EQ(PositionOf(*others[0]), At(80, 0)) << i;
        EXPECT_EQ(PositionOf(*others[1]), At(0, 80)) << i;
        AdvanceAnimators(170);  // the third time ends the switch
    }
}

TEST_F(TransitionTest, SharedElementOfScaledSceneStartsAndEndsAsShown) {
    ShareBoxes();
    Paint(oldBox_, SK_ColorRED);
    Paint(newBox_, SK_ColorBLUE);
    sceneA_.SetScaleX(0.6f);
    sceneA_.SetScaleY(0.6f);
    sceneB_.SetScaleY(0.6f);
    sceneB_.SetId(9);  // another id than scene A, so that scene B itself moves too
    Draw();
    const std::vector<uint32_t> before = received.last.pixels;
    Transition* const transitions[] = {&Make<Transition>(),
                                       &Make<TransitionChangeBounds>(SlideType::FROM_LEFT)};
    for (Transition* transition : transitions) {
        UseTransition(*transition);
        SwitchTo(sceneB_);
        for (int frame = 0; frame < 2; ++frame) {
            Tick(std::chrono::milliseconds(0));
            FinishDrawing();
            EXPECT_TRUE(received.last.pixels == before) << frame;
        }
        AdvanceAnimators(499);
        // newBox_ is shown at (60, 54) in the window, with 20 x 18 pixels. There oldBox_ arrives,
        // with that size if the bounds change, or else with 10 x 6 pixels.
        const bool grows = transition == transitions[1];
        EXPECT_EQ((std::array{received.At(61, 55), received.At(68, 58), received.At(78, 70),
                              received.At(81, 73)}),
                  (std::array{SK_ColorRED, SK_ColorRED, grows ? SK_ColorRED : SK_ColorWHITE,
                              SK_ColorWHITE}));
        AdvanceAnimators(500);
        EXPECT_EQ(received.At(78, 68), SK_ColorBLUE);
        SwitchTo(sceneA_);
        AdvanceAnimators(500);
        Draw();
        EXPECT_TRUE(received.last.pixels == before);
    }
}

TEST_F(TransitionTest, FocusStaysInNewScene) {
    ShareBoxes();
    UIComponent& button = AddBox(sceneB_, -1, {0, 0, 10, 10});
    for (UIComponent* each : {&oldBox_, &leaving_, &newBox_, &button}) {
        each->SetFocusable(UIComponent::FOCUSABLE);
        each->SetFocusableInTouchMode(true);
    }
    Use<Transition>();
    Start(sceneB_);
    newBox_.RequestFocus();
    LayOut();
    for (int i = 0; i < 3; ++i) {
        EXPECT_TRUE(newBox_.IsFocused()) << i;
        for (const auto side : {UIComponent::FOCUS_NEXT, UIComponent::FOCUS_UP,
                                UIComponent::FOCUS_LEFT, UIComponent::FOCUS_PREVIOUS}) {
            const UIComponent* next = newBox_.FindNextFocus(side);
            EXPECT_TRUE(next == nullptr || !next->IsDescendantOf(&sceneA_)) << i << " " << side;
        }
        AdvanceAnimators(250);
    }
}

TEST_F(TransitionTest, NewSceneTakesTouchesWhereOldSceneHasLeft) {
    TouchPlayer touch(Window());
    Animator::Callback note = Note("tap");
    coming_.SetOnClickCallback([note](UIComponent*) { note(); });
    ShareBoxes();  // oldBox_ lies above the new scene, the rest of the old scene is out of sight
    Use<TransitionSlide>(SlideType::FROM_TOP);
    SwitchTo(sceneB_);
    AdvanceAnimators(490);
    // coming_ is still 21 pixels above its final place, and covers this point of the window.
    touch.Tap({55, 65});
    EXPECT_EQ(TakeEvents(), "tap");
}

TEST_F(TransitionTest, OldSceneBlocksTapsWhileItLeaves) {
    TouchPlayer touch(Window());
    const auto recordClicks = [this](UIComponent& component, const char* name) {
        component.SetOnClickCallback([note = Note(name)](UIComponent*) { note(); });
    };
    recordClicks(leaving_, "leaving");
    recordClicks(coming_, "coming");
    recordClicks(stage_, "stage");
    leaving_.SetOnMouseCallback([note = Note("mouse")](auto&&...) { return note(), false; });
    MouseEvent press;
    press.action = MouseAction::PRESS;
    press.position = {35, 65};
    // In the window, (35, 65) lies in leaving_ and (55, 85) in coming_. Before the switch, leaving_
    // takes a tap. During the switch, no listener is called.
    Use<TransitionFade>();
    touch.Tap({35, 65});
    SwitchTo(sceneB_);
    for (const TouchPlayer::Point point : {TouchPlayer::Point{35, 65}, {55, 85}}) {
        AdvanceAnimators(100);
        touch.Tap(point);
        root_.DispatchMouseEvent(press);
    }
    EXPECT_EQ(TakeEvents(), "leaving");
    // After the switch, coming_ takes a tap.
    AdvanceAnimators(500);
    touch.Tap({55, 85});
    EXPECT_EQ(TakeEvents(), "end coming");
}

TEST_F(TransitionTest, OnlyNewSceneIsFocusableDuringSwitch) {
    for (UIComponent* each : {&leaving_, &coming_}) {
        each->SetOnClickCallback([](UIComponent*) {});
    }
    Use<TransitionFade>();
    SwitchTo(sceneB_);
    AdvanceAnimators(100);
    std::vector<UIComponent*> focusable;
    root_.GetFocusableList(focusable, nullptr);
    EXPECT_EQ(focusable, std::vector<UIComponent*>{&coming_});
}

TEST_F(TransitionTest, SceneKeepsMovingWhileItsChildIsDragged) {
    TouchPlayer touch(Window());
    DragJniListener drag;
    drag.onDown = drag.onUpdate = drag.onEnd = [](UIComponent*, const DragInfo&) {};
    drag.onStart = [note = Note("start")](UIComponent*, const DragInfo&) { note(); };
    newBox_.SetOnDragCallback(UIComponent::DragMode::BOTH, drag);
    newBox_.SetId(-1);  // moves with scene B
    sceneB_.SetId(9);
    Use<TransitionSlide>(SlideType::FROM_RIGHT);
    SwitchTo(sceneB_);
    AdvanceAnimators(490);
    // Scene B is still 20 pixels from its place, and newBox_ covers this point of the window.
    touch.Down({85, 55});
    for (const float y : {75, 85}) {
        touch.Move({85, y});
        Tick(std::chrono::milliseconds(0));
    }
    EXPECT_EQ(TakeEvents(), "start");
    EXPECT_EQ(PositionOf(sceneB_), At(20, 0));  // 2 % of the distance are left
}

TEST_F(TransitionTest, ChangesOfApplicationDuringSwitchPersist) {
    ShareBoxes();
    leaving_.SetTransitionSymbol("another");
    coming_.SetTransitionSymbol("another");
    // Without an id, the column moves only with scene A.
    auto& column = AddBox<UIDirectionalLayout>(sceneA_, -1, {0, 0, 50, 50});
    // Each removal takes oldBox_ out of scene A.
    const std::function<void()> removals[] = {
        [&] { sceneA_.RemoveComponent(&oldBox_); },
        [&] { sceneA_.RemoveComponentAt(0); },
        [&] { sceneA_.RemoveRemoveAllComponents(); },
    };
    Use<Transition>();
    for (const auto& removal : removals) {
        SwitchTo(sceneB_);
        AdvanceAnimators(250);
        removal();
        leaving_.SetWidth(17);
        sceneA_.SetHeight(70);
        AdvanceAnimators(250);
        EXPECT_EQ(oldBox_.GetParent(), nullptr);
        EXPECT_FALSE(oldBox_.IsAddedToScene());
        EXPECT_EQ(sceneA_.GetLayoutConfig()->height, 70);
        SwitchTo(sceneA_);
        AdvanceAnimators(500);
        EXPECT_EQ(sceneA_.GetHeight(), 70);
        EXPECT_EQ(leaving_.GetLayoutConfig()->width, 17);
        // Restore scene A for the next case.
        sceneA_.RemoveRemoveAllComponents();
        for (UIComponent* child :
             std::initializer_list<UIComponent*>{&oldBox_, &leaving_, &column}) {
            sceneA_.AddComponent(child);
        }
        leaving_.SetWidth(10);
        sceneA_.SetHeight(80);
        LayOut();
    }
}

TEST_F(TransitionTest, RemovingAllChildrenOfStageAlsoRemovesLeavingScene) {
    ShareBoxes();
    Use<Transition>();
    SwitchTo(sceneB_);
    AdvanceAnimators(250);
    stage_.RemoveRemoveAllComponents();
    EXPECT_FALSE(sceneA_.IsAddedToScene());
    RunTasks();
    EXPECT_EQ(stage_.GetChildCount(), 0u);
}

TEST_F(TransitionTest, RowsStayInPlaceWhileSharedTitleMoves) {
    auto& column = AddBox<UIDirectionalLayout>(sceneA_, -1, {0, 0, 50, 50});
    auto& title = Make<UIDirectionalLayout>();
    title.AddComponent(&Make<UIComponent>(), 20, 15);
    title.SetTransitionSymbol("title");
    column.AddComponent(&title, MATCH_CONTENT, MATCH_CONTENT);
    UIComponent& row = Make<UIComponent>();
    column.AddComponent(&row, 10, 10);
    coming_.SetTransitionSymbol("title");
    LayOut();
    Use<Transition>().PrecludeElement(-1, /*preclude=*/true);  // -1: components without an id
    SwitchTo(sceneB_);
    // The row stays below the title, which is 15 high.
    for (int i = 0; i < 3; ++i) {
        EXPECT_EQ(PositionOf(row), At(0, 15));
        column.RequestLayout();
        AdvanceAnimators(250);
    }
}

// Groups. -----------------------------------------------------------------------------------------

TEST_F(TransitionTest, SimultaneousMembersEachReportTheirEnd) {
    ShareBoxes();
    TransitionFade& fade = Make<TransitionFade>();
    fade.SetDuration(250);
    UseGroup(TransitionGroup::TOGETHER, {&Make<Transition>(), &Make<TransitionSlide>(), &fade})
        .SetDuration(1);  // has no effect: the members have their own durations
    const std::string log = CaptureLog([&] {
        SwitchTo(sceneB_);
        EXPECT_EQ(oldBox_.GetLayerGroup().GetParent(), OverlayLayers());
        AdvanceAnimators(240);
        EXPECT_EQ(TakeEvents(), "");
        AdvanceAnimators(10);
        EXPECT_EQ(TakeEvents(), "end");  // of the fade
        EXPECT_EQ(AlphaOf(oldBox_), 1);  // a shared element does not fade
        EXPECT_EQ(AlphaOf(leaving_), 0);
        AdvanceAnimators(250);
    });
    EXPECT_EQ(TakeEvents(), "end end");
    // No transition logs an error. The fields (Output)(60) are in every line.
    EXPECT_FALSE(Has(log, "[ERROR][QOR](Output)(60)Trans"));
    EXPECT_TRUE(ShowsOnly(sceneB_));
    EXPECT_EQ(sceneA_.GetParent(), nullptr);
    EXPECT_EQ(sceneA_.IndexOfChild(&oldBox_), 0);
    EXPECT_EQ(AlphaOf(oldBox_), 1);
    EXPECT_EQ(PositionOf(leaving_), At(20, 40));
}

TEST_F(TransitionTest, MemberWithoutAnimatorsEndsWithSwitch) {
    Transition& idle = Make<Transition>();  // moves nothing: all ids are precluded
    for (const int id : {1, 2, 3, 4}) {
        idle.PrecludeElement(id, /*preclude=*/true);
    }
    for (const int ordering : {TransitionGroup::TOGETHER, TransitionGroup::IN_SEQUENCE}) {
        TransitionFade& fade = Make<TransitionFade>();
        UseGroup(ordering, {&idle, &fade});
        SwitchTo(sceneB_);
        AdvanceAnimators(490);
        EXPECT_EQ(TakeEvents(), "");
        AdvanceAnimators(10);
        // Simultaneous members each report an end, and a sequence reports one.
        EXPECT_EQ(TakeEvents(), ordering == TransitionGroup::TOGETHER ? "end end" : "end");
        SwitchTo(sceneA_);
        AdvanceAnimators(500);
        TakeEvents();
    }
}

TEST_F(TransitionTest, SequencePlaysOnAfterItsMembersAreDestroyed) {
    auto fade = std::make_unique<TransitionFade>();
    auto turn = std::make_unique<TransitionRotation>(90.0f);
    UseGroup(TransitionGroup::IN_SEQUENCE, {fade.get(), turn.get()});
    // The fade plays for 500 ms, and then the turn for 500 ms.
    SwitchTo(sceneB_);
    turn.reset();
    AdvanceAnimators(500);
    EXPECT_EQ(AlphaOf(coming_), 1);
    EXPECT_EQ(coming_.GetRotation(), 0);
    fade.reset();
    AdvanceAnimators(250);
    EXPECT_EQ(coming_.GetRotation(), 45);
    EXPECT_EQ(TakeEvents(), "");
    AdvanceAnimators(250);
    EXPECT_EQ(TakeEvents(), "end");
    EXPECT_TRUE(ShowsOnly(sceneB_));
}

TEST_F(TransitionTest, NestedGroupEndsWithItsSlowestMember) {
    Transition& slow = Make<Transition>();
    slow.SetDuration(1000);
    // The outer group is made last, so it is the one that plays.
    UseGroup(TransitionGroup::IN_SEQUENCE,
             {&UseGroup(TransitionGroup::TOGETHER, {&Make<TransitionFade>(), &slow}),
              &UseGroup(TransitionGroup::IN_SEQUENCE,
                        {&Make<TransitionFade>(), &Make<TransitionRotation>(90.0f)})});
    SwitchTo(sceneB_);
    // The first group takes 1000 ms, and the fade of the second 500 ms. Then the rotation begins.
    for (int i = 0; i < 3; ++i) {
        AdvanceAnimators(500);
        EXPECT_EQ(coming_.GetRotation(), 0);
    }
    AdvanceAnimators(250);
    EXPECT_EQ(coming_.GetRotation(), 45);
    AdvanceAnimators(250);
    EXPECT_EQ(TakeEvents(), "end");
}

TEST_F(TransitionTest, PrecludedComponentStaysInPlace) {
    Use<Transition>().PrecludeElement(3, /*preclude=*/true);  // leaving_
    SwitchTo(sceneB_);
    AdvanceAnimators(250);
    EXPECT_EQ(PositionOf(leaving_), At(20, 40));
}

TEST_F(TransitionTest, ChildrenOfPrecludedSceneMove) {
    Use<Transition>().PrecludeElement(1, /*preclude=*/true);  // both scenes
    SwitchTo(sceneB_);
    AdvanceAnimators(250);
    EXPECT_EQ(PositionOf(newBox_), halfway_);
}

TEST_F(TransitionTest, GroupPrecludesComponentsForItsMembers) {
    Transition& member = Make<Transition>();
    TransitionGroup& group = UseGroup(TransitionGroup::TOGETHER, {&member});
    group.PrecludeElement(1, /*preclude=*/true);  // both scenes
    group.PrecludeElement(4, /*preclude=*/true);  // coming_
    EXPECT_EQ(member.IsPrecludeElement(4), 1);    // the index among the precluded ids
    SwitchTo(sceneB_);
    AdvanceAnimators(250);
    EXPECT_EQ(PositionOf(coming_), At(40, 60));
    EXPECT_EQ(PositionOf(newBox_), halfway_);

    group.PrecludeElement(4, /*preclude=*/false);
    EXPECT_EQ(group.IsPrecludeElement(4), -1);
}

TEST_F(TransitionTest, GroupRefusesCyclesAndUnknownOrderings) {
    TransitionGroup& inner = Make<TransitionGroup>();
    TransitionGroup& outer = UseGroup(TransitionGroup::IN_SEQUENCE, {&inner});
    EXPECT_TRUE(Has(CaptureLog([&] { inner.AddTransition(&outer); }), "fail to add transition "));
    EXPECT_TRUE(Has(CaptureLog([&] { outer.SetOrdering(2); }), "ordering flag： 2"));
    EXPECT_EQ(outer.GetOrdering(), TransitionGroup::IN_SEQUENCE);
}

TEST_F(TransitionTest, GroupWithoutTransitionsShowsNewSceneAtOnce) {
    TransitionGroup& inner = Make<TransitionGroup>();
    TransitionGroup& outer = UseGroup(TransitionGroup::IN_SEQUENCE, {&inner});
    for (Transition* group : {&outer, &inner}) {
        scheduler_->SetTransition(group);
        SwitchTo(sceneB_);
        EXPECT_TRUE(ShowsOnly(sceneB_));
        EXPECT_EQ(PositionOf(coming_), At(40, 60));
        SwitchTo(sceneA_);
        EXPECT_TRUE(ShowsOnly(sceneA_));
    }
}

// How a switch ends. ------------------------------------------------------------------------------

TEST_F(TransitionTest, DestroyedComponentsAreLoggedAndSwitchStillEnds) {
    ShareBoxes();
    leaving_.SetTransitionSymbol("another");
    auto oldComponent = std::make_unique<UIComponent>();
    auto newElement = std::make_unique<UIComponent>();  // shared with leaving_
    oldComponent->SetId(9);
    newElement->SetTransitionSymbol("another");
    sceneA_.AddComponent(oldComponent.get());
    sceneB_.AddComponent(newElement.get());
    LayOut();
    Use<Transition>();
    SwitchTo(sceneB_);
    AdvanceAnimators(100);
    oldComponent.reset();
    newElement.reset();
    const std::string log = CaptureLog([&] { AdvanceAnimators(400); });
    EXPECT_TRUE(Has(log, "invalid state of animator"));
    EXPECT_TRUE(Has(log, "sharedView_ is empty"));
    EXPECT_EQ(TakeEvents(), "end");
    EXPECT_TRUE(ShowsOnly(sceneB_));
    EXPECT_EQ(newBox_.GetVisibility(), UIComponent::VISIBLE);
}

TEST_F(TransitionTest, RemovedStagePostsEndAndRestoresNewScene) {
    UseGroup(TransitionGroup::TOGETHER, {&Make<Transition>(), &Make<TransitionFade>()});
    SwitchTo(sceneB_);
    AdvanceAnimators(100);
    root_.RemoveComponent(&stage_);
    EXPECT_EQ(TakeEvents(), "");
    RunTasks();
    EXPECT_EQ(TakeEvents(), "end end");
    EXPECT_TRUE(ShowsOnly(sceneB_));
    EXPECT_EQ(PositionOf(coming_), At(40, 60));
    EXPECT_EQ(AlphaOf(coming_), 1);
}

TEST_F(TransitionTest, SwitchOutsideWindowEndsAtOnce) {
    root_.RemoveComponent(&stage_);
    Use<Transition>();
    Start(sceneB_);
    stage_.Layout({0, 0, 80, 80});
    EXPECT_EQ(TakeEvents(), "end");
    EXPECT_TRUE(ShowsOnly(sceneB_));
}

TEST_F(TransitionTest, EndListenerCanBeginNextSwitch) {
    Use<Transition>();
    // Replaces the listener that Use has set.
    scheduler_->AddTransitionEndListener([&] { Start(sceneA_); });
    SwitchTo(sceneB_);
    AdvanceAnimators(500);
    AdvanceAnimators(250);
    EXPECT_EQ(PositionOf(oldBox_), halfway_);
    AdvanceAnimators(250);
    EXPECT_TRUE(ShowsOnly(sceneA_));
    RunTasks();  // The listener asks for the scene that is shown, and is called once more.
}

TEST_F(TransitionTest, SwitchToShownSceneOnlyReportsItsEnd) {
    UseGroup(TransitionGroup::TOGETHER, {&Make<Transition>(), &Make<TransitionFade>()});
    Start(sceneA_);
    EXPECT_EQ(TakeEvents(), "") << "the listener is called later, in a message of its own";
    Tick();
    EXPECT_EQ(TakeEvents(), "end end") << "one for each member";
    EXPECT_TRUE(ShowsOnly(sceneA_));
}

TEST_F(TransitionTest, RepeatedSwitchToSameSceneReportsItsEndOnce) {
    UseGroup(TransitionGroup::TOGETHER, {&Make<Transition>(), &Make<TransitionFade>()});
    SwitchTo(sceneB_);
    AdvanceAnimators(100);
    Start(sceneB_);
    AdvanceAnimators(100);
    EXPECT_EQ(TakeEvents(), "") << "the switch to that scene still plays";
    AdvanceAnimators(300);
    EXPECT_EQ(TakeEvents(), "end end");
}

TEST_F(TransitionTest, EndListenerThatRepeatsItsSwitchIsNotCalledForever) {
    UseGroup(TransitionGroup::TOGETHER, {&Make<Transition>(), &Make<TransitionFade>()});
    scheduler_->AddTransitionEndListener([&] {
        Note("again")();
        Start(sceneA_);
    });
    Start(sceneA_);
    Tick();
    Tick();
    EXPECT_EQ(TakeEvents(), "again again") << "one for each member";
}

TEST_F(TransitionTest, EndListenersThatAskForEachOtherAreCalledOnce) {
    Container otherStage, otherScene;
    otherStage.AddComponent(&otherScene);
    root_.AddComponent(&otherStage);
    Transition otherTransition;
    TransitionScene other(&otherStage, &otherScene);
    TransitionScheduler otherScheduler;
    otherScheduler.SetTransition(&otherTransition);
    otherScheduler.AddTransitionEndListener([&] {
        Note("other")();
        Start(sceneA_);
    });
    Use<Transition>();
    scheduler_->AddTransitionEndListener([&] {
        Note("first")();
        otherScheduler.StartTransition(&other);
    });
    Start(sceneA_);
    for (int i = 0; i < 5; ++i) {
        Tick();
    }
    EXPECT_EQ(TakeEvents(), "first other");
}

TEST_F(TransitionTest, FirstMemberThatEndsCanBeginNextSwitch) {
    TransitionFade& fade = Make<TransitionFade>();
    fade.SetDuration(100);
    UseGroup(TransitionGroup::TOGETHER, {&Make<Transition>(), &fade});
    scheduler_->AddTransitionEndListener([&] {
        Note("end")();
        Start(sceneA_);
    });
    SwitchTo(sceneB_);
    AdvanceAnimators(100);
    EXPECT_EQ(TakeEvents(), "end end") << "the new switch also ends the other member";
    EXPECT_EQ(stage_.GetChildAt(0), &sceneA_);
    scheduler_->AddTransitionEndListener(nullptr);  // removes the listener
    AdvanceAnimators(500);
    EXPECT_TRUE(ShowsOnly(sceneA_));
    EXPECT_EQ(sceneB_.GetParent(), nullptr);
}

TEST_F(TransitionTest, NewSwitchFinishesPlayingSwitch) {
    ShareBoxes();
    UseGroup(TransitionGroup::IN_SEQUENCE, {&Make<Transition>(), &Make<TransitionFade>()});
    SwitchTo(sceneB_);
    AdvanceAnimators(100);
    Start(sceneB_);
    EXPECT_EQ(TakeEvents(), "") << "the layout is shown already";

    Use<TransitionSlide>();
    Start(sceneA_);
    EXPECT_EQ(TakeEvents(), "end");
    EXPECT_TRUE(ShowsOnly(sceneA_));
    EXPECT_EQ(PositionOf(coming_), At(40, 60));
    EXPECT_EQ(AlphaOf(coming_), 1);
    EXPECT_EQ(newBox_.GetVisibility(), UIComponent::VISIBLE);
    LayOut();
    AdvanceAnimators(500);
    EXPECT_EQ(TakeEvents(), "end");
    EXPECT_TRUE(ShowsOnly(sceneA_));
}

TEST_F(TransitionTest, NewSwitchReplacesWaitingSwitch) {
    ShareBoxes();
    Use<Transition>();
    Start(sceneB_);
    SwitchTo(sceneA_);
    EXPECT_EQ(newBox_.GetVisibility(), UIComponent::VISIBLE);
    AdvanceAnimators(500);
    EXPECT_EQ(TakeEvents(), "end");
    EXPECT_TRUE(ShowsOnly(sceneA_));
    EXPECT_EQ(PositionOf(oldBox_), At(10, 10));
}

TEST_F(TransitionTest, SceneThatReturnsInSameFrameCanBeRemoved) {
    Use<Transition>();
    Start(sceneB_);
    Start(sceneA_);
    stage_.RemoveComponent(&sceneA_);
    LayOut();
    EXPECT_EQ(sceneA_.GetParent(), nullptr);
    EXPECT_EQ(stage_.GetChildCount(), 0);
}

TEST_F(TransitionTest, SchedulerAndTransitionCanBeDestroyedDuringSwitch) {
    Transition& slide = Make<TransitionSlide>();
    auto group = std::make_unique<TransitionGroup>();
    group->AddTransition(&slide);
    UseTransition(*group);
    Start(sceneB_);
    scheduler_.reset();
    LayOut();
    AdvanceAnimators(100);
    group.reset();
    AdvanceAnimators(150);
    EXPECT_EQ(PositionOf(coming_), At(-480, 30));  // halfway from (-1000, 0) to (40, 60)

    scheduler_ = std::make_unique<TransitionScheduler>();
    Use<TransitionFade>();
    Start(sceneA_);
    EXPECT_EQ(TakeEvents(), "end") << "of the first switch, which ends at once";
    LayOut();
    AdvanceAnimators(500);
    EXPECT_EQ(TakeEvents(), "end");
    EXPECT_TRUE(ShowsOnly(sceneA_));
    EXPECT_EQ(PositionOf(coming_), At(40, 60));
}

TEST_F(TransitionTest, NewSceneEndsInPlaceWithAnyCurve) {
    Use<TransitionSlide>().SetInterpolator(
        std::make_shared<FunctionInterpolator>([](float) { return 0.0f; }));
    SwitchTo(sceneB_);
    AdvanceAnimators(500);
    EXPECT_EQ(PositionOf(coming_), At(40, 60));
    EXPECT_EQ(PositionOf(newBox_), At(50, 30));
}

TEST_F(TransitionTest, ListenerCanBeginSwitchWhileOldSceneMovesToOverlay) {
    ShareBoxes();
    UseGroup(TransitionGroup::TOGETHER, {&Make<Transition>(), &Make<TransitionSlide>()});
    Start(sceneB_);
    // oldBox_ is attached again when it moves to the overlay. Its listener then begins the switch
    // back, but only the first time.
    oldBox_.AddOnComponentAttachedToWindowCallback(
        [&, first = std::make_shared<bool>(true)](UIComponent*) {
            if (std::exchange(*first, false)) {
                Start(sceneA_);
            }
        });
    LayOut();
    oldBox_.RemoveOnComponentAttachedToWindowCallback(0);  // the listener above
    stage_.RequestLayout();
    LayOut();
    AdvanceAnimators(500);
    RunTasks();
    EXPECT_TRUE(ShowsOnly(sceneA_));
    EXPECT_EQ(PositionOf(sceneA_), At(0, 0));
    EXPECT_EQ(sceneA_.IndexOfChild(&oldBox_), 0);
    EXPECT_EQ(sceneB_.IndexOfChild(&newBox_), 0);
    EXPECT_EQ(oldBox_.GetVisibility(), UIComponent::VISIBLE);
}

/// Like MakeHostOwned, but returns a shared_ptr, so that one array can hold objects of all types.
template <typename T, typename... Arguments>
std::shared_ptr<T> MakeObject(Arguments... arguments) {
    return MakeHostOwned<T>(arguments...);
}

/// When the host releases an object: after a step of the switch, or while a listener of the old
/// shared element is told for the first to the fourth time that it has left the window.
enum Moment {
    AFTER_START,
    AFTER_LAYOUT,
    MIDWAY,
    AFTER_END,
    FIRST_DETACH,
    MOMENTS = FIRST_DETACH + 4
};

/// The objects of a switch between two scenes with a shared element, and weak links to some.
struct HostOwnedSwitch {
    static constexpr int OBJECTS = 9;

    HostOwnedSwitch(Container& root, int ordering) {
        auto newScheduler = MakeObject<TransitionScheduler>();
        auto group = MakeObject<TransitionGroup>();
        auto zoom = MakeObject<TransitionChangeBounds>(SlideType::FROM_TOP);
        auto fade = MakeObject<TransitionFade>();
        auto newStage = MakeObject<Container>();
        auto oldScene = MakeObject<Container>();
        auto newScene = MakeObject<Container>();
        auto newBox = MakeObject<UIComponent>();
        auto oldBox = MakeObject<UIComponent>();
        root.AddComponent(newStage.get());
        newStage->AddComponent(oldScene.get());
        for (const auto& [parent, child] :
             {std::pair(oldScene.get(), oldBox.get()), {newScene.get(), newBox.get()}}) {
            child->SetId(1);
            child->SetTransitionSymbol("shared");
            parent->AddComponent(child);
        }
        group->AddTransition(zoom.get());
        group->AddTransition(fade.get());
        group->SetOrdering(ordering);
        newScheduler->SetTransition(group.get());
        scene = TransitionScene(newStage.get(), newScene.get());
        scheduler = newScheduler.get();
        stage = newStage.get();
        oldElement = oldBox.get();
        newElement = newBox.get();
        objects = {newScheduler, group, zoom, fade, newStage, oldScene, newScene, newBox, oldBox};
    }

    TransitionScene scene{nullptr, nullptr};
    SharedDataPointer<TransitionScheduler> scheduler;
    ContainerLink stage;
    SharedDataPointer<UIComponent> oldElement;
    SharedDataPointer<UIComponent> newElement;
    std::array<std::shared_ptr<void>, OBJECTS> objects;  // set one to null to release it
};

TEST_F(TransitionTest, HostCanReleaseEachObjectAtAnyMoment) {
    for (int moment = AFTER_START; moment < MOMENTS; ++moment) {
        for (int released = 0; released < HostOwnedSwitch::OBJECTS; ++released) {
            const int ordering = (moment + released) % 2;  // both orderings take turns
            HostOwnedSwitch all(root_, ordering);
            const auto releaseIfDue = [&](int now) {
                if (now == moment) {
                    all.objects[released] = nullptr;
                }
            };
            int detach = FIRST_DETACH;
            const long key = all.oldElement->AddOnComponentDetachedFromWindowCallback(
                [&](UIComponent*) { releaseIfDue(detach++); });

            // Play the switch, and release the object meanwhile.
            all.scheduler->StartTransition(&all.scene);
            releaseIfDue(AFTER_START);
            LayOut();
            releaseIfDue(AFTER_LAYOUT);
            AdvanceAnimators(250);
            releaseIfDue(MIDWAY);
            AdvanceAnimators(500);
            releaseIfDue(AFTER_END);
            AdvanceAnimators(500);
            RunTasks();

            // The remaining objects must be as after any other switch.
            const std::string trace =
                "object " + std::to_string(released) + " at moment " + std::to_string(moment);
            EXPECT_TRUE(!all.newElement || all.newElement->GetVisibility() == UIComponent::VISIBLE)
                << trace;
            EXPECT_TRUE(!all.stage || all.stage->GetChildCount() <= 1) << trace;
            if (all.oldElement) {
                all.oldElement->RemoveOnComponentDetachedFromWindowCallback(key);
            }
        }
    }
}

// The scheduler. ----------------------------------------------------------------------------------

TEST_F(TransitionTest, NewRootShowsFirstChildOfOldRootDuringSwitch) {
    Container& newRoot = Add<Container>(root_, {0, 0, 80, 80});
    newRoot.AddComponent(&sceneB_);
    UIComponent& second = AddBox(stage_, 7, {0, 0, 1, 1});
    LayOut();
    Use<Transition>();
    scheduler_->StartNewRootTransition(&stage_, &newRoot);
    // The switch waits for a layout of the new root, but does not request one.
    EXPECT_FALSE(root_.NeedLayout());
    newRoot.RequestLayout();
    LayOut();
    EXPECT_TRUE(sceneA_.IsDescendantOf(&newRoot));
    EXPECT_EQ(second.GetParent(), &stage_);
    AdvanceAnimators(250);
    EXPECT_EQ(PositionOf(newBox_), halfway_);
    AdvanceAnimators(250);
    EXPECT_EQ(TakeEvents(), "end");
    EXPECT_EQ(sceneA_.GetParent(), &stage_);
    EXPECT_EQ(newRoot.GetChildCount(), 1u);
    // The switch has moved the other child of the old root too, though nobody sees that.
    EXPECT_EQ(PositionOf(second), At(0, 0));
}

TEST_F(TransitionTest, OldSceneCanBeMissingOrPlainComponent) {
    stage_.RemoveComponent(&sceneA_);
    Use<Transition>();
    SwitchTo(sceneB_);
    AdvanceAnimators(500);
    EXPECT_TRUE(ShowsOnly(sceneB_));

    stage_.RemoveComponent(&sceneB_);
    UIComponent& plain = AddBox(stage_, 7, {3, 4, 5, 5});
    LayOut();
    SwitchTo(sceneA_);
    EXPECT_TRUE(plain.IsDescendantOf(&stage_));
    AdvanceAnimators(500);
    EXPECT_EQ(TakeEvents(), "end end");
    EXPECT_TRUE(ShowsOnly(sceneA_));
    EXPECT_EQ(PositionOf(plain), At(3, 4));
}

TEST_F(TransitionTest, WithoutTransitionNewSceneIsShownAtOnce) {
    scheduler_->AddTransitionEndListener(Note("end"));
    EXPECT_TRUE(Has(CaptureLog([&] { SwitchTo(sceneB_); }), "OnPreDraw transition is empty"));
    EXPECT_TRUE(ShowsOnly(sceneB_));
    EXPECT_EQ(TakeEvents(), "");
}

TEST_F(TransitionTest, AnySchedulerCanShowEarlierSceneAgain) {
    for (Container* scene : {&sceneB_, &sceneA_, &sceneB_}) {
        scheduler_ = std::make_unique<TransitionScheduler>();
        Use<TransitionFade>();
        SwitchTo(*scene);
        AdvanceAnimators(500);
        EXPECT_EQ(TakeEvents(), "end");
        EXPECT_TRUE(ShowsOnly(*scene));
    }
}

TEST_F(TransitionTest, NewSceneIsTakenFromItsParent) {
    Container& shelf = Add<Container>(root_, {0, 0, 1, 1});
    shelf.AddComponent(&sceneB_);
    Use<TransitionFade>();
    SwitchTo(sceneB_);
    EXPECT_EQ(shelf.GetChildCount(), 0u);
    AdvanceAnimators(500);
    EXPECT_TRUE(ShowsOnly(sceneB_));
}

TEST_F(TransitionTest, StageCannotShowItsOwnParent) {
    Use<TransitionFade>();
    Start(root_);
    EXPECT_TRUE(ShowsOnly(sceneA_));
    EXPECT_EQ(stage_.GetParent(), &root_);
}

TEST_F(TransitionTest, SiblingStagesCanSwitchInSameFrame) {
    Container& header = Add<Container>(root_, {0, 0, 80, 20});
    AddBox(header, 30, {0, 0, 80, 20});
    Container& title = Make<Container>();
    UIComponent& word = AddBox(title, 31, {10, 0, 10, 10});
    LayOut();
    Use<Transition>();
    Start(sceneB_);
    TransitionScheduler other;
    TransitionSlide& slide = Make<TransitionSlide>();
    other.SetTransition(&slide);
    other.AddTransitionEndListener(Note("header"));
    TransitionScene scene(&header, &title);
    other.StartTransition(&scene);
    LayOut();
    AdvanceAnimators(250);
    EXPECT_EQ(PositionOf(newBox_), halfway_);
    EXPECT_EQ(PositionOf(word), At(-495, 0));  // halfway from -1000 to 10
    AdvanceAnimators(250);
    EXPECT_EQ(TakeEvents(), "end header");
    EXPECT_TRUE(ShowsOnly(sceneB_));
    EXPECT_EQ(header.GetChildCount(), 1u);
}

TEST_F(TransitionTest, ComponentsMovedDuringSwitchKeepNewPositions) {
    leaving_.SetTranslationX(2);
    Use<Transition>();
    SwitchTo(sceneB_);
    AdvanceAnimators(250);
    leaving_.SetPosition({30, 50});
    coming_.SetPosition({1, 2});
    oldBox_.SetPosition({7, 7});  // the switch moves newBox_ in its place
    AdvanceAnimators(250);
    EXPECT_EQ(PositionOf(leaving_), At(32, 50));
    EXPECT_EQ(PositionOf(coming_), At(1, 2));
    EXPECT_EQ(PositionOf(oldBox_), At(7, 7));
}

TEST_F(TransitionTest, NestedStageIsInPlaceAfterBothSwitches) {
    Container& inner = AddBox<Container>(sceneB_, 40, {0, 0, 40, 40});
    Container& first = AddBox<Container>(inner, 41, {0, 0, 40, 40});
    Container& second = Make<Container>();
    UIComponent& box = AddBox(second, 42, {10, 10, 10, 10});
    Use<Transition>();
    Start(sceneB_);
    TransitionScene scene(&inner, &second);
    scheduler_->StartTransition(&scene);  // both wait for the same layout
    LayOut();
    AdvanceAnimators(250);
    // Midway, the inner stage switches back to its first scene.
    scene = TransitionScene(&inner, &first);
    scheduler_->StartTransition(&scene);
    LayOut();
    AdvanceAnimators(500);
    EXPECT_TRUE(ShowsOnly(sceneB_));
    EXPECT_EQ(PositionOf(inner), At(0, 0));
    EXPECT_EQ(inner.GetChildAt(0), &first);
    EXPECT_EQ(PositionOf(box), At(10, 10));
}

// Rows that animate their own children. -----------------------------------------------------------

/// Each scene has a row with two cards and a picture. The pictures are a shared element. A row
/// animates the children that are added, removed or moved.
class TransitionOfRowsTest : public TransitionTest {
protected:
    struct Row : UIDirectionalLayout {
        UIComponentTransition transition;
        UIComponent cards[2];
        UIComponent picture;
    };

    /// Sets the row's transition before the row has children, as an application does that creates a
    /// scene just before it is shown.
    Row& AddRow(Container& scene) {
        Row& row = Add<Row>(scene, {0, 0, 80, 20});
        row.SetOrientation(UILayoutManager::HORIZONTAL);
        row.SetComponentTransition(&row.transition);
        row.picture.SetTransitionSymbol("picture");
        for (UIComponent* child : {&row.cards[0], &row.cards[1], &row.picture}) {
            child->SetWidth(20);
            child->SetHeight(20);
            row.AddComponent(child);
        }
        return row;
    }

    static void ExpectAtRest(const Row& row, const char* what) {
        for (size_t i = 0; i < row.GetChildCount(); ++i) {
            const UIComponent& child = *row.GetChildAt(i);
            EXPECT_EQ(PositionOf(child), At(20 * static_cast<int>(i), 0)) << what << i;
            EXPECT_EQ(AlphaOf(child), 1) << what << i;
            EXPECT_EQ(child.GetScaleX(), 1) << what << i;
            EXPECT_EQ(child.GetVisibility(), UIComponent::VISIBLE) << what << i;
        }
    }

    /// Finishes the running animations, and then those that have begun at their end.
    void FinishAnimations() {
        AdvanceAnimators(700);
        AdvanceAnimators(700);
    }

    Row& oldRow_ = AddRow(sceneA_);
    Row& newRow_ = AddRow(sceneB_);
};

TEST_F(TransitionOfRowsTest, SwitchEndsAnimationsOfCards) {
    const auto add = [&] { oldRow_.AddComponent(&oldRow_.cards[0], 0); };
    const auto remove = [&] { oldRow_.RemoveComponent(&oldRow_.cards[0]); };
    const struct {
        const char* name;
        std::function<void()> before, change;
    } changes[] = {
        {"added ", remove, add},
        {"removed ", add, remove},
        {"switched twice in one frame ", add, [&] { Start(sceneB_), Start(sceneA_); }},
    };
    Transition* const transitions[] = {&Make<Transition>(), &Make<TransitionFade>(),
                                       &Make<TransitionChangeBounds>(SlideType::FROM_LEFT)};
    for (Transition* transition : transitions) {
        UseTransition(*transition);
        for (const auto& [name, before, change] : changes) {
            for (const int ms : {0, 100, 350}) {  // age of the animation when the switch begins
                before();
                LayOut();
                FinishAnimations();
                change();
                LayOut();
                AdvanceAnimators(ms);
                SwitchTo(sceneB_);
                FinishAnimations();
                ExpectAtRest(newRow_, name);
                SwitchTo(sceneA_);
                FinishAnimations();
                ExpectAtRest(oldRow_, name);
            }
        }
    }
}

TEST_F(TransitionOfRowsTest, CardsKeepValuesSetDuringSwitch) {
    Transition* const transitions[] = {&Make<TransitionSlide>(), &Make<TransitionFade>()};
    for (Transition* transition : transitions) {
        newRow_.cards[1].SetTranslationY(0);
        newRow_.cards[1].SetAlpha(1);
        UseTransition(*transition);
        SwitchTo(sceneB_);
        AdvanceAnimators(240);
        newRow_.cards[0].SetWidth(30);  // moves the other children of the row
        newRow_.cards[1].SetTranslationY(-5);
        newRow_.cards[1].SetAlpha(0.3f);
        LayOut();
        FinishAnimations();
        // In the row, the first card is 30 wide now, and the second 20.
        EXPECT_EQ(PositionOf(newRow_.cards[1]), At(30, -5));
        EXPECT_EQ(AlphaOf(newRow_.cards[1]), 0.3f);
        EXPECT_EQ(PositionOf(newRow_.picture), At(50, 0));
        newRow_.cards[0].SetWidth(20);
        SwitchTo(sceneA_);
        FinishAnimations();
    }
}

TEST_F(TransitionOfRowsTest, CardRemovedDuringSwitchIsWholeWhenAddedAgain) {
    Transition* const transitions[] = {
        &Make<TransitionFade>(), &Make<Transition>(),
        &UseGroup(TransitionGroup::IN_SEQUENCE, {&Make<Transition>(), &Make<TransitionFade>()})};
    for (Transition* transition : transitions) {
        UseTransition(*transition);
        for (const bool animatesRemoval : {true, false}) {
            for (Row* row : {&oldRow_, &newRow_}) {  // the row that loses a card
                SwitchTo(sceneB_);
                AdvanceAnimators(100);
                row->SetComponentTransition(animatesRemoval ? &row->transition : nullptr);
                UIComponent& card = row->cards[0];
                row->RemoveComponent(&card);
                LayOut();
                AdvanceAnimators(100);
                if (!animatesRemoval) {  // the card is free at once
                    root_.AddComponent(&card);
                    LayOut();
                    EXPECT_EQ(AlphaOf(card), 1);
                    EXPECT_EQ(PositionOf(card), At(0, 0));
                    root_.RemoveComponent(&card);
                }
                FinishAnimations();
                row->AddComponent(&card, 0);
                LayOut();
                FinishAnimations();
                SwitchTo(sceneA_);
                FinishAnimations();
                ExpectAtRest(oldRow_, "old ");
                ExpectAtRest(newRow_, "new ");
            }
        }
    }
}

/// A stage that shows the list, and another page for it.
class TransitionOfListTest : public ListFixture {
protected:
    TransitionOfListTest() {
        root_.RemoveComponent(&list_);
        stage_.AddComponent(&list_);
    }

    /// Begins a switch, and draws its first frame.
    void SwitchTo(Container& page, Transition& transition) {
        scheduler_.SetTransition(&transition);
        TransitionScene scene(&stage_, &page);
        scheduler_.StartTransition(&scene);
        Draw();
    }

    /// Makes the item and a new box on the other page a shared element. The item gets red, the box
    /// blue.
    UIComponent& Share(UIComponent& item) {
        UIComponent& box = Add<UIComponent>(page_, {50, 50, 40, 40});
        Paint(box, SK_ColorBLUE);
        Paint(item, SK_ColorRED);
        box.SetTransitionSymbol("item");
        item.SetTransitionSymbol("item");
        return box;
    }

    Container& stage_ = Add<Container>(root_, {0, 0, 100, 100});
    Container& page_ = Make<Container>();
    TransitionScheduler scheduler_;
};

TEST_F(TransitionOfListTest, ItemsChangedDuringFadeAreWholeAtEnd) {
    UIDefaultItemAnimation animation;
    list_.SetItemAnimation(&animation);
    Show(50);
    TransitionFade& fade = Make<TransitionFade>();
    for (const int ms : {0, 100, 300}) {
        for (Container* page : {&page_, static_cast<Container*>(&list_)}) {
            SwitchTo(*page, fade);
            AdvanceAnimators(ms);
            provider_.Change(1);
            provider_.Remove(2);
            provider_.Insert(3);
            Draw();
            AdvanceAnimators(100);
            provider_.Change(1);
            RunUntilIdle();
        }
        ExpectAtRest();
        ExpectRightData();
    }
}

TEST_F(TransitionOfListTest, SharedItemKeepsItsPlaceInList) {
    Show(50);
    const std::string shown = ShownItems();
    UIComponent& item = View(1);
    Share(item);
    Transition& move = Make<Transition>();
    for (Container* page : {&page_, static_cast<Container*>(&list_)}) {
        SwitchTo(*page, move);
        EXPECT_EQ(ShownItems(), shown);
        EXPECT_EQ(item.GetHeight(), 20);
        AdvanceAnimators(250);
        // Halfway between (0, 20) and (50, 50), the shared element covers this pixel.
        EXPECT_EQ(received.At(40, 40), page == &page_ ? SK_ColorRED : SK_ColorBLUE);
        AdvanceAnimators(250);
    }
    EXPECT_EQ(ShownItems(), shown);
    ExpectRightData();
    ExpectAtRest();
}

TEST_F(TransitionOfListTest, SharedElementEndsAtFinalPositionOfItsRow) {
    UIDefaultItemAnimation animation;
    list_.SetItemAnimation(&animation);
    Show(50);
    const UIComponent& box = Share(View(3));
    Transition& move = Make<Transition>();
    const std::function<void()> changes[] = {[&] { provider_.Remove(0); },
                                             [&] { provider_.Insert(0, /*count=*/3); }};
    for (const auto& change : changes) {
        SwitchTo(page_, move);
        RunUntilIdle();
        change();
        SwitchTo(list_, move);
        AdvanceAnimators(499);
        EXPECT_NEAR(PositionOf(box).y, View(3).GetTop(), 1);
        RunUntilIdle();
    }
    ExpectAtRest();
}

}  // namespace
}  // namespace KIVO::QOR
