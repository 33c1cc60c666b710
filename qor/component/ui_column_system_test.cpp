#include "qor/component/ui_column_system.h"

#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

TEST(ColumnSystem, TheGridFollowsTheWidthOfTheWindowAndTheTypeOfContent) {
    struct Case {
        int type;
        int width;
        float density;
        int columns;
        float columnWidth;
        int minWidth;
        int maxWidth;
    };
    const Case cases[] = {
        {0, 1080, 3, 4, 180, 936, 936},
        {20, 1080, 3, 4, 180, 936, 936},  // unknown types have the first grid
        {-1, 1080, 3, 4, 180, 936, 936},
        {1, 1080, 3, 4, 180, 576, 936},    // the narrow one reaches into the gutters
        {7, 1080, 3, 4, 180, 1080, 1080},  // the whole grid
        {0, 1039, 2, 4, 199.75f, 943, 943},
        {0, 1040, 2, 8, 76, 696, 696},
        {1, 1040, 2, 8, 76, 324, 696},
        {19, 1200, 2, 8, 123, 906, 906},
        {8, 1680, 2, 12, 88, 1312, 1312},
        {0, 2560, 2, 12, 1936 / 12.0f, 1627, 1627},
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

TEST(ColumnSystem, AWindowWithoutWidthAndANegativeDensityChangeNothing) {
    UIColumnSystem system;
    system.UpdateConfiguration(1080, 2340, 3);
    EXPECT_EQ(system.UpdateConfiguration(0, 2340, 3), 936);
    EXPECT_EQ(system.UpdateConfiguration(500, 2340, -1), 936);
    EXPECT_EQ(system.GetColumnWidth(0), 0);
}

TEST(ColumnSystem, ADialogTakesItsTypeFromTheSizeAndShapeOfTheWindow) {
    struct Case {
        int width;
        int height;
        float density;
        float perInch;
        int type;
    };
    const Case cases[] = {
        {1080, 1920, 3, -1, 14},  {1080, 1919, 3, -1, 13},  {1200, 1600, 2, -1, 14},
        {1200, 1599, 2, -1, 13},  {2560, 1920, 1, -1, 16},  {2560, 1919, 1, -1, 15},
        {1080, 1920, 3, 100, 16}, {2560, 1600, 1, 400, 13},
    };
    for (const Case& c : cases) {
        UIColumnSystem system(12);
        system.SetWindowDisplayAttributes(c.perInch, c.perInch);
        system.UpdateConfiguration(c.width, c.height, c.density);
        EXPECT_EQ(system.GetColumnType(), c.type) << &c - cases;
    }
}

}  // namespace
}  // namespace KIVO::QOR
