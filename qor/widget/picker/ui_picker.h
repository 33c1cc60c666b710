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

/// A wheel that selects one number of a range: a column of rows, of which the middle one shows the
/// value. Drags, taps, the up and down keys, the mouse wheel and the crown turn it.
///
/// Despite their type, values may be negative: -5 is passed as size_t(-5). Elements stay with the
/// caller, and may end first. Listeners and formatters may replace themselves, and change the
/// picker.
class UIPicker : public UIDirectionalLayout {
    QOR_TYPE(UIPicker, UIDirectionalLayout)

public:
    /// SCROLL_FLINGING lasts until the next drag, or the next tap that steps.
    enum WheelState : int { SCROLL_IDLE = 0, SCROLL_DRAGGING = 1, SCROLL_FLINGING = 2 };

    using Formatter = std::function<std::u16string(size_t value)>;
    using ElementFormatter = std::function<Element*(size_t value)>;

    /// Shows 1 of 0 to 9, in five rows.
    UIPicker();
    ~UIPicker() override;

    std::string GetClassName() const override { return "UIPicker"; }
    /// Without the properties of a directional layout.
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;

    // Listeners. ----------------------------------------------------------------------------------

    /// Called when the value has changed, before the rows show it.
    std::function<void(UIPicker*, size_t oldValue, size_t newValue)> onValueChanged_;
    /// Is given the new WheelState.
    std::function<void(UIPicker*, int state)> onScrollStateChanged_;
    /// Called after each step that scrolling makes.
    void SetOnPlaySoundCallback(std::function<void()> callback);
    // NotifyChange and OnScrollStateChange call their listener, unless nothing changes.
    void NotifyChange(size_t oldValue, size_t newValue);
    void OnScrollStateChange(int state);

    // The value and its range. --------------------------------------------------------------------

    /// Wrapped or clamped into the range; ignored while the minimum lies above the maximum. It ends
    /// a scroll, which would take it back. The present value disturbs nothing.
    void SetValue(size_t value);
    /// Sets the value to which the wheel scrolls, before it gets there. Does nothing for a fling:
    /// it is not known yet where that ends.
    void CommitTargetValue();
    /// Sets a value that follows another: the wheel goes on turning.
    void SetFollowingValue(size_t value) { SetValueInternal(value); }
    size_t GetValue() const { return value_; }
    /// A bound that leaves a range pulls the value to its nearer end.
    void SetMinValue(size_t minValue) { SetRange(minValue, maxValue_); }
    void SetMaxValue(size_t maxValue) { SetRange(minValue_, maxValue); }
    size_t GetMinValue() const { return minValue_; }
    size_t GetMaxValue() const { return maxValue_; }

    /// Returns the flag as it is then: turning it on is refused unless WrappingAllowed.
    bool SetWrapSelectorWheel(bool wrap);
    /// Is never refused: a wheel with too few values wraps once it has enough.
    void SetWrapWhenAllowed(bool wrap);
    /// Whether wrapping is in force.
    bool GetWrapSelectorWheel() const { return wrapSelectorWheel_ && WrappingAllowed(); }
    /// Whether there are more values than visible rows.
    bool WrappingAllowed() const;
    /// `value`, read as signed, brought round into the range.
    size_t GetWrappedSelectorIndex(size_t value) const;

    // The rows, and what they show. ---------------------------------------------------------------

    /// The number of visible rows; 0 and one that is negative as signed are ignored. New rows have
    /// the colours and sizes, but not the fonts.
    void SetSelectorWheelItemNum(size_t count);
    size_t GetSelectorWheelItemNum() const { return itemNum_; }
    /// Among the children, which have one more row at each end.
    size_t GetMiddleSelectorItemIndex() const { return rows_.size() / 2; }

