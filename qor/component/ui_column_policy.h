#pragma once

namespace KIVO::QOR {

/// Computes the widths of a column grid from the size of the window and the definition of the grid.
/// The column type, a number of the host, tells what kind of content is laid out in the grid. All
/// lengths are in pixels. See UIColumnSystem.
class UIColumnPolicy {
public:
    /// Stands for all columns and the margins, in place of a number of columns.
    static constexpr int WHOLE_GRID = -2;

    virtual ~UIColumnPolicy() = default;

    /// Returns the width of this many columns, including the gutters between them.
    virtual float GetColumnWidth(int columns) const = 0;
    /// Returns the suggested width of the content.
    virtual int GetSuggestedWidth() const = 0;
    virtual int GetMinWidth() const = 0;
    virtual int GetMaxWidth() const = 0;
    /// Called by SetColumnConfig when all values are stored. Computes the widths.
    virtual void OnUpdateConfig() = 0;

    // The values of SetColumnType and UpdateConfiguration take effect with the next
    // SetColumnConfig.
    void SetColumnType(int type) { columnType_ = type; }
    void UpdateConfiguration(int width, int height, float density);
    void SetColumnConfig(int margin, int gutter, int minColumns, int maxColumns, int totalColumns);

protected:
    int columnType_ = 0;
    int windowWidth_ = 0;
    int windowHeight_ = 0;
    float density_ = 0;
    int margin_ = 0;
    int gutter_ = 0;
    int minColumns_ = 0;
    int maxColumns_ = 0;
    int totalColumns_ = 0;
};

/// A grid whose columns have the same width.
class UIColumnPolicyImpl : public UIColumnPolicy {
public:
    float GetColumnWidth(int columns) const override;
    int GetSuggestedWidth() const override { return minWidth_; }
    int GetMinWidth() const override { return minWidth_; }
    int GetMaxWidth() const override { return maxWidth_; }
    void OnUpdateConfig() override;

    /// Returns the width of the window without the margins.
    int GetTotalColumnWidth() const { return totalColumnWidth_; }
    /// Returns by how much the content is wider than its columns: some column types also use the
    /// gutters on both sides. With `forMinimum`, this is for the minimum width of the content, and
    /// otherwise for the maximum width.
    int GetAdditionalWidth(bool forMinimum) const;

private:
    int GetContentWidth(int columns, bool forMinimum) const;

    int minWidth_ = 0;
    int maxWidth_ = 0;
    int totalColumnWidth_ = 0;
    float columnWidth_ = 0;
};

}  // namespace KIVO::QOR
