/*
 * Runs whole frames through a window manager and checks the pixels that arrive, the work that a
 * component gets, and what the manager passes between the window and the tree. The FrameTest cases
 * share a small tree of coloured components, whose first frame the constructor draws. The
 * SceneLifeTest cases attach managers themselves, and end roots and managers in different orders.
 * A manager that the root has created is destroyed only in RunTasks, so the place of that call
 * decides how many releases have been counted.
 */
#include "qor/component/window_scene_manager.h"

#include <chrono>
#include <optional>

#include "gmock/gmock.h"
#include "qor/component/sync_mutex.h"
#include "qor/component/ui_component_tree_observer.h"
#include "qor/component/ui_view_root.h"
#include "qor/component/window_insets.h"
#include "qor/event/scene_event_manager.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"
#include "testing/capture_log.h"
#include "testing/root_fixture.h"

namespace KIVO::QOR {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using namespace MeasureSpec;

/// Records in `work` what frames do with it: M for measure, L for layout, D for draw.
struct RecordingComponent : UIComponent {
    RecordingComponent() {
        // Measure and layout are recorded by overrides, but drawing by this task, which adds the D
        // when it runs. It gets the address of a member, so the canvas lives as long as the
        // component.
        SetDrawTaskOverContent([this](const UIComponent*, CanvasHolder*) { work += "D"; }, &canvas);
    }
    void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) override {
        work += "M";
        UIComponent::OnMeasureContent(widthSpec, heightSpec);
    }
    using UIComponent::OnLayout;
    void OnLayout(const RectT<int>& rect) override {
        work += "L";
        UIComponent::OnLayout(rect);
    }

    /// Returns the work since the last call.
    std::string TakeWork() { return std::exchange(work, {}); }

    CanvasHolder canvas;
    std::string work;
};

class FrameTest : public RootFixture {
protected:
    // The member initializers below have added all components before this body runs, so the first
    // frame contains them.
    FrameTest() {
        Paint(red_, SK_ColorRED);
        Paint(blue_, SK_ColorBLUE);
        Paint(neighbour_, SK_ColorGREEN);
        Draw();
    }

    // In the root, the box starts at (10, 10). So red covers 10 to 29 on both axes, blue 20 to 39,
    // and the neighbour 70 to 79. Blue is added after red and hides it where they overlap.
    UIComponentContainer& box_ = Add<UIComponentContainer>(root_, {10, 10, 80, 80});
    UIComponent& red_ = Add(box_, {0, 0, 20, 20});
    UIComponent& blue_ = Add(box_, {10, 10, 20, 20});
    RecordingComponent& neighbour_ = Add<RecordingComponent>(box_, {60, 60, 10, 10});
};

TEST_F(FrameTest, ChangeShowsInNextFrameWithoutWorkOnNeighbour) {
    struct Step {
        const char* name;
        std::function<void()> change;
        Vector2<int> point;  // the pixel that shows the change
        SkColor before;
        SkColor after;
    };
    // The steps build on each other, so their order matters. The move puts the left edge of red at
    // 10 + 5 = 15. With width 50 it then ends at 65 and covers x = 60; with width 30 it ends at 45
    // and does not.
    const Step steps[] = {
        {"move",
         [&] {
             red_.SetPosition({5, 0});
         },
         {12, 12},
         SK_ColorRED,
         SK_ColorWHITE},
        {"grow", [&] { red_.SetWidth(50); }, {60, 12}, SK_ColorWHITE, SK_ColorRED},
        {"shrink", [&] { red_.SetWidth(30); }, {60, 12}, SK_ColorRED, SK_ColorWHITE},
        {"hide",
         [&] { blue_.SetVisibility(UIComponent::HIDDEN); },
         {25, 25},
         SK_ColorBLUE,
         SK_ColorRED},
        {"show",
         [&] { blue_.SetVisibility(UIComponent::VISIBLE); },
         {25, 25},
         SK_ColorRED,
         SK_ColorBLUE},
        {"raise", [&] { box_.BringChildToFront(&red_); }, {25, 25}, SK_ColorBLUE, SK_ColorRED},
        {"remove", [&] { box_.RemoveComponent(&red_); }, {16, 12}, SK_ColorRED, SK_ColorWHITE},
    };
    EXPECT_EQ(neighbour_.TakeWork(), "MLD");  // in the first frame, which the fixture has drawn
    for (const Step& step : steps) {
        SCOPED_TRACE(step.name);
        Draw();
        EXPECT_EQ(received.At(step.point.x, step.point.y), step.before);
        step.change();
        // The test requests no frame itself, so the change has to do that.
        EXPECT_TRUE(Tick());
        FinishDrawing();
        EXPECT_EQ(received.At(step.point.x, step.point.y), step.after);
        EXPECT_EQ(received.At(75, 75), SK_ColorGREEN);
        // Nothing recorded means that the neighbour was not measured, laid out or drawn. Taking
        // the work also clears it for the next step.
        EXPECT_EQ(neighbour_.TakeWork(), "");
    }
}

