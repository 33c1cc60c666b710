#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "base/call_if_set.h"
#include "gtest/gtest.h"
#include "qor/component/ui_component_container.h"
#include "qor/component/ui_scene_manager.h"
#include "qor/component/window_scene_manager.h"
#include "qor/element/shape_element.h"
#include "testing/output_fixture.h"

namespace KIVO::QOR {

/// A window filled by a white root container, which leaves each child at its own position.
///
///     UIComponent& box = Add(root_, {10, 10, 20, 20});
///     Paint(box, SK_ColorRED);
///     Draw();
///     EXPECT_EQ(received.At(15, 15), SK_ColorRED);
class RootFixture : public OutputFixture {
protected:
    // The look of the default focus border.
    static constexpr SkColor FOCUS_COLOR = 0xFF0040FF;
    static constexpr int FOCUS_WIDTH = 2;

    explicit RootFixture(int width = SIZE, int height = SIZE, float density = 3, int deviceType = 0)
        : OutputFixture(width, height) {
        Paint(root_, SK_ColorWHITE);
        CreateWindow(root_, width, height, density, deviceType);
        window_ = root_.GetWindowSceneManager();
        window_->SetRenderTarget(&Output());
        window_->SetUIRoot(&root_);
        FinishDrawing();  // the render thread logs as it starts, and a test may capture the log
    }

    ~RootFixture() override {
        StopFrames();
        while (!owned_.empty()) {
            // The object leaves the list before its destructor runs: that may call a listener that
            // uses Make.
            const std::shared_ptr<void> last = std::move(owned_.back());
            owned_.pop_back();
        }
        RunTasks();  // destroys released objects while the root still exists
    }

    WindowSceneManager& Window() { return *window_; }
    UISceneManager& Scene() { return *window_->GetUISceneManager(); }

    /// Opens another window like the fixture's own, but without an output. `root` fills the window,
    /// which is destroyed with it.
    WindowSceneManager& OpenWindow(UIComponentContainer& root) {
        WindowSceneManager& window = CreateWindow(root, Scene().GetWidth(), Scene().GetHeight(),
                                                  Scene().GetDensity(), Scene().GetDeviceType());
        window.SetUIRoot(&root);
        return window;
    }

    /// Ticks until no frame is requested, and calls `afterEach` after each tick. Returns the number
    /// of ticks.
    int RunUntilIdle(const std::function<void()>& afterEach = {}) {
        constexpr int MOST_FRAMES = 2000;
        int frames = 0;
        for (; frames < MOST_FRAMES && Tick(); ++frames) {
            CallIfSet(afterEach);
        }
        EXPECT_LT(frames, MOST_FRAMES) << "the frames never end";
        return frames;
    }

    /// Creates an object that lives as long as the fixture. Such objects are destroyed in reverse
    /// order: after the members of a derived fixture, and before the root.
    template <typename T, typename... Arguments>
    T& Make(Arguments&&... arguments) {
        const auto object = std::make_shared<T>(std::forward<Arguments>(arguments)...);
        owned_.push_back(object);
        return *object;
    }

    /// Appends `child` to `parent`. The next layout gives it this frame.
    static void Place(UIComponentContainer& parent, UIComponent& child, const RectT<int>& frame) {
        child.SetPosition({frame.x, frame.y});
        child.SetWidth(frame.width);
        child.SetHeight(frame.height);
        parent.AddComponent(&child);
    }

    /// Creates a component that lives as long as the fixture, and places it in `parent`.
    template <typename T = UIComponent, typename... Arguments>
    T& Add(UIComponentContainer& parent, const RectT<int>& frame, Arguments&&... arguments) {
        T& child = Make<T>(std::forward<Arguments>(arguments)...);
        Place(parent, child, frame);
        return child;
    }

    /// Gives the component a background of one colour.
    ShapeElement& Paint(UIComponent& component, SkColor color) {
        ShapeElement& background = Make<ShapeElement>();
        background.SetColor(Colors::RgbColor::FromArgbInt(color));
        component.SetBackground(&background);
        return background;
    }

private:
    /// Creates a window that `root` will fill. SetUIRoot then shows the root there.
    static WindowSceneManager& CreateWindow(UIComponentContainer& root, int width, int height,
                                            float density, int deviceType) {
        root.SetWidth(MATCH_PARENT);
        root.SetHeight(MATCH_PARENT);
        WindowSceneManager& window = *root.CreateWindowSceneManager(
            width, height, density, deviceType, FOCUS_COLOR, FOCUS_WIDTH);
        window.InitUIData();
        return window;
    }

    void UpdateScene() override { window_->DoTraverseHierarchy(); }
    void SyncScene() override { window_->Sync(); }
    void ProcessScene() override { window_->Process(); }

    std::vector<std::shared_ptr<void>> owned_;
    std::shared_ptr<WindowSceneManager> window_;

protected:
    UIComponentContainer root_;  // declared last, so that it is destroyed before its window
};

}  // namespace KIVO::QOR
