#include "qor/component/ui_column_system.h"

#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

TEST(ColumnSystem, GridDependsOnWindowWidthAndColumnType) {
    struct Case {
        int type;
        int width;
        float density;
        int columns;
        float columnWidth;
        int minWidth;
        int maxWidth;
    };
    // A window has 4 columns, 8 from a width of 520 vp on, and 12 from 840 vp on.
    // In the first case, margins and gutters are 24 vp, that is 72 pixels. So a column has (1080 -
    // 5 * 72) / 4 = 180 pixels, and the content, 4 columns with 3 gutters, has 936. For some types,
    // the content also takes the gutters on both sides.
    const Case cases[] = {
        {0, 1080, 3, 4, 180, 936, 936},
        {20, 1080, 3, 4, 180, 936, 936},  // invalid types have the grid of type 0
        {-1, 1080, 3, 4, 180, 936, 936},
        {1, 1080, 3, 4, 180, 576, 936},              // the minimum is 2 columns with 1 + 2 gutters
        {7, 1080, 3, 4, 180, 1080, 1080},            // the whole window
        {0, 1039, 2, 4, 199.75f, 943, 943},          // 519.5 vp; 4 columns with 3 gutters
        {0, 1040, 2, 8, 76, 696, 696},               // 520 vp; 6 columns with 5 gutters
        {1, 1040, 2, 8, 76, 324, 696},               // the minimum is 3 columns with 2 gutters
        {19, 1200, 2, 8, 123, 906, 906},             // 6 columns with 5 + 2 gutters of 24 pixels
        {8, 1680, 2, 12, 88, 1312, 1312},            // 840 vp; 10 columns with 9 gutters
        {0, 2560, 2, 12, 1936 / 12.0f, 1627, 1627},  // 8 columns with 7 gutters
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(&c - cases);
        UIColumnSystem system(c.type);
        EXPECT_EQ(system.UpdateConfiguration(c.width, 2000, c.density), c.minWidth);
        EXPECT_EQ(system.GetTotalColumns(), c.columns);
        EXPECT_FLOAT_EQ(system.GetColumnWidth(1), c.columnWidth);
        EXPECT_EQ(system.GetMaxWidth(), c.maxWidth);
    }
}

TEST(ColumnSystem, ZeroWidthAndNegativeDensityKeepGrid) {
    constexpr int SUGGESTED_WIDTH = 936;  // as in the first case above
    UIColumnSystem system;
    ASSERT_EQ(system.UpdateConfiguration(1080, 2340, /*density=*/3), SUGGESTED_WIDTH);

    EXPECT_EQ(system.UpdateConfiguration(0, 2340, /*density=*/3), SUGGESTED_WIDTH);
    EXPECT_EQ(system.UpdateConfiguration(500, 2340, /*density=*/-1), SUGGESTED_WIDTH);
}

TEST(ColumnSystem, NoColumnsHaveNoWidth) {
    UIColumnSystem system;
    system.UpdateConfiguration(1080, 2340, /*density=*/3);

    EXPECT_EQ(system.GetColumnWidth(0), 0);
}

TEST(ColumnSystem, DialogTypeDependsOnWindowSizeAndShape) {
    struct Case {
        int width;
        int height;
        float density;
        float pixelsPerInch;  // -1 stands for 160 * density
        int type;
    };
    // The types 13 and 14 are for windows of less than 12 inches, 15 and 16 for larger ones. The
    // even numbers are for portrait: up to 9:16 with 4 columns, 3:4 with 8, and 4:3 with 12.
    const Case cases[] = {
        {1080, 1920, 3, -1, 14},  {1080, 1919, 3, -1, 13},  {1200, 1600, 2, -1, 14},
        {1200, 1599, 2, -1, 13},  {2560, 1920, 1, -1, 16},  {2560, 1919, 1, -1, 15},
        {1080, 1920, 3, 100, 16}, {2560, 1600, 1, 400, 13},
    };
    for (const Case& c : cases) {
        UIColumnSystem system(12);  // a dialog
        system.SetWindowDisplayAttributes(c.pixelsPerInch, c.pixelsPerInch);
        system.UpdateConfiguration(c.width, c.height, c.density);
        EXPECT_EQ(system.GetColumnType(), c.type) << &c - cases;
    }
}

}  // namespace
}  // namespace KIVO::QOR
