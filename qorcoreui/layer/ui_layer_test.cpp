/*
 * Tests the layer tree from the setters to the drawn picture. Most tests add layers below `root_`,
 * change them and call `root_.Update()`, since absolute positions, clip rectangles and combined
 * alphas are expected to be current only after it. Others check which changes mark a layer dirty
 * and request a frame, and how groups order, move and delete their children. The drawing tests
 * render a group straight into a small raster and compare single pixels.
 */
#include "qorcoreui/layer/ui_layer.h"

#include <array>

#include "gmock/gmock.h"
#include "qorcoreui/layer/ui_layer_group.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/canvas/i_element.h"
#include "testing/capture_log.h"
#include "testing/engine_fixture.h"
#include "testing/raster.h"
#include "testing/task_layer.h"

namespace KIVO::QOR {
namespace {

using Colors::RgbPalette;
using Testing::Add;
using Testing::ColorLayer;
using ::testing::HasSubstr;

// The root covers 100 x 100 pixels and has been updated once before a test begins. The clipping
// tests rely on this size.
class UILayerTest : public EngineFixture {
protected:
    UILayerTest() {
        root_.SetRect({0, 0, 100, 100});
        root_.Update();
    }

    /// Makes the layer and its ancestors clean, and ends a request for a frame.
    void ClearMarks(UILayer& layer) {
        layer.ResetDirty();
        // Only the path up to the root is cleared. Siblings of the layer and of its ancestors keep
        // their marks.
        for (UILayer* above = layer.GetParent(); above != nullptr; above = above->GetParent()) {
            above->ResetDirty();
        }
        // Without this, a request left from the setup would make a later IsFrameRequested true
        // whatever the test changes.
        Tick();
    }

    /// Draws the layers below `group` into a picture of 40 x 20 pixels, without a scene graph.
    static Testing::Raster DrawPicture(UILayerGroup& group) {
        // Positions in the picture are relative to `group`, whose own position is ignored: a group
        // at (40, 40) still starts at pixel (0, 0).
        Testing::Raster raster(40, 20);
        CanvasHolder holder(&raster.GetCanvas());
        group.RenderToCanvas(&holder);
        return raster;
    }

    // Deletes the layers that Add puts below it, so the tests hold mere references to them.
    UILayerGroup root_;
};

TEST_F(UILayerTest, ChangeMarksLayerAndAncestorsAndRequestsFrame) {
    UILayerGroup& group = Add<UILayerGroup>(root_);
    UILayer& layer = Add<UILayer>(group);
    // The changes pile up on one layer, so their order matters. The pivot comes after scale and
    // rotation because it marks nothing while the layer has neither.
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"position", [&] { layer.SetPosition(1, 2); }},
        {"width", [&] { layer.SetWidth(10); }},
        {"height", [&] { layer.SetHeight(10); }},
        {"scale", [&] { layer.SetScaleX(2); }},
        {"rotation", [&] { layer.SetRotation(90); }},
        {"pivot", [&] { layer.SetPivotY(5); }},
        {"alpha", [&] { layer.SetAlpha(1); }},
        {"draw flag", [&] { layer.SetDrawEnable(false); }},
        {"render flag", [&] { layer.SetRenderFlag(false); }},
    };
    for (const auto& [name, change] : changes) {
        // Clears the marks of the previous change, so that what is checked below comes from this
        // one alone.
        ClearMarks(layer);
        change();
        EXPECT_TRUE(layer.IsDirty() && group.IsChildDirty() && root_.IsChildDirty()) << name;
        EXPECT_TRUE(IsFrameRequested()) << name;
    }
}

TEST_F(UILayerTest, SettersThatChangeNothingVisibleLeaveLayerClean) {
    UILayer& layer = Add<UILayer>(root_);
    layer.SetRect({1, 2, 10, 10});
    ClearMarks(layer);
    layer.SetRect({1, 2, 10, 10});
    EXPECT_TRUE(layer.IsClean()) << "the same rectangle";
    layer.SetPivotX(5);
    EXPECT_TRUE(layer.IsClean()) << "a pivot without scale and rotation";
    // ClearMarks ran once, before both setters, so this covers the rectangle and the pivot
    // together.
    EXPECT_FALSE(IsFrameRequested());
}

