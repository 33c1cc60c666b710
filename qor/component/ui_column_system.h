#pragma once

#include "qor/component/ui_column_policy.h"

namespace KIVO::QOR {

/// The responsive grid: 4, 8 or 12 columns by the width of the window, and for each type of content
/// its margins, its gutters and how many columns it takes. Lengths are pixels.
class UIColumnSystem {
public:
    static constexpr int COLUMN_TYPE_COUNT = 20;

    /// The columns, and the width of one, that the last pass of an automatic layout saw in any
    /// container. 0 before the first.
    static int lastColumnCount_;
    static float lastColumnWidth_;

    explicit UIColumnSystem(int columnType = 0) : columnType_(columnType) {}
    virtual ~UIColumnSystem() = default;

    /// Counts from the next UpdateConfiguration on. A type that is not valid has the grid of 0.
    void SetColumnType(int type) { columnType_ = type; }
    int GetColumnType() const { return columnType_; }
    bool IsColumnTypeValid(int type) const { return type >= 0 && type < COLUMN_TYPE_COUNT; }
    bool IsDialogType(int type) const { return type >= DIALOG && type <= LARGE_DIALOG_PORTRAIT; }

    /// Makes the grid for a window and returns the suggested width. A window without width and a
    /// negative density change nothing.
    int UpdateConfiguration(int width, int height, float density);
    /// Pixels per inch. Where they are negative or were never set, density x 160 counts.
    void SetWindowDisplayAttributes(float xPerInch, float yPerInch);
    /// The diagonal.
    double GetWindowSizeByInch() const;

    int GetTotalColumns() const { return totalColumns_; }
    int GetMargin() const { return margin_; }
    int GetGutter() const { return gutter_; }
    /// The width of that many columns and the gutters between them.
    float GetColumnWidth(int columns) const { return policy_.GetColumnWidth(columns); }
    int GetSuggestedWidth() const { return policy_.GetSuggestedWidth(); }
    int GetMinWidth() const { return policy_.GetMinWidth(); }
    int GetMaxWidth() const { return policy_.GetMaxWidth(); }

    // The steps of UpdateConfiguration. -----------------------------------------------------------

    void InitResource(float widthInVp, float density);
    /// The width class is 0, 1 or 2, for 4, 8 and 12 columns.
    void InitDefineByType(int columnType, int widthClass, float density);
    /// Picks the type of dialog that suits the window's size and shape.
    void SwitchDialogType();
    void SwitchDialogTypeByInch(int landscapeType, int portraitType);

private:
    enum DialogType : int {
        DIALOG = 12,
        SMALL_DIALOG_LANDSCAPE = 13,
        SMALL_DIALOG_PORTRAIT = 14,
        LARGE_DIALOG_LANDSCAPE = 15,
        LARGE_DIALOG_PORTRAIT = 16,
    };

    int margin_ = 0;
    int gutter_ = 0;
    int minColumns_ = 0;
    int maxColumns_ = 0;
    int totalColumns_ = 4;
    int columnType_;
    int windowWidth_ = 0;
    int windowHeight_ = 0;
    float density_ = 0;
    float xPerInch_ = -1;  // negative: by the density
    float yPerInch_ = -1;
    UIColumnPolicyImpl policy_;
};

}  // namespace KIVO::QOR
