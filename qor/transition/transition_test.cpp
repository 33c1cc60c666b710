#include "qor/transition/transition.h"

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

/// As they are shown.
float AlphaOf(const UIComponent& component) {
    return component.GetLayerGroup().GetAlpha();
}
Vector2<float> ScaleOf(const UIComponent& component) {
    return {component.GetLayerGroup().GetScaleX(), component.GetLayerGroup().GetScaleY()};
}

bool Has(const std::string& log, const char* text) {
    return log.find(text) != std::string::npos;
}

/// A stage that shows scene A. Both layouts have the id 1, and a box with the id 2; `leaving_` and
/// `coming_` are in one scene only. A run takes 500 ms.
class TransitionTest : public AnimationFixture {
protected:
    TransitionTest() {
        b_.SetId(1);
        b_.SetWidth(80);
        b_.SetHeight(80);
        Draw();
    }

    template <typename T = UIComponent>
    T& Box(Container& parent, int id, const RectT<int>& frame) {
        T& box = Add<T>(parent, frame);
        box.SetId(id);
        return box;
    }

    template <typename T, typename... Arguments>
    T& Use(Arguments... arguments) {
        return Listen(Make<T>(arguments...));
    }

    template <typename T>
    T& Listen(T& transition) {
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
        return Listen(group);
    }

    void Start(Container& layout) {
        TransitionScene scene(&stage_, &layout);
        scheduler_->StartTransition(&scene);
    }

    void SwitchTo(Container& layout) {
        Start(layout);
        LayOut();
    }

    void ShareBoxes() {
        oldBox_.SetTransitionSymbol("box");
        newBox_.SetTransitionSymbol("box");
    }

    /// During a switch.
    const UILayerGroup* OverlayLayers() {
        return &static_cast<Container*>(stage_.GetChildAt(1))->GetContentLayerGroup();
    }

    bool ShowsOnly(const Container& layout) {
        return stage_.GetChildCount() == 1 && stage_.GetChildAt(0) == &layout;
    }

    Container& stage_ = Add<Container>(root_, {10, 20, 80, 80});
    Container& a_ = Box<Container>(stage_, 1, {0, 0, 80, 80});
    Container& b_ = Make<Container>();
    UIComponent& oldBox_ = Box(a_, 2, {10, 10, 10, 10});
    UIComponent& leaving_ = Box(a_, 3, {20, 40, 10, 10});
    UIComponent& newBox_ = Box(b_, 2, {50, 30, 20, 30});
    UIComponent& coming_ = Box(b_, 4, {40, 60, 10, 10});
    std::unique_ptr<TransitionScheduler> scheduler_ = std::make_unique<TransitionScheduler>();
};

// The effects. ------------------------------------------------------------------------------------

TEST_F(TransitionTest, EachEffectMovesItsWayAndRestoresTheOldTreeThereAndBack) {
    const struct {
        Transition& transition;
        At leaving, coming;
    } cases[] = {
        {Make<Transition>(), {510, 20}, {-480, 30}},
        {Make<TransitionRotation>(), {510, 20}, {-480, 30}},
        {Make<TransitionSlide>(), {510, 20}, {-480, 30}},
        {Make<TransitionSlide>(SlideType::FROM_RIGHT), {-490, 20}, {520, 30}},
        {Make<TransitionSlide>(SlideType::FROM_TOP), {10, 520}, {20, -470}},
        {Make<TransitionChangeBounds>(SlideType::FROM_BOTTOM), {10, -480}, {20, 530}},
        {Make<TransitionChangeBounds>(static_cast<SlideType>(7)), {10, 20}, {20, 30}},
    };
    for (const auto& [transition, leaving, coming] : cases) {
        Listen(transition);
        SwitchTo(b_);
        EXPECT_EQ(stage_.GetChildCount(), 2u);
        EXPECT_EQ(a_.GetParent(), stage_.GetChildAt(1));
        AdvanceAnimators(250);
        EXPECT_EQ(PositionOf(leaving_), leaving);
        EXPECT_EQ(PositionOf(coming_), coming);
        EXPECT_EQ(PositionOf(newBox_), At(30, 20));
        EXPECT_EQ(PositionOf(a_), At(1000, 0));
        EXPECT_EQ(TakeEvents(), "");
        AdvanceAnimators(250);
        EXPECT_EQ(TakeEvents(), "end");
        EXPECT_TRUE(ShowsOnly(b_));
        EXPECT_EQ(PositionOf(a_), At(0, 0));
        EXPECT_EQ(PositionOf(leaving_), At(20, 40));

        SwitchTo(a_);
        AdvanceAnimators(500);
        EXPECT_EQ(TakeEvents(), "end");
        EXPECT_TRUE(ShowsOnly(a_));
        EXPECT_EQ(PositionOf(coming_), At(40, 60));
    }
    EXPECT_EQ(coming_.GetRotation(), 180);
}

TEST_F(TransitionTest, TheLaterOfCurveTypeAndCurveHolds) {
    Transition& transition = Use<Transition>();
    transition.SetDuration(100.9f);
    transition.SetTransitionCurveType(InterpolatorFactory::ACCELERATE);
    transition.SetInterpolator(std::make_shared<FunctionInterpolator>([](float) { return 0.75f; }));
    transition.SetTransitionCurveType(-1);
    SwitchTo(b_);
    AdvanceAnimators(50);
    EXPECT_EQ(PositionOf(newBox_), At(40, 25));

    transition.SetTransitionCurveType(InterpolatorFactory::ACCELERATE);
    transition.SetInterpolator(nullptr);
    AdvanceAnimators(50);
    SwitchTo(a_);
    AdvanceAnimators(50);
    EXPECT_EQ(PositionOf(oldBox_), At(40, 25));  // a quarter of the way
}

TEST_F(TransitionTest, ComponentsWithoutIdGoAlongWithTheirScene) {
    for (UIComponent* box : {&oldBox_, &leaving_, &newBox_, &coming_}) {
        box->SetId(-1);
    }
    b_.SetId(5);
    Use<TransitionSlide>(SlideType::FROM_RIGHT);
    SwitchTo(b_);
    for (int i = 0; i < 10; ++i) {
        EXPECT_EQ(PositionOf(oldBox_), At(10, 10));
        EXPECT_EQ(PositionOf(leaving_), At(20, 40));
        EXPECT_EQ(PositionOf(newBox_), At(50, 30));
        EXPECT_EQ(PositionOf(coming_), At(40, 60));
        EXPECT_EQ(PositionOf(b_), At(1000 - 100 * i, 0));
        AdvanceAnimators(50);
    }
    EXPECT_EQ(PositionOf(b_), At(0, 0));
}

TEST_F(TransitionTest, InScenesWithoutAnyIdTheLastMovesAndEachEndsInItsOwnPlace) {
    for (UIComponent* box :
         std::initializer_list<UIComponent*>{&a_, &b_, &oldBox_, &leaving_, &newBox_, &coming_}) {
        box->SetId(-1);
    }
    Use<Transition>();
    SwitchTo(b_);
    UIComponent& late = Box(a_, 9, {5, 6, 1, 1});
    AdvanceAnimators(250);
    EXPECT_EQ(PositionOf(newBox_), At(50, 30));
    EXPECT_EQ(PositionOf(coming_), At(20, 30));
    AdvanceAnimators(250);
    EXPECT_EQ(PositionOf(newBox_), At(50, 30));
    EXPECT_EQ(PositionOf(coming_), At(40, 60));
    EXPECT_EQ(PositionOf(oldBox_), At(10, 10));
    EXPECT_EQ(PositionOf(leaving_), At(20, 40));
    EXPECT_EQ(PositionOf(late), At(5, 6));
}

