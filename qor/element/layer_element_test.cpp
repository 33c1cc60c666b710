#include "qor/element/layer_element.h"

#include <cstdint>
#include <functional>
#include <memory>

#include "qor/element/test_elements.h"
#include "testing/capture_log.h"

namespace KIVO::QOR {
namespace {

using Props = LayerElement::LayerSharedProps;

/// Tests a stack of two layers, usually drawn in 100 x 100 pixels. The inlays of a layer are its
/// distances from the sides of the stack. Places have the form {x, y, width, height}.
class LayerElementTest : public testing::Test {
protected:
    // The indices of the two layers.
    static constexpr size_t BACK = 0;
    static constexpr size_t FRONT = 1;

    LayerElementTest() { stack_.AddElements({&back_, nullptr, &front_}); }  // skips null

    /// Returns where a layer is drawn. With `scaled`, the stack is laid out in the size that it
    /// needs, and then scaled to fit into `drawSize`.
    RectT<int> Place(size_t index, SizeT<int> drawSize = {100, 100}, bool scaled = false) const {
        return stack_.GetItems(drawSize, scaled).at(index).rect;
    }

    Box back_{40, 40};
    Box front_{20, 20};
    LayerElement stack_;
};

TEST_F(LayerElementTest, LayerWithoutSizeFillsSpaceBetweenInlays) {
    EXPECT_EQ(Place(BACK), RectT<int>(0, 0, 100, 100));
    stack_.SetElementInlay(FRONT, 1, 2, 3, 4);  // left, top, right, bottom
    EXPECT_EQ(Place(FRONT), RectT<int>(1, 2, 96, 94));
    stack_.SetElementInlay(FRONT, 70, 0, 70, 0);  // leaves no space
    EXPECT_TRUE(Place(FRONT).IsEmpty());
}

TEST_F(LayerElementTest, GravityPlacesLayerBetweenItsInlays) {
    stack_.SetElementSize(FRONT, 30, 20);
    stack_.SetElementInlayRtl(FRONT, 10, 5, 20, 15);  // start, top, end, bottom

    const struct {
        uint64_t gravity;
        RectT<int> ltr;
        int rtlX;  // all else is the same as from left to right
    } cases[] = {
        {0, {10, 5, 30, 20}, 60},
        {GRAVITY_START | GRAVITY_TOP, {10, 5, 30, 20}, 60},
        {GRAVITY_END | GRAVITY_BOTTOM, {50, 65, 30, 20}, 20},
        {GRAVITY_LEFT, {10, 5, 30, 20}, 20},
        {GRAVITY_RIGHT, {50, 5, 30, 20}, 60},
        {GRAVITY_CENTER, {30, 35, 30, 20}, 40},
        {GRAVITY_FILL, {0, 0, 100, 100}, 0},  // ignores the size and the inlays
    };
    for (const auto& [gravity, ltr, rtlX] : cases) {
        stack_.SetElementAlignment(FRONT, gravity);
        stack_.SetLayoutDirection(LAYOUT_DIRECTION_LTR);
        EXPECT_EQ(Place(FRONT), ltr) << gravity;
        stack_.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
        EXPECT_EQ(Place(FRONT), RectT<int>(rtlX, ltr.y, ltr.width, ltr.height)) << gravity;
    }
}

TEST_F(LayerElementTest, GravityDoesNotMoveLayerWithoutSize) {
    // One element without an optimal size, and one with: this makes no difference.
    Box sizeless;
    stack_.ReplaceElement(BACK, &sizeless);
    for (const uint64_t gravity : {GRAVITY_CENTER, GRAVITY_END | GRAVITY_BOTTOM, GRAVITY_RIGHT,
                                   GRAVITY_LEFT, GRAVITY_START | GRAVITY_TOP}) {
        for (const int direction : {LAYOUT_DIRECTION_LTR, LAYOUT_DIRECTION_RTL}) {
            stack_.SetLayoutDirection(direction);
            for (const size_t layer : {BACK, FRONT}) {
                stack_.SetElementAlignment(layer, gravity);
                stack_.SetElementInlay(layer, 1, 2, 3, 4);
                EXPECT_EQ(Place(layer), RectT<int>(1, 2, 96, 94)) << gravity;
            }
        }
    }
}

TEST_F(LayerElementTest, LayerWithoutSizeDoesNotShrinkScaledContent) {
    Box sizeless;  // has no optimal size
    stack_.ReplaceElement(BACK, &sizeless);
    stack_.ReplaceElement(FRONT, &sizeless);
    stack_.SetElementInlay(FRONT, 10, 10, 10, 10);
    EXPECT_EQ(Place(FRONT, {100, 100}, /*scaled=*/true), RectT<int>(10, 10, 80, 80));
}

TEST_F(LayerElementTest, ScaledContentIsCentredAndMirrored) {
    // The content is as large as the back element: 40 x 40. It is scaled to 80 x 80.
    constexpr SizeT<int> WIDE{200, 80};
    // The front layer has no size. It fills what its inlays leave: 25 x 20, at 10 from the start.
    // That is scaled to 50 x 40, at 20 from the start.
    stack_.SetElementInlayRtl(FRONT, 10, 0, 5, 20);

    EXPECT_EQ(Place(BACK, WIDE, /*scaled=*/true), RectT<int>(60, 0, 80, 80));
    EXPECT_EQ(Place(FRONT, WIDE, /*scaled=*/true), RectT<int>(80, 0, 50, 40));
    stack_.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    EXPECT_EQ(Place(BACK, WIDE, /*scaled=*/true), RectT<int>(60, 0, 80, 80));
    EXPECT_EQ(Place(FRONT, WIDE, /*scaled=*/true), RectT<int>(70, 0, 50, 40));
    EXPECT_EQ(Place(BACK, {80, 200}, /*scaled=*/true), RectT<int>(0, 60, 80, 80));
}

TEST_F(LayerElementTest, SizeOfAnyLayerReplacesOptimalSizes) {
    // The content is 10 x 5 now, and not as large as the elements. So it is scaled by 10, and
    // centred. The back layer fills it.
    stack_.SetElementSize(FRONT, 10, 5);
    EXPECT_EQ(Place(BACK, {100, 100}, /*scaled=*/true), RectT<int>(0, 25, 100, 50));
}

TEST_F(LayerElementTest, UnscaledLayerKeepsExactHeight) {
    for (int height = 1; height <= 100; height++) {
        stack_.SetElementSize(FRONT, 97, height);
        ASSERT_EQ(Place(FRONT).height, height);
    }
}

TEST_F(LayerElementTest, PaddingModeTakesLargestPaddingOrSum) {
    back_.left = 4;
    back_.bottom = 6;
    front_.left = 3;
    // A padding has the form {left, top, right - left, bottom - top}. At first the stack has the
    // padding 0, whatever its layers have.
    EXPECT_EQ(PaddingOf(stack_), Element::EMPTY_RECT);

    // On the negative sides, the paddings of the layers are used.
    stack_.SetPadding(-1, 1, -1, -1);
    EXPECT_EQ(PaddingOf(stack_), RectT<int>(4, 1, -4, 5));

    // In this mode, the left paddings add up: 4 + 3.
    stack_.SetPaddingMode(LayerElement::DEPENDENT);
    EXPECT_EQ(PaddingOf(stack_), RectT<int>(7, 1, -7, 5));
    EXPECT_EQ(Place(FRONT), RectT<int>(4, 0, 96, 94));  // inside the padding of the back element
}

TEST_F(LayerElementTest, StartAndEndPaddingTurnOnAutoMirror) {
    back_.left = 20;  // has no effect, as all sides of the stack are set
    EXPECT_FALSE(stack_.GetAutoMirror());
    stack_.SetPaddingRtl(8, 0, 4, 0);  // start, top, end, bottom
    EXPECT_EQ(PaddingOf(stack_), RectT<int>(8, 0, -4, 0));
    EXPECT_TRUE(stack_.GetAutoMirror());
}

TEST_F(LayerElementTest, MisuseIsLoggedAndChangesNothing) {
    Props empty;
    // Each call checks its result. The text is a part of what it logs.
    const std::pair<std::function<bool()>, const char*> cases[] = {
        {[&] { return stack_.AddElement(nullptr) == -1; }, "element can't be nullptr"},
        {[&] { return stack_.ReplaceElement(2, &back_) == -1; }, "incorrect index value"},
        {[&] { return !stack_.SetElementSize(BACK, -2, 10); }, "incorrect width value"},
        {[&] { return !stack_.SetElementHeight(BACK, -2); }, "incorrect height value"},
        {[&] { return stack_.GetElementAlignment(2) == LayerElement::NO_ALIGNMENT; },
         "incorrect index value"},
        {[&] { return LayerElement().GetTop() == nullptr; }, "layer list is empty"},
        {[&] {
             stack_.SetPaddingMode(2);
             return stack_.GetPaddingMode() == LayerElement::INDEPENDENT;
         },
         "padding mode"},
        {[&] { return empty.CloneItemFrom(empty, 3), true; }, "copying item for index=3"},
    };
    ChangeCounter counter(stack_);
    for (const auto& each : cases) {
        EXPECT_NE(CaptureLog([&] { EXPECT_TRUE(each.first()); }).find(each.second),
                  std::string::npos)
            << each.second;
    }
    EXPECT_EQ(counter.changes, 0);
}

TEST_F(LayerElementTest, ReplacedElementInvalidatesOnlyIfInAnotherLayer) {
    stack_.SetElementWidth(FRONT, 5);
    stack_.ReplaceElement(FRONT, &back_);
    EXPECT_EQ(stack_.GetElementWidth(FRONT), -1);  // the new layer has no size
    Box third;
    stack_.ReplaceElement(BACK, &third);  // the back element is still in the front layer

    ChangeCounter counter(stack_);
    front_.Invalidate();
    EXPECT_EQ(counter.changes, 0);
    back_.Invalidate();
    EXPECT_EQ(counter.changes, 1);
}

TEST_F(LayerElementTest, BoundsAreUnionOfElementsAndInlays) {
    back_.SetBounds({5, 5, 10, 10});
    front_.SetBounds({0, 0, 20, 8});
    // Inlays of the first layer have no effect on the bounds: hosts rely on that.
    stack_.SetElementInlay(BACK, 0, 0, 50, 50);
    stack_.SetElementInlay(FRONT, 0, 0, 3, 4);
    // The front element and its inlay reach to x = 20 + 3, the back element to y = 5 + 10.
    EXPECT_EQ(stack_.GetBounds(), RectT<int>(0, 0, 23, 15));
}

TEST_F(LayerElementTest, SharedLayersInvalidateAllTheirStacks) {
    // The shared layers take the place of those in the fixture.
    Props props;
    LayerElement other;
    stack_.SetSharedProps(&props);
    other.SetSharedProps(&props);
    other.AddElement(&front_);
    ChangeCounter first(stack_), second(other);

    front_.Invalidate();
    back_.Invalidate();  // is no longer in the stack
    EXPECT_EQ(first.Take(), 1);
    EXPECT_EQ(second.Take(), 1);
}

TEST_F(LayerElementTest, StacksHaveOwnLayersAfterSharedOnesAreDestroyed) {
    auto props = std::make_unique<Props>();
    LayerElement other;
    stack_.SetSharedProps(props.get());
    other.SetSharedProps(props.get());
    other.AddElement(&front_);
    ChangeCounter first(stack_), second(other);

    props.reset();
    EXPECT_EQ(other.GetCount(), 0U);
    EXPECT_EQ(second.Take(), 1);

    stack_.AddElement(&back_);
    first.Take();
    back_.Invalidate();
    EXPECT_EQ(first.Take(), 1);
}

TEST_F(LayerElementTest, StackCannotContainItselfThroughSharedLayers) {
    Props props;
    LayerElement other, inner;
    stack_.SetSharedProps(&props);
    other.SetSharedProps(&props);
    other.AddElements({&front_, &inner});

    EXPECT_NE(CaptureLog([&] { inner.SetSharedProps(&props); }), "");
    EXPECT_NE(CaptureLog([&] { other.AddElement(&stack_); }), "");
    EXPECT_EQ(inner.GetCount(), 0U);
    EXPECT_EQ(stack_.GetCount(), 2U);
}

TEST_F(LayerElementTest, ClonedLayerKeepsItsOwnElement) {
    stack_.SetPaddingMode(LayerElement::DEPENDENT);
    stack_.SetElementSize(BACK, 7, 8);
    const Props& source = static_cast<Props&>(*stack_.GetElementProps());
    Props props;
    props.CloneFrom(source);
    LayerElement clone;
    clone.SetSharedProps(&props);
    EXPECT_EQ(clone.AddElement(&front_), 0);
    props.CloneItemFrom(source, 0);  // copies the size of the layer, but not its element

    EXPECT_EQ(clone.GetPaddingMode(), LayerElement::DEPENDENT);
    EXPECT_EQ(clone.GetElementHeight(0), 8);
    EXPECT_EQ(clone.GetElement(0), &front_);
}

}  // namespace
}  // namespace KIVO::QOR
