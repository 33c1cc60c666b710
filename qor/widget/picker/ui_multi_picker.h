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

/// Wheels side by side that share the width and one look: the base of date and time picker.
///
/// Keys and crown turn the current wheel, which the focus, left, right, tab or a finger choose.
/// Once it has been used it is the operated wheel, and may stand out by colour and background.
class UIMultiPicker : public UIStackLayout, private OnDestroyListener<Element> {
    QOR_TYPE(UIMultiPicker, UIStackLayout)

public:
    static constexpr int NO_WHEEL = -1;

    ~UIMultiPicker() override;

    // What all wheels are given. UIPicker tells what it means. ------------------------------------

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
    /// A number that is negative, read as signed, is ignored.
    void SetSelectorWheelItemNum(size_t count);
    size_t GetSelectorWheelItemNum() const { return itemNum_; }
    /// Returns whether the last wheel wraps now. Each does while it has enough values.
    virtual bool SetWrapSelectorWheel(bool wrap);
    /// What was asked for.
    bool GetWrapSelectorWheel() const { return wrap_; }
    void SetOnPlaySoundCallback(const std::function<void()>& callback);
    void SetRotationSensitivity(float sensitivity) override;
    void SetVibrationEffectEnabled(bool enabled) override;
    void CommitTargetValues();

    /// One pair of lines across all wheels. Null removes a line.
    void SetDisplayedLinesElements(Element* top, Element* bottom);
    Element* GetTopLineElement() const { return lines_.GetTopElement(); }
    Element* GetBottomLineElement() const { return lines_.GetBottomElement(); }

    // The current and the operated wheel. ---------------------------------------------------------

    /// For the selected row; it shows when another wheel is operated next.
    virtual void SetOperatedTextColor(const Colors::RgbColor& color);
    Colors::RgbColor GetOperatedTextColor() const { return operatedTextColor_; }
    /// With null the operated wheel has the selected background, like the others.
    virtual void SetOperatedTextBackground(Element* element);

    /// When the current wheel is disabled or not visible, the nearest usable one to its right, or
    /// else to its left, takes its place. All three return NO_WHEEL when there is none.
    int GetCurrentPickerIndex();
    int GetLeftPickerIndex() const { return FindNeighbour(-1); }
    int GetRightPickerIndex() const { return FindNeighbour(1); }

    bool DispatchKeyEvent(const KeyEvent& event) override;
    /// The wheel that gets the focus becomes the current one.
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
    /// SetValue for what the application sets, SetFollowingValue for a wheel that follows another.
    using WheelSetter = void (UIPicker::*)(size_t);

    /// The subclass puts the wheels into the row.
    explicit UIMultiPicker(int wheelCount);

    /// Hears every change of a wheel, whoever made it.
    virtual void OnValueChangedListener(UIPicker* wheel, size_t oldValue, size_t newValue) = 0;
    /// Left, right or tab has made another wheel the current one.
    virtual void OnWheelChosenByKey(const KeyEvent& /*event*/) {}
    /// Whether left, right and tab may lead to the wheel.
    virtual bool IsReachable(const UIPicker& wheel) const;
    /// Where tab leads. With shift it leads back.
    virtual bool IsReadToTheRight() const { return !IsLayoutRtl(); }

    int GetWheelCount() const { return static_cast<int>(wheels_.size()); }
    UIPicker& Wheel(int index) const { return *wheels_[index]; }
    /// The nearest reachable wheel that is shown to the left (-1) or right (1) of the current one.
    int FindNeighbour(int side) const;
    /// Makes it the current wheel and the operated one.
    void ChooseWheel(int index);
    void UpdateOperatedPickerPropertiesIfNeed(UIPicker* wheel);

    UIDirectionalLayout row_;
    int currentIndex_ = 0;
    UIPicker* operated_ = nullptr;
    bool hasOperatedTextColor_ = false;

private:
    static constexpr int NO_KEY = -1;

    UIPicker& First() const { return Wheel(0); }
    template <typename Setter, typename Value>
    void Forward(Setter setter, const Value& value);
    /// Makes the current wheel the operated one. Null when there is none.
    UIPicker* OperateCurrentWheel();
    /// The operated background was destroyed.
    void OnDestroy(const Element* /*element*/) override { SetOperatedTextBackground(nullptr); }
    bool ProcessKeyTab(const KeyEvent& event);
    bool ProcessKeyTurn(UIPicker& wheel, const KeyEvent& event);

    std::vector<std::unique_ptr<UIPicker>> wheels_;
    SelectionLines lines_{*this};
    Colors::RgbColor selectedTextColor_ = Colors::RgbPalette::Black();
    Colors::RgbColor operatedTextColor_ = Colors::RgbPalette::Black();
    SharedDataPointer<Element> selectedBackground_;
    SharedDataPointer<Element> operatedBackground_;
    size_t itemNum_ = 0;
    bool wrap_ = false;
    UIPicker* turned_ = nullptr;  // by the crown, until it comes to rest
    int heldKey_ = NO_KEY;        // the one that chose a wheel, until its release
};

}  // namespace KIVO::QOR
