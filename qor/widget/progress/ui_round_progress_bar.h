#pragma once

#include <memory>

#include "qor/layer/ui_draw_cmd_list_layer.h"
#include "qor/widget/progress/ui_progress_bar.h"

namespace KIVO::QOR {

/// Shows the values of a progress bar as arcs of a ring that fills the content. While the ring is
/// indeterminate, it shows a turning arc instead.
///
/// Divider lines appear as dashes: if they are enabled, each arc is dashed, and a full turn has
/// GetDividerLinesNumber() dashes.
///
/// The default arcs are 20 wide. Nevertheless, GetProgressWidth returns 10, the default of the base
/// class, until SetProgressWidth is called.
class UIRoundProgressBar : public UIProgressBar {
    QOR_TYPE(UIRoundProgressBar, UIProgressBar)

public:
    /// Turns its arc once a second. The arc grows and shrinks meanwhile.
    class IndeterminateRoundProgressBarLayer : public IndeterminateProgressBarLayer {
    public:
        using IndeterminateProgressBarLayer::IndeterminateProgressBarLayer;

    protected:
        void Animate(float fraction) override;
    };

    UIRoundProgressBar();

    std::string GetClassName() const override { return "UIRoundProgressBar"; }
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;

    /// Sets where the arcs begin, in degrees clockwise from the top. While the ring is
    /// indeterminate, SetStartAngle and SetMaxAngle do nothing, and GetStartAngle returns 0.
    void SetStartAngle(float degrees);
    float GetStartAngle() const { return GetIsIndeterminate() ? 0 : startAngle_ - TOP_ANGLE; }
    /// Sets the angle of the whole range.
    void SetMaxAngle(float degrees);
    float GetMaxAngle() const { return maxAngle_; }

    /// Does nothing: the gaps between the dashes are transparent.
    void SetDividerLineColor(Colors::RgbColor /*color*/) override {}
    Colors::RgbColor GetDividerLineColor() const override;

    /// Sets a task that draws above the ring, whether that is indeterminate or not. The task is
    /// called each time the ring is redrawn. It records into `holder`, which the caller owns.
    void SetDrawTaskOverIndeterminateLayer(const DrawTask& task, CanvasHolder* holder);

protected:
    void UpdateLayerAttribute() override;
    bool HasDividerLayers() const override { return false; }

private:
    static constexpr float TOP_ANGLE = -90;  // the angles of a QORArc count from the right
    static constexpr float FULL_TURN = 360;

    static std::unique_ptr<ShapeElement> MakeArc(const Colors::RgbColor& color, bool capped);

    void FillContentWith(UILayer& layer) const;
    /// Sets the angles of an arc. For the whole range, the arc covers the maximum angle, and for a
    /// smaller `value` a proportional part.
    void SetArcValue(const ElementSlot& slot, int64_t value);
    /// Places a layer, and updates the dashes and the ends of its arc.
    void HandleArcProgressLayer(UIElementLayer& layer);
    void HandleArcProgressShapeElement(ShapeElement& shape);
    void RunDrawTask();

    float startAngle_ = TOP_ANGLE;
    float maxAngle_ = FULL_TURN;
    std::unique_ptr<UIDrawCmdListLayer> drawTaskLayer_;
};

}  // namespace KIVO::QOR