TEST_F(FrameTest, FrameDoesOnlyRequestedWork) {
    int layouts = 0;
    root_.GetTreeObserver()->AddOnGlobalLayoutCallback([&] { ++layouts; });
    // Drops the work of the first frame, which would otherwise show up in the checks below.
    neighbour_.TakeWork();
    EXPECT_TRUE(Draw().IsEmpty());
    EXPECT_FALSE(IsFrameRequested());

    neighbour_.Invalidate();
    Draw();
    EXPECT_EQ(neighbour_.TakeWork(), "D");
    // Drawing again needs no layout, so the callback for layouts must stay silent.
    EXPECT_EQ(layouts, 0);

    neighbour_.RequestLayout();
    Draw();
    // There is no D, because the neighbour gets the same bounds as before and its drawing can
    // stay.
    EXPECT_EQ(neighbour_.TakeWork(), "ML");
    EXPECT_EQ(layouts, 1);

    root_.SetGroupInvalidate();  // the next drawing of the root includes all components
    root_.Invalidate();
    Draw();
    EXPECT_EQ(neighbour_.TakeWork(), "D");
}

TEST_F(FrameTest, LayoutRefreshCallbackGetsNewScreenPosition) {
    Vector2<int> position;
    neighbour_.SetOnLayoutRefreshCallback(
        [&](UIComponent* component) { position = component->GetLocationOnScreen(); });
    // The box moves in the same frame. If the callback ran before the box had its new place, it
    // would get the old position, (10 + 60, 10 + 60).
    box_.SetPosition({0, 5});
    neighbour_.RequestLayout();
    Draw();
    EXPECT_EQ(position, Vector2<int>(0 + 60, 5 + 60));  // of the box, and of the neighbour in it
}

TEST_F(FrameTest, RootSpecsDependOnConfigurationAndWindow) {
    SizeT<uint32_t> specs;
    // The callback only looks at the specs. After it returns false, the root is still measured as
    // usual, as its height below shows.
    root_.SetOnEstimateSizeCallback([&](uint32_t width, uint32_t height) {
        specs = {width, height};
        return false;
    });
    root_.SetHeight(MATCH_CONTENT);
    Window().Resize(1080, 2340);
    Draw();
    // A spec joins a mode and a size. The height follows the content, so the window's 2340 is only
    // its upper limit.
    EXPECT_EQ(specs, (SizeT<uint32_t>{EXACTLY | 1080, AT_MOST | 2340}));
    EXPECT_EQ(root_.GetRect(), RectT<int>(0, 0, 1080, 90));  // as high as the box needs
    // A fixed size wins over that of the window.
    EXPECT_EQ(root_.GetRootMeasureSpec(1080, 500), EXACTLY | 500);
    EXPECT_EQ(root_.GetRootMeasureSpec(1080, -7), EXACTLY | 0);  // -7 is an invalid size
}