TEST_F(TransitionTest, ASharedComponentTravelsOverBothTreesWhileItsTwinIsHidden) {
    ShareBoxes();
    Paint(oldBox_, SK_ColorRED);
    Paint(newBox_, SK_ColorBLUE);
    Transition* const effects[] = {&Make<Transition>(), &Make<TransitionRotation>(0.0f),
                                   &Make<TransitionSlide>()};
    for (Transition* effect : effects) {
        Listen(*effect);
        SwitchTo(b_);
        AdvanceAnimators(250);
        EXPECT_EQ(PositionOf(oldBox_), At(30, 20));
        EXPECT_EQ(host.At(45, 45), SK_ColorRED);
        EXPECT_EQ(host.At(65, 55), SK_ColorWHITE);
        AdvanceAnimators(250);
        EXPECT_EQ(host.At(45, 45), SK_ColorWHITE);
        EXPECT_EQ(host.At(65, 55), SK_ColorBLUE);
        EXPECT_EQ(a_.IndexOfChild(&oldBox_), 0);
        EXPECT_EQ(PositionOf(oldBox_), At(10, 10));
        SwitchTo(a_);
        AdvanceAnimators(500);
        EXPECT_EQ(host.At(25, 35), SK_ColorRED);
    }
}

TEST_F(TransitionTest, DeepSharedComponentsReturnWithTheirIndexAndMargins) {
    Container& shelf = Box<Container>(a_, 5, {0, 0, 50, 50});
    UIComponent* shared[2];
    for (const int i : {0, 1}) {
        shared[i] = &Box(shelf, 10 + i, {0, 0, 5, 5});
        shared[i]->SetTransitionSymbol(std::to_string(i));
        Box(b_, 10 + i, {0, 0, 5, 5}).SetTransitionSymbol(std::to_string(i));
    }
    Box(shelf, 6, {0, 0, 5, 5});
    UIMarginLayoutConfig config(5, 5);
    config.SetMargins(7, 0, 0, 0);
    shared[1]->SetLayoutConfig(&config);
    LayOut();

    Use<Transition>();
    SwitchTo(b_);
    EXPECT_EQ(shared[1]->GetLayerGroup().GetParent(), OverlayLayers());
    AdvanceAnimators(500);
    EXPECT_EQ(shelf.GetChildCount(), 3u);
    EXPECT_EQ(shelf.GetChildAt(0), shared[0]);
    EXPECT_EQ(shelf.GetChildAt(1), shared[1]);
    const auto* kept = QorDynamicCast<UIMarginLayoutConfig>(shared[1]->GetLayoutConfig());
    ASSERT_NE(kept, nullptr);
    EXPECT_EQ(kept->GetMargins().left, 7);
}

TEST_F(TransitionTest, ASharedElementGoesFromWhereItIsSeenToWhereItWillBe) {
    Container& shelf = Add<Container>(a_, {20, 30, 50, 50});
    Container& card = Add<Container>(b_, {40, 0, 40, 40});
    card.SetPadding(5, 5, 0, 0);
    UIComponent& shelved = Box(shelf, 11, {10, 10, 10, 10});
    UIComponent& carded = Box(card, 12, {5, 5, 10, 10});  // the ids mean nothing here
    shelved.SetTransitionSymbol("box");
    carded.SetTransitionSymbol("box");
    LayOut();
    Use<Transition>();
    SwitchTo(b_);
    EXPECT_EQ(PositionOf(shelved), At(30, 40));
    AdvanceAnimators(250);
    EXPECT_EQ(PositionOf(shelved), At(40, 25));
    AdvanceAnimators(250);
    EXPECT_EQ(PositionOf(shelved), At(10, 10));
    EXPECT_EQ(shelved.GetParent(), &shelf);
}

TEST_F(TransitionTest, ChangeBoundsGrowsTheOldOneIntoTheNewAndGivesItItsScaleBack) {
    ShareBoxes();
    Paint(oldBox_, SK_ColorRED);
    Use<TransitionChangeBounds>(SlideType::FROM_LEFT);
    SwitchTo(b_);
    AdvanceAnimators(250);
    // From 10 x 10 at (10, 10) to 20 x 30 at (50, 30), in the stage.
    EXPECT_EQ(ScaleOf(oldBox_), Vector2(1.5f, 2.0f));
    EXPECT_EQ(host.At(41, 41), SK_ColorRED);
    EXPECT_EQ(host.At(53, 58), SK_ColorRED);
    EXPECT_EQ(host.At(38, 41), SK_ColorWHITE);
    EXPECT_EQ(host.At(41, 62), SK_ColorWHITE);
    AdvanceAnimators(250);
    EXPECT_EQ(ScaleOf(oldBox_), Vector2(1.0f, 1.0f));

    // Without a size it counts as large as the new one's parent, and without that it keeps its own.
    newBox_.SetWidth(0);
    newBox_.SetHeight(0);
    a_.SetHeight(0);
    LayOut();
    SwitchTo(a_);
    AdvanceAnimators(250);
    EXPECT_EQ(ScaleOf(newBox_), Vector2((1 + 10.0f / 80) / 2, 1.0f));
}

TEST_F(TransitionTest, ChangeBoundsScalesComponentsWithPaddingToTheirWholeSize) {
    ShareBoxes();
    oldBox_.SetPadding(1, 2, 3, 4);
    newBox_.SetPadding(5, 5, 5, 5);
    Use<TransitionChangeBounds>(SlideType::FROM_LEFT);
    SwitchTo(b_);
    AdvanceAnimators(250);
    // Halfway from 10 x 10 to 20 x 30.
    EXPECT_EQ(ScaleOf(oldBox_), Vector2(1.5f, 2.0f));
}

TEST_F(TransitionTest, AFadeIgnoresCurvesAndGivesEachComponentItsAlphaBack) {
    leaving_.SetAlpha(0.8f);
    oldBox_.SetAlpha(0.6f);
    coming_.SetAlpha(0.5f);
    TransitionFade& fade = Make<TransitionFade>();
    fade.SetTransitionCurveType(InterpolatorFactory::ACCELERATE);
    UseGroup(TransitionGroup::TOGETHER, {&fade}).PrecludeElement(2, true);
    SwitchTo(b_);
    EXPECT_EQ(stage_.GetChildCount(), 2u);
    EXPECT_EQ(AlphaOf(coming_), 0);
    AdvanceAnimators(250);
    EXPECT_FLOAT_EQ(AlphaOf(leaving_), 0.4f);
    EXPECT_FLOAT_EQ(AlphaOf(coming_), 0.25f);
    EXPECT_FLOAT_EQ(AlphaOf(oldBox_), 0.6f);
    EXPECT_EQ(PositionOf(a_), At(0, 0));
    AdvanceAnimators(250);
    EXPECT_TRUE(ShowsOnly(b_));
    EXPECT_FLOAT_EQ(AlphaOf(leaving_), 0.8f);
    EXPECT_FLOAT_EQ(AlphaOf(oldBox_), 0.6f);
    EXPECT_FLOAT_EQ(AlphaOf(coming_), 0.5f);
}

// What is seen. -----------------------------------------------------------------------------------

