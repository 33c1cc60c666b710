#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "base/destroy_notificator.h"
#include "base/shared_data_pointer.h"
#include "qor/element/element.h"
#include "qor/layout/ui_directional_layout.h"
#include "qor/layout/ui_stack_layout.h"
#include "qor/widget/picker/selection_lines.h"
#include "qor/widget/picker/ui_picker.h"

namespace KIVO::QOR {

/// The base of the date picker and the time picker: some wheels side by side, with the same width
/// and the same look. Each wheel is a UIPicker.
///
/// - Current wheel: the wheel that the crown and the up and down keys turn. A tap, the focus, and
///   the left, right and Tab keys choose it.
/// - Operated wheel: the wheel that was used last. It can have its own text colour and background.
///   In a new picker, no wheel is the operated one.
class UIMultiPicker : public UIStackLayout, private OnDestroyListener<Element> {
    QOR_TYPE(UIMultiPicker, UIStackLayout)

public:
    static constexpr int NO_WHEEL = -1;

    ~UIMultiPicker() override;

    // Settings of all wheels. ---------------------------------------------------------------------
    //
    // UIPicker describes the functions with the same names.

    void SetNormalTextSize(uint32_t size);
    void SetSelectedTextSize(uint32_t size);
    uint32_t GetNormalTextSize() const { return First().GetNormalTextSize(); }
    uint32_t GetSelectedTextSize() const { return First().GetSelectedTextSize(); }
    void SetNormalTextColor(const Colors::RgbColor& color);
    virtual void SetSelectedTextColor(const Colors::RgbColor& color);
    void SetShaderColor(const Colors::RgbColor& color);
    Colors::RgbColor GetNormalTextColor() const { return First().GetNormalTextColor(); }
    Colors::RgbColor GetSelectedTextColor() const { return selectedTextColor_; }
    Colors::RgbColor GetShaderColor() const { return First().GetShaderColor(); }
    void SetNormalTextFont(const Font* font);
    void SetSelectedTextFont(const Font* font);
    const Font* GetNormalTextFont() const { return First().GetNormalTextFont(); }
    const Font* GetSelectedTextFont() const { return First().GetSelectedTextFont(); }
    virtual void SetSelectedTextBackground(Element* element);
    Element* GetSelectedTextBackground() const { return selectedBackground_.Get(); }
    virtual void SetSelectedNormalTextMarginRatio(float ratio);
    float GetSelectedNormalTextMarginRatio() const {
        return First().GetSelectedNormalTextMarginRatio();
    }
    /// Does nothing if `count` is negative as a signed number.
    void SetSelectorWheelItemNum(size_t count);
    size_t GetSelectorWheelItemNum() const { return itemNum_; }
    /// Sets whether the wheels wrap. Each wheel does so only while it has enough values. Returns
    /// whether the last wheel wraps now: callers may rely on that.
    virtual bool SetWrapSelectorWheel(bool wrap);
    /// Returns the setting, also while the wheels have too few values to wrap.
    bool GetWrapSelectorWheel() const { return wrap_; }
    void SetOnPlaySoundCallback(const std::function<void()>& callback);
    void SetRotationSensitivity(float sensitivity) override;
    void SetVibrationEffectEnabled(bool enabled) override;
    void CommitTargetValues();

    /// Sets the lines above and below the selected rows. Each line crosses all wheels. Null removes
    /// a line.
    void SetDisplayedLinesElements(Element* top, Element* bottom);
    Element* GetTopLineElement() const { return lines_.GetTopElement(); }
    Element* GetBottomLineElement() const { return lines_.GetBottomElement(); }

    // The current and the operated wheel. ---------------------------------------------------------

    /// Sets the text colour of the selected row in the operated wheel.
    virtual void SetOperatedTextColor(const Colors::RgbColor& color);
    Colors::RgbColor GetOperatedTextColor() const { return operatedTextColor_; }
    /// Sets the background of the selected row in the operated wheel. With null, that row has the
    /// same background as in the other wheels.
    virtual void SetOperatedTextBackground(Element* element);

