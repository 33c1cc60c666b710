#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "qor/element/shape_element.h"
#include "qor/event/unified_non_touch_scroller.h"
#include "qor/layer/ui_element_layer.h"
#include "qor/layout/ui_directional_layout.h"
#include "qor/widget/picker/picker_scroller.h"
#include "qor/widget/picker/selection_lines.h"

namespace KIVO::QOR {

class Font;
class UIText;

/// A wheel that selects one number of a range. It is a column of rows. The middle row, called the
/// selected one, shows the value, and the others show the numbers before and after it.
///
/// - A step changes the value by one.
/// - The places of the rows are their positions while the wheel is at rest.
///
/// While a finger, the mouse wheel or the crown drags the rows, HandleScrollUpdate calls ScrollBy.
/// Each time the rows have moved by about the height of a row, ScrollBy makes a step. Then
/// RecalculateValues updates the texts, and the rows start from their places again. After the drag,
/// the PickerScroller goes on calling ScrollBy for a fling. At its end, AlignAfterScroll scrolls
/// the nearest row into the middle. A tap or an arrow key starts a scroll by one row.
///
/// Despite their type, values may be negative: -5 is passed as size_t(-5). The caller owns the
/// elements, and may delete them while the picker shows them. Listeners and formatters may replace
/// themselves, and change the picker.
class UIPicker : public UIDirectionalLayout {
    QOR_TYPE(UIPicker, UIDirectionalLayout)

public:
    /// SCROLL_FLINGING stays set when the wheel has come to rest, until the next drag, or the next
    /// tap that turns the wheel.
    enum WheelState : int { SCROLL_IDLE = 0, SCROLL_DRAGGING = 1, SCROLL_FLINGING = 2 };

    using Formatter = std::function<std::u16string(size_t value)>;
    using ElementFormatter = std::function<Element*(size_t value)>;

    /// Creates a picker with five visible rows, the range 0 to 9 and the value 1.
    UIPicker();
    ~UIPicker() override;

    std::string GetClassName() const override { return "UIPicker"; }
    /// Applies the properties of a picker and of a component, but not those of a directional
    /// layout.
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;

    // Listeners. ----------------------------------------------------------------------------------

    /// Called when the value has changed, before the rows show it.
    std::function<void(UIPicker*, size_t oldValue, size_t newValue)> onValueChanged_;
    /// Called with the new WheelState.
    std::function<void(UIPicker*, int state)> onScrollStateChanged_;
    /// Sets a function that is called after each step that is made by scrolling.
    void SetOnPlaySoundCallback(std::function<void()> callback);
    /// Calls onValueChanged_ if the two values differ.
    void NotifyChange(size_t oldValue, size_t newValue);
    /// Sets the WheelState, and calls onScrollStateChanged_ if it is a new one.
    void OnScrollStateChange(int state);

    // The value and its range. --------------------------------------------------------------------
    //
    // While the minimum is greater than the maximum, the range is empty, and the value stays as it
    // is.

    /// Sets the value, wrapped or clamped into the range. Also ends a running scroll, which would
    /// change the value again. Does nothing for the present value.
    void SetValue(size_t value);
    /// If the rows are scrolling to another value, makes it the value now, and not at the end of
    /// the scroll. Does nothing during a fling, whose end is not known yet.
    void CommitTargetValue();
    /// Like SetValue, but a running scroll goes on. For a wheel that follows another one, such as
    /// the hours when the minutes pass 59.
    void SetFollowingValue(size_t value) { SetValueInternal(value); }
    size_t GetValue() const { return value_; }
    /// Sets an end of the range. A value outside the new range moves to its nearer end.
    void SetMinValue(size_t minValue) { SetRange(minValue, maxValue_); }
    void SetMaxValue(size_t maxValue) { SetRange(minValue_, maxValue); }
    size_t GetMinValue() const { return minValue_; }
    size_t GetMaxValue() const { return maxValue_; }

    /// Sets whether the first value follows the last one. This can be switched on only while
    /// WrappingAllowed returns true. Returns the setting after the call.
    bool SetWrapSelectorWheel(bool wrap);
    /// Like SetWrapSelectorWheel, but never refuses: a wheel with too few values wraps as soon as
    /// it has enough.
    void SetWrapWhenAllowed(bool wrap);
    /// Returns whether the wheel wraps now: this is switched on, and there are enough values.
    bool GetWrapSelectorWheel() const { return wrapSelectorWheel_ && WrappingAllowed(); }
    /// Returns whether there are more values than visible rows.
    bool WrappingAllowed() const;
    /// Despite its name, returns a value: `value`, wrapped into the range.
    size_t GetWrappedSelectorIndex(size_t value) const;

