#pragma once

#include "qor/component/ui_column_policy.h"

namespace KIVO::QOR {

/// The column grid of a window. Depending on its width, the window has 4, 8 or 12 columns, with
/// gutters between them and margins at the sides. The column type tells what kind of content is
/// laid out. It decides how wide gutters and margins are, and how many columns the content takes.
/// Lengths are in pixels.
class UIColumnSystem {
public:
    static constexpr int COLUMN_TYPE_COUNT = 20;
    /// The column types of dialogs. The other types are numbers of the host, which have no names.
    enum DialogType : int {
        DIALOG = 12,
        SMALL_DIALOG_LANDSCAPE = 13,
        SMALL_DIALOG_PORTRAIT = 14,
        LARGE_DIALOG_LANDSCAPE = 15,
        LARGE_DIALOG_PORTRAIT = 16,
    };

    /// The grid in the last call of UILayoutManager::AutoUpdateParam for any container: the number
    /// of columns, and the width of one column. Both are 0 before the first call.
    static int lastColumnCount_;
    static float lastColumnWidth_;

    explicit UIColumnSystem(int columnType = 0) : columnType_(columnType) {}
    virtual ~UIColumnSystem() = default;

    /// Takes effect with the next UpdateConfiguration. An invalid type has the grid of type 0.
    void SetColumnType(int type) { columnType_ = type; }
    int GetColumnType() const { return columnType_; }
    bool IsColumnTypeValid(int type) const { return type >= 0 && type < COLUMN_TYPE_COUNT; }
    bool IsDialogType(int type) const { return type >= DIALOG && type <= LARGE_DIALOG_PORTRAIT; }

    /// Computes the grid for a window, and returns the suggested width of the content. If `width`
    /// is not positive or `density` is negative, keeps the present grid.
    int UpdateConfiguration(int width, int height, float density);
    /// Sets the pixels per inch of the screen. By default, and for negative values, these are
    /// 160 * density.
    void SetWindowDisplayAttributes(float xPerInch, float yPerInch);
    /// Returns the diagonal of the window in inches.
    double GetWindowSizeByInch() const;

    int GetTotalColumns() const { return totalColumns_; }
    int GetMargin() const { return margin_; }
    int GetGutter() const { return gutter_; }
    /// Returns the width of this many columns, including the gutters between them.
    float GetColumnWidth(int columns) const { return policy_.GetColumnWidth(columns); }
    int GetSuggestedWidth() const { return policy_.GetSuggestedWidth(); }
    int GetMinWidth() const { return policy_.GetMinWidth(); }
    int GetMaxWidth() const { return policy_.GetMaxWidth(); }

    // Steps of UpdateConfiguration. ---------------------------------------------------------------

    /// Despite its name, finds the number of columns for a window of this width, and then the other
    /// values of the grid.
    void InitResource(float widthInVp, float density);
    /// Sets the values that depend on the column type: margins, gutters, and the columns that the
    /// content takes. `widthClass` is 0, 1 or 2 for a window of 4, 8 or 12 columns.
    void InitDefineByType(int columnType, int widthClass, float density);
    /// Replaces the column type by that of a small or large dialog, for a landscape or portrait
    /// window.
    void SwitchDialogType();
    /// Despite its name, chooses between the two types by the shape of the window.
    void SwitchDialogTypeByInch(int landscapeType, int portraitType);

private:
    int margin_ = 0;
    int gutter_ = 0;
    int minColumns_ = 0;
    int maxColumns_ = 0;
    int totalColumns_ = 4;
    int columnType_;
    int windowWidth_ = 0;
    int windowHeight_ = 0;
    float density_ = 0;
    float xPerInch_ = -1;  // negative: 160 * density_
    float yPerInch_ = -1;
    UIColumnPolicyImpl policy_;
};

}  // namespace KIVO::QOR