TEST_F(FrameTest, SceneIsNotDrawnWhileSyncMutexIsLocked) {
    framesOverlap_ = true;                       // so that Tick does not wait for the mutex
    red_.SetVisibility(UIComponent::INVISIBLE);  // requests a frame
    const int frames = received.count;
    {
        // Process locks the same mutex before it draws, so the frame has to wait until this block
        // ends.
        const std::lock_guard lock(SyncMutex::GetInstance());
        Tick();
        EXPECT_EQ(received.count, frames);
    }
    // Must stay outside the block, because the drawing can't finish while the lock is held.
    FinishDrawing();
    EXPECT_EQ(received.count, frames + 1);
}

TEST(InternalInsets, DecodeReadsKindAndThreeRectangles) {
    // The kind, and the left, top, right and bottom of three rectangles.
    const std::vector<int> values{7, 1, 2, 4, 6, 0, 0, 0, 0, 10, 10, 5, 30};
    const InternalInsetsInfo insets = InternalInsetsInfo::Decode(values.data());
    EXPECT_EQ(insets.kind, 7);
    // The right and bottom edges become a width and a height: 1, 2, 4, 6 gives 4 - 1 = 3 and 6 - 2
    // = 4. In the third rectangle, right is less than left, and the negative width 5 - 10 = -5 is
    // kept.
    EXPECT_THAT(insets.rects, ElementsAre(RectT(1, 2, 3, 4), RectT<int>(), RectT(10, 10, -5, 20)));
}

TEST_F(FrameTest, RootReportsChangedInsetsOfLastComponent) {
    const InternalInsetsInfo ofRed{.rects = {}, .kind = 7};
    const InternalInsetsInfo ofBlue{.rects = {}, .kind = 8};
    int kindBeforeBlue = 0;
    // The callbacks run in the order of the tree, and each gets the insets found so far. So blue,
    // which comes after red, sees the kind 7.
    red_.SetOnComputeInternalInsetsCallback([&](const auto&) { red_.SetInternalInsets(ofRed); });
    blue_.SetOnComputeInternalInsetsCallback([&](const auto& info) { kindBeforeBlue = info.kind; });
    blue_.SetInternalInsets(ofBlue);
    neighbour_.SetInternalInsets(ofRed);  // has no effect: the neighbour has no callback
    root_.RequestLayout();
    EXPECT_THAT(CaptureLog([&] { Draw(); }), HasSubstr("OnInternalInsetsChanged called"));
    EXPECT_EQ(kindBeforeBlue, 7);

    // The last reported insets were those of blue. Without its callback, those of red count.
    std::vector<int> reported;
    // Takes the place of the manager's listener, so the reports now come here instead of to the
    // log.
    root_.SetInternalInsetsListener([&](const auto& info) { reported.push_back(info.kind); });
    root_.UpdateInternalInsets();
    // Blue still gives kind 8, as in the last report, and insets that have not changed are not
    // reported again.
    EXPECT_THAT(reported, IsEmpty());
    blue_.SetOnComputeInternalInsetsCallback({});
    root_.UpdateInternalInsets();
    EXPECT_THAT(reported, ElementsAre(7));
}

TEST_F(FrameTest, WindowInsetsReachComponentsUntilConsumed) {
    static constexpr uint32_t NONE[40] = {};
    struct Consumer : UIComponent {
        void OnApplyWindowInsets(WindowInsets& insets) override {
            // Takes the value before the next line overwrites the insets. They are passed by
            // reference, so the caller sees that they are consumed and stops.
            taken = insets.GetRecord(9)[3];
            insets = WindowInsets(NONE);
        }
        // Stays empty if the component is never called, which a plain 0 could not tell from insets
        // that are all 0.
        std::optional<uint32_t> taken;
    };
    // The first consumer is in the box, which the root has had since the fixture was built. The
    // second is added to the root later, so its turn comes after the whole box.
    Consumer& first = Add<Consumer>(box_, WHOLE);
    Consumer& second = Add<Consumer>(root_, WHOLE);
    // The insets are ten records of four values. The consumer takes the very last value.
    uint32_t values[40] = {};
    // Record 9 begins at 9 * 4 = 36, so its value 3 is at index 39.
    values[39] = 5;
    WindowInsets insets(values);
    root_.DispatchWindowInsets(insets);
    EXPECT_EQ(first.taken, 5u);
    EXPECT_EQ(second.taken, std::nullopt);
}