    // The rows, and what they show. ---------------------------------------------------------------

    /// Sets the number of visible rows, at most PART_LIMIT. Does nothing for 0 and for negative
    /// numbers. Creates new rows, which have the colours and text sizes of the old ones, but the
    /// default fonts.
    void SetSelectorWheelItemNum(size_t count);
    size_t GetSelectorWheelItemNum() const { return itemNum_; }
    /// Returns the index of the selected row among the children. These are the visible rows, and
    /// one more above and below.
    size_t GetMiddleSelectorItemIndex() const { return rows_.size() / 2; }

    /// Sets texts to show in place of the numbers. The first one belongs to the value 0, also if
    /// the range begins elsewhere.
    void SetDisplayedValues(const std::vector<std::u16string>& values);
    const std::vector<std::u16string>& GetDisplayedValues() const { return displayedValues_; }
    void SetFormatter(Formatter formatter);
    /// Returns the text of the row for `value`: its displayed value or, if there are none at all,
    /// its FormatNumber. Returns a space outside the range and beyond the displayed values.
    std::u16string GetScrollSelectorValue(size_t value) const;
    /// Returns the text that the formatter makes. Without a formatter, returns the digits.
    std::u16string FormatNumber(size_t value) const;
    /// Sets the functions that choose the elements on the left and on the right of each row's text.
    /// They may return null.
    void SetElementsFormatter(ElementFormatter left, ElementFormatter right);
    /// Sets the distance between a row's text and its elements.
    void SetCompoundElementsPadding(int padding);
    int GetCompoundElementsPadding() const { return compoundElementsPadding_; }
    /// Updates the texts and elements of all rows, and requests a layout.
    void RecalculateValues();

    // The look. -----------------------------------------------------------------------------------
    //
    // "Selected" in a name stands for the middle row, and "normal" for all others.

    void SetNormalTextSize(uint32_t size);
    void SetSelectedTextSize(uint32_t size);
    void SetTextSize(uint32_t normal, uint32_t selected);
    uint32_t GetNormalTextSize() const { return normal_.textSize; }
    uint32_t GetSelectedTextSize() const { return selected_.textSize; }
    void SetNormalTextColor(const Colors::RgbColor& color);
    void SetSelectedTextColor(const Colors::RgbColor& color);
    void SetTextColor(const Colors::RgbColor& normal, const Colors::RgbColor& selected);
    const Colors::RgbColor& GetNormalTextColor() const { return normal_.color; }
    const Colors::RgbColor& GetSelectedTextColor() const { return selected_.color; }
    /// Sets the font of the present rows, which copy it. Does nothing for null.
    void SetNormalTextFont(const Font* font);
    void SetSelectedTextFont(const Font* font);
    const Font* GetNormalTextFont() const;
    const Font* GetSelectedTextFont() const;
    /// Sets the margin of the selected row, as a multiple of the other rows' margin. Logs an error
    /// and does nothing if `ratio` is negative.
    void SetSelectedNormalTextMarginRatio(float ratio);
    float GetSelectedNormalTextMarginRatio() const { return marginRatio_; }

    /// Sets the colour into which the rows fade at the top and the bottom.
    void SetShaderColor(const Colors::RgbColor& color);
    const Colors::RgbColor& GetShaderColor() const { return shaderColor_; }
    /// Sets an element that is centred behind the selected row. It has the size of its bounds, or
    /// fills the row if it has none. Null removes it.
    void SetSelectedTextBackground(Element* element);
    Element* GetSelectedTextBackground() const;
    /// Sets the lines above and below the selected row. Null removes a line.
    void SetDisplayedLinesElements(Element* top, Element* bottom);
    Element* GetDisplayedTopElement() const { return lines_.GetTopElement(); }
    Element* GetDisplayedBottomElement() const { return lines_.GetBottomElement(); }

    // Geometry. -----------------------------------------------------------------------------------

    /// Returns the width of the widest value with its elements. Measures each value of the range,
    /// unless the rows show plain numbers.
    int GetPickerWidth() const;
    /// Returns the preferred height of the content.
    int GetPickerHeight() const;
    /// Chooses the margins of the rows so that the visible ones fill a content of this height.
    void UpdateItemHeight(int height);
    /// Returns the position in the content of a line that is centred on the upper edge of the
    /// selected row, or on the lower one.
    Vector2<int> GetLinePosition(int lineHeight, bool isTop) const;

