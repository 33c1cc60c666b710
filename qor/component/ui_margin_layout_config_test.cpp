#include "qor/component/ui_margin_layout_config.h"

#include <memory>

#include "gtest/gtest.h"
#include "qor/element/ui_gravity.h"

namespace KIVO::QOR {
namespace {

constexpr int LTR = LAYOUT_DIRECTION_LTR;
constexpr int RTL = LAYOUT_DIRECTION_RTL;

Sides MarginsOf(const UILayoutConfig& config) {
    return QorDynamicCast<UIMarginLayoutConfig>(&config)->GetMargins();
}

TEST(MarginLayoutConfig, RelativeMarginsFollowLayoutDirection) {
    UIMarginLayoutConfig config(5, 6);
    config.ResolveLayoutDirection(RTL);
    // The margins are given as start, top, end and bottom, and read as left, top, right and bottom.
    config.SetMarginsRelative(10, 1, 20, 2);
    EXPECT_EQ(MarginsOf(config), (Sides{20, 1, 10, 2}));
    EXPECT_EQ(config.GetMarginStart(), 10);
    config.ResolveLayoutDirection(LTR);
    EXPECT_EQ(MarginsOf(config), (Sides{10, 1, 20, 2}));
}

TEST(MarginLayoutConfig, LeftAndRightMarginsIgnoreLayoutDirection) {
    UIMarginLayoutConfig config(5, 6);
    config.SetMarginsRelative(10, 1, 20, 2);  // is replaced
    config.SetMargins(/*left=*/3, /*top=*/1, /*right=*/4, /*bottom=*/2);
    EXPECT_EQ(config.GetMarginStart(), 3);
    config.ResolveLayoutDirection(RTL);
    EXPECT_EQ(MarginsOf(config), (Sides{3, 1, 4, 2}));
    EXPECT_EQ(config.GetMarginStart(), 4);  // the right margin
    EXPECT_EQ(config.GetMarginEnd(), 3);
}

TEST(MarginLayoutConfig, InternalMarginsLastUntilDirectionChanges) {
    UIMarginLayoutConfig config(5, 6);
    config.SetMargins(1, 2, 3, 4);
    config.InternalSetMargins(5, 6, 7, 8);
    config.ResolveLayoutDirection(LTR);
    EXPECT_EQ(MarginsOf(config), (Sides{5, 6, 7, 8}));
    config.ResolveLayoutDirection(RTL);
    // Left and right are those of SetMargins again. Top and bottom do not depend on the direction.
    EXPECT_EQ(MarginsOf(config), (Sides{1, 6, 3, 8}));
}

TEST(MarginLayoutConfig, CopyOfRightToLeftMarginsFollowsDirection) {
    UIMarginLayoutConfig config(5, MATCH_PARENT);
    config.SetMarginsRelative(10, 1, 20, 2);
    config.ResolveLayoutDirection(RTL);

    const std::unique_ptr<UILayoutConfig> copy = config.clone();
    EXPECT_EQ(copy->width, 5);
    EXPECT_EQ(copy->height, MATCH_PARENT);
    copy->ResolveLayoutDirection(LTR);
    EXPECT_EQ(MarginsOf(*copy), (Sides{10, 1, 20, 2}));
    copy->ResolveLayoutDirection(RTL);
    EXPECT_EQ(MarginsOf(*copy), (Sides{20, 1, 10, 2}));
}

}  // namespace
}  // namespace KIVO::QOR
