#include "qor/element/flex_element.h"

#include <cstring>
#include <memory>
#include <vector>

#include "gtest/gtest.h"
#include "qor/element/test_elements.h"
#include "testing/element_fixture.h"

namespace KIVO::QOR {
namespace {

using FlexElementTest = ElementFixture;

/// Returns a serialised lattice of 52 bytes. It has two divisions on each axis, one colour and
/// invalid offsets.
std::vector<int8_t> Lattice() {
    const int32_t words[] = {
        0x01020200,            // one colour, two divisions of y and two of x, and an unused byte
        -1,         -1,        // the offsets of the divisions
        1,          3,  2, 4,  // the paddings: left, right, top, bottom
        -1,                    // the offset of the colour
        2,          6,         // the divisions of x
        3,          5,         // the divisions of y
        0x11223344,            // the colour
    };
    std::vector<int8_t> bytes(sizeof(words));
    std::memcpy(bytes.data(), words, sizeof(words));
    return bytes;
}

TEST_F(FlexElementTest, ReadsLatticeByCountsAndIgnoresOffsets) {
    const std::vector<int8_t> bytes = Lattice();
    const FlexElement flex(nullptr, bytes.data(), bytes.size());
    PlatformCanvas::Lattice lattice;
    flex.FillCanvasLattice(lattice);
    EXPECT_EQ(std::vector(lattice.xDivisions, lattice.xDivisions + lattice.xCount),
              (std::vector{2, 6}));
    EXPECT_EQ(std::vector(lattice.yDivisions, lattice.yDivisions + lattice.yCount),
              (std::vector{3, 5}));
    EXPECT_EQ(lattice.colors[0], 0x11223344U);
    EXPECT_EQ(PaddingOf(flex), RectT<int>(1, 2, 2, 2));  // left, top, right - left, bottom - top
}

TEST_F(FlexElementTest, RejectedLatticeLeavesThePresentOne) {
    const std::vector<int8_t> bytes = Lattice();
    FlexElement flex(nullptr, bytes.data(), bytes.size());
    const std::vector<int8_t> present = flex.GetLattice();

    EXPECT_FALSE(flex.SetLattice(bytes.data(), FlexElement::GetLatticeMinSize() - 1));
    EXPECT_FALSE(flex.SetLattice(bytes.data(), bytes.size() - 4)) << "without the colour";
    EXPECT_FALSE(flex.SetLattice(nullptr, bytes.size()));
    EXPECT_EQ(flex.GetLattice(), present);
}

TEST_F(FlexElementTest, LatticeOfSizeZeroRemovesThePresentOne) {
    const std::vector<int8_t> bytes = Lattice();
    FlexElement flex(nullptr, bytes.data(), bytes.size());
    EXPECT_TRUE(flex.SetLattice(nullptr, 0));

    PlatformCanvas::Lattice lattice;
    flex.FillCanvasLattice(lattice);
    EXPECT_EQ(lattice.xDivisions, nullptr);
    EXPECT_EQ(PaddingOf(flex), Element::EMPTY_RECT);
}

TEST_F(FlexElementTest, KeepsPictureWhenLatticePropsAreDestroyed) {
    using FlexProps = FlexElement::FlexElementSharedProps;
    const std::vector<int8_t> bytes = Lattice();
    FlexElement flex(Quarters(8).Get(), bytes.data(), bytes.size());
    std::unique_ptr<FlexProps> props(
        flex.SetSharedProps(static_cast<FlexProps*>(flex.GetElementProps()), /*copy=*/true));
    EXPECT_EQ(flex.GetLattice().size(), bytes.size());

    props.reset();
    EXPECT_TRUE(flex.GetLattice().empty());
    EXPECT_NE(flex.GetPixelMap(), nullptr);
}

}  // namespace
}  // namespace KIVO::QOR
