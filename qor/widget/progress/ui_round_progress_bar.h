#pragma once

#include <memory>
#include <optional>

#include "qor/layer/ui_draw_cmd_list_layer.h"
#include "qor/widget/progress/ui_progress_bar.h"

namespace KIVO::QOR {

/// Shows the values of a progress bar as arcs of a ring that fills the content. Divider lines are
/// dashes along it, and while it is indeterminate an arc spins in its place.
///
/// A new ring strokes 20 wide, although its progress width reads 10.
class UIRoundProgressBar : public UIProgressBar {
    QOR_TYPE(UIRoundProgressBar, UIProgressBar)

public:
    /// Turns its arc once a second, while that grows and shrinks.
    class IndeterminateRoundProgressBarLayer : public IndeterminateProgressBarLayer {
    public:
        using IndeterminateProgressBarLayer::IndeterminateProgressBarLayer;

    protected:
        void Animate(float fraction) override;
    };

    UIRoundProgressBar();

    std::string GetClassName() const override { return "UIRoundProgressBar"; }
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;

    /// Degrees, clockwise from the top. While the ring is indeterminate both setters do nothing,
    /// and the start reads 0.
    void SetStartAngle(float degrees);
    float GetStartAngle() const { return GetIsIndeterminate() ? 0 : startAngle_ - TOP_ANGLE; }
    /// The sweep of the whole range.
    void SetMaxAngle(float degrees);
    float GetMaxAngle() const { return maxAngle_; }

    /// The gaps between dashes have no colour.
    void SetDividerLineColor(Colors::RgbColor /*color*/) override {}
    Colors::RgbColor GetDividerLineColor() const override;

    /// The task records into `holder`, which stays with the caller, whenever the ring is drawn
    /// anew. That shows on top of all else, in either mode.
    void SetDrawTaskOverIndeterminateLayer(const DrawTask& task, CanvasHolder* holder);

protected:
    void UpdateLayerAttribute() override;
    bool HasDividerLayers() const override { return false; }

private:
    /// The angles of an arc count from the right.
    static constexpr float TOP_ANGLE = -90;
    static constexpr float FULL_TURN = 360;

    static std::unique_ptr<ShapeElement> MakeArc(const Colors::RgbColor& color, bool capped);

    void FillContentWith(UILayer& layer) const;
    /// The arc sweeps the share that `value` has of the range; without one it turns by itself.
    void HandleArcProgressLayer(UIElementLayer& layer, std::optional<int64_t> value);
    void HandleArcProgressShapeElement(ShapeElement& shape, std::optional<int64_t> value);
    void RunDrawTask();

    float startAngle_ = TOP_ANGLE;
    float maxAngle_ = FULL_TURN;
    std::unique_ptr<UIDrawCmdListLayer> definableIndeterminateLayer_;
};

}  // namespace KIVO::QOR
