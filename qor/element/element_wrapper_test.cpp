#include "qor/element/element_wrapper.h"

#include <memory>

#include "gtest/gtest.h"
#include "qor/element/crop_element.h"
#include "qor/element/inlaid_element.h"
#include "qor/element/test_elements.h"

namespace KIVO::QOR {
namespace {

using CropProps = CropElement::CropElementSharedProps;

TEST(ElementWrapper, HandsItsStateToANewElementAndLetsTheOldOneGo) {
    Box old, box(7, 8);
    ElementWrapper wrapper(&old);
    wrapper.SetVisible(false, false);
    wrapper.SetLayoutDirection(1);
    wrapper.UpdateState(STATE_PRESSED);
    wrapper.SetBounds({1, 2, 3, 4});
    wrapper.SetElement(&box);
    EXPECT_FALSE(box.IsVisible());
    EXPECT_TRUE(box.IsLayoutRtl());
    EXPECT_EQ(box.state, STATE_PRESSED);
    EXPECT_EQ(box.GetBounds(), RectT<int>(1, 2, 3, 4));
    EXPECT_EQ(wrapper.GetOptimalHeight(), 8);
    Listener layer(wrapper);
    old.Invalidate();
    EXPECT_EQ(layer.count, 0);
}

TEST(ElementWrapper, IsOfItsElementsKindUntilThatEnds) {
    auto crop = std::make_unique<CropElement>();
    ElementWrapper inner(crop.get());
    ElementWrapper outer(&inner);
    EXPECT_EQ(outer.GetType(), Element::TYPE_CROP);
    EXPECT_EQ(outer.Unwrap(), crop.get());
    crop.reset();
    outer.SetAlpha(3);
    EXPECT_EQ(outer.GetType(), Element::TYPE_EMPTY_WRAPPER);
    EXPECT_EQ(outer.GetAlpha(), 255);
    EXPECT_EQ(outer.GetOptimalWidth(), -1);
    EXPECT_EQ(PaddingOf(outer), Element::EMPTY_RECT);
}

TEST(CropElement, InitialRankTravelsWithTheProperties) {
    CropElement crop, other;
    const std::unique_ptr<CropProps> props(crop.SetSharedProps(nullptr, false));
    crop.SetRankCallback([](int) { return false; });
    EXPECT_FALSE(crop.SetInitialRank(10001));
    EXPECT_FALSE(crop.SetInitialRank(-5));
    EXPECT_TRUE(crop.SetInitialRank(5000));
    EXPECT_FALSE(crop.SetInitialRank(5000));
    other.SetSharedProps(props.get(), false);
    EXPECT_EQ(other.GetRank(), 5000);
}

TEST(CropElement, PropertiesAreSharedOrCopiedAndMayEndFirst) {
    CropElement source, sharing, copying;
    std::unique_ptr<CropProps> props(source.SetSharedProps(nullptr, false));
    source.SetAlignment(GRAVITY_TOP);
    EXPECT_EQ(sharing.SetSharedProps(props.get(), false), props.get());
    const std::unique_ptr<CropProps> copy(copying.SetSharedProps(props.get(), true));
    source.SetCropOrientation(CropElement::VERTICAL);
    EXPECT_EQ(sharing.GetCropOrientation(), CropElement::VERTICAL);
    EXPECT_EQ(copying.GetCropOrientation(), CropElement::HORIZONTAL);
    CropElement().SetSharedProps(props.get(), false);
    props.reset();
    EXPECT_EQ(source.GetAlignment(), GRAVITY_LEFT);
    EXPECT_EQ(sharing.GetAlignment(), GRAVITY_LEFT);
    EXPECT_EQ(copying.GetAlignment(), GRAVITY_TOP);
}

TEST(InlaidElement, SetsItsElementInAndMirrorsTheInlays) {
    Box box;
    InlaidElement inlaid(&box);
    inlaid.SetInlay(10, -3, 0, 4);
    inlaid.SetInlay(1.0F, -0.1F, 0.25F, 0.5F);
    EXPECT_EQ(box.GetBounds(), Element::DEFAULT_BOUNDS_RECT);
    EXPECT_EQ(PaddingOf(inlaid), RectT<int>(10, 0, -10, 4));
    inlaid.SetBounds({0, 0, 200, 100});
    EXPECT_EQ(box.GetBounds(), RectT<int>(10, 0, 140, 46));
    inlaid.SetAutoMirror(true);
    inlaid.SetLayoutDirection(1);
    EXPECT_EQ(box.GetBounds(), RectT<int>(50, 0, 140, 46));
}

TEST(InlaidElement, AddsItsInlaysToPaddingAndOptimalSize) {
    Box box(100, 50);
    box.left = 1;
    box.right = 2;
    InlaidElement inlaid(&box);
    inlaid.SetInlay(5, 0, 5, 0);
    EXPECT_EQ(PaddingOf(inlaid), RectT<int>(6, 0, 1, 0));
    inlaid.SetLayoutDirection(1);
    box.SetAutoMirror(true);
    EXPECT_EQ(PaddingOf(inlaid), RectT<int>(7, 0, -1, 0));
    inlaid.SetInlay(0.1F, 0.5F, 0.2F, 0.5F);
    EXPECT_EQ(inlaid.GetOptimalWidth(), 140);
    EXPECT_EQ(inlaid.GetOptimalHeight(), -1);
}

}  // namespace
}  // namespace KIVO::QOR