    /// In place of the numbers, indexed by the value itself.
    void SetDisplayedValues(const std::vector<std::u16string>& values);
    const std::vector<std::u16string>& GetDisplayedValues() const { return displayedValues_; }
    void SetFormatter(Formatter formatter);
    /// A space outside the range, and beyond the displayed values.
    std::u16string GetScrollSelectorValue(size_t value) const;
    /// By the formatter, or else the digits.
    std::u16string FormatNumber(size_t value) const;
    /// For the elements beside a row's text; they may return null.
    void SetElementsFormatter(ElementFormatter left, ElementFormatter right);
    void SetCompoundElementsPadding(int padding);
    int GetCompoundElementsPadding() const { return compoundElementsPadding_; }
    /// Fills the rows anew, and asks for the layout that puts them in their places.
    void RecalculateValues();

    // The look. "Selected" is the middle row, "normal" all others. --------------------------------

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
    /// The present rows copy it. Null is ignored.
    void SetNormalTextFont(const Font* font);
    void SetSelectedTextFont(const Font* font);
    const Font* GetNormalTextFont() const;
    const Font* GetSelectedTextFont() const;
    /// The selected row's margin over that of the others. A negative one is logged and refused.
    void SetSelectedNormalTextMarginRatio(float ratio);
    float GetSelectedNormalTextMarginRatio() const { return marginRatio_; }

    /// The colour into which the rows fade at the top and the bottom.
    void SetShaderColor(const Colors::RgbColor& color);
    const Colors::RgbColor& GetShaderColor() const { return shaderColor_; }
    /// Centred behind the selected row, in the size of its bounds; without any it fills the row.
    void SetSelectedTextBackground(Element* element);
    Element* GetSelectedTextBackground() const;
    /// The lines above and below the selected row. Null removes one.
    void SetDisplayedLinesElements(Element* top, Element* bottom);
    Element* GetDisplayedTopElement() const { return lines_.GetTopElement(); }
    Element* GetDisplayedBottomElement() const { return lines_.GetBottomElement(); }

    // Geometry, all of it of the content. ---------------------------------------------------------

    /// The width of the widest value with its elements. Measures all values, unless they are plain
    /// numbers.
    int GetPickerWidth() const;
    int GetPickerHeight() const;
    /// Shares what the texts leave of this height among the margins of the rows.
    void UpdateItemHeight(int height);
    /// The corner of a line that is centred on an edge of the selected row.
    Vector2<int> GetLinePosition(int lineHeight, bool isTop) const;

