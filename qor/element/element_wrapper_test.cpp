/*
 * Checks how state passes between elements that hold another element, and between elements that
 * share properties. A Box serves as the inner element: a test changes the outer element and reads
 * the effect from the box. The crop tests keep shared properties in a unique_ptr of their own, and
 * look at what the elements report after a change, a copy or the destruction of these properties.
 * The last tests work out how inlays, given in pixels and in shares, alter bounds, paddings and
 * optimal sizes.
 */
#include "qor/element/element_wrapper.h"

#include <memory>

#include "gtest/gtest.h"
#include "qor/element/crop_element.h"
#include "qor/element/inlaid_element.h"
#include "qor/element/test_elements.h"

namespace KIVO::QOR {
namespace {

using CropProps = CropElement::CropElementSharedProps;

TEST(ElementWrapper, NewElementGetsStateOfWrapper) {
    Box old, box(7, 8);
    ElementWrapper wrapper(&old);
    wrapper.SetVisible(false, /*restart=*/false);
    wrapper.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    wrapper.UpdateState(STATE_PRESSED);
    wrapper.SetBounds({1, 2, 3, 4});

    // All the settings were made while the wrapper held `old`, so `box` can only get them through
    // this call.
    wrapper.SetElement(&box);

    EXPECT_FALSE(box.IsVisible());
    EXPECT_TRUE(box.IsLayoutRtl());
    EXPECT_EQ(box.state, STATE_PRESSED);
    EXPECT_EQ(box.GetBounds(), RectT<int>(1, 2, 3, 4));
    // This is the height that the box was made with, not the height 4 of the bounds.
    EXPECT_EQ(wrapper.GetOptimalHeight(), 8);
}

TEST(ElementWrapper, ReplacedElementNoLongerInvalidatesWrapper) {
    Box old, box;
    ElementWrapper wrapper(&old);
    wrapper.SetElement(&box);
    // Created after the exchange, so that only later changes count.
    ChangeCounter counter(wrapper);
    old.Invalidate();
    EXPECT_EQ(counter.changes, 0);
}

TEST(ElementWrapper, HasTypeOfElementUntilElementIsDestroyed) {
    auto crop = std::make_unique<CropElement>();
    ElementWrapper inner(crop.get());
    ElementWrapper outer(&inner);
    EXPECT_EQ(outer.GetType(), Element::TYPE_CROP);
    EXPECT_EQ(outer.Unwrap(), crop.get());

    // Only the innermost element goes. `outer` still holds `inner`, so its answers have to come
    // through a wrapper that has become empty.
    crop.reset();
    outer.SetAlpha(3);  // without effect
    EXPECT_EQ(outer.GetType(), Element::TYPE_EMPTY_WRAPPER);
    EXPECT_EQ(outer.GetAlpha(), 255);
    EXPECT_EQ(outer.GetOptimalWidth(), -1);
    EXPECT_EQ(PaddingOf(outer), Element::EMPTY_RECT);
}

TEST(CropElement, InitialRankMustBeNewAndInRange) {
    CropElement crop;
    crop.SetRankCallback([](int) { return false; });  // the result is ignored
    EXPECT_FALSE(crop.SetInitialRank(Element::MAX_RANK + 1));
    EXPECT_FALSE(crop.SetInitialRank(-5));
    EXPECT_TRUE(crop.SetInitialRank(5000));
    EXPECT_FALSE(crop.SetInitialRank(5000));  // the present rank
}

TEST(CropElement, InitialRankIsStoredInSharedProps) {
    CropElement crop, other;
    // Null makes the element create properties, which the test then owns. As `props` is declared
    // after both elements, it is destroyed first, while they still use it.
    const std::unique_ptr<CropProps> props(crop.SetSharedProps(nullptr, /*copy=*/false));
    crop.SetInitialRank(5000);
    other.SetSharedProps(props.get(), /*copy=*/false);
    EXPECT_EQ(other.GetRank(), 5000);
}

TEST(CropElement, SharedPropsChangeAllSharers) {
    CropElement source, sharing;
    const std::unique_ptr<CropProps> props(source.SetSharedProps(nullptr, /*copy=*/false));
    // Without a copy, the same pointer comes back. It already has an owner, so it must not go into
    // a second unique_ptr.
    EXPECT_EQ(sharing.SetSharedProps(props.get(), /*copy=*/false), props.get());
    source.SetCropOrientation(CropElement::VERTICAL);
    EXPECT_EQ(sharing.GetCropOrientation(), CropElement::VERTICAL);
}

TEST(CropElement, CopiedPropsStayIndependent) {
    CropElement source, copying;
    std::unique_ptr<CropProps> props(source.SetSharedProps(nullptr, /*copy=*/false));
    source.SetAlignment(GRAVITY_TOP);
    // The copy is a new object and needs an owner of its own. It is made between the two changes,
    // so it has the alignment but not the orientation.
    const std::unique_ptr<CropProps> copy(copying.SetSharedProps(props.get(), /*copy=*/true));
    source.SetCropOrientation(CropElement::VERTICAL);
    EXPECT_EQ(copying.GetCropOrientation(), CropElement::HORIZONTAL);
    props.reset();
    EXPECT_EQ(copying.GetAlignment(), GRAVITY_TOP);
}

TEST(CropElement, DestroyedPropsLeaveDefaults) {
    CropElement source, sharing;
    std::unique_ptr<CropProps> props(source.SetSharedProps(nullptr, /*copy=*/false));
    source.SetAlignment(GRAVITY_TOP);
    sharing.SetSharedProps(props.get(), /*copy=*/false);
    // This element is destroyed before `props`.
    CropElement().SetSharedProps(props.get(), /*copy=*/false);
    // Two elements still use the properties here. Both fall back to GRAVITY_LEFT, although
    // GRAVITY_TOP was set.
    props.reset();
    EXPECT_EQ(source.GetAlignment(), GRAVITY_LEFT);
    EXPECT_EQ(sharing.GetAlignment(), GRAVITY_LEFT);
}

// Inlays have the order left, top, right, bottom. A padding has the form {left, top, right - left,
// bottom - top}.

TEST(InlaidElement, InvalidInlaysCountAsZero) {
    Box box;
    InlaidElement inlaid(&box);
    inlaid.SetInlay(-3, -3, -3, -3);
    // Integers are pixels, and floats are shares. A share of 1 is as invalid as a negative one.
    inlaid.SetInlay(1.0F, -0.1F, 1.0F, -0.1F);
    inlaid.SetBounds({0, 0, 200, 100});
    EXPECT_EQ(box.GetBounds(), RectT<int>(0, 0, 200, 100));
}

TEST(InlaidElement, SharesCountAsZeroUntilBoundsAreSet) {
    Box box;
    InlaidElement inlaid(&box);
    inlaid.SetInlay(10, 0, 0, 4);
    inlaid.SetInlay(0.0F, 0.0F, 0.25F, 0.5F);
    EXPECT_EQ(box.GetBounds(), Element::DEFAULT_BOUNDS_RECT);
    // Only the pixels count: left 10, right 0 and bottom 4. The third value is a difference, so it
    // can be negative.
    EXPECT_EQ(PaddingOf(inlaid), RectT<int>(10, 0, 0 - 10, 4));
}

TEST(InlaidElement, InlaysReduceElementBoundsAndAreMirrored) {
    Box box;
    InlaidElement inlaid(&box);
    inlaid.SetInlay(10, 0, 0, 4);
    inlaid.SetInlay(0.0F, 0.0F, 0.25F, 0.5F);
    inlaid.SetBounds({0, 0, 200, 100});
    // The pixels and the shares add up: 200 - 10 - 25%, and 100 - 4 - 50%.
    EXPECT_EQ(box.GetBounds(), RectT<int>(10, 0, 140, 46));

    inlaid.SetAutoMirror(true);
    inlaid.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    // The inlays change sides: 25% of 200 is 50 at the left, and the 10 pixels are at the right.
    // The width stays 140.
    EXPECT_EQ(box.GetBounds(), RectT<int>(50, 0, 140, 46));
}

TEST(InlaidElement, InlaysEnlargePadding) {
    Box box;
    box.left = 1;
    box.right = 2;
    InlaidElement inlaid(&box);
    inlaid.SetInlay(5, 0, 5, 0);
    // The padding is 5 + 1 at the left, and 5 + 2 at the right.
    EXPECT_EQ(PaddingOf(inlaid), RectT<int>(6, 0, 7 - 6, 0));

    // Only the element inside is mirrored, so its paddings change sides.
    inlaid.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    box.SetAutoMirror(true);
    // The box now has 2 at the left and 1 at the right, which gives 5 + 2 and 5 + 1.
    EXPECT_EQ(PaddingOf(inlaid), RectT<int>(7, 0, 6 - 7, 0));
}

TEST(InlaidElement, InlaysEnlargeOptimalSize) {
    Box box(100, 50);
    InlaidElement inlaid(&box);
    inlaid.SetInlay(5, 0, 5, 0);
    // Without bounds, the shares refer to the optimal size of the box.
    inlaid.SetInlay(0.1F, 0.5F, 0.2F, 0.5F);
    EXPECT_EQ(inlaid.GetOptimalWidth(), 140);  // 100 + 10% + 20% + 5 + 5
    EXPECT_EQ(inlaid.GetOptimalHeight(), -1);  // two halves leave no space for the element
}

}  // namespace
}  // namespace KIVO::QOR