TEST_F(TransitionTest, InAColumnTheOldTreeIsLaidOverTheNewOneToo) {
    auto& column = Add<UIDirectionalLayout>(root_, {10, 20, 80, 80});
    root_.RemoveComponent(&stage_);
    stage_.RemoveComponent(&a_);
    column.AddComponent(&a_);
    ShareBoxes();
    Paint(oldBox_, SK_ColorRED);
    Paint(leaving_, SK_ColorGREEN);
    Draw();
    const std::vector<uint32_t> before = host.pixels;
    Use<TransitionFade>();
    for (Transition* effect : {scheduler_->GetTransition(), &Make<Transition>()}) {
        a_.SetId(effect == scheduler_->GetTransition() ? 1 : 8);
        Listen(*effect);
        TransitionScene there(&column, &b_);
        scheduler_->StartTransition(&there);
        for (int frame = 0; frame < 3; ++frame) {
            Tick(std::chrono::milliseconds(0));
            FinishDrawing();
            EXPECT_TRUE(host.pixels == before) << frame;
        }
        AdvanceAnimators(250);
        const At midway = PositionOf(a_);
        column.RequestLayout();
        LayOut();
        EXPECT_EQ(PositionOf(a_), midway);
        AdvanceAnimators(250);
        TransitionScene back(&column, &a_);
        scheduler_->StartTransition(&back);
        LayOut();
        AdvanceAnimators(500);
    }
}