// Does not use the fixture, because the case needs a thread for which no director exists.
TEST(UILayerWithoutFrames, InvalidateWithoutDirectorMarksAndLogs) {
    if (QORUIDirector::InstanceForThread() != nullptr) {
        GTEST_SKIP() << "an earlier test has made a director for the whole process";
    }
    UILayer layer;
    EXPECT_THAT(CaptureLog([&] { layer.Invalidate(); }),
                HasSubstr("Please call Invalidate in UITread!"));
    // The mark is set even though there is no director for the thread.
    EXPECT_TRUE(layer.IsDirty());
}

TEST_F(UILayerTest, AlphasOfAncestorsMultiply) {
    UILayerGroup& outer = Add<UILayerGroup>(root_);
    UILayerGroup& inner = Add<UILayerGroup>(outer);
    UILayer& layer = Add<UILayer>(inner);
    root_.Update();
    EXPECT_FALSE(layer.HasCombinedAlpha());

    outer.SetAlpha(0.5f);
    root_.Update();
    // The layer's own alpha is untouched. That of an ancestor is enough.
    EXPECT_TRUE(layer.HasCombinedAlpha());
    EXPECT_FLOAT_EQ(layer.GetCombinedAlpha(), 0.5f);

    inner.SetAlpha(0.5f);
    layer.SetAlpha(0.5f);
    root_.Update();
    // 0.5 of `outer` * 0.5 of `inner` * 0.5 of the layer.
    EXPECT_FLOAT_EQ(layer.GetCombinedAlpha(), 0.125f);
}

TEST_F(UILayerTest, AlphaIsLimitedToItsRange) {
    UILayer& layer = Add<UILayer>(root_);
    layer.SetAlpha(1.5f);
    EXPECT_EQ(layer.GetAlpha(), 1);
    layer.SetAlpha(-2);
    EXPECT_EQ(layer.GetAlpha(), 0);
    // Every ordered comparison with NaN is false, so a plain std::clamp would hand it through. The
    // expected result is 0.
    layer.SetAlpha(NAN);
    EXPECT_EQ(layer.GetAlpha(), 0);
}

TEST_F(UILayerTest, LayerClipsLikeItsParentByDefault) {
    UILayerGroup& group = Add<UILayerGroup>(root_);
    UILayer& layer = Add<UILayer>(group);
    group.SetRect({50, 50, 20, 20});
    layer.SetRect({10, 10, 20, 20});
    root_.Update();
    EXPECT_TRUE(layer.NeedClip());
    // The group spans 50 to 70 on both axes and the layer 60 to 80, which leaves 60 to 70 in
    // common.
    EXPECT_EQ(layer.GetClipRect(), RectT<int>(60, 60, 10, 10));

    group.SetClipEnable(false);
    root_.Update();
    // The layer has no clip setting of its own, so it follows the group when that one changes.
    EXPECT_FALSE(layer.NeedClip());
    EXPECT_EQ(layer.GetClipRect(), RectT<int>(60, 60, 20, 20)) << "the root still clips";

    // The layer now begins at x = 50 + 60 = 110, right of the root's edge at 100. The empty result
    // has to equal a default rectangle, with no leftover position.
    layer.SetPosition(60, 0);
    root_.Update();
    EXPECT_EQ(layer.GetClipRect(), RectT<int>()) << "outside";
}

TEST_F(UILayerTest, MovedGroupMovesItsLayers) {
    UILayerGroup& group = Add<UILayerGroup>(root_);
    UILayer& layer = Add<UILayer>(group);
    layer.SetRect({1, 1, 5, 5});
    root_.Update();
    int callbackCount = 0;
    // Set after the first Update, so that the initial placement is not counted.
    layer.SetComponentPositionChangeCallBack([&] { ++callbackCount; });

    group.SetPosition(10, 10);
    root_.Update();
    root_.Update();  // moves nothing, and calls no callback
    // The layer keeps its own position (1, 1), and the group adds (10, 10).
    EXPECT_EQ(layer.GetAbsPosition(), Vector2<int>(11, 11));
    EXPECT_EQ(callbackCount, 1);
}