TEST_F(FrameTest, VisibleRectNeedsCallback) {
    RectT<int> rect;
    // No test code has set a visible rectangle, so the window still has its default one, which is
    // empty.
    EXPECT_THAT(CaptureLog([&] { EXPECT_FALSE(Window().GetWindowVisibleRect(rect)); }),
                HasSubstr("Invalid rect obtained"));
}

TEST_F(FrameTest, HapticFeedbackIsOnUnlessCallbackSwitchesItOff) {
    EXPECT_TRUE(Window().GetHapticFeedbackSystemSettings());
    Window().SetHapticFeedbackSettingsCaller([] { return false; });
    // Asks a component instead of the window, to check that the component passes the question on.
    EXPECT_FALSE(red_.IsHapticFeedbackSystemSettingOn());
}

TEST_F(FrameTest, RecentMoveKeyIsTakenOnceWithinFrame) {
    // RecordTick records a key that moves the focus. A frame takes 16 ms.
    Window().RecordTick();
    Advance(std::chrono::milliseconds(15));
    // 15 ms is still within the frame. Taking the key also forgets it, so the second call finds
    // none.
    EXPECT_TRUE(Window().GetFocus().TakeRecentMoveKey());
    EXPECT_FALSE(Window().GetFocus().TakeRecentMoveKey());

    Window().RecordTick();
    Advance(std::chrono::milliseconds(16));
    // The limit itself is too late: after exactly 16 ms the key no longer counts.
    EXPECT_FALSE(Window().GetFocus().TakeRecentMoveKey());
}

class SceneLifeTest : public EngineFixture {
protected:
    // Any values: no test here depends on the device or on the default focus border.
    static constexpr int DEVICE_TYPE = 0;
    static constexpr int BORDER_COLOR = 0;
    static constexpr int BORDER_WIDTH = 0;

    SceneLifeTest() { root_->AddComponent(&child_, /*width=*/10, /*height=*/10); }
    ~SceneLifeTest() override {
        // A test may have released the root already. Then this does nothing.
        root_.reset();
        RunTasks();  // destroys the last managers, whose release callback uses this fixture
    }

    /// Shows the root with a new manager, as a window does.
    WindowSceneManager* Attach(int size) {
        // The root keeps the manager alive, so the returned pointer is only borrowed.
        WindowSceneManager* manager = root_->CreateWindowSceneManager(
            size, size, /*density=*/2, DEVICE_TYPE, BORDER_COLOR, BORDER_WIDTH);
        manager->InitUIData();
        manager->SetUIRoot(root_.get());
        manager->SetReleaseCallback([this](WindowSceneManager*) { ++releases_; });
        return manager;
    }

    int releases_ = 0;
    UIComponent child_;
    std::unique_ptr<UIComponentContainer> root_ = std::make_unique<UIViewRoot>();
};

TEST_F(SceneLifeTest, ManagerIsDestroyedWhenRootIsReleased) {
    Attach(100);
    // A weak pointer, so that the test itself does not keep the manager alive.
    const std::weak_ptr<WindowSceneManager> manager = child_.GetWindowSceneManager();
    EXPECT_TRUE(child_.IsAttachedToWindow());
    EXPECT_EQ(child_.GetDensity(), 2);
    UIComponentContainer inner;
    root_->AddComponent(&inner);
    inner.CheckComponentRootBeforeRelease();
    EXPECT_EQ(releases_, 0);  // only the release of a root ends the scene

    root_->CheckComponentRootBeforeRelease();
    // This call comes from the release of the root, and the later one from the manager's
    // destructor.
    EXPECT_EQ(releases_, 1);
    EXPECT_TRUE(manager.expired());
    EXPECT_FALSE(child_.IsAddedToScene());
    RunTasks();  // only now is the manager destroyed, and calls the release callback again
    EXPECT_EQ(releases_, 2);
}