    void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) override;
    using UIDirectionalLayout::OnLayout;
    void OnLayout(const RectT<int>& rect) override;
    void OnWidthChanged(int width) override;
    void OnHeightChanged(int height) override;

    // Turning. ------------------------------------------------------------------------------------

    /// Moves the rows up by `dy`. Each row's height in all, or about that, makes one step.
    void ScrollBy(int dx, int dy) override;
    int ComputeVerticalScrollRange() const override;
    /// At once with `direct`, or else by a scroll.
    void ChangeValueByOne(bool increase, bool direct);
    /// Ends what wheel, crown or scroller do, with the rows in their places.
    void EndTurn();
    /// Scrolls the row that is nearest to the middle there, or stops the scroller when it is.
    void AlignAfterScroll();

    /// Rows that a disabled wheel leaves between two places go back.
    void SetEnabled(bool enabled) override;

    /// Whether it turns: when it is enabled and not fixed. A fixed wheel is disabled, but doesn't
    /// look so, and stays fixed when its container is disabled and enabled.
    struct Permission {
        bool enabled = true;
        bool fixed = false;
    };
    void SetPermission(const Permission& permission);
    const Permission& GetPermission() const { return permission_; }
    /// False enables it, also in a disabled container.
    void SetFixed(bool fixed);

    void HandleTapUp(const TapUpDownInfo& info) override;
    void HandleScrollStart(const DragInfo& info) override;
    void HandleScrollUpdate(const DragInfo& info) override;
    void HandleScrollEnd(const DragInfo& info) override;
    /// Counts as a release without speed.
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
    /// With which each notch of a mouse's wheel turns it by one value.
    static constexpr float ROTATION_SENSITIVITY = 0.6f;

    /// What the selected row has, or each of the others.
    struct RowKind {
        Colors::RgbColor color;
        uint32_t textSize = DEFAULT_TEXT_SIZE;
        int contentHeight = DEFAULT_TEXT_SIZE;
        int margin = 0;

        int BoxHeight() const { return SaturatingAdd(contentHeight, margin); }
    };
    struct ContentHeights {
        int selected = 0;
        int normal = 0;
    };

    static int64_t Signed(size_t value) { return static_cast<int64_t>(value); }
    void SetValueInternal(size_t value);
    void SetRange(size_t minValue, size_t maxValue);
    bool IsInRange(size_t value) const {
        return Signed(value) >= Signed(minValue_) && Signed(value) <= Signed(maxValue_);
    }
    bool HasValues() const { return Signed(minValue_) <= Signed(maxValue_); }
    /// Returns the nearer end for a value outside the range, which must have values.
    size_t ClampIntoRange(size_t value) const;
    /// Wrapped where that is in force, or else clamped. The present value in an empty range.
    size_t BringIntoRange(size_t value) const;

    void InitSelectorWheelItem(size_t count);
    /// Takes the rows out of the tree.
    void ResetSelectorWheelItem();
    /// False when a formatter or a listener has had all rows filled anew.
    bool FillRow(size_t index);
    UIText& SelectedRow() const { return *rows_[GetMiddleSelectorItemIndex()]; }
    const RowKind& KindOf(size_t row) const;
    template <typename Visitor>
    void ForEachNormalRow(const Visitor& visit);
    /// Colours the fade, and puts it on top.
    void ApplyShader();

    /// Returns the width of the widest number of the range, without measuring them all.
    int GetWidestNumber() const;
    /// Each value of the range as it is now: the visits may change that.
    template <typename Visitor>
    void ForEachValue(const Visitor& visit) const;
    ContentHeights MeasureContentHeights() const;
    int GetPickerHeight(const ContentHeights& heights) const;
    void UpdateItemHeight(int height, const ContentHeights& heights);
    int GetSelectedRowTop() const;
    void DrawSelectedTextBackground();

    /// How far the rows move for one step.
    int GetStepDistance() const;
    void MoveRows(int dy);
    /// To the present value.
    void ScrollRowsBack();
    /// Makes a step that scrolling has brought about. The rows then stand `rest` above their
    /// places.
    void StepNow(bool increase, int rest = 0);
    /// Whether a move is refused, at an end of the range. That also stops the scroller.
    bool AvoidScrollIfNeeded(int dy);
    bool IsAtEnd(bool upper) const {
        return upper ? Signed(value_) >= Signed(maxValue_) : Signed(value_) <= Signed(minValue_);
    }
    bool IsStoppedAt(bool upper) const { return !GetWrapSelectorWheel() && IsAtEnd(upper); }
    /// The value after one step; the present one at an end that stops the wheel.
    size_t GetNeighbour(bool increase) const;
    void HandleRotationVibrationEffect(bool increase);
    bool HandleArrowDown(const KeyEvent& event);
    /// Returns the step to which the running scroll leads: 1 for the next value, -1 for the
    /// previous one, 0 for the present one. For a fling, this is the value nearest to where the
    /// rows are now.
    int GetTargetStep() const;
    /// Stops the scroller, with the rows in their places.
    void StopScroll();

    size_t value_ = 1;
    size_t minValue_ = 0;
    size_t maxValue_ = 9;
    bool wrapSelectorWheel_ = false;

    size_t itemNum_ = 0;
    std::vector<std::unique_ptr<UIText>> rows_;  // at least three
    uint64_t fillCount_ = 0;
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
    int scrollOffset_ = 0;  // by which the rows stand above their places
    int lastDragPosition_ = 0;
    int wheelState_ = SCROLL_IDLE;
    int lastKeyCode_ = NO_KEY;  // the one that has gone down here, until its release
    UnifiedNonTouchScroller& turn_{SetupUnifiedNonTouchScroller()};
    bool rotating_ = false;
    std::function<void()> playSoundCallback_;
};

}  // namespace KIVO::QOR