TEST_F(UILayerTest, UpdateVisitsOnlyGroupsWithChanges) {
    // Counts how often Update reaches the layer, and otherwise behaves like a plain layer.
    struct CountingLayer : UILayer {
        bool Update(bool force, const RectT<int>* clip) override {
            ++visits;
            return UILayer::Update(force, clip);
        }
        int visits = 0;
    };
    UILayerGroup& group = Add<UILayerGroup>(root_);
    CountingLayer& deep = Add<CountingLayer>(Add<UILayerGroup>(group));
    UILayer& other = Add<UILayer>(root_);
    // Each change has to get Update down to `deep`, two groups below the root. The pivot is listed
    // although it leaves an unscaled layer clean: being clean for drawing does not mean that
    // Update may skip the layer.
    const struct {
        const char* name;
        std::function<void()> apply;
    } changes[] = {
        {"position", [&] { deep.SetPosition(1, 2); }},
        {"pivot", [&] { deep.SetPivotX(3); }},
        {"alpha", [&] { deep.SetAlpha(0.5); }},
        {"the group's alpha", [&] { group.SetAlpha(0.5); }},
        {"the group's position", [&] { group.SetPosition(4, 5); }},
        {"the group's clip", [&] { group.SetClipEnable(false); }},
    };
    root_.Update();
    for (const auto& change : changes) {
        deep.visits = 0;
        // Makes Update visit the children of the root, but no layers below them.
        other.SetWidth(other.GetWidth() + 1);
        root_.Update();
        // The control: a change elsewhere in the tree must not lead Update to `deep`. Otherwise
        // the count after the real change would prove nothing.
        EXPECT_EQ(deep.visits, 0) << change.name;
        change.apply();
        root_.Update();
        EXPECT_EQ(deep.visits, 1) << change.name;
    }
}

TEST_F(UILayerTest, LayerMovedByListenerFollowsInTheNextUpdate) {
    UILayerGroup& group = Add<UILayerGroup>(root_);
    UILayer& layer = Add<UILayer>(Add<UILayerGroup>(group));
    UILayer& other = Add<UILayer>(root_);
    group.SetPosition(4, 5);
    root_.Update();

    // Update visits the group before `other`, whose listener then moves the layer in the group.
    other.SetComponentPositionChangeCallBack([&] { layer.SetPosition(10, 10); });
    // Moves `other`, so that its listener runs in the middle of the next Update, when the group
    // has already been passed.
    other.SetPosition(1, 1);
    root_.Update();
    // With the dirty marks gone, the next Update has to find the moved layer by other means than
    // these marks.
    ClearMarks(layer);  // as the scene graph does in each frame
    root_.Update();
    // (4, 5) of the outer group plus (10, 10) of the layer. The group between them is at the
    // origin.
    EXPECT_EQ(layer.GetAbsPosition(), Vector2<int>(14, 15));
}

TEST_F(UILayerTest, PositionListenerMayDeleteLayers) {
    UILayer& first = Add<UILayer>(root_);
    UILayer& second = Add<UILayer>(root_);
    // Runs while the root is still going through its children, so Update must not touch `second`
    // afterwards. The reference dangles from here on.
    first.SetComponentPositionChangeCallBack([&] { delete &second; });
    root_.SetPosition(1, 1);
    root_.Update();
    // A deleted layer has left its group, so the group keeps no pointer to it.
    EXPECT_EQ(root_.GetChildrenCount(), 1U);
}

TEST_F(UILayerTest, InsertChildInsertsBeforeTheIndexOrAtTheEnd) {
    struct Case {
        int index;
        int expected;
    };
    constexpr int COUNT = 3;
    // COUNT is the first index past the present children. A larger or a negative one also means
    // the end.
    for (const Case& c : {Case{0, 0}, {1, 1}, {COUNT, COUNT}, {5, COUNT}, {-1, COUNT}}) {
        UILayerGroup group;
        for (int i = 0; i < COUNT; ++i) {
            Add<UILayer>(group);
        }
        // Declared after the group, so it is destroyed first and leaves the group. In the other
        // order the group could delete a layer that lives on the stack.
        UILayer layer;
        group.InsertChild(layer, c.index);
        EXPECT_EQ(group.GetChildIndex(layer), c.expected) << c.index;
        EXPECT_TRUE(layer.IsAdded());
    }
}