    void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) override;
    using UIDirectionalLayout::OnLayout;
    void OnLayout(const RectT<int>& rect) override;
    void OnWidthChanged(int width) override;
    void OnHeightChanged(int height) override;

    // Turning. ------------------------------------------------------------------------------------

    /// Moves the rows up by `dy`, and makes the steps that this leads to. See the class comment.
    void ScrollBy(int dx, int dy) override;
    /// Returns the limit that is passed to flings, although a wheel turns beyond it. It is computed
    /// from the width, not from the height: callers may rely on that.
    int ComputeVerticalScrollRange() const override;
    /// With `direct`, changes the value now. Otherwise starts a scroll by one row, at whose end the
    /// value changes.
    void ChangeValueByOne(bool increase, bool direct);
    /// Ends a running scroll, and a drag by the mouse wheel or the crown, with the rows in their
    /// places. The drag of a finger goes on.
    void EndTurn();
    /// Called when a scroll has ended. Scrolls the row that is nearest to the middle into its
    /// place. Stops the scroller if the row is there already.
    void AlignAfterScroll();

    /// Disabling also calls CommitTargetValue, and scrolls the rows to their places.
    void SetEnabled(bool enabled) override;

    /// A wheel can be turned while it is enabled and not fixed. Unlike a disabled wheel, a fixed
    /// one keeps its usual text colours. It stays fixed when its container is disabled and enabled.
    struct Permission {
        bool enabled = true;
        bool fixed = false;
    };
    void SetPermission(const Permission& permission);
    const Permission& GetPermission() const { return permission_; }
    /// Fixes or frees the wheel. Freeing also enables it, even in a disabled container.
    void SetFixed(bool fixed);

    void HandleTapUp(const TapUpDownInfo& info) override;
    void HandleScrollStart(const DragInfo& info) override;
    void HandleScrollUpdate(const DragInfo& info) override;
    void HandleScrollEnd(const DragInfo& info) override;
    /// Called when a touch has ended before it became a drag. Unless the rows still scroll, does
    /// the same as HandleScrollEnd for a finger that was at rest.
    void HandleScrollCancel(const DragInfo& info) override;
    bool DispatchKeyEvent(const KeyEvent& event) override;
    void OnFocusChanged(bool focused) override;
    bool OnNonTouchScrollStart(const MultimodalEventImpl& event) override;
    bool OnNonTouchScrollUpdate(const MultimodalEventImpl& event, float dx, float dy) override;
    bool OnNonTouchScrollEnd() override;

    // Accessibility. ------------------------------------------------------------------------------

    void InitBarrierfreeEventImpl(BarrierfreeEvent& event) override;
    void InitBarrierfreeNodeInfoImpl(BarrierfreeNodeInfo& info) override;

private:
    static constexpr int DEFAULT_TEXT_SIZE = 25;
    static constexpr int NO_KEY = -1;
    /// The default sensitivity for the mouse wheel and the crown. With it, each notch of the mouse
    /// wheel changes the value by one.
    static constexpr float ROTATION_SENSITIVITY = 0.6f;

    /// The look and the height of the selected row, or of all others.
    struct RowKind {
        Colors::RgbColor color;
        uint32_t textSize = DEFAULT_TEXT_SIZE;
        int contentHeight = DEFAULT_TEXT_SIZE;  // height of the text and its elements
        int margin = 0;                         // above and below together

        int BoxHeight() const { return SaturatingAdd(contentHeight, margin); }
    };
    struct ContentHeights {
        int selected = 0;
        int normal = 0;
    };

    /// Values are signed numbers. The interface of the picker only passes them as size_t.
    static int64_t Signed(size_t value) { return static_cast<int64_t>(value); }
    void SetValueInternal(size_t value);
    void SetRange(size_t minValue, size_t maxValue);
    bool IsInRange(size_t value) const {
        return Signed(value) >= Signed(minValue_) && Signed(value) <= Signed(maxValue_);
    }
    bool HasValues() const { return Signed(minValue_) <= Signed(maxValue_); }
    /// Returns the nearer end for a value outside the range, which must have values.
    size_t ClampIntoRange(size_t value) const;
    /// Returns `value`, wrapped into the range if the wheel wraps now, and otherwise clamped.
    /// Returns the present value if the range is empty.
    size_t BringIntoRange(size_t value) const;

