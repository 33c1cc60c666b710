#pragma once

#include <string>

#include "qor/widget/button/ui_on_off_button.h"

namespace KIVO::QOR {

/// A track with a thumb, which stands at its start while the switch is off and at its end while it
/// is on. The thumb is the button element; the text of the state is centred in what it leaves free.
class UISwitch : public UIOnOffButton {
    QOR_TYPE(UISwitch, UIAbsButton)

public:
    UISwitch();

    std::string GetClassName() const override { return "UISwitch"; }
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;

    // Text, track and thumb. ----------------------------------------------------------------------

    const std::u16string& GetSwitchText() const { return IsChecked() ? GetTextOn() : GetTextOff(); }
    /// Refused: the switch places its text itself.
    bool SetTextAlignment(unsigned /*alignment*/) override { return false; }

    // Track and thumb stay with the caller. Null brings the default track back, and leaves no
    // thumb.
    void SetTrackElement(Element* element);
    void SetThumbElement(Element* element) { SetButtonElement(element); }

    /// The first keeps the thumb from the track's ends. The second moves it down, and counts twice
    /// in a height that follows the content. A negative one is logged and refused.
    void SetThumbPadding(int horizontal, int vertical);
    void GetThumbPadding(int& horizontal, int& vertical) const;
    /// Ignored while the thumb's element has bounds; a negative side is logged and refused. A side
    /// of 0 follows the size of the switch.
    void SetThumbSize(int width, int height);
    /// 0 until it is set or measured.
    void GetThumbSize(int& width, int& height) const;

    // Layout. -------------------------------------------------------------------------------------

    void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) override;
    void OnLayout(const RectT<int>& rect) override;
    void Update(bool checked) override;
    void UpdateSublayerAttribute() override;
    /// A square as high as the content, or as the texts where a side follows the content.
    Vector2<int> GetBoxLayerSize() const override;
    int GetBoxSize() const override { return GetBoxLayerSize().x; }

    // Touches. A drag that starts on the thumb takes it along, and decides where it ends. ---------

    /// A thumb that is being dragged goes back when the switch is disabled.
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

    /// None unless what the thumb shows now has bounds.
    std::optional<Vector2<int>> GetThumbElementSize() const;
    Vector2<int> GetThumbSize() const;
    bool IsThumbAtRight(bool checked) const { return checked != IsLayoutRtl(); }
    float MeasureLine(const std::u16string& text) const;
    /// Puts a dragged thumb down on the side of the drag's point. In a switch that is not shown any
    /// more it goes back.
    void SettleThumb(const DragInfo& info);

    CheckedShapes defaultTrack_{ShapeElement::RECTANGLE, Colors::RgbPalette::Blue(),
                                Colors::RgbPalette::Gray(), TRACK_RADIUS};
    UIElementLayer* trackLayer_;  // ends with the component's layers
    Vector2<int> thumbPadding_;
    Vector2<int> thumbSize_;  // as set
    bool thumbHit_ = false;   // the present drag started on the thumb
};

}  // namespace KIVO::QOR