TEST_F(UILayerTest, AddChildMovesLayerFromItsFormerGroup) {
    UILayerGroup& oldGroup = Add<UILayerGroup>(root_);
    UILayerGroup& newGroup = Add<UILayerGroup>(root_);
    newGroup.SetPosition(30, 30);
    UILayer& layer = Add<UILayer>(oldGroup);
    root_.Update();
    // Clears the mark from adding the layer, so that the check below sees only the effect of
    // taking it away.
    oldGroup.ResetDirty();

    EXPECT_THAT(CaptureLog([&] { newGroup.AddChild(layer); }),
                HasSubstr("inserting UILayer that is into other UILayerGroup"));
    EXPECT_EQ(oldGroup.GetChildrenCount(), 0U);
    EXPECT_FALSE(oldGroup.IsClean()) << "its scene node still shows the layer";
    root_.Update();
    // The layer is at (0, 0) in its new group, so it takes over that group's position.
    EXPECT_EQ(layer.GetAbsPosition(), Vector2<int>(30, 30));
}

TEST_F(UILayerTest, GroupDeletesOnlyLayersDeletedWithParent) {
    struct Watched : UILayer {
        // The flag lies outside the layer, because it is read after the layer is gone.
        explicit Watched(bool& deleted) : deleted(deleted) {}
        ~Watched() override { deleted = true; }
        bool& deleted;
    };
    bool ownedLayerDeleted = false;
    bool otherLayerDeleted = false;
    // On the heap, so that the test can end the group while `other` still exists.
    auto group = std::make_unique<UILayerGroup>();
    Add<Watched>(*group, ownedLayerDeleted);
    Watched other(otherLayerDeleted);
    // Needed because `other` is on the stack, where the group must not delete it.
    other.deletedWithParent = false;
    group->AddChild(other);

    group.reset();
    EXPECT_TRUE(ownedLayerDeleted);
    EXPECT_FALSE(otherLayerDeleted);
    // A pointer left here would refer to the deleted group when `other` is itself destroyed.
    EXPECT_EQ(other.GetParent(), nullptr);
}

TEST_F(UILayerTest, GroupPassesStateAndDirectionToChildElements) {
    // Is a layer and its own element at once, and records what the group passes on.
    struct ElementLayer : UILayer, IElement {
        IElement* GetElement() const override { return element; }
        RectT<int> GetBounds() const override { return {}; }
        std::shared_ptr<IElementRenderPlugin> CreateElementRenderPlugin() override { return {}; }
        const IElement* GetCurrent() const override { return this; }
        void UpdateState(uint32_t value) override { state = value; }
        bool SetLayoutDirection(int value) override {
            // Stores the new direction and returns whether it differs from the old one: going from
            // 0 to 1 gives true, and 1 again gives false.
            return std::exchange(direction, value) != value;
        }
        int GetOptimalWidth() const override { return 0; }
        int GetOptimalHeight() const override { return 0; }

        IElement* element = this;  // in GetElement, `this` is const
        uint32_t state = 0;
        int direction = 0;
    };
    Add<UILayer>(root_);  // has no element
    const ElementLayer& layer = Add<ElementLayer>(root_);

    root_.SetElementLayoutDirection(/*direction=*/1);
    EXPECT_EQ(layer.direction, 1);

    constexpr uint32_t ANY_STATE = 0x40;
    constexpr uint32_t HIGHEST_BIT = 0x80000000;
    root_.UpdateElementState(ANY_STATE);
    EXPECT_EQ(layer.state, ANY_STATE);
    // A state with the highest bit is invalid, and becomes 0.
    root_.UpdateElementState(HIGHEST_BIT | ANY_STATE);
    // The state was 0x40 before, so this 0 was really passed on and is not the initial value.
    EXPECT_EQ(layer.state, 0U);
}