    /// Creates `count` visible rows, and one more above and below.
    void InitSelectorWheelItem(size_t count);
    /// Removes the rows from the picker, but does not delete them.
    void ResetSelectorWheelItem();
    /// Sets the text and the elements of a row. Returns false if a formatter or a listener has
    /// called RecalculateValues meanwhile: that has updated all rows.
    bool FillRow(size_t index);
    UIText& SelectedRow() const { return *rows_[GetMiddleSelectorItemIndex()]; }
    const RowKind& KindOf(size_t row) const;
    template <typename Visitor>
    void ForEachNormalRow(const Visitor& visit);
    /// Sets the colours of the fade, and raises the fade and the lines above the rows.
    void UpdateFade();

    /// Returns the width of the widest number of the range, without measuring all of them.
    int GetWidestNumberWidth() const;
    /// Calls `visit` for each value of the present range, even if `visit` changes the range.
    template <typename Visitor>
    void ForEachValue(const Visitor& visit) const;
    ContentHeights MeasureContentHeights() const;
    int GetPickerHeight(const ContentHeights& heights) const;
    void UpdateItemHeight(int height, const ContentHeights& heights);
    int GetSelectedRowTop() const;
    void PlaceSelectedTextBackground();

    /// Returns how far the rows move from one step to the next: the mean height of the selected row
    /// and another one.
    int GetStepDistance() const;
    /// Moves the rows up by `dy`, without a step.
    void MoveRows(int dy);
    /// Starts a scroll of the rows to their places.
    void ScrollRowsBack();
    /// Starts a scroll by one row, at whose end ScrollBy makes the step.
    void ScrollByOneRow(bool increase);
    /// Makes a step for a scroll, and plays the sound. The next layout puts the rows `newOffset`
    /// above their places.
    void StepNow(bool increase, int newOffset = 0);
    /// Called before the rows move by `dy`. If they can't, because the value is at an end of the
    /// range, stops the scroller and returns true.
    bool AvoidScrollIfNeeded(int dy);
    bool IsAtEnd(bool upper) const {
        return upper ? Signed(value_) >= Signed(maxValue_) : Signed(value_) <= Signed(minValue_);
    }
    /// Returns whether no further step is possible in this direction.
    bool IsStoppedAt(bool upper) const { return !GetWrapSelectorWheel() && IsAtEnd(upper); }
    /// Returns the value after a step, or the present one if no step is possible.
    size_t GetNeighbour(bool increase) const;
    /// Vibrates for a step of the crown, more strongly if the step leads to an end of the range.
    void HandleRotationVibrationEffect(bool increase);
    /// Handles the press of an arrow key. Returns whether the picker consumes it.
    bool HandleArrowDown(const KeyEvent& event);
    /// Returns the step to which the running scroll leads: 1 for the next value, -1 for the
    /// previous one, 0 for the present one. For a fling, that is the value to which the rows are
    /// nearest now.
    int GetPendingStep() const;
    /// Ends a running scroll, with the rows in their places.
    void StopScroll();

    size_t value_ = 1;
    size_t minValue_ = 0;
    size_t maxValue_ = 9;
    bool wrapSelectorWheel_ = false;  // also set while there are too few values to wrap

    size_t itemNum_ = 0;                         // the number of visible rows
    std::vector<std::unique_ptr<UIText>> rows_;  // the visible ones, and one more at each end
    uint64_t fillCount_ = 0;                     // how often RecalculateValues was called
    std::vector<std::u16string> displayedValues_;
    Formatter formatter_;
    ElementFormatter leftElementFormatter_;
    ElementFormatter rightElementFormatter_;
    int compoundElementsPadding_ = 0;

    RowKind normal_{Colors::RgbPalette::Gray()};
    RowKind selected_{Colors::RgbPalette::Black()};
    float marginRatio_ = 1;
    Colors::RgbColor shaderColor_ = Colors::RgbPalette::Transparent();
    ShapeElement fadeElement_;
    UIElementLayer fadeLayer_;
    std::unique_ptr<UIElementLayer> selectedBackgroundLayer_;
    SelectionLines lines_{*this};

    PickerScroller scroller_{*this};
    Permission permission_;
    int scrollOffset_ = 0;      // how far the rows are above their places
    int lastDragPosition_ = 0;  // the y coordinate that the drag has reached; 0 after its end
    int wheelState_ = SCROLL_IDLE;
    int lastKeyCode_ = NO_KEY;  // the arrow key that was pressed here, until it is released
    UnifiedNonTouchScroller& nonTouchScroller_{SetupUnifiedNonTouchScroller()};
    bool rotating_ = false;  // set while the crown turns the wheel
    std::function<void()> playSoundCallback_;
};

}  // namespace KIVO::QOR
