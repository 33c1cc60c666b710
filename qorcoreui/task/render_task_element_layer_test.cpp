#include "qorcoreui/task/render_task_element_layer.h"

#include "gtest/gtest.h"
#include "qorcoreui/task/scale_mode_calculater.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"

namespace KIVO::QOR {
namespace {

class FakeElement : public IElement {
public:
    RectT<int> GetBounds() const override { return {}; }
    std::shared_ptr<IElementRenderPlugin> CreateElementRenderPlugin() override { return nullptr; }
    const IElement* GetCurrent() const override { return current; }
    void UpdateState(uint32_t) override {}
    bool SetLayoutDirection(int) override { return false; }
    int GetOptimalWidth() const override { return 200; }
    int GetOptimalHeight() const override { return 100; }

    IElement* current = this;
};

/// Stores the place and the size at which it was asked to draw.
class RecordingPlugin : public IElementRenderPlugin {
public:
    void DrawElement(CanvasHolder& holder, const IElement*, int width, int height) override {
        SkMatrix matrix;
        holder.GetMatrix(matrix);
        drawn = {matrix.getTranslateX(), matrix.getTranslateY(), static_cast<float>(width),
                 static_cast<float>(height)};
    }

    Rect drawn;
};

class RenderTaskElementLayerTest : public ::testing::Test {
protected:
    RenderTaskElementLayerTest() {
        task_.SetWidth(100);
        task_.SetHeight(80);
        task_.SetElement(&element_);
        task_.SetRenderPlugin(plugin_);
    }

    Rect Draw() {
        plugin_->drawn = {};
        CanvasHolder holder;
        task_.Render(holder);
        return plugin_->drawn;
    }

    FakeElement element_;
    std::shared_ptr<RecordingPlugin> plugin_ = std::make_shared<RecordingPlugin>();
    RenderTaskElementLayer task_;
};

TEST_F(RenderTaskElementLayerTest, PluginGetsWholeAreaWithoutScaleMode) {
    EXPECT_EQ(Draw(), Rect(0, 0, 100, 80));
}

TEST_F(RenderTaskElementLayerTest, ScaleModeFitsElementIntoArea) {
    Draw();  // still without a scale mode
    task_.SetScaleMode(ScaleModeCalculater::FIT_CENTER);
    // Half of 200 x 100, centred in 100 x 80.
    EXPECT_EQ(Draw(), Rect(0, 15, 100, 50));
}

TEST_F(RenderTaskElementLayerTest, ScaledElementIsPlacedAtWholePixels) {
    task_.SetScaleMode(ScaleModeCalculater::FIT_CENTER);
    task_.SetHeight(81);  // an element of 100 x 50 is centred at 15.5
    EXPECT_EQ(Draw(), Rect(0, 15, 100, 50));
}

TEST_F(RenderTaskElementLayerTest, ItemsOfPluginCountAsShared) {
    EXPECT_FALSE(task_.HasSharedItems());
    Draw();
    EXPECT_TRUE(task_.HasSharedItems());
}

TEST_F(RenderTaskElementLayerTest, DrawsNothingForElementWithoutCurrentChild) {
    element_.current = nullptr;
    EXPECT_EQ(Draw(), Rect());
    EXPECT_FALSE(task_.HasSharedItems());
}

}  // namespace
}  // namespace KIVO::QOR