TEST_F(UILayerTest, RenderToCanvasDrawsVisibleLayersAtTheOrigin) {
    UILayerGroup& group = Add<UILayerGroup>(root_);
    group.SetRect({40, 40, 20, 20});
    group.SetScaleX(3);  // ignored, like the position
    group.SetClipEnable(false);
    Add<ColorLayer>(group, RectT<int>{0, 0, 10, 10}, RgbPalette::Red());
    Add<ColorLayer>(group, RectT<int>{0, 0, 20, 20}, RgbPalette::Blue()).SetDrawEnable(false);
    // Spans x = 25 to 30, while the group is 20 wide. Its own clip flag does not hide it as long
    // as the group has clipping off.
    Add<ColorLayer>(group, RectT<int>{25, 0, 5, 5}, RgbPalette::Black()).SetClipEnable(true);
    root_.Update();

    const Testing::Raster raster = DrawPicture(group);
    EXPECT_EQ(raster.At(2, 2), SK_ColorRED);
    // Row 12 lies below the red layer, which ends at 10, but inside the blue one, so blue would
    // show here.
    EXPECT_EQ(raster.At(2, 12), SK_ColorTRANSPARENT) << "the blue layer is hidden";
    EXPECT_EQ(raster.At(27, 2), SK_ColorBLACK) << "outside the group, which does not clip";
}

TEST_F(UILayerTest, RenderToCanvasUsesZOrderOnlyWithSortChildren) {
    UILayerGroup& group = Add<UILayerGroup>(root_);
    group.SetRect({0, 0, 20, 20});
    // Both layers fill the same rectangle, so the pixel shows whichever is drawn last.
    Add<ColorLayer>(group, RectT<int>{0, 0, 20, 20}, RgbPalette::Red()).zOrder = 1;
    Add<ColorLayer>(group, RectT<int>{0, 0, 20, 20}, RgbPalette::Green());
    root_.Update();
    EXPECT_EQ(DrawPicture(group).At(10, 10), SK_ColorGREEN) << "the last child";
    // Takes effect in the next drawing, without another Update.
    group.sortChildren = true;
    EXPECT_EQ(DrawPicture(group).At(10, 10), SK_ColorRED) << "the child with the highest zOrder";
}

/// A scroller of 10 x 10 pixels at (10, 0). Its content has a red layer, which covers the whole
/// picture unless it is clipped.
class ScrolledPictureTest : public UILayerTest {
protected:
    // In the picture, the scroller spans x = 10 to 20 and y = 0 to 10. The red layer spans x = 0
    // to 40 and y = -10 to 20.
    ScrolledPictureTest() {
        scroller_.SetRect({10, 0, 10, 10});
        content_.SetRect({0, -10, 10, 30});
        content_.scrollsInParent = true;
    }

    /// Returns the colours in the scroller, left of it, right of it and below it.
    std::array<SkColor, 4> Draw() {
        // No Update comes before this, so the drawing has to work from the current rectangles of
        // the layers, even after a test has moved one.
        const Testing::Raster raster = DrawPicture(root_);
        // The pixels lie directly on either side of the scroller's edges, so a clip that is off by
        // one pixel there is noticed.
        return {raster.At(10, 9), raster.At(9, 5), raster.At(20, 5), raster.At(10, 10)};
    }

    static constexpr SkColor RED = SK_ColorRED;
    static constexpr SkColor NONE = SK_ColorTRANSPARENT;

    // The order of these members matters: each one is added to the one before it.
    UILayerGroup& scroller_ = Add<UILayerGroup>(root_);
    UILayerGroup& content_ = Add<UILayerGroup>(scroller_);
    ColorLayer& red_ = Add<ColorLayer>(content_, RectT<int>{-10, 0, 40, 30}, RgbPalette::Red());
};

TEST_F(ScrolledPictureTest, ScrollerClipsLayerUnlessItIsNeverClipped) {
    red_.SetClipMode(UILayer::CLIP_BY_SCROLLERS);
    EXPECT_EQ(Draw(), (std::array{RED, NONE, NONE, NONE}));
    red_.SetClipMode(UILayer::CLIP_NEVER);
    EXPECT_EQ(Draw(), (std::array{RED, RED, RED, RED}));
}

