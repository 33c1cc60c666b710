/*
 * Picks the column grid of a window from two tables: the width in vp selects a width class, and
 * this class and the column type select spacing and column counts. UpdateConfiguration stores the
 * window, lets InitResource derive the values, and hands them to the policy, which computes the
 * widths that the getters return. For a dialog type, the size in inches and the shape of the
 * window first replace the type. The steps pass results on in fields, so their order matters.
 */
#include "qor/component/ui_column_system.h"

#include <array>
#include <cmath>

#include "base/numbers.h"

namespace KIVO::QOR {

namespace {

constexpr float PIXELS_PER_INCH_AT_DENSITY_1 = 160;
constexpr double LARGE_WINDOW_INCHES = 12;
constexpr int WHOLE = UIColumnPolicy::WHOLE_GRID;

struct WidthClass {
    float minWidthInVp;
    int columns;
    // A window is in portrait if width / height is at most portraitWidth / portraitHeight.
    int portraitWidth;
    int portraitHeight;
};
// InitResource searches from the last row down, so the rows need ascending minimum widths,
// beginning with 0. SwitchDialogTypeByInch finds its row by the number of columns, so that number
// must be unique.
constexpr std::array<WidthClass, 3> WIDTH_CLASSES{{
    {.minWidthInVp = 0, .columns = 4, .portraitWidth = 9, .portraitHeight = 16},
    {.minWidthInVp = 520, .columns = 8, .portraitWidth = 3, .portraitHeight = 4},
    {.minWidthInVp = 840, .columns = 12, .portraitWidth = 4, .portraitHeight = 3},
}};

struct Definition {
    float spacingInVp;  // the width of margins and gutters
    std::array<int, WIDTH_CLASSES.size()> minColumns;
    std::array<int, WIDTH_CLASSES.size()> maxColumns;
};
/// The index is the column type. The numbers of columns are for the three width classes.
constexpr std::array<Definition, UIColumnSystem::COLUMN_TYPE_COUNT> DEFINITIONS{{
    {24, {4, 6, 8}, {4, 6, 8}},            // 0
    {24, {2, 3, 4}, {4, 6, 8}},            // 1
    {24, {4, 6, 8}, {4, 6, 8}},            // 2
    {12, {4, 6, 8}, {4, 6, 8}},            // 3
    {24, {4, 6, 6}, {4, 6, 6}},            // 4
    {24, {2, 2, 2}, {4, 6, 6}},            // 5
    {24, {4, 6, 6}, {4, 6, 6}},            // 6
    {24, {WHOLE, 8, 8}, {WHOLE, 8, 8}},    // 7
    {24, {4, 6, 10}, {4, 6, 10}},          // 8
    {24, {WHOLE, 8, 12}, {WHOLE, 8, 12}},  // 9
    {24, {2, 2, 2}, {4, 6, 8}},            // 10
    {24, {4, 6, 8}, {4, 6, 8}},            // 11
    {16, {4, 4, 5}, {4, 4, 5}},            // 12: DIALOG
    {12, {3, 4, 5}, {3, 4, 5}},            // 13: SMALL_DIALOG_LANDSCAPE
    {12, {4, 5, 6}, {4, 5, 6}},            // 14: SMALL_DIALOG_PORTRAIT
    {12, {2, 3, 4}, {2, 3, 4}},            // 15: LARGE_DIALOG_LANDSCAPE
    {12, {3, 4, 5}, {3, 4, 5}},            // 16: LARGE_DIALOG_PORTRAIT
    {12, {2, 3, 4}, {4, 6, 8}},            // 17
    {12, {4, 6, 8}, {4, 6, 8}},            // 18
    {12, {WHOLE, 6, 6}, {WHOLE, 6, 6}},    // 19
}};

/// Returns whether the value is 0 or more, apart from a rounding error.
bool IsNotNegative(float value) {
    // The default of -1 pixels per inch fails this test, which makes GetWindowSizeByInch fall back
    // to the density.
    return value > -EPSILON;
}

}  // namespace

int UIColumnSystem::lastColumnCount_ = 0;
float UIColumnSystem::lastColumnWidth_ = 0;

int UIColumnSystem::UpdateConfiguration(int width, int height, float density) {
    if (width > 0 && IsNotNegative(density)) {
        // The window has to be stored before InitResource, because the choice of a dialog type
        // reads these fields.
        windowWidth_ = width;
        windowHeight_ = height;
        density_ = density;
        InitResource(static_cast<float>(width) / density, density);
        // Passed on only now, since InitResource may have replaced the type. SetColumnConfig comes
        // last because it makes the policy compute the widths.
        policy_.SetColumnType(columnType_);
        policy_.UpdateConfiguration(width, height, density);
        policy_.SetColumnConfig(margin_, gutter_, minColumns_, maxColumns_, totalColumns_);
    }
    return GetSuggestedWidth();
}

void UIColumnSystem::SetWindowDisplayAttributes(float xPerInch, float yPerInch) {
    xPerInch_ = xPerInch;
    yPerInch_ = yPerInch;
}

double UIColumnSystem::GetWindowSizeByInch() const {
    const float defaultPerInch = density_ * PIXELS_PER_INCH_AT_DENSITY_1;
    const auto inches = [defaultPerInch](double pixels, float perInch) {
        return pixels / (IsNotNegative(perInch) ? perInch : defaultPerInch);
    };
    return std::hypot(inches(windowWidth_, xPerInch_), inches(windowHeight_, yPerInch_));
}

void UIColumnSystem::InitResource(float widthInVp, float density) {
    int widthClass = WIDTH_CLASSES.size() - 1;
    // Example: 1039 pixels at density 2 are 519.5 vp, which is below 520 and gives 4 columns; 1040
    // pixels reach 520 vp and give 8.
    while (widthClass > 0 && widthInVp < WIDTH_CLASSES[widthClass].minWidthInVp) {
        --widthClass;
    }
    totalColumns_ = WIDTH_CLASSES[widthClass].columns;
    // The types that SwitchDialogType sets are dialog types too, so each valid configuration
    // chooses again. The choice needs totalColumns_, and InitDefineByType needs the chosen type.
    if (IsDialogType(columnType_)) {
        SwitchDialogType();
    }
    InitDefineByType(columnType_, widthClass, density);
}

void UIColumnSystem::InitDefineByType(int columnType, int widthClass, float density) {
    const Definition& definition = DEFINITIONS[IsColumnTypeValid(columnType) ? columnType : 0];
    margin_ = TruncToInt(definition.spacingInVp * density);
    gutter_ = margin_;
    minColumns_ = definition.minColumns[widthClass];
    maxColumns_ = definition.maxColumns[widthClass];
}

void UIColumnSystem::SwitchDialogType() {
    if (GetWindowSizeByInch() < LARGE_WINDOW_INCHES) {
        SwitchDialogTypeByInch(SMALL_DIALOG_LANDSCAPE, SMALL_DIALOG_PORTRAIT);
    } else {
        SwitchDialogTypeByInch(LARGE_DIALOG_LANDSCAPE, LARGE_DIALOG_PORTRAIT);
    }
}

void UIColumnSystem::SwitchDialogTypeByInch(int landscapeType, int portraitType) {
    for (const WidthClass& widthClass : WIDTH_CLASSES) {
        if (widthClass.columns == totalColumns_) {
            // Compares the ratios by cross-multiplication, without rounding, and in 64 bits so
            // that the products can't overflow. With 4 columns, 1080 x 1920 gives 17280 <= 17280,
            // which is portrait; a height of 1919 gives 17271, which is landscape.
            const bool portrait = int64_t{windowWidth_} * widthClass.portraitHeight <=
                                  int64_t{windowHeight_} * widthClass.portraitWidth;
            columnType_ = portrait ? portraitType : landscapeType;
        }
    }
}

}  // namespace KIVO::QOR
