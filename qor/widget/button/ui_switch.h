#pragma once

#include <string>

#include "qor/widget/button/ui_on_off_button.h"

namespace KIVO::QOR {

/// A track with a thumb, which is at the start of the track while the switch is off and at its end
/// while it is on. The text of the state is centred in the rest of the track.
///
/// The thumb shows the state, as the box does in a checkbox. So the names of UIAbsButton call it
/// the box.
class UISwitch : public UIOnOffButton {
    QOR_TYPE(UISwitch, UIOnOffButton)

public:
    UISwitch();

    std::string GetClassName() const override { return "UISwitch"; }
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;

    // Text, track and thumb. ----------------------------------------------------------------------

    const std::u16string& GetSwitchText() const { return IsChecked() ? GetTextOn() : GetTextOff(); }
    /// Does nothing and returns false: the switch places its text itself.
    bool SetTextAlignment(unsigned /*alignment*/) override { return false; }

    // The caller keeps owning the elements. Null restores the default track, and removes the thumb.
    void SetTrackElement(Element* element);
    void SetThumbElement(Element* element) { SetButtonElement(element); }

    /// Sets the distance of the thumb from the ends of the track, and how far it lies below the
    /// middle. A height of the switch that depends on the content becomes larger by twice the
    /// vertical padding. Negative values only write a warning to the log.
    void SetThumbPadding(int horizontal, int vertical);
    void GetThumbPadding(int& horizontal, int& vertical) const;
    /// Sets the size of the thumb. With 0, the width or height depends on the size of the switch.
    /// The call is ignored while the element of the thumb has bounds. Negative values only write a
    /// warning to the log.
    void SetThumbSize(int width, int height);
    /// Writes the size in which the thumb is shown. Until the switch has been measured, writes 0
    /// for a width or height that is not set.
    void GetThumbSize(int& width, int& height) const;

    // Layout. -------------------------------------------------------------------------------------

    void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) override;
    void OnLayout(const RectT<int>& rect) override;
    void Update(bool checked) override;
    void UpdateSublayerAttribute() override;
    /// Despite its name, does not return the size of the thumb, but a square with the height of the
    /// content. While the width or the height of the switch is MATCH_CONTENT, the square is as high
    /// as the taller of the texts for on and off. The switch does not use it, but callers may.
    Vector2<int> GetBoxLayerSize() const override;
    int GetBoxSize() const override { return GetBoxLayerSize().x; }

    // Touches. ------------------------------------------------------------------------------------

    // A drag that starts on the thumb moves it. The side on which it ends decides the state.

    /// If the switch is disabled during a drag, the thumb returns to its place.
    void SetEnabled(bool enabled) override;
    void HandleTap() override;
    void HandleScrollStart(const DragInfo& info) override;
    void HandleScrollUpdate(const DragInfo& info) override;
    void HandleScrollEnd(const DragInfo& info) override;
    void HandleScrollCancel(const DragInfo& info) override;

    void FillDispatchBarrierfreeEventImpl(BarrierfreeEvent& event) override;
    void InitBarrierfreeNodeInfoImpl(BarrierfreeNodeInfo& info) override;

private:
    static constexpr float TRACK_RADIUS = 30;

    UIElementLayer& GetThumbLayer() const { return *GetBoxLayer(); }
    /// Returns the size of the element that the thumb shows in the present state, or nothing if
    /// that has no bounds.
    std::optional<Vector2<int>> GetThumbElementSize() const;
    Vector2<int> GetThumbSize() const;
    bool IsThumbAtRight(bool checked) const { return checked != IsLayoutRtl(); }
    float MeasureLine(const std::u16string& text) const;
    /// Called when a drag ends. If it has moved the thumb, sets the state for the side on which it
    /// has ended. In a switch that is no longer shown, the thumb only returns to its place.
    void SettleThumb(const DragInfo& info);

    CheckedShapes defaultTrack_{ShapeElement::RECTANGLE, Colors::RgbPalette::Blue(),
                                Colors::RgbPalette::Gray(), TRACK_RADIUS};
    UIElementLayer* trackLayer_;  // destroyed with the component's layers
    Vector2<int> thumbPadding_;
    Vector2<int> thumbSize_;       // as SetThumbSize has set it
    bool isThumbDragged_ = false;  // set during a drag that has started on the thumb
};

}  // namespace KIVO::QOR
