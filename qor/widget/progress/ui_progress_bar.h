#pragma once

#include <algorithm>
#include <cstdint>
#include <limits>
#include <memory>
#include <string>
#include <vector>

#include "qor/component/ui_component.h"
#include "qor/widget/progress/caption_layer.h"
#include "qor/widget/progress/element_slot.h"
#include "qorcoreui/timer/vsync_timer.h"

namespace KIVO::QOR {

/// Shows a progress between a minimum and a maximum as a bar, with a secondary progress behind it,
/// divider lines and a hint. While the bar is indeterminate, a moving element replaces both
/// progresses.
///
/// - The track is the whole bar, with the background. Each progress fills a part of it.
/// - In the bar's own axes, x runs along the bar, and y across it.
///
/// The setters store their value and request a redraw. In the next frame, OnDraw calls
/// UpdateLayerAttribute, which places all layers. Their positions count from the corner of the
/// content.
///
/// The default elements have no length. So a bar that is sized by its content may have the length
/// 0: set its size.
class UIProgressBar : public UIComponent {
    QOR_TYPE(UIProgressBar, UIComponent)

public:
    /// Any other value counts as vertical.
    enum Orientation : int { HORIZONTAL = 0, VERTICAL = 1 };

    /// Shows the moving element. It sweeps to the right once a second while its render flag is on
    /// and the bar can be seen.
    class IndeterminateProgressBarLayer : public UIElementLayer {
    public:
        explicit IndeterminateProgressBarLayer(const UIProgressBar& bar);

        void SetRenderFlag(bool enabled) override;
        /// Also stops the movement. AfterAddToScene starts it again.
        void RemoveFromSceneGraph() override;

    protected:
        void AfterAddToScene() override;
        /// Called once per frame. `fraction` runs from 0 to 1 in each second.
        virtual void Animate(float fraction);

    private:
        /// Starts the timer, and moves the element now: the timers of the current frame may have
        /// run already.
        void Start();
        /// Calls Animate for the next frame.
        void Step();

        VsyncTimer timer_;
        uint32_t frame_ = 0;  // counts the frames of each second
    };

    UIProgressBar();
    ~UIProgressBar() override;

    std::string GetClassName() const override { return "UIProgressBar"; }
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;

    // Values. -------------------------------------------------------------------------------------

    /// The maximum may be less than the minimum. The progress then equals the maximum. If these
    /// functions change the progress, they do not notify the observer manager, which would tell the
    /// host.
    void SetMin(int min);
    void SetMax(int max);
    int GetMin() const { return min_; }
    int GetMax() const { return max_; }
    /// Sets the progress. It is rounded to the nearest step, counted from the minimum, and then
    /// clamped. While the bar is indeterminate, the setters of both progresses do nothing, and the
    /// getters return 0.
    void SetProgress(int progress);
    int GetProgress() const { return indeterminate_ ? 0 : progress_; }
    /// Sets the secondary progress, which is clamped, but not rounded to a step.
    void SetSecondaryProgress(int progress);
    int GetSecondaryProgress() const { return indeterminate_ ? 0 : secondaryProgress_; }
    /// Sets the step, and rounds the progress to it without a notification. Does nothing if `step`
    /// is less than 1.
    void SetStep(int step);
    int GetStep() const { return step_; }
    void SetIndeterminate(bool indeterminate);
    bool GetIsIndeterminate() const { return indeterminate_; }

    // Shape. --------------------------------------------------------------------------------------

    /// A vertical bar fills from the bottom.
    virtual void SetOrientation(int orientation);
    int GetOrientation() const { return orientation_; }
    bool IsVertical() const { return orientation_ != HORIZONTAL; }
    /// The maximum width and height include the padding. A negative one counts as 0.
    void SetMaxWidth(int width) { SetMaxSize(maxWidth_, width); }
    void SetMaxHeight(int height) { SetMaxSize(maxHeight_, height); }
    int GetMaxWidth() const { return maxWidth_; }
    int GetMaxHeight() const { return maxHeight_; }

    // Elements. -----------------------------------------------------------------------------------
    //
    // The caller owns the elements, and may delete them while the bar shows them.

    void SetBackElement(Element* element) { Show(backgroundSlot_, element); }
    /// The bar changes the bounds of the elements of both progresses. If the progress element is a
    /// path, the bar also changes that path.
    void SetProgressElement(Element* element) { Show(progressSlot_, element); }
    void SetSecondaryProgressElement(Element* element) { Show(secondarySlot_, element); }
    void SetIndeterminateElement(Element* element) { Show(indeterminateSlot_, element); }
    Element* GetBackElement() const { return backgroundSlot_.GetElement(); }
    Element* GetProgressElement() const { return progressSlot_.GetElement(); }
    Element* GetSecondaryProgressElement() const { return secondarySlot_.GetElement(); }
    Element* GetIndeterminateElement() const { return indeterminateSlot_.GetElement(); }