TEST_F(SceneLifeTest, NewManagerReplacesOldAndLaysOutTree) {
    root_->SetWidth(MATCH_PARENT);
    Attach(100);
    Attach(200);
    // Only the replacement has called the callback so far. The old manager's destructor has not
    // run, because there was no RunTasks.
    EXPECT_EQ(releases_, 1);
    EXPECT_EQ(root_->GetWidth(), 200);
    EXPECT_TRUE(child_.IsAttachedToWindow());
}

TEST_F(SceneLifeTest, RootAndManagerMayBeDestroyedInAnyOrder) {
    {
        // This manager is a local variable, so it is destroyed right at the end of the block,
        // while the root lives on.
        WindowSceneManager first(100, 100, /*density=*/3, DEVICE_TYPE, BORDER_COLOR, BORDER_WIDTH);
        first.SetUIRoot(root_.get());
        EXPECT_EQ(child_.GetWindowSceneManager(), nullptr);  // the root has not created it
    }
    EXPECT_FALSE(child_.IsAddedToScene());

    WindowSceneManager second(100, 100, /*density=*/3, DEVICE_TYPE, BORDER_COLOR, BORDER_WIDTH);
    second.SetUIRoot(root_.get());
    // Gives the renderer the layer of the root, so that the last Sync has to replace a layer that
    // is gone by then.
    second.Sync();
    root_.reset();
    EXPECT_EQ(second.GetUIRoot(), nullptr);
    EXPECT_EQ(second.GetUISceneManager()->GetEventManager()->GetUIRoot(), nullptr);
    // Without a root there is nothing to traverse, and the call must simply return.
    second.DoTraverseHierarchy();
    EXPECT_THAT(CaptureLog([&] { second.Sync(); }), HasSubstr("no layer tree"));
}

TEST_F(SceneLifeTest, ReplacedRootOutlivesScene) {
    {
        WindowSceneManager manager(100, 100, /*density=*/3, DEVICE_TYPE, BORDER_COLOR,
                                   BORDER_WIDTH);
        manager.SetUIRoot(root_.get());
        // Takes the root out of the scene, so the manager's end must leave no link to the scene in
        // the tree.
        manager.SetUIRoot(nullptr);
        EXPECT_EQ(manager.GetUISceneManager()->GetEventManager()->GetUIRoot(), nullptr);
    }
    EXPECT_EQ(child_.GetSceneManager(), nullptr);
}

TEST_F(SceneLifeTest, FrameContinuesWhenListenerEndsScene) {
    // Each listener ends the scene from inside DoTraverseHierarchy, while the layout is being
    // reported. The case that gives the root away must be the last, as the others need it.
    const std::pair<const char*, std::function<void()>> listeners[] = {
        {"the root leaves its scene", [&] { root_->CheckComponentRootBeforeRelease(); }},
        {"the root gets another manager",
         [&] {
             root_->CreateWindowSceneManager(50, 50, /*density=*/2, DEVICE_TYPE, BORDER_COLOR,
                                             BORDER_WIDTH);
         }},
        {"the root is released", [&] { ReleaseOnUiThread(std::move(root_)); }},
    };
    for (const auto& [name, endScene] : listeners) {
        SCOPED_TRACE(name);
        WindowSceneManager* manager = Attach(100);
        root_->GetTreeObserver()->AddOnGlobalLayoutCallback(endScene);
        child_.RequestLayout();
        manager->DoTraverseHierarchy();
        // The manager is still used after its scene has ended. That works because it is destroyed
        // only in RunTasks, which must therefore come after this call.
        manager->Sync();
        RunTasks();
        EXPECT_FALSE(child_.IsAddedToScene());
        // How often the callback runs may differ between the cases, so one call is enough. The
        // exchange resets the count for the next case.
        EXPECT_GE(std::exchange(releases_, 0), 1);
        if (root_ != nullptr) {  // null after the last case
            // Otherwise this listener would run again in the next case, as soon as Attach lays out
            // the tree.
            root_->GetTreeObserver()->RemoveOnGlobalLayoutCallback(/*index=*/0);
        }
    }
}

}  // namespace
}  // namespace KIVO::QOR
