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
/// divider lines and a hint; or, while it is indeterminate, a moving element in their place.
///
/// With its default elements a bar has no useful size of its own: give it one. Its layers stand in
/// the coordinates of the content. A setter only stores and asks for a redraw: the next frame
/// brings them all in line.
class UIProgressBar : public UIComponent {
    QOR_TYPE(UIProgressBar, UIComponent)

public:
    /// Any other value counts as vertical.
    enum Orientation : int { HORIZONTAL = 0, VERTICAL = 1 };

    /// Sweeps to the right once a second, for as long as its render flag is on and the bar can be
    /// seen.
    class IndeterminateProgressBarLayer : public UIElementLayer {
    public:
        explicit IndeterminateProgressBarLayer(const UIProgressBar& bar);

        void SetRenderFlag(bool enabled) override;
        /// It rests from here until it is added again.
        void RemoveFromSceneGraph() override;

    protected:
        void AfterAddToScene() override;
        /// Once a frame, with the fraction of the second that has passed.
        virtual void Animate(float fraction);

    private:
        /// The first step comes at once: the frame under way may have had its tick.
        void Start();
        void Step();

        VsyncTimer timer_;
        uint32_t frame_ = 0;
    };

    UIProgressBar();
    ~UIProgressBar() override;

    std::string GetClassName() const override { return "UIProgressBar"; }
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;

    // Values. -------------------------------------------------------------------------------------

    /// The maximum may lie below the minimum. If one of them moves the progress, the observer is
    /// not notified.
    void SetMin(int min);
    void SetMax(int max);
    int GetMin() const { return min_; }
    int GetMax() const { return max_; }
    /// Snapped to the nearest step from the minimum, then clamped. While the bar is indeterminate
    /// the setters of both progresses do nothing, and their getters return 0.
    void SetProgress(int progress);
    int GetProgress() const { return indeterminate_ ? 0 : progress_; }
    /// Clamped, not snapped.
    void SetSecondaryProgress(int progress);
    int GetSecondaryProgress() const { return indeterminate_ ? 0 : secondaryProgress_; }
    /// Ignored below 1. Snaps the progress, and tells nobody.
    void SetStep(int step);
    int GetStep() const { return step_; }
    void SetIndeterminate(bool indeterminate);
    bool GetIsIndeterminate() const { return indeterminate_; }

    // Shape. --------------------------------------------------------------------------------------

    /// A vertical bar fills from the bottom.
    virtual void SetOrientation(int orientation);
    int GetOrientation() const { return orientation_; }
    bool IsVertical() const { return orientation_ != HORIZONTAL; }
    /// They include the paddings. A negative one counts as 0.
    void SetMaxWidth(int width) { SetMaxSize(maxWidth_, width); }
    void SetMaxHeight(int height) { SetMaxSize(maxHeight_, height); }
    int GetMaxWidth() const { return maxWidth_; }
    int GetMaxHeight() const { return maxHeight_; }

    // Elements. They stay with the caller, and may end first. -------------------------------------

    void SetBackElement(Element* element) { Show(backgroundSlot_, element); }
    /// The bar writes the bounds of these two, and the line of a progress element that is a path.
    void SetProgressElement(Element* element) { Show(progressSlot_, element); }
    void SetSecondaryProgressElement(Element* element) { Show(secondarySlot_, element); }
    void SetIndeterminateElement(Element* element) { Show(indeterminateSlot_, element); }
    Element* GetBackElement() const { return backgroundSlot_.GetElement(); }
    Element* GetProgressElement() const { return progressSlot_.GetElement(); }
    Element* GetSecondaryProgressElement() const { return secondarySlot_.GetElement(); }
    Element* GetIndeterminateElement() const { return indeterminateSlot_.GetElement(); }

    /// The thickness of those shapes that the present mode shows. The width that the bar has
    /// already changes nothing, also where a shape has come since.
    void SetProgressWidth(int width);
    int GetProgressWidth() const { return progressWidth_; }
    /// Strokes the progress element, or the indeterminate one in that mode, with the progress
    /// width, if it is a path, an oval or an arc.
    void SetProgressColor(const Colors::RgbColor& color);
    /// The colour of that stroke; the last one set where there is none.
    Colors::RgbColor GetProgressColor() const;

    // Divider lines, evenly spread over the bar. --------------------------------------------------

    virtual void EnableDividerLines(bool enabled);
    bool IsDividerLinesEnabled() const { return dividerLinesEnabled_; }
    /// A number that is negative, read as signed, is ignored.
    void SetDividerLinesNumber(unsigned number);
    unsigned GetDividerLinesNumber() const { return dividerLinesNumber_; }
    void SetDividerLineThickness(int thickness);
    int GetDividerLineThickness() const { return dividerLineThickness_; }
    virtual void SetDividerLineColor(Colors::RgbColor color);
    virtual Colors::RgbColor GetDividerLineColor() const { return dividerLineColor_; }