    /// Sets the thickness of the shapes of the present mode: of the background and both progresses,
    /// or of the indeterminate element. Does nothing for the present width, even if a shape was
    /// replaced since that was set.
    void SetProgressWidth(int width);
    int GetProgressWidth() const { return progressWidth_; }
    /// Sets the colour of the progress element's stroke, and its width to GetProgressWidth, if the
    /// element is a path, an oval or an arc. While the bar is indeterminate, does so for the
    /// indeterminate element.
    void SetProgressColor(const Colors::RgbColor& color);
    /// Returns the colour of that stroke. Without a stroke, returns the last colour that was set.
    Colors::RgbColor GetProgressColor() const;

    // Divider lines. ------------------------------------------------------------------------------
    //
    // The lines are evenly distributed over the bar.

    virtual void EnableDividerLines(bool enabled);
    bool IsDividerLinesEnabled() const { return dividerLinesEnabled_; }
    /// Sets the number of lines, at most PART_LIMIT. Does nothing for a negative int, which hosts
    /// may pass.
    void SetDividerLinesNumber(unsigned number);
    unsigned GetDividerLinesNumber() const { return dividerLinesNumber_; }
    void SetDividerLineThickness(int thickness);
    int GetDividerLineThickness() const { return dividerLineThickness_; }
    virtual void SetDividerLineColor(Colors::RgbColor color);
    virtual Colors::RgbColor GetDividerLineColor() const { return dividerLineColor_; }

    // The hint. -----------------------------------------------------------------------------------
    //
    // A horizontal bar leaves space above or below it for a hint that is not centred vertically.

    void SetHintText(const std::u16string& text);
    const std::u16string& GetHintText() const { return hintLayer_.GetText(); }
    void SetHintTextSize(int pixels);
    int GetHintTextSize() const { return static_cast<int>(hintLayer_.GetTextSize()); }
    void SetHintTextColor(const Colors::RgbColor& color);
    Colors::RgbColor GetHintTextColor() const { return hintLayer_.GetTextColor(); }
    void SetHintTextAlignment(int alignment);
    int GetHintTextAlignment() const { return static_cast<int>(hintLayer_.GetTextAlignment()); }

    // As a component. -----------------------------------------------------------------------------

    void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) override;
    void OnWidthChanged(int /*width*/) override { RequestInvalidate(); }
    void OnHeightChanged(int /*height*/) override { RequestInvalidate(); }
    void OnDraw() override;
    /// Called when the crown is turned. At a sensitivity of 1, a turn by 1 lowers the progress by
    /// GetLargeStep, and a turn by -1 raises it. Smaller turns add up until they make a step.
    bool OnRotationEvent(const RotationEvent& event) override;
    void InitBarrierfreeEventImpl(BarrierfreeEvent& event) override;
    void InitBarrierfreeNodeInfoImpl(BarrierfreeNodeInfo& info) override;

protected:
    /// Places all layers for the present size and values. Called in each frame in which one of
    /// these has changed. An override may call the application.
    virtual void UpdateLayerAttribute();
    virtual void UpdateHintTextAttribute();
    /// Called when the progress was set, or was changed by a new limit. It may be the same as
    /// before. `scale` is the part of the range that it fills, from 0 to 1.
    virtual void OnProgressRefresh(float /*scale*/, bool /*fromUser*/, int /*progress*/) {}
    /// Returns false if the subclass shows its divider lines without layers.
    virtual bool HasDividerLayers() const { return true; }