TEST_F(ScrolledPictureTest, NeverClippedLayerDisappearsWhenScrolledOutOfView) {
    red_.SetClipMode(UILayer::CLIP_NEVER);
    EXPECT_EQ(Draw(), (std::array{RED, RED, RED, RED}));
    content_.SetPosition(0, 10);  // the content now begins below the scroller
    // The content now spans y = 10 to 40 and misses the scroller's rows 0 to 10. The red layer
    // would still cover (10, 10), so it is left out as a whole, not clipped.
    EXPECT_EQ(Draw(), (std::array{NONE, NONE, NONE, NONE}));
}

TEST_F(UILayerTest, RenderToCanvasMultipliesAlphas) {
    UILayerGroup& group = Add<UILayerGroup>(root_);
    UILayerGroup& inner = Add<UILayerGroup>(group);
    group.SetRect({40, 40, 20, 20});
    inner.SetRect({0, 0, 10, 10});
    Add<ColorLayer>(inner, RectT<int>{0, 0, 10, 10}, RgbPalette::Red()).SetAlpha(0.8f);
    Add<ColorLayer>(group, RectT<int>{10, 0, 10, 10}, RgbPalette::Red());
    inner.SetAlpha(0.5f);
    group.SetAlpha(0.1f);  // ignored, like all properties of the layer that is drawn

    const Testing::Raster raster = DrawPicture(group);
    // 0.4 * 255 is 102. If the 0.1 of `group` counted too, the result would be about 10.
    EXPECT_EQ(SkColorGetA(raster.At(5, 5)), 0.4 * 255);  // 0.8 of the layer * 0.5 of `inner`
    EXPECT_EQ(raster.At(15, 5), SK_ColorRED);
}

TEST_F(UILayerTest, RenderToCanvasClipsBetweenClipBeginAndRestore) {
    const RectT<int> rect{10, 0, 20, 20};
    // The centre is relative to the layer at (10, 0), so the circle lies around (20, 10) in the
    // picture.
    const auto circle =
        std::make_shared<CircleBoundary>(/*cx=*/10.0f, /*cy=*/10.0f, /*radius=*/10.0f);
    // The ClipBeginLayer clips the layers after it to the circle, and the RestoreLayer ends that
    // clip. Neither SetClipEnable nor SetDrawEnable changes this.
    Add<Testing::ClipBeginLayer>(root_, rect, circle).SetClipEnable(true);
    Add<ColorLayer>(root_, rect, RgbPalette::Red());
    Add<Testing::RestoreLayer>(root_, rect).SetDrawEnable(false);
    Add<ColorLayer>(root_, RectT<int>{0, 0, 5, 5}, RgbPalette::Blue());
    root_.Update();

    Testing::Raster raster = DrawPicture(root_);
    EXPECT_EQ(raster.At(20, 10), SK_ColorRED);
    // Inside the red rectangle, but 9 pixels from the centre on both axes, which is about 12.7 and
    // more than the radius of 10.
    EXPECT_EQ(raster.At(11, 1), SK_ColorTRANSPARENT) << "outside the circle";
    // Far outside the circle, so blue appears here only if the clip has ended.
    EXPECT_EQ(raster.At(2, 2), SK_ColorBLUE) << "after the clip";
    // A Skia canvas starts with a save count of 1.
    EXPECT_EQ(raster->getSaveCount(), 1) << "no save is left open";
    EXPECT_TRUE(raster->getTotalMatrix().isIdentity());
}

TEST_F(UILayerTest, RenderToCanvasLeavesOutShadows) {
    Add<Testing::ShadowLayer>(root_, RectT<int>{35, 0, 5, 5});
    root_.Update();
    // Two pixels below the layer, which ends at y = 5, so only something drawn outside its
    // rectangle could colour this pixel.
    EXPECT_EQ(DrawPicture(root_).At(37, 7), SK_ColorTRANSPARENT);
}

}  // namespace
}  // namespace KIVO::QOR