TEST_F(TransitionTest, NeitherTreeTakesRoomFromTheOther) {
    stage_.RemoveComponent(&a_);
    Use<Transition>();
    ShareBoxes();
    const struct {
        Container& stage;
        int stageHeight;
        float weight;
        int heightOfA, heightOfB;
    } cases[] = {{Make<UIDirectionalLayout>(), MATCH_CONTENT, 0, 50, 30},
                 {Make<UIDirectionalLayout>(), 70, 1, 70, 70},
                 {Make<Container>(), MATCH_CONTENT, 0, 50, 30}};
    for (const auto& [stage, stageHeight, weight, heightOfA, heightOfB] : cases) {
        const UILayoutConfig size(80, stageHeight);
        stage.SetLayoutConfig(&size);
        stage.AddComponent(&a_);
        root_.AddComponent(&stage);
        for (const auto& [scene, height] : {std::pair(&a_, heightOfA), {&b_, heightOfB}}) {
            UIDirectionalLayoutConfig config(80, weight > 0 ? 0 : height);
            config.weight = weight;
            scene->SetLayoutConfig(&config);
        }
        LayOut();
        for (const auto& [scene, height] : {std::pair(&b_, heightOfB), {&a_, heightOfA}}) {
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
        stage.RemoveComponent(&a_);
    }
}

TEST_F(TransitionTest, TheOldSceneMayBeResizedMeanwhile) {
    Use<Transition>();
    stage_.RemoveComponent(&a_);
    for (Container* stage : {&stage_, static_cast<Container*>(&Make<UIDirectionalLayout>())}) {
        UIDirectionalLayoutConfig config(80, 80);
        config.SetMargins(0, 0, 3, 0);
        a_.SetLayoutConfig(&config);
        stage->AddComponent(&a_);
        if (stage != &stage_) {
            root_.AddComponent(stage);
        }
        LayOut();
        TransitionScene scene(stage, &b_);
        scheduler_->StartTransition(&scene);
        LayOut();
        AdvanceAnimators(250);
        a_.SetWidth(40);
        AdvanceAnimators(250);
        EXPECT_EQ(At(a_.GetLeft(), a_.GetTop()), At(0, 0));
        EXPECT_EQ(PositionOf(a_), At(0, 0));
        EXPECT_EQ(a_.GetLayoutConfig()->width, 40);
        const auto* kept = QorDynamicCast<UIMarginLayoutConfig>(a_.GetLayoutConfig());
        EXPECT_EQ(kept != nullptr ? kept->GetMargins().right : 0, stage == &stage_ ? 0 : 3);
        stage->RemoveComponent(&b_);
    }
}

TEST_F(TransitionTest, ASharedElementKeepsItsPlaceAmongItsSiblings) {
    auto& column = Box<UIDirectionalLayout>(a_, -1, {0, 0, 50, 50});
    UIComponent& shared = Box(column, 10, {0, 0, 10, 20});
    UIComponent& below = Box(column, -1, {0, 0, 10, 10});
    shared.SetTransitionSymbol("shared");
    coming_.SetTransitionSymbol("shared");
    LayOut();
    Use<Transition>().PrecludeElement(-1, true);
    SwitchTo(b_);
    for (const int ms : {0, 250, 250}) {
        EXPECT_EQ(PositionOf(below), At(0, 20));
        AdvanceAnimators(ms);
    }
    EXPECT_TRUE(ShowsOnly(b_));
    EXPECT_EQ(column.GetChildCount(), 2u);
    EXPECT_EQ(column.GetChildAt(0), &shared);
    EXPECT_EQ(PositionOf(below), At(0, 20));
}

TEST_F(TransitionTest, TheFirstFramesAreTheLastOfTheOldScene) {
    b_.SetId(9);
    ShareBoxes();
    Paint(oldBox_, SK_ColorRED);
    Paint(leaving_, SK_ColorGREEN);
    Paint(newBox_, SK_ColorBLUE);
    Paint(coming_, SK_ColorBLACK);
    Draw();
    const std::vector<uint32_t> before = host.pixels;
    Transition* const effects[] = {&Make<Transition>(), &Make<TransitionRotation>(90.0f),
                                   &Make<TransitionSlide>(SlideType::FROM_TOP),
                                   &Make<TransitionChangeBounds>(SlideType::FROM_LEFT),
                                   &Make<TransitionFade>()};
    for (Transition* effect : effects) {
        Listen(*effect);
        Start(b_);
        for (int frame = 0; frame < 3; ++frame) {
            Tick(std::chrono::milliseconds(0));
            FinishDrawing();
            EXPECT_TRUE(host.pixels == before) << frame;
        }
        AdvanceAnimators(500);
        SwitchTo(a_);
        AdvanceAnimators(500);
        for (UIComponent* turned : {static_cast<UIComponent*>(&a_), &leaving_, &oldBox_}) {
            turned->SetRotation(0);
        }
        Draw();
    }
}

TEST_F(TransitionTest, TheNewSceneTakesThePlaceOfTheOldOneBesideABarOfTabs) {
    Container& bar = Add<Container>(stage_, {0, 60, 80, 20});
    Add<UIComponent>(bar, {5, 5, 10, 10});
    Animator::Callback note = Note("tap");
    bar.SetOnClickCallback([note](UIComponent*) { note(); });
    TouchPlayer touch(Window());
    Paint(bar, SK_ColorBLUE);
    Paint(a_, SK_ColorRED);
    Paint(b_, SK_ColorGREEN);
    Draw();
    Transition* const effects[] = {&Make<Transition>(), &Make<TransitionFade>(),
                                   &Make<TransitionSlide>(SlideType::FROM_TOP)};
    for (Transition* effect : effects) {
        Listen(*effect);
        for (Container* scene : {&b_, &a_}) {
            SwitchTo(*scene);
            for (int i = 0; i < 3; ++i) {
                EXPECT_EQ(PositionOf(bar), At(0, 60));
                EXPECT_EQ(PositionOf(*bar.GetChildAt(0)), At(5, 5));
                EXPECT_EQ(host.At(50, 90), SK_ColorBLUE);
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

TEST_F(TransitionTest, InATableTheOthersKeepTheirCells) {
    UITableLayout& table = Add<UITableLayout>(root_, {0, 0, 100, 100});
    table.SetColumnCount(2);
    stage_.RemoveComponent(&a_);
    table.AddComponent(&a_);
    const std::array others{&Add<UIComponent>(table, {0, 0, 10, 10}),
                            &Add<UIComponent>(table, {0, 0, 10, 10})};
    LayOut();
    Use<Transition>();
    TransitionScene scene(&table, &b_);
    scheduler_->StartTransition(&scene);
    for (int i = 0; i < 4; ++i) {
        LayOut();
        EXPECT_EQ(PositionOf(*others[0]), At(80, 0)) << i;
        EXPECT_EQ(PositionOf(*others[1]), At(0, 80)) << i;
        AdvanceAnimators(170);
    }
}

TEST_F(TransitionTest, ASharedElementOfAScaledPageSetsOutAndArrivesAsItIsSeen) {
    ShareBoxes();
    Paint(oldBox_, SK_ColorRED);
    Paint(newBox_, SK_ColorBLUE);
    a_.SetScaleX(0.6f);
    a_.SetScaleY(0.6f);
    b_.SetScaleY(0.6f);
    b_.SetId(9);
    Draw();
    const std::vector<uint32_t> before = host.pixels;
    Transition* const effects[] = {&Make<Transition>(),
                                   &Make<TransitionChangeBounds>(SlideType::FROM_LEFT)};
    for (Transition* effect : effects) {
        Listen(*effect);
        SwitchTo(b_);
        for (int frame = 0; frame < 2; ++frame) {
            Tick(std::chrono::milliseconds(0));
            FinishDrawing();
            EXPECT_TRUE(host.pixels == before) << frame;
        }
        AdvanceAnimators(499);
        // At (60, 54) in the window, 20 x 18; without the change of bounds, 10 x 6.
        const bool grows = effect == effects[1];
        EXPECT_EQ((std::array{host.At(61, 55), host.At(68, 58), host.At(78, 70), host.At(81, 73)}),
                  (std::array{SK_ColorRED, SK_ColorRED, grows ? SK_ColorRED : SK_ColorWHITE,
                              SK_ColorWHITE}));
        AdvanceAnimators(500);
        EXPECT_EQ(host.At(78, 68), SK_ColorBLUE);
        SwitchTo(a_);
        AdvanceAnimators(500);
        Draw();
        EXPECT_TRUE(host.pixels == before);
    }
}

TEST_F(TransitionTest, TheFocusStaysInTheNewScene) {
    ShareBoxes();
    UIComponent& button = Box(b_, -1, {0, 0, 10, 10});
    for (UIComponent* each : {&oldBox_, &leaving_, &newBox_, &button}) {
        each->SetFocusable(UIComponent::FOCUSABLE);
        each->SetFocusableInTouchMode(true);
    }
    Use<Transition>();
    Start(b_);
    newBox_.RequestFocus();
    LayOut();
    for (int i = 0; i < 3; ++i) {
        EXPECT_TRUE(newBox_.IsFocused()) << i;
        for (const auto side : {UIComponent::FOCUS_NEXT, UIComponent::FOCUS_UP,
                                UIComponent::FOCUS_LEFT, UIComponent::FOCUS_PREVIOUS}) {
            const UIComponent* next = newBox_.FindNextFocus(side);
            EXPECT_TRUE(next == nullptr || !next->IsDescendantOf(&a_)) << i << " " << side;
        }
        AdvanceAnimators(250);
    }
}

TEST_F(TransitionTest, TheNewSceneTakesTouchesWhereTheOldOneIsNotAnyMore) {
    TouchPlayer touch(Window());
    Animator::Callback note = Note("tap");
    coming_.SetOnClickCallback([note](UIComponent*) { note(); });
    ShareBoxes();
    Use<TransitionSlide>(SlideType::FROM_TOP);
    SwitchTo(b_);
    AdvanceAnimators(490);
    touch.Tap({55, 65});
    EXPECT_EQ(TakeEvents(), "tap");
}

TEST_F(TransitionTest, TheOldSceneSwallowsTapsWhileItLeaves) {
    TouchPlayer touch(Window());
    const auto hear = [this](UIComponent& component, const char* name) {
        component.SetOnClickCallback([note = Note(name)](UIComponent*) { note(); });
    };
    hear(leaving_, "leaving");
    hear(coming_, "coming");
    hear(stage_, "stage");
    leaving_.SetOnMouseCallback([note = Note("mouse")](auto&&...) { return note(), false; });
    MouseEvent press;
    press.action = MouseAction::PRESS;
    press.position = {35, 65};
    Use<TransitionFade>();
    touch.Tap({35, 65});
    SwitchTo(b_);
    for (const TouchPlayer::Point point : {TouchPlayer::Point{35, 65}, {55, 85}}) {
        AdvanceAnimators(100);
        touch.Tap(point);
        root_.DispatchMouseEvent(press);
    }
    EXPECT_EQ(TakeEvents(), "leaving");
    AdvanceAnimators(500);
    touch.Tap({55, 85});
    EXPECT_EQ(TakeEvents(), "end coming");
}

TEST_F(TransitionTest, OnlyTheNewSceneTakesTheFocusWhileTheOldOneLeaves) {
    for (UIComponent* each : {&leaving_, &coming_}) {
        each->SetOnClickCallback([](UIComponent*) {});
    }
    Use<TransitionFade>();
    SwitchTo(b_);
    AdvanceAnimators(100);
    std::vector<UIComponent*> focusable;
    root_.GetFocusableList(focusable, nullptr);
    EXPECT_EQ(focusable, std::vector<UIComponent*>{&coming_});
}

TEST_F(TransitionTest, ASceneGoesItsWayWhileSomethingInItIsDragged) {
    TouchPlayer touch(Window());
    DragJniListener drag;
    drag.onDown = drag.onUpdate = drag.onEnd = [](UIComponent*, const DragInfo&) {};
    drag.onStart = [note = Note("start")](UIComponent*, const DragInfo&) { note(); };
    newBox_.SetOnDragCallback(UIComponent::DragMode::BOTH, drag);
    newBox_.SetId(-1);
    b_.SetId(9);
    Use<TransitionSlide>(SlideType::FROM_RIGHT);
    SwitchTo(b_);
    AdvanceAnimators(490);
    touch.Down({85, 55});
    for (const float y : {75, 85}) {
        touch.Move({85, y});
        Tick(std::chrono::milliseconds(0));
    }
    EXPECT_EQ(TakeEvents(), "start");
    EXPECT_EQ(PositionOf(b_), At(20, 0));
}

TEST_F(TransitionTest, WhatTheApplicationChangesMeanwhileHolds) {
    ShareBoxes();
    leaving_.SetTransitionSymbol("another");
    coming_.SetTransitionSymbol("another");
    auto& column = Box<UIDirectionalLayout>(a_, -1, {0, 0, 50, 50});
    const std::function<void()> removals[] = {
        [&] { a_.RemoveComponent(&oldBox_); },
        [&] { a_.RemoveComponentAt(0); },
        [&] { a_.RemoveRemoveAllComponents(); },
    };
    Use<Transition>();
    for (const auto& removal : removals) {
        SwitchTo(b_);
        AdvanceAnimators(250);
        removal();
        leaving_.SetWidth(17);
        a_.SetHeight(70);
        AdvanceAnimators(250);
        EXPECT_EQ(oldBox_.GetParent(), nullptr);
        EXPECT_FALSE(oldBox_.IsAddedToScene());
        EXPECT_EQ(a_.GetLayoutConfig()->height, 70);
        SwitchTo(a_);
        AdvanceAnimators(500);
        EXPECT_EQ(a_.GetHeight(), 70);
        EXPECT_EQ(leaving_.GetLayoutConfig()->width, 17);
        a_.RemoveRemoveAllComponents();
        for (UIComponent* child :
             std::initializer_list<UIComponent*>{&oldBox_, &leaving_, &column}) {
            a_.AddComponent(child);
        }
        leaving_.SetWidth(10);
        a_.SetHeight(80);
        LayOut();
    }

    // The page itself goes with all the others.
    SwitchTo(b_);
    AdvanceAnimators(250);
    stage_.RemoveRemoveAllComponents();
    EXPECT_FALSE(a_.IsAddedToScene());
    RunTasks();
    EXPECT_EQ(stage_.GetChildCount(), 0u);
}

TEST_F(TransitionTest, RowsStayWhileTheTitleAboveThemTravels) {
    auto& column = Box<UIDirectionalLayout>(a_, -1, {0, 0, 50, 50});
    auto& title = Make<UIDirectionalLayout>();
    title.AddComponent(&Make<UIComponent>(), 20, 15);
    title.SetTransitionSymbol("title");
    column.AddComponent(&title, MATCH_CONTENT, MATCH_CONTENT);
    UIComponent& row = Make<UIComponent>();
    column.AddComponent(&row, 10, 10);
    coming_.SetTransitionSymbol("title");
    LayOut();
    Use<Transition>().PrecludeElement(-1, true);
    SwitchTo(b_);
    for (int i = 0; i < 3; ++i) {
        EXPECT_EQ(PositionOf(row), At(0, 15));
        column.RequestLayout();
        AdvanceAnimators(250);
    }
}

// Groups. -----------------------------------------------------------------------------------------

TEST_F(TransitionTest, MembersThatRunTogetherLiftAndHandOverOnceAndEachReportsItsEnd) {
    ShareBoxes();
    TransitionFade& fade = Make<TransitionFade>();
    fade.SetDuration(250);
    UseGroup(TransitionGroup::TOGETHER, {&Make<Transition>(), &Make<TransitionSlide>(), &fade})
        .SetDuration(1);
    const std::string log = CaptureLog([&] {
        SwitchTo(b_);
        EXPECT_EQ(oldBox_.GetLayerGroup().GetParent(), OverlayLayers());
        AdvanceAnimators(240);
        EXPECT_EQ(TakeEvents(), "");
        AdvanceAnimators(10);
        EXPECT_EQ(TakeEvents(), "end");
        EXPECT_EQ(AlphaOf(oldBox_), 1);  // nothing of an element fades that travels
        EXPECT_EQ(AlphaOf(leaving_), 0);
        AdvanceAnimators(250);
    });
    EXPECT_EQ(TakeEvents(), "end end");
    EXPECT_FALSE(Has(log, "[ERROR][QOR](Output)(60)Trans"));
    EXPECT_TRUE(ShowsOnly(b_));
    EXPECT_EQ(a_.GetParent(), nullptr);
    EXPECT_EQ(a_.IndexOfChild(&oldBox_), 0);
    EXPECT_EQ(AlphaOf(oldBox_), 1);
    EXPECT_EQ(PositionOf(leaving_), At(20, 40));
}

TEST_F(TransitionTest, AMemberThatMovesNothingEndsWithTheSwitch) {
    Transition& idle = Make<Transition>();
    for (const int id : {1, 2, 3, 4}) {
        idle.PrecludeElement(id, true);
    }
    for (const int ordering : {TransitionGroup::TOGETHER, TransitionGroup::IN_SEQUENCE}) {
        TransitionFade& fade = Make<TransitionFade>();
        UseGroup(ordering, {&idle, &fade});
        SwitchTo(b_);
        AdvanceAnimators(490);
        EXPECT_EQ(TakeEvents(), "");
        AdvanceAnimators(10);
        EXPECT_EQ(TakeEvents(), ordering == TransitionGroup::TOGETHER ? "end end" : "end");
        SwitchTo(a_);
        AdvanceAnimators(500);
        TakeEvents();
    }
}

TEST_F(TransitionTest, MembersInSequenceTakeTurnsAndReportOnceThoughTheyAreGone) {
    auto fade = std::make_unique<TransitionFade>();
    auto turn = std::make_unique<TransitionRotation>(90.0f);
    UseGroup(TransitionGroup::IN_SEQUENCE, {fade.get(), turn.get()});
    SwitchTo(b_);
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
    EXPECT_TRUE(ShowsOnly(b_));
}

TEST_F(TransitionTest, ANestedGroupIsOverWithItsSlowestMember) {
    Transition& slow = Make<Transition>();
    slow.SetDuration(1000);
    UseGroup(TransitionGroup::IN_SEQUENCE,
             {&UseGroup(TransitionGroup::TOGETHER, {&Make<TransitionFade>(), &slow}),
              &UseGroup(TransitionGroup::IN_SEQUENCE,
                        {&Make<TransitionFade>(), &Make<TransitionRotation>(90.0f)})});
    SwitchTo(b_);
    for (int i = 0; i < 3; ++i) {
        AdvanceAnimators(500);
        EXPECT_EQ(coming_.GetRotation(), 0);
    }
    AdvanceAnimators(250);
    EXPECT_EQ(coming_.GetRotation(), 45);
    AdvanceAnimators(250);
    EXPECT_EQ(TakeEvents(), "end");
}

TEST_F(TransitionTest, APrecludedComponentStaysOutWhileItsChildrenPlay) {
    Transition& alone = Use<Transition>();
    alone.PrecludeElement(3, true);
    SwitchTo(b_);
    AdvanceAnimators(250);
    EXPECT_EQ(PositionOf(leaving_), At(20, 40));
    AdvanceAnimators(250);

    Transition& member = Make<Transition>();
    TransitionGroup& group = UseGroup(TransitionGroup::TOGETHER, {&member});
    group.PrecludeElement(1, true);
    group.PrecludeElement(4, true);
    EXPECT_EQ(member.IsPrecludeElement(4), 1);
    SwitchTo(a_);
    AdvanceAnimators(250);
    EXPECT_EQ(PositionOf(coming_), At(40, 60));
    EXPECT_EQ(PositionOf(oldBox_), At(30, 20));
    group.PrecludeElement(4, false);
    EXPECT_EQ(group.IsPrecludeElement(4), -1);
}

TEST_F(TransitionTest, AGroupRefusesItselfAndWithoutMembersShowsTheNewScene) {
    TransitionGroup& inner = Make<TransitionGroup>();
    TransitionGroup& outer = UseGroup(TransitionGroup::IN_SEQUENCE, {&inner});
    EXPECT_TRUE(Has(CaptureLog([&] { inner.AddTransition(&outer); }), "fail to add transition "));
    EXPECT_TRUE(Has(CaptureLog([&] { outer.SetOrdering(2); }), "ordering flag： 2"));
    EXPECT_EQ(outer.GetOrdering(), TransitionGroup::IN_SEQUENCE);
    for (Transition* group : {&outer, &inner}) {
        scheduler_->SetTransition(group);
        SwitchTo(b_);
        EXPECT_TRUE(ShowsOnly(b_));
        EXPECT_EQ(PositionOf(coming_), At(40, 60));
        SwitchTo(a_);
        EXPECT_TRUE(ShowsOnly(a_));
    }
}

// How a run ends. ---------------------------------------------------------------------------------

TEST_F(TransitionTest, WhatIsDestroyedMeanwhileIsLoggedAndTheRestGoesToItsEnd) {
    ShareBoxes();
    leaving_.SetTransitionSymbol("another");
    auto old = std::make_unique<UIComponent>();
    auto twin = std::make_unique<UIComponent>();
    old->SetId(9);
    twin->SetTransitionSymbol("another");
    a_.AddComponent(old.get());
    b_.AddComponent(twin.get());
    LayOut();
    Use<Transition>();
    SwitchTo(b_);
    AdvanceAnimators(100);
    old.reset();
    twin.reset();
    const std::string log = CaptureLog([&] { AdvanceAnimators(400); });
    EXPECT_TRUE(Has(log, "invalid state of animator"));
    EXPECT_TRUE(Has(log, "sharedView_ is empty"));
    EXPECT_EQ(TakeEvents(), "end");
    EXPECT_TRUE(ShowsOnly(b_));
    EXPECT_EQ(newBox_.GetVisibility(), UIComponent::VISIBLE);
}

TEST_F(TransitionTest, WhenTheStageLeavesTheSceneTheEndIsPostedAndTheNewTreeIsWhole) {
    UseGroup(TransitionGroup::TOGETHER, {&Make<Transition>(), &Make<TransitionFade>()});
    SwitchTo(b_);
    AdvanceAnimators(100);
    root_.RemoveComponent(&stage_);
    EXPECT_EQ(TakeEvents(), "");
    RunTasks();
    EXPECT_EQ(TakeEvents(), "end end");
    EXPECT_TRUE(ShowsOnly(b_));
    EXPECT_EQ(PositionOf(coming_), At(40, 60));
    EXPECT_EQ(AlphaOf(coming_), 1);
}

TEST_F(TransitionTest, ARunWhoseAnimatorsAllRefuseEndsAtOnce) {
    root_.RemoveComponent(&stage_);
    Use<Transition>();
    Start(b_);
    stage_.Layout({0, 0, 80, 80});
    EXPECT_EQ(TakeEvents(), "end");
    EXPECT_TRUE(ShowsOnly(b_));
}

TEST_F(TransitionTest, TheEndListenerMayBeginTheNextSwitch) {
    Use<Transition>();
    scheduler_->AddTransitionEndListener([&] { Start(a_); });
    SwitchTo(b_);
    AdvanceAnimators(500);
    AdvanceAnimators(250);
    EXPECT_EQ(PositionOf(oldBox_), At(30, 20));
    AdvanceAnimators(250);
    EXPECT_TRUE(ShowsOnly(a_));
}

TEST_F(TransitionTest, ASwitchToTheSceneThatIsShownReportsItsEndOnce) {
    UseGroup(TransitionGroup::TOGETHER, {&Make<Transition>(), &Make<TransitionFade>()});
    Start(a_);
    EXPECT_EQ(TakeEvents(), "") << "the caller may not be ready";
    Tick();
    EXPECT_EQ(TakeEvents(), "end end") << "one for each member";
    EXPECT_TRUE(ShowsOnly(a_));

    SwitchTo(b_);
    AdvanceAnimators(100);
    Start(b_);
    AdvanceAnimators(100);
    EXPECT_EQ(TakeEvents(), "") << "that scene is still on its way";
    AdvanceAnimators(300);
    EXPECT_EQ(TakeEvents(), "end end");

    scheduler_->AddTransitionEndListener([&] {
        Note("again")();
        Start(b_);
    });
    Start(b_);
    Tick();
    Tick();
    EXPECT_EQ(TakeEvents(), "again again");
}

TEST_F(TransitionTest, TheFirstMemberThatEndsMayBeginTheNextSwitch) {
    TransitionFade& fade = Make<TransitionFade>();
    fade.SetDuration(100);
    UseGroup(TransitionGroup::TOGETHER, {&Make<Transition>(), &fade});
    scheduler_->AddTransitionEndListener([&] {
        Note("end")();
        Start(a_);
    });
    SwitchTo(b_);
    AdvanceAnimators(100);
    EXPECT_EQ(TakeEvents(), "end end") << "the other member is finished";
    EXPECT_EQ(stage_.GetChildAt(0), &a_);
    scheduler_->AddTransitionEndListener(nullptr);
    AdvanceAnimators(500);
    EXPECT_TRUE(ShowsOnly(a_));
    EXPECT_EQ(b_.GetParent(), nullptr);
}

TEST_F(TransitionTest, ASwitchDuringARunFinishesItFirstWhateverTheTransitionIsNow) {
    ShareBoxes();
    UseGroup(TransitionGroup::IN_SEQUENCE, {&Make<Transition>(), &Make<TransitionFade>()});
    SwitchTo(b_);
    AdvanceAnimators(100);
    Start(b_);
    EXPECT_EQ(TakeEvents(), "") << "the layout is shown already";

    Use<TransitionSlide>();
    Start(a_);
    EXPECT_EQ(TakeEvents(), "end");
    EXPECT_TRUE(ShowsOnly(a_));
    EXPECT_EQ(PositionOf(coming_), At(40, 60));
    EXPECT_EQ(AlphaOf(coming_), 1);
    EXPECT_EQ(newBox_.GetVisibility(), UIComponent::VISIBLE);
    LayOut();
    AdvanceAnimators(500);
    EXPECT_EQ(TakeEvents(), "end");
    EXPECT_TRUE(ShowsOnly(a_));
}

TEST_F(TransitionTest, ASwitchTakesThePlaceOfOneThatWaits) {
    ShareBoxes();
    Use<Transition>();
    Start(b_);
    SwitchTo(a_);
    EXPECT_EQ(newBox_.GetVisibility(), UIComponent::VISIBLE);
    AdvanceAnimators(500);
    EXPECT_EQ(TakeEvents(), "end");
    EXPECT_TRUE(ShowsOnly(a_));
    EXPECT_EQ(PositionOf(oldBox_), At(10, 10));
}

TEST_F(TransitionTest, ASceneThatReturnsInTheSameFrameIsTheNewOneAndNotTheOld) {
    Use<Transition>();
    Start(b_);
    Start(a_);
    stage_.RemoveComponent(&a_);
    LayOut();
    EXPECT_EQ(a_.GetParent(), nullptr);
    EXPECT_EQ(stage_.GetChildCount(), 0);
}

TEST_F(TransitionTest, WhatBeganASwitchMayEndInMidRunAndTheNextLosesNothing) {
    Transition& slide = Make<TransitionSlide>();
    auto group = std::make_unique<TransitionGroup>();
    group->AddTransition(&slide);
    Listen(*group);
    Start(b_);
    scheduler_.reset();
    LayOut();
    AdvanceAnimators(100);
    group.reset();
    AdvanceAnimators(150);
    EXPECT_EQ(PositionOf(coming_), At(-480, 30));

    scheduler_ = std::make_unique<TransitionScheduler>();
    Use<TransitionFade>();
    Start(a_);
    EXPECT_EQ(TakeEvents(), "end");
    LayOut();
    AdvanceAnimators(500);
    EXPECT_EQ(TakeEvents(), "end");
    EXPECT_TRUE(ShowsOnly(a_));
    EXPECT_EQ(PositionOf(coming_), At(40, 60));
}

TEST_F(TransitionTest, TheNewTreeIsInPlaceAtTheEndWhateverTheCurveSays) {
    Use<TransitionSlide>().SetInterpolator(
        std::make_shared<FunctionInterpolator>([](float) { return 0.0f; }));
    SwitchTo(b_);
    AdvanceAnimators(500);
    EXPECT_EQ(PositionOf(coming_), At(40, 60));
    EXPECT_EQ(PositionOf(newBox_), At(50, 30));
}

TEST_F(TransitionTest, ASwitchThatBeginsWhileTheOldTreeIsLaidOverLosesNothing) {
    ShareBoxes();
    UseGroup(TransitionGroup::TOGETHER, {&Make<Transition>(), &Make<TransitionSlide>()});
    Start(b_);
    oldBox_.AddOnComponentAttachedToWindowCallback(
        [&, first = std::make_shared<bool>(true)](UIComponent*) {
            if (std::exchange(*first, false)) {
                Start(a_);
            }
        });
    LayOut();
    oldBox_.RemoveOnComponentAttachedToWindowCallback(0);
    stage_.RequestLayout();
    LayOut();
    AdvanceAnimators(500);
    RunTasks();
    EXPECT_TRUE(ShowsOnly(a_));
    EXPECT_EQ(PositionOf(a_), At(0, 0));
    EXPECT_EQ(a_.IndexOfChild(&oldBox_), 0);
    EXPECT_EQ(b_.IndexOfChild(&newBox_), 0);
    EXPECT_EQ(oldBox_.GetVisibility(), UIComponent::VISIBLE);
}

/// One of the parties to a switch. The host has the only share, and releases it.
template <typename T, typename... Arguments>
std::shared_ptr<T> MakeParty(Arguments... arguments) {
    return MakeHostOwned<T>(arguments...);
}

// Each is released at each moment: from outside, or from a listener of the old shared component.
TEST_F(TransitionTest, EveryPartyMayBeReleasedAtAnyMoment) {
    constexpr int PARTIES = 9;
    constexpr int STEPS = 4;
    constexpr int DETACHES = 4;
    for (int turn = 0; turn < PARTIES * (STEPS + DETACHES); ++turn) {
        const int moment = turn / PARTIES;
        auto scheduler = MakeParty<TransitionScheduler>();
        auto group = MakeParty<TransitionGroup>();
        auto zoom = MakeParty<TransitionChangeBounds>(SlideType::FROM_TOP);
        auto fade = MakeParty<TransitionFade>();
        auto stage = MakeParty<Container>();
        auto a = MakeParty<Container>();
        auto b = MakeParty<Container>();
        auto twin = MakeParty<UIComponent>();
        auto shared = MakeParty<UIComponent>();
        root_.AddComponent(stage.get());
        stage->AddComponent(a.get());
        for (const auto& [parent, child] :
             {std::pair(a.get(), shared.get()), {b.get(), twin.get()}}) {
            child->SetId(1);
            child->SetTransitionSymbol("shared");
            parent->AddComponent(child);
        }
        group->AddTransition(zoom.get());
        group->AddTransition(fade.get());
        group->SetOrdering(turn % 2);
        scheduler->SetTransition(group.get());
        TransitionScene scene(stage.get(), b.get());
        const SharedDataPointer<TransitionScheduler> switcher(scheduler.get());
        const SharedDataPointer<UIComponent> hidden(twin.get());
        const SharedDataPointer<UIComponent> watched(shared.get());
        const ContainerLink root(stage.get());
        std::shared_ptr<void> parties[PARTIES] = {
            std::move(scheduler), std::move(group), std::move(zoom),
            std::move(fade),      std::move(stage), std::move(a),
            std::move(b),         std::move(twin),  std::move(shared)};

        int step = 0;
        int detach = STEPS;
        const auto strike = [&](int& counter) {
            if (counter++ == moment) {
                parties[turn % PARTIES] = nullptr;
            }
        };
        const long key = watched->AddOnComponentDetachedFromWindowCallback(
            [&](UIComponent*) { strike(detach); });
        switcher->StartTransition(&scene);
        strike(step);
        LayOut();
        strike(step);
        AdvanceAnimators(250);
        strike(step);
        AdvanceAnimators(500);
        strike(step);
        AdvanceAnimators(500);
        RunTasks();
        EXPECT_TRUE(!hidden || hidden->GetVisibility() == UIComponent::VISIBLE) << turn;
        EXPECT_TRUE(!root || root->GetChildCount() <= 1) << turn;
        if (watched) {
            watched->RemoveOnComponentDetachedFromWindowCallback(key);
        }
    }
}

// The scheduler. ----------------------------------------------------------------------------------

TEST_F(TransitionTest, ANewRootBorrowsTheFirstChildOfTheOldOneAfterItsNextLayout) {
    Container& newRoot = Add<Container>(root_, {0, 0, 80, 80});
    newRoot.AddComponent(&b_);
    UIComponent& second = Box(stage_, 7, {0, 0, 1, 1});
    LayOut();
    Use<Transition>();
    scheduler_->StartNewRootTransition(&stage_, &newRoot);
    EXPECT_FALSE(root_.NeedLayout());
    newRoot.RequestLayout();
    LayOut();
    EXPECT_TRUE(a_.IsDescendantOf(&newRoot));
    EXPECT_EQ(second.GetParent(), &stage_);
    AdvanceAnimators(250);
    EXPECT_EQ(PositionOf(newBox_), At(30, 20));
    AdvanceAnimators(250);
    EXPECT_EQ(TakeEvents(), "end");
    EXPECT_EQ(a_.GetParent(), &stage_);
    EXPECT_EQ(newRoot.GetChildCount(), 1u);
    EXPECT_EQ(PositionOf(second), At(0, 0)) << "it stayed behind, but was animated too";
}

TEST_F(TransitionTest, TheOldTreeMayBeAPlainComponentOrNone) {
    stage_.RemoveComponent(&a_);
    Use<Transition>();
    SwitchTo(b_);
    AdvanceAnimators(500);
    EXPECT_TRUE(ShowsOnly(b_));

    stage_.RemoveComponent(&b_);
    UIComponent& plain = Box(stage_, 7, {3, 4, 5, 5});
    LayOut();
    SwitchTo(a_);
    EXPECT_TRUE(plain.IsDescendantOf(&stage_));
    AdvanceAnimators(500);
    EXPECT_EQ(TakeEvents(), "end end");
    EXPECT_TRUE(ShowsOnly(a_));
    EXPECT_EQ(PositionOf(plain), At(3, 4));
}

TEST_F(TransitionTest, WithoutATransitionTheNewSceneIsJustShown) {
    scheduler_->AddTransitionEndListener(Note("end"));
    EXPECT_TRUE(Has(CaptureLog([&] { SwitchTo(b_); }), "OnPreDraw transition is empty"));
    EXPECT_TRUE(ShowsOnly(b_));
    EXPECT_EQ(TakeEvents(), "");
}

TEST_F(TransitionTest, EverySchedulerMayBringASceneBack) {
    for (Container* scene : {&b_, &a_, &b_}) {
        scheduler_ = std::make_unique<TransitionScheduler>();
        Use<TransitionFade>();
        SwitchTo(*scene);
        AdvanceAnimators(500);
        EXPECT_EQ(TakeEvents(), "end");
        EXPECT_TRUE(ShowsOnly(*scene));
    }
    // From a container of the application, too; but not the tree that the stage itself stands in.
    Container& shelf = Add<Container>(root_, {0, 0, 1, 1});
    shelf.AddComponent(&a_);
    SwitchTo(a_);
    EXPECT_EQ(shelf.GetChildCount(), 0u);
    AdvanceAnimators(500);
    Start(root_);
    EXPECT_TRUE(ShowsOnly(a_));
    EXPECT_EQ(stage_.GetParent(), &root_);
}

TEST_F(TransitionTest, TwoStagesOfOneParentSwitchInOneFrame) {
    Container& header = Add<Container>(root_, {0, 0, 80, 20});
    Box(header, 30, {0, 0, 80, 20});
    Container& title = Make<Container>();
    UIComponent& word = Box(title, 31, {10, 0, 10, 10});
    LayOut();
    Use<Transition>();
    Start(b_);
    TransitionScheduler other;
    TransitionSlide& slide = Make<TransitionSlide>();
    other.SetTransition(&slide);
    other.AddTransitionEndListener(Note("header"));
    TransitionScene scene(&header, &title);
    other.StartTransition(&scene);
    LayOut();
    AdvanceAnimators(250);
    EXPECT_EQ(PositionOf(newBox_), At(30, 20));
    EXPECT_EQ(PositionOf(word), At(-495, 0));
    AdvanceAnimators(250);
    EXPECT_EQ(TakeEvents(), "end header");
    EXPECT_TRUE(ShowsOnly(b_));
    EXPECT_EQ(header.GetChildCount(), 1u);
}

TEST_F(TransitionTest, AComponentThatIsLaidOutAnewMeanwhileKeepsItsNewPlace) {
    leaving_.SetTranslationX(2);
    Use<Transition>();
    SwitchTo(b_);
    AdvanceAnimators(250);
    leaving_.SetPosition({30, 50});
    coming_.SetPosition({1, 2});
    oldBox_.SetPosition({7, 7});  // which the switch does not move
    AdvanceAnimators(250);
    EXPECT_EQ(PositionOf(leaving_), At(32, 50));
    EXPECT_EQ(PositionOf(coming_), At(1, 2));
    EXPECT_EQ(PositionOf(oldBox_), At(7, 7));
}

TEST_F(TransitionTest, AStageInsideTheTreeOfAnotherIsInPlaceAfterBoth) {
    Container& inner = Box<Container>(b_, 40, {0, 0, 40, 40});
    Container& first = Box<Container>(inner, 41, {0, 0, 40, 40});
    Container& second = Make<Container>();
    UIComponent& box = Box(second, 42, {10, 10, 10, 10});
    Use<Transition>();
    Start(b_);
    TransitionScene scene(&inner, &second);
    scheduler_->StartTransition(&scene);  // both wait for the same layout
    LayOut();
    AdvanceAnimators(250);
    scene = TransitionScene(&inner, &first);
    scheduler_->StartTransition(&scene);
    LayOut();
    AdvanceAnimators(500);
    EXPECT_TRUE(ShowsOnly(b_));
    EXPECT_EQ(PositionOf(inner), At(0, 0));
    EXPECT_EQ(inner.GetChildAt(0), &first);
    EXPECT_EQ(PositionOf(box), At(10, 10));
}

// Rows whose cards move by themselves. ------------------------------------------------------------

/// Scenes with a row of two cards and a picture that both scenes share, and with a transition for
/// that row.
class TransitionOfRowsTest : public TransitionTest {
protected:
    struct Row : UIDirectionalLayout {
        UIComponentTransition transition;
        UIComponent cards[2];
        UIComponent picture;
    };

    /// The transition comes first, as for a scene that is made just before it is shown.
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

    void FinishAnimations() {
        AdvanceAnimators(700);
        AdvanceAnimators(700);
    }

    Row& old_ = AddRow(a_);
    Row& new_ = AddRow(b_);
};

TEST_F(TransitionOfRowsTest, AreAtRestAfterASwitchWhateverTheyWereAbout) {
    const auto add = [&] { old_.AddComponent(&old_.cards[0], 0); };
    const auto remove = [&] { old_.RemoveComponent(&old_.cards[0]); };
    const struct {
        const char* name;
        std::function<void()> before, change;
    } changes[] = {
        {"added ", remove, add},
        {"removed ", add, remove},
        {"switched twice in one frame ", add, [&] { Start(b_), Start(a_); }},
    };
    Transition* const effects[] = {&Make<Transition>(), &Make<TransitionFade>(),
                                   &Make<TransitionChangeBounds>(SlideType::FROM_LEFT)};
    for (Transition* effect : effects) {
        Listen(*effect);
        for (const auto& [name, before, change] : changes) {
            for (const int ms : {0, 100, 350}) {
                before();
                LayOut();
                FinishAnimations();
                change();
                LayOut();
                AdvanceAnimators(ms);
                SwitchTo(b_);
                FinishAnimations();
                ExpectAtRest(new_, name);
                SwitchTo(a_);
                FinishAnimations();
                ExpectAtRest(old_, name);
            }
        }
    }
}

TEST_F(TransitionOfRowsTest, KeepWhatIsSetWhileTheSceneComesIn) {
    Transition* const effects[] = {&Make<TransitionSlide>(), &Make<TransitionFade>()};
    for (Transition* effect : effects) {
        new_.cards[1].SetTranslationY(0);
        new_.cards[1].SetAlpha(1);
        Listen(*effect);
        SwitchTo(b_);
        AdvanceAnimators(240);
        new_.cards[0].SetWidth(30);  // as a text that arrives
        new_.cards[1].SetTranslationY(-5);
        new_.cards[1].SetAlpha(0.3f);
        LayOut();
        FinishAnimations();
        EXPECT_EQ(PositionOf(new_.cards[1]), At(30, -5));
        EXPECT_EQ(AlphaOf(new_.cards[1]), 0.3f);
        EXPECT_EQ(PositionOf(new_.picture), At(50, 0));
        new_.cards[0].SetWidth(20);
        SwitchTo(a_);
        FinishAnimations();
    }
}

TEST_F(TransitionOfRowsTest, ACardThatIsTakenOutWhileItsSceneIsSwitchedIsWholeWhenItReturns) {
    Transition* const effects[] = {
        &Make<TransitionFade>(), &Make<Transition>(),
        &UseGroup(TransitionGroup::IN_SEQUENCE, {&Make<Transition>(), &Make<TransitionFade>()})};
    for (Transition* effect : effects) {
        Listen(*effect);
        for (const bool shrinks : {true, false}) {
            for (Row* row : {&old_, &new_}) {  // which leaves, and which comes
                SwitchTo(b_);
                AdvanceAnimators(100);
                row->SetComponentTransition(shrinks ? &row->transition : nullptr);
                UIComponent& card = row->cards[0];
                row->RemoveComponent(&card);
                LayOut();
                AdvanceAnimators(100);
                if (!shrinks) {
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
                SwitchTo(a_);
                FinishAnimations();
                ExpectAtRest(old_, "old ");
                ExpectAtRest(new_, "new ");
            }
        }
    }
}

/// A stage that shows the list, and another page.
class TransitionOfListTest : public ListFixture {
protected:
    TransitionOfListTest() {
        root_.RemoveComponent(&list_);
        stage_.AddComponent(&list_);
    }

    /// With its first frame.
    void SwitchTo(Container& page, Transition& transition) {
        scheduler_.SetTransition(&transition);
        TransitionScene scene(&stage_, &page);
        scheduler_.StartTransition(&scene);
        Draw();
    }

    /// Shares the item, which is red, with a blue box on the other page.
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

TEST_F(TransitionOfListTest, ItemsThatChangeWhileTheirPageFadesInAreWhole) {
    UIDefaultItemAnimation effects;
    list_.SetItemAnimation(&effects);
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

TEST_F(TransitionOfListTest, AnItemThatTravelsLeavesItsPlaceToTheList) {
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
        EXPECT_EQ(host.At(40, 40), page == &page_ ? SK_ColorRED : SK_ColorBLUE);
        AdvanceAnimators(250);
    }
    EXPECT_EQ(ShownItems(), shown);
    ExpectRightData();
    ExpectAtRest();
}

TEST_F(TransitionOfListTest, WhatTravelsArrivesWhereItsRowComesToRest) {
    UIDefaultItemAnimation effects;
    list_.SetItemAnimation(&effects);
    Show(50);
    const UIComponent& box = Share(View(3));
    Transition& move = Make<Transition>();
    const std::function<void()> changes[] = {[&] { provider_.Remove(0); },
                                             [&] { provider_.Insert(0, 3); }};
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