    // The hint. A horizontal bar makes room for one that is not centred vertically. ---------------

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
    /// The crown moves the progress by large steps, or by parts of them.
    bool OnRotationEvent(const RotationEvent& event) override;
    void InitBarrierfreeEventImpl(BarrierfreeEvent& event) override;
    void InitBarrierfreeNodeInfoImpl(BarrierfreeNodeInfo& info) override;

protected:
    /// Brings all layers in line with size and values, once in a frame that has anything new. An
    /// override may call the application.
    virtual void UpdateLayerAttribute();
    virtual void UpdateHintTextAttribute();
    /// After each progress that was accepted, even the same. `scale` runs from 0 to 1.
    virtual void OnProgressRefresh(float /*scale*/, bool /*fromUser*/, int /*progress*/) {}
    /// False for a bar that shows its divider lines in a way of its own.
    virtual bool HasDividerLayers() const { return true; }

    /// Stores a progress, then tells hook, observer and accessibility service.
    void SetProgressInternal(int progress, bool fromUser);
    /// For a change that may give a bar that is sized by its content another size.
    void FollowContent();
    /// Negative while the maximum lies below the minimum.
    int64_t GetRange() const { return int64_t{max_} - min_; }
    /// The step for keys and accessibility: a few of them cross the range, however fine its step
    /// is.
    int64_t GetLargeStep() const { return std::max<int64_t>(step_, GetRange() / LARGE_STEPS); }
    /// The room that the hint takes above the bar, or if negative below it.
    int GetHintTextOffset();
    /// The end inset of content of this length; none where it is too short for two.
    int GetEndInsetFor(int length) const { return length / 2 > endInset_ ? endInset_ : 0; }
    /// From the axes of the content to those of the bar, in which x runs along it, and back.
    RectT<int> Oriented(const RectT<int>& rect) const {
        return IsVertical() ? Transposed(rect) : rect;
    }
    /// Shows the three bars or the indeterminate layer.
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

    ElementSlot backgroundSlot_;
    ElementSlot secondarySlot_;
    ElementSlot progressSlot_;
    ElementSlot indeterminateSlot_;
    CaptionLayer hintLayer_;
    RectT<int> contentRect_;  // of the last update: what is on the screen
    int endInset_ = 0;        // kept free at each end of the bar
    int progress_ = 0;
    int secondaryProgress_ = 0;

private:
    static constexpr int DEFAULT_THICKNESS = 10;
    static constexpr int LARGE_STEPS = 20;

    struct DividerLine {
        ShapeElement shape;
        UIElementLayer layer;
    };

    /// What a layout or an ancestor changes without a word to the bar.
    struct Surroundings {
        RectT<int> content;
        bool rtl = false;

        bool operator==(const Surroundings&) const = default;
    };
    Surroundings GetSurroundings() const;

    /// Snaps and clamps. Whether either moved the progress.
    bool Validate();
    int Clamp(int64_t value) const;
    /// `part` as a fraction of the range; 0 unless the maximum lies above the minimum.
    float GetFraction(int64_t part) const;
    void OnRangeChanged();
    /// Calls the hook and posts the accessibility event. The observer is not notified.
    void NotifyProgress(bool fromUser);
    void InvokeObserver(int oldProgress);
    void SetMaxSize(int& side, int size);
    void Show(ElementSlot& slot, Element* element);

    /// How thick the element of a slot makes its bar.
    int GetBarLength(const ElementSlot& slot) const;
    /// What the element of a slot asks for, in the bar's own axes.
    SizeT<int> GetWantedSize(const ElementSlot& slot) const;
    void HandleRectCommon();
    /// Shows the part of the track that `value` fills. `track` is in the bar's own axes.
    void PlaceFill(ElementSlot& slot, int value, const RectT<int>& track);
    /// Lays the line of a progress element that is a path through its layer.
    void HandlePath();
    void PlaceIndeterminateLayer();
    void RebuildDividerLines();
    void PlaceDividerLines();

    /// False where it has that one, or is no shape.
    void SetThickness(ElementSlot& slot, int thickness);
    /// What the progress colour strokes, or null.
    ShapeElement* GetStrokedShape() const;

    int min_ = 0;
    int max_ = 100;
    int step_ = 1;
    double turnedSteps_ = 0;  // by the crown, less than one
    int maxWidth_ = std::numeric_limits<int>::max();
    int maxHeight_ = std::numeric_limits<int>::max();
    int orientation_ = HORIZONTAL;
    int progressWidth_ = DEFAULT_THICKNESS;
    int dividerLineThickness_ = DEFAULT_THICKNESS;
    unsigned dividerLinesNumber_ = static_cast<unsigned>((max_ - min_) / step_ - 1);
    bool indeterminate_ = false;
    bool dividerLinesEnabled_ = false;
    Surroundings surroundings_;  // of the last update
    Colors::RgbColor progressColor_;
    Colors::RgbColor dividerLineColor_;
    std::vector<std::unique_ptr<DividerLine>> dividerLines_;
};

}  // namespace KIVO::QOR
