#pragma once

namespace KIVO::QOR {

/// Turns a window and the definition of a grid into widths, all in pixels.
class UIColumnPolicy {
public:
    /// In place of a number of columns: the grid with its margins.
    static constexpr int WHOLE_GRID = -2;

    virtual ~UIColumnPolicy() = default;

    /// The width of that many columns and the gutters between them.
    virtual float GetColumnWidth(int columns) const = 0;
    virtual int GetSuggestedWidth() const = 0;
    virtual int GetMinWidth() const = 0;
    virtual int GetMaxWidth() const = 0;
    virtual void OnUpdateConfig() = 0;

    // Column type and configuration take effect with the next SetColumnConfig.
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

/// Columns of equal width between the margins.
class UIColumnPolicyImpl : public UIColumnPolicy {
public:
    float GetColumnWidth(int columns) const override;
    int GetSuggestedWidth() const override { return minWidth_; }
    int GetMinWidth() const override { return minWidth_; }
    int GetMaxWidth() const override { return maxWidth_; }
    void OnUpdateConfig() override;

    /// From margin to margin.
    int GetTotalColumnWidth() const { return totalColumnWidth_; }
    /// Some types of content reach into the gutters on both sides.
    int GetAdditionalWidth(bool forMinimum) const;

private:
    int GetContentWidth(int columns, bool forMinimum) const;

    int minWidth_ = 0;
    int maxWidth_ = 0;
    int totalColumnWidth_ = 0;
    float columnWidth_ = 0;
};

}  // namespace KIVO::QOR