    /// Returns the index of the current wheel. Despite its name, may first choose another one: if
    /// the current wheel is disabled or not visible, the nearest usable one after it, or else
    /// before it. Returns NO_WHEEL if there is none.
    int GetCurrentPickerIndex();
    /// Returns the index of the nearest wheel on the left of the current one that the keys can
    /// reach, or NO_WHEEL.
    int GetLeftPickerIndex() const { return FindNeighbour(-1); }
    /// Like GetLeftPickerIndex, but on the right.
    int GetRightPickerIndex() const { return FindNeighbour(1); }

    bool DispatchKeyEvent(const KeyEvent& event) override;
    /// Also makes the wheel that gets the focus the current one.
    void RequestChildFocus(UIComponent& child, UIComponent* focused) override;
    bool OnNonTouchScrollStart(const MultimodalEventImpl& event) override;
    bool OnNonTouchScrollUpdate(const MultimodalEventImpl& event, float dx, float dy) override;
    bool OnNonTouchScrollEnd() override;

    // Geometry. -----------------------------------------------------------------------------------

    void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) override;
    using UIStackLayout::OnLayout;
    void OnLayout(const RectT<int>& rect) override;
    void OnWidthChanged(int width) override;
    void OnHeightChanged(int height) override;

protected:
    /// UIPicker::SetValue or UIPicker::SetFollowingValue.
    using WheelSetter = void (UIPicker::*)(size_t);

    /// Creates the wheels. The subclass has to add them to `row_`.
    explicit UIMultiPicker(int wheelCount);

    /// Called when the value of a wheel has changed, also if a setter has changed it.
    virtual void OnValueChangedListener(UIPicker* wheel, size_t oldValue, size_t newValue) = 0;
    /// Called when a left, right or Tab key has made another wheel the current one.
    virtual void OnWheelChosenByKey(const KeyEvent& /*event*/) {}
    /// Returns whether the left, right and Tab keys can lead to the wheel.
    virtual bool IsReachableByKey(const UIPicker& wheel) const;
    /// Returns whether Tab leads to the right. Shift+Tab leads to the other side.
    virtual bool IsTabLeadingRight() const { return !IsLayoutRtl(); }

    int GetWheelCount() const { return static_cast<int>(wheels_.size()); }
    UIPicker& Wheel(int index) const { return *wheels_[index]; }
    /// Returns the index of the nearest reachable wheel on the left of the current one if `side` is
    /// -1, or on the right if it is 1. Returns NO_WHEEL if there is none.
    int FindNeighbour(int side) const;
    /// Makes the wheel both the current and the operated one.
    void ChooseWheel(int index);
    /// Also updates the colours and backgrounds of all wheels. Does nothing for null.
    void SetOperatedWheel(UIPicker* wheel);

    UIDirectionalLayout row_;
    int currentIndex_ = 0;
    UIPicker* operated_ = nullptr;
    bool hasOperatedTextColor_ = false;

private:
    static constexpr int NO_KEY = -1;

    UIPicker& First() const { return Wheel(0); }
    template <typename Setter, typename Value>
    void SetForAllWheels(Setter setter, const Value& value);
    /// Makes the current wheel the operated one, and returns it. Returns null if no wheel is
    /// usable.
    UIPicker* OperateCurrentWheel();
    /// Called when the background of the operated wheel is destroyed.
    void OnDestroy(const Element* /*element*/) override { SetOperatedTextBackground(nullptr); }
    /// Handles the keys that choose a wheel: left, right and Tab.
    bool ProcessChoosingKey(const KeyEvent& event);
    /// Handles the keys that turn a wheel: up and down.
    bool ProcessTurningKey(UIPicker& wheel, const KeyEvent& event);

    std::vector<std::unique_ptr<UIPicker>> wheels_;
    SelectionLines lines_{*this};
    Colors::RgbColor selectedTextColor_ = Colors::RgbPalette::Black();
    Colors::RgbColor operatedTextColor_ = Colors::RgbPalette::Black();
    SharedDataPointer<Element> selectedBackground_;
    SharedDataPointer<Element> operatedBackground_;
    size_t itemNum_ = 0;
    bool wrap_ = false;
    UIPicker* crownWheel_ = nullptr;  // the wheel that the crown is turning
    int heldKey_ = NO_KEY;            // the key that has chosen a wheel, until it is released
};

}  // namespace KIVO::QOR
