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
        int suggestedWidth;  // also the minimum
        int maxWidth;
    };
    // A window has 4 columns, 8 from a width of 520 vp on, and 12 from 840 vp on.
    // The widths below are columns plus the gutters between them, for some types also beside them.
    const Case cases[] = {
        {0, 1080, 3, 4, 180, 4 * 180 + 3 * 72, 4 * 180 + 3 * 72},
        {20, 1080, 3, 4, 180, 4 * 180 + 3 * 72, 4 * 180 + 3 * 72},  // an invalid type counts as 0
        {-1, 1080, 3, 4, 180, 4 * 180 + 3 * 72, 4 * 180 + 3 * 72},
        {1, 1080, 3, 4, 180, 2 * 180 + 3 * 72, 4 * 180 + 3 * 72},
        {7, 1080, 3, 4, 180, 1080, 1080},    // the whole window
        {0, 1039, 2, 4, 199.75f, 943, 943},  // 4 * 199.75 + 3 * 48
        {0, 1040, 2, 8, 76, 6 * 76 + 5 * 48, 6 * 76 + 5 * 48},
        {1, 1040, 2, 8, 76, 3 * 76 + 2 * 48, 6 * 76 + 5 * 48},
        {19, 1200, 2, 8, 123, 6 * 123 + 7 * 24, 6 * 123 + 7 * 24},
        {8, 1680, 2, 12, 88, 10 * 88 + 9 * 48, 10 * 88 + 9 * 48},
        {0, 2560, 2, 12, 1936 / 12.0f, 1627, 1627},  // 8 * 161.33 + 7 * 48
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(&c - cases);
        UIColumnSystem system(c.type);
        EXPECT_EQ(system.UpdateConfiguration(c.width, 2000, c.density), c.suggestedWidth);
        EXPECT_EQ(system.GetTotalColumns(), c.columns);
        EXPECT_FLOAT_EQ(system.GetColumnWidth(1), c.columnWidth);
        EXPECT_EQ(system.GetMaxWidth(), c.maxWidth);
    }
}

TEST(ColumnSystem, ZeroWidthAndNegativeDensityKeepGrid) {
    constexpr int SUGGESTED_WIDTH = 936;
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
        UIColumnSystem::DialogType type;
    };
    // Windows of less than 12 inches get the small types. A window is in portrait up to 9:16 with 4
    // columns, up to 3:4 with 8, and up to 4:3 with 12.
    const Case cases[] = {
        {1080, 1920, 3, -1, UIColumnSystem::SMALL_DIALOG_PORTRAIT},
        {1080, 1919, 3, -1, UIColumnSystem::SMALL_DIALOG_LANDSCAPE},
        {1200, 1600, 2, -1, UIColumnSystem::SMALL_DIALOG_PORTRAIT},
        {1200, 1599, 2, -1, UIColumnSystem::SMALL_DIALOG_LANDSCAPE},
        {2560, 1920, 1, -1, UIColumnSystem::LARGE_DIALOG_PORTRAIT},
        {2560, 1919, 1, -1, UIColumnSystem::LARGE_DIALOG_LANDSCAPE},
        {1080, 1920, 3, 100, UIColumnSystem::LARGE_DIALOG_PORTRAIT},
        {2560, 1600, 1, 400, UIColumnSystem::SMALL_DIALOG_LANDSCAPE},
    };
    for (const Case& c : cases) {
        UIColumnSystem system(UIColumnSystem::DIALOG);
        system.SetWindowDisplayAttributes(c.pixelsPerInch, c.pixelsPerInch);
        system.UpdateConfiguration(c.width, c.height, c.density);
        EXPECT_EQ(system.GetColumnType(), c.type) << &c - cases;
    }
}

}  // namespace
}  // namespace KIVO::QOR