    /// Sets the progress, and notifies the subclass, the accessibility service and the observer
    /// manager. Does nothing while the bar is indeterminate.
    void SetProgressInternal(int progress, bool fromUser);
    /// Requests a redraw. If the bar is sized by its content, also requests a layout.
    void RequestResize();
    /// Returns a negative number if the maximum is less than the minimum.
    int64_t GetRange() const { return int64_t{max_} - min_; }
    /// Returns by how much the crown and accessibility actions change the progress: by a step, or
    /// by the range divided by LARGE_STEPS if that is more.
    int64_t GetLargeStep() const { return std::max<int64_t>(step_, GetRange() / LARGE_STEPS); }
    /// Returns the height of the space for the hint: positive if it is above the bar, negative if
    /// it is below, and 0 if the hint needs none.
    int GetHintTextOffset();
    /// Returns the top of a part of this height that is centred in the space that the hint leaves,
    /// in the bar's own axes. For the height 0, that is the middle of the space.
    int64_t GetTopBesideHint(int64_t height);
    /// Returns the length that is kept free at each end of a bar in content of this length. 0 if
    /// the content is too short for that.
    int GetEndInsetFor(int length) const { return length / 2 > endInset_ ? endInset_ : 0; }
    /// Converts from the axes of the content to the bar's own axes, and back.
    RectT<int> Oriented(const RectT<int>& rect) const {
        return IsVertical() ? Transposed(rect) : rect;
    }
    /// Shows the background and both progresses, or the indeterminate element instead.
    void ShowLayersOfMode();
    /// Deletes a layer of the content.
    template <typename Layer>
    void DropLayer(std::unique_ptr<Layer>& layer) {
        if (layer != nullptr) {
            RemoveLayer(*layer);
            layer.reset();
            GetContentLayerGroup().Invalidate();
        }
    }

    // Each slot has a layer and the element that it shows. The bar writes other bounds into that
    // element, and the slot still knows those that the application has set.
    ElementSlot backgroundSlot_;
    ElementSlot secondarySlot_;
    ElementSlot progressSlot_;
    ElementSlot indeterminateSlot_;
    CaptionLayer hintLayer_;
    RectT<int> contentRect_;  // at the last UpdateLayerAttribute, which the screen still shows
    int endInset_ = 0;        // the length that is kept free at each end of the bar
    int progress_ = 0;
    int secondaryProgress_ = 0;

private:
    static constexpr int DEFAULT_THICKNESS = 10;
    static constexpr int LARGE_STEPS = 20;

    struct DividerLine {
        ShapeElement shape;
        UIElementLayer layer;
    };

    /// Rounds the progress to a step, and clamps both progresses. Returns whether the progress was
    /// between two steps or outside the range.
    bool SnapAndClamp();
    int Clamp(int64_t value) const;
    /// Returns `part` as a fraction of the range. 0 if the maximum is not greater than the minimum.
    float GetFraction(int64_t part) const;
    void OnRangeChanged();
    /// Calls OnProgressRefresh, and posts the accessibility event. Does not notify the observer
    /// manager.
    void NotifyProgress(bool fromUser);
    void InvokeObserver(int oldProgress);
    void SetMaxSize(int& maximum, int size);
    void Show(ElementSlot& slot, Element* element);

    /// Returns the thickness of the bar that this slot shows.
    int GetThickness(const ElementSlot& slot) const;
    /// Returns the width and the height that the element in this slot needs.
    SizeT<int> GetPreferredSize(const ElementSlot& slot) const;
    /// Places the layers of the background and both progresses.
    void HandleRectCommon();
    /// Places the layer of a progress. It shows the part of the track that `value` fills. `track`
    /// is in the bar's own axes.
    void PlaceFill(ElementSlot& slot, int value, const RectT<int>& track);
    /// If the progress element is a path, makes it a line along the filled part of the track.
    void HandlePath();
    /// Replaces the content of `path` by a line along the filled part of the track. In a vertical
    /// bar, also clips `shape`, which shows the path.
    void DrawFilledLine(QORPath& path, ShapeElement& shape) const;
    void PlaceIndeterminateLayer();
    void RebuildDividerLines();
    void PlaceDividerLines();

    /// Sets the thickness of the element in this slot, if it is a shape.
    void SetThickness(ElementSlot& slot, int thickness);
    /// Returns the shape whose stroke has the progress colour, or null.
    ShapeElement* GetStrokedShape() const;

    int min_ = 0;
    int max_ = 100;
    int step_ = 1;
    double turnedSteps_ = 0;  // the part of a step by which the crown has turned
    int maxWidth_ = std::numeric_limits<int>::max();
    int maxHeight_ = std::numeric_limits<int>::max();
    int orientation_ = HORIZONTAL;
    int progressWidth_ = DEFAULT_THICKNESS;
    int dividerLineThickness_ = DEFAULT_THICKNESS;
    /// By default, there is a line between each two steps, which makes 99.
    unsigned dividerLinesNumber_ = static_cast<unsigned>((max_ - min_) / step_ - 1);
    bool indeterminate_ = false;
    bool dividerLinesEnabled_ = false;
    bool wasRtl_ = false;  // the layout direction at the last UpdateLayerAttribute
    Colors::RgbColor progressColor_;
    Colors::RgbColor dividerLineColor_;
    std::vector<std::unique_ptr<DividerLine>> dividerLines_;
};

}  // namespace KIVO::QOR
